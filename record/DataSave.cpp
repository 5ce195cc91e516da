#include "record/DataSave.h"

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/Alarms.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"
#include "record/Fields.h"
#include "record/RecordNames.h"
#include "record/Repost.h"
#include "record/RowFile.h"

#include <algorithm>
#include <filesystem>

namespace
{
constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";

// The files of the folder that a recording with this base name writes over, at once or with a later set.
std::vector<std::string> FilesInTheWay(const std::string& folder, const std::string& base)
{
    const std::string prefix = FileNameOf(MakeFilePrefix(folder, base));
    const auto tables = TablesOf(ConnectedSystem());
    std::vector<std::string> names = ListFolder(folder);
    std::erase_if(names, [&](const std::string& name) {
        std::string part = NamePartOf(name);
        const int set = TakeSetNumber(part);
        return std::ranges::none_of(tables, [&](const RecordTable* table) {
            return EqualNoCase(name, MakeTableFileName(prefix, table->name, set));
        });
    });
    // A stick may also take "Ö" for "ö": then they are there by a name that nobody has listed.
    for (const RecordTable* table : tables)
        for (int set = 1;; ++set) {
            const std::string name = MakeTableFileName(prefix, table->name, set);
            if (!FileExists(JoinPath(folder, name)))
                break;
            if (std::ranges::none_of(names, [&](const std::string& listed) { return EqualNoCase(listed, name); }))
                names.push_back(name);
        }
    return names;
}

bool MayReplace(const std::string& path, std::vector<std::string>& names)
{
    constexpr std::size_t kMostNamed = 24;
    names = FilesInTheWay(FolderOf(path), StripTableSuffix(NamePartOf(path)));
    std::string question = GetText("TXT_SAVE_REPLACE") + '\n';
    for (std::size_t n = 0; n < std::min(names.size(), kMostNamed); ++n)
        question += (n % 2 ? ",  " : "\n") + names[n];
    if (names.size() > kMostNamed)
        question += "\n...";
    return names.empty() || AskYesNo(question);
}

// The old file is not emptied but taken away: another window that writes to it keeps its rows, and takes them along.
// One that is write-protected stays, and so does one with further names.
void MakeRoom(const std::string& path)
{
    File old;
    std::error_code none;
    if (old.Open(path, File::Mode::Update) && std::filesystem::hard_link_count(path, none) == 1)
        RemoveFile(path);
}

std::string_view CurrentText(CellPlace place, std::int64_t since)
{
    const ITEM_VALUE* const cell = place.Find();
    return cell && cell->IsCurrent(since) ? cell->posted : std::string_view();
}

// The turns of the error line are too short for a long period, so the rows take turns of their own.
std::string_view ErrorOfRow(unsigned row)
{
    const std::string_view shown = CurrentText(StatusCell(kErrorItem), 0);
    const std::vector<std::string>& all = g_OduErrors.texts;
    return shown.empty() || all.size() < 2 ? shown : all[(row - 1) % all.size()];
}
} // namespace

bool CDataSave::ShowSaveDialog(Window* owner)
{
    if (m_recording)
        return false;
    m_errorFile.clear();
    FileQuestion question = DataFileQuestion("Save Data File");
    std::vector<std::string> replaced;
    question.mayReplace = [&replaced](const std::string& to) { return MayReplace(to, replaced); };
    const std::string path = AskSaveFile(owner, question);
    if (path.empty())
        return false;
    g_RecordFolder = FolderOf(path);
    g_DataFilePath = NamePartOf(path);
    if (!BeginRecording(g_RecordFolder, StripTableSuffix(g_DataFilePath)))
        return false;
    // The later sets of an older recording. The first one has been written over, maybe by another of its names.
    for (const std::string& name : replaced) {
        const std::string old = JoinPath(g_RecordFolder, name);
        if (std::ranges::none_of(m_files, [&](const TableFile& its) { return IsSameFile(its.path, old); }))
            RemoveFile(old);
    }
    return true;
}

bool CDataSave::BeginRecording(std::string_view folder, std::string_view base)
{
    if (m_recording || folder.empty())
        return false;
    m_errorFile.clear();
    m_prefix = MakeFilePrefix(folder, base);
    m_header = BuildHeader();
    m_set = 1;
    m_row = 0;
    m_lastRowAt = NowMs() - 1;
    m_recording = true;
    return OpenFiles();
}

// Files that are there now belong to somebody else: another window may record under this name.
void CDataSave::ChooseNextSet()
{
    const auto isTaken = [this](const RecordTable* table) {
        return !FindNoCase(MakeTableFileName(m_prefix, table->name, m_set)).empty();
    };
    do
        ++m_set;
    while (std::ranges::any_of(TablesOf(m_header.system), isTaken));
}

bool CDataSave::OpenFiles()
{
    for (TableFile& old : m_files)
        if (!old.file.Close())
            return Fail(old.path);
    m_files.clear();
    m_rowsInSet = 0;
    for (const RecordTable* table : TablesOf(m_header.system)) {
        TableFile& to = m_files.emplace_front();
        to.table = table;
        to.path = MakeTableFileName(m_prefix, table->name, m_set);
        if (const std::string there = FindNoCase(to.path); !there.empty())
            to.path = there;
        MakeRoom(to.path);
        if (!to.file.Open(to.path, File::Mode::Write))
            return Fail(to.path);
    }
    return true;
}

