#include "decoders/odu/PrtcQTCShell2.h"

#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/SystemState.h"

// The codes that are not told here: QtcDecoder.cpp.
//
// Command code 12, the main page of one module. Codes of two bytes: low byte, then bits 8 and 9. Valves: pulses, low
// byte first.
//   first   second circuit
//    4               0-3 number of the module, 4-7 mode
//    5      14       inverter target, Hz
//    6      15       fan target, steps of 10 a minute
//    7-10   16-19    high pressure target, low pressure target
//   11, 12  20, 21   superheat target, subcooling target, 0.1 K
//   13      22       error
//   23      24       0 hot gas, 1 heater, 2 4-way valve, and
//                    QTCShellII: 4 fan of the IGBT; byte 23 only: 5 cooling fan, 6 load switch, 7 pump
//                    QTCVantaII: 3 fan of the IGBT, 5 receiver in, 6 receiver out (0 is on);
//                             byte 23: 4 cooling fan, 7 load switch; byte 24: 7 pump
//   26-31   54-59    valves: shell, subcooling, vapour injection
//   32-35   60-63    high pressure, low pressure
//   36-41   64-69    suction, discharge, heat exchanger
//   42-45            water in, out of the module
//           70-73    water in, out of the load
//   46-49   74-77    subcooling pipe in, out
//   50-51            outdoor air
//   52-53   80-81    liquid pipe
//   82               set point, degrees C, signed
//   83               highest drive that is allowed

namespace
{
constexpr unsigned kAny = 1; // the tables have no variants

using View = QtcView;

constexpr Table kOnOff1Table{Section::OnOff}, kOnOff2Table{Section::OnOff, 2};
constexpr Table kActuator1Table{Section::Actuators}, kActuator2Table{Section::Actuators, 2};
constexpr Table kSensor1Table{Section::Sensors}, kSensor2Table{Section::Sensors, 2};

// clang-format off
// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOff1[] = {
    {kAny, "TXT_4WAY",              kLamp,         [](const View& v) { return D(v.a.fourWay); }},
    {kAny, "TXT_COOLING_FAN_IGBT",  kLamp,         [](const View& v) { return D(v.a.igbtFan); }},
    {kAny, "TXT_FAN_RADIATE_HEAT",  kLamp,         [](const View& v) { return D(v.module.coolingFan); }},
    {kAny, "TXT_INV1_HEATER",       Shaded(kLamp), [](const View& v) { return D(v.a.heater); }},
    {kAny, "TXT_HOTGAS",            kLamp,         [](const View& v) { return D(v.a.hotGas); }},
    {kAny, "TXT_PUMP_MCHILLER",     kLamp,         [](const View& v) { return D(v.module.pump); }},
    {kAny, "TXT_LOAD_IN_SWITCH",    kLamp,         [](const View& v) { return D(v.module.loadSwitch); }},
};

constexpr Row<View> kOnOff2[] = {
    {kAny, "TXT_4WAY2",             kLamp,         [](const View& v) { return D(v.b.fourWay); }},
    {kAny, "TXT_COOLING_FAN2_IGBT", kLamp,         [](const View& v) { return D(v.b.igbtFan); }},
    {kAny, "TXT_INV2_HEATER",       Shaded(kLamp), [](const View& v) { return D(v.b.heater); }},
    {kAny, "TXT_HOTGAS2",           kLamp,         [](const View& v) { return D(v.b.hotGas); }},
    {kAny, "TXT_RECEIVER_IN",       kLamp,         [](const View& v) { return D(v.a.receiverIn); }},
    {kAny, "TXT_RECEIVER_IN2",      kLamp,         [](const View& v) { return D(v.b.receiverIn); }},
    {kAny, "TXT_RECEIVER_OUT",      kLamp,         [](const View& v) { return D(v.a.receiverOut); }},
    {kAny, "TXT_RECEIVER_OUT2",     kLamp,         [](const View& v) { return D(v.b.receiverOut); }},
};

