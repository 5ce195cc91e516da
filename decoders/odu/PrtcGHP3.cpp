#include "decoders/odu/PrtcGHP3.h"

#include "decoders/sections/UnitInfo.h"
#include "platform/core/Text.h"
#include "proto/Model.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"

#include <utility>

// Words: low byte first. The codes that are not told here: FrameCodes.h.
//
// Command code 11, versions: 10 bytes for each of three units from byte 5 on
//    1-3    main software, last number first
//    4-6    EEPROM, last number first
//    7      1: the Beta
//    9      extension
//
// Command code 12, the main page of one outdoor unit
//    4      0-1 mode, 2-4 number of the unit with the error, 5-6 range of the starter current, 7 has the hot-water kit
//    5      error
//    6, 7   high pressure target, low pressure target
//    8-10   targets, 0.1 K: superheat, subcooling, superheat of the plate heat exchanger
//   11, 12  stage of the compressors: target, trace
//   20      1, 2 fuel valves, 4 drive key, 5, 6 clutches
//   21      0, 1 heaters of the compressors, 2, 3 their capacity valves, 4 starter, 5 hot-water pump, 6 hot gas
//   22      0 drain heater, 1 engine pump, 2, 3 oil valves, 4 cooling-water pump, 5 4-way valve,
//           6 heater of the oil separator
//   23      2 accumulator, 5 receiver in, 6 receiver out (0 is on)
//   24-35   valves: plate heat exchanger 1 and 2, subcooling, 3-way of that exchanger, 3-way of the engine, main
//   38-40   high pressure, low pressure, suction
//   41-45   discharge 1, 2; oil of compressor 1, 2, of the separator
//   46-49   out of the plate heat exchanger, gas out, subcooling pipe out, liquid pipe
//   51-53   exhaust gas, engine room, outdoor air
//   54, 55  hot-water kit: cooling water in, out
//   57, 58  current of the cooling-water pump, of the starter
//   59, 60  hot-water kit: in, out
//   62      0 oil pressure switch, 7 high pressure switch
//   63      7 oil level
//   64      0 cold district, 6-7 not 0: byte 57 is no reading
//   66      fan target, steps of 10 a minute
//   68, 69  fan 1, fan 2 trace
//   70      fuel, target: 0 LNG, 1 LPG, 2 LPG+A
//   71-74   engine speed target, trace
//   75      cooling water, degrees C, signed
//   76-77   drive map
//   78      air at the control unit, degrees C, signed
//   79      throttle angle
//   80-81   step motor                        Beta:     80-81  duty 1
//   82      0-1 torque limit when both are set          83-84  duty 2
//   84      ignition angle, degrees, signed             85     ignition angle, 0.75 degrees, signed
//   86      fuel
//   87-88   error of the control unit
//
// Command code 13, the fans of one outdoor unit
//    4      alarms: 4 fan 1, 5 fan 2
//    9      DC link, 5 V
//   11      heat sink: the curve of the air from its end
//   12, 13  input current (0.2 A), input voltage (5 V)
//   16, 17  UP current of fan 1, fan 2; 0.1 A
//   20      1 current limit, 2 temperature limit, 7 overload
//   26      version
//
// Indoor-unit line, six pages a unit. "As 40" is byte 40 of the main page, "fan 9" byte 9 of code 13.
//
//   0   2      0-6 as 4, 6 also the kit, 7 oil level    3   2, 3   as 57, 58
//       3      error                                        4      as 62
//       4      fan target                                   5-7    as 8-10
//       6, 7   fan 1, fan 2 trace                           8, 9   Beta: duty 2; with the kit: as 55, 54
//       8, 9   main software, first and second number      10, 11  as 12, 11
//      10, 11  as 6, 7                                     12-17   fan 12, 13, 16, 17, 9, 11
//      13      main software, third number
//      14-16   EEPROM                                   4   2-12   as 71-81
//                                                          13      ignition angle
//   1   2-13   as 24-35                                    14, 15  as 70, 86
//      14-17   as 20-23                                    16-17   as 87-88
//
//   2   2-4    as 40, 38, 39                            5   2-13   counters: GasEngine.cpp
//       5-12   as 41-48                                    14      0-5 1: the Beta, 6-7 as 64
//      14      as 49                                       15, 16  as 60, 59
//      15-17   as 51-53

