#include "decoders/odu/PrtcNerit2.h"

#include "platform/core/Text.h"
#include "proto/LinkState.h"

// Three pages an outdoor unit, from page 0 on; places as Page13Decoder.h counts them. Valves come in steps of 8 pulses.
// The heat-recovery units have the pages 65 to 80: HeatRecovery.cpp.
//
// Control page
//    1      mode
//    2, 4   inverter target, trace
//    6      4-7 second number of the version
//    7, 8   high pressure target, low pressure target
//   10      subcooling target, 0.1 K
//   11      0-4 capacity, 5-7 number of the unit
//   12      UP current, 0.2 A
//   13      0-6 first number of the version
//  the master:  9 superheat target (0.1 K, signed), 14 pipes of the indoor units, 15 error
//  the others: 14 current of the constant-speed compressor, 15 superheat target
//
// Cycle page
//    1      0 cooling fan, 1 constant-speed compressor; heaters: 2 inverter, 3 constant-speed; injection: 4 inverter,
//           5 constant-speed; 6 hot gas, 7 4-way valve
//    2, 3   valves: main, subcooling
//    4-7    air, high pressure, low pressure, suction
//    8, 9   discharge: inverter, constant-speed
//   10, 11  heat exchanger, source water out
//   12-14   liquid pipe, subcooling pipe in, out
//
// Electric page
//    1      4 accumulator (0 is on); solenoids: 5 DDC, 6 check, 7 220 V
//    2      inverter input current, 0.2 A
//    3      its voltage: steps of 5 V; the compact unit: less 140 V
//    4      its frequency
//    5      limits: 0 compressor, 1 input current, 2 and 3 heat sink, 7 fan
//           the compact unit, two bits each, 1 held back and 3 stopped: compressor, PFC, fan, heat sink
//    7      current of the constant-speed compressor
//    9      sub valve
//   11      water flow
//   13      DC link, 5 V
//   14      heat sink
//   15      step of the valve control

namespace
{
enum : unsigned {
    kPlain = PrtcNerit2::kPrtcNerit2,
    kCompact = PrtcNerit2::kPrtcNeritPixo,
    kRecovery = PrtcNerit2::kPrtcNerit2Kadri,
    kLarge = kPlain | kRecovery,
    kEvery = kLarge | kCompact,
};

using View = UnitView<Nerit2Unit>;

enum Limit { kCompressorLimit = 0, kCurrentLimit = 1, kSinkLimit = 2, kSinkLimit2 = 3, kFanLimit = 7 };
template <Limit... Any>
bool Limited(const View& v)
{
    return (v.o.protections & (... | (1 << Any))) != 0;
}

enum Part { kCompressor, kPfc, kFan, kSink };
enum Protection { kHeldBack = 1, kStopped = 3 };
bool Is(const View& v, Part part, Protection state)
{
    return (v.o.protections >> 2 * part & 3) == state;
}

// clang-format off
// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOff1[] = {
    {kLarge,   "TXT_ACCUM",            kLamp,         [](const View& v) { return D(v.o.accumulator); }},
    {kEvery,   "TXT_4WAY",             kLamp,         [](const View& v) { return D(v.o.fourWay); }},
    {kEvery,   "TXT_HOTGAS",           kLamp,         [](const View& v) { return D(v.o.hotGas); }},
    {kLarge,   "TXT_INV_HEATER",       Shaded(kLamp), [](const View& v) { return D(v.o.inverterHeater); }},
    {kLarge,   "TXT_C1_HEATER",        Shaded(kLamp), [](const View& v) { return D(v.o.heater); }},
    {kLarge,   "TXT_INV_INJECTION",    kLamp,         [](const View& v) { return D(v.o.inverterInjection); }},
    {kLarge,   "TXT_C1_INJECTION",     kLamp,         [](const View& v) { return D(v.o.injection); }},
    {kEvery,   "TXT_FAN_RADIATE_HEAT", kLamp,         [](const View& v) { return D(v.o.coolingFan); }},
    {kLarge,   "TXT_COMP1_STD",        kLamp,         [](const View& v) { return D(v.o.constantSpeed); }},
    {kCompact, "TXT_SOL_DDC",          kLamp,         [](const View& v) { return D(v.o.solenoidDdc); }},
    {kCompact, "TXT_SOL_220",          kLamp,         [](const View& v) { return D(v.o.solenoid220); }},
};

