#include "decoders/odu/PrtcMchillerVanta.h"

#include "proto/SystemState.h"

// Page of a module. Where two bytes or bits have one meaning, they belong to inverter or fan 1 and 2.
//    3      0-1 mode, 2-4 number of the unit
//    4-7    inverter targets, then their traces; Hz
//    8-11   high and low pressure target; high and low pressure
//   12-14   superheat target, error, subcooling target
//   16      fan target, in steps of 10 a minute
//   17      0 hot gas, 1 heater 2, 2 heater 1, 5 and 6 fans of the IGBTs, 7 4-way valve
//   18      0-3 demand limit, 4 cooling fan, 6 switch of the load inlet, 7 pump
//   20, 21  valves, 16 pulses: main, sub
//   22, 23  vapour-injection valves, 8 pulses
//   24, 25  subcooling pipe in, out
//   26-29   outdoor air, discharges, suction
//   31-34   liquid pipe; heat exchanger left, right, whole
//   35, 36  valves, 8 pulses: subcooling, oil equalising
//   37-40   input currents (0.2 A), input voltages (5 V)
//   41      0, 1 power relays, 2, 3 PFC, 4 vapour injection, 5 accumulator (0 is on), 6, 7 inverter alarms
//   42      0, 1 overload, 2, 3 temperature limits, 4, 5 fan alarms, 7 fans limited
//   43-46   DC links (5 V), UP currents (0.2 A)
//   47      DC link of the fans
//   48-49   set temperature, 0.1 degrees C, signed, high byte first
//   50, 51  UP currents of the fans, 0.1 A
//   52-55   the module's own water in, out; load water in, out
//   57, 58  fan traces
//   60, 61  IGBTs, degrees C, signed
//   62      air in the control box
//   64      0, 1 current limits, 2, 3 voltage limits
//
// Miscellaneous page: the rows of kMisc.

