#include "decoders/odu/PrtcScrewChiller.h"

#include "proto/SystemState.h"

// The rows name their registers. Besides those:
//   discrete input 0    it runs
//   input register 89   model: 3000 cooled by air, all else by water

namespace
{
using namespace chiller;

enum : unsigned { kAir = 1, kWater = 2, kBoth = 3 };
constexpr int kModel = 89;

// In percent, by three inputs of which the first that is on counts. At rest none is on, as at full load.
template <int Runs, int First>
Cell Load(const ChillerRegisters& r)
{
    const auto& on = r.discrete;
    return D(!on[Runs] ? 0 : on[First] ? 25 : on[First + 1] ? 50 : on[First + 2] ? 75 : 100);
}

Cell Unknown(const ChillerRegisters&)
{
    return Literal("-");
}

// clang-format off
constexpr Pair<ChillerRegisters> kTargets[] = {
    {kBoth,  1, 1, "TXT_CHILLER_SETTING_COOLINGWATER_TEMP_OUT", kCelsius,    Of::First, HoldingTenths<2>},
    {kAir,   1, 2, "TXT_CHILLER_HIGH_PRESSURE_TRACE",           kKilopascal, Of::First, InputPressure<47>},
    {kWater, 1, 2, "TXT_CHILLER_HIGH_PRESSURE_TRACE",           kKilopascal, Of::First, InputPressure<27>},
    {kAir,   1, 3, "TXT_CHILLER_LOW_PRESSURE_TRACE",            kKilopascal, Of::First, InputPressure<46>},
    {kWater, 1, 3, "TXT_CHILLER_LOW_PRESSURE_TRACE",            kKilopascal, Of::First, InputPressure<26>},
    {kBoth,  2, 1, "TXT_CHILLER_SETTING_ICE_TEMP_OUT",          kCelsius,    Of::First, HoldingTenths<3>},
    {kBoth,  2, 2, "TXT_CHILLER_SETTING_COMP_TEMP_IN",          kCelsius,    Of::First, InputTenths<42>},
    {kBoth,  2, 3, "TXT_CHILLER_SETTING_COMP_TEMP_OUT",         kCelsius,    Of::First, InputTenths<40>},
    {kBoth,  3, 1, "TXT_CHILLER_SETTING_TEMP_RUN",              kCelsius,    Of::First, RunTemperature},
    {kBoth,  3, 2, "TXT_CHILLER_HIGH_PRESSURE2_TRACE",          kKilopascal, Of::First, InputPressure<67>},
    {kBoth,  3, 3, "TXT_CHILLER_LOW_PRESSURE2_TRACE",           kKilopascal, Of::First, InputPressure<66>},
    {kBoth,  4, 1, "TXT_CHILLER_SETTING_TEMP_STOP",             kCelsius,    Of::First, StopTemperature},
    {kAir,   4, 2, "TXT_CHILLER_SETTING_COMP2_TEMP_IN",         kCelsius,    Of::First, InputTenths<62>},
    {kWater, 4, 2, "TXT_CHILLER_SETTING_COMP2_TEMP_IN",         kCelsius,    Of::First, InputTenths<64>},
    {kAir,   4, 3, "TXT_CHILLER_SETTING_COMP2_TEMP_OUT",        kCelsius,    Of::First, InputTenths<60>},
    {kWater, 4, 3, "TXT_CHILLER_SETTING_COMP2_TEMP_OUT",        kCelsius,    Of::First, InputTenths<65>},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<ChillerRegisters> kOnOff1[] = {
    {kBoth,  "TXT_CHILLER_STATE_COMP_TRC",         kLamp,         Bit<10>},
    {kBoth,  "TXT_CHILLER_STATE_COOLINGWATER_TRC", kLamp,         Bit<12>},
    {kBoth,  "TXT_CHILLER_STATE_COOLANT_TRC",      kLamp,         Bit<13>},
    {kBoth,  "TXT_CHILLER_STATE_ABNORMAL_TRC",     kFault,        Bit<17>},
    {kBoth,  "TXT_CHILLER_SIGNAL_ABNORMAL_TRC",    kFault,        Unknown},
    {kAir,   "TXT_CHILLER_STATE_PRESSURE_DIFF",    kLamp,         Bit<93>},
    {kWater, "TXT_CHILLER_STATE_PRESSURE_DIFF",    kLamp,         Bit<60>},
    {kAir,   "TXT_CHILLER_STATE_OIL_TRC",          kLamp,         Bit<94>},
    {kWater, "TXT_CHILLER_STATE_OIL_TRC",          kLamp,         Bit<61>},
    {kAir,   "TXT_CHILLER_STATE_MOTOR_TRC",        kLamp,         Bit<95>},
    {kWater, "TXT_CHILLER_STATE_MOTOR_TRC",        kLamp,         Bit<62>},
    {kAir,   "TXT_CHILLER_STATE_OPER_TRC",         kLamp,         Bit<96>},
    {kWater, "TXT_CHILLER_STATE_OPER_TRC",         kLamp,         Bit<63>},
    {kAir,   "TXT_CHILLER_STATE_COMP2_TRC",        kLamp,         Bit<11>},
    {kWater, "TXT_CHILLER_STATE_COMP2_TRC",        kLamp,         Bit<14>},
};

constexpr Row<ChillerRegisters> kOnOff2[] = {
    {kAir,   "TXT_CHILLER_STATE_PRESSURE2_DIFF", kLamp, Bit<125>},
    {kWater, "TXT_CHILLER_STATE_PRESSURE2_DIFF", kLamp, Bit<120>},
    {kAir,   "TXT_CHILLER_STATE_OIL2_TRC",       kLamp, Bit<126>},
    {kWater, "TXT_CHILLER_STATE_OIL2_TRC",       kLamp, Bit<121>},
    {kAir,   "TXT_CHILLER_STATE_MOTOR2_TRC",     kLamp, Bit<127>},
    {kWater, "TXT_CHILLER_STATE_MOTOR2_TRC",     kLamp, Bit<122>},
    {kAir,   "TXT_CHILLER_STATE_OPER2_TRC",      kLamp, Bit<128>},
    {kWater, "TXT_CHILLER_STATE_OPER2_TRC",      kLamp, Bit<123>},
    {kAir,   "TXT_CHILLER_STATE_FAN1_DEW",       kLamp, Bit<83>},
    {kWater, "TXT_CHILLER_STATE_FAN_COONLANT",   kLamp, Bit<83>},
    {kAir,   "TXT_CHILLER_STATE_FAN2_DEW",       kLamp, Bit<84>},
    {kWater, "TXT_CHILLER_OPER_COOLANT_PUMP",    kLamp, Bit<84>},
    {kAir,   "TXT_CHILLER_STATE_FAN3_DEW",       kLamp, Bit<85>},
    {kWater, "TXT_CHILLER_STATE_ICE_MODE",       kLamp, Bit<85>},
    {kAir,   "TXT_CHILLER_STATE_FAN1_DEW2",      kLamp, Bit<115>},
    {kAir,   "TXT_CHILLER_STATE_FAN2_DEW2",      kLamp, Bit<116>},
    {kAir,   "TXT_CHILLER_STATE_FAN3_DEW2",      kLamp, Bit<117>},
};

constexpr Row<ChillerRegisters> kActuators[] = {
    {kBoth,  "TXT_CHILLER_VALVE_COMP",  Shaded(kPulses),            Load<10, 80>},
    {kBoth,  "TXT_CHILLER_VALVE_PID",   Shaded(kPulses.As(kWhole)), Input<7>},
    {kAir,   "TXT_CHILLER_VALVE_COMP2", kPulses,                    Load<11, 112>},
    {kWater, "TXT_CHILLER_VALVE_COMP2", kPulses,                    Load<14, 128>},
    {kBoth,  "TXT_CHILLER_VALVE_PID2",  kPulses.As(kWhole),         Input<9>},
};

constexpr Row<ChillerRegisters> kSensors1[] = {
    {kBoth,  "TXT_CHILLER_COOLINGWATER_TEMP_IN",  kCelsius,         InputTenths<20>},
    {kBoth,  "TXT_CHILLER_COOLINGWATER_TEMP_OUT", kCelsius,         InputTenths<21>},
    {kBoth,  "TXT_CHILLER_COOLANT_TEMP_IN",       kCelsius,         InputTenths<24>},
    {kBoth,  "TXT_CHILLER_COOLANT_TEMP_OUT",      kCelsius,         InputTenths<25>},
    {kAir,   "TXT_CONDENSING_TEMP",               Shaded(kCelsius), InputTenths<55>},
    {kWater, "TXT_CONDENSING_TEMP",               Shaded(kCelsius), InputTenths<4>},
    {kAir,   "TXT_EVAPORATING_TEMP",              Shaded(kCelsius), InputTenths<54>},
    {kWater, "TXT_EVAPORATING_TEMP",              Shaded(kCelsius), InputTenths<3>},
    {kAir,   "TXT_CONDENSINGB_TEMP",              kCelsius,         InputTenths<75>},
    {kWater, "TXT_CONDENSINGB_TEMP",              kCelsius,         InputTenths<15>},
    {kAir,   "TXT_EVAPORATINGB_TEMP",             kCelsius,         InputTenths<74>},
    {kWater, "TXT_EVAPORATINGB_TEMP",             kCelsius,         InputTenths<14>},
};

constexpr Row<ChillerRegisters> kSensors2[] = {
    {kBoth, "TXT_CHILLER_CURRENT",  kAmperes,       InputTenths<48>},
    {kBoth, "TXT_CHILLER_VOLTAGE",  Shaded(kVolts), Input<49>},
    {kBoth, "TXT_CHILLER_PCS",      kWatts,         Input<50>},
    {kBoth, "TXT_CHILLER_CURRENT2", kAmperes,       InputTenths<68>},
    {kBoth, "TXT_CHILLER_VOLTAGE2", Shaded(kVolts), Input<69>},
    {kBoth, "TXT_CHILLER_PCS2",     kWatts,         Input<70>},
};

constexpr Row<ChillerRegisters> kEmergency[] = {
    {kBoth,  "TXT_EMERGENCY_COOLINGWATER_P",           kKelvin,             HoldingTenths<4>},
    {kBoth,  "TXT_EMERGENCY_COOLINGWATER_I",           kWhole,              Holding<5>},
    {kBoth,  "TXT_EMERGENCY_COOLINGWATER_D",           kWhole,              Holding<6>},
    {kBoth,  "TXT_EMERGENCY_TEMP_AUTORUN",             kCelsius,            HoldingTenths<7>},
    {kBoth,  "TXT_EMERGENCY_TEMP_AUTOSTOP",            kCelsius,            HoldingTenths<8>},
    {kBoth,  "TXT_EMERGENCY_MOTOR_CURRENT",            kWhole,              Holding<11>},
    {kBoth,  "TXT_EMERGENCY_SETTING_COOLANT_IN",       kCelsius,            Holding<12>},
    {kBoth,  "TXT_CHILLER_STATE_ICE_MODE",             kWhole,              Holding<39>},
    {kBoth,  "TXT_EMERGENCY_COOLANTWATER_P",           kKelvin,             HoldingTenths<13>},
    {kBoth,  "TXT_EMERGENCY_COOLANTWATER_I",           kWhole,              Holding<14>},
    {kBoth,  "TXT_EMERGENCY_COOLANTWATER_D",           kWhole,              Holding<15>},
    {kAir,   "TXT_EMERGENCY_MOTOR_RATING_CURRENT",     kAmperes.As(kWhole), Holding<42>},
    {kWater, "TXT_EMERGENCY_MOTOR_RATING_CURRENT",     kAmperes.As(kWhole), Holding<46>},
    {kAir,   "TXT_EMERGENCY_MOTOR2_RATING_CURRENT",    kAmperes.As(kWhole), Holding<43>},
    {kWater, "TXT_EMERGENCY_MOTOR2_RATING_CURRENT",    kAmperes.As(kWhole), Holding<48>},
    {kBoth,  "TXT_EMERGENCY_CHOICE_RECYCLE_WAY",       kWhole,              Holding<60>},
    {kBoth,  "TXT_EMERGENCY_CHOICE_RECYCLE_TIME",      kWhole,              Holding<61>},
    {kBoth,  "TXT_EMERGENCY_LAG_RUN_CT",               kWhole,              Holding<62>},
    {kBoth,  "TXT_EMERGENCY_LAG_RUN_TIME",             kWhole,              Holding<63>},
    {kBoth,  "TXT_EMERGENCY_LAG_STOP_CT",              kWhole,              Holding<64>},
    {kBoth,  "TXT_EMERGENCY_LAG_STOP_TIME",            kWhole,              Holding<65>},
    {kBoth,  "TXT_EMERGENCY_COOLINGWATER_DIFF",        Unflagged(kKelvin),  HoldingTenths<70>},
    {kBoth,  "TXT_EMERGENCY_TEMP_COMP_DISCHARGE_HIGH", kCelsius,            HoldingTenths<73>},
    {kBoth,  "TXT_EMERGENCY_TEMP_DEW_LOW",             kCelsius,            HoldingTenths<76>},
    {kBoth,  "TXT_EMERGENCY_PRESS_DEW_LOW",            kKilopascal,         HoldingPressure<77>},
    {kBoth,  "TXT_EMERGENCY_PRESS_COND_HIGH",          kKilopascal,         HoldingPressure<78>},
};
// clang-format on
} // namespace

const ModbusDecoder::Class PrtcScrewChiller::kClass = {
    40, 39, kTargets, {kOnOff1, kOnOff2}, {kActuators}, {kSensors1, kSensors2}, kEmergency, true};

PrtcScrewChiller::PrtcScrewChiller() : ModbusDecoder(kClass)
{
    SetMultiLang();
}

unsigned PrtcScrewChiller::Variant() const
{
    return g_Proto.nModelType == Type::ScrewAir ? kAir : kWater;
}

void PrtcScrewChiller::OnReply(int function, int block)
{
    if (function == kReadInputs && block == kClass.secondInputBlock &&
        Knows(std::span(m_registers.input).subspan(block, kModel + 1 - block)))
        HearModel(m_registers.input[kModel] == 3000 ? Type::ScrewAir : Type::Screw);
}

void PrtcScrewChiller::SetModelSection()
{
    PostModelLines(m_registers.discrete[0], Variant() == kAir ? "Screw A" : "Screw W");
}
