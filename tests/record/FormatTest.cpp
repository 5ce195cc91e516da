#include "record/Fields.h"
#include "record/RecordNames.h"
#include "tests/record/Recordings.h"

namespace
{
std::string Commas(int count)
{
    return std::string(count, ',');
}
} // namespace

TEST_F(Recordings, TheFilesByteForByte)
{
    Connect(Type::Aeris5_HR, {2, 9, 1});
    g_Setup.Distributor = "Kim";
    g_Setup.Installer = "Lee";
    g_Setup.ModelName = "Roof";
    g_Setup.SiteName = "Tower";
    g_Setup.Temp = 1;
    g_Setup.Press = 2;
    bExistNEWHRU = 1;
    g_System.SpecialIduCount[kDXC] = 2;
    Put(StatusCell(1), "2");
    Put(StatusCell(3), "105-2");
    for (int item = 5; item <= 9; ++item)
        Put(StatusCell(item), Format("%d.1/%d.2", item, item));
    Label({1, 1, 1, 1, 1}, "Target");
    Put({1, 1, 1, 1, 2}, "2800");
    Label({1, 1, 1, 1, 3}, "High");
    Put({1, 1, 1, 1, 4}, "2790/2810");
    Label({1, 4, 1, 1, 1}, "Set/is");
    Put({1, 4, 1, 1, 2}, "60/58");
    Put({1, 4, 1, 1, 3}, "30");
    Label({1, 2, 1, 0, 2}, "Size");
    Put({1, 2, 1, 9, 2}, "12");
    Label({7, 1, 1, 64, 1}, "Last");
    Put({7, 1, 1, 64, 2}, "7");
    Label({5, 1, 1, 1, 1}, "DXC");
    Label({5, 1, 1, 3, 1}, "Air");
    Put({5, 1, 1, 2, 2}, "5");
    Put({5, 1, 1, 2, 3}, "8");
    Put({5, 1, 1, 3, 3}, "21.5");
    ASSERT_TRUE(recorder.BeginRecording(folder.Path(), "S"));
    clock.Advance(1000);
    ASSERT_TRUE(recorder.WriteRow());

    const auto file = [](std::string table, std::string head, std::string row) {
        return "\xEF\xBB\xBFZazer " + table +
               " Data,Time Interval = 2 sec,Save Start Time:,\"Monday, March 02 09:00:00, 2026\",,,,,"
               "Do not change this file or VARO cannot play it back\r\n"
               "System Info:,Aeris H/R,Aeris 5 HR,R410A,2Unit,Default Unit:,\"C , kPa , m3/h , kBtu/h\","
               "User's Unit:,\"F , kgf/cm2 , m3/h , kW\"\r\n"
               "Distributor:,Kim,Version:,\"5.1,5.2\",VARO:,8.3.6,External:,\"6.1,6.2\"\r\n"
               "Installer:,Lee,EEPROM:,\"7.1,7.2\",COMP:,\"8.1,8.2\",FAN:,\"9.1,9.2\"\r\n"
               "Model:,Roof,IDU NUM:,9,Connect:,ODU\r\n"
               "Site:,Tower,Hrunit NUM:,1.,AWHP:,0,DXC:,2;5;8,FAU:,0,GHU:,0,WHU:,0,CASCADE:,0,SHOWCASE:,0,\r\n"
               "siter,time,Mode,Error,Error unit" +
               head + "\r\n1,09:00:01,2,105,2" + row + "\r\n";
    };
    EXPECT_EQ(Names(), "S_FDD.csv S_HR1.csv S_IDU1.csv S_IDU2.csv S_ODU1.csv S_ODU2.csv S_SIDU1.csv");
    // Summary 5 + 8 + 7, on and off 40, actuators 4 + 26, sensors 42.
    EXPECT_EQ(Bytes("S_ODU1.csv"),
              file("ODU1",
                   ",Target,,,,,High_M,High_S1" + Commas(53) + ",Set/is_M,Set/is_M,Set/is_S1,Set/is_S1" + Commas(68),
                   ",2800,,,,,2790,2810" + Commas(53) + ",60,58,30," + Commas(68)));
    EXPECT_EQ(Bytes("S_ODU2.csv"), file("ODU2", Commas(58), Commas(58)));
    EXPECT_TRUE(Lines("S_IDU2.csv")[6].starts_with("siter,time,Mode,Error,Error unit,Size9,"));
    EXPECT_EQ(Lines("S_IDU2.csv")[7], "1,09:00:01,2,105,2,12" + Commas(17));
    EXPECT_EQ(Bytes("S_HR1.csv"), file("HR1", Commas(62) + ",HR1_Last", Commas(62) + ",7"));
    EXPECT_EQ(Bytes("S_SIDU1.csv"), file("SIDU1", ",DXC,Air" + Commas(29) + ",DXC,Air" + Commas(29),
                                         ",5" + Commas(30) + ",8,21.5" + Commas(29)));
    EXPECT_EQ(Bytes("S_FDD.csv"), file("FDD", Commas(14), Commas(14)));
}