namespace
{
enum : unsigned { kPlain = 1, kBeta = 2, kHotWater = 4, kAll = 7 };

int GhpType()
{
    const int type = g_Proto.nModelType;
    return type == Type::GHP_III_Beta || type == Type::GHP_III_HW ? type : Type::GHP_III;
}

unsigned Variant()
{
    return GhpType() == Type::GHP_III_Beta ? kBeta : GhpType() == Type::GHP_III_HW ? kHotWater : kPlain;
}

struct GhpTargets : OduTargets {
    Reported<float> gasOut, plateOut;
};
constexpr unsigned kSharedTargets =
    kHighTargetCell | kHighCell | kLowTargetCell | kLowCell | kSuperheatTargetCell | kSuperheatCell | kSubcoolCell;

// What a row may look at.
struct View {
    const Ghp3Unit& o;
    const CRefrigTable& match;
    const CSensorTable& sensor;
};

Cell Air(const View& v, int code)
{
    return F1(v.sensor.m_aAir[code]);
}

// A unit without the kit may stand beside one that has it.
Cell OfKit(const Ghp3Unit& o, Cell cell)
{
    return o.hotWaterKit ? std::move(cell) : Literal("-");
}

Cell Pipe(const View& v, int code)
{
    return F1(v.sensor.m_aPipe[code]);
}

template <int N>
Cell Fan(const Ghp3Unit& o, int speed)
{
    return D(speed * 10, o.fan.alarms >> N & 1 ? kAlert : kNormal);
}

Cell Fuel(int code)
{
    constexpr const char* kFuels[] = {"LNG", "LPG", "LPG+A"};
    return {code < int(std::size(kFuels)) ? kFuels[code] : "-"};
}

// Percent, rounded up: a valve that is open at all shows 1.
Cell Duty(int word)
{
    return D((word * 100 + 0xFFFF) >> 16);
}

Cell WaterCurrent(const View& v)
{
    return v.o.waterCurrentState ? Cell{"-"} : F2(v.sensor.m_dCurrent[v.o.waterCurrent] / 3);
}

Cell StarterCurrent(const View& v)
{
    return F2((v.o.currentRange ? v.sensor.m_dAux6 : v.sensor.m_dCurrent)[v.o.starterCurrent]);
}

Cell Limit(bool holds)
{
    return OduLinkOnly(D(holds ? 2 : 0));
}

constexpr Table kTargetTable{Section::Targets};
constexpr Table kOnOff1Table{Section::OnOff}, kOnOff2Table{Section::OnOff, 2};
constexpr Table kActuator1Table{Section::Actuators}, kActuator2Table{Section::Actuators, 2};
constexpr Table kSensorTable{Section::Sensors}, kEngineTable{Section::Sensors, 2};
constexpr Table kLimit1Table{Section::Limits}, kLimit2Table{Section::Limits, 2};
constexpr int kAmountCode = 302; // where the entry of the refrigerant amount shows the mass

// clang-format off
constexpr Pair<GhpTargets> kTargets[] = {
    {kAll, 1, 3, "TXT_GHP_GAS_SH_TRACE", kKelvin, Of::Each, [](const GhpTargets& t) { return F1(t.Superheat(t.gasOut)); }},
    {kAll, 2, 3, "TXT_PHEX_SH_TRACE",    kKelvin, Of::Each, [](const GhpTargets& t) { return F1(t.Superheat(t.plateOut)); }},
    {kAll, 3, 3, "TXT_COMP_RATIO",       kRatio,  Of::Each, [](const GhpTargets& t) { return F2(t.Ratio()); }},
    {kAll, 4, 1, "TXT_SCSH_TARGETTING",  kKelvin, Of::Each, [](const GhpTargets& t) { return F1(t.subcoolTarget); }},
    {kAll, 4, 3, "TXT_SC_TRACE",         kKelvin, Of::Each, [](const GhpTargets& t) { return F1(t.Subcooling(t.liquidPipe)); }},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<Ghp3Unit> kOnOff1[] = {
    {kAll,      "TXT_ENGINE_STARTER",    kLamp,         [](const Ghp3Unit& o) { return D(o.starter); }},
    {kAll,      "TXT_ENGINE_DRIVEN_KEY", kLamp,         [](const Ghp3Unit& o) { return D(o.driveKey); }},
    {kAll,      "TXT_FUEL_GAS",          Shaded(kLamp), [](const Ghp3Unit& o) { return D(o.fuelValve[0]); }},
    {kAll,      "TXT_CLUTCH",            kLamp,         [](const Ghp3Unit& o) { return D(o.clutch[0]); }},
    {kAll,      "TXT_CAPA_COMP1",        kLamp,         [](const Ghp3Unit& o) { return D(o.capacityValve[0]); }},
    {kAll,      "TXT_COMP1_OIL",         Shaded(kLamp), [](const Ghp3Unit& o) { return D(o.oilValve[0]); }},
    {kAll,      "TXT_RECEIVER_IN",       kLamp,         [](const Ghp3Unit& o) { return D(o.receiverIn); }},
    {kAll,      "TXT_RECEIVER_OUT",      kLamp,         [](const Ghp3Unit& o) { return D(o.receiverOut); }},
    {kAll,      "TXT_ACCUM",             kLamp,         [](const Ghp3Unit& o) { return D(o.accumulator); }},
    {kHotWater, "TXT_GHP_PUMP",          kLamp,         [](const Ghp3Unit& o) { return OfKit(o, D(o.hotWaterPump)); }},
};

constexpr Row<Ghp3Unit> kOnOff2[] = {
    {kAll,  "TXT_4WAY",              kLamp,         [](const Ghp3Unit& o) { return D(o.fourWay); }},
    {kAll,  "TXT_HOTGAS",            kLamp,         [](const Ghp3Unit& o) { return D(o.hotGas); }},
    {kAll,  "TXT_FUEL_GAS2",         Shaded(kLamp), [](const Ghp3Unit& o) { return D(o.fuelValve[1]); }},
    {kAll,  "TXT_CLUTCH2",           kLamp,         [](const Ghp3Unit& o) { return D(o.clutch[1]); }},
    {kAll,  "TXT_CAPA_COMP2",        kLamp,         [](const Ghp3Unit& o) { return D(o.capacityValve[1]); }},
    {kAll,  "TXT_COMP2_OIL",         Shaded(kLamp), [](const Ghp3Unit& o) { return D(o.oilValve[1]); }},
    {kAll,  "TXT_PUMP_COOLINGWATER", kLamp,         [](const Ghp3Unit& o) { return D(o.waterPump); }},
    {kAll,  "TXT_PUMP_ENGINE",       kLamp,         [](const Ghp3Unit& o) { return D(o.enginePump); }},
    {kAll,  "TXT_COMP1_OIL_LEVEL",   Shaded(kLamp), [](const Ghp3Unit& o) { return D(o.oilLevel); }},
    {kBeta, "TXT_GHP_COLD_DISTRICT", kLamp,         [](const Ghp3Unit& o) { return OduLinkOnly(D(o.coldDistrict)); }},
};

constexpr Row<Ghp3Unit> kActuator1[] = {
    {kAll, "TXT_GHP_TARGETTING",  Shaded(kRpm),    [](const Ghp3Unit& o) { return D(o.engine.speedTarget); }},
    {kAll, "TXT_GHP_TRACE",       Shaded(kRpm),    [](const Ghp3Unit& o) { return D(o.engine.speed); }},
    {kAll, "TXT_FAN1_TARGETTING", kRpm,            [](const Ghp3Unit& o) { return Fan<0>(o, o.fan.target); }},
    {kAll, "TXT_FAN1_TRACE",      kRpm,            [](const Ghp3Unit& o) { return Fan<0>(o, o.fan.trace[0]); }},
    {kAll, "TXT_FAN2_TRACE",      kRpm,            [](const Ghp3Unit& o) { return Fan<1>(o, o.fan.trace[1]); }},
};

constexpr Row<Ghp3Unit> kActuator2[] = {
    {kAll, "TXT_MAIN_EEV",        kPulses,         [](const Ghp3Unit& o) { return D(o.mainEev); }},
    {kAll, "TXT_PHX_EEV",         Shaded(kPulses), [](const Ghp3Unit& o) { return D(o.plateEev[0]); }},
    {kAll, "TXT_PHX_EEV2",        Shaded(kPulses), [](const Ghp3Unit& o) { return D(o.plateEev[1]); }},
    {kAll, "TXT_SC_EEV",          kPulses,         [](const Ghp3Unit& o) { return D(o.subcoolEev); }},
    {kAll, "TXT_ENG_3WAY",        Shaded(kPulses), [](const Ghp3Unit& o) { return D(o.engine3Way); }},
    {kAll, "TXT_PHX_3WAY",        Shaded(kPulses), [](const Ghp3Unit& o) { return D(o.plate3Way); }},
};

constexpr Row<View> kSensors[] = {
    {kAll,               "TXT_AIR_TEMP",                    kCelsius,         [](const View& v) { return Air(v, v.o.air); }},
    {kAll,               "TXT_SUCTION_TEMP",                kCelsius,         [](const View& v) { return F1(v.sensor.m_aSuction[v.o.suction]); }},
    {kAll,               "TXT_CONDENSING_TEMP",             Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aHighSatTemp[v.o.high]); }},
    {kAll,               "TXT_EVAPORATING_TEMP",            Shaded(kCelsius), [](const View& v) { return F1(v.match.m_aLowSatTemp[v.o.low]); }},
    {kAll,               "TXT_GHP1_DISCHARGE_TEMP",         kCelsius,         [](const View& v) { return F1(v.sensor.m_aDischarge[v.o.discharge[0]]); }},
    {kAll,               "TXT_GHP2_DISCHARGE_TEMP",         kCelsius,         [](const View& v) { return F1(v.sensor.m_aDischarge[v.o.discharge[1]]); }},
    {kPlain | kHotWater, "TXT_OS_OIL_TEMP",                 Shaded(kCelsius), [](const View& v) { return Air(v, v.o.separatorOil); }},
    {kPlain | kHotWater, "TXT_COMP1_OIL_TEMP",              Shaded(kCelsius), [](const View& v) { return Air(v, v.o.compressorOil[0]); }},
    {kPlain | kHotWater, "TXT_COMP2_OIL_TEMP",              Shaded(kCelsius), [](const View& v) { return Air(v, v.o.compressorOil[1]); }},
    {kAll,               "TXT_SC_PIPE_OUT_TEMP",            kCelsius,         [](const View& v) { return Pipe(v, v.o.subcoolOut); }},
    {kAll,               "TXT_SC_PIPE_LIQUID_PIPE_TEMP",    Shaded(kCelsius), [](const View& v) { return Pipe(v, v.o.liquidPipe); }},
    {kAll,               "TXT_GHP_EXHAUST_GAS_TEMP",        kCelsius,         [](const View& v) { return F2(v.sensor.m_aDischarge[v.o.exhaust]); }},
    {kAll,               "TXT_GHP_ENGINE_ROOM_TEMP",        kCelsius,         [](const View& v) { return F2(v.sensor.m_aAir[v.o.engineRoom]); }},
    {kAll,               "TXT_GHP_PHX_TEMP_OUT",            kCelsius,         [](const View& v) { return Pipe(v, v.o.plateOut); }},
    {kAll,               "TXT_GHP_GAS_TEMP_OUT",            kCelsius,         [](const View& v) { return Pipe(v, v.o.gasOut); }},
    {kHotWater,          "TXT_GHP_CALVIX_COOLINGWATER_IN",  kCelsius,         [](const View& v) { return OfKit(v.o, Air(v, v.o.kitWaterIn)); }},
    {kHotWater,          "TXT_GHP_CALVIX_COOLINGWATER_OUT", kCelsius,         [](const View& v) { return OfKit(v.o, Air(v, v.o.kitWaterOut)); }},
    {kHotWater,          "TXT_GHP_CALVIX_IN",               kCelsius,         [](const View& v) { return OfKit(v.o, Air(v, v.o.kitIn)); }},
    {kHotWater,          "TXT_GHP_CALVIX_OUT",              kCelsius,         [](const View& v) { return OfKit(v.o, Air(v, v.o.kitOut)); }},
};

