#include "decoders/odu/PrtcNerit4A.h"

#include "proto/CommandState.h"

// The codes that are not told here: FrameCodes.h.
//
// Command code 12, the main page of one outdoor unit. Codes of two bytes: low byte, then bits 8 and 9. Valves: pulses,
// low byte first.
//    4      0-1 mode, 2-4 number of the unit
//    5-8    inverter 1 target, trace; inverter 2 target, trace; Hz
//   13      error
//   14, 15  superheat target, subcooling target, 0.1 K
//   17      0 vapour injection, 1 heater 1, 2 heater 2, 3 accumulator (0 is on), 4 hot gas, 6 second 4-way valve,
//           7 4-way valve
//   18      0 equalising valve, 1 DDC solenoid, 2 cooling fan, 3 flow switch, 6 220 V solenoid
//   19      0 oil level 1, 1 oil level 2
//   20-25   valves: main, sub, subcooling
//   28-31   valves: vapour injection 1 and 2
//   32-35   high pressure target, trace
//   36-39   low pressure target, trace
//   40-43   air, suction
//   44-47   discharge 1, 2
//   48-49   water out
//   52-53   water in
//   54-57   subcooling pipe in, out
//   62-63   liquid pipe
//   70      pipes of the indoor units, weighted average, 8 bits
//
// Indoor-unit line, four pages a unit. Readings have 8 bits here, valves come in steps of 8 pulses.
//
// Summary
//    2      0-1 mode, 2-4 number of the unit, 5 which versions follow
//    3-6    inverter 1 target, trace; inverter 2 target, trace
//   10, 11  high pressure target, low pressure target
//     0:  13-15  main software                                   1:  12     extension version
//         16     version - 10 of inverter 1 (0-3) and 2 (4-7)        13-15  EEPROM
//
// State
//    2      0 equalising valve, 1 heater 1, 2 heater 2, 3 accumulator (0 is on), 5 hot gas, 6 second 4-way valve,
//           7 4-way valve
//    3      0 vapour injection, 2 cooling fan, 3 flow switch, 4 DDC solenoid, 5 220 V solenoid
//    4      0 oil level 1, 1 oil level 2
//    5      error
//    6, 7   superheat target, subcooling target
//    8-12   valves: main, sub, subcooling, vapour injection 1 and 2
//   15, 16  DC link of inverter 1, inverter 2
//
// Sensors
//    2-7    air, high pressure, low pressure, suction, discharge 1, discharge 2
//    9, 11  water out, water in
//   12-14   subcooling pipe in, out, liquid pipe
//   17      pipes of the indoor units
//
// Drives
//    2      0, 1 power relay, 2, 3 PFC, 6, 7 alarm of inverter 1, inverter 2
//    3      0, 1 overload, 2, 3 temperature limit
//    4-7    inverter 1 input current, voltage; inverter 2 the same
//    8, 9   input frequency
//   10, 11  UP current
//   14, 15  power module; signed
//   17      0, 1 current limit, 2, 3 voltage limit

namespace
{
constexpr unsigned kAny = 1; // the tables have no variants

// What a row may look at.
struct View {
    const Nerit4AUnit& o;
    const CRefrigTable& match;
    const CSensorTable& sensor;
    int unit;
};

Cell Pipe(const View& v, int code)
{
    return F1(v.sensor.m_aPipe[code]);
}

template <int N>
Cell Inverter(const View& v)
{
    return TargetAndTrace(v.o.inverterTarget[N], v.o.inverterTrace[N],
                          ActuatorColour(v.o.drives.inverter[N].alarm, g_OduForceMarks.aInverter[v.unit]));
}

constexpr Table kOnOff1Table{Section::OnOff}, kOnOff2Table{Section::OnOff, 2}, kActuatorTable{Section::Actuators};
constexpr Table kSensorTable{Section::Sensors}, kElectricTable{Section::Sensors, 2};

// clang-format off
// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<Nerit4AUnit> kOnOff1[] = {
    {kAny, "TXT_ACCUM",            kLamp,         [](const Nerit4AUnit& o) { return D(o.accumulator); }},
    {kAny, "TXT_4WAY",             kLamp,         [](const Nerit4AUnit& o) { return D(o.fourWay); }},
    {kAny, "TXT_4WAY2",            kLamp,         [](const Nerit4AUnit& o) { return D(o.fourWay2); }},
    {kAny, "TXT_HOTGAS",           kLamp,         [](const Nerit4AUnit& o) { return D(o.hotGas); }},
    {kAny, "TXT_INV1_HEATER",      Shaded(kLamp), [](const Nerit4AUnit& o) { return D(o.preheat[0]); }},
    {kAny, "TXT_INV2_HEATER",      Shaded(kLamp), [](const Nerit4AUnit& o) { return D(o.preheat[1]); }},
    {kAny, "TXT_FAN_RADIATE_HEAT", kLamp,         [](const Nerit4AUnit& o) { return D(o.coolingFan); }},
    {kAny, "TXT_SIDU_FLOW_SW",     kLamp,         [](const Nerit4AUnit& o) { return D(o.flowSwitch); }},
    {kAny, "TXT_SOL_DDC",          kLamp,         [](const Nerit4AUnit& o) { return D(o.solenoidDdc); }},
    {kAny, "TXT_SOL_220",          kLamp,         [](const Nerit4AUnit& o) { return D(o.solenoid220); }},
};

