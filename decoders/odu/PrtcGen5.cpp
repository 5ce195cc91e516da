#include "decoders/odu/PrtcGen5.h"

#include "decoders/sections/UnitInfo.h"
#include "proto/CommandState.h"
#include "proto/IduOrders.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"
#include "proto/VFrame.h"

#include <utility>

// Command code 10: byte 4 sub-model. The codes that are not told here: FrameCodes.h.
//
// Command code 12, the main page of one outdoor unit. Codes of two bytes: low byte, then bits 8 and 9. Valves: pulses,
// low byte first.
//    4      0-1 mode, 2-4 number of the unit, 7 the unit makes no report now
//    5-8    inverter 1 target, trace; inverter 2 target, trace; Hz
//    9-12   fan 1 target, trace; fan 2 target, trace
//   13      error
//   14, 15  superheat target, subcooling target, 0.1 K
//   17      0 vapour injection, 1 preheat 1, 2 preheat 2, 3 accumulator (0 is on), 4 receiver in,
//           5 receiver out (0 is on), 6 second 4-way valve, 7 4-way valve
//   18      0 equalising valve, 2 heat exchanger high, 3 low, 4 its vapour valve, 6 active oil 1, 7 active oil 2
//   19      0 oil level 1, 1 oil level 2, 6 and 7 dry contact
//   20-31   valves: main, sub, subcooling, fourth, vapour injection 1 and 2
//   32-35   high pressure target, trace
//   36-39   low pressure target, trace
//   40-43   outdoor air, suction
//   44-47   discharge 1, 2
//   48-53   heat exchanger, upper, lower
//   54-57   subcooling pipe in, out
//   58-61   vapour injection (DVI) in, out
//   62-63   liquid pipe
//   64      humidity outdoors
//   65      tenths of the inverter traces: 0-3 inverter 1, 4-7 inverter 2
//   66-67   noise
//   68-69   snow
//   70      pipes of the indoor units, weighted average, 8 bits
//   72-77   second heat exchanger: its temperature, upper, lower; in a frame of 90 bytes with C0 in byte 78
//
// Indoor-unit line, four pages a unit. Readings have 8 bits here, valves come in steps of 8 pulses.
//
// Summary
//    2      0-1 mode, 2-4 number of the unit, 5 which versions follow
//    3-6    inverter 1 target, trace; inverter 2 target, trace
//    7      target of both fans
//    8, 9   fan 1, fan 2 trace
//   10, 11  high pressure target, low pressure target
//     0:  12     sub-model          1:  12     extension version
//         13-15  main software          13-15  EEPROM
//         16     version - 10 of the inverters: 0-3 the first, 4-7 the second; 1: of the fans
//
// State
//    2      0 equalising valve, 1 preheat 1, 2 preheat 2, 3 accumulator (0 is on), 4 receiver out (0 is on),
//           5 receiver in, 6 second 4-way valve, 7 4-way valve
//    3      0 vapour injection, 1 vapour valve of the heat exchanger, 2 heat exchanger high, 3 low, 4 active oil 2,
//           5 active oil 1, 6 and 7 dry contact
//    4      0 oil level 1, 1 oil level 2, 7 byte 17 is the noise
//    5      error
//    6, 7   superheat target, subcooling target
//    8-13   valves: main, sub, subcooling, vapour injection 1 and 2, fourth
//   14-16   DC link of the fans, inverter 1, inverter 2
//   17      noise or humidity
//
// Sensors
//    2-17   outdoor air, high pressure, low pressure, suction, discharge 1, discharge 2, snow, heat exchanger, upper,
//           lower, subcooling pipe in, out, liquid pipe, vapour injection in, out, pipes of the indoor units
//
// Drives
//    2      0, 1 power relay, 2, 3 PFC; alarms: 4 fan 1, 5 fan 2, 6 inverter 1, 7 inverter 2
//    3      0, 1 overload and 2, 3 temperature limit of the inverters, 4, 5 temperature limit of the fans,
//           7 overload of fan 1
//    4-7    inverter 1 input current, voltage; inverter 2 the same
//    8, 9   input frequency
//   10-13   UP current of inverter 1, inverter 2, fan 1, fan 2
//   14, 15  power module of inverter 1, inverter 2; signed
//   16      heat sink of fan 1; signed
//   17      0, 1 current limit and 2, 3 voltage limit of the inverters; 4, 5 and 6, 7 the same of the fans