constexpr Row<View> kEngine[] = {
    {kAll,               "TXT_FAN_INPUT_CT",            kAmperes,         [](const View& v) { return Fifths(v.o.fan.inputCurrent); }},
    {kAll,               "TXT_FAN_INPUT_VT",            kVolts,           [](const View& v) { return Fives(v.o.fan.inputVoltage); }},
    {kAll,               "TXT_FAN1_UP_CURRENT",         Shaded(kAmperes), [](const View& v) { return Tenths(v.o.fan.upCurrent[0]); }},
    {kAll,               "TXT_FAN2_UP_CURRENT",         Shaded(kAmperes), [](const View& v) { return Tenths(v.o.fan.upCurrent[1]); }},
    {kAll,               "TXT_FAN_DC_LINK_VOLTAGE",     Shaded(kVolts),   [](const View& v) { return Fives(v.o.fan.dcLink); }},
    {kAll,               "TXT_FAN_HEATSINK_TEMP",       Shaded(kCelsius), [](const View& v) { return F2(v.sensor.m_aAir[255 - v.o.fan.heatSink]); }},
    {kAll,               "TXT_GHP_REUL_TYPE_TGT",       kText,            [](const View& v) { return Fuel(v.o.engine.fuelTarget); }},
    {kAll,               "TXT_GHP_REUL_TYPE",           kText,            [](const View& v) { return Fuel(v.o.engine.fuel); }},
    {kAll,               "TXT_ECU_DRIVE_MAP",           kWhole,           [](const View& v) { return D(v.o.engine.driveMap); }},
    {kAll,               "TXT_ECU_AIR_TEMP",            kCelsius,         [](const View& v) { return D(v.o.engine.air); }},
    {kAll,               "TXT_GHP_COOLINGWATER_TEMP",   kCelsius,         [](const View& v) { return D(v.o.engine.water); }},
    {kAll,               "TXT_ECU_ETC_ANGLE",           kWhole,           [](const View& v) { return D(v.o.engine.throttle); }},
    {kPlain | kHotWater, "TXT_ECU_STEP_MOTOR",          kWhole,           [](const View& v) { return D(v.o.engine.mixer); }},
    {kPlain | kHotWater, "TXT_ECU_IGNITION_ANGLE",      kWhole,           [](const View& v) { return F2(v.o.engine.ignition); }},
    {kBeta,              "TXT_MAIN_DUTY1",              kWhole,           [](const View& v) { return Duty(v.o.engine.mixer); }},
    {kBeta,              "TXT_MAIN_DUTY2",              kWhole,           [](const View& v) { return Duty(v.o.engine.mixer2); }},
    {kBeta,              "TXT_ECU_IGNITION_ANGLE",      kWhole,           [](const View& v) { return F2(v.o.engine.ignition * kIgnitionStep); }},
    {kAll,               "TXT_ECU_ERROR",               kWhole,           [](const View& v) { return Cell{Format("%.4x", unsigned(v.o.engine.error))}; }},
    {kPlain | kHotWater, "TXT_GHP_COOLINGWATER_CT",     kAmperes,         WaterCurrent},
    {kAll,               "TXT_GHP_STARTER_CT",          kAmperes,         StarterCurrent},
    {kAll,               "TXT_REF_HIGHPRESSURE_SWITCH", kLamp,            [](const View& v) { return D(v.o.highPressureSwitch); }},
    {kAll,               "TXT_OIL_PRESSURE",            kLamp,            [](const View& v) { return D(v.o.oilPressureSwitch); }},
};