constexpr Row<Nerit4AUnit> kOnOff2[] = {
    {kAny, "TXT_COMP1_OIL_LEVEL",  Shaded(kLamp), [](const Nerit4AUnit& o) { return D(o.oilLevel[0]); }},
    {kAny, "TXT_COMP2_OIL_LEVEL",  Shaded(kLamp), [](const Nerit4AUnit& o) { return D(o.oilLevel[1]); }},
    {kAny, "TXT_VAPOR_INJECTION",  kLamp,         [](const Nerit4AUnit& o) { return D(o.vapourInjection); }},
    {kAny, "TXT_EQ_VALVE",         kLamp,         [](const Nerit4AUnit& o) { return D(o.equalising); }},
};

constexpr Row<View> kActuators[] = {
    {kAny, "TXT_INV1_TARGETTING_N_TRACE", Shaded(kHertz),  Inverter<0>},
    {kAny, "TXT_INV2_TARGETTING_N_TRACE", Shaded(kHertz),  Inverter<1>},
    {kAny, "TXT_MAIN_EEV",                kPulses,         [](const View& v) { return Pulses(v.o.mainEev, g_OduForceMarks.aEev[v.unit]); }},
    {kAny, "TXT_SUB_EEV",                 kPulses,         [](const View& v) { return Pulses(v.o.subEev, g_OduForceMarks.aEev[v.unit]); }},
    {kAny, "TXT_SC_EEV",                  kPulses,         [](const View& v) { return D(v.o.subcoolEev); }},
    {kAny, "TXT_VI_EEV1",                 Shaded(kPulses), [](const View& v) { return D(v.o.injectionEev[0]); }},
    {kAny, "TXT_VI_EEV2",                 Shaded(kPulses), [](const View& v) { return D(v.o.injectionEev[1]); }},
};

