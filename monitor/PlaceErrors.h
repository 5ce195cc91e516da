#pragma once

#include <cstdint>

// Why the monitoring page refuses an item, beside the errors of ItemError.
enum PlaceError : std::uint32_t {
    kWrongSection = 0x40000000,
    kNoUnit = 0x20000000,
    kNoRow = 0x10000000,
    kNoColumn = 0x08000000,
    kNoIconCode = 0x04000000, // a text for a column of icons
    // Presets of the trend graphs
    kNoPreset = 0x00100000,
    kPresetTooLong = 0x00004000,
    kBadPreset = 0x00002000,
    kNoAxis = 0x00001000, // the values of that row are not drawn, or its label has not come yet
};
