#include "decoders/odu/PrtcJorin2.h"

#include "proto/SystemState.h"

// Page of an outdoor unit. Most of its bytes: OneInverterUnit in Page14Decoder.h. The combination unit's own:
//    3      5 this is the side of the cooler
//    8-10   fan 1 target, trace; fan 2 trace
//   16      fan 2 target
//   18      0 mid valve, 7 hot gas
//   22      subcooling valve, 8 pulses
//   24-25   intercooler valve, pulses, high byte first
//   33-35   heat exchanger, intercooler in, out
//   37-39   subcooling pipe out, liquid pipe, weighted average of the indoor units
//   41      alarms: 4 fan 1, 5 fan 2
//   42      7 overload of the fans
//
// Indoor-unit line: the first page has bytes 8 to 10 in 7 to 9; the second the hot gas in bit 7 of byte 3, and the
// target of fan 2 in byte 17. It tells nothing of the side, the mid valve and the intercooler.
//
// Miscellaneous page: the rows of kMisc.

namespace
{
enum : unsigned { kSlim = 1, kCondensing = 2, kBoth = 3 };

using View = UnitView<Jorin2Unit>;

Cell Inverter(const View& v)
{
    return TargetAndTrace(v.o.inverterTarget, v.o.inverterTrace, ActuatorColour(v.o.inverterAlarm, 0));
}

template <int N>
Cell Fan(const View& v, int speed)
{
    return D(speed * 10, ActuatorColour(v.o.fanAlarm[N], 0));
}

template <int Place>
Cell Step(const FrameBytes& b)
{
    return D(b.u16(Place));
}

unsigned SharedTargets(unsigned variant)
{
    return kAllTargetCells & ~kIduPipesCell & ~(variant == kCondensing ? 0u : kSubcoolTargetCell | kSubcoolCell);
}

// clang-format off
constexpr Pair<OduTargets> kAverage[] = {
    {1, 1, 3, "TXT_IDU_TEMP_WEIGHTED_AVERAGE", kCelsius, Of::First, [](const OduTargets& t) { return F2(t.iduPipes); }},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOffRows[] = {
    {kBoth, "TXT_4WAY",         kLamp,         [](const View& v) { return D(v.o.fourWay); }},
    {kBoth, "TXT_HOTGAS",       kLamp,         [](const View& v) { return D(v.o.hotGas); }},
    {kBoth, "TXT_MID_VALVE",    Shaded(kLamp), [](const View& v) { return OduLinkOnly(D(v.o.midValve)); }},
    {kBoth, "TXT_COMP_PREHEAT", kLamp,         [](const View& v) { return D(v.o.heater); }},
};

constexpr Row<View> kActuator1[] = {
    {kBoth, "TXT_INV1_TARGETTING_N_TRACE", Shaded(kHertz),  Inverter},
    {kBoth, "TXT_FAN1_TARGETTING",         kRpm,            [](const View& v) { return Fan<0>(v, v.o.fanTarget[0]); }},
    {kBoth, "TXT_FAN1_TRACE",              kRpm,            [](const View& v) { return Fan<0>(v, v.o.fanTrace[0]); }},
    {kBoth, "TXT_FAN2_TARGETTING",         kRpm,            [](const View& v) { return Fan<1>(v, v.o.fanTarget[1]); }},
    {kBoth, "TXT_FAN2_TRACE",              kRpm,            [](const View& v) { return Fan<1>(v, v.o.fanTrace[1]); }},
    {kSlim, "TXT_MAIN_EEV",                kPulses,         [](const View& v) { return D(v.o.mainEev); }},
    {kSlim, "TXT_INTERCOOLER_EEV",         Shaded(kPulses), [](const View& v) { return OduLinkOnly(D(v.o.intercoolerEev)); }},
};

constexpr Row<View> kActuator2[] = {
    {kCondensing, "TXT_SC_EEV", kPulses, [](const View& v) { return D(v.o.subcoolEev); }},
};

constexpr Row<View> kSensors[] = {
    {kBoth,       "TXT_AIR_TEMP",                 kCelsius,         [](const View& v) { return v.Air(v.o.air); }},
    {kBoth,       "TXT_SUCTION_TEMP",             kCelsius,         [](const View& v) { return v.Suction(); }},
    {kBoth,       "TXT_CONDENSING_TEMP",          kCelsius,         [](const View& v) { return v.Condensing(); }},
    {kBoth,       "TXT_EVAPORATING_TEMP",         kCelsius,         [](const View& v) { return v.Evaporating(); }},
    {kBoth,       "TXT_INV1_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return v.Discharge(v.o.discharge); }},
    {kBoth,       "TXT_HEAT_EXCHANGER_TEMP",      kCelsius,         [](const View& v) { return v.Pipe(v.o.exchanger); }},
    {kSlim,       "TXT_SC_PIPE_LIQUID_PIPE_TEMP", kCelsius,         [](const View& v) { return v.Pipe(v.o.liquidPipe); }},
    {kSlim,       "TXT_INTERCOOLER_TEMP_OUT",     Shaded(kCelsius), [](const View& v) { return OduLinkOnly(v.Pipe(v.o.intercoolerOut)); }},
    {kSlim,       "TXT_INTERCOOLER_TEMP_IN",      Shaded(kCelsius), [](const View& v) { return OduLinkOnly(v.Pipe(v.o.intercoolerIn)); }},
    {kCondensing, "TXT_SC_PIPE_OUT_TEMP",         Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.subcoolOut); }},
    {kCondensing, "TXT_SC_PIPE_LIQUID_PIPE_TEMP", Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.liquidPipe); }},
    {kBoth,       "TXT_INV1_IPM_TEMP",            kCelsius,         [](const View& v) { return D(v.o.ipm); }},
};

