// One unit falls silent while the others go on.

#include "monitor/MonTblSec2.h"
#include "proto/CommandState.h"
#include "proto/FrameCodes.h"
#include "tests/app/WholeProgram.h"
#include "tools/info/GridWindow.h"

#include <set>

namespace
{
using Keys = std::set<std::string>;

class SilentUnits : public WholeProgram
{
protected:
    // The cells that have a value, as "group.section.sub row,column".
    static Keys Filled()
    {
        Keys keys;
        for (const auto& [key, text] : Cells())
            if (text.find_first_of("0123456789") != text.npos && text[0] != '-')
                keys.insert(key);
        return keys;
    }
    static Window* FindBelow(Window& window, int number)
    {
        for (Window* const child : window.Children()) {
            if (auto* const cell = dynamic_cast<CUxLabel*>(child);
                cell && cell->Number() == number && dynamic_cast<CMonTblSec2*>(&window))
                return cell;
            if (Window* const found = FindBelow(*child, number))
                return found;
        }
        return nullptr;
    }
    void Silence(std::string_view head)
    {
        PeerFault fault{.times = 1'000'000'000};
        ASSERT_TRUE(ReadPeerBytes(head, fault.head));
        unit->Disturb(fault);
    }
    // Fields of the last row that are filled.
    Keys Recorded(std::string_view table)
    {
        const std::string bytes = *ReadWholeFile(home / Format("Site_%s.csv", std::string(table).c_str()));
        const auto lines = Split(bytes, '\n');
        const auto names = Split(lines[6], ','), fields = Split(lines[lines.size() - 2], ',');
        Keys filled;
        for (std::size_t n = 5; n < fields.size(); ++n)
            if (!Trim(fields[n]).empty())
                filled.insert(std::string(names[n]));
        return filled;
    }
};

struct DeadUnit {
    const char* peer;
    std::vector<const char*> frames; // that no longer come
    const char *before, *behind;     // of the keys of its cells
    const char* table;               // of the recording
};

class ADeadUnit : public SilentUnits, public testing::WithParamInterface<DeadUnit>
{
};

// clang-format off
INSTANTIATE_TEST_SUITE_P(Of, ADeadUnit, testing::Values(
    DeadUnit{"53",         {"02 .. 29 .. 03"},                   "1.2.1 3,", "",   "IDU1"},
    DeadUnit{"53",         {"02 .. 0C 65", "02 .. 0D 68/FC"},    "1.",       ",3", "ODU2"},
    DeadUnit{"52",         {"02 .. 29 .. 08"},                   "1.2.1 8,", "",   "SIDU1"}, // a special one
    DeadUnit{"52",         {"02 .. 2A .. 42"},                   "7.1.1 ",   ",3", "HR1"},
    DeadUnit{"23",         {"02 .. 6A 05"},                      "1.2.1 5,", "",   "IDU1"},
    DeadUnit{"36",         {"02 .. 66"},                         "1.",       ",3", "ODU2"},
    DeadUnit{"7",          {"03"},                               "1.2.1 3,", "",   "IDU1"},
    DeadUnit{"7",          {"67", "68", "69"},                   "1.",       ",3", "ODU2"},
    DeadUnit{"7",          {"42"},                               "7.1.1 ",   ",3", "HR1"},
    DeadUnit{"53-line",    {"03"},                               "1.2.1 3,", "",   "IDU1"},
    DeadUnit{"52-packets", {".. .. .. .. .. .. .. .. .. .. .. 67"}, "1.2.1 3,", "", "IDU1"}),
    [](const auto& row) {
        std::string name = Format("Row%d_", int(row.index)) + row.param.peer;
        std::ranges::replace(name, '-', '_');
        return name;
    });
// clang-format on

TEST_P(ADeadUnit, LosesItsValuesAndNoOtherDoes)
{
    const DeadUnit& dead = GetParam();
    Connect(dead.peer, "[Saving]\nPopUp=0\n");
    AwaitFirstData();
    Advance(60'000);
    const Keys all = Filled();
    file = home / "Site.csv";
    Probe::Click(Button());
    Advance(4000);
    const Keys recorded = Recorded(dead.table);

    for (const char* const head : dead.frames)
        Silence(head);
    Advance(180'000);
    const auto goneWith = [&](const Keys& now) {
        Keys gone;
        std::ranges::set_difference(all, now, std::inserter(gone, gone.end()));
        return gone;
    };
    const Keys gone = goneWith(Filled());
    EXPECT_GT(gone.size(), 3u);
    const auto expectItsOwnGone = [&] {
        const Keys now = goneWith(Filled());
        EXPECT_TRUE(std::ranges::includes(now, gone));
        for (const std::string& key : now)
            EXPECT_TRUE((key.starts_with(dead.before) && key.ends_with(dead.behind)) || key.starts_with("5.")) << key;
    };
    expectItsOwnGone();
    EXPECT_LT(Recorded(dead.table).size(), recorded.size());

    // Nothing brings the old values back.
    View().OpenTool(Tool::UnitConversion);
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kFirstUnit + 1));
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kOk));
    Advance(5000);
    expectItsOwnGone();
    View().PauseDisplay();
    Advance(5000);
    View().PauseDisplay();
    Advance(90'000);
    expectItsOwnGone();
    View().RefreshModel();
    Advance(90'000);
    expectItsOwnGone();

    unit->Heal();
    Advance(90'000);
    EXPECT_EQ(goneWith(Filled()), Keys());
    EXPECT_EQ(Recorded(dead.table).size(), recorded.size());
    Probe::Click(Button());
    EXPECT_TRUE(boxes.empty()) << testing::PrintToString(boxes);
}

// On the 13-byte link the first request came only when the link counted as lost.
TEST_F(SilentUnits, ARefreshLosesNoLink)
{
    Connect("22");
    unit->UseBlocks(8); // so that an answer is cut
    AwaitFirstData();
    Advance(20'010);
    View().RefreshModel();
    for (int passed = 0; passed < 6000; passed += 100) {
        ASSERT_FALSE(g_LinkDown) << passed;
        Advance(100);
    }
}

// Its first pages are zeros, and the sensor curves make 220 degrees of them. Such a large system needs 6 s for a round.
TEST_F(SilentUnits, NoValueIsMadeOfTheZerosBehindAPowerCut)
{
    Connect("36-large");
    AwaitFirstData();
    Advance(20'000);
    PeerSystem starting = System("36-large");
    for (PeerSystem::Answer& answer : starting.answers)
        for (auto& turn : answer.turns)
            for (PeerBytes& frame : turn)
                if (frame[2].value != 0x64) // it knows at once what it is
                    std::fill(frame.begin() + 5, frame.end(), PeerByte{0});
    const int baud = unit->Baud();
    unit.emplace(starting);
    unit->SetBaud(baud);
    unit->Disturb({.kind = PeerFault::kSilence, .ms = 20'000});
    Keys shown;
    for (int step = 0; step < 400; ++step) {
        Advance(100);
        for (const auto& [key, text] : Cells())
            if (text.find("220.0") != text.npos)
                shown.insert(key);
    }
    EXPECT_EQ(shown, Keys());
}

// The page must not keep what the store forgets.
TEST_F(SilentUnits, RefreshForgetsAUnitThatHasJustGone)
{
    constexpr int kRoomOfUnit3 = 1000 + 2 * 100 + 5;
    Start("53", "[Saving]\nPopUp=0\n");
    const auto room = [this] {
        std::string text = "-";
        for (Window* const child : View().Children()) // the table of the indoor units is somewhere below
            if (Window* const cell = FindBelow(*child, kRoomOfUnit3))
                text = dynamic_cast<CZtControl&>(*cell).GetText();
        return text;
    };
    EXPECT_NE(ParseReal(room()), 0);
    Silence("02 .. 29 .. 03");
    Advance(10'000);
    View().RefreshModel();
    Advance(20'000);
    EXPECT_EQ(room(), "");
}

// A slave without power still tells the mode of the last test.
TEST_F(SilentUnits, OtherDisplayUnitsShowWhatAFreshStartShows)
{
    constexpr int kSlave = 101;
    for (const char* peer : {"53", "31", "7"}) {
        PeerSystem system = System(peer);
        for (PeerSystem::Answer& answer : system.answers)
            for (PeerBytes& frame : answer.turns[0]) {
                for (PeerByte& byte : frame)
                    byte.swing = 0;
                if (frame.size() > 4 && frame[2].value == crc16::kMainPage && frame[3].value == kSlave)
                    frame[4].value ^= 3;
            }
        const auto start = [&](const char* settings) {
            Quit();
            ResetState();
            Plug(system, settings);
            Launch();
            AwaitFirstData();
            Advance(60'000);
        };
        start("");
        Silence("");
        Advance(15'000);
        ASSERT_TRUE(g_LinkDown);
        View().OpenTool(Tool::UnitConversion);
        Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kFirstUnit + 1));
        Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kOk));
        Advance(2000);
        const auto cells = Cells();
        const std::string status = StatusTexts();
        start("[Unit]\nTemp=1\n");
        EXPECT_EQ(cells, Cells()) << peer;
        EXPECT_EQ(status, StatusTexts()) << peer;
    }
}

// On the indoor-unit line the units are shown long before a round is whole.
TEST_F(SilentUnits, OtherDisplayUnitsHoldAtOnceAfterARefresh)
{
    constexpr CellPlace kRoom{1, 2, 1, 9, 6}, kOutdoors{1, 5, 1, 1, 2};
    Connect("53-line", "[Unit]\nTemp=1\n");
    AwaitFirstData();
    View().RefreshModel();
    for (int tries = 0; tries < 100 && kRoom.Text().empty(); ++tries)
        Advance(100);
    ASSERT_GT(kRoom.Find()->shown[0], 60);
    View().OpenTool(Tool::UnitConversion);
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kFirstUnit));
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kOk));
    Advance(200);
    EXPECT_LT(kRoom.Find()->shown[0], 40);
    EXPECT_EQ(kOutdoors.Text(), "") << "it has not come yet";
}

// The engine stops, and what was read of it is no longer true.
TEST_F(SilentUnits, WhatComesOnlyOnRequestStandsInTheRowOfItsTime)
{
    Start("31", "[Saving]\nPopUp=0\n");
    file = home / "Site.csv";
    Probe::Click(Button());
    Advance(10'000);
    g_EcuNgRequest = g_MiscInfoRequest = 1;
    Advance(50'000);
    Probe::Click(Button());
    const auto rowsWith = [this](const char* table, const char* value) {
        const std::string bytes = *ReadWholeFile(home / Format("Site_%s.csv", table));
        const auto lines = Split(bytes, '\n');
        return std::ranges::count_if(lines, [&](auto line) { return line.find(value) != line.npos; });
    };
    EXPECT_GE(rowsWith("ECU", ",1850.00,"), 1);
    EXPECT_LE(rowsWith("ECU", ",1850.00,"), 2); // it is asked for twice
    EXPECT_GE(rowsWith("MISC", ",8123,"), 1);
    EXPECT_LE(rowsWith("MISC", ",8123,"), 2);
    EXPECT_EQ(Find<CMiscInfoDlg>()->Grid().Cell(1, 1).text, "8123"); // the window keeps it
}

// Also where frames get lost all the time.
TEST_F(SilentUnits, AHealthySystemHasNoGap)
{
    for (const char* const peer : {"53-large", "53-line", "23", "52-packets", "31", "61"}) {
        SCOPED_TRACE(peer);
        Connect(peer, "[Saving]\nPopUp=0\n");
        AwaitFirstData();
        Advance(60'000);
        const std::size_t all = Filled().size();
        unit->m_lostPercent = 5;
        file = home / "Site.csv";
        Probe::Click(Button());
        for (int part = 0; part < 100; ++part) {
            Advance(12'000);
            EXPECT_GE(Filled().size(), all) << part;
        }
        Probe::Click(Button());
        for (const char* const table : {"ODU1", "ODU2", "IDU1"}) {
            const std::string bytes = *ReadWholeFile(home / Format("Site_%s.csv", table));
            std::vector<std::ptrdiff_t> filled;
            const auto lines = Split(bytes, '\n');
            for (const std::string_view line : std::span(lines).subspan(7))
                filled.push_back(std::ranges::count_if(Split(line, ','), [](auto field) { return !field.empty(); }));
            filled.pop_back(); // behind the last line
            EXPECT_EQ(*std::ranges::min_element(filled), filled[0]) << table;
        }
    }
}
} // namespace
