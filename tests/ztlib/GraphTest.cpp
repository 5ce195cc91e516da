#include "ztlib/ZtGraph.h"

#include "platform/ui/Probe.h"
#include "tests/support/WindowTest.h"
#include "tests/ztlib/SamePixels.h"
#include "ztlib/GraphVar.h"
#include "ztlib/ZtPlotQueue.h"

#include <cmath>
#include <random>
#include <set>

namespace
{
constexpr int kNotice = kUserMessage + 500;

struct Notice {
    int notice = 0, part = 0, value = 0;
    friend bool operator==(const Notice&, const Notice&) = default;
    friend std::ostream& operator<<(std::ostream& out, const Notice& n)
    {
        return out << '(' << n.notice << '.' << n.part << ' ' << n.value << ')';
    }
};

class Page : public Window
{
public:
    std::vector<Notice> notices;

protected:
    Param OnMessage(int message, Param a, Param b) override
    {
        if (message != kNotice)
            return Window::OnMessage(message, a, b);
        notices.push_back({int(a & 0xFFFF), int(a >> 16), int(b)});
        return 0;
    }
};

// The graph of the detail page.
class DetailGraph : public CZtGraph
{
public:
    DetailGraph()
    {
        SetBorder(1, 0xCACACA);
        SetPlotBorder(1, 0xCACACA);
        SetGrid(10, 10, 0xDEDEDE);
        SetRuler(6, kBlack);
        SetPadding(8);
        SetBkColor(0xF2F2F2);
        SetPlotBkColor(kWhite);
        SetTraceLineColor(0x0000FF);
        SetTextColor(0x2E2E2E);
        SetXLabelFormat(7);
        SetFont({Face::Sans, 9});
        SetAxisNameFont({Face::Sans, 10});
    }
};

class GraphTest : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        page.CreateWindow(WindowKind::Main, nullptr, Rect::At(0, 0, 800, 520));
        ASSERT_TRUE(queue.Create(7200, 8, 2, 3));
    }
    // Nothing but the data area, 301 x 281 pixels, and the x labels below it.
    void CreatePlain(float xSpan, float ySpan = 1000)
    {
        ASSERT_TRUE(plain.Create(&page, kNotice, 8, 0, 0, 301, 300));
        plain.SetGrid(10, 4, 0xDEDEDE);
        plain.SetPlotBkColor(kWhite);
        plain.SetRange(0, 0, xSpan, ySpan);
        ASSERT_TRUE(plain.SetQueue(&queue));
    }
    void Insert(std::initializer_list<float> values)
    {
        int column = 0;
        for (const float v : values)
            if (!queue.PutBuffer(column++, v))
                queue.PutNoValue(column - 1);
        queue.Insert(3 * 86'400 + 36'000 + 2 * inserted++, false);
    }
    void InsertMany(int rows, std::initializer_list<float> values)
    {
        for (int i = 0; i < rows; ++i)
            Insert(values);
        Application::Pump();
    }
    std::vector<Notice> TakeNotices()
    {
        Application::Pump();
        return std::exchange(page.notices, {});
    }
    static bool Heard(const std::vector<Notice>& notices, Notice n) { return std::ranges::count(notices, n) > 0; }

    Page page;
    CZtPlotQueue queue;
    CZtGraph plain;
    int inserted = 0;
};

// ---- Series, groups and scales

