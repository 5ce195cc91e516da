#include "cycle/circuits/Circuits.h"
#include "cycle/circuits/Sections.h"
#include "res/Ids.h"

#include <utility>

// Chillers with a compressor: their load is water.
namespace Cycle
{
using enum Side;

namespace
{
// One of two circuits on a common shell, which stands in the middle of the sheet.
void HalfOfPair(Plan& plan, const Machine& machine, const char* name)
{
    constexpr Unit kUnit{.separators = Fitted::Live};
    constexpr int kCoilRight = 200, kCompressorX = 400, kExchangerX = 384, kDownX = 490, kShellX = 508, kEevX = 470;
    FourWayValve(plan, kUnit, kShellX);
    AirCoil(plan, kCoilRight);
    plan.Heading(name, {270, 22});
    plan.Card(kAir, {270, 52});
    plan.Pipe(kSourceLiquid, {{kCoilRight, kLiquidY}, {232, kLiquidY}});
    plan.Symbol(Kind::Eev, {232, kLiquidY});
    plan.Pipe(kLiquidLine, {{232, kLiquidY}, {kEevX, kLiquidY}});
    Receiver(plan, Fitted::Live, plan.Has(kReceiverInValve) ? kReceiverFeedX : 284);
    const Point stream = SideStream(plan, kSubcooler, "TXT_CY_SUBCOOLER", kExchangerX, kInjection);
    plan.Pipe(kInjection,
              {stream, {stream.x, 256}, {kDownX, 256}, {kDownX, kInjectionY}, {kCompressorX - 58, kInjectionY}});
    LiquidSensor(plan, kExchangerX);
    plan.Eev(kLoadEev, {kEevX, kLiquidY}, kLevel, Above);
    plan.Pipe(kLoadLiquid, {{kEevX, kLiquidY}, {kShellX, kLiquidY}});
    plan.Passage(kLoadLiquid, kLoadLiquid, {kShellX, kLiquidY}, {kShellX + 14, kLiquidY}, 0);
    plan.Passage(kLoadLiquid, kLoadGas, {kShellX + 14, kLiquidY}, {kShellX + 14, kGasY}, 6);
    plan.Passage(kLoadGas, kLoadGas, {kShellX + 14, kGasY}, {kShellX, kGasY}, 0);
    DischargeHeader(plan, {Compressor(plan, kUnit, machine, kCompressorX)});
    InjectionBranch(plan, kUnit, machine, kCompressorX);
    HotGasBypass(plan);
    SuctionLine(plan, kUnit, {kCompressorX});
}

Circuit Pair(Circuit circuit, const Bindings& first, const Bindings& second)
{
    constexpr int kMiddle = kSheet.width / 2;
    constexpr int kTop = 132, kTurnY = 284, kOutsideY = 26;
    Plan left(circuit, first), right(circuit, second, true);
    left.Put(Kind::Shell, {kMiddle - 40, kTop - 6, kMiddle + 40, 302});
    HalfOfPair(left, kFirstInverter, "TXT_CY_CIRCUIT1");
    HalfOfPair(right, kSecondInverter, "TXT_CY_CIRCUIT2");

    // The water goes down and up again between the two.
    constexpr int kInX = kMiddle - 9, kOutX = kMiddle + 9;
    left.Pipe(kWater, {{kInX, kOutsideY}, {kInX, kTop}});
    left.Pipe(kWater, {{kOutX, kTop}, {kOutX, kOutsideY}});
    left.Passage(kWater, kWater, {kInX, kTop - 6}, {kInX, kTurnY}, 4);
    left.Passage(kWater, kWater, {kInX, kTurnY}, {kOutX, kTurnY}, 0);
    left.Passage(kWater, kWater, {kOutX, kTurnY}, {kOutX, kTop - 6}, 4);
    for (const int x : {kInX, kOutX})
        left.Symbol(Kind::Connection, {x, kOutsideY});
    left.Say("TXT_CY_FROM_LOAD", {kInX - 10, kOutsideY}, Left);
    left.Say("TXT_CY_TO_LOAD", {kOutX + 10, kOutsideY}, Right);
    left.Sensor(kWaterIn, {kInX, 66}, Left);
    left.Sensor(kWaterOut, {kOutX, 66}, Right);
    left.Heading("TXT_CY_LOAD_EXCHANGER", {kMiddle, 306}, Below);
    return circuit;
}

// A shell seen from its end, with the water that passes its tubes. `outwards` is -1 on the left, 1 on the right.
void TurboShell(Plan& plan, IconKind kind, Point at, int outwards, Run water, const Spot& in, const Spot& out)
{
    const int shell = at.x + outwards * 34, end = at.x + outwards * 210, sensor = at.x + outwards * 130;
    plan.Vessel(kind, at);
    plan.Pipe(water, {{end, at.y + 18}, {shell, at.y + 18}});
    plan.Pipe(water, {{shell, at.y - 18}, {end, at.y - 18}});
    for (const int y : {at.y - 18, at.y + 18})
        plan.Symbol(Kind::Connection, {end, y});
    plan.Sensor(in, {sensor, at.y + 18}, Below);
    plan.Sensor(out, {sensor, at.y - 18}, Above);
    plan.Say(outwards < 0 ? "TXT_CY_LOAD" : "TXT_CY_TOWER", {end, at.y}, Centre);
}

void TurboCompressor(Plan& plan, Rect impeller)
{
    const Point axis = CentreOf(impeller), motor{axis.x, 62};
    plan.Pipe(Always(Flow::Drive), {{axis.x, motor.y + 36}, {axis.x, axis.y}});
    plan.Put(Kind::Impeller, impeller);
    plan.Vessel(IconKind::Motor, motor);
    plan.Heading("TXT_CY_MOTOR", {motor.x - 24, motor.y}, Left);
    int x = motor.x + 62;
    for (const Spot* winding : {&kWindingR, &kWindingS, &kWindingT})
        plan.Card(*winding, {std::exchange(x, x + 78), motor.y});
    plan.Sensor(kBearing, {axis.x, 124}, Right);

    // The pump feeds the bearings, from which the oil drains back.
    constexpr Rect kTank{470, 312, 560, 362};
    constexpr int kFeedX = 584;
    plan.Pipe(kOil, {{515, axis.y + 20}, {515, kTank.top}});
    plan.Pipe(kOil, {{kTank.right, 348}, {kFeedX, 348}, {kFeedX, axis.y + 10}});
    plan.Put(Kind::Shell, kTank, kLevel, Flow::Oil);
    plan.Heading("TXT_CY_OIL_TANK_PRESSURE", {515, 328});
    plan.Symbol(Kind::Pump, {kFeedX, 320}, kUpright);
    plan.Sensor(kOilPumpPressure, {kFeedX, 274}, Right);
    plan.Sensor(kOilTankPressure, {515, 274}, Left);
    plan.Card(kCompressorOil1, {kTank.left - 42, 346});
}
} // namespace

// clang-format off
Circuit Mchiller()
{
    const Unit unit{.load = Load::Plates, .separators = Fitted::Live, .receiver = Fitted::Live};
    return Draw(IDB_CYMCHILLER_COLD_BK, IDB_CYMCHILLER_HEAT_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kFixed1, {3, 1, 702}},              {kFixed2, {3, 1, 802}},              {kDischarge1, {5, 1, 502}},
        {kFixedDischarge1, {5, 1, 602}},     {kFixedDischarge2, {5, 1, 702}},     {kSuction, {5, 1, 202}},
        {kFan1, {4, 1, 302}},                {kFan2, {4, 1, 502}},                {kAir, {5, 1, 102}},
        {kCoilUpper, {5, 1, 802}, "TXT_CY_COIL"},
        {kCoilLower, {5, 1, 902}, "TXT_CY_COIL2"},                                {kMainEev, {4, 1, 602}},
        {kSubcoolerEev, {4, 2, 102}},        {kSubcoolerOut, {5, 1, 1002}},       {kLiquidPipe, {5, 1, 1102}},
        {kLoadEev, {4, 1, 702}, "TXT_CY_SUB_EEV"},                                {kWaterIn, {5, 1, 1302}},
        {kWaterOut, {5, 1, 1202}},
    });
}

