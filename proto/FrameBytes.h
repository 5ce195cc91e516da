#pragma once

#include <cstdint>
#include <span>

// The bytes of one received frame, with the length that came. A byte past the end reads 0, so a cut frame is harmless.
class FrameBytes
{
public:
    constexpr FrameBytes() = default;
    constexpr FrameBytes(std::span<const std::uint8_t> bytes) : m_bytes(bytes) {}
    constexpr FrameBytes(const std::uint8_t* bytes, std::size_t length) : m_bytes(bytes, length) {}

    constexpr int size() const { return int(m_bytes.size()); }
    constexpr int u8(int place) const { return place >= 0 && place < size() ? m_bytes[place] : 0; }
    constexpr int operator[](int place) const { return u8(place); }
    constexpr int s8(int place) const { return std::int8_t(u8(place)); }
    constexpr int u16(int place) const { return u8(place) | u8(place + 1) << 8; }   // low byte first
    constexpr int u16be(int place) const { return u8(place) << 8 | u8(place + 1); } // high byte first
    constexpr int u10(int place) const { return u16(place) & 0x3FF; } // low byte first, of a 10-bit reading
    constexpr int s16be(int place) const { return std::int16_t(u16be(place)); }
    constexpr int bit(int place, int n) const { return u8(place) >> n & 1; }
    constexpr int bits(int place, int low, int count) const { return u8(place) >> low & ((1 << count) - 1); }
    // False: only zeros stand there.
    constexpr bool Any(int place, int count) const
    {
        while (count > 0 && u8(place) == 0)
            ++place, --count;
        return count > 0;
    }
    // The frame from a place on: for data that stand further back on another link.
    constexpr FrameBytes From(int place) const
    {
        return place <= 0 ? *this : place >= size() ? FrameBytes() : FrameBytes(m_bytes.subspan(place));
    }
    constexpr std::span<const std::uint8_t> Bytes() const { return m_bytes; }

private:
    std::span<const std::uint8_t> m_bytes;
};
