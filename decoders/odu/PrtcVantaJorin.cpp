#include "decoders/odu/PrtcVantaJorin.h"

#include "decoders/sections/EmergencyTable.h"
#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

#include <utility>

// Command code 10: byte 4 sub-model, 2 is a Vanta Jorin R. The codes that are not told here: FrameCodes.h.
//
// 12, main page. Codes of two bytes: low byte, then bits 8 and 9. Valves: pulses, low byte first.
//    4      0-1 mode, 2-4 number of the unit
//    5-8    inverter 1 target, trace; inverter 2 target, trace; Hz
//    9-12   fan 1 target, trace; fan 2 target, trace
//   13      error
//   14, 15  superheat target, subcooling target, 0.1 K
//   17      0 runs in two stages, 1 preheat 1, 2 preheat 2, 3 accumulator (0 is on)
//   18      4 mid valve
//   19      0 oil level 1, 1 oil level 2
//   20-31   valves: upper and lower liquid bypass, subcooling, oil equalising (Vanta Jorin R: upper liquid injection),
//           intercooler, hot gas
//   32-35   high pressure target, trace
//   36-39   low pressure target, trace
//   40-43   mid pressure target, trace
//   44-47   outdoor air, suction
//   48-51   discharge 1, 2
//   52-55   intercooler in, out
//   56-59   subcooling pipe in, out
//
// 14, steps of the controls
//    4-11   compressor, fan, expansion valves, subcooling valve, bypass valve, liquid valve, showcase on, showcase off
//
// 15, protections
//    4      5 oil flag
//    5      0-4 state of the menu setting, 5-6 category of the menu
//    6      0 control by the program confirmed, 1 inverter frequency, 2 cooling at low temperature, 3 power module,
//           5 pressure, 6 pressure ratio

namespace
{
// Variants of the tables
enum : unsigned { kFreezer = 1, kCooler = 2, kBoth = 3 };
enum : unsigned { kOduLink = 1, kIduLine = 2 };

unsigned Variant()
{
    return g_Proto.nModelType == Type::VantaJorin_R ? kCooler : kFreezer;
}

unsigned LinkSide()
{
    return g_Setup.bIduLink ? kIduLine : kOduLink;
}

// What a row may look at.
struct View {
    const JorinUnit& o;
    const CRefrigTable& match;
    const CSensorTable& sensor;
    int unit;
    // Colours of the check points
    int subcoolColour = 0, condensingColour = 0, evaporatingColour = 0, dischargeColour[2] = {};

