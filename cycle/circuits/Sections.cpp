#include "cycle/circuits/Sections.h"

namespace Cycle
{
using enum Side;

namespace
{
constexpr int kUpperY = 111, kLowerY = 185; // the halves of a coil; two valves side by side
constexpr int kLoopY = 232;                 // the discharge passes over the gas line
constexpr int kCoilLeft = 80, kCoilRight = 280, kSourceEevX = 422;
constexpr Point kFourWay{kSuctionX, kGasY};
constexpr int kFourWayRadius = 22;
constexpr int kCollectY = 256, kDownX = 734; // the way to the injection ports
constexpr int kInjectionBranch = 58;         // left of the middle of a compressor

void Fans(Plan& plan, int middle)
{
    constexpr int kY = 47;
    const bool two = plan.Has(kFan2);
    if (!plan.Has(kFan1)) { // the unit does not report them
        plan.Put(Kind::Fan, Around({middle - 40, kY}, 66, 66));
        return plan.Put(Kind::Fan, Around({middle + 40, kY}, 66, 66));
    }
    const int first = two ? middle - 40 : middle;
    plan.Follower(IconKind::Fan, {first, kY}, kFan1);
    plan.Card(kFan1, {first - 75, kY});
    plan.Follower(IconKind::Fan, {middle + 40, kY}, kFan2);
    plan.Card(kFan2, {middle + 115, kY});
}

void CoilHalf(Plan& plan, int y, const Spot& temperature, const Spot& secondCoil)
{
    const int middle = (kCoilLeft + kCoilRight) / 2;
    plan.Put(Kind::AirCoil, {kCoilLeft, y - 25, kCoilRight, y + 25});
    plan.Passage(kSourceGas, kSourceLiquid, {kCoilLeft, y}, {kCoilRight, y}, 20);
    plan.Card(temperature, {plan.Has(secondCoil) ? middle - 42 : middle, y});
    plan.Card(secondCoil, {middle + 42, y});
}

// A coil in two halves. True: each has its own expansion valve; otherwise they join at `joinX`.
bool CoilHalves(Plan& plan, int joinX)
{
    Fans(plan, (kCoilLeft + kCoilRight) / 2);
    plan.Pipe(kSourceGas, {{kSourceX, kLowerY}, {kSourceX, kUpperY}, {kCoilLeft, kUpperY}});
    plan.Pipe(kSourceGas, {{kSourceX, kLowerY}, {kCoilLeft, kLowerY}});
    CoilHalf(plan, kUpperY, kCoilUpper, kCoil2Upper);
    CoilHalf(plan, kLowerY, kCoilLower, kCoil2Lower);
    plan.Sensor(kCoil2, {326, kUpperY}, Above);
    plan.Sensor(kCoil, {326, kLowerY}, Below);
    if (plan.Has(kCoilGasValve)) { // puts the halves one behind the other
        plan.Pipe(Run{Flow::HotGas, Flow::Idle}.Thin(),
                  {{294, kUpperY}, {294, kLiquidY}, {60, kLiquidY}, {60, kLowerY}});
        plan.Lamp(kCoilGasValve, {294, 131}, kUpright, Right);
    }
    if (!plan.Has(kSubEev)) {
        for (const int y : {kUpperY, kLowerY})
            plan.Pipe(kSourceLiquid, {{kCoilRight, y}, {joinX, y}, {joinX, kLiquidY}});
        return false;
    }
    for (const int y : {kUpperY, kLowerY}) {
        plan.Pipe(kSourceLiquid, {{kCoilRight, y}, {kSourceEevX, y}});
        plan.Pipe(kLiquidLine,
                  {{kSourceEevX, y}, {kSourceEevX + kExpansionReach, y}, {kSourceEevX + kExpansionReach, kLiquidY}});
    }
    plan.Lamp(kCoilUpperValve, {376, kUpperY}, kLevel, Below);
    plan.Lamp(kCoilLowerValve, {376, kLowerY}, kLevel, Above);
    plan.Eev(kMainEev, {kSourceEevX, kUpperY}, kLevel, Above);
    plan.Eev(kSubEev, {kSourceEevX, kLowerY}, kLevel, Below);
    return true;
}

// Refrigerant below, water above and against it; the water comes from a tower or the ground.
void WaterExchanger(Plan& plan)
{
    constexpr int kLeft = 128, kWaterY = 120, kTowerY = 36, kOutX = 104, kInX = 304;
    plan.Pipe(kSourceGas, {{kSourceX, kLowerY}, {kSourceX, kLiquidY}, {kLeft, kLiquidY}});
    plan.Put(Kind::Plates, {kLeft, 104, kCoilRight, 166});
    plan.Passage(kSourceGas, kSourceLiquid, {kLeft, kLiquidY}, {kCoilRight, kLiquidY}, 9);
    plan.Passage(kCoolingWater, kCoolingWater, {kCoilRight, kWaterY}, {kLeft, kWaterY}, 9);
    plan.Heading("TXT_CY_SOURCE_EXCHANGER", {204, 170}, Below);
    plan.Pipe(kCoolingWater, {{kLeft, kWaterY}, {kOutX, kWaterY}, {kOutX, kTowerY}, {154, kTowerY}});
    plan.Pipe(kCoolingWater, {{254, kTowerY}, {kInX, kTowerY}, {kInX, kWaterY}, {kCoilRight, kWaterY}});
    plan.Put(Kind::Casing, {154, 16, 254, 56});
    plan.Heading("TXT_CY_HEAT_SOURCE", {204, kTowerY});
    plan.Symbol(Kind::Pump, {279, kTowerY});
    plan.Sensor(kSourceOut, {kOutX, 84}, Left);
    plan.Sensor(kSourceIn, {kInX, 84}, Left);
    plan.Sensor(kCoilUpper, {84, kLiquidY}, Below);
    plan.Sensor(plan.Has(kCoilLower) ? kCoilLower : kCoil, {326, kLiquidY}, Below);
}

bool HasAny(const Plan& plan, const Exchanger& exchanger)
{
    return plan.Has(exchanger.eev) || plan.Has(exchanger.in) || plan.Has(exchanger.out);
}

std::vector<Machine> MachinesOf(const Plan& plan)
{
    std::vector<Machine> machines;
    if (plan.Has(kRunTime))
        machines.push_back({kRunTime, kDischarge1, kInjectionEev1, kInverterInjectionValve});
    else
        machines.push_back(kFirstInverter);
    if (plan.Has(kInverter2))
        machines.push_back(kSecondInverter);
    if (plan.Has(kFixed1))
        machines.push_back({kFixed1, kFixedDischarge1, kInjectionEev2, kFixedInjectionValve});
    if (plan.Has(kFixed2))
        machines.push_back({kFixed2, kFixedDischarge2, kInjectionEev2, kFixedInjectionValve});
    return machines;
}

// The side streams go down the right edge and along under the compressors; what these do not take passes a valve to
// the suction line.
void InjectionLine(Plan& plan, const std::vector<Point>& outlets, int firstCompressor)
{
    const bool bypass = plan.Has(kInjectionValve);
    const Point first = outlets.front();
    plan.Pipe(kInjection, {first,
                           {first.x, kCollectY},
                           {kDownX, kCollectY},
                           {kDownX, kInjectionY},
                           {bypass ? kAccumulatorOutX : firstCompressor - kInjectionBranch, kInjectionY}});
    if (outlets.size() > 1)
        plan.Pipe(kInjection, {outlets.back(), {outlets.back().x, kCollectY}});
    plan.Lamp(kInjectionValve, {218, kInjectionY}, kLevel, Above);
}

void LiquidInjectionLine(Plan& plan, int firstCompressor)
{
    constexpr int kTapX = 590;
    plan.Pipe(kLiquidBranch, {{kTapX, kLiquidY},
                              {kTapX, kCollectY},
                              {kDownX, kCollectY},
                              {kDownX, kInjectionY},
                              {firstCompressor - kInjectionBranch, kInjectionY}});
}

void ReturnLine(Plan& plan, const Unit& unit, Point outlet)
{
    const Run gas = kSuctionGas.Thin();
    if (unit.recovery || !unit.reversible) // a suction pipe passes by
        plan.Pipe(gas, {outlet, {outlet.x, unit.recovery ? kReturnY : kGasY}});
    else
        plan.Pipe(gas, {outlet, {outlet.x, kReturnY}, {kSuctionX, kReturnY}});
    plan.Sensor(kSubcoolerEev, {outlet.x - 60, kReturnY}, Below); // where a model shows it here too
}
} // namespace

// ---- The source side

void FourWayValve(Plan& plan, const Unit& unit, int loadX)
{
    plan.Sensor(kHighPressure, {kRiserX, 257}, Left);
    if (!unit.reversible) {
        plan.Pipe(kDischarge, {{kRiserX, kHeaderY}, {kRiserX, kLoopY}, {kSourceX, kLoopY}, {kSourceX, kLowerY}});
        plan.Pipe(kSuctionGas, {{loadX, kGasY}, kFourWay, {kSuctionX, kGasY + kFourWayRadius}});
        return;
    }
    plan.Pipe(kDischarge,
              {{kRiserX, kHeaderY}, {kRiserX, kLoopY}, {kSuctionX, kLoopY}, {kSuctionX, kGasY - kFourWayRadius}});
    plan.Pipe(kSourceGas, {{kSuctionX - kFourWayRadius, kGasY}, {kSourceX, kGasY}, {kSourceX, kLowerY}});
    plan.Pipe(kLoadGas, {{loadX, kGasY}, {kSuctionX + kFourWayRadius, kGasY}});
    plan.Put(Kind::FourWay, Around(kFourWay, 2 * kFourWayRadius, 2 * kFourWayRadius));
    plan.Heading("TXT_CY_FOUR_WAY_VALVE", {106, 312}, Left);
    plan.Lamp(kFourWayValve, kFourWay, kLevel, Centre, Kind::Switch);
}

void AirCoil(Plan& plan, int right)
{
    const int middle = (kCoilLeft + right) / 2;
    Fans(plan, middle);
    plan.Pipe(kSourceGas, {{kSourceX, kLowerY}, {kSourceX, kLiquidY}, {kCoilLeft, kLiquidY}});
    plan.Put(Kind::AirCoil, {kCoilLeft, 92, right, 204});
    plan.Passage(kSourceGas, kSourceLiquid, {kCoilLeft, kLiquidY}, {right, kLiquidY}, 49);
    plan.Card(kCoil, {middle, kLiquidY});
    plan.Heading("TXT_CY_OUTDOOR_COIL", {middle, 207}, Below);
    plan.Sensor(kCoilOut, {right + 46, kLiquidY}, Below);
}

void Expansion(Plan& plan, const Spot& first, const Spot& second, int from, int x, Run before, Run behind)
{
    const int fork = x - kExpansionReach, join = x + kExpansionReach;
    if (!plan.Has(second)) {
        plan.Pipe(before, {{from, kLiquidY}, {x, kLiquidY}});
        plan.Pipe(behind, {{x, kLiquidY}, {join, kLiquidY}});
        return plan.Eev(first, {x, kLiquidY}, kLevel, Above);
    }
    plan.Pipe(before, {{from, kLiquidY}, {fork, kLiquidY}});
    for (const int y : {kUpperY, kLowerY}) {
        plan.Pipe(before, {{fork, kLiquidY}, {fork, y}, {x, y}});
        plan.Pipe(behind, {{x, y}, {join, y}, {join, kLiquidY}});
    }
    plan.Eev(first, {x, kUpperY}, kLevel, Above);
    if (second.gauge == Gauge::OnOff)
        plan.Lamp(second, {x, kLowerY}, kLevel, Below);
    else
        plan.Eev(second, {x, kLowerY}, kLevel, Below);
}

int SourceSide(Plan& plan, const Unit& unit, bool expands)
{
    constexpr int kBehindValves = kSourceEevX + kExpansionReach;
    int x = kCoilRight;
    if (unit.source == Source::Water)
        WaterExchanger(plan);
    else if (!plan.Has(kCoilUpper))
        AirCoil(plan, kCoilRight);
    else if (x = 364; CoilHalves(plan, x))
        return kBehindValves;
    if (!expands)
        return x;
    Expansion(plan, kMainEev, plan.Has(kCheckValve) ? kCheckValve : kSubEev, x, kSourceEevX, kSourceLiquid,
              kLiquidLine);
    return kBehindValves;
}

void Surroundings(Plan& plan)
{
    constexpr int kY = 28, kPitch = 78;
    int x = 378;
    for (const Spot* spot : {&kAir, &kHumidity, &kNoise, &kControlBox, &kHeatSink, &kIduColumn14})
        if (plan.Has(*spot)) {
            plan.Card(*spot, {x, kY});
            x += kPitch;
        }
    for (const Spot* spot : {&kHeatSinkFan, &kThermo})
        plan.Lamp(*spot, {x - 20, kY}, kLevel, Right, Kind::Switch);
}

// ---- The liquid line

// With valves it stores what the circuit does not need, and gives it back to the suction line. Otherwise it stands in
// the liquid line.
void Receiver(Plan& plan, Fitted fitted, int x)
{
    if (fitted == Fitted::No)
        return;
    if (!plan.Has(kReceiverInValve))
        return plan.Vessel(IconKind::Receiver, {x, kLiquidY}, fitted == Fitted::Live);
    constexpr Point kAt{222, 408};
    constexpr int kInY = 390, kOutY = 428, kOutValveX = 164;
    plan.Pipe(kLiquidBranch,
              {{x, kLiquidY}, {x, 250}, {kReceiverFeedX, 250}, {kReceiverFeedX, kInY}, {kAt.x + 20, kInY}});
    plan.Pipe(kLiquidBranch, {{kAt.x - 20, kOutY}, {kOutValveX, kOutY}});
    plan.Pipe(Always(Flow::Wet).Thin(), {{kOutValveX, kOutY}, {kSuctionX, kOutY}});
    plan.Vessel(IconKind::Receiver, kAt, fitted == Fitted::Live);
    plan.Lamp(kReceiverInValve, {277, kInY}, kLevel, Below);
    plan.Lamp(kReceiverOutValve, {kOutValveX, kOutY}, kLevel, Above);
}

Point SideStream(Plan& plan, const Exchanger& exchanger, const char* name, int x, Run run)
{
    constexpr int kValveY = 62, kHalf = 22;
    const Run wet = Always(Flow::Wet).Thin();
    const Point valve{x + 20, kValveY}, in{x, kLiquidY - kHalf}, out{x, kLiquidY + kHalf};
    plan.Pipe(kLiquidBranch, {{x + 40, kLiquidY}, {x + 40, kValveY}, valve});
    plan.Pipe(wet, {valve, {x, kValveY}, in});
    plan.Eev(exchanger.eev, valve, kLevel, Above);
    plan.Put(Kind::Plates, Around({x, kLiquidY}, 2 * kHalf, 2 * kHalf));
    plan.Passage(kLiquidLine, kLiquidLine, {x - kHalf, kLiquidY}, {x + kHalf, kLiquidY}, 0);
    plan.Passage(wet, run, in, out, 9);
    plan.Heading(name, {x - 7, 117}, Left);
    plan.Sensor(exchanger.in, {x, 88}, Left);
    plan.Sensor(exchanger.out, {x, 229}, Right);
    return out;
}

void LiquidSensor(Plan& plan, int subcoolerX)
{
    plan.Sensor(kLiquidPipe, {subcoolerX + 58, kLiquidY}, Below, 28);
}

// ---- Around the compressors

void SuctionLine(Plan& plan, const Unit& unit, const std::vector<int>& compressors)
{
    constexpr Point kFrom{kSuctionX, kGasY + kFourWayRadius}, kAccumulator{kSuctionX, 497};
    constexpr int kOutY = 474;
    const int last = compressors.back();
    plan.Sensor(kLowPressure, {kSuctionX, 366}, Left);
    plan.Sensor(kSuction, {kSuctionX, 404}, Left);
    plan.Sensor(kAccumulatorSuction, {kSuctionX, 440}, Left);
    if (unit.accumulator) {
        plan.Pipe(kSuctionGas, {kFrom, {kSuctionX, kAccumulator.y - 37}});
        plan.Pipe(kSuctionGas, {{kSuctionX + 20, kOutY},
                                {kAccumulatorOutX, kOutY},
                                {kAccumulatorOutX, kSuctionY},
                                {last, kSuctionY},
                                {last, kCompressorBottom}});
        plan.Vessel(IconKind::Accumulator, kAccumulator);
    } else {
        plan.Pipe(kSuctionGas, {kFrom, {kSuctionX, kSuctionY}, {last, kSuctionY}, {last, kCompressorBottom}});
    }
    for (const int x : compressors)
        if (x != last)
            plan.Pipe(kSuctionGas, {{x, kSuctionY}, {x, kCompressorBottom}});
    if (plan.Has(kOilReturnValve)) {
        plan.Pipe(kOil, {{kSuctionX, kAccumulator.y + 37}, {kSuctionX, kSuctionY}, {kAccumulatorOutX, kSuctionY}});
        plan.Lamp(kOilReturnValve, {kSuctionX, 559}, kUpright, Left);
    }
}

void HotGasBypass(Plan& plan)
{
    constexpr Point kValve{190, kHeaderY};
    if (!plan.Has(kHotGasValve) && !plan.Has(kHotGasEev))
        return;
    plan.Pipe(kDischarge.Thin(), {{kRiserX, kHeaderY}, {kSuctionX, kHeaderY}});
    if (plan.Has(kHotGasEev))
        plan.Eev(kHotGasEev, kValve, kLevel, Above);
    plan.Lamp(kHotGasValve, kValve, kLevel, Below);
}

Point Compressor(Plan& plan, const Unit& unit, const Machine& machine, int x, Run discharge)
{
    constexpr int kInletY = 384, kOilY = 494;
    const Point top{x, kCompressorTop}, separator{x + 62, 397};
    const bool fixed = machine.speed.gauge == Gauge::OnOff;
    plan.Put(Kind::Compressor, {x - 40, kCompressorTop, x + 40, kCompressorBottom});
    if (fixed)
        plan.Say(machine.speed.caption, {x, 499}, Centre);
    else if (!plan.Has(machine.speed))
        plan.Heading("TXT_CY_COMPRESSOR", {x, 512});
    else if (unit.bar != Bar::None)
        plan.Follower(IconKind::CompressorBar, {x, 495}, machine.speed, unit.bar == Bar::Moves);
    plan.Card(machine.speed, {x, 520});
    plan.Sensor(machine.discharge, {x, 418}, Left);
    plan.Sensor(kDischargeSuperheat, {x, 418}, Right);
    plan.Lamp(kOilLevel, {x + 52, 524}, kLevel, Right, Kind::Switch);
    if (unit.separators == Fitted::No)
        return top;
    plan.Pipe(discharge, {top, {x, kInletY}, {separator.x - 20, kInletY}});
    plan.Pipe(kOil, {{separator.x, separator.y + 37}, {separator.x, kOilY}, {x + 40, kOilY}});
    plan.Vessel(IconKind::OilSeparator, separator, unit.separators == Fitted::Live);
    plan.Lamp(kEqualiserValve, {separator.x, 466}, kUpright, Right);
    return {separator.x, separator.y - 37};
}

void InjectionBranch(Plan& plan, const Unit& unit, const Machine& machine, int x)
{
    constexpr int kPortY = 494;
    const Point valve{x - kInjectionBranch, 530};
    const bool liquid = plan.Has(machine.injectionValve);
    plan.Pipe(liquid ? kLiquidBranch : kInjection, {{valve.x, kInjectionY}, valve});
    plan.Pipe(liquid ? Always(Flow::Wet).Thin() : kInjection, {valve, {valve.x, kPortY}, {x - 40, kPortY}});
    if (liquid)
        plan.Lamp(machine.injectionValve, valve, kUpright, Left);
    else if (!unit.injects)
        plan.Eev(machine.injectionEev, valve, kUpright, Left);
}

// Spare oil goes back to the suction line, which shares it among the compressors.
void OilBalance(Plan& plan, int compressorX)
{
    constexpr int kY = 474;
    if (!plan.Has(kOilEev))
        return;
    plan.Pipe(kOil, {{compressorX - 40, kY}, {kAccumulatorOutX, kY}});
    plan.Eev(kOilEev, {217, kY}, kLevel, Below);
}

void DischargeHeader(Plan& plan, const std::vector<Point>& outlets)
{
    const Point last = outlets.back();
    plan.Pipe(kDischarge, {last, {last.x, kHeaderY}, {kRiserX, kHeaderY}});
    for (const Point outlet : outlets)
        if (outlet != last)
            plan.Pipe(kDischarge, {outlet, {outlet.x, kHeaderY}});
}

// ---- All together

Run OutdoorUnit(Plan& plan, const Unit& unit)
{
    const std::vector<Machine> machines = MachinesOf(plan);
    const std::vector<int> places = machines.size() == 1   ? std::vector{480}
                                    : machines.size() == 2 ? std::vector{400, 608}
                                                           : std::vector{326, 498, 670};
    const bool subcools = HasAny(plan, kSubcooler), economises = HasAny(plan, kEconomiser);
    const bool injects = unit.injects || plan.Has(kInjectionEev1), injectsLiquid = plan.Has(kInverterInjectionValve);
    // In heating only a valve at the source keeps the liquid line at high pressure.
    const bool expands = plan.Has(kMainEev) || (unit.reversible && subcools);
    const Run liquid = expands ? kLiquidLine : kSourceLiquid;

    FourWayValve(plan, unit, kLoadX);
    plan.Pipe(liquid, {{SourceSide(plan, unit, expands), kLiquidY}, {kLoadX, kLiquidY}});
    plan.Lamp(kCheckValve, {340, kLiquidY}, kLevel, Above);
    Surroundings(plan);
    Receiver(plan, unit.receiver, plan.Has(kReceiverInValve) ? 478 : economises ? 420 : 524);

    const Run side = injects ? kInjection : kSuctionGas;
    std::vector<Point> streams;
    if (economises)
        streams.push_back(SideStream(plan, kEconomiser, unit.economiser, kEconomiserX, side));
    if (subcools)
        streams.push_back(SideStream(plan, kSubcooler, unit.subcooler, kSubcoolerX, side));
    if (injects)
        InjectionLine(plan, streams, places.front());
    else
        for (const Point outlet : streams)
            ReturnLine(plan, unit, outlet);
    if (injectsLiquid)
        LiquidInjectionLine(plan, places.front());

    std::vector<Point> outlets;
    for (std::size_t n = 0; n < machines.size(); ++n) {
        outlets.push_back(Compressor(plan, unit, machines[n], places[n]));
        if (injects || injectsLiquid)
            InjectionBranch(plan, unit, machines[n], places[n]);
    }
    DischargeHeader(plan, outlets);
    HotGasBypass(plan);
    OilBalance(plan, places.front());
    SuctionLine(plan, unit, places);
    LiquidSensor(plan, kSubcoolerX);
    return liquid;
}

void DrawUnit(Plan& plan, const Unit& unit)
{
    const Run liquid = OutdoorUnit(plan, unit);
    if (unit.load == Load::IndoorUnits)
        IndoorUnits(plan, unit.recovery);
    else
        SingleLoad(plan, unit, liquid);
}

Circuit Draw(int coolingPicture, int heatingPicture, const Unit& unit, const Bindings& bindings)
{
    Circuit circuit{coolingPicture, heatingPicture};
    Plan plan(circuit, bindings);
    DrawUnit(plan, unit);
    return circuit;
}
} // namespace Cycle
