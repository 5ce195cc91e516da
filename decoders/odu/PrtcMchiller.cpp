#include "decoders/odu/PrtcMchiller.h"

// Four pages a module. Most of their bytes: FourPageUnit in Page13Decoder.h. The chiller's own:
//
// First page
//   12      of a further module: its superheat target
//   13      1: the main and the sub valve come in steps of 8 pulses; else of 16
// Second page
//   14      load water out
// Fourth page
//    2      subcooling pipe out
//    6, 7   common pipe in, out
//    8      7 cooling fan
//   10      second heat exchanger
//   15      0-3 kind of the module, 4-7 sensor of its power module

namespace
{
constexpr int kCoolingOnly = 1;

struct View : UnitView<MchillerUnit> {
    Reported<int> valveStep; // pulses; 0: not known yet
    Reported<int> ipmSensor; // the first module's
};

Cell Valve(const View& v, int steps)
{
    return v.valveStep ? D(steps * v.valveStep) : None();
}

Cell PowerModule(const View& v)
{
    return v.ipmSensor > 1 ? None() : F2((v.ipmSensor ? v.sensor.m_aAux2 : v.sensor.m_aAux1)[v.o.ipm]);
}

template <int N>
Cell ConstantCurrent(const View& v)
{
    return F1((v.o.kind == kCoolingOnly ? v.sensor.m_dAux6 : v.sensor.m_dCurrent)[v.o.constantCurrent[N]]);
}

constexpr unsigned kSharedTargets = kAllTargetCells & ~kIduPipesCell;

// clang-format off
constexpr Pair<OduTargets> kTargets[] = {
    {1, 1, 3, "TXT_HEX_TEMP_WEIGHTED_AVERAGE", kCelsius, Of::First, [](const OduTargets& t) { return F2(t.iduPipes); }},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOffRows[] = {
    {1, "TXT_ACCUM",            kLamp,         [](const View& v) { return D(v.o.accumulator); }},
    {1, "TXT_4WAY",             kLamp,         [](const View& v) { return D(v.o.fourWay); }},
    {1, "TXT_HOTGAS",           kLamp,         [](const View& v) { return D(v.o.hotGas); }},
    {1, "TXT_INV_HEATER",       Shaded(kLamp), [](const View& v) { return D(v.o.inverterHeater); }},
    {1, "TXT_C1_HEATER",        Shaded(kLamp), [](const View& v) { return D(v.o.heater[0]); }},
    {1, "TXT_C2_HEATER",        Shaded(kLamp), [](const View& v) { return D(v.o.heater[1]); }},
    {1, "TXT_COMP1_STD",        kLamp,         [](const View& v) { return D(v.o.constantSpeed[0]); }},
    {1, "TXT_COMP2_STD",        kLamp,         [](const View& v) { return D(v.o.constantSpeed[1]); }},
    {1, "TXT_FAN_RADIATE_HEAT", kLamp,         [](const View& v) { return D(v.o.coolingFan); }},
};

constexpr Row<View> kActuator1[] = {
    {1, "TXT_INV1_TARGETTING_N_TRACE", Shaded(kHertz),  [](const View& v) { return v.o.Inverter(); }},
    {1, "TXT_FAN1_TARGETTING",         kRpm,            [](const View& v) { return v.o.Fan(0, v.o.fanTarget[0]); }},
    {1, "TXT_FAN1_TRACE",              kRpm,            [](const View& v) { return v.o.Fan(0, v.o.fanTrace[0]); }},
    {1, "TXT_FAN2_TARGETTING",         kRpm,            [](const View& v) { return v.o.Fan(1, v.o.fanTarget[1]); }},
    {1, "TXT_FAN2_TRACE",              kRpm,            [](const View& v) { return v.o.Fan(1, v.o.fanTrace[1]); }},
    {1, "TXT_MAIN_EEV",                Shaded(kPulses), [](const View& v) { return Valve(v, v.o.mainEev); }},
    {1, "TXT_SUB_EEV",                 Shaded(kPulses), [](const View& v) { return Valve(v, v.o.subEev); }},
};

constexpr Row<View> kActuator2[] = {
    {1, "TXT_SC_EEV", kPulses, [](const View& v) { return D(v.o.subcoolEev); }},
};

constexpr Row<View> kSensors[] = {
    {1, "TXT_AIR_TEMP",                 kCelsius,         [](const View& v) { return v.Air(v.o.air); }},
    {1, "TXT_SUCTION_TEMP",             kCelsius,         [](const View& v) { return v.Suction(); }},
    {1, "TXT_CONDENSING_TEMP",          Shaded(kCelsius), [](const View& v) { return v.Condensing(); }},
    {1, "TXT_EVAPORATING_TEMP",         Shaded(kCelsius), [](const View& v) { return v.Evaporating(); }},
    {1, "TXT_INV1_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return v.Discharge(v.o.discharge); }},
    {1, "TXT_STD_COMP1_DISCHARGE_TEMP", kCelsius,         [](const View& v) { return v.Discharge(v.o.constantDischarge[0]); }},
    {1, "TXT_STD_COMP2_DISCHARGE_TEMP", kCelsius,         [](const View& v) { return v.Discharge(v.o.constantDischarge[1]); }},
    {1, "TXT_HEAT_EXCHANGER_TEMP",      Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.exchanger); }},
    {1, "TXT_HEAT_EXCHANGER2_TEMP",     Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.secondExchanger); }},
    {1, "TXT_SC_PIPE_OUT_TEMP",         kCelsius,         [](const View& v) { return v.Pipe(v.o.subcoolOut); }},
    {1, "TXT_SC_PIPE_LIQUID_PIPE_TEMP", Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.liquidPipe); }},
    {1, "TXT_LOAD_OUT_TEMP",            Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.loadOut); }},
    {1, "TXT_COMMON_TEMP_IN",           kCelsius,         [](const View& v) { return v.Pipe(v.o.commonIn); }},
    {1, "TXT_COMMON_TEMP_OUT",          kCelsius,         [](const View& v) { return v.Pipe(v.o.commonOut); }},
    {1, "TXT_INV1_IPM_TEMP",            kCelsius,         PowerModule},
    {1, "TXT_FAN_HEATSINK_TEMP",        kCelsius,         [](const View& v) { return F2(v.sensor.m_dAux1[v.o.heatSink]); }},
};

