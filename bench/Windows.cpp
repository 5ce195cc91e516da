#include "bench/Main.h"
#include "platform/ui/Application.h"
#include "platform/ui/Window.h"

#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

// A full monitoring page: 1,500 small text cells in one window.

namespace
{
constexpr int kColumns = 30, kRows = 50;

struct Cell : Window {
    std::string text;
    void OnPaint(Canvas& canvas) override
    {
        canvas.Fill(Inside(), kWhite);
        canvas.Frame(Inside(), 1, 0xC0C0C0);
        canvas.Text(Inside(), text, {}, kBlack, kAlignCentre | kAlignMiddle | kAlignOneLine);
    }
};

struct Page {
    Window window;
    std::vector<std::unique_ptr<Cell>> cells;

    Page()
    {
        for (int i = 0; i < kColumns * kRows; ++i)
            cells.push_back(std::make_unique<Cell>());
        window.CreateWindow(WindowKind::Main, nullptr, {0, 0, 1276, 760});
    }
    ~Page() { window.DestroyWindow(); }

    void Create()
    {
        for (int i = 0; i < int(cells.size()); ++i) {
            cells[i]->text = std::to_string(i * 7 % 1000);
            cells[i]->CreateWindow(WindowKind::Child, &window, Rect::At(i % kColumns * 42, i / kColumns * 15, 43, 16),
                                   i);
        }
    }
};

void CreatePage(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        auto page = std::make_unique<Page>();
        Application::Pump();
        state.ResumeTiming();
        page->Create();
        state.PauseTiming();
        page.reset();
        Application::Pump();
        state.ResumeTiming();
    }
}
BENCHMARK(CreatePage)->Unit(benchmark::kMillisecond);

void RepaintPage(benchmark::State& state)
{
    Page page;
    page.Create();
    Application::Pump();
    for (auto _ : state) {
        page.window.Invalidate();
        page.window.UpdateNow();
    }
}
BENCHMARK(RepaintPage)->Unit(benchmark::kMillisecond);

// Every value is new: no text is found among those shaped before.
void RepaintNewValues(benchmark::State& state)
{
    Page page;
    page.Create();
    Application::Pump();
    int value = 0;
    for (auto _ : state) {
        for (const auto& cell : page.cells) {
            cell->text = std::to_string(++value);
            cell->Invalidate();
        }
        page.window.UpdateNow();
    }
}
BENCHMARK(RepaintNewValues)->Unit(benchmark::kMillisecond);
} // namespace

int main(int count, char** values)
{
    return RunWithWindows(count, values);
}
