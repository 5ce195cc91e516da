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
        {"CCvVanta2",        {Type::AerisII_MM, Type::AerisII_MS},     Vanta3},
        {"CCvVanta3",        {Type::AerisIII},                         Vanta3},
        {"CCvVanta4",        {Type::AerisIV},                          Vanta4},
        {"CCvVanta4DVI",     {Type::AerisIV_Plus},                     Vanta4Dvi},
        {"CCvVanta5",        {Type::Aeris5},                           Vanta5},
        {"CCvVanta5A",       {Type::Aeris5_A},                         Vanta5A},
        {"CCvVanta5H",       {Type::Aeris5_H},                         Vanta5H},
        {"CCvVanta5_34HP",   {Type::Aeris5_UXC},                       Vanta5_34Hp,  8, Pages::Units, nullptr, 1, Late::Always},
        {"CCvVanta5AR",      {Type::Kesto5},                           Vanta5Ar},
        {"CCvKadri3",        {Type::AerisIII_HR},                      Kadri3},
        {"CCvKadri4",        {Type::AerisIV_HR},                       Kadri4},
        {"CCvKadri5",        {Type::Aeris5_HR},                        Kadri5},
        {"CCvKadri5AR",      {Type::Kesto5_HR},                        Kadri5Ar},

        {"CCvSKadri",        {Type::AerisS_HR},                        SKadri},
        {"CCvOrbel3",        {Type::OrbelIII, Type::OrbelIII_3P},      Orbel3},
        {"CCvOrbel4",        {Type::Orbel},                            Orbel4},
        {"CCvAeris2",        {Type::Residence},                        Aeris2},
        {"CCvAerisModule",   {Type::AerisM},                           AerisModule},
        {"CCvPixo",          {Type::Pixo},                             Pixo},
        {"CCvPixo",          {Type::AerisS},                           Pixo4},
        {"CCvSHS",           {Type::AerisS_HS},                        Shs},

        {"CCvUnitary",       {Type::Package},                          Unitary,      1},
        {"CCvUnitaryS",      {Type::PackageS},                         UnitaryS,     1},
        {"CCvSingleP",       {Type::SinglePressure},                   SingleP},
        {"CCvSingleT",       {Type::SingleTemp},                       SingleT},
        {"CCvPixoAWHP",      {Type::HighTemp},                         PixoAwhp,     1},
        {"CCvSingleAWHP",    {Type::Monobloc},                         SingleAwhp,   1},
        {"CCvSystemBoiler",  {Type::SystemBoiler},                     SystemBoiler},
        {"CCvVIZ2",          {Type::PackageII},                        Viz2,         1, Pages::One},
        {"CCvVIZ2",          {Type::PackageII_B},                      Viz2,         1, Pages::One, Viz2Second},
        {"CCvVIZ2",          {Type::Davedu},                           Viz2HeatPump, 1, Pages::One},
        {"CCvVIZ2",          {Type::Vizudi},                           Viz2HeatPump, 1, Pages::One, Viz2HeatPumpSecond},

        {"CCvNerit2",        {Type::NeritII},                          Nerit2},
        {"CCvNerit2Kadri",   {Type::NeritII_HR},                       Nerit2Kadri},
        {"CCvNerit4",        {Type::NeritIV},                          Nerit4},
        {"CCvNerit4A",       {Type::NeritIV_A},                        Nerit4A},
        {"CCvNerit4Kadri",   {Type::NeritIV_HR},                       Nerit4Kadri},
        {"CCvNeritPixo",     {Type::NeritS},                           NeritPixo},

        {"CCvVantaCDU",      {Type::VantaCDU},                         VantaCdu},
        {"CCvCDU2",          {Type::CDU2},                             Cdu2,         8, Pages::Units, nullptr, 1, Late::CondensingUnit},
        {"CCvCDUR",          {Type::CDU_R},                            CduR,         8, Pages::Units, nullptr, 1, Late::CondensingUnit},
        {"CCvCooler",        {Type::CondensingUnit},                   Cooler},
        {"CCvJorin",         {Type::Jorin},                            Jorin,        8, Pages::WithCooler, JorinCooler},
        {"CCvSlimJorin",     {Type::SlimJorin},                        SlimJorin,    8, Pages::WithCooler, SlimJorinCooler},
        {"CCvVantaJorin",    {Type::VantaJorin},                       VantaJorin},
        {"CCvVantaJorinR",   {Type::VantaJorin_R},                     VantaJorinR},

        {"CCvMchiller",      {Type::QTC},                              Mchiller},
        {"CCvMchillerShell", {Type::QTCShell},                         MchillerShell},
        {"CCvMchillerVanta", {Type::QTCVanta},                         MchillerVanta},
        {"CCvMchillerWater", {Type::QTCWater},                         MchillerWater},
        {"CCvQTCPixo",       {Type::QTCPixo},                          QtcPixo},
        {"CCvQTCShell2",     {Type::QTCShellII},                       QtcShell2,    8, Pages::Units, nullptr, 2},
        {"CCvQTCVanta2",     {Type::QTCVantaII},                       QtcVanta2,    8, Pages::Units, nullptr, 2},
        {"CCvScrewChiller",  {Type::ScrewAir},                         ScrewChiller,  1},
        {"CCvScrewWChiller", {Type::Screw},                            ScrewWChiller, 1},
        {"CCvTurboChiller",  {Type::Turbo2C, Type::Turbo1C},           TurboChiller},

        {"CCvABSChiller",    {Type::AbsorptionS1, Type::AbsorptionS2}, AbsorptionFired},
        {"CCvABSChiller",    {Type::AbsorptionM},                      AbsorptionHotWater},
        {"CCvABSSChiller",   {Type::Absorption2Steam},                 AbsorptionSteam},
        {"CCvABSSChiller",   {Type::Absorption1Steam},                 AbsorptionSingleSteam},

        {"CCvGHP2",          {Type::GHP_II},                           Ghp2},
        {"CCvGHP3",          {Type::GHP_III},                          Ghp3},
        {"CCvGHP3",          {Type::GHP_III_Beta},                     Ghp3Plain,    8, Pages::Units, nullptr, 1, Late::GasHeatPump},
        {"CCvGHP3",          {Type::GHP_III_HW},                       Ghp3HotWater, 8, Pages::Units, nullptr, 1, Late::GasHeatPump},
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
