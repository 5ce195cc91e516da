#include "decoders/odu/PrtcABSChiller.h"

#include "proto/CommandState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

// The rows name their registers. Besides those:
//   discrete input 0             it runs
//   discrete inputs 1, 4, 20     states that the control window steps towards
//   holding register 1           0 cooling, else heating; 1 also chooses the second set points
//   holding registers 2, 3       first and second set point of the outlet; 13, 14 of the inlet
//   holding register 48          model: its place from Type::AbsorptionS1 on
//   holding register 93          1 the outlet is controlled, else the inlet

namespace
{
using namespace chiller;

enum : unsigned { kS1 = 1, kS2 = 2, kTwoSteam = 4, kM = 8, kOneSteam = 16 /* and the heat pump */, kEvery = 31 };
constexpr int kFirstType = Type::AbsorptionS1, kLastType = Type::AbsorptionHP;
constexpr int kSelector = 1, kModel = 48;

enum Side { kOutlet = 2, kInlet = 13 }; // by its first set point

Side Controlled(const ChillerRegisters& r)
{
    return r.holding[93] == 1 ? kOutlet : kInlet;
}

int SetPoint(const ChillerRegisters& r)
{
    return r.holding[Controlled(r) + (r.holding[kSelector] == 1)];
}

template <Side At>
Cell SetPointAt(const ChillerRegisters& r)
{
    return Controlled(r) == At ? F1(SetPoint(r) / 10.0) : Literal("-");
}

template <int HoldingRegister>
Cell AboveSetPoint(const ChillerRegisters& r)
{
    return F1((SetPoint(r) + r.holding[HoldingRegister]) / 10.0);
}

template <int InputRegister>
Cell AboveFirstOutlet(const ChillerRegisters& r)
{
    return F1((r.holding[kOutlet] + r.input[InputRegister]) / 10.0);
}

template <int Cooling, int Heating>
Cell Water(const ChillerRegisters& r)
{
    return F1(r.input[r.holding[kSelector] ? Heating : Cooling] / 10.0);
}

Cell ControlSide(const ChillerRegisters& r)
{
    return {Controlled(r) == kOutlet ? "Outlet" : "Inlet"};
}

Cell Blank(const ChillerRegisters&)
{
    return {};
}

// clang-format off
constexpr Pair<ChillerRegisters> kTargets[] = {
    {kEvery,                     1, 1, "TXT_CHILLER_SETTING_COOLNHEATINGWATER_TEMP_IN",  kCelsius,     Of::First, SetPointAt<kInlet>},
    {kEvery,                     1, 2, "TXT_CHILLER_COOLINGWATER_TRACE",                 kCubicMetres, Of::First, Input<28>},
    {kEvery,                     1, 3, "TXT_CHILLER_COOLANT_TRACE",                      kCubicMetres, Of::First, Input<29>},
    {kEvery,                     2, 1, "TXT_CHILLER_SETTING_COOLNHEATINGWATER_TEMP_OUT", kCelsius,     Of::First, SetPointAt<kOutlet>},
    {kEvery,                     2, 2, "TXT_CHILLER_BLEEDWATER_PRESSURE_TRACE",          kWhole,       Of::First, Input<27>},
    {kEvery,                     2, 3, "TXT_CHILLER_LOWROOM_PRESSURE_TRACE",             kWhole,       Of::First, Input<26>},
    {kS1 | kS2,                  3, 1, "TXT_CHILLER_SETTING_TEMP_RUN",                   kCelsius,     Of::First, AboveSetPoint<24>},
    {kTwoSteam | kM | kOneSteam, 3, 1, "TXT_CHILLER_SETTING_TEMP_RUN",                   kCelsius,     Of::First, AboveFirstOutlet<10>},
    {kTwoSteam | kOneSteam,      3, 2, "TXT_CHILLER_STEAM_PRESSURE_TRACE",               kKilopascal,  Of::First, InputPressure<46>},
    {kS1 | kS2,                  4, 1, "TXT_CHILLER_SETTING_TEMP_STOP",                  kCelsius,     Of::First, AboveSetPoint<25>},
    {kTwoSteam | kM | kOneSteam, 4, 1, "TXT_CHILLER_SETTING_TEMP_STOP",                  kCelsius,     Of::First, AboveFirstOutlet<11>},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<ChillerRegisters> kOnOff1[] = {
    {kEvery, "TXT_BTN_OPERATION",                  kLamp,         Bit<0>},
    {kEvery, "TXT_CHILLER_STATE_COOLINGWATER_TRC", kLamp,         Bit<12>},
    {kEvery, "TXT_CHILLER_STATE_COOLANT_TRC",      kLamp,         Bit<13>},
    {kEvery, "TXT_CHILLER_OPER_COOLINGWATER_PUMP", kLamp,         Bit<50>},
    {kEvery, "TXT_CHILLER_OPER_COOLANT_PUMP",      kLamp,         Bit<51>},
    {kEvery, "TXT_CHILLER_OPER_REFRIGERANT_PUMP",  kLamp,         Bit<11>},
    {kEvery, "TXT_CHILLER_OPER_BLEED_PUMP",        kLamp,         Bit<5>},
    {kEvery, "TXT_CHILLER_STATE_ALARM_TRC",        kFault,        Bit<16>},
    {kEvery, "TXT_CHILLER_STATE_ABNORMAL_TRC",     kFault,        Bit<17>},
    {kEvery, "TXT_CHILLER_STATE_BUZZER",           kFault,        Bit<15>},
};

constexpr Row<ChillerRegisters> kOnOff2[] = {
    {kEvery, "TXT_CHILLER_STATE_COMBUSTION",             kLamp,  Bit<10>},
    {kEvery, "TXT_CHILLER_STATE_PUMP1",                  kLamp,  Bit<64>},
    {kEvery, "TXT_CHILLER_STATE_PUMP2",                  kLamp,  Bit<65>},
    {kEvery, "TXT_CHILLER_PUMP1_OVERCURRENT",            kFault, Bit<58>},
    {kEvery, "TXT_CHILLER_PUMP2_OVERCURRENT",            kFault, Bit<59>},
    {kEvery, "TXT_CHILLER_REFRIGERANT_PUMP_OVERCURRENT", kFault, Bit<89>},
    {kEvery, "TXT_CHILLER_BLEED_PUMP_OVERCURRENT",       kFault, Bit<90>},
    {kEvery, "TXT_CHILLER_STATE_IGNITE",                 kLamp,  Bit<93>},
    {kEvery, "TXT_CHILLER_STATE_ACCIDENTAL_FIRE",        kFault, Bit<94>},
    {kEvery, "TXT_CHILLER_FAN_INTERLOCK",                kLamp,  Bit<56>},
};

constexpr Row<ChillerRegisters> kActuators[] = {
    {kEvery, "TXT_CHILLER_VALVE_CONTROL",     kPulses,            Input<9>},
    {kEvery, "TXT_CHILLER_INV1_ABS_PUMP",     Shaded(kPulses),    InputTenths<32>},
    {kEvery, "TXT_CHILLER_CONCENTRATION_ABS", kPulses.As(kWhole), InputTenths<17>},
};

constexpr Row<ChillerRegisters> kSensors1[] = {
    {kS1,                   "TXT_CHILLER_COOLING_HEATINGWATER_TEMP_IN",  kCelsius,         InputTenths<20>},
    {kS1,                   "TXT_CHILLER_COOLING_HEATINGWATER_TEMP_OUT", kCelsius,         InputTenths<21>},
    {kS2,                   "TXT_CHILLER_COOLING_HEATINGWATER_TEMP_IN",  kCelsius,         Water<20, 41>},
    {kS2,                   "TXT_CHILLER_COOLING_HEATINGWATER_TEMP_OUT", kCelsius,         Water<21, 40>},
    {kTwoSteam | kOneSteam, "TXT_CHILLER_COOLINGWATER_TEMP_IN",          kCelsius,         InputTenths<20>},
    {kTwoSteam | kOneSteam, "TXT_CHILLER_COOLINGWATER_TEMP_OUT",         kCelsius,         InputTenths<21>},
    {kM,                    "TXT_CHILLER_COOLINGWATER_TEMP_IN",          kCelsius,         Water<20, 41>},
    {kM,                    "TXT_CHILLER_COOLINGWATER_TEMP_OUT",         kCelsius,         Water<21, 40>},
    {kEvery,                "TXT_CHILLER_COOLANT_TEMP_IN",               Shaded(kCelsius), InputTenths<22>},
    {kEvery,                "TXT_CHILLER_COOLANT_TEMP_OUT",              Shaded(kCelsius), InputTenths<23>},
    {kM,                    "TXT_CHILLER_HEATINGWATER_TEMP_IN",          kCelsius,         InputTenths<41>},
    {kM,                    "TXT_CHILLER_HEATINGWATER_TEMP_OUT",         kCelsius,         InputTenths<40>},
    {kEvery,                "TXT_CONDENSING_TEMP",                       kCelsius,         InputTenths<24>},
    {kEvery,                "TXT_EVAPORATING_TEMP",                      kCelsius,         InputTenths<43>},
    {kEvery,                "TXT_CHILLER_ABSORBER_DILUENT_TEMP",         kCelsius,         InputTenths<44>},
    {kS1 | kS2 | kTwoSteam, "TXT_CHILLER_HIGH_REGENERATOR_TEMP",         kCelsius,         InputTenths<25>},
    {kM | kOneSteam,        "TXT_CHILLER_REGENERATOR_TEMP",              kCelsius,         InputTenths<25>},
    {kS1 | kS2 | kTwoSteam, "TXT_CHILLER_LOW_REGENERATOR_TEMP",          kCelsius,         InputTenths<42>},
    {kS1 | kS2,             "TXT_CHILLER_EXHAUST_OUT",                   kCelsius,         InputTenths<45>},
    {kTwoSteam,             "TXT_CHILLER_STEAM_DRAIN",                   kCelsius,         InputTenths<45>},
    {kM | kOneSteam,        "",                                          kText,            Blank},
    {kM | kOneSteam,        "",                                          kText,            Blank},
};

constexpr Row<ChillerRegisters> kSensors2[] = {
    {kEvery, "TXT_CHILLER_CURRENT", kAmperes,       InputTenths<48>},
    {kEvery, "TXT_CHILLER_VOLTAGE", Shaded(kVolts), Input<49>},
    {kEvery, "TXT_CHILLER_PCS",     kWatts,         Input<50>},
};

constexpr Row<ChillerRegisters> kEmergency[] = {
    {kEvery, "TXT_EMERGENCY_COOLINGWATER_P",            kKelvin,  HoldingTenths<4>},
    {kEvery, "TXT_EMERGENCY_COOLINGWATER_I",            kWhole,   Holding<5>},
    {kEvery, "TXT_EMERGENCY_COOLINGWATER_D",            kWhole,   Holding<6>},
    {kEvery, "TXT_EMERGENCY_HEATINGWATER_P",            kKelvin,  HoldingTenths<21>},
    {kEvery, "TXT_EMERGENCY_HEATINGWATER_I",            kWhole,   Holding<22>},
    {kEvery, "TXT_EMERGENCY_HEATINGWATER_D",            kWhole,   Holding<23>},
    {kEvery, "TXT_EMERGENCY_COOLANTWATER_P",            kKelvin,  HoldingTenths<17>},
    {kEvery, "TXT_EMERGENCY_COOLANTWATER_I",            kWhole,   Holding<18>},
    {kEvery, "TXT_EMERGENCY_COOLANTWATER_D",            kWhole,   Holding<19>},
    {kEvery, "TXT_EMERGENCY_TEMP_AUTORUN",              kCelsius, HoldingTenths<7>},
    {kEvery, "TXT_EMERGENCY_TEMP_AUTOSTOP",             kCelsius, HoldingTenths<8>},
    {kEvery, "TXT_EMERGENCY_MOTOR_CURRENT",             kWhole,   Holding<11>},
    {kEvery, "TXT_EMERGENCY_LIMITED_CONTROL",           kWhole,   Holding<12>},
    {kEvery, "TXT_EMERGENCY_COOLINGWATER_DIFF",         kKelvin,  Holding<71>},
    {kEvery, "TXT_EMERGENCY_HEATINGWATER_HIGH",         kCelsius, Holding<73>},
    {kEvery, "TXT_EMERGENCY_HIGH_REGENERATOR_LHIGH",    kCelsius, Holding<74>},
    {kEvery, "TXT_EMERGENCY_HIGH_REGENERATOR_HHIGH",    kCelsius, Holding<75>},
    {kEvery, "TXT_EMERGENCY_EXHAUST_GAS_HIGH",          kCelsius, Holding<76>},
    {kEvery, "TXT_EMERGENCY_TEMP_COOLANT_IN_LOW",       kCelsius, Holding<77>},
    {kEvery, "TXT_EMERGENCY_TIMER_COOLANT_LOW",         kWhole,   Holding<78>},
    {kEvery, "TXT_EMERGENCY_CONCENTRATION_ABS_HIGH",    kWhole,   Holding<79>},
    {kEvery, "TXT_EMERGENCY_TIMER_PREVENT_CRYSTAL",     kWhole,   Holding<80>},
    {kEvery, "TXT_EMERGENCY_ACTIVATION_CYCLE",          kWhole,   Holding<90>},
    {kEvery, "TXT_EMERGENCY_ACTIVATION_VALVE",          kWhole,   Holding<91>},
    {kEvery, "TXT_EMERGENCY_RANKUP",                    kWhole,   Holding<92>},
    {kEvery, "TXT_EMERGENCY_WATERCONTROL_COOLNHEATING", kText,    ControlSide},
};
// clang-format on
} // namespace

const ModbusDecoder::Class PrtcABSChiller::kClass = {
    91, 71, kTargets, {kOnOff1, kOnOff2}, {kActuators}, {kSensors1, kSensors2}, kEmergency};

PrtcABSChiller::PrtcABSChiller() : ModbusDecoder(kClass)
{
    SetMultiLang();
}

unsigned PrtcABSChiller::Variant() const
{
    return std::min<unsigned>(1u << (std::clamp(g_Proto.nModelType, kFirstType, kLastType) - kFirstType), kOneSteam);
}

void PrtcABSChiller::OnReply(int function, int block)
{
    if (function == kReadDiscrete) {
        const auto& on = m_registers.discrete;
        std::ranges::copy(std::array<int, 3>{on[1], on[4], on[20]}, g_ChillerActuators.begin() + 12);
    } else if (function == kReadHolding && block == 1 && Knows(std::span(m_registers.holding).first(kModel + 1))) {
        const int type = kFirstType + m_registers.holding[kModel];
        HearModel(type >= kFirstType && type <= kLastType ? type : kFirstType);
    }
}

void PrtcABSChiller::SetModelSection()
{
    const int mode = !m_registers.discrete[0] ? 0 : m_registers.holding[kSelector] ? 2 : 1;
    PostModelLines(mode, CurrentModel().model);
}

void PrtcABSChiller::SetStatus() const
{
    g_OduStatus[0].fCondensing = float(m_registers.input[24]) / 10;
    g_OduStatus[0].fEvaporating = float(m_registers.input[43]) / 10;
    g_ChillerActuators[11] = m_registers.input[9]; // the control valve
}
