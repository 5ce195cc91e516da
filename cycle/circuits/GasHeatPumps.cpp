#include "cycle/circuits/Circuits.h"
#include "cycle/circuits/Sections.h"
#include "res/Ids.h"

// Gas heat pumps: an engine drives two compressors, and a plate exchanger (PHX) gives its heat to the refrigerant.
namespace Cycle
{
using enum Side;

namespace
{
constexpr int kFirstX = 390, kSecondX = 570, kDriveY = 564;
constexpr Rect kPlates{682, 376, 758, 428}, kEngine{892, 492, 972, 574};
constexpr int kRefrigerantY = 390, kCoolantY = 414; // through the plates
constexpr Run kEngineCoolant = Always(Flow::EngineCoolant), kDrive = Always(Flow::Drive);

struct Driven {
    int x, outwards;
    const Spot &discharge, &oil, &oilValve, &capacityValve, &clutch;
};

void DrivenCompressor(Plan& plan, const Driven& machine, Point separator)
{
    constexpr int kOilY = 504;
    const int x = machine.x, out = machine.outwards, bypassX = x + out * 60;
    const Side outside = out < 0 ? Left : Right;
    plan.Put(Kind::Compressor, {x - 40, kCompressorTop, x + 40, kCompressorBottom});
    if (!plan.Has(machine.oil))
        plan.Heading("TXT_CY_COMPRESSOR", {x, 512});
    plan.Card(machine.oil, {x, 504});
    plan.Lamp(machine.clutch, {x + 20, 531}, kLevel, Left, Kind::Switch);
    plan.Pipe(kDischarge, {{x, kCompressorTop}, {x, 384}, {separator.x + out * 20, 384}});
    plan.Sensor(machine.discharge, {x, 430}, outside, 10);
    plan.Pipe(kOil, {{separator.x, kOilY}, {x - out * 40, kOilY}});
    plan.Lamp(machine.oilValve, {separator.x + out * 26, kOilY}, kLevel, Below);
    // Part of the gas goes back to the suction line.
    plan.Pipe(kInjection,
              {{x + out * 40, kOilY}, {bypassX, kOilY}, {bypassX, kSuctionY}, {out < 0 ? bypassX : x, kSuctionY}});
    plan.Lamp(machine.capacityValve, {bypassX, 546}, kUpright, outside);
}

void Compressors(Plan& plan)
{
    constexpr Point kSeparator{(kFirstX + kSecondX) / 2, 397};
    plan.Pipe(kDrive, {{kEngine.left, kDriveY}, {kFirstX + 20, kDriveY}, {kFirstX + 20, kCompressorBottom}});
    plan.Pipe(kDrive, {{kSecondX + 20, kDriveY}, {kSecondX + 20, kCompressorBottom}});
    plan.Pipe(kOil, {{kSeparator.x, kSeparator.y + 37}, {kSeparator.x, 504}});
    plan.Vessel(IconKind::OilSeparator, kSeparator);
    plan.Card(kSeparatorOil, {kSeparator.x + 62, 360});
    plan.Lamp(kOilLevel, {kSeparator.x + 30, 420}, kLevel, Right, Kind::Switch);
    DrivenCompressor(plan, {kFirstX, -1, kDischarge1, kCompressorOil1, kOilValve1, kCapacityValve1, kClutch1},
                     kSeparator);
    DrivenCompressor(plan, {kSecondX, 1, kDischarge2, kCompressorOil2, kOilValve2, kCapacityValve2, kClutch2},
                     kSeparator);
    DischargeHeader(plan, {{kSeparator.x, kSeparator.y - 37}});
    SuctionLine(plan, {}, {kFirstX, kSecondX});
}

// Liquid evaporates in the plates and joins the gas of the subcooler on its way to the suction line.
void WasteHeatEvaporator(Plan& plan)
{
    constexpr Run kWet = Always(Flow::Wet).Thin(), kGas = kSuctionGas.Thin();
    constexpr Point kFirst{516, 182}, kSecond{628, 222};
    constexpr int kJoinY = 258, kDownX = 652, kUpX = 768;
    plan.Pipe(kLiquidBranch, {{kFirst.x, kLiquidY}, kFirst});
    plan.Pipe(kWet,
              {kFirst, {kFirst.x, kJoinY}, {kDownX, kJoinY}, {kDownX, kRefrigerantY}, {kPlates.left, kRefrigerantY}});
    plan.Lamp(kBypassValve, kFirst, kUpright, Right);
    if (plan.Has(kPlateEev1)) {
        plan.Pipe(kLiquidBranch, {{kSecond.x, kLiquidY}, kSecond});
        plan.Pipe(kWet, {kSecond, {kSecond.x, kJoinY}});
        plan.Eev(kPlateEev1, kFirst, kUpright, Right);
        plan.Eev(kPlateEev2, kSecond, kUpright, Left);
    }
    plan.Put(Kind::Plates, kPlates);
    plan.Passage(kWet, kGas, {kPlates.left, kRefrigerantY}, {kPlates.right, kRefrigerantY}, 7);
    plan.Passage(kEngineCoolant, kEngineCoolant, {kPlates.right, kCoolantY}, {kPlates.left, kCoolantY}, 7);
    plan.Heading("TXT_CY_WASTE_HEAT_EXCHANGER", {kPlates.left + 18, kPlates.bottom + 2}, Below);
    plan.Pipe(kGas, {{kPlates.right, kRefrigerantY}, {kUpX, kRefrigerantY}, {kUpX, kReturnY}, {kSuctionX, kReturnY}});
    plan.Sensor(kPlateOut, {kUpX, 348}, Left);
    const Point stream = SideStream(plan, kSubcooler, "TXT_CY_SUBCOOLER", kSubcoolerX, kSuctionGas);
    plan.Pipe(kGas, {stream, {stream.x, kReturnY}});
}

// One three-way valve keeps the coolant in a cold engine, the other chooses between plates and radiator.
void CoolantCircuit(Plan& plan)
{
    constexpr int kOutY = 450, kInY = 530, kRadiatorX = 716;
    constexpr Point kEngineValve{842, kOutY}, kPlateValve{780, kOutY}, kPump{868, kInY};
    plan.Pipe(kEngineCoolant, {{916, kEngine.top}, {916, kOutY}, {kRadiatorX, kOutY}, {kRadiatorX, 466}});
    plan.Pipe(kEngineCoolant, {{kRadiatorX, 514}, {kRadiatorX, kInY}});
    plan.Pipe(kEngineCoolant, {kEngineValve, {kEngineValve.x, kInY}});
    plan.Pipe(kEngineCoolant, {kPlateValve, {kPlateValve.x, kCoolantY}, {kPlates.right, kCoolantY}});
    plan.Pipe(kEngineCoolant, {{kPlates.left, kCoolantY}, {668, kCoolantY}, {668, kInY}, {kEngine.left, kInY}});
    plan.Put(Kind::AirCoil, {kRadiatorX - 20, 466, kRadiatorX + 20, 514}, kUpright);
    plan.Passage(kEngineCoolant, kEngineCoolant, {kRadiatorX, 466}, {kRadiatorX, 514}, 14);
    plan.Heading("TXT_CY_RADIATOR", {kRadiatorX + 25, 508}, Right);
    plan.Actuator(Kind::ThreeWay, kEngineThreeWay, kEngineValve, kLevel, Above);
    plan.Actuator(Kind::ThreeWay, kPlateThreeWay, kPlateValve, kUpright, Below);
    plan.Sensor(kCoolant, {916, kOutY}, Above, 15);
    plan.Lamp(kCoolantLevel, {790, kInY}, kLevel, Below, Kind::Switch);
    if (plan.Has(kEnginePump))
        plan.Lamp(kEnginePump, kPump, kLevel, Below, Kind::Pump);
    else
        plan.Symbol(Kind::Pump, kPump);
}

void Engine(Plan& plan)
{
    constexpr int kFlueY = 450, kGasPipeY = 566, kOutsideX = 1084;
    plan.Put(Kind::Engine, kEngine);
    if (constexpr Point kMiddle{932, 552}; plan.Has(kEngineSpeed))
        plan.Card(kEngineSpeed, kMiddle);
    else
        plan.Heading(kEngineSpeed.caption, kMiddle);
    plan.Pipe(Always(Flow::Exhaust), {{952, kEngine.top}, {952, kFlueY}, {kOutsideX, kFlueY}});
    plan.Sensor(kExhaust, {1014, kFlueY}, Above, 15);
    plan.Card(kEngineRoom, {1034, 480});
    plan.Pipe(Always(Flow::Fuel), {{kOutsideX, kGasPipeY}, {986, kGasPipeY}, {986, 526}, {kEngine.right, 526}});
    plan.Sensor(kThrottle, {986, 532}, Right);
    plan.Lamp(kFuelValve1, {1054, kGasPipeY}, kLevel, Below);
    plan.Lamp(kFuelValve2, {1012, kGasPipeY}, kLevel, Below);
    for (const int y : {kFlueY, kGasPipeY})
        plan.Symbol(Kind::Connection, {kOutsideX, y});
}

// Engine coolant warms domestic water. The kit stands outside the unit.
void HotWaterKit(Plan& plan)
{
    constexpr Rect kKit{538, 35, 578, 79};
    constexpr int kLeft = 468, kRight = 644, kTopY = 41, kBottomY = 73;
    constexpr Run kHot = Always(Flow::HotWater).Thin(), kEngineSide = kEngineCoolant.Thin();
    plan.Pipe(kEngineSide, {{kLeft, kTopY}, {548, kTopY}});
    plan.Pipe(kEngineSide, {{548, kBottomY}, {kLeft, kBottomY}});
    plan.Pipe(kHot, {{kRight, kBottomY}, {568, kBottomY}});
    plan.Pipe(kHot, {{568, kTopY}, {kRight, kTopY}});
    plan.Put(Kind::Plates, kKit);
    plan.Passage(kEngineSide, kEngineSide, {548, kKit.top + 4}, {548, kKit.bottom - 4}, 5);
    plan.Passage(kHot, kHot, {568, kKit.bottom - 4}, {568, kKit.top + 4}, 5);
    for (const int x : {kLeft, kRight})
        for (const int y : {kTopY, kBottomY})
            plan.Symbol(Kind::Connection, {x, y});
    plan.Say(kEngineSpeed.caption, {kLeft + 28, 57}, Centre);
    plan.Heading("TXT_CY_HOT_WATER_KIT", {kKit.right + 6, 57}, Right);
    plan.Sensor(kKitCoolantIn, {500, kTopY}, Above, 8);
    plan.Sensor(kKitCoolantOut, {500, kBottomY}, Below, 8);
    plan.Sensor(kKitOut, {612, kTopY}, Above, 8);
    plan.Sensor(kKitIn, {612, kBottomY}, Below, 8);
}

Circuit GasHeatPump(int coolingPicture, int heatingPicture, const Bindings& bindings)
{
    Circuit circuit{coolingPicture, heatingPicture};
    Plan plan(circuit, bindings);
    FourWayValve(plan, {}, kLoadX);
    plan.Pipe(kLiquidLine, {{SourceSide(plan, {}, true), kLiquidY}, {kLoadX, kLiquidY}});
    plan.Sensor(kGasOut, {kSourceX, kLiquidY}, Above);
    Surroundings(plan);
    Receiver(plan, plan.Has(kReceiverInValve) ? Fitted::Drawn : Fitted::No, 478);
    WasteHeatEvaporator(plan);
    LiquidSensor(plan, kSubcoolerX);
    IndoorUnits(plan, false, {.pitch = 44});
    Compressors(plan);
    HotGasBypass(plan);
    CoolantCircuit(plan);
    Engine(plan);
    if (plan.Has(kKitIn))
        HotWaterKit(plan);
    return circuit;
}

// clang-format off
Bindings Generation3()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kDischarge1, {5, 1, 502}},
        {kDischarge2, {5, 1, 602}},          {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 402}},
        {kFan2, {4, 1, 502}},                {kAir, {5, 1, 102}},                 {kMainEev, {4, 2, 102}},
        {kSubcoolerEev, {4, 2, 402}},        {kHotGasValve, {3, 2, 202}},         {kOilReturnValve, {3, 1, 902}},
        {kReceiverInValve, {3, 1, 702}},     {kReceiverOutValve, {3, 1, 802}},    {kThrottle, {5, 2, 1202}},
        {kCoolant, {5, 2, 1102}},            {kEngineThreeWay, {4, 2, 502}},      {kPlateThreeWay, {4, 2, 602}},
        {kPlateEev1, {4, 2, 202}},           {kPlateEev2, {4, 2, 302}},           {kOilValve1, {3, 1, 602}},
        {kOilValve2, {3, 2, 602}},           {kCapacityValve1, {3, 1, 502}},      {kCapacityValve2, {3, 2, 502}},
        {kFuelValve1, {3, 1, 302}},          {kFuelValve2, {3, 2, 302}},
    };
}

