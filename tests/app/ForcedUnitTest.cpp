// From the clicks in the real program to the bytes at the simulated unit.

#include "decoders/odu/Decoders.h"
#include "proto/ItemCollector.h"
#include "proto/ItemPlace.h"
#include "proto/LinkState.h"
#include "proto/TransferState.h"
#include "tests/app/WholeProgram.h"
#include "tests/tools/ControlForms.h"
#include "tests/tools/ControlWindow.h"
#include "tools/idu/IDULEVControl.h"
#include "tools/odu/ServiceDialogs.h"

#include <map>
#include <random>
#include <set>

namespace
{
using Commands = std::set<std::string>;
using Texts = std::vector<std::string>;

class ForcedUnit : public WholeProgram
{
protected:
    void TearDown() override
    {
        Quit();
        for (const std::string& complaint : unit->m_complaints)
            ADD_FAILURE() << complaint;
        EXPECT_EQ(TakeCommands(), Commands()) << "nobody asked for these";
        WholeProgram::TearDown();
    }

    // Until the engineer sees the values of this system.
    void Connect(const std::string& name)
    {
        Plug(System(name), "Lab=1\n");
        Launch();
        for (int step = 0; step < 50 && !g_bModelChosen; ++step)
            Advance(100);
        Advance(8000);
        ASSERT_TRUE(g_bModelChosen && !g_LinkDown);
        boxes.clear();
    }

    // Only until it is polled: no page has come yet.
    void ConnectAnew(const std::string& name)
    {
        Quit();
        ResetState();
        Plug(System(name), "Lab=1\n");
        Launch();
        for (int step = 0; step < 500 && !g_Parser.CurrentController(); ++step)
            Advance(10);
    }

    // By the menu that has this item.
    template <class Dialog>
    Dialog& OpenBy(std::string_view key)
    {
        for (int menu = 0; menu < kMenus; ++menu) {
            for (int n = 0; n < int(g_Menus[menu].items.size()); ++n) {
                const MenuItem& item = g_Menus[menu].items[n];
                if (item.text == key && item.IsActive())
                    View().OnMenuCommand(menu, n);
            }
        }
        for (Window* const window : Probe::PopUps(View())) {
            if (auto* const dialog = dynamic_cast<Dialog*>(window); dialog && dialog->IsShown())
                return *dialog;
        }
        throw std::runtime_error("nothing has opened");
    }
    CODUControl& OduControl() { return OpenBy<CODUControl>("TXT_MENU7_3_ODUCTRL"); }

    // The different commands since the last call, without their checks, which the unit has looked at.
    Commands TakeCommands(std::size_t first = 0, std::size_t check = 2)
    {
        Commands commands;
        for (const Peer::Request& command : std::exchange(unit->m_commands, {}))
            commands.insert(HexText(Bytes(command.bytes).subspan(first, command.bytes.size() - first - check)));
        return commands;
    }
    void ExpectOnlyPolls()
    {
        unit->m_commands.clear();
        unit->m_requests.clear();
        Advance(16000); // longer than a step takes
        EXPECT_EQ(TakeCommands(), Commands());
        EXPECT_FALSE(unit->m_requests.empty());
    }

