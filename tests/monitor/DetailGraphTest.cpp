#include "monitor/DetailGraph.h"

#include "monitor/DGraphView.h"
#include "monitor/SelectAxisDlg.h"
#include "monitor/SelectItemDlg.h"
#include "platform/core/Text.h"
#include "proto/Measure.h"
#include "proto/ModelTable.h"
#include "tests/support/PageTest.h"
#include "tests/support/SampleSystem.h"

#include <cmath>

namespace
{
using Items = std::vector<GRAPH_ITEM>;

class DetailGraphs : public PageTest
{
protected:
    void TearDown() override
    {
        page.reset();
        PageTest::TearDown();
    }
    void Open(int odu)
    {
        g_System.UnitOfODU = odu;
        page = std::make_unique<CDetailGraph>();
        page->Create(&window, 6, 6, 1119, 699);
    }
    void OpenOnSystem(int odu)
    {
        Open(odu);
        SampleSystem(Type::Aeris5, odu, 2).Report(0);
        Store();
    }
    static void Store()
    {
        for (ITEM_MSG item; g_ItemQueue.Pop(item);) {
            if (item.Good())
                g_ItemStore.Store(item);
        }
    }
    // Rows of the sensor table.
    static void Label(int row, int kind, std::string_view name)
    {
        g_ItemQueue.Post({1, 5, 1, row * 100 + 1, kLiteral, 80 + kind}, name);
        Store();
    }
    static void Value(int row, int kind, double value)
    {
        g_ItemQueue.Post({1, 5, 1, row * 100 + 2, kind}, Format("%.1f", value));
        Store();
    }
    static GRAPH_ITEM Sensor(int row) { return {5, 1, row, 2}; }
    void Sample()
    {
        g_ItemStore.SetTimeStamp(time += 2);
        page->PushSample();
    }

    CDGraphView& View() { return page->View(0); }
    CZtGraph& Graph() { return View().Graph(); }
    void Click(int number) { Probe::Click(*View().Child(number)); }
    std::string Text(int number) { return dynamic_cast<CZtControl&>(*View().Child(number)).GetText(); }
    template <class Dialog>
    Dialog* PopUp()
    {
        for (Window* const popUp : Probe::PopUps(View())) {
            if (auto* const dialog = dynamic_cast<Dialog*>(popUp); dialog && dialog->IsShown())
                return dialog;
        }
        return nullptr;
    }
    // Clicks their boxes in the chooser, then OK.
    void Choose(const Items& items)
    {
        Click(CDGraphView::kItems);
        auto* const chooser = PopUp<CSelectItemDlg>();
        ASSERT_TRUE(chooser);
        for (const GRAPH_ITEM& item : items) {
            ASSERT_TRUE(chooser->BoxOf(item)) << GraphItemKey(item);
            Probe::PressKey(*chooser->BoxOf(item), Key::Space);
        }
        Probe::PressKey(*chooser, Key::Enter);
        EXPECT_FALSE(PopUp<CSelectItemDlg>());
    }
    void Draw(int item) { Probe::Click(View().Item(item)->drawn); }
    AXIS_INFO Line(int item)
    {
        AXIS_INFO line;
        EXPECT_TRUE(Graph().GetAxisInfo(Graph().FindAxisIndex(item), &line)) << item;
        return line;
    }

    std::unique_ptr<CDetailGraph> page;
    int time = 86400 + 9 * 3600;
};
} // namespace

TEST_F(DetailGraphs, TheChooserOffersWhatHasALabel)
{
    OpenOnSystem(3);
    Probe::KeepPicture(*page, "detail-empty");
    Click(CDGraphView::kItems);
    auto* chooser = PopUp<CSelectItemDlg>();
    Probe::KeepPicture(*chooser, "detail-items");
    for (const GRAPH_ITEM& item : Items{{5, 1, 1, 2}, {5, 2, 1, 4}, {4, 1, 1, 4, 1}, {3, 1, 1, 3}, {8, 1, 1, 2}})
        EXPECT_TRUE(chooser->BoxOf(item)) << GraphItemKey(item);
    // A fourth unit, a second number of a sensor, a label.
    for (const GRAPH_ITEM& item : Items{{5, 1, 1, 5}, {5, 1, 1, 2, 1}, {5, 1, 1, 1}, {1, 1, 1, 2, 3}})
        EXPECT_FALSE(chooser->BoxOf(item)) << GraphItemKey(item);

    // Another tab of the page ends the choice.
    Probe::Click(*chooser->BoxOf({5, 1, 1, 2}));
    Probe::Click(*page->Child(CDetailGraph::kViewTabs)); // the middle one
    EXPECT_FALSE(PopUp<CSelectItemDlg>());
    EXPECT_TRUE(g_GraphItems.empty());

    g_ItemStore.ClearAll();
    OpenOnSystem(1);
    Label(1, kTemperature, "Air");
    Click(CDGraphView::kItems);
    chooser = PopUp<CSelectItemDlg>();
    Probe::KeepPicture(*chooser, "detail-items-one");
    EXPECT_EQ(chooser->BoxOf({5, 1, 1, 2})->Parent(), chooser->BoxOf({5, 2, 1, 2})->Parent());
    EXPECT_FALSE(chooser->BoxOf({5, 1, 1, 3}));
    g_ItemStore.ClearAll();
    Click(CDGraphView::kItems);
    EXPECT_FALSE(PopUp<CSelectItemDlg>()->BoxOf({5, 1, 1, 2}));
}