TEST_F(Recordings, TablesAndFieldsByModelType)
{
    const struct {
        int type;
        UnitCounts counts;
        int special;
        const char* fields; // behind the fixed five
    } kCases[] = {
        {Type::AerisIV, {1, 17, 0}, 0, "IDU1 144 IDU2 144 IDU3 18 ODU1 67 ODU2 29"},
        {Type::AerisIV_HR, {4, 1, 9}, 9, "HR1 248 HR2 31 IDU1 18 ODU1 256 ODU2 116 SIDU1 248 SIDU2 31"},
        {Type::Monobloc, {1, 1, 0}, 1, "IDU1 18 ODU1 67 ODU2 29 SIDU1 50"},
        {Type::QTCWater, {3, 1, 0}, 0, "IDU1 18 ODU1 201 ODU2 87"},
        {Type::GHP_III, {2, 1, 0}, 0, "ECU 72 FDD 14 IDU1 18 MISC 40 ODU1 132 ODU2 58"},
        {Type::GHP_III_HW, {1, 1, 0}, 0, "ECU 36 IDU1 18 MISC 40 ODU1 67 ODU2 29"},
        {Type::SlimJorin, {2, 1, 0}, 0, "IDU1 18 ODU1 133 ODU2 58"},
        {Type::PackageII_B, {2, 1, 0}, 0, "IDU1 18 ODU1 77 ODU2 29"},
        {Type::Davedu, {1, 1, 0}, 0, "IDU1 18 ODU1 67 ODU2 35"},
        {Type::QTCVantaII, {2, 1, 0}, 0, "IDU1 18 ODU1 154 ODU2 58"},
        {Type::VantaJorin, {2, 1, 0}, 0, "IDU1 18 ODU1 129 ODU2 58"},
        {Type::NeritIV,
         {1, 1, 0},
         0,
         "IDU1 18 ODU1 67 ODU2 29"}, // has the window of the fault detection, but not its table
    };
    for (const auto& c : kCases) {
        const TempFolder own;
        Connect(c.type, c.counts);
        g_System.SpecialIduCount[kAWHP] = c.special;
        ASSERT_TRUE(recorder.BeginRecording(own.Path(), "") && recorder.WriteRow() && recorder.CloseFiles());
        std::string fields;
        for (const std::string& name : ListFolder(own.Path())) {
            const std::string bytes = *ReadWholeFile(own / name);
            fields += Format(" %s %zu", NamePartOf(name).c_str(), Split(Split(bytes, '\n')[7], ',').size() - 5);
        }
        EXPECT_EQ(Trim(fields), c.fields) << c.type;
    }
}

TEST_F(Recordings, NamesOfTheSinglePackagesAndOfType56)
{
    for (const int section : {3, 4, 5, 8})
        for (const int sub : {1, 2})
            Label({1, section, sub, section == 4 ? 6 : 1, 1}, Format("%d/%d", section, sub));
    Label({1, 4, 2, 7, 1}, "last");
    const auto names = [&](int type) {
        Connect(type, {1, 1, 0});
        Record(1);
        std::string all;
        for (const char* name : {"Site_ODU1.csv", "Site_ODU2.csv"}) {
            const std::string head = Lines(name)[6];
            const auto fields = Split(head, ',');
            for (const std::string_view field : Fields(fields).subspan(5))
                if (!field.empty())
                    all += std::string(field) + ' ';
        }
        return all;
    };
    EXPECT_EQ(names(Type::Aeris5_H), "3/1 3/2 4/1 4/1 4/2 last 5/1 5/2 5/2 8/1 8/2 ");
    EXPECT_EQ(names(Type::PackageII_B), "3/1 3/2 4/1 4/1 4/2_S1 4/2_S1 last 5/1 5/1 5/2_S1 5/2_S1 8/1 8/2_S1 ");
    EXPECT_EQ(names(Type::Vizudi), "3/1 3/2_S1 4/1 4/1 4/2_S1 4/2_S1 last 5/1 5/1 5/2_S1 5/2_S1 8/1 8/2_S1 "
                                   "IDU fan input current IDU fan input voltage IDU fan DC voltage IDU fan limit "
                                   "Fan limited by_A Fan limited by_B ");
    EXPECT_TRUE(Lines("Site_ODU2.csv")[7].ends_with(",,,,-,-,-"));
}

