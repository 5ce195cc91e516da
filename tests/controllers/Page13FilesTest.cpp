#include "controllers/blackbox/BlackBoxFile.h"
#include "controllers/blackbox/BlackBoxes.h"
#include "controllers/report/Reports.h"
#include "tests/controllers/FileTest.h"

namespace
{
class Page13Files : public FileTest
{
protected:
    void SetUp() override
    {
        FileTest::SetUp();
        m_refrigerant.Build("R410A", false);
    }
    void Build(const ReportTable& table, const sample::Bytes& page)
    {
        BuildITRValues(table, FrameBytes(page), m_refrigerant);
    }
};

TEST_F(Page13Files, EveryColumnOfTheBlackBoxes)
{
    const struct {
        std::vector<int> types; // the first names the expected file
        const BlackBoxTable& table;
        int parts;
    } cases[] = {
        {{Type::NeritII, Type::AerisII_MM, Type::AerisII_MS, Type::NeritS, Type::NeritII_HR}, kBlackBoxPage13, 8},
        {{Type::Pixo, Type::HighTemp}, kBlackBoxPage13, 8},
        {{Type::Orbel}, kBlackBoxOrbel4, 10}};
    for (const int type : TypesWithBlackBox(true))
        if (const auto* const c =
                CaseOf(type, cases, "Add it to the cases of tests/controllers/Page13FilesTest.cpp.")) {
            const std::string path = m_home / Format("%d.csv", type);
            g_Proto.nModelType = type;
            for (const bool imperial : {false, true}) {
                g_Setup.Temp = g_Setup.Press = imperial;
                BlackBoxFile file(c->table, m_refrigerant, path);
                for (int record = 0; record < 4; ++record) {
                    for (int part = 0; part < c->parts; ++part) {
                        sample::Bytes reply = sample::RecordFrame(17, record, part);
                        reply[1] = imperial ? 0x80 : 0; // Orbel: the second download has the newer layout
                        file.AddPart(FrameBytes(reply));
                    }
                    ASSERT_TRUE(file.SaveBlackBox(record));
                }
            }
            ExpectBlackBox(path, type, c->types[0]);
        }
}

TEST_F(Page13Files, UnitsThatHaveMeasuredNothingHaveNoValues)
{
    g_System.UnitOfODU = 2; // M is there, S1 had no power, S2 is not there, and S3 is not counted
    for (const auto& [table, parts] : {std::pair{&kBlackBoxPage13, 8}, {&kBlackBoxOrbel4, 10}}) {
        BlackBoxRecord record = {std::vector(parts, sample::Bytes(17))};
        for (const int unit : {0, 3})
            record.parts[parts == 8 ? unit : 2 * unit] = sample::Frame(17, 0);
        BlackBoxLine line(m_refrigerant);
        table->FormatBlackBoxRow(line, record);
        const std::string head = line.Names();
        const auto names = Split(head, ','), fields = Split(line.Fields(), ',');
        ASSERT_EQ(names.size(), fields.size());
        for (std::size_t n = 0; n < names.size(); ++n)
            EXPECT_EQ(fields[n] == "-", names[n].find("(S1)") != names[n].npos || names[n].ends_with("(S2)"))
                << names[n];

        BlackBoxLine unused(m_refrigerant); // a new board has few records
        table->FormatBlackBoxRow(unused, {std::vector(parts, sample::Bytes(17))});
        EXPECT_EQ(unused.Fields().find_first_not_of(",-"), std::string::npos) << unused.Fields();
    }
}

TEST_F(Page13Files, EveryFieldOfTheReports)
{
    const std::pair<const ReportTable*, const char*> forms[] = {
        {&kReportVanta2, "pixo"}, {&kReportPixo, "pixo"}, {&kReportOrbel4, "orbel4"}};
    Ship("sample.html");
    g_ItrPath = m_home / "report.html";
    for (const auto& [table, form] : forms)
        for (const bool imperial : {false, true}) {
            SCOPED_TRACE(Format("%s, imperial %d", form, imperial));
            ClearReportedTexts();
            g_Setup.Temp = g_Setup.Press = imperial;
            for (int number = 242; number <= 255; ++number) {
                sample::Bytes page = sample::Frame(17, number);
                page[0] = std::uint8_t(number);
                if (number == 250)
                    page[14] = 0xB5;
                if (number == 251)
                    page[7] = 1, page[8] = 64;
                Build(*table, page);
            }
            sample::Fields expected = sample::ExpectedFields(form, imperial);
            if (table == &kReportVanta2)
                expected[40] = "1,3,";
            for (std::size_t n = 0; n < expected.size(); ++n)
                EXPECT_EQ(g_ItrText[n], expected[n]) << "field " << n;
            ASSERT_TRUE(table->WriteHtml());
            const std::string html = ReadWholeFile(g_ItrPath).value();
            if (imperial && table == &kReportOrbel4)
                EXPECT_EQ(sample::UnitsOfMeasure(html), "°F psi ");
            else
                EXPECT_EQ(sample::UnitsOfMeasure(html), "°C kPa ");
            std::string metric = html;
            ReplaceAll(metric, "°F", "°C");
            ReplaceAll(metric, "psi", "kPa");
            EXPECT_TRUE(metric == sample::ExpectedHtml("sample.html", expected));
        }
}

TEST_F(Page13Files, ZerosAndVerdicts)
{
    const struct {
        sample::Bytes page;
        std::vector<std::pair<int, std::string>> fields;
    } cases[] = {
        {{244}, {{7, "-"}, {9, "-"}, {27, "-"}}},
        {{245}, {{28, "-"}, {33, "-"}}},
        {{246}, {{78, "0.0"}, {50, "-"}}},
        {{250}, {{40, "0"}}},
        {{251, 0, 0, 0, 0, 0, 0, 1, 61}, {{128, GetText("TXT_REPORT_MESSAGE1")}}},
        {{251, 0, 0, 0, 0, 0, 0, 1, 65}, {{128, GetText("TXT_REPORT_MESSAGE5")}}},
        {{251, 0, 0, 0, 0, 0, 0, 1, 70}, {{128, GetText("TXT_REPORT_MESSAGE3")}}},
        {{251, 0, 0, 0, 0, 0, 0, 2, 61}, {{6, "HEATING"}, {128, "-"}}},
        {{251}, {{6, "Unknown"}, {128, "-"}}},
    };
    g_Setup.Temp = g_Setup.Press = 1;
    for (const ReportTable* table : {&kReportVanta2, &kReportOrbel4})
        for (const auto& c : cases) {
            Build(*table, c.page);
            for (const auto& [field, text] : c.fields)
                EXPECT_EQ(g_ItrText[field], text) << "field " << field;
        }
}
} // namespace