constexpr Row<View> kElectric[] = {
    {kBoth, "TXT_INV1_INPUT_Current",   kAmperes, [](const View& v) { return F1(v.o.inputCurrent / 5.0); }},
    {kBoth, "TXT_INV1_INPUT_VOLTAGE",   kVolts,   [](const View& v) { return D(v.o.inputVoltage); }},
    {kBoth, "TXT_INV1_UP_CURRENT",      kAmperes, [](const View& v) { return F1(v.o.upCurrent / 5.0); }},
    {kBoth, "TXT_INV1_DC_LINK_VOLTAGE", kVolts,   [](const View& v) { return D(v.o.dcLink); }},
};

constexpr Row<View> kEmergency[] = {
    {kBoth, "TXT_EMERGENCY_POWER_RELAY1",       kLamp,  [](const View& v) { return D(v.o.powerRelay); }},
    {kBoth, "TXT_EMERGENCY_COMP1_OVER_LIMITED", kFault, [](const View& v) { return D(v.o.limits.overload); }},
    {kBoth, "TXT_EMERGENCY_IPM_LIMITED1",       kFault, [](const View& v) { return D(v.o.limits.temperature); }},
    {kBoth, "TXT_EMERGENCY_INPUT_CURRENT1",     kFault, [](const View& v) { return D(v.o.limits.current); }},
    {kBoth, "TXT_EMERGENCY_INPUT_VOLTAGE1",     kFault, [](const View& v) { return D(v.o.limits.voltage); }},
};

