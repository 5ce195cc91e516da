#include "decoders/odu/PrtcGHP2.h"

#include "platform/core/Text.h"
#include "proto/SystemState.h"

// Page of an outdoor unit. Words have their high byte first.
//    3      0-1 mode, 2-4 number of the unit, 5-6 range of the starter's current sensor
//    4      error
//    6-9    targets: high pressure, low pressure, superheat, subcooling
//   10-13   high pressure, low pressure, discharge, suction
//   14-16   oil: separator, compressor 1, 2
//   17, 18  subcooling pipe out, liquid pipe
//   20-22   exhaust gas, outdoor air, engine room
//   25, 26  hot-water kit out, in
//   28, 29  currents: cooling water, starter
//   30      0 oil pressure, 1 oil level of compressor 1, 3 of the engine, 5 float of the cooling water, 6 high pressure
//   32      0 key, 1 starter, 2, 3 fuel gas, 4, 5 capacity valves, 6, 7 clutches
//   33      0 4-way valve, 1, 2 oil valves, 3 accumulator (0 is on), 4 hot gas, 5 low-pressure bypass
//   34      pumps: 0 engine, 1 cooling water, 2 GHP; heaters: 3, 4 compressors, 5 drain, 6 oil separator
//   37-42   valves, 8 pulses: 3-way of engine and plate exchanger, main, sub, subcooling, 3-way of the hot water
//   43      fan target, in steps of 10 a minute
//   45      alarms: 4 fan 1, 5 fan 2
//   46, 47  fan traces
//   48-53   fans: DC link (5 V), heat sink, input current (0.2 A), input voltage (5 V), UP currents (0.1 A)
//   54      limits: 0 and 7 overload, 1 current, 2 temperature, 3 voltage
//   55, 56  compressor stage: target, trace
//   57-72   engine: speed target, trace (words), cooling water (signed), MAP voltage (word), air (signed), throttle,
//           step motor (word), actuator, load, ignition angle, a byte that is not shown, number of the map
//   73-74   errors of the engine's control unit, low byte first
//   75-96   eleven counters, words: the first rows of kEmergency
//
// The indoor-unit line has five pages a unit; after the dash the places that the values have above.
//   first    2 - 3;  3, 4 - 55, 56;  5 - 43;  7, 8 - 46, 47;  10, 11 - 6, 7;  13, 14 main software
//   second   2-5 and 17 the switches: DecodeLineSwitches;  6 - 4;  7, 8 - 8, 9;  9-14 - 39, 40, 41, 38, 37, 42;
//            15, 16 - 28, 29
//   third    2-14 - 12, 10, 11, 13, 14, 15, 16, 17, 22, 25, 20, 21, 18;  17 - 26
//   fourth   2 - 45;  3 - 54 without bit 0;  4-9 - 50, 51, 52, 53, 48, 49;  12-15 - 75-78;  16, 17 - 74, 73
//   fifth    2-17 - 57-72
//
// Miscellaneous page: the rows of kMisc.