constexpr Row<View> kSensors[] = {
    {kAny, "TXT_AIR_TEMP",                 kCelsius,         [](const View& v) { return F1(v.sensor.m_aAir[v.o.air]); }},
    {kAny, "TXT_SUCTION_TEMP",             kCelsius,         [](const View& v) { return F1(v.sensor.m_aSuction[v.o.suction]); }},
    {kAny, "TXT_CONDENSING_TEMP",          Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aHighSatTemp[v.o.high]); }},
    {kAny, "TXT_EVAPORATING_TEMP",         Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aLowSatTemp[v.o.low]); }},
    {kAny, "TXT_INV1_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return F1(v.sensor.m_aDischarge[v.o.discharge[0]]); }},
    {kAny, "TXT_INV2_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return F1(v.sensor.m_aDischarge[v.o.discharge[1]]); }},
    {kAny, "TXT_SC_PIPE_LIQUID_PIPE_TEMP", Shaded(kCelsius), [](const View& v) { return Pipe(v, v.o.liquidPipe); }},
    {kAny, "TXT_SC_PIPE_IN_TEMP",          kCelsius,         [](const View& v) { return Pipe(v, v.o.subcoolIn); }},
    {kAny, "TXT_SC_PIPE_OUT_TEMP",         kCelsius,         [](const View& v) { return Pipe(v, v.o.subcoolOut); }},
    {kAny, "TXT_HEAT_RESOURCE_TEMP_IN",    kCelsius,         [](const View& v) { return Pipe(v, v.o.waterIn); }},
    {kAny, "TXT_HEAT_RESOURCE_TEMP_OUT",   kCelsius,         [](const View& v) { return Pipe(v, v.o.waterOut); }},
    {kAny, "TXT_INV1_IPM_TEMP",            kCelsius,         [](const View& v) { return D(v.o.drives.inverter[0].ipm); }},
    {kAny, "TXT_INV2_IPM_TEMP",            kCelsius,         [](const View& v) { return D(v.o.drives.inverter[1].ipm); }},
};

constexpr Row<Drives> kElectric[] = {
    {kAny, "TXT_INV1_INPUT_Current",           kAmperes,         [](const Drives& d) { return Fifths(d.inverter[0].inputCurrent); }},
    {kAny, "TXT_INV2_INPUT_Current",           kAmperes,         [](const Drives& d) { return Fifths(d.inverter[1].inputCurrent); }},
    {kAny, "TXT_INV1_INPUT_VOLTAGE",           Shaded(kVolts),   [](const Drives& d) { return Fives(d.inverter[0].inputVoltage); }},
    {kAny, "TXT_INV2_INPUT_VOLTAGE",           Shaded(kVolts),   [](const Drives& d) { return Fives(d.inverter[1].inputVoltage); }},
    {kAny, "TXT_INV1_FREQUENCY_INPUT_VOLTAGE", kHertz,           [](const Drives& d) { return D(d.inverter[0].inputFrequency); }},
    {kAny, "TXT_INV2_FREQUENCY_INPUT_VOLTAGE", kHertz,           [](const Drives& d) { return D(d.inverter[1].inputFrequency); }},
    {kAny, "TXT_INV1_UP_CURRENT",              Shaded(kAmperes), [](const Drives& d) { return Fifths(d.inverter[0].upCurrent); }},
    {kAny, "TXT_INV2_UP_CURRENT",              Shaded(kAmperes), [](const Drives& d) { return Fifths(d.inverter[1].upCurrent); }},
    {kAny, "TXT_INV1_DC_LINK_VOLTAGE",         kVolts,           [](const Drives& d) { return Fives(d.inverter[0].dcLink); }},
    {kAny, "TXT_INV2_DC_LINK_VOLTAGE",         kVolts,           [](const Drives& d) { return Fives(d.inverter[1].dcLink); }},
};
// clang-format on
} // namespace

// ---- Records

void Nerit4AUnit::DecodeMainPage(FrameBytes b)
{
    DecodeCommonData(b);
    for (int n = 0; n < 2; ++n) {
        fanTarget[n] = fanTrace[n] = 0; // it has none
        injectionEev[n] = b.u16(28 + 2 * n);
        discharge[n] = b.u10(44 + 2 * n);
    }
    vapourInjection = b.bit(17, 0);
    hotGas = b.bit(17, 4);
    fourWay2 = b.bit(17, 6);
    fourWay = b.bit(17, 7);
    equalising = b.bit(18, 0);
    solenoidDdc = b.bit(18, 1);
    coolingFan = b.bit(18, 2);
    flowSwitch = b.bit(18, 3);
    solenoid220 = b.bit(18, 6);
    mainEev = b.u16(20);
    subEev = b.u16(22);
    air = b.u10(40);
    suction = b.u10(42);
    waterOut = b.u10(48);
    waterIn = b.u10(52);
    subcoolIn = b.u10(54);
    subcoolOut = b.u10(56);
    liquidPipe = b.u10(62);
    iduPipes = Code8(b, 70);
}

void Nerit4AUnit::DecodeStatePage(FrameBytes b)
{
    DecodeCommonState(b);
    equalising = b.bit(2, 0);
    hotGas = b.bit(2, 5);
    fourWay2 = b.bit(2, 6);
    fourWay = b.bit(2, 7);
    vapourInjection = b.bit(3, 0);
    coolingFan = b.bit(3, 2);
    flowSwitch = b.bit(3, 3);
    solenoidDdc = b.bit(3, 4);
    solenoid220 = b.bit(3, 5);
    mainEev = b[8] * 8;
    subEev = b[9] * 8;
    for (int n = 0; n < 2; ++n)
        injectionEev[n] = b[11 + n] * 8;
}