constexpr Measure kSwitch = kWhole.As(kLamp);
constexpr Row<FrameBytes> kMisc[] = {
    {1, "TXT_EMERGENCY_STEP_COMP_CONTROL",       kWhole,   Step<3>},
    {1, "TXT_EMERGENCY_STEP_FAN_CONTROL",        kWhole,   Step<5>},
    {1, "TXT_EMERGENCY_STEP_EEV_CONTROL",        kWhole,   Step<7>},
    {1, "TXT_EMERGENCY_STEP_SCEEV_CONTROL",      kWhole,   Step<9>},
    {1, "TXT_EMERGENCY_STEP_IDU_CONTROL",        kWhole,   Step<11>},
    {1, "TXT_EMERGENCY_STEP_STOP_IDU_CONTROL",   kWhole,   Step<13>},
    {1, "TXT_EMERGENCY_CHANGE_4WAY",             kLamp,    MiscBit<24, 7>},
    {1, "TXT_STEP_DEFROSTING",                   kWhole,   MiscByte<15>},
    {1, "TXT_OIL_RETURN",                        kWhole,   MiscByte<16>},
    {1, "TXT_EMERGENCY_TEMP_DISCHARGE_COMP_TGT", kCelsius, MiscByte<17>},
    {1, "TXT_EMERGENCY_LOW_PRESS_SLOPE",         kWhole,   MiscSigned<18>},
    {1, "TXT_EMERGENCY_COMP1_STOP_COND",         kWhole,   MiscByte<19>},
    {1, "TXT_EMERGENCY_COMP2_STOP_COND",         kWhole,   MiscByte<20>},
    {1, "TXT_EMERGENCY_DEV1",                    kWhole,   MiscByte<21>},
    {1, "TXT_EMERGENCY_DEV2",                    kWhole,   MiscByte<22>},
    {1, "TXT_EMERGENCY_DEV3",                    kWhole,   MiscByte<23>},
    {1, "TXT_EMERGENCY_DIPSW_1",                 kSwitch,  MiscBit<25, 0>},
    {1, "TXT_EMERGENCY_DIPSW_2",                 kSwitch,  MiscBit<25, 1>},
    {1, "TXT_EMERGENCY_DIPSW_3",                 kSwitch,  MiscBit<25, 2>},
    {1, "TXT_EMERGENCY_DIPSW_4",                 kSwitch,  MiscBit<25, 3>},
    {1, "TXT_EMERGENCY_DIPSW_5",                 kSwitch,  MiscBit<25, 4>},
    {1, "TXT_EMERGENCY_DIPSW_6",                 kSwitch,  MiscBit<25, 5>},
    {1, "TXT_EMERGENCY_DIPSW_7",                 kSwitch,  MiscBit<25, 6>},
    {1, "TXT_EMERGENCY_COMM_ACS",                kSwitch,  MiscBit<27, 7>},
    {1, "TXT_EMERGENCY_COMM_IO",                 kSwitch,  MiscBit<27, 5>},
    {1, "TXT_EMERGENCY_COMM_IDU",                kSwitch,  MiscBit<27, 4>},
    {1, "TXT_EMERGENCY_COMM_INV",                kSwitch,  MiscBit<27, 3>},
    {1, "TXT_EMERGENCY_COMM_ODU",                kSwitch,  MiscBit<27, 2>},
    {1, "TXT_EMERGENCY_COMM_EXTERNAL",           kSwitch,  MiscBit<27, 1>},
};

constexpr PlacedRows<View> kTables[] = {
    {{Section::OnOff}, kOnOffRows}, {{Section::Actuators}, kActuator1}, {{Section::Actuators, 2}, kActuator2},
    {{Section::Sensors}, kSensors}, {{Section::Sensors, 2}, kElectric}, {{Group::Emergency}, kEmergency},
};
// clang-format on
} // namespace

void Jorin2Unit::DecodeFanStates(FrameBytes b)
{
    fanAlarm[0] = b.bit(0, 4);
    fanAlarm[1] = b.bit(0, 5);
    fanOverload = b.bit(1, 7);
}