Bindings WithOilSensors()
{
    return Generation3() + Bindings{
        {kSubcoolerOut, {5, 1, 1002}},       {kLiquidPipe, {5, 1, 1102}},         {kEngineRoom, {5, 1, 1302}},
        {kExhaust, {5, 1, 1202}},            {kPlateOut, {5, 1, 1402}},           {kGasOut, {5, 1, 1502}},
        {kSeparatorOil, {5, 1, 702}},        {kCompressorOil1, {5, 1, 802}},      {kCompressorOil2, {5, 1, 902}},
    };
}
} // namespace

Circuit Ghp2()
{
    return GasHeatPump(IDB_CYGHPVANTA_COLD_BK, IDB_CYGHPVANTA_HEAT_BK, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kDischarge1, {5, 1, 502}},
        {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 402}},                {kFan2, {4, 1, 502}},
        {kAir, {5, 1, 102}},                 {kMainEev, {4, 1, 602}},             {kSubEev, {4, 1, 702}},
        {kSubcoolerEev, {4, 2, 102}},        {kSubcoolerOut, {5, 1, 902}},        {kLiquidPipe, {5, 1, 1002}},
        {kHotGasValve, {3, 2, 202}},         {kOilReturnValve, {3, 2, 302}},      {kOilLevel, {4, 2, 702}},
        {kEngineSpeed, {4, 1, 202}},         {kEngineRoom, {5, 1, 1402}},         {kExhaust, {5, 1, 1302}},
        {kThrottle, {5, 2, 902}},            {kCoolant, {5, 1, 1202}},            {kEngineThreeWay, {4, 2, 202}},
        {kPlateThreeWay, {4, 2, 302}},       {kSeparatorOil, {5, 1, 602}},        {kCompressorOil1, {5, 1, 702}},
        {kCompressorOil2, {5, 1, 802}},      {kOilValve1, {3, 1, 702}},           {kOilValve2, {3, 1, 1002}},
        {kCapacityValve1, {3, 1, 602}},      {kCapacityValve2, {3, 1, 902}},      {kClutch1, {3, 1, 502}},
        {kClutch2, {3, 1, 802}},             {kFuelValve1, {3, 1, 302}},          {kFuelValve2, {3, 1, 402}},
        {kBypassValve, {3, 2, 402}},         {kCoolantLevel, {3, 2, 802}},        {kEnginePump, {3, 2, 502}},
    });
}

Circuit Ghp3()
{
    return GasHeatPump(IDB_CYGHP3_COLD_BK, IDB_CYGHP3_HEAT_BK, WithOilSensors());
}

// Without the three oil sensors the later rows stand three higher.
Circuit Ghp3Plain()
{
    return GasHeatPump(IDB_CYGHP3_COLD_BK, IDB_CYGHP3_HEAT_BK, Generation3() + Bindings{
        {kSubcoolerOut, {5, 1, 702}},        {kLiquidPipe, {5, 1, 802}},          {kExhaust, {5, 1, 902}},
        {kEngineRoom, {5, 1, 1002}},         {kPlateOut, {5, 1, 1102}},           {kGasOut, {5, 1, 1202}},
    });
}

Circuit Ghp3HotWater()
{
    return GasHeatPump(IDB_CYGHP3_HW_COLD_BK, IDB_CYGHP3_HW_HEAT_BK, WithOilSensors() + Bindings{
        {kKitIn, {5, 1, 1802}},              {kKitOut, {5, 1, 1902}},             {kKitCoolantIn, {5, 1, 1602}},
        {kKitCoolantOut, {5, 1, 1702}},
    });
}
// clang-format on
} // namespace Cycle