namespace
{
// Model types as variants of the tables. kStandard is every type without a bit of its own.
enum : unsigned { kStandard = 1, kA = 2, kH = 4, kUxc = 8, kKesto = 16, kKestoHr = 32, kHr = 64, kAll = 127 };

unsigned VariantOf(int type)
{
    switch (type) {
    case Type::Aeris5_HR:
        return kHr;
    case Type::Aeris5_A:
        return kA;
    case Type::Aeris5_H:
        return kH;
    case Type::Kesto5:
        return kKesto;
    case Type::Kesto5_HR:
        return kKestoHr;
    case Type::Aeris5_UXC:
        return kUxc;
    default:
        return kStandard;
    }
}

// What a row may look at.
struct View {
    const Gen5Unit& o;
    const CRefrigTable& match;
    const CSensorTable& sensor;
    int unit;
};

Cell Pipe(const View& v, int code)
{
    return F1(v.sensor.m_aPipe[code]);
}

// A plain unit may stand beside one that has two.
template <int N>
Cell SecondExchanger(const View& v)
{
    return v.o.hasSecondExchanger.value_or(false) ? Pipe(v, v.o.secondExchanger[N]) : Literal("-");
}

int SnowDepth(int code)
{
    return code >= 980 ? 2 : code >= 248 && code <= 976 ? 1 : 0;
}

template <int N>
Cell Inverter(const View& v)
{
    std::string text = std::to_string(v.o.inverterTarget[N]) + '/' + std::to_string(v.o.inverterTrace[N]) + '.' +
                       std::to_string(v.o.inverterTenths[N]);
    return {std::move(text), ActuatorColour(v.o.drives.inverter[N].alarm, g_OduForceMarks.aInverter[v.unit])};
}

template <int N>
Cell Fan(const View& v, int speed)
{
    return D(speed * 10, ActuatorColour(v.o.drives.fan[N].alarm, g_OduForceMarks.aFan[v.unit]));
}

Cell Valve(const View& v, int pulses, const std::array<int, 4>& forced)
{
    return D(pulses, ActuatorColour(0, forced[v.unit]));
}

Cell Missing(const View&)
{
    return {"-"};
}

constexpr Table kOnOff1Table{Section::OnOff}, kOnOff2Table{Section::OnOff, 2};
constexpr Table kActuator1Table{Section::Actuators}, kActuator2Table{Section::Actuators, 2};
constexpr Table kSensorTable{Section::Sensors}, kElectricTable{Section::Sensors, 2, kElectricRows + 1};
constexpr Table kSecondExchangerTable{Section::Sensors, 2, kElectricRows + 3};
constexpr Table kAmountTable{Group::Emergency, 1, kEmergencyRows + 1};

// clang-format off
// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOff1[] = {
    {kAll,                    "TXT_ACCUM",                kLamp,         [](const View& v) { return D(v.o.accumulator); }},
    {kAll,                    "TXT_4WAY",                 kLamp,         [](const View& v) { return D(v.o.fourWay); }},
    {kA,                      "TXT_4WAY2",                Light(kLamp),  [](const View& v) { return D(v.o.fourWay2); }},
    {kHr | kKesto | kKestoHr, "TXT_4WAY2",                kLamp,         [](const View& v) { return D(v.o.fourWay2); }},
    {kAll & ~kA,              "TXT_ACT_HEX_VAPOER_VALVE", Shaded(kLamp), [](const View& v) { return D(v.o.exchangerVapour); }},
    {kAll,                    "TXT_EQ_VALVE",             kLamp,         [](const View& v) { return D(v.o.equalising); }},
    {kAll,                    "TXT_RECEIVER_IN",          kLamp,         [](const View& v) { return D(v.o.receiverIn); }},
    {kAll,                    "TXT_RECEIVER_OUT",         kLamp,         [](const View& v) { return D(v.o.receiverOut); }},
    {kAll,                    "TXT_VAPOR_INJECTION",      kLamp,         [](const View& v) { return D(v.o.vapourInjection); }},
    {kAll,                    "TXT_COMP1_OIL_LEVEL",      Shaded(kLamp), [](const View& v) { return D(v.o.oilLevel[0]); }},
    {kAll,                    "TXT_COMP2_OIL_LEVEL",      Shaded(kLamp), [](const View& v) { return D(v.o.oilLevel[1]); }},
};

