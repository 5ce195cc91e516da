#include "bench/Main.h"
#include "platform/ui/Application.h"
#include "tools/info/GridWindow.h"

#include <benchmark/benchmark.h>

namespace
{
// All 4,544 cells of the largest grid get another value, through the window's own way.
void Fill(CHruList& window, int turn)
{
    ITEM_MSG item;
    for (item.nRow = 0; item.nRow < window.Grid().Rows(); ++item.nRow) {
        for (item.nColumn = 0; item.nColumn < window.Grid().Columns(); ++item.nColumn) {
            item.text = std::to_string((item.nRow * 71 + item.nColumn + turn) % 900) + ".5";
            window.RouteItem(item);
        }
    }
}

// A frame, painted: scrolled by a row and a column, with all values new, or both.
void Frame(benchmark::State& state)
{
    CHruList window;
    window.CreatePopup(nullptr);
    int turn = 0;
    Fill(window, turn);
    Application::Pump();
    for (auto _ : state) {
        ++turn;
        if (state.range(0))
            window.Grid().ScrollTo(turn % 30, turn % 60);
        if (state.range(1))
            Fill(window, turn);
        Application::Pump();
    }
}
BENCHMARK(Frame)
    ->ArgNames({"scroll", "update"})
    ->Args({1, 0})
    ->Args({0, 1})
    ->Args({1, 1})
    ->Unit(benchmark::kMillisecond);
} // namespace

int main(int count, char** values)
{
    return RunWithWindows(count, values);
}