Circuit MchillerShell()
{
    const Unit unit{.load = Load::Shell, .reversible = false, .separators = Fitted::Live};
    return Draw(IDB_CYMCHILLERSHELL_COLD_BK, IDB_CYMCHILLERSHELL_COLD_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kInverter2, {4, 1, 202, 1}},        {kDischarge1, {5, 1, 502}},          {kDischarge2, {5, 1, 602}},
        {kSuction, {5, 1, 202}},             {kOilEev, {4, 2, 102}},              {kFan1, {4, 1, 402}},
        {kFan2, {4, 1, 502}},                {kAir, {5, 1, 102}},                 {kCoil, {5, 1, 702}},
        {kCoilUpper, {5, 1, 802}, "TXT_CY_COIL_LEFT"},
        {kCoilLower, {5, 1, 902}, "TXT_CY_COIL_RIGHT"},                           {kLiquidPipe, {5, 1, 1202}},
        {kLoadEev, {4, 1, 602}, "TXT_CY_SUB_EEV"},                                {kWaterIn, {5, 1, 1002}},
        {kWaterOut, {5, 1, 1102}},           {kControlBox, {5, 2, 1402}},         {kOilReturnValve, {3, 1, 102}},
    });
}

Circuit MchillerVanta()
{
    const Unit unit{.load = Load::Plates, .separators = Fitted::Live, .receiver = Fitted::Live};
    return Draw(IDB_CYMCHILLERVANTA_COLD_BK, IDB_CYMCHILLERVANTA_HEAT_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kInverter2, {4, 1, 202, 1}},        {kDischarge1, {5, 1, 502}},          {kDischarge2, {5, 1, 602}},
        {kSuction, {5, 1, 202}},             {kInjectionEev1, {4, 2, 302}},       {kInjectionEev2, {4, 2, 402}},
        {kOilEev, {4, 2, 202}},              {kFan1, {4, 1, 402}},                {kFan2, {4, 1, 502}},
        {kAir, {5, 1, 102}},                 {kCoil, {5, 1, 702}},
        {kCoilUpper, {5, 1, 802}, "TXT_CY_COIL_LEFT"},
        {kCoilLower, {5, 1, 902}, "TXT_CY_COIL_RIGHT"},                           {kMainEev, {4, 1, 602}},
        {kSubcoolerEev, {4, 2, 102}},        {kSubcoolerIn, {5, 1, 1002}},        {kSubcoolerOut, {5, 1, 1102}},
        {kLiquidPipe, {5, 1, 1402}},         {kLoadEev, {4, 1, 702}, "TXT_CY_SUB_EEV"},
        {kWaterIn, {5, 1, 1202}},            {kWaterOut, {5, 1, 1302}},           {kControlBox, {5, 2, 1402}},
        {kOilReturnValve, {3, 1, 102}},      {kWaterPump, {3, 1, 902}},
    });
}

