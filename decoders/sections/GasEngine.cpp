#include "decoders/sections/GasEngine.h"

#include "decoders/sections/UnitInfo.h"
#include "platform/core/Text.h"
#include "proto/ItemTable.h"

// Byte 3 holds 100 + outdoor unit. Words: low byte first.
//
// Command code 65, counters; on the indoor-unit line two bytes earlier
//    4-7    running time of the engine, time of the oil change
//    8-11   running time of compressor 1, 2
//   12-15   starts, those that succeeded
//
// Command code 66, names
//    4-7    hardware
//    8-12   software
//   13-16   calibration
//
// Command code 67, sensors
//    4      7 camshaft control, 6 engine runs, 5 synchronised, 4 main relay, 3 start, 2 power, 1 ignition switch,
//           0 malfunction lamp
//    5      battery, 0.0681 V
//    6-11   manifold pressure (MAP), throttle (TPS) 1 and 2; 1024 is 5 V
//   12-13   relative charge, 3/128
//   14-15   indicated torque, 65535 is 100
//   16-19   ignition angle of the cylinders, 0.75 degrees, signed
//
// Command code 68
//    4-21   nine trouble codes
//
// Command code 69, engine
//    4      cooling water, degrees C + 40
//    5      drive map, tens
//    6-7    speed target, 0.25 a minute

namespace
{
using Counters = EngineCounters;
using Ecu = EngineControlUnit;

struct CounterView {
    const Counters& c;
    bool known;
};

Cell Count(const CounterView& v, int value)
{
    return v.known ? D(value, kNormal, g_Setup.bIduLink ? 0 : Measure::kOnRequest) : None();
}

Cell SensorVolts(int reading)
{
    return F2(reading * 5 / 1024.0);
}

template <int N>
Cell Ignition(const Ecu& e)
{
    return F2(e.ignition[N] * kIgnitionStep);
}

template <int Bit>
Cell State(const Ecu& e)
{
    return D(e.states >> Bit & 1);
}

template <int N>
Cell TroubleCode(const Ecu& e)
{
    return {Format("%X", unsigned(e.troubleCode[N]))};
}

// clang-format off
// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<CounterView> kCounterRows[] = {
    {1, "TXT_GHP_ENGINE_DRIVEN_TIME",         kWhole, [](const CounterView& v) { return Count(v, v.c.engineTime); }},
    {1, "TXT_GHP_OIL_CHANGE_TIME",            kWhole, [](const CounterView& v) { return Count(v, v.c.oilChangeTime); }},
    {1, "TXT_COMP1_HEATER",                   kLamp,  [](const CounterView& v) { return D(v.c.compressorHeater[0]); }},
    {1, "TXT_COMP2_HEATER",                   kLamp,  [](const CounterView& v) { return D(v.c.compressorHeater[1]); }},
    {1, "TXT_OS_HEATER",                      kLamp,  [](const CounterView& v) { return D(v.c.separatorHeater); }},
    {1, "TXT_DRAIN_HEATER",                   kLamp,  [](const CounterView& v) { return D(v.c.drainHeater); }},
    {1, "TXT_GHP_COMP_DRIVEN_TIME",           kWhole, [](const CounterView& v) { return Count(v, v.c.compressorTime[0]); }},
    {1, "TXT_GHP_COMP2_DRIVEN_TIME",          kWhole, [](const CounterView& v) { return Count(v, v.c.compressorTime[1]); }},
    {1, "TXT_ENGINE_STARTING_NUMBER",         kWhole, [](const CounterView& v) { return Count(v, v.c.starts); }},
    {1, "TXT_ENGINE_STARTING_SUCCESS_NUMBER", kWhole, [](const CounterView& v) { return Count(v, v.c.goodStarts); }},
};

constexpr Row<Ecu> kNameRows[] = {
    {1, "TXT_GHP_ECU_HARDWARE_NAME",      kText, [](const Ecu& e) { return Cell{e.hardware}; }},
    {1, "TXT_GHP_ECU_SOFTWARE_NAME",      kText, [](const Ecu& e) { return Cell{e.software}; }},
    {1, "TXT_GHP_ECU_SOFTWATRE_CAL_NAME", kText, [](const Ecu& e) { return Cell{e.calibration}; }},
};

constexpr Row<Ecu> kEngineRows[] = {
    {1, "TXT_GHP_COOLINGWATER_TEMP", kCelsius, [](const Ecu& e) { return D(e.water - 40); }},
    {1, "TXT_ECU_DRIVE_MAP",         kWhole,   [](const Ecu& e) { return D(e.driveMap * 10); }},
    {1, "TXT_GHP_TARGETTING",        kRpm,     [](const Ecu& e) { return F2(e.speedTarget * 0.25); }},
};