    // The cells of one unit in the actuator tables of the monitoring page.
    struct Actuator {
        int value; // of target and trace the trace
        bool forced;
    };
    std::map<std::string, Actuator> Actuators(int odu)
    {
        constexpr int kMain = 1, kActuators = 4, kForced = 3;
        View().Send(kItemsMessage);
        std::map<std::string, Actuator> cells;
        for (int sub = 1; sub <= 2; ++sub) {
            for (int row = 1; row <= 7; ++row) {
                const ITEM_VALUE* const cell = g_ItemStore.Find(kMain, kActuators, sub, row, 2 + odu);
                if (cell && cell->nCount > 0)
                    cells[g_ItemStore.GetText(kMain, kActuators, sub, row, 2 + odu)] = {
                        int(cell->shown[cell->nCount - 1]), cell->colour == kForced};
            }
        }
        return cells;
    }
};

struct DialogRun {
    const char* system; // its page file
    const char* steps;
    Commands frames; // without their checks; those of the 13-byte families without the page before them
    const char* item = "TXT_MENU7_3_ODUCTRL";
};
void PrintTo(const DialogRun& run, std::ostream* out)
{
    *out << run.system;
}

// clang-format off
const DialogRun kRuns[] = {
    {"53", "M|S1|PC|INV|EEV|INV/INV1 M=60|EEV/EEV2 S1=2500|Valve Control Group/PC|Heater|Heater/Heater2 S1",
     {"02 1B 70 64 A2 3C 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 80 08 00 00",
      "02 1B 70 65 A2 00 00 00 00 00 00 09 C4 00 00 00 00 00 00 00 00 80 08 00 08"}},
    {"58", "M|PC|INV|0.1Hz|FAN|INV/INV1 M=45.5|INV/INV2 M=50.2|FAN/FAN2 M=1500",
     {"02 1E 71 64 B0 2D 32 25 00 96 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00"}},
    {"59", "M|PC|SC Bypass|SC Bypass/SC Bypass M=500|Valve Control Group/PC|Stage Ctrl|Stage Ctrl/2nd Stage M",
     {"02 1B 70 64 82 00 00 00 00 01 F4 00 00 00 00 00 00 00 00 00 00 80 10 00 01"}},
    {"52", "HRU2|pc|pipe2 ctrl|pipe2 ctrl/low|pipe2 ctrl/hori.|pipe2 ctrl/EEV=500",
     {"02 19 8E 65 80 00 0B 00 00 00 00 FA 00 00 00 00 00 00 00 00 00 00 00"}, "TXT_MENU7_HRUCTRL"},
    {"30", "M|PC|INV|TVI|INV/INV1 M=58.5|INV/INV2 M=60|TVI/TVI EEV M=510|Relay/PC|Heater|Heater/heater2 S1",
     {"02 0E A0 E0 05 3A 3C 00 00 00 00 FF 00", "02 0E A4 84 00 00 00 00 00 20 00 00 00"}},
    {"36", "S1|PC|EEV|EEV/EEV1 S1=2040|Relay/PC|4way|4way/4way1 M",
     {"02 0E A1 82 00 00 00 00 FF 00 00 00 00", "02 0E A4 81 00 08 00 00 00 00 00 00 00"}},
    {"26", "M|S1|PC|Engine|Engine/ENGINE M=2400|Relay/PC|Relay/Engine|Engine/Clutch S1",
     {"02 0E A0 80 01 00 00 00 00 00 00 09 60", "02 0E A1 80 01 00 00 00 00 00 00 00 00",
      "02 0E A4 81 00 00 00 00 00 00 00 00 00", "02 0E A5 81 00 40 00 00 00 00 00 00 00"}},
    {"51", "M|PC|VI EEV|VI EEV/VI EEV2 M=300|Valve Control Group/PC|Sol. V/V DDC|Sol. V/V DDC/DDC M",
     {"02 1B 70 64 84 00 00 00 00 00 00 00 00 00 00 00 00 00 00 01 2C 82 00 00 20"}},
    {"55", "M|PC|INV 2|INV 2/INV2 M=70|Valve Control Group/PC|Hot Gas B|Hot Gas B/Hot Gas M",
     {"02 1C 70 64 80 10 00 00 00 00 00 00 00 00 46 00 00 00 00 00 00 00 80 04 00 04"}},
    {"31", "S1|PC|Engine S1|Engine/ENGINE S1=2600|Valve/PC|Clutch S1|Clutch/On S1",
     {"02 28 70 65 00 00 00 00 80 01 80 20 00 00 00 20 00 00 40 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 28 0A 00"}},
    {"22", "PC|INV|EEV2|INV/manual comp hz=80|EEV2/Sub EEV M=0|EEV2/Sub EEV S1=800|Relay/PC|VI valve|VI valve/VI Inv M",
     {"AA C2 06 00 00 50 00 20 64 00 00", "AB 81 00 00 00 00 00 10 00 00 00"}},
    {"10", "PC|INV|PUMP|INV/INV HZ=40|PUMP/Pump=3500",
     {"3A 28 48 00 00 00 00 00 00 00 00", "3A 00 00 0D AC 00 00 00 00 00 00"}},
};
// clang-format on

using FormsAndPages = WindowTest;

class ForcedRun : public ForcedUnit, public testing::WithParamInterface<DialogRun>
{
};
} // namespace

TEST_P(ForcedRun, FromTheClicksToTheUnit)
{
    const DialogRun& run = GetParam();
    Connect(run.system);
    g_OduStatus = {}; // the edits begin with 0, whatever the page file holds
    CODUControl& window = OpenBy<CODUControl>(run.item);
    g_bDisplayRunning = 0; // and stay so, for EXE follows at once
    Work(window, run.steps);
    EXPECT_FALSE(g_OduControlPending || g_HruControlRequest);

    Work(window, "EXE");
    if (!std::exchange(boxes, {}).empty()) // a group without a ticked box asks first
        Work(window, "EXE");
    Advance(27000);
    const Framing framing = CurrentModel().protocol.framing;
    EXPECT_EQ(
        TakeCommands(framing == Framing::Page13, framing == Framing::Page13 || framing == Framing::Page14 ? 1 : 2),
        run.frames);
    EXPECT_EQ(boxes, std::vector<std::string>());
    Probe::Click(*window.Child(CODUControl::kClose));
    ExpectOnlyPolls();
}

INSTANTIATE_TEST_SUITE_P(System, ForcedRun, testing::ValuesIn(kRuns), testing::PrintToStringParamName());

