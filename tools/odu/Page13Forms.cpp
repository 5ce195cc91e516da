// Twelve bytes a frame. The controller puts the page that it asks for into byte 0.

#include "res/Ids.h"
#include "tools/odu/FormState.h"
#include "tools/odu/Forms.h"

namespace
{
using enum OduReading;
using enum FormUse;
using namespace Type;

constexpr int kByHand = FormRow::kByHand;
constexpr int kLength = 12;

ControlFrame Page13Frame(std::initializer_list<std::uint8_t> head)
{
    ControlFrame frame = head;
    frame.resize(kLength);
    return frame;
}

// ---- Systems of up to four units: a frame holds one kind of actuator for all of them

struct ActuatorKind {
    const char* group;
    const char* row;
};
constexpr int kFans = 0, kSubValves = 2;
constexpr ActuatorKind kKinds[] = {
    {"FAN", "FAN/FAN "}, {"EEV", "EEV/Main EEV "}, {"EEV2", "EEV2/Sub EEV "}, {"SC EEV", "SC EEV/SC EEV "}};

ControlFrame BuildActuatorFrame(const FormState& state, int kind)
{
    constexpr int kEevBit = 1 << 1;
    ControlFrame frame = Page13Frame({0x00, 0xAA, 0x00, 0x06});
    for (int unit = 0; unit < 4; ++unit)
        state.Pack(frame, 0, unit);
    if (!state.Checked("INV"))
        frame[6] = 0;
    if (!state.Checked("Const"))
        frame[7] = 0;
    if (!state.Checked("Hotgas"))
        frame[8] = 0;
    if (kind == kSubValves) // only built for a checked "EEV2", which takes the place of "EEV"
        frame[2] |= kEevBit;
    frame[8] |= std::uint8_t(kind << 4);

    const auto value = [&](int unit) { return state.Byte(kKinds[kind].row + kFourUnits[unit]); };
    frame[4] = kind == kFans ? 0 : value(0);
    frame[5] = state.Byte("FAN/FAN M");
    for (int slave = 1; slave < 4; ++slave)
        frame[8 + slave] = value(slave);
    return frame;
}

ControlFrame BuildRelayFrame(const FormState& state)
{
    ControlFrame frame = Page13Frame({0x00, 0xAB});
    for (int unit = 0; unit < 4; ++unit)
        state.Pack(frame, 1, unit);
    if (!state.Checked("VI valve"))
        frame[8] = frame[9] = 0;
    return frame;
}

std::vector<ControlFrame> BuildVanta3Frames(const FormState& state)
{
    std::vector<ControlFrame> frames;
    if (state.Checked("PC")) {
        for (int kind = 0; kind < int(std::size(kKinds)); ++kind) {
            if (state.Checked(kKinds[kind].group))
                frames.push_back(BuildActuatorFrame(state, kind));
        }
        if (frames.empty()) // compressors and hot gas travel in any of them
            frames.push_back(BuildActuatorFrame(state, kFans));
    }
    if (state.Checked("Relay/PC"))
        frames.push_back(BuildRelayFrame(state));
    return frames;
}

// ---- Single packages: the table places frame A; B and C are laid out here

constexpr std::uint8_t kSingleControlMark = 0x3A;

std::vector<ControlFrame> BuildSingleFrames(const FormState& state)
{
    if (!state.Checked("PC"))
        return {};
    std::vector<ControlFrame> frames = {Page13Frame({0x00, kSingleControlMark})};
    state.Pack(frames[0], 0, 0);
    state.Pack(frames[0], 1, 0);

    if (g_SingleUnitCode == kSingleWithValveFrame) {
        ControlFrame& b = frames.emplace_back(Page13Frame({0x00, kSingleControlMark, state.Byte("INV/INV HZ")}));
        if (state.Checked("Sol Valve")) {
            b[3] = 1 << 5;
            b[11] = 0xFF;
        }
    }

    const bool pump = state.Form().type == Monobloc;
    ControlFrame& c = frames.emplace_back(Page13Frame({0x06, kSingleControlMark}));
    c[2] = state.Byte("EEV9");
    c[3] = state.Byte("EEV10");
    c[4] = pump ? std::uint8_t(state.Whole("PUMP/Pump") >> 8) : state.Byte("EEV11");
    c[5] = pump ? std::uint8_t(state.Whole("PUMP/Pump")) : state.Byte("EEV12");
    c[6] = state.Byte("FAN/FAN1 RPM");
    c[7] = state.Byte("FAN/FAN2 RPM");
    c[8] = state.Byte("EEV/Main EEV");
    c[9] = state.Byte("SC EEV/SC EEV/ FAN Step");
    c[10] = state.Byte(IsOneOf(state.Form().type, {CDU2, CDU_R}) ? "Sub EEV/Hotgas EEV" : "Sub EEV/Sub EEV");
    c[11] = state.Byte("VI EEV/VI EEV");
    return frames;
}
} // namespace

// clang-format off

