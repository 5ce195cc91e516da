#include "app/MainFrame.h"
#include "app/VARO8.h"
#include "app/VAROView.h"
#include "bench/Main.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "platform/ui/Application.h"
#include "platform/ui/Dialogs.h"
#include "platform/ui/Probe.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "record/DataFile.h"
#include "tests/support/SampleSystem.h"
#include "tests/support/TempFolder.h"

#include <benchmark/benchmark.h>

#include <random>
#include <sys/resource.h>

// Recorder and player with the largest system: 4 outdoor, 64 indoor and 16 heat-recovery units of the newer kind,
// and 64 special indoor units to make a set of about 1 GB. It lies in the folder for temporary files meanwhile.

namespace
{
#ifdef __SANITIZE_ADDRESS__
constexpr int kRows = 40; // among the tests it only has to keep working
#else
constexpr int kRows = CDataSave::kRowsPerSet;
#endif

// Puts values into the store that move from step to step.
void Report(int step, bool special)
{
    constexpr int kType = Type::Aeris5_HR;
    ResetState();
    SetModelByName(GetModelType(kType).family, GetModelType(kType).model);
    g_Setup.Period = 2;
    SampleSystem system(kType, 4, 64);
    system.Report(step);
    g_System.UnitOfHRU = 16;
    bExistNEWHRU = 1;
    g_System.SpecialIduCount[kCASCADE] = special ? 64 : 0;
    for (int unit = 1; unit <= 64; ++unit)
        for (int row = 2; row <= 45; ++row) {
            const std::string value = Format("%.2f", 20 + (step + row + unit) % 9 * 1.25);
            if (unit <= 16)
                g_ItemQueue.Post(CellPlace::In(Group::HeatRecovery, row, unit + 1).Address(kNumber), value);
            g_ItemQueue.Post(CellPlace::In(Group::SpecialIdu, row, unit + 1).Address(kNumber), value);
        }
    for (ITEM_MSG item; g_ItemQueue.Pop(item);)
        g_ItemStore.Store(item);
}

void Record(const TempFolder& folder, int rows, bool special)
{
    CDataSave recorder;
    Report(0, special);
    recorder.BeginRecording(folder.Path(), "Site");
    for (int row = 0; row < rows; ++row) {
        if (!special)
            Report(row, special);
        recorder.WriteRow();
    }
}

const TempFolder& FullSet()
{
    static const TempFolder folder;
    if (ListFolder(folder.Path()).empty())
        Record(folder, kRows, true);
    return folder;
}

double PeakMegabytes()
{
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    return double(usage.ru_maxrss) / 1024;
}

void RecorderTick(benchmark::State& state)
{
    const TempFolder folder;
    Report(0, state.range(0));
    CDataSave recorder;
    recorder.BeginRecording(folder.Path(), "Site");
    for (auto _ : state)
        if (!recorder.WriteRow())
            state.SkipWithError("not written");
}
BENCHMARK(RecorderTick)->ArgName("special")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void OpenFullSet(benchmark::State& state)
{
    const TempFolder& folder = FullSet();
    const double before = PeakMegabytes();
    for (auto _ : state)
        if (!CDataLoad().Open(folder.Path(), "Site"))
            state.SkipWithError("not opened");
    for (const std::string& name : ListFolder(folder.Path()))
        state.counters["MB of files"] += double(FileSize(folder / name)) / 1e6;
    state.counters["MB more memory"] = PeakMegabytes() - before;
}
BENCHMARK(OpenFullSet)->Unit(benchmark::kMillisecond);

// With the row's items posted.
void SeekInFullSet(benchmark::State& state)
{
    CDataLoad player;
    player.Open(FullSet().Path(), "Site");
    const double before = PeakMegabytes();
    std::mt19937 random(1);
    for (auto _ : state) {
        if (!player.SeekRow(int(random() % player.GetEntryCount())) || !player.Step())
            state.SkipWithError("not found");
        g_ItemQueue.RemoveAll();
    }
    state.counters["MB more memory"] = PeakMegabytes() - before;
}
BENCHMARK(SeekInFullSet)->Unit(benchmark::kMillisecond);

// From the files to the painted main window, at the highest speed.
void PlaybackTick(benchmark::State& state)
{
    const TempFolder folder;
    Record(folder, std::min(kRows, 500), false);
    ResetState();
    ManualClock clock;
    SetClock(&clock);
    SetDialogScript({.file = [&](const FileQuestion&, bool) { return folder / "Site_ODU1.csv"; }});
    TempFolder home;
    home.AsHome();
    g_RunMode = kRunRecordings;
    CVARO8 program;
    g_Parser.Start(program, {MakeDecoder});
    CMainFrame frame;
    CVAROView view;
    frame.Create();
    view.Create(&frame);
    frame.SetPage(&view);
    frame.Show();
    frame.Resize(CMainFrame::kPage);
    view.TogglePlayback();
    auto& player = dynamic_cast<CDataFile&>(*Probe::PopUps(view).back());
    player.SetSpeed(7);
    for (auto _ : state) {
        player.SetPlaying(true); // from the beginning again
        AdvanceTime(clock, 15);
        Application::Pump();
    }
    g_Parser.Stop();
    view.DestroyWindow();
    SetDialogScript({});
}
BENCHMARK(PlaybackTick)->Unit(benchmark::kMillisecond);
} // namespace

int main(int count, char** values)
{
    return RunWithWindows(count, values);
}