constexpr Row<View> kOnOff2[] = {
    {kAll & ~kA,        "TXT_HEX_HIGH",        Shaded(kLamp), [](const View& v) { return D(v.o.exchangerHigh); }},
    {kAll & ~kA,        "TXT_HEX_LOW",         Shaded(kLamp), [](const View& v) { return D(v.o.exchangerLow); }},
    {kA,                "TXT_INV_PREHEAT",     Light(kLamp),  [](const View& v) { return D(v.o.preheat[0]); }},
    {kA,                "TXT_INV2_PREHEAT",    Light(kLamp),  [](const View& v) { return D(v.o.preheat[1]); }},
    {kAll & ~kA,        "TXT_INV_PREHEAT",     kLamp,         [](const View& v) { return D(v.o.preheat[0]); }},
    {kAll & ~kA,        "TXT_INV2_PREHEAT",    kLamp,         [](const View& v) { return D(v.o.preheat[1]); }},
    {kStandard | kUxc,  "TXT_ACTIVE_OIL1",     kLamp,         [](const View& v) { return D(v.o.activeOil[0]); }},
    {kStandard | kUxc,  "TXT_ACTIVE_OIL2",     kLamp,         [](const View& v) { return D(v.o.activeOil[1]); }},
    {kAll,              "TXT_ODU_DRY_CONTACT", kLamp,         [](const View& v) { return D(!(v.o.dryContact[0] && v.o.dryContact[1])); }},
    {kAll,              "TXT_SNOW_DEEP",       kLamp,         [](const View& v) { return D(SnowDepth(v.o.snow)); }},
    {kKesto | kKestoHr, "TXT_BASE_PAN_HEATER", kLamp,         [](const View& v) { return D(v.o.activeOil[0]); }},
};

constexpr Row<View> kActuator1[] = {
    {kAll, "TXT_INV1_TARGETTING_N_TRACE", Shaded(kHertz), Inverter<0>},
    {kAll, "TXT_INV2_TARGETTING_N_TRACE", Shaded(kHertz), Inverter<1>},
    {kAll, "TXT_FAN1_TARGETTING",         kRpm,           [](const View& v) { return Fan<0>(v, v.o.fanTarget[0]); }},
    {kAll, "TXT_FAN1_TRACE",              kRpm,           [](const View& v) { return Fan<0>(v, v.o.fanTrace[0]); }},
    {kAll, "TXT_FAN2_TARGETTING",         kRpm,           [](const View& v) { return Fan<1>(v, v.o.fanTarget[1]); }},
    {kAll, "TXT_FAN2_TRACE",              kRpm,           [](const View& v) { return Fan<1>(v, v.o.fanTrace[1]); }},
};

constexpr Row<View> kActuator2[] = {
    {kAll,                        "TXT_MAIN_EEV",   Shaded(kPulses), [](const View& v) { return Valve(v, v.o.mainEev, g_OduForceMarks.aEev); }},
    {kAll,                        "TXT_SUB_EEV",    Shaded(kPulses), [](const View& v) { return Valve(v, v.o.subEev, g_OduForceMarks.aEev); }},
    {kAll,                        "TXT_SC_EEV",     kPulses,         [](const View& v) { return Valve(v, v.o.subcoolEev, g_OduForceMarks.aScEev); }},
    {kHr | kStandard | kA | kUxc, "TXT_DVI_EEV",    kPulses,         [](const View& v) { return Valve(v, v.o.fourthEev, g_OduForceMarks.aTviEev); }},
    {kH,                          "TXT_LB_EEV",     kPulses,         [](const View& v) { return Valve(v, v.o.fourthEev, g_OduForceMarks.aTviEev); }},
    {kKesto | kKestoHr,           "TXT_DVI_LB_EEV", kPulses,         [](const View& v) { return Valve(v, v.o.fourthEev, g_OduForceMarks.aTviEev); }},
    {kAll,                        "TXT_VI_EEV1",    Shaded(kPulses), [](const View& v) { return Valve(v, v.o.injectionEev[0], g_OduForceMarks.aViEev); }},
    {kAll,                        "TXT_VI_EEV2",    Shaded(kPulses), [](const View& v) { return Valve(v, v.o.injectionEev[1], g_OduForceMarks.aViEev); }},
};