namespace
{
using View = UnitView<Ghp2Unit>;

// alarms: of which fans, a bit each.
Cell Fan(const View& v, int speed, int alarms)
{
    return D(speed * 10, ActuatorColour(v.o.fanAlarms & alarms, 0));
}

Cell StarterCurrent(const View& v)
{
    return F2((v.o.ctRange ? v.sensor.m_dAux6 : v.sensor.m_dCurrent)[v.o.starterCurrent]);
}

template <int N>
Cell Counter(const View& v)
{
    constexpr int kOnTheLine = 2;
    return N < kOnTheLine ? D(v.o.counter[N]) : OduLinkOnly(D(v.o.counter[N]));
}

template <int N>
Cell EcuFlag(const View& v)
{
    return OduLinkOnly(D(v.o.ecuError >> N & 1));
}

constexpr unsigned kSharedTargets = kAllTargetCells & ~kIduPipesCell;

// clang-format off
constexpr Pair<Ghp2Unit> kHours[] = {
    {1, 1, 3, "TXT_ENGINE_DRIVEN_TIME",     kWhole, Of::First, [](const Ghp2Unit& o) { return D(o.counter[0]); }},
    {1, 4, 3, "TXT_ENGINE_OIL_CHANGE_TIME", kWhole, Of::First, [](const Ghp2Unit& o) { return D(o.counter[1]); }},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOff1[] = {
    {1, "TXT_ENGINE_STARTER",    kLamp,         [](const View& v) { return D(v.o.starter); }},
    {1, "TXT_ENGINE_DRIVEN_KEY", kLamp,         [](const View& v) { return D(v.o.key); }},
    {1, "TXT_FUEL_GAS",          Shaded(kLamp), [](const View& v) { return D(v.o.fuelGas[0]); }},
    {1, "TXT_FUEL_GAS2",         Shaded(kLamp), [](const View& v) { return D(v.o.fuelGas[1]); }},
    {1, "TXT_CLUTCH",            kLamp,         [](const View& v) { return D(v.o.clutch[0]); }},
    {1, "TXT_CAPA_COMP1",        kLamp,         [](const View& v) { return D(v.o.capacityValve[0]); }},
    {1, "TXT_COMP1_OIL",         Shaded(kLamp), [](const View& v) { return D(v.o.oilValve[0]); }},
    {1, "TXT_CLUTCH2",           kLamp,         [](const View& v) { return D(v.o.clutch[1]); }},
    {1, "TXT_CAPA_COMP2",        kLamp,         [](const View& v) { return D(v.o.capacityValve[1]); }},
    {1, "TXT_COMP2_OIL",         Shaded(kLamp), [](const View& v) { return D(v.o.oilValve[1]); }},
};

constexpr Row<View> kOnOff2[] = {
    {1, "TXT_4WAY",                    kLamp,         [](const View& v) { return D(v.o.fourWay); }},
    {1, "TXT_HOTGAS",                  kLamp,         [](const View& v) { return D(v.o.hotGas); }},
    {1, "TXT_ACCUM",                   kLamp,         [](const View& v) { return D(v.o.accumulator); }},
    {1, "TXT_LP_BYPASS",               kLamp,         [](const View& v) { return D(v.o.lowBypass); }},
    {1, "TXT_PUMP_ENGINE",             kLamp,         [](const View& v) { return D(v.o.enginePump); }},
    {1, "TXT_ENG_OIL_LEVEL",           Shaded(kLamp), [](const View& v) { return D(v.o.engineOilLevel); }},
    {1, "TXT_PUMP_COOLINGWATER",       kLamp,         [](const View& v) { return D(v.o.waterPump); }},
    {1, "TXT_OIL_FLOTER_COOLINGWATER", Shaded(kLamp), [](const View& v) { return D(v.o.waterFloat); }},
    {1, "TXT_OIL_PRESSURE",            Shaded(kLamp), [](const View& v) { return D(v.o.oilPressure); }},
    {1, "TXT_REF_HIGHPRESSURE_SWITCH", kLamp,         [](const View& v) { return D(v.o.pressureSwitch); }},
};

constexpr Row<View> kActuator1[] = {
    {1, "TXT_GHP_TARGETTING",  Shaded(kRpm),    [](const View& v) { return D(v.o.engine.target); }},
    {1, "TXT_GHP_TRACE",       Shaded(kRpm),    [](const View& v) { return D(v.o.engine.trace); }},
    {1, "TXT_FAN1_TARGETTING", kRpm,            [](const View& v) { return Fan(v, v.o.fanTarget, 1); }},
    {1, "TXT_FAN1_TRACE",      kRpm,            [](const View& v) { return Fan(v, v.o.fanTrace[0], 1); }},
    {1, "TXT_FAN2_TRACE",      kRpm,            [](const View& v) { return Fan(v, v.o.fanTrace[1], 2); }},
    {1, "TXT_MAIN_EEV",        Shaded(kPulses), [](const View& v) { return D(v.o.mainEev * 8); }},
    {1, "TXT_SUB_EEV",         Shaded(kPulses), [](const View& v) { return D(v.o.subEev * 8); }},
};

constexpr Row<View> kActuator2[] = {
    {1, "TXT_SC_EEV",          kPulses,         [](const View& v) { return D(v.o.subcoolEev * 8); }},
    {1, "TXT_ENG_3WAY",        Shaded(kPulses), [](const View& v) { return D(v.o.engineValve * 8); }},
    {1, "TXT_PHX_3WAY",        Shaded(kPulses), [](const View& v) { return D(v.o.plateValve * 8); }},
    {1, "TXT_COMP_STAGE",      kStage,          [](const View& v) { return D(v.o.stage); }},
    {1, "TXT_HW_3WAY",         kPulses,         [](const View& v) { return D(v.o.hotWaterValve * 8); }},
    {1, "TXT_GHP_PUMP",        kLamp,           [](const View& v) { return D(v.o.ghpPump); }},
    {1, "TXT_COMP1_OIL_LEVEL", kLamp,           [](const View& v) { return D(v.o.oilLevel); }},
};

constexpr Row<View> kSensors[] = {
    {1, "TXT_AIR_TEMP",                 kCelsius,         [](const View& v) { return v.Air(v.o.air); }},
    {1, "TXT_SUCTION_TEMP",             kCelsius,         [](const View& v) { return v.Suction(); }},
    {1, "TXT_CONDENSING_TEMP",          Shaded(kCelsius), [](const View& v) { return v.Condensing(); }},
    {1, "TXT_EVAPORATING_TEMP",         Shaded(kCelsius), [](const View& v) { return v.Evaporating(); }},
    {1, "TXT_GHP1_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return v.Discharge(v.o.discharge); }},
    {1, "TXT_OS_OIL_TEMP",              Shaded(kCelsius), [](const View& v) { return v.Air(v.o.separatorOil); }},
    {1, "TXT_COMP1_OIL_TEMP",           Shaded(kCelsius), [](const View& v) { return v.Air(v.o.compressorOil[0]); }},
    {1, "TXT_COMP2_OIL_TEMP",           Shaded(kCelsius), [](const View& v) { return v.Air(v.o.compressorOil[1]); }},
    {1, "TXT_SC_PIPE_OUT_TEMP",         kCelsius,         [](const View& v) { return v.Pipe(v.o.subcoolOut); }},
    {1, "TXT_SC_PIPE_LIQUID_PIPE_TEMP", Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.liquidPipe); }},
    {1, "TXT_FAN_HEATSINK_TEMP",        kCelsius,         [](const View& v) { return F2(v.sensor.m_aAir[255 - v.o.heatSink]); }},
    {1, "TXT_GHP_COOLINGWATER_TEMP",    kCelsius,         [](const View& v) { return D(v.o.engine.water); }},
    {1, "TXT_GHP_EXHAUST_GAS_TEMP",     kCelsius,         [](const View& v) { return F2(v.sensor.m_aDischarge[v.o.exhaust]); }},
    {1, "TXT_GHP_ENGINE_ROOM_TEMP",     kCelsius,         [](const View& v) { return F2(v.sensor.m_aAir[v.o.engineRoom]); }},
    {1, "TXT_GHP_COOLINGWATER_CT",      kAmperes,         [](const View& v) { return F2(v.sensor.m_dCurrent[v.o.waterCurrent] / 3); }},
    {1, "TXT_GHP_STARTER_CT",           kAmperes,         StarterCurrent},
};

constexpr Row<View> kElectric[] = {
    {1, "TXT_FAN_INPUT_CT",        kAmperes,         [](const View& v) { return F1(v.o.fanInputCurrent / 5.0); }},
    {1, "TXT_FAN_INPUT_VT",        kVolts,           [](const View& v) { return D(v.o.fanInputVoltage * 5); }},
    {1, "TXT_FAN1_UP_CURRENT",     Shaded(kAmperes), [](const View& v) { return F1(v.o.fanCurrent[0] / 10.0); }},
    {1, "TXT_FAN2_UP_CURRENT",     Shaded(kAmperes), [](const View& v) { return F1(v.o.fanCurrent[1] / 10.0); }},
    {1, "TXT_FAN_DC_LINK_VOLTAGE", Shaded(kVolts),   [](const View& v) { return D(v.o.fanDcLink * 5); }},
    {1, "TXT_ECU_MAP_VT",          kVolts,           [](const View& v) { return D(v.o.engine.mapVoltage); }},
    {1, "TXT_ECU_MAP_NO",          kWhole,           [](const View& v) { return D(v.o.engine.map); }},
    {1, "TXT_ECU_AIR_TEMP",        kCelsius,         [](const View& v) { return D(v.o.engine.air); }},
    {1, "TXT_ECU_ETC_ANGLE",       kWhole,           [](const View& v) { return D(v.o.engine.throttle); }},
    {1, "TXT_ECU_STEP_MOTOR",      kWhole,           [](const View& v) { return D(v.o.engine.stepMotor); }},
    {1, "TXT_ECU_ACTUATOR",        kWhole,           [](const View& v) { return D(v.o.engine.actuator); }},
    {1, "TXT_ECU_ENGINE_LOAD",     kWhole,           [](const View& v) { return D(v.o.engine.load); }},
    {1, "TXT_ECU_IGNITION_ANGLE",  kWhole,           [](const View& v) { return D(v.o.engine.ignition); }},
    {1, "TXT_ECU_ERROR",           kWhole,           [](const View& v) { return Cell{Format("%x", unsigned(v.o.ecuError))}; }},
    {1, "TXT_GHP_CALVIX_IN",       kCelsius,         [](const View& v) { return v.Pipe(v.o.hotWaterIn); }},
    {1, "TXT_GHP_CALVIX_OUT",      kCelsius,         [](const View& v) { return v.Pipe(v.o.hotWaterOut); }},
};

constexpr Row<View> kEmergency[] = {
    {1, "TXT_GHP_ENGINE_DRIVEN_TIME",              kWhole, Counter<0>},
    {1, "TXT_GHP_OIL_CHANGE_TIME",                 kWhole, Counter<1>},
    {1, "TXT_GHP_COMP_DRIVEN_TIME",                kWhole, Counter<2>},
    {1, "TXT_GHP_COMP2_DRIVEN_TIME",               kWhole, Counter<3>},
    {1, "TXT_GHP_COOLINGWATER_PUMP_DRIVEN_TIME",   kWhole, Counter<4>},
    {1, "TXT_GHP_ENGINE_OIL_DRIVEN_TIME",          kWhole, Counter<5>},
    {1, "TXT_ENGINE_STARTING_NUMBER",              kWhole, Counter<6>},
    {1, "TXT_GHP_COMP_DRIVEN_NUMBER",              kWhole, Counter<7>},
    {1, "TXT_GHP_COMP2_DRIVEN_NUMBER",             kWhole, Counter<8>},
    {1, "TXT_GHP_COOLINGWATER_PUMP_DRIVEN_NUMBER", kWhole, Counter<9>},
    {1, "TXT_GHP_ENGINE_OIL_DRIVEN_NUMBER",        kWhole, Counter<10>},
    {1, "TXT_DRAIN_HEATER",                        kLamp,  [](const View& v) { return D(v.o.drainHeater); }},
    {1, "TXT_OS_HEATER",                           kLamp,  [](const View& v) { return D(v.o.separatorHeater); }},
    {1, "TXT_COMP1_HEATER",                        kLamp,  [](const View& v) { return D(v.o.heater[0]); }},
    {1, "TXT_COMP2_HEATER",                        kLamp,  [](const View& v) { return D(v.o.heater[1]); }},
    {1, "TXT_ECU_ERROR_CompStageFlag2",            kLamp,  EcuFlag<15>},
    {1, "TXT_ECU_ERROR_CompStageFlag",             kLamp,  EcuFlag<14>},
    {1, "TXT_ECU_ERROR_TDC_SensorError",           kFault, EcuFlag<13>},
    {1, "TXT_ECU_ERROR_CPS_SensorError",           kFault, EcuFlag<12>},
    {1, "TXT_ECU_ERROR_Air_Sensor",                kFault, EcuFlag<11>},
    {1, "TXT_ECU_ERROR_Map_Sensor",                kFault, EcuFlag<10>},
    {1, "TXT_ECU_ERROR_ETCpositionSensor",         kFault, EcuFlag<9>},
    {1, "TXT_ECU_ERROR_Water_Sensor",              kFault, EcuFlag<8>},
    {1, "TXT_ECU_ERROR_RPM",                       kFault, EcuFlag<7>},
    {1, "TXT_ECU_ERROR_CWTempHigh",                kFault, EcuFlag<6>},
    {1, "TXT_ECU_ERROR_Oil_SW_onDriven",           kFault, EcuFlag<5>},
    {1, "TXT_ECU_ERROR_Oil_SW_onStop",             kFault, EcuFlag<4>},
    {1, "TXT_ECU_ERROR_CWTemplow",                 kFault, EcuFlag<3>},
    {1, "TXT_ECU_ERROR_EngineHighRPM",             kFault, EcuFlag<2>},
    {1, "TXT_ECU_ERROR_EngineLowRPM",              kFault, EcuFlag<1>},
    {1, "TXT_ECU_ERROR_Cranking",                  kFault, EcuFlag<0>},
    {1, "TXT_COMP_STAGE_TGT",                      kStage, [](const View& v) { return D(v.o.stageTarget); }},
};

constexpr Row<FrameBytes> kMisc[] = {
    {1, "TXT_EMERGENCY_STEP_COMP_CONTROL",       kWhole,            MiscByte<3>},
    {1, "TXT_EMERGENCY_STEP_FAN_CONTROL",        kWhole,            MiscByte<4>},
    {1, "TXT_EMERGENCY_STEP_EEV_CONTROL",        kWhole,            MiscByte<5>},
    {1, "TXT_EMERGENCY_STEP_SCEEV_CONTROL",      kWhole,            MiscByte<6>},
    {1, "TXT_EMERGENCY_CHANGE_4WAY",             kLamp,             MiscBit<7, 3>},
    {1, "TXT_EMERGENCY_TEMP_DISCHARGE_COMP_TGT", kCelsius,          MiscByte<8>},
    {1, "TXT_EMERGENCY_LOW_PRESS_SLOPE",         kStage.As(kWhole), MiscSigned<9>},
    {1, "TXT_EMERGENCY_COMP1_STOP_COND",         kWhole,            MiscByte<11>},
    {1, "TXT_EMERGENCY_COMP2_STOP_COND",         kWhole,            MiscByte<12>},
};

constexpr PlacedRows<View> kTables[] = {
    {{Section::OnOff}, kOnOff1}, {{Section::OnOff, 2}, kOnOff2}, {{Section::Actuators}, kActuator1},
    {{Section::Actuators, 2}, kActuator2}, {{Section::Sensors}, kSensors}, {{Section::Sensors, 2}, kElectric},
    {{Group::Emergency}, kEmergency},
};
// clang-format on

// Bytes that follow each other, from this place on.
void Read(FrameBytes b, int place, std::initializer_list<Reported<int>*> fields)
{
    for (Reported<int>* field : fields)
        *field = b[place++];
}
} // namespace

