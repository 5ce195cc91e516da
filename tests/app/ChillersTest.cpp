// The Modbus chillers in the whole program: their pages, and their control windows from the click to the wire.

#include "proto/ForcedState.h"
#include "proto/LinkState.h"
#include "tests/app/WholeProgram.h"
#include "tests/support/CutTexts.h"
#include "tests/tools/Handling.h"
#include "tools/odu/ChillerControl.h"

#include <modbus/modbus.h>

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

namespace
{
using Control = CChillerControl;
using Texts = std::vector<std::string>;

class Chillers : public WholeProgram
{
protected:
    static constexpr const char* kSettings = "Lab=1\n[Saving]\nPopUp=0\n";

    // `chosen`: the model of the settings, where it is not the one that the chiller tells.
    void Connect(const std::string& name, const char* chosen = nullptr)
    {
        PeerSystem system = System(name);
        if (chosen)
            system.settings["Model2"] = chosen;
        Plug(system, kSettings);
        Launch();
        AwaitFirstData();
    }
    void TearDown() override
    {
        if (unit) {
            EXPECT_EQ(unit->m_complaints, Texts());
            EXPECT_EQ(unit->m_commands.size(), 0u);
        }
        EXPECT_EQ(boxes, Texts());
        WholeProgram::TearDown();
    }

    Window& Open(Tool tool)
    {
        View().OpenTool(tool);
        Application::Pump();
        for (Window* const window : Probe::PopUps(View()))
            if (window->IsShown())
                return *window;
        throw std::logic_error("the window has not opened");
    }
    Control& OpenControl() { return dynamic_cast<Control&>(Open(Tool::OduControl)); }
    static void Enter(Control& control, int place, std::string_view text)
    {
        control.Sheet().Edit(Control::kTarget + place).SetText(text);
    }
    static std::string Value(int section, int row)
    {
        const ITEM_VALUE* const value = g_ItemStore.Find(1, section, 1, row, 2);
        return value ? value->posted : "";
    }
    // Coil and value of the writes until then.
    Texts Writes(int ms)
    {
        Advance(ms);
        Texts writes;
        for (const Peer::Request& write : std::exchange(unit->m_commands, {}))
            writes.push_back(HexText(Bytes(write.bytes).subspan(3, 2)));
        return writes;
    }
    static std::string Stays(const char* names, const char* key = "TXT_CTR_STAYS_FORCED")
    {
        return GetText(key) + "\n" + names;
    }
    void ExpectRefusal(Control& control, int button, const char* key)
    {
        Click(control, {button});
        EXPECT_EQ(Writes(3000), Texts());
        EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText(key)});
    }
};

class ChillerPages : public Chillers, public testing::WithParamInterface<int>
{
};

TEST_P(ChillerPages, ShowTheModelThatItTells)
{
    const int type = GetParam();
    const std::string name = std::to_string(type);
    Connect(name, type < Type::AbsorptionS1 ? "Turbo Chiller"
                  : type < Type::ScrewAir   ? "VUZ Ivorara"
                                            : "Screw Chiller");
    Advance(2000);
    EXPECT_EQ(g_Proto.nModelType, type);
    EXPECT_NEAR(ParseReal(Value(5, 1)), type == Type::AbsorptionS2 ? 55.6 : 12, 0.31);
    EXPECT_EQ(CountCutTexts(View()), 0);
    Probe::KeepPicture(View(), "family-" + name);
    Portray(Open(Tool::Emergency), "emergency-" + name);
}
INSTANTIATE_TEST_SUITE_P(Type, ChillerPages,
                         testing::Values(Type::Turbo2C, Type::Turbo1C, Type::AbsorptionS2, Type::Absorption2Steam,
                                         Type::AbsorptionM, Type::ScrewAir, Type::Screw),
                         testing::PrintToStringParamName());

