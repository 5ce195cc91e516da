#pragma once

#include "proto/CommandState.h"

#include <bitset>

// Which indoor units there are, and what they do. A unit tells of an order only many seconds after it has obeyed, and
// the frames of the earlier families command its neighbours with it: they must not be put back by what they said
// before.

using IduUnits = std::bitset<64>; // unit n stands at n - 1

IduUnits AddressedIdus(); // in g_IDUCommand
// The units of one frame.
IduUnits GroupOfEight(int group);
IduUnits GroupOfTen(int group); // the first has nine

std::string ListIdus(IduUnits units); // "1-3, 17"

// Controllers: the command of unit n, which is addressed, has gone out.
void NoteIduOrder(int n, const IDU_COMMAND& command);
// Decoders: it has reported this mode, and the fan speed that stands in its status.
void NoteIduReport(int n, IduMode mode);
// Whether the outdoor unit counts it. One that reports is there all the same.
void NoteIduCounted(int n, bool counted);
// Hub: the link is down.
void DoubtIduOrders();
// Decoders: other objects, so nobody has reported yet.
void ForgetIdus();

// What it has reported is what it does now.
bool IsIduHeard(int n);
// Not heard, but its report may still come. One that is silent in the first whole rounds after a gap, or after it has
// been connected, is off or gone.
bool IsIduAwaited(int n);

struct IduSetting {
    IduMode mode;
    int fan;
};
// What it was told, until it reports that or has had a minute to; else what it has reported. Unknown: it is not heard.
IduSetting SettingOfIdu(int n);