constexpr Row<View> kActuator1[] = {
    {kAny, "TXT_INV1_TARGETTING_N_TRACE", Shaded(kHertz),  [](const View& v) { return QtcInverter(v.a, v.first); }},
    {kAny, "TXT_FAN1_TARGETTING",         kRpm,            [](const View& v) { return D(v.a.fanTarget * 10); }},
    {kAny, "TXT_FAN1_TRACE",              kRpm,            [](const View& v) { return QtcFanTrace(v.a, v.first); }},
    {kAny, "TXT_SHELL_EEV",               Shaded(kPulses), [](const View& v) { return Pulses(v.a.shellEev, g_OduForceMarks.aEev[v.first]); }},
    {kAny, "TXT_SC_EEV",                  kPulses,         [](const View& v) { return Pulses(v.a.subcoolEev, g_OduForceMarks.aScEev[v.first]); }},
    {kAny, "TXT_VI_EEV1",                 Shaded(kPulses), [](const View& v) { return Pulses(v.a.injectionEev, g_OduForceMarks.aViEev[v.first]); }},
};

constexpr Row<View> kActuator2[] = {
    {kAny, "TXT_INV2_TARGETTING_N_TRACE", Shaded(kHertz),  [](const View& v) { return QtcInverter(v.b, v.first + 1); }},
    {kAny, "TXT_FAN2_TARGETTING",         kRpm,            [](const View& v) { return D(v.b.fanTarget * 10); }},
    {kAny, "TXT_FAN2_TRACE",              kRpm,            [](const View& v) { return QtcFanTrace(v.b, v.first + 1); }},
    {kAny, "TXT_SHELL_EEV2",              Shaded(kPulses), [](const View& v) { return Pulses(v.b.shellEev, g_OduForceMarks.aEev[v.first + 1]); }},
    {kAny, "TXT_SC_EEV2",                 kPulses,         [](const View& v) { return Pulses(v.b.subcoolEev, g_OduForceMarks.aScEev[v.first + 1]); }},
    {kAny, "TXT_VI_EEV2",                 Shaded(kPulses), [](const View& v) { return Pulses(v.b.injectionEev, g_OduForceMarks.aViEev[v.first + 1]); }},
};

constexpr Row<View> kSensors1[] = {
    {kAny, "TXT_MCHILLER_AIR_TEMP",         kCelsius,         [](const View& v) { return F1(v.sensor.m_aAir[v.a.air]); }},
    {kAny, "TXT_SUCTION_TEMP",              kCelsius,         [](const View& v) { return F1(v.sensor.m_aSuction[v.a.suction]); }},
    {kAny, "TXT_CONDENSING_TEMP",           Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aHighSatTemp[v.a.high]); }},
    {kAny, "TXT_EVAPORATING_TEMP",          Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aLowSatTemp[v.a.low]); }},
    {kAny, "TXT_INV1_DISCHARGE_TEMP",       kCelsius,         [](const View& v) { return F1(v.sensor.m_aDischarge[v.a.discharge]); }},
    {kAny, "TXT_HEAT_EXCHANGER_L_TEMP",     Shaded(kCelsius), [](const View& v) { return v.Pipe(v.a.exchanger); }},
    {kAny, "TXT_SC_PIPE_IN_TEMP",           kCelsius,         [](const View& v) { return v.Pipe(v.a.subcoolIn); }},
    {kAny, "TXT_SC_PIPE_OUT_TEMP",          kCelsius,         [](const View& v) { return v.Pipe(v.a.subcoolOut); }},
    {kAny, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",  kCelsius,         [](const View& v) { return v.Pipe(v.a.liquidPipe); }},
    {kAny, "TXT_INDIVIDUAL_TEMP_IN",        kCelsius,         [](const View& v) { return v.Pipe(v.a.waterIn); }},
    {kAny, "TXT_INDIVIDUAL_TEMP_OUT",       kCelsius,         [](const View& v) { return v.Pipe(v.a.waterOut); }},
    {kAny, "TXT_INV1_INPUT_Current",        kAmperes,         [](const View& v) { return Fifths(v.a.drives.inverter[0].inputCurrent); }},
    {kAny, "TXT_INV1_INPUT_VOLTAGE",        Shaded(kVolts),   [](const View& v) { return Fives(v.a.drives.inverter[0].inputVoltage); }},
    {kAny, "TXT_INV1_UP_CURRENT",           Shaded(kAmperes), [](const View& v) { return Fifths(v.a.Inverter().upCurrent); }},
    {kAny, "TXT_FAN1_UP_CURRENT",           kAmperes,         [](const View& v) { return Tenths(v.a.Fan().upCurrent); }},
    {kAny, "TXT_FAN_DC_LINK_VOLTAGE",       Shaded(kVolts),   [](const View& v) { return Fives(v.a.Fan().dcLink); }},
    {kAny, "TXT_INV1_DC_LINK_VOLTAGE",      Shaded(kVolts),   [](const View& v) { return Fives(v.a.Inverter().dcLink); }},
    {kAny, "TXT_INV1_IGBT_TEMP",            Light(kCelsius),  [](const View& v) { return D(v.a.Inverter().ipm); }},
    {kAny, "TXT_FAN_HEATSINK_TEMP",         Shaded(kCelsius), [](const View& v) { return D(v.a.Fan().heatSink); }},
};

