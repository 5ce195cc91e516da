#pragma once

#include "cycle/Circuit.h"

// The places of a circuit where something is measured or switched, each with its short caption. A model binds its items
// to them; the pieces of drawing know where each one lies.
namespace Cycle
{
// clang-format off
// Pressures
inline constexpr Spot kHighPressure {"TXT_CY_HIGH_PRESSURE", Gauge::Pressure};
inline constexpr Spot kMidPressure  {"TXT_CY_MID_PRESSURE",  Gauge::Pressure};
inline constexpr Spot kLowPressure  {"TXT_CY_LOW_PRESSURE",  Gauge::Pressure};

// Compressors
inline constexpr Spot kInverter1          {"TXT_CY_INVERTER1",           Gauge::Hertz};
inline constexpr Spot kInverter2          {"TXT_CY_INVERTER2",           Gauge::Hertz};
inline constexpr Spot kRunTime            {"TXT_CY_RUN_TIME",            Gauge::Plain};
inline constexpr Spot kFixed1             {"TXT_CY_FIXED1",              Gauge::OnOff};
inline constexpr Spot kFixed2             {"TXT_CY_FIXED2",              Gauge::OnOff};
inline constexpr Spot kDischarge1         {"TXT_CY_DISCHARGE1",          Gauge::Temperature};
inline constexpr Spot kDischarge2         {"TXT_CY_DISCHARGE2",          Gauge::Temperature};
inline constexpr Spot kFixedDischarge1    {"TXT_CY_FIXED_DISCHARGE1",    Gauge::Temperature};
inline constexpr Spot kFixedDischarge2    {"TXT_CY_FIXED_DISCHARGE2",    Gauge::Temperature};
inline constexpr Spot kDischargeSuperheat {"TXT_CY_DISCHARGE_SUPERHEAT", Gauge::Difference};
inline constexpr Spot kSuction            {"TXT_CY_SUCTION",             Gauge::Temperature};
inline constexpr Spot kAccumulatorSuction {"TXT_CY_ACCUMULATOR_SUCTION", Gauge::Temperature};
inline constexpr Spot kInjectionEev1      {"TXT_CY_INJECTION_EEV1",      Gauge::Pulses};
inline constexpr Spot kInjectionEev2      {"TXT_CY_INJECTION_EEV2",      Gauge::Pulses};
inline constexpr Spot kOilEev             {"TXT_CY_OIL_EEV",             Gauge::Pulses};
inline constexpr Spot kHotGasEev          {"TXT_CY_HOT_GAS_EEV",         Gauge::Pulses};
inline constexpr Spot kLowerBypassEev     {"TXT_CY_LOWER_BYPASS_EEV",    Gauge::Pulses};
inline constexpr Spot kUpperBypassEev     {"TXT_CY_UPPER_BYPASS_EEV",    Gauge::Pulses};

// The source side
inline constexpr Spot kFan1       {"TXT_CY_FAN1",        Gauge::Rpm};
inline constexpr Spot kFan2       {"TXT_CY_FAN2",        Gauge::Rpm};
inline constexpr Spot kAir        {"TXT_CY_AIR",         Gauge::Temperature};
inline constexpr Spot kHumidity   {"TXT_CY_HUMIDITY",    Gauge::Percent};
inline constexpr Spot kCoil       {"TXT_CY_COIL",        Gauge::Temperature};
inline constexpr Spot kCoilOut    {"TXT_CY_COIL_OUT",    Gauge::Temperature};
inline constexpr Spot kCoilUpper  {"TXT_CY_COIL_UPPER",  Gauge::Temperature};
inline constexpr Spot kCoilLower  {"TXT_CY_COIL_LOWER",  Gauge::Temperature};
inline constexpr Spot kCoil2      {"TXT_CY_COIL2",       Gauge::Temperature};
inline constexpr Spot kCoil2Upper {"TXT_CY_COIL2_UPPER", Gauge::Temperature};
inline constexpr Spot kCoil2Lower {"TXT_CY_COIL2_LOWER", Gauge::Temperature};
inline constexpr Spot kSourceIn   {"TXT_CY_SOURCE_IN",   Gauge::Temperature};
inline constexpr Spot kSourceOut  {"TXT_CY_SOURCE_OUT",  Gauge::Temperature};
inline constexpr Spot kMainEev    {"TXT_CY_MAIN_EEV",    Gauge::Pulses};
inline constexpr Spot kSubEev     {"TXT_CY_SUB_EEV",     Gauge::Pulses};

// The liquid line: the subcooler, and before it the exchanger for injection, bypass or intercooling
inline constexpr Spot kSubcoolerEev  {"TXT_CY_SUBCOOLER_EEV",  Gauge::Pulses};
inline constexpr Spot kSubcoolerIn   {"TXT_CY_SUBCOOLER_IN",   Gauge::Temperature};
inline constexpr Spot kSubcoolerOut  {"TXT_CY_SUBCOOLER_OUT",  Gauge::Temperature};
inline constexpr Spot kEconomiserEev {"TXT_CY_ECONOMISER_EEV", Gauge::Pulses};
inline constexpr Spot kEconomiserIn  {"TXT_CY_ECONOMISER_IN",  Gauge::Temperature};
inline constexpr Spot kEconomiserOut {"TXT_CY_ECONOMISER_OUT", Gauge::Temperature};
inline constexpr Spot kLiquidPipe    {"TXT_CY_LIQUID_PIPE",    Gauge::Temperature};

// The load side
inline constexpr Spot kLoadEev     {"TXT_CY_LOAD_EEV",     Gauge::Pulses};
inline constexpr Spot kLoadEev2    {"TXT_CY_LOAD_EEV2",    Gauge::Pulses};
inline constexpr Spot kLoadInlet   {"TXT_CY_LOAD_INLET",   Gauge::Temperature};
inline constexpr Spot kLoadOutlet  {"TXT_CY_LOAD_OUTLET",  Gauge::Temperature};
inline constexpr Spot kWaterIn     {"TXT_CY_WATER_IN",     Gauge::Temperature};
inline constexpr Spot kWaterOut    {"TXT_CY_WATER_OUT",    Gauge::Temperature};
inline constexpr Spot kIndoorFan   {"TXT_CY_INDOOR_FAN",   Gauge::Rpm};
inline constexpr Spot kIduEev      {"TXT_CY_IDU_EEV",      Gauge::Pulses};
inline constexpr Spot kIduPipeIn   {"TXT_CY_IDU_PIPE_IN",  Gauge::Temperature};
inline constexpr Spot kIduPipeOut  {"TXT_CY_IDU_PIPE_OUT", Gauge::Temperature};
inline constexpr Spot kIduColumn9  {"TXT_CY_IDU_COLUMN9",  Gauge::Plain};
inline constexpr Spot kIduColumn14 {"TXT_CY_IDU_COLUMN14", Gauge::Plain};

// Beside the circuit
inline constexpr Spot kHeatSink   {"TXT_CY_HEAT_SINK",   Gauge::Temperature};
inline constexpr Spot kControlBox {"TXT_CY_CONTROL_BOX", Gauge::Temperature};
inline constexpr Spot kNoise      {"TXT_CY_NOISE",       Gauge::Plain};

// Lamps
inline constexpr Spot kHotGasValve            {"TXT_CY_HOT_GAS_VALVE",            Gauge::OnOff};
inline constexpr Spot kOilReturnValve         {"TXT_CY_OIL_RETURN_VALVE",         Gauge::OnOff};
inline constexpr Spot kEqualiserValve         {"TXT_CY_EQUALISER_VALVE",          Gauge::OnOff};
inline constexpr Spot kReceiverInValve        {"TXT_CY_RECEIVER_IN_VALVE",        Gauge::OnOff};
inline constexpr Spot kReceiverOutValve       {"TXT_CY_RECEIVER_OUT_VALVE",       Gauge::OnOff};
inline constexpr Spot kInjectionValve         {"TXT_CY_INJECTION_VALVE",          Gauge::OnOff};
inline constexpr Spot kInverterInjectionValve {"TXT_CY_INVERTER_INJECTION_VALVE", Gauge::OnOff};
inline constexpr Spot kFixedInjectionValve    {"TXT_CY_FIXED_INJECTION_VALVE",    Gauge::OnOff};
inline constexpr Spot kCoilUpperValve         {"TXT_CY_COIL_UPPER_VALVE",         Gauge::OnOff};
inline constexpr Spot kCoilLowerValve         {"TXT_CY_COIL_LOWER_VALVE",         Gauge::OnOff};
inline constexpr Spot kCoilGasValve           {"TXT_CY_COIL_GAS_VALVE",           Gauge::OnOff};
inline constexpr Spot kCheckValve             {"TXT_CY_CHECK_VALVE",              Gauge::OnOff};
inline constexpr Spot kStageValve             {"TXT_CY_STAGE_VALVE",              Gauge::OnOff};
inline constexpr Spot kFourWayValve           {"TXT_CY_FOUR_WAY_VALVE",           Gauge::OnOff};
inline constexpr Spot kWaterPump              {"TXT_CY_WATER_PUMP",               Gauge::OnOff};
inline constexpr Spot kOilLevel               {"TXT_CY_OIL_LEVEL",                Gauge::OnOff};
inline constexpr Spot kHeatSinkFan            {"TXT_CY_HEAT_SINK_FAN",            Gauge::OnOff};
inline constexpr Spot kThermo                 {"TXT_CY_THERMO",                   Gauge::OnOff};

// Gas heat pumps
inline constexpr Spot kEngineSpeed    {"TXT_CY_ENGINE_SPEED",     Gauge::Rpm};
inline constexpr Spot kEngineRoom     {"TXT_CY_ENGINE_ROOM",      Gauge::Temperature};
inline constexpr Spot kExhaust        {"TXT_CY_EXHAUST",          Gauge::Temperature};
inline constexpr Spot kThrottle       {"TXT_CY_THROTTLE",         Gauge::Plain};
inline constexpr Spot kCoolant        {"TXT_CY_COOLANT",          Gauge::Temperature};
inline constexpr Spot kEngineThreeWay {"TXT_CY_ENGINE_THREE_WAY", Gauge::Pulses};
inline constexpr Spot kPlateThreeWay  {"TXT_CY_PLATE_THREE_WAY",  Gauge::Pulses};
inline constexpr Spot kPlateEev1      {"TXT_CY_PLATE_EEV1",       Gauge::Pulses};
inline constexpr Spot kPlateEev2      {"TXT_CY_PLATE_EEV2",       Gauge::Pulses};
inline constexpr Spot kPlateOut       {"TXT_CY_PLATE_OUT",        Gauge::Temperature};
inline constexpr Spot kGasOut         {"TXT_CY_GAS_OUT",          Gauge::Temperature};
inline constexpr Spot kSeparatorOil   {"TXT_CY_SEPARATOR_OIL",    Gauge::Temperature};
inline constexpr Spot kCompressorOil1 {"TXT_CY_COMPRESSOR_OIL1",  Gauge::Temperature};
inline constexpr Spot kCompressorOil2 {"TXT_CY_COMPRESSOR_OIL2",  Gauge::Temperature};
inline constexpr Spot kKitIn          {"TXT_CY_KIT_IN",           Gauge::Temperature};
inline constexpr Spot kKitOut         {"TXT_CY_KIT_OUT",          Gauge::Temperature};
inline constexpr Spot kKitCoolantIn   {"TXT_CY_COOLANT_IN",       Gauge::Temperature};
inline constexpr Spot kKitCoolantOut  {"TXT_CY_COOLANT_OUT",      Gauge::Temperature};
inline constexpr Spot kOilValve1      {"TXT_CY_OIL_VALVE1",       Gauge::OnOff};
inline constexpr Spot kOilValve2      {"TXT_CY_OIL_VALVE2",       Gauge::OnOff};
inline constexpr Spot kCapacityValve1 {"TXT_CY_CAPACITY_VALVE1",  Gauge::OnOff};
inline constexpr Spot kCapacityValve2 {"TXT_CY_CAPACITY_VALVE2",  Gauge::OnOff};
inline constexpr Spot kClutch1        {"TXT_CY_CLUTCH1",          Gauge::OnOff};
inline constexpr Spot kClutch2        {"TXT_CY_CLUTCH2",          Gauge::OnOff};
inline constexpr Spot kFuelValve1     {"TXT_CY_FUEL_VALVE1",      Gauge::OnOff};
inline constexpr Spot kFuelValve2     {"TXT_CY_FUEL_VALVE2",      Gauge::OnOff};
inline constexpr Spot kBypassValve    {"TXT_CY_BYPASS_VALVE",     Gauge::OnOff};
inline constexpr Spot kCoolantLevel   {"TXT_CY_COOLANT_LEVEL",    Gauge::OnOff};
inline constexpr Spot kEnginePump     {"TXT_CY_ENGINE_PUMP",      Gauge::OnOff};

// Turbo chillers
inline constexpr Spot kGuideVane       {"TXT_CY_GUIDE_VANE",        Gauge::Plain};
inline constexpr Spot kDiffuserVane    {"TXT_CY_DIFFUSER_VANE",     Gauge::Plain};
inline constexpr Spot kHotGasOpening   {"TXT_CY_HOT_GAS_OPENING",   Gauge::Plain};
inline constexpr Spot kOilTankPressure {"TXT_CY_OIL_TANK_PRESSURE", Gauge::Pressure};
inline constexpr Spot kOilPumpPressure {"TXT_CY_OIL_PUMP_PRESSURE", Gauge::Pressure};
inline constexpr Spot kBearing         {"TXT_CY_BEARING",           Gauge::Temperature};
inline constexpr Spot kWindingR        {"TXT_CY_WINDING_R",         Gauge::Temperature};
inline constexpr Spot kWindingS        {"TXT_CY_WINDING_S",         Gauge::Temperature};
inline constexpr Spot kWindingT        {"TXT_CY_WINDING_T",         Gauge::Temperature};

// Absorption chillers
inline constexpr Spot kCondensing    {"TXT_CY_CONDENSING",     Gauge::Temperature};
inline constexpr Spot kEvaporating   {"TXT_CY_EVAPORATING",    Gauge::Temperature};
inline constexpr Spot kAbsorber      {"TXT_CY_ABSORBER",       Gauge::Temperature};
inline constexpr Spot kHighGenerator {"TXT_CY_HIGH_GENERATOR", Gauge::Temperature};
inline constexpr Spot kLowGenerator  {"TXT_CY_LOW_GENERATOR",  Gauge::Temperature};
inline constexpr Spot kGenerator     {"TXT_CY_GENERATOR",      Gauge::Temperature};
inline constexpr Spot kSolutionPump  {"TXT_CY_SOLUTION_PUMP",  Gauge::Plain};
inline constexpr Spot kControlValve  {"TXT_CY_CONTROL_VALVE",  Gauge::Plain};
inline constexpr Spot kSteamDrain    {"TXT_CY_STEAM_DRAIN",    Gauge::Temperature};
inline constexpr Spot kHotWaterIn    {"TXT_CY_HOT_WATER_IN",   Gauge::Temperature};
inline constexpr Spot kHotWaterOut   {"TXT_CY_HOT_WATER_OUT",  Gauge::Temperature};
// clang-format on
} // namespace Cycle
