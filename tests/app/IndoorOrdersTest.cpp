// Orders in a row, at the pace of the line. The simulated indoor units are the judge, and they report late.

#include "platform/core/Clock.h"
#include "platform/ui/Dialogs.h"
#include "proto/CommandState.h"
#include "tests/app/WholeProgram.h"
#include "tests/tools/ControlWindow.h"
#include "tests/tools/Handling.h"
#include "tools/idu/IDUControl.h"

#include <map>
#include <ranges>
#include <set>

namespace
{
using Idu = CIduWindow;
using Texts = std::vector<std::string>;

// What a unit does: 0 stands still, else it cools at this fan speed.
constexpr int kOff = 0, kMiddle = 2, kHigh = 3;

PeerBytes Page(const std::string& text)
{
    PeerBytes bytes;
    EXPECT_TRUE(ReadPeerBytes(text, bytes)) << text;
    return bytes;
}

// The system gets so many ordinary indoor units in the place of its own.
void Refit(PeerSystem& system, int units)
{
    const auto replace = [&](auto isOfUnit, const char* format, int firstAddress) {
        for (PeerSystem::Answer& answer : system.answers)
            if (std::vector<PeerBytes>& frames = answer.turns[0]; std::erase_if(frames, isOfUnit) > 0)
                for (int n = 0; n < units; ++n) {
                    std::string text = format;
                    text.replace(text.find("NN"), 2, Format("%02X", unsigned(firstAddress + n)));
                    frames.insert(frames.end() - (system.framing == "page14"), Page(text));
                }
    };
    if (system.framing == "line") {
        replace([](const PeerBytes& b) { return b[0].value != 'X'; }, "NN 00 05 70 72 70 len=18", 1);
    } else if (system.framing == "packets") {
        replace([](const PeerBytes& b) { return b[13].value == 0x04; },
                "56 00 04 44 55 80 FF 04 44 55 00 NN 02 04 00 00 386:0=00 387:0=00 390:1=70 393:0=00 394:0=00", 101);
    } else if (system.framing == "page14") {
        replace([](const PeerBytes& b) { return b[2].value == 0x6A; }, "02 00 6A NN 00 00 05 00 00 70 72 70 len=16", 1);
        system.answers[0].turns[0][0].at(28).value = units;
    } else { // the 13-byte link with four pages an outdoor unit
        std::erase_if(system.answers, [](const PeerSystem::Answer& answer) { return answer.head[0].value >= 0x10; });
        for (int n = 0; n < 5; ++n) {
            std::string counts = Format("%02X", unsigned(0x74 + n));
            for (int counted = 15 * n; counted < std::min(units, 15 * n + 15); ++counted)
                counts += " 0A";
            system.answers.push_back({Page(Format("%02X", unsigned(0x10 + n))), {{Page(counts)}}});
        }
        for (unsigned n = 1; n < unsigned(units); n += 2)
            system.answers.push_back(
                {Page(Format("%02X", 0x15 + n / 2)),
                 {{Page(Format("%02X 00 05 00 00 70 72 70 %02X 00 05 00 00 70 72 70", n, n + 1))}}});
    }
    system.settings["UnitOfIDU"] = std::to_string(units);
}

// The frame in which unit n reports; on the 13-byte link it has that of its neighbour.
PeerBytes ReportOf(int n, const std::string& framing)
{
    const char* const format = framing == "page14"    ? "02 .. 6A %02X"
                               : framing == "packets" ? "56 .. 04 44 55 80 FF 04 44 55 00 %02X 02 04"
                               : framing == "page13" || framing == "line" ? "%02X"
                                                                          : "02 .. 29 .. %02X";
    std::string text = format;
    text.replace(text.find("%02X"), 4,
                 Format("%02X", framing == "packets"  ? 100 + n
                                : framing == "page13" ? n - 1 + n % 2
                                                      : n));
    return Page(text);
}

struct Site {
    const char* name; // of the page file
    int units;
    int entered = units; // in the model dialog
};

class IndoorOrders : public WholeProgram
{
protected:
    void TearDown() override
    {
        Application::SetQuitHook(nullptr);
        WholeProgram::TearDown();
    }

    // `state`: what unit n does at first.
    void Connect(const Site& site, const std::function<int(int)>& state, int late = 8000)
    {
        Quit();
        ResetState();
        PeerSystem system = System(site.name);
        if (ParseInt(system.settings["UnitOfIDU"]) != site.units)
            Refit(system, site.units);
        system.settings["UnitOfIDU"] = std::to_string(site.entered);
        Plug(system, "Lab=1\n[Saving]\nPopUp=0\n");
        FitOut(system, site.units, state, late);

        Launch();
        Probe::WhileModal([this, site](Window& dialog) {
            if (!dynamic_cast<CModelSelect*>(&dialog))
                return Advance(500);
            dynamic_cast<CZtEdit&>(*dialog.Child(CModelSelect::kIduCount)).SetText(std::to_string(site.entered));
            ConfirmModel(dialog);
        });
        const auto entered = std::span(g_IduStatus).subspan(1, std::size_t(site.entered));
        for (int second = 0; second < 100 && std::ranges::count(entered, IduMode::Unknown, &IDU_STATUS::runMode);
             ++second)
            Advance(1000);
        Advance(3000);
        ASSERT_EQ(g_System.UnitOfIDU, site.entered);
        boxes.clear();
        OpenWindow();
    }
    void FitOut(const PeerSystem& system, int count, const std::function<int(int)>& state, int late)
    {
        unit->UseBlocks(62, system.framing == "line" || system.framing == "page13" ? 16 : 300);
        unit->m_loses = [this, framing = system.framing](Bytes frame) {
            return std::ranges::any_of(silent, [&](int n) { return Begins(frame, ReportOf(n, framing)); });
        };
        PeerIndoorUnits& units = unit->IndoorUnits();
        units.m_late = late;
        ordered.assign(1, kOff);
        for (int n = 1; n <= count; ++n) {
            ordered.push_back(state(n));
            units.Set(n, ordered.back() != kOff, ordered.back());
        }
        seen = ordered;
        units.m_onObeyed = [this] { Judge(); };
        like = system;
    }
    // To a machine of the same kind.
    void MoveCable(const std::function<int(int)>& state)
    {
        const int late = unit->IndoorUnits().m_late, count = int(seen.size()) - 1;
        line->Unplug();
        Advance(2000);
        line.reset();
        line.emplace(g_Parser.m_CommPort, unit.emplace(like));
        FitOut(like, count, state, late);
    }
    void SwitchAtTheWall(int n, int state)
    {
        unit->IndoorUnits().Set(n, state != kOff, state);
        ordered[n] = seen[n] = state;
    }
    void OpenWindow()
    {
        View().OpenIduControl();
        window = Find<Idu>();
        ASSERT_TRUE(window && window->IsShown());
        page = 0;
    }