bool CDataSave::WriteHeaders()
{
    // Just after a refresh no unit has posted their labels yet.
    if (!m_header.system.SpecialUnits().empty())
        RepostFromDecoder([](const ITEM_MSG& item) { return item.nGroup == int(Group::SpecialIdu); });
    if (m_row == 0) // it has waited for them
        m_header.versions = BuildHeader().versions;
    for (TableFile& to : m_files) {
        to.items = ItemsOf(m_header.system, *to.table);
        m_line.assign(kByteOrderMark).append(HeaderBlock(m_header, to.table->name));
        if (!Write(to, m_line.append(MakeColumnHead(to.items)).append(kLineEnd)))
            return false;
        to.tellsState = true;
        to.tellsState = to.IsOurs();
    }
    return true;
}

bool CDataSave::TableFile::IsOurs() const
{
    return tellsState ? IsWhole() && file.IsAt(path) : FileExists(path);
}

// The last one that stands under the names of this set. The later ones can still be saved: a file that has lost its
// name keeps its rows for as long as it is open.
std::int64_t CDataSave::LastNamedRow() const
{
    std::int64_t last = m_row;
    for (const TableFile& its : m_files) {
        if (its.IsOurs() || !its.IsWhole())
            continue;
        RowFile saved;
        const auto header = saved.Open(its.path) ? ReadHeader(saved.HeaderLines()) : std::nullopt;
        last = std::min(last, header && header->start == m_header.start ? saved.LastNumber() : 0);
    }
    return last;
}

// Into the next set.
bool CDataSave::TakeRowsAlong(std::int64_t after)
{
    std::deque<TableFile> old;
    old.swap(m_files);
    ChooseNextSet();
    if (!OpenFiles() || !WriteHeaders())
        return false;
    for (std::size_t n = 0; n < old.size(); ++n) {
        RowFile rows;
        if (!old[n].IsWhole() || !rows.Open(old[n].file.LastingPath()))
            continue;
        for (const RowFile::Row* row = rows.From(after + 1); row; row = rows.From(row->number + 1)) {
            if (!Write(m_files[n], row->line + std::string(kLineEnd)))
                return false;
            m_rowsInSet += n + 1 == old.size();
        }
    }
    TellNote(GetText("TXT_RECORDING_MOVED") + ' ' + FileNameOf(m_files.back().path), NoteOf::Recording);
    return true;
}

// A recording may begin before the units have told what they are. When their values move to other cells, the columns
// no longer fit: true, and the header is that of the new system.
bool CDataSave::FollowSystem()
{
    if (ConnectedSystem().SameCells(m_header.system))
        return false;
    RecordHeader header = BuildHeader();
    header.start = m_header.start;
    m_header = std::move(header);
    return true;
}

bool CDataSave::WriteRow()
{
    if (!m_recording)
        return false;
    if (!std::ranges::all_of(m_files, &TableFile::IsOurs) && !TakeRowsAlong(LastNamedRow()))
        return false;
    if (FollowSystem() || m_rowsInSet >= kRowsPerSet) {
        if (m_rowsInSet > 0) // no set stays without rows
            ChooseNextSet();
        if (!OpenFiles())
            return false;
    }
    if (m_files.back().items.empty() && !WriteHeaders())
        return false;
    ++m_rowsInSet;

    const DateTime now = NowLocal();
    std::string fixed = Format("%u,%02d:%02d:%02d", ++m_row, now.hour, now.minute, now.second);
    AppendFields(fixed, CurrentText(StatusCell(kModeItem), 0), 1);
    AppendError(fixed, ErrorOfRow(m_row), m_header.system.type);

    for (TableFile& to : m_files) {
        m_line = fixed;
        for (const RecordItem& item : to.items)
            item.ForEachCell([&](CellPlace cell, int fields) {
                if (item.fixedValue && IsCurrent(OduId(0)))
                    AppendFields(m_line, GetText(item.fixedValue), fields);
                else
                    AppendFields(m_line, CurrentText(cell, m_lastRowAt), fields);
            });
        if (!Write(to, m_line.append(kLineEnd)))
            return false;
    }
    m_lastRowAt = NowMs();
    return true;
}

bool CDataSave::Write(TableFile& to, std::string_view text)
{
    return to.file.Write(text) || Fail(to.path);
}

bool CDataSave::Fail(const std::string& path)
{
    m_errorFile = NamePartOf(path);
    m_files.clear();
    m_recording = false;
    return false;
}

bool CDataSave::CloseFiles()
{
    if (const std::int64_t last = LastNamedRow(); last < m_row && !TakeRowsAlong(last))
        return false;
    for (TableFile& to : m_files)
        if (!to.file.Close())
            return Fail(to.path);
    m_files.clear();
    m_recording = false;
    return true;
}