TEST_F(DetailGraphs, HistoryLastsUntilTheChoiceChanges)
{
    OpenOnSystem(3);
    Sample();
    EXPECT_EQ(page->GetQueue().GetCount(), 0);
    Choose({{5, 1, 1, 3}, {4, 1, 1, 4, 1}});
    EXPECT_EQ(View().Item(0)->unit.GetText(), "S1");
    EXPECT_EQ(page->View(2).Item(1)->unit.GetText(), "S2");
    EXPECT_EQ(View().Item(1)->name.GetText(), GetText("TXT_INV1_TARGETTING_N_TRACE") + "#2");
    Draw(0);
    Sample();
    EXPECT_EQ(page->GetQueue().GetData(1, 0), g_ItemStore.Find(1, 4, 1, 1, 4)->shown[1]);

    Choose({{5, 1, 1, 3}, {5, 1, 1, 3}}); // off and on again
    EXPECT_EQ(page->GetQueue().GetCount(), 1);
    EXPECT_EQ(Graph().GetAxisCount(), 1);
    Choose({{5, 1, 1, 3}});
    EXPECT_EQ(page->GetQueue().GetCount(), 0);
    EXPECT_EQ(Graph().GetAxisCount(), 0);
    EXPECT_FALSE(View().Item(1));
}

TEST_F(DetailGraphs, EachCircuitIsOfItsUnit)
{
    const struct {
        int units;
        const char *values, *headings;
    } cases[] = {
        {1, "1/2", "M M "}, {2, "1/2", "M S1 "}, {2, "1/2\n3/4", "M M S1 S1 "}, {4, "1/2\n3/4", "M S1 S2 S3 "}};
    for (const auto& c : cases) {
        Open(c.units);
        g_ItemQueue.Post({1, 1, 1, 103, kLiteral, 80 + kPressure}, "High press.");
        g_ItemQueue.Post({1, 1, 1, 104, kPressure}, c.values);
        Store();
        Items items;
        for (const char value : std::string_view(c.values))
            if (value >= '0')
                items.push_back({1, 1, 1, 4, int(items.size())});
        Choose(items);
        std::string headings;
        for (int item = 0; View().Item(item); ++item)
            headings += View().Item(item)->unit.GetText() + ' ';
        EXPECT_EQ(headings, c.headings) << c.units;
    }
}