constexpr Row<View> kOnOff2[] = {
    {kLarge,    "TXT_SOL_DDC", kLamp, [](const View& v) { return D(v.o.solenoidDdc); }},
    {kLarge,    "TXT_SOL_220", kLamp, [](const View& v) { return D(v.o.solenoid220); }},
    {kRecovery, "TXT_SOL_CHK", kLamp, [](const View& v) { return D(v.o.solenoidCheck); }},
};

constexpr Row<View> kActuators[] = {
    {kEvery, "TXT_INV1_TARGETTING", Shaded(kHertz), [](const View& v) { return D(v.o.inverterTarget); }},
    {kEvery, "TXT_INV1_TRACE",      Shaded(kHertz), [](const View& v) { return D(v.o.inverterTrace); }},
    {kEvery, "TXT_MAIN_EEV",        kPulses,        [](const View& v) { return D(v.o.mainEev); }},
    {kLarge, "TXT_SUB_EEV",         kPulses,        [](const View& v) { return D(v.o.subEev); }},
    {kLarge, "TXT_SC_EEV",          kPulses,        [](const View& v) { return D(v.o.subcoolEev); }},
};

constexpr Row<View> kSensors[] = {
    {kEvery, "TXT_AIR_TEMP",                 kCelsius,         [](const View& v) { return v.Air(v.o.air); }},
    {kEvery, "TXT_SUCTION_TEMP",             kCelsius,         [](const View& v) { return v.Suction(); }},
    {kEvery, "TXT_CONDENSING_TEMP",          Shaded(kCelsius), [](const View& v) { return v.Condensing(); }},
    {kEvery, "TXT_EVAPORATING_TEMP",         Shaded(kCelsius), [](const View& v) { return v.Evaporating(); }},
    {kEvery, "TXT_INV1_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return v.Discharge(v.o.discharge); }},
    {kLarge, "TXT_STD_COMP1_DISCHARGE_TEMP", kCelsius,         [](const View& v) { return v.Discharge(v.o.constantDischarge); }},
    {kEvery, "TXT_HEAT_EXCHANGER_TEMP",      Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.exchanger); }},
    {kEvery, "TXT_HEAT_RESOURCE_TEMP_OUT",   Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.waterOut); }},
    {kLarge, "TXT_SC_PIPE_IN_TEMP",          kCelsius,         [](const View& v) { return v.Pipe(v.o.subcoolIn); }},
    {kLarge, "TXT_SC_PIPE_OUT_TEMP",         kCelsius,         [](const View& v) { return v.Pipe(v.o.subcoolOut); }},
    {kEvery, "TXT_SC_PIPE_LIQUID_PIPE_TEMP", Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.liquidPipe); }},
    {kEvery, "TXT_COMP_HEATSINK_TEMP",       kCelsius,         [](const View& v) { return F2(v.sensor.m_dAux4[v.o.heatSink]); }},
};

constexpr Row<View> kElectric[] = {
    {kEvery,    "TXT_INV1_INPUT_Current",           kAmperes,            [](const View& v) { return F1(v.o.inputCurrent / 5.0); }},
    {kLarge,    "TXT_INV1_INPUT_VOLTAGE",           Shaded(kVolts),      [](const View& v) { return D(v.o.inputVoltage * 5); }},
    {kCompact,  "TXT_INV1_INPUT_UP_VOLTAGE",        Shaded(kVolts),      [](const View& v) { return D(v.o.inputVoltage + 140); }},
    {kEvery,    "TXT_INV1_FREQUENCY_INPUT_VOLTAGE", kHertz,              [](const View& v) { return D(v.o.inputFrequency); }},
    {kPlain,    "TXT_STD_COMP1_CT",                 kAmperes,            [](const View& v) { return F2(v.sensor.m_dCurrent[v.o.constantCurrent]); }},
    {kRecovery, "TXT_STD_COMP1_CT",                 kAmperes.As(kVolts), [](const View& v) { return F1(v.sensor.m_dCurrent[v.o.constantCurrent]); }},
    {kEvery,    "TXT_COMP1_UP_CURRENT",             Shaded(kAmperes),    [](const View& v) { return F1(v.o.upCurrent / 5.0); }},
    {kEvery,    "TXT_INV1_DC_LINK_VOLTAGE",         kVolts,              [](const View& v) { return D(v.o.dcLink); }},
};

constexpr Row<View> kLimits[] = {
    {kLarge,   "TXT_OVERLOAD",   kLamp, [](const View& v) { return D(2 * Limited<kCompressorLimit, kFanLimit>(v)); }},
    {kLarge,   "TXT_LIMIT_TEMP", kLamp, [](const View& v) { return D(2 * Limited<kSinkLimit, kSinkLimit2>(v)); }},
    {kCompact, "TXT_OVERLOAD",   kLamp, [](const View& v) { return D(2 * (Is(v, kCompressor, kHeldBack) || Is(v, kFan, kHeldBack))); }},
    {kCompact, "TXT_LIMIT_TEMP", kLamp, [](const View& v) { return D(2 * Is(v, kSink, kHeldBack)); }},
};

