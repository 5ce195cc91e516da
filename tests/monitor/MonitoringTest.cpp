#include "monitor/Monitoring.h"

#include "common/TextTable.h"
#include "monitor/MonMiniGraph.h"
#include "monitor/MonTblSec2.h"
#include "monitor/UxLabel.h"
#include "platform/core/Text.h"
#include "platform/ui/Probe.h"
#include "proto/CommandState.h"
#include "proto/ItemCollector.h"
#include "proto/Model.h"
#include "proto/SystemState.h"
#include "res/Colours.h"
#include "tests/support/CutTexts.h"
#include "tests/support/PageTest.h"
#include "tests/support/SampleSystem.h"

#include <map>

namespace
{
// Keeps what the page asks the main view for.
class View : public Receiver
{
public:
    std::vector<std::pair<Param, Param>> asked;

protected:
    Param OnMessage(int, Param a, Param b) override
    {
        asked.emplace_back(a, b);
        return 0;
    }
};

class MonitoringPage : public PageTest
{
protected:
    void SetUp() override
    {
        PageTest::SetUp();
        g_pView = &view;
    }
    void TearDown() override
    {
        g_pView = nullptr;
        page.reset();
        PageTest::TearDown();
    }

    void Open(int odu, int idu, int hru = 0)
    {
        g_System.UnitOfODU = odu;
        g_System.UnitOfIDU = idu;
        g_System.UnitOfHRU = hru;
        page = std::make_unique<CMonitoring>();
        ASSERT_TRUE(page->Create(&window, 6, 6, 1119, 699));
    }

    // Returns what the page answers.
    std::uint32_t Post(int section, int sub, int code, int kind, int unit, std::string_view text, int flag = 0)
    {
        g_ItemQueue.Post({1, section, sub, code, kind, unit, flag}, text);
        return TakeItems();
    }
    void PostHeadings()
    {
        const char* units[] = {"TXT_HEADER_MASTER", "TXT_HEADER_SLAVE1", "TXT_HEADER_SLAVE2", "TXT_HEADER_SLAVE3"};
        for (int section : {3, 4, 5, 8})
            for (int sub : {1, 2})
                for (int n = 0; n < (g_System.UnitOfODU > 1 ? 4 : 1); ++n)
                    Post(section, sub, n + 2, kTextKey, 0, units[n]);
    }

    // As the main view does it.
    std::uint32_t TakeItems()
    {
        ITEM_MSG item;
        std::uint32_t status = 0;
        while (g_ItemQueue.Pop(item))
            if (item.Good() && item.nGroup == 1 && item.nSection != 6) {
                status = page->RouteItem(item);
                if (status == 0)
                    g_ItemStore.Store(item);
            }
        return status;
    }

    // The tables by their place on the page.
    Window* TableAt(Point corner, bool visible = true)
    {
        for (Window* child : page->Children())
            if (child->Place().Corner() == corner && child->IsShown() == visible)
                return child;
        return nullptr;
    }
    static CUxLabel& Cell(Window* table, int number) { return dynamic_cast<CUxLabel&>(*table->Child(number)); }
    static Colour Ground(CUxLabel& cell) { return cell.Snapshot().At({1, 1}); }

