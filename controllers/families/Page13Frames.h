#pragma once

#include "controllers/link/Link.h"
#include "proto/CommandState.h"
#include "proto/FrameCodes.h"

// The requests and commands of the 13-byte link. FrameCodes.h has their form.
namespace page13
{
constexpr int kRequestLength = 13, kReplyLength = 17;

// These bytes, zeros, and the sum.
Frame BuildRequest(Frame head);
Frame BuildPoll(int page, int key); // page, AA 00 key

// The commands are built for page 100. This makes one ask for another page.
Frame ForPage(Frame command, int page);

// Group 0 holds the units 1 to 9, each further one ten. There is no selection: all units of the group obey.
//   0      80
//   1      mark of the group
//   2-11   a byte a unit: IduCommandByte
Frame EncodeIDUCommandFrame(int group, const IduCommands& commands);

// Groups of eight units.
//   1      F0 + group: positions; E0 + group: targets
//   2      08
//   3      selected units, bit 0 the first of the group
//   4-11   their values
Frame BuildValveFrame(EevKind kind, int group);

// A slot of the send area: its bytes 1 to 11.
Frame BuildControlFrame(Frame slot);
} // namespace page13