// No page tells whether the unit is controlled by the program.
constexpr Row<View> kEmergency[] = {
    {kEvery,   "TXT_INV1_DSH_TRACE",                   kKelvin, [](const View& v) { return v.DischargeSuperheat(v.o.discharge); }},
    {kLarge,   "TXT_EMERGENCY_COMP_OVER_LIMITED",      kFault,  [](const View& v) { return D(Limited<kCompressorLimit>(v)); }},
    {kLarge,   "TXT_EMERGENCY_INPUT_CURRENT1",         kFault,  [](const View& v) { return D(Limited<kCurrentLimit>(v)); }},
    {kLarge,   "TXT_EMERGENCY_FAN_OVER_LIMITED",       kFault,  [](const View& v) { return D(Limited<kFanLimit>(v)); }},
    {kLarge,   "TXT_EMERGENCY_HEATSINK_OVER_LIMITED",  kFault,  [](const View& v) { return D(Limited<kSinkLimit>(v)); }},
    {kLarge,   "TXT_EMERGENCY_HEATSINK_OVER2_LIMITED", kFault,  [](const View& v) { return D(Limited<kSinkLimit2>(v)); }},
    {kCompact, "TXT_EMERGENCY_COMP_OVER_LIMITED",      kFault,  [](const View& v) { return D(Is(v, kCompressor, kStopped)); }},
    {kCompact, "TXT_EMERGENCY_PFC_OVER_LIMITED",       kFault,  [](const View& v) { return D(Is(v, kPfc, kStopped)); }},
    {kCompact, "TXT_EMERGENCY_FAN_OVER_LIMITED",       kFault,  [](const View& v) { return D(Is(v, kFan, kStopped)); }},
    {kCompact, "TXT_EMERGENCY_HEATSINK_OVER_LIMITED",  kFault,  [](const View& v) { return D(Is(v, kSink, kStopped)); }},
    {kEvery,   "TXT_EMERGENCY_WATER_FLOW",             kWhole,  [](const View& v) { return D(v.o.waterFlow); }},
    {kEvery,   "TXT_EMERGENCY_STEP_EEV_CONTROL",       kWhole,  [](const View& v) { return D(v.o.eevStep); }},
    {kEvery,   "TXT_PC_CONTROL",                       kLamp,   [](const View&) { return Literal("-"); }},
};

constexpr PlacedRows<View> kTables[] = {
    {{Section::OnOff}, kOnOff1}, {{Section::OnOff, 2}, kOnOff2}, {{Section::Actuators}, kActuators},
    {{Section::Sensors}, kSensors}, {{Section::Sensors, 2}, kElectric}, {{Section::Limits}, kLimits},
    {{Group::Emergency}, kEmergency},
};
// clang-format on
} // namespace

// ---- Records

void Nerit2Unit::DecodeCtrlPage(FrameBytes b, bool master)
{
    mode = b[1];
    inverterTarget = b[2];
    inverterTrace = b[4];
    highTarget = b[7];
    lowTarget = b[8];
    subcoolTarget = b[10];
    option = b.bits(11, 0, 5);
    number = b.bits(11, 5, 3);
    upCurrent = b[12];
    version = Format("%d.%d", b.bits(13, 0, 7), b.bits(6, 4, 4));
    superheatTarget = b.s8(master ? 9 : 15);
    if (master) {
        iduPipes = b[14];
        error = b[15];
    } else {
        constantCurrent = b[14];
    }
}

void Nerit2Unit::DecodeCyclePage(FrameBytes b)
{
    coolingFan = b.bit(1, 0);
    constantSpeed = b.bit(1, 1);
    inverterHeater = b.bit(1, 2);
    heater = b.bit(1, 3);
    inverterInjection = b.bit(1, 4);
    injection = b.bit(1, 5);
    hotGas = b.bit(1, 6);
    fourWay = b.bit(1, 7);
    mainEev = b[2] * 8;
    subcoolEev = b[3] * 8;
    air = b[4];
    high = b[5];
    low = b[6];
    suction = b[7];
    discharge = b[8];
    constantDischarge = b[9];
    exchanger = b[10];
    waterOut = b[11];
    liquidPipe = b[12];
    subcoolIn = b[13];
    subcoolOut = b[14];
}