    View view;
    std::unique_ptr<CMonitoring> page;
};

constexpr Point kSummary{5, 5}, kUnitList{6, 179}, kCycle{540, 33}, kActuators{804, 33}, kSensors{804, 234},
    kLimits{540, 302};
constexpr int kFirstCell = 100; // of a table, with its headings

// Where an item lands: the control with its text, or the refusal.
struct Route {
    int section, sub, code;
    Point table;
    int cell; // -1: refused
    std::uint32_t refusal = 0;
    bool second = false; // in the second table of its section
};

TEST_F(MonitoringPage, ItemsOfOneOutdoorUnitStandInPairs)
{
    Open(1, 10);
    constexpr Route routes[] = {
        {1, 1, 101, kSummary, 0},     {1, 1, 406, kSummary, 23},
        {1, 1, 5, {}, -1, kNoRow}, // the summary has no headings
        {1, 1, 501, {}, -1, kNoRow},  {1, 1, 107, {}, -1, kNoColumn},
        {1, 2, 101, {}, -1, kNoUnit}, {4, 1, 2, kActuators, 1}, // heading
        {4, 1, 101, kActuators, 4},   {4, 1, 702, kActuators, 29},
        {4, 2, 102, kActuators, 7},   {4, 2, 103, {}, -1, kNoColumn},
        {4, 1, 801, {}, -1, kNoRow},  {4, 3, 101, {}, -1, kNoUnit},
        {5, 2, 2101, kSensors, 86},   {5, 1, 2201, {}, -1, kNoRow},
        {3, 2, 1001, kCycle, 42},     {8, 1, 401, kLimits, 16},
        {8, 1, 501, {}, -1, kNoRow},  {2, 2, 101, {}, 0}, // taken, but shown nowhere
        {7, 6, 0, {}, -1, kNoUnit},
    };
    int number = 0;
    for (const Route& r : routes) {
        SCOPED_TRACE(testing::Message() << r.section << '.' << r.sub << ' ' << r.code);
        const std::string text = "text " + std::to_string(++number);
        EXPECT_EQ(Post(r.section, r.sub, r.code, kLiteral, 0, text), r.refusal);
        if (r.table != Point())
            EXPECT_EQ(Cell(TableAt(r.table), kFirstCell + r.cell).GetText(), text);
    }
    ITEM_MSG foreign;
    foreign.nGroup = 5;
    EXPECT_EQ(page->RouteItem(foreign), kBadGroup);
    ITEM_MSG status;
    status.nGroup = 1;
    status.nSection = 6;
    EXPECT_NE(page->RouteItem(status), 0u) << "belongs to the status panel";
}

TEST_F(MonitoringPage, SeveralOutdoorUnitsHaveColumnsAndASecondTable)
{
    Open(2, 10, 4);
    PostHeadings();
    EXPECT_EQ(Cell(TableAt(kActuators), kFirstCell + 4).GetText(), GetText("TXT_HEADER_SLAVE3"));
    constexpr Route routes[] = {
        {4, 1, 101, kActuators, 5},           {4, 1, 105, kActuators, 9},           {4, 1, 106, {}, -1, kNoColumn},
        {4, 2, 203, kActuators, 12, 0, true}, {5, 2, 2105, kSensors, 109, 0, true}, {5, 3, 101, {}, -1, kNoUnit},
    };
    for (const Route& r : routes) {
        SCOPED_TRACE(testing::Message() << r.section << '.' << r.sub << ' ' << r.code);
        const std::string text = "text " + std::to_string(r.code);
        EXPECT_EQ(Post(r.section, r.sub, r.code, kLiteral, 0, text), r.refusal);
        if (r.table != Point())
            EXPECT_EQ(Cell(TableAt(r.table, !r.second), kFirstCell + r.cell).GetText(), text);
    }
    // The second tab brings the second table.
    Window* const second = TableAt(kActuators, false);
    Probe::Click(*page, {805 + 156 + 20, 15});
    EXPECT_EQ(TableAt(kActuators), second);

    Probe::Click(*page, {300, 160}); // heat-recovery units
    ASSERT_EQ(view.asked.size(), 1u);
    EXPECT_EQ(view.asked[0], std::pair(Param(kViewShowHru), Param(1)));
}

TEST_F(MonitoringPage, StatesColourTheCells)
{
    Open(1, 10);
    CUxLabel& cell = Cell(TableAt(kActuators), kFirstCell + 5);
    struct Step {
        int state;
        Colour ground;
    };
    // An alert gives the own look back, a forced value leaves its ground to the next colour of text.
    constexpr Step steps[] = {{kNormal, kWhite},     {kForced, 0xE0FF8B},     {1, 0xE0FF8B},
                              {kNormal, kWhite},     {kCheckWatch, 0xFAED7D}, {kAlert, 0xFF0000},
                              {kCheckBad, 0xFFA7A7}, {kAlert, 0xFF0000},      {kNormal, kWhite}};
    for (const Step& step : steps) {
        SCOPED_TRACE(step.state);
        EXPECT_EQ(Post(4, 1, 102, 10, step.state, "480"), 0u);
        EXPECT_EQ(cell.GetState(), step.state);
        EXPECT_EQ(Ground(cell), step.ground);
    }

    // Flags shade the label of a row; its quantity is no state.
    CUxLabel& label = Cell(TableAt(kActuators), kFirstCell + 4);
    Post(4, 1, 101, kLiteral, 88, "Main valve", 7);
    EXPECT_EQ(Ground(label), kShadedCell);
    Post(4, 1, 101, kLiteral, 88, "Main valve", 6);
    EXPECT_EQ(Ground(label), Look::kLabel);
    EXPECT_EQ(label.GetState(), 0);

    // The name of an indoor unit is a label too, and gets its ground back when the error has gone.
    CUxLabel& name = Cell(TableAt(kUnitList), 1000);
    for (const int state : {kNormal, kAlert, kNormal}) {
        Post(2, 1, 101, kLiteral, state, "IDU1");
        EXPECT_EQ(Ground(name), state == kAlert ? 0xFF0000 : Look::kLabel);
    }
}

TEST_F(MonitoringPage, Lamps)
{
    Open(1, 10);
    CUxLabel &cycle = Cell(TableAt(kCycle), kFirstCell + 5), &limit = Cell(TableAt(kLimits), kFirstCell + 5);
    for (int value : {0, 1, 2}) {
        const std::string text = std::to_string(value);
        EXPECT_EQ(Post(3, 1, 102, kOnOff, 0, text), 0u);
        EXPECT_EQ(cycle.GetBkIndex(), value + 1);
        EXPECT_EQ(Post(8, 1, 102, kOnOff, 0, text), 0u);
        EXPECT_EQ(limit.GetBkIndex(), value + 1);
    }
    // A row that the model lacks.
    Post(3, 1, 102, kLiteral, 100, " ");
    EXPECT_EQ(cycle.GetBkIndex(), 0);
    // A stage among the limits, and a lamp again.
    EXPECT_EQ(Post(8, 1, 102, 16, 0, "3"), 0u);
    EXPECT_EQ(limit.GetText(), "3");
    Post(8, 1, 102, kOnOff, 0, "1");
    EXPECT_EQ(limit.GetText(), "");
    EXPECT_EQ(limit.GetBkIndex(), 2);
}

TEST_F(MonitoringPage, IndoorUnitList)
{
    Open(1, 10);
    Window* const list = TableAt(kUnitList);
    auto cell = [&](int row, int n) -> CUxLabel& { return Cell(list, 1000 + 100 * row + n); };
    constexpr int kModeIcon = 10, kFanIcon = 11;

    for (int column = 1; column <= 19; ++column)
        Post(2, 1, column, kLiteral, column == 3 ? 97 : column == 4 ? 98 : 81, "head " + std::to_string(column));
    for (int unit = 1; unit <= 10; ++unit) {
        Post(2, 1, 100 * unit + 1, kLiteral, unit == 9 ? kAlert : 0, "unit " + std::to_string(unit));
        for (int column = 2; column <= 19; ++column)
            if (column != 3 && column != 4)
                Post(2, 1, 100 * unit + column, 0, 0, std::to_string(1000 * unit + column));
        EXPECT_EQ(Post(2, 1, 100 * unit + 3, kIduMode, 0, std::to_string(unit % 8)), 0u);
        EXPECT_EQ(Post(2, 1, 100 * unit + 4, kIduFan, 0, std::to_string(unit % 7)), 0u);
    }
    EXPECT_EQ(Post(2, 1, 103, 0, 0, "1"), CMonTblSec2::kNoIconCode);
    EXPECT_EQ(Post(2, 1, 104, kIduMode, 0, "1"), CMonTblSec2::kNoIconCode);
    EXPECT_EQ(Post(2, 1, 1101, 0, 0, "1"), kNoRow);
    EXPECT_EQ(Post(2, 1, 120, 0, 0, "1"), kNoColumn);

    EXPECT_EQ(Cell(list, 109).GetText(), "head 10");
    EXPECT_EQ(cell(7, 0).GetText(), "unit 8");
    EXPECT_EQ(cell(7, 9).GetText(), "8010");
    EXPECT_EQ(cell(4, kModeIcon).GetBkIndex(), 6);
    EXPECT_EQ(cell(4, kFanIcon).GetBkIndex(), 6);
    EXPECT_TRUE(cell(4, kModeIcon).IsShown());
    EXPECT_FALSE(cell(4, 2).IsShown());

    // The arrows go round about; rows without a unit are blank.
    auto turn = [&](int x) { Probe::Click(*page, {6 + x, 168}); };
    turn(150);
    EXPECT_EQ(cell(1, 0).GetText(), "unit 10");
    EXPECT_EQ(cell(2, 0).GetText(), "");
    EXPECT_EQ(cell(2, kModeIcon).GetBkIndex(), 0);
    EXPECT_EQ(cell(0, 0).GetState(), kAlert);
    EXPECT_EQ(Post(2, 1, 901, kLiteral, 0, "unit 9"), 0u);
    EXPECT_EQ(cell(0, 0).GetState(), kNormal);
    turn(150);
    EXPECT_EQ(cell(0, 0).GetText(), "unit 1");
    turn(10);
    EXPECT_EQ(cell(1, 0).GetText(), "unit 10");

    // The other nine columns, with texts in the place of the icons.
    Probe::Click(*page, {430, 165});
    EXPECT_EQ(Cell(list, 101).GetText(), "head 11");
    EXPECT_EQ(cell(1, 2).GetText(), "10012");
    EXPECT_TRUE(cell(1, 2).IsShown());
    EXPECT_FALSE(cell(1, kModeIcon).IsShown());
    // A column that becomes one of icons while it is seen.
    Post(2, 1, 13, kLiteral, 97, "mode");
    EXPECT_EQ(Post(2, 1, 1013, kIduMode, 0, "5"), 0u);
    EXPECT_FALSE(cell(1, 3).IsShown());
    EXPECT_TRUE(cell(1, kModeIcon).IsShown());
    EXPECT_EQ(cell(1, kModeIcon).GetBkIndex(), 6);

    // The last cell opens the special indoor units, when it says something.
    Probe::Click(cell(5, 9));
    EXPECT_TRUE(view.asked.empty());
    Probe::Click(cell(1, 9));
    ASSERT_EQ(view.asked.size(), 1u);
    EXPECT_EQ(view.asked[0], std::pair(Param(kViewShowSpecial), Param(1)));
}

// ---- Trend graphs

class TrendGraph : public MonitoringPage
{
protected:
    static constexpr int kGraphTabs = 1004;

