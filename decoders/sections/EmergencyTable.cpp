#include "decoders/sections/EmergencyTable.h"

// Command code 14, steps of the controls
//    4-7    compressor, fan, expansion valves, subcooling valve
//    8      3 change of the 4-way valve
//    9      target of the discharge temperature, degrees C
//   10      slope of the low pressure, signed
//   11      defrost condition
//
// Command code 15, protections
//    4      0-3 defrost step, 4-5 defrost flag
//    5      0-4 state of the menu setting, 5-6 category of the menu
//    6      0 overshooting high pressure in heating, 1 inverter frequency, 2 cooling at low temperature,
//           3 power module, 4 dome, 5 pressure, 6 pressure ratio, 7 liquid in heating;
//           boilers: 2 an indoor unit asks for heat, 7 temperature of the boiler
//    7      0 control by the program confirmed; chillers, liquid: 5 flows back, 6 in cooling, 7 in a unit at rest
//   14      refrigerant check: test run
//   16, 17  refrigerant check: total and standard amount

namespace
{
constexpr unsigned kAll = kUsualRows | kChillerRows | kBoilerRows, kNoBoiler = kAll & ~kBoilerRows;

template <int Bit>
Cell Protection(const SystemControl& s)
{
    return D(s.protections >> Bit & 1);
}

template <int Bit>
Cell Liquid(const SystemControl& s)
{
    return D(s.liquid >> Bit & 1);
}

// clang-format off
constexpr Row<EmergencyUnit> kUnitRows[] = {
    {kAll,         "TXT_PC_CONTROL",                   kText,   [](const EmergencyUnit& u) { return Literal(ControlText(u.confirmed)); }},
    {kAll,         "TXT_INV1_DSH_TRACE",               kKelvin, [](const EmergencyUnit& u) { return F1(u.dischargeSuperheat[0]); }},
    {kUsualRows,   "TXT_INV2_DSH_TRACE",               kKelvin, [](const EmergencyUnit& u) { return F1(u.dischargeSuperheat[1]); }},
    {kChillerRows, "TXT_INV2_DSH_TRACE",               kKelvin, [](const EmergencyUnit&) { return Literal("-"); }},
    {kAll,         "TXT_EMERGENCY_POWER_RELAY1",       kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[0].powerRelay); }},
    {kNoBoiler,    "TXT_EMERGENCY_POWER_RELAY2",       kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[1].powerRelay); }},
    {kAll,         "TXT_EMERGENCY_PFC1_CONTROL",       kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[0].pfc); }},
    {kNoBoiler,    "TXT_EMERGENCY_PFC2_CONTROL",       kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[1].pfc); }},
    {kAll,         "TXT_EMERGENCY_COMP1_OVER_LIMITED", kFault,  [](const EmergencyUnit& u) { return D(u.drives.inverter[0].limits.overload); }},
    {kNoBoiler,    "TXT_EMERGENCY_COMP2_OVER_LIMITED", kFault,  [](const EmergencyUnit& u) { return D(u.drives.inverter[1].limits.overload); }},
    {kAll,         "TXT_EMERGENCY_IPM_LIMITED1",       kFault,  [](const EmergencyUnit& u) { return D(u.drives.inverter[0].limits.temperature); }},
    {kNoBoiler,    "TXT_EMERGENCY_IPM_LIMITED2",       kFault,  [](const EmergencyUnit& u) { return D(u.drives.inverter[1].limits.temperature); }},
    {kAll,         "TXT_EMERGENCY_INPUT_CURRENT1",     kFault,  [](const EmergencyUnit& u) { return D(u.drives.inverter[0].limits.current); }},
    {kNoBoiler,    "TXT_EMERGENCY_INPUT_CURRENT2",     kFault,  [](const EmergencyUnit& u) { return D(u.drives.inverter[1].limits.current); }},
    {kAll,         "TXT_EMERGENCY_INPUT_VOLTAGE1",     kFault,  [](const EmergencyUnit& u) { return D(u.drives.inverter[0].limits.voltage); }},
    {kNoBoiler,    "TXT_EMERGENCY_INPUT_VOLTAGE2",     kFault,  [](const EmergencyUnit& u) { return D(u.drives.inverter[1].limits.voltage); }},
};

constexpr Row<SystemControl> kStepRows[] = {
    {kAll,         "TXT_EMERGENCY_STEP_COMP_CONTROL",       kWhole,   [](const SystemControl& s) { return D(s.compressorStep); }},
    {kAll,         "TXT_EMERGENCY_STEP_FAN_CONTROL",        kWhole,   [](const SystemControl& s) { return D(s.fanStep); }},
    {kAll,         "TXT_EMERGENCY_STEP_EEV_CONTROL",        kWhole,   [](const SystemControl& s) { return D(s.eevStep); }},
    {kNoBoiler,    "TXT_EMERGENCY_STEP_SCEEV_CONTROL",      kWhole,   [](const SystemControl& s) { return D(s.subcoolEevStep); }},
    {kAll,         "TXT_EMERGENCY_CHANGE_4WAY",             kLamp,    [](const SystemControl& s) { return D(s.change4Way); }},
    {kNoBoiler,    "TXT_EMERGENCY_TEMP_DISCHARGE_COMP_TGT", kCelsius, [](const SystemControl& s) { return D(s.dischargeTarget); }},
    {kAll,         "TXT_EMERGENCY_LOW_PRESS_SLOPE",         kWhole,   [](const SystemControl& s) { return D(s.lowPressureSlope); }},
};

