#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

// What a simulated Modbus chiller holds, and what its coils do to it. docs/peer.md tells the lines of the page file.
struct PeerRegisters {
    using Place = std::pair<int, int>; // the function that reads it, and its number
    struct Value {
        int value = 0, swing = 0;
    };
    struct Effect {
        Place place;
        char how = '='; // '=' sets, '+' adds, '!' turns 0 into 1 and back
        int amount = 0;
    };

    std::map<Place, Value> values; // all others hold 0
    std::map<int, Effect> coils;   // when they are switched on

    // The rest of a line "registers" or "coil". False for something else.
    bool ReadValues(std::string_view text);
    bool ReadCoil(std::string_view text);
    // To a good request, without its check. `wave` goes from -1 to 1.
    std::vector<std::uint8_t> Reply(std::span<const std::uint8_t> request, double wave);
};
