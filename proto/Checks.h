#pragma once

#include <cstdint>
#include <span>
#include <vector>

// The check values of all framings. A frame is given whole, with the places of its check bytes.
// A frame too short to hold its check is never good.

using Bytes = std::span<const std::uint8_t>;

// 13-byte requests and 17-byte pages: the sum of all bytes before the last, XOR 0x55.
int SumXor55(Bytes frame);
bool CheckSumXor55(Bytes frame);

// 20-byte frames of the indoor-unit line: byte 18 covers 0 to 11, byte 19 covers 12 to 17.
void SetPacket20Sums(std::span<std::uint8_t, 20> frame);
bool CheckPacket20Sums(Bytes frame);

// 14-byte family: CRC of 8 bits in the last byte.
int Crc8(Bytes bytes);
bool CheckCrc8(Bytes frame);

// CRC-16/XMODEM; most families send it high byte first.
int Crc16Xmodem(Bytes bytes);
bool CheckCrc16BE(Bytes frame);
bool CheckCrc16LE(Bytes frame);

// CRC-16/MODBUS, sent low byte first.
int Crc16Modbus(Bytes bytes);
bool CheckCrc16Modbus(Bytes frame);

// The same for frames under construction: adds the check at the end.
void AddCrc8(std::vector<std::uint8_t>& frame);
void AddCrc16BE(std::vector<std::uint8_t>& frame);
void AddCrc16LE(std::vector<std::uint8_t>& frame);
void AddCrc16Modbus(std::vector<std::uint8_t>& frame);

// The interface adapter between the computer and the unit takes its speed from a command of 15 bytes.
// -1: a rate that it does not know.
int BaudToAdapterCode(int baud);
// mode: 1 while the indoor-unit line is probed for packets.
std::vector<std::uint8_t> BuildAdapterCommand(int baud, int mode);
