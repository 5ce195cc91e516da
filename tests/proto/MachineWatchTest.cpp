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
        int idus;   // that were chosen
        Word word;
        int counted = 10; // by the unit
    } cases[] = {
        {"silent at the start", kSilent, kNothing, 0, Word::LeavesOpen},
        {"silent about a choice", kSilent, Type::Aeris5, 10, Word::Agrees},
        {"tells at the start", kHeatPump, kNothing, 0, Word::LeavesOpen},
        {"tells what was chosen", kHeatPump, Type::Aeris5, 10, Word::Agrees},
        {"tells other numbers", kHeatPump, Type::Aeris5, 11, Word::LeavesOpen},
        {"has counted none yet", kHeatPump, Type::Aeris5, 11, Word::Agrees, 0},
        {"a variant tells the product of its family", kHeatPump, Type::Aeris5_A, 10, Word::Agrees},
        {"tells another model", kHeatPump, Type::QTCShellII, 10, Word::LeavesOpen},
        {"has just started", kUnnamed, kNothing, 0, Word::Unclear},
        {"has just started, chosen", kUnnamed, Type::Aeris5, 10, Word::Unclear},
        {"not known here", kNotKnownHere, kNothing, 0, Word::Unclear},
        {"not known here, so not the one that is", kNotKnownHere, Type::Aeris5, 10, Word::Contradicts},
        {"not known here, as the one that was chosen", kNotKnownHere, Type::QTCVantaII, 10, Word::Unclear},
    };
    for (const auto& c : cases) {
        std::optional<UnitIdentity> choice;
        if (c.chosen != kNothing)
            choice = {c.chosen, {1, c.idus, 0}};
        EXPECT_EQ(c.word, MachineWatch().Hear(Frame(c.told, c.counted), choice)) << c.what;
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
        bool doubts = true; // else nothing has happened to the link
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
         {{0, kUnnamed, Starting},
          {5, kUnnamed, Starting},
          {10, kUnnamed, Starting},
          {15, kUnnamed, Starting},
          {16, kUnnamed, Another}}},
        {"without power once more",
         kHeatPump,
         Type::Aeris5,
         {{0, kUnnamed, Starting},
          {5, kUnnamed, Starting},
          {10, kUnnamed, Starting},
          {16, kUnnamed, Starting},
          {21, kUnnamed, Starting},
          {26, kUnnamed, Starting},
          {31, kUnnamed, Starting},
          {32, kUnnamed, Another}}},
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
        {"it never names itself: the choice holds, until it does",
         kUnnamed,
         Type::Aeris5,
         {{0, kUnnamed, Starting},
          {5, kUnnamed, Starting},
          {10, kUnnamed, Starting},
          {15, kUnnamed, Starting},
          {16, kUnnamed, Same},
          {60, kUnnamed, Same},
          {90, kChiller, AskAgain},
          {91, kChiller, Another}}},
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

        {"no gap: 0 decides nothing", kHeatPump, Type::Aeris5, {{0, kUnnamed, Same}, {20, kUnnamed, Same}}, false},
        {"no gap: noise now and then",
         kHeatPump,
         Type::Aeris5,
         {{0, kChiller, AskAgain},
          {1, kHeatPump, Same},
          {9, kChiller, AskAgain},
          {10, kUnnamed, Same},
          {19, kChiller, AskAgain}},
         false},
        {"no gap: it names itself, and is what was chosen",
         kUnnamed,
         Type::Aeris5_A,
         {{0, kUnnamed, Same}, {9, kHeatPump, Same}, {19, kChiller, AskAgain}, {20, kChiller, Another}},
         false},
        {"no gap: it names itself, and is another",
         kUnnamed,
         Type::Aeris5,
         {{0, kUnnamed, Same}, {9, kChiller, AskAgain}, {10, kChiller, Another}},
         false},
    };
    for (const auto& c : cases) {
        MachineWatch watch;
        watch.Hear(Frame(c.first), {});
        watch.Confirm({c.chosen, {1, 10, 0}});
        if (c.doubts)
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
        EXPECT_TRUE(watch.HearData(0));
        EXPECT_FALSE(watch.HearData(0));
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

TEST(MachineWatch, MoreUnitsAreNewsOnceTheyAreCounted)
{
    struct Event {
        int second, idus; // told then
        bool news = false;
    };
    constexpr int kGap = -1; // the link was lost
    const struct {
        const char* what;
        int told, shown; // when the model was confirmed
        std::vector<Event> events;
    } cases[] = {
        {"it grows unit by unit",
         3,
         3,
         {{0, 3}, {60, 4}, {80, 5}, {119, 5}, {120, 5, true}, {200, 6}, {300, 6}, {400, 10}, {500, 10}}},
        {"it counts what is shown already", 0, 10, {{0, 0}, {60, 0}, {70, 4}, {120, 4}, {130, 10}, {190, 10}}},
        {"typed against its word", 10, 4, {{0, 10}, {60, 10}, {70, 9}, {120, 9}, {130, 12}, {170, 12, true}}},
        {"one is switched off now and then", 10, 10, {{0, 9}, {60, 9}, {70, 10}, {120, 10}, {130, 8}, {180, 8}}},
        {"larger and smaller ones after gaps",
         10,
         10,
         {{0, 12},
          {40, 12, true},
          {41, kGap},
          {42, 12},
          {90, 12},
          {91, kGap},
          {92, 8},
          {132, 8, true},
          {200, 12},
          {240, 12, true}}},
        {"after a gap it counts anew", 10, 10, {{0, kGap}, {1, 0}, {41, 0}, {42, 4}, {90, 4}, {91, 10}, {140, 10}}},
    };
    for (const auto& c : cases) {
        MachineWatch watch;
        watch.Hear(Frame(kHeatPump, c.told), {});
        watch.Confirm({Type::Aeris5, {1, c.shown, 0}});
        for (const Event& event : c.events) {
            if (event.idus == kGap)
                watch.Doubt();
            else
                EXPECT_EQ(event.news, watch.AreNews({1, event.idus, 0}, {1, c.shown, 0}, event.second * 1000))
                    << c.what << ", second " << event.second;
        }
    }
}
