#pragma once

#include "record/RecordHeader.h"
#include "record/RecordTables.h"
#include "record/RowFile.h"

#include <deque>
#include <functional>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

class Window;

// The player: posts the rows of a recording as items, as a decoder would. It changes nothing of the live system;
// whoever wants the pages to fit the recording puts Header() in its place.
//
// Positions are entries, counted through all sets from the one that was opened: a row each, and a row more for every
// megabyte of ODU1.
class CDataLoad
{
public:
    ~CDataLoad() { Close(); }

    // Asks for the file and opens it. False when the engineer has changed his mind, too.
    bool ShowLoadDialog(Window* owner);
    bool Open(std::string_view folder, std::string_view base, int firstSet = 1);
    void Close();

    // Posts the next row. False at the end, and at a set that cannot be opened.
    bool Step();
    // The next step posts the first row of this entry.
    bool SeekRow(int entry);
    bool Rewind();
    // The row whose time is told: once more, or ahead of its step.
    void PostRow();

    bool IsLoaded() const { return !m_sets.empty(); }
    bool IsEnded() const { return m_ended; }
    int GetEntryCount() const;
    int GetEntry() const; // of the next step
    const std::string& GetTime() const { return m_time; }
    const RecordHeader& Header() const { return m_header; } // of the set in hand
    bool HasError() const { return !m_errorFile.empty(); }
    const std::string& ErrorFile() const { return m_errorFile; } // without folder and extension

    // A later set has other columns; called before its first row is posted.
    std::function<void()> onOtherSystem;

private:
    struct Set {
        int number = 0;
        RowFile::Number first = 0, last = 0;
        RowFile::Number end = std::numeric_limits<RowFile::Number>::max(); // from here on the next set has its rows
        RowFile::Number density = 1;                                       // rows an entry
        int firstEntry = 0, entries = 0;
    };
    struct TableFile {
        const RecordTable* table = nullptr;
        RowFile file;
        std::vector<RecordItem> items;
        std::size_t fields = 0;
        bool endsEarly = false; // its lines may lack empty fields
    };

    void FindSets(int first);
    bool OpenFiles(std::size_t set);
    bool GoTo(std::size_t set, RowFile::Number number);
    bool Fail(const RecordTable& table, int set);
    void PostTable(const TableFile& from);
    void PostValue(CellPlace cell);

    std::string m_prefix;
    std::vector<Set> m_sets;
    std::size_t m_set = 0;
    RecordHeader m_header;
    std::deque<TableFile> m_files; // ODU1 first
    RowFile::Number m_row = 0, m_next = 0;
    bool m_ended = false;
    std::string m_time, m_errorFile;
    std::vector<std::string_view> m_fields; // of the line in hand
    std::string m_text;                     // of the value in hand
};
