#include "cycle/circuits/Circuits.h"
#include "cycle/circuits/Sections.h"
#include "res/Ids.h"

// Units with one load: packages, single splits, and heat pumps for water.
namespace Cycle
{
// clang-format off
namespace
{
constexpr const char *kMain = "TXT_CY_MAIN_EEV", *kPipeIn = "TXT_CY_IDU_PIPE_IN", *kPipeOut = "TXT_CY_IDU_PIPE_OUT";

// These units have one pressure sensor, on the gas line: it reads low pressure in cooling and high in heating.
Bindings GasLinePressure()
{
    return {{kLowPressure, {1, 1, 204}, nullptr, Owner::Odu, Shown::Cooling},
            {kHighPressure, {1, 1, 104}, nullptr, Owner::Odu, Shown::Heating}};
}

void GasLineSensor(Plan& plan)
{
    for (const Spot* spot : {&kLowPressure, &kHighPressure})
        plan.Sensor(*spot, {420, kGasY}, Side::Above);
}

Bindings Package()
{
    return {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 302}},
        {kFan2, {4, 1, 502}},                {kAir, {5, 1, 102}},
        {kLoadEev, {4, 1, 602}, kMain},
    };
}

Bindings CoolingPackage()
{
    return Package() + Bindings{{kLoadEev2, {4, 1, 702}}, {kLoadInlet, {5, 1, 602}}, {kLoadOutlet, {5, 1, 702}}};
}

Bindings HeatPumpPackage()
{
    return Package() + Bindings{
        {kCoil, {5, 1, 602}},                {kOilLevel, {3, 1, 402}},            {kHumidity, {5, 1, 2002}},
        {kLoadInlet, {5, 1, 702}, kPipeIn},  {kLoadOutlet, {5, 1, 802}, kPipeOut},
        {kIndoorFan, {4, 2, 702}},
    };
}

// The second unit of a package has the second sub-section and the second value of the summary. The humidity is shared.
Bindings OfSecondUnit(Bindings bindings)
{
    for (Binding& binding : bindings) {
        if (binding.key.section == 1)
            binding.key.valueIndex = 1;
        else if (&binding.spot != &kHumidity)
            binding.key.subSection = 2;
    }
    return bindings;
}

constexpr Unit kCoolingPackage{.load = Load::Coil, .reversible = false, .bar = Bar::None, .iduLines = 2};
constexpr Unit kHeatPumpPackage{.load = Load::Coil, .bar = Bar::None, .iduLines = 2};

// What the rows of the hydraulic unit mean is not known, so they stand in a list under their numbers and not on a pipe.
constexpr Spot kHydraulicValue{"TXT_CY_HYDRAULIC_UNIT", Gauge::Plain};
constexpr Spot kHydraulicState{"TXT_CY_HYDRAULIC_UNIT", Gauge::OnOff};
constexpr struct {
    const Spot& spot;
    int row;
    Shown shown = Shown::Always;
} kHydraulicRows[] = {
    {kHydraulicValue, 8},  {kHydraulicValue, 9},  {kHydraulicValue, 11, Shown::Heating}, {kHydraulicValue, 20},
    {kHydraulicValue, 25, Shown::Heating}, {kHydraulicValue, 27}, {kHydraulicValue, 28}, {kHydraulicValue, 29},
    {kHydraulicValue, 30},
    {kHydraulicState, 35}, {kHydraulicState, 36}, {kHydraulicState, 37}, {kHydraulicState, 38, Shown::Heating},
    {kHydraulicState, 40}, {kHydraulicState, 42, Shown::Heating}, {kHydraulicState, 43, Shown::Heating},
    {kHydraulicState, 44, Shown::Heating}, {kHydraulicState, 45, Shown::Heating}, {kHydraulicState, 46},
    {kHydraulicState, 47, Shown::Heating}, {kHydraulicState, 48}, {kHydraulicState, 49}, {kHydraulicState, 50},
};

