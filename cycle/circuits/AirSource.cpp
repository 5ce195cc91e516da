#include "cycle/circuits/Circuits.h"
#include "cycle/circuits/Sections.h"
#include "res/Ids.h"

// The large air-source systems, generations 3 to 5. A Kadri is the same unit with heat recovery.
namespace Cycle
{
// clang-format off
namespace
{
constexpr Unit kHeatPump{.separators = Fitted::Live, .receiver = Fitted::Live};
constexpr Unit kRecovery{.recovery = true, .separators = Fitted::Live, .receiver = Fitted::Live};

Bindings Generation3()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kDischarge1, {5, 1, 502}},          {kFixedDischarge1, {5, 1, 602}},     {kFixedDischarge2, {5, 1, 702}},
        {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 302}},                {kFan2, {4, 1, 502}},
        {kAir, {5, 1, 102}},                 {kCoil, {5, 1, 802}},                {kCoilUpper, {5, 1, 902}},
        {kCoilLower, {5, 1, 1002}},          {kMainEev, {4, 1, 602}},             {kSubEev, {4, 1, 702}},
        {kSubcoolerEev, {4, 2, 102}},        {kSubcoolerOut, {5, 1, 1202}},       {kLiquidPipe, {5, 1, 1302}},
        {kOilReturnValve, {3, 1, 102}},      {kCoilUpperValve, {3, 2, 502}},      {kCoilLowerValve, {3, 2, 602}},
    };
}

Bindings Generation4()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kInverter2, {4, 1, 202, 1}},        {kDischarge1, {5, 1, 502}},          {kDischarge2, {5, 1, 602}},
        {kSuction, {5, 1, 202}},             {kInjectionEev1, {4, 2, 302}},       {kInjectionEev2, {4, 2, 402}},
        {kFan1, {4, 1, 402}},                {kFan2, {4, 1, 502}},                {kAir, {5, 1, 102}},
        {kCoil, {5, 1, 702}},                {kCoilUpper, {5, 1, 802}},           {kCoilLower, {5, 1, 902}},
        {kMainEev, {4, 1, 602}},             {kSubEev, {4, 1, 702}},              {kSubcoolerEev, {4, 2, 102}},
        {kSubcoolerOut, {5, 1, 1102}},       {kLiquidPipe, {5, 1, 1202}},         {kOilReturnValve, {3, 1, 102}},
        {kReceiverInValve, {3, 1, 502}},     {kReceiverOutValve, {3, 1, 602}},    {kInjectionValve, {3, 1, 702}},
        {kCoilUpperValve, {3, 1, 302}},      {kCoilLowerValve, {3, 1, 402}},      {kCoilGasValve, {3, 2, 102}},
    };
}

Bindings Generation5()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kInverter2, {4, 1, 202, 1}},        {kDischarge1, {5, 1, 502}},          {kDischarge2, {5, 1, 602}},
        {kSuction, {5, 1, 202}},             {kInjectionEev1, {4, 2, 502}},       {kFan1, {4, 1, 402}},
        {kFan2, {4, 1, 602}},                {kAir, {5, 1, 102}},                 {kCoil, {5, 1, 702}},
        {kCoilUpper, {5, 1, 802}},           {kMainEev, {4, 2, 102}},             {kSubEev, {4, 2, 202}},
        {kSubcoolerEev, {4, 2, 302}},        {kOilReturnValve, {3, 1, 102}},
    };
}

// All of generation 5 but the one without valves at its coil.
Bindings SplitCoil5()
{
    return Generation5() + Bindings{
        {kCoilLower, {5, 1, 902}},           {kSubcoolerIn, {5, 1, 1002}},        {kSubcoolerOut, {5, 1, 1102}},
        {kLiquidPipe, {5, 1, 1202}},         {kCoilUpperValve, {3, 2, 102}},      {kCoilLowerValve, {3, 2, 202}},
    };
}

// The lamps of units with one four-way valve; a second one moves them a row down.
Bindings Lamps5()
{
    return {
        {kEqualiserValve, {3, 1, 402}},      {kEqualiserValve, {3, 1, 402}},      {kReceiverInValve, {3, 1, 502}},
        {kReceiverOutValve, {3, 1, 602}},    {kInjectionValve, {3, 1, 702}},      {kCoilGasValve, {3, 1, 302}},
    };
}

Bindings LampsBehindSecondFourWay()
{
    return {
        {kEqualiserValve, {3, 1, 502}},      {kEqualiserValve, {3, 1, 502}},      {kReceiverInValve, {3, 1, 602}},
        {kReceiverOutValve, {3, 1, 702}},    {kInjectionValve, {3, 1, 802}},      {kCoilGasValve, {3, 1, 402}},
    };
}

Bindings Type53()
{
    return SplitCoil5() + Lamps5() + Bindings{
        {kInjectionEev2, {4, 2, 602}},       {kHumidity, {5, 1, 1902}},
    };
}

Bindings Type57()
{
    return SplitCoil5() + LampsBehindSecondFourWay() + Bindings{
        {kEconomiserEev, {4, 2, 402}, "TXT_CY_DVI_BYPASS_EEV"},
        {kHeatSink, {5, 1, 1702}, "TXT_CY_FAN_HEAT_SINK"},
    };
}
} // namespace

