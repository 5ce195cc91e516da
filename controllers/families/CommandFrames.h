#pragma once

#include "controllers/link/Link.h"
#include "proto/CommandState.h"

#include <array>
#include <cstdint>

// The frames that carry the engineer's commands: settings in, bytes out.

// ---- Indoor units

// CRC-16 families: group k holds the units 8k+1 to 8k+8.
//   0-3    02 16 8D 64+k
//   4+2i   unit i of the group: 80 selected, mode in bits 3 to 5, fan in bits 0 to 2
//   5+2i   set temperature
Frame BuildIduCommandFrame(int group, const IduCommands& commands);
// Gas heat pumps: bit 6 runs, and the mode has the numbers of their window.
Frame BuildGhpIduCommandFrame(int group, const IduCommands& commands);

// 13- and 14-byte families: the byte that commands one unit (from 1); 0 for a number that no unit has.
// Bits 6-7 mode and 4-5 fan, both 0 to stop it; 0-3 set temperature less 15.
std::uint8_t IduCommandByte(int unit, const IduCommands& commands);

// Indoor-unit line: the four bytes that command one unit (from 1).
std::array<std::uint8_t, 4> PackIDUCommand(int unit, const IDU_COMMAND& command);     // CRC-16 families
std::array<std::uint8_t, 4> PackIDUCommandB(int unit, const IDU_COMMAND& command);    // 13- and 14-byte families
std::array<std::uint8_t, 4> PackChillerCommand(int unit, const IDU_COMMAND& command); // their modular chillers
std::array<std::uint8_t, 4> PackGhpIDUCommand(int unit, const IDU_COMMAND& command);  // gas heat pumps III

// ---- Expansion valves and fans of the indoor units, by group of eight, as the engineer gave the command.
// CRC-16 families:
//   0-2    02 length 8D
//   3      kind + group
//   4      80; drain pump: 80 more than its setting
//   5      selected units, bit 0 the first of the group
//   6...   eight values: 16 bits, high byte first, in frames of 24 bytes; else 8 bits
Frame BuildValveFrame(EevKind kind, int group);
Frame BuildGhpValveFrame(EevKind kind, int group); // values of 16 bits low byte first
// Its bytes from 4 on, which the 14-byte link has too. `wide`: values of 16 bits.
void AddValves(Frame& frame, EevKind kind, int group, bool wide, bool highFirst = true);

// ---- Heat-recovery units

Frame BuildHruSystemFrame(); // pipe search: 26 bytes
Frame BuildHruUnitFrame();   // manual setting of one unit: 41 bytes

// ---- Outdoor units

// A slot of a send area, of outdoor or heat-recovery units: as long as its byte 1 says. Empty: it is no frame.
Frame BuildControlFrame(Frame slot);
// The amount of refrigerant, in tenths of a kilogram.
Frame BuildSetPointFrame(float value);
Frame BuildDefrostFrame(bool defrost, bool oilReturn);