void HydraulicList(Circuit& circuit)
{
    constexpr Rect kPanel{754, 496, 1092, 592};
    circuit.parts.push_back({Kind::Casing, kPanel});
    circuit.notes.push_back({"TXT_CY_HYDRAULIC_UNIT", {kPanel.left + 8, kPanel.top + 11}, Side::Right, true});
    int values = 0, states = 0;
    for (const auto& [spot, row, shown] : kHydraulicRows) {
        const Binding binding{spot, {1, 1, 100 * row + 2}, nullptr, Owner::IduPage, shown};
        const bool state = &spot == &kHydraulicState;
        const int n = state ? states++ : values++;
        const Point at = state ? Point{kPanel.left + 19 + 23 * n, kPanel.bottom - 12}
                               : Point{kPanel.left + 42 + 66 * (n % 5), kPanel.top + 30 + 20 * (n / 5)};
        circuit.bindings.push_back(binding);
        if (state)
            circuit.lamps.push_back({binding, at});
        else
            circuit.readings.push_back({binding, Around(at, 46, 17), {}, true});
        circuit.notes.push_back({.at = state ? Point{at.x, at.y - 8} : Point{at.x - 25, at.y},
                                 .side = state ? Side::Above : Side::Left, .shown = shown, .number = row});
    }
}
} // namespace

Circuit Unitary()
{
    const Unit unit{.load = Load::Coil, .reversible = false, .iduLines = 2};
    return Draw(IDB_CYUNITARY_COLD_BK, IDB_CYUNITARY_COLD_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 102, 1}},
        {kFixed1, {3, 1, 202}},              {kDischarge1, {5, 1, 502}},          {kFixedDischarge1, {5, 1, 602}},
        {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 302}},                {kFan2, {4, 1, 502}},
        {kAir, {5, 1, 102}},                 {kSubcoolerOut, {5, 1, 702}},        {kLiquidPipe, {5, 1, 802}},
        {kLoadEev, {4, 1, 602}, "TXT_CY_MAIN_EEV"},                               {kLoadEev2, {4, 1, 702}},
        {kHotGasValve, {3, 1, 102}},
    });
}

Circuit UnitaryS()
{
    const Unit unit{.load = Load::Coil, .reversible = false, .iduLines = 2};
    return Draw(IDB_CYUNITARYS_COLD_BK, IDB_CYUNITARYS_COLD_BK, unit, {
        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},           {kDischarge1, {5, 1, 402}},
        {kDischargeSuperheat, {5, 1, 702}},  {kFan1, {4, 1, 402}},                {kAir, {5, 1, 102}},
        {kCoil, {5, 1, 502}},                {kLoadEev, {4, 1, 702}, "TXT_CY_MAIN_EEV"},
        {kHeatSink, {5, 1, 602}},
    });
}

Circuit Viz2()
{
    return Draw(IDB_CYSPK2_COLD_BK, IDB_CYSPK2_COLD_BK, kCoolingPackage, CoolingPackage());
}

Circuit Viz2Second()
{
    return Draw(IDB_CYSPK2_COLD_BK, IDB_CYSPK2_COLD_BK, kCoolingPackage, OfSecondUnit(CoolingPackage()));
}

Circuit Viz2HeatPump()
{
    return Draw(IDB_CYSPKH1_COLD, IDB_CYSPKH1_HEAT, kHeatPumpPackage, HeatPumpPackage());
}

Circuit Viz2HeatPumpSecond()
{
    return Draw(IDB_CYSPKH1_COLD, IDB_CYSPKH1_HEAT, kHeatPumpPackage, OfSecondUnit(HeatPumpPackage()));
}

Circuit SingleP()
{
    Circuit circuit{IDB_CYSINGLE_COLD_BK, IDB_CYSINGLE_HEAT_BK};
    Plan plan(circuit, GasLinePressure() + Bindings{
        {kInverter1, {4, 1, 202}},           {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},
        {kFan1, {4, 1, 402}},                {kFan2, {4, 1, 602}},                {kAir, {5, 1, 102}},
        {kCoil, {5, 1, 602}},                {kCoilOut, {5, 1, 702}},             {kMainEev, {4, 1, 702}},
        {kFourWayValve, {3, 1, 302}},        {kIduColumn14, {2, 1, 114}},
    });
    GasLineSensor(plan);
    DrawUnit(plan, {});
    return circuit;
}

