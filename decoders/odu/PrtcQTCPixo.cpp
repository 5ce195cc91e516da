#include "decoders/odu/PrtcQTCPixo.h"

#include "proto/CommandState.h"
#include "proto/SystemState.h"

// The codes that are not told here: QtcDecoder.cpp.
//
// Command code 12, the main page, whatever its index. Codes of two bytes: low byte, then bits 8 and 9. Valves: pulses,
// low byte first.
//    4      0-3 number of the unit, 4-7 mode
//    5      inverter target, Hz
//    6      fan target, steps of 10 a minute
//    7-10   high pressure target, low pressure target
//   11, 12  superheat target, subcooling target, 0.1 K
//   13      error
//   23      0 hot gas, 1 heater, 2 4-way valve, 5 receiver in, 6 receiver out (0 is on), 7 load switch
//   24      4 vapour valve of the heat exchanger, 5 accumulator (0 is on), 7 pump
//   25      6 oil level
//   26-31   valves: shell, subcooling, vapour injection
//   32-35   high pressure, low pressure
//   36-41   suction, discharge, left heat exchanger
//   42-45   water in, out of the unit
//   46-49   subcooling pipe in, out
//   50-53   outdoor air, liquid pipe
//   54-55   second shell valve
//   58-59   valve of the plate heat exchanger
//   70-73   water in, out of the load
//   80-81   right heat exchanger
//   82      set point, degrees C, without sign
//   83      highest drive that is allowed, Hz

namespace
{
constexpr unsigned kAny = 1; // the tables have no variants

struct View : QtcView {
    const QtcPixoParts& own;
};

constexpr Table kOnOff1Table{Section::OnOff}, kOnOff2Table{Section::OnOff, 2};
constexpr Table kActuator1Table{Section::Actuators}, kActuator2Table{Section::Actuators, 2};
constexpr Table kSensorTable{Section::Sensors}, kElectricTable{Section::Sensors, 2};

// clang-format off
// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOff1[] = {
    {kAny, "TXT_4WAY",                 kLamp,         [](const View& v) { return D(v.a.fourWay); }},
    {kAny, "TXT_INV1_HEATER",          Shaded(kLamp), [](const View& v) { return D(v.a.heater); }},
    {kAny, "TXT_HOTGAS",               kLamp,         [](const View& v) { return D(v.a.hotGas); }},
    {kAny, "TXT_PUMP_MCHILLER",        kLamp,         [](const View& v) { return D(v.module.pump); }},
    {kAny, "TXT_LOAD_IN_SWITCH",       kLamp,         [](const View& v) { return D(v.module.loadSwitch); }},
};

constexpr Row<View> kOnOff2[] = {
    {kAny, "TXT_RECEIVER_IN",          kLamp,         [](const View& v) { return D(v.a.receiverIn); }},
    {kAny, "TXT_RECEIVER_OUT",         kLamp,         [](const View& v) { return D(v.a.receiverOut); }},
    {kAny, "TXT_ACCUM",                kLamp,         [](const View& v) { return D(v.own.accumulator); }},
    {kAny, "TXT_ACT_HEX_VAPOER_VALVE", kLamp,         [](const View& v) { return D(v.own.exchangerVapour); }},
    {kAny, "TXT_COMP1_OIL_LEVEL",      kLamp,         [](const View& v) { return D(v.own.oilLevel); }},
};

// The engineer forces the second shell valve and that of the plate heat exchanger as valves of a second circuit.
constexpr Row<View> kActuator1[] = {
    {kAny, "TXT_INV1_TARGETTING_N_TRACE", Shaded(kHertz),  [](const View& v) { return QtcInverter(v.a, 0); }},
    {kAny, "TXT_FAN1_TARGETTING",         kRpm,            [](const View& v) { return D(v.a.fanTarget * 10); }},
    {kAny, "TXT_FAN1_TRACE",              kRpm,            [](const View& v) { return QtcFanTrace(v.a, 0); }},
    {kAny, "TXT_SHELL_EEV",               Shaded(kPulses), [](const View& v) { return Pulses(v.a.shellEev, g_OduForceMarks.aEev[0]); }},
    {kAny, "TXT_SHELL_EEV2",              Shaded(kPulses), [](const View& v) { return Pulses(v.own.secondShellEev, g_OduForceMarks.aEev[1]); }},
    {kAny, "TXT_SC_EEV",                  kPulses,         [](const View& v) { return Pulses(v.a.subcoolEev, g_OduForceMarks.aScEev[0]); }},
    {kAny, "TXT_VI_EEV1",                 Shaded(kPulses), [](const View& v) { return Pulses(v.a.injectionEev, g_OduForceMarks.aViEev[0]); }},
};

