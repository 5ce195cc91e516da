#include "controllers/report/ItrHtml.h"
#include "controllers/report/Reports.h"
#include "tests/controllers/FileTest.h"

#include <map>

namespace
{
class Reports : public FileTest
{
protected:
    void SetUp() override
    {
        FileTest::SetUp();
        // Many keys share their wording; as their own texts they cannot be mixed up.
        const std::string texts = ReadWholeFile(SOURCE_DIR "/res/Lang.ini").value();
        for (std::string_view line : Split(texts, '\n'))
            if (const std::string_view key = line.substr(0, line.find('=')); key.starts_with("TXT_"))
                SetText(key, key);
        g_ItrPath = m_home / "report.html";
        g_System.UnitOfODU = 4;
    }

    void Build(const ReportTable& table, int number, const std::map<int, int>& changed = {})
    {
        sample::Bytes page = sample::ReportPage(number);
        for (const auto& [place, value] : changed)
            page[place] = std::uint8_t(value);
        BuildITRValues(table, FrameBytes(page), m_refrigerant);
    }
    static void NumberTheFields()
    {
        for (std::size_t n = 0; n < g_ItrText.size(); ++n)
            g_ItrText[n] = Format("[%zu]", n);
    }
    static std::string Written() { return ReadWholeFile(g_ItrPath).value_or("no file"); }
};

TEST_F(Reports, EveryFieldOfEveryFormInBothUnitsOfMeasure)
{
    const std::pair<const ReportTable*, const char*> forms[] = {
        {&kReportFull, "full"}, {&kReportFullAR, "full"},    {&kReportCompact, "compact"},
        {&kReportGHP3, "ghp3"}, {&kReportSKadri, "compact"}, {&kReportPage14, "page14"}};
    Ship("sample2.html");
    Ship("sample3.html");
    sample::SetSiteTexts();
    for (const auto& [table, form] : forms)
        for (bool imperial : {false, true}) {
            SCOPED_TRACE(Format("%s, imperial %d", form, imperial));
            ClearReportedTexts();
            g_OduVersion = {"1.0.1", "1.0.2", "1.0.3", "1.0.4"};
            g_OduModelText = {"ODU<1>", "ODU<2>", "ODU<3>", "ODU<4>"};
            g_OduSerialText = {"S&N1", "S&N2", "S&N3", "S&N4"};
            g_Setup.Temp = g_Setup.Press = imperial;
            for (int page : {1, 2, 3, 4, 5, 6, 7, 0, 255})
                Build(*table, page);

            sample::Fields expected = sample::ExpectedFields(form, imperial);
            if (table == &kReportFullAR)
                expected[4] = "Family / Model";
            if (table == &kReportSKadri) {
                for (int unit = 0; unit < 4; ++unit)
                    expected[140 + unit] = expected[179 + unit] = "TXT_NA";
                for (const int criterion : {184, 185})
                    ReplaceAll(expected[criterion], "G5", "G4");
            }
            for (std::size_t n = 0; n < expected.size(); ++n)
                EXPECT_EQ(g_ItrText[n], expected[n]) << "field " << n;
            ASSERT_TRUE(table->WriteHtml());
            if (table == &kReportPage14)
                EXPECT_EQ(sample::UnitsOfMeasure(Written()), "°C kPa ");
            EXPECT_TRUE(Written() ==
                        sample::ExpectedHtml(table == &kReportPage14 ? "sample2.html" : "sample3.html", expected));
        }
}

TEST_F(Reports, ZerosAndVerdictsOfTheFourteenByteLink)
{
    Build(kReportPage14, 2, {{4, 0}, {11, 0xFF}, {14, 0}, {15, 7}, {17, 0x0F}});
    Build(kReportPage14, 3, {{7, 0}, {9, 0xFF}, {10, 0x9C}, {13, 0}});
    Build(kReportPage14, 7, {{10, 2}, {11, 0x80}, {12, 1}, {13, 2}});
    const std::map<int, std::string> fields = {{8, "-"},
                                               {73, "-5"},
                                               {76, "0"},
                                               {77, "1.4"},
                                               {40, "4"},
                                               {41, "0.0"},
                                               {87, "-10.0"},
                                               {57, "-"},
                                               {6, "HEATING"},
                                               {119, "TXT_REPORT_MESSAGE3"},
                                               {120, "TXT_REPORT_EEV_MESSAGE2"},
                                               {121, "TXT_REPORT_EEV_MESSAGE3"}};
    for (const auto& [field, text] : fields)
        EXPECT_EQ(g_ItrText[field], text) << field;
    Build(kReportPage14, 7, {{11, 0xFE}});
    EXPECT_EQ(g_ItrText[119], "-2");
}

TEST_F(Reports, VerdictsAndFaults)
{
    const std::string list = " <br>IDU1, IDU3, IDU64", check = "TXT_REPORT_NEWITR_IDU_CHECK\n" + list;
    const std::string reason = "-(M) / E05<br>TXT_REPORT_NEWITR_E05_REASON_";
    const struct {
        const ReportTable& table;
        std::map<int, int> bytes; // of the page of the results
        std::map<int, std::string> fields;
    } cases[] = {
        // clang-format off
        {kReportFull, {{20, 5}, {27, 0}, {29, 2}}, {{39, reason + "02"}, {46, "-"}, {47, "-"}, {48, "-"}, {49, "-"}, {209, "-"}}},
        {kReportFull, {{20, 5}, {27, 0}, {29, 6}}, {{39, reason + "06"}, {209, check}}},
        {kReportFull, {{20, 5}, {27, 0}, {29, 7}}, {{39, reason + "07_VANTA5"}}},
        {kReportGHP3, {{20, 5}, {27, 0}, {29, 7}}, {{39, reason + "07"}, {47, "-"}, {48, "-"}}},
        {kReportFull, {{20, 5}, {27, 4}, {29, 8}}, {{39, "-(S1) / E05<br>"}}},
        {kReportFull, {{20, 5}, {26, 9}, {27, 0xEF}, {29, 1}}, {{39, "CH9(S3) / E05"}}},
        {kReportFull, {{26, 21}, {27, 8}},  {{39, "CH21(S2) / -"}, {46, "-"}, {47, "-"}, {48, "-"}, {49, "-"}}},
        {kReportFull, {{20, 3}, {27, 16}},  {{39, "- / E03"}, {209, check}}},
        {kReportGHP3, {{20, 3}},            {{209, check}}},
        {kReportFull, {{21, 0}, {18, 0}, {19, 25}}, {{49, "TXT_REPORT_MESSAGE4"}, {46, "2.50 kg"}}},
        {kReportFull, {{21, 3}, {19, 0xF6}}, {{49, "TXT_REPORT_MESSAGE1"}, {46, "-1.00 kg"}}},
        {kReportFull, {{21, 1}},            {{49, "TXT_REPORT_MESSAGE3"}, {46, "-"}}},
        {kReportFull, {{21, 4}},            {{49, "TXT_REPORT_MESSAGE3"}, {46, "-"}}},
        {kReportFull, {{16, 1}, {23, 2}},   {{35, "COOLING"}, {47, "TXT_FDD_DEFAULT"}, {48, "TXT_REPORT_EEV_MESSAGE1" + list}}},
        {kReportFull, {{16, 3}},            {{35, "TXT_REPORT_ERROR_MESSAGE2"}}},
        {kReportFull, {{14, 128}, {15, 0}, {24, 0}, {25, 0}}, {{33, "- / 20.8 / -"}, {37, "-"}}},
        {kReportCompact, {{16, 0}, {21, 9}, {4, 1}, {5, 0xF4}},
                         {{35, "OFF"}, {47, "TXT_REPORT_EEV_MESSAGE3"}, {49, "TXT_REPORT_MESSAGE3"}, {46, "50.0"}}},
        {kReportCompact, {{20, 3}}, {{39, "TXT_REPORT_ERROR_MESSAGE2"}, {49, "TXT_REPORT_MESSAGE2"}}},
        {kReportCompact, {{20, 4}}, {{39, "TXT_REPORT_ERROR_MESSAGE3"}}},
        {kReportCompact, {{20, 5}}, {{39, "TXT_REPORT_ERROR_MESSAGE4"}}},
        {kReportCompact, {{20, 6}}, {{39, "TXT_REPORT_ERROR_MESSAGE2"}}},
        {kReportCompact, {{20, 8}}, {{39, "TXT_REPORT_ERROR_MESSAGE4"}}},
        {kReportCompact, {{20, 9}}, {{39, "-"}}},
        {kReportSKadri,  {{20, 4}, {21, 0}, {22, 0}, {23, 0}}, {{47, "-"}, {48, "-"}, {49, "-"}}},
        {kReportSKadri,  {{21, 0}, {22, 0}, {23, 0}},          {{49, "TXT_REPORT_MESSAGE4"}}},
        // clang-format on
    };
    for (const auto& c : cases) {
        Build(c.table, 1);
        Build(c.table, 6, c.bytes);
        for (const auto& [field, text] : c.fields)
            EXPECT_EQ(g_ItrText[field], text) << "case " << &c - cases << ", field " << field;
    }

    Build(kReportGHP3, 1, {{4, 0}, {11, 0}});
    Build(kReportGHP3, 6, {{20, 3}});
    EXPECT_EQ(g_ItrText[209], "-") << "no indoor unit is named";
}

TEST_F(Reports, CombinationAndVersionsSayWhatTheyAre)
{
    ASSERT_TRUE(LoadTextTable("Lang.ini"));
    Ship("sample3.html");
    for (const ReportTable* table : {&kReportCompact, &kReportFull}) {
        Build(*table, 1);
        Build(*table, 6, {{6, 20}, {7, 12}, {8, 8}, {9, 0}});
        ASSERT_TRUE(table->WriteHtml());
        const std::string text = sample::TextOfPage(Written());
        for (const char* part : {" ODU combination M 20 S1 12 ", " S2 8 S3 0 "})
            EXPECT_NE(text.find(part), text.npos) << part;
    }
    EXPECT_TRUE(g_ItrText[194].starts_with("EEPROM"));
    EXPECT_EQ(g_ItrText[195], "") << "they have not come";
}

TEST_F(Reports, AUnitThatHasMeasuredNothingHasNoValues)
{
    g_System.UnitOfODU = 2; // the second one had no power
    for (std::uint8_t number : {3, 4})
        BuildITRValues(kReportFull, FrameBytes(sample::Bytes{2, 32, 0x3F, number}), m_refrigerant);
    Build(kReportFull, 5, {{6, 0}, {9, 0}, {19, 128}}); // no third reading of the pressures

    for (int field : {78, 92, 106, 117, 135, 141, 148, 81, 95, 109, 118, 136, 142, 151, 165, 175, 181, 86, 100})
        EXPECT_EQ(g_ItrText[field], "-") << field;
    EXPECT_EQ(g_ItrText[137], "101.0") << "what a unit has measured is never hidden";
}

TEST_F(Reports, BeforeTheFirstTestRunNothingIsNormal)
{
    for (const ReportTable* table : {&kReportFull, &kReportFullAR, &kReportGHP3, &kReportCompact, &kReportSKadri}) {
        Build(*table, 1);
        // Two outdoor units, twelve indoor units: those it knows.
        BuildITRValues(*table, FrameBytes(sample::Bytes{2, 32, 0x3F, 6, 0, 0, 20, 12, 0, 0, 0, 0, 12}), m_refrigerant);
        for (int field : {37, 39, 46, 47, 48, 49})
            EXPECT_EQ(g_ItrText[field], "-") << field;
        EXPECT_EQ(g_ItrText[35], "OFF");
        EXPECT_EQ(g_ItrText[22], "12");
    }
    EXPECT_NE(g_ItrText[187], "0.00 kg") << "no system is empty";
    BuildITRValues(kReportPage14, FrameBytes(sample::Bytes{2, 31, 'm', 7, 12, 2}), m_refrigerant);
    EXPECT_EQ(g_ItrText[119], "-");
}

struct Writer {
    bool (*write)();
    const char* templateName;
    int lastField;
    std::size_t mostLines;
};
constexpr Writer kWriters[] = {{WriteItrHtml, "sample.html", 129, 700},
                               {WriteItrHtml2, "sample2.html", 122, 700},
                               {WriteItrHtml3, "sample3.html", 186, 800},
                               {WriteNewItrHtml, "sample3.html", 209, 900}};

TEST_F(Reports, TheShippedTemplatesTakeEveryFieldAndNeedNothingElse)
{
    NumberTheFields();
    for (const Writer& writer : kWriters) {
        SCOPED_TRACE(writer.lastField);
        Ship(writer.templateName);
        ASSERT_TRUE(writer.write());
        const std::string html = Written();
        for (int n = 0; n < 210; ++n)
            EXPECT_EQ(html.find(g_ItrText[n]) != html.npos, n <= writer.lastField) << n;
        for (const char* unwanted : {"%ITR", "src=", "href=", "url(", "@import"})
            EXPECT_EQ(html.find(unwanted), html.npos) << unwanted;
        EXPECT_NE(html.find("charset=\"UTF-8\""), html.npos);
    }
}

TEST_F(Reports, MarksAreTakenInTheirOrder)
{
    NumberTheFields();
    const struct {
        int writer;
        const char *text, *report;
    } cases[] = {
        {0, "%ITR_0\r\n\n°x%ITR_2y%ITR_1z%ITR_1", "[0]\r\n\r\n°x[2]y[1]z[1]\r\n"},
        {0, "%ITR_0\n%ITR_0 %ITR_2 %ITR_12\n%ITR_1\n", "[0]\r\n%ITR_0 %ITR_2 %ITR_12\r\n[1]\r\n"},
        {0, "%ITR_132 %ITR_129 %ITR_133 %ITR_128", "[132] [129] %ITR_133 %ITR_128\r\n"},
        {1, "%ITR_122 %ITR_121 %ITR_123", "[122] %ITR_121 %ITR_123\r\n"},
        {2, "%ITR_185 %ITR_184 (%ITR_187%ITR_209) %ITR_4", "[185] [184] () %ITR_4\r\n"},
        {3, "%ITR_190 %ITR_4 %ITR_40 %ITR_5\n%ITR_4 %ITR_23", "[190] [4] %ITR_40 %ITR_5\r\n[4] [23]\r\n"},
        {3, "%ITR_0 %ITR_210 %ITR_00 %ITR_99999999999 %s %ITR_", "[0] %ITR_210 %ITR_00 %ITR_99999999999 %s %ITR_\r\n"},
    };
    for (const auto& c : cases) {
        SetFile(kWriters[c.writer].templateName, c.text);
        EXPECT_TRUE(kWriters[c.writer].write());
        EXPECT_EQ(Written(), c.report);
    }
}

TEST_F(Reports, WhatFailsIsToldAndAnOlderReportStays)
{
    for (const Writer& writer : kWriters) {
        s_told.clear();
        g_ItrPath = m_home / "report.html";
        SetFile("report.html", "older");
        RemoveFile(m_home / writer.templateName);
        EXPECT_FALSE(writer.write());
        SetFile(writer.templateName, "%ITR_0" + std::string(writer.mostLines + 1, '\n'));
        EXPECT_FALSE(writer.write());
        EXPECT_EQ(Written(), "older");

        SetFile(writer.templateName, "%ITR_0" + std::string(writer.mostLines, '\n'));
        EXPECT_TRUE(writer.write());
        EXPECT_EQ(Written().size(), 2 * writer.mostLines);

        g_ItrPath = m_home / "gone/report.html";
        EXPECT_FALSE(writer.write());
        EXPECT_EQ(s_told,
                  (std::vector<std::string>{
                      "TXT_REPORT_ERROR2\n" + m_home / writer.templateName + "\nTXT_REPORT_TEMPLATE_BACK",
                      "TXT_REPORT_ERROR1", "TXT_REPORT_NOT_WRITTEN\n" + g_ItrPath + "\nNo such file or directory"}));
    }
}
} // namespace
