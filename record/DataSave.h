#pragma once

#include "platform/core/File.h"
#include "record/RecordHeader.h"
#include "record/RecordTables.h"

#include <deque>
#include <string>
#include <string_view>

class Window;

// The recorder: at every tick a row of the item store's texts into each table's file. Nothing is held back in memory,
// and ODU1 is written last, so whatever row it has, the others have too.
//
// The files lie open to other programs. When one has saved or deleted any of them, the recording goes on in the next
// set, which begins with the rows that are missing there.
class CDataSave
{
public:
    static constexpr int kRowsPerSet = 64800;

    // Asks for the name and begins. False when the engineer has changed his mind, too.
    bool ShowSaveDialog(Window* owner);
    bool BeginRecording(std::string_view folder, std::string_view base);
    // A failure ends the recording.
    bool WriteRow();
    bool CloseFiles(); // false: what was written has not all arrived

    bool IsRecording() const { return m_recording; }
    bool HasError() const { return !m_errorFile.empty(); }
    const std::string& ErrorFile() const { return m_errorFile; } // without folder and extension

private:
    struct TableFile {
        const RecordTable* table = nullptr;
        std::string path;
        File file;
        std::vector<RecordItem> items; // none before its header has been written
        bool tellsState = false;       // some network folders tell size and number of an open file only later
        bool IsWhole() const { return file.Size() == file.Position(); } // nobody else has written to it
        bool IsOurs() const;                                            // and it still has its name
    };

    void ChooseNextSet();
    bool OpenFiles();
    bool WriteHeaders();
    std::int64_t LastNamedRow() const;
    bool TakeRowsAlong(std::int64_t after);
    bool FollowSystem();
    bool Write(TableFile& to, std::string_view text);
    bool Fail(const std::string& path);

    bool m_recording = false;
    std::string m_errorFile;
    std::string m_prefix;
    RecordHeader m_header;
    std::deque<TableFile> m_files; // ODU1 last
    int m_set = 0;
    int m_rowsInSet = 0;
    unsigned m_row = 0;
    std::int64_t m_lastRowAt = 0;
    std::string m_line;
};