TEST_F(GraphTest, SeriesAreCheckedAndGrouped)
{
    EXPECT_EQ(plain.AddAxisInfo({}), -1) << "not created";
    EXPECT_FALSE(plain.Create(nullptr, kNotice, 8, 0, 0, 9, 9));
    EXPECT_FALSE(plain.Create(&page, kNotice, 0, 0, 0, 9, 9));
    CreatePlain(100);
    EXPECT_FALSE(plain.Create(&page, kNotice, 8, 0, 0, 9, 9));

    EXPECT_EQ(
        plain.AddAxisInfo({.nColumn = 2, .nGroupCode = 7, .fMin = 50, .fMax = 10, .szName = "A name too long for it"}),
        0);
    for (const AXIS_INFO& refused : {AXIS_INFO{.nColumn = 2}, AXIS_INFO{.nColumn = 8}, AXIS_INFO{.nColumn = -1},
                                     AXIS_INFO{.nAxisWidth = 15}, AXIS_INFO{.nAxisWidth = 101}, AXIS_INFO{.fMax = NAN}})
        EXPECT_EQ(plain.AddAxisInfo(refused), -1);
    EXPECT_EQ(plain.AddAxisInfo({.nColumn = 4, .nGroupCode = 3, .fMin = 20, .fMax = 20}), 1);
    EXPECT_EQ(
        plain.AddAxisInfo(
            {.nColumn = 1, .nGroupCode = 7, .bShowAxis = false, .bDigital = true, .nOnLevel = 150, .nOffLevel = -5}),
        2);

    AXIS_INFO info;
    ASSERT_TRUE(plain.GetAxisInfo(0, &info));
    EXPECT_EQ(info.fMin, 10);
    EXPECT_EQ(info.fMax, 50);
    EXPECT_EQ(info.szName, "A name too long");
    ASSERT_TRUE(plain.GetAxisInfo(1, &info));
    EXPECT_EQ(info.fMax, 21);
    ASSERT_TRUE(plain.GetAxisInfo(2, &info));
    EXPECT_EQ(info.nOnLevel, 100);
    EXPECT_EQ(info.nOffLevel, 0);

    EXPECT_EQ(plain.GetAxisGroupCount(), 2);
    EXPECT_EQ(plain.GetAxisGroupCount(0), 2);
    EXPECT_EQ(plain.GetAxisGroupCode(1), 3);
    EXPECT_EQ(plain.FindAxisGroupIndex(3), 1);
    EXPECT_EQ(plain.FindAxisGroupIndex(4), -1);
    EXPECT_EQ(plain.FindAxisIndex(1), 2);
    EXPECT_FALSE(plain.IsShowAxis(0)) << "the latest of the group decides";
    EXPECT_FALSE(plain.SetAxisRange(0, {5, 5.5f}));
    EXPECT_TRUE(plain.SetAxisRange(0, {90, 0}));

    EXPECT_TRUE(plain.DelAxisInfo(0));
    AXIS_RANGE range;
    EXPECT_EQ(plain.FindAxisGroupIndex(7), 1) << "now first seen after the other";
    ASSERT_TRUE(plain.GetAxisRange(1, &range)) << "the next one of the group takes its range over";
    EXPECT_EQ(range.fMax, 90);
    TakeNotices();
    plain.ClearAxisInfo();
    EXPECT_EQ(plain.GetAxisCount(), 0);
    EXPECT_TRUE(Heard(TakeNotices(), {kGraphRows, 0, 0}));
}

TEST_F(GraphTest, AxesMoveInStepsOfTheGrid)
{
    struct {
        float low, high; // of the values
        float from, to;  // of the axis, at home 0 to 100 with steps of 25
    } const cases[] = {
        {10, 60, 0, 100},    {60, 100, 25, 125}, {0, 40, -25, 75},        {30, 200, 25, 250},
        {-30, -20, -50, 50}, {10, 90, 0, 150},   {1000, 1001, 925, 1025}, {-1e9f, 1e9f, -1e9f, 1e9f},
    };
    for (const auto& c : cases) {
        queue.Create(10, 1, 2, 1);
        CGraphVar var(plain);
        var.queue = &queue;
        var.SetDivisions(10, 4);
        ASSERT_TRUE(var.Store(0, {.fMin = 0, .fMax = 100}));
        EXPECT_EQ(var.groups[0].visible.high, 100) << "no values yet";
        Insert({c.low});
        Insert({c.high});
        var.TakeRows();
        EXPECT_NEAR(var.groups[0].visible.low, c.from, std::abs(c.from) * 1e-6f) << c.low << ' ' << c.high;
        EXPECT_NEAR(var.groups[0].visible.high, c.to, std::abs(c.to) * 1e-6f) << c.low << ' ' << c.high;
        const GraphRange before = var.groups[0].visible;
        Insert({c.high});
        var.TakeRows();
        EXPECT_EQ(var.groups[0].visible, before) << "it rests there";
    }
}

