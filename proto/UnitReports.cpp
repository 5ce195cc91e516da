#include "proto/UnitReports.h"

#include "platform/core/Clock.h"
#include "proto/LinkState.h"
#include "proto/State.h"
#include "proto/TransferState.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <utility>

namespace
{
constexpr int kMostUnits = 65, kKinds = 3;

struct Hearing {
    std::optional<std::int64_t> last; // when it reported, on the clock below
    int round = 30'000;               // ms from one report to the next; at first that of the largest system
    bool steady = false;
    bool absent = false;
    bool missed = false;      // no report since the last gap
    std::int64_t awaited = 0; // in `rounds` below: since when a report is due

    // Frames get lost, so a unit may miss some rounds in a row.
    std::int64_t Patience(int least = 60'000) const { return std::max(least, 5 * round); }
};

struct {
    std::int64_t clock = 0; // ms in which units could be heard
    std::int64_t lastFrame = 0;
    int gap = 0, machineBreak = 0;
    std::optional<std::int64_t> linkLost; // when, in ms
    std::int64_t forgotten = 0;           // on the clock above
    std::int64_t rounds = 0;              // ms of that clock that were whole rounds
    std::int64_t roundBegan = 0;          // on that clock
    std::int64_t gapBegan = 0;            // the last one, in whole rounds
    std::array<std::array<Hearing, kMostUnits>, kKinds> units;
} g_reports;
const ResetWith kReset([] { g_reports = {}; });

Hearing* Find(UnitId unit)
{
    const bool exists = unit.number >= 0 && unit.number < kMostUnits;
    return exists ? &g_reports.units[std::size_t(unit.kind)][std::size_t(unit.number)] : nullptr;
}

// A unit that is read out sends no values meanwhile.
bool UnitsCanBeHeard()
{
    return !g_LinkDown && g_bDisplayRunning && !AnyTransfer() && !g_IduOpTimeRead;
}
} // namespace

void NoteReport(UnitId unit)
{
    Hearing* const it = Find(unit);
    if (!it)
        return;
    if (const std::int64_t since = g_reports.clock - it->last.value_or(g_reports.clock); since > 0) {
        it->steady = since <= it->Patience();
        if (it->steady)
            it->round += (int(since) - it->round) / 4;
    }
    it->last = g_reports.clock;
    it->awaited = g_reports.rounds;
    it->absent = it->missed = false;
}

void NoteAbsent(UnitId unit)
{
    if (Hearing* const it = Find(unit))
        it->absent = true;
}

void CountHearing()
{
    constexpr std::int64_t kLongest = 2000; // from one frame to the next; beyond that the line was silent
    const std::int64_t now = NowMs(), since = now - g_reports.lastFrame;
    g_reports.lastFrame = now;
    if (UnitsCanBeHeard())
        g_reports.clock += std::clamp<std::int64_t>(since, 0, kLongest);
}

void BeginGap()
{
    ++g_reports.gap;
    g_reports.roundBegan = g_reports.clock;
    g_reports.gapBegan = g_reports.rounds;
    for (auto& kind : g_reports.units)
        for (Hearing& unit : kind)
            unit.missed = true;
}

void NoteLostLink()
{
    BeginGap();
    g_reports.linkLost = NowMs();
}

void NoticeGap()
{
    if (!g_bPlayback && !UnitsCanBeHeard())
        BeginGap();
}

int GapNumber()
{
    return g_reports.gap;
}

void NoteBreak()
{
    ++g_reports.machineBreak;
}

int BreakNumber()
{
    return g_reports.machineBreak;
}

void NoteRound()
{
    constexpr std::int64_t kLongest = 15'000; // ms; before that were rounds that were broken off
    g_reports.rounds += std::min(g_reports.clock - std::exchange(g_reports.roundBegan, g_reports.clock), kLongest);
}

void AwaitReport(UnitId unit)
{
    if (Hearing* const it = Find(unit))
        it->awaited = g_reports.rounds;
}

std::int64_t RoundsWithout(UnitId unit)
{
    return std::min(RoundsSinceReport(unit), g_reports.rounds - g_reports.gapBegan);
}

std::int64_t RoundsSinceReport(UnitId unit)
{
    const Hearing* const it = Find(unit);
    return it ? g_reports.rounds - it->awaited : 0;
}

void ForgetReports()
{
    for (auto& kind : g_reports.units)
        kind.fill({.awaited = g_reports.rounds});
    g_reports.forgotten = g_reports.clock;
    BeginGap();
}

std::int64_t SinceForgotten()
{
    return g_reports.clock - g_reports.forgotten;
}

bool IsSilent(UnitId unit)
{
    const Hearing* const it = Find(unit);
    return it && !g_bPlayback && (it->absent || (it->last && g_reports.clock - *it->last > it->Patience()));
}

bool IsSteady(UnitId unit)
{
    constexpr int kJustNow = 10'000;
    const Hearing* const it = Find(unit);
    return it && it->steady && g_reports.clock - *it->last <= it->Patience(kJustNow);
}

std::vector<UnitId> SilentUnits()
{
    std::vector<UnitId> silent;
    for (const UnitKind kind : {UnitKind::Outdoor, UnitKind::Indoor, UnitKind::HeatRecovery})
        for (int n = 0; n < kMostUnits; ++n)
            if (IsSilent({kind, n}))
                silent.push_back({kind, n});
    return silent;
}

bool IsCurrent(UnitId unit)
{
    const Hearing* const it = Find(unit);
    return g_bPlayback || (it && !it->missed && !IsSilent(unit));
}

bool IsCurrent(std::int64_t readAt)
{
    return g_bPlayback || !g_reports.linkLost || readAt > *g_reports.linkLost;
}