// The smallest and the largest system of every model; labels that are empty, name a pair, or hold a comma.
TEST_F(Recordings, EveryCellOfEveryModelComesBack)
{
    for (int type = 0; type < kModelTypes; ++type)
        for (const bool largest : {false, true}) {
            const ModelType& model = GetModelType(type);
            // The many units are the same for all models.
            const bool many = largest && (type == Type::Aeris5_HR || type == Type::Monobloc);
            if (!model.Exists())
                continue;
            SCOPED_TRACE(Format("type %d, largest %d", type, largest));
            Connect(type, many ? model.most : UnitCounts{largest ? model.most.odu : 1, 1, 0});
            bExistNEWHRU = many;
            g_System.SpecialIduCount = {0, 0, many ? 30 : 0, 0, 0, many ? 33 : 0, 0, many};
            g_ItemStore.ClearAll();

            std::map<CellPlace, std::string> put;
            int count = 0;
            for (const RecordTable* table : TablesOf(ConnectedSystem()))
                for (RecordItem item : ItemsOf(ConnectedSystem(), *table)) {
                    const char* const kLabels[] = {"", "Set/is", "a,b"};
                    const std::string label = kLabels[++count % 3];
                    if (item.fixedName || (type == Type::QTCVantaII && table->kind == TableKind::Idu))
                        continue;
                    Label(item.label, label);
                    item.width = item.mayPair && label == "Set/is" ? 2 : 1;
                    item.ForEachCell([&](CellPlace cell, int fields) {
                        std::string text = std::to_string(put.size() % 61);
                        for (int n = 1; n < fields; ++n)
                            text += (n % 2 ? '/' : '\n') + std::to_string(n);
                        Put(cell, text);
                        EXPECT_TRUE(put.emplace(cell, cell.Text()).second);
                        EXPECT_NE(cell.Text(), ""); // the store has room for it
                    });
                }
            const TempFolder own;
            ASSERT_TRUE(recorder.BeginRecording(own.Path(), "S") && recorder.WriteRow() && recorder.CloseFiles());
            for (const std::string& name : ListFolder(own.Path())) {
                const std::string bytes = *ReadWholeFile(own / name);
                const auto lines = Split(bytes, '\n');
                EXPECT_EQ(std::ranges::count(lines[6], ','), std::ranges::count(lines[7], ',')) << name;
            }

            g_ItemStore.ClearAll();
            ASSERT_TRUE(player.Open(own.Path(), "S") && player.Step());
            EXPECT_EQ(player.Header().system.type, type);
            player.Close();
            for (const auto& [cell, text] : put)
                ASSERT_EQ(cell.Text(), text) << cell.group << '.' << cell.section << ' ' << cell.row;
        }
}

TEST_F(Recordings, TheHeaderComesBack)
{
    Connect(Type::Kesto5_HR, {3, 20, 2});
    g_Setup.Distributor = "Kim, Lee & Co,Version:,";
    g_Setup.Installer = "100%s %n \"sure\"";
    g_Setup.ModelName = "siter,time";
    g_Setup.SiteName = "서울, 2동";
    g_Setup.Period = 120;
    g_Setup.bIduLink = g_Setup.Temp = g_Setup.Press = g_Setup.Flux = g_Setup.Calory = 1;
    g_DataVersion = 5;
    g_System.SpecialIduCount[kSHOWCASE] = 1;
    g_SpecialIduList[kSHOWCASE][1] = 17;
    Put(StatusCell(5), "1.2/3.4\n5.6"); // the other versions have not come yet
    Put(StatusCell(9), "7/8\n9");
    Record(1);
    EXPECT_TRUE(Lines("Site_IDU3.csv")[0].ends_with("back,,,,,,,,,,,,Version5"));

    const SETUP_INFO was = g_Setup;
    ResetState();
    ASSERT_TRUE(player.Open(folder.Path(), "Site"));
    const RecordHeader& header = player.Header();
    const auto told = [](const SETUP_INFO& s) {
        return std::tie(s.Model1, s.Model2, s.Ref, s.Distributor, s.Installer, s.ModelName, s.SiteName, s.bIduLink,
                        s.Period, s.Temp, s.Press, s.Flux, s.Calory);
    };
    EXPECT_EQ(told(header.setup), told(was));
    EXPECT_EQ(header.system,
              (RecordedSystem{Type::Kesto5_HR, {3, 20, 2}, false, {{{}, {}, {}, {}, {}, {}, {}, {17}}}}));
    EXPECT_EQ(header.versions, (std::array<std::string, 5>{"1.2/3.4\n5.6", "", "", "", "7/8\n9"}));
    EXPECT_EQ(header.dataVersion, 5);
    EXPECT_EQ(g_DataVersion, 0);
}