constexpr Row<Ghp3Unit> kLimits1[] = {
    {kAll, "TXT_COMP_STAGE",   kStage, [](const Ghp3Unit& o) { return D(o.stage); }},
    {kAll, "TXT_LIMIT_TORQU",  kLamp,  [](const Ghp3Unit& o) { return Limit(o.engine.torqueLimit); }},
};

constexpr Row<Ghp3Unit> kLimits2[] = {
    {kAll, "TXT_FAN_OVERLOAD", kLamp,  [](const Ghp3Unit& o) { return Limit(o.fan.limits.overload); }},
    {kAll, "TXT_FAN_LIMIT_CT", kLamp,  [](const Ghp3Unit& o) { return Limit(o.fan.limits.current); }},
    {kAll, "TXT_LIMIT_TEMP",   kLamp,  [](const Ghp3Unit& o) { return Limit(o.fan.limits.temperature); }},
};
// clang-format on
} // namespace

// ---- Records. Runs of bytes that both links have are read from their own first byte on.

void Ghp3Unit::DecodeState(FrameBytes b)
{
    mode = b.bits(0, 0, 2);
    number = b.bits(0, 2, 3);
    g_GhpCtRange = currentRange = b.bits(0, 5, 2);
    error = b[1];
}

void Ghp3Unit::DecodeSwitches(FrameBytes b)
{
    for (int n = 0; n < 2; ++n) {
        fuelValve[n] = b.bit(0, 1 + n);
        clutch[n] = b.bit(0, 5 + n);
        counters.compressorHeater[n] = b.bit(1, n);
        capacityValve[n] = b.bit(1, 2 + n);
        oilValve[n] = b.bit(2, 2 + n);
    }
    driveKey = b.bit(0, 4);
    starter = b.bit(1, 4);
    hotWaterPump = b.bit(1, 5);
    hotGas = b.bit(1, 6);
    counters.drainHeater = b.bit(2, 0);
    enginePump = b.bit(2, 1);
    waterPump = b.bit(2, 4);
    fourWay = b.bit(2, 5);
    counters.separatorHeater = b.bit(2, 6);
    accumulator = b.bit(3, 2);
    receiverIn = b.bit(3, 5);
    receiverOut = !b.bit(3, 6);
}