constexpr unsigned kLbOut = kH | kKesto | kKestoHr;
constexpr Row<View> kSensors[] = {
    {kAll,           "TXT_AIR_TEMP",                 kCelsius,         [](const View& v) { return F1(v.sensor.m_aAir[v.o.air]); }},
    {kAll,           "TXT_SUCTION_TEMP",             kCelsius,         [](const View& v) { return F1(v.sensor.m_aSuction[v.o.suction]); }},
    {kAll,           "TXT_CONDENSING_TEMP",          Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aHighSatTemp[v.o.high]); }},
    {kAll,           "TXT_EVAPORATING_TEMP",         Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aLowSatTemp[v.o.low]); }},
    {kAll,           "TXT_INV1_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return F1(v.sensor.m_aDischarge[v.o.discharge[0]]); }},
    {kAll,           "TXT_INV2_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return F1(v.sensor.m_aDischarge[v.o.discharge[1]]); }},
    {kAll,           "TXT_HEAT_EXCHANGER_TEMP",      Shaded(kCelsius), [](const View& v) { return Pipe(v, v.o.exchanger); }},
    {kAll,           "TXT_HEAT_EXCHANGER_UP_TEMP",   Shaded(kCelsius), [](const View& v) { return Pipe(v, v.o.exchangerUp); }},
    {kAll & ~kA,     "TXT_HEAT_EXCHANGER_DOWN_TEMP", Shaded(kCelsius), [](const View& v) { return Pipe(v, v.o.exchangerDown); }},
    {kAll & ~kHr,    "TXT_SC_PIPE_IN_TEMP",          Light(kCelsius),  [](const View& v) { return Pipe(v, v.o.subcoolIn); }},
    {kHr,            "TXT_SC_PIPE_IN_TEMP",          kCelsius,         [](const View& v) { return Pipe(v, v.o.subcoolIn); }},
    {kAll,           "TXT_SC_PIPE_OUT_TEMP",         kCelsius,         [](const View& v) { return Pipe(v, v.o.subcoolOut); }},
    {kAll,           "TXT_SC_PIPE_LIQUID_PIPE_TEMP", kCelsius,         [](const View& v) { return Pipe(v, v.o.liquidPipe); }},
    {kAll & ~kLbOut, "TXT_DVI_IN_TEMP",              Shaded(kCelsius), [](const View& v) { return Pipe(v, v.o.dviIn); }},
    {kAll & ~kLbOut, "TXT_DVI_OUT_TEMP",             Shaded(kCelsius), [](const View& v) { return Pipe(v, v.o.dviOut); }},
    {kLbOut,         "TXT_LB_OUT_TEMP",              Shaded(kCelsius), [](const View& v) { return Pipe(v, v.o.dviOut); }},
    {kAll & ~kHr,    "TXT_INV1_IPM_TEMP",            Light(kCelsius),  [](const View& v) { return D(v.o.drives.inverter[0].ipm); }},
    {kHr,            "TXT_INV1_IPM_TEMP",            kCelsius,         [](const View& v) { return D(v.o.drives.inverter[0].ipm); }},
    {kAll,           "TXT_INV2_IPM_TEMP",            kCelsius,         [](const View& v) { return D(v.o.drives.inverter[1].ipm); }},
    {kAll,           "TXT_FAN_HEATSINK_TEMP",        Shaded(kCelsius), [](const View& v) { return D(v.o.drives.fan[0].heatSink); }},
    {kAll,           "TXT_FAN2_HEATSINK_TEMP",       Shaded(kCelsius), [](const View& v) { return OduLinkOnly(D(v.o.drives.fan[1].heatSink)); }},
    {kAll & ~kHr,    "TXT_OUT_HUMIDITY",             Light(kWhole),    [](const View& v) { return IfKnown(v.o.humidity); }},
    {kHr,            "TXT_OUT_HUMIDITY",             kWhole,           [](const View& v) { return IfKnown(v.o.humidity); }},
    {kAll,           "TXT_NOISE_LEVEL",              kWhole,           [](const View& v) { return IfKnown(v.o.noise); }},
};

// Below the rows that every family with these drives has.
constexpr Row<View> kPower[] = {
    {kAll, "TXT_INSTANT_POWER_CONSUMPTION", kWatts, Missing},
    {kAll, "TXT_ACCRUE_POWER_CONSUMPTION",  kWatts, Missing},
};
constexpr Row<View> kSecondExchanger[] = {
    {kUxc, "TXT_HEAT_EXCHANGER_TEMP2",      Shaded(kCelsius), SecondExchanger<0>},
    {kUxc, "TXT_HEAT_EXCHANGER_UP_TEMP2",   Shaded(kCelsius), SecondExchanger<1>},
    {kUxc, "TXT_HEAT_EXCHANGER_DOWN_TEMP2", Shaded(kCelsius), SecondExchanger<2>},
};

constexpr Row<SystemControl> kAmounts[] = {
    {1, "TXT_EMERGENCY_LIQUID_BACKOPR",          kText,            [](const SystemControl&) { return Cell{"-"}; }},
    {1, "TXT_EMERGENCY_LIQUID_COOL",             kText,            [](const SystemControl&) { return Cell{"-"}; }},
    {1, "TXT_EMERGENCY_LIQUID_NONOPR_ODU",       kText,            [](const SystemControl&) { return Cell{"-"}; }},
    {1, "TXT_EMERGENCY_DEFROST_CONDITION",       kLamp.As(kWhole), [](const SystemControl& s) { return D(s.defrostCondition); }},
    {1, "TXT_EMERGENCY_FDD_ITR_FLAG",            kLamp.As(kWhole), [](const SystemControl& s) { return D(s.testRun); }},
    {1, "TXT_EMERGENCY_FDD_AMOUNT_TOTAL_REF",    kLamp.As(kWhole), [](const SystemControl& s) { return D(s.totalAmount); }},
    {1, "TXT_EMERGENCY_FDD_AMOUNT_STANDARD_REF", kLamp.As(kWhole), [](const SystemControl& s) { return D(s.standardAmount); }},
};
// clang-format on
} // namespace

