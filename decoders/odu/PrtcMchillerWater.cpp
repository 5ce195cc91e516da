#include "decoders/odu/PrtcMchillerWater.h"

#include "proto/SystemState.h"

// Page of a module. Most of its bytes: OneInverterUnit in Page14Decoder.h. The chiller's own:
//    9-10   set temperature, 0.1 degrees C, signed, high byte first
//   17      0 hot gas
//   18      4 cooling fan
//   19      0-2 most drive (1 to 4: 105 to 120 %, else 100), 3-6 demand limit in steps of 10 %, 7 back-up operation
//   21, 22  valves, 8 pulses: subcooling, vapour injection
//   23, 24  subcooling pipe in, out
//   31, 32  heat exchanger upper, lower
//   33, 34  source water in, out
//   35, 36  load water in, out
//
// Miscellaneous page: the rows of kMisc.

namespace
{
using View = UnitView<WaterModule>;

struct Differences {
    Reported<float> load, subcooler; // K
};

Cell MostDrive(const View& v)
{
    return D(v.o.mostDrive <= 4 ? 100 + 5 * v.o.mostDrive : 100);
}

constexpr unsigned kEachTargets = kPressureTargetCells | kSubcoolTargetCell;
constexpr unsigned kSharedTargets = kAllTargetCells & ~kIduPipesCell & ~kSubcoolCell;

// clang-format off
constexpr Pair<Differences> kDifferences[] = {
    {kIduPipesCell, 1, 3, "TXT_LOAD_TEMP_GAP", kKelvin, Of::Each, [](const Differences& d) { return F2(d.load); }},
    {kSubcoolCell,  4, 2, "TXT_SCSH_TRACE",    kKelvin, Of::Each, [](const Differences& d) { return F1(d.subcooler); }},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOffRows[] = {
    {1, "TXT_4WAY",             kLamp,         [](const View& v) { return D(v.o.fourWay); }},
    {1, "TXT_HOTGAS",           kLamp,         [](const View& v) { return D(v.o.hotGas); }},
    {1, "TXT_INV1_HEATER",      Shaded(kLamp), [](const View& v) { return D(v.o.heater); }},
    {1, "TXT_FAN_RADIATE_HEAT", kLamp,         [](const View& v) { return D(v.o.coolingFan); }},
    {1, "TXT_BACK_UP",          kLamp,         [](const View& v) { return D(v.o.backUp); }},
};

constexpr Row<View> kActuators[] = {
    {1, "TXT_INV1_TARGETTING", Shaded(kHertz), [](const View& v) { return v.o.Inverter(v.o.inverterTarget); }},
    {1, "TXT_INV1_TRACE",      Shaded(kHertz), [](const View& v) { return v.o.Inverter(v.o.inverterTrace); }},
    {1, "TXT_MAIN_EEV",        kPulses,        [](const View& v) { return D(v.o.mainEev); }},
    {1, "TXT_SC_EEV",          kPulses,        [](const View& v) { return D(v.o.subcoolEev); }},
    {1, "TXT_VI_EEV1",         kPulses,        [](const View& v) { return D(v.o.injectionEev); }},
};

constexpr Row<View> kSensors[] = {
    {1, "TXT_MCHILLER_AIR_TEMP",        kCelsius,         [](const View& v) { return v.Air(v.o.air); }},
    {1, "TXT_SUCTION_TEMP",             kCelsius,         [](const View& v) { return v.Suction(); }},
    {1, "TXT_CONDENSING_TEMP",          Shaded(kCelsius), [](const View& v) { return v.Condensing(); }},
    {1, "TXT_EVAPORATING_TEMP",         Shaded(kCelsius), [](const View& v) { return v.Evaporating(); }},
    {1, "TXT_INV1_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return v.Discharge(v.o.discharge); }},
    {1, "TXT_HEAT_EXCHANGER_UP_TEMP",   Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.exchangerUp); }},
    {1, "TXT_HEAT_EXCHANGER_DOWN_TEMP", Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.exchangerDown); }},
    {1, "TXT_SC_PIPE_IN_TEMP",          kCelsius,         [](const View& v) { return v.Pipe(v.o.subcoolIn); }},
    {1, "TXT_SC_PIPE_OUT_TEMP",         kCelsius,         [](const View& v) { return v.Pipe(v.o.subcoolOut); }},
    {1, "TXT_HEAT_RESOURCE_TEMP_IN",    kCelsius,         [](const View& v) { return v.Pipe(v.o.sourceIn); }},
    {1, "TXT_HEAT_RESOURCE_TEMP_OUT",   kCelsius,         [](const View& v) { return v.Pipe(v.o.sourceOut); }},
    {1, "TXT_LOAD_IN_TEMP",             Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.loadIn); }},
    {1, "TXT_LOAD_OUT_TEMP",            Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.loadOut); }},
    {1, "TXT_INV_IGBT_TEMP",            kCelsius,         [](const View& v) { return D(v.o.ipm); }},
    {1, "TXT_SETTING_TEMP",             kCelsius,         [](const View& v) { return F1(v.o.setTemperature / 10.0); }},
};