// ---- Records

void Ghp2Unit::Engine::Decode(FrameBytes b)
{
    target = b.u16be(0);
    trace = b.u16be(2);
    water = b.s8(4);
    mapVoltage = b.u16be(5);
    air = b.s8(7);
    throttle = b[8];
    stepMotor = b.u16be(9);
    actuator = b[11];
    load = b[12];
    ignition = b[13];
    map = b[15];
}

void Ghp2Unit::DecodeUnitPage(FrameBytes b)
{
    DecodeMode(b[3]);
    ctRange = b.bits(3, 5, 2);
    error = b[4];
    Read(b, 6, {&highTarget, &lowTarget, &superheatTarget, &subcoolTarget, &high, &low, &discharge, &suction});
    Read(b, 14, {&separatorOil, &compressorOil[0], &compressorOil[1], &subcoolOut, &liquidPipe});
    Read(b, 20, {&exhaust, &air, &engineRoom});
    Read(b, 25, {&hotWaterOut, &hotWaterIn});
    Read(b, 28, {&waterCurrent, &starterCurrent});
    oilPressure = b.bit(30, 0);
    oilLevel = b.bit(30, 1);
    engineOilLevel = b.bit(30, 3);
    waterFloat = b.bit(30, 5);
    pressureSwitch = b.bit(30, 6);
    key = b.bit(32, 0);
    starter = b.bit(32, 1);
    for (int n = 0; n < 2; ++n) {
        fuelGas[n] = b.bit(32, 2 + n);
        capacityValve[n] = b.bit(32, 4 + n);
        clutch[n] = b.bit(32, 6 + n);
        oilValve[n] = b.bit(33, 1 + n);
        heater[n] = b.bit(34, 3 + n);
    }
    fourWay = b.bit(33, 0);
    accumulator = !b.bit(33, 3);
    hotGas = b.bit(33, 4);
    lowBypass = b.bit(33, 5);
    enginePump = b.bit(34, 0);
    waterPump = b.bit(34, 1);
    ghpPump = b.bit(34, 2);
    drainHeater = b.bit(34, 5);
    separatorHeater = b.bit(34, 6);
    Read(b, 37, {&engineValve, &plateValve, &mainEev, &subEev, &subcoolEev, &hotWaterValve, &fanTarget});
    fanAlarms = b.bits(45, 4, 2);
    Read(b, 46, {&fanTrace[0], &fanTrace[1], &fanDcLink, &heatSink});
    Read(b, 50, {&fanInputCurrent, &fanInputVoltage, &fanCurrent[0], &fanCurrent[1]});
    limits = {b.bit(54, 0) || b.bit(54, 7), b.bit(54, 1) != 0, b.bit(54, 2) != 0, b.bit(54, 3) != 0};
    Read(b, 55, {&stageTarget, &stage});
    engine.Decode(b.From(57));
    ecuError = b.u16(73);
    for (int n = 0; n < int(std::size(counter)); ++n)
        counter[n] = b.u16be(75 + 2 * n);
}

