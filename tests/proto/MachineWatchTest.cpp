#include "proto/MachineWatch.h"

#include "proto/Checks.h"
#include "tests/support/IdentityFrame.h"

#include <gtest/gtest.h>

#include <string>

using Verdict = MachineWatch::Verdict;
using Word = MachineWatch::Word;

namespace
{
// What a unit tells: a page and a product. Page 0: it is silent.
struct Told {
    int page = 0, product = 0;
};
constexpr Told kSilent, kHeatPump = {11, 130}, kChiller = {11, 75}, kShowcases = {11, 100}, kUnnamed = {11, 0},
                        kNotKnownHere = {11, 200};

std::vector<std::uint8_t> Frame(Told told, int idus = 10)
{
    return told.page ? IdentityFrame(told.page, told.product, {0}, idus, 0) : std::vector<std::uint8_t>();
}

std::vector<std::uint8_t> Checked(std::vector<std::uint8_t> frame, void (*addCheck)(std::vector<std::uint8_t>&))
{
    frame[1] += addCheck == AddCrc8 ? 1 : 2;
    addCheck(frame);
    return frame;
}
} // namespace

TEST(MachineWatch, FindsTheIdentityAmidDataAndNoise)
{
    using Piece = std::vector<std::uint8_t>;
    const Piece identity = Checked(Frame(kHeatPump), AddCrc16BE);
    const Piece older = Checked(Frame({100, 1}), AddCrc8);
    const Piece olderWithCrc16 = Checked(Frame({100, 1}), AddCrc16BE);
    const Piece data = Checked({2, 8, 12, 7, 7, 7, 7, 7}, AddCrc16BE);
    Piece likeness = {2, std::uint8_t(3 + identity.size()), 12};
    likeness.insert(likeness.end(), identity.begin(), identity.end());
    likeness = Checked(likeness, AddCrc16BE);
    const Piece tiny = Checked({2, 5, 12, 7, 7}, AddCrc16BE);
    const Piece weak = Checked(Frame(kHeatPump), AddCrc8);
    Piece spoilt = identity;
    spoilt[4] = 75;
    const Piece cut(identity.begin(), identity.end() - 1);
    const Piece noise(300, 0x55);
    const Piece lead = {2, 255, 11};

    const struct {
        const char* what;
        std::vector<Piece> pieces;
        int frame; // its place in `pieces`; -1: none
        int useless;
        bool otherFrames;
    } cases[] = {
        {"alone", {identity}, 0, 0, false},
        {"behind data", {data, data, identity, data}, 2, 20, false},
        {"behind a frame that was cut off", {cut, identity}, 1, 58, false},
        {"behind noise", {noise, lead, identity}, 2, 303, false},
        {"14-byte link", {older}, 0, 0, false},
        {"page 100 on the CRC-16 link", {olderWithCrc16}, 0, 0, false},
        {"a weak check where there is a better one", {weak}, -1, 0, false},
        {"spoilt", {spoilt}, -1, 0, false},
        {"not whole yet", {data, cut}, -1, 10, true},
        {"data only", {data, data}, -1, 20, true},
        {"data that look like it", {likeness}, -1, 64, true},
        {"too short for a frame", {tiny, tiny}, -1, 0, false},
        {"noise only", {noise}, -1, 45, false},
        {"nothing", {}, -1, 0, false},
    };
    for (const auto& c : cases) {
        Piece bytes;
        for (const Piece& piece : c.pieces)
            bytes.insert(bytes.end(), piece.begin(), piece.end());
        const IdentitySearch found = FindIdentity(bytes);
        EXPECT_EQ(found.frame, c.frame < 0 ? Piece() : c.pieces[std::size_t(c.frame)]) << c.what;
        EXPECT_EQ(found.useless, c.useless) << c.what;
        EXPECT_EQ(found.otherFrames, c.otherFrames) << c.what;
    }
}