void Ghp3Unit::DecodeValves(FrameBytes b)
{
    plateEev[0] = b.u16(0);
    plateEev[1] = b.u16(2);
    subcoolEev = b.u16(4);
    plate3Way = b.u16(6);
    engine3Way = b.u16(8);
    mainEev = b.u16(10);
}

// Bytes 41 to 53 of the main page; the liquid pipe has another place on each link.
void Ghp3Unit::DecodeTemperatures(FrameBytes b)
{
    for (int n = 0; n < 2; ++n) {
        discharge[n] = b[n];
        compressorOil[n] = b[2 + n];
    }
    separatorOil = b[4];
    plateOut = b[5];
    gasOut = b[6];
    subcoolOut = b[7];
    exhaust = b[10];
    engineRoom = b[11];
    air = b[12];
}

void Ghp3Unit::DecodeEngine(FrameBytes b)
{
    engine.speedTarget = b.u16(0);
    engine.speed = b.u16(2);
    engine.water = b.s8(4);
    engine.driveMap = b.u16(5);
    engine.air = b.s8(7);
    engine.throttle = b[8];
    engine.mixer = b.u16(9);
}

void Ghp3Unit::DecodeVersions(FrameBytes b)
{
    version = {{b[3], b[2], b[1]}, {b[6], b[5], b[4]}, b[9]};
    variant = b[7];
}

void Ghp3Unit::DecodeMainPage(FrameBytes b)
{
    mainCame = true;
    DecodeState(b.From(4));
    hotWaterKit = b.bit(4, 7);
    highTarget = b[6];
    lowTarget = b[7];
    superheatTarget = b[8];
    subcoolTarget = b[9];
    plateSuperheatTarget = b[10];
    stageTarget = b[11];
    stage = b[12];
    DecodeSwitches(b.From(20));
    DecodeValves(b.From(24));
    high = b[38];
    low = b[39];
    suction = b[40];
    DecodeTemperatures(b.From(41));
    liquidPipe = b[49];
    kitWaterIn = b[54];
    kitWaterOut = b[55];
    waterCurrent = b[57];
    starterCurrent = b[58];
    kitIn = b[59];
    kitOut = b[60];
    oilPressureSwitch = b.bit(62, 0);
    highPressureSwitch = b.bit(62, 7);
    oilLevel = b.bit(63, 7);
    coldDistrict = b.bit(64, 0);
    waterCurrentState = b.bits(64, 6, 2);
    fan.target = b[66];
    fan.trace[0] = b[68];
    fan.trace[1] = b[69];
    engine.fuelTarget = b[70];
    DecodeEngine(b.From(71));
    engine.torqueLimit = b.bits(82, 0, 2) == 3;
    engine.mixer2 = b.u16(83);
    engine.ignition = b.s8(GhpType() == Type::GHP_III_Beta ? 85 : 84);
    engine.fuel = b[86];
    engine.error = b.u16(87);
}