// ---- Records

void Gen5Unit::DecodeMainDataPage(FrameBytes b)
{
    DecodeCommonData(b);
    for (int n = 0; n < 2; ++n) {
        inverterTenths[n] = b.bits(65, 4 * n, 4);
        activeOil[n] = b.bit(18, 6 + n);
        dryContact[n] = b.bit(19, 6 + n);
        injectionEev[n] = b.u16(28 + 2 * n);
        discharge[n] = b.u10(44 + 2 * n);
    }
    vapourInjection = b.bit(17, 0);
    receiverIn = b.bit(17, 4);
    receiverOut = !b.bit(17, 5);
    fourWay2 = b.bit(17, 6);
    fourWay = b.bit(17, 7);
    equalising = b.bit(18, 0);
    exchangerHigh = b.bit(18, 2);
    exchangerLow = b.bit(18, 3);
    exchangerVapour = b.bit(18, 4);
    mainEev = b.u16(20);
    subEev = b.u16(22);
    fourthEev = b.u16(26);
    air = b.u10(40);
    suction = b.u10(42);
    exchanger = b.u10(48);
    exchangerUp = b.u10(50);
    exchangerDown = b.u10(52);
    subcoolIn = b.u10(54);
    subcoolOut = b.u10(56);
    dviIn = b.u10(58);
    dviOut = b.u10(60);
    liquidPipe = b.u10(62);
    humidity = b[64];
    noise = b.u10(66);
    snow = b.u10(68);
    iduPipes = Code8(b, 70);
}

