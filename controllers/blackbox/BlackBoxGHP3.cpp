// The black box of the gas heat pumps III. Places count from the head of a frame:
//
//   0 to 4     02, length, 3D, number of the record, 16 x half + unit
//   half 0     of each unit, 72 bytes (the Beta: 74): its valves, sensors and engine
//   half 1     of the master alone, 24 bytes: the whole system

#include "controllers/blackbox/BlackBoxes.h"

#include "common/SensorTable.h"
#include "proto/SystemState.h"

#include <cmath>

using namespace blackbox;
using namespace Type;

namespace
{
std::string Word(const Reading& r)
{
    return std::to_string(r.bytes.u16(r.place));
}

std::string TroubleCode(const Reading& r)
{
    return Format("%X", r.bytes.u16(r.place));
}

std::string Percent(const Reading& r)
{
    return Format("%.0f", std::ceil(r.bytes.u16(r.place) * 100 / 65536.0));
}

std::string CoolantPumpCurrent(const Reading& r)
{
    return Format("%7.2f", g_CentiSensorTable[r.Byte()] / 300.0);
}

std::string StarterCurrent(const Reading& r)
{
    return Format("%7.2f", g_CentiSensorTable[(g_GhpCtRange ? 256 : 0) + r.Byte()] / 100.0);
}

std::string Ignition(const Reading& r)
{
    return Format("%.2f", r.bytes.s8(r.place) * 0.75); // degrees
}

std::string Fuel(const Reading& r)
{
    constexpr const char* kFuels[] = {"LNG", "LPG", "LPG+A"};
    const int fuel = r.bytes.bits(r.place, 5, 3);
    return fuel < 3 ? kFuels[fuel] : "-";
}

std::string TorqueLimited(const Reading& r)
{
    return r.bytes.bits(r.place, 0, 2) == 3 ? "1" : "0";
}

// clang-format off
constexpr BlackBoxColumn kUnit[] = {
    {"Clutch2(@)",         5, Bit<6>},
    {"Clutch(@)",          5, Bit<5>},
    {"ECU KEY(@)",         5, Bit<4>},
    {"GAS2 V/V(@)",        5, Bit<2>},
    {"GAS V/V(@)",         5, Bit<1>},
    {"Hotgas(@)",          6, Bit<6>},
    {"Starter Power(@)",   6, Bit<4>},
    {"Capa Comp2(@)",      6, Bit<3>},
    {"Capa Comp(@)",       6, Bit<2>},
    {"Heater2(@)",         6, Bit<1>},
    {"Heater(@)",          6, Bit<0>},
    {"O/S Heater(@)",      7, Bit<6>},
    {"4Way(@)",            7, Bit<5>},
    {"Coolant Pump(@)",    7, Bit<4>},
    {"Oil Return2(@)",     7, Bit<3>},
    {"Oil Return(@)",      7, Bit<2>},
    {"ENG Oil Pump(@)",    7, Bit<1>},
    {"Drain Heater(@)",    7, Bit<0>},
    {"Rec out(@)",         8, InvertedBit<6>},
    {"Rec in(@)",          8, Bit<5>},
    {"Accum(@)",           8, Bit<2>},
    {"PHEX EEV(@)",        9, Word},
    {"PHEX EEV2(@)",      11, Word},
    {"SC EEV(@)",         13, Word},
    {"PHX 3Way(@)",       15, Word},
    {"Engine 3Way(@)",    17, Word},
    {"Main EEV(@)",       19, Word},
    {"High pressure(@)",  21, HighPressure},
    {"Low pressure(@)",   22, LowPressure},
    {"T Suction(@)",      23, SuctionCurve},
    {"Discharge INV(@)",  24, DischargeCurve},
    {"Discharge INV2(@)", 25, DischargeCurve},
    {"Oil Sensor(@)",     26, AirCurve},
    {"Oil Sensor2(@)",    27, AirCurve},
    {"O/S Oil(@)",        28, AirCurve},
    {"T PHEX(@)",         29, PipeCurve},
    {" T Gas out(@)",     30, PipeCurve},
    {"T SC out(@)",       31, PipeCurve},
    {"T Liq(@)",          32, PipeCurve},
    {"Oil level(@)",      33, Number},
    {"T Exhaust Gas(@)",  34, DischargeCurve},
    {"T Engine room(@)",  35, AirCurve},
    {"T Air(@)",          36, AirCurve},
    {"I coolant(@)",      37, CoolantPumpCurrent},
    {"I Starter(@)",      38, StarterCurrent},
    {"HP S/W(@)",         39, Bit<7>},
    {"Engine S/W(@)",     39, Bit<0>},
    {"Fan Target(@)",     40, Times<10>},
    {"Fan Current(@)",    41, Times<10>},
    {"Fan2 Current(@)",   42, Times<10>},
    {"I Phase Fan(@)",    43, Tenths},
    {"I Phase Fan2(@)",   44, Tenths},
    {"Engine Target(@)",  45, Word},
    {"Engine Current(@)", 47, Word},
    {"T Coolant(@)",      49, SignedDegrees},
    {"Map Value(@)",      50, Word},
    {"T ECU Air(@)",      52, SignedDegrees},
    {"ETC Angle(@)",      53, Number},
    {"Main Duty(@)",      54, Word,        AllBut(GHP_III_Beta)}, // steps of a motor
    {"Main Duty(@)",      54, Percent,     Only(GHP_III_Beta)},
    {"Drive Map No(@)",   56, Fuel},
    {"Torque Limited(@)", 56, TorqueLimited},
    {"Ignite Degree(@)",  57, Signed,      AllBut(GHP_III_Beta)},
    {"DTC(@)",            58, TroubleCode, AllBut(GHP_III_Beta)},
    {"SH TGT(@)",         67, Difference,  AllBut(GHP_III_Beta)},
    {"SC/SH TGT(@)",      68, Difference,  AllBut(GHP_III_Beta)},
    {"Main On/Off(@)",    58, Dash,        Only(GHP_III_Beta)},
    {"Ignite Degree(@)",  59, Ignition,    Only(GHP_III_Beta)},
    {"DTC(@)",            60, TroubleCode, Only(GHP_III_Beta)},
    {"SH TGT(@)",         69, Difference,  Only(GHP_III_Beta)},
    {"SC/SH TGT(@)",      70, Difference,  Only(GHP_III_Beta)},
};

constexpr BlackBoxColumn kSystem[] = {
    {"High pressure TGT(M)",  5, HighPressure},
    {"Low pressure TGT(M)",   6, LowPressure},
    {"Oper Mode(M)",          7, Bits<3, 0>},
    {"Comp Stage(M)",         8, Bits<3, 0>},
    {"Error Unit",           17, Number},
    {"Error Number",         18, Number},
    {"Total IDU NUM",        19, Number},
    {"ON IDU NUM",           20, Number},
    {"TH IDU NUM",           21, Number},
};
// clang-format on

// The length of these frames is not fixed: the check of a short one must not pass for values.
FrameBytes WithoutCheck(FrameBytes frame)
{
    return frame.size() < 2 ? frame : Measured(frame.Bytes().first(frame.size() - 2), 5, frame.size());
}

void Row(BlackBoxLine& line, const BlackBoxRecord& record)
{
    line.Add(kUnit, WithoutCheck(record.Part(0)), kUnitNames[0]);
    line.Add(kSystem, WithoutCheck(record.Part(1)));
    for (int unit = 1; unit < OutdoorUnits(3); ++unit)
        line.Add(kUnit, WithoutCheck(record.Part(unit + 1)), kUnitNames[unit]);
}
} // namespace

constexpr BlackBoxTable kBlackBoxGHP3 = {Row};
