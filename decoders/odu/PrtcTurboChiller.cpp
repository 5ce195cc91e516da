#include "decoders/odu/PrtcTurboChiller.h"

#include "proto/CommandState.h"
#include "proto/SystemState.h"

// The rows name their registers. Besides those:
//   discrete input 0      it runs
//   input register 84     stands where others have their version
//   holding register 48   model: 0 to 2 and 4 one compressor, 3 and 5 two
//   holding register 54   1: with one compressor, input registers 28 and 29 are levels; else flows

namespace
{
using namespace chiller;

enum : unsigned { kTwo = 1, kOneFlow = 2, kOneLevel = 4, kOne = kOneFlow | kOneLevel, kBoth = kTwo | kOne };

// For what is never below zero, and may be above 3276.7.
template <int N>
Cell UnsignedTenths(const ChillerRegisters& r)
{
    return Tenths(std::uint16_t(r.input[N]));
}

// clang-format off
constexpr Pair<ChillerRegisters> kTargets[] = {
    {kBoth,     1, 1, "TXT_CHILLER_SETTING_COOLINGWATER_TEMP_OUT", kCelsius,     Of::First, HoldingTenths<2>},
    {kBoth,     1, 2, "TXT_CHILLER_HIGH_PRESSURE_TRACE",           kKilopascal,  Of::First, InputPressure<27>},
    {kBoth,     1, 3, "TXT_CHILLER_LOW_PRESSURE_TRACE",            kKilopascal,  Of::First, InputPressure<26>},
    {kBoth,     2, 1, "TXT_CHILLER_SETTING_TEMP_RUN",              kCelsius,     Of::First, RunTemperature},
    {kBoth,     2, 2, "TXT_CHILLER_OILTANK_PRESSURE_TRACE",        kKilopascal,  Of::First, InputPressure<46>},
    {kBoth,     2, 3, "TXT_CHILLER_OILPUMP_PRESSURE_TRACE",        kKilopascal,  Of::First, InputPressure<47>},
    {kBoth,     3, 1, "TXT_CHILLER_SETTING_TEMP_STOP",             kCelsius,     Of::First, StopTemperature},
    {kTwo,      3, 2, "TXT_CHILLER_HIGH_PRESSURE2_TRACE",          kKilopascal,  Of::First, InputPressure<29>},
    {kTwo,      3, 3, "TXT_CHILLER_LOW_PRESSURE2_TRACE",           kKilopascal,  Of::First, InputPressure<28>},
    {kOneFlow,  3, 2, "TXT_CHILLER_COOLINGWATER_TRACE",            kCubicMetres, Of::First, Input<28>},
    {kOneFlow,  3, 3, "TXT_CHILLER_COOLANT_TRACE",                 kCubicMetres, Of::First, Input<29>},
    {kOneLevel, 3, 2, "TXT_CHILLER_ECO_LEVEL_TRACE",               kWhole,       Of::First, InputTenths<28>},
    {kOneLevel, 3, 3, "TXT_CHILLER_CON_LEVEL_TRACE",               kWhole,       Of::First, InputTenths<29>},
    {kTwo,      4, 2, "TXT_CHILLER_OILTANK2_PRESSURE_TRACE",       kKilopascal,  Of::First, InputPressure<66>},
    {kTwo,      4, 3, "TXT_CHILLER_OILPUMP2_PRESSURE_TRACE",       kKilopascal,  Of::First, InputPressure<67>},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<ChillerRegisters> kOnOff1[] = {
    {kBoth, "TXT_CHILLER_STATE_COMP_TRC",         kLamp,         Bit<10>},
    {kBoth, "TXT_CHILLER_STATE_COOLINGWATER_TRC", kLamp,         Bit<12>},
    {kBoth, "TXT_CHILLER_STATE_COOLANT_TRC",      kLamp,         Bit<13>},
    {kBoth, "TXT_CHILLER_STATE_ALARM_TRC",        kFault,        Bit<16>},
    {kBoth, "TXT_CHILLER_STATE_ABNORMAL_TRC",     kFault,        Bit<17>},
    {kBoth, "TXT_CHILLER_STATE_OILPUMP_LOAD",     kLamp,         Bit<90>},
    {kBoth, "TXT_CHILLER_STATE_COMP_MOTOR_TRC",   kLamp,         Bit<92>},
    {kBoth, "TXT_CHILLER_STATE_COMP_START",       kLamp,         Bit<93>},
    {kBoth, "TXT_CHILLER_ERROR_COMP_START",       kFault,        Bit<94>},
    {kBoth, "TXT_CHILLER_STATE_BUZZER",           kFault,        Bit<82>},
};

constexpr Row<ChillerRegisters> kOnOff2[] = {
    {kBoth, "TXT_CHILLER_OPER_OIL_HEATER",       kLamp,  Bit<80>},
    {kBoth, "TXT_CHILLER_OPER_OIL_PUMP",         kLamp,  Bit<81>},
    {kTwo,  "TXT_CHILLER_STATE_OILPUMP2_LOAD",   kLamp,  Bit<122>},
    {kTwo,  "TXT_CHILLER_STATE_COMP2_MOTOR_TRC", kLamp,  Bit<124>},
    {kTwo,  "TXT_CHILLER_STATE_COMP2_START",     kLamp,  Bit<125>},
    {kTwo,  "TXT_CHILLER_ERROR_COMP2_START",     kFault, Bit<126>},
    {kTwo,  "TXT_CHILLER_STATE_BUZZER2",         kFault, Bit<114>},
    {kTwo,  "TXT_CHILLER_OPER_OIL_HEATER2",      kLamp,  Bit<112>},
    {kTwo,  "TXT_CHILLER_OPER_OIL_PUMP2",        kLamp,  Bit<113>},
};

constexpr Row<ChillerRegisters> kActuator1[] = {
    {kBoth, "TXT_CHILLER_VALVE_ECO",          kPulses,         InputTenths<14>},
    {kBoth, "TXT_CHILLER_VALVE_CON",          kPulses,         InputTenths<15>},
    {kBoth, "TXT_CHILLER_VALVE_GUIDE_VAIN",   Shaded(kPulses), Input<80>},
    {kBoth, "TXT_CHILLER_VALVE_DEFUSER_VAIN", Shaded(kPulses), Input<81>},
    {kBoth, "TXT_HOTGAS",                     kPulses,         Input<31>},
    {kOne,  "TXT_CHILLER_VFD",                kPulses,         InputTenths<32>},
    {kTwo,  "TXT_HOTGAS2",                    kPulses,         Input<32>},
};

constexpr Row<ChillerRegisters> kActuator2[] = {
    {kTwo, "TXT_CHILLER_VALVE_ECO2",          kHertz.As(kPulses), InputTenths<71>},
    {kTwo, "TXT_CHILLER_VALVE_CON2",          kHertz.As(kPulses), InputTenths<72>},
    {kTwo, "TXT_CHILLER_VALVE_GUIDE_VAIN2",   kPulses,            Input<82>},
    {kTwo, "TXT_CHILLER_VALVE_DEFUSER_VAIN2", kPulses,            Input<83>},
};

constexpr Row<ChillerRegisters> kSensors1[] = {
    {kBoth, "TXT_CHILLER_COOLINGWATER_TEMP_IN",  kCelsius,         InputTenths<20>},
    {kBoth, "TXT_CHILLER_COOLINGWATER_TEMP_OUT", kCelsius,         InputTenths<21>},
    {kBoth, "TXT_CHILLER_HEATINGWATER_TEMP_IN",  kCelsius,         InputTenths<22>},
    {kBoth, "TXT_CHILLER_HEATINGWATER_TEMP_OUT", kCelsius,         InputTenths<23>},
    {kBoth, "TXT_CHILLER_OIL_PRESSURE_DIFF",     kKilopascal,      InputPressure<5>},
    {kBoth, "TXT_CONDENSING_TEMP",               Shaded(kCelsius), InputTenths<25>},
    {kBoth, "TXT_EVAPORATING_TEMP",              Shaded(kCelsius), InputTenths<24>},
    {kBoth, "TXT_GHP1_DISCHARGE_TEMP",           kCelsius,         InputTenths<40>},
    {kBoth, "TXT_COMP1_OIL_TEMP",                kCelsius,         InputTenths<41>},
    {kBoth, "TXT_CHILLER_BEARING_TEMP",          kCelsius,         InputTenths<42>},
    {kTwo,  "TXT_CHILLER_OIL_PRESSURE_DIFF2",    kKilopascal,      InputPressure<18>},
    {kTwo,  "TXT_CONDENSINGB_TEMP",              kCelsius,         InputTenths<4>},
    {kTwo,  "TXT_EVAPORATINGB_TEMP",             kCelsius,         InputTenths<3>},
    {kTwo,  "TXT_GHP2_DISCHARGE_TEMP",           kCelsius,         InputTenths<60>},
    {kTwo,  "TXT_COMP2_OIL_TEMP",                kCelsius,         InputTenths<61>},
    {kTwo,  "TXT_CHILLER_BEARING2_TEMP",         kCelsius,         InputTenths<62>},
};

constexpr Row<ChillerRegisters> kSensors2[] = {
    {kBoth, "TXT_CHILLER_MOTOR_R",  kCelsius,       InputTenths<43>},
    {kBoth, "TXT_CHILLER_MOTOR_S",  kCelsius,       InputTenths<44>},
    {kBoth, "TXT_CHILLER_MOTOR_T",  kCelsius,       InputTenths<45>},
    {kBoth, "TXT_CHILLER_CURRENT",  kAmperes,       InputTenths<48>},
    {kBoth, "TXT_CHILLER_VOLTAGE",  Shaded(kVolts), Input<49>},
    {kBoth, "TXT_CHILLER_PCS",      kWatts,         Input<50>},
    {kTwo,  "TXT_CHILLER_MOTOR2_R", kCelsius,       InputTenths<63>},
    {kTwo,  "TXT_CHILLER_MOTOR2_S", kCelsius,       InputTenths<64>},
    {kTwo,  "TXT_CHILLER_MOTOR2_T", kCelsius,       InputTenths<65>},
    {kTwo,  "TXT_CHILLER_CURRENT2", kAmperes,       InputTenths<68>},
    {kTwo,  "TXT_CHILLER_VOLTAGE2", kVolts,         UnsignedTenths<69>},
    {kTwo,  "TXT_CHILLER_PCS2",     kWatts,         UnsignedTenths<70>},
};

constexpr Row<ChillerRegisters> kEmergency[] = {
    {kBoth, "TXT_EMERGENCY_CONTROL_TEMP_P",             kKelvin,     HoldingTenths<4>},
    {kBoth, "TXT_EMERGENCY_CONTROL_TEMP_I",             kWhole,      Holding<5>},
    {kBoth, "TXT_EMERGENCY_CONTROL_TEMP_D",             kWhole,      Holding<6>},
    {kBoth, "TXT_EMERGENCY_TEMP_AUTORUN",               kCelsius,    HoldingTenths<7>},
    {kBoth, "TXT_EMERGENCY_TEMP_AUTOSTOP",              kCelsius,    HoldingTenths<8>},
    {kBoth, "TXT_EMERGENCY_MOTOR_CURRENT",              kWhole,      Holding<11>},
    {kBoth, "TXT_EMERGENCY_LIMITED_GUIDEVAIN",          kWhole,      Holding<12>},
    {kBoth, "TXT_EMERGENCY_SETTING_ECO_LEVEL",          kWhole,      HoldingTenths<20>},
    {kBoth, "TXT_EMERGENCY_ECO_LEVEL_P",                kWhole,      HoldingTenths<21>},
    {kBoth, "TXT_EMERGENCY_ECO_LEVEL_I",                kWhole,      Holding<22>},
    {kOne,  "TXT_EMERGENCY_DEADBAND_ECO_LEVEL2",        kWhole,      HoldingTenths<23>},
    {kTwo,  "TXT_EMERGENCY_SETTING_ECO_LEVEL2",         kWhole,      HoldingTenths<23>},
    {kBoth, "TXT_EMERGENCY_INITIAL_ECO_LEVEL",          kWhole,      HoldingTenths<24>},
    {kBoth, "TXT_EMERGENCY_SETTING_CON_LEVEL",          kWhole,      HoldingTenths<25>},
    {kBoth, "TXT_EMERGENCY_CON_LEVEL_P",                kWhole,      HoldingTenths<26>},
    {kBoth, "TXT_EMERGENCY_CON_LEVEL_I",                kWhole,      Holding<27>},
    {kOne,  "TXT_EMERGENCY_DEADBAND_CON_LEVEL2",        kWhole,      HoldingTenths<28>},
    {kTwo,  "TXT_EMERGENCY_SETTING_CON_LEVEL2",         kWhole,      HoldingTenths<28>},
    {kBoth, "TXT_EMERGENCY_INITIAL_CON_LEVEL",          kWhole,      HoldingTenths<29>},
    {kBoth, "TXT_EMERGENCY_TIMER_COOLINGWATER_DELAY",   kWhole,      Input<90>},
    {kBoth, "TXT_EMERGENCY_TIMER_VGD_DELAY",            kWhole,      Input<94>},
    {kBoth, "TXT_EMERGENCY_TIMER_OIL_CIRCULATION_RUN",  kWhole,      Input<98>},
    {kBoth, "TXT_EMERGENCY_TIMER_OIL_CIRCULATION_STOP", kWhole,      Input<99>},
    {kBoth, "TXT_EMERGENCY_TIMER_OIL_PRESSURE_CONFIRM", kWhole,      Input<100>},
    {kBoth, "TXT_EMERGENCY_TIMER_VAIN_CLOSED_RUN",      kWhole,      Input<101>},
    {kBoth, "TXT_EMERGENCY_TIMER_VAIN_CLOSED_STOP",     kWhole,      Input<102>},
    {kBoth, "TXT_EMERGENCY_TIMER_VAIN_OPEN_DELAY",      kWhole,      Input<103>},
    {kBoth, "TXT_EMERGENCY_TIMER_COMP_RUN_CONFIRM",     kWhole,      Input<104>},
    {kBoth, "TXT_EMERGENCY_TIMER_COMP_RESET",           kWhole,      Input<105>},
    {kBoth, "TXT_EMERGENCY_PRESS_OIL_DIFF",             kKilopascal, HoldingPressure<71>},
    {kBoth, "TXT_EMERGENCY_TEMP_OIL_HIGH",              kCelsius,    HoldingTenths<72>},
    {kBoth, "TXT_EMERGENCY_TEMP_COMP_DISCHARGE_HIGH",   kCelsius,    HoldingTenths<73>},
    {kBoth, "TXT_EMERGENCY_TEMP_BEARING_HIGH",          kCelsius,    HoldingTenths<74>},
    {kBoth, "TXT_EMERGENCY_TEMP_MOTOR_R_HIGH",          kCelsius,    HoldingTenths<75>},
    {kBoth, "TXT_EMERGENCY_TEMP_DEW_LOW",               kCelsius,    HoldingTenths<76>},
    {kBoth, "TXT_EMERGENCY_PRESS_DEW_LOW",              kKilopascal, HoldingPressure<77>},
    {kBoth, "TXT_EMERGENCY_PRESS_COND_HIGH",            kKilopascal, HoldingPressure<78>},
    {kBoth, "TXT_EMERGENCY_ACTIVATION_CYCLE",           kWhole,      Holding<90>},
    {kBoth, "TXT_EMERGENCY_ACTIVATION_VALVE",           kWhole,      HoldingTenths<91>},
};
// clang-format on
} // namespace

const ModbusDecoder::Class PrtcTurboChiller::kClass = {
    60, 71, kTargets, {kOnOff1, kOnOff2}, {kActuator1, kActuator2}, {kSensors1, kSensors2}, kEmergency};

PrtcTurboChiller::PrtcTurboChiller() : ModbusDecoder(kClass)
{
    SetMultiLang();
    SetGraphPreset();
}

void PrtcTurboChiller::SetGraphPreset() const
{
    if (OduCount() != 1)
        return;
    const bool two = Variant() == kTwo;
    PostGraphPresets({two ? "11010401, 11010605, 11020402, 11020604, 11030401, 11030605, 11040402, 11040604"
                          : "11010401, 11010605, 11020402, 11020604",
                      nullptr, two ? "51080201, 51090208, 51140201, 51150208" : "51080201, 51090208",
                      "51010205, 51020204, 51030202, 51040201", nullptr});
}

unsigned PrtcTurboChiller::Variant() const
{
    return g_Proto.nModelType != Type::Turbo1C ? kTwo : g_bChillerLevels ? kOneLevel : kOneFlow;
}

void PrtcTurboChiller::OnReply(int function, int block)
{
    constexpr int kModel = 48;
    if (function != kReadHolding || block != 1 || !Knows(std::span(m_registers.holding).first(kModel + 1)))
        return;
    g_bChillerLevels = m_registers.holding[54] == 1;
    const int code = m_registers.holding[kModel];
    if (code >= 0 && code <= 5 && HearModel(code == 3 || code == 5 ? Type::Turbo2C : Type::Turbo1C)) {
        SetMultiLang(); // a graph takes no list whose rows have no labels yet
        SetGraphPreset();
    }
}

void PrtcTurboChiller::SetModelSection()
{
    PostModelLines(m_registers.discrete[0], Variant() == kTwo ? "Deroz 2A" : "Rived 1U");
    if (OduCount() == 1)
        PostModelLine(kMainVersionLine, IfKnown(m_registers.input[84]));
}

void PrtcTurboChiller::SetStatus() const
{
    const auto& in = m_registers.input;
    const bool two = Variant() == kTwo; // then the second circuit's, in whole degrees
    g_OduStatus[0].fEvaporating = two ? float(in[3] / 10) : float(in[24]) / 10;
    g_OduStatus[0].fCondensing = two ? float(in[4] / 10) : float(in[25]) / 10;

    // For each compressor: guide vane, diffuser, hot gas, ECO valve, CON valve.
    const int positions[] = {in[80], in[81], in[31], in[14] / 10, in[15] / 10,
                             in[82], in[83], in[32], in[71] / 10, in[72] / 10};
    std::ranges::copy(positions, g_ChillerActuators.begin() + 1);
}
