#pragma once

// How old the values are. A value has the age of the last report of the unit that brought it; what is only posted again
// is no report. Only time in which units can be heard counts: no pause, no transfer and no lost link.

enum class UnitKind { Outdoor, Indoor, HeatRecovery };

struct UnitId {
    UnitKind kind;
    int number; // outdoor units from 0, the others from 1
};
constexpr UnitId IduId(int n)
{
    return {UnitKind::Indoor, n};
}

// Decoders and PageGate: the unit has reported.
void NoteReport(UnitId unit);
// Link: a good frame has come, of whatever unit.
void CountHearing();
// Hub, view: nothing can be heard. What was reported before may stay on the pages, but is not current.
void BeginGap();
// Hub: other objects, so nobody has reported yet.
void ForgetReports();

// It has not been heard for a minute or five of its rounds, while others were: its values go. A unit that was never
// heard has none, and is not silent.
bool IsSilent(UnitId unit);
// Not silent, and heard since the last gap: for files, curves and commands.
bool IsCurrent(UnitId unit);