namespace
{
enum : unsigned { kPlate = 1, kShell = 2, kBoth = 3 };

using View = UnitView<AirModule>;

template <int N>
Cell Inverter(const View& v)
{
    const AirModule::Inverter& i = v.o.inverter[N];
    return TargetAndTrace(i.target, i.trace, ActuatorColour(i.alarm, 0));
}

Cell Fan(int speed, bool alarm)
{
    return D(speed * 10, ActuatorColour(alarm, 0));
}

constexpr unsigned kSubcoolerCells = kSubcoolTargetCell | kSubcoolCell;
constexpr unsigned kEachTargets = kPressureTargetCells | kSubcoolTargetCell;
unsigned SharedTargets(unsigned variant)
{
    return kAllTargetCells & ~kIduPipesCell & ~(variant == kPlate ? 0 : kSubcoolerCells);
}

// clang-format off
constexpr Pair<Reported<float>> kLoadGap[] = {
    {kPlate, 1, 3, "TXT_LOAD_TEMP_GAP",       kKelvin, Of::Each, [](const Reported<float>& gap) { return F2(gap); }},
    {kShell, 1, 3, "TXT_LOAD_TEMP_GAP_SHELL", kKelvin, Of::Each, [](const Reported<float>& gap) { return F2(gap); }},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOff1[] = {
    {kBoth,  "TXT_ACCUM",                kLamp,         [](const View& v) { return D(v.o.accumulator); }},
    {kPlate, "TXT_4WAY",                 kLamp,         [](const View& v) { return D(v.o.fourWay); }},
    {kBoth,  "TXT_FAN_RADIATE_HEAT",     kLamp,         [](const View& v) { return D(v.o.coolingFan); }},
    {kBoth,  "TXT_COOLING_FAN_IGBT",     kLamp,         [](const View& v) { return D(v.o.inverter[0].igbtFan); }},
    {kBoth,  "TXT_COOLING_FAN2_IGBT",    kLamp,         [](const View& v) { return D(v.o.inverter[1].igbtFan); }},
    {kBoth,  "TXT_INV1_HEATER",          Shaded(kLamp), [](const View& v) { return D(v.o.inverter[0].heater); }},
    {kBoth,  "TXT_INV2_HEATER",          Shaded(kLamp), [](const View& v) { return D(v.o.inverter[1].heater); }},
    {kPlate, "TXT_VAPOR_INJECTION",      kLamp,         [](const View& v) { return D(v.o.vapourInjection); }},
    {kBoth,  "TXT_PUMP_MCHILLER",        kLamp,         [](const View& v) { return D(v.o.pump); }},
    {kPlate, "TXT_LOAD_IN_SWITCH",       kLamp,         [](const View& v) { return D(v.o.loadSwitch); }},
    {kShell, "TXT_LOAD_IN_SWITCH_SHELL", kLamp,         [](const View& v) { return D(v.o.loadSwitch); }},
};

constexpr Row<View> kOnOff2[] = {
    {kShell, "TXT_HOTGAS", kLamp, [](const View& v) { return D(v.o.hotGas); }},
};

constexpr Row<View> kActuator1[] = {
    {kBoth,  "TXT_INV1_TARGETTING_N_TRACE", Shaded(kHertz),  Inverter<0>},
    {kBoth,  "TXT_INV2_TARGETTING_N_TRACE", Shaded(kHertz),  Inverter<1>},
    {kBoth,  "TXT_FAN1_TARGETTING",         kRpm,            [](const View& v) { return Fan(v.o.fanTarget, v.o.fanAlarm[0] || v.o.fanAlarm[1]); }},
    {kBoth,  "TXT_FAN1_TRACE",              kRpm,            [](const View& v) { return Fan(v.o.fanTrace[0], v.o.fanAlarm[0]); }},
    {kBoth,  "TXT_FAN2_TRACE",              kRpm,            [](const View& v) { return Fan(v.o.fanTrace[1], v.o.fanAlarm[1]); }},
    {kPlate, "TXT_MAIN_EEV",                Shaded(kPulses), [](const View& v) { return D(v.o.mainEev); }},
    {kBoth,  "TXT_SUB_EEV",                 Shaded(kPulses), [](const View& v) { return D(v.o.subEev); }},
};

constexpr Row<View> kActuator2[] = {
    {kPlate, "TXT_SC_EEV",     kPulses,         [](const View& v) { return D(v.o.subcoolEev); }},
    {kBoth,  "TXT_OIl_EQ_EEV", kPulses,         [](const View& v) { return D(v.o.oilEev); }},
    {kPlate, "TXT_VI_EEV1",    Shaded(kPulses), [](const View& v) { return D(v.o.inverter[0].injectionEev); }},
    {kPlate, "TXT_VI_EEV2",    Shaded(kPulses), [](const View& v) { return D(v.o.inverter[1].injectionEev); }},
};

constexpr Row<View> kSensors[] = {
    {kBoth,  "TXT_MCHILLER_AIR_TEMP",             kCelsius,         [](const View& v) { return v.Air(v.o.air); }},
    {kBoth,  "TXT_SUCTION_TEMP",                  kCelsius,         [](const View& v) { return v.Suction(); }},
    {kBoth,  "TXT_CONDENSING_TEMP",               Shaded(kCelsius), [](const View& v) { return v.Condensing(); }},
    {kBoth,  "TXT_EVAPORATING_TEMP",              Shaded(kCelsius), [](const View& v) { return v.Evaporating(); }},
    {kBoth,  "TXT_INV1_DISCHARGE_TEMP",           kCelsius,         [](const View& v) { return v.Discharge(v.o.inverter[0].discharge); }},
    {kBoth,  "TXT_INV2_DISCHARGE_TEMP",           kCelsius,         [](const View& v) { return v.Discharge(v.o.inverter[1].discharge); }},
    {kBoth,  "TXT_HEAT_EXCHANGER_TEMP",           Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.exchanger); }},
    {kBoth,  "TXT_HEAT_EXCHANGER_L_TEMP",         Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.exchangerLeft); }},
    {kBoth,  "TXT_HEAT_EXCHANGER_R_TEMP",         Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.exchangerRight); }},
    {kPlate, "TXT_SC_PIPE_IN_TEMP",               kCelsius,         [](const View& v) { return v.Pipe(v.o.subcoolIn); }},
    {kPlate, "TXT_SC_PIPE_OUT_TEMP",              kCelsius,         [](const View& v) { return v.Pipe(v.o.subcoolOut); }},
    {kPlate, "TXT_LOAD_IN_TEMP",                  Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.loadIn); }},
    {kPlate, "TXT_LOAD_OUT_TEMP",                 Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.loadOut); }},
    {kPlate, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",      Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.liquidPipe); }},
    {kPlate, "TXT_INDIVIDUAL_TEMP_IN",            kCelsius,         [](const View& v) { return v.Pipe(v.o.ownIn); }},
    {kPlate, "TXT_INDIVIDUAL_TEMP_OUT",           kCelsius,         [](const View& v) { return v.Pipe(v.o.ownOut); }},
    {kShell, "TXT_CHILLER_COOLINGWATER_TEMP_IN",  kCelsius,         [](const View& v) { return v.Pipe(v.o.loadIn); }},
    {kShell, "TXT_CHILLER_COOLINGWATER_TEMP_OUT", kCelsius,         [](const View& v) { return v.Pipe(v.o.loadOut); }},
    {kShell, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",      kCelsius,         [](const View& v) { return v.Pipe(v.o.liquidPipe); }},
    {kShell, "TXT_INDIVIDUAL_TEMP_IN_SHELL",      kCelsius,         [](const View& v) { return v.Pipe(v.o.ownIn); }},
    {kShell, "TXT_INDIVIDUAL_TEMP_OUT_SHELL",     kCelsius,         [](const View& v) { return v.Pipe(v.o.ownOut); }},
};

constexpr Row<View> kElectric[] = {
    {kBoth, "TXT_INV1_INPUT_Current",   kAmperes,         [](const View& v) { return F1(v.o.inverter[0].inputCurrent / 5.0); }},
    {kBoth, "TXT_INV2_INPUT_Current",   kAmperes,         [](const View& v) { return F1(v.o.inverter[1].inputCurrent / 5.0); }},
    {kBoth, "TXT_INV1_INPUT_VOLTAGE",   Shaded(kVolts),   [](const View& v) { return D(v.o.inverter[0].inputVoltage); }},
    {kBoth, "TXT_INV2_INPUT_VOLTAGE",   Shaded(kVolts),   [](const View& v) { return D(v.o.inverter[1].inputVoltage); }},
    {kBoth, "TXT_INV1_UP_CURRENT",      Shaded(kAmperes), [](const View& v) { return F1(v.o.inverter[0].upCurrent / 5.0); }},
    {kBoth, "TXT_INV2_UP_CURRENT",      Shaded(kAmperes), [](const View& v) { return F1(v.o.inverter[1].upCurrent / 5.0); }},
    {kBoth, "TXT_FAN1_UP_CURRENT",      kAmperes,         [](const View& v) { return F1(v.o.fanCurrent[0] / 10.0); }},
    {kBoth, "TXT_FAN2_UP_CURRENT",      kAmperes,         [](const View& v) { return F1(v.o.fanCurrent[1] / 10.0); }},
    {kBoth, "TXT_FAN_DC_LINK_VOLTAGE",  Shaded(kVolts),   [](const View& v) { return D(v.o.fanDcLink); }},
    {kBoth, "TXT_INV1_DC_LINK_VOLTAGE", Shaded(kVolts),   [](const View& v) { return D(v.o.inverter[0].dcLink); }},
    {kBoth, "TXT_INV2_DC_LINK_VOLTAGE", Shaded(kVolts),   [](const View& v) { return D(v.o.inverter[1].dcLink); }},
    {kBoth, "TXT_INV_IGBT_TEMP",        kCelsius,         [](const View& v) { return D(v.o.inverter[0].igbt); }},
    {kBoth, "TXT_INV2_IGBT_TEMP",       kCelsius,         [](const View& v) { return D(v.o.inverter[1].igbt); }},
    {kBoth, "TXT_AIR_TEMP_CBOX",        kCelsius,         [](const View& v) { return v.Air(v.o.boxAir); }},
    {kBoth, "TXT_SETTING_TEMP",         kCelsius,         [](const View& v) { return F1(v.o.setTemperature / 10.0); }},
    {kBoth, "TXT_DEMAND_LIMIT_SETTING", kWhole,           [](const View& v) { return D(v.o.demandLimit * 10); }},
};

constexpr Row<View> kEmergency[] = {
    {kBoth, "TXT_INV1_DSH_TRACE",               kKelvin, [](const View& v) { return v.DischargeSuperheat(v.o.inverter[0].discharge); }},
    {kBoth, "TXT_INV2_DSH_TRACE",               kKelvin, [](const View& v) { return v.DischargeSuperheat(v.o.inverter[1].discharge); }},
    {kBoth, "TXT_EMERGENCY_POWER_RELAY1",       kLamp,   [](const View& v) { return D(v.o.inverter[0].powerRelay); }},
    {kBoth, "TXT_EMERGENCY_POWER_RELAY2",       kLamp,   [](const View& v) { return D(v.o.inverter[1].powerRelay); }},
    {kBoth, "TXT_EMERGENCY_PFC1_CONTROL",       kLamp,   [](const View& v) { return D(v.o.inverter[0].pfc); }},
    {kBoth, "TXT_EMERGENCY_PFC2_CONTROL",       kLamp,   [](const View& v) { return D(v.o.inverter[1].pfc); }},
    {kBoth, "TXT_EMERGENCY_COMP1_OVER_LIMITED", kFault,  [](const View& v) { return D(v.o.inverter[0].limits.overload); }},
    {kBoth, "TXT_EMERGENCY_COMP2_OVER_LIMITED", kFault,  [](const View& v) { return D(v.o.inverter[1].limits.overload); }},
    {kBoth, "TXT_EMERGENCY_FAN_LIMITED",        kFault,  [](const View& v) { return D(v.o.fanLimited); }},
    {kBoth, "TXT_EMERGENCY_IPM_LIMITED1",       kFault,  [](const View& v) { return D(v.o.inverter[0].limits.temperature); }},
    {kBoth, "TXT_EMERGENCY_IPM_LIMITED2",       kFault,  [](const View& v) { return D(v.o.inverter[1].limits.temperature); }},
    {kBoth, "TXT_EMERGENCY_INPUT_CURRENT1",     kFault,  [](const View& v) { return D(v.o.inverter[0].limits.current); }},
    {kBoth, "TXT_EMERGENCY_INPUT_CURRENT2",     kFault,  [](const View& v) { return D(v.o.inverter[1].limits.current); }},
    {kBoth, "TXT_EMERGENCY_INPUT_VOLTAGE1",     kFault,  [](const View& v) { return D(v.o.inverter[0].limits.voltage); }},
    {kBoth, "TXT_EMERGENCY_INPUT_VOLTAGE2",     kFault,  [](const View& v) { return D(v.o.inverter[1].limits.voltage); }},
};

constexpr Row<FrameBytes> kMisc[] = {
    {1, "TXT_EMERGENCY_STEP_COMP_CONTROL",       kWhole,   MiscByte<3>},
    {1, "TXT_EMERGENCY_STEP_FAN_CONTROL",        kWhole,   MiscByte<4>},
    {1, "TXT_EMERGENCY_STEP_EEV_CONTROL",        kWhole,   MiscByte<5>},
    {1, "TXT_EMERGENCY_STEP_SCEEV_CONTROL",      kWhole,   MiscByte<6>},
    {1, "TXT_STEP_DEFROSTING",                   kWhole,   MiscByte<10>},
    {1, "TXT_EMERGENCY_CHANGE_4WAY",             kLamp,    MiscBit<7, 3>},
    {1, "TXT_EMERGENCY_TEMP_DISCHARGE_COMP_TGT", kCelsius, MiscByte<8>},
    {1, "TXT_EMERGENCY_LOW_PRESS_SLOPE",         kWhole,   MiscByte<9>},
    {1, "TXT_EMERGENCY_LIMITED_HIGHPRESSURE",    kWhole,   MiscBit<7, 2>},
    {1, "TXT_EMERGENCY_LIMITED_LOWPRESSURE",     kWhole,   MiscBit<7, 1>},
    {1, "TXT_EMERGENCY_LIMITED_LOWRATIO",        kWhole,   MiscBit<7, 7>},
    {1, "TXT_EMERGENCY_COMP1_STOP_COND",         kWhole,   MiscByte<11>},
    {1, "TXT_EMERGENCY_COMP2_STOP_COND",         kWhole,   MiscByte<12>},
};

constexpr PlacedRows<View> kTables[] = {
    {{Section::OnOff}, kOnOff1}, {{Section::OnOff, 2}, kOnOff2}, {{Section::Actuators}, kActuator1},
    {{Section::Actuators, 2}, kActuator2}, {{Section::Sensors}, kSensors}, {{Section::Sensors, 2}, kElectric},
    {{Group::Emergency}, kEmergency},
};
// clang-format on
} // namespace

