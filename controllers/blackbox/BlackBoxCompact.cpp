// The black boxes of the compact units and the combination units on the 14-byte link. A frame holds one outdoor unit:
//
//   0 to 3     02, 2C, 6C, number of the record x 8 + number of the part
//   4 to 41    its values. Places count from the head of the frame
//
// The combination units have in byte 4: bits 0-1 how many heat pumps there are, 2-3 how many coolers, 6-7 not 0 in the
// frame of a cooler.

#include "controllers/blackbox/BlackBoxes.h"

using namespace blackbox;
using namespace Type;

namespace
{
// clang-format off
constexpr BlackBoxColumn kSKadri[] = {
    {"Inv1 Target(@)",     4, Number},
    {"Inv1 Current(@)",    5, Number},
    {"Fan1 Target(@)",     6, Times<10>},
    {"Fan1 Current(@)",    7, Times<10>},
    {"Fan2 Target(@)",     8, Times<10>},
    {"Fan2 Current(@)",    9, Times<10>},
    {"Main EEV1(@)",      10, Times<8>},
    {"rsvd",              11, Dash},
    {"SC EEV(@)",         12, Times<8>},
    {"rsvd",              13, Dash},
    {"High pressure(@)",  14, HighPressure},
    {"Low pressure(@)",   15, LowPressure},
    {"Discharge Inv1(@)", 16, DischargeCurve},
    {"T Suction(@)",      17, SuctionCurve},
    {"T Air(@)",          18, AirCurve},
    {"T Liq(@)",          19, PipeCurve},
    {"T SCout(@)",        20, PipeCurve},
    {"rsvd",              21, Dash},
    {"T Hex(@)",          22, PipeCurve},
    {"Humidity(@)",       23, Number},
    {"rsvd",              24, Dash},
    {"I Inv1 in(@)",      25, Fifths},
    {"V Inv1 in(@)",      26, Times<5>},
    {"I Phase Inv1(@)",   27, Fifths},
    {"V Inv1 DC Link(@)", 28, Times<5>},
    {"T Comp IPM(@)",     29, SignedDegrees},
    {"rsvd",              30, Dash},
    {"rsvd",              31, Dash},
    {"Total IDU Num(@)",  32, Number},
    {" ON IDU Num(@)",    33, Number},
    {"Cool IDU Num(@)",   34, Number},
    {" Heat IDU NUM(@)",  35, Number},
    {"Error Num(@)",      36, Number},
    {"Error Unit(@)",     37, Bits<2, 0>},
    {"4way(@)",           38, Bit<6>},
    {"Comp Pre Heat(@)",  38, Bit<5>},
    {"Base Heater(@)",    38, Bit<4>},
    {"Fan Overload(@)",   39, Bit<7>},
    {"Inv1 IPM Limit(@)", 39, Bit<2>},
    {"Inv1 Overload(@)",  39, Bit<0>},
    {"In Volt Limit(@)",  40, Bit<2>},
    {"In I Limit(@)",     40, Bit<0>},
    {"Oper Mode(@)",      41, Bits<7, 6>},
    {"Oil Return(@)",     41, Bit<5>},
    {"All Defrost(@)",    41, Bit<4>},
    {"Backup(@)",         41, Bit<3>},
    {"Inv1 Error(@)",     41, Bit<2>},
    {"Fan2 Error(@)",     41, Bit<1>},
    {"Fan1 Error(@)",     41, Bit<0>},
};

constexpr BlackBoxColumn kPixo4[] = {
    {"Inv1 Target",        4, Number},
    {"Inv1 Current",       5, Number},
    {"Fan1 Target",        6, Times<10>},
    {"Fan1 Current",       7, Times<10>},
    {"Fan2 Target",        8, Times<10>},
    {"Fan2 Current",       9, Times<10>},
    {"Main EEV1",         10, Times<8>},
    {"rsvd",              11, Dash},
    {"SC EEV",            12, Times<8>},
    {"VI EEV",            13, Times<8>,       AllBut(AerisM)},
    {"rsvd",              13, Dash,           Only(AerisM)},
    {"High pressure",     14, HighPressure},
    {"Low pressure",      15, LowPressure},
    {"Discharge Inv1",    16, DischargeCurve},
    {"T Suction",         17, SuctionCurve,   AllBut(AerisM)},
    {"T Suction (Hex)",   17, PipeCurve,      Only(AerisM)},
    {"T Air",             18, AirCurve},
    {"T Liq",             19, PipeCurve},
    {"T SCout",           20, PipeCurve},
    {"T SCin",            21, Dash,           AllBut(AerisM)},
    {"rsvd",              21, PipeCurve,      Only(AerisM)},
    {"T Hex",             22, PipeCurve},
    {"Humidity",          23, Number,         AllBut(AerisM)},
    {"rsvd",              23, Dash,           Only(AerisM)},
    {"rsvd",              24, Dash,           AllBut(AerisM)},
    {"T Suction (Accum)", 24, DischargeCurve, Only(AerisM)},
    {"I Inv1 in",         25, Fifths},
    {"V Inv1 in",         26, Times<5>},
    {"I Phase Inv1",      27, Fifths},
    {"V Inv1 DC Link",    28, Times<5>},
    {"T Comp IPM",        29, SignedDegrees},
    {"rsvd",              30, Dash},
    {"rsvd",              31, Dash},
    {"Total IDU Num",     32, Number},
    {" ON IDU Num",       33, Number},
    {"Cool IDU Num",      34, Number},
    {" Heat IDU NUM",     35, Number},
    {"Error Num",         36, Number},
    {"4way",              37, Bit<7>},
    {"Comp Pre Heat",     37, Bit<2>},
    {"Hot Gas",           38, Bit<7>},
    {"Base Heater",       38, Bit<6>},
    {"Suction Valve",     38, Bit<0>,         AllBut(AerisM)},
    {"Fan Overload",      39, Bit<7>},
    {"Inv1 IPM Limit",    39, Bit<2>},
    {"Inv1 Overload",     39, Bit<0>},
    {"In Volt Limit",     40, Bit<2>},
    {"In I Limit",        40, Bit<0>},
    {"Oper Mode",         41, Bits<7, 6>},
    {"Oil Return",        41, Bit<5>},
    {"All Defrost",       41, Bit<4>},
    {"Inv1 Error",        41, Bit<2>},
    {"Fan2 Error",        41, Bit<1>},
    {"Fan1 Error",        41, Bit<0>},
};

// ---- Combination units: what both sides have, and between it what is their own

constexpr BlackBoxColumn kDrives[] = {
    {"Inv1 Target(@)",   5, Number},
    {"Inv1 Current(@)",  6, Number},
    {"Fan1 Target(@)",   7, Times<10>},
    {"Fan1 Current(@)",  8, Times<10>},
    {"Fan2 Target(@)",   9, Times<10>},
    {"Fan2 Current(@)", 10, Times<10>},
};
constexpr BlackBoxColumn kHeatPumpValves[] = {
    {"Main EEV(@)", 11, Times<8>},
    {"SC EEV(@)",   13, Times<8>},
};
constexpr BlackBoxColumn kCoolerValves[] = {
    {"Inter EEV(@)", 11, WordBE,   Only(SlimJorin)},
    {"SC EEV(@)",    13, Times<8>, AllBut(SlimJorin)},
};
constexpr BlackBoxColumn kSensors[] = {
    {"High pressure(@)",  15, HighPressure},
    {"Low pressure(@)",   16, LowPressure},
    {"Discharge Inv1(@)", 17, DischargeCurve},
    {"T Suction(@)",      18, SuctionCurve},
    {"T Air(@)",          19, AirCurve},
};
constexpr BlackBoxColumn kHeatPumpPipes[] = {
    {"T Liq(@)",   20, PipeCurve},
    {"T SCout(@)", 21, PipeCurve},
    {"T Hex(@)",   23, PipeCurve},
};
constexpr BlackBoxColumn kCoolerPipes[] = {
    {"T inter In(@)",  20, PipeCurve, Only(SlimJorin)},
    {"T inter Out(@)", 21, PipeCurve, Only(SlimJorin)},
    {"T Liq(@)",       20, PipeCurve, AllBut(SlimJorin)},
    {"T SCout(@)",     21, PipeCurve, AllBut(SlimJorin)},
};
constexpr BlackBoxColumn kElectrics[] = {
    {"I Inv1 in(@)",   25, Fifths},
    {"V Inv1 in(@)",   26, Times<5>},
    {"I Phase Inv(@)", 27, Fifths},
    {"V Inv1 DC(@)",   28, Times<5>},
    {"T Inv IPM(@)",   29, SignedDegrees},
};
constexpr BlackBoxColumn kIndoorUnits[] = {
    {"TOTAL IDU NUM", 32, Number},
    {"ON IDU NUM",    33, Number},
    {"COOL IDU NUM",  34, Number},
    {"HEAT IDU NUM",  35, Number},
};
constexpr BlackBoxColumn kStates[] = {
    {"Error Number(@)",   36, Number},
    {"Pre Heat(@)",       37, Bit<4>},
    {"Mid Press(HP)",     37, Bit<3>},
    {"4way(@)",           37, Bit<2>},
    {"Hot Gas(@)",        37, Bit<1>},
    {"In Volt Limit(@)",  39, Bit<3>},
    {"In I Limit(@)",     39, Bit<2>},
    {"Inv1 IPM Limit(@)", 39, Bit<1>},
    {"Inv1 Overload(@)",  39, Bit<0>},
    {"Inv1 Error(@)",     40, Bit<6>},
    {"Fan2 Error(@)",     40, Bit<5>},
    {"Fan1 Error(@)",     40, Bit<4>},
    {"Fan Overload(@)",   40, Bit<0>},
    {"Oper Mode(@)",      41, Bits<7, 6>},
};
constexpr BlackBoxColumn kSystem[] = {
    {"Oil Return",  41, Bit<5>},
    {"All Defrost", 41, Bit<4>},
    {"Error Unit",  41, Bits<1, 0>},
};

using Columns = std::span<const BlackBoxColumn>;
constexpr Columns kHeatPump[] = {kDrives, kHeatPumpValves, kSensors, kHeatPumpPipes, kElectrics, kIndoorUnits, kStates, kSystem};
constexpr Columns kCooler[]   = {kDrives, kCoolerValves,   kSensors, kCoolerPipes,   kElectrics,               kStates};
// clang-format on

void SKadriRow(BlackBoxLine& line, const BlackBoxRecord& record)
{
    for (int unit = 0; unit < OutdoorUnits(); ++unit)
        line.Add(kSKadri, record.Unit(unit, 41), kUnitNames[unit]);
}

void Pixo4Row(BlackBoxLine& line, const BlackBoxRecord& record)
{
    line.Add(kPixo4, record.Unit(0, 41));
}

// The heat pump stands first, whichever of the two has come first.
void Jorin2Row(BlackBoxLine& line, const BlackBoxRecord& record)
{
    const auto add = [&](bool cooler, std::span<const Columns> side, const char* name) {
        for (const auto& part : record.parts)
            if (const FrameBytes frame(part); (frame.bits(4, 6, 2) != 0) == cooler)
                for (const Columns columns : side)
                    line.Add(columns, Measured(frame, 5, 41), name);
    };
    add(false, kHeatPump, "HP");
    add(true, kCooler, "Ref");
}
} // namespace

constexpr BlackBoxTable kBlackBoxSKadri = {SKadriRow};
constexpr BlackBoxTable kBlackBoxPixo4 = {Pixo4Row};
constexpr BlackBoxTable kBlackBoxJorin2 = {Jorin2Row};