constexpr Row<View> kElectric[] = {
    {1, "TXT_INV1_INPUT_Current",           kAmperes,         [](const View& v) { return F1(v.o.inputCurrent / 5.0); }},
    {1, "TXT_INV1_INPUT_VOLTAGE",           Shaded(kVolts),   [](const View& v) { return D(v.o.inputVoltage * 5); }},
    {1, "TXT_INV1_FREQUENCY_INPUT_VOLTAGE", kHertz,           [](const View& v) { return D(v.o.inputFrequency); }},
    {1, "TXT_STD_COMP1_CT",                 kAmperes,         ConstantCurrent<0>},
    {1, "TXT_STD_COMP2_CT",                 kAmperes,         ConstantCurrent<1>},
    {1, "TXT_COMP1_UP_CURRENT",             Shaded(kAmperes), [](const View& v) { return F1(v.o.upCurrent / 5.0); }},
    {1, "TXT_FAN1_UP_CURRENT",              kAmperes,         [](const View& v) { return F1(v.o.fanCurrent[0] / 10.0); }},
    {1, "TXT_FAN2_UP_CURRENT",              kAmperes,         [](const View& v) { return F1(v.o.fanCurrent[1] / 10.0); }},
    {1, "TXT_INV1_DC_LINK_VOLTAGE",         Shaded(kVolts),   [](const View& v) { return D(v.o.dcLink); }},
};