Circuit SingleT()
{
    Circuit circuit{IDB_CYSINGLE_COLD_BK, IDB_CYSINGLE_HEAT_BK};
    Plan plan(circuit, {
        {kInverter1, {4, 1, 202}},           {kDischarge1, {5, 1, 302}},          {kSuction, {5, 1, 202}},
        {kFan1, {4, 1, 402}},                {kFan2, {4, 1, 602}},                {kAir, {5, 1, 102}},
        {kCoil, {5, 1, 402}},                {kCoilOut, {5, 1, 502}},             {kMainEev, {4, 1, 702}},
        {kFourWayValve, {3, 1, 302}},
    });
    OutdoorUnit(plan, {});
    IndoorUnits(plan, false, {.out = &kIduColumn9, .outColumn = 9});
    return circuit;
}

Circuit PixoAwhp()
{
    const Unit unit{.load = Load::Plates, .separators = Fitted::Live, .iduLines = 2};
    return Draw(IDB_CYPIXOAWHP_COLD_BK, IDB_CYPIXOAWHP_HEAT_BK, unit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},         {kInverter1, {4, 1, 202}},
        {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 402}},
        {kFan2, {4, 1, 602}},                {kCoil, {5, 1, 602}},                {kMainEev, {4, 1, 702}},
        {kSubcoolerEev, {4, 2, 102}},        {kSubcoolerOut, {5, 1, 702}},        {kLiquidPipe, {5, 1, 802}},
        {kHotGasValve, {3, 1, 202}},
        {kLoadInlet, {2, 1, 107}, kPipeIn, Owner::Idu}, {kLoadOutlet, {2, 1, 108}, kPipeOut, Owner::Idu},
    });
}

Circuit SingleAwhp()
{
    Circuit circuit{IDB_CYSINGLEAWHP_COLD1_BK, IDB_CYSINGLEAWHP_HEAT1_BK};
    Plan plan(circuit, GasLinePressure() + Bindings{
        {kInverter1, {4, 1, 202}},           {kDischarge1, {5, 1, 502}},          {kSuction, {5, 1, 202}},
        {kFan1, {4, 1, 402}},                {kFan2, {4, 1, 602}},                {kCoil, {5, 1, 602}},
        {kSubcoolerEev, {4, 2, 302}, "TXT_CY_INJECTION_EEV1"},
        {kSubcoolerIn, {5, 1, 1002}, "TXT_CY_INNER_IN"},
        {kSubcoolerOut, {5, 1, 1102}, "TXT_CY_INNER_OUT"},
        {kLoadEev, {4, 2, 202}, "TXT_CY_SUB_EEV"},
        {kMainEev, {2, 1, 105}, "TXT_CY_IDU_EEV", Owner::Idu},
        {kLoadInlet, {2, 1, 107}, kPipeIn, Owner::Idu}, {kLoadOutlet, {2, 1, 108}, kPipeOut, Owner::Idu},
    });
    GasLineSensor(plan);
    DrawUnit(plan, {.load = Load::Plates, .injects = true, .subcooler = "TXT_CY_INNER_EXCHANGER"});
    HydraulicList(circuit);
    return circuit;
}

Circuit SystemBoiler()
{
    Circuit circuit{IDB_CYSYSTEMBOILER_COLD_BK, IDB_CYSYSTEMBOILER_HEAT_BK};
    Plan plan(circuit, {
        {kHighPressure, {1, 1, 104}},        {kLowPressure, {1, 1, 204}},
        {kInverter1, {4, 1, 102}, "TXT_CY_INVERTER_TARGET"},                      {kDischarge1, {5, 1, 502}},
        {kSuction, {5, 1, 202}},             {kFan1, {4, 1, 302}},                {kFan2, {4, 1, 502}},
        {kCoil, {5, 1, 602}},                {kMainEev, {4, 2, 102}},             {kSubcoolerEev, {4, 2, 202}},
        {kHotGasValve, {3, 1, 202}},
    });
    DrawUnit(plan, {.load = Load::Plates, .separators = Fitted::Live, .bar = Bar::Stands});
    DarkField(plan, {1024, 110}, IduLine::Air, 1); // the rooms of its two units
    return circuit;
}
// clang-format on
} // namespace Cycle