TEST_F(Chillers, TheTurboWindowStepsOneActuator)
{
    constexpr int kGuideVane = 0, kHotGas = 2, kGuideVane2 = 10;
    Connect("38");
    Control& control = OpenControl();
    const auto enabled = [&](int number) { return control.Child(number)->IsEnabled(); };
    EXPECT_FALSE(enabled(Control::kPc));
    Click(control, {Control::kMaster, Control::kPc});
    ExpectRefusal(control, Control::kClear, "TXT_COIL_CHOOSE");
    Click(control, {Control::kChoice + kGuideVane});
    EXPECT_FALSE(enabled(Control::kPc + 1) || enabled(Control::kChoice + kHotGas) ||
                 enabled(Control::kTarget + kHotGas));
    for (const char* wrong : {"101", "", "7o", "-1"}) {
        Enter(control, kGuideVane, wrong);
        ExpectRefusal(control, Control::kExe, "TXT_ERROR_OVER_RANGE");
    }
    for (const char* any : {"-1", "101", ""}) { // giving back needs no target
        Enter(control, kGuideVane, any);
        Click(control, {Control::kClear});
        EXPECT_EQ(Writes(8000), (Texts{"02 00", "02 00"})) << any;
    }

    Enter(control, kGuideVane, "66");
    Probe::Click(*control.Child(Control::kSpin + kGuideVane), {8, 4});
    Click(control, {Control::kExe});
    Enter(control, kGuideVane, "5"); // not sent
    Advance(200);
    EXPECT_TRUE(control.IsSending());
    Portray(control, "turbo");
    EXPECT_EQ(Writes(16'000), (Texts{"02 FF", "03 FF", "03 FF", "03 FF"}));
    EXPECT_EQ(Value(4, 3), "68");
    EXPECT_EQ(control.Sheet().Label(Control::kReading + kGuideVane).GetText(), "68");
    EXPECT_EQ(control.BandText(), "Guide Vane → 68. " + GetText("TXT_COIL_STAYS_MANUAL"));

    // The tick that stays in the first group does not count.
    Click(control, {Control::kPc, Control::kPc + 1, Control::kChoice + kGuideVane2, Control::kClear});
    EXPECT_EQ(Writes(8000), (Texts{"AE 00", "AE 00"}));

    ExpectRefusal(control, Control::kExe, "TXT_ERROR_OVER_RANGE"); // it has no target yet: a 0 would shut the vane
    Enter(control, kGuideVane2, "0");
    Click(control, {Control::kExe});
    EXPECT_EQ(Writes(5500), (Texts{"AE FF", "B0 FF"}));
    Click(control, {Control::kClose});
    EXPECT_EQ(Writes(8000), Texts());
    EXPECT_EQ(std::exchange(boxes, {}), (Texts{GetText("TXT_CTR_CUT_SHORT"), Stays("Guide Vane, Guide Vane2")}));
    EXPECT_EQ(OpenControl().BandText(), "Guide Vane2 → 0. " + GetText("TXT_COIL_BROKEN_OFF"));
    EXPECT_EQ(Writes(4000), Texts());
}

TEST_F(Chillers, TheAbsorptionWindowSwitchesAPumpAndClosesWithTheLink)
{
    constexpr int kValve = 0, kPurgePump = 1;
    Connect("40");
    Control& control = OpenControl();
    Click(control, {Control::kMaster, Control::kPc, Control::kChoice + kPurgePump, Control::kTarget + kPurgePump,
                    Control::kExe});
    EXPECT_EQ(Writes(8000), (Texts{"05 FF", "06 FF"}));
    EXPECT_EQ(Value(3, 7), "1");
    Click(control, {Control::kHelp});
    Portray(control, "absorption");
    Portray(*Probe::PopUps(control).at(0), "chiller-help");

    Click(control, {Control::kChoice + kPurgePump, Control::kChoice + kValve});
    for (const int running : {0, 1}) { // from where the valve stands, if that is known
        g_bDisplayRunning = running;
        Advance(200);
        EXPECT_EQ(control.Sheet().Edit(Control::kTarget + kValve).GetText(), "");
        Probe::Click(*control.Child(Control::kSpin + kValve), {8, 16});
    }
    EXPECT_EQ(control.Sheet().Edit(Control::kTarget + kValve).GetText(), "62");
    Click(control, {Control::kExe});
    EXPECT_EQ(Writes(5500), (Texts{"02 FF", "04 FF"}));
    unit->Disturb({.kind = PeerFault::kSilence, .ms = 12'000});
    EXPECT_EQ(Writes(25'000), Texts());
    EXPECT_FALSE(control.IsShown() || g_LinkDown);
    EXPECT_EQ(std::exchange(boxes, {}),
              (Texts{GetText("TXT_COMMANDS_ENDED"),
                     Stays("    Outdoor control – Purge Pump, Control Valve", "TXT_CTR_STAYS_FORCED_NO_LINK")}));
}

TEST_F(Chillers, NoClearIsDroppedInSilence)
{
    constexpr int kVane = Control::kChoice, kHotGas = Control::kChoice + 2, kExe = Control::kExe,
                  kClear = Control::kClear, kLoseEcho = 0;
    const std::string dropped = GetText("TXT_COIL_DROPPED") + "\n";
    // clang-format off
    const struct {
        std::vector<int> clicks; // while the guide vane is on its way
        Texts writes, told;      // the latter up to the closing of the window
    } cases[] = {
        {{kClear, kVane, kHotGas, kExe},            {"02 00", "02 00", "A4 FF"}, {Stays("Hot Gas")}},
        {{kClear, kVane, kHotGas, kExe, kClear},    {"02 00", "02 00", "A4 00", "A4 00"}, {}},
        {{kClear, kVane, kExe},                     {"02 00", "02 00"}, {GetText("TXT_COIL_CHOOSE")}},
        {{kClear, Control::kClose},                 {}, {GetText("TXT_CTR_CUT_SHORT"), Stays("Guide Vane")}},
        {{kVane, kHotGas, kClear},                  {"A4 00", "A4 00"}, {dropped + "Guide Vane → 0.", Stays("Guide Vane")}},
        {{kClear, kVane, kHotGas, kExe, kLoseEcho}, {"02 00"}, {dropped + "Hot Gas → 10.", Stays("Guide Vane")}},
    };
    // clang-format on
    Connect("39");
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        ForgetForced();
        Advance(5000);
        Control& control = OpenControl();
        for (const int box : {int(Control::kMaster), int(Control::kPc), kVane, kHotGas})
            control.Sheet().Check(box).SetCheck(false);
        Click(control, {Control::kMaster, Control::kPc, kVane});
        Enter(control, 0, "0");
        Click(control, {kExe});
        EXPECT_EQ(Writes(5500), (Texts{"02 FF", "04 FF"}));
        for (const int click : c.clicks) {
            if (click == kLoseEcho)
                unit->Disturb({.kind = PeerFault::kLose, .head = {{0x01}, {0x05}}});
            else
                Click(control, {click});
            if (click == kHotGas)
                Enter(control, 2, "10"); // where it stands
        }
        if (&c == cases)
            Portray(control, "turbo-two-orders");
        EXPECT_EQ(Writes(20'000), c.writes);
        control.Show(false);
        Advance(0);
        EXPECT_EQ(std::exchange(boxes, {}), c.told);
    }
}

// The key of the mode is pressed, and the chiller tells the new mode only some seconds later.
TEST_F(Chillers, AModeThatIsReportedLateIsNotChangedTwice)
{
    constexpr int kLate = 70; // tenths of a second
    constexpr int kRefreshAndClear = -1;
    const struct {
        int before;
        std::vector<int> buttons; // four seconds apart
        int after;
    } cases[] = {{1, {Control::kClear}, 0},
                 {1, {Control::kClear, Control::kClear}, 0},
                 {1, {Control::kClear, kRefreshAndClear}, 0},
                 {0, {Control::kExe, Control::kClear}, 0},
                 {0, {Control::kExe, Control::kExe}, 1},
                 {1, {Control::kClear, Control::kExe}, 1}};
    Connect("40");
    auto& values = unit->Registers().values;
    unit->Registers().coils[5].place = {3, 200};
    int &mode = values[{3, 200}].value, &reported = values[{2, 4}].value;
    Control& control = OpenControl();
    Click(control, {Control::kMaster, Control::kPc, Control::kChoice + 1});
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        mode = reported = c.before;
        Advance(2000);
        std::vector<int> modes(kLate, mode);
        for (std::size_t tenth = 0; tenth < 300; ++tenth) {
            const int button = tenth % 40 == 0 && tenth / 40 < c.buttons.size() ? c.buttons[tenth / 40] : 0;
            if (button == kRefreshAndClear) {
                View().RefreshModel();
                Click(OpenControl(), {Control::kClear});
            } else if (button) {
                Click(control, {button});
            }
            Advance(100);
            modes.push_back(mode);
            reported = modes[tenth];
        }
        EXPECT_EQ(mode, c.after);
        EXPECT_TRUE(control.BandText().ends_with(GetText(c.after ? "TXT_COIL_STAYS_MANUAL" : "TXT_COIL_GIVEN_BACK")));
    }
    unit->m_commands.clear();

    boxes.clear();
    View().RefreshModel(); // it is the same chiller
    EXPECT_EQ(OpenControl().BandText(), "Purge Pump. " + GetText("TXT_COIL_STAYS_MANUAL"));
    control.Show(false);
    Advance(0);
    EXPECT_EQ(std::exchange(boxes, {}), Texts(2, Stays("Purge Pump")));
}

TEST_F(Chillers, TheValveOfAScrewChillerIsNotStepped)
{
    Connect("46");
    Control& control = OpenControl();
    Click(control, {Control::kMaster, Control::kPc, Control::kChoice});
    ExpectRefusal(control, Control::kExe, "TXT_COIL_NO_POSITION");
    Click(control, {Control::kClear});
    EXPECT_EQ(Writes(8000), (Texts{"02 00", "02 00"}));

    // It reports no mode, so none is waited for.
    constexpr int kPump = 2;
    Click(control, {Control::kChoice, Control::kChoice + kPump, Control::kExe});
    EXPECT_EQ(Writes(8000), Texts());
    EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_FORCE_SWITCHES_OFF") + "\nRefrig. Pump"});
    Click(control, {Control::kExe});
    EXPECT_EQ(Writes(8000), (Texts{"0B FF", "0D FF"}));
    Click(control, {Control::kTarget + kPump, Control::kExe});
    EXPECT_EQ(Writes(8000), (Texts{"0B FF", "0C FF"}));
    Click(control, {Control::kTarget + kPump, Control::kExe}); // that he wants it off is clear now
    EXPECT_EQ(Writes(8000), (Texts{"0B FF", "0D FF"}));
    Click(control, {Control::kClear});
    EXPECT_EQ(Writes(8000), (Texts{"0B 00", "0B 00"}));
    Click(control, {Control::kExe}); // the chiller may have switched it on since
    EXPECT_EQ(Writes(8000), Texts());
    EXPECT_EQ(std::exchange(boxes, {}), Texts{GetText("TXT_FORCE_SWITCHES_OFF") + "\nRefrig. Pump"});
}

TEST_F(Chillers, NorIsACompressorThatIsNotThere)
{
    Connect("39");
    Control& control = OpenControl();
    Click(control, {Control::kMaster, Control::kPc + 1, Control::kChoice + 12});
    ExpectRefusal(control, Control::kExe, "TXT_COIL_NO_POSITION");
}

// A slave that is not ours, at the far end of a pseudo-terminal.
struct ForeignSlave {
    int terminal = posix_openpt(O_RDWR | O_NOCTTY);
    std::string port = grantpt(terminal) == 0 && unlockpt(terminal) == 0 ? ptsname(terminal) : "";
    int keep = open(port.c_str(), O_RDWR | O_NOCTTY); // while the program closes and opens its port
    modbus_t* slave = modbus_new_rtu(port.c_str(), 19200, 'N', 8, 1);
    modbus_mapping_t* map = modbus_mapping_new(200, 200, 200, 200);

    ForeignSlave()
    {
        modbus_set_slave(slave, 1);
        modbus_set_socket(slave, terminal);
    }
    ~ForeignSlave()
    {
        modbus_mapping_free(map);
        modbus_free(slave);
        close(keep);
        close(terminal);
    }
    bool Hears(int ms) const
    {
        pollfd input{terminal, POLLIN, 0};
        return poll(&input, 1, ms) > 0;
    }
    bool Answer()
    {
        std::uint8_t request[MODBUS_RTU_MAX_ADU_LENGTH];
        const int length = Hears(10'000) ? modbus_receive(slave, request) : 0;
        return length > 0 && modbus_reply(slave, request, length, map) > 0;
    }
};

TEST_F(Chillers, TalkToASlaveThatIsNotOurs)
{
    ForeignSlave chiller;
    modbus_mapping_t& map = *chiller.map;
    map.tab_input_registers[20] = std::uint16_t(-15);
    map.tab_input_registers[80] = 40;
    map.tab_registers[2] = 65;
    map.tab_registers[48] = 3;
    map.tab_input_bits[13] = 1;
    auto setup = System("39").settings;
    setup["Port"] = chiller.port;
    WriteSettings(setup, kSettings);
    Launch();
    for (int step = 0; step < 20 && !g_bModelChosen; ++step) // it does not tell what it is
        Advance(400);
    Advance(6000);
    // What was meant for the adapter, and the requests so far.
    for (char byte; chiller.Hears(200) && read(chiller.terminal, &byte, 1) == 1;) {
    }
    // The program's clock stands while a request and its reply are on their way.
    const auto serveUntil = [&](const std::function<bool()>& done) {
        for (int tick = 0; tick < 300 && !done(); ++tick) {
            const int unanswered = g_UnansweredCount;
            Advance(50);
            if (g_UnansweredCount <= unanswered)
                continue;
            for (int open = g_UnansweredCount - unanswered; open > 0; --open)
                if (!chiller.Answer())
                    return false;
            for (int wait = 0; wait < 10'000 && g_UnansweredCount > 0; ++wait) {
                usleep(1000);
                HandleMessages();
            }
        }
        return done();
    };
    ASSERT_TRUE(serveUntil([] { return g_FirstCycleDone == 1; }));
    EXPECT_EQ(g_Proto.nModelType, 38);
    EXPECT_EQ(Value(5, 1) + " " + Value(4, 3) + " " + Value(1, 1) + " " + Value(3, 2) + Value(3, 3), "-1.5 40 6.5 01");

    Control& control = OpenControl();
    Click(control, {Control::kMaster, Control::kPc, Control::kChoice});
    Enter(control, 0, "42");
    Click(control, {Control::kExe});
    ASSERT_TRUE(serveUntil([&] { return map.tab_bits[3] == 1; }));
    map.tab_input_registers[80] = 42;
    ASSERT_TRUE(serveUntil([&] { return !control.IsSending(); }));
    EXPECT_TRUE(control.BandText().ends_with(GetText("TXT_COIL_STAYS_MANUAL")));
    EXPECT_EQ(map.tab_bits[2], 1);
    EXPECT_EQ(std::count(map.tab_bits, map.tab_bits + map.nb_bits, 1), 2);
}
} // namespace
