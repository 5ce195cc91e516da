// The black box of the gas heat pump II. A record has four frames: M, S1, S2, and one that holds only the error.
//
//   0 to 3     02, 2C, 6C, number of the record x 8 + number of the part
//   4 to 39    values of the unit. Places count from the head of the frame
//   40, 41     values of the whole system, others in each frame

#include "controllers/blackbox/BlackBoxes.h"

#include "common/SensorTable.h"

using namespace blackbox;

namespace
{
constexpr int kUnits = 3; // whether the system has them or not

std::string PumpCurrent(const Reading& r)
{
    return Format("%7.2f", g_CentiSensorTable[r.Byte()] / 300.0);
}

std::string StarterCurrent(const Reading& r)
{
    constexpr int kRangeAt = 33, kWideRange = 256;
    const bool wide = r.bytes.bits(kRangeAt, 5, 2) != 0;
    return Format("%7.2f", g_CentiSensorTable[r.Byte() + (wide ? kWideRange : 0)] / 100.0);
}

std::string ManifoldPressure(const Reading& r)
{
    return Format("%.1f", r.Byte() * 10.0);
}

// clang-format off
constexpr BlackBoxColumn kUnit[] = {
    {"Engine Target(@)",        4, Times<100>},
    {"Engine Current(@)",       5, Times<100>},
    {"Fan Target(@)",           6, Times<10>},
    {"Fan Current(@)",          7, Times<10>},
    {"Main EEV(@)",             8, Times<8>},
    {"HW3Way(@)",               9, Times<8>},
    {"SC EEV(@)",              10, Times<8>},
    {"PHX3Way(@)",             11, Times<8>},
    {"ENG3Way(@)",             12, Times<8>},
    {"Highpress(@)",           13, HighPressure},
    {"Lowpress(@)",            14, LowPressure},
    {"T Discharge(@)",         15, Padded<DischargeCurve>},
    {"T Air(@)",               17, Padded<AirCurve>},
    {"T Suction(@)",           18, Padded<SuctionCurve>},
    {"T Hex(@)",               19, Padded<PipeCurve>},
    {"T SCout",                20, Padded<PipeCurve>},
    {"T Liq(@)",               21, Padded<PipeCurve>},
    {"T OS Oil(@)",            22, Padded<AirCurve>},
    {"T Oil1(@)",              23, Padded<AirCurve>},
    {"T Oil2(@)",              24, Padded<AirCurve>},
    {"I CoolingWater Pump(@)", 25, PumpCurrent},
    {"I Starter(@)",           26, StarterCurrent},
    {"T HW Out(@)",            27, Padded<PipeCurve>},
    {"T HW In(@)",             28, Padded<PipeCurve>},
    {"Ref Pressure(@)",        29, Bit<7>},
    {"Oil Level(@)",           29, Bit<4>},
    {"Floater CW(@)",          29, Bit<3>},
    {"Oil Level Low(@)",       29, Bit<1>},
    {"OilPress Engine(@)",     29, Bit<0>},
    {"Clutch2(@)",             30, Bit<6>},
    {"Clutch1(@)",             30, Bit<5>},
    {"Driven EnginKey(@)",     30, Bit<4>},
    {"OilPump Engine(@)",      30, Bit<3>},
    {"FuelGas2(@)",            30, Bit<2>},
    {"FuelGas1(@)",            30, Bit<1>},
    {"HotGas(@)",              31, Bit<6>},
    {"HWPump(@)",              31, Bit<5>},
    {"Driven Starter(@)",      31, Bit<4>},
    {"Capa Comp2(@)",          31, Bit<3>},
    {"Capa Comp1(@)",          31, Bit<2>},
    {"Heater2(@)",             31, Bit<1>},
    {"Heater1(@)",             31, Bit<0>},
    {"OS Heater(@)",           32, Bit<6>},
    {"4way(@)",                32, Bit<5>},
    {"Pump CoolingWater(@)",   32, Bit<4>},
    {"Oil Comp2(@)",           32, Bit<3>},
    {"Oil Comp1(@)",           32, Bit<2>},
    {"Heater Drain(@)",        32, Bit<0>},
    {"LP Bypss(@)",            33, Bit<3>},
    {"Accum Oil(@)",           33, InvertedBit<2>},
    {"V Fan in(@)",            34, Times<5>},
    {"I Phase Fan1(@)",        35, Tenths},
    {"I Phase Fan2(@)",        36, Tenths},
    {"T ECU CoolingWater(@)",  37, SignedDegrees},
    {"T ECU Map(@)",           38, ManifoldPressure},
    {"ECU Angle(@)",           39, Number},
};

constexpr BlackBoxColumn kCounts[] = {
    {"Total IDU Num", 40, Number},
    {" ON IDU Num",   41, Number},
};
constexpr BlackBoxColumn kModes[] = {
    {"COOL IDU Num",  40, Number},
    {" HEAT IDU Num", 41, Number},
};
constexpr BlackBoxColumn kState[] = {
    {"rsvd",            40, Number},
    {" Operation Mode", 41, Bits<7, 6>},
    {"Backup",          41, Bit<5>},
    {"Oil collection",  41, Bit<4>},
};
constexpr BlackBoxColumn kError[] = {
    {"Error Unit",    40, Bits<1, 0>},
    {" Error Number", 41, Number},
};
constexpr std::span<const BlackBoxColumn> kSystem[kUnits] = {kCounts, kModes, kState};
// clang-format on

void Row(BlackBoxLine& line, const BlackBoxRecord& record)
{
    for (int unit = 0; unit < kUnits; ++unit) {
        line.Add(kUnit, record.Unit(unit, 39), kUnitNames[unit]);
        line.Add(kSystem[unit], record.Part(unit));
    }
    line.Add(kError, record.Part(kUnits));
}
} // namespace

constexpr BlackBoxTable kBlackBoxGHP2 = {Row};