ControlForm ODUControlVanta3(int type)
{
    constexpr SpinRange kEevSpin{2500, 8};
    return {
        .type = type,
        .corner = {283, 145},
        .help = IDB_HELP_ODU_VANTA3,
        .columns = kFourUnits,
        .panels = {
            {"Control Group", "PC", {2, 7}, {
                {"INV",     {2, 6},    Open, {ValueRow("manual comp hz", 6, kFrequency, 150, {150, 1}).Single()}},
                {"Const",   {2, 5},    Open, {OnOffRow("COMP_STD1", {7, 0, 2}, "TXT_COMP1_STD"), OnOffRow("COMP_STD2", {7, 1, 2}, "TXT_COMP2_STD")}},
                {"FAN",     {2, 4},    Open, {ValueRow("FAN",      kByHand, kFanSpeed,    2500, {2000, 10})}},
                {"EEV",     {2, 1},    Open, {ValueRow("Main EEV", kByHand, OpeningBy(8), 2500, kEevSpin)}},
                {"EEV2",    {kByHand}, Open, {ValueRow("Sub EEV",  kByHand, OpeningBy(8), 2500, kEevSpin)}},
                {"SC EEV",  {2, 0},    Open, {ValueRow("SC EEV",   kByHand, OpeningBy(8), 2500, kEevSpin)}},
                {"Hotgas",  {2, 2},    Open, {OnOffRow("Hot Gas", {8, 0, 1}, "TXT_HOTGAS")}},
                {"idu lev", {},        Locked},
            }},
            {"Relay", "PC", {2, 7}, {
                {"VI valve", {2, 0}, Open, {OnOffRow("VI suction", {8, 0, 1}), OnOffRow("VI Inv",  {8, 4, 1}),
                                            OnOffRow("VI STD1",    {9, 0, 1}), OnOffRow("VI STD2", {9, 4, 1})}},
            }, true},
        },
        .steps = {CompressorRamp({"INV/manual comp hz"}, 120)},
        .build = IsOneOf(type, {AerisII_MM, AerisII_MS, OrbelIII, OrbelIII_3P}) ? nullptr : BuildVanta3Frames,
        .stepIsExe = true,
    };
}

ControlForm ODUControlSingleP(int type)
{
    const bool pump = type == Monobloc, subcooler = type == Residence, showcase = IsOneOf(type, {CDU2, CDU_R});
    const SpinRange hzSpin = showcase ? SpinRange{135, 1, 15} : SpinRange{150, 1};
    const SpinRange fanSpin = showcase ? SpinRange{900, 10, 150} : SpinRange{2000, 10};
    const SpinRange eevSpin = {showcase ? 500 : 2000, 2};
    constexpr ValueCoding kValve = OpeningBy(2), kPump{"", 1, ValueCoding::kHighFirst};
    const FormRow fanStep = subcooler ? ValueRow("SC EEV/ FAN Step", kByHand, kValve, 2500, eevSpin, SubcoolEev)
                                      : ValueRow("SC EEV/ FAN Step", kByHand, {}, 255, eevSpin, SubcoolEev).Under("FAN");

    // The first eight indoor valves travel in frame A. A pump takes the bytes of the last two.
    std::vector<FormRow> indoor = {FormRow{FormRow::kSpread, "Set all Value"}.Under("EEV")};
    for (int n = 1; n <= 12; ++n)
        indoor.push_back(ValueRow("EEV" + std::to_string(n), n <= 8 ? 3 + n : kByHand, kValve, 2000, {500, 1}).Under("EEV").OfRoom(n).If(n <= 10 || !pump));

    return {
        .type = type,
        .corner = {338, 145},
        .help = IDB_HELP_ODU_SINGLEP,
        .panels = {
            {"Control Group", "PC", {}, {
                {"INV",       {3, 3}, Open,              {ValueRow("INV HZ",   2,       kFrequency, 150, hzSpin, Inv1)}},
                {"FAN",       {3, 5}, Open,              {ValueRow("FAN1 RPM", kByHand, kFanSpeed, 2500, fanSpin, Fan1),
                                                          ValueRow("FAN2 RPM", kByHand, kFanSpeed, 2500, fanSpin, Fan2)}},
                {"SC EEV",    {3, 7}, OpenIf(subcooler), {fanStep}},
                {"EEV",       {3, 4}, Open,              {ValueRow("Main EEV", kByHand, kValve, 2500, eevSpin, MainEev)}},
                {"Sub EEV",   {3, 0}, Open,              {ValueRow(showcase ? "Hotgas EEV" : "Sub EEV", kByHand, kValve, 2500, eevSpin, SubEev)}},
                {"VI EEV",    {3, 1}, Open,              {ValueRow("VI EEV",   kByHand, kValve, 2500, {2000, 2}, ViEev1)}},
                {"PUMP",      {3, 6}, OpenIf(pump),      {ValueRow("Pump",     kByHand, kPump, 3500, {3500, 10})}},
                {"Pressure",  {3, 2}, Locked,            {ValueRow("High Pressure", kNoByte, {}, 7500, {}),
                                                          ValueRow("Low Pressure",  kNoByte, {}, 7500, {})}},
                {"Sol Valve", {kByHand}, OpenIf(g_SingleUnitCode == kSingleWithValveFrame && !subcooler)},
                {.caption = "STEP", .place = {3, 6}, .use = OpenIf(!pump), .note = "Pressure: Default(HZ)  Temp: Default(Step), Click(HZ)"},
            }},
            {"EEV", "", {}, {{.rows = indoor}}, true},
        },
        .steps = {CompressorRamp({"INV/INV HZ"}, 100), FanRamp({"FAN/FAN1 RPM", "FAN/FAN2 RPM"}, 900),
                  {"Ctrl", {"INV/INV HZ"}, 5, "Target T:", 22, 60, AutoStep::kTemperature}},
        .build = BuildSingleFrames,
        .stepIsExe = true,
    };
}

// clang-format on