    float Suction() const { return sensor.m_aSuction[o.suction]; }
    float Condensing() const { return match.m_aHighSatTemp[o.high]; }
    float Evaporating() const { return match.m_aLowSatTemp[o.low]; }
    float Discharge(int n) const { return sensor.m_aDischarge[o.discharge[n]]; }
    Cell Pipe(int code) const { return F1(sensor.m_aPipe[code]); }
};

struct MidPressure {
    Reported<int> target, trace; // kPa
};

template <int N>
Cell Inverter(const View& v)
{
    const int colour = ActuatorColour(v.o.drives.inverter[N].alarm, g_OduForceMarks.aInverter[v.unit]);
    return {Format("%d/%d.0", int(v.o.inverterTarget[N]), int(v.o.inverterTrace[N])), colour};
}

template <int N>
Cell Fan(const View& v, int speed)
{
    return D(speed * 10, ActuatorColour(v.o.drives.fan[N].alarm, g_OduForceMarks.aFan[v.unit]));
}

Cell OilEev(const View& v)
{
    return Pulses(v.o.oilEev, g_OduForceMarks.aTviEev[v.unit]);
}

Cell Unknown(const View&)
{
    return Literal("-");
}

template <int N>
Cell Step(const JorinControl& c)
{
    return D(c.step[N]);
}

template <int Bit>
Cell Protection(const JorinControl& c)
{
    return D(c.protections >> Bit & 1);
}

constexpr unsigned kSharedTargets = kAllTargetCells & ~kIduPipesCell & ~kSubcoolingCell;
constexpr Table kTargetTable{Section::Targets};
constexpr Table kOnOffTable{Section::OnOff};
constexpr Table kActuator1Table{Section::Actuators}, kActuator2Table{Section::Actuators, 2};
constexpr Table kSensorTable{Section::Sensors};
constexpr Table kControlTable{Group::Emergency, 1, 16}; // below the rows that each outdoor unit fills

// clang-format off
constexpr Pair<MidPressure> kTargets[] = {
    {kFreezer, 1, 3, "TXT_CONNECTED_JORIN",         kWording,    Of::First, [](const MidPressure&) { return Key("TXT_SET_CONNECT_FREEZER", kWording.quantity); }},
    {kCooler,  1, 3, "TXT_CONNECTED_JORIN",         kWording,    Of::First, [](const MidPressure&) { return Key("TXT_SET_CONNECT_COOLLER", kWording.quantity); }},
    {kFreezer, 3, 3, "TXT_MID_PRESSURE_TARGETTING", kKilopascal, Of::First, [](const MidPressure& p) { return D(p.target); }},
    {kFreezer, 4, 3, "TXT_MID_PRESSURE_TRACE",      kKilopascal, Of::Each,  [](const MidPressure& p) { return D(p.trace); }},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOffRows[] = {
    {kBoth,    "TXT_ACCUM",           kLamp,         [](const View& v) { return D(v.o.accumulator); }},
    {kBoth,    "TXT_INV_PREHEAT",     kLamp,         [](const View& v) { return D(v.o.preheat[0]); }},
    {kBoth,    "TXT_INV2_PREHEAT",    kLamp,         [](const View& v) { return D(v.o.preheat[1]); }},
    {kBoth,    "TXT_COMP1_OIL_LEVEL", Shaded(kLamp), [](const View& v) { return D(v.o.oilLevel[0]); }},
    {kBoth,    "TXT_COMP2_OIL_LEVEL", Shaded(kLamp), [](const View& v) { return D(v.o.oilLevel[1]); }},
    {kFreezer, "TXT_CHECK_2STAGE",    kLamp,         [](const View& v) { return D(v.o.twoStage); }},
    {kCooler,  "TXT_MID_VALVE",       kLamp,         [](const View& v) { return D(v.o.midValve); }},
};

constexpr Row<View> kActuator1Rows[] = {
    {kBoth, "TXT_INV1_TARGETTING_N_TRACE", Shaded(kHertz), Inverter<0>},
    {kBoth, "TXT_INV2_TARGETTING_N_TRACE", Shaded(kHertz), Inverter<1>},
    {kBoth, "TXT_FAN1_TARGETTING",         kRpm,           [](const View& v) { return Fan<0>(v, v.o.fanTarget[0]); }},
    {kBoth, "TXT_FAN1_TRACE",              kRpm,           [](const View& v) { return Fan<0>(v, v.o.fanTrace[0]); }},
    {kBoth, "TXT_FAN2_TRACE",              kRpm,           [](const View& v) { return Fan<1>(v, v.o.fanTrace[1]); }},
    {kBoth, "TXT_INTERCOOLER_EEV",         kPulses,        [](const View& v) { return Pulses(v.o.intercoolerEev, g_OduForceMarks.aViEev[v.unit]); }},
};

constexpr Row<View> kActuator2Rows[] = {
    {kBoth,    "TXT_SC_EEV",                     kPulses, [](const View& v) { return D(v.o.subcoolEev, v.subcoolColour); }},
    {kFreezer, "TXT_OIl_EQ_EEV",                 kPulses, OilEev},
    {kCooler,  "TXT_UPPER_LIQUID_INJECTION_EEV", kPulses, OilEev},
    {kFreezer, "TXT_UPPER_LIQUID_BYPASS_EEV",    kPulses, [](const View& v) { return Pulses(v.o.upperBypassEev, g_OduForceMarks.aEev[v.unit]); }},
    {kFreezer, "TXT_LOWER_LIQUID_BYPASS_EEV",    kPulses, [](const View& v) { return Pulses(v.o.lowerBypassEev, g_OduForceMarks.aEev[v.unit]); }},
    {kFreezer, "TXT_HOTGAS_EEV",                 kPulses, [](const View& v) { return Pulses(v.o.hotGasEev, g_OduForceMarks.aViEev[v.unit]); }},
};

// No page tells the temperatures of the heat exchanger and the liquid pipe.
constexpr Row<View> kSensorRows[] = {
    {kBoth, "TXT_AIR_TEMP",                 kCelsius,         [](const View& v) { return F1(v.sensor.m_aAir[v.o.air]); }},
    {kBoth, "TXT_SUCTION_TEMP",             kCelsius,         [](const View& v) { return F1(v.Suction()); }},
    {kBoth, "TXT_CONDENSING_TEMP",          Shaded(kCelsius), [](const View& v) { return F1(v.Condensing(), v.condensingColour); }},
    {kBoth, "TXT_EVAPORATING_TEMP",         Shaded(kCelsius), [](const View& v) { return F1(v.Evaporating(), v.evaporatingColour); }},
    {kBoth, "TXT_INV1_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return F1(v.Discharge(0), v.dischargeColour[0]); }},
    {kBoth, "TXT_INV2_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return F1(v.Discharge(1), v.dischargeColour[1]); }},
    {kBoth, "TXT_HEAT_EXCHANGER_TEMP",      Shaded(kCelsius), Unknown},
    {kBoth, "TXT_INTERCOOLER_TEMP_IN",      kCelsius,         [](const View& v) { return v.Pipe(v.o.intercoolerIn); }},
    {kBoth, "TXT_INTERCOOLER_TEMP_OUT",     kCelsius,         [](const View& v) { return v.Pipe(v.o.intercoolerOut); }},
    {kBoth, "TXT_SC_PIPE_IN_TEMP",          Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.subcoolIn); }},
    {kBoth, "TXT_SC_PIPE_OUT_TEMP",         Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.subcoolOut); }},
    {kBoth, "TXT_SC_PIPE_LIQUID_PIPE_TEMP", kCelsius,         Unknown},
    {kBoth, "TXT_INV1_IPM_TEMP",            Light(kCelsius),  [](const View& v) { return D(v.o.drives.inverter[0].ipm); }},
    {kBoth, "TXT_INV2_IPM_TEMP",            Light(kCelsius),  [](const View& v) { return D(v.o.drives.inverter[1].ipm); }},
};

