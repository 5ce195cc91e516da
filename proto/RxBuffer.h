#pragma once

#include "proto/VFrame.h"

#include <array>
#include <cstdint>
#include <mutex>
#include <span>
#include <vector>

// The ring between the receive thread, which appends, and the controllers, which look and take.
// 4095 bytes can wait. Every operation is safe against the other side.
class CRxBuffer
{
public:
    static constexpr int kSize = 4096;

    // A batch that does not fit empties the ring and is dropped: half a frame helps nobody.
    bool Append(std::span<const std::uint8_t> batch);

    // Two-wire adapters hand back what is written. It is taken out, wherever it stands in what comes: the reader would
    // take a request for a reply. `answeredAlike`: the unit answers with a copy, so the first one is an echo only where
    // this adapter has just echoed other frames.
    void ExpectEcho(std::span<const std::uint8_t> frame, bool answeredAlike);
    // What may become an echo is not there yet for the reader. Now it has had the time: true if some bytes appear.
    bool ShowHeld();
    void ForgetEchoes(); // another adapter

    // These two throw away what is no part of a good frame. It is kept for the communication monitor.
    void Skip(int count);
    void Clear() { Skip(kSize); }
    std::vector<std::uint8_t> TakeSkipped(); // since the last call; kSize bytes at most

    int GetCount() const;
    // Takes up to `count` bytes; the number taken.
    int Take(std::uint8_t* into, int count);
    int Copy(std::uint8_t* into, int count) const; // the same, but they stay
    void Drop(int count);
    int Peek(int offset) const;                        // 0 when it is not there yet
    int PeekByte1() const { return Peek(1); }          // length of the frames that begin with 02
    int GetFrameLength() const { return Peek(2) + 5; } // of a Modbus reply

    // What stands at the read place.
    bool IsSum17Valid() const;    // a good 17-byte page
    bool IsPageFrameHead() const; // reply of the 14-byte family
    bool IsCmdFrameHead() const;  // reply of the CRC-16 families
    bool IsHead2C6C() const;      // black-box record of the 14-byte family
    bool IsPage61Head() const;    // black-box record of the CRC-16 families
    bool IsHead1F() const;        // report page of the 14-byte family
    bool IsHead203F() const;      // report page of the CRC-16 families

    // Length of the good packet that now stands at the read place; 0: wait for more; -1: nothing of use, emptied.
    int FindVFrame();
    // What it found, until it is called again.
    const CVFrameParser& FoundVFrame() const { return m_parser; }

private:
    struct Written {
        std::vector<std::uint8_t> bytes;
        bool answeredAlike;
        int come = 0; // bytes since then
    };

    int Stored() const { return (m_write - m_read + kSize) % kSize; }
    int Count() const { return Stored() - m_held; }
    int At(int offset) const { return offset < Count() ? m_data[(m_read + offset) % kSize] : 0; }
    void SkipLocked(int count);
    bool EndsWith(std::span<const std::uint8_t> bytes) const;
    void TakeOutEcho();
    int BeginningOfEcho() const;

    mutable std::mutex m_lock;
    std::array<std::uint8_t, kSize> m_data{};
    int m_write = 0, m_read = 0;
    std::vector<Written> m_written; // whose echo may still come
    int m_held = 0;                 // last bytes that may be the beginning of an echo
    bool m_holds = false;
    int m_echoes = 0; // above 0: this adapter echoes
    std::vector<std::uint8_t> m_skipped;
    CVFrameParser m_parser;
};
