#include "app/Menus.h"

#include "app/VAROView.h"
#include "proto/CommandState.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"

namespace
{
// ---- When something is active

bool Never()
{
    return false;
}
bool NotPlaying()
{
    return !g_bPlayback;
}
bool OnLink()
{
    return !g_bNoLink;
}
bool OnLinkNotPlaying()
{
    return !g_bNoLink && !g_bPlayback;
}
bool NotRecording()
{
    return !g_bRecording;
}
bool OnLinkNotRecording()
{
    return !g_bNoLink && !g_bRecording;
}

template <Feature feature>
bool With()
{
    return CurrentModel().Has(feature);
}

bool UnitHasFaultDiagnosis()
{
    return g_bSinglePFaultDiag && CurrentModel().Has(Feature::FaultDiagnosis);
}

// In the laboratory also for the models whose report is not offered in the field.
bool OffersReport()
{
    return CurrentModel().Has(g_bLabMenu ? Feature::ReportItem | Feature::Report : Feature::ReportItem);
}

bool HruCanBeForced()
{
    return CurrentModel().protocol.kind == ProtocolKind::Kadri5;
}

// ---- What it does

template <Tool tool>
void Open(CVAROView& view)
{
    view.OpenTool(tool);
}

template <void (CVAROView::*command)()>
void Run(CVAROView& view)
{
    (view.*command)();
}

template <void (CProtoParser::*service)()>
void Ask(CVAROView&)
{
    (g_Parser.*service)();
}

void SaveReport(CVAROView&)
{
    if (CurrentModel().Has(Feature::InfoBeforeReport))
        g_Parser.ReadProductInfo(); // the report follows
    else
        g_Parser.SaveItrReport();
}

using View = CVAROView;
using Hub = CProtoParser;

// clang-format off

constexpr MenuItem kData[] = {
    {"TXT_MENU0_0_SAVESTART",  OnLinkNotPlaying,    Run<&View::ToggleRecording>, "TXT_MENU0_0_SAVESTOP", &g_bRecording},
    {"TXT_MENU0_1_LOADSTART",  NotRecording,        Run<&View::TogglePlayback>,  "TXT_MENU0_1_LOADSTOP", &g_bPlayback},
    {"TXT_MENU0_2_SAVEOPTION", OnLinkNotRecording,  Open<Tool::SaveOption>},
};
constexpr MenuItem kFunctions[] = {
    {"TXT_MENU1_0_UNITCONV",   nullptr,             Open<Tool::UnitConversion>},
    {"TXT_MENU1_1_CAPTURE",    nullptr,             Run<&View::CaptureMain>},
    {"TXT_MENU1_2_REFRESH",    OnLink,              Run<&View::RefreshModel>},
    {"TXT_MENU1_3_RESUME",     OnLink,              Run<&View::PauseDisplay>, "TXT_MENU1_3_PAUSE", &g_bDisplayRunning},
};
constexpr MenuItem kHelp[] = {
    {"TXT_MENU2_0_INFO",       nullptr,             Open<Tool::Info>},
    {"TXT_MENU2_1_DESC",       nullptr,             Open<Tool::Abbreviations>},
    {"TXT_MENU2_2_ERRNO",      nullptr,             Run<&View::OpenManual>},
    {"TXT_MENU2_3_MEASURE",    nullptr,             Run<&View::OpenManualAtError>},
    {"TXT_MENU2_4_ECUMEASURE", With<Feature::Engine>, Run<&View::OpenEcuGuide>},
};
constexpr MenuItem kSettings[] = {
    {"TXT_MENU3_0_RESET",      nullptr,             Run<&View::ChooseModel>},
};
constexpr MenuItem kControl[] = {
    {"TXT_MENU4_0_IDUCTRL",    With<Feature::IduControl>, Run<&View::OpenIduControl>},
};
constexpr MenuItem kMoreData[] = {
    {"TXT_MENU6_3_MISC",       With<Feature::Engine>,  Open<Tool::MiscInfo>},
    {"TXT_MENU6_4_ECU",        With<Feature::Engine>,  Open<Tool::AdditionalInfo>},
    {"TXT_MENU6_7_FDDINFO",    With<Feature::FddInfo>, Open<Tool::FddInfo>},
    {"TXT_MENU6_8_ODUINFO",    With<Feature::OduInfo>, Open<Tool::OduInfo>},
    {"TXT_MENU6_9_IDUINFO",    With<Feature::IduInfo>, Open<Tool::IduInfo>},
};
constexpr MenuItem kHeatRecovery[] = {
    {"TXT_MENU5_0_HRUMANUALSET", With<Feature::HruControl>, Open<Tool::HruSet>},
    {"TXT_MENU5_1_HRUAUTOSET",   With<Feature::HruControl>, Open<Tool::HruSearch>},
};
constexpr MenuItem kDiagnosis[] = {
    {"TXT_MENU6_0_REPORT",            OffersReport,                SaveReport},
    {"TXT_MENU6_1_FDD",               Never,                       Open<Tool::FddControl>},
    {"TXT_MENU6_2_BLACKBOX",          With<Feature::BlackBoxItem>, Ask<&Hub::SaveBlackBox>},
    {"TXT_MENU6_3_AUTO_ITR",          With<Feature::AmountEntry>,  Open<Tool::AmountEntry>},
    {"TXT_MENU7_6_AUTOTUNING_CTL",    Never,                       Open<Tool::AutoTuning>},
    {"TXT_MENU7_7_FAULT_DIAGNOSIS",   UnitHasFaultDiagnosis,       Open<Tool::FaultDiagnosis>},
    {"TXT_MENU7_6_MODEL_INFORMATION", With<Feature::ModelList>,    Ask<&Hub::SaveModelInfo>},
};
constexpr MenuItem kLaboratory[] = {
    {"TXT_MENU7_0_ALARM",       nullptr,                     Open<Tool::Emergency>},
    {"TXT_MENU7_1_NOISE",       With<Feature::AnyAeris5>,    Open<Tool::NoiseInfo>},
    {"TXT_MENU7_2_COMCHK",      nullptr,                     Open<Tool::CommCheck>},
    {"TXT_MENU7_3_ODUCTRL",     nullptr,                     Ask<&Hub::ShowOduControl>},
    {"TXT_MENU7_4_EEVCTRL",     With<Feature::ValveControl>, Open<Tool::ValveControl>},
    {"TXT_MENU7_5_AUTOCHK_CTL", With<Feature::AutoCheck>,    Open<Tool::AutoCheck>},
    {"TXT_MENU7_6_EXPORT",      nullptr,                     Open<Tool::ExportServer>},
    {"TXT_MENU7_HRUCTRL",       HruCanBeForced,              Open<Tool::HruControl>},
};
} // namespace

const Menu g_Menus[kMenus] = {
    {"TXT_MENU0_DATA",       nullptr,          kData},
    {"TXT_MENU1_FUNC",       nullptr,          kFunctions},
    {"TXT_MENU2_HELP",       NotPlaying,       kHelp},
    {"TXT_MENU3_SETTING",    OnLink,           kSettings},
    {"TXT_MENU4_CONTROL",    OnLinkNotPlaying, kControl},
    {"TXT_MENU7_ADDITIONAL", nullptr,          kMoreData},
    {"TXT_MENU6_SEARCH",     NotPlaying,       kHeatRecovery},
    {"TXT_MENU5_DIAGNOSE",   NotPlaying,       kDiagnosis},
    {"TXT_MENU8_LAB",        nullptr,          kLaboratory},
};

// clang-format on
