#include "cycle/circuits/Circuits.h"
#include "cycle/circuits/Sections.h"
#include "res/Ids.h"

// Systems that take their heat from water and give it to water.
namespace Cycle
{
// clang-format off
namespace
{
Bindings Generation2()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},
        {kFixed1, {3, 1, 902}},              {kDischarge1, {5, 1, 502}},          {kFixedDischarge1, {5, 1, 602}},
        {kSuction, {5, 1, 202}},             {kAir, {5, 1, 102}},                 {kCoil, {5, 1, 702}},
        {kSourceOut, {5, 1, 802}},           {kMainEev, {4, 1, 302}},             {kSubEev, {4, 1, 402}},
        {kSubcoolerEev, {4, 1, 502}},        {kSubcoolerIn, {5, 1, 902}},         {kSubcoolerOut, {5, 1, 1002}},
        {kLiquidPipe, {5, 1, 1102}},         {kHotGasValve, {3, 1, 302}},         {kOilReturnValve, {3, 1, 102}},
        {kInverterInjectionValve, {3, 1, 602}},                                   {kFixedInjectionValve, {3, 1, 702}},
    };
}

Bindings Generation4()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kAir, {5, 1, 102}},
        {kSourceOut, {5, 1, 802}},           {kMainEev, {4, 1, 302}},             {kSubcoolerEev, {4, 1, 402}},
        {kSubcoolerOut, {5, 1, 702}},        {kLiquidPipe, {5, 1, 602}},          {kHotGasValve, {3, 1, 202}},
    };
}
} // namespace

Circuit Nerit2()
{
    const Unit unit{.source = Source::Water, .separators = Fitted::Live, .receiver = Fitted::Live};
    return Draw(IDB_CYNERIT2_COLD_BK, IDB_CYNERIT2_HEAT_BK, unit, Generation2());
}

Circuit Nerit2Kadri()
{
    const Unit unit{.source = Source::Water, .recovery = true, .separators = Fitted::Live, .receiver = Fitted::Live};
    return Draw(IDB_CYNERIT2KADRI_COLD_BK, IDB_CYNERIT2KADRI_HEAT_BK, unit, Generation2());
}

Circuit Nerit4()
{
    const Unit unit{.source = Source::Water, .separators = Fitted::Live};
    return Draw(IDB_CYNERIT4_COLD_BK, IDB_CYNERIT4_HEAT_BK, unit, Generation4());
}

Circuit Nerit4Kadri()
{
    const Unit unit{.source = Source::Water, .recovery = true, .separators = Fitted::Live};
    return Draw(IDB_CYNERIT4KADRI_COLD_BK, IDB_CYNERIT4KADRI_HEAT_BK, unit, Generation4() + Bindings{
        {kCheckValve, {3, 1, 802}},
    });
}

Circuit Nerit4A()
{
    const Unit unit{.source = Source::Water, .separators = Fitted::Live, .receiver = Fitted::Live};
    return Draw(IDB_CYNERIT4A_COLD_BK, IDB_CYNERIT4A_HEAT_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kInverter2, {4, 1, 202, 1}},        {kDischarge1, {5, 1, 502}},          {kDischarge2, {5, 1, 602}},
        {kSuction, {5, 1, 202}},             {kInjectionEev1, {4, 1, 602}},       {kInjectionEev2, {4, 1, 702}},
        {kAir, {5, 1, 102}},                 {kSourceIn, {5, 1, 1002}},           {kSourceOut, {5, 1, 1102}},
        {kMainEev, {4, 1, 302}},             {kSubEev, {4, 1, 402}},              {kSubcoolerEev, {4, 1, 502}},
        {kSubcoolerIn, {5, 1, 802}},         {kSubcoolerOut, {5, 1, 902}},        {kLiquidPipe, {5, 1, 702}},
        {kHotGasValve, {3, 1, 402}},         {kOilReturnValve, {3, 1, 102}},      {kEqualiserValve, {3, 2, 402}},
        {kEqualiserValve, {3, 2, 402}},      {kInjectionValve, {3, 2, 302}},
    });
}

Circuit NeritPixo()
{
    const Unit unit{.source = Source::Water};
    return Draw(IDB_CYNERITPIXO_COLD_BK, IDB_CYNERITPIXO_HEAT_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kAir, {5, 1, 102}},
        {kCoil, {5, 1, 602}},                {kSourceOut, {5, 1, 702}},           {kMainEev, {4, 1, 302}},
        {kLiquidPipe, {5, 1, 802}},          {kHeatSinkFan, {3, 1, 302}},
    });
}

// clang-format on
} // namespace Cycle
