#include "decoders/odu/PrtcSystemBoiler.h"

#include "proto/CommandState.h"

// The codes that are not told here: FrameCodes.h.
//
// Command code 12, the main page of one outdoor unit. Codes of two bytes: low byte, then bits 8 and 9. Valves: pulses,
// low byte first.
//    4      0-1 mode, 2-4 number of the unit
//    5, 6   inverter target, trace; Hz
//    9-12   fan 1 target, trace; fan 2 target, trace; steps of 10 a minute
//   13      error
//   14, 15  targets of the suction and the discharge superheat, 0.1 K
//   17      1 sump heater, 7 4-way valve
//   18      0 hot gas, 6 base heater
//   20-21   main valve
//   24-25   subcooling valve
//   32-35   high pressure target, trace
//   36-39   low pressure target, trace
//   40-45   outdoor air, suction, discharge
//   48-49   heat exchanger
//   65      0-3 tenths of the inverter trace

namespace
{
constexpr unsigned kAny = 1; // the tables have no variants

struct BoilerTargets : OduTargets {
    Reported<float> dischargeSuperheatTarget, discharge;
};
constexpr unsigned kSharedTargets = kHighTargetCell | kHighCell | kLowTargetCell | kLowCell;

// What a row may look at.
struct View {
    const BoilerUnit& o;
    const CRefrigTable& match;
    const CSensorTable& sensor;
    int unit;
};

Cell Inverter(const View& v)
{
    Cell cell = TargetAndTrace(v.o.inverterTarget[0], v.o.inverterTrace[0],
                               ActuatorColour(v.o.drives.inverter[0].alarm, g_OduForceMarks.aInverter[v.unit]));
    cell.text += '.' + std::to_string(v.o.inverterTenths);
    return cell;
}

template <int N>
Cell Fan(const View& v, int speed)
{
    return D(speed * 10, ActuatorColour(v.o.drives.fan[N].alarm, g_OduForceMarks.aFan[v.unit]));
}

constexpr Table kTargetTable{Section::Targets};
constexpr Table kOnOff1Table{Section::OnOff}, kOnOff2Table{Section::OnOff, 2};
constexpr Table kActuator1Table{Section::Actuators}, kActuator2Table{Section::Actuators, 2};
constexpr Table kSensorTable{Section::Sensors}, kElectricTable{Section::Sensors, 2};

// clang-format off
constexpr Pair<BoilerTargets> kTargets[] = {
    {kAny, 1, 3, "TXT_COMP_RATIO",          kRatio,  Of::Each,  [](const BoilerTargets& t) { return F2(t.Ratio()); }},
    {kAny, 3, 1, "TXT_SUCTION_SH_TARGET",   kKelvin, Of::Each,  [](const BoilerTargets& t) { return F1(t.superheatTarget); }},
    {kAny, 3, 2, "TXT_SUCTION_SH_TRACE",    kKelvin, Of::Each,  [](const BoilerTargets& t) { return F1(t.Superheat(t.suction)); }},
    {kAny, 4, 1, "TXT_DISCHARGE_SH_TARGET", kKelvin, Of::First, [](const BoilerTargets& t) { return F1(t.dischargeSuperheatTarget); }},
    {kAny, 4, 2, "TXT_DISCHARGE_SH_TRACE",  kKelvin, Of::Each,  [](const BoilerTargets& t) { return F1(t.discharge - t.condensing); }},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<BoilerUnit> kOnOff1[] = {
    {kAny, "TXT_4WAY",               kLamp, [](const BoilerUnit& o) { return D(o.fourWay); }},
    {kAny, "TXT_HOTGAS_VALVE",       kLamp, [](const BoilerUnit& o) { return D(o.hotGas); }},
    {kAny, "TXT_BASE_HEATER",        kLamp, [](const BoilerUnit& o) { return D(o.baseHeater); }},
};

constexpr Row<BoilerUnit> kOnOff2[] = {
    {kAny, "TXT_BOILER_SUMP_HEATER", kLamp, [](const BoilerUnit& o) { return D(o.sumpHeater); }},
};

constexpr Row<View> kActuator1[] = {
    {kAny, "TXT_INV1_TARGETTING_N_TRACE", Shaded(kHertz), Inverter},
    {kAny, "TXT_FAN1_TARGETTING",         kRpm,           [](const View& v) { return Fan<0>(v, v.o.fanTarget[0]); }},
    {kAny, "TXT_FAN1_TRACE",              kRpm,           [](const View& v) { return Fan<0>(v, v.o.fanTrace[0]); }},
    {kAny, "TXT_FAN2_TARGETTING",         kRpm,           [](const View& v) { return Fan<1>(v, v.o.fanTarget[1]); }},
    {kAny, "TXT_FAN2_TRACE",              kRpm,           [](const View& v) { return Fan<1>(v, v.o.fanTrace[1]); }},
};

constexpr Row<View> kActuator2[] = {
    {kAny, "TXT_MAIN_EEV", Shaded(kPulses), [](const View& v) { return Pulses(v.o.mainEev, g_OduForceMarks.aEev[v.unit]); }},
    {kAny, "TXT_SC_EEV",   kPulses,         [](const View& v) { return Pulses(v.o.subcoolEev, g_OduForceMarks.aScEev[v.unit]); }},
};

constexpr Row<View> kSensors[] = {
    {kAny, "TXT_AIR_TEMP",            kCelsius,         [](const View& v) { return F1(v.sensor.m_aAir[v.o.air]); }},
    {kAny, "TXT_SUCTION_TEMP",        kCelsius,         [](const View& v) { return F1(v.sensor.m_aSuction[v.o.suction]); }},
    {kAny, "TXT_CONDENSING_TEMP",     Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aHighSatTemp[v.o.high]); }},
    {kAny, "TXT_EVAPORATING_TEMP",    Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aLowSatTemp[v.o.low]); }},
    {kAny, "TXT_INV1_DISCHARGE_TEMP", kCelsius,         [](const View& v) { return F1(v.sensor.m_aDischarge[v.o.discharge[0]]); }},
    {kAny, "TXT_HEAT_EXCHANGER_TEMP", Shaded(kCelsius), [](const View& v) { return F1(v.sensor.m_aPipe[v.o.exchanger]); }},
    {kAny, "TXT_INV1_IPM_TEMP",       Light(kCelsius),  [](const View& v) { return D(v.o.drives.inverter[0].ipm); }},
};