TEST_F(GraphTest, Labels)
{
    for (const auto& [value, text] : {std::pair(2.96f, "2.9"),
                                      {2.995f, "3"},
                                      {-1.25f, "-1.2"},
                                      {1000.0f, "1000"},
                                      {0.0f, "0"},
                                      {-0.03f, "0"},
                                      {1e7f, "1E+07"}})
        EXPECT_EQ(GraphValueLabel(value), text);

    CGraphVar var(plain);
    EXPECT_EQ(var.GetStrXLabel(5), "");
    var.queue = &queue;
    const struct {
        int format;
        const char *empty, *filled; // of x = 1800.75, before and after the first rows
    } cases[] = {
        {0, "1800.7", "1800.7"},      {1, "3601.5", "3601.5"},    {2, "60", "60"},
        {3, "1:00:00", "3/11:00:00"}, {4, "1:0:0", "11:0:0"},     {5, "1:00:00", "11:0:0"},
        {6, "01:00:00", "11:00:00"},  {7, "1:00:00", "11:00:00"}, {10, "01:00:00", "01:00:00"},
        {99, "1800.7", "1800.7"},
    };
    for (const auto& c : cases) {
        var.look.xFormat = c.format;
        EXPECT_EQ(var.GetStrXLabel(1800.75f), c.empty) << c.format;
    }
    Insert({1});
    var.rows = 1;
    for (const auto& c : cases) {
        var.look.xFormat = c.format;
        EXPECT_EQ(var.GetStrXLabel(1800.75f), c.filled) << c.format;
    }
}

TEST_F(GraphTest, TimeLabelsStandApartAndEvenly)
{
    Insert({1});
    CGraphVar var(plain);
    var.queue = &queue;
    var.rows = 1;
    var.look.xFormat = 7;
    var.look.font = {Face::Sans, 9};
    var.x.divisions = 10;
    var.x.visible.Set(0, 1800, 10);
    std::set<std::size_t> counts;
    for (int width = 200; width <= 900; width += 7) { // each axis takes some 40 pixels
        var.data = Rect::At(100, 0, width, 200);
        const std::vector<GraphLabel> labels = var.FindXLabels();
        counts.insert(labels.size());
        EXPECT_EQ(labels.front().text + " " + labels.back().text, "10:00:00 11:00:00") << width;
        for (std::size_t i = 1; i < labels.size(); ++i)
            EXPECT_GE(labels[i].left - labels[i - 1].left - labels[i - 1].width, 6) << width;
    }
    EXPECT_EQ(counts, (std::set<std::size_t>{3, 6, 11})) << "at every fifth line, every second, all";
}

// ---- View