    CMonMiniGraph& Graph(int index)
    {
        int n = 0;
        for (Window* child : page->Children())
            if (auto* graph = dynamic_cast<CMonMiniGraph*>(child); graph && n++ == index)
                return *graph;
        throw std::out_of_range("graph");
    }
    std::uint32_t Preset(int graph, std::string_view text) { return Post(7, graph + 1, 0, kLiteral, 0, text); }
    void PostLabels()
    {
        Post(1, 1, 103, kLiteral, 85, "High press.");
        Post(1, 1, 203, kLiteral, 85, "Low press.");
        Post(3, 1, 101, kLiteral, 82, "4-way valve");
        Post(3, 1, 201, kLiteral, 82, "Receiver");
        Post(4, 1, 101, kLiteral, 92, "INV1 target/act.");
        Post(5, 1, 101, kLiteral, 87, "no quantity");
        for (int column = 5; column <= 10; ++column)
            Post(2, 1, column, kLiteral, 83, "column " + std::to_string(column));
    }
    AXIS_INFO Line(int graph, int series)
    {
        AXIS_INFO info;
        EXPECT_TRUE(Graph(graph).GetGraph().GetAxisInfo(series, &info));
        return info;
    }
};

TEST_F(TrendGraph, RefusedPresetsLeaveItOpenForAnother)
{
    Open(1, 12);
    EXPECT_EQ(Preset(0, "11010401"), CMonMiniGraph::kNoAxis) << "its label has not come yet";
    PostLabels();
    std::string sixteen = "11010401";
    for (int i = 1; i < 16; ++i)
        sixteen += ",11010401";
    const std::pair<std::string, std::uint32_t> refused[] = {
        {"", CMonMiniGraph::kNoPreset},
        {sixteen, CMonMiniGraph::kPresetTooLong},
        {"1101040", CMonMiniGraph::kBadPreset},
        {",11010401", CMonMiniGraph::kBadPreset},
        {"1101O401", CMonMiniGraph::kBadPreset},
        {"61010401", CMonMiniGraph::kBadPreset},
        {"11050401", CMonMiniGraph::kBadPreset},
        {"11010441", CMonMiniGraph::kBadPreset},           // a cell has four values at most
        {"21010607, 41010212", CMonMiniGraph::kBadPreset}, // indoor units and others
        {"41010212, 21010607", CMonMiniGraph::kBadPreset},
        {"51010201", CMonMiniGraph::kNoAxis},
    };
    for (const auto& [text, status] : refused) {
        EXPECT_EQ(Preset(0, text), status) << text;
        EXPECT_EQ(Graph(0).GetGraph().GetAxisCount(), 0);
    }
    EXPECT_EQ(Preset(0, " 11010401,  11020405 "), 0u);
    ASSERT_EQ(Graph(0).GetGraph().GetAxisCount(), 2);
    EXPECT_EQ(Line(0, 0).crLine, 0xFF0000u);
    EXPECT_EQ(Line(0, 1).crLine, 0x0000FFu);
    EXPECT_EQ(Line(0, 1).fMax, 3600);
}

TEST_F(TrendGraph, AnotherPresetBeginsAnewAndTheSameOneGoesOn)
{
    Open(1, 2);
    PostLabels();
    Post(1, 1, 104, kPressure, 0, "2500");
    Post(1, 1, 204, kPressure, 0, "800");
    Post(4, 1, 102, 12, 0, "60/58");
    const CZtPlotQueue& queue = Graph(0).GetQueue();
    const auto rowsAfter = [&](const char* preset, int samples) {
        EXPECT_EQ(Preset(0, preset), 0u);
        while (samples-- > 0)
            page->PushTrendSamples();
        return queue.GetCount();
    };
    EXPECT_EQ(rowsAfter("11010401, 11020405", 4), 2);
    EXPECT_EQ(rowsAfter("11010401, 11020405", 1), 3);
    EXPECT_EQ(rowsAfter("41010212", 3), 1);
    EXPECT_EQ(queue.GetData(0, 0), 58);
    ASSERT_EQ(Graph(0).GetGraph().GetAxisCount(), 1);
    EXPECT_EQ(Graph(0).GetLegend().at(0).name, "INV1 act.");
}

TEST_F(TrendGraph, EveryTabIsNamedAfterWhatItDraws)
{
    // One of these rows is among the curves of a tab of that name.
    const std::map<std::string, std::vector<const char*>> kDraws = {
        {"Pressures", {"TXT_HIGH_PRESSURE_TRACE", "TXT_CHILLER_HIGH_PRESSURE_TRACE"}},
        {"Compressor", {"TXT_INV1_TRACE", "TXT_GHP_TRACE", "TXT_GHP_TARGETTING", "TXT_GHP1_DISCHARGE_TEMP"}},
        {"Superheat", {"TXT_SH_TRACE", "TXT_SUCTION_SH_TRACE"}},
        {"Subcooling", {"TXT_SC_TRACE"}},
        {"Subcooler", {"TXT_SC_EEV"}},
        {"Water", {"TXT_CHILLER_COOLINGWATER_TEMP_IN"}},
        {"Plate EEV", {"TXT_PHEX_EEV"}},
        {"IDU 1", {"TXT_IDU_AIR_TEMP"}},
    };
    for (int type = 0; type < kModelTypes; ++type) {
        if (!GetModelType(type).Exists())
            continue;
        g_ItemStore.ClearAll();
        const SampleSystem system(type, 1, 1);
        Open(1, 1);
        TakeItems();
        for (int tab = 0; tab < 5; ++tab) {
            const std::string name = dynamic_cast<CZtTabCtrl&>(*page->Child(kGraphTabs)).GetText(tab);
            std::string curves;
            for (const CMonMiniGraph::Line& line : Graph(tab).GetLegend())
                curves += line.name + ", ";
            ReplaceAll(curves, "act.", "actual");
            const auto drawn = [&](const char* key) { return curves.find(GetText(key) + ',') != curves.npos; };
            EXPECT_TRUE(curves.empty() ? name == "-"
                                       : kDraws.contains(name) && std::ranges::any_of(kDraws.at(name), drawn))
                << "type " << type << ", \"" << name << "\": " << curves;
        }
    }
}

TEST_F(TrendGraph, SamplesTheStore)
{
    Open(1, 2);
    PostLabels();
    ASSERT_EQ(Preset(1, "11010401, 41010212, 31010201, 31020202"), 0u);
    const CZtPlotQueue& queue = Graph(1).GetQueue();
    auto sample = [&](int time) {
        g_ItemStore.SetTimeStamp(time);
        page->PushTrendSamples();
    };
    // What has not been reported is no 0, and the first report may be half of one.
    sample(92);
    Post(1, 1, 104, kPressure, 0, "2500");
    Post(4, 1, 102, 12, 0, "60/58.3");
    sample(94);
    Post(3, 1, 102, kOnOff, 0, "1");
    Post(3, 1, 202, kOnOff, 0, "0");
    sample(96);
    sample(98);
    EXPECT_TRUE(queue.IsEmpty());
    sample(100);
    Post(1, 1, 104, kPressure, 0, "2600");
    sample(102);
    ASSERT_EQ(queue.GetCount(), 2);
    EXPECT_EQ(queue.GetTimeStamp(1), 102);
    EXPECT_EQ(queue.GetData(0, 1), 2600);
    EXPECT_FLOAT_EQ(queue.GetData(1, 1), 58.3f) << "the second number of the cell";
    EXPECT_EQ(std::pair(Line(1, 2).nOnLevel, Line(1, 2).nOffLevel), std::pair(5, 1));
    EXPECT_EQ(std::pair(Line(1, 3).nOnLevel, Line(1, 3).nOffLevel), std::pair(10, 6));

    const auto legend = Graph(1).GetLegend();
    ASSERT_EQ(legend.size(), 2u) << "one for each colour";
    EXPECT_TRUE(legend[0].name.starts_with("High press., ")) << legend[0].name;
    EXPECT_TRUE(legend[1].name.starts_with("INV1 act., ")) << legend[1].name;

    const DISPLAY_UNITS before = g_Setup;
    g_Setup.Press = 1;
    page->DisplayUnitsChanged(before);
    EXPECT_NEAR(queue.GetData(0, 1), 377.10, 0.01) << "psi";
    EXPECT_FLOAT_EQ(queue.GetData(1, 1), 58.3f);
    EXPECT_EQ(Line(1, 0).fMax, 520);

    // Nor does a value of the model before stand for it.
    ASSERT_EQ(Preset(1, "11010401"), 0u);
    g_ItemStore.ClearAll();
    sample(104);
    EXPECT_TRUE(queue.IsEmpty());
}

TEST_F(TrendGraph, ShowsTheIndoorUnitThatIsClicked)
{
    Open(1, 12);
    PostLabels();
    ASSERT_EQ(Preset(4, "21010607, 21010701, 21010805, 21010909, 21010508"), 0u);
    EXPECT_EQ(Graph(4).GetQueue().GetItemCount(), 60);
    for (int unit = 1; unit <= 12; ++unit) {
        Post(2, 1, 100 * unit + 1, kLiteral, 0, "unit");
        Post(2, 1, 100 * unit + 6, kTemperature, 0, std::to_string(20 + unit));
    }
    for (int n = 0; n < 16; ++n) // the other values never come, and hold it up for half a minute
        page->PushTrendSamples();
    EXPECT_EQ(Graph(4).GetQueue().GetCount(), 1);
    EXPECT_EQ(Line(4, 0).nColumn, 0);
    Probe::Click(Cell(TableAt(kUnitList), 1200));
    EXPECT_EQ(Line(4, 0).nColumn, 10);
    EXPECT_EQ(Line(4, 4).nColumn, 14);
    EXPECT_EQ(Graph(4).GetQueue().GetData(10, 0), 23);
    page->SelectTrendGraphUnit(12); // there is none
    EXPECT_EQ(Line(4, 0).nColumn, 10);
}

TEST_F(MonitoringPage, TellsThatOutdoorValuesAreNotReadAlsoInPlayback)
{
    g_bPlayback = 1;
    for (const int type : {Type::AerisIV, Type::Aeris5}) {
        g_Proto.nModelType = type;
        Open(1, 1);
        const auto isNotice = [](Window* child) {
            const auto* const label = dynamic_cast<CZtStatic*>(child);
            return label && label->GetText() == GetText("TXT_NO_OUTDOOR_VALUES");
        };
        EXPECT_EQ(std::ranges::any_of(page->Children(), isNotice), type == Type::AerisIV);
    }
}

// ---- Pages full of values, for people to look at; no text may be cut.

TEST_F(MonitoringPage, FullPages)
{
    struct Case {
        const char* name;
        int type, odu, idu, hru;
    };
    constexpr Case cases[] = {{"monitoring-several", 53, 4, 64, 0},
                              {"monitoring-one", 53, 1, 10, 0},
                              {"monitoring-heat-recovery", 52, 2, 20, 8},
                              {"monitoring-54", 54, 1, 4, 0},
                              {"monitoring-58", 58, 1, 4, 4},
                              {"monitoring-71", 71, 3, 4, 0},
                              {"monitoring-59", 59, 1, 4, 0}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        g_ItemStore.ClearAll();
        Open(c.odu, c.idu, c.hru);
        PostHeadings();
        SampleSystem system(c.type, c.odu, c.idu);
        system.faultyOdu = c.odu - 1;
        g_OduForceMarks.aFan[0] = 1;
        for (int step = 0; step < 200; ++step) {
            system.Report(step);
            TakeItems();
            g_ItemStore.SetTimeStamp(40000 + 2 * step);
            page->PushTrendSamples();
        }
        Application::Pump();
        EXPECT_EQ(CountCutTexts(*page), 0);
        Probe::KeepPicture(*page, c.name);
        for (Point tab : {Point{700, 15}, {1000, 15}, {1000, 215}, {700, 285}, {480, 410}, {430, 165}})
            Probe::Click(*page, tab);
        Probe::KeepPicture(*page, std::string(c.name) + "-2");
        page.reset();
    }
}
} // namespace
