// The indoor-unit windows, down to the table that they hand over.

#include "proto/UnitReports.h"
#include "tests/support/ModelTypes.h"
#include "tests/tools/ToolTest.h"
#include "tools/idu/IDUControl.h"
#include "tools/idu/IDULEVControl.h"

namespace
{
using W = CIduWindow;
using enum IduMode;
using Units = std::vector<int>;

class IduWindows : public ToolWindow
{
protected:
    static Units Addressed()
    {
        Units units;
        for (int n = 1; n <= W::kUnits; ++n)
            if (g_IDUCommand[n - 1].nSelected)
                units.push_back(n);
        return units;
    }
    // Selected, mode, fan, set temperature.
    static std::array<int, 4> Command(int unit)
    {
        const IDU_COMMAND& c = g_IDUCommand[unit - 1];
        return {c.nSelected, c.nMode, c.nFan, c.nSetTemp};
    }
    static std::string Text(W& window, int number) { return window.Sheet().Label(number).GetText(); }
    static int Frame(W& window, int number) { return window.Sheet().Label(number).GetBkIndex(); }
    void PassRounds(int seconds)
    {
        for (; seconds > 0; --seconds) {
            Advance(1000);
            CountHearing();
            NoteRound();
        }
    }
};

TEST_F(IduWindows, EachWritesItsOwnCodesAndShowsThem)
{
    CIDUControl older;
    CNewIDUControl newer;
    CNewGHPIDUControl gas;
    const struct {
        W& window;
        int type;
        std::array<int, 4> codes, middleFan; // stop, cool, heat, fan
    } cases[] = {
        {older, Type::AerisIV, {0, 2, 3, 1}, {4, 5, 6, 4}},
        {newer, Type::Aeris5, {0, 1, 2, 3}, {6, 4, 5, 6}},
        {gas, Type::GHP_III, {5, 0, 4, 2}, {5, 4, 6, 5}},
    };
    for (const auto& c : cases) {
        Connect(c.type, {1, 3, 0});
        g_IDUCommand = {};
        Open(c.window);
        Click(c.window, {W::kRowBox + 1, W::kFanMiddle, W::kWarmer});
        for (int mode = 0; mode < 4; ++mode) {
            SCOPED_TRACE(Format("type %d, button %d", c.type, mode));
            Click(c.window, {W::kModeStop + mode, W::kStart});
            NoteIduOrder(2, g_IDUCommand[1]); // it has gone out
            Advance(500);
            EXPECT_EQ(Command(2), (std::array{1, c.codes[mode], 2, 23}));
            EXPECT_EQ(Addressed(), Units{2});
            EXPECT_EQ(Frame(c.window, W::kRowMode + 1), c.codes[mode]);
            EXPECT_EQ(Frame(c.window, W::kRowFan + 1), c.middleFan[mode]);
        }
        c.window.Show(false);
    }
    EXPECT_EQ(boxes.size(), 0u);
}

TEST_F(IduWindows, OthersOfAGroupOfTenAreNamedAndNotAddressed)
{
    Connect(Type::AerisIV, {1, 12, 0});
    CIDUControl window;
    Open(window);
    Click(window, {W::kRowBox + 3, W::kModeHeat, W::kRowBox + 3}); // a wish that was taken back
    Click(window, {W::kRowBox + 0, W::kModeCool, W::kFanLow});
    EXPECT_EQ(Text(window, W::kReceivers), "Start and Stop send to IDU 1");
    EXPECT_TRUE(Text(window, W::kWarning).ends_with("IDU 2-9"));
    Portray(window, "idu-older");
    Click(window, {W::kStart});
    EXPECT_EQ(Command(1), (std::array{1, 2, 1, 22}));
    EXPECT_EQ(Addressed(), Units{1});

    g_Setup.bIduLink = 1; // there each unit has an entry of its own
    Advance(2000);
    EXPECT_EQ(Text(window, W::kWarning), "");
}

TEST_F(IduWindows, StopStartsNothing)
{
    Connect(Type::AerisIV, {1, 20, 0});
    g_IduStatus[17] = g_IduStatus[15] = {.nFan = 1, .runMode = Heat};
    CIDUControl window;
    Open(window);
    Click(window, {W::kAllCool, W::kPageOn, W::kRowBox + 1, W::kRowBox + 2, W::kRowBox + 3, W::kStop});
    EXPECT_EQ(Addressed(), Units{17});
    EXPECT_EQ(Command(17), (std::array{1, 0, 0, 22}));
    Click(window, {W::kStart}); // the other page has kept its wishes
    EXPECT_EQ(Command(16), (std::array{1, 2, 3, 22}));
}

TEST_F(IduWindows, StopAfterAllOffReachesEveryPage)
{
    Connect(Type::Aeris5, {1, 40, 0});
    for (const int unit : {1, 20, 40})
        g_IduStatus[unit] = {.nFan = 1, .runMode = Heat};
    CNewIDUControl window;
    Open(window);
    Click(window, {W::kAllOff, W::kPageBack, W::kRowBox + 7, W::kPageOn, W::kStop});
    EXPECT_EQ(Command(1), (std::array{1, 0, 0, 22}));
    EXPECT_EQ(Command(20), (std::array{1, 0, 0, 22}));
    EXPECT_EQ(Command(21), (std::array{1, 0, 0, 22})) << "it may have been started since it said so";
    EXPECT_EQ(Command(40)[0], 0) << "its tick was taken away";
}

TEST_F(IduWindows, ARoomThatMissesAStopIsNamedAlsoWhenOthersHaveBeenStoppedSince)
{
    Connect(Type::Aeris5, {1, 20, 0});
    g_IduStatus[3].runMode = g_IduStatus[18].runMode = Unknown;
    CNewIDUControl window;
    Open(window);
    Click(window, {W::kSelectPage, W::kStop, W::kPageOn, W::kSelectPage, W::kStop});
    EXPECT_EQ(boxes.size(), 0u) << "they may still report";
    NoteAbsent(IduId(3));
    Advance(1000);
    EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_IDU_CTR_STOP_MISSED") + "\nIDU 3"});
    Advance(1000);
    EXPECT_EQ(boxes.size(), 0u);
}

TEST_F(IduWindows, ItTellsWhomStartAndStopReachOnWhichPage)
{
    Connect(Type::Aeris5, {1, 40, 0});
    CNewIDUControl window;
    Open(window);
    const auto told = [&] {
        const bool others = window.Child(W::kOtherPages)->IsShown();
        return Text(window, W::kReceivers) + (others ? " | " + Text(window, W::kOtherPages) : "");
    };
    EXPECT_EQ(told(), GetText("TXT_IDU_CTR_CHOOSE"));
    Click(window, {W::kSelectPage, W::kModeCool});
    EXPECT_EQ(told(), "Start and Stop send to IDU 1-16");
    Click(window, {W::kPageOn});
    EXPECT_EQ(told(), GetText("TXT_IDU_CTR_NONE_HERE") + " | Only Start sends to other pages: IDU 1-16");
    Click(window, {W::kRowBox + 3, W::kSelectPage}); // the rest of them
    EXPECT_EQ(told(), "Start and Stop send to IDU 17-32 | Only Start sends to other pages: IDU 1-16");
    Click(window, {W::kSelectPage, W::kAllOff});
    EXPECT_EQ(told(), "Start and Stop send to IDU 1-40");
}

TEST_F(IduWindows, NothingIsHandedOverBlindlyOrForNobody)
{
    Connect(Type::AerisIV, {1, 12, 0});
    g_IduStatus[3].runMode = Unknown;
    CIDUControl window;
    Open(window);
    EXPECT_FALSE(window.Child(W::kRowMode + 2)->IsShown());
    Click(window, {W::kRowBox, W::kStart, W::kStop});
    ASSERT_EQ(boxes.size(), 2u);
    EXPECT_TRUE(boxes[0].ends_with("IDU 3\n\n" + GetText("TXT_IDU_CTR_WAIT")) && boxes[1] == boxes[0]);

    g_IduStatus[3].runMode = Heat;
    Click(window, {W::kRowBox, W::kStart});
    EXPECT_EQ(boxes.back(), GetText("TXT_IDU_CTR_NONE"));
    EXPECT_EQ(Addressed(), Units{});

    Click(window, {W::kSelectPage, W::kModeStop, W::kStart});
    EXPECT_EQ(Command(12)[0], 1);
    EXPECT_EQ(Command(13)[0], 0) << "a unit without a row";
}

TEST_F(IduWindows, AUnitThatHasJustBeenConnectedIsNoDeadOne)
{
    Connect(Type::AerisIV, {1, 8, 0});
    CIDUControl window;
    Open(window);
    PassRounds(100);
    NoteIduCounted(9, true);
    Click(window, {W::kRowBox, W::kStop});
    EXPECT_EQ(std::exchange(boxes, {}),
              std::vector{GetText("TXT_IDU_CTR_UNKNOWN_BEYOND") + "\nIDU 9\n\n" + GetText("TXT_IDU_CTR_WAIT")});
    EXPECT_EQ(Addressed(), Units{});
    PassRounds(40);
    for (const bool counted : {false, true}) // a counter that begins anew passes 0
        NoteIduCounted(9, counted);
    PassRounds(30); // and it has not reported
    Click(window, {W::kStop});
    EXPECT_EQ(boxes.size(), 0u);
    EXPECT_EQ(Addressed(), Units{1});
}

TEST_F(IduWindows, OffersFollowTheOutdoorUnit)
{
    const struct {
        int type, outdoor;
        bool cool, heat, fan;
        int allOn; // the code, with "Heating" chosen beside it where that is possible
    } cases[] = {
        {Type::NeritII, 1, true, false, false, 2},
        {Type::NeritIV, 2, false, true, true, 3},
        {Type::NeritIV, 0, true, true, true, 3},
        {Type::NeritII_HR, 1, true, true, false, 3},
        {Type::AerisS_HS, 1, true, true, true, 3},
        {Type::SinglePressure, 0, true, true, true, 3},
        {Type::AerisIII, 0, true, true, false, 3},
        {Type::AerisIV, 0, true, true, true, 3}, // the mode of their outdoor unit is not known
        {Type::Aeris5, 2, false, true, true, 2},
        {Type::Aeris5, 0, true, true, true, 2},
        {Type::Aeris5, 1, true, false, true, 1},
        {Type::Kesto5_HR, 1, true, true, true, 2},
        {Type::GHP_III_Beta, 1, true, true, true, 4},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        Connect(c.type, {1, 1, 0});
        g_OduStatus[0].nMode = 0;
        CIDUControl older;
        CNewIDUControl newer;
        CNewGHPIDUControl gas;
        const IduWindow kind = CurrentModel().protocol.iduWindow;
        W& window = kind == IduWindow::Newer  ? static_cast<W&>(newer)
                    : kind == IduWindow::Ghp3 ? static_cast<W&>(gas)
                                              : older;
        Open(window);
        g_OduStatus[0].nMode = c.outdoor;
        Advance(2500);
        EXPECT_EQ(window.Child(W::kModeCool)->IsEnabled(), c.cool);
        EXPECT_EQ(window.Child(W::kAllHeat)->IsEnabled(), c.heat);
        EXPECT_EQ(window.Child(W::kModeFan)->IsEnabled(), c.fan);
        Click(window, {W::kAllHeat, W::kAllOn, W::kStart});
        EXPECT_EQ(Command(1), (std::array{1, c.allOn, 3, 22}));
    }
}

// Its units have reported again, but the round of the outdoor unit is not whole yet.
TEST_F(IduWindows, AfterAPauseAllOnStillFollowsTheOutdoorUnit)
{
    Connect(Type::Aeris5, {1, 1, 0});
    g_OduStatus[0].nMode = 2;
    CNewIDUControl window;
    Open(window);
    BeginGap();
    NoteReport(IduId(1));
    Advance(1000);
    EXPECT_FALSE(window.Child(W::kModeCool)->IsEnabled());
    Click(window, {W::kAllOn, W::kStart});
    EXPECT_EQ(Command(1), (std::array{1, 2, 3, 22}));
}

TEST_F(IduWindows, InWinterAllOnHeats)
{
    Connect(Type::AerisIV, {1, 3, 0}); // its outdoor unit does not tell its mode
    g_IduStatus[1] = g_IduStatus[2] = {.nFan = 1, .runMode = Heat};
    CIDUControl window;
    Open(window);
    const auto modeOfAllOn = [&] {
        Click(window, {W::kAllOn, W::kStart});
        return Command(3)[1];
    };
    EXPECT_EQ(modeOfAllOn(), 3);
    g_IduStatus[1] = g_IduStatus[2] = {.runMode = Stop};
    Advance(1000);
    EXPECT_EQ(modeOfAllOn(), 3) << "they were heating";
    g_IduStatus[1] = g_IduStatus[2] = {.nFan = 1, .runMode = Heat};
    Click(window, {W::kAllCool});
    Advance(1000);
    EXPECT_EQ(modeOfAllOn(), 2) << "he has chosen it";
}

TEST_F(IduWindows, AllOnLetsEachRoomGoOnAsItRuns)
{
    CIDUControl older;
    CNewIDUControl newer;
    CNewGHPIDUControl gas;
    const struct {
        W& window;
        int type, cools, heats;
    } cases[] = {{older, Type::NeritII_HR, 2, 3}, {newer, Type::Kesto5_HR, 1, 2}, {gas, Type::GHP_III, 0, 4}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        Connect(c.type, {1, 5, 0});
        g_IduStatus[1] = {.nFan = 1, .runMode = Cool}; // the servers
        g_IduStatus[2] = g_IduStatus[3] = {.nFan = 1, .runMode = Heat};
        g_IduStatus[4] = {.nFan = 1, .runMode = Fan};
        const auto modes = [&](std::initializer_list<int> buttons) {
            Click(c.window, buttons);
            return std::array{Command(1)[1], Command(2)[1], Command(4)[1], Command(5)[1]};
        };
        Open(c.window);
        EXPECT_EQ(modes({W::kAllOn, W::kStart}), (std::array{c.cools, c.heats, c.heats, c.heats}));
        EXPECT_EQ(Command(1)[2], 3);
        for (int n = 1; n <= 5; ++n)
            g_IduStatus[n] = {.runMode = Stop};
        Click(c.window, {W::kAllOn}); // after "all off" they heat again
        g_IduStatus[1] = {.nFan = 1, .runMode = Cool};
        EXPECT_EQ(modes({W::kStart}), (std::array{c.cools, c.heats, c.heats, c.heats})) << "switched on in its room";
        EXPECT_EQ(modes({W::kAllHeat, W::kAllOff, W::kAllOn, W::kStart}),
                  (std::array{c.heats, c.heats, c.heats, c.heats}))
            << "he has chosen it";
        c.window.Show(false);
        EXPECT_EQ(boxes.size(), 0u);
    }
}

// The first one to report may be the only one that cools.
TEST_F(IduWindows, BehindAPauseTheMarkedModeWaitsForAllRooms)
{
    Connect(Type::Kesto5_HR, {1, 3, 1});
    g_IduStatus[1] = {.nFan = 1, .runMode = Cool};
    g_IduStatus[2] = g_IduStatus[3] = {.nFan = 1, .runMode = Heat};
    CNewIDUControl window;
    Open(window);
    const auto heats = [&] { return window.Sheet().Check(W::kAllHeat).GetCheck(); };
    EXPECT_TRUE(heats());
    BeginGap();
    for (const int unit : {1, 2, 3}) {
        Advance(1000);
        EXPECT_TRUE(heats()) << unit - 1 << " have reported";
        g_IduStatus[unit].runMode = unit == 2 ? Heat : Cool; // the cable has been moved
        NoteReport(IduId(unit));
    }
    Advance(1000);
    EXPECT_FALSE(heats());
}

// He lets three rooms heat, and pauses the display at once. Behind the pause they still say what they did before.
TEST_F(IduWindows, AllOnTurnsNoRoomBackThatIsLateToTellOfItsOrder)
{
    constexpr int kHeats = 2;
    Connect(Type::Kesto5_HR, {1, 4, 1});
    g_IduStatus[1] = g_IduStatus[2] = {.nFan = 3, .runMode = Cool};
    CNewIDUControl window;
    Open(window);
    Click(window, {W::kSelectPage, W::kRowBox + 3, W::kModeHeat, W::kFanHigh, W::kStart});
    for (const int n : {1, 2, 3})
        NoteIduOrder(n, g_IDUCommand[n - 1]);
    BeginGap();
    const auto report = [&](std::array<IduMode, 4> modes) {
        for (const int n : {1, 2, 3, 4}) {
            NoteReport(IduId(n));
            NoteIduReport(n, modes[n - 1]);
        }
        Advance(1000);
    };
    report({Cool, Cool, Stop, Stop});
    Click(window, {W::kAllOn, W::kStart});
    EXPECT_EQ(std::exchange(boxes, {}),
              std::vector{GetText("TXT_IDU_CTR_UNKNOWN") + "\nIDU 1-3\n\n" + GetText("TXT_IDU_CTR_WAIT")});
    report({Heat, Heat, Heat, Stop});
    Click(window, {W::kStart});
    for (const int n : {1, 2, 3, 4})
        EXPECT_EQ(Command(n), (std::array{1, kHeats, 3, 22})) << "not by what they did before";
    EXPECT_EQ(boxes.size(), 0u);
}

// He presses it behind a pause, and need not press it again.
TEST_F(IduWindows, AllOnWaitsForRoomsThatHaveYetToReport)
{
    constexpr int kCools = 1, kHeats = 2;
    for (const int type : {int(Type::Kesto5_HR), int(Type::Aeris5)}) {
        SCOPED_TRACE(type);
        Connect(type, {1, 5, 0});
        CNewIDUControl window;
        Open(window);
        const auto shown = [&](int control) { // the rows
            Units rows;
            for (int row = 0; row < 5; ++row)
                if (window.Child(control + row)->IsShown())
                    rows.push_back(row + 1);
            return rows;
        };
        const auto allReport = [&](std::array<IduMode, 5> modes) {
            for (const int n : {1, 2, 3, 4, 5}) {
                g_IduStatus[n] = {.nFan = 1, .runMode = modes[n - 1]};
                NoteReport(IduId(n));
            }
        };
        allReport({Cool, Cool, Stop, Stop, Fan});
        Advance(1000);
        BeginGap();
        Click(window, {W::kAllOn});
        EXPECT_EQ(shown(W::kRowMode), Units{}) << "nobody knows what they do";
        g_IduStatus[1] = {.nFan = 1, .runMode = Cool};
        for (const int n : {1, 3, 4, 5})
            NoteReport(IduId(n));
        Advance(1000);
        EXPECT_EQ(shown(W::kRowMode), Units{1});
        EXPECT_EQ(shown(W::kRowWish), (Units{1, 2, 3, 4, 5}));
        Click(window, {W::kStart});
        EXPECT_EQ(std::exchange(boxes, {}).size(), 1u) << "not all have reported";

        allReport({Heat, Heat, Stop, Stop, Fan}); // just before he presses it again
        Click(window, {W::kStart});
        EXPECT_EQ(Addressed(), (Units{1, 2, 3, 4, 5}));
        for (const int n : {1, 2, 3, 4, 5})
            EXPECT_EQ(Command(n), (std::array{1, kHeats, 3, 22}));

        allReport({Stop, Stop, Stop, Stop, Stop});
        Click(window, {W::kAllOn});
        EXPECT_EQ(shown(W::kRowMode), (Units{1, 2, 3, 4, 5}));
        allReport({Cool, Cool, Cool, Stop, Stop}); // the mark moves
        Advance(1000);
        Click(window, {W::kStart});
        for (const int n : {1, 2, 3})
            EXPECT_EQ(Command(n), (std::array{1, kCools, 3, 22}));
        for (const int n : {4, 5})
            EXPECT_EQ(Command(n), (std::array{1, kHeats, 3, 22})) << "what it has got stays";

        Click(window, {W::kAllOn});
        BeginGap();
        Advance(1000);
        EXPECT_EQ(shown(W::kRowMode), Units{});
        window.Show(false);
        Advance(0);
        EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_IDU_CTR_NEVER_SENT") + "\nIDU 1-5"});
    }
}

TEST_F(IduWindows, ARoomWithoutPowerKeepsAllOnFromStartingTheOthersForAMinuteOnly)
{
    Connect(Type::Kesto5_HR, {1, 3, 1});
    g_IduStatus[2].runMode = Unknown;
    CNewIDUControl window;
    Open(window);
    Click(window, {W::kAllOn, W::kRowBox + 1});
    for (const bool forced : {true, false}) {
        g_OduControlPending = forced;
        Click(window, {W::kStart});
        EXPECT_EQ(Addressed(), Units{});
        EXPECT_EQ(std::exchange(boxes, {}),
                  std::vector{GetText("TXT_IDU_CTR_MODE_WAITS") + "\nIDU 2\n\n" +
                              GetText(forced ? "TXT_IDU_CTR_WAIT_FORCED" : "TXT_IDU_CTR_WAIT")});
    }
    PassRounds(65);
    Click(window, {W::kStart});
    EXPECT_EQ(Addressed(), (Units{1, 3})) << "without a second click";
    EXPECT_EQ(Command(1), (std::array{1, 1, 3, 22}));
    g_IduStatus[1] = g_IduStatus[3] = {.nFan = 3, .runMode = Cool};
    g_IduStatus[2] = {.nFan = 1, .runMode = Heat}; // its breaker is on again
    Click(window, {W::kAllOn, W::kStart});
    EXPECT_EQ(Command(2), (std::array{1, 2, 3, 22}));
    EXPECT_EQ(boxes.size(), 0u);
}

// Its breaker has been off for minutes when he pauses the display.
TEST_F(IduWindows, ARoomThatWasSilentBeforeAPauseDoesNotKeepAllOnFromStartingTheOthers)
{
    Connect(Type::Kesto5_HR, {1, 3, 1});
    g_IduStatus[2].runMode = Unknown;
    CNewIDUControl window;
    Open(window);
    PassRounds(65);
    BeginGap();
    for (const int n : {1, 3})
        NoteReport(IduId(n));
    g_OduControlPending = 1; // which may be all that keeps it silent
    Click(window, {W::kAllOn, W::kRowBox + 1, W::kStart});
    EXPECT_EQ(std::exchange(boxes, {}).size(), 1u);
    EXPECT_EQ(Addressed(), Units{});
    g_OduControlPending = 0;
    Click(window, {W::kStart});
    EXPECT_EQ(Addressed(), (Units{1, 3}));
    EXPECT_EQ(boxes.size(), 0u);
}

// A guest may change it over before he presses START.
TEST_F(IduWindows, AllOnFollowsTheOutdoorUnitAndWhatHeHasChosenDoesNot)
{
    constexpr int kStops = 0, kCools = 1, kHeats = 2, kVentilates = 3;
    const struct {
        int outdoor;
        std::initializer_list<int> clicks, outdoorThen;
        int mode;
    } cases[] = {
        {kStops, {W::kAllOn}, {kHeats}, kHeats},
        {kCools, {W::kAllOn}, {kHeats}, kHeats},
        {kCools, {W::kAllOn}, {kStops}, kCools},
        {kStops, {W::kAllOn}, {kHeats, kStops}, kCools}, // the guest had pressed the wrong button
        {kStops, {W::kAllCool}, {kHeats}, kCools},
        {kHeats, {W::kAllHeat, W::kAllOn}, {kCools}, kHeats},
        {kStops, {W::kAllOn, W::kModeFan}, {kHeats}, kVentilates},
        {kCools, {W::kAllOn, W::kAllOff}, {kHeats}, kStops},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        Connect(Type::Aeris5, {1, 2, 0});
        g_OduStatus[0].nMode = c.outdoor;
        CNewIDUControl window;
        Open(window);
        Click(window, c.clicks);
        for (const int mode : c.outdoorThen) {
            g_OduStatus[0].nMode = mode;
            Advance(1000);
        }
        Click(window, {W::kStart});
        EXPECT_EQ(Command(1)[1], c.mode);
        EXPECT_EQ(boxes.size(), 0u);
    }
}

TEST_F(IduWindows, WhatIsChosenIsMarkedUntilItIsSentAndNamedWhenItNeverWas)
{
    Connect(Type::Aeris5, {1, 20, 0});
    for (const int unit : {1, 2, 18})
        g_IduStatus[unit] = {.fAir = 21, .nFan = 2, .runMode = Heat};
    CNewIDUControl window;
    const auto marked = [&] {
        Units units;
        for (int row = 0; row < W::kRows; ++row)
            if (window.Child(W::kRowWish + row)->IsShown())
                units.push_back(row + 1);
        EXPECT_TRUE(units.empty() || window.Child(W::kNotSent)->IsShown());
        return units;
    };
    Open(window);
    Click(window, {W::kAllOff});
    EXPECT_EQ(marked(), (Units{1, 2})) << "the others are off";
    Portray(window, "idu-not-sent");
    window.Show(false);
    Advance(0);
    EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_IDU_CTR_NEVER_SENT") + "\nIDU 1-2, 18"});

    window.Show(); // only ticks are left
    EXPECT_EQ(marked(), Units{});
    window.Show(false);
    window.Show();
    Click(window, {W::kAllOff, W::kStop});
    for (int n = 1; n <= 20; ++n)
        NoteIduOrder(n, g_IDUCommand[n - 1]);
    window.Show(false);
    Advance(0);
    EXPECT_EQ(boxes.size(), 0u);
}

TEST_F(IduWindows, WhileAnOutdoorUnitIsForcedHeIsToldWhatEndsTheWait)
{
    Connect(Type::Aeris5, {1, 2, 0});
    g_IduStatus[2].runMode = Unknown;
    CNewIDUControl window;
    Open(window);
    for (const bool forced : {false, true}) {
        g_OduControlPending = forced;
        Click(window, {W::kRowBox + 1, W::kStart, W::kRowBox + 1});
        ASSERT_EQ(boxes.size(), 1u);
        EXPECT_TRUE(std::exchange(boxes, {})[0].ends_with(
            "IDU 2\n\n" + GetText(forced ? "TXT_IDU_CTR_WAIT_FORCED" : "TXT_IDU_CTR_WAIT")));
    }
}

TEST_F(IduWindows, PagesWrapAndTemperaturesHaveLimits)
{
    Connect(Type::Aeris5, {1, 20, 0});
    g_IduStatus[18].fAir = 300;
    CNewIDUControl window;
    Open(window);
    Click(window, {W::kPageBack});
    EXPECT_TRUE(Text(window, W::kPageTitle).ends_with("3/4"));
    EXPECT_TRUE(window.Child(W::kRowBox + 3)->IsShown());
    EXPECT_FALSE(window.Child(W::kRowBox + 4)->IsShown());
    EXPECT_EQ(Text(window, W::kRowRoom), "24.00");
    EXPECT_EQ(Text(window, W::kRowRoom + 1), "-");

    const auto press = [&](int number, int times) {
        while (times-- > 0)
            Click(window, {number});
        return Text(window, W::kRowSet);
    };
    Click(window, {W::kPageOn, W::kRowBox});
    EXPECT_EQ(press(W::kCooler, 7), "18");
    Click(window, {W::kModeHeat});
    EXPECT_EQ(press(W::kCooler, 3), "16");
    g_Setup.Temp = 1;
    EXPECT_EQ(press(W::kWarmer, 15), "86.0");
    EXPECT_EQ(Text(window, W::kRowSet + 1), "71.6");
    EXPECT_EQ(Text(window, W::kRowRoom), "75.20");
}

TEST_F(IduWindows, TheLargeTemperatureIsThatOfTheTickedUnits)
{
    Connect(Type::Aeris5, {1, 3, 0});
    CNewIDUControl window;
    Open(window);
    EXPECT_EQ(Text(window, W::kTemperature), "-");
    Click(window, {W::kRowBox, W::kWarmer, W::kWarmer, W::kWarmer});
    EXPECT_EQ(Text(window, W::kTemperature), "25 °C");
    Click(window, {W::kStart, W::kRowBox, W::kRowBox + 1});
    EXPECT_EQ(Text(window, W::kTemperature), "22 °C");
    Click(window, {W::kRowBox});
    EXPECT_EQ(Text(window, W::kTemperature), "-") << "they get 25 and 22";
    Click(window, {W::kCooler});
    EXPECT_EQ(Text(window, W::kTemperature), "24 °C");
    Click(window, {W::kStart});
    EXPECT_EQ(Command(1)[3], 24);
    EXPECT_EQ(Command(2)[3], 24);
}

TEST_F(IduWindows, AUnitThatIsOffGetsNothingWithoutAMode)
{
    Connect(Type::Aeris5, {1, 3, 0});
    g_IduStatus[1] = {.nFan = 1, .runMode = Heat};
    CNewIDUControl window;
    Open(window);
    Click(window, {W::kSelectPage, W::kRowBox + 2});
    for (const int fan : {1, 3}) { // the second time he has chosen one
        if (fan == 3)
            Click(window, {W::kFanHigh});
        Click(window, {W::kStart});
        EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_IDU_CTR_NO_MODE") + "\nIDU 2"});
        EXPECT_EQ(Command(1), (std::array{1, 2, fan, 22}));
        EXPECT_EQ(Command(2)[0], 0);
    }
    Click(window, {W::kModeCool, W::kStart});
    EXPECT_EQ(Command(2), (std::array{1, 1, 3, 22}));
    NoteIduOrder(2, g_IDUCommand[1]);
    Click(window, {W::kModeStop, W::kStart});
    NoteIduOrder(2, g_IDUCommand[1]);
    Click(window, {W::kWarmer, W::kStart}); // for when it runs again
    EXPECT_EQ(Command(2), (std::array{1, 0, 3, 23}));
    EXPECT_EQ(boxes.size(), 0u);
}

TEST_F(IduWindows, ValveValuesHaveTheScaleOfTheirModel)
{
    const struct {
        int type;
        EevKind kind;
        std::array<int, 4> scale; // least, most, divisor, offset
    } cases[] = {
        {Type::GHP_III, EevKind::Original, {0, 2000, 1, 0}},
        {Type::GHP_II, EevKind::Original, {0, 2000, 10, 0}},
        {Type::AerisS, EevKind::Pulse, {0, 2000, 1, 0}},
        {Type::AerisS_HS, EevKind::Pulse, {0, 2000, 10, 0}},
        {Type::GHP_III_HW, EevKind::FanSpeed, {0, 2000, 10, 0}},
        {Type::GHP_III_Beta, EevKind::Correction, {-127, 127, 1, 0}},
        {Type::GHP_II, EevKind::Correction, {-30, 224, 1, 31}},
    };
    for (const auto& c : cases) {
        SetModelType(c.type);
        const auto [least, most, divisor, offset] = CIDULEVControl::ScaleOf(c.kind);
        EXPECT_EQ((std::array{least, most, divisor, offset}), c.scale) << c.type;
    }
}

// What the engineer types as single pulses goes out as it stands, or in tens of pulses. A model that is asked for in
// the wrong unit gets a tenth of them, or ten times as much.
TEST_F(IduWindows, EveryModelTakesSinglePulsesInItsOwnUnit)
{
    using namespace Type;
    const struct {
        int divisor;
        std::vector<int> types;
    } cases[] = {
        {1,
         {AerisIV, AerisIV_HR, AerisIV_Plus, AerisS, Aeris5_HR, Aeris5, Aeris5_A, Aeris5_H, Kesto5, Kesto5_HR,
          VantaJorin, VantaJorin_R, SystemBoiler, Aeris5_UXC}},
        {10, {AerisII_MM,  AerisII_MS, HighTemp,     Pixo,        NeritS,      NeritII,   NeritII_HR, Package,
              Jorin,       Orbel,      OrbelIII,     OrbelIII_3P, AerisIII_HR, AerisIII,  NeritIV,    GHP_II,
              GHP_III,     AerisS_HS,  AerisM,       AerisS_HR,   NeritIV_HR,  Residence, SlimJorin,  PackageII,
              PackageII_B, NeritIV_A,  GHP_III_Beta, GHP_III_HW,  VantaCDU,    Davedu,    Vizudi}},
    };
    for (const int type : TypesThat([](const ModelType& model) { return model.Has(Feature::ValveControl); }))
        if (const auto* const c =
                CaseOf(type, cases,
                       "Does it take single pulses? Then it belongs into kSinglePulseTypes of "
                       "tools/idu/IDULEVControl.cpp. Enter it in tests/tools/IduWindowTest.cpp too.")) {
            SetModelType(type);
            EXPECT_EQ(CIDULEVControl::ScaleOf(EevKind::Pulse).divisor, c->divisor) << type;
        }
}

// Frames for groups of ten, and some rooms have no power.
TEST_F(IduWindows, TheLongestListsOfReceiversAreRead)
{
    Connect(Type::AerisIV, {1, 64, 0});
    CIDUControl window;
    Open(window);
    for (const int unit : {23, 24, 26, 27, 29, 30, 35, 38, 41, 44})
        g_IduStatus[unit].runMode = Unknown;
    for (int second = 0; second < 100; ++second) {
        Advance(1000);
        CountHearing();
        NoteRound();
    }
    const auto tick = [&](std::initializer_list<int> units) {
        for (const int unit : units)
            Click(window, {W::kRowBox + (unit - 1) % W::kRows});
    };
    tick({7, 8, 10, 11, 13, 14, 16});
    Click(window, {W::kPageOn});
    tick({17, 19, 20, 22});
    Click(window, {W::kPageOn});
    tick({33, 34, 36, 37, 39, 40, 42, 43, 45, 46});
    Portray(window, "idu-receivers");
    EXPECT_TRUE(Text(window, W::kReceivers).ends_with("IDU 33-34, 36-37, 39-40, 42-43, 45-46"));
    EXPECT_TRUE(Text(window, W::kOtherPages).ends_with("IDU 7-8, 10-11, 13-14, 16-17, 19-20, 22"));
    EXPECT_TRUE(Text(window, W::kWarning).ends_with("IDU 23-24, 26-27, 29-30, 35, 38, 41, 44"));
}

TEST_F(IduWindows, Pictures)
{
    for (const int units : {1, 64}) {
        for (const int fahrenheit : {0, 1}) {
            Connect(Type::Aeris5_HR, {1, units, 1});
            g_Setup.Temp = fahrenheit;
            for (int n = 1; n <= units; ++n)
                g_IduStatus[n] = {.fAir = -10 + 0.9f * float(n), .nFan = n % 4, .runMode = IduMode(n % 4)};
            CNewIDUControl window;
            Open(window);
            Click(window, {W::kSelectPage, W::kPageBack, W::kRowBox + 1, W::kRowBox + 3, W::kRowBox + 4});
            Portray(window, Format("idu-%d-%c", units, "CF"[fahrenheit]));
        }
    }
}
} // namespace