void Nerit4AUnit::DecodeSensorPage(FrameBytes b)
{
    air = Code8(b, 2);
    high = Code8(b, 3);
    low = Code8(b, 4);
    suction = Code8(b, 5);
    discharge[0] = Code8(b, 6);
    discharge[1] = Code8(b, 7);
    waterOut = Code8(b, 9);
    waterIn = Code8(b, 11);
    subcoolIn = Code8(b, 12);
    subcoolOut = Code8(b, 13);
    liquidPipe = Code8(b, 14);
    iduPipes = Code8(b, 17);
}

// ---- Pages

PrtcNerit4A::PrtcNerit4A() : Crc16Decoder(Type::NeritIV_A, false, {.shortVersions = false, .hexParts = 1})
{
    SetMultiLang();
    SetGraphPreset();
    ChooseRefrigerant(m_cMatch, "PrtcNerit4A");
}

void PrtcNerit4A::DecodePage(FrameBytes frame, int page)
{
    Crc16Decoder::DecodePage(frame, page);
    if (page < 0 || page >= kOduPageEnd)
        return;
    Nerit4AUnit& unit = m_unit[page / 4];
    switch (page % 4) {
    case 0:
        unit.DecodeCommonSummary(frame);
        break;
    case 1:
        unit.DecodeStatePage(frame);
        break;
    case 2:
        unit.DecodeSensorPage(frame);
        break;
    default:
        unit.drives.DecodeLineInverters(frame);
    }
}

// ---- Items

void PrtcNerit4A::SetMultiLang() const
{
    PostTargetLabels();
    m_idu.SetIDUMultiLang();
    PostLabels(kOnOff1Table, kOnOff1, kAny);
    PostLabels(kOnOff2Table, kOnOff2, kAny);
    PostLabels(kActuatorTable, kActuators, kAny);
    PostLabels(kSensorTable, kSensors, kAny);
    PostLabels(kElectricTable, kElectric, kAny);
    PostLimitLabels();
    PostEmergencyUnitLabels();
    if (!g_Setup.bIduLink)
        PostEmergencySystemLabels();
    NoiseBands::PostLabels();
}

void PrtcNerit4A::SetGraphPreset()
{
    PostGraphPresets({"11010401, 11020405, 41010219, 41020219", "11010401, 11020405, 41010212, 41020214",
                      "11030401, 41030207, 41040208, 51050202, 51060205, 51020204",
                      "11040407, 11030605, 41050204, 41060201, 41070202, 31040208", kIduGraph});
}

void PrtcNerit4A::SetTargetSection() const
{
    std::array<OduTargets, kMostOdu> all;
    for (int n = 0; n < kMostOdu; ++n) {
        const Nerit4AUnit& o = m_unit[n];
        all[n] = TargetsOf(o, m_cMatch, m_cSensor);
        all[n].liquidPipe = At(m_cSensor.m_aPipe, o.liquidPipe);
        all[n].iduPipes = At(m_cSensor.m_aPipe, o.iduPipes);
    }
    PostTargets(all, OduCount());
}

void PrtcNerit4A::SetOnOffSection(int unit) const
{
    PostValues(kOnOff1Table, kOnOff1, kAny, 2 + unit, m_unit[unit]);
    PostValues(kOnOff2Table, kOnOff2, kAny, 2 + unit, m_unit[unit]);
}

void PrtcNerit4A::SetActuatorSection(int unit) const
{
    const Nerit4AUnit& o = m_unit[unit];
    PostValues(kActuatorTable, kActuators, kAny, 2 + unit, View{o, m_cMatch, m_cSensor, unit});

    ODU_STATUS& status = g_OduStatus[unit];
    status.nMainEev = o.mainEev;
    status.nSubEev = o.subEev;
    status.nFourthEev = 0;
    for (int n = 0; n < 2; ++n)
        status.nInjectionEev[n] = o.injectionEev[n];
}

void PrtcNerit4A::SetSensorSection(int unit) const
{
    const Nerit4AUnit& o = m_unit[unit];
    PostValues(kSensorTable, kSensors, kAny, 2 + unit, View{o, m_cMatch, m_cSensor, unit});
    PostValues(kElectricTable, kElectric, kAny, 2 + unit, o.drives);
}

void PrtcNerit4A::SetEmergencySection(int unit) const
{
    const Nerit4AUnit& o = m_unit[unit];
    PostEmergencyRows(unit, o, m_control.confirmed);
    if (!g_Setup.bIduLink)
        PostEmergencySystem(unit, m_control, o.drives, 2 + unit);
}