PrtcJorin2::PrtcJorin2(int modelType)
    : Page14Decoder(
          {.name = "PrtcJorin2", .sensors = &CSensorTable::BuildJorin2, .newerIdus = modelType == Type::VantaCDU}),
      m_variant(modelType == Type::VantaCDU ? kCondensing : kSlim)
{
    g_bCoolerSide = 0;
    PostTargetLabels(SharedTargets(m_variant));
    PostPairLabels({Section::Targets}, kAverage, 1);
    PostLabels(kTables, m_variant);
    PostLimitLabels();
    SetMiscRows(std::size(kEmergency) + 1, kMisc);
    PostGraphPresets({"11010401, 11020405, 41010219, 41030209, 41050209",
                      "11010401, 11020405, 41010212, 41030207, 41050208",
                      m_variant == kSlim ? "11030401, 41060207, 51050202, 51020204" : "11030401, 51050202, 51020204",
                      m_variant == kSlim ? "11030605, 41070208, 31020208" : "11030605, 31020208", kIduGraph});
}

// ---- Pages

void PrtcJorin2::DecodeUnitPage(FrameBytes b, int unit)
{
    Jorin2Unit& o = m_unit[unit];
    o.DecodeCommonData(b);
    o.coolerSide = b.bit(3, 5);
    g_bCoolerSide = m_unit[0].coolerSide;
    o.fanTarget[0] = b[8];
    o.fanTrace[0] = b[9];
    o.fanTrace[1] = b[10];
    o.fanTarget[1] = b[16];
    o.midValve = b.bit(18, 0);
    o.hotGas = b.bit(18, 7);
    o.subcoolEev = b[22] * 8;
    o.intercoolerEev = b.u16be(24);
    o.exchanger = b[33];
    o.intercoolerIn = b[34];
    o.intercoolerOut = b[35];
    o.subcoolOut = b[37];
    o.liquidPipe = b[38];
    o.iduPipes = b[39];
    o.DecodeFanStates(b.From(41));
}

void PrtcJorin2::DecodeLinePage(FrameBytes b, int unit, int kind)
{
    Jorin2Unit& o = m_unit[unit];
    o.DecodeCommonLineData(b, kind);
    if (kind == 0) {
        o.fanTarget[0] = b[7];
        o.fanTrace[0] = b[8];
        o.fanTrace[1] = b[9];
    } else if (kind == 1) {
        o.hotGas = b.bit(3, 7);
        o.fanTarget[1] = b[17];
    } else if (kind == 3) {
        o.DecodeFanStates(b.From(2));
    }
}

// ---- Items

void PrtcJorin2::SetTargetSection() const
{
    const auto all = TargetsFromCodes(m_unit, m_cMatch, m_cSensor);
    PostTargets(all, OduCount(), SharedTargets(m_variant) & ~kPressureTargetCells);
    PostEachTarget(all, kPressureTargetCells);
    PostPairs({Section::Targets}, kAverage, 1, std::span<const OduTargets>(all), 1);
}

void PrtcJorin2::SetUnitSections(int unit) const
{
    const Jorin2Unit& o = m_unit[unit];
    PostValues(kTables, m_variant, 2 + unit, View{o, m_cMatch, m_cSensor});
    Limits limits = o.limits;
    limits |= {.overload = o.fanOverload};
    PostLimits(unit, limits);

    ODU_STATUS& status = g_OduStatus[unit];
    status.nInverter[0] = o.inverterTrace;
    for (int n = 0; n < 2; ++n)
        status.nFan[n] = o.fanTrace[n] * 10;
    status.nMainEev = o.mainEev;
    status.nSubcoolEev = o.subcoolEev;
}

// In place of a name: on which side of the system the engineer is connected.
Cell PrtcJorin2::ModelText() const
{
    if (m_variant == kCondensing)
        return Key("TXT_SET_CONNECT_COOLLER");
    if (g_bPlayback) // a recording does not hold it
        return Literal("-");
    return OduLinkOnly(Key(m_unit[0].coolerSide ? "TXT_SET_CONNECT_COOLLER" : "TXT_SET_CONNECT_AERIS"));
}