void Ghp3Unit::DecodeFanPage(FrameBytes b)
{
    fan.alarms = b.bits(4, 4, 2);
    fan.dcLink = b[9];
    fan.heatSink = b[11];
    fan.inputCurrent = b[12];
    fan.inputVoltage = b[13];
    fan.upCurrent[0] = b[16];
    fan.upCurrent[1] = b[17];
    fan.limits.current = b.bit(20, 1);
    fan.limits.temperature = b.bit(20, 2);
    fan.limits.overload = b.bit(20, 7);
    fan.version = b[26];
}

void Ghp3Unit::DecodeSummaryPage(FrameBytes b)
{
    DecodeState(b.From(2));
    hotWaterKit = b.bit(2, 6);
    oilLevel = b.bit(2, 7);
    fan.target = b[4];
    fan.trace[0] = b[6];
    fan.trace[1] = b[7];
    highTarget = b[10];
    lowTarget = b[11];
    version = {{b[8], b[9], b[13]}, {b[14], b[15], b[16]}, version.extension};
}

void Ghp3Unit::DecodeCurrentPage(FrameBytes b)
{
    waterCurrent = b[2];
    starterCurrent = b[3];
    oilPressureSwitch = b.bit(4, 0);
    highPressureSwitch = b.bit(4, 7);
    superheatTarget = b[5];
    subcoolTarget = b[6];
    plateSuperheatTarget = b[7];
    // The type decides which of these is shown. It may be told only later in the cycle.
    engine.mixer2 = b.u16(8);
    kitWaterOut = b[8];
    kitWaterIn = b[9];
    stage = b[10];
    stageTarget = b[11];
    fan.inputCurrent = b[12];
    fan.inputVoltage = b[13];
    fan.upCurrent[0] = b[14];
    fan.upCurrent[1] = b[15];
    fan.dcLink = b[16];
    fan.heatSink = b[17];
}

void Ghp3Unit::DecodeLinePage(FrameBytes b, int kind)
{
    switch (kind) {
    case 0:
        DecodeSummaryPage(b);
        break;
    case 1:
        DecodeValves(b.From(2));
        DecodeSwitches(b.From(14));
        break;
    case 2:
        suction = b[2];
        high = b[3];
        low = b[4];
        DecodeTemperatures(b.From(5));
        liquidPipe = b[14];
        break;
    case 3:
        DecodeCurrentPage(b);
        break;
    case 4:
        DecodeEngine(b.From(2));
        engine.ignition = b.s8(13);
        engine.fuelTarget = b[14];
        engine.fuel = b[15];
        engine.error = b.u16(16);
        break;
    default:
        counters.Decode(b.From(2));
        variant = b.bits(14, 0, 6);
        waterCurrentState = b.bits(14, 6, 2);
        kitOut = b[15];
        kitIn = b[16];
    }
}

// ---- Pages

PrtcGHP3::PrtcGHP3()
{
    m_cSensor.BuildGhp();
    SetMultiLang();
    SetGraphPreset();
    ChooseRefrigerant(m_cMatch, "PrtcGHP3");
}

// The master may correct the engineer's choice of the type. One that has no mark of a variant is a plain one, but each
// mark stands on another page.
void PrtcGHP3::FollowMarks()
{
    const int was = GhpType();
    const bool plain = was == Type::GHP_III_HW ? m_hotWater.Is(false) : m_beta.Is(false);
    if (!BecomeType(m_hotWater.Is(true) ? Type::GHP_III_HW
                    : m_beta.Is(true)   ? Type::GHP_III_Beta
                    : plain             ? Type::GHP_III
                                        : was))
        return;
    SetMultiLang();
}

void PrtcGHP3::DecodeVersionPage(FrameBytes frame)
{
    for (int n = 0; n < kMostUnits; ++n)
        m_unit[n].DecodeVersions(frame.From(5 + 10 * n));
    for (int n = 0; n < kMostOdu; ++n)
        g_OduVersion[n] = m_unit[n].version.Eeprom();
    if (frame.Any(5, 10))
        m_beta.Hear(m_unit[0].variant == 1);
    FollowMarks();
}

void PrtcGHP3::DecodeUnitPage(FrameBytes frame, int code, int unit)
{
    Ghp3Unit& o = m_unit[unit];
    if (code == kMainPage) {
        const bool hotWater = frame.bit(4, 7);
        if (unit == 0 && (hotWater || frame.Any(5, frame.size() - 7))) // at first it knows only its mode
            m_hotWater.Hear(hotWater);
        FollowMarks(); // the type decides how the page is read
        o.DecodeMainPage(frame);
    } else if (code == kDrives) {
        o.DecodeFanPage(frame);
    } else if (code == kEngineCounters) {
        o.counters.Decode(frame.From(4));
    } else if (code >= kFirstEcuPage && code < kLastEcuPage) {
        o.ecu.Decode(frame, EngineControlUnit::Page(code - kFirstEcuPage));
    }
}

