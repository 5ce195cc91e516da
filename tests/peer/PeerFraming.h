#pragma once

#include "proto/Checks.h"
#include "tests/peer/FrameRoom.h"

#include <string>
#include <string_view>
#include <vector>

// How a simulated unit reads requests and closes its frames.
struct PeerFraming {
    const char* name;
    FrameRoom room;
    int baud;
    bool talks; // the unit speaks by itself; what comes back are answers and packets
    int pause;  // ms between two of its frames
    // Length of the request that begins here; 0: more must come first, -1: this is no request.
    int (*length)(Bytes waiting);
    // What is wrong with a request; empty: nothing.
    std::string (*fault)(Bytes request);
    // It makes a unit do something.
    bool (*isCommand)(Bytes request);
    // Sets length and checks of a frame.
    void (*close)(std::vector<std::uint8_t>& frame);
    std::size_t pagePlace = 3;                  // the byte of a reply that tells which page it is
    std::vector<std::uint8_t> dataRequest = {}; // its head: for a unit that answers commands with its data
    // Where a command asks for a page too: the request by which the answer is found. Empty: the unit keeps silent.
    std::vector<std::uint8_t> (*asks)(Bytes request) = nullptr;
};

const PeerFraming* FindPeerFraming(std::string_view name);

// The command to the interface adapter, which never reaches the unit.
constexpr int kAdapterCommand = 0xD3, kAdapterLength = 15;