void Ghp2Unit::DecodeLineSwitches(FrameBytes b)
{
    for (int n = 0; n < 2; ++n) {
        fuelGas[n] = b.bit(2, 1 + n);
        clutch[n] = b.bit(2, 5 + n);
        heater[n] = b.bit(3, n);
        capacityValve[n] = b.bit(3, 2 + n);
        oilValve[n] = b.bit(4, 2 + n);
    }
    enginePump = b.bit(2, 3);
    key = b.bit(2, 4);
    starter = b.bit(3, 4);
    ghpPump = b.bit(3, 5);
    hotGas = b.bit(3, 6);
    drainHeater = b.bit(4, 0);
    waterPump = b.bit(4, 4);
    fourWay = b.bit(4, 5);
    separatorHeater = b.bit(4, 6);
    accumulator = !b.bit(5, 2);
    lowBypass = b.bit(5, 3);
    oilPressure = b.bit(17, 0);
    engineOilLevel = b.bit(17, 1);
    waterFloat = b.bit(17, 3);
    oilLevel = b.bit(17, 4);
    pressureSwitch = b.bit(17, 7);
}

void Ghp2Unit::DecodeLinePage(FrameBytes b, int kind)
{
    switch (kind) {
    case 0:
        DecodeMode(b[2]);
        ctRange = b.bits(2, 5, 2);
        Read(b, 3, {&stageTarget, &stage, &fanTarget});
        Read(b, 7, {&fanTrace[0], &fanTrace[1]});
        Read(b, 10, {&highTarget, &lowTarget});
        version.main[0] = b[13];
        version.main[1] = b[14];
        break;
    case 1:
        DecodeLineSwitches(b);
        error = b[6];
        Read(b, 7, {&superheatTarget, &subcoolTarget});
        Read(b, 9, {&mainEev, &subEev, &subcoolEev, &plateValve, &engineValve, &hotWaterValve});
        Read(b, 15, {&waterCurrent, &starterCurrent});
        break;
    case 2:
        Read(b, 2, {&discharge, &high, &low, &suction, &separatorOil, &compressorOil[0], &compressorOil[1]});
        Read(b, 9, {&subcoolOut, &engineRoom, &hotWaterOut, &exhaust, &air, &liquidPipe});
        hotWaterIn = b[17];
        break;
    case 3:
        fanAlarms = b.bits(2, 4, 2);
        limits = {b.bit(3, 7) != 0, b.bit(3, 1) != 0, b.bit(3, 2) != 0, b.bit(3, 3) != 0};
        Read(b, 4, {&fanInputCurrent, &fanInputVoltage, &fanCurrent[0], &fanCurrent[1], &fanDcLink, &heatSink});
        counter[0] = b.u16be(12);
        counter[1] = b.u16be(14);
        ecuError = b.u16be(16);
        break;
    default:
        engine.Decode(b.From(2));
    }
}

