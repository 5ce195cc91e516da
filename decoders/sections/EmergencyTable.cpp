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
//           3 power module, 4 dome, 5 pressure, 6 pressure ratio, 7 liquid in heating
//    7      0 control by the program confirmed
//   14      refrigerant check: test run
//   16, 17  refrigerant check: total and standard amount

namespace
{
constexpr Table kUnitTable{Group::Emergency};
constexpr Table kStepTable{Group::Emergency, 1, 16}, kStopTable{Group::Emergency, 1, 23},
    kProtectionTable{Group::Emergency, 1, 25};

template <int Bit>
Cell Protection(const SystemControl& s)
{
    return D(s.protections >> Bit & 1);
}

// clang-format off
constexpr Row<EmergencyUnit> kUnitRows[] = {
    {1, "TXT_PC_CONTROL",                   kText,   [](const EmergencyUnit& u) { return Literal(ControlText(u.confirmed)); }},
    {1, "TXT_INV1_DSH_TRACE",               kKelvin, [](const EmergencyUnit& u) { return F1(u.dischargeSuperheat[0]); }},
    {1, "TXT_INV2_DSH_TRACE",               kKelvin, [](const EmergencyUnit& u) { return F1(u.dischargeSuperheat[1]); }},
    {1, "TXT_EMERGENCY_POWER_RELAY1",       kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[0].powerRelay); }},
    {1, "TXT_EMERGENCY_POWER_RELAY2",       kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[1].powerRelay); }},
    {1, "TXT_EMERGENCY_PFC1_CONTROL",       kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[0].pfc); }},
    {1, "TXT_EMERGENCY_PFC2_CONTROL",       kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[1].pfc); }},
    {1, "TXT_EMERGENCY_COMP1_OVER_LIMITED", kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[0].limits.overload); }},
    {1, "TXT_EMERGENCY_COMP2_OVER_LIMITED", kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[1].limits.overload); }},
    {1, "TXT_EMERGENCY_IPM_LIMITED1",       kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[0].limits.temperature); }},
    {1, "TXT_EMERGENCY_IPM_LIMITED2",       kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[1].limits.temperature); }},
    {1, "TXT_EMERGENCY_INPUT_CURRENT1",     kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[0].limits.current); }},
    {1, "TXT_EMERGENCY_INPUT_CURRENT2",     kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[1].limits.current); }},
    {1, "TXT_EMERGENCY_INPUT_VOLTAGE1",     kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[0].limits.voltage); }},
    {1, "TXT_EMERGENCY_INPUT_VOLTAGE2",     kLamp,   [](const EmergencyUnit& u) { return D(u.drives.inverter[1].limits.voltage); }},
};

constexpr Row<SystemControl> kStepRows[] = {
    {1, "TXT_EMERGENCY_STEP_COMP_CONTROL",       kWhole,   [](const SystemControl& s) { return D(s.compressorStep); }},
    {1, "TXT_EMERGENCY_STEP_FAN_CONTROL",        kWhole,   [](const SystemControl& s) { return D(s.fanStep); }},
    {1, "TXT_EMERGENCY_STEP_EEV_CONTROL",        kWhole,   [](const SystemControl& s) { return D(s.eevStep); }},
    {1, "TXT_EMERGENCY_STEP_SCEEV_CONTROL",      kWhole,   [](const SystemControl& s) { return D(s.subcoolEevStep); }},
    {1, "TXT_EMERGENCY_CHANGE_4WAY",             kLamp,    [](const SystemControl& s) { return D(s.change4Way); }},
    {1, "TXT_EMERGENCY_TEMP_DISCHARGE_COMP_TGT", kCelsius, [](const SystemControl& s) { return D(s.dischargeTarget); }},
    {1, "TXT_EMERGENCY_LOW_PRESS_SLOPE",         kWhole,   [](const SystemControl& s) { return D(s.lowPressureSlope); }},
};

constexpr Row<Drives> kStopRows[] = {
    {1, "TXT_EMERGENCY_COMP1_STOP_COND", kWhole, [](const Drives& d) { return D(d.inverter[0].stopCondition); }},
    {1, "TXT_EMERGENCY_COMP2_STOP_COND", kWhole, [](const Drives& d) { return D(d.inverter[1].stopCondition); }},
};

constexpr Row<SystemControl> kProtectionRows[] = {
    {1, "TXT_EMERGENCY_DEFROST_STEP",               kWhole, [](const SystemControl& s) { return D(s.defrostStep); }},
    {1, "TXT_EMERGENCY_DEFROST_FLAG",               kWhole, [](const SystemControl& s) { return D(s.defrostFlag); }},
    {1, "TXT_EMERGENCY_MENUSET_STATE",              kWhole, [](const SystemControl& s) { return D(s.menuState); }},
    {1, "TXT_EMERGENCY_MENU_CATEGORY",              kWhole, [](const SystemControl& s) { return D(s.menuCategory); }},
    {1, "TXT_EMERGENCY_OVERSHOOTING_HIGHPRESSHEAT", kLamp,  Protection<0>},
    {1, "TXT_EMERGENCY_INV_FRQLIMIT",               kLamp,  Protection<1>},
    {1, "TXT_EMERGENCY_LOWTEMP_OPR_COOL",           kLamp,  Protection<2>},
    {1, "TXT_EMERGENCY_IPM_TEMP_LIMIT",             kLamp,  Protection<3>},
    {1, "TXT_EMERGENCY_DOME_TEMP_LIMIT",            kLamp,  Protection<4>},
    {1, "TXT_EMERGENCY_PRESS_LIMIT",                kLamp,  Protection<5>},
    {1, "TXT_EMERGENCY_PRESS_RATIO_LIMIT",          kLamp,  Protection<6>},
    {1, "TXT_EMERGENCY_LIQUID_HEAT",                kLamp,  Protection<7>},
};
// clang-format on
static_assert(kProtectionTable.first + int(std::size(kProtectionRows)) == kEmergencyRows + 1);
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
    testRun = b[14];
    totalAmount = b[16];
    standardAmount = b[17];
}

void PostEmergencyUnitLabels()
{
    PostLabels(kUnitTable, kUnitRows, 1);
}

void PostEmergencyUnit(int unit, const EmergencyUnit& state)
{
    PostValues(kUnitTable, kUnitRows, 1, 2 + unit, state);
}

void PostEmergencySystemLabels()
{
    PostLabels(kStepTable, kStepRows, 1);
    PostLabels(kStopTable, kStopRows, 1);
    PostLabels(kProtectionTable, kProtectionRows, 1);
}

void PostEmergencySystem(int unit, const SystemControl& system, const Drives& drives, int column)
{
    PostValues(kStepTable, kStepRows, 1, column, system);
    PostValues(kStopTable, kStopRows, 1, 2 + unit, drives);
    PostValues(kProtectionTable, kProtectionRows, 1, column, system);
}
