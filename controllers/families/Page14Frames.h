#pragma once

#include "controllers/link/Link.h"
#include "proto/CommandState.h"

// The commands of the 14-byte link: settings in, bytes out. All end in a CRC-8. The pages for heat-recovery units are
// those of CommandFrames.h, with their CRC-16.
namespace page14
{
// Indoor units, by group of ten. The frame cannot leave a unit out: each gets its command, selected or not.
//   0-2    02 0E B0+g
//   3-12   the units 10g to 10g+9: IduCommandByte. 0 in the place of a unit that no system has
Frame BuildIduCommandFrame(int group, const IduCommands& commands);

// Expansion valves and fans of the indoor units, by group of eight, as the engineer gave the command.
//   0-2    02 length kind+group
//   3      80; drain pump: 80 more than its setting
//   4      selected units, bit 0 the first of the group
//   5...   eight values: 16 bits, high byte first, in frames of 22 bytes; else 8 bits
Frame BuildValveFrame(EevKind kind, int group);

// A slot of the send area: its first 13 bytes. Empty: it is no frame.
Frame BuildControlFrame(Frame slot);
} // namespace page14
