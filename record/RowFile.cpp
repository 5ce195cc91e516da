#include "record/RowFile.h"

#include "record/Fields.h"

#include <algorithm>
#include <charconv>
#include <limits>

namespace
{
constexpr std::size_t kMostHeaderLines = 32;
constexpr std::int64_t kPiece = 8 << 10;   // of one read: some rows
constexpr std::int64_t kSearch = 64 << 10; // so far a line end or a good row is looked for

// 0: this is no row.
RowFile::Number NumberOf(std::string_view line)
{
    std::uint32_t number = 0;
    const char* const end = line.data() + line.size();
    const char* const behind = std::from_chars(line.data(), end, number).ptr;
    // Zeros are what a power cut leaves in a file.
    return behind != end && *behind == ',' && line.find('\0') == line.npos ? number : 0;
}
} // namespace

bool RowFile::Open(std::string_view path)
{
    const std::string found = FindNoCase(path);
    m_size = FileSize(found); // 0 for a pipe, whose opening would wait for ever
    if (m_size <= 0 || !m_file.Open(found, File::Mode::Read))
        return false;
    while (m_header.size() < kMostHeaderLines) {
        const auto line = ReadLine(m_at + kSearch);
        if (!line)
            break;
        for (const char separator : {'\0', ';', ','}) {
            m_separator = separator;
            m_head = Recorded(*line, false);
            if (!m_head.starts_with(kColumnHeadBegin))
                continue;
            for (std::string& saved : m_header)
                saved = Recorded(saved, false);
            m_fromSpreadsheet = separator || ::IsFromSpreadsheet(m_header, m_head);
            m_begin = m_at;
            return true;
        }
        m_header.emplace_back(*line);
    }
    return false;
}

// Nothing when the line does not end before the limit.
std::optional<std::string_view> RowFile::ReadLine(std::int64_t limit)
{
    if (m_at < m_bufferAt || m_at > m_bufferAt + std::ssize(m_buffer)) {
        m_buffer.clear();
        m_bufferAt = m_at;
    }
    for (;;) {
        const std::size_t begin = m_at - m_bufferAt;
        if (const std::size_t end = m_buffer.find('\n', begin); end != m_buffer.npos) {
            std::string_view line = std::string_view(m_buffer).substr(begin, end - begin);
            m_at += std::ssize(line) + 1;
            line.remove_suffix(line.ends_with('\r'));
            return line;
        }
        m_buffer.erase(0, begin);
        m_bufferAt = m_at;
        const std::int64_t have = std::ssize(m_buffer);
        if (m_at + have >= std::min(limit, m_size) || !m_file.Seek(m_at + have))
            return std::nullopt;
        m_buffer.resize(have + kPiece);
        const std::int64_t read = m_file.Read({m_buffer.data() + have, kPiece});
        m_buffer.resize(have + std::max<std::int64_t>(read, 0));
        if (read <= 0)
            return std::nullopt;
    }
}

std::string RowFile::Recorded(std::string_view line, bool isRow) const
{
    if (m_separator || (isRow && m_fromSpreadsheet && line.find('"') != line.npos))
        return AsRecorded(line, m_separator ? m_separator : ',', isRow);
    // Where commas part no fields, a spreadsheet fills its lines up with semicolons.
    return std::string(line.substr(0, line.find_last_not_of(';') + 1));
}

bool RowFile::ReadRow()
{
    m_row.number = 0;
    for (const std::int64_t limit = m_at + kSearch; m_row.number == 0 && m_at < limit;) {
        const auto line = ReadLine(limit);
        if (!line)
            break;
        m_row.line = Recorded(*line, true);
        m_row.number = m_fromSpreadsheet && !KeepsValues(m_row.line) ? 0 : NumberOf(m_row.line);
    }
    return m_row.number != 0;
}

bool RowFile::Bisect(Number number)
{
    std::int64_t low = m_begin, high = m_size; // the rows before `low` are too early
    m_passed = 0;
    while (high - low > kPiece) {
        const std::int64_t middle = m_at = low + (high - low) / 2;
        if (ReadLine(middle + kSearch) && ReadRow() && m_row.number < number) { // the first line is a cut one
            low = m_at;
            m_passed = m_row.number;
        } else {
            high = middle;
        }
    }
    for (m_at = low; m_at <= high + kSearch && ReadRow(); m_passed = m_row.number)
        if (m_row.number >= number)
            return true;
    m_row.number = 0;
    return false;
}

const RowFile::Row* RowFile::From(Number number)
{
    m_beginsAnew = m_row.number != 0 && m_row.number + 1 == number && ReadRow() && m_row.number < number;
    return m_row.number == number || Bisect(number) ? &m_row : nullptr;
}

RowFile::Number RowFile::LastNumber()
{
    Bisect(std::numeric_limits<Number>::max());
    return m_passed;
}
