#include "bench/Main.h"
#include "platform/ui/Application.h"
#include "ztlib/ZtGraph.h"
#include "ztlib/ZtPlotQueue.h"

#include <benchmark/benchmark.h>
#include <cmath>
#include <memory>
#include <vector>

namespace
{
constexpr int kRows = 7200;

// The graph of the detail page. Painting goes into a picture of our own: what the desktop needs to bring it to the
// screen is not measured.
class Graph : public CZtGraph
{
public:
    Graph()
    {
        SetBorder(1, 0xCACACA);
        SetPlotBorder(1, 0xCACACA);
        SetGrid(10, 10, 0xDEDEDE);
        SetRuler(6, kBlack);
        SetPadding(8);
        SetPlotBkColor(kWhite);
        SetXLabelFormat(7);
    }
    void Paint(Canvas& canvas) { OnPaint(canvas); }
};

struct Page {
    Window window;
    CZtPlotQueue queue;
    std::vector<std::unique_ptr<Graph>> graphs;
    int row = 0;

    explicit Page(Size size) { window.CreateWindow(WindowKind::Main, nullptr, Rect::At({}, size)); }

    void Add(int columns, int graphsOfQueue, int series, Size size, float span, int rows)
    {
        queue.Create(kRows, columns, 2, graphsOfQueue);
        for (int g = 0; g < graphsOfQueue; ++g) {
            Graph& graph = *graphs.emplace_back(std::make_unique<Graph>());
            graph.Create(&window, kUserMessage, series, 0, 0, size.width, size.height);
            graph.SetRange(0, 0, span, 1000);
            graph.SetQueue(&queue);
            for (int i = 0; i < series; ++i)
                graph.AddAxisInfo({.nColumn = i,
                                   .nGroupCode = i % 4 == 3 ? 8 : i % 4,
                                   .fMin = 0,
                                   .fMax = 100,
                                   .bDigital = i % 4 == 3,
                                   .nOnLevel = 8 + i * 3,
                                   .nOffLevel = i * 3,
                                   .nLineWidth = 2,
                                   .crLine = Colour(i) * 1'500'000,
                                   .szName = "Temp"});
        }
        for (int i = 0; i < rows; ++i)
            Insert();
        Application::Pump();
    }

    // Slow waves with a little noise in tenths, as sensors give them; every fourth value is on or off.
    void Insert()
    {
        ++row;
        for (int i = 0; i < queue.GetItemCount(); ++i) {
            const float wave = 50 + 25 * std::sin(float(row) / float(150 + 40 * (i % 16)) + float(i));
            queue.PutBuffer(i,
                            i % 4 == 3 ? float(row / (200 + i) % 2) : std::round(wave * 10 + float(rand() % 5)) / 10);
        }
        queue.Insert(86400 + row * 2 % 86400, false);
    }
};

constexpr Size kDetail = {766, 495}, kTrend = {783, 249};

void WholeDrawing(benchmark::State& state)
{
    Page page(kDetail);
    page.Add(11, 1, 11, kDetail, float(state.range(0)), kRows);
    Picture screen(kDetail);
    Canvas canvas(screen);
    for (auto _ : state) {
        page.graphs[0]->Update();
        page.graphs[0]->Paint(canvas);
    }
}
BENCHMARK(WholeDrawing)->Arg(3600)->Arg(7200)->ArgName("rows shown")->Unit(benchmark::kMicrosecond);

void OneNewRow(benchmark::State& state)
{
    Page page(kDetail);
    page.Add(11, 1, 11, kDetail, 7200, int(state.range(0)));
    Picture screen(kDetail);
    Canvas canvas(screen);
    page.graphs[0]->Paint(canvas);
    for (auto _ : state) {
        page.Insert();
        HandleMessages();
    }
}
BENCHMARK(OneNewRow)->Arg(1000)->Iterations(5000)->ArgName("rows before")->Unit(benchmark::kMicrosecond);
BENCHMARK(OneNewRow)->Arg(kRows)->Iterations(5000)->ArgName("rows before")->Unit(benchmark::kMicrosecond);

// Three detail graphs on one queue of 120 columns, five trend graphs on one of their own each, the last with the
// values of 64 indoor units. One graph can be seen.
void PlaybackRow(benchmark::State& state)
{
    std::vector<std::unique_ptr<Page>> pages;
    for (int i = 0; i < 6; ++i) {
        pages.push_back(std::make_unique<Page>(kDetail));
        if (i == 0)
            pages[0]->Add(120, 3, 11, kDetail, 3600, kRows);
        else
            pages.back()->Add(i == 5 ? 5 * 64 : 15, 1, i == 5 ? 5 : 15, kTrend, 1800, kRows);
        for (const auto& graph : pages.back()->graphs)
            graph->Show(i == 0 && graph == pages[0]->graphs[0]);
    }
    Picture screen(kDetail);
    Canvas canvas(screen);
    pages[0]->graphs[0]->Paint(canvas);
    for (auto _ : state) {
        for (const auto& page : pages)
            page->Insert();
        HandleMessages();
    }
}
BENCHMARK(PlaybackRow)->Iterations(5000)->Unit(benchmark::kMicrosecond);
} // namespace

int main(int count, char** values)
{
    return RunWithWindows(count, values);
}
