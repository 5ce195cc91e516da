#include "common/SensorTable.h"
#include "controllers/report/PureParsers.h"
#include "controllers/report/ReportPixo4.h"
#include "controllers/report/ReportTemplate.h"
#include "tests/controllers/FileTest.h"
#include "tests/controllers/HubTest.h"

#include <map>

namespace
{
using Texts = std::vector<std::string>;
using Items = std::vector<std::pair<int, std::string>>;
constexpr const char* kTemplate = "ITR_format_aeris_s_hp.html";

// Byte n holds 100 + n.
sample::Bytes Page(int length, const std::map<int, int>& changed)
{
    sample::Bytes page(length);
    for (int place = 0; place < length; ++place)
        page[place] = std::uint8_t(changed.contains(place) ? changed.at(place) : 100 + place);
    return page;
}

Items Parsed(IPureParser& parser, const sample::Bytes& page)
{
    EXPECT_TRUE(parser.setData(FrameBytes(page)));
    DataList list;
    parser.parsingToDataList(list);
    Items items;
    for (const DataItem& item : list.Items())
        items.emplace_back(item.Id(), item.GetValueText());
    return items;
}

std::string G(double value)
{
    return Format("%g", value);
}
std::string Air(int code)
{
    return G(g_AirSensorTable[code] / 10.0);
}
std::string Pipe(int code)
{
    return G(g_PipeSensorTable[code] / 10.0);
}

class NamedReport : public FileTest
{
};

TEST_F(NamedReport, ItemsKeepWholeNumbersWhole)
{
    DataList list;
    list.AddItem({1000, DataItem::Unit::C, 23.5f});
    list.AddItem({7, -2.0f});
    list.AddItem({7, "second"});
    list.AddItem({8, 1234567.0f});
    EXPECT_EQ(list.Find(1000).ToText(), "ID:1000,UNIT:C,TYPE:FLOAT,DATA:23.5");
    EXPECT_EQ(list.Find(7).ToText(), "ID:7,TYPE:INT,DATA:-2");
    EXPECT_EQ(list.Find(8).GetValueText(), "1234567");
    EXPECT_EQ(list.Find(9).ToText(), "Error Data");
    EXPECT_EQ(list.Find(9).GetValueText(), "-1");
}

TEST_F(NamedReport, PagesOfTheCompactUnits)
{
    VexilParserForPixo4 parser(m_refrigerant);
    g_bAltCapacityTable = 1;
    // clang-format off
    EXPECT_EQ(Parsed(parser, Page(44, {{0, 2}, {1, 44}, {2, 'x'}, {3, 0x85}, {20, 0}, {37, 0x04}})), (Items{
        {2012, Air(118)}, {2003, Air(124)}, {2013, "2"}, {2014, "111"}, {2015, "136"}, {2007, "132"}, {2019, "0"},
        {122400, "1"}, {100117, "104"}, {100217, "105"}, {100317, "1060"}, {100417, "1070"}, {100517, "1080"},
        {100617, "1090"}, {100717, "880"}, {100817, "896"}, {100917, G(m_refrigerant.HighPressure8(114))},
        {101017, G(m_refrigerant.LowPressure8(115))}, {122117, G(m_refrigerant.HighSatTemp8(114))},
        {101117, G(g_DischargeSensorTable[116])}, {101217, G(g_SuctionSensorTable[117] / 10.0)}, {101317, Air(118)},
        {101417, Pipe(119)}, {101517, "-"}, {101617, Pipe(122)}, {101717, "25"}, {101817, "630"}, {101917, "25.4"},
        {102017, "640"}, {102117, "-127"}, {120517, "131"}, {102617, "136"}, {102717, "0"}, {102817, "1"},
        {102917, "1"}, {103617, "2"}}));
    EXPECT_EQ(Parsed(parser, Page(44, {{0, 2}, {1, 44}, {2, 'x'}, {3, 8}})).front(), Items::value_type(100102, "104"));

    // The same page of an Aeris M, which has another suction sensor.
    g_Proto.nModelType = Type::AerisM;
    const Items ofM = Parsed(parser, Page(44, {{0, 2}, {1, 44}, {2, 'x'}, {3, 8}}));
    EXPECT_EQ(std::ranges::count(ofM, Items::value_type(101202, Pipe(117))), 1);

    // A new board has few records.
    sample::Bytes none(44);
    std::ranges::copy(sample::Bytes{2, 44, 'x', 0x80}, none.begin());
    for (const auto& [id, text] : Parsed(parser, none))
        EXPECT_TRUE(text == "-" || id == 2019 || id == 122400) << id << " " << text;

    // A sensor of pressure tells 0 kPa as code 25 or 26. Code 0 is a broken cable.
    const Items broken = Parsed(parser, Page(44, {{0, 2}, {1, 44}, {2, 'x'}, {3, 8}, {14, 0}, {15, 0}}));
    for (const int id : {100902, 101002, 122102})
        EXPECT_EQ(std::ranges::count(broken, Items::value_type(id, "-")), 1) << id;

    EXPECT_TRUE(parser.setCount(3));
    EXPECT_FALSE(parser.setCount(0));
    EXPECT_EQ(Parsed(parser, Page(44, {{0, 2}, {1, 44}, {2, 'y'}, {3, 0x80}, {16, 0}})), (Items{
        {111117, Pipe(105)}, {111217, Pipe(106)}, {111317, "1080"}, {111417, Air(104)}, {122217, Air(110)}, {3001, "109"},
        {112117, Pipe(112)}, {112217, Pipe(113)}, {112317, "1150"}, {112417, Air(111)}, {122237, Air(117)},
        {112517, Pipe(119)}, {113217, Pipe(120)}, {113317, "1220"}, {113417, Air(118)}, {122257, Air(124)}, {3003, "123"}}));
    EXPECT_EQ(Parsed(parser, Page(44, {{0, 2}, {1, 44}, {2, 'z'}, {3, 0x80}})), Items());

    none[2] = 'y'; // these rooms had no power: whether they have an error is not known either
    EXPECT_EQ(Parsed(parser, none).size(), 18u);
    for (const auto& [id, text] : Parsed(parser, none))
        EXPECT_EQ(text, "-") << id;

    parser.setCount(64);
    EXPECT_EQ(Parsed(parser, Page(44, {{0, 2}, {1, 44}, {2, 'z'}, {3, 0}})).size(), 25u);
    const Items last = Parsed(parser, Page(44, {{0, 2}, {1, 44}, {2, 'z'}, {3, 0x80}}));
    ASSERT_EQ(last.size(), 30u);
    EXPECT_EQ(Items(last.end() - 6, last.end()), (Items{
        {120117, Pipe(133)}, {120217, Pipe(134)}, {120317, "1360"}, {120417, Air(132)}, {122397, Air(138)}, {30010, "137"}}));
    // clang-format on
}

TEST_F(NamedReport, PagesOfTheSinglePackages)
{
    ParserForSingle parser;
    // clang-format off
    const Items first = Parsed(parser, Page(150, {{0, 0x11}, {2, 150}, {3, 1}, {21, 'S'}, {22, '1'}, {23, '-'}, {24, 'X'},
                                                  {35, 1}, {36, 2}, {37, 3}, {38, 14}, {119, 0x05}}));
    ASSERT_EQ(first.size(), 59u);
    EXPECT_EQ(Items(first.begin(), first.begin() + 32), (Items{
        {2009, "01020314"}, {2008, "139"}, {2010, "9FA0"}, {2020, "S1"}, {2021, "hijklmnopqrstuv"}, {2006, "163"},
        {120700, "164"}, {120701, "165"}, {120702, Air(168)}, {120703, Air(169)}, {2013, "170"}, {120903, "173"},
        {2015, "172"}, {120704, "44976"}, {120705, "45490"}, {120706, "179"}, {120707, "1800"}, {120708, "1810"},
        {120709, Air(182)}, {120710, G(g_DischargeSensorTable[183])}, {120711, Pipe(184)},
        {120712, G(g_HighRangeSensorTable2[185])}, {120713, Pipe(186)}, {120714, Pipe(187)}, {120715, "37.8"},
        {120716, "328"}, {120717, "950"}, {120718, "955"}, {120719, "192"},
        {120851, "1"}, {120801, "73"}, {120881, "202"}}));
    EXPECT_EQ(Items(first.end() - 3, first.end()), (Items{{120860, "0"}, {120810, "5"}, {120890, "220"}}));

    const Items last = Parsed(parser, Page(150, {{0, 0x11}, {2, 150}, {3, 4}, {119, 'M'}, {134, 'N'}}));
    ASSERT_EQ(last.size(), 28u);
    EXPECT_EQ(last[0], Items::value_type(120728, "104"));
    EXPECT_EQ(Items(last.end() - 7, last.end()), (Items{
        {120731, "212"}, {120767, Air(213)}, {120743, Pipe(214)}, {120755, Pipe(215)}, {120779, "55513"},
        {122012, "M"}, {120791, "N"}}));
    // clang-format on
}

TEST_F(NamedReport, ARefusedPageChangesNothing)
{
    ParserForSingle single;
    VexilParserForPixo4 pixo(m_refrigerant);
    DataList list;
    for (const sample::Bytes& page :
         {Page(150, {{0, 0x11}, {2, 151}, {3, 1}}), Page(150, {{0, 0x11}, {2, 150}, {3, 0}}),
          Page(150, {{0, 0x11}, {2, 150}, {3, 5}}), Page(1025, {{0, 0x11}, {2, 150}, {3, 1}}),
          Page(44, {{0, 2}, {1, 45}, {2, 'x'}}), Page(44, {{0, 2}, {1, 44}, {2, 'w'}}),
          Page(44, {{0, 3}, {1, 44}, {2, 'x'}}), Page(0, {})}) {
        for (IPureParser* parser : std::initializer_list<IPureParser*>{&single, &pixo}) {
            EXPECT_FALSE(parser->setData(FrameBytes(page)));
            parser->parsingToDataList(list);
        }
    }
    EXPECT_TRUE(list.Items().empty());
}

TEST_F(NamedReport, NamesGiveWayToTheirItems)
{
    EXPECT_EQ(ReportTemplate("", {}, REPORT_TYPE_ITR).Placeholders().size(), 1829u);
    EXPECT_EQ(ReportTemplate("", {}, REPORT_TYPE_SINGLE_NEW_ITR).Placeholders().size(), 1967u);
    DataList list;
    const Items items = {{1008, "<b> & TEXT_INSTALLER_NAME"},
                         {1002, "I"},
                         {120664, "capacity"},
                         {112503, "third"},
                         {122397, "tenth"},
                         {120701, "second"},
                         {120729, "unit 10"},
                         {120890, "code"},
                         {122001, "one"},
                         {121012, "twelve"}};
    for (const auto& [id, text] : items)
        list.AddItem({id, text});
    const struct {
        int type;
        const char *text, *report;
    } cases[] = {
        {1001, "°TEXT_INSTALLER_NAME,TEXT_INSTALLER_NAMETEXT_INSTALLER_NAME", "°I,II"},
        {1001, "TEXT_SITE_NAME", "&lt;b&gt; &amp; TEXT_INSTALLER_NAME"},
        {1001, "TEXT_ITR_IDU_CAPA_64 TEXT_ITR_IDU_CAPA_63", "capacity TEXT_ITR_IDU_CAPA_63"},
        {1001, "ID_FDD_IDU3_PIPE_IN_03 ID_FDD_IDU10_BEFORE_AIR_TEMP_17", "third tenth"},
        {1001, "ID_ITR_CONNECTED_IDU_NUM", "ID_ITR_CONNECTED_IDU_NUM"},
        {1002, "ID_ITR_CONNECTED_IDU_NUM ID_ITR_IDU_CAPA_010 ID_ITR_PRODUCT_ERROR_CODE_10", "second unit 10 code"},
        {1002, "ID_ITR_IDU_MODEL_NAME_12 ID_ITR_IDU_MODEL_NAME_13", "twelve one3"},
        {0, "TEXT_INSTALLER_NAME", ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ReportTemplate(c.text, list, c.type).Render(), c.report);
}

TEST_F(NamedReport, TheFileAndWhatThePagesDoNotCarry)
{
    g_ItrPath = m_home / "report.html";
    const auto written = [] { return ReadWholeFile(g_ItrPath).value_or(""); };
    SetFile("report.html", "older");
    EXPECT_FALSE(WriteItrReport({}));
    EXPECT_EQ(written(), "older");
    ASSERT_EQ(s_told.size(), 1u);
    EXPECT_TRUE(s_told[0].starts_with(GetText("TXT_REPORT_ERROR2")));

    SetFile(kTemplate,
            "\xEF\xBB\xBFTEXT_LANG_TYPE TEXT_UNIT_TEMP TEXT_UNIT_PRESSURE TEXT_UNIT_CALORY TEXT_MODEL_NAME\r\n"
            "TEXT_WRITE_DATE\nTEXT_VARO_VERSION ID_ITR_REFRIGERANT_CHECK ID_ITR_ODU_EEV_CHECK "
            "ID_ITR_IDU_EEV_CHECK|TEXT_SITE_NAME|TEXT_USER_MODEL_NAME|TEXT_INSTALLER_NAME|"
            "TEXT_DISTRIBUTOR_NAME|ID_ITR_IDU_MODEL_NAME_64|");
    g_Setup.SiteName = "S";
    g_Setup.ModelName = "M";
    g_Setup.Installer = "I";
    g_Setup.Distributor = "D";
    g_Setup.Press = 2;
    g_Proto.nModelType = Type::AerisM;
    EXPECT_TRUE(WriteItrReport({}));
    EXPECT_EQ(
        written(),
        "\xEF\xBB\xBF"
        "ENG C KPA KW Aeris M\r\nMonday, March 02 09:00:00, 2026\r\n8.3.6 No result No result No result|S|M|I|D||");
    SetText("TXT_LANG", "KOR");
    g_Setup.Temp = g_Setup.Press = g_Setup.Calory = 1;
    g_Proto.nModelType = Type::AerisS_HS;
    EXPECT_TRUE(WriteItrReport({}));
    EXPECT_EQ(
        written(),
        "\xEF\xBB\xBF"
        "KOR F PSI KBTU Aeris S HS\r\n2026년 03월 02일 09:00:00\r\n8.3.6 No result No result No result|S|M|I|D||");

    std::string wide = "\xFF\xFE";
    for (const char c : std::string("\xB0TEXT_UNIT_TEMP"))
        wide += {c, '\0'};
    SetFile(kTemplate, wide);
    EXPECT_TRUE(WriteItrReport({}));
    EXPECT_EQ(written(), "\xEF\xBB\xBF°F");

    g_ItrPath = m_home / "gone/report.html";
    EXPECT_FALSE(WriteItrReport({}));
    EXPECT_TRUE(s_told.back().starts_with(GetText("TXT_REPORT_NOT_WRITTEN")));
}

TEST_F(NamedReport, ModeAndErrorsStandInTheText)
{
    Ship(kTemplate);
    g_ItrPath = m_home / "report.html";
    const struct {
        int mode, error;
        const char *modeText, *errorText;
    } cases[] = {{0, 0, "Off", "None"}, {1, 21, "Cooling", "21"}, {2, 105, "Heating", "105"}, {3, 0, "3", "None"}};
    for (const auto& c : cases) {
        VexilParserForPixo4 parser(m_refrigerant);
        parser.setCount(2);
        DataList list;
        for (const sample::Bytes& page :
             {Page(44, {{0, 2}, {1, 44}, {2, 'x'}, {3, 128}, {36, c.error}, {41, c.mode << 6}}),
              Page(44, {{0, 2}, {1, 44}, {2, 'y'}, {3, 128}, {9, c.error}, {16, 7}})}) {
            ASSERT_TRUE(parser.setData(FrameBytes(page)));
            parser.parsingToDataList(list);
        }
        ASSERT_TRUE(WriteItrReport(list));
        const std::string text = sample::TextOfPage(ReadWholeFile(g_ItrPath).value());
        // The valves of the indoor units stand before their errors.
        for (const std::string& part : {Format(" Mode %s ", c.modeText), Format(" ODU error %s ", c.errorText),
                                        Format(" 1080 %s 2 ", c.errorText), Format(" 1150 7 3 ")})
            EXPECT_NE(text.find(part), text.npos) << part;
    }
}

// ---- From the request to the file

class CompactReport : public HubTest
{
protected:
    std::string Save()
    {
        peer->m_requests.clear();
        boxes.clear();
        RemoveFile(home / "report.HTML");
        g_Parser.SaveItrReport();
        return ReadWholeFile(home / "report.HTML").value_or("no file");
    }
    void ExpectData()
    {
        EXPECT_FALSE(AnyTransfer());
        peer->m_requests.clear();
        EXPECT_TRUE(Until(15'000, [this] { return CountRequests("02 0E 02") > 1; }));
    }
    void UseShortTemplate()
    {
        ReplaceWholeFile(home / kTemplate,
                         "TEXT_PRODUCT_NUM TEXT_SERIAL_NUM TEXT_ITR_ODU_CAPA TEXT_ITR_MAIN_SW_VERSION "
                         "TEXT_ITR_EEPROM_SW_VERSION ID_BB_FAN1_TARGET_01 ID_BB_FAN2_CURRENT_17 ID_FDD_IDU5_EEV_09 "
                         "ID_FDD_IDU6_EEV_17 ID_FDD_IDU7_EEV_17 TEXT_ITR_IDU_CAPA_05 [ID_ITR_IDU_SERIAL_NUM_06]"
                         "[ID_ITR_IDU_MODEL_NAME_07][TEXT_ITR_IDU_CAPA_07]");
    }
    static constexpr const char* kFilled =
        "\xEF\xBB\xBF"
        "CS4P060 S32A0001 10 2.14.0 1.3.4 720 710 220 0 ID_FDD_IDU7_EEV_17 12 [I32A0001][][]";
};

TEST_F(CompactReport, SerialNumbersAndThenFiftyOnePages)
{
    ConnectAndPoll("32");
    UseShortTemplate();
    g_IduStatus[7].nCapacity = 9; // the last system had seven rooms
    EXPECT_EQ(Save(), kFilled);
    Texts requests, expected;
    for (const Peer::Request& request : peer->m_requests)
        if (request.bytes[2] != 0x02)
            requests.push_back(Format("%02X %02X", request.bytes[2], request.bytes[3]));
    expected = {"01 00", "20 00"};
    for (int idu = 1; idu <= 6; ++idu)
        expected.push_back(Format("21 %02X", idu));
    for (int page = 0; page < 51; ++page)
        expected.push_back(Format("%02X %02X", 4 + page / 17, page % 17 * 8));
    EXPECT_EQ(requests, expected);
    ExpectData();

    for (const char* fault : {"lose good=4 02 2C 78", "spoil good=16 02 2C 7A", "cut times=2 02 2C 79",
                              "noise times=17 02 2C 79", "delay ms=1200 good=16 02 2C 78", "lose good=2 02 .. 8D"}) {
        SCOPED_TRACE(fault);
        Disturb(fault);
        EXPECT_EQ(Save(), kFilled);
        EXPECT_EQ(boxes, Texts());
        ExpectData();
    }
}

TEST_F(CompactReport, WhatBreaksOffIsToldAndTheNextOneIsWhole)
{
    ConnectAndPoll("32");
    UseShortTemplate();
    for (const int ticks : {1, 25}) { // in the serial numbers, in the pages
        cancelAfter = ticks;
        EXPECT_EQ(Save(), "no file");
        EXPECT_EQ(boxes, Texts{GetText("TXT_REPORT_NOT_SAVED")});
        EXPECT_EQ(CountRequests("02 0E 04") > 0, ticks > 1);
        ExpectData();
    }
    cancelAfter = -1;
    Disturb("lose good=5 times=4 02 2C 79");
    EXPECT_EQ(Save(), "no file");
    ASSERT_FALSE(boxes.empty());
    EXPECT_TRUE(boxes.back().ends_with(GetText("TXT_REPORT_NOT_SAVED")));
    ExpectData();
    EXPECT_EQ(Save(), kFilled);
}

TEST_F(CompactReport, TheShippedTemplateNamesOnlyWhatASystemCanFill)
{
    for (const char* system : {"32", "33", "34"}) {
        PeerSystem unit;
        ASSERT_EQ(unit.Load(Format(SOURCE_DIR "/tests/peer/%s.peer", system)), "");
        for (PeerSystem::Answer& answer : unit.answers)
            if (PeerBytes& frame = answer.turns[0][0]; frame[2].value == 0x64)
                frame[28].value = 10; // as many indoor units as the pages have room for
        Connect(std::move(unit));
        ASSERT_TRUE(Until(200'000, [] { return g_FirstCycleDone == 1; }));
        std::string html = Save();
        EXPECT_NE(html.find("I32A0001"), html.npos) << system;
        ReplaceAll(html, "^=\"ID_\"", ""); // the style sheet looks for what is left
        for (const char* unwanted : {"ID_", "TEXT_", "src=", "href=", "url(", "@import"})
            EXPECT_EQ(html.find(unwanted), html.npos) << unwanted;
        StartAnew();
    }
}
} // namespace