TEST(MachineWatch, HearsWhatAUnitTellsBeforeAModelIsConfirmed)
{
    constexpr int kNothing = -1;
    const struct {
        const char* what;
        Told told;
        int chosen; // type
        int idus;   // that were chosen; the unit tells 10
        Word word;
    } cases[] = {
        {"silent at the start", kSilent, kNothing, 0, Word::LeavesOpen},
        {"silent about a choice", kSilent, Type::Aeris5, 10, Word::Agrees},
        {"tells at the start", kHeatPump, kNothing, 0, Word::LeavesOpen},
        {"tells what was chosen", kHeatPump, Type::Aeris5, 10, Word::Agrees},
        {"tells other numbers", kHeatPump, Type::Aeris5, 11, Word::LeavesOpen},
        {"a variant tells the product of its family", kHeatPump, Type::Aeris5_A, 10, Word::Agrees},
        {"tells another model", kHeatPump, Type::QTCShellII, 10, Word::LeavesOpen},
        {"has just started", kUnnamed, kNothing, 0, Word::Unclear},
        {"has just started, chosen", kUnnamed, Type::Aeris5, 10, Word::Unclear},
        {"not known here", kNotKnownHere, kNothing, 0, Word::Unclear},
        {"not known here, so not the one that is", kNotKnownHere, Type::Aeris5, 10, Word::Unknown},
        {"not known here, as the one that was chosen", kNotKnownHere, Type::QTCVantaII, 10, Word::Unclear},
    };
    for (const auto& c : cases) {
        std::optional<UnitIdentity> choice;
        if (c.chosen != kNothing)
            choice = {c.chosen, {1, c.idus, 0}};
        EXPECT_EQ(c.word, MachineWatch().Hear(Frame(c.told), choice)) << c.what;
    }
}

TEST(MachineWatch, JudgesWhetherTheMachineIsStillTheSame)
{
    struct Event {
        int second;
        Told told;
        Verdict verdict;
        bool recording = false;
    };
    using enum Verdict;
    const struct {
        const char* what;
        Told first; // told when the model was confirmed
        int chosen; // by the engineer
        std::vector<Event> events;
    } cases[] = {
        {"the same", kHeatPump, Type::Aeris5, {{0, kHeatPump, Same}}},
        {"another one must tell it twice", kHeatPump, Type::Aeris5, {{0, kChiller, AskAgain}, {1, kChiller, Another}}},
        {"also while recording",
         kHeatPump,
         Type::Aeris5,
         {{0, kChiller, AskAgain, true}, {1, kChiller, Another, true}}},
        {"noise", kHeatPump, Type::Aeris5, {{0, kChiller, AskAgain}, {1, kShowcases, AskAgain}, {2, kHeatPump, Same}}},
        {"chosen against its word", kHeatPump, Type::QTCShellII, {{0, kHeatPump, Same}, {1, kChiller, AskAgain}}},

        {"just started",
         kHeatPump,
         Type::Aeris5,
         {{0, kUnnamed, Starting}, {15, kUnnamed, Starting}, {16, kHeatPump, Same}}},
        {"never names itself",
         kHeatPump,
         Type::Aeris5,
         {{0, kUnnamed, Starting}, {1, kUnnamed, Starting}, {16, kUnnamed, Another}}},
        {"between two names",
         kHeatPump,
         Type::Aeris5,
         {{0, kUnnamed, Starting}, {9, kChiller, AskAgain}, {10, kUnnamed, Starting}, {25, kUnnamed, Starting}}},
        {"started amid a recording",
         kHeatPump,
         Type::Aeris5,
         {{0, kUnnamed, Starting, true}, {60, kUnnamed, Starting, true}, {61, kUnnamed, Starting}}},

        {"it was silent: the choice is the measure",
         kSilent,
         Type::Aeris5_A,
         {{0, kHeatPump, Same}, {1, kChiller, AskAgain}}},
        {"it was silent, and another comes",
         kSilent,
         Type::QTCShellII,
         {{0, kHeatPump, AskAgain}, {1, kHeatPump, Another}}},
        {"it had just started", kUnnamed, Type::Aeris5, {{0, kHeatPump, Same}, {1, kChiller, AskAgain}}},
        {"once it has told, that is the measure",
         kSilent,
         Type::Aeris5_A,
         {{0, kHeatPump, Same}, {1, kUnnamed, Starting}}},
        {"and so is the model that it has named",
         kSilent,
         Type::VantaJorin_R,
         {{0, kShowcases, Same}, {1, {11, 105}, Same}}},

        {"it was silent, then named what is not known here",
         kSilent,
         Type::QTCVantaII,
         {{0, kNotKnownHere, Same}, {1, {11, 201}, AskAgain}}},

        {"two codes of one model", {100, 80}, Type::SlimJorin, {{0, {100, 85}, Same}}},
        {"not known here: the same",
         kNotKnownHere,
         Type::QTCVantaII,
         {{0, kNotKnownHere, Same}, {1, kHeatPump, AskAgain}}},
        {"not known here: another",
         kNotKnownHere,
         Type::QTCVantaII,
         {{0, {11, 201}, AskAgain}, {1, {11, 201}, Another}}},
        {"it may tell on both pages", kHeatPump, Type::Aeris5, {{0, {100, 200}, Same}, {1, {11, 200}, AskAgain}}},
    };
    for (const auto& c : cases) {
        MachineWatch watch;
        watch.Hear(Frame(c.first), {});
        watch.Confirm({c.chosen, {1, 10, 0}});
        watch.Doubt();
        for (const Event& event : c.events)
            EXPECT_EQ(event.verdict, watch.Judge(Frame(event.told), event.second * 1000, event.recording))
                << c.what << ", second " << event.second;
    }
}