TEST_F(Recordings, WordsAndSurplusValuesKeepTheirPlace)
{
    constexpr CellPlace kWord{1, 5, 1, 2, 2}, kKey{1, 5, 1, 3, 2}, kTwo{1, 5, 1, 4, 2}, kTexts{1, 1, 1, 1, 4};
    Connect(Type::Aeris5, {4, 1, 0});
    Put(kWord, "-", kLiteral);
    Put(kKey, "TXT_OVERLOAD", kTextKey);
    Put(kTwo, "10/20");
    Put(kTexts, "a%s/b\nc/d", kLiteral);
    Record(1);
    EXPECT_NE(Lines("Site_ODU1.csv")[7].find(",a%s,b,c,d,"), std::string::npos);

    g_ItemStore.ClearAll();
    for (const CellPlace cell : {kAir, kWord, kTwo})
        Label({1, 5, 1, cell.row, 1}, "Temperature", kTemperature);
    g_Setup.Temp = 1;
    ASSERT_TRUE(player.Open(folder.Path(), "Site") && player.Step());
    EXPECT_FLOAT_EQ(kAir.Find()->shown[0], 33.8f);
    EXPECT_FLOAT_EQ(kTwo.Find()->shown[1], 68);
    EXPECT_EQ(kWord.Find()->shown[0], 0); // not 32
    EXPECT_EQ(kKey.Text(), "TXT_OVERLOAD");
    EXPECT_EQ(kTexts.Text(), "a%s/b\nc/d");
}

TEST_F(Recordings, AChillerWithoutIndoorUnitsShowsNoTemperatureOfThem)
{
    Connect(Type::QTCVantaII, {1, 1, 0});
    Record(1);
    g_Setup.Temp = 1;
    ASSERT_TRUE(player.Open(folder.Path(), "Site") && player.Step());
    EXPECT_EQ(kRoom.Text(), " ");
    EXPECT_EQ(kRoom.Find()->shown[0], 0); // not 32
}

TEST_F(Recordings, AnErrorHasTheColourOfAnAlert)
{
    Connect(Type::Aeris5, {1, 1, 0});
    Put(StatusCell(kErrorItem), "105-2", kLiteral, kAlert);
    Record(1);
    g_ItemQueue.SetNotify(nullptr, 0);
    ASSERT_TRUE(player.Open(folder.Path(), "Site") && player.Step());
    int colour = kNormal;
    for (ITEM_MSG item; g_ItemQueue.Pop(item);)
        if (item.text == "105-2")
            colour = item.nUnit;
    EXPECT_EQ(colour, kAlert);
}

TEST(RecordedErrors, ThereAndBack)
{
    const struct {
        int type;
        const char *text, *fields;
    } kCases[] = {
        {Type::Aeris5, "", ",,"},
        {Type::Aeris5, "105-2", ",105,2"},
        {Type::QTCVantaII, "", ",,"},
        {Type::QTCVantaII, "12-A, ", ",12/,A/"},
        {Type::QTCVantaII, ", 7-D", ",/7,/D"},
        {Type::QTCShellII, "12-A, 13-B", ",12/13,A/B"},
    };
    for (const auto& c : kCases) {
        std::string line;
        AppendError(line, c.text, c.type);
        EXPECT_EQ(line, c.fields);
        const auto fields = Split(c.fields, ',');
        EXPECT_EQ(ErrorText(fields[1], fields[2], c.type), c.text);
    }
}

TEST(RecordedTimes, OfTwelveHoursToo)
{
    const std::pair<const char*, const char*> cases[] = {{"13:00:05", "13:00:05"},    {"9:00:05", "9:00:05"},
                                                         {"01:00:05 PM", "13:00:05"}, {"09:00:05 AM", "09:00:05"},
                                                         {"12:00:05 AM", "00:00:05"}, {"12:00:05 PM", "12:00:05"}};
    for (const auto& [saved, time] : cases)
        EXPECT_EQ(RecordedTime(saved), time);
}

TEST(RecordedNames, BaseAndSet)
{
    const struct {
        const char *chosen, *base;
        int set;
    } kCases[] = {{"Site", "Site", 1},          {"X_odu1", "X", 1}, {"Site_ODU1-3", "Site", 3}, {"-3", "-3", 1},
                  {"Site-2_ODU1", "Site-2", 1}, {"A-", "A-", 1},    {"A_ODU1-0", "A", 1},       {"_ODU1", "", 1}};
    for (const auto& c : kCases) {
        std::string name = c.chosen;
        EXPECT_EQ(TakeSetNumber(name), c.set) << c.chosen;
        EXPECT_EQ(StripTableSuffix(name), c.base);
    }
}
