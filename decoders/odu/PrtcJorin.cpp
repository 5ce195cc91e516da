#include "decoders/odu/PrtcJorin.h"

#include "proto/SystemState.h"

// Four pages a unit. Most of their bytes: FourPageUnit in Page13Decoder.h. The combination unit's own:
//
// Second page
//    2      steps of 8 pulses: the main valve, in a cooler the valve of the intercooler
//   14      subcooling pipe out
//   15      sensor of the fan's heat sink: 30 to 35 is one kind, all else the other
// Third page
//    5      inverter input voltage less 140 V
// Fourth page
//    5      indoor units, weighted average
//    6, 7   intercooler in, out
//    8      2 this unit is the cooler, 3 check solenoid

namespace
{
struct View : UnitView<FirstJorinUnit> {
    bool cooler;
    Reported<int> heatSinkSensor; // the first unit's
};

Cell Intercooler(const View& v, int code)
{
    return v.cooler ? v.Pipe(code) : Literal("-");
}

Cell HeatSink(const View& v)
{
    const bool first = v.heatSinkSensor >= 30 && v.heatSinkSensor <= 35;
    return F2((first ? v.sensor.m_dAux1 : v.sensor.m_dAux2)[v.o.heatSink]);
}

Cell Connected(const FirstJorinUnit& o)
{
    return Key(o.coolerSide ? "TXT_SET_CONNECT_COOLLER" : "TXT_SET_CONNECT_AERIS", kWording.quantity);
}

constexpr unsigned kSharedTargets = kAllTargetCells & ~kIduPipesCell;

// clang-format off
constexpr Pair<OduTargets> kAverage[] = {
    {1, 1, 3, "TXT_IDU_TEMP_WEIGHTED_AVERAGE", kCelsius, Of::First, [](const OduTargets& t) { return F2(t.iduPipes); }},
};
constexpr Pair<FirstJorinUnit> kSide[] = {
    {1, 4, 3, "TXT_CONNECTED_JORIN", kWording, Of::First, Connected},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOffRows[] = {
    {1, "TXT_4WAY",       kLamp,         [](const View& v) { return D(v.o.fourWay); }},
    {1, "TXT_HOTGAS",     kLamp,         [](const View& v) { return D(v.o.hotGas); }},
    {1, "TXT_INV_HEATER", Shaded(kLamp), [](const View& v) { return D(v.o.inverterHeater); }},
    {1, "TXT_COMP1_STD",  kLamp,         [](const View& v) { return D(v.o.constantSpeed[0]); }},
    {1, "TXT_SOL_CHK",    kLamp,         [](const View& v) { return D(v.o.solenoidCheck); }},
};

constexpr Row<View> kActuators[] = {
    {1, "TXT_INV1_TARGETTING_N_TRACE", Shaded(kHertz),  [](const View& v) { return v.o.Inverter(); }},
    {1, "TXT_FAN1_TARGETTING",         kRpm,            [](const View& v) { return v.o.Fan(0, v.o.fanTarget[0]); }},
    {1, "TXT_FAN1_TRACE",              kRpm,            [](const View& v) { return v.o.Fan(0, v.o.fanTrace[0]); }},
    {1, "TXT_MAIN_EEV",                kPulses,         [](const View& v) { return D(v.cooler ? 0 : v.o.mainEev * 8); }},
    {1, "TXT_INTERCOOLER_EEV",         Shaded(kPulses), [](const View& v) { return D(v.cooler ? v.o.mainEev * 8 : 0); }},
    {1, "TXT_SC_EEV",                  kPulses,         [](const View& v) { return D(v.o.subcoolEev); }},
};

constexpr Row<View> kSensors[] = {
    {1, "TXT_AIR_TEMP",                 kCelsius,         [](const View& v) { return v.Air(v.o.air); }},
    {1, "TXT_SUCTION_TEMP",             kCelsius,         [](const View& v) { return v.Suction(); }},
    {1, "TXT_CONDENSING_TEMP",          Shaded(kCelsius), [](const View& v) { return v.Condensing(); }},
    {1, "TXT_EVAPORATING_TEMP",         Shaded(kCelsius), [](const View& v) { return v.Evaporating(); }},
    {1, "TXT_INV1_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return v.Discharge(v.o.discharge); }},
    {1, "TXT_STD_COMP1_DISCHARGE_TEMP", kCelsius,         [](const View& v) { return v.Discharge(v.o.constantDischarge[0]); }},
    {1, "TXT_HEAT_EXCHANGER_TEMP",      kCelsius,         [](const View& v) { return v.Pipe(v.o.exchanger); }},
    {1, "TXT_INTERCOOLER_TEMP_IN",      Shaded(kCelsius), [](const View& v) { return Intercooler(v, v.o.intercoolerIn); }},
    {1, "TXT_INTERCOOLER_TEMP_OUT",     Shaded(kCelsius), [](const View& v) { return Intercooler(v, v.o.intercoolerOut); }},
    {1, "TXT_SC_PIPE_OUT_TEMP",         kCelsius,         [](const View& v) { return v.Pipe(v.o.subcoolOut); }},
    {1, "TXT_SC_PIPE_LIQUID_PIPE_TEMP", kCelsius,         [](const View& v) { return v.Pipe(v.o.liquidPipe); }},
    {1, "TXT_INV1_IPM_TEMP",            kCelsius,         [](const View& v) { return F2(v.sensor.m_aAux1[v.o.ipm]); }},
    {1, "TXT_FAN_HEATSINK_TEMP",        kCelsius,         HeatSink},
};

constexpr Row<View> kElectric[] = {
    {1, "TXT_INV1_INPUT_Current",           kAmperes,         [](const View& v) { return F1(v.o.inputCurrent / 5.0); }},
    {1, "TXT_INV1_INPUT_UP_VOLTAGE",        Shaded(kVolts),   [](const View& v) { return D(v.o.inputVoltage + 140); }},
    {1, "TXT_INV1_FREQUENCY_INPUT_VOLTAGE", kHertz,           [](const View& v) { return D(v.o.inputFrequency); }},
    {1, "TXT_COMP1_UP_CURRENT",             Shaded(kAmperes), [](const View& v) { return F1(v.o.upCurrent / 5.0); }},
    {1, "TXT_FAN1_UP_CURRENT",              kAmperes,         [](const View& v) { return F1(v.o.fanCurrent[0] / 10.0); }},
    {1, "TXT_INV1_DC_LINK_VOLTAGE",         Shaded(kVolts),   [](const View& v) { return D(v.o.dcLink); }},
};

constexpr Row<View> kLimits[] = {
    {1, "TXT_OVERLOAD", kLamp, [](const View& v) { return v.o.Overload(); }},
};

constexpr Row<View> kEmergency[] = {
    {1, "TXT_INV1_DSH_TRACE",               kKelvin,            [](const View& v) { return v.DischargeSuperheat(v.o.discharge); }},
    {1, "TXT_C1_DSH_TRACE",                 kKelvin,            [](const View& v) { return v.DischargeSuperheat(v.o.constantDischarge[0]); }},
    {1, "TXT_EMERGENCY_COMP1_OVER_LIMITED", kFault,             [](const View& v) { return D(v.o.compressorLimited); }},
    {1, "TXT_EMERGENCY_FAN_LIMITED",        kFault,             [](const View& v) { return D(v.o.fanLimited); }},
    {1, "TXT_EMERGENCY_PFC1_LIMITED",       kFault,             [](const View& v) { return D(v.o.pfcLimited); }},
    {1, "TXT_EMERGENCY_PFC1_CONTROL",       kLamp,              [](const View& v) { return D(v.o.pfc); }},
    {1, "TXT_EMERGENCY_POWER_RELAY1",       kLamp,              [](const View& v) { return D(v.o.powerRelay); }},
    {1, "TXT_HIGH_PRESSURE_TARGETTING",     kKilopascal,        [](const View& v) { return D(v.match.m_aHighPressure[v.o.highTarget]); }},
    {1, "TXT_LOW_PRESSURE_TARGETTING",      kKilopascal,        [](const View& v) { return D(v.match.m_aLowPressure[v.o.lowTarget]); }},
    {1, "TXT_EMERGENCY_SCSH_TARGETTING",    Unflagged(kKelvin), [](const View& v) { return F1(v.o.subcoolTarget / 10.0); }},
};

constexpr PlacedRows<View> kTables[] = {
    {{Section::OnOff}, kOnOffRows}, {{Section::Actuators}, kActuators}, {{Section::Sensors}, kSensors},
    {{Section::Sensors, 2}, kElectric}, {{Section::Limits}, kLimits}, {{Group::Emergency}, kEmergency},
};
// clang-format on
} // namespace

PrtcJorin::PrtcJorin() : Page13Decoder({"PrtcJorin", 4, Page13Idus::kOneAPage, &CSensorTable::BuildJorin, kNormal})
{
    g_bCoolerSide = 0;
    PostTargetLabels(kSharedTargets);
    PostPairLabels({Section::Targets}, kAverage, 1);
    PostPairLabels({Section::Targets}, kSide, 1);
    PostLabels(kTables, 1);
    PostGraphPresets({"11010401, 11020405, 41010219, 41030209, 31040209",
                      "11010401, 11020405, 41010212, 41030207, 31040209",
                      "11030401, 41040207, 41050208, 51050202, 51060205, 51020204",
                      "11040407, 11030605, 41060204, 31020208", kIduGraph});
}

void PrtcJorin::DecodeUnitPage(FrameBytes b, int unit, int kind)
{
    FirstJorinUnit& o = m_unit[unit];
    o.DecodeCommonData(b, kind);
    if (kind == 1) {
        o.subcoolOut = b[14];
        o.heatSinkSensor = b[15];
    } else if (kind == 3) {
        o.iduPipes = b[5];
        o.intercoolerIn = b[6];
        o.intercoolerOut = b[7];
        o.coolerSide = b.bit(8, 2);
        o.solenoidCheck = b.bit(8, 3);
        g_bCoolerSide = m_unit[0].coolerSide;
    }
}

void PrtcJorin::SetTargetSection() const
{
    const auto all = TargetsFromCodes(m_unit, m_cMatch, m_cSensor);
    PostTargets(all, OduCount(), kSharedTargets);
    PostPairs({Section::Targets}, kAverage, 1, std::span<const OduTargets>(all), 1);
    PostPairs({Section::Targets}, kSide, 1, std::span<const FirstJorinUnit>(m_unit), 1);
}

// The second of the two units is always the cooler.
void PrtcJorin::SetUnitSections(int unit) const
{
    const FirstJorinUnit& o = m_unit[unit];
    PostValues(kTables, 1, 2 + unit,
               View{{o, m_cMatch, m_cSensor}, o.coolerSide || unit == 1, m_unit[0].heatSinkSensor});
}