constexpr Row<View> kSensors2[] = {
    {kAny, "TXT_SETTING_TEMP",              kCelsius,         [](const View& v) { return F1(v.module.setPoint); }},
    {kAny, "TXT_SUCTION2_TEMP",             kCelsius,         [](const View& v) { return F1(v.sensor.m_aSuction[v.b.suction]); }},
    {kAny, "TXT_CONDENSING2_TEMP",          Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aHighSatTemp[v.b.high]); }},
    {kAny, "TXT_EVAPORATING2_TEMP",         Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aLowSatTemp[v.b.low]); }},
    {kAny, "TXT_INV2_DISCHARGE_TEMP",       kCelsius,         [](const View& v) { return F1(v.sensor.m_aDischarge[v.b.discharge]); }},
    {kAny, "TXT_HEAT_EXCHANGER_R_TEMP",     Shaded(kCelsius), [](const View& v) { return v.Pipe(v.b.exchanger); }},
    {kAny, "TXT_SC_PIPE2_IN_TEMP",          kCelsius,         [](const View& v) { return v.Pipe(v.b.subcoolIn); }},
    {kAny, "TXT_SC_PIPE2_OUT_TEMP",         kCelsius,         [](const View& v) { return v.Pipe(v.b.subcoolOut); }},
    {kAny, "TXT_SC_PIPE_LIQUID_PIPE2_TEMP", kCelsius,         [](const View& v) { return v.Pipe(v.b.liquidPipe); }},
    {kAny, "TXT_LOAD_IN_TEMP",              kCelsius,         [](const View& v) { return v.Pipe(v.module.loadIn); }},
    {kAny, "TXT_LOAD_OUT_TEMP",             kCelsius,         [](const View& v) { return v.Pipe(v.module.loadOut); }},
    {kAny, "TXT_INV2_INPUT_Current",        kAmperes,         [](const View& v) { return Fifths(v.b.drives.inverter[0].inputCurrent); }},
    {kAny, "TXT_INV2_INPUT_VOLTAGE",        Shaded(kVolts),   [](const View& v) { return Fives(v.b.drives.inverter[0].inputVoltage); }},
    {kAny, "TXT_INV2_UP_CURRENT",           Shaded(kAmperes), [](const View& v) { return Fifths(v.b.Inverter().upCurrent); }},
    {kAny, "TXT_FAN2_UP_CURRENT",           kAmperes,         [](const View& v) { return Tenths(v.b.Fan().upCurrent); }},
    {kAny, "TXT_FAN2_DC_LINK_VOLTAGE",      Shaded(kVolts),   [](const View& v) { return Fives(v.b.Fan().dcLink); }},
    {kAny, "TXT_INV2_DC_LINK_VOLTAGE",      Shaded(kVolts),   [](const View& v) { return Fives(v.b.Inverter().dcLink); }},
    {kAny, "TXT_INV2_IGBT_TEMP",            Light(kCelsius),  [](const View& v) { return D(v.b.Inverter().ipm); }},
    {kAny, "TXT_MAX_DRIVEN_SETTING",        kWhole,           [](const View& v) { return D(v.module.mostDrive); }},
};
// clang-format on
} // namespace