constexpr Row<JorinControl> kControlRows[] = {
    {kOduLink, "TXT_EMERGENCY_STEP_COMP_CONTROL",              kWhole,              Step<0>},
    {kOduLink, "TXT_EMERGENCY_STEP_FAN_CONTROL",               kWhole,              Step<1>},
    {kOduLink, "TXT_EMERGENCY_STEP_EEV_CONTROL",               kWhole,              Step<2>},
    {kOduLink, "TXT_EMERGENCY_STEP_SCEEV_CONTROL",             kWhole,              Step<3>},
    {kOduLink, "TXT_EMERGENCY_STEP_BYPASS_EEV_CONTROL",        kWhole,              Step<4>},
    {kOduLink, "TXT_EMERGENCY_STEP_LIQUID_EEV_CONTROL",        kWhole,              Step<5>},
    {kOduLink, "TXT_EMERGENCY_STEP_SHOWCASE_ON_CONTROL",       kWhole,              Step<6>},
    {kOduLink, "TXT_EMERGENCY_STEP_SHOWCASE_OFF_CONTROL",      kWhole,              Step<7>},
    {kOduLink, "TXT_EMERGENCY_OIL_FLAG",                       kLamp,               [](const JorinControl& c) { return D(c.oilFlag); }},
    {kOduLink, "TXT_EMERGENCY_MENUSET_STATE",                  kWhole,              [](const JorinControl& c) { return D(c.menuState); }},
    {kOduLink, "TXT_EMERGENCY_MENU_CATEGORY",                  kWhole,              [](const JorinControl& c) { return D(c.menuCategory); }},
    {kOduLink, "TXT_EMERGENCY_INV_FRQLIMIT",                   kLamp,               Protection<1>},
    {kOduLink, "TXT_EMERGENCY_LOWTEMP_OPR_COOL",               kLamp,               Protection<2>},
    {kOduLink, "TXT_EMERGENCY_IPM_TEMP_LIMIT",                 kLamp,               Protection<3>},
    {kOduLink, "TXT_EMERGENCY_PRESS_LIMIT",                    kLamp,               Protection<5>},
    {kOduLink, "TXT_EMERGENCY_PRESS_RATIO_LIMIT",              kLamp,               Protection<6>},
    {kOduLink | kIduLine, "TXT_EMERGENCY_DYNAMIC_DIAGNOSIS",   kWhole.As(kDecimal), nullptr},
    {kOduLink | kIduLine, "TXT_EMERGENCY_DYNAMIC_DIAGNOSIS2",  kWhole.As(kDecimal), nullptr},
    {kOduLink | kIduLine, "TXT_EMERGENCY_DYNAMIC_DIAGNOSIS3",  kWhole.As(kDecimal), nullptr},
    {kOduLink | kIduLine, "TXT_EMERGENCY_DYNAMIC_DIAGNOSIS4",  kWhole.As(kDecimal), nullptr},
    {kOduLink | kIduLine, "TXT_EMERGENCY_DYNAMIC_DIAGNOSIS5",  kWhole.As(kDecimal), nullptr},
    {kOduLink | kIduLine, "TXT_EMERGENCY_DYNAMIC_DIAGNOSIS6",  kWhole.As(kDecimal), nullptr},
    {kOduLink | kIduLine, "TXT_EMERGENCY_DYNAMIC_DIAGNOSIS7",  kWhole.As(kDecimal), nullptr},
    {kOduLink | kIduLine, "TXT_EMERGENCY_DYNAMIC_DIAGNOSIS8",  kWhole.As(kDecimal), nullptr},
    {kOduLink | kIduLine, "TXT_EMERGENCY_DYNAMIC_DIAGNOSIS9",  kWhole.As(kDecimal), nullptr},
    {kOduLink | kIduLine, "TXT_EMERGENCY_DYNAMIC_DIAGNOSIS10", kWhole.As(kDecimal), nullptr},
    {kOduLink | kIduLine, "TXT_EMERGENCY_DYNAMIC_DIAGNOSIS11", kWhole.As(kDecimal), nullptr},
};
// clang-format on

} // namespace