// The variants of a product have their rows in other places.
TEST_F(DetailGraphs, ACurveIsAValueWithItsName)
{
    using Rows = std::vector<std::pair<const char*, double>>;
    Open(1);
    const auto report = [&](const Rows& rows) {
        g_ItemStore.ClearAll();
        for (int row = 0; const auto& [name, value] : rows) {
            Label(++row, kTemperature, name);
            Value(row, kTemperature, value);
        }
    };
    report({{"Liquid", 30}, {"Subcooler in", 20}, {"Subcooler out", 10}});
    Choose({Sensor(2), Sensor(3)});
    constexpr double kGap = -1;
    const struct {
        Rows rows;
        double in, out;
    } variants[] = {
        {{{"Liquid", 30}, {"Subcooler in", 20}, {"Subcooler out", 10}}, 20, 10},
        {{{"Subcooler in", 21}, {"Subcooler out", 11}}, 21, 11},
        {{{"Liquid", 30}, {"Upper", 31}, {"Lower", 32}, {"Subcooler in", 22}}, 22, kGap},
        {{{"Subcooler out", 12}, {"Liquid", 30}, {"Pipe", 5}, {"Subcooler out", 6}}, kGap, kGap}, // two are called so
        {{{"Subcooler out", 13}, {"Subcooler in", 23}}, 23, 13},
    };
    for (int row = 0; const auto& variant : variants) {
        report(variant.rows);
        Sample();
        for (const auto& [column, expected] : {std::pair(0, variant.in), {1, variant.out}}) {
            const float value = page->GetQueue().GetData(column, row);
            EXPECT_EQ(std::isnan(value) ? kGap : value, expected) << "variant " << row << ", curve " << column;
        }
        ++row;
    }

    // The chooser has its ticks where they are now, and OK changes nothing.
    Click(CDGraphView::kItems);
    auto* const chooser = PopUp<CSelectItemDlg>();
    EXPECT_TRUE(chooser->BoxOf(Sensor(1))->GetCheck() && chooser->BoxOf(Sensor(2))->GetCheck());
    Probe::PressKey(*chooser, Key::Enter);
    EXPECT_EQ(page->GetQueue().GetCount(), int(std::size(variants)));
    EXPECT_EQ(View().Item(0)->name.GetText(), "Subcooler in");
}

TEST_F(DetailGraphs, TheChooserChangesOnlyWhatIsClicked)
{
    OpenOnSystem(2);
    const GRAPH_ITEM pressure{1, 1, 1, 4};
    Choose({{5, 1, 1, 2}, {5, 1, 1, 3}, pressure});
    Sample();

    // He opens it before the labels have come, as after "Refresh".
    g_ItemStore.ClearAll();
    Click(CDGraphView::kItems);
    SampleSystem(Type::Aeris5, 2, 2).Report(0);
    Store();
    Probe::PressKey(*PopUp<CSelectItemDlg>(), Key::Enter);
    EXPECT_EQ(g_GraphItems.size(), 3u);
    EXPECT_EQ(page->GetQueue().GetCount(), 1);

    // The slave is no longer there, and has no box.
    g_System.UnitOfODU = 1;
    SampleSystem(Type::Aeris5, 1, 2).Report(0);
    Store();
    g_ItemQueue.Post({1, 1, 1, 104, kPressure}, ""); // silent, or a gap of a recording
    Store();
    Choose({{5, 1, 2, 2}});
    Items items;
    for (const SELECTED_ITEM& selected : g_GraphItems)
        items.push_back(selected.item);
    EXPECT_EQ(items, (Items{{5, 1, 1, 2}, pressure, {5, 1, 2, 2}}));
}

TEST_F(DetailGraphs, LimitsOfItemsAndLines)
{
    OpenOnSystem(4);
    Items items;
    for (int row = 1; row <= 21; ++row) {
        Label(row, kTemperature, "Pipe");
        for (int column = 2; column <= 5; ++column)
            items.push_back({5, 1, row, column});
    }
    for (int row = 1; row <= 10; ++row) {
        g_ItemQueue.Post({1, 3, 1, row * 100 + 1, kLiteral, 82}, "Valve");
        for (int column = 2; column <= 5 && items.size() < 121; ++column)
            items.push_back({3, 1, row, column});
    }
    Label(1, kCapacity, "Capacity"); // has no axis
    Choose(items);
    EXPECT_EQ(g_GraphItems.size(), 120u);
    EXPECT_TRUE(View().Item(119) && !View().Item(120));
    for (const int item : {0, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15})
        Draw(item);
    EXPECT_EQ(boxes,
              (std::vector<std::string>{"At most 120 items can be chosen.", GetText("TXT_GTYPE_UNKNOWN") + " (type=7)",
                                        "A graph shows at most 11 items."}));
    EXPECT_FALSE(View().Item(0)->drawn.GetCheck() || View().Item(15)->drawn.GetCheck());

    // Each view has lines of its own. Those that are on or off take the lowest free band.
    CDGraphView& other = page->View(1);
    for (const auto& [item, on] : {std::pair{100, true}, {101, true}, {100, false}, {102, true}})
        EXPECT_TRUE(other.ToggleSeries(item, on));
    AXIS_INFO lines[2];
    ASSERT_TRUE(other.Graph().GetAxisInfo(0, &lines[0]) && other.Graph().GetAxisInfo(1, &lines[1]));
    EXPECT_EQ(std::tuple(lines[0].nColumn, lines[0].nOffLevel, lines[0].nOnLevel), std::tuple(101, 12, 20));
    EXPECT_EQ(std::tuple(lines[1].nColumn, lines[1].nOffLevel, lines[1].nOnLevel), std::tuple(102, 2, 10));
}

