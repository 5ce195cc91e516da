#include "proto/HelpPages.h"

#include "common/TextTable.h"
#include "proto/Model.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace
{
std::string s_told;

class HelpPages : public testing::Test
{
protected:
    void SetUp() override
    {
        ResetState();
        home.AsHome();
        s_told.clear();
        SetMessageTeller([](const std::string& text) { s_told += text; });
    }
    void TearDown() override { SetMessageTeller(nullptr); }

    void Put(const std::string& name)
    {
        std::filesystem::create_directories(FolderOf(home / name));
        ASSERT_TRUE(ReplaceWholeFile(home / name, "%PDF"));
    }

    TempFolder home;
};
} // namespace

TEST_F(HelpPages, DocumentsByModelAndLanguage)
{
    const struct {
        const char* language;
        int type;
        std::string (*path)();
        const char* file;
    } cases[] = {
        {"KOR", Type::VantaCDU, GetManualPath, "Help/Vanta CDU/VARO_Total_KOR.pdf"},
        {"CHN", Type::Aeris5, GetManualPath, "Help/Aeris 5/VARO_Total_CHN.pdf"},
        {"DEU", Type::GHP_III_Beta, GetManualPath, "Help/GHP Vanta III/VARO_Total_ENG.pdf"},
        {"ENG", Type::AerisM, GetManualPath, "Help/VARO_Total_ENG.pdf"},
        {"KOR", Type::Aeris5, GetEcuErrorGuidePath, "Help/GHP Vanta III/ECU_DTC_ERROR_KOR.pdf"},
        {"RUS", Type::GHP_III, GetEcuErrorGuidePath, "Help/GHP Vanta III/ECU_DTC_ERROR_ENG.pdf"},
        {"KOR", Type::GHP_III, GetTestRunGuidePath, "TestRun_TroubleShootingGuide_GHP3_KOR.pdf"},
        {"ENG", Type::GHP_III_Beta, GetTestRunGuidePath, "TestRun_TroubleShootingGuide_GHP3_ENG.pdf"},
        {"KOR", Type::AerisS, GetTestRunGuidePath, "TestRun_TroubleShootingGuide_S_KOR.pdf"},
        {"ENG", Type::AerisS, GetTestRunGuidePath, "TestRun_TroubleShootingGuide_ENG.pdf"},
        {"KOR", Type::GHP_III_HW, GetTestRunGuidePath, "TestRun_TroubleShootingGuide_KOR.pdf"},
    };
    for (const auto& c : cases) {
        SetText("TXT_LANG", c.language);
        SetModelType(c.type);
        s_told.clear();
        EXPECT_EQ(c.path(), "");
        EXPECT_NE(s_told.find(home / c.file), std::string::npos) << s_told;
        Put(c.file);
        EXPECT_EQ(c.path(), home / c.file);
        std::filesystem::remove(home / c.file);
    }
}

TEST_F(HelpPages, ErrorsLeadToTheirPage)
{
    const struct {
        const char* language;
        int type, error, page;
    } cases[] = {
        {"KOR", Type::AerisIII, 2, 6},      {"KOR", Type::AerisIII, 17, 6},
        {"KOR", Type::AerisIII, 45, 26},    {"KOR", Type::AerisIII, 47, 1},
        {"KOR", Type::AerisIII, 193, 55},   {"KOR", Type::SystemBoiler, 151, 90},
        {"ENG", Type::AerisIII, 1, 12},     {"DEU", Type::AerisIII, 104, 50},
        {"RUS", Type::AerisIII, 3, 13},     {"FRA", Type::AerisIII, 3, 1},
        {"ENG", Type::SystemBoiler, 21, 1}, {"KOR", Type::AerisIII, 0, 1},
        {"KOR", Type::AerisIII, 253, 1},    {"ENG", -1, 1, 1},
    };
    for (const auto& c : cases) {
        SetText("TXT_LANG", c.language);
        SetModelType(c.type);
        EXPECT_EQ(GetErrorHelpPage(c.error), c.page) << c.language << " " << c.type << " " << c.error;
    }
}