void Gen5Unit::DecodeSecondExchanger(FrameBytes b)
{
    if (!b.Any(5, b.size() - 7)) // it has just started, and knows only its number and mode
        return;
    hasSecondExchanger = b[1] == 90 && b[78] == 0xC0;
    for (int i = 0; i < 3; ++i)
        secondExchanger[i] = b.u10(72 + 2 * i);
}

bool Gen5Unit::DecodeSummaryPage(FrameBytes b)
{
    const bool first = DecodeCommonSummary(b);
    for (int n = 0; n < 2; ++n) {
        fanTarget[n] = b[7];
        fanTrace[n] = b[8 + n];
        if (!first)
            drives.fan[n].version = b.bits(16, 4 * n, 4) + 10;
    }
    return first;
}

void Gen5Unit::DecodeStatePage(FrameBytes b)
{
    DecodeCommonState(b);
    equalising = b.bit(2, 0);
    receiverOut = !b.bit(2, 4);
    receiverIn = b.bit(2, 5);
    fourWay2 = b.bit(2, 6);
    fourWay = b.bit(2, 7);
    vapourInjection = b.bit(3, 0);
    exchangerVapour = b.bit(3, 1);
    exchangerHigh = b.bit(3, 2);
    exchangerLow = b.bit(3, 3);
    for (int n = 0; n < 2; ++n) {
        activeOil[n] = b.bit(3, 5 - n);
        dryContact[n] = b.bit(3, 6 + n);
        injectionEev[n] = b[11 + n] * 8;
    }
    mainEev = b[8] * 8;
    subEev = b[9] * 8;
    fourthEev = b[13] * 8;
    drives.fan[0].dcLink = b[14];
    (b.bit(4, 7) ? noise : humidity) = b[17];
}

void Gen5Unit::DecodeSensorPage(FrameBytes b)
{
    int place = 2;
    for (Reported<int>* code :
         {&air, &high, &low, &suction, &discharge[0], &discharge[1], &snow, &exchanger, &exchangerUp, &exchangerDown,
          &subcoolIn, &subcoolOut, &liquidPipe, &dviIn, &dviOut, &iduPipes})
        *code = Code8(b, place++);
}

void Gen5Unit::DecodeElectricPage(FrameBytes b)
{
    drives.DecodeLineInverters(b);
    for (int n = 0; n < 2; ++n) {
        FanDrive& f = drives.fan[n];
        f.alarm = b.bit(2, 4 + n);
        f.limits.temperature = b.bit(3, 4 + n);
        f.limits.current = b.bit(17, 4 + n);
        f.limits.voltage = b.bit(17, 6 + n);
        f.upCurrent = b[12 + n];
    }
    drives.fan[0].limits.overload = b.bit(3, 7);
    drives.fan[0].heatSink = b.s8(16);
}

// ---- Pages

PrtcGen5::PrtcGen5(const Class& model)
    : Crc16Decoder(model.type, model.heatRecovery), m_class(model),
      m_chassis(CurrentType() == Type::Aeris5_UXC ? Type::Aeris5 : CurrentType())
{
    for (Gen5Unit& unit : m_unit)
        for (FanDrive& fan : unit.drives.fan)
            fan.hundredths = 0;
    SetMultiLang();
    SetGraphPreset();
    ChooseRefrigerant(m_cMatch, m_class.name);
}

void PrtcGen5::DecodeModelPage(FrameBytes frame)
{
    if (!m_class.type) {
        const int subModel = frame[g_Setup.bIduLink ? 12 : 4];
        if (IsStarting(subModel))
            return;
        m_chassis = subModel == 12 ? Type::Aeris5_A : subModel == 15 ? Type::Aeris5_H : Type::Aeris5;
        if (g_Setup.bIduLink) { // each round brings it
            m_lineType.Hear(m_chassis);
            m_chassis = m_lineType.Or(m_chassis);
        }
    }
    FollowVariant();
}

void PrtcGen5::DecodeMainDataPage(FrameBytes frame, int unit)
{
    m_unit[unit].DecodeMainDataPage(frame);
    SendToView(kViewReportItem, frame.bit(4, 7));
    if (m_class.type || m_chassis == Type::Aeris5_A)
        return;
    m_unit[unit].DecodeSecondExchanger(frame);
    FollowVariant();
}