constexpr Row<Drives> kElectric[] = {
    {kAny, "TXT_INV1_INPUT_Current",           kAmperes,         [](const Drives& d) { return Fifths(d.inverter[0].inputCurrent); }},
    {kAny, "TXT_INV1_INPUT_VOLTAGE",           Shaded(kVolts),   [](const Drives& d) { return Fives(d.inverter[0].inputVoltage); }},
    {kAny, "TXT_INV1_FREQUENCY_INPUT_VOLTAGE", kHertz,           [](const Drives& d) { return D(d.inverter[0].inputFrequency); }},
    {kAny, "TXT_INV1_UP_CURRENT",              Shaded(kAmperes), [](const Drives& d) { return Fifths(d.inverter[0].upCurrent); }},
    {kAny, "TXT_INV1_DC_LINK_VOLTAGE",         Shaded(kVolts),   [](const Drives& d) { return Fives(d.inverter[0].dcLink); }},
    {kAny, "TXT_INV_STATE_LIMITED_REASON",     kWording,         InverterReason},
};
// clang-format on
} // namespace

// ---- Records

void BoilerUnit::DecodeMainPage(FrameBytes b)
{
    DecodeCommonData(b);
    inverterTarget[1] = inverterTrace[1] = 0;
    dischargeSuperheatTarget = b[15];
    sumpHeater = b.bit(17, 1);
    fourWay = b.bit(17, 7);
    hotGas = b.bit(18, 0);
    baseHeater = b.bit(18, 6);
    mainEev = b.u16(20);
    air = b.u10(40);
    suction = b.u10(42);
    discharge[0] = b.u10(44);
    exchanger = b.u10(48);
    inverterTenths = b.bits(65, 0, 4);
}