TEST_F(ForcedUnit, ForcedValuesAreColouredOnTheMonitoringPage)
{
    Connect("53");
    unit->m_answersCommands = true;
    constexpr Colour kForcedGround = 0xE0FF8B;
    const auto coloured = [this] {
        const Picture picture = View().Snapshot();
        int pixels = 0;
        for (int n = 0; n < picture.Stride() * picture.PixelHeight(); ++n)
            pixels += (picture.Pixels()[n] & 0xFFFFFF) == kForcedGround;
        return pixels;
    };
    const int before = coloured();
    CODUControl& window = OduControl();
    Work(window, "M|PC|INV|FAN|EXE");
    Advance(5000);
    EXPECT_GT(coloured(), before + 500);
    varo->Frame().Resize(CMainFrame::kPage);
    Probe::KeepPicture(varo->Frame(), "force-monitoring");
    window.Show(false);
    ExpectOnlyPolls();
    EXPECT_EQ(coloured(), before);
}

namespace
{
struct GroupOnPage {
    const char* group;
    std::vector<std::pair<std::string, const char*>> rows; // in the dialog (empty: none), and its label on the page
};
struct SystemOnPage {
    const char* system;
    std::vector<GroupOnPage> groups;
};
void PrintTo(const SystemOnPage& system, std::ostream* out)
{
    *out << system.system;
}

// clang-format off
const GroupOnPage kCompressors = {"INV", {{"INV1", "TXT_INV1_TARGETTING_N_TRACE"}, {"INV2", "TXT_INV2_TARGETTING_N_TRACE"}}};
const GroupOnPage kFans = {"FAN", {{"", "TXT_FAN1_TARGETTING"}, {"FAN1", "TXT_FAN1_TRACE"}, {"", "TXT_FAN2_TARGETTING"}, {"FAN2", "TXT_FAN2_TRACE"}}};
const GroupOnPage kJorinFans = {"FAN", {{"", "TXT_FAN1_TARGETTING"}, {"FAN1", "TXT_FAN1_TRACE"}, {"FAN2", "TXT_FAN2_TRACE"}}};
const GroupOnPage kValves = {"EEV", {{"EEV1", "TXT_MAIN_EEV"}, {"EEV2", "TXT_SUB_EEV"}}};
const GroupOnPage kSubcooler = {"SC EEV", {{"SC EEV", "TXT_SC_EEV"}}};
const GroupOnPage kInjection = {"VI EEV", {{"VI EEV", "TXT_VI_EEV1"}, {"VI EEV2", "TXT_VI_EEV2"}}};

const SystemOnPage kOnPage[] = {
    {"52", {kCompressors, kFans, kValves, kSubcooler, kInjection, {"TVI (L/B) EEV", {{"TVI EEV", "TXT_DVI_EEV"}}}}},
    {"57", {kCompressors, kFans, kValves, kSubcooler, kInjection, {"TVI (L/B) EEV", {{"TVI EEV", "TXT_DVI_LB_EEV"}}}}},
    {"62", {{"INV", {{"INV1", "TXT_INV1_TARGETTING_N_TRACE"}}}, kFans, {"EEV", {{"EEV1", "TXT_MAIN_EEV"}}}, kSubcooler}},
    {"51", {kCompressors, kValves}},
    {"59", {kCompressors, kJorinFans, kSubcooler,
            {"SC Bypass",               {{"SC Bypass", "TXT_UPPER_LIQUID_BYPASS_EEV"}, {"SC Bypass2", "TXT_LOWER_LIQUID_BYPASS_EEV"}}},
            {"EQ / Liquid EEV",         {{"EQ / Liquid EEV", "TXT_OIl_EQ_EEV"}}},
            {"Intercooler/ Hotgas EEV", {{"Intercooler EEV", "TXT_INTERCOOLER_EEV"}, {"Hotgas EEV", "TXT_HOTGAS_EEV"}}}}},
    {"55", {{"INV 1",    {{"INV1", "TXT_INV1_TARGETTING_N_TRACE"}}}, {"INV 2",    {{"INV2", "TXT_INV2_TARGETTING_N_TRACE"}}},
            {"FAN 1",    {{"FAN1", "TXT_FAN1_TRACE"}}},              {"FAN 2",    {{"FAN2", "TXT_FAN2_TRACE"}}},
            {"EEV 1",    {{"EEV1", "TXT_SHELL_EEV"}}},               {"EEV 2",    {{"EEV2", "TXT_SHELL_EEV2"}}},
            {"SC EEV 1", {{"SC EEV", "TXT_SC_EEV"}}},                {"SC EEV 2", {{"SC EEV2", "TXT_SC_EEV2"}}},
            {"VI EEV 1", {{"VI EEV", "TXT_VI_EEV1"}}},               {"VI EEV 2", {{"VI EEV2", "TXT_VI_EEV2"}}}}},
    {"70", {{"INV 1",    {{"INV1", "TXT_INV1_TARGETTING_N_TRACE"}}}, {"FAN 1",     {{"FAN1", "TXT_FAN1_TRACE"}}},
            {"EEV 1",    {{"EEV1", "TXT_SHELL_EEV"}}},               {"Main EEV2", {{"EEV2", "TXT_SHELL_EEV2"}}},
            {"SC EEV 1", {{"SC EEV", "TXT_SC_EEV"}}},                {"Main EEV3", {{"PHEX EEV", "TXT_PHEX_EEV"}}},
            {"VI EEV 1", {{"VI EEV", "TXT_VI_EEV1"}}}}},
};
// clang-format on

class ForcedPage : public ForcedUnit, public testing::WithParamInterface<SystemOnPage>
{
};
} // namespace

