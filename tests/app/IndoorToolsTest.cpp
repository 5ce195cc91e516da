// The windows for indoor and heat-recovery units in the whole program: from the click to the wire, and back to the
// tables. The checks of the frames are left to the simulated unit, which complains about a bad one.

#include "app/ModelSelect.h"
#include "monitor/AdditionalInfoDlg.h"
#include "proto/Decoder.h"
#include "proto/ForcedState.h"
#include "proto/FrameCodes.h"
#include "proto/LinkState.h"
#include "proto/TransferState.h"
#include "tests/app/WholeProgram.h"
#include "tests/support/CutTexts.h"
#include "tests/tools/ControlWindow.h"
#include "tests/tools/Handling.h"
#include "tools/hru/HRUSearch.h"
#include "tools/hru/HRUSet.h"
#include "tools/idu/IDUControl.h"
#include "tools/idu/IDULEVControl.h"
#include "tools/info/GridWindow.h"
#include "tools/info/InfoDialogs.h"

#include <map>
#include <ranges>
#include <set>

namespace
{
using Idu = CIduWindow;
using Valves = CIDULEVControl;
using Texts = std::vector<std::string>;

class IndoorTools : public WholeProgram
{
protected:
    // `model`: what the engineer has chosen, where it is not what the unit is.
    void Connect(const std::string& name, const char* model = nullptr)
    {
        PeerSystem system = System(name);
        if (model)
            system.settings["Model2"] = model;
        Connect(system);
    }
    void Connect(const PeerSystem& system)
    {
        Plug(system, "Lab=1\n[Saving]\nPopUp=0\n");
        Launch();
        AwaitFirstData();
        unit->m_complaints.clear(); // of the time before the model was known
        boxes.clear();
    }
    // At its commissioning: no pipe has an indoor unit.
    void ConnectNewHeatRecovery()
    {
        constexpr int kLists = 25, kSecondPipe = 33;
        PeerSystem system = System("52");
        for (PeerSystem::Answer& answer : system.answers)
            for (PeerBytes& frame : answer.turns[0])
                for (std::size_t place = kLists; frame[2].value == crc16::kHru && place < frame.size(); ++place)
                    if (place != kSecondPipe)
                        frame[place].value = 0;
        Connect(system);
    }
    void TearDown() override
    {
        if (unit)
            EXPECT_EQ(unit->m_complaints, Texts());
        WholeProgram::TearDown();
    }

    template <class W>
    W& Open(Tool tool)
    {
        View().OpenTool(tool);
        Application::Pump();
        const std::vector<Window*> windows = Probe::PopUps(View());
        for (Window* const window : windows | std::views::reverse)
            if (auto* const found = dynamic_cast<W*>(window); found && found->IsShown())
                return *found;
        throw std::logic_error("the window has not opened");
    }
    void Disturb(std::string_view text)
    {
        PeerFault fault;
        ASSERT_TRUE(PeerFault::Read(text, fault));
        unit->Disturb(fault);
    }

    // These commands and no others, so many times in turn; then the polling goes on.
    void ExpectCommands(const Texts& frames, std::size_t times, int ms = 8000)
    {
        Advance(ms);
        const auto sent = std::exchange(unit->m_commands, {});
        ASSERT_EQ(sent.size(), frames.size() * times);
        for (std::size_t n = 0; n < sent.size(); ++n) {
            PeerBytes bytes;
            ASSERT_TRUE(ReadPeerBytes(frames[n % frames.size()], bytes));
            EXPECT_TRUE(Begins(sent[n].bytes, bytes))
                << "sent " << HexText(sent[n].bytes) << "\n not " << frames[n % frames.size()];
        }
        ExpectPolling();
    }
    // Of every kind, by their codes: these first, and no unit is ticked in any.
    void ExpectReleases(const Texts& first, const std::set<std::string>& codes)
    {
        for (int second = 0; second < 60 && AnyEevRequest(); ++second)
            Advance(1000);
        const auto sent = std::exchange(unit->m_commands, {});
        const Framing framing = CurrentModel().protocol.framing;
        const std::size_t code = framing == Framing::Page13 ? 1 : framing == Framing::Page14 ? 2 : 3;
        std::map<std::string, int> times;
        for (std::size_t n = 0; n < sent.size(); ++n) {
            PeerBytes bytes;
            EXPECT_EQ(sent[n].bytes[code + 2], 0);
            ++times[HexText(Bytes(sent[n].bytes).subspan(code, 1))];
            if (n < first.size() && ReadPeerBytes(first[n], bytes))
                EXPECT_TRUE(Begins(sent[n].bytes, bytes)) << HexText(sent[n].bytes) << "\n not " << first[n];
        }
        std::set<std::string> released;
        for (const auto& [sentCode, count] : times)
            if (count >= 2)
                released.insert(sentCode);
        EXPECT_EQ(released, codes);
        ExpectPolling();
    }
    void ExpectPolling()
    {
        EXPECT_FALSE(g_LinkDown);
        if (g_Setup.bIduLink)
            return;
        unit->m_requests.clear();
        Advance(2000);
        const auto isPoll = [](const auto& r) { // of the three framings
            return r.bytes[2] == 0x0C || (r.bytes[1] == 0x0E && r.bytes[2] == 0x02) || r.bytes[1] == 0xAA;
        };
        EXPECT_TRUE(std::ranges::any_of(unit->m_requests, isPoll));
    }
    // What the list of the monitoring page shows of an indoor unit: mode, fan, valve.
    static std::string Listed(int idu)
    {
        std::string text;
        for (const int column : {3, 4, 5})
            text += Format("%g ", double(g_ItemStore.Find(1, 2, 1, idu, column)->shown[0]));
        return std::string(Trim(text));
    }
    Texts Told()
    {
        Advance(0);
        return std::exchange(boxes, {});
    }

