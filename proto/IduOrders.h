#pragma once

#include "proto/CommandState.h"

#include <bitset>

// Which indoor units there are, and what they do. A unit tells of an order only many seconds after it has obeyed, and
// the frames of the earlier families command its neighbours with it: they must not be put back by what they said
// before.

using IduUnits = std::bitset<64>; // unit n stands at n - 1

template <class Is>
IduUnits IdusThat(Is is) // with their number
{
    IduUnits units;
    for (int n = 1; n <= int(units.size()); ++n)
        units[n - 1] = is(n);
    return units;
}
IduUnits IdusBetween(int first, int last);
// It reports, or did before the present pause or read.
bool HasIduPower(int n);
// The last one that has something to tell, when the outdoor unit counts so many: it counts those with power alone, and
// one without may stand before the others.
int LastIdu(int counted);
// The units of one frame.
IduUnits GroupOfEight(int group);
IduUnits GroupOfTen(int group);  // the first has nine
IduUnits GroupOfFour(int group); // on the indoor-unit line
IduUnits GroupOfOne(int group);  // there in packets

std::string ListIdus(IduUnits units); // "1-3, 17"
std::string NameIdus(IduUnits units); // "IDU 1-3, 17"; their number where that would be too long for a line

struct IduSetting {
    IduMode mode;
    int fan;
};

// The model has been confirmed anew. No unit reports its set temperature, so what it was told stays, unless another
// machine may have come to the cable since.
void ForgetSetTemperatures();

// The command of unit n, which is addressed, has gone out.
void NoteIduOrder(int n, const IDU_COMMAND& command);
// Decoders: it has reported this mode, and the fan speed that stands in its status.
void NoteIduReport(int n, IduMode mode);
// Whether the outdoor unit counts it. One that reports is there all the same.
void NoteIduCounted(int n, bool counted);
// What these were told last may not have arrived.
void DoubtIduOrders(IduUnits units = ~IduUnits());
// Decoders: other objects, so nobody has reported yet.
void ForgetIdus();

// What it has reported is what it does now.
bool IsIduHeard(int n);
// Only its next reports will tell what it does. One that stays silent for a minute of whole rounds is off or gone.
bool IsIduAwaited(int n);
// That minute has passed since its last report. A gap does not begin it anew.
bool IsIduStillSilent(int n);

// What it was told, until it reports that or has had a minute to; else what it has reported. Unknown: it is not heard.
IduSetting SettingOfIdu(int n);