TEST_F(GraphTest, RangesByTheOwner)
{
    CreatePlain(3600);
    plain.AddAxisInfo({.nColumn = 0, .bShowAxis = false});
    InsertMany(7200, {50});
    TakeNotices();
    EXPECT_EQ(plain.GetxMin(), 3600) << "follows the newest row";

    EXPECT_FALSE(plain.SetRange(0, 0, 0.5f, 1000));
    EXPECT_FALSE(plain.SetRange(0, 0, 100, 0.5f));
    EXPECT_FALSE(plain.SetRange(0, 0, NAN, 10));
    EXPECT_EQ(plain.GetxMin(), 3600);
    EXPECT_EQ(plain.GetyMax(), 1000);
    EXPECT_TRUE(TakeNotices().empty());

    const struct {
        const char* what;
        std::function<bool(CZtGraph&)> step;
        bool changes;
        float low, high;
    } steps[] = {
        {"to the end", [](CZtGraph& g) { return g.Gotox(7000); }, false, 3600, 7200},
        {"to the start", [](CZtGraph& g) { return g.Gotox(-5); }, true, 0, 3600},
        {"by direction", [](CZtGraph& g) { return g.Move(10, 5.0f); }, true, 5, 3605},
        {"no direction", [](CZtGraph& g) { return g.Move(3, 10.0f); }, false, 5, 3605},
        {"by nothing", [](CZtGraph& g) { return g.Move(2, 0.0f); }, false, 5, 3605},
        {"one step before the first row", [](CZtGraph& g) { return g.Move(8, 2000.0f); }, true, -360, 3240},
        {"back", [](CZtGraph& g) { return g.Gotox(0); }, true, 0, 3600},
        {"span from the start", [](CZtGraph& g) { return g.Rescalex(1200); }, true, 0, 1200},
        {"again from there", [](CZtGraph& g) { return g.Rescalex(600); }, true, 0, 600},
        {"from the end", [](CZtGraph& g) { return g.Rescalex(-600); }, true, 3000, 3600},
        {"too narrow", [](CZtGraph& g) { return g.Rescalex(0.5f); }, false, 3000, 3600},
        {"set", [](CZtGraph& g) { return g.SetRange(100, 0, 200, 1000); }, true, 100, 200},
        {"around the centre", [](CZtGraph& g) { return g.SetScale(50, 1000); }, true, 125, 175},
        {"set", [](CZtGraph& g) { return g.SetRange(6500, 0, 7800, 1000); }, true, 6500, 7800},
        {"with the last row in it", [](CZtGraph& g) { return g.SetScale(200, 1000); }, true, 7050, 7250},
        {"set", [](CZtGraph& g) { return g.SetRange(6590, 0, 7890, 1000); }, true, 6590, 7890},
        {"all rows before it", [](CZtGraph& g) { return g.SetScale(20, 1000); }, true, 7260, 7280},
    };
    for (const auto& s : steps) {
        EXPECT_EQ(s.step(plain), s.changes) << s.what;
        EXPECT_EQ(plain.GetxMin(), s.low) << s.what;
        EXPECT_EQ(plain.GetxMax(), s.high) << s.what;
        const std::vector<Notice> notices = TakeNotices();
        EXPECT_EQ(notices, s.changes ? std::vector<Notice>({{kGraphRange, 0, 2}}) : std::vector<Notice>()) << s.what;
    }
}

TEST_F(GraphTest, HeldViewWaitsForTheNewestRow)
{
    CreatePlain(100);
    plain.AddAxisInfo({.nColumn = 0, .bShowAxis = false});
    InsertMany(150, {50});
    EXPECT_EQ(plain.GetxMax(), 150);
    plain.Gotox(400);
    InsertMany(200, {50});
    EXPECT_EQ(plain.GetxMin(), 400);
    InsertMany(145, {50}); // into the last step of the grid
    EXPECT_EQ(plain.GetxMin(), 400);
    InsertMany(10, {50});
    EXPECT_EQ(plain.GetxMax(), 510);
}

// ---- Pointer

TEST_F(GraphTest, ZoomByBand)
{
    CreatePlain(300);
    plain.AddAxisInfo({.nColumn = 0, .bShowAxis = false});
    InsertMany(290, {50});
    TakeNotices();
    EXPECT_TRUE(plain.SetZoom(true, true));
    Probe::Drag(plain, {250, 200}, {100, 60});
    EXPECT_EQ(TakeNotices(), std::vector<Notice>({{kGraphMouse, 0, 0}, {kGraphRange, 0, 3}, {kGraphMouse, 3, 1}}));
    EXPECT_TRUE(plain.IsZoomed());
    EXPECT_FALSE(plain.GetZoom());
    EXPECT_NEAR(plain.GetxMin(), 100, 0.1);
    EXPECT_NEAR(plain.GetxMax(), 250, 0.1);
    EXPECT_NEAR(plain.GetyMax(), 1000 * (280 - 60) / 280.0, 0.1);

    // Rows that come meanwhile change nothing, also when they need another axis.
    const float low = plain.GetxMin();
    InsertMany(100, {170});
    EXPECT_EQ(plain.GetxMin(), low);
    EXPECT_TRUE(Heard(TakeNotices(), {kGraphRows, 0, 390}));

    Probe::Drag(plain, {50, 50}, {51, 52}, true, true); // ends the zoom, but stays behind the rows
    EXPECT_TRUE(Heard(TakeNotices(), {kGraphMouse, 4, 1}));
    EXPECT_FALSE(plain.IsZoomed());
    EXPECT_EQ(plain.GetxMax(), 300);
    Probe::Drag(plain, {50, 50}, {50, 50}, false, true);
    EXPECT_TRUE(Heard(TakeNotices(), {kGraphMouse, 5, 0}));
    InsertMany(1, {170});
    EXPECT_EQ(plain.GetxMax(), 420) << "follows again";
}