void Nerit2Unit::DecodeElecPage(FrameBytes b)
{
    accumulator = !b.bit(1, 4);
    solenoidDdc = b.bit(1, 5);
    solenoidCheck = b.bit(1, 6);
    solenoid220 = b.bit(1, 7);
    inputCurrent = b[2];
    inputVoltage = b[3];
    inputFrequency = b[4];
    protections = b[5];
    constantCurrent = b[7];
    subEev = b[9] * 8;
    waterFlow = b[11];
    dcLink = b[13] * 5;
    heatSink = b[14];
    eevStep = b[15];
}

// ---- Pages

Page13Decoder::Class PrtcNerit2::ClassOf(Model model)
{
    if (model == kPrtcNeritPixo)
        return {"PrtcNeritPixo", 3, Page13Idus::kOneOrTwoAPage, &CSensorTable::BuildNeritPixo};
    return {.name = model == kPrtcNerit2 ? "PrtcNerit2" : "PrtcNerit2Kadri",
            .unitPages = 3,
            .idus = Page13Idus::kOneOrTwoAPage,
            .sensors = &CSensorTable::BuildNerit2,
            .remembersTwoErrors = false};
}

PrtcNerit2::PrtcNerit2(Model model) : Page13Decoder(ClassOf(model)), m_model(model)
{
    if (model == kPrtcNerit2Kadri)
        m_hru.emplace(2);
    SetMultiLang();
    SetGraphPreset();
}

bool PrtcNerit2::IsHruPage(int page) const
{
    return m_hru && HeatRecovery::NumberAt(page);
}

void PrtcNerit2::DecodePage(FrameBytes frame, int page)
{
    if (!IsHruPage(page)) {
        Page13Decoder::DecodePage(frame, page);
    } else if (g_Setup.bIduLink) {
        m_hru->DecodeLineFrame(frame);
    } else {
        m_hru->DecodeBlock(frame);
        if (!g_bOneIduPerPage)
            m_hru->DecodeBlock(frame.From(8));
    }
}

void PrtcNerit2::DecodeUnitPage(FrameBytes data, int unit, int kind)
{
    if (kind == 0)
        m_unit[unit].DecodeCtrlPage(data, unit == 0);
    else if (kind == 1)
        m_unit[unit].DecodeCyclePage(data);
    else
        m_unit[unit].DecodeElecPage(data);
}

// ---- Items

void PrtcNerit2::SetParser(FrameBytes frame, int page, int)
{
    if (IsHruPage(page)) {
        const int n = HeatRecovery::NumberAt(page);
        m_hru->SetHruSection(n);
        if (n % 2 && !g_bOneIduPerPage)
            m_hru->SetHruSection(n + 1);
        return;
    }
    Page13Decoder::SetParser(frame, page);
    if (m_hru && page == kAll)
        m_hru->SetHruSections();
}

void PrtcNerit2::SetMultiLang() const
{
    PostTargetLabels();
    if (m_hru)
        m_hru->SetHRUMultiLang();
    PostLabels(kTables, m_model);
}

void PrtcNerit2::SetGraphPreset() const
{
    if (m_model == kPrtcNerit2Kadri)
        PostGraphPresets({"11010401, 11020405, 41020209, 31090209", "11010401, 11020405, 41020202, 31090209",
                          "11030401, 41030207, 41040208, 51050202, 51060205, 51020204",
                          "11040407, 11030605, 41050204, 31030208", kIduGraph});
    else if (m_model == kPrtcNeritPixo)
        PostGraphPresets({"11010401, 11020405, 41020209", "11010401, 11020405, 41020202",
                          "11030401, 41030207, 51050202, 51020204", "11040407, 11030605, 31020208", kIduGraph});
    else
        PostGraphPresets({"11010401, 11020405, 41020209", "11010401, 11020405, 41020202",
                          "11030401, 41030207, 41040208, 51050202, 51020204", "11040407, 11030605, 41050204, 31030208",
                          kIduGraph});
}

void PrtcNerit2::SetTargetSection() const
{
    const auto all = TargetsFromCodes(m_unit, m_cMatch, m_cSensor);
    PostTargets(all, OduCount());
}

void PrtcNerit2::SetUnitSections(int unit) const
{
    PostValues(kTables, m_model, 2 + unit, View{m_unit[unit], m_cMatch, m_cSensor});
}

const char* PrtcNerit2::ModelText() const
{
    return m_model == kPrtcNerit2 ? "Nerit II" : m_model == kPrtcNeritPixo ? "Nerit S" : "NeritII HR";
}