    int Does(int n)
    {
        const PeerIndoorUnits::Unit& state = unit->IndoorUnits().Now()[n];
        return state.mode == 0 ? kOff : state.mode == 1 ? state.fan : -1;
    }
    // A unit changes only to what it was last ordered.
    virtual void Judge()
    {
        for (int n = 1; n < int(seen.size()); ++n)
            if (const int does = Does(n); std::exchange(seen[n], does) != does)
                EXPECT_EQ(does, ordered[n]) << "nobody has ordered this for unit " << n;
    }
    void AwaitAllSent()
    {
        for (int second = 0; second < 200 && g_Parser.CurrentController()->IduCommandsWait(); ++second)
            Advance(1000);
    }
    void ExpectAllAsOrdered()
    {
        AwaitAllSent();
        EXPECT_EQ(seen, ordered);
        EXPECT_EQ(std::exchange(boxes, {}), Texts());
    }

    void TurnPage()
    {
        Click(*window, {Idu::kPageOn});
        page = Idu::kRows * (page + 1) < g_System.UnitOfIDU ? page + 1 : 0;
    }
    void Tick(int n)
    {
        while (page != (n - 1) / Idu::kRows)
            TurnPage();
        Click(*window, {Idu::kRowBox + (n - 1) % Idu::kRows});
    }
    // These units alone, of one page.
    void Order(std::initializer_list<int> units, int state)
    {
        for (const int n : units) {
            Tick(n);
            ordered[n] = state;
        }
        if (state == kOff)
            Click(*window, {Idu::kStop});
        else
            Click(*window, {Idu::kModeCool, Idu::kFanLow + state - 1, Idu::kStart});
        for (const int n : units)
            Tick(n);
    }
    static std::string NotKnown(const char* why, const char* units)
    {
        return GetText(why) + "\nIDU " + units + "\n\n" + GetText("TXT_IDU_CTR_WAIT");
    }
    std::string Warning() { return window->Sheet().Label(Idu::kWarning).GetText(); }