void AirModule::DecodeUnitPage(FrameBytes b)
{
    DecodeMode(b[3]);
    highTarget = b[8];
    lowTarget = b[9];
    high = b[10];
    low = b[11];
    superheatTarget = b[12];
    error = b[13];
    subcoolTarget = b[14];
    fanTarget = b[16];
    hotGas = b.bit(17, 0);
    fourWay = b.bit(17, 7);
    demandLimit = b.bits(18, 0, 4);
    coolingFan = b.bit(18, 4);
    loadSwitch = b.bit(18, 6);
    pump = b.bit(18, 7);
    mainEev = b[20] * 16;
    subEev = b[21] * 16;
    subcoolIn = b[24];
    subcoolOut = b[25];
    air = b[26];
    suction = b[29];
    liquidPipe = b[31];
    exchangerLeft = b[32];
    exchangerRight = b[33];
    exchanger = b[34];
    subcoolEev = b[35] * 8;
    oilEev = b[36] * 8;
    vapourInjection = b.bit(41, 4);
    accumulator = !b.bit(41, 5);
    fanLimited = b.bit(42, 7);
    fanDcLink = b[47] * 5;
    setTemperature = b.s16be(48);
    ownIn = b[52];
    ownOut = b[53];
    loadIn = b[54];
    loadOut = b[55];
    boxAir = b[62];
    limits = {.overload = fanLimited};
    for (int n = 0; n < 2; ++n) {
        Inverter& i = inverter[n];
        i.target = b[4 + n];
        i.trace = b[6 + n];
        i.heater = b.bit(17, 2 - n);
        i.igbtFan = b.bit(17, 5 + n);
        i.injectionEev = b[22 + n] * 8;
        i.discharge = b[27 + n];
        i.inputCurrent = b[37 + n];
        i.inputVoltage = b[39 + n] * 5;
        i.powerRelay = b.bit(41, n);
        i.pfc = b.bit(41, 2 + n);
        i.alarm = b.bit(41, 6 + n);
        i.limits = {b.bit(42, n) != 0, b.bit(64, n) != 0, b.bit(42, 2 + n) != 0, b.bit(64, 2 + n) != 0};
        i.dcLink = b[43 + n] * 5;
        i.upCurrent = b[45 + n];
        i.igbt = b.s8(60 + n);
        limits |= i.limits;

        fanAlarm[n] = b.bit(42, 4 + n);
        fanCurrent[n] = b[50 + n];
        fanTrace[n] = b[57 + n];
    }
}

