#include "proto/HelpPages.h"

#include "common/TextTable.h"
#include "platform/core/File.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

namespace
{
std::string ExistingPath(const std::string& name)
{
    const std::string path = JoinPath(ProgramFolder(), name);
    if (FileExists(path))
        return path;
    TellText("TXT_HELP_ERR_2", path);
    return {};
}

// clang-format off

// Pages that are known for certain: an error without a row opens the manual at its beginning.
constexpr struct {
    const char* manual; // KOR or ENG
    int type;
    int error, lastError;
    int page;
} kPages[] = {
    {"KOR", Type::AerisIII,       1,   2,  6},
    {"KOR", Type::AerisIII,       3,   3,  7},
    {"KOR", Type::AerisIII,       6,   6,  6},
    {"KOR", Type::AerisIII,      17,  17,  6},
    {"KOR", Type::AerisIII,      21,  21, 12},
    {"KOR", Type::AerisIII,      22,  22, 13},
    {"KOR", Type::AerisIII,      44,  46, 26},
    {"KOR", Type::AerisIII,      49,  49, 26},
    {"KOR", Type::AerisIII,     153, 154, 26},
    {"KOR", Type::AerisIII,     193, 193, 55},
    {"KOR", Type::SystemBoiler,  21,  21, 61},
    {"KOR", Type::SystemBoiler,  22,  22, 63},
    {"KOR", Type::SystemBoiler, 151, 151, 90},
    {"ENG", Type::AerisIII,       1,   2, 12},
    {"ENG", Type::AerisIII,       3,   3, 13},
    {"ENG", Type::AerisIII,       6,   6, 12},
    {"ENG", Type::AerisIII,      17,  17, 12},
    {"ENG", Type::AerisIII,      21,  21, 18},
    {"ENG", Type::AerisIII,     104, 104, 50},
    {"ENG", Type::AerisIII,     151, 151, 55},
};

// clang-format on
} // namespace

std::string GetManualPath()
{
    const std::string& language = GetText("TXT_LANG");
    const char* file = IsKorean()          ? "VARO_Total_KOR.pdf"
                       : language == "CHN" ? "VARO_Total_CHN.pdf"
                                           : "VARO_Total_ENG.pdf";
    return ExistingPath(JoinPath(JoinPath("Help", CurrentModel().ManualFolder()), file));
}

std::string GetEcuErrorGuidePath()
{
    return ExistingPath(IsKorean() ? "Help/GHP Vanta III/ECU_DTC_ERROR_KOR.pdf"
                                   : "Help/GHP Vanta III/ECU_DTC_ERROR_ENG.pdf");
}

std::string GetTestRunGuidePath()
{
    const bool ghp = CurrentModel().Has(Feature::GuideGhp3), s = CurrentModel().Has(Feature::GuideS) && IsKorean();
    return ExistingPath(std::string("TestRun_TroubleShootingGuide_") +
                        (ghp ? "GHP3_"
                         : s ? "S_"
                             : "") +
                        (IsKorean() ? "KOR.pdf" : "ENG.pdf"));
}

int GetErrorHelpPage(int error)
{
    const std::string& language = GetText("TXT_LANG");
    // These languages have no manual of their own with other pages.
    const bool english = language == "ENG" || language == "CHN" || language == "DEU" || language == "RUS";
    const std::string_view manual = english ? "ENG" : std::string_view(language);
    for (const auto& row : kPages) {
        if (row.manual == manual && row.type == g_Proto.nModelType && error >= row.error && error <= row.lastError)
            return row.page;
    }
    return 1;
}
