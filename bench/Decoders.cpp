#include "decoders/odu/Decoders.h"
#include "common/Messages.h"
#include "proto/ItemPosting.h"
#include "proto/ModelTable.h"
#include "proto/SystemState.h"

#include <benchmark/benchmark.h>

#include <vector>

namespace
{
struct Page {
    int code, index;
    std::vector<std::uint8_t> frame;
};

// Every page of one polling cycle of the largest heat-recovery system, with values that fill all rows.
std::vector<Page> FullCycle()
{
    std::vector<Page> pages;
    auto add = [&](int code, int index, int unit) {
        std::vector<std::uint8_t> frame(90);
        for (std::size_t i = 4; i < frame.size(); ++i)
            frame[i] = std::uint8_t(i * 37 + std::size_t(index) * 11);
        frame[0] = 2;
        frame[1] = 90;
        frame[2] = std::uint8_t(code);
        frame[3] = std::uint8_t(100 + (unit ? 0 : index));
        if (unit)
            frame[4] = std::uint8_t(unit);
        pages.push_back({code, index, frame});
    };
    add(11, 0, 0);
    for (int odu = 0; odu < 4; ++odu) {
        add(12, odu, 0);
        for (int drive = 0; drive < 4; ++drive)
            add(13, 4 * odu + drive, 0);
    }
    for (int code : {14, 15, 31, 32, 38, 43})
        add(code, 0, 0);
    for (int idu = 1; idu <= 64; ++idu) {
        add(41, idu, idu);
        pages.back().frame[6] = std::uint8_t(idu % 8 == 0 ? kWHU : kOrdinary);
    }
    for (int hru = 1; hru <= 16; ++hru) {
        add(42, hru, 64 + hru);
        pages.back().frame[5] = 0x20;
    }
    return pages;
}

void PollingCycle(benchmark::State& state)
{
    SetMessageTeller([](const std::string&) {});
    ResetState();
    g_Proto.nModelType = Type::Aeris5_HR;
    g_Setup.Ref = "R410A";
    g_System.UnitOfODU = 4;
    g_System.UnitOfIDU = 64;
    g_System.UnitOfHRU = 16;
    const std::unique_ptr<Decoder> decoder = MakeDecoder(52);
    const std::vector<Page> pages = FullCycle();
    int items = 0;
    for (auto _ : state) {
        g_ItemQueue.RemoveAll();
        for (const Page& page : pages) {
            const FrameBytes frame(page.frame.data(), page.frame.size());
            decoder->DecodeCommandPage(frame, page.code, page.index);
            decoder->SetParser(frame, page.code, page.index);
        }
        items = g_ItemQueue.GetCount();
    }
    state.counters["items"] = items;
}
BENCHMARK(PollingCycle)->Unit(benchmark::kMillisecond);
} // namespace

BENCHMARK_MAIN();
