#include "proto/Checks.h"

#include <array>
#include <numeric>

namespace
{
int Sum(Bytes bytes)
{
    return (std::accumulate(bytes.begin(), bytes.end(), 0) & 0xFF) ^ 0x55;
}

constexpr std::array<std::uint16_t, 256> kXmodem = [] {
    std::array<std::uint16_t, 256> table{};
    for (unsigned n = 0; n < 256; ++n) {
        unsigned crc = n << 8;
        for (int i = 0; i < 8; ++i)
            crc = crc & 0x8000 ? crc << 1 ^ 0x1021 : crc << 1;
        table[n] = std::uint16_t(crc);
    }
    return table;
}();

// Of reflected CRCs: the least significant bit goes first.
unsigned Reflected(Bytes bytes, unsigned crc, unsigned polynomial)
{
    for (const std::uint8_t byte : bytes) {
        crc ^= byte;
        for (int i = 0; i < 8; ++i)
            crc = crc & 1 ? crc >> 1 ^ polynomial : crc >> 1;
    }
    return crc;
}

bool EndsWith(Bytes frame, int first, int second)
{
    return frame[frame.size() - 2] == first && frame[frame.size() - 1] == second;
}
} // namespace

int SumXor55(Bytes frame)
{
    return Sum(frame.first(frame.empty() ? 0 : frame.size() - 1));
}

bool CheckSumXor55(Bytes frame)
{
    return frame.size() > 1 && frame.back() == SumXor55(frame);
}

void SetPacket20Sums(std::span<std::uint8_t, 20> frame)
{
    frame[18] = std::uint8_t(Sum(frame.first(12)));
    frame[19] = std::uint8_t(Sum(frame.subspan(12, 6)));
}

bool CheckPacket20Sums(Bytes frame)
{
    return frame.size() >= 20 && frame[18] == Sum(frame.first(12)) && frame[19] == Sum(frame.subspan(12, 6));
}

int Crc8(Bytes bytes)
{
    return int(Reflected(bytes, 0, 0x85));
}

bool CheckCrc8(Bytes frame)
{
    return frame.size() > 1 && frame.back() == Crc8(frame.first(frame.size() - 1));
}

int Crc16Xmodem(Bytes bytes)
{
    unsigned crc = 0;
    for (const std::uint8_t byte : bytes)
        crc = (crc << 8 & 0xFFFF) ^ kXmodem[(crc >> 8 ^ byte) & 0xFF];
    return int(crc);
}

bool CheckCrc16BE(Bytes frame)
{
    if (frame.size() < 3)
        return false;
    const int crc = Crc16Xmodem(frame.first(frame.size() - 2));
    return EndsWith(frame, crc >> 8, crc & 0xFF);
}

bool CheckCrc16LE(Bytes frame)
{
    if (frame.size() < 3)
        return false;
    const int crc = Crc16Xmodem(frame.first(frame.size() - 2));
    return EndsWith(frame, crc & 0xFF, crc >> 8);
}

int Crc16Modbus(Bytes bytes)
{
    return int(Reflected(bytes, 0xFFFF, 0xA001));
}

bool CheckCrc16Modbus(Bytes frame)
{
    if (frame.size() < 3)
        return false;
    const int crc = Crc16Modbus(frame.first(frame.size() - 2));
    return EndsWith(frame, crc & 0xFF, crc >> 8);
}

void AddCrc8(std::vector<std::uint8_t>& frame)
{
    frame.push_back(std::uint8_t(Crc8(frame)));
}

void AddCrc16BE(std::vector<std::uint8_t>& frame)
{
    const int crc = Crc16Xmodem(frame);
    frame.insert(frame.end(), {std::uint8_t(crc >> 8), std::uint8_t(crc)});
}

void AddCrc16LE(std::vector<std::uint8_t>& frame)
{
    const int crc = Crc16Xmodem(frame);
    frame.insert(frame.end(), {std::uint8_t(crc), std::uint8_t(crc >> 8)});
}

void AddCrc16Modbus(std::vector<std::uint8_t>& frame)
{
    const int crc = Crc16Modbus(frame);
    frame.insert(frame.end(), {std::uint8_t(crc), std::uint8_t(crc >> 8)});
}

int BaudToAdapterCode(int baud)
{
    constexpr int kRates[] = {300, 1200, 2400, 4800, 9600, 19200, 38400, 57600, 115200};
    for (int n = 0; n < int(std::size(kRates)); ++n)
        if (kRates[n] == baud)
            return n + 1;
    return -1;
}

std::vector<std::uint8_t> BuildAdapterCommand(int baud, int mode)
{
    const bool packets = baud == 9600;
    std::vector<std::uint8_t> frame = {
        0xD3, 1, 0x0F, 1, std::uint8_t(BaudToAdapterCode(baud)), packets, 0, 0, std::uint8_t(packets ? mode : 0),
        0,    0, 0,    0};
    AddCrc16BE(frame);
    return frame;
}
