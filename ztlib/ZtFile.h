#pragma once

#include "platform/core/File.h"

#include <string>
#include <vector>

// A text file, with an index of its lines. Recordings are too long for that: record/RowFile.h reads them.
// Texts have LF in memory and CR LF on disk.
class CZtFile
{
public:
    // Reading begins behind a byte-order mark. False when it is open already.
    bool Open(std::string_view path, File::Mode mode = File::Mode::Read);
    bool Close(); // false when something that was written has been lost
    bool IsOpened() const { return m_file.IsOpen(); }

    bool UTF8_ReadBOM();                     // begins anew, behind the mark; false when there is none
    bool UTF8_WriteBOM();                    // before the first line
    bool WriteString(std::string_view text); // the caller adds the line feed
    // One line without its end. A line of more than `limit` bytes is cut between two characters, and the rest comes
    // next. False at the end of the file and on failure.
    bool ReadString(std::string& line, std::size_t limit = std::string::npos);
    bool Failed() const { return m_failed; } // the last ReadString ended by a failure, not by the end of the file

    // The place of every `density`-th line from the present one on. False when there is an index, or while writing.
    bool IdxCreate(int density);
    void IdxDestroy();
    int IdxCalcLineDensity(int entries) const; // for about so many entries when lines are of 1 KiB
    int IdxGetLineDensity() const { return m_density; }
    int IdxGetMaxCount() const { return int(m_index.size()); }
    std::int64_t IdxGetPos(int entry) const; // -1 when there is none
    bool IdxSeek(int entry);                 // the next ReadString begins there

private:
    std::int64_t Position() const; // of the next line, whatever has been read ahead
    bool Seek(std::int64_t position);
    bool Fill();

    File m_file;
    File::Mode m_mode = File::Mode::Read;
    std::string m_buffer;
    std::size_t m_at = 0; // next byte of the buffer
    bool m_failed = false;
    std::vector<std::int64_t> m_index;
    int m_density = 0;
};
