#include "cycle/Diagrams.h"

#include "cycle/CircuitPainter.h"
#include "cycle/circuits/Circuits.h"
#include "proto/ModelTable.h"
#include "res/Pictures.h"

namespace Cycle
{
namespace
{
Circuit NoCircuit()
{
    return {IDB_CYNULL_COLD_BK, IDB_CYNULL_COLD_BK};
}

bool PaintBackground(Canvas& canvas, int number, Size)
{
    if (number == IDB_CYNULL_COLD_BK)
        return false;
    for (const DiagramModel& model : AllDiagrams())
        for (const auto describe : {model.circuit, model.second}) {
            const Circuit circuit = describe ? describe() : NoCircuit();
            if (number == circuit.coolingPicture || number == circuit.heatingPicture) {
                PaintCircuit(canvas, circuit, number != circuit.coolingPicture, DisplayUnits::Chosen());
                return true;
            }
        }
    return false;
}
} // namespace

std::span<const DiagramModel> AllDiagrams()
{
    // clang-format off
    static const DiagramModel kDiagrams[] = {
        {"CCvVanta2",        {0, 1},   Vanta3},
        {"CCvVanta3",        {22},     Vanta3},
        {"CCvVanta4",        {23},     Vanta4},
        {"CCvVanta4DVI",     {30},     Vanta4Dvi},
        {"CCvVanta5",        {53},     Vanta5},
        {"CCvVanta5A",       {54},     Vanta5A},
        {"CCvVanta5H",       {56},     Vanta5H},
        {"CCvVanta5_34HP",   {71},     Vanta5_34Hp,  8, Pages::Units, nullptr, 1, Late::Always},
        {"CCvVanta5AR",      {57},     Vanta5Ar},
        {"CCvKadri3",        {21},     Kadri3},
        {"CCvKadri4",        {25},     Kadri4},
        {"CCvKadri5",        {52},     Kadri5},
        {"CCvKadri5AR",      {58},     Kadri5Ar},

        {"CCvSKadri",        {35},     SKadri},
        {"CCvOrbel3",        {19, 20}, Orbel3},
        {"CCvOrbel4",        {18},     Orbel4},
        {"CCvAeris2",        {37},     Aeris2},
        {"CCvAerisModule",   {34},     AerisModule},
        {"CCvPixo",          {4},      Pixo},
        {"CCvPixo",          {32},     Pixo4},
        {"CCvSHS",           {33},     Shs},

        {"CCvUnitary",       {14},     Unitary,      1},
        {"CCvUnitaryS",      {15},     UnitaryS,     1},
        {"CCvSingleP",       {12},     SingleP},
        {"CCvSingleT",       {13},     SingleT},
        {"CCvPixoAWHP",      {3},      PixoAwhp,     1},
        {"CCvSingleAWHP",    {10},     SingleAwhp,   1},
        {"CCvSystemBoiler",  {62},     SystemBoiler},
        {"CCvVIZ2",          {49},     Viz2,         1, Pages::One},
        {"CCvVIZ2",          {50},     Viz2,         1, Pages::One, Viz2Second},
        {"CCvVIZ2",          {68},     Viz2HeatPump, 1, Pages::One},
        {"CCvVIZ2",          {69},     Viz2HeatPump, 1, Pages::One, Viz2HeatPumpSecond},

        {"CCvNerit2",        {6},      Nerit2},
        {"CCvNerit2Kadri",   {7},      Nerit2Kadri},
        {"CCvNerit4",        {24},     Nerit4},
        {"CCvNerit4A",       {51},     Nerit4A},
        {"CCvNerit4Kadri",   {36},     Nerit4Kadri},
        {"CCvNeritPixo",     {5},      NeritPixo},

        {"CCvVantaCDU",      {65},     VantaCdu},
        {"CCvCDU2",          {66},     Cdu2,         8, Pages::Units, nullptr, 1, Late::CondensingUnit},
        {"CCvCDUR",          {67},     CduR,         8, Pages::Units, nullptr, 1, Late::CondensingUnit},
        {"CCvCooler",        {11},     Cooler},
        {"CCvJorin",         {17},     Jorin,        8, Pages::WithCooler, JorinCooler},
        {"CCvSlimJorin",     {48},     SlimJorin,    8, Pages::WithCooler, SlimJorinCooler},
        {"CCvVantaJorin",    {59},     VantaJorin},
        {"CCvVantaJorinR",   {60},     VantaJorinR},

        {"CCvMchiller",      {16},     Mchiller},
        {"CCvMchillerShell", {29},     MchillerShell},
        {"CCvMchillerVanta", {28},     MchillerVanta},
        {"CCvMchillerWater", {27},     MchillerWater},
        {"CCvQTCPixo",       {70},     QtcPixo},
        {"CCvQTCShell2",     {55},     QtcShell2,    8, Pages::Units, nullptr, 2},
        {"CCvQTCVanta2",     {61},     QtcVanta2,    8, Pages::Units, nullptr, 2},
        {"CCvScrewChiller",  {46},     ScrewChiller,  1},
        {"CCvScrewWChiller", {47},     ScrewWChiller, 1},
        {"CCvTurboChiller",  {38, 39}, TurboChiller},

        {"CCvABSChiller",    {40, 41}, AbsorptionFired},
        {"CCvABSChiller",    {43},     AbsorptionHotWater},
        {"CCvABSSChiller",   {42},     AbsorptionSteam},
        {"CCvABSSChiller",   {44},     AbsorptionSingleSteam},

        {"CCvGHP2",          {26},     Ghp2},
        {"CCvGHP3",          {31},     Ghp3},
        {"CCvGHP3",          {63},     Ghp3Plain,    8, Pages::Units, nullptr, 1, Late::GasHeatPump},
        {"CCvGHP3",          {64},     Ghp3HotWater, 8, Pages::Units, nullptr, 1, Late::GasHeatPump},
    };
    // clang-format on
    return kDiagrams;
}

bool DiagramModel::HasTwoCircuits() const
{
    return !types.empty() && GetModelType(types.front()).Has(Feature::TwoCircuits);
}

const DiagramModel& DiagramOf(int modelType)
{
    static const DiagramModel kNull{"CCvNull", {}, NoCircuit, 1};
    for (const DiagramModel& model : AllDiagrams())
        if (std::ranges::count(model.types, modelType))
            return model;
    return kNull;
}

void InstallCircuitPictures()
{
    SetCircuitPainter(PaintBackground);
}
} // namespace Cycle
