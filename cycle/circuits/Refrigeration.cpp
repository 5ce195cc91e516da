#include "cycle/circuits/Circuits.h"
#include "cycle/circuits/Sections.h"
#include "res/Ids.h"

// Condensing units, coolers, and the combinations of heat pump and cooler.
namespace Cycle
{
// clang-format off
namespace
{
Bindings SmallCondensingUnit()
{
    return {
        {kLowPressure, {1, 1, 204}},         {kRunTime, {4, 1, 502}},             {kDischarge1, {5, 1, 502}},
        {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 402}},                {kAir, {5, 1, 102}},
        {kCoil, {5, 1, 602}},                {kSubcoolerIn, {5, 1, 702}, "TXT_CY_INJECTION_IN"},
        {kSubcoolerOut, {5, 1, 802}, "TXT_CY_INJECTION_OUT"},                     {kHotGasValve, {3, 1, 302}},
    };
}

// Of both sides of a combination.
Bindings Combination()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 302}},
        {kAir, {5, 1, 102}},                 {kCoil, {5, 1, 702}},                {kHotGasValve, {3, 1, 202}},
    };
}

Bindings SlimCombination()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 302}},
        {kFan2, {4, 1, 502}},                {kAir, {5, 1, 102}},                 {kCoil, {5, 1, 602}},
        {kHotGasValve, {3, 1, 202}},
    };
}

Bindings Refrigeration5()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 402}},
        {kFan2, {4, 1, 502}},                {kAir, {5, 1, 102}},                 {kSubcoolerIn, {5, 1, 1002}},
        {kSubcoolerOut, {5, 1, 1102}},       {kEconomiserEev, {4, 1, 602}, "TXT_CY_INTERCOOLER_EEV"},
        {kEconomiserIn, {5, 1, 802}, "TXT_CY_INTERCOOLER_IN"},
        {kEconomiserOut, {5, 1, 902}, "TXT_CY_INTERCOOLER_OUT"},                  {kOilReturnValve, {3, 1, 102}},
    };
}

constexpr const char *kIntercooler = "TXT_CY_INTERCOOLER", *kInjectionExchanger = "TXT_CY_INJECTION_EXCHANGER";
constexpr Unit kRefrigeration5{.reversible = false, .separators = Fitted::Live, .receiver = Fitted::Live,
                               .injects = true, .economiser = kIntercooler};
// clang-format on

// Liquid into the suction line cools the compressor.
void LiquidBypass(Plan& plan)
{
    constexpr int kTapX = 476, kDownX = 284, kY = 428;
    constexpr Point kValve{200, kY};
    plan.Pipe(kLiquidBranch, {{kTapX, kLiquidY}, {kTapX, 250}, {kDownX, 250}, {kDownX, kY}, kValve});
    plan.Pipe(Always(Flow::Wet).Thin(), {kValve, {kSuctionX, kY}});
    plan.Eev(kLowerBypassEev, kValve, kLevel, Side::Above);
}

// The first compressor feeds the second through the line of middle pressure, which the intercooler and a liquid bypass
// cool. For one stage a valve leads past the second compressor.
void TwoStages(Plan& plan)
{
    constexpr int kLowX = 400, kHighX = 640, kMidY = 346, kHighY = 314;
    constexpr Run kMiddle = Always(Flow::Injection);
    const Point low = Compressor(plan, kRefrigeration5, kFirstInverter, kLowX, kMiddle);
    const Point high = Compressor(plan, kRefrigeration5, kSecondInverter, kHighX);
    plan.Pipe(kMiddle, {low,
                        {low.x, kMidY},
                        {kEconomiserX, kMidY},
                        {kEconomiserX, kSuctionY},
                        {kHighX, kSuctionY},
                        {kHighX, kCompressorBottom}});
    plan.Sensor(kMidPressure, {kEconomiserX, 530}, Side::Left, 9);
    plan.Pipe(kDischarge,
              {high, {high.x, kHighY}, {kRiserX + 50, kHighY}, {kRiserX + 50, kHeaderY}, {kRiserX, kHeaderY}});
    plan.Pipe(kInjection, {{low.x, kMidY}, {340, kMidY}, {340, kHighY}});
    plan.Lamp(kStageValve, {384, kMidY}, kLevel, Side::Below);

    const Point cooled = SideStream(plan, kEconomiser, kIntercooler, kEconomiserX, kInjection);
    plan.Pipe(kInjection, {cooled, {kEconomiserX, kMidY}});
    constexpr Point kValve{734, 562};
    plan.Pipe(kLiquidBranch, {{638, kLiquidY}, {638, 256}, {kValve.x, 256}, kValve});
    plan.Pipe(Always(Flow::Wet).Thin(), {kValve, {kValve.x, kSuctionY}, {kHighX, kSuctionY}});
    plan.Eev(kUpperBypassEev, kValve, kUpright, Side::Left);
    OilBalance(plan, kLowX);
    SuctionLine(plan, kRefrigeration5, {kLowX});
}
} // namespace

// clang-format off
Circuit VantaCdu()
{
    const Unit unit{.reversible = false, .injects = true};
    return Draw(IDB_CYVANTACDU_COLD_BK, IDB_CYVANTACDU_COLD_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 302}},
        {kFan2, {4, 1, 502}},                {kAir, {5, 1, 102}},                 {kCoil, {5, 1, 602}},
        {kSubcoolerEev, {4, 2, 102}},        {kSubcoolerOut, {5, 1, 702}},        {kLiquidPipe, {5, 1, 802}},
        {kHotGasValve, {3, 1, 202}},         {kInjectionValve, {3, 1, 302}, "TXT_CY_MID_VALVE"},
    });
}