// An engineer who takes an actuator over expects it to stay as it runs, and to see on the page which one he holds.
TEST_P(ForcedPage, AGroupBeginsWithItsOwnValuesAndColoursThem)
{
    Connect(GetParam().system);
    unit->m_answersCommands = true;
    CODUControl& window = OduControl();
    const FormState& state = window.State();
    const auto& columns = state.Form().columns;
    for (int odu = 0; odu < g_System.UnitOfODU; ++odu) {
        const auto page = Actuators(odu);
        for (const GroupOnPage& group : GetParam().groups) {
            for (const auto& [row, label] : group.rows) {
                const std::string cell = group.group + ("/" + row) + (columns.empty() ? "" : " " + columns[odu]);
                if (!row.empty()) {
                    EXPECT_EQ(state.Whole(cell), page.at(GetText(label)).value) << cell;
                }
            }
        }
    }

    Work(window, "M|PC");
    for (const GroupOnPage& group : GetParam().groups) {
        Work(window, Format("%s|EXE|%s", group.group, group.group));
        Advance(2500);
        std::set<std::string> expected, coloured;
        for (const auto& row : group.rows)
            expected.insert("0 " + GetText(row.second));
        for (int odu = 0; odu < g_System.UnitOfODU; ++odu) {
            for (const auto& [label, cell] : Actuators(odu)) {
                if (cell.forced)
                    coloured.insert(std::to_string(odu) + " " + label);
            }
        }
        EXPECT_EQ(coloured, expected) << group.group;
    }
    window.Show(false);
    unit->m_commands.clear();
}

INSTANTIATE_TEST_SUITE_P(System, ForcedPage, testing::ValuesIn(kOnPage), testing::PrintToStringParamName());

// The engineer has been quicker than the page on which the unit names its variant.
TEST_F(ForcedUnit, AnOpenWindowBecomesThatOfTheVariant)
{
    for (const auto& [system, product] : {std::pair{"54", 53}, {"56", 53}, {"71", 53}, {"60", 59}}) {
        SCOPED_TRACE(system);
        ConnectAnew(system);
        ASSERT_EQ(g_Proto.nModelType, product);
        OduControl();
        Advance(8000);
        ASSERT_EQ(g_Proto.nModelType, ParseInt(system));
        auto* const window = Find<CODUControl>();
        ASSERT_TRUE(window && window->IsShown());
        boxes.clear();
        Work(*window, "M|PC|INV|EXE");
        Advance(3000);
        EXPECT_EQ(boxes, Texts());
        EXPECT_FALSE(TakeCommands().empty());
        window->Show(false);
        Advance(3000);
        unit->m_commands.clear();
    }
}

