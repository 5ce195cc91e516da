#pragma once

#include "common/Settings.h"
#include "record/RecordedSystem.h"

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>

// The six lines at the top of every file of a recording.
struct RecordHeader {
    std::string start; // as written; tells the files of one recording from those of another
    std::string table; // as read: the one that line 1 names, if it does
    int dataVersion = 0;
    RecordedSystem system;
    SETUP_INFO setup;                    // model, site, link side, period and display units
    std::array<std::string, 5> versions; // main, extension, EEPROM, compressors, fans
};

// Of a recording that begins now.
RecordHeader BuildHeader();
std::string HeaderBlock(const RecordHeader& header, std::string_view table);

// Of the lines before the column head. Nothing when a key is missing or a number out of range. A model that is not
// known gives the type MTYPE_NONE.
std::optional<RecordHeader> ReadHeader(std::span<const std::string> lines);