PrtcMchillerVanta::PrtcMchillerVanta(int modelType)
    : Page14Decoder({.name = "PrtcMchillerVanta", .sensors = &CSensorTable::BuildGen4, .linePages = 0}),
      m_variant(modelType == Type::QTCShell ? kShell : kPlate)
{
    PostTargetLabels(SharedTargets(m_variant));
    PostPairLabels({Section::Targets}, kLoadGap, m_variant);
    PostLabels(kTables, m_variant);
    PostLimitLabels();
    SetMiscRows(std::size(kEmergency) + 1, kMisc);
    PostGraphPresets({"11010401, 11020405, 41010219, 41020219, 41040209, 41050209",
                      "11010401, 11020405, 41010212, 41020214, 41040207, 41050208",
                      m_variant == kPlate ? "11030401, 41060207, 41070208, 51050202, 51060205, 51020204"
                                          : "11030401, 41060208, 51050202, 51060205, 51020204",
                      m_variant == kPlate ? "11040407, 11030605, 42010204, 42030201, 42040202, 31070208" : "11030605",
                      kIduGraph});
}

void PrtcMchillerVanta::SetTargetSection() const
{
    const auto all = TargetsFromCodes(m_unit, m_cMatch, m_cSensor);
    PostTargets(all, OduCount(), SharedTargets(m_variant) & ~kEachTargets);
    PostEachTarget(all, SharedTargets(m_variant));

    // The mode that the status panel shows says which way the load water changes.
    const int mode = g_OduStatus[0].nMode;
    if (mode < 0 || mode > 2)
        return;
    std::array<Reported<float>, kMostOdu> gap;
    for (int n = 0; n < kMostOdu; ++n)
        gap[n] = Derive([&] {
            const float in = m_cSensor.m_aPipe[m_unit[n].loadIn], out = m_cSensor.m_aPipe[m_unit[n].loadOut];
            return mode == 2 ? out - in : in - out;
        });
    PostPairs({Section::Targets}, kLoadGap, m_variant, std::span<const Reported<float>>(gap), OduCount());
}

void PrtcMchillerVanta::SetUnitSections(int unit) const
{
    const AirModule& o = m_unit[unit];
    PostValues(kTables, m_variant, 2 + unit, View{o, m_cMatch, m_cSensor});
    PostLimits(unit, o.limits);

    ODU_STATUS& status = g_OduStatus[unit];
    status.nSubEev = o.subEev;
    for (int n = 0; n < 2; ++n) {
        status.nInverter[n] = o.inverter[n].trace;
        status.nFan[n] = o.fanTrace[n] * 10;
    }
    if (m_variant == kPlate) {
        status.nMainEev = o.mainEev;
        status.nSubcoolEev = o.subcoolEev;
        for (int n = 0; n < 2; ++n)
            status.nInjectionEev[n] = o.inverter[n].injectionEev;
    }
}

Cell PrtcMchillerVanta::ModelText() const
{
    return {m_variant == kPlate ? "QTC Vanta" : "Shell n Tube"};
}
