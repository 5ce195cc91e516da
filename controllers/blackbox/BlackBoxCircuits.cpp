// The black boxes of the QTC chillers and the single packages, whose frames hold refrigerant circuits:
//
//   0 to 4     02, length, 3D, number of the record, number of the unit
//   5 to 30    circuit A. The places of its tables count from here
//   31 to 56   circuit B; CtrlQTCPixo has one circuit, and more of its values here
//   57 to 59   values of the whole system; CtrlVIZ2: 54 to 61. Their places count from the head of the frame

#include "controllers/blackbox/BlackBoxes.h"

using namespace blackbox;
using namespace Type;

namespace
{
constexpr int kCircuitA = 5, kCircuitB = 31;

// clang-format off
// Of every circuit, after its actuators.
constexpr BlackBoxColumn kSensors[] = {
    {"High pressure(@)",   9, HighPressure},
    {"Low pressure(@)",   10, LowPressure},
    {"Discharge Inv(@)",  11, DischargeCurve},
    {"T Air(@)",          12, AirCurve},
    {"T Suction(@)",      13, SuctionCurve},
    {"T Hex(@)",          14, PipeCurve},
    {"T SCout(@)",        15, PipeCurve},
    {"T inlet(@)",        16, PipeCurve},
    {"T Outlet(@)",       17, PipeCurve},
    {"V Inv in(@)",       18, Times<5>},
    {"I Phase Inv(@)",    19, WholeFifths},
    {"T Inv HeatSink(@)", 20, SignedDegrees},
    {"I Phase Fan1(@)",   21, Tenths},
    {"T Fan HeatSink(@)", 22, SignedDegrees},
};

constexpr BlackBoxColumn kPixoActuators[] = {
    {"Oil Level(@)",     0, Bit<7>},
    {"Rcv Out(@)",       0, InvertedBit<6>},
    {"Rcv In(@)",        0, Bit<5>},
    {"4Way(@)",          0, Bit<2>},
    {"Heater(@)",        0, Bit<1>},
    {"Hot Gas(@)",       0, Bit<0>},
    {"Inv Target(@)",    1, Number},
    {"Inv Current(@)",   2, Number},
    {"Fan Target(@)",    3, Times<10>},
    {"Fan1 Current(@)",  4, Times<10>},
    {"Main EEV1(@)",     6, Times<8>},
    {"SC EEV(@)",        7, Times<8>},
    {"VI EEV(@)",        8, Times<8>},
};

constexpr BlackBoxColumn kPixoFurther[] = {
    {"Accum Oil V/V(@)",   26, InvertedBit<5>},
    {"Active Path V/V(@)", 26, Bit<4>},
    {"Fan2 Current(@)",    30, Times<10>},
    {"Main EEV2(@)",       32, Times<8>},
    {"Main EEV3(@)",       34, Times<8>},
    {"I Phase Fan1(@)",    47, Tenths},
    {"T Fan HeatSink(@)",  48, SignedDegrees},
    {"T HEX Low(@)",       49, PipeCurve},
};

constexpr BlackBoxColumn kShellActuators[] = {
    {"Rcv Out(@)",       0, InvertedBit<6>, Only(QTCVantaII)},
    {"Rcv Out(@)",       0, Bit<6>,         Only(QTCShellII)}, // without a receiver
    {"Rcv In(@)",        0, Bit<5>},
    {"Cooling Fan(@)",   0, Bit<4>},
    {"IGBT Fan(@)",      0, Bit<3>},
    {"4Way(@)",          0, Bit<2>},
    {"Heater(@)",        0, Bit<1>},
    {"Hot Gas(@)",       0, Bit<0>},
    {"Inv Target(@)",    1, Number},
    {"Inv Current(@)",   2, Number},
    {"Fan Target(@)",    3, Times<10>},
    {"Fan1 Current(@)",  4, Times<10>},
    {"Fan2 Current(@)",  5, Times<10>},
    {"Main EEV1(@)",     6, Times<8>},
    {"SC EEV(@)",        7, Times<8>},
    {"VI EEV(@)",        8, Times<8>},
};

// From the frame of the last unit.
constexpr BlackBoxColumn kChillerSystem[] = {
    {"Total IDU NUM",  57, Number},
    {"Operation Mode", 58, Bits<7, 6>},
    {"All Defrosting", 58, Bit<2>},
    {"Error Unit",     58, Bits<1, 0>},
    {" Error Number",  59, Number},
};

constexpr BlackBoxColumn kPackageActuators[] = {
    {"Overload(@)",      0, Bit<7>},
    {" IPM limited(@)",  0, Bit<6>},
    {"CT limited(@)",    0, Bit<5>},
    {"VT limited(@)",    0, Bit<4>},
    {" OS(@)",           0, Bit<3>},
    {" 4Way(@)",         0, Bit<2>},
    {" Heater(@)",       0, Bit<1>},
    {" Hot Gas(@)",      0, Bit<0>},
    {"Inv Target(@)",    1, Number},
    {"Inv Current(@)",   2, Number},
    {"Fan Target(@)",    3, Times<10>},
    {"Fan1 Current(@)",  4, Times<10>},
    {"Fan2 Current(@)",  5, Times<10>},
    {"Main EEV1(@)",     6, Times<8>},
    {"Main EEV2(@)",     7, Times<8>},
    {"SC EEV(@)",        8, Times<8>},
};

constexpr BlackBoxTypes kWithIndoorFan = Only(Davedu, Vizudi);

// The end of circuit A. The scale of the first two is not known.
constexpr BlackBoxColumn kPackageIndoor[] = {
    {"I Phase IDU Fan",    23, Empty,  kWithIndoorFan},
    {"T IDU Fan HeatSink", 24, Empty,  kWithIndoorFan},
    {" Humid",             25, Number, kWithIndoorFan},
};

constexpr BlackBoxColumn kPackageSystem[] = {
    {"Oil Sensor(A)",     54, Bit<0>,    kWithIndoorFan},
    {"Oil Sensor(B)",     54, Bit<1>,    kWithIndoorFan},
    {"IDU Fan Target",    55, Times<10>, kWithIndoorFan},
    {"T IDU Fan Current", 56, Times<10>, kWithIndoorFan},
    {"Error ODU Fan2(B)", 57, Bit<7>,    kWithIndoorFan},
    {"Error ODU Fan1(B)", 57, Bit<6>,    kWithIndoorFan},
    {"Error ODU Inv(B)",  57, Bit<5>,    kWithIndoorFan},
    {"Error ODU Fan2(A)", 57, Bit<3>,    kWithIndoorFan},
    {"Error ODU Fan1(A)", 57, Bit<2>,    kWithIndoorFan},
    {"Error ODU Inv(A)",  57, Bit<1>,    kWithIndoorFan},
    {"Error IDU Fan(A)",  57, Bit<0>,    kWithIndoorFan},
    {"ON IDU NUM",        58, Number},
    {"Operation Mode",    59, Bits<7, 6>},
    {"Oil collection(A)", 59, Bit<5>},
    {"Defrosting(A)",     59, Bit<4>},
    {"Oil collection(B)", 59, Bit<3>},
    {"Defrosting(B)",     59, Bit<2>},
    {"Error Unit",        59, Bits<1, 0>},
    {"Error Number(A)",   60, Number},
    {" Error Number(B)",  61, Number},
};
// clang-format on

FrameBytes CircuitOf(const BlackBoxRecord& record, int unit, int place)
{
    return Measured(record.Part(unit).From(place), 0, 25);
}

void AddCircuit(BlackBoxLine& line, std::span<const BlackBoxColumn> actuators, FrameBytes circuit, const char* name)
{
    line.Add(actuators, circuit, name);
    line.Add(kSensors, circuit, name);
}

void PixoRow(BlackBoxLine& line, const BlackBoxRecord& record)
{
    const int units = OutdoorUnits(2);
    for (int unit = 0; unit < units; ++unit) {
        const FrameBytes circuit = CircuitOf(record, unit, kCircuitA);
        AddCircuit(line, kPixoActuators, circuit, kUnitNames[unit]);
        line.Add(kPixoFurther, circuit, kUnitNames[unit]);
    }
    line.Add(kChillerSystem, Measured(record.Part(units - 1), kCircuitA, 59));
    line.Respell("Main EEV2(M)", "Main EEV2(A)");
    line.Respell("Main EEV1(S1)", "S1ain EEV1(S1)");
}

void ShellRow(BlackBoxLine& line, const BlackBoxRecord& record)
{
    const int units = OutdoorUnits(2);
    for (int unit = 0; unit < units; ++unit) {
        AddCircuit(line, kShellActuators, CircuitOf(record, unit, kCircuitA), unit == 0 ? "A" : "A2");
        AddCircuit(line, kShellActuators, CircuitOf(record, unit, kCircuitB), unit == 0 ? "B" : "B2");
    }
    line.Add(kChillerSystem, Measured(record.Part(units - 1), kCircuitA, 59));
}

void PackageRow(BlackBoxLine& line, const BlackBoxRecord& record)
{
    const FrameBytes frame = record.Part(0);
    AddCircuit(line, kPackageActuators, CircuitOf(record, 0, kCircuitA), "A");
    line.Add(kPackageIndoor, frame.From(kCircuitA));
    AddCircuit(line, kPackageActuators, CircuitOf(record, 0, kCircuitB), "B");
    line.Add(kPackageSystem, frame);
}
} // namespace

constexpr BlackBoxTable kBlackBoxQTCPixo = {PixoRow};
constexpr BlackBoxTable kBlackBoxQTCShell2 = {ShellRow};
constexpr BlackBoxTable kBlackBoxVIZ2 = {PackageRow};
