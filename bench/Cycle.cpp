#include "bench/Main.h"
#include "cycle/CycleView.h"
#include "platform/ui/Application.h"
#include "proto/ModelTable.h"
#include "proto/SystemState.h"
#include "tests/cycle/SampleValues.h"

#include <benchmark/benchmark.h>

// The cycle page of a large system.

namespace
{
// Every number has changed. Argument: the page is shown.
void RefreshAndPaint(benchmark::State& state)
{
    g_Proto.nModelType = Type::Aeris5_HR;
    g_System.UnitOfODU = 4;
    g_System.UnitOfIDU = 64;
    CZtDialog frame;
    frame.CreatePopup(nullptr, 1119, 699);
    CCycleView page;
    page.Create(&frame, 0, 0, 1119, 699, state.range(0));
    Application::Pump();
    int step = 0;
    for (auto _ : state) {
        state.PauseTiming();
        StoreSampleValues(page.Diagram()->ShownCircuit(), false, 8, ++step % 20);
        state.ResumeTiming();
        page.Refresh();
        page.Diagram()->UpdateNow();
        Application::Pump();
    }
}
BENCHMARK(RefreshAndPaint)->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

// Argument: the model type.
void DrawBackground(benchmark::State& state)
{
    for (auto _ : state) {
        Picture picture(Cycle::kSheet);
        Canvas canvas(picture);
        Cycle::PaintCircuit(canvas, Cycle::DiagramOf(int(state.range(0))).circuit(), false, {});
    }
}
BENCHMARK(DrawBackground)->Arg(52)->Arg(64)->Unit(benchmark::kMillisecond);
} // namespace

int main(int count, char** values)
{
    return RunWithWindows(count, values);
}