constexpr Row<View> kLimits[] = {
    {1, "TXT_OVERLOAD", kLamp, [](const View& v) { return v.o.Overload(); }},
};

constexpr Row<View> kEmergency[] = {
    {1, "TXT_EMERGENCY_COMP1_OVER_LIMITED", kFault, [](const View& v) { return D(v.o.compressorLimited); }},
    {1, "TXT_EMERGENCY_FAN_LIMITED",        kFault, [](const View& v) { return D(v.o.fanLimited); }},
    {1, "TXT_EMERGENCY_PFC1_LIMITED",       kFault, [](const View& v) { return D(v.o.pfcLimited); }},
    {1, "TXT_EMERGENCY_PFC1_CONTROL",       kLamp,  [](const View& v) { return D(v.o.pfc); }},
    {1, "TXT_EMERGENCY_POWER_RELAY1",       kLamp,  [](const View& v) { return D(v.o.powerRelay); }},
};

constexpr PlacedRows<View> kTables[] = {
    {{Section::OnOff}, kOnOffRows}, {{Section::Actuators}, kActuator1}, {{Section::Actuators, 2}, kActuator2},
    {{Section::Sensors}, kSensors}, {{Section::Sensors, 2}, kElectric}, {{Section::Limits}, kLimits},
    {{Group::Emergency}, kEmergency},
};
// clang-format on
} // namespace

PrtcMchiller::PrtcMchiller()
    : Page13Decoder({"PrtcMchiller", 4, Page13Idus::kOneAPage, &CSensorTable::BuildVanta3, kNormal})
{
    PostTargetLabels(kSharedTargets);
    PostPairLabels({Section::Targets}, kTargets, 1);
    PostLabels(kTables, 1);
    PostGraphPresets({"11010401, 11020405, 41010219, 41030209, 41050209, 31070209",
                      "11010401, 11020405, 41010212, 41030207, 41050208, 31070209",
                      "11030401, 41060207, 41070208, 51050202, 51060205, 51070205, 51020204",
                      "11040407, 11030605, 42010204, 31030208", kIduGraph});
}

void PrtcMchiller::DecodeUnitPage(FrameBytes b, int unit, int kind)
{
    MchillerUnit& o = m_unit[unit];
    o.DecodeCommonData(b, kind);
    if (kind == 0 && unit != 0) {
        o.superheatTarget = b[12];
    } else if (kind == 1) {
        o.loadOut = b[14];
    } else if (kind == 3) {
        o.subcoolOut = b[2];
        o.commonIn = b[6];
        o.commonOut = b[7];
        o.coolingFan = b.bit(8, 7);
        o.secondExchanger = b[10];
        o.kind = b.bits(15, 0, 4);
        o.ipmSensor = b.bits(15, 4, 4);
        m_knownKind |= o.kind <= kCoolingOnly;
    }
}

void PrtcMchiller::SetTargetSection() const
{
    const MchillerUnit& o = m_unit[0];
    auto all = TargetsFromCodes(m_unit, m_cMatch, m_cSensor);
    all[0].iduPipes =
        Derive([&] { return (m_cSensor.m_aPipe[o.exchanger] + m_cSensor.m_aPipe[o.secondExchanger]) * 0.5f; });
    PostTargets(all, OduCount(), kSharedTargets);
    PostPairs({Section::Targets}, kTargets, 1, std::span<const OduTargets>(all), 1);
}

void PrtcMchiller::SetUnitSections(int unit) const
{
    const auto valveStep = Derive([&] { return m_unit[0].option == 1 ? 8 : m_knownKind ? 16 : 0; });
    PostValues(kTables, 1, 2 + unit, View{{m_unit[unit], m_cMatch, m_cSensor}, valveStep, m_unit[0].ipmSensor});
}

const char* PrtcMchiller::ModelText() const
{
    return m_unit[0].kind == kCoolingOnly ? "QTC C" : "QTC H";
}