Circuit MchillerWater()
{
    const Unit unit{.source = Source::Water, .load = Load::Plates, .accumulator = false, .separators = Fitted::Live};
    return Draw(IDB_CYMCHILLERWATER_COLD_BK, IDB_CYMCHILLERWATER_HEAT_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kCoilUpper, {5, 1, 602}},
        {kCoilLower, {5, 1, 702}},           {kSourceIn, {5, 1, 1002}},           {kSourceOut, {5, 1, 1102}},
        {kMainEev, {4, 1, 302}},             {kSubcoolerEev, {4, 1, 402}},        {kSubcoolerIn, {5, 1, 802}},
        {kSubcoolerOut, {5, 1, 902}},        {kWaterIn, {5, 1, 1202}},            {kWaterOut, {5, 1, 1302}},
        {kHotGasValve, {3, 1, 202}},         {kSubcoolerEev, {4, 1, 402}}, // also where its stream comes back
    });
}

Circuit QtcPixo()
{
    const Unit unit{.load = Load::Plates, .separators = Fitted::Live, .receiver = Fitted::Live};
    return Draw(IDB_CYQTCPIXO, IDB_CYQTCPIXO, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kInjectionEev1, {4, 1, 702}},
        {kFan1, {4, 1, 302}},                {kAir, {5, 1, 102}},
        {kCoilUpper, {5, 1, 602}, "TXT_CY_COIL_LEFT"},
        {kCoilLower, {5, 1, 702}, "TXT_CY_COIL_RIGHT"},
        {kMainEev, {4, 1, 402}, "TXT_CY_SHELL_EEV1"},
        {kSubEev, {4, 1, 502}, "TXT_CY_SHELL_EEV2"},                              {kSubcoolerEev, {4, 1, 602}},
        {kSubcoolerIn, {5, 1, 802}},         {kSubcoolerOut, {5, 1, 902}},        {kLiquidPipe, {5, 1, 1002}},
        {kLoadEev, {4, 2, 102}, "TXT_CY_PLATE_EEV"},                              {kWaterIn, {5, 1, 1102}},
        {kWaterOut, {5, 1, 1202}},           {kHotGasValve, {3, 1, 302}},         {kReceiverInValve, {3, 2, 102}},
        {kReceiverOutValve, {3, 2, 202}},    {kCoilGasValve, {3, 2, 402}},        {kOilLevel, {3, 2, 502}},
    });
}

