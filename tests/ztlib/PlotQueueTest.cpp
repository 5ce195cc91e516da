#include "ztlib/ZtPlotQueue.h"

#include "tests/support/WindowTest.h"
#include "ztlib/ZtGraph.h"

#include <cmath>
#include <deque>
#include <memory>
#include <optional>
#include <random>

namespace
{
TEST(PlotQueue, KeepsTheLastRowsAndTheirExtremes)
{
    constexpr int kRows = 7, kColumns = 3;
    CZtPlotQueue queue;
    EXPECT_EQ(queue.Insert(5, false), 0);
    for (const auto& [rows, columns, interval, graphs] :
         {std::tuple(0, 1, 1, 1), {1, 0, 1, 1}, {1, 1, 0, 1}, {1, 1, 1, 0}, {INT32_MAX, INT32_MAX, 1, 1}})
        EXPECT_FALSE(queue.Create(rows, columns, interval, graphs));
    ASSERT_TRUE(queue.Create(kRows, kColumns, 2, 1));

    // Few values, so that the extremes come several times, alone and not at all.
    std::mt19937 random(1);
    std::deque<std::array<float, kColumns>> expected;
    for (int i = 0; i < 3000; ++i) {
        std::array<float, kColumns> row = {float(random() % 4), float(random() % 100), float(i < 1500 ? i : -i)};
        for (int c = 0; c < kColumns; ++c)
            EXPECT_TRUE(queue.PutBuffer(c, row[std::size_t(c)]));
        EXPECT_EQ(queue.Insert(100 + 2 * i, false), 100 + 2 * i);
        expected.push_back(row);
        if (expected.size() > kRows)
            expected.pop_front();
        ASSERT_EQ(queue.GetCount(), int(expected.size()));
        EXPECT_EQ(queue.GetTimeStamp(0), 100 + 2 * (i + 1 - int(expected.size())));
        for (std::size_t c = 0; c < kColumns; ++c) {
            float low = INFINITY, high = -INFINITY;
            for (std::size_t r = 0; r < expected.size(); ++r) {
                low = std::min(low, expected[r][c]);
                high = std::max(high, expected[r][c]);
                ASSERT_EQ(queue.GetData(int(c), int(r)), expected[r][c]);
            }
            ASSERT_EQ(queue.GetQueueData(int(c))->fMin, low) << i;
            ASSERT_EQ(queue.GetQueueData(int(c))->fMax, high) << i;
        }
    }
    EXPECT_TRUE(queue.IsFull());
}

TEST(PlotQueue, RefusesWhatWouldSpoilTheCurve)
{
    CZtPlotQueue queue;
    queue.Create(4, 2, 2, 1);
    queue.PutBuffer(0, 5);
    EXPECT_FALSE(queue.PutBuffer(0, NAN));
    EXPECT_FALSE(queue.PutBuffer(0, INFINITY));
    EXPECT_FALSE(queue.PutBuffer(2, 1));
    EXPECT_FALSE(queue.PutBuffer(-1, 1));
    queue.Insert(1, true);
    queue.Insert(2, true);
    EXPECT_EQ(queue.GetData(0, 0), 5);
    EXPECT_EQ(queue.GetData(0, 1), 0) << "the pending values were to be cleared";
    EXPECT_EQ(queue.GetData(0, 2), 0);
    EXPECT_EQ(queue.GetData(2, 0), 0);
    EXPECT_EQ(queue.GetQueueData(2), nullptr);
}

TEST(PlotQueue, RowsWithoutAValueAreNoExtremes)
{
    CZtPlotQueue queue;
    queue.Create(2, 1, 2, 1);
    const PLOT_DATA& column = *queue.GetQueueData(0);
    const struct {
        float value, low, high;
    } kSteps[] = {{kNoValue, INFINITY, -INFINITY}, {5, 5, 5}, {7, 5, 7}, {kNoValue, 7, 7},
                  {kNoValue, INFINITY, -INFINITY}, {3, 3, 3}};
    for (const auto& step : kSteps) {
        if (!queue.PutBuffer(0, step.value))
            queue.PutNoValue(0);
        queue.Insert(1, false);
        EXPECT_EQ(std::pair(column.fMin, column.fMax), std::pair(step.low, step.high));
    }
}

TEST(PlotQueue, CountsTimeOnBeyondItsRows)
{
    CZtPlotQueue queue;
    queue.Create(10, 1, 2, 1);
    EXPECT_EQ(queue.GetTimeStamp(2), 4);
    EXPECT_EQ(queue.GetTimeStamp(-1), 86'398);
    for (const int t : {100, 102, 104})
        queue.Insert(t, false);
    for (const auto& [row, t] : {std::pair(0, 100), {2, 104}, {3, 106}, {5, 110}, {-1, 98}})
        EXPECT_EQ(queue.GetTimeStamp(row), t) << row;
    EXPECT_EQ(queue.CalcTimeStamp(0, -5), 86'390);
    EXPECT_EQ(queue.CalcTimeStamp(0, -43'200), 86'400);
    EXPECT_EQ(queue.CalcTimeStamp(0, -45'000), 82'800);
}

class QueueAndGraphs : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        page.emplace().CreateWindow(WindowKind::Main, nullptr, Rect::At(0, 0, 400, 300));
        queue = std::make_unique<CZtPlotQueue>();
        queue->Create(5, 2, 2, 3);
        for (auto& graph : graphs) {
            graph = std::make_unique<CZtGraph>();
            graph->Create(&*page, 0, 2, 0, 0, 200, 100);
            graph->SetRange(0, 0, 10, 1000);
        }
    }
    void TearDown() override
    {
        for (auto& graph : graphs)
            graph.reset();
        queue.reset();
        page.reset();
        WindowTest::TearDown();
    }
    std::optional<Window> page;
    std::unique_ptr<CZtPlotQueue> queue;
    std::unique_ptr<CZtGraph> graphs[3];
};

TEST_F(QueueAndGraphs, EachGraphHasItsOwnUndrawnRows)
{
    for (int i = 0; i < 3; ++i)
        queue->Insert(i, false);
    int rows = 0, start = 0;
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(graphs[i]->SetQueue(queue.get()));
        EXPECT_EQ(queue->RegisterNotify(graphs[i].get()), i) << "the place that it has already";
    }
    CZtGraph fourth;
    fourth.Create(&*page, 0, 2, 0, 0, 200, 100);
    EXPECT_FALSE(fourth.SetQueue(queue.get()));
    EXPECT_EQ(queue->RegisterNotify(nullptr), -1);
    EXPECT_TRUE(queue->GetUntreatedInfo(graphs[0].get(), &rows, &start));
    EXPECT_EQ(rows, 3);
    EXPECT_EQ(start, 0);

    EXPECT_TRUE(queue->ClearUntreatedInfo(graphs[2].get()));
    EXPECT_TRUE(queue->UnregisterNotify(graphs[0].get()));
    EXPECT_FALSE(queue->UnregisterNotify(graphs[0].get()));
    queue->Insert(3, false);
    EXPECT_FALSE(queue->GetUntreatedInfo(graphs[0].get(), &rows, &start));
    EXPECT_TRUE(queue->GetUntreatedInfo(graphs[2].get(), &rows, &start)) << "moved up in the table";
    EXPECT_EQ(rows, 1);
    EXPECT_EQ(start, 3);
    for (int i = 0; i < 20; ++i)
        queue->Insert(4 + i, false);
    EXPECT_TRUE(queue->GetUntreatedInfo(graphs[1].get(), &rows, &start));
    EXPECT_EQ(rows, queue->GetMaxCount());
    EXPECT_EQ(start, queue->GetFront());
}

TEST_F(QueueAndGraphs, EitherMayGoFirst)
{
    for (auto& graph : graphs) {
        ASSERT_TRUE(graph->SetQueue(queue.get()));
        ASSERT_EQ(graph->AddAxisInfo({.nColumn = 1}), 0);
    }
    graphs[0].reset();
    graphs[1]->DestroyWindow();
    EXPECT_EQ(graphs[1]->GetAxisCount(), 0);
    queue->Insert(1, false);
    queue->Clear();
    Application::Pump();

    queue->Create(9, 2, 2, 3); // built anew: the old columns are gone
    EXPECT_EQ(graphs[2]->GetAxisCount(), 0);
    EXPECT_EQ(graphs[2]->AddAxisInfo({.nColumn = 1}), -1);
    ASSERT_TRUE(graphs[2]->SetQueue(queue.get()));
    ASSERT_EQ(graphs[2]->AddAxisInfo({.nColumn = 1}), 0);
    queue->Insert(1, false);
    queue.reset();
    EXPECT_EQ(graphs[2]->GetAxisCount(), 0);
    Application::Pump();
    graphs[2]->Snapshot();
}
} // namespace
