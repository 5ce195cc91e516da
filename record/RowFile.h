#pragma once

#include "platform/core/File.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// One file of a recording, for reading. Its rows begin with their number, in rising order, so a row is found by
// bisection: no index, and no step reads more than a small part of the file, whatever its size and contents.
// What is not a whole line with a number is passed over, and so is a row whose values a spreadsheet has changed.
class RowFile
{
public:
    using Number = std::int64_t;
    struct Row {
        Number number = 0;
        std::string line;
    };

    // Without regard to the case of the name. Lines that a spreadsheet has saved are given as the recorder wrote them,
    // but empty fields at their end may be missing. False also when no column head comes within the first lines.
    bool Open(std::string_view path);
    const std::vector<std::string>& HeaderLines() const { return m_header; }
    const std::string& ColumnHead() const { return m_head; }
    bool IsFromSpreadsheet() const { return m_fromSpreadsheet; }
    std::int64_t Size() const { return m_size; }

    // The first row with this number or a higher one; null when there is none. Holds until the next call.
    // Quickest for the row that follows the last one.
    const Row* From(Number number);
    Number LastNumber(); // 0 without rows
    // Behind the row before, the numbers begin anew: somebody has joined two files.
    bool BeginsAnew() const { return m_beginsAnew; }

private:
    std::optional<std::string_view> ReadLine(std::int64_t limit);
    std::string Recorded(std::string_view line, bool isRow) const;
    bool ReadRow();
    bool Bisect(Number number);

    File m_file;
    std::int64_t m_size = 0;
    std::vector<std::string> m_header;
    std::string m_head;
    char m_separator = 0; // that a spreadsheet has put between the fields; 0: the recorder's own
    bool m_fromSpreadsheet = false;
    std::int64_t m_begin = 0; // of the rows
    std::int64_t m_at = 0;    // of the next line
    std::string m_buffer;
    std::int64_t m_bufferAt = 0;
    Row m_row;
    bool m_beginsAnew = false;
    Number m_passed = 0; // the last row before the one that Bisect looked for
};