    Idu* window = nullptr;
    int page = 0;
    std::vector<int> ordered, seen; // unit n stands at n
    std::set<int> silent;           // these units do not report
    PeerSystem like;
};

int Running(int)
{
    return kMiddle;
}
int Stopped(int)
{
    return kOff;
}

// ---- One order after the other

struct Step {
    int unit, state;
    int pause = 0; // seconds, after it
};
struct Row {
    const char* name;
    Site site;
    int (*state)(int);
    std::vector<Step> steps;
};
// clang-format off
const Row kRows[] = {
    {"AStoppedNeighbourStaysOff",     {"36-large", 64}, Running, {{61, kOff, 6}, {62, kOff}}},
    {"AStartedNeighbourRunsOn",       {"23", 6},        Stopped, {{1, kHigh, 4}, {2, kHigh}}},
    {"TheSameOnThe13ByteLink",        {"6", 6},         Stopped, {{1, kHigh, 4}, {2, kOff}}},
    // The unit says "off" before it has told of its start.
    {"AnOldReportConfirmsNothing",    {"32", 6},        Stopped, {{1, kHigh, 4}, {1, kOff, 6}, {2, kOff}}},
    {"ASecondOrderCarriesTheFirst",   {"53-large", 64}, Running, {{64, kOff, 4}, {1, kOff}}},
    {"ToAnotherGroupOfTen",           {"23", 24},       Running, {{24, kOff}, {1, kOff}, {23, kOff}, {10, kOff}}},
    {"OnTheLine",                     {"53-line", 64},  Running, {{64, kOff, 4}, {1, kOff}}},
    {"HeardBeyondTheCount",           {"32", 9, 4},     Running, {{1, kHigh}}},
    {"CountedBeyondTheCount",         {"6", 6, 4},      Running, {{1, kHigh}}},
    {"CountedInTheNextSummary",       {"22", 20, 12},   Running, {{12, kOff}}},
};
// clang-format on
void PrintTo(const Row& row, std::ostream* out)
{
    *out << row.name;
}

class OrdersInARow : public IndoorOrders, public testing::WithParamInterface<Row>
{
};
INSTANTIATE_TEST_SUITE_P(Of, OrdersInARow, testing::ValuesIn(kRows), testing::PrintToStringParamName());

TEST_P(OrdersInARow, ReachTheirUnitsAndNoOthers)
{
    Connect(GetParam().site, GetParam().state);
    for (const Step& step : GetParam().steps) {
        Order({step.unit}, step.state);
        Advance(1000 * step.pause);
    }
    ExpectAllAsOrdered();
}

// ---- Where something is broken, or somebody is in the room

const Site kSites[] = {{"53", 6}, {"23", 6}, {"6", 6}, {"53-line", 6}, {"53-packets", 6}};

TEST_F(IndoorOrders, ADeadUnitBarsNoOtherAndIsNotStarted)
{
    for (const char* system : {"53", "23", "53-line", "53-packets"}) {
        Connect({system, 6}, Running);
        const bool inFrames = std::string_view(system) == "23"; // of its neighbours
        silent = {3};
        Advance(5000);
        SwitchAtTheWall(3, kOff);
        Advance(180'000);
        Tick(1);
        Advance(500);
        EXPECT_EQ(Warning().ends_with(GetText("TXT_IDU_CTR_BLIND") + "IDU 3"), inFrames) << Warning();
        if (inFrames)
            Portray(*window, "idu-silent-neighbour");
        Tick(1);
        Order({1}, kHigh);
        ExpectAllAsOrdered();
        Order({2}, kOff);
        ExpectAllAsOrdered();

        Tick(3);
        Click(*window, {Idu::kWarmer, Idu::kStart});
        EXPECT_EQ(std::exchange(boxes, {}), Texts{NotKnown("TXT_IDU_CTR_UNKNOWN", "3")});
        ExpectAllAsOrdered();
        silent.clear();
    }
}

// They run on in the morning, when their breaker is on again.
TEST_F(IndoorOrders, RoomsWithoutPowerThatMissAStopAreNamed)
{
    const Texts named = {GetText("TXT_IDU_CTR_STOP_MISSED") + "\nIDU 17-20"};
    for (const Site& site : {Site{"53-large", 64}, {"23", 24}, {"53-line", 24}}) {
        SCOPED_TRACE(site.name);
        Connect(site, Running);
        const auto allOff = [this](int seconds) {
            std::ranges::fill(ordered, kOff);
            Click(*window, {Idu::kAllOff, Idu::kStop});
            Advance(seconds * 1000);
            return std::exchange(boxes, {});
        };
        EXPECT_EQ(allOff(100), Texts());
        silent = {17, 18, 19, 20};
        Advance(400'000);
        EXPECT_EQ(allOff(1), named);
        View().PauseDisplay();
        EXPECT_EQ(allOff(1), named) << "he closes the window, and goes home";
        View().PauseDisplay();
        EXPECT_EQ(allOff(1), named);

        View().RefreshModel(); // the others have still to report, too
        Advance(30'000);
        OpenWindow();
        boxes.clear();
        EXPECT_EQ(allOff(1), Texts());
        Advance(400'000);
        EXPECT_EQ(boxes, named);
        silent.clear();
    }
}

TEST_F(IndoorOrders, ANeighbourThatHasNotBeenHeardForAWhileRunsOn)
{
    const struct {
        Site site;
        int delay;   // ms, of each reply
        int seconds; // of silence: nearly the time that it has
    } cases[] = {{{"23", 6}, 0, 50}, {{"36-large", 64}, 0, 50}, {{"22", 64}, 0, 50}, {{"22", 64}, 400, 80}};
    for (const auto& [site, delay, seconds] : cases) {
        Connect(site, Running);
        if (delay)
            unit->Disturb({.kind = PeerFault::kDelay, .times = 1'000'000, .ms = delay});
        Advance(200'000);
        silent = {3, 4};
        Advance(seconds * 1000);
        Order({1}, kOff);
        AwaitAllSent();
        EXPECT_EQ(seen, ordered)
            << "An order for unit 1 has stopped others, which run but were not heard for " << seconds
            << " s. One frame commands them all, and a unit that counts as off is told to stop. So that time "
               "(IsIduAwaited in proto/IduOrders.cpp) must not be shorter than a running unit may be unheard on a bad "
               "line.";
        silent.clear();
    }
}

TEST_F(IndoorOrders, AUnitThatIsDeadFromTheBeginningBarsTheOthersForAMinute)
{
    for (const Site& site : {Site{"23", 6}, Site{"36-large", 64}, Site{"22", 64}}) {
        Connect(site, Running, 0);
        silent = {3, 4};
        Advance(3000);
        View().RefreshModel();
        Advance(10'000);
        OpenWindow();
        Tick(1);
        Click(*window, {Idu::kStop});
        EXPECT_EQ(std::exchange(boxes, {}), Texts{NotKnown("TXT_IDU_CTR_UNKNOWN_OTHERS", "3-4")});
        Advance(80'000);
        Click(*window, {Idu::kStop});
        ordered[1] = ordered[3] = ordered[4] = kOff;
        ExpectAllAsOrdered();
        silent.clear();
    }
}

TEST_F(IndoorOrders, RowsThatHeHasNotChangedFollowTheirUnits)
{
    for (const Site& site : kSites) {
        Connect(site, [](int n) { return n == 4 ? kOff : kMiddle; });
        Tick(5);
        Click(*window, {Idu::kModeStop});
        Tick(5); // taken back
        SwitchAtTheWall(2, kOff);
        SwitchAtTheWall(4, kHigh);
        Advance(120'000);
        Click(*window, {Idu::kSelectPage, Idu::kWarmer, Idu::kWarmer, Idu::kStart});
        ExpectAllAsOrdered();
        EXPECT_GT(unit->m_commands.size(), 0u);

        Click(*window, {Idu::kSelectPage}); // his order holds until it has gone out, and no longer
        Tick(1);
        ordered[1] = kOff;
        Click(*window, {Idu::kStop, Idu::kStart}); // of which the second asks for nothing
        EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_IDU_CTR_NO_MODE") + "\nIDU 1"});
        ExpectAllAsOrdered();
        Advance(70'000);
        SwitchAtTheWall(1, kHigh);
        Advance(30'000);
        Click(*window, {Idu::kStart});
        ExpectAllAsOrdered();
    }
}

TEST_F(IndoorOrders, NothingPassesToALikeMachine)
{
    for (const Site& site : kSites) {
        Connect(site, Running);
        MoveCable(Stopped);
        for (int n = 0; n < 20'000 && (g_LinkDown || !g_LinkAlive); ++n)
            Advance(10);
        boxes.clear();
        Click(*window, {Idu::kSelectPage, Idu::kWarmer, Idu::kStart});
        EXPECT_EQ(boxes.size(), 1u) << "none of its units has reported yet";
        Advance(30'000);
        boxes.clear();
        Click(*window, {Idu::kStart});
        ExpectAllAsOrdered();
    }
}

TEST_F(IndoorOrders, StopLeavesTheTickedUnitsOfOtherPages)
{
    Connect({"53-large", 64}, [](int n) { return n == 1 ? kOff : kMiddle; });
    Tick(1);
    Tick(2);
    Tick(20);
    SwitchAtTheWall(1, kHigh);
    ordered[20] = kOff;
    Click(*window, {Idu::kStop});
    ExpectAllAsOrdered();
}

TEST_F(IndoorOrders, AllOffStopsUnitsThatHaveNotToldOfTheirStart)
{
    Connect({"53-large", 64}, Stopped);
    std::fill(ordered.begin() + 1, ordered.end(), kHigh);
    Click(*window, {Idu::kAllOn, Idu::kStart});
    Advance(9000);
    std::ranges::fill(ordered, kOff);
    Click(*window, {Idu::kAllOff, Idu::kStop});
    ExpectAllAsOrdered();
}

// He lets all rooms heat, and closes the window before that has gone out.
TEST_F(IndoorOrders, AllOnCoolsNoRoomThatHasMissedItsOrderToHeat)
{
    Connect({"52", 8}, [](int n) { return n == 1 ? kMiddle : kOff; });
    Click(*window, {Idu::kSelectPage, Idu::kModeHeat, Idu::kStart, Idu::kClose});
    EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_CTR_CUT_SHORT") + "\nIDU 1-8"});
    OpenWindow();
    ordered[1] = kHigh;
    Click(*window, {Idu::kAllOn, Idu::kStart});
    EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_IDU_CTR_NO_MODE") + "\nIDU 2-8"});
    ExpectAllAsOrdered();

    SwitchAtTheWall(2, kMiddle); // its guest
    constexpr int kVentilates = 3;
    unit->IndoorUnits().Set(3, kVentilates, kMiddle); // which tells nothing of heating
    Advance(70'000);
    SwitchAtTheWall(2, kOff);
    SwitchAtTheWall(3, kOff);
    Advance(70'000);
    ordered[2] = kHigh;
    Click(*window, {Idu::kAllOn, Idu::kStart});
    EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_IDU_CTR_NO_MODE") + "\nIDU 3-8"});
    ExpectAllAsOrdered();
}

// Somebody in the room has the last word: at once when the unit has confirmed the order, else after a minute.
TEST_F(IndoorOrders, ANeighbourIsNotHeldToAnOrderForEver)
{
    Connect({"23", 6}, Running, 0);
    for (const bool confirmed : {true, false}) {
        Order({1}, kOff);
        while (unit->m_commands.size() < 2)
            Advance(10);
        Advance(confirmed ? 6000 : 0);
        unit->IndoorUnits().Set(1, 1, ordered[1] = seen[1] = kHigh);
        Advance(confirmed ? 4000 : 65'000);
        Order({2}, kOff);
        ExpectAllAsOrdered();
        unit->m_commands.clear();
    }
}

TEST_F(IndoorOrders, WhatWasDroppedIsNamedAndNeverSent)
{
    Connect({"23", 24}, Running);
    Order({1}, kOff);
    ExpectAllAsOrdered();
    Order({3, 4, 10}, kOff);
    window->Show(false);
    ordered[3] = ordered[4] = ordered[10] = kMiddle;
    Advance(0);
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_TRUE(std::exchange(boxes, {})[0].ends_with("IDU 3-4, 10"));

    OpenWindow();
    Tick(1); // its row shows what it was told
    Click(*window, {Idu::kStart});
    EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_IDU_CTR_NO_MODE") + "\nIDU 1"});
    ExpectAllAsOrdered();
}

// It has obeyed, but says so only after the link is back.
TEST_F(IndoorOrders, AnOrderOnWhichTheLinkWasLostIsNeitherUndoneNorRepeated)
{
    Connect({"23", 6}, Running, 30'000);
    Order({1}, kOff);
    AwaitAllSent();
    line->Unplug();
    Advance(2000);
    line->m_plugged = true;
    Advance(15'000);
    boxes.clear();
    unit->m_commands.clear();
    window->Show();
    Tick(2);
    Click(*window, {Idu::kStop});
    Advance(20'000);
    EXPECT_EQ(std::exchange(boxes, {}), Texts{NotKnown("TXT_IDU_CTR_UNKNOWN_OTHERS", "1")});
    EXPECT_EQ(unit->m_commands.size(), 0u);
    Tick(2);
    Order({2}, kOff);
    ExpectAllAsOrdered();
}

// The 13-byte link shows earlier rows again with each page.
TEST_F(IndoorOrders, ARowThatIsShownAgainIsNoReport)
{
    for (const char* system : {"22", "23"}) {
        Connect({system, 24}, Running, 0);
        for (int round = 0; round < 6; ++round) {
            View().PauseDisplay();
            for (int n = 11; n <= 19; ++n)
                unit->IndoorUnits().Set(n, round % 2, ordered[n] = seen[n] = round % 2 ? kHigh : kOff);
            Advance(3000 + 700 * round);
            View().PauseDisplay();
            for (int tries = 0; tries < 100 && !g_Parser.CommandsWait(); ++tries) {
                boxes.clear();
                Order({10}, kOff);
                Advance(200);
            }
            ExpectAllAsOrdered();
        }
    }
}

// The order takes half a minute, for the unit hears nothing while it answers.
TEST_F(IndoorOrders, ANeighbourGoesOnAsItRunsWhenItsFrameLeaves)
{
    for (const bool paused : {false, true}) {
        Connect({"36-large", 64}, Stopped, 0);
        unit->m_answersCommands = unit->m_deafInBursts = true;
        Order({5, 25, 45, 64}, kHigh);
        Advance(8000);
        if (paused)
            View().PauseDisplay();
        SwitchAtTheWall(62, kMiddle);
        Advance(60'000);
        EXPECT_EQ(g_Parser.CommandsWait(), paused);
        if (paused)
            View().PauseDisplay();
        ExpectAllAsOrdered();
    }
}

TEST_F(IndoorOrders, AnOrderGoesOutWithinTwoMinutesOrEnds)
{
    for (const int pause : {600, 50}) { // s; short ones come one after the other
        Connect({"36-large", 64}, Stopped, 0);
        unit->m_answersCommands = unit->m_deafInBursts = true;
        Order({5, 25, 45, 64}, kHigh);
        Advance(8000);
        silent = {4, 24, 44, 63};
        for (int paused = 0; paused < 600; paused += pause) {
            View().PauseDisplay();
            Advance(1000 * pause);
            View().PauseDisplay();
            Advance(700);
        }
        EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_IDU_CTR_HELD") + "\nIDU 25, 45, 64"});
        unit->m_commands.clear();
        Advance(120'000);
        EXPECT_EQ(unit->m_commands.size(), 0u) << "ten minutes after START";
        silent.clear();
    }
}

TEST_F(IndoorOrders, StopTakesBackWhatStillWaits)
{
    for (const char* system : {"23", "22"}) {
        Connect({system, 8}, Stopped, 0);
        Order({3}, kHigh);
        View().PauseDisplay();
        Advance(5000);
        Order({3}, kOff);
        EXPECT_EQ(std::exchange(boxes, {}),
                  (Texts{GetText("TXT_IDU_CTR_PAUSED"), GetText("TXT_IDU_CTR_TAKEN_BACK") + "\nIDU 3"}));
        View().PauseDisplay();
        Advance(60'000);
        ExpectAllAsOrdered();
        EXPECT_EQ(unit->m_commands.size(), 0u);

        Order({3, 4}, kHigh);
        while (unit->m_commands.empty())
            Advance(10);
        SwitchAtTheWall(3, kOff); // as if it had not heard that
        View().PauseDisplay();
        Order({3}, kOff);
        EXPECT_EQ(std::exchange(boxes, {}).size(), 2u);
        View().PauseDisplay();
        Advance(110'000);
        ExpectAllAsOrdered(); // the order for unit 4 does not start it

        Order({4}, kOff);
        View().PauseDisplay();
        Advance(5000);
        Order({4}, kOff); // he is impatient
        EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_IDU_CTR_PAUSED")});
        View().PauseDisplay();
        Advance(60'000);
        ExpectAllAsOrdered();
    }
}

// The frame for unit 4 waits for it, and may go out in the end without having heard it.
TEST_F(IndoorOrders, AStartThatWasTakenBackDoesNotComeWithALaterOrder)
{
    Connect({"23", 24}, Stopped, 0);
    Order({3, 4}, kHigh);
    View().PauseDisplay();
    Order({3}, kOff);
    EXPECT_EQ(std::exchange(boxes, {}).size(), 2u);
    silent = {3};
    Advance(1000);
    Order({20, 21, 22, 23, 24}, kOff);
    View().PauseDisplay();
    Advance(110'000);
    ExpectAllAsOrdered();
}

TEST_F(IndoorOrders, OnlyTheFrameThatReachesAnUnknownNeighbourWaits)
{
    Connect({"23", 24}, Running, 0);
    Order({5}, kHigh);
    View().PauseDisplay();
    Advance(100'000);
    Order({20, 21, 22, 23, 24}, kOff);
    ordered[5] = kMiddle;
    Advance(10'000);
    EXPECT_EQ(seen, ordered) << "the STOP could leave at once";
    Advance(20'000);
    EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_IDU_CTR_HELD") + "\nIDU 5"});
}

// Each of its frames cuts the answer of the unit short, so the last rooms are not heard.
TEST_F(IndoorOrders, RoomsThatCannotReportWhileAUnitIsForcedRunOn)
{
    Connect({"36-large", 16}, Running, 0);
    View().OpenTool(Tool::OduControl);
    Work(*Find<CODUControl>(), "M|PC|INV|EXE");
    Advance(150'000);
    for (int order = 0; order < 8; ++order) {
        Order({3}, order % 2 ? kHigh : kOff);
        Advance(30'000);
    }
}

// ---- Somebody in the room has the last word

TEST_F(IndoorOrders, AnOrderThatHasGoneOutNeverComesAgain)
{
    for (const Site& site : {Site{"53-large", 64}, Site{"36-large", 64}, Site{"53-line", 64}, Site{"53-packets", 64}}) {
        Connect(site, Stopped);
        Order({60}, kHigh);
        AwaitAllSent();
        SwitchAtTheWall(60, kOff);
        for (const int n : {1, 2, 17, 33, 59}) {
            Order({n}, kHigh);
            Advance(5000);
        }
        ExpectAllAsOrdered();
    }
}

TEST_F(IndoorOrders, NewerOnesDoNotHoldUpAnOlderOne)
{
    for (const Site& site : {Site{"53-large", 64}, Site{"53-line", 64}}) {
        Connect(site, Stopped);
        Order({60}, kHigh);
        for (int n = 1; n <= 40; n += 4) {
            Order({n}, kHigh);
            Advance(3000);
        }
        EXPECT_EQ(seen[60], kHigh) << "after half a minute";
        ExpectAllAsOrdered();
    }
}

TEST_F(IndoorOrders, WhatWasSwitchedDuringAPauseStaysSo)
{
    for (const char* system : {"23", "22"})
        for (const bool sentOnce : {true, false}) {
            Connect({system, 12}, Stopped, 0);
            Order({3, 4}, kHigh);
            while (sentOnce && unit->m_commands.empty())
                Advance(10);
            View().PauseDisplay();
            Advance(20'000);
            SwitchAtTheWall(3, sentOnce ? kOff : kMiddle);
            Advance(10'000);
            View().PauseDisplay();
            Advance(60'000);
            if (!sentOnce)
                EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_IDU_CTR_LEFT_OUT") + "\nIDU 3"});
            ExpectAllAsOrdered(); // unit 4 runs in any case
        }
}

// An order takes half a minute to the last rooms of a large system.
TEST_F(IndoorOrders, ARoomThatIsSwitchedBeforeItsOrderLeavesIsLeftOutAndNamed)
{
    const struct {
        int first, second; // of his clicks
        std::optional<int> state;
    } cases[] = {{Idu::kWarmer, Idu::kWarmer, {}}, {Idu::kModeCool, Idu::kFanHigh, kHigh}};
    for (const Site& site : {Site{"53-large", 64}, Site{"53-line", 64}, Site{"53-packets", 64}})
        for (const auto& [first, second, state] : cases) {
            Connect(
                site, [](int n) { return n % 2 ? kMiddle : kOff; }, 0);
            for (int n = 2; n <= 64; ++n) {
                Tick(n);
                ordered[n] = state.value_or(ordered[n]);
            }
            Click(*window, {first, second, Idu::kStart});
            Advance(1000);
            SwitchAtTheWall(61, kOff);
            SwitchAtTheWall(62, kMiddle);
            AwaitAllSent();
            Advance(1000);
            EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_IDU_CTR_LEFT_OUT") + "\nIDU 61-62"});
            ExpectAllAsOrdered();
        }
}

TEST_F(IndoorOrders, ANeighbourThatFallsSilentGoesOnAsItWasHeardLast)
{
    Connect({"23", 12}, Running, 0);
    const auto pause = [this] {
        View().PauseDisplay();
        Advance(500);
        View().PauseDisplay();
    };
    silent = {5}; // holds up the frame
    Order({3}, kHigh);
    pause();
    SwitchAtTheWall(4, kOff);
    Advance(10'000);
    silent = {4, 5};
    pause();
    Advance(85'000);
    EXPECT_EQ(unit->m_commands.size(), 2u);
    ExpectAllAsOrdered();
    silent.clear();
}

// ---- More units than the engineer has entered

TEST_F(IndoorOrders, RightAfterRefreshTheyAreNotStopped)
{
    for (const Site& site : {Site{"6", 6, 4}, Site{"22", 10, 8}, Site{"23", 9, 8}}) {
        Connect(site, Running, 0);
        View().RefreshModel();
        OpenWindow();
        std::fill_n(ordered.begin() + 1, site.entered, kOff);
        for (int tries = 0; tries < 200 && !g_Parser.CommandsWait(); ++tries) {
            Advance(100);
            boxes.clear();
            Click(*window, {Idu::kAllOff, Idu::kStop});
        }
        ExpectAllAsOrdered();
    }
}

TEST_F(IndoorOrders, ThePacketToAllIsNotForSomeOfThem)
{
    Connect({"53-packets", 10, 2}, Running);
    Order({1, 2}, kOff);
    ExpectAllAsOrdered();

    unit->Disturb({.kind = PeerFault::kLose,
                   .head = Page("56 .. 04 44 55 80 FF 04 44 55 00 .. 02 04"),
                   .times = 100}); // they are not heard for a while
    Advance(3000);
    View().RefreshModel();
    OpenWindow();
    Order({1, 2}, kOff);
    ExpectAllAsOrdered();
}

TEST_F(IndoorOrders, TheNextSystemOnTheCableNeedNotHaveThem)
{
    for (const char* system : {"22", "23"}) {
        Connect({system, 6, 4}, Running);
        line->Unplug();
        Advance(2000);
        line.reset();
        PeerSystem next = System(system);
        Refit(next, 4);
        line.emplace(g_Parser.m_CommPort, unit.emplace(next));
        Advance(30'000);
        Order({1}, kOff);
        AwaitAllSent();
        EXPECT_EQ(std::exchange(boxes, {}), Texts());
        EXPECT_EQ(unit->m_commands.size(), 2u);
    }
}

TEST_F(IndoorOrders, APageBeyondTheCountThatNeverComesHoldsNothingUp)
{
    Connect({"22", 26, 21}, Running);
    unit->Disturb({.kind = PeerFault::kLose, .head = Page("17"), .times = 1000}); // units 23 and 24
    unit->Disturb({.kind = PeerFault::kLose, .head = Page("19"), .times = 1000});
    for (int n = 1; n <= 10; ++n) {
        Order({n, n + 1}, kOff);
        for (int second = 0; second < 6 + n; ++second) {
            Advance(1000);
            ASSERT_TRUE(g_LinkAlive);
        }
    }
    ExpectAllAsOrdered();
}

TEST_F(IndoorOrders, ACountedUnitThatIsSilentIsNotStopped)
{
    Connect({"32", 9, 4}, Running);
    Tick(1);
    Advance(500);
    EXPECT_TRUE(Warning().ends_with("IDU 2-9")) << Warning();

    unit->Disturb({.kind = PeerFault::kLose, .head = Page("02 .. 6A 07"), .times = 1000});
    View().RefreshModel();
    Advance(8000);
    OpenWindow();
    Click(*window, {Idu::kStop});
    Advance(3000);
    EXPECT_EQ(boxes, Texts{NotKnown("TXT_IDU_CTR_UNKNOWN_BEYOND", "7")});
    EXPECT_EQ(seen, ordered);
}

// Each page of the outdoor unit counts fifteen.
TEST_F(IndoorOrders, TheWarningNamesThePlacesOfWhichNothingIsKnown)
{
    Connect({"22", 12}, Running);
    Tick(1);
    EXPECT_TRUE(Warning().ends_with("IDU 2-9")) << Warning();
    Tick(12);
    EXPECT_TRUE(Warning().ends_with("IDU 2-11")) << Warning();

    unit->Disturb({.kind = PeerFault::kLose, .head = Page("75"), .times = 1000});
    View().RefreshModel();
    Advance(90'000);
    OpenWindow();
    EXPECT_TRUE(Warning().ends_with("IDU 2-11\n" + GetText("TXT_IDU_CTR_BLIND") + "IDU 16-19")) << Warning();
    Portray(*window, "idu-unknown-places");
}

TEST_F(IndoorOrders, AResidenceTakesThemOnlyOnItsLine)
{
    WholeProgram::Connect("37");
    Advance(8000);
    boxes.clear();
    OpenWindow();
    Click(*window, {Idu::kRowBox, Idu::kStop, Idu::kStart});
    Advance(0);
    EXPECT_EQ(boxes, Texts(2, GetText("TXT_IDU_CTR_LINE_ONLY")));
    EXPECT_FALSE(window->Child(Idu::kRowMode)->IsShown()) << "it shows the unit as off";
    EXPECT_EQ(Warning(), "") << "no frame reaches anybody";
}

// ---- The end of the program

TEST_F(IndoorOrders, ClosingTheProgramAsksAndDropsTheRest)
{
    Application::SetQuitHook([this] { boxes.push_back("end"); });
    const auto close = [this](bool answer) {
        yes = answer;
        varo->Frame().Send(kCloseMessage);
        return std::exchange(boxes, {});
    };
    const auto question = [](const char* unit) {
        return GetText("TXT_CLOSE_UNSENT") + "\n    Indoor units – " + unit + "\n\n" + GetText("TXT_CLOSE_ANYWAY");
    };
    for (const char* system : {"53", "53-line"}) {
        Connect({system, 10}, Running);
        Order({9}, kOff);
        EXPECT_EQ(close(false), Texts{question("IDU 9")});
        ExpectAllAsOrdered();
        Order({8}, kOff);
        EXPECT_EQ(close(true), (Texts{question("IDU 8"), "end"}));
        EXPECT_EQ(close(false), Texts{"end"}) << "nothing waits";
    }
}

TEST_F(IndoorOrders, TheProgramEndsOnlyWhenAllHasBeenRead)
{
    Connect({"53", 10}, Running);
    int shown = 0, ended = 0;
    Application::SetQuitHook([&] {
        EXPECT_EQ(shown, 1);
        ++ended;
    });
    Order({9}, kOff);
    const auto answer = [](const std::string&) {
        MessageBoxF("The disk is full"); // while the question stood open
        return true;
    };
    SetDialogScript({.message = {}, .yesNo = answer, .file = {}});
    Probe::WhileModal([&](Window& box) {
        ++shown;
        varo->Frame().Send(kCloseMessage); // an impatient second click
        Probe::PressKey(box, Key::Escape);
    });
    varo->Frame().Send(kCloseMessage);
    Probe::WhileModal(nullptr);
    Application::Pump();
    EXPECT_EQ(ended, 1);
}

TEST_F(IndoorOrders, HruControlAndADefrostAreNotCutShortInSilence)
{
    const struct {
        const char* system;
        Tool tool;
        const char* steps;
        int button;
    } cases[] = {{"52", Tool::HruControl, "HRU2|pc|pipe2 ctrl|pipe2 ctrl/high", CODUControl::kExe},
                 {"57", Tool::OduControl, "Defrosting", CODUControl::kDefrostExe}};
    for (const auto& c : cases) {
        WholeProgram::Connect(c.system, "Lab=1\n[Saving]\nPopUp=0\n");
        AwaitFirstData();
        View().OpenTool(c.tool);
        CODUControl& control = *Find<CODUControl>();
        Work(control, c.steps);
        for (const bool waits : {true, false}) {
            boxes.clear();
            control.Show();
            Click(control, {c.button});
            Advance(waits ? 0 : 12'000);
            control.Show(false);
            Advance(0);
            EXPECT_EQ(std::ranges::count(boxes, GetText("TXT_CTR_CUT_SHORT")), waits);
        }
    }
}

// ---- Whatever he clicks

const Site kLargest[] = {{"53-large", 64}, {"36-large", 64}, {"22", 64}, {"53-line", 64}, {"53-packets", 64}};
void PrintTo(const Site& site, std::ostream* out)
{
    std::string name = site.name;
    std::erase(name, '-');
    *out << name;
}

// Meanwhile somebody is in the rooms, units fall silent, frames get lost, and the cable goes to a like machine.
class RandomOrders : public IndoorOrders, public testing::WithParamInterface<Site>
{
protected:
    // Somebody has chosen it for the unit, at the wall or with an order, and it held not long ago.
    bool WasChosen(int n, int state)
    {
        // The row of a silent unit stays for five rounds, and one on the line takes half a minute.
        const std::int64_t recently = NowMs() - (wereSilent.contains(n) ? 200'000 : 90'000);
        for (const Choice& choice : choices[n] | std::views::reverse) {
            if (choice.state == state)
                return true;
            if (choice.since < recently)
                return false;
        }
        return false;
    }
    void Choose(int n, int state) { choices[n].push_back({NowMs(), state}); }
    // It may tell of the switch at its wall after the order; then it is left out.
    bool WasJustSwitched(int n) const
    {
        return switched[n] && NowMs() - switched[n] < (wereSilent.contains(n) ? 160'000 : 60'000);
    }
    void AcceptOrder(int n, int state)
    {
        Choose(n, state);
        orders[n].reset();
        if (!WasJustSwitched(n))
            orders[n] = {state};
    }
    void Judge() override
    {
        const IduUnits unsent = g_Parser.CurrentController()->UnsentIdus();
        for (int n = 1; n < int(seen.size()); ++n) {
            const int does = Does(n);
            const bool asOrdered = orders[n] && orders[n]->state == does;
            if (std::exchange(seen[n], does) != does) {
                const bool named = does == kOff && wereSilent.contains(n);
                if (!named && !(asOrdered && unsent[n - 1])) // newer orders may hold one back for minutes
                    EXPECT_TRUE(WasChosen(n, does)) << "nobody has chosen " << does << " for unit " << n;
                Choose(n, does);
            }
            if (asOrdered)
                orders[n]->obeyed = true;
        }
    }
    void BeginWithWhatTheyDo()
    {
        choices.resize(seen.size());
        orders.assign(seen.size(), {});
        switched.assign(seen.size(), 0);
        for (int n = 1; n < int(seen.size()); ++n)
            Choose(n, seen[n]);
    }
    void ExpectAllObeyed()
    {
        for (int n = 1; n < int(orders.size()) && !g_Parser.CurrentController()->IduCommandsWait(); ++n)
            EXPECT_TRUE(!orders[n] || orders[n]->obeyed) << "unit " << n << " has not got its order";
    }

    std::optional<int> Shown(int n)
    {
        const int row = (n - 1) % Idu::kRows;
        if (!window->Child(Idu::kRowMode + row)->IsShown())
            return {};
        const int fan = window->Sheet().Label(Idu::kRowFan + row).GetBkIndex();
        return window->Sheet().Label(Idu::kRowMode + row).GetBkIndex() ? (fan + 2) / 3 : kOff;
    }
    void ExpectTrueRows()
    {
        const IduUnits unsent = g_Parser.CurrentController()->UnsentIdus();
        for (int n = Idu::kRows * page + 1; n <= Idu::kRows * (page + 1); ++n)
            if (const auto shown = Shown(n); shown && !unsent[n - 1] && !(ticked.contains(n) && ticked[n]))
                EXPECT_TRUE(WasChosen(n, *shown)) << "the row shows " << *shown << " for unit " << n;
    }

    void Disturb(std::mt19937& random)
    {
        for (auto& [n, until] : wereSilent)
            if (NowMs() > until)
                silent.erase(n);
        const int n = 1 + int(random() % 60);
        const unsigned choice = random() % 24;
        if (choice < 10) {
            for (int room = n; room < n + 3; ++room) {
                SwitchAtTheWall(room, int(random() % 4));
                Choose(room, seen[room]);
                switched[room] = NowMs();
                orders[room].reset(); // it may stay away now
            }
        } else if (choice < 14) {
            const int first = n - 1 + n % 2; // on the 13-byte link they report together
            for (const int unit : {first, first + 1}) {
                silent.insert(unit);
                wereSilent[unit] = NowMs() + int(random() % 300'000);
            }
        } else if (choice == 14) {
            MoveCable([&](int) { return int(random() % 4); });
            choices.clear();
            BeginWithWhatTheyDo();
            moved = true;
        }
    }
    // What he is told when the link is lost; the rest he was told in vain.
    void TakeBoxes()
    {
        for (const std::string& box : std::exchange(boxes, {}))
            if (box.starts_with(GetText("TXT_IDU_CTR_LEFT_OUT")))
                for (int n = 1; n < int(seen.size()); ++n)
                    Choose(n, seen[n]);
            else if (!box.starts_with(GetText("TXT_IDU_CTR_STOP_MISSED")) || wereSilent.empty())
                EXPECT_TRUE(moved) << box;
        if (!window->IsShown()) {
            OpenWindow();
            for (auto& [n, wish] : ticked)
                wish.reset();
            BeginWithWhatTheyDo();
        }
    }
    void Wait(int ms)
    {
        for (; ms > 0; ms -= 5000) {
            Advance(std::min(ms, 5000));
            TakeBoxes();
            ExpectTrueRows();
            ExpectAllObeyed();
        }
    }

    void GiveOrders(std::mt19937& random)
    {
        constexpr int kOrders = 30;
        const auto toggle = [&](int n) {
            Tick(n);
            if (!ticked.erase(n))
                ticked[n] = std::nullopt;
        };
        int near = 1 + int(random() % 60); // neighbours are what goes wrong
        for (int order = 0; order < kOrders; ++order) {
            Disturb(random);
            TakeBoxes();
            const unsigned choice = random() % 8;
            if (choice < 2) {
                Click(*window, {choice ? Idu::kAllOn : Idu::kAllOff});
                for (int n = 1; n <= Idu::kUnits; ++n)
                    ticked[n] = choice ? kHigh : kOff;
            } else if (choice < 7) {
                while (!ticked.empty())
                    toggle(ticked.begin()->first);
            }
            if (random() % 3 == 0)
                near = 1 + int(random() % 60);
            for (unsigned n = 1 + random() % 3; n > 0; --n)
                toggle(near + int(random() % 5));
            if (random() % 2) {
                const int fan = int(random() % 3);
                Click(*window, {Idu::kModeCool, Idu::kFanLow + fan});
                for (auto& [n, wish] : ticked)
                    wish = fan + 1;
            }
            if (random() % 5 == 0)
                TurnPage();

            const bool stop = random() % 2;
            std::map<int, std::optional<int>> addressed;
            for (const auto& [n, wish] : ticked)
                if (!stop || (n - 1) / Idu::kRows == page || wish == kOff)
                    addressed[n] = stop ? kOff : wish;
            const auto before = std::pair(choices, orders);
            for (const auto& [n, state] : addressed)
                if (state)
                    AcceptOrder(n, *state);
            Click(*window, {stop ? Idu::kStop : Idu::kStart});
            Texts told = std::exchange(boxes, {});
            std::erase_if(told, [](const std::string& box) { // no refusal: all others get their order
                return box.starts_with(GetText("TXT_IDU_CTR_NO_MODE")) ||
                       box.starts_with(GetText("TXT_IDU_CTR_STOP_MISSED"));
            });
            if (!told.empty())
                std::tie(choices, orders) = before;
            if (addressed.empty() && !moved)
                EXPECT_EQ(told, Texts{GetText("TXT_IDU_CTR_NONE")});
            else if (!told.empty())
                EXPECT_TRUE(moved || !wereSilent.empty()) << told[0];
            else
                for (const auto& [n, state] : addressed)
                    ticked[n].reset();
            Wait(int(random() % (random() % 2 ? 60'000 : 5000)));
        }
    }

    struct Choice {
        std::int64_t since;
        int state;
    };
    std::vector<std::vector<Choice>> choices; // of unit n, the latest last
    struct Accepted {
        int state;
        bool obeyed = false;
    };
    std::vector<std::optional<Accepted>> orders; // the latest for unit n
    std::vector<std::int64_t> switched;          // when, at its wall; 0: never
    std::map<int, std::optional<int>> ticked;    // and what is chosen for them
    std::map<int, std::int64_t> wereSilent;      // until then
    bool moved = false;
};
INSTANTIATE_TEST_SUITE_P(On, RandomOrders, testing::ValuesIn(kLargest), testing::PrintToStringParamName());

// --gtest_repeat=50 --gtest_shuffle tries other seeds.
TEST_P(RandomOrders, NothingRunsThatNobodyWants)
{
    const int seed = GTEST_FLAG_GET(shuffle) ? testing::UnitTest::GetInstance()->random_seed() : 1;
    std::mt19937 random(seed);
    Connect(
        GetParam(), [&](int) { return int(random() % 3); }, 4000 + int(random() % 12'000));
    BeginWithWhatTheyDo();
    unit->m_lostPercent = random() % 5;
    GiveOrders(random);

    silent.clear();
    unit->m_lostPercent = 0;
    Wait(120'000);
    for (int n = 1; n <= Idu::kUnits; ++n) {
        while (page != (n - 1) / Idu::kRows)
            TurnPage();
        if (!ticked.contains(n) || !ticked[n])
            EXPECT_EQ(Shown(n), Does(n)) << n;
    }
    wereSilent.clear();
    for (int n = 1; n <= Idu::kUnits; ++n)
        AcceptOrder(n, kOff);
    Click(*window, {Idu::kAllOff, Idu::kStop});
    AwaitAllSent();
    EXPECT_EQ(boxes, Texts());
    EXPECT_EQ(std::set(seen.begin(), seen.end()), std::set{kOff});
}
} // namespace
