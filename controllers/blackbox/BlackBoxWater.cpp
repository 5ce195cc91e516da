// The black boxes of the water-source units and the modular chillers on the 14-byte link. A frame holds one unit:
//
//   0 to 3     02, 2C, 6C, number of the record x 8 + number of the part
//   4 to 41    its values. Places count from the head of the frame

#include "controllers/blackbox/BlackBoxes.h"

using namespace blackbox;
using namespace Type;

namespace
{
constexpr int kUnits = 4; // whether the system has them or not

std::string IsZero(const Reading& r)
{
    return r.Byte() == 0 ? "1" : "0";
}

// The byte is in degrees C.
std::string WholeDegrees(const Reading& r)
{
    return std::to_string(int(UsersDegrees(r.bytes.s8(r.place))));
}

std::string Degrees(const Reading& r)
{
    return InFahrenheit() ? Format("%7.2f", UsersDegrees(r.bytes.s8(r.place))) : Signed(r);
}

template <int (CRefrigTable::*Table)(int) const>
std::string WholePressure(const Reading& r)
{
    return UsersPressure((r.refrigerant.*Table)(r.Byte()), 0);
}

// Bit 7 tells that the unit has three bits, not two, and that the compressor stands a bit higher.
std::string ErrorCompressor(const Reading& r)
{
    return r.bytes.bit(r.place, 7) ? Bits<4, 3>(r) : Bits<3, 2>(r);
}

std::string ErrorUnit(const Reading& r)
{
    return r.bytes.bit(r.place, 7) ? Bits<2, 0>(r) : Bits<1, 0>(r);
}

// clang-format off
constexpr BlackBoxColumn kNerit4[] = {
    {"Inv1 Target(@)",     4, Number},
    {"Inv1 Current(@)",    5, Number},
    {"reserved",           6, Dash},
    {"reserved",           7, Dash},
    {"reserved",           8, Dash},
    {"reserved",           9, Dash},
    {"Main EEV1(@)",      10, Times<8>},
    {"reserved",          11, Dash},
    {"SC EEV(@)",         12, Times<8>},
    {"reserved",          13, Dash},
    {"reserved",          14, Dash},
    {"reserved",          15, Dash},
    {"High pressure(@)",  16, HighPressure},
    {"Low pressure(@)",   17, LowPressure},
    {"Discharge Inv1(@)", 18, Padded<DischargeCurve>},
    {"reserved",          19, Dash},
    {"reserved",          20, Dash},
    {"T Air(@)",          21, Padded<AirCurve>},
    {"T Suction(@)",      22, Padded<SuctionCurve>},
    {"T Water Outlet(@)", 23, Padded<PipeCurve>},
    {"reserved",          24, Dash},
    {"reserved",          25, Dash},
    {"T SC Out(@)",       26, Padded<PipeCurve>},
    {"reserved",          27, Dash},
    {"T Liq(@)",          28, Padded<PipeCurve>},
    {"reserved",          29, Dash},
    {"4way(@)",           30, Bit<7>},
    {"reserved",          30, Empty},
    {"reserved",          30, Empty},
    {"reserved",          30, Empty},
    {"reserved",          30, Empty},
    {"INV1 Heater(@)",    30, Bit<2>},
    {"Sol V/V CHK(@)",    30, Bit<1>},
    {"Hot Gas(@)",        30, IsZero},
    {"Sol V/V 220(@)",    31, Bit<7>},
    {"Sol V/V DDC(@)",    31, Bit<6>},
    {"Flow S/W(@)",       31, Bit<5>},
    {"Cooling Fan(@)",    31, Bit<4>},
    {"reserved",          31, Empty},
    {"reserved",          31, Empty},
    {"reserved",          31, Empty},
    {"Oil1(@)",           31, Bit<0>},
    {"V Inv1 in(@)",      32, Times<5>},
    {"I Phase Inv1(@)",   33, Fifths},
    {"Inv1 IPM(@)",       34, WholeDegrees},
    {"reserved",          35, Dash},
    {"reserved",          36, Dash},
    {"reserved",          37, Dash},
    {"reserved",          38, Dash},
};

// The values of the whole system are spread over the ends of the four frames.
constexpr BlackBoxColumn kNerit4Counts[] = {
    {"Total IDU Num", 39, Number},
    {" ON IDU NUM",   40, Number},
    {"reserved",      41, Number},
};
constexpr BlackBoxColumn kNerit4Modes[] = {
    {"COOL IDU Num",  39, Number},
    {" HEAT IDU NUM", 40, Number},
    {"reserved",      41, Number},
};
constexpr BlackBoxColumn kNerit4State[] = {
    {"Operation Mode", 39, Bits<7, 6>},
    {"reserved",       39, Bit<5>},
    {"Oil return",     39, Bit<4>},
    {"reserved",       39, Empty},
    {"reserved",       39, Empty},
    {"reserved",       39, Empty},
    {"reserved",       39, Empty},
    {"reserved",       40, Number},
    {"reserved",       41, Number},
};
constexpr BlackBoxColumn kNerit4Error[] = {
    {"reserved",      39, Number},
    {"reserved",      40, Empty},
    {"reserved",      40, Empty},
    {"reserved",      40, Empty},
    {"reserved",      40, Empty},
    {" Error Comp",   40, ErrorCompressor},
    {"Error Unit",    40, ErrorUnit},
    {" Error Number", 41, Number},
};
constexpr std::span<const BlackBoxColumn> kNerit4System[kUnits] = {kNerit4Counts, kNerit4Modes, kNerit4State, kNerit4Error};

constexpr BlackBoxColumn kWaterChiller[] = {
    {"Inv1 Target(@)",           4, Number},
    {"Inv1 Current(@)",          5, Number},
    {"reserved",                 6, Dash},
    {"reserved",                 7, Dash},
    {"reserved",                 8, Dash},
    {"reserved",                 9, Dash},
    {"Main EEV1(@)",            10, Times<8>},
    {"SC EEV(@)",               11, Times<8>},
    {"VI EEV(@)",               12, Times<8>},
    {"reserved",                13, Dash},
    {"reserved",                14, Dash},
    {"reserved",                15, Dash},
    {"High pressure(@)",        16, HighPressure},
    {"Low pressure(@)",         17, LowPressure},
    {"Discharge Inv1(@)",       18, Padded<DischargeCurve>},
    {"T Load Water Outlet(@)",  19, Padded<PipeCurve>},
    {"T Load Water Inlet(@)",   20, Padded<PipeCurve>},
    {"T Air(@)",                21, Padded<AirCurve>},
    {"T Suction(@)",            22, Padded<SuctionCurve>},
    {"T Heat Source Outlet(@)", 23, Padded<PipeCurve>},
    {"T Heat Source Inlet(@)",  24, Padded<PipeCurve>},
    {"reserved",                25, Dash},
    {"T SC Out(@)",             26, Padded<PipeCurve>},
    {" T SC In(@)",             27, Padded<PipeCurve>},
    {"T Liq(@)",                28, Padded<PipeCurve>},
    {"T Hex(@)",                29, Padded<PipeCurve>},
    {"4way(@)",                 30, Bit<7>},
    {"INV1 Heater(@)",          30, Bit<2>},
    {"Hot Gas(@)",              30, Bit<0>},
    {"Cooling Fan(@)",          31, Bit<4>},
    {"V Inv1 in(@)",            32, Times<5>},
    {"I Phase Inv1(@)",         33, Fifths},
    {"Inv1 IPM(@)",             34, Degrees},
    {"Inv1 Frq(@)",             35, Number},
    {"Inv1 DC Link",            36, Times<5>},
    {"reserved",                37, Dash},
    {"reserved",                38, Dash},
    {"Operation Mode",          39, Bits<7, 6>},
    {"Error Comp",              40, Bits<3, 2>},
    {"Error Unit",              40, Bits<1, 0>},
    {" Error Number",           41, Number},
};

constexpr BlackBoxColumn kAirChiller[] = {
    {"Inv1 Target(@)",     4, Number},
    {"Inv1 Current(@)",    5, Number},
    {"Inv2 Target(@)",     6, Number},
    {"Inv2 Current(@)",    7, Number},
    {"Fan1 Target(@)",     8, Times<10>},
    {"Fan1 Current(@)",    9, Times<10>},
    {"Fan2 Current(@)",   10, Times<10>},
    {"EEV1(@)",           11, Times<16>,         Only(QTCVanta)},
    {"EEV2(@)",           12, Times<16>},
    {"SC EEV(@)",         13, Times<8>,          Only(QTCVanta)},
    {"Hot Gas(@)",        13, Bit<7>,            Only(QTCShell)},
    {"VI1 EEV(@)",        14, Times<8>,          Only(QTCVanta)},
    {"VI2 EEV(@)",        15, Times<8>,          Only(QTCVanta)},
    {"Oil EEV(@)",        16, Times<8>},
    {"High pressure(@)",  17, WholePressure<&CRefrigTable::HighPressure8>},
    {"Low pressure(@)",   18, WholePressure<&CRefrigTable::LowPressure8>},
    {"Discharge Inv1(@)", 19, Padded<DischargeCurve>},
    {"Discharge Inv2(@)", 20, Padded<DischargeCurve>},
    {"T Air(@)",          21, Padded<AirCurve>},
    {"T Suction(@)",      22, Padded<SuctionCurve>},
    {"T CBOX Air(@)",     23, Padded<PipeCurve>},
    {"T HexLeft(@)",      24, Padded<PipeCurve>},
    {"T HexRight(@)",     25, Padded<PipeCurve>},
    {"T SCout(@)",        26, Padded<PipeCurve>, Only(QTCVanta)},
    {"T SCin(@)",         27, Padded<PipeCurve>, Only(QTCVanta)},
    {"T Liq(@)",          28, Padded<PipeCurve>},
    {"T I.inlet(@)",      29, Padded<PipeCurve>},
    {"CoolingFan1(@)",    30, Bit<7>},
    {"IGBT Fan1(@)",      30, Bit<6>},
    {"IGBT Fan2(@)",      30, Bit<5>},
    {"Suc VI(@)",         30, Bit<4>,            Only(QTCVanta)},
    {"Hex Low(@)",        30, Bit<3>},
    {"HEX Hi(@)",         30, Bit<2>},
    {"4way(@)",           30, Bit<1>,            Only(QTCVanta)},
    {"Accum(@)",          30, IsZero},
    {"T I.outlet(@)",     31, Padded<PipeCurve>},
    {"V Inv1 in(@)",      32, Times<5>},
    {"I Phase Inv1(@)",   33, Fifths},
    {"T Inv1 IGBT(@)",    34, Degrees},
    {"V Inv2 in(@)",      35, Times<5>},
    {"I Phase Inv2(@)",   36, Fifths},
    {"T Inv2 IGBT(@)",    37, Degrees},
    {"I Phase Fan1(@)",   38, Tenths},
    {"T LoadWaterin(@)",  39, Padded<PipeCurve>},
    {"T LoadWaterout(@)", 40, Padded<PipeCurve>},
    {"Error Number(@)",   41, Number},
};
// clang-format on

void Nerit4Row(BlackBoxLine& line, const BlackBoxRecord& record)
{
    for (int unit = 0; unit < kUnits; ++unit) {
        line.Add(kNerit4, record.Unit(unit, 38), kUnitNames[unit]);
        line.Add(kNerit4System[unit], record.Part(unit));
    }
}

void WaterChillerRow(BlackBoxLine& line, const BlackBoxRecord& record)
{
    for (int unit = 0; unit < kUnits; ++unit)
        line.Add(kWaterChiller, record.Unit(unit, 41), kUnitNames[unit]);
    for (const std::string name : {"T SC Out", " T SC In", "T Hex"})
        line.Respell(name + "(S3)", name);
}

void AirChillerRow(BlackBoxLine& line, const BlackBoxRecord& record)
{
    line.Add(kAirChiller, record.Unit(0, 41), kUnitNames[0]);
}
} // namespace

constexpr BlackBoxTable kBlackBoxNerit4Kadri = {Nerit4Row};
constexpr BlackBoxTable kBlackBoxMchillerWater = {WaterChillerRow};
constexpr BlackBoxTable kBlackBoxMchillerVanta = {AirChillerRow};
