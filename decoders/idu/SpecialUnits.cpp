#include "decoders/idu/SpecialUnits.h"

#include "platform/core/Text.h"
#include "proto/SystemState.h"

// Columns of the tables: variants, label, quantity and flag of the label, kind of the value, value. A label with flag 7
// looks like a header.

namespace
{
using U = SpecialUnit;

constexpr unsigned kGen4 = kIdu4 | kIdu4Tank;
constexpr unsigned kBoilers = kBoiler | kBoilerR134A;
constexpr unsigned kGen5 = kIdu5 | kBoilers;
constexpr unsigned kAll = kIdu2 | kIdu3 | kGen4 | kGen5;

Cell Address(const U& u)
{
    return D(u.address);
}

Cell WaterGap(const U& u)
{
    return F2(u.Pipe(u.d.waterOut) - u.Pipe(u.d.waterIn), kNormal, 1);
}

// Error 12 comes from the outdoor unit.
Cell CascadeError(const U& u)
{
    return {Format(u.d.cascadeError == 12 ? "CH%d" : "bc%d", u.d.cascadeError)};
}

// No frame carries the state of the bypass.
Cell Bypass(const U&)
{
    return D(0);
}

// The unit reports fifths of an ampere; the rest is cut off.
Cell Amperes(int fifths)
{
    return F2(fifths / 5);
}

Cell Tenths(int value)
{
    return F1(value / 10.0);
}

Cell ControllerType(const U& u)
{
    switch (u.d.controller) {
    case 0:
        return Literal("Norvik Oil");
    case 1:
        return Literal("Norvik BLDC");
    case 2:
        return Literal("Norvik GenII");
    case 11:
        return Literal("Wooree");
    default:
        return Literal("Unknown");
    }
}

// clang-format off

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<U> kAwhpRows[] = {
    {kGen4 | kGen5, "TXT_SIDU_NUMBER",             Shaded(kText.As(kDecimal)), Address},
    {kIdu2 | kIdu3, "TXT_SIDU_NUMBER",             Shaded(kDecimal),           Address},
    {kIdu3, "TXT_SIDU_WATER_PUMP",                 Shaded(kLamp),              [](const U& u) { return D(u.d.waterPump); }},
    {kIdu3, "TXT_SIDU_HEATER_WATER_MODE",          Shaded(kLamp),              [](const U& u) { return D(u.d.heaterWaterMode); }},
    {kIdu3, "TXT_SIDU_HEAT_WATER_TEMP",            Shaded(kCelsius),           [](const U& u) { return F2(u.Pipe(u.d.heatWater)); }},
    {kIdu3, "TXT_SIDU_HEATER",                     Shaded(kLamp),              [](const U& u) { return D(u.d.heater); }},
    {kIdu3, "TXT_SIDU_HEAT_SHINK_TEMP",            Shaded(kCelsius),           [](const U& u) { return F2(u.sensor.m_dIduAux2[u.d.heatSink]); }},
    {kIdu3, "TXT_SIDU_CASECADE_HIGH_PRESSURE",     Shaded(kKilopascal),        [](const U& u) { return D(u.match.HighPressure8(u.d.highPressure)); }},
    {kIdu3, "TXT_SIDU_CASECADE_LOW_PRESSURE",      Shaded(kKilopascal),        [](const U& u) { return D(u.match.LowPressure8(u.d.lowPressure)); }},
    {kIdu3, "TXT_SIDU_CASECADE_COMP_TARGETTING",   Shaded(kHertz),             [](const U& u) { return D(u.d.compTarget); }},
    {kIdu3, "TXT_SIDU_CASECADE_COMP_CURRENT",      Shaded(kHertz),             [](const U& u) { return D(u.d.compTrace); }},
    {kIdu3, "TXT_SIDU_CASECADE_EEV",               Shaded(kPulses),            [](const U& u) { return D(u.d.eev); }},
    {kIdu3, "TXT_SIDU_WATER_IN_TEMP",              Shaded(kCelsius),           [](const U& u) { return F2(u.Pipe(u.d.waterIn)); }},
    {kIdu3, "TXT_SIDU_WATER_OUT_TEMP",             Shaded(kCelsius),           [](const U& u) { return F2(u.Pipe(u.d.waterOut)); }},
    {kIdu3, "TXT_SIDU_TEMP_GAP",                   kKelvin,                    WaterGap},
    {kIdu3, "TXT_SIDU_DISCHARGE_TEMP",             Shaded(kCelsius),           [](const U& u) { return F2(u.sensor.m_aIduDischarge[u.d.discharge]); }},
    {kIdu3, "TXT_SIDU_CASECADE_ERROR",             Shaded(kText.As(kWhole)),   CascadeError},
    {kIdu3, "TXT_SIDU_FCU",                        Shaded(kLamp),              [](const U& u) { return D(u.d.fcu); }},
    {kIdu3, "TXT_SIDU_FLOW_SW",                    Shaded(kLamp),              [](const U& u) { return D(u.d.flowSwitch); }},
    {kIdu3, "TXT_SUMP_HEATER",                     Shaded(kLamp),              [](const U& u) { return D(u.d.sumpHeater); }},
    {kIdu3, "TXT_FAN_RADIATE_HEAT",                Shaded(kLamp),              [](const U& u) { return D(u.d.fanHeatSink); }},
    {kIdu3, "TXT_HOTGAS",                          Shaded(kLamp),              [](const U& u) { return D(u.d.hotGas); }},
    {kIdu3, "TXT_SIDU_TEMP_CHOICE",                Shaded(kLamp),              [](const U& u) { return D(u.d.tempChoice); }},
    {kIdu3, "TXT_SIDU_AIR_OUT_TEMP_TARGETTING",    Shaded(kCelsius),           [](const U& u) { return D(u.d.airOutTarget); }},
    {kIdu3, "TXT_SIDU_HEAT_WATER_ACTIVE",          Shaded(kLamp),              [](const U& u) { return D(u.d.heatWaterActive); }},
    {kIdu3, "TXT_SIDU_HEAT_WATER_TEMP_TARGETTING", Shaded(kCelsius),           [](const U& u) { return D(u.d.heatWaterTarget); }},
};

constexpr Row<U> kDxcRows[] = {
    {kAll, "TXT_SIDU_NUMBER",              Shaded(kDecimal),            Address},
    {kAll, "TXT_SIDU_OA_TEMP",             Shaded(kCelsius),            [](const U& u) { return F2(u.Air(u.d.outdoorAir)); }},
    {kAll, "TXT_SIDU_RA_TEMP",             Shaded(kCelsius),            [](const U& u) { return F2(u.Air(u.d.returnAir)); }},
    {kGen4 | kGen5, "TXT_SIDU_DXC_AIRCON", Shaded(kLamp.As(kWhole)),    [](const U& u) { return D(u.d.aircon); }},
    {kGen4 | kGen5, "TXT_SIDU_DXC_VENT",   Shaded(kLamp.As(kWhole)),    [](const U& u) { return D(u.d.vent); }},
    {kIdu3, "TXT_SIDU_DXC_VENT",           Shaded(kLamp),               [](const U& u) { return D(u.d.vent); }},
    {kIdu3, "TXT_SIDU_DXC_AIRCON",         Shaded(kLamp),               [](const U& u) { return D(u.d.aircon); }},
    {kIdu2, "TXT_SIDU_DXC_VENT",           Shaded(kCelsius.As(kWhole)), [](const U& u) { return D(u.d.vent); }},
    // The outdoor unit does not pass it on.
    {kIdu2, "TXT_SIDU_DXC_AIRCON",         Shaded(kText.As(kWhole)),    [](const U& u) { return g_Setup.bIduLink ? D(u.d.aircon) : None(); }},
};

constexpr Row<U> kFauRows[] = {
    {kAll, "TXT_SIDU_NUMBER",       Shaded(kDecimal), Address},
    {kAll, "TXT_SIDU_SUCTION_TEMP", Shaded(kCelsius), [](const U& u) { return F2(u.Air(u.d.suction)); }},
};

constexpr Row<U> kGhuRows[] = {
    {kAll & ~kIdu2, "TXT_SIDU_NUMBER", Shaded(kDecimal), Address},
};

constexpr Row<U> kWhuRows[] = {
    {kAll & ~kIdu2, "TXT_SIDU_NUMBER",                     Shaded(kDecimal), Address},
    {kGen4 | kGen5, "TXT_SIDU_TEMP_CHOICE",                Shaded(kLamp),    [](const U& u) { return D(u.d.tempChoice); }},
    {kGen4 | kGen5, "TXT_SIDU_AIR_OUT_TEMP_TARGETTING",    Shaded(kCelsius), [](const U& u) { return D(u.d.airOutTarget); }},
    {kGen4 | kGen5, "TXT_SIDU_HEAT_WATER_ACTIVE",          Shaded(kLamp),    [](const U& u) { return D(u.d.heatWaterActive); }},
    {kGen4 | kGen5, "TXT_SIDU_HEAT_WATER_TEMP_TARGETTING", Shaded(kCelsius), [](const U& u) { return D(u.d.heatWaterTarget); }},
    {kAll & ~kIdu2, "TXT_SIDU_WATER_PUMP",                 Shaded(kLamp),    [](const U& u) { return D(u.d.waterPump); }},
    {kAll & ~kIdu2, "TXT_SIDU_HEATER_WATER_MODE",          Shaded(kLamp),    [](const U& u) { return D(u.d.heaterWaterMode); }},
    {kAll & ~kIdu2, "TXT_SIDU_HEAT_WATER_TEMP",            Shaded(kCelsius), [](const U& u) { return F2(u.Pipe(u.d.heatWater)); }},
    {kAll & ~kIdu2, "TXT_SIDU_WATER_IN_TEMP",              Shaded(kCelsius), [](const U& u) { return F2(u.Pipe(u.d.waterIn)); }},
    {kAll & ~kIdu2, "TXT_SIDU_WATER_OUT_TEMP",             Shaded(kCelsius), [](const U& u) { return F2(u.Pipe(u.d.waterOut)); }},
    {kGen4 | kGen5, "TXT_SIDU_TEMP_GAP_TGT",               kKelvin,          [](const U& u) { return D(u.d.gapTarget, kNormal, 1); }},
    {kAll & ~kIdu2, "TXT_SIDU_TEMP_GAP",                   kKelvin,          WaterGap},
    {kGen5, "TXT_SIDU_HEATER",                             Shaded(kLamp),    [](const U& u) { return D(u.d.heater); }},
    {kGen5, "TXT_SIDU_HEATER_OUT_TEMP",                    Shaded(kCelsius), [](const U& u) { return F2(u.Pipe(u.d.heaterOut)); }},
    {kAll & ~kIdu2, "TXT_SIDU_FCU",                        Shaded(kLamp),    [](const U& u) { return D(u.d.fcu); }},
    {kIdu3, "TXT_SIDU_BYPASS",                             Shaded(kLamp),    Bypass},
    {kAll & ~kIdu2, "TXT_SIDU_FLOW_SW",                    Shaded(kLamp),    [](const U& u) { return D(u.d.flowSwitch); }},
    {kGen5, "TXT_SIDU_RELAY1",                             Shaded(kLamp),    [](const U& u) { return D(u.d.relay1); }},
    {kGen5, "TXT_SIDU_RELAY2",                             Shaded(kLamp),    [](const U& u) { return D(u.d.relay2); }},
    {kAll & ~kIdu2, "TXT_SIDU_2WAY",                       Shaded(kLamp),    [](const U& u) { return D(u.d.twoWay); }},
    {kAll & ~kIdu2, "TXT_SIDU_3WAY",                       Shaded(kLamp),    [](const U& u) { return D(u.d.threeWay); }},
    {kIdu4Tank, "TXT_HOT_WATER_STORAGE_TANK_HEATER",       Shaded(kLamp),    [](const U& u) { return D(u.d.tankHeater); }},
    {kIdu3, "TXT_SIDU_TEMP_CHOICE",                        Shaded(kLamp),    [](const U& u) { return D(u.d.tempChoice); }},
    {kIdu3, "TXT_SIDU_AIR_OUT_TEMP_TARGETTING",            Shaded(kCelsius), [](const U& u) { return D(u.d.airOutTarget); }},
    {kIdu3, "TXT_SIDU_HEAT_WATER_ACTIVE",                  Shaded(kLamp),    [](const U& u) { return D(u.d.heatWaterActive); }},
    {kIdu3, "TXT_SIDU_WATER_TEMP_TARGETTING",              Shaded(kCelsius), [](const U& u) { return D(u.d.heatWaterTarget); }},
};

constexpr unsigned kTank = kGen4 | kIdu5; // the unit heats the water of a tank
constexpr unsigned kPump = kTank | kBoiler;

constexpr Row<U> kCascadeRows[] = {
    {kGen4 | kGen5, "TXT_SIDU_NUMBER",                  Shaded(kDecimal),            Address},
    {kGen4 | kGen5, "TXT_SIDU_TEMP_CHOICE",             Shaded(kLamp),               [](const U& u) { return D(u.d.tempChoice); }},
    {kGen4 | kGen5, "TXT_SIDU_AIR_OUT_TEMP_TARGETTING", Shaded(kCelsius),            [](const U& u) { return D(u.d.airOutTarget); }},
    {kTank, "TXT_SIDU_HEAT_WATER_ACTIVE",               Shaded(kLamp),               [](const U& u) { return D(u.d.heatWaterActive); }},
    {kTank, "TXT_SIDU_HEAT_WATER_TEMP_TARGETTING",      Shaded(kCelsius),            [](const U& u) { return D(u.d.heatWaterTarget); }},
    {kPump, "TXT_SIDU_WATER_PUMP",                      Shaded(kLamp),               [](const U& u) { return D(u.d.waterPump); }},
    {kTank, "TXT_SIDU_HEATER_WATER_MODE",               Shaded(kLamp),               [](const U& u) { return D(u.d.heaterWaterMode); }},
    {kTank, "TXT_SIDU_HEAT_WATER_TEMP",                 Shaded(kCelsius),            [](const U& u) { return F2(u.Pipe(u.d.heatWater)); }},
    {kGen4 | kGen5, "TXT_SIDU_WATER_IN_TEMP",           Shaded(kCelsius),            [](const U& u) { return F2(u.Pipe(u.d.waterIn)); }},
    {kGen4 | kGen5, "TXT_SIDU_WATER_OUT_TEMP",          Shaded(kCelsius),            [](const U& u) { return F2(u.Pipe(u.d.waterOut)); }},
    {kGen4 | kGen5, "TXT_SIDU_TEMP_GAP",                kKelvin,                     WaterGap},
    {kGen5, "TXT_SIDU_CASECADE_ERROR",                  Shaded(kDecimal),            CascadeError},
    {kGen4, "TXT_SIDU_CASECADE_ERROR",                  Shaded(kText.As(kDecimal)),  CascadeError},
    {kTank, "TXT_SIDU_HEATER",                          Shaded(kLamp),               [](const U& u) { return D(u.d.heater); }},
    {kTank, "TXT_SIDU_HEAT_SHINK_TEMP",                 Shaded(kCelsius),            [](const U& u) { return F2(u.sensor.m_dIduAux2[u.d.heatSink]); }},
    {kBoiler, "TXT_SIDU_HEAT_SHINK_TEMP",               Shaded(kCelsius),            [](const U& u) { return D(u.d.heatSink); }},
    {kGen4 | kGen5, "TXT_SIDU_CASECADE_HIGH_PRESSURE",  Shaded(kKilopascal),         [](const U& u) { return D(u.match.m_aFixedHighPressure[u.d.highPressure]); }},
    {kGen4 | kGen5, "TXT_SIDU_CASECADE_LOW_PRESSURE",   Shaded(kKilopascal),         [](const U& u) { return D(u.match.m_aFixedLowPressure[u.d.lowPressure]); }},
    {kGen4 | kGen5, "TXT_SIDU_DISCHARGE_TEMP",          Shaded(kCelsius),            [](const U& u) { return F2(u.sensor.m_aIduDischarge[u.d.discharge]); }},
    {kGen4 | kGen5, "TXT_SIDU_CASECADE_INPUT_CURRENT",  Shaded(kAmperes),            [](const U& u) { return Amperes(u.d.inputCurrent); }},
    {kGen4 | kGen5, "TXT_COMP1_UP_VOLTAGE",             Shaded(kVolts),              [](const U& u) { return D(u.d.compVoltage * 5); }},
    {kGen4 | kGen5, "TXT_COMP1_UP_CURRENT",             Shaded(kAmperes),            [](const U& u) { return Amperes(u.d.compCurrent); }},
    {kGen4 | kGen5, "TXT_COMP1_TARGETTING",             Shaded(kHertz),              [](const U& u) { return D(u.d.compTarget); }},
    {kGen4 | kGen5, "TXT_COMP1_TRACE",                  Shaded(kHertz),              [](const U& u) { return D(u.d.compTrace); }},
    {kGen4 | kGen5, "TXT_SIDU_CASECADE_EEV",            Shaded(kPulses),             [](const U& u) { return D(u.d.eev); }},
    {kTank, "TXT_4WAY",                                 Shaded(kLamp),               [](const U& u) { return D(u.d.fourWay); }},
    {kGen4 | kGen5, "TXT_HOTGAS",                       Shaded(kLamp),               [](const U& u) { return D(u.d.hotGas); }},
    {kTank, "TXT_SIDU_FAN_HEATSINK",                    Shaded(kLamp),               [](const U& u) { return D(u.d.fanHeatSink); }},
    {kTank, "TXT_SUMP_HEATER",                          Shaded(kLamp),               [](const U& u) { return D(u.d.sumpHeater); }},
    {kTank, "TXT_SIDU_FCU",                             Shaded(kLamp),               [](const U& u) { return D(u.d.fcu); }},
    {kPump, "TXT_SIDU_FLOW_SW",                         Shaded(kLamp),               [](const U& u) { return D(u.d.flowSwitch); }},
    {kGen4 | kGen5, "TXT_SIDU_SUCTION_TEMP",            Shaded(kCelsius),            [](const U& u) { return F2(u.sensor.m_aIduSuction[u.d.suction]); }},
    {kIdu4Tank, "TXT_HOT_WATER_STORAGE_TANK_HEATER",    Shaded(kLamp),               [](const U& u) { return D(u.d.tankHeater); }},

    {kIdu3, "TXT_SIDU_NUMBER",                          Shaded(kText.As(kDecimal)),  Address},
    {kIdu3, "TXT_SIDU_WATER_PUMP",                      Shaded(kText.As(kLamp)),     [](const U& u) { return D(u.d.waterPump); }},
    {kIdu3, "TXT_SIDU_HEATER_WATER_MODE",               Shaded(kText.As(kLamp)),     [](const U& u) { return D(u.d.heaterWaterMode); }},
    {kIdu3, "TXT_SIDU_HEAT_WATER_TEMP",                 Shaded(kCelsius),            [](const U& u) { return F2(u.Pipe(u.d.heatWater)); }},
    {kIdu3, "TXT_SIDU_HEATER",                          Shaded(kText.As(kLamp)),     [](const U& u) { return D(u.d.heater); }},
    {kIdu3, "TXT_SIDU_HEAT_SHINK_TEMP",                 Shaded(kCelsius),            [](const U& u) { return F2(u.sensor.m_dIduAux2[u.d.heatSink]); }},
    {kIdu3, "TXT_SIDU_CASECADE_HIGH_PRESSURE",          Shaded(kKilopascal),         [](const U& u) { return D(u.match.m_aFixedHighPressure[u.d.highPressure]); }},
    {kIdu3, "TXT_SIDU_CASECADE_LOW_PRESSURE",           Shaded(kKilopascal),         [](const U& u) { return D(u.match.m_aFixedLowPressure[u.d.lowPressure]); }},
    {kIdu3, "TXT_SIDU_CASECADE_COMP_TARGETTING",        Shaded(kHertz),              [](const U& u) { return D(u.d.compTarget); }},
    {kIdu3, "TXT_SIDU_CASECADE_COMP_CURRENT",           Shaded(kHertz),              [](const U& u) { return D(u.d.compTrace); }},
    {kIdu3, "TXT_COMP1_UP_VOLTAGE",                     Shaded(kVolts),              [](const U& u) { return D(u.d.compVoltage * 5); }},
    {kIdu3, "TXT_COMP1_UP_CURRENT",                     Shaded(kAmperes),            [](const U& u) { return Amperes(u.d.compCurrent); }},
    {kIdu3, "TXT_SIDU_CASECADE_EEV",                    Shaded(kPulses),             [](const U& u) { return D(u.d.eev); }},
    {kIdu3, "TXT_SIDU_WATER_IN_TEMP",                   Shaded(kCelsius),            [](const U& u) { return F2(u.Pipe(u.d.waterIn)); }},
    {kIdu3, "TXT_SIDU_WATER_OUT_TEMP",                  Shaded(kCelsius),            [](const U& u) { return F2(u.Pipe(u.d.waterOut)); }},
    {kIdu3, "TXT_SIDU_TEMP_GAP",                        kKelvin,                     WaterGap},
    {kIdu3, "TXT_SIDU_DISCHARGE_TEMP",                  Shaded(kCelsius),            [](const U& u) { return F2(u.sensor.m_aIduDischarge[u.d.discharge]); }},
    {kIdu3, "TXT_SIDU_CASECADE_ERROR",                  Shaded(kDecimal.As(kWhole)), CascadeError},
    {kIdu3, "TXT_SIDU_FCU",                             Shaded(kLamp),               [](const U& u) { return D(u.d.fcu); }},
    {kIdu3, "TXT_SIDU_BYPASS",                          Shaded(kLamp),               Bypass},
    {kIdu3, "TXT_SIDU_FLOW_SW",                         Shaded(kLamp),               [](const U& u) { return D(u.d.flowSwitch); }},
    {kIdu3, "TXT_SIDU_RELAY1",                          Shaded(kLamp),               [](const U& u) { return D(u.d.relay1); }},
    {kIdu3, "TXT_SIDU_RELAY2",                          Shaded(kLamp),               [](const U& u) { return D(u.d.relay2); }},
    {kIdu3, "TXT_SIDU_4WAY",                            Shaded(kLamp),               [](const U& u) { return D(u.d.fourWay); }},
    {kIdu3, "TXT_HOTGAS",                               Shaded(kLamp),               [](const U& u) { return D(u.d.hotGas); }},
    {kIdu3, "TXT_SIDU_TEMP_CHOICE",                     Shaded(kLamp),               [](const U& u) { return D(u.d.tempChoice); }},
    {kIdu3, "TXT_SIDU_AIR_OUT_TEMP_TARGETTING",         kCelsius,                    [](const U& u) { return D(u.d.airOutTarget); }},
    {kIdu3, "TXT_SIDU_HEAT_WATER_ACTIVE",               Shaded(kLamp),               [](const U& u) { return D(u.d.heatWaterActive); }},
    {kIdu3, "TXT_SIDU_HEAT_WATER_TEMP_TARGETTING",      kCelsius,                    [](const U& u) { return D(u.d.heatWaterTarget); }},
};

constexpr Row<U> kShowcaseRows[] = {
    {kAll & ~kIdu2, "TXT_SIDU_NUMBER",              Shaded(kDecimal), Address},
    {kGen5, "TXT_SIDU_SHOWCASE_TYPE",               Shaded(kText),    ControllerType},
    {kGen5, "TXT_SIDU_SHOWCASE_OPER_STATE",         Shaded(kLamp),    [](const U& u) { return D(u.d.operation); }},
    {kGen5, "TXT_SIDU_SHOWCASE_OPER_DEFROST",       Shaded(kLamp),    [](const U& u) { return D(u.d.defrost); }},
    {kGen5, "TXT_SIDU_SHOWCASE_OPER_REFRIGERATION", Shaded(kLamp),    [](const U& u) { return D(u.d.refrigeration); }},
    {kGen5, "TXT_SIDU_SHOWCASE_TROUBLE_DEFROSTING", Shaded(kLamp),    [](const U& u) { return D(u.d.troubleDefrosting); }},
    {kGen5, "TXT_IDU_CENTRAL_CONTROL_ADDRESS",      Shaded(kDecimal), [](const U& u) { return D(u.row.central); }},
    {kGen5, "TXT_SIDU_SHOWCASE_AIR_TEMP",           Shaded(kCelsius), [](const U& u) { return Tenths(u.d.airTemp); }},
    {kGen5, "TXT_SIDU_SHOWCASE_DEFROST_TEMP",       Shaded(kCelsius), [](const U& u) { return Tenths(u.d.defrostTemp); }},
    {kGen5, "TXT_IDU_PIPE_IN_TEMP",                 Shaded(kCelsius), [](const U& u) { return Tenths(u.d.pipeInTemp); }},
    {kGen5, "TXT_IDU_PIPE_OUT_TEMP",                Shaded(kCelsius), [](const U& u) { return Tenths(u.d.pipeOutTemp); }},
    {kGen5, "TXT_SIDU_CASECADE_EEV",                Shaded(kPulses),  [](const U& u) { return D(u.row.eev); }},
    {kGen5, "TXT_SIDU_CASECADE_ERROR",              Shaded(kWhole),   [](const U& u) { return D(u.d.error); }},
    {kGen5, "TXT_SIDU_SHOWCASE_TARGET_TEMP",        Shaded(kCelsius), [](const U& u) { return Tenths(u.d.targetTemp); }},
    {kGen5, "TXT_SIDU_SHOWCASE_THERMO_GAP_TEMP",    Shaded(kKelvin),  [](const U& u) { return Tenths(u.d.thermoGap); }},
    {kGen5, "TXT_SH_TARGETTING",                    Shaded(kKelvin),  [](const U& u) { return D(u.d.gapTarget); }},
};

// clang-format on
} // namespace

std::span<const Row<SpecialUnit>> SpecialBlock(int kind, SpecialVariant variant)
{
    const std::span<const Row<U>> kBlocks[] = {{},       kAwhpRows, kDxcRows,     kFauRows,
                                               kGhuRows, kWhuRows,  kCascadeRows, kShowcaseRows};
    if (kind < kAWHP || kind > kSHOWCASE || CountRows(kBlocks[kind], variant) == 0)
        return {};
    return kBlocks[kind];
}