void JorinUnit::DecodeMainDataPage(FrameBytes b)
{
    DecodeCommonData(b);
    reported = true;
    twoStage = b.bit(17, 0);
    midValve = b.bit(18, 4);
    upperBypassEev = b.u16(20);
    lowerBypassEev = b.u16(22);
    oilEev = b.u16(26);
    intercoolerEev = b.u16(28);
    hotGasEev = b.u16(30);
    midTarget = b.u10(40);
    mid = b.u10(42);
    air = b.u10(44);
    suction = b.u10(46);
    discharge[0] = b.u10(48);
    discharge[1] = b.u10(50);
    intercoolerIn = b.u10(52);
    intercoolerOut = b.u10(54);
    subcoolIn = b.u10(56);
    subcoolOut = b.u10(58);
}

void JorinControl::DecodeStepControlPage(FrameBytes b)
{
    int place = 4;
    for (Reported<int>& value : step)
        value = b[place++];
}

void JorinControl::DecodeEmergencyPage(FrameBytes b)
{
    oilFlag = b.bit(4, 5);
    menuState = b.bits(5, 0, 5);
    menuCategory = b.bits(5, 5, 2);
    protections = b[6];
    confirmed = b.bit(6, 0);
}

PrtcVantaJorin::PrtcVantaJorin() : Crc16Decoder(0, false)
{
    SetMultiLang();
    SetGraphPreset();
    ChooseRefrigerant(m_cMatch, "PrtcVantaJorin");
}

// ---- Pages

void PrtcVantaJorin::DecodeModelPage(FrameBytes frame)
{
    if (IsStarting(frame[4]) || !BecomeType(frame[4] == 2 ? Type::VantaJorin_R : Type::VantaJorin))
        return;
    SetMultiLang();
    SetGraphPreset();
}

void PrtcVantaJorin::DecodeCommandPage(FrameBytes frame, int code, int index)
{
    if (code == kEndOfCycle) {
        m_ownControl.DecodeStepControlPage(frame);
        AskAgain();
    } else if (code == kEmergency) {
        m_ownControl.DecodeEmergencyPage(frame);
    } else {
        Crc16Decoder::DecodeCommandPage(frame, code, index);
    }
}

// ---- Items

void PrtcVantaJorin::SetMultiLang()
{
    const unsigned is = Variant(), was = std::exchange(m_shown, is);
    PostTargetLabels(kSharedTargets);
    PostVariantPairLabels(kTargetTable, kTargets, is, was);
    m_idu.SetIDUMultiLang();
    PostVariantLabels(kOnOffTable, kOnOffRows, is, was);
    PostVariantLabels(kActuator1Table, kActuator1Rows, is, was);
    PostVariantLabels(kActuator2Table, kActuator2Rows, is, was);
    PostVariantLabels(kSensorTable, kSensorRows, is, was);
    PostElectricLabels();
    PostLimitLabels();
    PostEmergencyUnitLabels();
    PostLabels(kControlTable, kControlRows, LinkSide());
    NoiseBands::PostLabels();
}

void PrtcVantaJorin::SetGraphPreset() const
{
    if (Variant() == kFreezer)
        PostGraphPresets({"11040607, 11010401, 11020405, 41010219, 41020219, 41040209, 41050209",
                          "11040607, 11020405, 11010401, 41010212, 41020214, 41040207, 41050208",
                          "11030401, 42030207, 42040208, 51050202, 51060205",
                          "11040407, 42010204, 42020209, 41060201, 42050202", kIduGraph});
    else
        PostGraphPresets({"11020405, 11010401, 41010219, 41020219, 41040209, 41050209",
                          "11020405, 11010401, 41010212, 41020214, 41040207, 41050208", "11030401, 51050202, 51060205",
                          "11040407, 42010204, 42020209", kIduGraph});
}