TEST(MachineWatch, DoubtsBeginAnewAfterEachGap)
{
    MachineWatch watch;
    watch.Hear(Frame(kHeatPump), {});
    watch.Confirm({Type::Aeris5, {1, 10, 0}});
    EXPECT_FALSE(watch.Doubts());
    EXPECT_FALSE(watch.SendsUntold());

    for (int gap = 0; gap < 2; ++gap) {
        watch.Doubt();
        EXPECT_TRUE(watch.Doubts());
        EXPECT_FALSE(watch.SendsUntold());
        EXPECT_EQ(Verdict::AskAgain, watch.Judge(Frame(kChiller), 0, false));
        EXPECT_TRUE(watch.HearData());
        EXPECT_FALSE(watch.HearData());
        EXPECT_TRUE(watch.SendsUntold());
        std::string questions;
        for (int n = 0; n < 9; ++n)
            questions += watch.AsksForData() ? 'd' : '?';
        EXPECT_EQ(questions, "???d???d?");
        watch.Judge(Frame(kUnnamed), 0, false);
        EXPECT_FALSE(watch.SendsUntold()) << "now it has told something";
    }
    watch.Trust();
    EXPECT_FALSE(watch.Doubts());
}

TEST(MachineWatch, OtherNumbersOfUnitsAreNewsOnce)
{
    const UnitCounts confirmed = {1, 10, 0}, entered = {1, 12, 0}, other = {2, 14, 0}, more = {2, 16, 0};
    MachineWatch watch;
    EXPECT_FALSE(watch.AreNews(other, entered)) << "nothing is confirmed";
    watch.Hear(Frame(kHeatPump), {});
    watch.Confirm({Type::Aeris5, entered});
    EXPECT_FALSE(watch.AreNews(confirmed, entered));
    EXPECT_FALSE(watch.AreNews(entered, entered));
    EXPECT_TRUE(watch.AreNews(other, entered));
    EXPECT_FALSE(watch.AreNews(other, entered));
    EXPECT_TRUE(watch.AreNews(more, entered));

    MachineWatch silent;
    silent.Confirm({Type::Aeris5, entered});
    silent.Doubt();
    silent.Judge(Frame(kHeatPump), 0, false);
    EXPECT_TRUE(silent.AreNews(confirmed, entered)) << "it was silent, so he has never seen them";
}
