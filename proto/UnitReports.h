#pragma once

#include <cstdint>
#include <vector>

// How old the values are. A value has the age of the last report of the unit that brought it; what is only posted again
// is no report. Only time in which units can be heard counts: no pause, no transfer and no lost link.

enum class UnitKind { Outdoor, Indoor, HeatRecovery };

struct UnitId {
    UnitKind kind = UnitKind::Outdoor;
    int number = 0; // outdoor units from 0, the others from 1

    bool operator==(const UnitId&) const = default;
};
constexpr UnitId OduId(int unit)
{
    return {UnitKind::Outdoor, unit};
}
constexpr UnitId IduId(int n)
{
    return {UnitKind::Indoor, n};
}
constexpr UnitId HruId(int n)
{
    return {UnitKind::HeatRecovery, n};
}

// Decoders, and for the outdoor units PageGate: the unit has reported.
void NoteReport(UnitId unit);
// PageGate: all others have reported, and this one has not.
void NoteAbsent(UnitId unit);
// Link: a good frame has come, of whatever unit.
void CountHearing();
// Hub: nobody can be heard. What was reported before may stay on the pages, but is not current.
void BeginGap();
// The same when the link is lost. Then it holds for what comes only on request, too.
void NoteLostLink();
// View, at each look: the same for as long as the display is paused or a unit is read out.
void NoticeGap();
int GapNumber(); // another one: there has been a gap
// Hub: nobody has answered for a while, or another machine has. What came before may be of another one.
void NoteBreak();
int BreakNumber();
// Link: all pages have come once more.
void NoteRound();
// IduOrders: it is new.
void AwaitReport(UnitId unit);
// ms of whole rounds without it, since its last report or the last gap. In one that was broken off it had no chance.
std::int64_t RoundsWithout(UnitId unit);
std::int64_t RoundsSinceReport(UnitId unit); // the same, whatever gaps there were
// Hub: other objects, so nobody has reported yet.
void ForgetReports();
std::int64_t SinceForgotten(); // ms in which units could be heard

// It has not been heard for a minute and for five of its rounds, while others were: its values go. One of which nothing
// is known yet is not silent.
bool IsSilent(UnitId unit);
std::vector<UnitId> SilentUnits();
// Not silent, and heard since the last gap: for files, curves and commands.
bool IsCurrent(UnitId unit);
// Has reported at least twice in a row, for a single frame may be noise, and just now: the cable may have been moved.
bool IsSteady(UnitId unit);
// Current, of what has come on request at this time.
bool IsCurrent(std::int64_t readAt);
