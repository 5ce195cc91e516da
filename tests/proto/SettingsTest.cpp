#include "common/IniFile.h"
#include "common/TextTable.h"
#include "proto/ItemPosting.h"
#include "proto/SettingsFile.h"
#include "proto/SystemState.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <random>

namespace
{
std::string g_told;

class Settings : public testing::Test
{
protected:
    void SetUp() override
    {
        ResetState();
        m_home.AsHome();
        g_told.clear();
        SetMessageTeller([](const std::string& text) { g_told += text; });
        SetText("TXT_SETUP_SITENAME", "Site name");
    }
    void TearDown() override { SetMessageTeller(nullptr); }
    void Write(std::string_view text) { ASSERT_TRUE(ReplaceWholeFile(m_home / "VARO.ini", text)); }

    TempFolder m_home;
};

TEST(IniFile, ReadsLinesAsPeopleWriteThem)
{
    const struct {
        const char* line;
        const char* key;
        const char* value;
    } cases[] = {
        {"Key=value", "KEY", "value"},
        {"  Key = a b ; remark", "key", "a b"},
        {"Key=\"a; b \" x", "Key", "a; b "},
        {"Key='say \"no\"'", "Key", "say \"no\""},
        {"Key=\"open", "Key", "open"},
        {"\"a=b\"=c", "a=b", "c"},
        {"Alone", "Alone", ""},
        {"Key=1\nkey=2", "Key", "2"},
        {";Key=value", "Key", "missing"},
        {"=value", "", "missing"},
        {"Key=\xED\x95\x9C\xEA\xB8\x80", "Key", "\xED\x95\x9C\xEA\xB8\x80"},
    };
    for (const auto& c : cases) {
        CIniFile file;
        file.ParseBuffer("before=1\n[ Part ]\r\n" + std::string(c.line) + "\r\n[]\nKey=lost");
        EXPECT_EQ(file.Has("part", c.key) ? file.GetString("PART", c.key) : "missing", c.value) << c.line;
    }
    CIniFile wide;
    wide.ParseBuffer(std::string_view("\xFF\xFE[\0T\0]\0\n\0K\0=\0\x5C\xD5", 16));
    EXPECT_EQ(wide.GetString("T", "K"), "\xED\x95\x9C");
}

TEST_F(Settings, DefaultsStandWithoutAFileAndValuesAreClamped)
{
    EXPECT_EQ(LoadSettings(), 0);
    EXPECT_EQ(g_Setup.Port, "/dev/ttyUSB0");
    EXPECT_EQ(g_Setup.Period, 2);
    EXPECT_EQ(g_Setup.Calory, 1);
    EXPECT_EQ(g_Setup.bIduLink, 1);
    EXPECT_EQ(g_Setup.SiteName, "Site name");

    Write("[Setup]\nModel1= aeris h/p \nModel2=Aeris 5\nUnitOfODU=9\nUnitOfIDU=0\nUnitOfHRU=3\nConnect=odu\n"
          "Port=com3:\nLab=1\n[Saving]\nPeriod=7\nTimes=-4\n[Unit]\nTemp=2\nPress=-1\nCalory=7\n");
    EXPECT_EQ(LoadSettings(), 1);
    EXPECT_EQ(g_Proto.nModelType, 53);
    EXPECT_EQ(g_System.UnitOfODU, 4);
    EXPECT_EQ(g_System.UnitOfIDU, 1);
    EXPECT_EQ(g_System.UnitOfHRU, 0);
    EXPECT_EQ(g_Setup.bIduLink, 0);
    EXPECT_EQ(g_Setup.Port, "COM3");
    EXPECT_EQ(g_Setup.Period, 6);
    EXPECT_EQ(g_Setup.Times, 0);
    EXPECT_EQ(g_bLabMenu, 1);
    // Else the names of the units would not fit the values.
    EXPECT_EQ(g_Setup.Temp, 0);
    EXPECT_EQ(g_Setup.Press, 0);
    EXPECT_EQ(g_Setup.Calory, 1);

    for (const auto& [given, kept] : {std::pair(1, 2), {181, 180}, {500, 180}, {60, 60}})
        EXPECT_EQ(NormalizeSavePeriod(given), kept);
}

TEST_F(Settings, EveryTextComesBackAsItWas)
{
    const char* texts[] = {
        "plain", "a;b", "50% %s %n", "it's", "say \"no\"", "  blanks  ", "[x]", "=", "\xED\x95\x9C\xEA\xB8\x80", "-"};
    for (const char* text : texts) {
        g_Setup.Distributor = g_Setup.SiteName = text;
        g_Setup.Port = "/dev/serial/by-id/usb-A;1";
        ASSERT_EQ(SaveSettings(), 1);
        g_Setup = {};
        ASSERT_EQ(LoadSettings(), 1);
        EXPECT_EQ(g_Setup.SiteName, text);
        EXPECT_EQ(g_Setup.Distributor, text);
        EXPECT_EQ(g_Setup.Port, "/dev/serial/by-id/usb-A;1");
    }
    g_Setup.SiteName = std::string(5000, 'x');
    SaveSettings();
    LoadSettings();
    EXPECT_EQ(g_Setup.SiteName.size(), 5000u);

    // The text is shown as it stands, never read as a format.
    g_ItemQueue.RemoveAll();
    g_Setup.SiteName = "%s%n";
    PostSetupHeaderItems();
    ITEM_MSG item;
    while (g_ItemQueue.Pop(item) && item.nCode != 12) {
    }
    EXPECT_EQ(item.GetText(), "%s%n");
}

TEST_F(Settings, AFailedSaveKeepsTheOldFileAndIsTold)
{
    g_Setup.SiteName = "old";
    ASSERT_EQ(SaveSettings(), 1);
    g_bPlayback = 1;
    g_Setup.SiteName = "of the recording";
    EXPECT_EQ(SaveSettings(), 0);
    EXPECT_EQ(g_told, "");
    g_bPlayback = 0;
    LoadSettings();
    EXPECT_EQ(g_Setup.SiteName, "old");

    setenv("VARO_HOME", (m_home.Path() + "/missing").c_str(), 1);
    EXPECT_EQ(SaveSettings(), 0);
    EXPECT_NE(g_told.find("VARO.ini"), std::string::npos);
}

// No window has these two, so the engineer writes them into the file, maybe while the program runs.
TEST_F(Settings, WhatOnlyAnEditorCanSetIsTakenFromTheFile)
{
    Write("[Setup]\nSiteName=old\n");
    LoadSettings();
    Write("[Setup]\nSiteName=old\nLab=1\n[Update]\nServer=https://varo.example\n");
    g_Setup.SiteName = "new";
    ASSERT_EQ(SaveSettings(), 1);
    LoadSettings();
    EXPECT_EQ(g_Setup.SiteName, "new");
    EXPECT_EQ(g_bLabMenu, 1);
    EXPECT_EQ(g_Setup.UpdateServer, "https://varo.example");
}

// The folder of a site may be from somebody else, and with it the texts that are saved.
TEST_F(Settings, ALinkToAnotherFolderIsNotWrittenThrough)
{
    const TempFolder other;
    ASSERT_TRUE(ReplaceWholeFile(other / ".bashrc", "his"));
    std::filesystem::create_symlink(other / ".bashrc", m_home / "VARO.ini");
    g_Setup.SiteName = "$(command)";
    EXPECT_EQ(SaveSettings(), 1);
    EXPECT_EQ(ReadWholeFile(other / ".bashrc"), "his");
    g_Setup = {};
    LoadSettings();
    EXPECT_EQ(g_Setup.SiteName, "$(command)");
}

TEST_F(Settings, HostileFilesDoNoHarm)
{
    std::mt19937 random(7);
    const std::string good = "[TEXT]\nTXT_A=\"a\"\nTXT_B=b;c\n[Setup]\nModel1='x'\nPeriod=4\n";
    for (int n = 0; n < 3000; ++n) {
        std::string bytes = good.substr(0, random() % (good.size() + 1));
        for (unsigned k = random() % 6; k > 0 && !bytes.empty(); --k)
            bytes[random() % bytes.size()] = "\"';%=[]\n\0\xFF\xFE\x80"[random() % 12];
        if (n % 50 == 0)
            bytes = "\xFF\xFE" + bytes;
        CIniFile file;
        file.ParseBuffer(bytes);
        if (n % 20)
            continue;
        Write(bytes);
        LoadSettings();
        EXPECT_GE(g_Setup.Period, 2);
    }
    Write(std::string(CIniFile::kLimit, '\n'));
    EXPECT_EQ(LoadSettings(), 1);
    Write(std::string(CIniFile::kLimit + 1, '\n'));
    EXPECT_EQ(LoadSettings(), 0);
}

TEST_F(Settings, LanguageTextsAreFoundWithTheirLineBreaks)
{
    ReplaceWholeFile(m_home / "Lang.ini", "[Text]\nTXT_A=one\\ntwo\\x\nTXT_E=\n");
    EXPECT_EQ(LoadTextTable("Lang.ini"), 1);
    EXPECT_EQ(GetText("txt_a"), "one\ntwo\\x");
    EXPECT_EQ(GetText("TXT_E"), "");
    EXPECT_EQ(GetText("TXT_NONE"), "");

    // A file that lacks what the program has learned since.
    ReplaceWholeFile(m_home / "Lang.ini", "[Text]\nTXT_BTN_OK=Gut\nTXT_BTN_START=\n");
    EXPECT_EQ(LoadTextTable("Lang.ini"), 1);
    EXPECT_EQ(GetText("TXT_BTN_OK"), "Gut");
    EXPECT_EQ(GetText("TXT_BTN_START"), "Start");
    EXPECT_NE(GetText("TXT_NO_COMMAND_LINK_DOWN"), "");
    EXPECT_EQ(GetText("TXT_A"), "");

    EXPECT_EQ(LoadTextTable("None.ini"), 0);
    EXPECT_TRUE(g_told.starts_with("None.ini Error!")) << g_told;
}
} // namespace
