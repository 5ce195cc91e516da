// The windows that show items in tables.

#include "proto/ModelList.h"
#include "proto/TransferState.h"
#include "proto/UnitReports.h"
#include "res/Ids.h"
#include "tests/tools/ToolTest.h"
#include "tools/info/GridWindow.h"
#include "tools/info/InfoDialogs.h"

namespace
{
class GridWindows : public ToolWindow
{
};

TEST_F(GridWindows, ItemsFindTheirCells)
{
    Connect(Type::Aeris5, {1, 1, 0});
    CEmerControl window;
    Open(window);
    const CZtGrid& grid = window.Grid();
    EXPECT_EQ(Give(window, {6, 1, 1, 101, kTextKey}, "TXT_EMERGENCY_POWER_RELAY1"), 0u);
    EXPECT_EQ(grid.Cell(1, 0).text, "Power relay 1");
    EXPECT_EQ(Give(window, {6, 1, 2, 102, kOnOff}, "1"), 0u);
    EXPECT_EQ(grid.Cell(1, 1).picture, IDB_DIALOG_EMERGE_VALUE_B);
    EXPECT_EQ(Give(window, {6, 1, 3, 102, 1}, "9"), 0x20000000u);
    EXPECT_EQ(Give(window, {6, 1, 0, 102, 1}, "9"), 0x20000000u);
    EXPECT_EQ(grid.Cell(1, 1).text, "");
    g_Setup.Temp = 1;
    Give(window, {6, 1, 1, 102, kTemperature}, "10");
    EXPECT_EQ(grid.Cell(1, 1).text, "50.00");
    EXPECT_EQ(grid.Cell(1, 1).picture, 0);
    Give(window, {6, 1, 1, 102, kOnOff}, "-1");
    EXPECT_EQ(grid.Cell(1, 1).picture, 0);
    EXPECT_EQ(Give(window, {6, 1, 1, 9999, 1}, "beyond"), 0u);
    Click(window, {CGridWindow::kButton});
    EXPECT_FALSE(window.IsShown());
}

TEST_F(GridWindows, EngineValuesAreAskedForByTheButton)
{
    Connect(Type::GHP_III, {1, 1, 0});
    CMiscInfoDlg window;
    Open(window);
    Portray(window, "misc");
    Click(window, {CGridWindow::kButton});
    EXPECT_TRUE(g_MiscInfoRequest && window.IsShown());
    g_MiscInfoRequest = 0;
    g_bPlayback = 1;
    Click(window, {CGridWindow::kButton});
    EXPECT_FALSE(g_MiscInfoRequest);
    EXPECT_EQ(boxes.size(), 1u);
}

TEST_F(GridWindows, TestRunTranslatesKeysAndMasses)
{
    Connect(Type::Aeris5, {1, 1, 0});
    CFDDInfoDlg window;
    Open(window);
    const struct {
        int code, kind, pounds;
        const char *text, *shown, *unit;
    } cases[] = {
        {302, kTextKey, 0, "TXT_FDD_DEFAULT", "-", "kg"},
        {302, kNumber, 0, "12.3", "12.30", "kg"},
        {302, kNumber, 1, "12.3", "27.12", "lbs"},
        {1402, 1, 1, "10.00", "22.05", "lbs"},
        {1102, kLiteral, 1, "-", "-", "lbs"},
        {502, 1, 1, "12", "12", ""},
        {102, kLiteral, 0, "TXT_FDD_WAIT", "Waiting", ""},
        {102, kLiteral, 0, "unknown", "unknown", ""},
        {1002, kLiteral, 0, "", "", ""},
    };
    for (const auto& c : cases) {
        g_Setup.Temp = c.pounds;
        EXPECT_EQ(Give(window, {11, 1, 1, c.code, c.kind}, c.text), 0u);
        EXPECT_EQ(window.Grid().Cell(c.code / 100, 1).text, c.shown);
        EXPECT_EQ(window.Grid().Cell(c.code / 100, 2).text, c.unit);
    }
    const auto readable = [](CGridWindow& w) {
        std::string rows;
        for (int row = 8; row <= 15; ++row)
            rows += w.Grid().Cell(row, 1).ink == w.Grid().Cell(row, 1).ground ? '.' : 'x';
        return rows;
    };
    EXPECT_EQ(readable(window), "xxx...x.");
    Connect(Type::GHP_III, {1, 1, 0});
    CFDDInfoDlg gas;
    Open(gas);
    EXPECT_EQ(readable(gas), "x....xxx");

    Click(gas, {CGridWindow::kButton});
    EXPECT_EQ(boxes.size(), 1u) << "the guide is not there";
}

TEST_F(GridWindows, WideTablesHaveTheirLimitsAndHeadings)
{
    CSpecialIDU special;
    CHruList recovery;
    Open(special);
    Open(recovery);
    EXPECT_EQ(Give(special, {5, 1, 1, 5201, 1}, "7"), 0x10000000u);
    EXPECT_EQ(Give(special, {5, 1, 1, 1, 1}, "7"), 0x10000000u);
    EXPECT_EQ(Give(special, {5, 1, 1, 172, 1}, "7"), 0x08000000u);
    EXPECT_EQ(Give(recovery, {7, 1, 9, 5271, 1}, "7"), 0u);
    EXPECT_EQ(recovery.Grid().Cell(51, 70), (ZtCell{"7", 0x515151, 0xE6E6E6}));
    Give(special, {5, 1, 1, 302, kTextKey, 0, 1}, "TXT_SIDU_NUMBER");
    EXPECT_EQ(special.Grid().Cell(2, 1), (ZtCell{"Address", 0xC9C9C9, 0x555555}));
    Give(special, {5, 1, 1, 302, 1, 0, 1}, "5");
    EXPECT_EQ(special.Grid().Cell(2, 1).ground, 0xE6E6E6u);
    Give(special, {5, 1, 1, 302, 1, 0, 7}, "5");
    EXPECT_EQ(special.Grid().Cell(2, 1).ground, 0x555555u);
}

TEST_F(GridWindows, CheckPointsListTheDiagnoses)
{
    g_CheckPointResult[2][3] = 1;
    g_CheckPointResult[0][5] = 6;
    g_CheckPointResult[0][3] = 3;
    g_CheckPointResult[1][0] = 3; // it is dead now
    NoteAbsent(OduId(1));
    CRXCheckPoint window;
    Open(window);
    const auto row = [&](int n) {
        return window.Grid().Cell(n, 0).text + "|" + window.Grid().Cell(n, 1).text + "|" +
               window.Grid().Cell(n, 2).text;
    };
    EXPECT_EQ(row(1), GetText("TXT_SC_EEV") + "|M|Refrigerant shortage");
    EXPECT_EQ(row(2), GetText("TXT_CONDENSING_TEMP") + "|M|Showcase: fault of the expansion valve");
    EXPECT_EQ(row(3), GetText("TXT_SC_EEV") + "|S2|Fault of an expansion valve");
    NoteReport(OduId(1));
    for (auto& unit : g_CheckPointResult)
        for (std::size_t point = 0; point < unit.size(); ++point)
            unit[point] = 1 + int(point) % 6;
    Advance(500);
    EXPECT_EQ(row(48), GetText("TXT_COMP_RATIO") + "|S3|Showcase: fault of the expansion valve");
    Portray(window, "check-points");
    g_CheckPointResult = {};
    Advance(500);
    EXPECT_EQ(row(1), "||");
}

TEST_F(GridWindows, OutdoorUnitInformation)
{
    using W = DlgODUSerialNum;
    for (const int type : {Type::Aeris5, Type::AerisS}) {
        Connect(type, {1, 1, 0});
        W window;
        Open(window);
        const auto text = [&](int number) { return window.Sheet().Edit(number).GetText(); };
        Give(window, {12, 1, 1, 1, 1}, "WWWW220WWW5WWWW");
        Give(window, {12, 1, 2, 104, 1}, "912KAB00123");
        Give(window, {12, 1, 3, 305, 1}, "16777215");
        for (const int code : {106, 501, 100})
            EXPECT_EQ(Give(window, {12, 1, 3, code, 1}, "1"), 0u);
        Give(window, {12, 1, 1, 111, 1}, "beyond");
        EXPECT_EQ(text(W::kModel), "WWWW220WWW5WWWW");
        EXPECT_EQ(text(W::kSerial), "");
        EXPECT_EQ(text(W::kSerial + 3), type == Type::AerisS ? "" : "912KAB00123");
        EXPECT_EQ(text(W::kHours + 14), type == Type::AerisS ? "" : "16777215");
        EXPECT_EQ(text(W::kHours + 5), "");
        Portray(window, Format("odu-info-%d", type));
        Give(window, {12, 1, 3, 101, 1}, "7"); // a new report
        EXPECT_EQ(Trim(text(W::kHours + 14)), "");
    }
}

TEST_F(GridWindows, IndoorUnitInformation)
{
    IDUOpTimeDlg window;
    Open(window);
    for (const int units : {64, 1}) {
        g_IduOpTimeCount = units;
        for (int unit = 1; unit <= 64; ++unit)
            for (int column = 1; column <= 11; ++column)
                EXPECT_EQ(Give(window, {13, 1, 1, 100 * unit + column, kLiteral}, std::to_string(1000 * unit + column)),
                          0u);
        EXPECT_EQ(window.Grid().Cell(1, 0).text, "1001");
        EXPECT_EQ(window.Grid().Cell(64, 9).text, units == 64 ? "64010" : "");
        Portray(window, Format("idu-info-%d", units));
    }
}

TEST_F(GridWindows, ListOfModelsIsAppended)
{
    Connect(Type::Aeris5, {2, 3, 0});
    g_OduModelText = {"A1", "A2", "not counted"};
    g_OduSerialText = {"S1", "S,\n2é"};
    g_IduSerialText[0] = "I1";
    g_IduSerialText[1] = "=1+1";
    g_IduModelText[1] = "-";
    g_IduModelText[2] = "B3";
    std::string block = "Model,Serial No., WTY StartDate, Reason, Sales OrderNo.\r\n"
                        "A1,S1,,,,\r\nA2,S??2?,,,,\r\n,I1,,,,\r\n-,?1+1,,,,\r\nB3,,,,,\r\n";
    for (int line = 6; line <= 70; ++line)
        block += ",,,,,\r\n";
    EXPECT_TRUE(ExportSerialListCsv(home / "list.CSV"));
    EXPECT_TRUE(ExportSerialListCsv(home / "list.CSV"));
    EXPECT_EQ(ReadWholeFile(home / "list.CSV"), block + block);
    Advance(0);
    boxes.clear();

    EXPECT_FALSE(ExportSerialListCsv("/dev/full"));
    Advance(0);
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_TRUE(boxes[0].starts_with(GetText("TXT_MODEL_LIST_ERR")));
}
} // namespace