TEST_F(ForcedUnit, TheFieldsFillByThemselves)
{
    for (const auto& [system, group] : {std::pair{"24", "INV"}, {"26", "Engine"}, {"28", "INV"}, {"48", "INV"}}) {
        SCOPED_TRACE(system);
        ConnectAnew(system);
        CODUControl& window = OduControl();
        Work(window, Format("M|PC|%s", group));
        EXPECT_EQ(window.State().AwaitedUnits(), "M");
        if (g_System.UnitOfODU > 1)
            Work(window, "S1");
        Advance(25'000);
        EXPECT_EQ(window.State().AwaitedUnits(), "");
    }
}

TEST_F(ForcedUnit, ForcingEndsWithTheConnectionAndNeverResumes)
{
    Connect("53");
    const std::function<void()> ways[] = {
        [&] {
            SetModelType(Type::Kesto5);
            g_Parser.CreateModelObjects();
            SendToView(kViewNewModel, 0);
        },
        [&] {
            g_bPlayback = 1;
            Advance(1500);
            g_bPlayback = 0;
        },
        [&] {
            unit->Disturb({PeerFault::kSilence, {}, 0, 1, 12000});
            Advance(12000);
        },
        [&] {
            line->Unplug();
            Advance(2000);
            line->m_plugged = true;
        },
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(&way - ways);
        CODUControl& window = OduControl();
        Work(window, window.State().Checked("M") ? "INV Auto Set|EXE" : "M|PC|INV|INV Auto Set|EXE");
        View().OpenTool(Tool::OduControl); // it may lie behind another window
        Advance(2000);
        EXPECT_FALSE(TakeCommands().empty());
        way();
        ExpectOnlyPolls();
        EXPECT_EQ(std::exchange(boxes, {}).size(), 1u);
    }
    Work(OduControl(), "EXE");
    varo->ExitInstance();
    unit->m_commands.clear();
    Advance(3000);
    EXPECT_FALSE(g_OduControlPending);
}

TEST_F(ForcedUnit, AnArmedStepEndsWithTheConnection)
{
    for (const auto& [system, value] : {std::pair{"6", "INV/manual comp hz=75"}, {"37", "INV/INV HZ=75"}}) {
        SCOPED_TRACE(system);
        Quit();
        ResetState();
        Connect(system);
        CODUControl& window = OduControl();
        const std::string armed = Format("PC|INV|%s|INV Auto Set/Timer:=25|INV Auto Set", value);
        Work(window, armed);
        View().OpenTool(Tool::OduControl);
        Advance(30'000);
        EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_FORCE_ENDED")});
        Work(OduControl(), armed);
        line->Unplug();
        Advance(9000);
        EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_COMMANDS_ENDED")});
        line->m_plugged = true;
        Advance(30'000);
        EXPECT_EQ(TakeCommands(), Commands());
        EXPECT_FALSE(g_LinkDown);

        line->Unplug(); // nor is one armed without it
        Advance(2000);
        window.Show();
        Work(window, Format("PC|INV|%s|INV Auto Set", value));
        EXPECT_FALSE(window.IsSending());
        Advance(0);
        EXPECT_EQ(boxes, Texts{GetText("TXT_NO_COMMAND_LINK_DOWN")});
    }
}

// The unit hears one frame in six seconds, and he tries one opening after the other.
TEST_F(ForcedUnit, EachUnitKeepsItsTurnsWhileAnotherGetsNewValues)
{
    Connect("36-large");
    unit->UseBlocks(62);
    unit->m_deafInBursts = unit->m_answersCommands = true;
    CODUControl& window = OduControl();
    Work(window, "M|S1|S2|S3|PC|EEV|EXE");
    for (int opening = 400; opening < 560; opening += 8) {
        Work(window, Format("EEV/EEV1 M=%d|EXE", opening));
        Advance(5000);
    }
    EXPECT_EQ(TakeCommands(2, 11), (Commands{"A0", "A1", "A2", "A3"}));
    Probe::Click(*window.Child(CODUControl::kClose));
}

TEST_F(ForcedUnit, TheBandTellsWhenFramesWait)
{
    Connect("57");
    CODUControl& window = OduControl();
    const std::string held = GetText("TXT_FORCE_HELD_BACK") + " ";
    const auto framesIn = [this](int ms) {
        Advance(ms);
        return std::ranges::count(std::exchange(unit->m_commands, {}), 0x70, [](auto& c) { return c.bytes[2]; });
    };
    auto& valves = OpenBy<CIDULEVControl>("TXT_MENU7_4_EEVCTRL");
    unit->Disturb({.kind = PeerFault::kLose, .head = {{0x02}, {.mask = 0}, {0x24}}, .times = 1000});
    const std::function<void()> others[] = {
        [&] { Probe::Click(*valves.Child(CIDULEVControl::kCancel)); },
        [&] { g_Parser.RequestIduOpTime(); },
    };
    Work(window, "M|PC|INV|EXE");
    EXPECT_GT(framesIn(3000), 0); // a new order would not wait
    for (const auto& other : others) {
        other();
        EXPECT_EQ(framesIn(1500), 0);
        EXPECT_EQ(window.BandText(), held + "M: INV");
        Probe::KeepPicture(window, "force-waiting");
        g_Parser.EndIduOpTime();
        EXPECT_GT(framesIn(8000), 0); // a long list lets them pass now and then
        framesIn(8000);
        EXPECT_EQ(window.BandText(), "M: INV");
    }

    file = home / "never.csv";
    g_Parser.SaveBlackBox();
    g_Parser.ReadProductInfo();
    g_Parser.SaveItrReport();
    for (const auto& [menu, item] : {std::pair{0, 1}, {1, 2}, {3, 0}}) // playback, Refresh, Choose model
        View().OnMenuCommand(menu, item);
    EXPECT_GE(framesIn(3000), 2);
    EXPECT_EQ(std::exchange(boxes, {}), Texts(6, GetText("TXT_FORCE_BUSY")));

    g_Parser.RequestIduOpTime();
    Work(window, "Defrosting");
    Probe::Click(*window.Child(CODUControl::kDefrostExe));
    Work(window, "INV/INV1 M=171|EXE"); // what is refused replaces nothing
    EXPECT_EQ(framesIn(2000), 0);
    EXPECT_EQ(window.BandText(), held + "Defrosting");
    g_Parser.EndIduOpTime();
    EXPECT_EQ(framesIn(3000), 1);
}

TEST_F(ForcedUnit, EveryChosenHeatRecoveryUnitGetsItsCommand)
{
    Connect("52"); // with two of them
    CODUControl& window = OpenBy<CODUControl>("TXT_MENU7_HRUCTRL");
    const struct {
        const char *steps, *sent, *named;
    } cases[] = {
        {"HRU1|HRU2|HRU3|HRU4|HRU5|pc|pipe1 ctrl|pipe1 ctrl/high|EXE", "1122334455", "HRU1, HRU2, HRU3, HRU4, HRU5"},
        {"pipe1 ctrl|HRU5|EXE|HRU1|HRU2|HRU3|HRU4|HRU6|pipe1 ctrl|EXE", "1122334466", "HRU5, HRU6"},
        {"HRU5|pipe1 ctrl|EXE|SC EEV|SC EEV/EEV=501|EXE", "5566", nullptr},
    };
    for (const auto& c : cases) {
        window.Show();
        Work(window, c.steps);
        Advance(15'000);
        std::string sent;
        for (const Peer::Request& command : std::exchange(unit->m_commands, {}))
            sent += char('1' + command.bytes[3] - 0x64);
        std::ranges::sort(sent);
        EXPECT_EQ(sent, c.sent);
        EXPECT_EQ(window.BandText(), GetText("TXT_FORCE_DELIVERED"));
        Work(window, "pc|EXE|pc"); // that releases none
        EXPECT_EQ(window.BandText(),
                  c.named ? c.named + (". " + GetText("TXT_FORCE_HRU_STAYS")) : GetText("TXT_FORCE_HOW"));
        boxes.clear();
        window.Show(false);
        Advance(0);
        EXPECT_EQ(boxes, c.named ? Texts{GetText("TXT_CTR_STAYS_FORCED") + "\n" + c.named} : Texts());
    }
    window.Show();
    Probe::Click(*window.Child(CODUControl::kHelp));
    Probe::KeepPicture(*Probe::PopUps(window).at(0), "force-hru-help");
}

// A frame has all groups of its unit, and the boxes are those of all units.
TEST_F(ForcedUnit, APipeIsNotReleasedInSilenceByAnOrderForAnother)
{
    Connect("52");
    const Texts question = {GetText("TXT_EEV_RELEASES_TOO") + "\nHRU1: pipe1 ctrl"};
    CODUControl* window = &OpenBy<CODUControl>("TXT_MENU7_HRUCTRL");
    const auto work = [&](const std::string& steps) {
        Work(*window, steps);
        Advance(15'000);
        return std::pair(std::exchange(boxes, {}), std::exchange(unit->m_commands, {}).size());
    };
    using Result = std::pair<Texts, std::size_t>;
    constexpr std::size_t kFrames = 4;
    EXPECT_EQ(work("HRU1|pc|pipe1 ctrl|pipe1 ctrl/high|EXE"), Result({}, kFrames));
    EXPECT_EQ(work("HRU1|HRU2|pipe1 ctrl|pipe2 ctrl|pipe2 ctrl/low|EXE"), Result({}, kFrames));
    EXPECT_EQ(work("HRU1|HRU2|EXE"), Result(question, 0)) << "behind another unit";
    View().RebuildPages(); // as behind a playback
    Advance(0);
    boxes.clear();
    window = &OpenBy<CODUControl>("TXT_MENU7_HRUCTRL");
    EXPECT_EQ(work("HRU1|pc|pipe4 ctrl|pipe4 ctrl/low|EXE"), Result(question, 0)) << "in a new window";
    EXPECT_EQ(work("pipe4 ctrl|pipe2 ctrl|pipe2 ctrl/low|EXE"), Result(question, 0)) << "he has left it";
    EXPECT_EQ(work("EXE"), Result({}, kFrames));
    EXPECT_EQ(work("pipe2 ctrl|pipe3 ctrl|pipe3 ctrl/low|EXE"), Result({}, kFrames)) << "he has unticked it";
    EXPECT_EQ(work("pipe3 ctrl|EXE"), Result({}, kFrames)) << "he releases it";
}

TEST_F(ForcedUnit, WhatStaysForcedIsKnownUntilItIsReleasedOrTheTypeChanges)
{
    using Valves = CIDULEVControl;
    const auto valves = [this](std::initializer_list<int> clicks) -> Valves& {
        Valves& window = OpenBy<Valves>("TXT_MENU7_4_EEVCTRL");
        for (const int unit : {0, 8})
            window.Sheet().Edit(Valves::kValue + unit).SetText("0");
        for (const int click : clicks)
            Probe::Click(*window.Child(click));
        return window;
    };
    const auto hrus = [this]() -> CODUControl& { return OpenBy<CODUControl>("TXT_MENU7_HRUCTRL"); };
    const auto close = [this](Window& window, int after) {
        Advance(after);
        boxes.clear();
        window.Show(false);
        Advance(0);
        unit->m_commands.clear();
        const std::string head = GetText("TXT_CTR_STAYS_FORCED") + "\n";
        return boxes.size() == 1 && boxes[0].starts_with(head) ? boxes[0].substr(head.size())
                                                               : testing::PrintToString(boxes);
    };
    Start("6");
    Record(5);
    Quit();
    ResetState();
    Connect("52");
    close(valves({Valves::kBox + 8, Valves::kExecute}), 5000);
    CODUControl& hru = hrus();
    Work(hru, "HRU2|pc|pipe1 ctrl|pipe1 ctrl/high|EXE");
    close(hru, 8000);

    const std::function<void()> ways[] = {
        [&] { // the releases go into a line that is dead, and not yet known to be
            Work(hrus(), "pipe1 ctrl");
            unit->Disturb({PeerFault::kSilence, {}, 0, 1, 12000});
            Work(hru, "EXE");
        },
        [&] {
            unit->Disturb({PeerFault::kSilence, {}, 0, 1, 12000});
            valves({Valves::kCancel});
        },
        [&] { View().RefreshModel(); },
        [&] { // he corrects the name of the site
            View().ChooseModel();
            ConfirmModel(*Find<CModelSelect>());
        },
        [&] {
            OpenRecording();
            Advance(3000);
            EXPECT_EQ(g_Proto.nModelType, Type::NeritII);
            OpenRecording(); // ends it
        },
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(&way - ways);
        way();
        Advance(30'000);
        ASSERT_FALSE(g_LinkDown);
        EXPECT_EQ(close(valves({}), 0), "Original: IDU 9");
        EXPECT_EQ(close(hrus(), 0), "HRU2");
        ExpectOnlyPolls();
    }

    SetModelType(Type::Kesto5_HR);
    g_Parser.CreateModelObjects();
    SendToView(kViewNewModel, 0);
    Advance(5000);
    Valves& window = valves({Valves::kBox, Valves::kExecute});
    Advance(8000);
    EXPECT_EQ(TakeCommands(3, 18), Commands{"6E 80 01"});
    EXPECT_EQ(close(window, 0), "Original: IDU 1");
}

TEST_F(ForcedUnit, AServiceCommandThatIsCutShortIsTold)
{
    Connect("12");
    const auto closeAfter = [this](CBandDialog& window, int button, int ms) {
        window.Show();
        Probe::Click(*window.Child(button));
        Advance(ms);
        window.Show(false);
        Advance(0);
        unit->m_commands.clear();
        return std::exchange(boxes, {});
    };
    auto& check = OpenBy<AutoCheckDlg>("TXT_MENU7_5_AUTOCHK_CTL");
    EXPECT_EQ(closeAfter(check, AutoCheckDlg::kSet, 3000), Texts{GetText("TXT_CTR_CUT_SHORT")});
    EXPECT_EQ(closeAfter(check, AutoCheckDlg::kSet, 25'000), Texts());
    View().OpenTool(Tool::AutoTuning);
    EXPECT_EQ(closeAfter(*Find<AutoTuning>(), AutoTuning::kExe, 14'000), Texts());
    EXPECT_EQ(closeAfter(*Find<AutoTuning>(), AutoTuning::kExe, 0), Texts{GetText("TXT_CTR_CUT_SHORT")});
}

TEST_F(ForcedUnit, OnlyExeSends)
{
    Connect("57");
    CODUControl& window = OduControl();
    std::mt19937 random(20);
    Work(window, "M|PC|INV|FAN|INV Auto Set|FAN Auto Set");
    std::vector<Window*> controls = window.Children();
    const auto sends = [](const Window* w) {
        return w && (w->Number() == CODUControl::kExe || w->Number() == CODUControl::kDefrostExe);
    };
    std::erase_if(controls, sends);
    for (int n = 0; n < 300; ++n) {
        window.Show();
        Window& control = *controls[random() % controls.size()];
        const auto key = Key(random() % int(Key::Other));
        Probe::Click(control);
        if (n % 3 == 0)
            Probe::Type(control, std::to_string(random() % 200));
        if (key != Key::Space || !sends(window.FocusedStop()))
            Probe::PressKey(window, key);
        Advance(n % 10 ? 0 : 1000);
    }
    EXPECT_EQ(TakeCommands(), Commands());
}

TEST_F(ForcedUnit, TheAutomaticCheckGoesOutTwentyTimes)
{
    Connect("12");
    auto& check = OpenBy<AutoCheckDlg>("TXT_MENU7_5_AUTOCHK_CTL");
    for (const int button : {AutoCheckDlg::kSet, AutoCheckDlg::kClear}) {
        Probe::Click(*check.Child(button));
        Probe::KeepPicture(check, "force-auto-check");
        Advance(25000);
        EXPECT_EQ(unit->m_commands.size(), 20u);
        EXPECT_EQ(TakeCommands(0, 8), Commands{button == AutoCheckDlg::kSet ? "FE 03 00 01 02" : "FE 03 00 01 01"});
        EXPECT_FALSE(check.IsSending());
    }
    Probe::Click(*check.Child(AutoCheckDlg::kSet));
    Advance(5000);
    check.Show(false);
    check.Show(); // before the controller has had its next turn
    unit->m_commands.clear();
    Probe::Click(*check.Child(AutoCheckDlg::kSet));
    Advance(25000);
    EXPECT_EQ(unit->m_commands.size(), 20u);
    TakeCommands();
}

TEST_F(ForcedUnit, DefrostAndTheAmountOfRefrigerant)
{
    Connect("57");
    CODUControl& window = OduControl();
    Work(window, "Defrosting");
    Probe::Click(*window.Child(CODUControl::kDefrostExe));
    Advance(5000);
    EXPECT_EQ(unit->m_commands.size(), 1u);
    EXPECT_EQ(TakeCommands(), Commands{"02 08 70 6E 0C 00"});
    EXPECT_EQ(window.BandText(), GetText("TXT_FORCE_DELIVERED"));
    window.Show(false);

    Advance(3000);
    View().Send(kItemsMessage);
    g_ItemQueue.Post({14, 1, 1, 302, kNumber, 0, 0}, "87");
    View().Send(kItemsMessage);
    auto& amount = OpenBy<AutoITRDlg>("TXT_MENU6_3_AUTO_ITR");
    auto& whole = dynamic_cast<CZtEdit&>(*amount.Child(AutoITRDlg::kKilograms));
    EXPECT_EQ(whole.GetText(), "8");
    for (const char* entry : {"", "6554", "12"}) {
        TypeOver(whole, entry);
        Probe::Click(*amount.Child(AutoITRDlg::kStart));
    }
    EXPECT_EQ(std::exchange(boxes, {}).size(), 2u);
    EXPECT_TRUE(amount.IsSending()) << "it has not gone out yet";
    Probe::KeepPicture(amount, "force-amount-waits");
    Advance(5000);
    EXPECT_FALSE(amount.IsSending());
    Probe::KeepPicture(amount, "force-amount");
    EXPECT_EQ(unit->m_commands.size(), 2u);
    EXPECT_EQ(TakeCommands(), Commands{"02 18 42 64 03 00 7F 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00"});

    Probe::Click(*amount.Child(AutoITRDlg::kStart));
    amount.Show(false);
    Advance(5000);
    EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_CTR_CUT_SHORT")});
    EXPECT_EQ(unit->m_commands.size(), 0u);

    // 8.7 kg are 19.2 lbs; 28.2 lbs are 12.8 kg.
    g_Setup.Temp = 1;
    g_ItemQueue.Post({14, 1, 1, 302, kNumber, 0, 0}, "87");
    View().Send(kItemsMessage);
    amount.Show();
    EXPECT_EQ(whole.GetText(), "19");
    EXPECT_EQ(dynamic_cast<CZtStatic&>(*amount.Child(AutoITRDlg::kUnit)).GetText(), "lbs");
    for (const char* entry : {"14449", "28"}) {
        whole.SetText(entry);
        Probe::Click(*amount.Child(AutoITRDlg::kStart));
    }
    EXPECT_EQ(boxes, Texts{GetText("TXT_ERROR_OVER_RANGE") + "\n0 ... 14448.0 lbs"});
    Advance(5000);
    EXPECT_EQ(TakeCommands(), Commands{"02 18 42 64 03 00 80 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00"});
}

// What the page does not show counts as missing, and is switched off without a question.
TEST_F(FormsAndPages, SwitchesThatTheirUnitsDoNotHave)
{
    using namespace Type;
    const struct {
        std::vector<int> types;
        const char* missing;
    } cases[] = {
        {{NeritS}, "Const/COMP_STD1 M, Const/COMP_STD2 M"},
        {{NeritII, NeritII_HR, Jorin}, "Const/COMP_STD2 M"},
        {{NeritIV, NeritIV_HR}, "Heater/Heater2 M"},
        {{QTCVanta}, "HotGas/Hot Gas M"},
        {{QTCShell}, "4way/4way M"},
        {{GHP_III, GHP_III_Beta}, "HotWater Pump/On M"},
        {{Aeris5, Aeris5_H, Aeris5_UXC}, "4way/4way2 M, Active Path/Path2 M"},
        {{Aeris5_HR, Kesto5, Kesto5_HR}, "Active Path/Path2 M"},
        {{SystemBoiler},
         "4way/4way2 M, Active Path/Path1 M, Active Path/Path2 M, Receiver In/Out/In M, HEX/Upper M, HEX/Lower M, "
         "Suction VI/Suction VI M, Heater/Heater2 M"},
    };
    for (const int type : AllControlledTypes()) {
        if (type == kHruOf52 || !GetModelType(type).ShowsOutdoorValues())
            continue;
        ResetState();
        g_ItemQueue.RemoveAll();
        g_Proto.nModelType = type;
        g_Setup.Ref = "R410A";
        g_System.UnitOfODU = 1;
        MakeDecoder(type)->SetParser({}, Decoder::kAll, Decoder::kAll);
        std::set<std::string> labels;
        for (ITEM_MSG item; g_ItemQueue.Pop(item);)
            if (item.nGroup == 1 && item.nSection == int(Section::OnOff) && item.nColumn == 0)
                labels.insert(item.text);
        std::string missing;
        const FormState state(FormOfType(type));
        for (const FormControl& c : state.Controls())
            if (c.row && c.use == FormUse::Open && c.unit <= 0 && !c.row->lamp.empty() && !labels.contains(c.row->lamp))
                missing += (missing.empty() ? "" : ", ") + c.name;
        const auto* const found =
            std::ranges::find_if(cases, [type](const auto& c) { return std::ranges::count(c.types, type) > 0; });
        EXPECT_EQ(missing, found == std::end(cases) ? "" : found->missing) << type;
    }
}