// The master's outdoor air decides on the ratio and on the subcooling valve; what is found there stands under the
// master for the valves of all units. Nothing is judged before the readings have come.
int PrtcVantaJorin::Judge(int unit, CheckPoint point, float value) const
{
    const bool valve = point == CheckPoint::SubcoolEev;
    const bool ratio = point == CheckPoint::Ratio || point == CheckPoint::TwoStageRatio;
    const JorinUnit& outdoors = m_unit[valve || ratio ? 0 : unit];
    if (!m_unit[unit].reported || !outdoors.reported)
        return kNormal;
    return EvaluateCheckPoint(g_Proto.nModelType, point, m_cSensor.m_aAir[outdoors.air], valve ? 0 : unit, value);
}

void PrtcVantaJorin::SetTargetSection() const
{
    std::array<OduTargets, kMostOdu> all;
    std::array<MidPressure, kMostOdu> mid;
    const int count = OduCount();
    for (int n = 0; n < count; ++n) {
        const JorinUnit& o = m_unit[n];
        OduTargets& t = all[n] = TargetsOf(o, m_cMatch, m_cSensor);
        t.highColour = Judge(n, CheckPoint::HighPressure, float(t.high));
        t.lowColour = Judge(n, CheckPoint::LowPressure, float(t.low));
        t.ratioColour = Judge(n, o.twoStage ? CheckPoint::TwoStageRatio : CheckPoint::Ratio, t.Ratio());
        mid[n] = {At(m_cMatch.m_aHighPressure, o.midTarget), At(m_cMatch.m_aHighPressure, o.mid)};
    }
    PostTargets(all, count, kSharedTargets);
    PostPairs(kTargetTable, kTargets, Variant(), std::span<const MidPressure>(mid), count);
}

void PrtcVantaJorin::SetOnOffSection(int unit) const
{
    const View view{m_unit[unit], m_cMatch, m_cSensor, unit};
    PostValues(kOnOffTable, kOnOffRows, Variant(), 2 + unit, view);
}

void PrtcVantaJorin::SetActuatorSection(int unit) const
{
    const JorinUnit& o = m_unit[unit];
    View view{o, m_cMatch, m_cSensor, unit};
    view.subcoolColour = ActuatorColour(0, g_OduForceMarks.aScEev[unit]);
    if (view.subcoolColour == kNormal)
        view.subcoolColour = Judge(unit, CheckPoint::SubcoolEev, float(o.subcoolEev));
    PostValues(kActuator1Table, kActuator1Rows, Variant(), 2 + unit, view);
    PostValues(kActuator2Table, kActuator2Rows, Variant(), 2 + unit, view);

    ODU_STATUS& status = g_OduStatus[unit];
    status.nMainEev = o.upperBypassEev;
    status.nSubEev = o.lowerBypassEev;
    status.nFourthEev = o.oilEev;
    status.nInjectionEev[0] = o.intercoolerEev;
    status.nInjectionEev[1] = o.hotGasEev;
}

void PrtcVantaJorin::SetSensorSection(int unit) const
{
    const JorinUnit& o = m_unit[unit];
    View view{o, m_cMatch, m_cSensor, unit};
    const float condensing = view.Condensing(), evaporating = view.Evaporating();
    view.condensingColour = Judge(unit, CheckPoint::Condensing, condensing);
    view.evaporatingColour = Judge(unit, CheckPoint::Evaporating, evaporating);
    view.dischargeColour[0] = Judge(unit, CheckPoint::Discharge1, view.Discharge(0));
    view.dischargeColour[1] = Judge(unit, CheckPoint::Discharge2, view.Discharge(1));
    // No row shows these: only the diagnosis counts.
    Judge(unit, CheckPoint::SuctionSuperheat, TargetsOf(o, m_cMatch, m_cSensor).Superheat(view.Suction()));
    Judge(unit, CheckPoint::DischargeSuperheat1, view.Discharge(0) - condensing);
    Judge(unit, CheckPoint::DischargeSuperheat2, view.Discharge(1) - condensing);
    PostValues(kSensorTable, kSensorRows, Variant(), 2 + unit, view);
    PostElectric(unit, o.drives);
}

void PrtcVantaJorin::SetEmergencySection(int unit) const
{
    PostEmergencyRows(unit, m_unit[unit], m_ownControl.confirmed);
    if (!g_Setup.bIduLink)
        PostValues(kControlTable, kControlRows, kOduLink, 2, m_ownControl);
}