void PrtcGHP3::DecodeCommandPage(FrameBytes frame, int code, int index)
{
    CommandCodeDecoder::DecodeCommandPage(frame, code, index);
    switch (code) {
    case kVersions:
        DecodeVersionPage(frame);
        break;
    case kEndOfCycle:
        m_emergency.Decode(frame);
        break;
    case kFaultDetection:
        m_fdd.DecodeFddPage(frame);
        break;
    case kInitialMass:
        m_fdd.DecodeInputMass(frame);
        break;
    case kEngineInfo:
        if (SetODUSerialNumberData(frame[3] - 100, frame, frame[3] + 1))
            g_ProductInfoPage = frame[3] + 1;
        break;
    default:
        if (index >= 0 && index < kMostOdu)
            DecodeUnitPage(frame, code, index);
    }
}

void PrtcGHP3::DecodePage(FrameBytes frame, int page)
{
    if (page < 0 || page >= kMostUnits * kLinePages) {
        CommandCodeDecoder::DecodePage(frame, page);
        return;
    }
    const int unit = page / kLinePages, kind = page % kLinePages;
    m_unit[unit].DecodeLinePage(frame, kind);
    if (unit == 0 && frame.Any(2, 16)) {
        if (kind == 0)
            m_hotWater.Hear(frame.bit(2, 6));
        else if (kind == kLinePages - 1)
            m_beta.Hear(m_unit[0].variant == 1);
    }
    FollowMarks();
}

// ---- Items

void PrtcGHP3::SetMultiLang()
{
    const unsigned is = Variant(), was = std::exchange(m_shown, is);
    PostTargetLabels(kSharedTargets);
    PostVariantPairLabels(kTargetTable, kTargets, is, was);
    m_idu.SetIDUMultiLang();
    PostVariantLabels(kOnOff1Table, kOnOff1, is, was);
    PostVariantLabels(kOnOff2Table, kOnOff2, is, was);
    PostVariantLabels(kActuator1Table, kActuator1, is, was);
    PostVariantLabels(kActuator2Table, kActuator2, is, was);
    PostVariantLabels(kSensorTable, kSensors, is, was);
    PostVariantLabels(kEngineTable, kEngine, is, was);
    PostVariantLabels(kLimit1Table, kLimits1, is, was);
    PostVariantLabels(kLimit2Table, kLimits2, is, was);
    GhpEmergency::PostLabels();
    EngineCounters::PostLabels();
    EngineControlUnit::PostLabels();
    NoiseBands::PostLabels();
    FaultDetection::PostLabels(true);
}

void PrtcGHP3::SetGraphPreset()
{
    PostGraphPresets({"11010401, 11020405, 41020209, 41040209, 41050209, 81010209",
                      "11010401, 11020405, 41020202, 41040207, 41050208, 81010209",
                      "11030401, 42010207, 42020207, 42030208, 51050202, 51060205, 51020204",
                      "11040407, 11030605, 42040204, 42050201, 42060202", kIduGraph});
}

void PrtcGHP3::PostCommandPage(FrameBytes frame, int code, int index)
{
    switch (code) {
    case kVersions:
        SetModelSection();
        break;
    case kMainPage:
        if (HasOdu(index)) {
            SetTargetSection();
            SetOnOffSection(index);
            SetActuatorSection(index);
        }
        break;
    case kDrives:
        if (HasOdu(index)) {
            SetSensorSection(index);
            SetLimitSection(index);
            m_unit[index].counters.Post(index, false);
        }
        break;
    case kEndOfCycle:
    case kEmergency:
        SetModelSection();
        for (int n = 0; n < OduCount(); ++n)
            if (n == 0 || m_unit[n].mainCame) // the table has superheats of the main page
                SetEmergencySection(n);
        break;
    case kFaultDetection:
        m_fdd.SetFddSection(kAmountCode);
        break;
    case kInitialMass:
        m_fdd.SetFddValueRow();
        break;
    case kEngineCounters:
        if (HasOdu(index))
            m_unit[index].counters.Post(index, true);
        break;
    case kAll:
        SetTargetSection();
        for (int n = 0; n < OduCount(); ++n) {
            SetUnitSections(n);
            m_unit[n].counters.Post(n, true);
            m_unit[n].ecu.Post(n);
        }
        SetModelSection();
        m_fdd.SetFddSection(kAmountCode);
        m_fdd.SetFddValueRow();
        break;
    default:
        if (code >= kFirstEcuPage && code < kLastEcuPage && HasOdu(index))
            m_unit[index].ecu.Post(index, EngineControlUnit::Page(code - kFirstEcuPage));
    }
    CommandCodeDecoder::PostCommandPage(frame, code, index);
}