constexpr Row<View> kElectric[] = {
    {1, "TXT_INV1_INPUT_Current",           kAmperes,         [](const View& v) { return F1(v.o.inputCurrent / 5.0); }},
    {1, "TXT_INV1_INPUT_VOLTAGE",           Shaded(kVolts),   [](const View& v) { return D(v.o.inputVoltage); }},
    {1, "TXT_INV1_FREQUENCY_INPUT_VOLTAGE", kHertz,           [](const View& v) { return D(v.o.inputFrequency); }},
    {1, "TXT_INV1_UP_CURRENT",              Shaded(kAmperes), [](const View& v) { return F1(v.o.upCurrent / 5.0); }},
    {1, "TXT_INV1_DC_LINK_VOLTAGE",         Shaded(kVolts),   [](const View& v) { return D(v.o.dcLink); }},
    {1, "TXT_MAX_DRIVEN_SETTING",           kWhole,           MostDrive},
    {1, "TXT_DEMAND_LIMIT_SETTING",         kWhole,           [](const View& v) { return D(v.o.demandLimit * 10); }},
};

constexpr Row<View> kEmergency[] = {
    {1, "TXT_INV1_DSH_TRACE",               kKelvin, [](const View& v) { return v.DischargeSuperheat(v.o.discharge); }},
    {1, "TXT_EMERGENCY_POWER_RELAY1",       kLamp,   [](const View& v) { return D(v.o.powerRelay); }},
    {1, "TXT_EMERGENCY_PFC1_CONTROL",       kLamp,   [](const View& v) { return D(v.o.pfc); }},
    {1, "TXT_EMERGENCY_COMP1_OVER_LIMITED", kFault,  [](const View& v) { return D(v.o.limits.overload); }},
    {1, "TXT_EMERGENCY_IPM_LIMITED1",       kFault,  [](const View& v) { return D(v.o.limits.temperature); }},
    {1, "TXT_EMERGENCY_INPUT_CURRENT1",     kFault,  [](const View& v) { return D(v.o.limits.current); }},
    {1, "TXT_EMERGENCY_INPUT_VOLTAGE1",     kFault,  [](const View& v) { return D(v.o.limits.voltage); }},
};

constexpr Row<FrameBytes> kMisc[] = {
    {1, "TXT_EMERGENCY_STEP_COMP_CONTROL",       kWhole,   MiscByte<3>},
    {1, "TXT_EMERGENCY_STEP_EEV_CONTROL",        kWhole,   MiscByte<5>},
    {1, "TXT_EMERGENCY_STEP_SCEEV_CONTROL",      kWhole,   MiscByte<6>},
    {1, "TXT_EMERGENCY_CHANGE_4WAY",             kLamp,    MiscBit<7, 3>},
    {1, "TXT_OIL_RETURN",                        kLamp,    MiscBit<7, 0>},
    {1, "TXT_EMERGENCY_TEMP_DISCHARGE_COMP_TGT", kCelsius, MiscByte<8>},
    {1, "TXT_EMERGENCY_STEP_ODU_CONTROL",        kWhole,   MiscByte<10>},
    {1, "TXT_EMERGENCY_STEP_VI_CONTROL",         kWhole,   MiscByte<9>},
    {1, "TXT_EMERGENCY_COMP1_STOP_COND",         kWhole,   MiscByte<11>},
    {1, "TXT_EMERGENCY_COMP2_STOP_COND",         kWhole,   MiscByte<12>},
};

