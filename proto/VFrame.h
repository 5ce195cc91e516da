#pragma once

#include "proto/FrameBytes.h"

#include <array>
#include <cstdint>
#include <vector>

// "V" packets of the indoor-unit line at 9600 baud:
//   0         0x56
//   1         length N of the packet
//   2         length of address 1 (1 to 4), then the address
//   ...       length of address 2, then the address
//   T, T+1    type
//   T+2       counter 1
//   T+3       length M of the item list + 2
//   T+4       items, then bytes that are no items
//   E = T+2+M inner CRC over T to E-1, high byte first
//   E+2       counter 2
//   E+3       outer CRC over 0 to E+2, high byte first

// A tag of 10 bits, a width (0: 4 bits, 1 to 3: bytes) and a value.
struct CVItem {
    int nTag = 0, nWidth = 0, nValue = 0;

    static CVItem Decode(FrameBytes bytes);
    int Length() const { return nWidth + 2; }
    // Adds nothing when tag, width and value are all 0.
    void Encode(std::vector<std::uint8_t>& to) const;
};

// A packet to be built.
struct CVFrame {
    std::vector<std::uint8_t> address1, address2; // 1 to 4 bytes each
    std::array<std::uint8_t, 2> type{};
    std::vector<CVItem> items;
    std::vector<std::uint8_t> tail;
    // Takes and advances both counters.
    std::vector<std::uint8_t> Build() const;
};
inline std::uint8_t g_VCounter1 = 0, g_VCounter2 = 0;

// A packet that has come. All reads past its end give 0.
class CVFrameParser
{
public:
    // `bytes` begin with the "V" and may hold more than the packet.
    void Parse(std::span<const std::uint8_t> bytes);

    bool Complete() const { return m_complete; } // all of it was there
    bool OuterGood() const { return m_outerGood; }
    bool InnerGood() const { return m_innerGood; }
    int Length() const { return m_frame.size(); }
    int Type() const { return m_frame.u16be(m_type); } // 0x0212: type 02 12
    FrameBytes Address1() const { return Part(3, m_frame.u8(2)); }
    FrameBytes Address2() const { return Part(4 + m_frame.u8(2), m_frame.u8(3 + m_frame.u8(2))); }
    // All after the length of the item list, up to the inner CRC.
    FrameBytes Data() const { return Part(m_type + 4, m_end - m_type - 4); }
    // Only of a packet with both CRCs good.
    const std::vector<CVItem>& Items() const { return m_items; }
    FrameBytes Frame() const { return m_frame; }

private:
    FrameBytes Part(int from, int count) const;

    std::vector<std::uint8_t> m_copy;
    FrameBytes m_frame;
    int m_type = 0, m_end = 0;
    bool m_complete = false, m_outerGood = false, m_innerGood = false;
    std::vector<CVItem> m_items;
};

// Ask the units on the line to answer; the second one is the probe for packets.
std::vector<std::uint8_t> BuildVRequestA(); // type 02 13
std::vector<std::uint8_t> BuildVRequestB(); // type 02 11
