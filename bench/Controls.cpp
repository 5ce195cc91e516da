#include "bench/Main.h"
#include "platform/core/Text.h"
#include "platform/ui/Application.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtStatic.h"

#include <benchmark/benchmark.h>
#include <memory>

namespace
{
// The cells of a monitoring page.
struct Page {
    CZtDialog window;
    std::unique_ptr<CZtStatic[]> cells;

    explicit Page(int count) : cells(std::make_unique<CZtStatic[]>(std::size_t(count)))
    {
        constexpr ZtLook look{.font = {Face::Sans, 8}, .ground = kWhite, .insets = {2, 0, 2, 0}};
        window.CreatePopup(nullptr, 1250, 760);
        for (int i = 0; i < count; ++i)
            cells[i].Create(i, &window, Rect::At(i % 25 * 50, i / 25 * 12, 49, 11), look);
        Application::Pump();
    }
};

void OpenAndPaint(benchmark::State& state)
{
    for (auto _ : state)
        Page(1500);
}
BENCHMARK(OpenAndPaint)->Unit(benchmark::kMillisecond);

// What the page does twice a second: all cells are set, `changed` of them to something new.
void Tick(benchmark::State& state)
{
    constexpr int kCells = 590;
    Page page(kCells);
    std::string texts[2][kCells];
    for (int i = 0; i < kCells; ++i) {
        texts[0][i] = Format("%.1f", i * 0.1);
        texts[1][i] = i < state.range(0) ? Format("%.1f", i * 0.1 + 1) : texts[0][i];
    }
    int turn = 0;
    for (auto _ : state) {
        turn = 1 - turn;
        for (int i = 0; i < kCells; ++i)
            page.cells[i].SetText(texts[turn][i]);
        Application::Pump();
    }
}
BENCHMARK(Tick)->ArgName("changed")->Arg(0)->Arg(50)->Arg(590)->Unit(benchmark::kMicrosecond);
} // namespace

int main(int count, char** values)
{
    return RunWithWindows(count, values);
}