constexpr PlacedRows<View> kTables[] = {
    {{Section::OnOff}, kOnOffRows}, {{Section::Actuators}, kActuators}, {{Section::Sensors}, kSensors},
    {{Section::Sensors, 2}, kElectric}, {{Group::Emergency}, kEmergency},
};
// clang-format on
} // namespace

PrtcMchillerWater::PrtcMchillerWater()
    : Page14Decoder({.name = "PrtcMchillerWater", .sensors = &CSensorTable::BuildGen4, .linePages = 0})
{
    PostTargetLabels(kSharedTargets);
    PostPairLabels({Section::Targets}, kDifferences, kAllTargetCells);
    PostLabels(kTables, 1);
    PostLimitLabels();
    SetMiscRows(std::size(kEmergency) + 1, kMisc);
    PostGraphPresets({"11010401, 11020405, 41020209", "11010401, 11020405, 41020202",
                      "11030401, 41030207, 51050202, 51020204", "11040407, 11030605, 41040204, 41050201, 31020208",
                      kIduGraph});
}

void PrtcMchillerWater::DecodeUnitPage(FrameBytes b, int unit)
{
    WaterModule& o = m_unit[unit];
    o.DecodeCommonData(b);
    o.setTemperature = b.s16be(9);
    o.hotGas = b.bit(17, 0);
    o.coolingFan = b.bit(18, 4);
    o.mostDrive = b.bits(19, 0, 3);
    o.demandLimit = b.bits(19, 3, 4);
    o.backUp = b.bit(19, 7);
    o.subcoolEev = b[21] * 8;
    o.injectionEev = b[22] * 8;
    o.subcoolIn = b[23];
    o.subcoolOut = b[24];
    o.exchangerUp = b[31];
    o.exchangerDown = b[32];
    o.sourceIn = b[33];
    o.sourceOut = b[34];
    o.loadIn = b[35];
    o.loadOut = b[36];
}

// The mode of the first module says for all where the liquid leaves, and which way the load water changes.
void PrtcMchillerWater::SetTargetSection() const
{
    const int mode = m_unit[0].mode;
    const bool heating = mode == 2;
    const auto& pipe = m_cSensor.m_aPipe;
    auto all = TargetsFromCodes(m_unit, m_cMatch, m_cSensor);
    std::array<Differences, kMostOdu> differences;
    for (int n = 0; n < kMostOdu; ++n) {
        const WaterModule& o = m_unit[n];
        all[n].liquidPipe = At(pipe, heating ? o.exchangerDown : o.exchangerUp);
        const auto gap = [&](Reported<int> a, Reported<int> b) { return Derive([&] { return pipe[a] - pipe[b]; }); };
        differences[n] = {heating ? gap(o.loadOut, o.loadIn) : gap(o.loadIn, o.loadOut),
                          gap(o.subcoolOut, o.subcoolIn)};
    }
    PostTargets(all, OduCount(), kSharedTargets & ~kEachTargets);
    PostEachTarget(all, kEachTargets);
    PostPairs({Section::Targets}, kDifferences, mode <= 2 ? kAllTargetCells : kSubcoolCell,
              std::span<const Differences>(differences), OduCount());
}

void PrtcMchillerWater::SetUnitSections(int unit) const
{
    const WaterModule& o = m_unit[unit];
    PostValues(kTables, 1, 2 + unit, View{o, m_cMatch, m_cSensor});
    PostLimits(unit, o.limits);

    ODU_STATUS& status = g_OduStatus[unit];
    status.nInverter[0] = o.inverterTrace;
    status.nMainEev = o.mainEev;
    status.nSubcoolEev = o.subcoolEev;
    status.nInjectionEev[0] = o.injectionEev;
}