// ---- Pages

PrtcSystemBoiler::PrtcSystemBoiler() : Crc16Decoder(Type::SystemBoiler, false, {.shortVersions = false})
{
    m_noise.reset();
    SetMultiLang();
    SetGraphPreset();
    ChooseRefrigerant(m_cMatch, "PrtcSystemBoiler");
}

// ---- Items

void PrtcSystemBoiler::SetMultiLang() const
{
    PostTargetLabels(kSharedTargets);
    PostPairLabels(kTargetTable, kTargets, kAny);
    m_idu.SetIDUMultiLang();
    PostLabels(kOnOff1Table, kOnOff1, kAny);
    PostLabels(kOnOff2Table, kOnOff2, kAny);
    PostLabels(kActuator1Table, kActuator1, kAny);
    PostLabels(kActuator2Table, kActuator2, kAny);
    PostLabels(kSensorTable, kSensors, kAny);
    PostLabels(kElectricTable, kElectric, kAny);
    PostLimitLabels();
    PostEmergencyUnitLabels(kBoilerRows);
    if (!g_Setup.bIduLink)
        PostEmergencySystemLabels(kBoilerRows);
}

void PrtcSystemBoiler::SetGraphPreset()
{
    PostGraphPresets({"11010401, 11020405, 41010219, 41030209, 41050209",
                      "11010401, 11020405, 41010212, 41030207, 41050208", "11030401, 42010207, 51050202, 51020204",
                      "42020204", kIduGraph});
}

void PrtcSystemBoiler::SetTargetSection() const
{
    std::array<OduTargets, kMostOdu> shared;
    std::array<BoilerTargets, kMostOdu> own;
    for (int n = 0; n < kMostOdu; ++n) {
        const BoilerUnit& o = m_unit[n];
        shared[n] = TargetsOf(o, m_cMatch, m_cSensor);
        own[n] = {shared[n], Derive([&o] { return float(o.dischargeSuperheatTarget) / 10; }),
                  At(m_cSensor.m_aDischarge, o.discharge[0])};
    }
    PostTargets(shared, OduCount(), kSharedTargets);
    PostPairs(kTargetTable, kTargets, kAny, std::span<const BoilerTargets>(own), OduCount());
}

void PrtcSystemBoiler::SetOnOffSection(int unit) const
{
    PostValues(kOnOff1Table, kOnOff1, kAny, 2 + unit, m_unit[unit]);
    PostValues(kOnOff2Table, kOnOff2, kAny, 2 + unit, m_unit[unit]);
}

void PrtcSystemBoiler::SetActuatorSection(int unit) const
{
    const View view{m_unit[unit], m_cMatch, m_cSensor, unit};
    PostValues(kActuator1Table, kActuator1, kAny, 2 + unit, view);
    PostValues(kActuator2Table, kActuator2, kAny, 2 + unit, view);
    g_OduStatus[unit].nMainEev = view.o.mainEev;
}

void PrtcSystemBoiler::SetSensorSection(int unit) const
{
    const BoilerUnit& o = m_unit[unit];
    PostValues(kSensorTable, kSensors, kAny, 2 + unit, View{o, m_cMatch, m_cSensor, unit});
    PostValues(kElectricTable, kElectric, kAny, 2 + unit, o.drives);
}

void PrtcSystemBoiler::SetEmergencySection(int unit) const
{
    const BoilerUnit& o = m_unit[unit];
    PostEmergencyRows(unit, o, m_control.confirmed, kBoilerRows);
    PostEmergencySystem(unit, m_control, o.drives, 2 + unit, kBoilerRows);
}