TEST_F(GraphTest, MoveByDragging)
{
    CreatePlain(300);
    plain.AddAxisInfo({.nColumn = 0, .bShowAxis = false});
    InsertMany(1000, {50});
    const float low = plain.GetxMin();
    ASSERT_EQ(low, 720);
    EXPECT_TRUE(plain.SetPanning(true));
    Probe::Drag(plain, {100, 100}, {102, 98});
    EXPECT_EQ(plain.GetxMin(), low);
    Probe::Drag(plain, {100, 100}, {110, 100});
    EXPECT_EQ(plain.GetxMin(), low - 10);
    EXPECT_TRUE(Heard(TakeNotices(), {kGraphMouse, 2, 1}));
    InsertMany(100, {50});
    EXPECT_EQ(plain.GetxMin(), low - 10);
    plain.SetPanning(false);
    EXPECT_TRUE(Heard(TakeNotices(), {kGraphMouse, 5, 0}));
    EXPECT_EQ(plain.GetxMax(), 1110) << "back at the newest rows";

    plain.Gotox(5);
    Probe::Drag(plain, {10, 100}, {290, 100}, true);
    EXPECT_EQ(plain.GetxMin(), 0) << "comes back from before the first row";
    Probe::Drag(plain, {100, 290}, {200, 290}, true); // on the labels
    EXPECT_EQ(plain.GetxMin(), 0);
    EXPECT_FALSE(plain.HasCapture());
}

TEST_F(GraphTest, TraceSnapsToTheLines)
{
    CreatePlain(300);
    plain.AddAxisInfo({.nColumn = 0, .fMin = 0, .fMax = 1000, .bShowAxis = false});
    plain.AddAxisInfo({.nColumn = 1, .fMin = 0, .fMax = 1000, .bShowAxis = false});
    InsertMany(250, {300, 700});
    auto yOf = [](float v) { return 280 - int(v / 1000 * 280); };
    plain.SetTrace(true); // the cross stands in the middle
    TakeNotices();
    Probe::Drag(plain, {150, 140}, {200, yOf(690)});
    EXPECT_EQ(plain.GetTraceValue(), 700);
    EXPECT_TRUE(Heard(TakeNotices(), {kGraphTrace, 1, 200}));
    Probe::Drag(plain, {30, yOf(700)}, {30, yOf(480)}); // up and down only
    EXPECT_EQ(plain.GetTraceValue(), 300);
    EXPECT_TRUE(Heard(TakeNotices(), {kGraphTrace, 0, 1}));
    Probe::Drag(plain, {189, 20}, {40, 20}); // 11 pixels beside it
    EXPECT_FALSE(Heard(TakeNotices(), {kGraphTrace, 1, 40}));
    Probe::Drag(plain, {190, 20}, {249, 20}); // along the line, to the newest row
    EXPECT_TRUE(Heard(TakeNotices(), {kGraphTrace, 1, 249}));

    InsertMany(1, {310, 700}); // rides on it
    std::vector<Notice> notices = TakeNotices();
    EXPECT_TRUE(Heard(notices, {kGraphTrace, 1, 250}));
    EXPECT_TRUE(Heard(notices, {kGraphTrace, 0, 1}));
    EXPECT_EQ(plain.GetTraceValue(), 310);

    plain.DelAxisInfo(0);
    notices = TakeNotices();
    EXPECT_TRUE(Heard(notices, {kGraphTrace, 0, 0})) << "its line has gone";
    EXPECT_TRUE(Heard(notices, {kGraphTrace, 1, -1}));
    plain.SetPanning(true);
    EXPECT_FALSE(plain.GetTrace());
}

