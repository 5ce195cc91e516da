#include "cycle/circuits/Circuits.h"
#include "cycle/circuits/Sections.h"
#include "res/Ids.h"

// Small air-source systems with one compressor for several indoor units.
namespace Cycle
{
// clang-format off
namespace
{
constexpr Unit kCompact{.separators = Fitted::Live, .bar = Bar::Stands};

Bindings Compact()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 402}},
        {kFan2, {4, 1, 602}},                {kCoil, {5, 1, 602}},                {kMainEev, {4, 1, 702}},
        {kSubcoolerEev, {4, 2, 102}},        {kHotGasValve, {3, 1, 202}},
    };
}
} // namespace

Circuit Pixo()
{
    return Draw(IDB_CYPIXO_COLD_BK, IDB_CYPIXO_HEAT_BK, kCompact, Compact() + Bindings{
        {kLiquidPipe, {5, 1, 802}},          {kHeatSink, {5, 1, 902}},
    });
}

Circuit Pixo4()
{
    return Draw(IDB_CYPIXO_COLD_BK, IDB_CYPIXO_HEAT_BK, kCompact, Compact() + Bindings{
        {kSubcoolerOut, {5, 1, 802}},        {kLiquidPipe, {5, 1, 902}},
    });
}

Circuit Shs()
{
    return Draw(IDB_CYSHS_COLD_BK, IDB_CYSHS_HEAT_BK, kCompact, Compact() + Bindings{
        {kSubcoolerIn, {5, 1, 702}},         {kSubcoolerOut, {5, 1, 802}},
    });
}

Circuit SKadri()
{
    const Unit unit{.recovery = true, .separators = Fitted::Live, .bar = Bar::Stands};
    return Draw(IDB_CYSKADRI_COLD_BK, IDB_CYSKADRI_HEAT_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 402}},
        {kFan2, {4, 1, 602}},                {kAir, {5, 1, 102}},                 {kHumidity, {5, 1, 1102}},
        {kCoil, {5, 1, 602}},                {kMainEev, {4, 1, 702}},             {kSubcoolerEev, {4, 2, 102}},
        {kSubcoolerOut, {5, 1, 702}},        {kLiquidPipe, {5, 1, 802}},
    });
}

Circuit Orbel3()
{
    const Unit unit{.reversible = false, .separators = Fitted::Live, .bar = Bar::Stands};
    return Draw(IDB_CYORBEL3_COLD_BK, IDB_CYORBEL3_COLD_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 402}},
        {kAir, {5, 1, 102}},                 {kSubcoolerEev, {4, 1, 602}},        {kSubcoolerOut, {5, 1, 602}},
        {kLiquidPipe, {5, 1, 702}},          {kHotGasValve, {3, 1, 202}},
    });
}

Circuit Orbel4()
{
    const Unit unit{};
    return Draw(IDB_CYORBEL4_COLD_BK, IDB_CYORBEL4_HEAT_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 402}},
        {kCoil, {5, 1, 602}},                {kMainEev, {4, 1, 502}},             {kSubcoolerEev, {4, 1, 602}},
        {kSubcoolerOut, {5, 1, 702}},        {kLiquidPipe, {5, 1, 802}},          {kHotGasValve, {3, 1, 202}},
    });
}

Circuit Aeris2()
{
    const Unit unit{.reversible = false, .bar = Bar::Stands};
    return Draw(IDB_CYAERIS2_COLD_BK, IDB_CYAERIS2_COLD_BK, unit, {
        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},           {kDischarge1, {5, 1, 502}},
        {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 402}},                {kFan2, {4, 1, 602}},
        {kAir, {5, 1, 102}},                 {kCoil, {5, 1, 602}},                {kMainEev, {4, 1, 702}},
        {kSubcoolerEev, {4, 2, 102}},        {kSubcoolerOut, {5, 1, 802}},        {kLiquidPipe, {5, 1, 902}},
        {kThermo, {3, 1, 202}},
    });
}

Circuit AerisModule()
{
    const Unit unit{.separators = Fitted::Live, .bar = Bar::Stands};
    return Draw(IDB_CY_AERIS_M_COLD_BK, IDB_CY_AERIS_M_HEAT_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}, "TXT_CY_COIL_SUCTION"},
        {kAccumulatorSuction, {5, 1, 1102}}, {kFan1, {4, 1, 402}},                {kFan2, {4, 1, 602}},
        {kCoil, {5, 1, 602}},                {kMainEev, {4, 1, 702}},             {kSubcoolerEev, {4, 2, 102}},
        {kSubcoolerOut, {5, 1, 702}},        {kLiquidPipe, {5, 1, 802}},
    });
}

// clang-format on
} // namespace Cycle
