#include "controllers/blackbox/BlackBoxes.h"

#include "common/SensorTable.h"

#include <algorithm>

// The black boxes of the 13-byte link. They have the columns of four outdoor units, however many the system has;
// those of a unit that is not there get no bytes.

namespace
{
using namespace blackbox;
using namespace Type;

template <int Divisor>
std::string Amperes(const Reading& r)
{
    return Format("%.2f", r.Byte() / double(Divisor));
}

// The compact units and the fourth generation count the codes of this sensor from 1.
template <int FirstCode>
std::string CurrentCurve(const Reading& r)
{
    return Format("%.2f", double(float(g_CurrentSensorTable[std::max(r.Byte() - FirstCode, 0)])));
}

template <const Curve<int, 256>& Tenths>
std::string OneDecimal(const Reading& r)
{
    return Format("%.1f", UsersDegrees(Tenths[r.Byte()] / 10.0));
}

// ---- Eight parts a record: 'X', part, 14 bytes of data
//   0-3    an outdoor unit each
//   4, 5   the electric values of two units each
//   6      two flags for each of 50 indoor units, then the system
//   7      switches and error

// clang-format off
constexpr BlackBoxColumn kCycle[] = {
    {"Inv Target(@)",    2, Number},
    {"Inv Trace(@)",     3, Number},
    {"Fan Target(@)",    4, Times<10>},
    {"Fan Trace(@)",     5, Times<10>},
    {"Hipress(@)",       6, HighPressure},
    {"Lopress(@)",       7, LowPressure},
    {"@ain EEV(@)",      8, Times<8>}, // "Main", "S1ain" ...
    {"SC EEV(@)",        9, Times<8>},
    {"Discharge I(@)",  10, DischargeCurve},
    {"Discharge C1(@)", 11, DischargeCurve},
    {"T Air(@)",        12, AirCurve},
    {"T Liq(@)",        13, PipeCurve},
    {"T Suction(@)",    14, SuctionCurve},
    {"T SCout(@)",      15, PipeCurve},
};

constexpr BlackBoxColumn kElectric[] = {
    {"I Inv(@)",        0, Amperes<5>},
    {"V Inv(@)",        1, Times<5>},
    {"CT Comp(@)",      2, CurrentCurve<0>, AllBut(HighTemp, Pixo)},
    {"CT Comp(@)",      2, CurrentCurve<1>, Only(HighTemp, Pixo)},
    {"V Phase Inv(@)",  3, Times<5>},
    {"I Phase fan1(@)", 4, Amperes<10>},
    {"I Phase fan2(@)", 5, Amperes<10>},
    {"DC Link(@)",      6, Times<5>},
};

// Four indoor units a byte
constexpr BlackBoxColumn kIduFlags[4][2] = {
    {{"IDU@ REM MODE", 0, Bit<7>}, {"IDU@ THM MODE", 0, Bit<6>}},
    {{"IDU@ REM MODE", 0, Bit<5>}, {"IDU@ THM MODE", 0, Bit<4>}},
    {{"IDU@ REM MODE", 0, Bit<3>}, {"IDU@ THM MODE", 0, Bit<2>}},
    {{"IDU@ REM MODE", 0, Bit<1>}, {"IDU@ THM MODE", 0, Bit<0>}},
};

constexpr BlackBoxColumn kSystem[] = {
    {"Defrost",     14, Bit<3>},
    {"Oil return",  14, Bit<2>},
    {"Oper Mode",   14, Bits<1, 0>},
    {"Avr Pipe In", 15, PipeCurve},
};

constexpr BlackBoxColumn kSwitches[] = {
    {"Const C1", 2, Bit<7>}, {"Const C2", 2, Bit<6>}, {"Const C3", 2, Bit<5>}, {"Const C4", 2, Bit<4>},
    {"Error Unit", 2, Bits<3, 2>},
};
constexpr BlackBoxColumn kValves[8][1] = {
    {{"4Way(@)",   3, Bit<7>}}, {{"4Way(@)",   3, Bit<6>}}, {{"4Way(@)",   3, Bit<5>}}, {{"4Way(@)",   3, Bit<4>}},
    {{"Hotgas(@)", 3, Bit<3>}}, {{"Hotgas(@)", 3, Bit<2>}}, {{"Hotgas(@)", 3, Bit<1>}}, {{"Hotgas(@)", 3, Bit<0>}},
};
constexpr BlackBoxColumn kError[] = {{"Error Num", 4, Number}};
// clang-format on

void FormatEightParts(BlackBoxLine& line, const BlackBoxRecord& record)
{
    constexpr int kData = 2, kElectricLength = 7, kIdus = 50;
    const auto partFor = [&](int unit, int part) {
        return Measured(record.Part(unit), 2, 15).size() ? record.Part(part) : FrameBytes();
    };
    for (int unit = 0; unit < 4; ++unit)
        line.Add(kCycle, partFor(unit, unit), kUnitNames[unit]);
    for (int unit = 0; unit < 4; ++unit)
        line.Add(kElectric, partFor(unit, 4 + unit / 2).From(kData + unit % 2 * kElectricLength), kUnitNames[unit]);
    for (int n = 0; n < kIdus; ++n)
        line.Add(kIduFlags[n % 4], partFor(0, 6).From(kData + n / 4), std::to_string(n + 1));
    line.Add(kSystem, partFor(0, 6));
    line.Add(kSwitches, partFor(0, 7));
    for (int n = 0; n < 8; ++n)
        line.Add(kValves[n], partFor(n % 4, 7), kUnitNames[n % 4]);
    line.Add(kError, partFor(0, 7));
}

// ---- Ten parts a record: 'X', record (bit 7: the newer layout), part, 12 bytes of data
//   0-7    two for each outdoor unit
//   8, 9   four more bytes for each unit, then the system

constexpr Conversion Pipe = OneDecimal<g_PipeSensorTable>, Air = OneDecimal<g_AirSensorTable>;

// clang-format off
constexpr BlackBoxColumn kActuators[] = {
    {"Inv Target(@)",    3, Number},
    {"Inv Trace(@)",     4, Number},
    {"Fan Target(@)",    5, Times<10>},
    {"Fan Trace(@)",     6, Times<10>},
    {"Main EEV1(@)",     7, Times<8>},
    {"SC EEV(@)",        8, Times<8>},
    {"Main EEV2(@)",     9, Times<8>},
    {"Hipress(@)",      10, HighPressure},
    {"Lopress(@)",      11, LowPressure},
    {"Discharge I(@)",  12, DischargeCurve},
    {"Discharge C1(@)", 13, DischargeCurve},
    {"Discharge C2(@)", 14, DischargeCurve},
};

constexpr BlackBoxColumn kSensors[] = {
    {"T Air(@)",     3, Air},
    {"T Suction(@)", 4, OneDecimal<g_SuctionSensorTable>},
    {"T Hex(@)",     5, Pipe},
    {"T HexHigh(@)", 6, Pipe},
    {"T HexLow(@)",  7, Pipe},
    {"T SCout(@)",   8, Pipe},
    {"T Liq(@)",     9, Pipe},
};
constexpr BlackBoxColumn kMasterInput[] = {{"Inv input I(@)", 11, Fifths},   {"Inv input V(@)", 12, Times<5>}};
constexpr BlackBoxColumn kSlaveInput[]  = {{"Inv input V(@)", 11, Times<5>}, {"Inv input I(@)", 12, Fifths}};
constexpr BlackBoxColumn kOutputs[] = {
    {"CT CComp1(@)",  13, CurrentCurve<1>},
    {"CT CComp2(@)",  14, CurrentCurve<1>},
    {"4Way(@)",       10, Bit<7>},
    {"Hotgas(@)",     10, Bit<6>},
    {"Acc.V/V(@)",    10, Bit<5>},
    {"HexLow(@)",     10, Bit<4>},
    {"HexHigh(@)",    10, Bit<3>},
    {"Heater Inv(@)", 10, Bit<2>},
    {"Const C1(@)",   10, Bit<1>},
    {"Const C2(@)",   10, Bit<0>},
};

constexpr BlackBoxColumn kOlderDrive[] = {
    {"V Phase Inv(@)",  0, Times<5>},
    {"I Phase Inv(@)",  1, Fifths},
    {"V Phase Fan1(@)", 2, Times<5>},
};
constexpr BlackBoxColumn kNewerDrive[] = {
    {"T SCin(@)",      0, Pipe},
    {"I Phase Inv(@)", 1, Fifths},
    {"Suct Inj(@)",    2, Bit<0>},
    {"Inv Inj(@)",     2, Bit<1>},
    {"C1 Inj(@)",      2, Bit<2>},
    {"C2 Inj(@)",      2, Bit<3>},
};
constexpr BlackBoxColumn kFanCurrent[4][1] = {
    {{"I Phase Fan2(M)",  3, Tenths}},
    {{"I Phase Fan1(S1)", 3, Tenths}},
    {{"I Phase Fan1(S2)", 3, Tenths}},
    {{"I Phase Fan1(S3)", 3, Empty}},
};

constexpr BlackBoxColumn kPowerModule[] = {{"T IPM(@)", 7, Air}}; // a byte a unit
constexpr BlackBoxColumn kTotals[] = {
    {"TH On IDU",     11, Number},
    {"REM On IDU",    12, Number},
    {"Oper Mode",     13, Bits<7, 6>},
    {"2nd back up",   13, Bit<5>},
    {"Oil return",    13, Bit<4>},
    {"Defrost",       13, Bit<3>},
    {"Error Unit",    13, Bits<2, 0>},
    {" Error Number", 14, Number},
};
// clang-format on

void FormatTenParts(BlackBoxLine& line, const BlackBoxRecord& record)
{
    constexpr int kData = 3, kDriveLength = 4, kDrivesOfPart = 3;
    const auto partFor = [&](int unit, int part) {
        return Measured(record.Part(2 * unit), 3, 14).size() ? record.Part(part) : FrameBytes();
    };
    for (int unit = 0; unit < 4; ++unit) {
        const FrameBytes second = partFor(unit, 2 * unit + 1);
        line.Add(kActuators, partFor(unit, 2 * unit), kUnitNames[unit]);
        line.Add(kSensors, second, kUnitNames[unit]);
        line.Add(unit == 0 ? kMasterInput : kSlaveInput, second, kUnitNames[unit]);
        line.Add(kOutputs, second, kUnitNames[unit]);
    }
    for (const std::string name :
         {"4Way(S1)", "Hotgas(S1)", "HexLow(S1)", "Heater Inv(S1)", "Const C1(S1)", "HexLow(S3)", "Heater Inv(S3)"})
        line.Respell(name, name + '\t');
    line.Respell("Const C2(S1)", "Const C2(S1))");

    const bool newer = record.Part(0).bit(1, 7);
    for (int unit = 0; unit < 4; ++unit) {
        const FrameBytes drive =
            partFor(unit, 8 + unit / kDrivesOfPart).From(kData + unit % kDrivesOfPart * kDriveLength);
        line.Add(newer ? std::span<const BlackBoxColumn>(kNewerDrive) : kOlderDrive, drive, kUnitNames[unit]);
        line.Add(kFanCurrent[unit], drive);
    }
    for (int unit = 0; unit < 4; ++unit)
        line.Add(kPowerModule, partFor(unit, 9).From(unit), kUnitNames[unit]);
    line.Add(kTotals, partFor(0, 9));
}
} // namespace

const BlackBoxTable kBlackBoxPage13 = {.FormatBlackBoxRow = FormatEightParts, .secondLine = BlackBoxTable::Columns};
const BlackBoxTable kBlackBoxOrbel4 = {.FormatBlackBoxRow = FormatTenParts, .secondLine = BlackBoxTable::Nothing};
