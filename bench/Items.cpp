#include "common/TextTable.h"
#include "proto/ItemCollector.h"
#include "proto/ItemPosting.h"
#include "proto/Model.h"

#include <benchmark/benchmark.h>

// Items from a decoder through the queue, with all conversions, into the store. Playback of the largest system at
// 128 times its speed needs 100,000 a second.
static void PostPopStore(benchmark::State& state)
{
    ResetState();
    SetModelType(Type::Aeris5);
    SetText("TXT_DISCHARGE_TEMP", "Discharge temp.");
    g_Setup.Temp = g_Setup.Press = g_Setup.Flux = 1;
    g_Setup.Calory = 0;
    const struct {
        ItemAddress item;
        const char* text;
    } items[] = {
        {{1, 5, 1, 302, 3, 0, 0}, "63.4"},
        {{1, 4, 1, 102, 12, 3, 0}, "45/44.8"},
        {{1, 2, 1, 1205, 3, 0, 0}, "21.5"},
        {{1, 3, 1, 403, 2, 0, 0}, "1"},
        {{1, 1, 1, 102, 5, 0, 7}, "2350/2345\n2340/2351"},
        {{1, 2, 1, 3304, 17, 0, 0}, "5"},
        {{1, 5, 2, 501, 19, 83, 0}, "TXT_DISCHARGE_TEMP"},
        {{6, 1, 1, 1202, 1, 0, 0}, "128"},
    };
    ITEM_MSG got;
    for (auto _ : state) {
        for (const auto& i : items)
            g_ItemQueue.Post(i.item, i.text);
        while (g_ItemQueue.Pop(got))
            g_ItemStore.Store(got);
    }
    state.SetItemsProcessed(state.iterations() * std::int64_t(std::size(items)));
}
BENCHMARK(PostPopStore);

BENCHMARK_MAIN();