Circuit Vanta3()
{
    return Draw(IDB_CYVANTA3_COLD_BK, IDB_CYVANTA3_HEAT_BK, {.separators = Fitted::Drawn}, Generation3() + Bindings{
        {kFixed1, {3, 1, 702}},              {kFixed2, {3, 1, 802}},              {kHotGasValve, {3, 1, 302}},
    });
}

Circuit Kadri3()
{
    const Unit unit{.recovery = true, .separators = Fitted::Drawn};
    return Draw(IDB_CYKADRI3_COLD_BK, IDB_CYKADRI3_HEAT_BK, unit, Generation3() + Bindings{
        {kFixed1, {3, 1, 802}},              {kFixed2, {3, 1, 902}},              {kHotGasValve, {3, 1, 402}},
    });
}

Circuit Vanta4()
{
    return Draw(IDB_CYVANTA4_COLD_BK, IDB_CYVANTA4_HEAT_BK, kHeatPump, Generation4() + Bindings{
        {kOilEev, {4, 2, 202}},
    });
}

Circuit Kadri4()
{
    return Draw(IDB_CYKADRI4_COLD_BK, IDB_CYKADRI4_HEAT_BK, kRecovery, Generation4() + Bindings{
        {kOilEev, {4, 2, 202}},
    });
}

Circuit Vanta4Dvi()
{
    return Draw(IDB_CYVANTA4DVI_COLD_BK, IDB_CYVANTA4DVI_HEAT_BK, kHeatPump, Generation4() + Bindings{
        {kSubcoolerIn, {5, 1, 1002}},        {kEconomiserEev, {4, 2, 202}},       {kEconomiserIn, {5, 1, 1302}},
        {kEconomiserOut, {5, 1, 1402}},      {kEqualiserValve, {3, 2, 402}},
    });
}

Circuit Vanta5()
{
    return Draw(IDB_CYVANTA5_COLD_BK, IDB_CYVANTA5_HEAT_BK, kHeatPump, Type53());
}

Circuit Vanta5_34Hp()
{
    return Draw(IDB_CYVANTA5_34HP_COLD_BK, IDB_CYVANTA5_34HP_HEAT_BK, kHeatPump, Type53() + Bindings{
        {kCoil2, {5, 2, 1802}},              {kCoil2Upper, {5, 2, 1902}},         {kCoil2Lower, {5, 2, 2002}},
    });
}

Circuit Vanta5A()
{
    return Draw(IDB_CYVANTA5A_COLD_BK, IDB_CYVANTA5A_HEAT_BK, kHeatPump, Generation5() + Bindings{
        {kInjectionEev2, {4, 2, 602}},       {kSubcoolerIn, {5, 1, 902}},         {kSubcoolerOut, {5, 1, 1002}},
        {kEconomiserEev, {4, 2, 402}},       {kEconomiserIn, {5, 1, 1202}},       {kEconomiserOut, {5, 1, 1302}},
        {kLiquidPipe, {5, 1, 1102}},         {kNoise, {5, 1, 1902}},              {kEqualiserValve, {3, 1, 402}},
        {kEqualiserValve, {3, 1, 402}},      {kReceiverInValve, {3, 1, 502}},     {kReceiverOutValve, {3, 1, 602}},
        {kInjectionValve, {3, 1, 702}},
    });
}

Circuit Vanta5H()
{
    const Unit unit{.separators = Fitted::Live, .receiver = Fitted::Live, .economiser = "TXT_CY_LB"};
    return Draw(IDB_CYVANTA5H_COLD_BK, IDB_CYVANTA5H_HEAT_BK, unit, SplitCoil5() + Lamps5() + Bindings{
        {kInjectionEev2, {4, 2, 602}},       {kHumidity, {5, 1, 1802}},
        {kEconomiserEev, {4, 2, 402}, "TXT_CY_BYPASS_EEV"},
        {kEconomiserOut, {5, 1, 1302}, "TXT_CY_BYPASS_OUT"},
    });
}

Circuit Kadri5()
{
    const Bindings shared = SplitCoil5() + LampsBehindSecondFourWay();
    return Draw(IDB_CYKADRI5_COLD_BK, IDB_CYKADRI5_HEAT_BK, kRecovery, shared + Bindings{
        {kInjectionEev2, {4, 2, 602}},       {kHumidity, {5, 1, 1902}},           {kEconomiserEev, {4, 2, 402}},
        {kEconomiserIn, {5, 1, 1302}},       {kEconomiserOut, {5, 1, 1402}},
    });
}

Circuit Vanta5Ar()
{
    return Draw(IDB_CYKESTO_COLD_HP, IDB_CYKESTO_HEAT_HP, kHeatPump, Type57());
}

Circuit Kadri5Ar()
{
    return Draw(IDB_CYKESTO_COLD_HR, IDB_CYKESTO_HEAT_HR, kRecovery, Type57());
}
// clang-format on
} // namespace Cycle
