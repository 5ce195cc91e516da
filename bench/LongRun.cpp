#include "app/VARO8.h"
#include "bench/Main.h"
#include "controllers/Controllers.h"
#include "decoders/odu/Decoders.h"
#include "monitor/DGraphView.h"
#include "monitor/GraphItems.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "platform/ui/Application.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "tests/peer/PeerLine.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <ctime>

#include <malloc.h>

// The main window on the largest simulated system, with 120 items in the detail graphs, for as many hours as the
// variable VARO_HOURS says (without it, half a minute). Memory and time of the first and the last part must be alike.

namespace
{
class Program : public CVARO8
{
    bool ChooseModel() override { return false; } // what the unit tells
};

void ChooseItems(CVAROView& view)
{
    ItemKeys keys;
    for (int cell = 0; cell < int(kMostGraphItems); ++cell)
        keys.push_back(GraphItemKey({5, 1 + cell / 84, 1 + cell / 4 % 21, 2 + cell % 4}));
    ApplyGraphSelection(keys);
    for (Window* const page : view.Pages().Children()) {
        auto* const graphs = dynamic_cast<CDetailGraph*>(page);
        if (graphs)
            graphs->Send(CDetailGraph::kResetMessage);
        for (int item = 0; graphs && item < CDGraphView::kMostSeries; ++item)
            graphs->View(0).ToggleSeries(item, true);
    }
}

void LongRun(benchmark::State& state)
{
    constexpr int kTick = 2000, kParts = 6;
    const char* const hours = std::getenv("VARO_HOURS");
    const int ticksOfPart = hours ? std::max(ParseInt(hours), 1) * 1800 / kParts : 2;

    ManualClock clock;
    SetClock(&clock);
    ResetState();
    SetModelType(Type::Aeris5);
    g_Setup.Ref = "R410A";
    PeerSystem system;
    system.Load(SOURCE_DIR "/tests/peer/53-large.peer");
    Peer unit(system);
    {
        PeerLine line(g_Parser.m_CommPort, unit);
        Program varo;
        varo.Frame().Create();
        varo.View().Create(&varo.Frame());
        varo.Frame().SetPage(&varo.View());
        varo.Frame().Resize(CMainFrame::kPage);
        varo.Frame().Show();
        g_Parser.Start(varo, {MakeDecoder, MakeController, IdentifyRequest});
        AdvanceTime(clock, 20'000);
        ChooseItems(varo.View());
        for (auto _ : state) {
            for (int part = 1; part <= kParts; ++part) {
                const std::clock_t begin = std::clock();
                for (int tick = 0; tick < ticksOfPart; ++tick) {
                    AdvanceTime(clock, kTick);
                    Application::Pump();
                    unit.m_requests.clear();
                }
                const auto heap = mallinfo2();
                state.counters[Format("MB%d", part)] = double(heap.uordblks + heap.hblkhd) / 1e6;
                state.counters[Format("tick_ms%d", part)] =
                    1e3 * double(std::clock() - begin) / CLOCKS_PER_SEC / ticksOfPart;
            }
        }
        state.counters["connected"] = !g_LinkDown;
    }
    SetClock(nullptr);
}
BENCHMARK(LongRun)->Iterations(1)->Unit(benchmark::kSecond);
} // namespace

int main(int count, char** values)
{
    return RunWithWindows(count, values);
}