constexpr Row<View> kActuator2[] = {
    {kAny, "TXT_PHEX_EEV",                Shaded(kPulses), [](const View& v) { return Pulses(v.own.plateEev, g_OduForceMarks.aScEev[1]); }},
};

constexpr Row<View> kSensors[] = {
    {kAny, "TXT_MCHILLER_AIR_TEMP",        kCelsius,         [](const View& v) { return F1(v.sensor.m_aAir[v.a.air]); }},
    {kAny, "TXT_SUCTION_TEMP",             kCelsius,         [](const View& v) { return F1(v.sensor.m_aSuction[v.a.suction]); }},
    {kAny, "TXT_CONDENSING_TEMP",          Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aHighSatTemp[v.a.high]); }},
    {kAny, "TXT_EVAPORATING_TEMP",         Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aLowSatTemp[v.a.low]); }},
    {kAny, "TXT_INV1_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return F1(v.sensor.m_aDischarge[v.a.discharge]); }},
    {kAny, "TXT_HEAT_EXCHANGER_L_TEMP",    Shaded(kCelsius), [](const View& v) { return v.Pipe(v.a.exchanger); }},
    {kAny, "TXT_HEAT_EXCHANGER_R_TEMP",    Shaded(kCelsius), [](const View& v) { return v.Pipe(v.own.rightExchanger); }},
    {kAny, "TXT_SC_PIPE_IN_TEMP",          kCelsius,         [](const View& v) { return v.Pipe(v.a.subcoolIn); }},
    {kAny, "TXT_SC_PIPE_OUT_TEMP",         kCelsius,         [](const View& v) { return v.Pipe(v.a.subcoolOut); }},
    {kAny, "TXT_SC_PIPE_LIQUID_PIPE_TEMP", kCelsius,         [](const View& v) { return v.Pipe(v.a.liquidPipe); }},
    {kAny, "TXT_INDIVIDUAL_TEMP_IN",       kCelsius,         [](const View& v) { return v.Pipe(v.a.waterIn); }},
    {kAny, "TXT_INDIVIDUAL_TEMP_OUT",      kCelsius,         [](const View& v) { return v.Pipe(v.a.waterOut); }},
    {kAny, "TXT_LOAD_IN_TEMP",             kCelsius,         [](const View& v) { return v.Pipe(v.module.loadIn); }},
    {kAny, "TXT_LOAD_OUT_TEMP",            kCelsius,         [](const View& v) { return v.Pipe(v.module.loadOut); }},
    {kAny, "TXT_SETTING_TEMP",             kCelsius,         [](const View& v) { return F1(v.module.setPoint); }},
    {kAny, "TXT_MAX_DRIVEN_SETTING",       kHertz,           [](const View& v) { return D(v.module.mostDrive); }},
};

constexpr Row<View> kElectric[] = {
    {kAny, "TXT_INV1_INPUT_Current",       kAmperes,         [](const View& v) { return Fifths(v.a.drives.inverter[0].inputCurrent); }},
    {kAny, "TXT_INV1_INPUT_VOLTAGE",       Shaded(kVolts),   [](const View& v) { return Fives(v.a.drives.inverter[0].inputVoltage); }},
    {kAny, "TXT_INV1_UP_CURRENT",          Shaded(kAmperes), [](const View& v) { return Fifths(v.a.Inverter().upCurrent); }},
    {kAny, "TXT_FAN1_UP_CURRENT",          kAmperes,         [](const View& v) { return Tenths(v.a.Fan().upCurrent); }},
    {kAny, "TXT_FAN_DC_LINK_VOLTAGE",      Shaded(kVolts),   [](const View& v) { return Fives(v.a.Fan().dcLink); }},
    {kAny, "TXT_INV1_DC_LINK_VOLTAGE",     Shaded(kVolts),   [](const View& v) { return Fives(v.a.Inverter().dcLink); }},
    {kAny, "TXT_INV1_IGBT_TEMP",           Light(kCelsius),  [](const View& v) { return D(v.a.Inverter().ipm); }},
    {kAny, "TXT_FAN_HEATSINK_TEMP",        Shaded(kCelsius), [](const View& v) { return D(v.a.Fan().heatSink); }},
    {kAny, "TXT_FAN2_UP_CURRENT",          kAmperes,         [](const View& v) { return Tenths(v.b.Fan().upCurrent); }},
    {kAny, "TXT_FAN2_DC_LINK_VOLTAGE",     Shaded(kVolts),   [](const View& v) { return Fives(v.b.Fan().dcLink); }},
};
// clang-format on
} // namespace

