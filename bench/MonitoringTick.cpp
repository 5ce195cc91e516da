#include "bench/Main.h"
#include "monitor/Monitoring.h"
#include "platform/ui/Application.h"
#include "proto/ItemCollector.h"
#include "proto/ModelTable.h"
#include "proto/SystemState.h"
#include "tests/support/SampleSystem.h"

#include <benchmark/benchmark.h>

#include <string>
#include <utility>
#include <vector>

// A row of a recording of the largest system, as the player posts it: all values go through queue, conversion, tables
// and store, the trend graphs take a sample, and the page is painted. At the highest speed a row comes every 15 ms.

namespace
{
using Row = std::vector<std::pair<ItemAddress, std::string>>;

std::vector<Row> Record(SampleSystem& system)
{
    std::vector<Row> rows(16);
    for (std::size_t step = 0; step < rows.size(); ++step) {
        g_ItemQueue.RemoveAll();
        system.Report(int(step));
        ITEM_MSG item;
        while (g_ItemQueue.Pop(item))
            if (item.nGroup == 1 && item.nSection != 6)
                rows[step].push_back(
                    {{item.nGroup, item.nSection, item.nSub, item.nCode, item.nKind, item.nUnit, item.nFlag},
                     item.text});
    }
    return rows;
}

void TakeItems(CMonitoring& page)
{
    ITEM_MSG item;
    while (g_ItemQueue.Pop(item))
        if (item.Good() && item.nGroup == 1 && item.nSection != 6 && page.RouteItem(item) == 0)
            g_ItemStore.Store(item);
}

void PlaybackTick(benchmark::State& state)
{
    ResetState();
    g_System.UnitOfODU = 4;
    g_System.UnitOfIDU = 64;
    g_Proto.nModelType = Type::Aeris5;
    CZtDialog window;
    window.CreatePopup(nullptr, 1276, 760);
    CMonitoring page;
    page.Create(&window, 6, 59, 1119, 699);
    SampleSystem system(53, 4, 64);
    TakeItems(page);
    const std::vector<Row> rows = Record(system);

    int time = 0;
    auto play = [&] {
        for (const auto& [address, text] : rows[std::size_t(time) % rows.size()])
            g_ItemQueue.Post(address, text);
        TakeItems(page);
        g_ItemStore.SetTimeStamp(2 * ++time);
        page.PushTrendSamples();
    };
    while (time < 7300) // until the trend graphs drop their oldest rows
        play();
    for (auto _ : state) {
        play();
        Application::Pump();
    }
    state.counters["items"] = double(rows[0].size());
}
BENCHMARK(PlaybackTick)->Unit(benchmark::kMillisecond);

void OpenPage(benchmark::State& state)
{
    ResetState();
    g_System.UnitOfODU = 4;
    g_System.UnitOfIDU = 64;
    CZtDialog window;
    window.CreatePopup(nullptr, 1276, 760);
    for (auto _ : state) {
        CMonitoring page;
        page.Create(&window, 6, 59, 1119, 699);
        Application::Pump();
    }
}
BENCHMARK(OpenPage)->Unit(benchmark::kMillisecond);
} // namespace

int main(int count, char** values)
{
    return RunWithWindows(count, values);
}