constexpr Row<Ecu> kSensorRows[] = {
    {1, "TXT_GHP_ECU_BATTERY_VOLTAGE",  kVolts, [](const Ecu& e) { return F2(e.battery * 0.0681); }},
    {1, "TXT_GHP_ECU_MAP_VOLTAGE",      kVolts, [](const Ecu& e) { return SensorVolts(e.manifold); }},
    {1, "TXT_GHP_ECU_TPS_VOLTAGE",      kVolts, [](const Ecu& e) { return SensorVolts(e.throttle[0]); }},
    {1, "TXT_GHP_ECU_TPS2_VOLTAGE",     kVolts, [](const Ecu& e) { return SensorVolts(e.throttle[1]); }},
    {1, "TXT_GHP_ECU_RELATIVE_CHARGE",  kWhole, [](const Ecu& e) { return F2(e.charge * 3 / 128.0); }},
    {1, "TXT_GHP_ECU_INDICATED_TORQUE", kWhole, [](const Ecu& e) { return F2(e.torque * 100 / 65535.0); }},
    {1, "TXT_GHP_ECU_IGNITION_CYL",     kWhole, Ignition<0>},
    {1, "TXT_GHP_ECU_IGNITION_CYL2",    kWhole, Ignition<1>},
    {1, "TXT_GHP_ECU_IGNITION_CYL3",    kWhole, Ignition<2>},
    {1, "TXT_GHP_ECU_IGNITION_CYL4",    kWhole, Ignition<3>},
};

constexpr Row<Ecu> kStateRows[] = {
    {1, "TXT_GHP_ECU_CONDITION_CAMSHAFT_CTRL", kLamp,  State<7>},
    {1, "TXT_GHP_ECU_ENGINE_RUNNING_DETECTED", kLamp,  State<6>},
    {1, "TXT_GHP_ECU_SYNCHRONIZATION_SUCCEED", kLamp,  State<5>},
    {1, "TXT_GHP_ECU_MAIN_RELAY",              kLamp,  State<4>},
    {1, "TXT_GHP_ECU_CONDITION_START",         kLamp,  State<3>},
    {1, "TXT_GHP_ECU_CONDITION_POWER",         kLamp,  State<2>},
    {1, "TXT_GHP_ECU_IGNITION_SWITCH",         kLamp,  State<1>},
    {1, "TXT_GHP_ECU_MALFUNCTION_INDICATOR",   kFault, State<0>},
};

constexpr Row<Ecu> kTroubleRows[] = {
    {1, "TXT_GHP_ECU_DTC1", kWhole, TroubleCode<0>},
    {1, "TXT_GHP_ECU_DTC2", kWhole, TroubleCode<1>},
    {1, "TXT_GHP_ECU_DTC3", kWhole, TroubleCode<2>},
    {1, "TXT_GHP_ECU_DTC4", kWhole, TroubleCode<3>},
    {1, "TXT_GHP_ECU_DTC5", kWhole, TroubleCode<4>},
    {1, "TXT_GHP_ECU_DTC6", kWhole, TroubleCode<5>},
    {1, "TXT_GHP_ECU_DTC7", kWhole, TroubleCode<6>},
    {1, "TXT_GHP_ECU_DTC8", kWhole, TroubleCode<7>},
    {1, "TXT_GHP_ECU_DTC9", kWhole, TroubleCode<8>},
};

constexpr struct {
    Table table;
    std::span<const Row<Ecu>> rows;
    Ecu::Page page; // that fills it
} kEcuTables[] = {
    {Table{Group::Additional}.InSection(1),    kNameRows,    Ecu::kNames},
    {Table{Group::Additional}.InSection(2),    kEngineRows,  Ecu::kEngine},
    {Table{Group::Additional}.InSection(3),    kSensorRows,  Ecu::kSensors},
    {Table{Group::Additional, 2}.InSection(3), kStateRows,   Ecu::kSensors},
    {Table{Group::Additional}.InSection(4),    kTroubleRows, Ecu::kTroubleCodes},
};
// clang-format on
} // namespace

void EngineCounters::Decode(FrameBytes b)
{
    come = true;
    engineTime = b.u16(0);
    oilChangeTime = b.u16(2);
    compressorTime[0] = b.u16(4);
    compressorTime[1] = b.u16(6);
    starts = b.u16(8);
    goodStarts = b.u16(10);
}

void EngineCounters::PostLabels()
{
    ::PostLabels({Group::Miscellaneous}, kCounterRows, 1);
}

void EngineCounters::Post(int unit, bool counters) const
{
    PostValues({Group::Miscellaneous}, kCounterRows, 1, 2 + unit, CounterView{*this, counters});
}

void EngineControlUnit::Decode(FrameBytes b, Page page)
{
    switch (page) {
    case kNames:
        hardware = FrameText(b, 4, 4);
        software = FrameText(b, 8, 5);
        calibration = FrameText(b, 13, 4);
        break;
    case kSensors:
        states = b[4];
        battery = b[5];
        manifold = b.u16(6);
        throttle[0] = b.u16(8);
        throttle[1] = b.u16(10);
        charge = b.u16(12);
        torque = b.u16(14);
        for (int n = 0; n < 4; ++n)
            ignition[n] = b.s8(16 + n);
        break;
    case kTroubleCodes:
        for (int n = 0; n < 9; ++n)
            troubleCode[n] = b.u16(4 + 2 * n);
        break;
    default:
        water = b[4];
        driveMap = b[5];
        speedTarget = b.u16(6);
    }
}

void EngineControlUnit::PostLabels()
{
    for (const auto& t : kEcuTables)
        ::PostLabels(t.table, t.rows, 1);
}

void EngineControlUnit::Post(int unit, std::optional<Page> page) const
{
    for (const auto& t : kEcuTables)
        if (!page || *page == t.page)
            PostValues(t.table, t.rows, 1, 2 + unit, *this);
}
