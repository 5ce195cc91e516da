// The black boxes whose record is one frame of 187 bytes:
//
//   0 to 3     02 BB 3D, number of the record
//   5 to 184   a block of 45 bytes for each of M, S1, S2 and S3. The places of the tables count within a block.
//              The master's block also holds the values of the whole system, at 38 to 44
//   185, 186   check

#include "controllers/blackbox/BlackBoxes.h"

using namespace blackbox;
using namespace Type;

namespace
{
// clang-format off
// Every block begins with these.
constexpr BlackBoxColumn kCompressors[] = {
    {"Inv1 Target(@)",   0, Number},
    {"Inv1 Current(@)",  1, Number},
    {"Inv2 Target(@)",   2, Number,    AllBut(SystemBoiler)},
    {"Inv2 Current(@)",  3, Number,    AllBut(SystemBoiler)},
    {"Fan1 Target(@)",   4, Times<10>, AllBut(NeritIV_A)},
    {"Fan1 Current(@)",  5, Times<10>, AllBut(NeritIV_A)},
};

// Heat pumps and heat-recovery units of the families Aeris 5.
constexpr BlackBoxColumn kGen5[] = {
    {"Main EEV1(@)",       6, Times<8>},
    {"Main EEV2(@)",       7, Times<8>},
    {"SC EEV(@)",          8, Times<8>},
    {"TVI EEV(@)",         9, Times<8>,  AllBut(Aeris5_H, Kesto5, Kesto5_HR)},
    {"L/B EEV(@)",         9, Times<8>,  Only(Aeris5_H)},
    {"VI1 EEV(@)",        10, Times<8>},
    {"VI2 EEV(@)",        11, Times<8>},
    {"High pressure(@)",  12, HighPressure},
    {"Low pressure(@)",   13, LowPressure},
    {"Discharge Inv1(@)", 14, DischargeCurve},
    {"Discharge Inv2(@)", 15, DischargeCurve},
    {"T Air(@)",          16, AirCurve},
    {"T Suction(@)",      17, SuctionCurve},
    {"T Hex(@)",          18, PipeCurve},
    {"T HexHigh(@)",      19, PipeCurve},
    {"T HexLow(@)",       20, PipeCurve, AllBut(Aeris5_A)},
    {"T SCout(@)",        21, PipeCurve},
    {"T SCin(@)",         22, PipeCurve},
    {"T Liq(@)",          23, PipeCurve},
    {"T TVIin(@)",        24, PipeCurve, AllBut(Aeris5_H, Kesto5, Kesto5_HR)},
    {"T TVIout(@)",       25, PipeCurve, AllBut(Aeris5_H, Kesto5, Kesto5_HR)},
    {"T L/Bout(@)",       25, PipeCurve, Only(Aeris5_H)},
    {"Humidity(@)",       26, Number},
    {"Hex Low(@)",        27, Bit<7>,    AllBut(Aeris5_A)},
    {"HEX Hi(@)",         27, Bit<6>,    AllBut(Aeris5_A)},
    {"Rec out(@)",        27, InvertedBit<5>},
    {"Rec In(@)",         27, Bit<4>},
    {"Hex V/V(@)",        27, Bit<2>,    AllBut(Aeris5_A)},
    {"4Way2(@)",          27, Bit<1>,    Only(Aeris5_HR, Aeris5_A, Kesto5, Kesto5_HR)},
    {"4Way(@)",           27, Bit<0>},
    {"Snow(@)",           28, Bit<7>},
    {"Oil2 Ctrl(@)",      28, Bit<6>,    Only(Aeris5, Aeris5_UXC)},
    {"Oil1 Ctrl(@)",      28, Bit<5>,    Only(Aeris5, Aeris5_UXC)},
    {"Base Heater(@)",    28, Bit<5>,    Only(Kesto5, Kesto5_HR)},
    {"EQ V/V(@)",         28, Bit<4>},
    {"PreHeat2(@)",       28, Bit<3>},
    {"PreHeat1(@)",       28, Bit<2>},
    {"Accum(@)",          28, InvertedBit<1>},
    {"Suc VI(@)",         28, Bit<0>},
};

// Two stages.
constexpr BlackBoxColumn kJorin[] = {
    {"SC1 Bypass EEV(@)",     6, Times<8>, Only(VantaJorin)},
    {"SC2 Bypass EEV(@)",     7, Times<8>, Only(VantaJorin)},
    {"SC EEV(@)",             8, Times<8>},
    {"EQ EEV(@)",             9, Times<8>, Only(VantaJorin)},
    {"LI EEV(@)",             9, Times<8>, Only(VantaJorin_R)},
    {"Intercooler EEV(@)",   10, Times<8>},
    {"Hot Gas EEV(@)",       11, Times<8>, Only(VantaJorin)},
    {"High pressure(@)",     12, HighPressure},
    {"Low pressure(@)",      13, LowPressure},
    {"Mid pressure(@)",      14, HighPressure},
    {"Discharge Inv1(@)",    15, DischargeCurve},
    {"Discharge Inv2(@)",    16, DischargeCurve},
    {"T Air(@)",             17, AirCurve},
    {"T Suction(@)",         18, SuctionCurve},
    {"T Intercooler In(@)",  19, PipeCurve},
    {"T Intercooler Out(@)", 20, PipeCurve},
    {"T SC out(@)",          21, PipeCurve},
    {"T SC in(@)",           22, PipeCurve},
    {"Accum(@)",             27, InvertedBit<3>},
    {"PreHeat2(@)",          27, Bit<2>},
    {"PreHeat1(@)",          27, Bit<1>},
    {"Stage V/V(@)",         27, Bit<0>},
    {"Bypass V/V(@)",        28, Bit<4>},
};

// Follows both of them.
constexpr BlackBoxColumn kOilAndDrives[] = {
    {"Oil2 Sensor(@)",     29, Bit<1>},
    {"Oil1 Sensor(@)",     29, Bit<0>},
    {"V Inv1 in(@)",       30, Times<5>},
    {"I Phase Inv1(@)",    31, WholeFifths},
    {"T Inv1 HeatSink(@)", 32, SignedDegrees},
    {"V Phase Inv2(@)",    33, Times<5>},
    {"I Phase Inv2(@)",    34, WholeFifths},
    {"T Inv2 HeatSink(@)", 35, SignedDegrees},
    {"I Phase Fan1(@)",    36, Tenths},
    {"T Fan HeatSink(@)",  37, SignedDegrees},
};

constexpr BlackBoxColumn kWaterSource[] = {
    {"Main EEV1(@)",       6, Times<8>},
    {"Main EEV2(@)",       7, Times<8>},
    {"SC EEV(@)",          8, Times<8>},
    {"VI1 EEV(@)",        10, Times<8>},
    {"VI2 EEV(@)",        11, Times<8>},
    {"High pressure(@)",  12, HighPressure},
    {"Low pressure(@)",   13, LowPressure},
    {"Discharge Inv1(@)", 14, DischargeCurve},
    {"Discharge Inv2(@)", 15, DischargeCurve},
    {"T Air(@)",          16, AirCurve},
    {"T Suction(@)",      17, SuctionCurve},
    {"T Water Outlet(@)", 18, PipeCurve},
    {"rsvd",              19, Dash},
    {"T Water Inlet(@)",  20, PipeCurve},
    {"T SC Out(@)",       21, PipeCurve},
    {"T SC In(@)",        22, PipeCurve},
    {"T Liq(@)",          23, PipeCurve},
    {"rsvd",              24, Dash},
    {"rsvd",              25, Dash},
    {"rsvd",              26, Dash},
    {"4way(@)",           27, Bit<0>},
    {"4Way2(@)",          27, Bit<1>},
    {"HotGas(@)",         27, Bit<4>},
    {"CoolingFan(@)",     27, Bit<6>},
    {"Suction V/V(@)",    28, Bit<0>},
    {"Accum(@)",          28, InvertedBit<1>},
    {"INV1 Heater(@)",    28, Bit<2>},
    {"INV2 Heater(@)",    28, Bit<3>},
    {"EQ V/V(@)",         28, Bit<4>},
    {"Sol V/V 220(@)",    28, Bit<5>},
    {"Oil1(@)",           29, Bit<0>},
    {"Oil2(@)",           29, Bit<1>},
    {"Sol V/V DDC(@)",    29, Bit<2>},
    {"Flow S/W(@)",       29, Bit<3>},
    {"V Inv1 in(@)",      30, Times<5>},
    {"I Phase Inv1(@)",   31, WholeFifths},
    {"Inv1 IPM(@)",       32, SignedDegrees},
    {"V Inv2 in(@)",      33, Times<5>},
    {"I Phase Inv2(@)",   34, WholeFifths},
    {"Inv2 IPM(@)",       35, SignedDegrees},
};

constexpr BlackBoxColumn kBoiler[] = {
    {"Main EEV1(@)",        6, Times<8>},
    {"High pressure(@)",   12, HighPressure},
    {"Low pressure(@)",    13, LowPressure},
    {"Discharge Inv1(@)",  14, DischargeCurve},
    {"T Air(@)",           16, AirCurve},
    {"T Suction(@)",       17, SuctionCurve},
    {"T Hex(@)",           18, PipeCurve},
    {"4Way(@)",            27, Bit<0>},
    {"BasePan Heater(@)",  28, Bit<5>},
    {"HotGas V/V(@)",      28, Bit<4>},
    {"Sump Heater(@)",     28, Bit<2>},
    {"V Inv1 in(@)",       30, Times<5>},
    {"I Phase Inv1(@)",    31, WholeFifths},
    {"T Inv1 HeatSink(@)", 32, SignedDegrees},
    {"I Phase Fan1(@)",    36, Tenths},
    {"T Fan HeatSink(@)",  37, SignedDegrees},
};

// Every block ends with these.
constexpr BlackBoxColumn kFaults[] = {
    {"Comp2 Backup(@)", 42, Bit<5>, AllBut(SystemBoiler)},
    {"Comp1 Backup(@)", 42, Bit<4>, AllBut(SystemBoiler)},
    {"Comp2 Error(@)",  43, Bit<5>, AllBut(SystemBoiler)},
    {"Comp1 Error(@)",  43, Bit<4>},
};

// Once a line. Some models begin some names with a blank.
constexpr BlackBoxColumn kSystem[] = {
    {"Total IDU NUM",  38, Number},
    {"ON IDU NUM",     39, Number,     Only(Aeris5_HR, Kesto5, Kesto5_HR)},
    {" ON IDU NUM",    39, Number,     AllBut(Aeris5_HR, Kesto5, Kesto5_HR)},
    {"COOL IDU NUM",   40, Number,     AllBut(SystemBoiler)},
    {"HEAT IDU NUM",   41, Number,     Only(Aeris5_HR, Kesto5, Kesto5_HR, SystemBoiler)},
    {" HEAT IDU NUM",  41, Number,     Only(NeritIV_A, Aeris5, Aeris5_A, Aeris5_H, Aeris5_UXC)},
    {"Operation Mode", 42, Bits<7, 6>},
    {"Oil collection", 42, Bit<3>},
    {"All Defrosting", 42, Bit<2>,     AllBut(VantaJorin, VantaJorin_R)},
    {"Error Unit",     43, Bits<3, 0>, AllBut(SystemBoiler)},
    {"Error Number",   44, Number,     Only(Aeris5_HR, Kesto5, Kesto5_HR, SystemBoiler)},
    {" Error Number",  44, Number,     AllBut(Aeris5_HR, Kesto5, Kesto5_HR, SystemBoiler)},
};
// clang-format on

template <const auto&... Own>
void Row(BlackBoxLine& line, const BlackBoxRecord& record)
{
    const auto blockOf = [&](int unit) { return Measured(record.Part(0).From(5 + 45 * unit), 0, 37); };
    for (int unit = 0; unit < OutdoorUnits(); ++unit) {
        line.Add(kCompressors, blockOf(unit), kUnitNames[unit]);
        (line.Add(Own, blockOf(unit), kUnitNames[unit]), ...);
        line.Add(kFaults, blockOf(unit), kUnitNames[unit]);
    }
    line.Add(kSystem, blockOf(0));
}
} // namespace

constexpr BlackBoxTable kBlackBoxVanta5 = {Row<kGen5, kOilAndDrives>};
constexpr BlackBoxTable kBlackBoxVanta5AR = {.FormatBlackBoxRow = Row<kGen5, kOilAndDrives>, .namesFamily = true};
constexpr BlackBoxTable kBlackBoxKadri5 = kBlackBoxVanta5;
constexpr BlackBoxTable kBlackBoxKadri5AR = kBlackBoxVanta5AR;
constexpr BlackBoxTable kBlackBoxVantaJorin = {Row<kJorin, kOilAndDrives>};
constexpr BlackBoxTable kBlackBoxNerit4A = {Row<kWaterSource>};
constexpr BlackBoxTable kBlackBoxSystemBoiler = {Row<kBoiler>};