// ---- Pages

PrtcQTCShell2::PrtcQTCShell2() : QtcDecoder(kMostModules, 2)
{
    SetMultiLang();
    SetGraphPreset();
    ChooseRefrigerant(m_cMatch, "PrtcQTCShell2");
}

void PrtcQTCShell2::DecodeMainPage(FrameBytes b, int module)
{
    if (module < 0 || module >= kMostModules)
        return;
    const bool vanta = g_Proto.nModelType != Type::QTCShellII;
    for (int n = 0; n < 2; ++n) {
        QtcCircuit& c = m_circuit[2 * module + n];
        c.DecodeTargets(b.From(9 * n));
        c.DecodeStates(b.From(n), vanta);
        c.igbtFan = b.bit(23 + n, vanta ? 3 : 4);
        c.DecodeReadings(b.From(28 * n));
    }
    QtcModule& m = m_module[module];
    m.DecodeCommonData(b);
    m.coolingFan = b.bit(23, vanta ? 4 : 5);
    m.loadSwitch = b.bit(23, vanta ? 7 : 6);
    m.pump = b.bit(vanta ? 24 : 23, 7);
    m.setPoint = b.s8(82);
}

// ---- Items

void PrtcQTCShell2::SetMultiLang() const
{
    PostFirstLabels();
    PostLabels(kOnOff1Table, kOnOff1, kAny);
    PostLabels(kOnOff2Table, kOnOff2, kAny);
    PostLabels(kActuator1Table, kActuator1, kAny);
    PostLabels(kActuator2Table, kActuator2, kAny);
    PostLabels(kSensor1Table, kSensors1, kAny);
    PostLabels(kSensor2Table, kSensors2, kAny);
    PostLastLabels();
}

void PrtcQTCShell2::SetGraphPreset()
{
    PostGraphPresets({"11010401, 11020405, 41010219, 42010219, 41030209, 42030209",
                      "11010401, 11020405, 41010212, 42010214, 41030207, 42030208",
                      "11030401, 41040207, 42040207, 51050202, 52050205, 51020204",
                      "11040407, 11030605, 41050204, 41060201, 42060202, 31070208", kIduGraph});
}

void PrtcQTCShell2::SetOnOffSection(int module) const
{
    PostValues(kOnOff1Table, kOnOff1, kAny, 2 + module, ViewOf(module));
    PostValues(kOnOff2Table, kOnOff2, kAny, 2 + module, ViewOf(module));
}

void PrtcQTCShell2::SetActuatorSection(int module) const
{
    const View v = ViewOf(module);
    PostValues(kActuator1Table, kActuator1, kAny, 2 + module, v);
    PostValues(kActuator2Table, kActuator2, kAny, 2 + module, v);
    SetStatusActuators(v.first, v.a, v.b);
}

void PrtcQTCShell2::SetSensorSection(int module) const
{
    const View v = ViewOf(module);
    PostValues(kSensor1Table, kSensors1, kAny, 2 + module, v);
    PostValues(kSensor2Table, kSensors2, kAny, 2 + module, v);
    SetStatusPressures(v.first, m_cMatch, v.b.high, v.b.low);
}

// "105-A, 21-B": one module at a time. Each circuit raises its own box.
void PrtcQTCShell2::SetErrorLine()
{
    auto text = [this](int n) { return m_circuit[n].error ? Format("%d-%c", m_circuit[n].error, 'A' + n) : ""; };
    std::vector<std::string> lines;
    for (int m = 0; m < Modules(); ++m) {
        const int a = 2 * m, b = a + 1;
        for (int n : {a, b})
            m_circuit[n].told.Tell("ODU", m_module[m].number, m_circuit[n].error);
        lines.push_back(m_circuit[a].error || m_circuit[b].error ? text(a) + ", " + text(b) : "");
    }
    PostErrorLine(std::move(lines));
}
