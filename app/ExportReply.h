#pragma once

#include <span>
#include <string>
#include <string_view>

// What the export server answers, from the item store:
//     [ODU1..TXT_INFO_ERROR:21-2:IPT_REAL,...,ODU1.SEC6.TXT_INFO_VARO_VERSION:8.3.6 :]
// Clients read this letter by letter.

// A value of group 1. The outdoor unit adds to its column, the indoor unit to its row.
struct ExportPoint {
    int section, unit, row, column;
    const char* name;
};
std::span<const ExportPoint> ExportPoints(); // those that are published: the status panel

std::string BuildExportReply(std::span<const ExportPoint> points = ExportPoints());
std::string_view ExportTypeName(int code); // by the quantity of the row