TEST_F(GraphTest, RowsWithoutAValueLeaveAGap)
{
    CreatePlain(300);
    plain.AddAxisInfo({.nColumn = 0, .fMin = 0, .fMax = 1000, .bShowAxis = false, .crLine = 0xFF0000});
    plain.AddAxisInfo({.nColumn = 1, .nGroupCode = 1, .bShowAxis = false, .bDigital = true, .crLine = 0xFF0000});
    page.Snapshot();
    for (const float v : {kNoValue, 300.0f, kNoValue, 700.0f, kNoValue}) {
        InsertMany(50, {v, v});
        const Picture followed = plain.Snapshot();
        plain.Update();
        EXPECT_TRUE(SamePixels(followed, plain.Snapshot())) << inserted << " rows";
    }
    const Picture picture = plain.Snapshot();
    for (int x = 0; x < 300; ++x) {
        int drawn = 0;
        for (int y = 0; y <= 280; ++y)
            drawn += picture.At({x, y}) == 0xFF0000;
        EXPECT_EQ(drawn, x < 250 && x / 50 % 2 ? 2 : 0) << x;
    }
}

TEST_F(GraphTest, NoRoomForTheDataArea)
{
    ASSERT_TRUE(plain.Create(&page, kNotice, 8, 0, 0, 100, 60));
    plain.SetRange(0, 0, 100, 1000);
    plain.SetQueue(&queue);
    plain.AddAxisInfo({.nColumn = 0, .nGroupCode = 0, .nAxisWidth = 100});
    plain.AddAxisInfo({.nColumn = 1, .nGroupCode = 1, .nAxisWidth = 100});
    plain.SetTrace(true);
    InsertMany(10, {1, 2});
    Probe::Drag(plain, {10, 10}, {60, 40}, false, true);
    Probe::Drag(plain, {10, 10}, {60, 40}, true, false);
    plain.Snapshot();
    EXPECT_FALSE(plain.IsZoomed());
}

// ---- Pictures

class GraphPictures : public GraphTest
{
protected:
    void SetUp() override
    {
        GraphTest::SetUp();
        ASSERT_TRUE(graph.Create(&page, kNotice, 11, 9, 9, 766, 495));
        graph.SetRange(0, 0, 3600, 1000);
        ASSERT_TRUE(graph.SetQueue(&queue));
        const Colour colours[] = {0xFF0000, 0x0000FF, 0x008000, 0xFF8040, 0x8000FF, 0xFF00FF, 0x808080, 0x004080};
        for (int i = 0; i < 8; ++i) {
            const bool digital = i >= 5;
            ASSERT_EQ(graph.AddAxisInfo({.nColumn = i,
                                         .nGroupCode = digital ? 8 : i >= 3,
                                         .nAxisWidth = digital ? 30 : 40,
                                         .fMin = i < 3 ? -20.0f : 0.0f,
                                         .fMax = digital ? 100.0f
                                                 : i < 3 ? 120.0f
                                                         : 3600.0f,
                                         .bDigital = digital,
                                         .nOnLevel = 10 * (i - 4),
                                         .nOffLevel = 10 * (i - 4) - 8,
                                         .nLineWidth = 2,
                                         .crLine = colours[i],
                                         .szName = digital ? "On-off"
                                                   : i < 3 ? "Temp."
                                                           : "Pressure"}),
                      i);
        }
    }
    void Run(int rows)
    {
        for (int i = 0; i < rows; ++i) {
            const float t = float(inserted);
            Insert({20 + 15 * std::sin(t / 90) + float(inserted * 7 % 5) / 10, 55 + 5 * std::sin(t / 250),
                    85 + 12 * std::sin(t / 400), 900 + 200 * std::sin(t / 300), 2600 + 500 * std::sin(t / 500),
                    float(inserted / 200 % 2), float(inserted / 330 % 3 == 0), float(inserted % 500 < 20)});
            if (i % 10 == 0)
                Application::Pump();
        }
        Application::Pump();
    }
    DetailGraph graph;
};

