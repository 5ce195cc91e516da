#include "record/DataLoad.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "platform/core/TimeStamp.h"
#include "proto/Measure.h"
#include "proto/State.h"
#include "record/Fields.h"
#include "record/RecordNames.h"

#include <algorithm>
#include <set>
#include <utility>

namespace
{
const RecordTable& kOdu1 = g_RecordTables[0];

// This chiller has no indoor unit; its one line is blanked. As a number a blank would be 32 degrees Fahrenheit.
constexpr int kWithoutIndoorUnit = 61;
constexpr struct {
    int column, kind;
    const char* text;
} kBlankIndoorUnit[] = {
    {1, kLiteral, " "}, {2, kLiteral, " "}, {3, kIduMode, "-1"}, {4, kIduFan, "-1"}, {5, kLiteral, " "},
    {6, kLiteral, " "}, {7, kLiteral, " "}, {8, kLiteral, " "},  {9, kLiteral, " "},
};

std::optional<RecordHeader> OpenTable(RowFile& file, const std::string& prefix, const RecordTable& table, int set)
{
    if (!file.Open(MakeTableFileName(prefix, table.name, set)))
        return {};
    auto header = ReadHeader(file.HeaderLines());
    // The files of one kind have the same columns: a renamed one would play under the wrong units.
    if (header && !header->table.empty() && header->table != table.name)
        return {};
    return header;
}

// Those that are there: when somebody deletes a file of the running set, the recording goes on in the next one.
std::set<int> SetsFrom(int first, const std::string& prefix)
{
    std::set<int> numbers{first};
    for (const std::string& name : ListFolder(FolderOf(prefix))) {
        std::string part = NamePartOf(name);
        const int number = TakeSetNumber(part);
        if (number > first && EqualNoCase(part, FileNameOf(prefix) + kOdu1.name))
            numbers.insert(number);
    }
    return numbers;
}

bool IsNumber(std::string_view text)
{
    const std::size_t at = text.find_first_not_of(" +-./\n");
    return at != text.npos && text[at] >= '0' && text[at] <= '9';
}

// A field does not say how it is read; the label of its cell does. But some cells hold a word at times, and "-" must
// not become 32 degrees Fahrenheit.
int KindOf(const std::string& text, int ofLabel)
{
    if (text.starts_with("TXT_") && !GetText(text).empty())
        return kTextKey;
    return IsNumber(text) && ofLabel != kTextKey ? ofLabel : kLiteral;
}
} // namespace

bool CDataLoad::ShowLoadDialog(Window* owner)
{
    if (IsLoaded())
        return false;
    m_errorFile.clear();
    const std::string path = AskOpenFile(owner, DataFileQuestion("Load Data File"));
    if (path.empty())
        return false;
    g_RecordFolder = FolderOf(path);
    std::string name = g_DataFilePath = NamePartOf(path);
    const int set = TakeSetNumber(name);
    return Open(g_RecordFolder, EqualNoCase(name, kOdu1.name) ? "" : StripTableSuffix(name), set);
}

bool CDataLoad::Open(std::string_view folder, std::string_view base, int firstSet)
{
    if (IsLoaded() || folder.empty())
        return false;
    m_errorFile.clear();
    m_prefix = MakeFilePrefix(folder, base);
    firstSet = std::max(firstSet, 1);
    FindSets(firstSet);
    if (m_sets.empty())
        return Fail(kOdu1, firstSet);
    if (!Rewind()) {
        Close();
        return false;
    }
    g_bRecordingLoaded = 1;
    return true;
}

void CDataLoad::Close()
{
    g_bRecordingLoaded = 0;
    m_sets.clear();
    m_files.clear();
    m_time.clear();
    m_ended = false;
}

