#pragma once

#include "platform/core/Text.h"

#include <string>

// How many bytes a frame of each link carries, and how many behind them are its check. Decoders read 0 behind the end,
// and 0 shows as a temperature of 220 degrees, so a byte that never comes must not stand in a test.
struct FrameRoom {
    int data, check;

    // Empty: there is room. `place`: of the last byte.
    std::string Fault(int place, bool withCheck = false) const
    {
        if (place < data + (withCheck ? check : 0))
            return "";
        return Format("byte %d never comes: the data of such a frame end with byte %d", place, data - 1);
    }
};
constexpr FrameRoom kRoomCrc16{253, 2}; // byte 1 has the length; the 14-byte link too
constexpr FrameRoom kRoom13{16, 1};
constexpr FrameRoom kRoomLine{18, 2};    // of the indoor units
constexpr FrameRoom kRoomPacket{250, 5}; // two checks and a counter
constexpr FrameRoom kRoomModbus{254, 2};