TEST_F(DetailGraphs, AxesAndColours)
{
    Open(1);
    Label(1, kTemperature, "Air");
    Label(2, kPressure, "High");
    Choose({Sensor(1), Sensor(2)});
    Draw(0);
    Click(CDGraphView::kAxes);
    auto* const axes = PopUp<CSelectAxisDlg>();
    Probe::KeepPicture(*axes, "detail-axes");
    auto limit = [&](int number) -> CZtEdit& { return dynamic_cast<CZtEdit&>(*axes->Child(number)); };
    limit(CSelectAxisDlg::kFirstMin + int(kTempAxis)).SetText("-5");
    limit(CSelectAxisDlg::kFirstMin + int(kPressAxis)).SetText("3600");
    Probe::Click(*axes->Child(CSelectAxisDlg::kFirstShown + int(kPressAxis)));
    Probe::Click(*axes->Child(CSelectAxisDlg::kOk));
    EXPECT_EQ(boxes, std::vector{GetText("TXT_AXIS_ERR_RANGE")});
    EXPECT_EQ(Line(0).fMin, -20);
    Probe::Type(*axes, "500"); // the focus has been led there
    Probe::PressKey(*axes, Key::Enter);
    EXPECT_FALSE(PopUp<CSelectAxisDlg>());
    EXPECT_EQ(Line(0).fMin, -5);
    Draw(1);
    EXPECT_EQ(Line(1).fMin, 500);
    EXPECT_FALSE(Line(1).bShowAxis);

    Probe::Click(View().Item(0)->swatch);
    Probe::Click(View().Item(1)->swatch);
    Probe::KeepPicture(*PopUp<CColorSelectDlg>(), "detail-colours");
    Probe::Click(*PopUp<CColorSelectDlg>()->Child(CColorSelectDlg::kFirstSwatch + 7));
    EXPECT_EQ(Line(0).crLine, 0x00FF00u);
    EXPECT_EQ(Line(1).crLine, 0x800080u);
    Probe::Click(View().Item(0)->swatch);
    Probe::Click(View().Item(0)->swatch);
    EXPECT_FALSE(PopUp<CColorSelectDlg>());
}