// A set with another start time is of another recording of this name.
void CDataLoad::FindSets(int first)
{
    constexpr RowFile::Number kMostEntries = 100000; // of a set, whatever numbers its rows claim
    std::string start;
    ProtocolKind protocol = ProtocolKind::None;
    for (const int number : SetsFrom(first, m_prefix)) {
        RowFile file;
        const auto header = OpenTable(file, m_prefix, kOdu1, number);
        const RowFile::Row* const row = header ? file.From(1) : nullptr;
        if (!row && number == first)
            return;
        if (!row)
            continue;
        const ModelType& model = GetModelType(header->system.type);
        if (number == first) {
            start = header->start;
            protocol = model.protocol.kind;
        }
        if (header->start != start)
            continue;
        if (!model.Exists() || model.protocol.kind != protocol)
            return;
        Set set{.number = number, .first = row->number};
        set.last = std::max(file.LastNumber(), set.first);
        set.density = std::max(file.Size() >> 20, (set.last - set.first) / kMostEntries) + 1;
        const auto count = [](Set& of) { of.entries = int((of.last - of.first) / of.density + 1); };
        count(set);
        // It may begin with rows that the one before has lost in some of its files.
        while (!m_sets.empty() && m_sets.back().first >= set.first)
            m_sets.pop_back();
        if (!m_sets.empty() && m_sets.back().last >= set.first) {
            m_sets.back().end = set.first;
            m_sets.back().last = set.first - 1;
            count(m_sets.back());
        }
        set.firstEntry = GetEntryCount();
        m_sets.push_back(set);
    }
}

// The set in hand stays when this one cannot be opened.
bool CDataLoad::OpenFiles(std::size_t set)
{
    const int number = m_sets[set].number;
    RowFile first;
    auto header = OpenTable(first, m_prefix, kOdu1, number);
    if (!header)
        return Fail(kOdu1, number);

    std::deque<TableFile> files;
    for (const RecordTable* table : TablesOf(header->system)) {
        TableFile& from = files.emplace_back();
        from.table = table;
        auto own = OpenTable(from.file, m_prefix, *table, number);
        from.endsEarly = from.file.IsFromSpreadsheet();
        bool& newHru = header->system.newHru;
        if (own)
            own->system.newHru = newHru;
        if (own && own->start == header->start && own->system == header->system) {
            const auto read = [&] {
                from.items = ItemsOf(header->system, *table);
                from.fields = ReadColumnHead(from.file.ColumnHead(), from.items, from.endsEarly);
                return from.fields != 0;
            };
            // A spreadsheet makes "2" of the "2." that tells the newer kind. So do the columns.
            if (!read() && table->kind == TableKind::Hru && !newHru) {
                newHru = true;
                read();
            }
            if (from.endsEarly && !from.file.From(1)) // it has changed the values of all rows
                return Fail(*table, number);
        }
        if (from.fields == 0 && !table->MayBeMissing())
            return Fail(*table, number);
        if (from.fields == 0)
            files.pop_back();
    }

    header->system.levels |= NamesChillerLevels(first.ColumnHead()); // an older recording does not mark them
    const bool other = !m_files.empty() && header->system != m_header.system;
    m_files = std::move(files);
    m_header = std::move(*header);
    m_set = set;
    if (other && onOtherSystem)
        onOtherSystem();
    return true;
}

bool CDataLoad::Fail(const RecordTable& table, int set)
{
    m_errorFile = NamePartOf(MakeTableFileName(m_prefix, table.name, set));
    return false;
}

// ---- Position

// To the first row from this number on, which may be in a later set.
bool CDataLoad::GoTo(std::size_t set, RowFile::Number number)
{
    m_errorFile.clear();
    for (; set < m_sets.size(); ++set, number = 1) {
        if ((set != m_set || m_files.empty()) && !OpenFiles(set))
            return false;
        RowFile& file = m_files.front().file;
        const RowFile::Row* const row = file.From(number);
        // It was there: a memory stick has been pulled out.
        if (file.BeginsAnew() || (!row && number <= m_sets[set].last))
            return Fail(kOdu1, m_sets[set].number);
        if (row && row->number < m_sets[set].end) {
            m_row = m_next = row->number;
            m_time = RecordedTime(Split(row->line, ',')[kTimeField]);
            return true;
        }
    }
    return false;
}