void PrtcGHP3::PostLinePage(int page)
{
    if (page == kAll) {
        SetTargetSection();
        for (int n = 0; n < OduCount(); ++n)
            SetUnitSections(n);
        SetModelSection();
    } else if (const int unit = page / kLinePages; page >= 0 && unit < kMostUnits && HasOdu(unit)) {
        SetTargetSection();
        SetUnitSections(unit);
        if (unit == 0)
            SetModelSection();
        else
            SetErrorLine();
        m_unit[unit].counters.Post(unit, m_unit[unit].counters.come);
    }
    CommandCodeDecoder::PostLinePage(page);
}

void PrtcGHP3::SetTargetSection() const
{
    const auto& pipe = m_cSensor.m_aPipe;
    std::array<OduTargets, kMostOdu> shared;
    std::array<GhpTargets, kMostOdu> own;
    for (int n = 0; n < kMostOdu; ++n) {
        const Ghp3Unit& o = m_unit[n];
        OduTargets& t = shared[n] = TargetsOf(o, m_cMatch, m_cSensor);
        t.liquidPipe = At(pipe, o.liquidPipe);
        own[n] = {t, At(pipe, o.gasOut), At(pipe, o.plateOut)};
    }
    PostTargets(shared, OduCount(), kSharedTargets);
    PostPairs(kTargetTable, kTargets, Variant(), std::span<const GhpTargets>(own), OduCount());
}

void PrtcGHP3::SetOnOffSection(int unit) const
{
    PostValues(kOnOff1Table, kOnOff1, Variant(), 2 + unit, m_unit[unit]);
    PostValues(kOnOff2Table, kOnOff2, Variant(), 2 + unit, m_unit[unit]);
}

void PrtcGHP3::SetActuatorSection(int unit) const
{
    const Ghp3Unit& o = m_unit[unit];
    PostValues(kActuator1Table, kActuator1, Variant(), 2 + unit, o);
    PostValues(kActuator2Table, kActuator2, Variant(), 2 + unit, o);

    ODU_STATUS& status = g_OduStatus[unit];
    for (int n = 0; n < 2; ++n)
        status.nFan[n] = Times(o.fan.trace[n], 10).Or(-1);
    status.nMainEev = o.mainEev;
    status.nSubcoolEev = o.subcoolEev;
    status.nMode = o.mode; // now: the lines of the indoor units, which come next, ask for it
}

void PrtcGHP3::SetSensorSection(int unit) const
{
    const View view{m_unit[unit], m_cMatch, m_cSensor};
    PostValues(kSensorTable, kSensors, Variant(), 2 + unit, view);
    PostValues(kEngineTable, kEngine, Variant(), 2 + unit, view);
    SetStatusPressures(unit, m_cMatch, view.o.high, view.o.low);
}

void PrtcGHP3::SetLimitSection(int unit) const
{
    PostValues(kLimit1Table, kLimits1, Variant(), 2 + unit, m_unit[unit]);
    PostValues(kLimit2Table, kLimits2, Variant(), 2 + unit, m_unit[unit]);
}

void PrtcGHP3::SetEmergencySection(int unit) const
{
    const Ghp3Unit& o = m_unit[unit];
    auto superheat = [&](int n) {
        return Derive([&] { return m_cSensor.m_aDischarge[o.discharge[n]] - m_cMatch.m_aHighSatTemp[o.high]; });
    };
    m_emergency.Post(unit, {{superheat(0), superheat(1)}, o.plateSuperheatTarget, o.stageTarget});
}

void PrtcGHP3::SetUnitSections(int unit) const
{
    SetOnOffSection(unit);
    SetActuatorSection(unit);
    SetSensorSection(unit);
    SetLimitSection(unit);
    SetEmergencySection(unit);
}

void PrtcGHP3::SetModelSection()
{
    if (!HasOdu(0))
        return;
    auto postAll = [&](ModelLine line, auto cellOf) {
        PostVersionLine(line, [&](int n) { return cellOf(m_unit[n]).text; });
    };

    PostModelLine(kModeLine, D(m_unit[0].mode));
    SetErrorLine();
    PostModelLine(kNameLine, Literal(GetModelType(GhpType()).model));
    postAll(kMainVersionLine, [](const Ghp3Unit& o) { return Cell{o.version.Main(1)}; });
    postAll(kExtensionLine, [](const Ghp3Unit& o) { return OduLinkOnly(D(o.version.extension)); });
    postAll(kEepromLine, [](const Ghp3Unit& o) { return Cell{o.version.Eeprom()}; });
    postAll(kInverterVersionLine, [](const Ghp3Unit&) { return Cell{"-"}; });
    postAll(kFanVersionLine, [](const Ghp3Unit& o) { return OduLinkOnly(D(o.fan.version)); });
}

void PrtcGHP3::SetErrorLine()
{
    PostErrors([this](int n) -> Ghp3Unit& { return m_unit[n]; });
}