namespace
{
Bindings FirstOfPair()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kInjectionEev1, {4, 1, 602}},
        {kFan1, {4, 1, 302}},                {kCoil, {5, 1, 602}, "TXT_CY_COIL_LEFT"},
        {kSubcoolerEev, {4, 1, 502}},        {kSubcoolerIn, {5, 1, 702}},         {kSubcoolerOut, {5, 1, 802}},
        {kLiquidPipe, {5, 1, 902}},          {kLoadEev, {4, 1, 402}, "TXT_CY_SHELL_EEV1"},
        {kWaterIn, {5, 2, 1002}},            {kWaterOut, {5, 2, 1102}},           {kHotGasValve, {3, 1, 502}},
    };
}

Bindings SecondOfPair()
{
    return {
        {kHighPressure, {1, 1, 104, 1}},     {kLowPressure, {1, 1, 204, 1}},      {kInverter2, {4, 2, 102, 1}},
        {kDischarge2, {5, 2, 502}},          {kSuction, {5, 2, 202}},             {kInjectionEev2, {4, 2, 602}},
        {kFan1, {4, 2, 302}, "TXT_CY_FAN2"}, {kCoil, {5, 2, 602}, "TXT_CY_COIL_RIGHT"},
        {kSubcoolerEev, {4, 2, 502}},        {kSubcoolerIn, {5, 2, 702}},         {kSubcoolerOut, {5, 2, 802}},
        {kLiquidPipe, {5, 2, 902}},          {kLoadEev, {4, 2, 402}, "TXT_CY_SHELL_EEV2"},
        {kHotGasValve, {3, 2, 402}},
    };
}
} // namespace

Circuit QtcShell2()
{
    return Pair({IDB_CYQTCSHELL2_HEAT_BK, IDB_CYQTCSHELL2_HEAT_BK}, FirstOfPair() + Bindings{{kAir, {5, 1, 102}}},
                SecondOfPair());
}

Circuit QtcVanta2()
{
    return Pair({IDB_CYQTCVANTA2_COLD_BK, IDB_CYQTCVANTA2_HEAT_BK},
                FirstOfPair() + Bindings{{kReceiverInValve, {3, 2, 502}}, {kReceiverOutValve, {3, 2, 702}}},
                SecondOfPair() + Bindings{{kReceiverInValve, {3, 2, 602}}, {kReceiverOutValve, {3, 2, 802}}});
}

Circuit ScrewChiller()
{
    const Unit unit{.load = Load::Shell, .reversible = false, .accumulator = false, .separators = Fitted::Drawn};
    return Draw(IDB_CYSCREW_COLD_BK, IDB_CYSCREW_COLD_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 106}},         {kWaterIn, {5, 1, 102}},
        {kWaterOut, {5, 1, 202}},            {kOilLevel, {3, 1, 702}, "TXT_CY_OIL_STATE"},
    });
}

