#include "decoders/sections/Drives.h"

// Command code 13. Byte 3 holds 100 + 4 x outdoor unit + sub-page.
//
// Sub-pages 0 and 1, inverter of compressor 1 and 2
//    4      protection states, not shown
//    6      0-1 power relay, 2-3 PFC: on when both bits are set
//    8      alarm
//    9      DC link, 5 V
//   10      power module, degrees C, signed
//   11, 12  input current (0.2 A), input voltage (5 V)
//   13      UP current, 0.2 A
//   17      0 overload, 1 current limit, 2 temperature limit, 3 voltage limit, 4 preheat limit
//   18      input frequency, Hz
//   20-21   not shown
//   22      version
//   24      stop condition of the compressor
//
// Sub-pages 2 and 3, inverter of fan 1 and 2
//    4      protection states, not shown
//    8      alarm
//    9      DC link, 5 V
//   10      heat sink, degrees C, signed
//   13      UP current, 0.1 A
//   14      4-7 its hundredths
//   17      0 overload, 1 current limit, 2 temperature limit, 3 voltage limit
//   20-21   not shown
//   22      version

namespace
{
Limits ReadLimits(FrameBytes b)
{
    return {b.bit(17, 0) != 0, b.bit(17, 1) != 0, b.bit(17, 2) != 0, b.bit(17, 3) != 0};
}

// The first protection that holds one of both back, or null.
const char* Reason(Limits a, const Limits& b)
{
    a |= b;
    return a.overload      ? "TXT_OVERLOAD"
           : a.current     ? "TXT_LIMIT_CT"
           : a.temperature ? "TXT_LIMIT_TEMP"
           : a.voltage     ? "TXT_LIMIT_VT"
                           : nullptr;
}

Cell FanReason(const Drives& d)
{
    const char* reason = Reason(d.fan[0].limits, d.fan[1].limits);
    return reason ? Key(reason, kAlert) : Key("TXT_NA");
}

template <int N>
Cell InputCurrent(const Drives& d)
{
    return Fifths(d.inverter[N].inputCurrent);
}

template <int N>
Cell UpCurrent(const Drives& d)
{
    return Fifths(d.inverter[N].upCurrent);
}

template <int N>
Cell FanCurrent(const Drives& d)
{
    Cell cell = Tenths(d.fan[N].upCurrent);
    if (d.fan[N].hundredths >= 0)
        cell.text += std::to_string(d.fan[N].hundredths);
    return cell;
}

constexpr Table kElectric{Section::Sensors, 2};

// clang-format off
// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<Drives> kElectricTable[] = {
    {1, "TXT_INV1_INPUT_Current",           kAmperes,         InputCurrent<0>},
    {1, "TXT_INV2_INPUT_Current",           kAmperes,         InputCurrent<1>},
    {1, "TXT_INV1_INPUT_VOLTAGE",           Shaded(kVolts),   [](const Drives& d) { return Fives(d.inverter[0].inputVoltage); }},
    {1, "TXT_INV2_INPUT_VOLTAGE",           Shaded(kVolts),   [](const Drives& d) { return Fives(d.inverter[1].inputVoltage); }},
    {1, "TXT_INV1_FREQUENCY_INPUT_VOLTAGE", kHertz,           [](const Drives& d) { return D(d.inverter[0].inputFrequency); }},
    {1, "TXT_INV2_FREQUENCY_INPUT_VOLTAGE", kHertz,           [](const Drives& d) { return D(d.inverter[1].inputFrequency); }},
    {1, "TXT_INV1_UP_CURRENT",              Shaded(kAmperes), UpCurrent<0>},
    {1, "TXT_INV2_UP_CURRENT",              Shaded(kAmperes), UpCurrent<1>},
    {1, "TXT_FAN1_UP_CURRENT",              kAmperes,         FanCurrent<0>},
    {1, "TXT_FAN2_UP_CURRENT",              kAmperes,         FanCurrent<1>},
    {1, "TXT_FAN_DC_LINK_VOLTAGE",          Shaded(kVolts),   [](const Drives& d) { return Fives(d.fan[0].dcLink); }},
    {1, "TXT_INV1_DC_LINK_VOLTAGE",         Shaded(kVolts),   [](const Drives& d) { return Fives(d.inverter[0].dcLink); }},
    {1, "TXT_INV2_DC_LINK_VOLTAGE",         Shaded(kVolts),   [](const Drives& d) { return Fives(d.inverter[1].dcLink); }},
    {1, "TXT_INV_STATE_LIMITED_REASON",     kWording,         InverterReason},
    {1, "TXT_FAN_STATE_LIMITED_REASON",     kWording,         FanReason},
};
// clang-format on
static_assert(std::size(kElectricTable) == kElectricRows);
} // namespace

void InverterDrive::Decode(FrameBytes b)
{
    alarm = b[8];
    powerRelay = b.bits(6, 0, 2) == 3;
    pfc = b.bits(6, 2, 2) == 3;
    limits = ReadLimits(b);
    preheatLimit = b.bit(17, 4);
    dcLink = b[9];
    inputVoltage = b[12];
    inputFrequency = b[18];
    inputCurrent = b[11];
    upCurrent = b[13];
    ipm = b.s8(10);
    version = b[22];
    stopCondition = b[24];
}

void FanDrive::Decode(FrameBytes b)
{
    alarm = b[8];
    limits = ReadLimits(b);
    dcLink = b[9];
    heatSink = b.s8(10);
    upCurrent = b[13];
    if (hundredths >= 0)
        hundredths = b.bits(14, 4, 4);
    version = b[22];
}

void Drives::Decode(FrameBytes frame, int subPage)
{
    if (subPage < 2)
        inverter[subPage].Decode(frame);
    else
        fan[subPage - 2].Decode(frame);
}

void Drives::DecodeLineInverters(FrameBytes b)
{
    for (int n = 0; n < 2; ++n) {
        InverterDrive& i = inverter[n];
        i.powerRelay = b.bit(2, n);
        i.pfc = b.bit(2, 2 + n);
        i.alarm = b.bit(2, 6 + n);
        i.limits = {b.bit(3, n) != 0, b.bit(17, n) != 0, b.bit(3, 2 + n) != 0, b.bit(17, 2 + n) != 0};
        i.inputCurrent = b[4 + 2 * n];
        i.inputVoltage = b[5 + 2 * n];
        i.inputFrequency = b[8 + n];
        i.upCurrent = b[10 + n];
        i.ipm = b.s8(14 + n);
    }
}

Limits Drives::AnyLimit() const
{
    Limits any;
    for (const Limits& l : {inverter[0].limits, inverter[1].limits, fan[0].limits, fan[1].limits})
        any |= l;
    return any;
}

Cell InverterReason(const Drives& d)
{
    const InverterDrive &a = d.inverter[0], &b = d.inverter[1];
    if (const char* reason = Reason(a.limits, b.limits))
        return Key(reason, kAlert);
    return Key(a.preheatLimit || b.preheatLimit ? "TXT_LIMIT_PREHEAT" : "TXT_NA");
}

void PostElectricLabels()
{
    PostLabels(kElectric, kElectricTable, 1);
}

void PostElectric(int unit, const Drives& drives)
{
    PostValues(kElectric, kElectricTable, 1, 2 + unit, drives);
}