// ---- Items

PrtcGHP2::PrtcGHP2()
    : Page14Decoder({.name = "PrtcGHP2", .sensors = &CSensorTable::BuildGhp, .linePages = 5, .lineUnits = 3})
{
    PostTargetLabels(kSharedTargets);
    PostPairLabels({Section::Targets}, kHours, 1);
    PostLabels(kTables, 1);
    PostLimitLabels();
    SetMiscRows(std::size(kEmergency) + 1, kMisc);
    PostGraphPresets({"11010401, 11020405, 41020209, 41040209, 41050209, 42040209",
                      "11010401, 11020405, 41010202, 41040204, 41050207, 42040209",
                      "11030401, 41060207, 41070208, 51050202, 51020204", "11040407, 11030605, 42010204, 32020208",
                      kIduGraph});
}

void PrtcGHP2::SetTargetSection() const
{
    PostTargets(TargetsFromCodes(m_unit, m_cMatch, m_cSensor), OduCount(), kSharedTargets);
    PostPairs({Section::Targets}, kHours, 1, std::span<const Ghp2Unit>(m_unit), 1);
}

void PrtcGHP2::SetUnitSections(int unit) const
{
    const Ghp2Unit& o = m_unit[unit];
    PostValues(kTables, 1, 2 + unit, View{o, m_cMatch, m_cSensor});
    PostLimits(unit, o.limits);

    ODU_STATUS& status = g_OduStatus[unit];
    status.nInverter[0] = o.engine.target;
    for (int n = 0; n < 2; ++n)
        status.nFan[n] = o.fanTrace[n] * 10;
    status.nMainEev = o.mainEev * 8;
    status.nSubEev = o.hotWaterValve * 8;
    status.nSubcoolEev = o.subcoolEev * 8;
    status.nInjectionEev[0] = o.engineValve * 8;
    status.nInjectionEev[1] = o.plateValve * 8;
}
