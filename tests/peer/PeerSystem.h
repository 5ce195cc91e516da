#pragma once

#include "tests/peer/PeerRegisters.h"

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// A byte as a page file gives it.
struct PeerByte {
    static constexpr int kAny = -1;
    int value = 0;    // kAny: whatever stands there
    int swing = 0;    // moves so far around the value and back, once a minute
    int repeats = -1; // place in the request whose byte stands here again
    int mask = 0xFF;  // of a head: the bits that count

    bool operator==(const PeerByte&) const = default;
};
using PeerBytes = std::vector<PeerByte>;

// A system with all that it answers, read from a page file. docs/peer.md tells the form.
struct PeerSystem {
    struct Answer {
        PeerBytes head;                            // requests that begin so; empty: the unit speaks unasked
        std::vector<std::vector<PeerBytes>> turns; // frames without their checks; the last turn stays
    };

    std::string framing;
    std::string like; // the system that gives the answers which this one lacks; Load takes them
    std::vector<Answer> answers;
    PeerRegisters registers;                     // Modbus: they answer what no answer fits
    std::map<std::string, std::string> settings; // section Setup of VARO.ini

    // What is wrong with the text, and in which line. Empty: nothing.
    std::string Read(std::string_view text);
    std::string Load(const std::string& path);
};

// What page files write behind "on" and "send". False for something else; `why` may tell more.
bool ReadPeerBytes(std::string_view text, PeerBytes& bytes, std::string* why = nullptr);
std::string HexText(std::span<const std::uint8_t> bytes); // "02 0E 01"
bool Begins(std::span<const std::uint8_t> frame, const PeerBytes& head);