TEST_F(GraphPictures, NewRowsLookAsAWholeDrawing)
{
    Run(100);
    page.Snapshot();
    for (const int rows : {1, 37, 900, 3000}) {
        Run(rows);
        const Picture followed = graph.Snapshot();
        graph.Update();
        EXPECT_TRUE(SamePixels(followed, graph.Snapshot())) << inserted << " rows";
    }
    graph.Show(false);
    Run(50);
    graph.Show(true);
    const Picture shown = graph.Snapshot();
    graph.Update();
    EXPECT_TRUE(SamePixels(shown, graph.Snapshot())) << "rows that came while it was hidden";
}

// The engineer tries everything while rows come in.
TEST_F(GraphPictures, AnyUseKeepsThePictureTrue)
{
    queue.Create(900, 8, 2, 1);
    std::mt19937 random(7);
    auto any = [&](int below) { return int(random() % unsigned(below)); };
    auto place = [&] { return Point{any(780), any(500)}; };
    const std::function<void()> actions[] = {
        [&] { Run(any(12)); },
        [&] { Run(any(12)); },
        [&] { Run(any(200)); },
        [&] { Probe::Drag(graph, place(), place(), any(2), any(2)); },
        [&] { Probe::Drag(graph, place(), place(), any(2), any(2)); },
        [&] {
            const Point at = place();
            Probe::Press(graph, at, any(2), any(2));
            Run(any(5));
            Probe::Move(graph, place());
            Run(any(5));
            Probe::Release(graph, place());
        },
        [&] { graph.SetZoom(any(2), any(2)); },
        [&] { graph.SetPanning(any(2)); },
        [&] { graph.SetTrace(any(2)); },
        [&] { graph.Gotox(float(any(1000))); },
        [&] { graph.Rescalex(float(any(1000) - 300)); },
        [&] { graph.SetRange(0, 0, float(100 + any(900)), 1000); },
        [&] {
            graph.SetAxisRange(any(3), {float(any(50)), float(any(3000))});
        },
        [&] { graph.DelAxisInfo(any(8)); },
        [&] {
            graph.AddAxisInfo({.nColumn = any(8), .nGroupCode = any(3), .bDigital = any(4) == 0, .nOnLevel = any(99)});
        },
        [&] { graph.AddAxisInfo({.nColumn = any(8), .nGroupCode = any(3), .nLineWidth = any(4)}); },
        [&] {
            if (any(4) == 0)
                queue.Clear();
        },
    };
    graph.SetQueue(&queue);
    for (int i = 0; i < 1500; ++i) {
        actions[any(int(std::size(actions)))]();
        ASSERT_GE(graph.GetxScale(), 1);
        ASSERT_GE(graph.GetyScale(), 1);
        ASSERT_TRUE(std::isfinite(graph.GetTraceValue()));
        if (i % 10 != 0 || queue.IsFull())
            continue;
        const Picture before = graph.Snapshot();
        graph.Update();
        ASSERT_TRUE(SamePixels(before, graph.Snapshot())) << i;
    }
}

TEST_F(GraphPictures, ForPeopleToLookAt)
{
    Probe::KeepPicture(page, "graph-empty");
    Run(2500);
    Probe::KeepPicture(page, "graph-rows");
    graph.SetTrace(true);
    Probe::Drag(graph, {440, 230}, {400, 150});
    Probe::KeepPicture(page, "graph-trace");
    Probe::Press(graph, {250, 100}, false, true);
    Probe::Move(graph, {420, 320});
    Probe::KeepPicture(page, "graph-band");
    Probe::Release(graph, {420, 320});
    graph.SetZoom(true, true);
    Probe::Drag(graph, {250, 100}, {420, 320});
    Run(100);
    Probe::KeepPicture(page, "graph-zoomed");
    graph.SetZoom(false, true);
    graph.SetPanning(true);
    Probe::Drag(graph, {300, 200}, {330, 200});
    Probe::KeepPicture(page, "graph-moved");
    graph.SetPanning(false);
    graph.SetXaxisName("Time");
    graph.Gotox(1000);
    Run(7000);
    Probe::KeepPicture(page, "graph-held");
    graph.Move(1.0f, 0.0f);
    Run(500);
    Probe::KeepPicture(page, "graph-full");
}
} // namespace