TEST_F(DetailGraphs, AnHourOfElevenLines)
{
    Open(1);
    const struct {
        const char* name;
        int kind;
        double from, to;
    } lines[] = {
        {"High press.", 5, 1400, 2900}, {"Low press.", 5, 1400, 850}, {"Discharge temp.", 3, 35, 88},
        {"Suction temp.", 3, 30, 11},   {"Outdoor air", 3, 31, 35},   {"Liquid temp.", 3, 30, 43},
        {"INV1", 12, 0, 110},           {"Fan 1", 11, 0, 950},        {"Main EEV", 10, 300, 1300},
        {"Hot gas", 2, 0, 0},           {"Oil return", 2, 0, 0},      {"Silent", 3, 0, 0},
    };
    Items items;
    for (const auto& line : lines) {
        items.push_back(Sensor(int(items.size()) + 1));
        Label(int(items.size()), line.kind, line.name);
    }
    Choose(items);
    for (int item = 0; item < 11; ++item)
        Draw(item);
    auto report = [&](int step) {
        for (int i = 0; i < 11; ++i) {
            const auto& line = lines[i];
            const double share = 1 - std::exp(-step / 200.0) + 0.04 * std::sin(step / (40.0 + 7 * i));
            if (line.kind == kOnOff)
                Value(i + 1, kNumber, step / (30 * i) % 2);
            else
                Value(i + 1, line.kind <= kPressure ? line.kind : kNumber, line.from + (line.to - line.from) * share);
        }
        Sample();
    };
    for (int step = 0; step < 1800; ++step)
        report(step);
    Application::Pump();
    EXPECT_EQ(Text(CDGraphView::kTime), "0(2:00:00)");
    Probe::KeepPicture(*page, "detail-hour");

    auto& span = dynamic_cast<CZtSlider&>(*View().Child(CDGraphView::kSpan));
    Probe::Drag(span, {15, 7}, {314, 7});
    EXPECT_EQ(Text(CDGraphView::kTime), "0(1:00)");
    Probe::Drag(span, {295, 7}, {157, 7});
    EXPECT_EQ(Text(CDGraphView::kTime), "0(1:00:00)");
    Probe::Drag(*View().Child(CDGraphView::kPosition), {15, 10}, {84, 10}); // a quarter of the three hours not shown
    EXPECT_EQ(Text(CDGraphView::kTime), "45:00(1:00:00)");
    Probe::Drag(*View().Child(CDGraphView::kPosition), {84, 10}, {0, 10});

    EXPECT_FALSE(View().Child(CDGraphView::kUnzoom)->IsEnabled());
    Click(CDGraphView::kZoom);
    Probe::Drag(Graph(), {280, 40}, {560, 455});
    ASSERT_TRUE(Graph().IsZoomed());
    EXPECT_TRUE(View().Child(CDGraphView::kUnzoom)->IsEnabled());
    const int before = span.GetPos();
    Probe::Drag(span, {157, 7}, {250, 7});
    EXPECT_EQ(span.GetPos(), before);

    Click(CDGraphView::kTrace);
    for (int x = 400; x < 600 && Text(CDGraphView::kTracedValue).empty(); x += 10) // takes the cross where it stands
        Probe::Drag(Graph(), {x, 238}, {600, 120});
    Probe::KeepPicture(*page, "detail-traced");
    EXPECT_NEAR(ParseReal(View().Item(4)->value.GetText()), 35, 0.5);
    EXPECT_NE(Text(CDGraphView::kTracedValue), "");
    EXPECT_EQ(View().Item(11)->value.GetText(), ""); // not 0

    const DISPLAY_UNITS units = g_Setup;
    g_Setup.Press = 2;
    g_Setup.Temp = 1;
    page->DisplayUnitsChanged(units);
    EXPECT_EQ(View().Item(4)->value.GetText(), "");
    for (int step = 1800; step < 2400; ++step)
        report(step);
    EXPECT_EQ(page->GetQueue().GetCount(), 2400);
    Application::Pump();
    Probe::KeepPicture(*page, "detail-other-units");
    EXPECT_FALSE(Graph().IsZoomed());
    EXPECT_EQ(Graph().GetAxisCount(), 11);
    EXPECT_EQ(Line(0).fMax, 36);
    EXPECT_LT(page->GetQueue().GetQueueData(0)->fMax, 31); // 2960 kPa
    EXPECT_GT(page->GetQueue().GetQueueData(4)->fMin, 86); // 30 degrees C
}

TEST_F(DetailGraphs, CurvesFollowTheDisplayUnits)
{
    Open(1);
    const struct {
        int kind;
        double metric, imperial;
    } items[] = {{kTemperature, 20.5, 68.9}, {kDifference, 5, 9}, {kPressure, 2900, 420.61},
                 {kFlow, 10, 44.03},         {kNumber, 60, 60},   {kPressure, 0.5, 0.07}};
    Items chosen;
    for (const auto& item : items) {
        chosen.push_back(Sensor(int(chosen.size()) + 1));
        Label(int(chosen.size()), item.kind == kNumber ? kHertz.quantity - 80 : item.kind, "Item");
    }
    Choose(chosen);
    const auto report = [&] {
        for (int row = 0; const auto& item : items)
            Value(++row, item.kind, item.metric);
        Sample();
    };
    report();
    for (int row = 1; row <= int(chosen.size()); ++row) // a gap in the values
        g_ItemQueue.Post({1, 5, 1, row * 100 + 2, kTemperature}, "-");
    Store();
    Sample();
    report();

    const CZtPlotQueue& queue = page->GetQueue();
    const auto choose = [&](DISPLAY_UNITS units) {
        const DISPLAY_UNITS before = g_Setup;
        static_cast<DISPLAY_UNITS&>(g_Setup) = units;
        page->DisplayUnitsChanged(before);
    };
    choose({1, 1, 1});
    report(); // joins on without a step
    for (int column = 0; const auto& item : items) {
        for (const int row : {0, 2, 3})
            EXPECT_NEAR(queue.GetData(column, row), item.imperial, 0.01) << column << ", row " << row;
        EXPECT_TRUE(std::isnan(queue.GetData(column, 1)));
        EXPECT_NEAR(queue.GetQueueData(column)->fMax, item.imperial, 0.01);
        ++column;
    }
    for (int n = 0; n < 100; ++n) {
        choose({0, 2, 0});
        choose({1, 1, 1});
    }
    choose({});
    for (int column = 0; const auto& item : items)
        EXPECT_NEAR(queue.GetData(column++, 0), item.metric, 0.01);
}