bool CDataLoad::Step()
{
    if (!IsLoaded() || m_ended)
        return false;
    m_ended = !GoTo(m_set, m_next);
    if (m_ended)
        return false;
    ++m_next;
    PostRow();
    return true;
}

bool CDataLoad::SeekRow(int entry)
{
    if (entry < 0 || entry >= GetEntryCount())
        return false;
    const auto set = std::ranges::upper_bound(m_sets, entry, {}, &Set::firstEntry) - 1;
    return GoTo(set - m_sets.begin(), set->first + (entry - set->firstEntry) * set->density);
}

bool CDataLoad::Rewind()
{
    if (!SeekRow(0))
        return false;
    m_ended = false;
    return true;
}

int CDataLoad::GetEntryCount() const
{
    return IsLoaded() ? m_sets.back().firstEntry + m_sets.back().entries : 0;
}

int CDataLoad::GetEntry() const
{
    if (!IsLoaded())
        return 0;
    const Set& set = m_sets[m_set];
    return set.firstEntry + int(std::clamp<RowFile::Number>((m_next - set.first) / set.density, 0, set.entries));
}

// ---- Items

void CDataLoad::PostRow()
{
    g_ItemQueue.Notify(); // makes room: while the player pauses nobody empties the queue
    for (TableFile& from : m_files) {
        const RowFile::Row* const row = from.file.From(m_row);
        m_fields.clear();
        if (row && row->number == m_row)
            m_fields = Split(row->line, ',');
        if (from.endsEarly)
            m_fields.resize(std::max(m_fields.size(), from.fields));
        if (!HasFields(m_fields, from.fields)) // nobody knows which field is which
            m_fields.assign(from.fields, {});
        PostTable(from);
    }
    g_ItemStore.SetTimeStamp(ZtStrToTimeStamp(m_time));
    g_ItemQueue.Notify();
}

void CDataLoad::PostTable(const TableFile& from)
{
    const int type = m_header.system.type;
    if (from.table == &kOdu1) {
        g_ItemQueue.Post(StatusCell(kModeItem).Address(kWhole.kind), m_fields[kModeField]);
        const std::string error = ErrorText(m_fields[kErrorField], m_fields[kErrorUnitField], type);
        ItemAddress line = StatusCell(kErrorItem).Address(kLiteral);
        line.unit = error.empty() ? kNormal : kAlert;
        g_ItemQueue.Post(line, error);
    } else if (from.table->kind == TableKind::Idu && type == kWithoutIndoorUnit) {
        for (const auto& cell : kBlankIndoorUnit)
            g_ItemQueue.Post(CellPlace::In(Section::IndoorUnits, 1, cell.column).Address(cell.kind), cell.text);
        return;
    }

    Fields rest = Fields(m_fields).subspan(kFixedFields);
    int named = 0; // indoor unit
    for (const RecordItem& item : from.items)
        item.ForEachCell([&](CellPlace cell, int fields) {
            JoinFields(m_text, rest.first(fields));
            rest = rest.subspan(fields);
            if (item.fixedName)
                return;
            // As at the machine, a line has a name when its unit has reported. Not every model has indoor units.
            if (from.table->kind == TableKind::Idu && !m_text.empty() && std::exchange(named, cell.row) != cell.row)
                g_ItemQueue.Post(CellPlace::In(Section::IndoorUnits, cell.row, 1).Address(kLiteral),
                                 GetText("TXT_HEADER_IDU") + std::to_string(cell.row));
            PostValue(cell);
        });
}

void CDataLoad::PostValue(CellPlace cell)
{
    // An empty field is no item. But a value of another time must not stay in its cell.
    if (m_text.empty() && cell.Text().empty())
        return;
    const int ofLabel = g_ItemStore.GetColourByKey(cell.Address(0));
    if (m_text.empty() && (ofLabel == kIduMode || ofLabel == kIduFan))
        m_text = "-1"; // no icon
    g_ItemQueue.Post(cell.Address(KindOf(m_text, ofLabel)), m_text);
}