Circuit Cdu2()
{
    const Unit unit{.reversible = false, .receiver = Fitted::Live, .injects = true, .subcooler = kInjectionExchanger};
    return Draw(IDB_CYCDU2_BK, IDB_CYCDU2_BK, unit, SmallCondensingUnit());
}

Circuit CduR()
{
    const Unit unit{.reversible = false, .separators = Fitted::Live, .receiver = Fitted::Live, .injects = true,
                    .subcooler = kInjectionExchanger};
    return Draw(IDB_CYCDU_FRZ_BK, IDB_CYCDU_FRZ_BK, unit, SmallCondensingUnit());
}

Circuit Cooler()
{
    Circuit circuit{IDB_CYCOOLER1_COLD_BK, IDB_CYCOOLER1_COLD_BK};
    Plan plan(circuit, {
        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},           {kDischarge1, {5, 1, 502}},
        {kFan1, {4, 1, 402}},                {kAir, {5, 1, 102}},                 {kCoil, {5, 1, 602}},
        {kHotGasValve, {3, 1, 302}},
    });
    OutdoorUnit(plan, {.reversible = false, .accumulator = false});
    IndoorUnits(plan, false, {.in = nullptr});
    return circuit;
}

Circuit Jorin()
{
    const Unit unit{.separators = Fitted::Live};
    return Draw(IDB_CYJORIN_COLD_BK, IDB_CYJORIN_HEAT_BK, unit, Combination() + Bindings{
        {kMainEev, {4, 1, 402}},             {kSubcoolerEev, {4, 1, 602}},        {kSubcoolerOut, {5, 1, 1002}},
        {kLiquidPipe, {5, 1, 1102}},
    });
}

Circuit JorinCooler()
{
    const Unit unit{.reversible = false, .accumulator = false, .separators = Fitted::Live,
                    .receiver = Fitted::Live, .economiser = kIntercooler};
    return Draw(IDB_CYCOOLER_COLD_BK, IDB_CYCOOLER_COLD_BK, unit, Combination() + Bindings{
        {kFixed1, {3, 1, 402}},              {kFixedDischarge1, {5, 1, 602}},
        {kEconomiserEev, {4, 1, 502}, "TXT_CY_INTERCOOLER_EEV"},
        {kEconomiserIn, {5, 1, 802}, "TXT_CY_INTERCOOLER_IN"},
        {kEconomiserOut, {5, 1, 902}, "TXT_CY_INTERCOOLER_OUT"},                  {kCheckValve, {3, 1, 502}},
    });
}

Circuit SlimJorin()
{
    const Unit unit{};
    return Draw(IDB_CYSLIMJORIN_COLD_BK, IDB_CYSLIMJORIN_HEAT_BK, unit, SlimCombination() + Bindings{
        {kMainEev, {4, 1, 602}},             {kLiquidPipe, {5, 1, 702}},
    });
}

Circuit SlimJorinCooler()
{
    const Unit unit{.reversible = false, .injects = true, .economiser = kIntercooler};
    return Draw(IDB_CYSLIMCOOLER_COLD_BK, IDB_CYSLIMCOOLER_COLD_BK, unit, SlimCombination() + Bindings{
        {kEconomiserEev, {4, 1, 702}, "TXT_CY_INTERCOOLER_EEV"},
        {kEconomiserIn, {5, 1, 902}, "TXT_CY_INTERCOOLER_IN"},
        {kEconomiserOut, {5, 1, 802}, "TXT_CY_INTERCOOLER_OUT"},
        {kInjectionValve, {3, 1, 302}, "TXT_CY_MID_VALVE"},
    });
}

Circuit VantaJorinR()
{
    Circuit circuit{IDB_CYVANTAJORINR_COLD_BK, IDB_CYVANTAJORINR_COLD_BK};
    Plan plan(circuit, Refrigeration5() + Bindings{
        {kLowerBypassEev, {4, 2, 202}, "TXT_CY_LIQUID_INJECTION"},
        {kInjectionValve, {3, 1, 602}, "TXT_CY_MID_VALVE"},
    });
    DrawUnit(plan, kRefrigeration5);
    LiquidBypass(plan);
    return circuit;
}

Circuit VantaJorin()
{
    Circuit circuit{IDB_CYVANTAJORIN_COLD_BK, IDB_CYVANTAJORIN_COLD_BK};
    Plan plan(circuit, Refrigeration5() + Bindings{
        {kMidPressure, {1, 1, 406}},         {kInverter2, {4, 1, 202, 1}},        {kDischarge2, {5, 1, 602}},
        {kOilEev, {4, 2, 202}},              {kHotGasEev, {4, 2, 502}},           {kLowerBypassEev, {4, 2, 402}},
        {kUpperBypassEev, {4, 2, 302}},      {kCoil, {5, 1, 702}},                {kSubcoolerEev, {4, 2, 102}},
        {kStageValve, {3, 1, 602}},
    });
    FourWayValve(plan, kRefrigeration5, kLoadX);
    plan.Pipe(kLiquidLine, {{SourceSide(plan, kRefrigeration5, false), kLiquidY}, {kLoadX, kLiquidY}});
    Surroundings(plan);
    Receiver(plan, Fitted::Live, 420);
    const Point subcooled = SideStream(plan, kSubcooler, "TXT_CY_SUBCOOLER", kSubcoolerX, kSuctionGas);
    plan.Pipe(kSuctionGas.Thin(), {subcooled, {kSubcoolerX, kGasY}});
    TwoStages(plan);
    HotGasBypass(plan);
    LiquidBypass(plan);
    IndoorUnits(plan, false);
    return circuit;
}
// clang-format on
} // namespace Cycle