constexpr Row<Drives> kStopRows[] = {
    {kAll,         "TXT_EMERGENCY_COMP1_STOP_COND", kWhole, [](const Drives& d) { return D(d.inverter[0].stopCondition); }},
    {kAll,         "TXT_EMERGENCY_COMP2_STOP_COND", kWhole, [](const Drives& d) { return D(d.inverter[1].stopCondition); }},
};

constexpr Row<SystemControl> kProtectionRows[] = {
    {kAll,         "TXT_EMERGENCY_DEFROST_STEP",               kWhole, [](const SystemControl& s) { return D(s.defrostStep); }},
    {kAll,         "TXT_EMERGENCY_DEFROST_FLAG",               kWhole, [](const SystemControl& s) { return D(s.defrostFlag); }},
    {kAll,         "TXT_EMERGENCY_MENUSET_STATE",              kWhole, [](const SystemControl& s) { return D(s.menuState); }},
    {kAll,         "TXT_EMERGENCY_MENU_CATEGORY",              kWhole, [](const SystemControl& s) { return D(s.menuCategory); }},
    {kAll,         "TXT_EMERGENCY_OVERSHOOTING_HIGHPRESSHEAT", kLamp,  Protection<0>},
    {kAll,         "TXT_EMERGENCY_INV_FRQLIMIT",               kLamp,  Protection<1>},
    {kNoBoiler,    "TXT_EMERGENCY_LOWTEMP_OPR_COOL",           kLamp,  Protection<2>},
    {kBoilerRows,  "TXT_EMERGENCY_IDU_TH_ON",                  kLamp,  Protection<2>},
    {kAll,         "TXT_EMERGENCY_IPM_TEMP_LIMIT",             kLamp,  Protection<3>},
    {kAll,         "TXT_EMERGENCY_DOME_TEMP_LIMIT",            kLamp,  Protection<4>},
    {kAll,         "TXT_EMERGENCY_PRESS_LIMIT",                kLamp,  Protection<5>},
    {kAll,         "TXT_EMERGENCY_PRESS_RATIO_LIMIT",          kLamp,  Protection<6>},
    {kNoBoiler,    "TXT_EMERGENCY_LIQUID_HEAT",                kLamp,  Protection<7>},
    {kBoilerRows,  "TXT_EMERGENCY_SYS_BOILER_TEMP",            kLamp,  Protection<7>},
    {kChillerRows, "TXT_EMERGENCY_LIQUID_BACKOPR",             kLamp,  Liquid<0>},
    {kChillerRows, "TXT_EMERGENCY_LIQUID_COOL",                kLamp,  Liquid<1>},
    {kChillerRows, "TXT_EMERGENCY_LIQUID_NONOPR_ODU",          kLamp,  Liquid<2>},
};
// clang-format on

// The parts of the table follow each other.
struct Parts {
    Table steps{Group::Emergency}, stops = steps, protections = steps;

    explicit Parts(EmergencyRows rows)
    {
        steps.first = 1 + CountRows(kUnitRows, rows);
        stops.first = steps.first + CountRows(kStepRows, rows);
        protections.first = stops.first + CountRows(kStopRows, rows);
    }
};
} // namespace

void SystemControl::DecodeStepControlPage(FrameBytes b)
{
    compressorStep = b[4];
    fanStep = b[5];
    eevStep = b[6];
    subcoolEevStep = b[7];
    change4Way = b.bit(8, 3);
    dischargeTarget = b[9];
    lowPressureSlope = b.s8(10);
    defrostCondition = b[11];
}

void SystemControl::DecodeEmergencyPage(FrameBytes b)
{
    defrostStep = b.bits(4, 0, 4);
    defrostFlag = b.bits(4, 4, 2);
    menuState = b.bits(5, 0, 5);
    menuCategory = b.bits(5, 5, 2);
    protections = b[6];
    confirmed = b.bit(7, 0);
    liquid = b.bits(7, 5, 3);
    testRun = b[14];
    totalAmount = b[16];
    standardAmount = b[17];
}

void PostEmergencyUnitLabels(EmergencyRows rows)
{
    PostLabels({Group::Emergency}, kUnitRows, rows);
}

void PostEmergencyUnit(int unit, const EmergencyUnit& state, EmergencyRows rows)
{
    PostValues({Group::Emergency}, kUnitRows, rows, 2 + unit, state);
}

void PostEmergencySystemLabels(EmergencyRows rows)
{
    const Parts at(rows);
    PostLabels(at.steps, kStepRows, rows);
    PostLabels(at.stops, kStopRows, rows);
    PostLabels(at.protections, kProtectionRows, rows);
}

void PostEmergencySystem(int unit, const SystemControl& system, const Drives& drives, int column, EmergencyRows rows)
{
    const Parts at(rows);
    PostValues(at.steps, kStepRows, rows, column, system);
    PostValues(at.stops, kStopRows, rows, 2 + unit, drives);
    PostValues(at.protections, kProtectionRows, rows, column, system);
}