// ---- Records

void QtcPixoParts::Decode(FrameBytes b)
{
    exchangerVapour = b.bit(24, 4);
    accumulator = !b.bit(24, 5);
    oilLevel = b.bit(25, 6);
    secondShellEev = b.u16(54);
    plateEev = b.u16(58);
    rightExchanger = b.u10(80);
}

// ---- Pages

PrtcQTCPixo::PrtcQTCPixo() : QtcDecoder(1, 1)
{
    SetMultiLang();
    SetGraphPreset();
    ChooseRefrigerant(m_cMatch, "PrtcQTCPixo");
}

void PrtcQTCPixo::DecodeModelPage()
{
    g_System.UnitOfODU = 1;
}

void PrtcQTCPixo::DecodeMainPage(FrameBytes b, int)
{
    QtcCircuit& c = m_circuit[0];
    c.DecodeTargets(b);
    c.DecodeStates(b, true);
    c.DecodeReadings(b);

    QtcModule& m = m_module[0];
    m.DecodeCommonData(b);
    m.loadSwitch = b.bit(23, 7);
    m.pump = b.bit(24, 7);
    m.setPoint = b[82];
    m_parts.Decode(b);
}

// ---- Items

void PrtcQTCPixo::SetMultiLang() const
{
    PostFirstLabels();
    PostLabels(kOnOff1Table, kOnOff1, kAny);
    PostLabels(kOnOff2Table, kOnOff2, kAny);
    PostLabels(kActuator1Table, kActuator1, kAny);
    PostLabels(kActuator2Table, kActuator2, kAny);
    PostLabels(kSensorTable, kSensors, kAny);
    PostLabels(kElectricTable, kElectric, kAny);
    PostLastLabels();
}

void PrtcQTCPixo::SetGraphPreset()
{
    PostGraphPresets({"11010401, 11020405, 41010219, 41030209", "11010401, 11020405, 41010212, 41030207",
                      "11030401, 41040207, 41050208, 51050202, 51020204", "11040407, 11030605, 41060204, 41070201",
                      "42010208"});
}

void PrtcQTCPixo::SetOnOffSection(int) const
{
    const View v{ViewOf(0), m_parts};
    PostValues(kOnOff1Table, kOnOff1, kAny, 2, v);
    PostValues(kOnOff2Table, kOnOff2, kAny, 2, v);
}

void PrtcQTCPixo::SetActuatorSection(int) const
{
    const View v{ViewOf(0), m_parts};
    PostValues(kActuator1Table, kActuator1, kAny, 2, v);
    PostValues(kActuator2Table, kActuator2, kAny, 2, v);
    SetStatusActuators(0, v.a, v.a);
    g_OduStatus[1].nSubEev = m_parts.secondShellEev;
    g_OduStatus[1].nSubcoolEev = 0;
    g_OduStatus[1].nInjectionEev[1] = m_parts.plateEev;
}

void PrtcQTCPixo::SetSensorSection(int) const
{
    const View v{ViewOf(0), m_parts};
    PostValues(kSensorTable, kSensors, kAny, 2, v);
    PostValues(kElectricTable, kElectric, kAny, 2, v);
    SetStatusPressures(0, m_cMatch, v.a.high, v.a.low);
}

void PrtcQTCPixo::SetErrorLine()
{
    QtcCircuit& c = m_circuit[0];
    c.told.Tell("ODU", m_module[0].number, c.error);
    PostErrorLine({OduErrorText(c.error, m_module[0].number)});
}