Circuit ScrewWChiller()
{
    const Unit unit{.source = Source::Water, .load = Load::Shell, .reversible = false, .accumulator = false,
                    .separators = Fitted::Drawn};
    return Draw(IDB_CYSCREWW_COLD_BK, IDB_CYSCREWW_COLD_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 106}},         {kWaterIn, {5, 1, 102}},
        {kWaterOut, {5, 1, 202}},            {kSourceIn, {5, 1, 302}, "TXT_CY_COND_WATER_IN"},
        {kSourceOut, {5, 1, 402}, "TXT_CY_COND_WATER_OUT"},
    });
}

Circuit TurboChiller()
{
    Circuit circuit{IDB_CYTURBO_COLD_BK, IDB_CYTURBO_COLD_BK};
    Plan plan(circuit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 106}},         {kDischarge1, {5, 1, 802}},
        {kSourceIn, {5, 1, 302}, "TXT_CY_HOT_WATER_IN"},                          {kWaterIn, {5, 1, 102}},
        {kSourceOut, {5, 1, 402}, "TXT_CY_HOT_WATER_OUT"},
        {kWaterOut, {5, 1, 202}},            {kCompressorOil1, {5, 1, 902}},      {kGuideVane, {4, 1, 302}},
        {kDiffuserVane, {4, 1, 402}},        {kHotGasOpening, {4, 1, 502}},       {kOilTankPressure, {1, 1, 204}},
        {kOilPumpPressure, {1, 1, 206}},     {kBearing, {5, 1, 1002}},            {kWindingR, {5, 2, 102}},
        {kWindingS, {5, 2, 202}},            {kWindingT, {5, 2, 302}},
    });
    // clang-format on
    constexpr Point kEvaporator{260, 474}, kCondenser{836, 474}, kExpansion{548, 560};
    constexpr Rect kImpeller = Around({548, 190}, 110, 96);
    constexpr int kTopY = 190, kBypassY = 404;
    plan.Pipe(kSuctionGas, {{kEvaporator.x, kEvaporator.y - 38}, {kEvaporator.x, kTopY}, {kImpeller.left, kTopY}});
    plan.Pipe(kDischarge, {{kImpeller.right, kTopY}, {kCondenser.x, kTopY}, {kCondenser.x, kCondenser.y - 38}});
    plan.Pipe(kLiquidLine, {{kCondenser.x, kCondenser.y + 38}, {kCondenser.x, kExpansion.y}, kExpansion});
    plan.Pipe(kLoadLiquid, {kExpansion, {kEvaporator.x, kExpansion.y}, {kEvaporator.x, kEvaporator.y + 38}});
    plan.Symbol(Kind::Eev, kExpansion);
    plan.Heading("TXT_CY_EXPANSION_VALVE", {kExpansion.x, kExpansion.y - 16}, Above);
    plan.Pipe(kDischarge.Thin(), {{kCondenser.x, kBypassY}, {kEvaporator.x, kBypassY}});
    plan.Eev(kHotGasOpening, {548, kBypassY}, kLevel, Below);
    plan.Eev(kGuideVane, {430, kTopY}, kLevel, Above);
    plan.Eev(kDiffuserVane, {690, kTopY}, kLevel, Above);
    plan.Sensor(kDischarge1, {790, kTopY}, Above);
    plan.Sensor(kLowPressure, {kEvaporator.x, 320}, Left);
    plan.Sensor(kHighPressure, {kCondenser.x, 320}, Right);
    TurboCompressor(plan, kImpeller);
    TurboShell(plan, IconKind::Evaporator, kEvaporator, -1, kWater, kWaterIn, kWaterOut);
    TurboShell(plan, IconKind::Condenser, kCondenser, 1, kCoolingWater, kSourceIn, kSourceOut);
    plan.Heading("TXT_CY_EVAPORATOR", {kEvaporator.x + 50, kEvaporator.y}, Right);
    plan.Heading("TXT_CY_CONDENSER", {kCondenser.x - 50, kCondenser.y}, Left);
    return circuit;
}
} // namespace Cycle