    // The engineer wants to end the program.
    Texts Close()
    {
        Application::SetQuitHook([this] { boxes.push_back("end"); });
        varo->Frame().Send(kCloseMessage);
        Application::SetQuitHook(nullptr);
        return Told();
    }
    static std::string Part(const char* heading, const std::string& names)
    {
        return GetText(heading) + "\n    " + names + "\n\n";
    }
    void AnswerBy(std::function<bool(const std::string& question)> answer)
    {
        SetDialogScript({.message = [this](const std::string& text, const std::string&) { boxes.push_back(text); },
                         .yesNo = std::move(answer),
                         .file = [this](const FileQuestion&, bool) { return file; }});
    }
    void ForceValve()
    {
        Valves& window = Open<Valves>(Tool::ValveControl);
        window.Sheet().Edit(Valves::kValue).SetText("0");
        Click(window, {Valves::kBox, Valves::kExecute});
    }
};

// ---- Indoor units

struct LinkCase {
    const char* name;
    const char* system;
    Texts stop, start;
    std::size_t times;
    int ms; // until the units have told their new state
    Tool tool = Tool::NewIduControl;
};
const LinkCase kLinks[] = {
    {"OutdoorUnit",
     "53",
     {"02 16 8D 64 2B16 8816 2A16 2916 2B16 0016 2916 2A16"},
     {"02 16 8D 64 2B16 0016 2A16 2916 2B16 AA17 2916 2A16"},
     2,
     8000},
    {"Frames", "53-line", {"58 80 00000000 022A0007 len=18"}, {"58 81 00000000 062B2008 len=18"}, 1, 20000},
    {"Packets",
     "53-packets",
     {"56 22 04 445580FF 04 44550066 0201 .. 0F 1DC1 1B1080 1B4A 1B9000 1BD007"},
     {"56 22 04 445580FF 04 4455006A 0201 .. 0F 1DC1 1B1080 1B4B 1B9020 1BD008"},
     2,
     8000},
    // A frame addresses all ten units of its group. Those that are not ticked go on as they were, idle unit 4 too.
    {"Bytes14",
     "23",
     {"02 0E B0 00 B7 07 A7 97 B7 07 07 07 07"},
     {"02 0E B0 00 B7 07 A7 97 B7 A8 07 07 07"},
     2,
     8000,
     Tool::IduControl},
    {"Bytes13",
     "6",
     {"80/80 BB 00 B7 07 A7 97 B7 07 07 07 07"},
     {"80/80 BB 00 B7 07 A7 97 B7 A8 07 07 07"},
     2,
     12000,
     Tool::IduControl},
    {"Frames14",
     "23-line",
     {"58 80 00000000 022A0007 len=18"},
     {"58 81 00000000 062B2008 len=18"},
     1,
     20000,
     Tool::IduControl},
    {"Frames13",
     "6-line",
     {"58 80 00000000 022A0007 len=18"},
     {"58 81 00000000 062B2008 len=18"},
     1,
     20000,
     Tool::IduControl},
    {"Packets14",
     "23-packets",
     {"56 22 04 445580FF 04 44550066 0201 .. 0F 1DC1 1B1080 1B4A 1B9000 1BD007"},
     {"56 22 04 445580FF 04 4455006A 0201 .. 0F 1DC1 1B1080 1B4B 1B9020 1BD008"},
     2,
     8000,
     Tool::IduControl},
};
void PrintTo(const LinkCase& link, std::ostream* out)
{
    *out << link.name;
}

class IndoorLinks : public IndoorTools, public testing::WithParamInterface<LinkCase>
{
};
INSTANTIATE_TEST_SUITE_P(On, IndoorLinks, testing::ValuesIn(kLinks), testing::PrintToStringParamName());

TEST_P(IndoorLinks, StopAndStartReachTheUnitsAndComeBack)
{
    const LinkCase& link = GetParam();
    Connect(link.system);
    Idu& window = Open<Idu>(link.tool);
    EXPECT_TRUE(Listed(2).starts_with("5 2 "));
    Click(window, {Idu::kRowBox + 1, Idu::kStop});
    ExpectCommands(link.stop, link.times, link.ms);
    EXPECT_EQ(Listed(2), "0 0 0");

    Click(window, {Idu::kRowBox + 1, Idu::kRowBox + 5, Idu::kModeCool, Idu::kFanMiddle, Idu::kWarmer, Idu::kStart});
    if (unit->m_commands.empty()) // the packets of the last unit go out at once
        EXPECT_NE(window.Sheet().Label(Idu::kSendingNote).GetText(), "");
    Click(window, {Idu::kModeFan, Idu::kAllOff}); // too late for this command
    ExpectCommands(link.start, link.times, link.ms);
    EXPECT_EQ(Listed(6), "5 2 160");
    EXPECT_TRUE(Listed(1).starts_with("5 3 "));
    EXPECT_EQ(window.Sheet().Label(Idu::kSendingNote).GetText(), "");
    Click(window, {Idu::kClose});
    const Texts told = Told(); // of "all off"
    EXPECT_TRUE(told.size() == 1 && told[0].starts_with(GetText("TXT_IDU_CTR_NEVER_SENT")));
}

TEST_P(IndoorLinks, ClosingEndsWhatWaits)
{
    Connect(GetParam().system);
    Idu& window = Open<Idu>(GetParam().tool);
    Click(window, {Idu::kSelectPage}); // their fans differ, so no one packet serves all
    for (const int way : {int(Idu::kClose), int(Idu::kMinimise), 0}) {
        window.Show();
        Click(window, {Idu::kWarmer, Idu::kStart});
        if (way)
            Click(window, {way});
        else
            Probe::PressKey(window, Key::Escape);
        unit->m_commands.clear();
        const Texts told = Told();
        EXPECT_TRUE(told.size() == 1 && told[0].starts_with(GetText("TXT_CTR_CUT_SHORT") + "\nIDU "));
        ExpectCommands({}, 0, 4000);
    }
}

// On the 13-byte link a command addresses all ten units of its group: those that are not ticked must go on as they
// were.
TEST_F(IndoorTools, TheOlderLinkLeavesOtherUnitsAsTheyAre)
{
    Connect("6");
    Idu& window = Open<Idu>(Tool::IduControl);
    Click(window, {Idu::kRowBox + 1, Idu::kStop});
    ExpectCommands({".. BB 00 B7 07 A7 97 B7 07"}, 2);
    EXPECT_EQ(Listed(2), "0 0 0");
    EXPECT_EQ(Listed(1), "5 3 180");
    EXPECT_EQ(Told(), Texts());
}

// ---- Valves

// The others of its group would be put back to what they did when their pages were last read.
TEST_F(IndoorTools, TheOlderLinkSendsNothingMadeOfOldPages)
{
    Connect("36");
    Idu& window = Open<Idu>(Tool::IduControl);
    const auto refused = [&](const char* why) {
        Click(window, {Idu::kStop});
        const Texts told = Told();
        return told.size() == 1 && told[0].starts_with(GetText(why));
    };
    Click(window, {Idu::kRowBox + 1});
    View().PauseDisplay();
    Advance(5000);
    EXPECT_TRUE(refused("TXT_IDU_CTR_PAUSED"));
    View().PauseDisplay();
    EXPECT_TRUE(refused("TXT_IDU_CTR_UNKNOWN_OTHERS"));
    ExpectCommands({}, 0);

    Disturb("silence ms=15000");
    Advance(12000);
    ASSERT_TRUE(g_LinkDown);
    for (int n = 0; n < 2000 && g_LinkDown; ++n)
        Advance(10);
    EXPECT_TRUE(refused("TXT_IDU_CTR_UNKNOWN_OTHERS"));
    ExpectCommands({}, 0);
    Click(window, {Idu::kStop});
    ExpectCommands({"02 0E B0"}, 2);
}

TEST_F(IndoorTools, ValveCommandsOfEachKind)
{
    Connect("53");
    Valves& window = Open<Valves>(Tool::ValveControl);
    Portray(window, "valves-10");
    const struct {
        EevKind kind;
        const char* typed;
        std::string forced, release0, release1;
    } cases[] = {
        {EevKind::Original, "1509", "02 18 8D 6E 80 04 0000 0000 0096 len=22", "02 18 8D 6E 80 00",
         "02 18 8D 6F 80 00"},
        {EevKind::Pulse, "1509", "02 18 8D 8C 80 04 0000 0000 05E5 len=22", "02 18 8D 8C 80 00", "02 18 8D 8D 80 00"},
        {EevKind::Correction, "-30", "02 10 8D 78 80 04 1F1F011F1F1F1F1F", "02 10 8D 78 80 00", "02 10 8D 79 80 00"},
        {EevKind::FanSpeed, "2000", "02 10 8D 82 80 04 0000C8 len=14", "02 10 8D 82 80 00", "02 10 8D 83 80 00"},
        {EevKind::DrainPump, "990", "02 10 8D 82 81 04 000063 len=14", "02 10 8D 82 80 00", "02 10 8D 83 80 00"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.forced);
        window.Sheet().Edit(Valves::kAllValue).SetText(c.typed);
        Click(window, {Valves::kKind + int(c.kind), Valves::kBox + 2, Valves::kSetAll, Valves::kExecute});
        Click(window, {Valves::kSelectAll, Valves::kMore + 2}); // too late for this command
        ExpectCommands({c.forced}, 2, 5000);
        if (c.kind == EevKind::Original)
            EXPECT_EQ(Listed(3), "5 2 1500");
        Click(window, {Valves::kCancel});
        ExpectReleases({c.release0, c.release1, c.release0, c.release1},
                       {"6E", "6F", "8C", "8D", "78", "79", "82", "83"});
    }
    // Without a ticked unit Execute releases all, the last two units too.
    Click(window, {Valves::kKind + int(EevKind::Original), Valves::kExecute});
    ExpectCommands({cases[0].release0, cases[0].release1}, 2, 6000);
    EXPECT_EQ(Told(), Texts());
}

TEST_F(IndoorTools, ValvesOnThe14ByteLink)
{
    Connect("23");
    Valves& window = Open<Valves>(Tool::ValveControl);
    window.Sheet().Edit(Valves::kValue + 2).SetText("1509");
    Click(window, {Valves::kBox + 2, Valves::kExecute});
    ExpectCommands({"02 0E F0 80 04 000096 len=13"}, 2);
    EXPECT_EQ(Listed(3), "5 2 1500");
    Click(window, {Valves::kKind + int(EevKind::Pulse), Valves::kExecute});
    ExpectCommands({"02 16 F8 80 04 0000 0000 05E5 len=21"}, 2);
    Click(window, {Valves::kCancel});
    ExpectReleases({"02 16 F8 80 00", "02 16 F8 80 00", "02 0E F0 80 00", "02 0E F0 80 00"}, {"F8", "F0", "E0", "D0"});
    EXPECT_EQ(Listed(3), "5 2 150");
}

TEST_F(IndoorTools, ValvesOnThe13ByteLink)
{
    Connect("6");
    Valves& window = Open<Valves>(Tool::ValveControl);
    for (const EevKind kind : {EevKind::Pulse, EevKind::FanSpeed, EevKind::DrainPump})
        EXPECT_FALSE(window.Child(Valves::kKind + int(kind))->IsEnabled());
    window.Sheet().Edit(Valves::kValue + 2).SetText("1509");
    Click(window, {Valves::kBox + 2, Valves::kExecute});
    ExpectCommands({"00/80 F0 08 04 000096 len=12"}, 2, 12000);
    EXPECT_EQ(Listed(3), "5 2 1500");
    Click(window, {Valves::kCancel});
    ExpectReleases({"00/80 F0 08 00", "00/80 F0 08 00"}, {"F0", "E0"});
    EXPECT_EQ(Listed(3), "5 2 150");
}

TEST_F(IndoorTools, ValveValuesOutOfRangeAreRefused)
{
    Connect("53");
    Valves& window = Open<Valves>(Tool::ValveControl);
    const struct {
        EevKind kind;
        const char *typed, *range;
    } cases[] = {
        {EevKind::Original, "-1", ": 0 ... 2000"},     {EevKind::FanSpeed, "2001", ": 0 ... 2000"},
        {EevKind::Pulse, "2001", ": 0 ... 2000"},      {EevKind::Correction, "-31", ": -30 ... 224"},
        {EevKind::Correction, "225", ": -30 ... 224"},
    };
    Click(window, {Valves::kBox + 10, Valves::kExecute}); // beyond the system, but ticked
    EXPECT_EQ(Told(), Texts{GetText("TXT_ERROR_OVER_RANGE") + "\nIDU 11: 0 ... 2000"})
        << "nothing has been entered, and a 0 would shut it";
    Click(window, {Valves::kBox + 2});
    for (const auto& c : cases) {
        for (const int unit : {3, 11})
            window.Sheet().Edit(Valves::kValue + unit - 1).SetText(c.typed);
        Click(window, {Valves::kKind + int(c.kind), Valves::kExecute});
        EXPECT_EQ(Told(), Texts{GetText("TXT_ERROR_OVER_RANGE") + "\nIDU 3, 11" + c.range}) << c.typed;
    }
    Click(window, {Valves::kBox + 2});
    // Letters go nowhere, but a correction may have a sign. An empty field is no order to shut the valve.
    CZtEdit& field = window.Sheet().Edit(Valves::kValue + 10);
    for (const auto& [typed, taken] : {std::pair{"-1x5", "-15"}, {"x", ""}}) {
        field.SetText("");
        Probe::Type(field, typed);
        EXPECT_EQ(field.GetText(), taken);
    }
    Click(window, {Valves::kKind + int(EevKind::Original), Valves::kExecute});
    EXPECT_EQ(Told(), Texts{GetText("TXT_ERROR_OVER_RANGE") + "\nIDU 11: 0 ... 2000"});
    field.SetText("0");
    ExpectCommands({}, 0, 2000);

    window.Sheet().Edit(Valves::kValue + 11).SetText("2001");
    Click(window, {Valves::kBox + 10, Valves::kBox, Valves::kLess, Valves::kMore, Valves::kMore,
                   Valves::kKind + int(EevKind::FanSpeed), Valves::kExecute});
    ExpectCommands({"02 10 8D 82 80 01 010016 len=14"}, 2);
    window.Sheet().Edit(Valves::kValue + 1).SetText("450"); // the opening of a valve
    Click(window, {Valves::kKind + int(EevKind::Correction), Valves::kExecute});
    ExpectCommands({"02 10 8D 78 80 01 291F1F1F1F1F1F1F"}, 2);
    EXPECT_EQ(Told(), Texts());
}

TEST_F(IndoorTools, ValvesEndAsTheyWereLastOrdered)
{
    constexpr int kSecond = -1, kAllSent = -2, kBadValue = -3, kExecute = Valves::kExecute, kClear = Valves::kCancel;
    constexpr int kUnit = Valves::kBox - 1, kOriginal = Valves::kKind, kPulse = kOriginal + 1, kRpm = kOriginal + 3,
                  kPump = kOriginal + 4;
    // clang-format off
    const struct {
        std::vector<int> steps;
        const char* forced; // by the last frame of each group: what, group, ticks
        const char* named;
    } cases[] = {
        {{kUnit + 1, kUnit + 17, kUnit + 32, kExecute, kAllSent, kClear, kSecond, kUnit + 2, kExecute}, "valve 0 02 ", "Original: IDU 2"},
        {{kUnit + 1, kUnit + 32, kExecute, kAllSent, kClear, kSecond, kBadValue, kExecute},             "", ""},
        {{kUnit + 1, kUnit + 2, kUnit + 17, kExecute, kAllSent, kUnit + 2, kUnit + 17, kExecute},       "valve 0 01 ", "Original: IDU 1"},
        {{kUnit + 1, kExecute, kAllSent, kRpm, kExecute, kAllSent, kClear},                             "", ""},
        {{kUnit + 1, kExecute, kRpm, kExecute, kClear},                                                 "", ""},
        {{kUnit + 1, kUnit + 2, kUnit + 3, kUnit + 9, kExecute, kUnit + 2, kRpm, kExecute},             "fan 0 05 fan 1 01 valve 0 07 valve 1 01 ",
                                                                                                        "Original: IDU 1-3, 9\nRPM: IDU 1, 3, 9"},
        {{kPulse, kUnit + 9, kExecute, kAllSent, kClear, kOriginal, kUnit + 10, kExecute},              "valve 1 02 ", "Original: IDU 10"},
        {{kPump, kUnit + 17, kExecute, kAllSent, kClear, kUnit + 1, kExecute},                          "pump 0 01 ", "Drain Pump with RPM: IDU 1"},
    };
    // clang-format on
    PeerSystem system = System("53");
    for (PeerSystem::Answer& answer : system.answers)
        for (PeerBytes& frame : answer.turns[0])
            if (frame[2].value == 0x0B)
                frame.at(53).value = 32; // indoor units
    system.settings["UnitOfIDU"] = "32";
    Connect(system);
    const auto allSent = [this] {
        for (int second = 0; second < 200 && AnyEevRequest(); ++second)
            Advance(1000);
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        Valves& window = Open<Valves>(Tool::ValveControl);
        for (int value = Valves::kValue; value < Valves::kValue + Valves::kUnits; ++value)
            window.Sheet().Edit(value).SetText("0");
        Click(window, {kOriginal});
        for (const int step : c.steps) {
            if (step == kSecond)
                Advance(1000);
            else if (step == kAllSent)
                allSent();
            else if (step == kBadValue)
                window.Sheet().Edit(Valves::kValue).SetText("2001");
            else
                Click(window, {step});
        }
        allSent();
        std::map<std::pair<bool, int>, std::string> groups;
        for (const Peer::Request& command : std::exchange(unit->m_commands, {})) {
            if (command.bytes[3] / 10 == 12) // the targets, released with all others
                continue;
            const int group = command.bytes[3] % 10, ticks = command.bytes[5];
            const bool valve = command.bytes[3] / 10 != 13, pump = command.bytes[4] == 0x81;
            groups[{valve, group}] = ticks || pump ? Format("%s %d %02X ",
                                                            valve  ? "valve"
                                                            : pump ? "pump"
                                                                   : "fan",
                                                            group, ticks)
                                                   : "";
        }
        std::string forced;
        for (const std::string& group : groups | std::views::values)
            forced += group;
        EXPECT_EQ(forced, c.forced);
        Told();
        Click(window, {Valves::kClose});
        EXPECT_EQ(Told(), Texts(*c.named != 0, GetText("TXT_CTR_STAYS_FORCED") + "\n" + c.named));

        window.Show();
        window.Sheet().Edit(Valves::kValue).SetText("0");
        Click(window, {kClear});
        allSent();
        unit->m_commands.clear();
        window.Show(false);
    }
}

// One frame has the fans and the drain pumps of a group, and releases each unit that it does not select.
TEST_F(IndoorTools, ADrainPumpReleasesNoFanOfAnotherRoom)
{
    constexpr int kRpm = Valves::kKind + int(EevKind::FanSpeed), kPump = Valves::kKind + int(EevKind::DrainPump);
    const struct {
        const char *peer, *fan, *both;
    } links[] = {{"53", "02 10 8D 82 80 01 50", "02 10 8D 82 81 03 5032"},
                 {"23", "02 0E D0 80 01 50", "02 0E D0 81 03 5032"}};
    for (const auto& c : links) {
        SCOPED_TRACE(c.peer);
        if (unit) {
            Quit();
            ResetState();
        }
        Connect(c.peer);
        Valves& window = Open<Valves>(Tool::ValveControl);
        window.Sheet().Edit(Valves::kValue).SetText("800");
        window.Sheet().Edit(Valves::kValue + 1).SetText("500");
        Click(window, {kRpm, Valves::kBox, Valves::kExecute});
        for (const bool sent : {false, true}) {
            Click(window, {Valves::kBox, Valves::kBox + 1, kPump, Valves::kExecute});
            EXPECT_EQ(Told(), Texts{GetText("TXT_EEV_WOULD_RELEASE") + "\nIDU 1"});
            Click(window, {Valves::kBox, Valves::kBox + 1});
            if (!sent)
                ExpectCommands({c.fan}, 2);
        }
        Click(window, {Valves::kBox + 1, Valves::kExecute});
        ExpectCommands({c.both}, 2);
        Click(window, {Valves::kClose});
        EXPECT_EQ(Told(), Texts{GetText("TXT_CTR_STAYS_FORCED") + "\nDrain Pump with RPM: IDU 1-2"});
    }
}

TEST_F(IndoorTools, FansAreGivenBackBesideADrainPumpOfAnotherGroup)
{
    constexpr int kRpm = Valves::kKind + int(EevKind::FanSpeed), kPump = Valves::kKind + int(EevKind::DrainPump);
    Connect("53-large");
    Valves& window = Open<Valves>(Tool::ValveControl);
    for (const int unit : {0, 8})
        window.Sheet().Edit(Valves::kValue + unit).SetText("800");
    Click(window, {kRpm, Valves::kBox, Valves::kExecute});
    Advance(20'000);
    Click(window, {Valves::kBox, kPump, Valves::kBox + 8, Valves::kExecute});
    Advance(20'000);
    Click(window, {Valves::kBox + 8, kRpm, Valves::kExecute}); // none is ticked
    EXPECT_EQ(Told(), Texts{GetText("TXT_EEV_RELEASES_TOO") + "\nIDU 1"});
    Click(window, {Valves::kExecute});
    Advance(60'000);
    Click(window, {Valves::kClose});
    EXPECT_EQ(Told(), Texts{GetText("TXT_CTR_STAYS_FORCED") + "\nDrain Pump with RPM: IDU 9"});
}

TEST_F(IndoorTools, ForcedValvesAreRememberedUntilTheirReleaseHasGoneOut)
{
    Connect("53");
    Valves* window = &Open<Valves>(Tool::ValveControl);
    window->Sheet().Edit(Valves::kValue + 8).SetText("0");
    Click(*window, {Valves::kBox + 8, Valves::kExecute});
    ExpectCommands({"02 18 8D 6F 80 01"}, 2);
    line->Unplug();
    Advance(5000);
    EXPECT_EQ(Told(), Texts{GetText("TXT_CTR_STAYS_FORCED_NO_LINK") + "\n    Valve control – Original: IDU 9"});
    line->m_plugged = true;
    ExpectCommands({}, 0, 10'000);

    Click(*window, {Valves::kCancel, Valves::kClose});
    EXPECT_EQ(Told(), (Texts{GetText("TXT_CTR_CUT_SHORT"), GetText("TXT_CTR_STAYS_FORCED") + "\nOriginal: IDU 9"}));
    View().RefreshModel();
    ExpectCommands({}, 0);
    window = &Open<Valves>(Tool::ValveControl);
    window->Sheet().Edit(Valves::kValue).SetText("0");
    Click(*window, {Valves::kBox, Valves::kExecute});
    EXPECT_EQ(Told(), Texts{GetText("TXT_EEV_RELEASES_TOO") + "\nIDU 9"});
    Click(*window, {Valves::kExecute});
    ExpectCommands({"02 18 8D 6E 80 01", "02 18 8D 6F 80 00"}, 2);
}

// The boxes are those of all kinds, and a new window has none ticked: what he wants to keep may stand there unticked.
TEST_F(IndoorTools, AValveIsNotGivenBackInSilenceByTheTicksOfAnotherKind)
{
    constexpr int kOriginal = Valves::kKind, kRpm = Valves::kKind + int(EevKind::FanSpeed);
    Connect("53");
    const Texts question = {GetText("TXT_EEV_RELEASES_TOO") + "\nIDU 1"};
    for (const bool newWindow : {false, true}) {
        Valves* window = nullptr;
        const auto open = [&] {
            window = &Open<Valves>(Tool::ValveControl);
            for (int unit = 0; unit < 3; ++unit)
                window->Sheet().Edit(Valves::kValue + unit).SetText("500");
        };
        open();
        Click(*window, {kOriginal, Valves::kBox, Valves::kExecute});
        ExpectCommands({"02 18 8D 6E 80 01"}, 2);
        if (newWindow) {
            View().RebuildPages(); // as behind a playback
            Told();
            open();
            Click(*window, {Valves::kBox + 2});
        } else {
            Click(*window, {Valves::kBox, Valves::kBox + 2, kRpm, Valves::kExecute, kOriginal});
            ExpectCommands({"02 10 8D 82 80 04"}, 2);
        }
        EXPECT_EQ(Told(), Texts());
        // He leaves it, forgets the tick of the next room, and ticks it.
        for (const int box : {0, Valves::kBox + 2, Valves::kBox + 2}) {
            if (box)
                Click(*window, {box});
            Click(*window, {Valves::kExecute});
            EXPECT_EQ(Told(), question);
            ExpectCommands({}, 0);
        }
        Probe::PressKey(*window, Key::Escape); // an hour later he has forgotten the question
        EXPECT_EQ(Told(),
                  Texts{GetText("TXT_CTR_STAYS_FORCED") + "\nOriginal: IDU 1" + (newWindow ? "" : "\nRPM: IDU 3")});
        window->Show();
        Click(*window, {Valves::kExecute});
        EXPECT_EQ(Told(), question);
        Click(*window, {Valves::kExecute});
        ExpectCommands({"02 18 8D 6E 80 04"}, 2);
        Click(*window, {Valves::kBox, Valves::kBox + 2, Valves::kExecute}); // unticked for this kind
        ExpectCommands({"02 18 8D 6E 80 01"}, 2);
        Click(*window, {Valves::kClose}); // in the afternoon he takes the tick for that of an old order
        Told();
        window->Show();
        Click(*window, {Valves::kBox, Valves::kBox + 1, Valves::kExecute});
        EXPECT_EQ(Told(), question);
        Click(*window, {Valves::kBox, Valves::kBox + 1});
        Click(*window, {kRpm, Valves::kBox, Valves::kBox + 1, kOriginal, Valves::kExecute}); // but not here
        EXPECT_EQ(Told(), question);
        Click(*window, {Valves::kCancel});
        Advance(60'000);
        unit->m_commands.clear();
        Click(*window, {Valves::kClose});
        EXPECT_EQ(Told(), Texts());
    }
}

// ---- The end of the program

TEST_F(IndoorTools, ClosingAsksOnceForAllThatEndsOrStaysForced)
{
    Connect("53");
    EXPECT_EQ(Close(), Texts{"end"});
    std::string question = GetText("TXT_CLOSE_ANYWAY");
    yes = false;
    const auto expect = [&](const char* heading, const std::string& names) {
        question = Part(heading, names) + question;
        EXPECT_EQ(Close(), Texts{question});
    };
    ForceValve();
    Advance(8000);
    View().RebuildPages(); // it was hours ago
    Told();
    expect("TXT_CLOSE_LEFT_FORCED", "Valve control – Original: IDU 1");
    auto& control = Open<CODUControl>(Tool::OduControl);
    Work(control, "M|PC|INV|FAN|EXE");
    expect("TXT_CLOSE_FORCED", "Outdoor control – M: INV, FAN");
    const std::string settled = question;
    auto& idus = Open<Idu>(Tool::NewIduControl);
    Click(idus, {Idu::kRowBox + 1, Idu::kModeStop}); // also before he presses START
    expect("TXT_CLOSE_UNSENT", "Indoor units – IDU 2");
    Click(idus, {Idu::kStart});
    file = home / "Site.csv";
    Probe::Click(Button());
    expect("TXT_CLOSE_SAVING", "Site");
    SetDialogScript({});
    Probe::WhileModal([](Window& box) {
        Probe::KeepPicture(box, "closing");
        Probe::PressKey(box, Key::Escape);
    });
    varo->Frame().Minimise();
    varo->Frame().Send(kCloseMessage);
    Probe::WhileModal(nullptr);

    Advance(20'000);
    EXPECT_TRUE(control.IsShown() && idus.IsShown() && g_OduControlPending && g_bRecording);
    EXPECT_EQ(SettingOfIdu(2).mode, IduMode::Stop) << "the order has gone out";
    AnswerBy([&](const std::string& text) {
        EXPECT_EQ(text, Part("TXT_CLOSE_SAVING", "Site") + settled);
        return false;
    });
    Probe::EndSession(); // the desktop does not close the control windows first
    EXPECT_TRUE(g_OduControlPending);
    unit->m_commands.clear();
}

// Whatever happens while he reads the question.
TEST_F(IndoorTools, NothingIsToldTwiceAtTheEnd)
{
    const struct {
        int silence, reads; // ms
        Texts told;
    } cases[] = {{0, 0, {"end"}}, {0, 10'000, {"end"}}, {12'000, 10'000, {GetText("TXT_COMMANDS_ENDED"), "end"}}};
    Connect("53");
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        View().RebuildPages(); // no ticks of the case before
        Work(Open<CODUControl>(Tool::OduControl), "M|PC|INV|FAN|EXE");
        Click(Open<Idu>(Tool::NewIduControl), {Idu::kRowBox + 1, Idu::kModeStop});
        ForceValve();
        Told();
        AnswerBy([&](const std::string& text) {
            EXPECT_EQ(text, Part("TXT_CLOSE_UNSENT", "Indoor units – IDU 2\n    Valve control") +
                                Part("TXT_CLOSE_FORCED", "Outdoor control – M: INV, FAN") +
                                Part("TXT_CLOSE_LEFT_FORCED", "Valve control – Original: IDU 1") +
                                GetText("TXT_CLOSE_ANYWAY"));
            if (c.silence)
                unit->Disturb({.kind = PeerFault::kSilence, .ms = c.silence});
            Advance(c.reads);
            return true;
        });
        EXPECT_EQ(Close(), c.told);
        unit->m_commands.clear();
        Advance(20'000);
        EXPECT_TRUE(unit->m_commands.empty());
    }
}

TEST_F(IndoorTools, ClosingNamesAFileThatIsStillBeingRead)
{
    Connect("53");
    file = home / "Box.csv";
    Texts asked;
    AnswerBy([&](const std::string& text) {
        asked.push_back(text);
        return false;
    });
    Probe::WhileModal([&](Window&) {
        if (asked.empty())
            Probe::EndSession();
        Advance(500);
    });
    g_Parser.SaveBlackBox();
    EXPECT_EQ(asked, Texts{Part("TXT_CLOSE_SAVING", "Box.csv") + GetText("TXT_CLOSE_ANYWAY")});
    EXPECT_EQ(Told(), Texts{GetText("TXT_FILE_SAVED") + "\n" + file}) << "it has been read to its end";
}

// It was forced before VARO was started.
TEST_F(IndoorTools, CancelClearAlsoReleasesWhatVaroDoesNotKnow)
{
    Connect("53");
    Valves& window = Open<Valves>(Tool::ValveControl);
    window.Sheet().Edit(Valves::kValue).SetText("0");
    Click(window, {Valves::kKind + int(EevKind::FanSpeed), Valves::kBox, Valves::kExecute});
    ExpectCommands({"02 10 8D 82 80 01"}, 2);
    ForgetForced();
    g_IduStatus[30].presence = IduPresence::There; // it was not entered
    Click(window, {Valves::kKind, Valves::kCancel});
    ExpectReleases({"02 18 8D 6E", "02 18 8D 6F", "02 18 8D 70", "02 18 8D 71"},
                   {"6E", "6F", "70", "71", "8C", "8D", "8E", "8F", "78", "79", "7A", "7B", "82", "83", "84", "85"});
}

// What the last order gave them is known of them alone, for none reports it.
TEST_F(IndoorTools, ARecordingOfAnotherFamilyChangesNoSetTemperatureAndEndsNoOrderInSilence)
{
    WholeProgram::Start("53");
    Record(5);
    Quit();
    ResetState();
    Connect("23");
    Idu* window = &Open<Idu>(Tool::IduControl);
    Click(*window, {Idu::kRowBox, Idu::kWarmer, Idu::kWarmer, Idu::kWarmer, Idu::kWarmer, Idu::kWarmer, Idu::kStart});
    ExpectCommands({"02 0E B0 00 BC"}, 2);
    OpenRecording();
    Advance(3000);
    EXPECT_EQ(g_Proto.nModelType, Type::Aeris5);
    OpenRecording(); // ends it
    Advance(20'000);
    window = &Open<Idu>(Tool::IduControl);
    Click(*window, {Idu::kRowBox + 1, Idu::kStop});
    ExpectCommands({"02 0E B0 00 BC 07"}, 2);

    Click(*window, {Idu::kStop});
    OpenRecording();
    EXPECT_EQ(Told(), Texts{GetText("TXT_CTR_CUT_SHORT") + "\nIDU 2"});
}

TEST_F(IndoorTools, SetTemperaturesAndErrorsStayWhenTheSameModelIsConfirmed)
{
    Connect("23");
    ErrorMemory().Tell("IDU", 3, 5); // it has gone again, so nobody tells it anew
    const std::string told = ErrorsAndNotes();
    EXPECT_TRUE(told.starts_with("IDU3 CH5 Err"));
    const auto confirm = [this] {
        View().ChooseModel();
        Probe::Click(*Find<CModelSelect>()->Child(CModelSelect::kOk));
        Advance(20'000);
        Click(Open<Idu>(Tool::IduControl), {Idu::kRowBox + 1, Idu::kStop});
    };
    Click(Open<Idu>(Tool::IduControl),
          {Idu::kRowBox, Idu::kWarmer, Idu::kWarmer, Idu::kWarmer, Idu::kWarmer, Idu::kWarmer, Idu::kStart});
    ExpectCommands({"02 0E B0 00 BC"}, 2);
    confirm();
    ExpectCommands({"02 0E B0 00 BC 07"}, 2);
    EXPECT_EQ(ErrorsAndNotes(), told);

    // The next system may be of the same model.
    Disturb("silence ms=10000");
    Advance(20'000);
    Told();
    confirm();
    ExpectCommands({"02 0E B0 00 B7 07"}, 2);
    EXPECT_EQ(ErrorsAndNotes(), "");
}

TEST_F(IndoorTools, GasHeatPumpsHaveTheirOwnCodes)
{
    Connect("31");
    Idu& window = Open<Idu>(Tool::GhpIduControl);
    Click(window, {Idu::kRowBox + 1, Idu::kModeHeat, Idu::kStart});
    ExpectCommands({"02 16 8D 64 4316 E216 4116 4316 2816 4116"}, 2);
    EXPECT_TRUE(Listed(2).starts_with("6 2 "));
    Click(window, {Idu::kStop});
    ExpectCommands({"02 16 8D 64 4316 A016 4116 4316 2816 4116"}, 2);
    EXPECT_EQ(Listed(2), "0 0 0");

    Valves& valves = Open<Valves>(Tool::ValveControl);
    EXPECT_FALSE(valves.Child(Valves::kKind + int(EevKind::Pulse))->IsEnabled());
    valves.Sheet().Edit(Valves::kValue).SetText("1500");
    Click(valves, {Valves::kBox, Valves::kExecute});
    ExpectCommands({"02 18 8D 6E 80 01 DC05 len=22"}, 2); // low byte first
    EXPECT_EQ(Listed(1), "5 3 1500");

    DlgODUSerialNum& info = Open<DlgODUSerialNum>(Tool::OduInfo);
    Advance(10'000);
    EXPECT_NE(info.Sheet().Edit(DlgODUSerialNum::kSerial).GetText(), "");
    EXPECT_EQ(Told(), Texts());
}

TEST_F(IndoorTools, TheEngineTellsWhatIsAskedAndForgetsItsTroublesOnlyOnAClick)
{
    using Ecu = CAdditionalInfoDlg;
    const auto keys = [this] {
        Advance(6000);
        std::string sent;
        for (const auto& request : std::exchange(unit->m_requests, {}))
            if (const int key = request.bytes[4] | request.bytes[5]; request.bytes[2] == 0x0C && key > '@')
                sent += char(key);
        return sent;
    };
    const auto shown = [](int group, int section, int row, int column = 2) {
        const ITEM_VALUE* const value = g_ItemStore.Find(group, section, 1, row, column);
        return value ? value->posted : "";
    };
    Connect("31");
    CMiscInfoDlg& counters = Open<CMiscInfoDlg>(Tool::MiscInfo);
    Click(counters, {CGridWindow::kButton});
    EXPECT_EQ(keys(), "AA");
    EXPECT_EQ(shown(9, 1, 1) + " " + shown(9, 1, 1, 3), "8123 7223");
    Portray(counters, "engine-counters");
    const auto clickWhileForced = [&](Window& window, int button) {
        g_OduControlPending = 1;
        Click(window, {button});
        EXPECT_EQ(keys(), "");
        g_OduControlPending = 0;
        EXPECT_EQ(Told(), Texts{GetText("TXT_FORCE_BUSY")});
    };
    clickWhileForced(counters, CGridWindow::kButton);
    EXPECT_EQ(shown(9, 1, 1), "8123");
    unit->m_loses = [](Bytes frame) { return frame[2] >= 0x41; };
    Click(counters, {CGridWindow::kButton});
    EXPECT_EQ(keys(), "AA");
    EXPECT_EQ(shown(9, 1, 1), "") << "the old reading would pass for the answer";
    unit->m_loses = nullptr;

    Ecu& ecu = Open<Ecu>(Tool::AdditionalInfo);
    EXPECT_EQ(keys(), "");
    View().PauseDisplay(); // to note a value
    Click(ecu, {Ecu::kAskNames, Ecu::kAskFaults, Ecu::kAskStates, Ecu::kAskCodes});
    EXPECT_EQ(keys() + keys(), "BBCCEEDD");
    EXPECT_EQ(shown(10, 1, 2), "S4.07");
    EXPECT_EQ(shown(10, 2, 3), "1850.00");
    EXPECT_EQ(shown(10, 3, 7), "24.00");
    EXPECT_EQ(shown(10, 4, 1), "131");
    EXPECT_EQ(CountCutTexts(ecu), 0);
    Portray(ecu, "engine-control-unit");
    clickWhileForced(ecu, Ecu::kClearCodes);
    EXPECT_EQ(shown(10, 4, 1), "131") << "nothing has been cleared";
    unit->m_loses = [](Bytes frame) { return frame[2] >= 0x41; };
    Click(ecu, {Ecu::kAskCodes});
    EXPECT_EQ(keys(), "DD");
    EXPECT_EQ(shown(10, 4, 1) + "|" + shown(10, 1, 2), "|S4.07");
    unit->m_loses = nullptr;

    View().PauseDisplay();
    Click(ecu, {Ecu::kClearCodes});
    EXPECT_EQ(keys(), "FF");
    EXPECT_EQ(shown(10, 4, 1), "0");
    EXPECT_EQ(Told(), Texts());
}

TEST_F(IndoorTools, TheEngineCannotBeAskedOnTheIndoorUnitLine)
{
    Connect("31-line");
    Click(Open<CAdditionalInfoDlg>(Tool::AdditionalInfo), {CAdditionalInfoDlg::kClearCodes});
    EXPECT_FALSE(g_EcuDtcClearRequest);
    EXPECT_EQ(boxes, Texts{GetText("TXT_ODU_LINK_ONLY")});
}

// The model dialog offers the plain type alone.
TEST_F(IndoorTools, AGasHeatPumpTellsItsVariant)
{
    Connect("63", "GHP Vanta III");
    Advance(3000);
    EXPECT_EQ(g_Proto.nModelType, Type::GHP_III_Beta);
    EXPECT_EQ(g_ItemStore.Find(1, 5, 2, 13, 2)->posted, "40"); // duty 1, where the others have a step motor
    varo->Frame().Resize(CMainFrame::kPage);
    Application::Pump();
    EXPECT_EQ(CountCutTexts(View()), 0);
    Probe::KeepPicture(View(), "family-31-becomes-63");
}

// ---- Heat-recovery units

TEST_F(IndoorTools, HeatRecoveryPages)
{
    ConnectNewHeatRecovery();
    CHRUSet& set = Open<CHRUSet>(Tool::HruSet);
    EXPECT_EQ(set.Sheet().Label(CHRUSet::kUnsettled).GetText(), "1");
    Choose(set.UnitList(), "HRU2");
    Click(set, {CHRUSet::kPipe, CHRUSet::kPipe + 2, CHRUSet::kZoning + 2});
    set.Sheet().Edit(CHRUSet::kAddress).SetText("1");
    set.Sheet().Edit(CHRUSet::kAddress + 16).SetText("2");
    set.Sheet().Edit(CHRUSet::kAddress + 17).SetText("1a");
    Click(set, {CHRUSet::kSave});
    ExpectCommands({"02 29 8F 65 80 A2 00 01 b23=02 1A len=39"}, 2);
    EXPECT_EQ(set.Sheet().Label(CHRUSet::kUnsettled).GetText(), "3");
    Click(set, {CHRUSet::kClose});

    using Search = CHRUSearch;
    Search& search = Open<Search>(Tool::HruSearch);
    Click(search, {Search::kBoth, Search::kAllZoned, Search::kLessPipes + 1, Search::kZoneBox + 5,
                   Search::kMoreHeatOnly, Search::kStart, Search::kCool});
    const auto note = [&] { return search.Sheet().Label(Search::kSendingNote).GetText(); };
    EXPECT_EQ(note(), GetText("TXT_CTR_SENDING"));
    ExpectCommands({"02 1A 90 64 80 30 00 81 8F 64 8080808080808080808080808080"}, 2);
    EXPECT_EQ(note(), GetText("TXT_COMMAND_SENT"));
    Probe::KeepPicture(search, "hru-search-sent");
    Click(search, {Search::kHeat});
    EXPECT_EQ(note(), "") << "this has not been sent";
    Click(search, {Search::kDefault});
    ExpectCommands({"02 1A 90 64 00 00 00 00 80 80 8080808080808080808080808080"}, 2);
    EXPECT_EQ(Told(), Texts());
    EXPECT_EQ(note(), GetText("TXT_COMMAND_SENT"));
    Click(search, {Search::kDefault});
    line->Unplug();
    Advance(1000);
    EXPECT_EQ(Told(), Texts{GetText("TXT_COMMANDS_ENDED")});
    search.Show();
    EXPECT_EQ(note(), "");
}

TEST_F(IndoorTools, EveryHeatRecoveryUnitGetsItsOwnPipes)
{
    ConnectNewHeatRecovery();
    CHRUSet& set = Open<CHRUSet>(Tool::HruSet);
    const auto sent = [this] {
        Advance(10'000);
        std::string pages;
        for (const Peer::Request& page : std::exchange(unit->m_commands, {}))
            pages += HexText(Bytes(page.bytes).subspan(3, 3)) + "|";
        return pages;
    };
    Click(set, {CHRUSet::kPipe, CHRUSet::kSave}); // replaced before it has gone out
    Click(set, {CHRUSet::kPipe + 1, CHRUSet::kPipe + 2, CHRUSet::kZoning + 1, CHRUSet::kSave});
    Choose(set.UnitList(), "HRU2");
    Click(set, {CHRUSet::kPipe, CHRUSet::kSave});
    EXPECT_EQ(sent(), "64 80 E4|64 80 E4|65 80 80|65 80 80|");
    Choose(set.UnitList(), "HRU1");
    EXPECT_TRUE(set.Child(CHRUSet::kAddress + 9)->IsEnabled());
    Click(set, {CHRUSet::kSave});
    EXPECT_EQ(sent(), "64 80 E4|64 80 E4|");

    Click(set, {CHRUSet::kSave, CHRUSet::kClose}); // what was dropped does not come with the next one
    EXPECT_EQ(Told(), Texts{GetText("TXT_CTR_CUT_SHORT")});
    set.Show();
    Choose(set.UnitList(), "HRU2");
    Click(set, {CHRUSet::kSave});
    EXPECT_EQ(sent(), "65 80 80|65 80 80|");
}

// Nothing was cut short when the last frame has just gone out.
TEST_F(IndoorTools, AHeatRecoveryWindowMayCloseAsSoonAsAllIsSent)
{
    ConnectNewHeatRecovery();
    const auto closeAfter = [this](Window& window, std::size_t sent) {
        while (unit->m_commands.size() < sent)
            Advance(10);
        window.Show(false);
        Advance(8000);
        EXPECT_EQ(std::exchange(unit->m_commands, {}).size(), sent);
        return Told();
    };
    CHRUSet& set = Open<CHRUSet>(Tool::HruSet);
    for (const std::size_t sent : {1, 2}) {
        set.Show();
        Click(set, {CHRUSet::kSave});
        EXPECT_EQ(closeAfter(set, sent), Texts(sent == 1, GetText("TXT_CTR_CUT_SHORT")));
    }
    CHRUSearch& search = Open<CHRUSearch>(Tool::HruSearch);
    Click(search, {CHRUSearch::kHeat, CHRUSearch::kStart});
    EXPECT_EQ(closeAfter(search, 2), Texts());
    CODUControl& control = Open<CODUControl>(Tool::HruControl);
    Work(control, "HRU2|pc|pipe2 ctrl|pipe2 ctrl/high");
    Click(control, {CODUControl::kExe});
    EXPECT_EQ(closeAfter(control, 4), Texts{GetText("TXT_CTR_STAYS_FORCED") + "\nHRU2"});
    control.Show();
    Work(control, "pipe2 ctrl"); // released
    Click(control, {CODUControl::kExe});
    EXPECT_EQ(closeAfter(control, 4), Texts());
}

TEST_F(IndoorTools, AddressesThatMayNotHaveArrivedAreNotSet)
{
    ConnectNewHeatRecovery();
    CHRUSet& set = Open<CHRUSet>(Tool::HruSet);
    for (int idu = 0; idu < g_System.UnitOfIDU; ++idu)
        set.Sheet().Edit(CHRUSet::kAddress + idu).SetText(Format("%X", unsigned(g_IduStatus[idu + 1].nCentral)));
    const auto allSet = [&] { return set.Sheet().Label(CHRUSet::kAllSet).GetText() != ""; };
    Click(set, {CHRUSet::kPipe, CHRUSet::kZoning, CHRUSet::kSave});
    while (!allSet())
        Advance(100);
    line->Unplug();
    Advance(1000);
    EXPECT_EQ(Told(), Texts{GetText("TXT_COMMANDS_ENDED")});
    set.Show();
    EXPECT_FALSE(allSet());
}

// A page has all pipes of its unit: who adds one after lunch must not take the others away.
TEST_F(IndoorTools, EnteredAddressesStayForTheNextSave)
{
    ConnectNewHeatRecovery();
    CHRUSet& set = Open<CHRUSet>(Tool::HruSet);
    set.Sheet().Edit(CHRUSet::kAddress).SetText("5");
    Click(set, {CHRUSet::kPipe, CHRUSet::kSave});
    ExpectCommands({"02 29 8F 64 80 80 00 05 len=39"}, 2);
    View().RefreshModel();
    Advance(30'000);
    set.Show();
    Choose(set.UnitList(), "HRU2");
    Choose(set.UnitList(), "HRU1");
    Click(set, {CHRUSet::kPipe + 1, CHRUSet::kSave});
    ExpectCommands({"02 29 8F 64 80 C0 00 05 len=39"}, 2);
}

TEST_F(IndoorTools, ASearchEndsWhatWasSetByHand)
{
    ConnectNewHeatRecovery();
    CHRUSet& set = Open<CHRUSet>(Tool::HruSet);
    CHRUSearch& search = Open<CHRUSearch>(Tool::HruSearch);
    set.Sheet().Edit(CHRUSet::kAddress).SetText("5");
    Click(set, {CHRUSet::kPipe, CHRUSet::kSave});
    ExpectCommands({"02 29 8F 64 80 80 00 05 len=39"}, 2);
    Click(search, {CHRUSearch::kStart}); // without a mode: no search
    Advance(10'000);
    EXPECT_EQ(set.Sheet().Edit(CHRUSet::kAddress).GetText(), "5");
    Click(search, {CHRUSearch::kHeat, CHRUSearch::kStart});
    Advance(10'000);
    unit->m_commands.clear();
    Click(set, {CHRUSet::kPipe + 1, CHRUSet::kSave});
    ExpectCommands({"02 29 8F 64 80 40 00 len=39"}, 2);
}

// Yesterday's addresses are in no field, but the units have them.
TEST_F(IndoorTools, ASaveThatTakesIndoorUnitsOffTheirPipesNeedsASecondClick)
{
    Connect("52"); // each pipe has one
    Advance(10'000);
    CHRUSet& set = Open<CHRUSet>(Tool::HruSet);
    EXPECT_EQ(set.Sheet().Label(CHRUSet::kUnsettled).GetText(), "");
    EXPECT_EQ(set.Sheet().Label(CHRUSet::kAllSet).GetText(), GetText("TXT_SEARCH_ALLSET"));
    const auto save = [&] {
        Click(set, {CHRUSet::kSave});
        const Texts told = Told();
        return told.empty() ? "" : told[0].substr(told[0].find('\n') + 1);
    };
    const std::string last = "\nIDUs on pipe 3: 3 (address 2)\nIDUs on pipe 4: 4 (address 3)";
    EXPECT_EQ(save(), "HRU1\nIDUs on pipe 1: 1 (address 0)\nIDUs on pipe 2: 2 (address 1)" + last);
    set.Sheet().Edit(CHRUSet::kAddress + 8).SetText("2"); // its number, not its address
    Click(set, {CHRUSet::kPipe + 1});
    EXPECT_EQ(save(), "HRU1\nIDUs on pipe 1: 1 (address 0)\nIDUs on pipe 2: 2 (address 1)" + last);
    set.Sheet().Edit(CHRUSet::kAddress + 8).SetText("1");
    EXPECT_EQ(save(), "HRU1\nIDUs on pipe 1: 1 (address 0)" + last);
    Choose(set.UnitList(), "HRU2");
    EXPECT_TRUE(save().starts_with("HRU2\nIDUs on pipe 1: 5 (address 4)\n"));
    Choose(set.UnitList(), "HRU1");
    EXPECT_EQ(save(), "HRU1\nIDUs on pipe 1: 1 (address 0)" + last);
    Click(set, {CHRUSet::kClose});
    set.Show();
    EXPECT_EQ(save(), "HRU1\nIDUs on pipe 1: 1 (address 0)" + last) << "he may have forgotten";
    ExpectCommands({}, 0);
    EXPECT_EQ(save(), "");
    ExpectCommands({"02 29 8F 64 80 40 00 b15=01 len=39"}, 2);

    // As they are, there is nothing to ask. One room has the address 0.
    set.Sheet().Edit(CHRUSet::kAddress + 16).SetText("2");
    set.Sheet().Edit(CHRUSet::kAddress + 24).SetText("3");
    Click(set, {CHRUSet::kPipe, CHRUSet::kPipe + 2, CHRUSet::kPipe + 3});
    EXPECT_EQ(save(), "");
    ExpectCommands({"02 29 8F 64 80 F0 00 b15=01 b23=02 b31=03 len=39"}, 2);
}

TEST_F(IndoorTools, ATypingErrorInAPipeThatIsNotTickedHoldsNothingUp)
{
    ConnectNewHeatRecovery();
    CHRUSet& set = Open<CHRUSet>(Tool::HruSet);
    Click(set, {CHRUSet::kPipe, CHRUSet::kPipe + 1});
    set.Sheet().Edit(CHRUSet::kAddress).SetText("5");
    set.Sheet().Edit(CHRUSet::kAddress + 8).SetText("1FF");
    Click(set, {CHRUSet::kSave});
    EXPECT_EQ(Told(), Texts{GetText("TXT_ERROR_OVER_RANGE") + "\n1FF (0 ... FF)"});
    Click(set, {CHRUSet::kPipe + 1, CHRUSet::kSave});
    ExpectCommands({"02 29 8F 64 80 80 00 05 len=39"}, 2);
    Choose(set.UnitList(), "HRU2");
    EXPECT_EQ(Told(), Texts());
    EXPECT_EQ(set.UnitList().GetTopIndex(), 1);
}

TEST_F(IndoorTools, HeatRecoveryPagesOnThe14ByteLink)
{
    Connect("35");
    CHRUSet& set = Open<CHRUSet>(Tool::HruSet);
    set.Sheet().Edit(CHRUSet::kAddress + 24).SetText("5");
    Click(set, {CHRUSet::kPipe + 3, CHRUSet::kSave});
    const std::string any = ": " + GetText("TXT_HRU_NOT_REPORTED");
    EXPECT_EQ(Told(), Texts{GetText("TXT_HRU_TAKES_OFF") + "\nHRU1\nIDUs on pipe 1" + any + "\nIDUs on pipe 2" + any +
                            "\nIDUs on pipe 3" + any});
    Click(set, {CHRUSet::kSave});
    ExpectCommands({"02 29 8F 64 80 10 00 b31=05 len=39"}, 2);
    set.Sheet().Edit(CHRUSet::kAddress + 24).SetText("4");
    Click(set, {CHRUSet::kSave});
    ExpectCommands({"02 29 8F 64 80 10 00 b31=04 len=39"}, 2);
    EXPECT_EQ(Told(), Texts()) << "it has what stands in the fields";
    Click(Open<CHRUSearch>(Tool::HruSearch), {CHRUSearch::kHeat, CHRUSearch::kStart});
    ExpectCommands({"02 1A 90 64 80 20 00 00 80808080808080808080808080808080"}, 2);
}

// ---- Nothing that nobody has asked for

struct Commander {
    Tool tool;
    std::vector<int> senders;
};
const Commander kCommanders[] = {
    {Tool::NewIduControl, {Idu::kStart, Idu::kStop}},
    {Tool::ValveControl, {Valves::kExecute, Valves::kCancel}},
    {Tool::HruSet, {CHRUSet::kSave}},
    {Tool::HruSearch, {CHRUSearch::kStart, CHRUSearch::kDefault}},
};

TEST_F(IndoorTools, RandomClicksAndKeysSendNothing)
{
    Connect("52");
    std::mt19937 random(14);
    for (const auto& [tool, senders] : kCommanders) {
        CToolDialog& window = Open<CToolDialog>(tool);
        const auto sends = [&](const Window* control) {
            return control && std::ranges::count(senders, control->Number());
        };
        std::vector<Window*> controls = window.Children();
        std::erase_if(controls, [&](Window* c) { return sends(c) || dynamic_cast<CZtStatic*>(c); });
        for (int step = 0; step < 150; ++step) {
            window.Show();
            Probe::Click(*controls[random() % controls.size()]);
            const Key key = Key(random() % unsigned(Key::Other));
            if (key != Key::Space || !sends(window.FocusedStop()))
                Probe::PressKey(window, key);
            Probe::Type(window, std::to_string(random() % 30));
            Advance(20);
        }
        window.Show(false);
    }
    ExpectCommands({}, 0, 2000);
}

TEST_F(IndoorTools, AFreshWindowStaysWhenHeBeginsWithTabAndSpace)
{
    Connect("52");
    for (const auto& [tool, senders] : kCommanders) {
        CToolDialog& window = Open<CToolDialog>(tool);
        Probe::PressKey(window, Key::Tab);
        EXPECT_GT(window.FocusedStop()->Place().top, 28); // below the title
        Probe::PressKey(window, Key::Space);
        Advance(20);
        EXPECT_TRUE(window.IsShown());
        window.Show(false);
    }
}

TEST_F(IndoorTools, WithoutAUnitTheEngineerIsTold)
{
    Connect("52");
    const auto pressAll = [this](const char* told) {
        for (const auto& [tool, senders] : kCommanders) {
            CToolDialog& window = Open<CToolDialog>(tool);
            if (tool == Tool::NewIduControl)
                Click(window, {Idu::kAllOff});
            for (const int sender : senders) {
                Click(window, {sender});
                EXPECT_EQ(Told(), Texts{GetText(told)}) << sender;
            }
            window.Show(false);
        }
    };
    g_bPlayback = 1;
    pressAll("TXT_NO_COMMAND_PLAYBACK");
    g_bPlayback = 0;
    Disturb("silence ms=15000");
    Advance(12000);
    pressAll("TXT_NO_COMMAND_LINK_DOWN");
    ExpectCommands({}, 0, 12000);
}

TEST_F(IndoorTools, OnlyIndoorUnitsAreCommandedOnTheirLine)
{
    Connect("52-packets");
    for (const auto& [tool, senders] : std::span(kCommanders).subspan(1)) {
        CToolDialog& window = Open<CToolDialog>(tool);
        Click(window, {senders[0], 1501});
        EXPECT_EQ(Told().size(), 1u);
    }
    Open<IDUOpTimeDlg>(Tool::IduInfo);
    EXPECT_EQ(Told(), Texts{GetText("TXT_ODU_LINK_ONLY")});
    ExpectCommands({}, 0);
}

TEST_F(IndoorTools, NothingPassesToTheNextModel)
{
    ConnectNewHeatRecovery();
    for (const auto& [tool, senders] : kCommanders) {
        CToolDialog& window = Open<CToolDialog>(tool);
        if (tool == Tool::NewIduControl)
            Click(window, {Idu::kAllOff});
        Click(window, {senders[0]});
    }
    g_CheckPointResult[0][0] = 1;
    g_HRUTable[0].aStoredIdu[0][0] = g_HRUTable[0].aSetIdu[0][0] = 1;
    g_OduStatus[3].nMode = 1;
    auto& model = Open<CModelSelect>(Tool::ModelSelect);
    Choose(dynamic_cast<CZtTinyCombo&>(*model.Child(CModelSelect::kOduCount)), "1Unit");
    Probe::Click(*model.Child(CModelSelect::kOk));
    EXPECT_NE(Told(), Texts());
    for (Window* const window : Probe::PopUps(View()))
        EXPECT_FALSE(window->IsShown());
    EXPECT_EQ(g_CheckPointResult[0][0], 0);
    EXPECT_EQ(g_OduStatus[3].nMode, 0);
    ExpectCommands({}, 0);
    CHRUSet& set = Open<CHRUSet>(Tool::HruSet);
    EXPECT_EQ(set.Sheet().Edit(CHRUSet::kAddress).GetText(), "0");
    EXPECT_EQ(set.Sheet().Label(CHRUSet::kUnsettled).GetText(), "1");
    EXPECT_FALSE(Open<Idu>(Tool::NewIduControl).Sheet().Check(Idu::kRowBox).GetCheck());
}

// ---- Information

TEST_F(IndoorTools, InformationIsReadWhenItsWindowOpens)
{
    Connect("53");
    using Odu = DlgODUSerialNum;
    Odu& outdoor = Open<Odu>(Tool::OduInfo);
    EXPECT_FALSE(outdoor.Child(Odu::kUpdate)->IsEnabled());
    Advance(2000);
    EXPECT_EQ(outdoor.Sheet().Edit(Odu::kHours + 4).GetText(), "9120");
    outdoor.Sheet().Edit(Odu::kSerial + 1).SetText("");
    Click(outdoor, {Odu::kUpdate});
    Advance(2000);
    EXPECT_EQ(outdoor.Sheet().Edit(Odu::kSerial + 1).GetText(), "S53A0002");
    Portray(outdoor, "odu-info-live");

    IDUOpTimeDlg& indoor = Open<IDUOpTimeDlg>(Tool::IduInfo);
    Advance(3000);
    EXPECT_EQ(indoor.Grid().Cell(10, 0).text, "IDU 10");
    EXPECT_EQ(indoor.Grid().Cell(10, 3).text, "8400");
    EXPECT_TRUE(indoor.Child(IDUOpTimeDlg::kUpdate)->IsEnabled());
    Portray(indoor, "idu-info-live");
    Click(indoor, {IDUOpTimeDlg::kUpdate});
    EXPECT_EQ(indoor.Grid().Cell(10, 3).text, "") << "the cable may have been moved to a like unit";
    Advance(3000);
    View().PauseDisplay(); // to note a value
    Click(outdoor, {Odu::kUpdate});
    Advance(2000);
    EXPECT_EQ(outdoor.Sheet().Edit(Odu::kHours + 4).GetText(), "9120");
    Click(indoor, {IDUOpTimeDlg::kUpdate});
    Advance(3000);
    EXPECT_EQ(indoor.Grid().Cell(10, 3).text, "8400");
    ExpectCommands({}, 0, 5000);
    EXPECT_EQ(Told(), Texts());
}

TEST_F(IndoorTools, AnOrderRightAfterASleepIsRefused)
{
    Connect("53");
    Idu& window = Open<Idu>(Tool::NewIduControl);
    Click(window, {Idu::kAllOn});
    clock.Advance(3'600'000);
    Click(window, {Idu::kStart});
    EXPECT_EQ(Told().size(), 1u);
    ExpectCommands({}, 0, 30'000);
}

// What is read after a sleep may be that of another unit.
TEST_F(IndoorTools, AReadEndsWithASleep)
{
    Connect("53");
    for (const Tool tool : {Tool::OduInfo, Tool::IduInfo}) {
        Open<CInfoDialog>(tool);
        Advance(300);
        clock.Advance(3'600'000);
        unit->m_requests.clear();
        Advance(1500);
        EXPECT_EQ(Told(), Texts{GetText("TXT_TRANSFER_TIMEOUT")});
        Advance(30'000);
        EXPECT_FALSE(std::ranges::any_of(unit->m_requests, [](const auto& r) { return r.bytes[2] >= 0x24; }));
        ExpectPolling();
    }
    EXPECT_EQ(Told(), Texts());
}

TEST_F(IndoorTools, AReadThatIsNeverAnsweredEnds)
{
    Connect("53");
    Disturb("lose times=1000 02 .. 24");
    Disturb("lose times=1000 02 .. 25");
    for (const Tool tool : {Tool::OduInfo, Tool::IduInfo}) {
        CInfoDialog& window = Open<CInfoDialog>(tool);
        Advance(tool == Tool::OduInfo ? 10'000 : 60'000); // 30 requests, and none amid a burst of data
        EXPECT_EQ(Told(), Texts{GetText("TXT_TRANSFER_TIMEOUT")});
        ExpectPolling();

        Click(window, {CInfoDialog::kUpdate});
        EXPECT_TRUE(g_IduOpTimeRead || g_ProductInfoRead);
        Advance(1500);
        Click(window, {CInfoDialog::kClose});
        ExpectPolling();
        EXPECT_FALSE(std::ranges::any_of(unit->m_requests, [](const auto& r) { return r.bytes[2] >= 0x24; }));
        Advance(5000);
        EXPECT_EQ(Told(), Texts());
    }
}

TEST_F(IndoorTools, AWindowThatWouldStayEmptySaysWhy)
{
    const std::pair<const char*, std::vector<Tool>> systems[] = {
        {"32", {Tool::OduInfo, Tool::IduInfo, Tool::FddInfo, Tool::Emergency}},
        {"24", {Tool::FddInfo}},
        {"36", {Tool::FddInfo}},
        {"21", {Tool::HruList}},
        {"25", {Tool::HruList}},
        {"35", {Tool::HruList}}};
    for (const auto& [system, tools] : systems) {
        SCOPED_TRACE(system);
        Start(system);
        for (const Tool tool : tools) {
            View().OpenTool(tool);
            Advance(10'000);
            EXPECT_EQ(Told(), Texts{"VARO does not read this for this model."}) << int(tool);
        }
        EXPECT_TRUE(std::ranges::none_of(Probe::PopUps(View()), &Window::IsShown));
        unit->m_complaints.clear(); // of the time before the model was known
    }
}

TEST_F(IndoorTools, ListOfModels)
{
    Connect("53");
    const auto save = [this](const std::string& path) {
        file = path;
        g_Parser.SaveModelInfo();
        return Told();
    };
    EXPECT_EQ(save(home / "list.CSV"), Texts{GetText("TXT_FILE_SAVED") + "\n" + home / "list.CSV"});
    EXPECT_TRUE(ReadWholeFile(file)->starts_with("Model,Serial No., WTY StartDate, Reason, Sales OrderNo.\r\n"
                                                 "HP5200A2,S53A0001,,,,\r\nHP5200A2,S53A0002,,,,\r\n,,,,,\r\n"));
    const Texts told = save(home / "no such folder/list.CSV");
    EXPECT_TRUE(told.size() == 1 && told[0].starts_with(GetText("TXT_MODEL_LIST_ERR")));
    Disturb("lose times=1000 02 .. 25 65");
    EXPECT_EQ(save(home / "list.CSV"), (Texts{GetText("TXT_ADD_TO_FILE") + "\n\nlist.CSV",
                                              GetText("TXT_MODEL_LIST_GAPS") + "\n" + home / "list.CSV"}));
    const std::string lists = ReadWholeFile(file).value();
    EXPECT_EQ(lists.find("S53A0002"), lists.rfind("S53A0002")) << "it has not come again";
    ExpectCommands({}, 0, 5000);
}

// So many indoor units, all of them for hot water, four to a heat-recovery unit.
class IndoorGrids : public IndoorTools, public testing::WithParamInterface<int>
{
protected:
    static PeerSystem WaterSystem(int units)
    {
        constexpr int kCode = 2, kAddress = 4;
        constexpr int kIduCount = 53, kHruCount = 54;
        const int boxes = (units + 3) / 4;
        PeerSystem system = System("52");
        system.settings["UnitOfIDU"] = std::to_string(units);
        system.settings["UnitOfHRU"] = std::to_string(boxes);
        for (PeerSystem::Answer& answer : system.answers) {
            std::vector<PeerBytes> frames;
            for (PeerBytes frame : answer.turns[0]) {
                const int code = frame[kCode].value;
                if (code == crc16::kVersions) {
                    frame.at(kIduCount).value = units;
                    frame.at(kHruCount).value = boxes;
                }
                if (code != crc16::kIdu && code != crc16::kHru)
                    frames.push_back(frame);
                const int from = frame.size() > kAddress ? frame[kAddress].value : 0;
                const int copies = code == crc16::kIdu && from == 8     ? units
                                   : code == crc16::kHru && from == 'A' ? boxes
                                                                        : 0;
                for (int n = 0; n < copies; ++n) {
                    frame[kAddress].value = (code == crc16::kIdu ? 1 : 'A') + n;
                    frames.push_back(frame);
                }
            }
            answer.turns[0] = frames;
        }
        return system;
    }
};
INSTANTIATE_TEST_SUITE_P(Of, IndoorGrids, testing::Values(1, 64), testing::PrintToStringParamName());

TEST_P(IndoorGrids, ShowTheUnitsInBothScales)
{
    const int units = GetParam();
    Connect(WaterSystem(units));
    const struct {
        Tool tool;
        const char* name;
        int lastColumn;
    } grids[] = {{Tool::Emergency, "emergency", 2},
                 {Tool::NoiseInfo, "noise", 1},
                 {Tool::FddInfo, "test-run", 1},
                 {Tool::SpecialIdu, "special", units},
                 {Tool::HruList, "hru-list", (units + 3) / 4}};
    for (const int fahrenheit : {0, 1}) {
        g_Setup.Temp = fahrenheit;
        Advance(2000);
        for (const auto& [tool, name, lastColumn] : grids) {
            CGridWindow& window = Open<CGridWindow>(tool);
            const ZtCell& last = window.Grid().Cell(2, lastColumn);
            EXPECT_NE(window.Grid().Cell(2, 0).text, "") << name;
            EXPECT_TRUE(!last.text.empty() || last.picture) << name;
            if (tool == Tool::HruList) // the newest kind has moved it down, in the midst of a flood of items
                EXPECT_EQ(window.Grid().Cell(11, 0).text, GetText("TXT_MASTER_TYPE"));
            Portray(window, Format("%s-%d-%c", name, units, "CF"[fahrenheit]));
            window.Show(false);
        }
    }
}

TEST_F(IndoorTools, TheSpecialUnitsStayOpenWhileAllIsReadAnew)
{
    const auto shown = [this] {
        Texts texts;
        for (Window* const window : Probe::PopUps(View()))
            if (auto* const special = dynamic_cast<CSpecialIDU*>(window); special && special->IsShown())
                for (int row = 0; row < 9; ++row)
                    texts.push_back(special->Grid().Cell(row, 0).text + " " + special->Grid().Cell(row, 1).text);
        return texts;
    };
    for (const char* system : {"53-line", "53"}) {
        SCOPED_TRACE(system);
        Quit();
        ResetState();
        Connect(system);
        Open<CSpecialIDU>(Tool::SpecialIdu);
        Advance(10'000);
        const Texts before = shown();
        EXPECT_TRUE(before.size() == 9 && before[1] == "Address 10");
        View().RefreshModel();
        EXPECT_FALSE(shown().empty());
        AwaitFirstData();
        Advance(10'000);
        EXPECT_EQ(shown(), before);
    }
}

TEST_F(IndoorTools, HeatRecoveryLabelsAreNotThoseOfTheLastSystem)
{
    PeerSystem system = System("52");
    for (PeerSystem::Answer& answer : system.answers)
        for (PeerBytes& frame : answer.turns[0])
            if (frame[2].value == 0x2A)
                frame[5].value = 0x10; // generation IV, with four pipes
    bExistNEWHRU = 1;
    Connect(system);
    Advance(1000);
    const CZtGrid& grid = Open<CGridWindow>(Tool::HruList).Grid();
    EXPECT_EQ(grid.Cell(1, 1).text, "Gen IV");
    EXPECT_EQ(grid.Cell(7, 0).text, GetText("TXT_MASTER_TYPE"));
}

TEST_F(IndoorTools, TheLargestSystemIsStoppedGroupByGroup)
{
    Connect("53-large");
    Valves& valves = Open<Valves>(Tool::ValveControl);
    valves.Sheet().Edit(Valves::kAllValue).SetText("2000");
    Click(valves, {Valves::kSelectAll, Valves::kSetAll});
    Portray(valves, "valves-64");
    Idu& window = Open<Idu>(Tool::NewIduControl);
    Click(window, {Idu::kAllOff, Idu::kStart});
    Portray(window, "idu-sending");
    Texts frames;
    for (int group = 0; group < 8; ++group)
        frames.insert(frames.end(), 2, Format("02 16 8D %02X", 0x64 + group));
    ExpectCommands(frames, 1, 26'000);
    for (int idu = 1; idu <= 64; ++idu)
        EXPECT_EQ(Listed(idu), "0 0 0") << idu;
}

TEST_F(IndoorTools, TheLargestSystemOfThe14ByteLinkToo)
{
    Connect("36-large");
    Click(Open<Idu>(Tool::IduControl), {Idu::kAllOff, Idu::kStop});
    Texts frames(2, "02 0E B0 00 070707070707070707");
    for (int group = 1; group < 6; ++group)
        frames.insert(frames.end(), 2, Format("02 0E B%d 07070707070707070707", group));
    frames.insert(frames.end(), 2, "02 0E B6 0707070707");
    ExpectCommands(frames, 1, 36'000);
    for (int idu = 1; idu <= 64; ++idu)
        EXPECT_EQ(Listed(idu), "0 0 0") << idu;
}
} // namespace