// One unit with a second heat exchanger makes the system an Aeris 5 UXC, until each has told that it has none. A page
// that is lost tells nothing.
void PrtcGen5::FollowVariant()
{
    int type = m_chassis;
    if (!m_class.type && type != Type::Aeris5_A) {
        bool any = false, open = false;
        for (int n = 0; n < OduCount(); ++n) {
            const std::optional<bool> second = m_unit[n].hasSecondExchanger;
            any |= second.value_or(false);
            open |= !second && !IsSilent(OduId(n));
        }
        const bool was = CurrentType() == Type::Aeris5_UXC;
        // A new type would close the control, and end what it forces.
        if (g_OduControlPending ? was : any || (open && type == Type::Aeris5 && was))
            type = Type::Aeris5_UXC;
    }
    if (!BecomeType(type))
        return;
    SetMultiLang();
    if (!m_hru)
        SetGraphPreset();
}

void PrtcGen5::DecodeCommandPage(FrameBytes frame, int code, int index)
{
    Crc16Decoder::DecodeCommandPage(frame, code, index);
    switch (code) {
    case kEndOfCycle:
        AskAgain();
        break;
    case kVersions:
        for (int n = 0; n < kMostOdu; ++n)
            g_OduVersion[n] = m_unit[n].version.Eeprom();
        break;
    case kFaultDetection:
        m_fdd.DecodeFddPage(frame);
        break;
    case kOperatingTimes:
        if (index == 100)
            SetODUOpTimeData(frame.From(4));
        else if (index == 101 && SetIDUOpTimeData(frame[4], frame.From(6)))
            g_IduOpTimeCount = LastIdu(frame[5]);
        break;
    case kProductInfo:
        if (SetODUSerialNumberData(frame[3] - 100, frame, frame[3] + 1))
            g_ProductInfoPage = frame[3] + 1;
        break;
    case kInitialMass:
        if (m_class.initialMass)
            m_fdd.DecodeInputMass(frame);
        break;
    default:
        break;
    }
}

void PrtcGen5::DecodePage(FrameBytes frame, int page)
{
    Crc16Decoder::DecodePage(frame, page);
    if (page < 0 || page >= kOduPageEnd)
        return;
    Gen5Unit& unit = m_unit[page / 4];
    switch (page % 4) {
    case 0:
        if (unit.DecodeSummaryPage(frame) && page == 0)
            DecodeModelPage(frame);
        break;
    case 1:
        unit.DecodeStatePage(frame);
        break;
    case 2:
        unit.DecodeSensorPage(frame);
        break;
    default:
        unit.DecodeElectricPage(frame);
    }
}

void PrtcGen5::SetIduAttributeData(const CVFrameParser& packet)
{
    const FrameBytes address = packet.Address2();
    const int last = address[address.size() - 1];
    constexpr int kIduAddress = 100, kHruNetwork = 0x80;
    if (last > kIduAddress) {
        m_idu.SetIduAttributeData(packet);
        m_idu.SetIduSection(last - kIduAddress);
    } else if (m_hru && address[address.size() - 2] == kHruNetwork) {
        m_hru->SetHruAttributeData(packet);
        m_hru->SetHruSection(last + 1);
    }
}

// ---- Items

void PrtcGen5::SetMultiLang()
{
    const unsigned is = VariantOf(CurrentType()), was = std::exchange(m_shown, is);
    PostTargetLabels();
    m_idu.SetIDUMultiLang();
    if (m_hru)
        m_hru->SetHRUMultiLang();
    PostVariantLabels(kOnOff1Table, kOnOff1, is, was);
    PostVariantLabels(kOnOff2Table, kOnOff2, is, was);
    PostVariantLabels(kActuator1Table, kActuator1, is, was);
    PostVariantLabels(kActuator2Table, kActuator2, is, was);
    PostVariantLabels(kSensorTable, kSensors, is, was);
    PostElectricLabels();
    PostVariantLabels(kElectricTable, kPower, is, was);
    PostVariantLabels(kSecondExchangerTable, kSecondExchanger, is, was);
    PostLimitLabels();
    PostEmergencyUnitLabels();
    if (!g_Setup.bIduLink) {
        PostEmergencySystemLabels();
        PostLabels(kAmountTable, kAmounts, 1);
    }
    NoiseBands::PostLabels();
    FaultDetection::PostLabels(m_class.initialMass);
}

void PrtcGen5::SetGraphPreset() const
{
    const unsigned is = VariantOf(CurrentType());
    const char* valves = is & (kKesto | kKestoHr) ? "11040407, 11030605, 42030204, 42040201, 42050202, 31080208"
                         : is == kA ? "11040407, 11030605, 42030204, 42040209, 42050201, 42060202, 31080208"
                                    : "11040407, 11030605, 42030204, 42040209, 42050201, 42060202, 31070208";
    PostGraphPresets({"11010401, 11020405, 41010219, 41020219, 41040209, 41060209",
                      "11010401, 11020405, 41010212, 41020214, 41040207, 41060208",
                      "11030401, 42010207, 42020208, 51050202, 51060205, 51020204", valves, kIduGraph});
}

void PrtcGen5::SetTargetSection() const
{
    std::array<OduTargets, kMostOdu> all;
    for (int n = 0; n < kMostOdu; ++n) {
        const Gen5Unit& o = m_unit[n];
        all[n] = TargetsOf(o, m_cMatch, m_cSensor);
        all[n].liquidPipe = At(m_cSensor.m_aPipe, o.liquidPipe);
        all[n].iduPipes = At(m_cSensor.m_aPipe, o.iduPipes);
    }
    PostTargets(all, OduCount());
}

void PrtcGen5::SetOnOffSection(int unit) const
{
    const View view{m_unit[unit], m_cMatch, m_cSensor, unit};
    PostValues(kOnOff1Table, kOnOff1, VariantOf(CurrentType()), 2 + unit, view);
    PostValues(kOnOff2Table, kOnOff2, VariantOf(CurrentType()), 2 + unit, view);
}

void PrtcGen5::SetActuatorSection(int unit) const
{
    const Gen5Unit& o = m_unit[unit];
    const View view{o, m_cMatch, m_cSensor, unit};
    PostValues(kActuator1Table, kActuator1, VariantOf(CurrentType()), 2 + unit, view);
    PostValues(kActuator2Table, kActuator2, VariantOf(CurrentType()), 2 + unit, view);

    ODU_STATUS& status = g_OduStatus[unit];
    for (int n = 0; n < 2; ++n)
        status.nInjectionEev[n] = o.injectionEev[n];
    status.nMainEev = o.mainEev;
    status.nSubEev = o.subEev;
    status.nFourthEev = o.fourthEev;
}

void PrtcGen5::SetSensorSection(int unit) const
{
    const Gen5Unit& o = m_unit[unit];
    const unsigned is = VariantOf(CurrentType());
    const View view{o, m_cMatch, m_cSensor, unit};
    PostValues(kSensorTable, kSensors, is, 2 + unit, view);
    PostElectric(unit, o.drives);
    PostValues(kElectricTable, kPower, is, 2 + unit, view);
    PostValues(kSecondExchangerTable, kSecondExchanger, is, 2 + unit, view);
}

void PrtcGen5::SetEmergencySection(int unit) const
{
    const Gen5Unit& o = m_unit[unit];
    PostEmergencyRows(unit, o, m_control.confirmed);
    if (g_Setup.bIduLink)
        return;
    PostEmergencySystem(unit, m_control, o.drives);
    PostValues(kAmountTable, kAmounts, 1, 2, m_control);
}

void PrtcGen5::PostCommandPage(FrameBytes frame, int code, int index)
{
    Crc16Decoder::PostCommandPage(frame, code, index);
    if (code == kMainPage || code == kFaultDetection || code == kAll)
        m_fdd.SetFddSection(m_class.testRunCode);
    if (m_class.initialMass && (code == kMainPage || code == kInitialMass || code == kAll))
        m_fdd.SetFddValueRow();
}
