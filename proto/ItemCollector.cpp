#include "proto/ItemCollector.h"

#include "platform/core/Clock.h"
#include "platform/core/TimeStamp.h"
#include "proto/ItemPlace.h"
#include "proto/Measure.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

#include <algorithm>
#include <vector>

CItemCollector g_ItemStore;

namespace
{
enum class Labels {
    Pairs,   // every second cell is the label of the next one
    Columns, // headers
    Rows,    // the first cell of a row
    Cells,   // any cell may be one
    None,
};

const std::string kEmpty;

constexpr int kModeItem = 0, kErrorItem = 2; // columns of the status panel; its names and versions stay true

UnitId FirstHeardOdu()
{
    int unit = 0;
    while (unit < g_System.UnitOfODU && IsSilent(OduId(unit)))
        ++unit;
    return OduId(unit < g_System.UnitOfODU ? unit : 0);
}

bool IsOnRequest(const ITEM_MSG& item)
{
    return item.nFlag == Measure::kOnRequest || item.nGroup == int(Group::Additional);
}

// The special indoor units stand in blocks, one a kind, each with a column of labels before its units. Columns count
// from 0.
struct SpecialColumn {
    int kind, index; // from 1; 0: the labels
};
std::optional<SpecialColumn> FindSpecial(int column)
{
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind) {
        const int units = g_System.SpecialIduCount[kind];
        if (units == 0)
            continue;
        if (column <= units)
            return column < 0 ? std::nullopt : std::optional(SpecialColumn{kind, column});
        column -= units + 1;
    }
    return {};
}

std::optional<UnitId> SpecialUnitAt(int column)
{
    const std::optional<SpecialColumn> at = FindSpecial(column);
    if (!at || at->index == 0)
        return {};
    return IduId(g_SpecialIduList[std::size_t(at->kind)][std::size_t(at->index)]);
}
} // namespace

std::optional<float> ITEM_VALUE::Number(int index) const
{
    if (index >= std::min(nCount, int(shown.size())))
        return {};
    std::string_view rest = posted;
    for (int i = 0; i < index && rest.find(',') != rest.npos; ++i)
        rest.remove_prefix(rest.find(',') + 1);
    if (rest.substr(0, rest.find(',')).find_first_of("0123456789") == rest.npos)
        return {};
    return shown[std::size_t(index)];
}

bool ITEM_VALUE::IsCurrent(std::int64_t since) const
{
    return readAt ? *readAt > since && ::IsCurrent(*readAt) : !of || ::IsCurrent(*of);
}

struct CItemCollector::Grid {
    int group, section; // section 0: all of the group
    int subs, rows, columns;
    Labels labels;
    bool header = false; // held in the last row
    std::vector<ITEM_VALUE> slots{};
    std::vector<std::int8_t> colours{};

    int DataRows() const { return rows - header; }
    bool Has(int sub, int row, int column) const
    {
        return sub >= 0 && sub < subs && row >= 0 && row < DataRows() && column >= 0 && column < columns;
    }
    int Place(int sub, int row, int column) const { return (sub * rows + row) * columns + column; }
    ITEM_VALUE& At(int sub, int row, int column) { return slots[Place(sub, row, column)]; }
    // The colour belongs to the whole row, the whole column or the one cell.
    std::int8_t& Colour(int sub, int row, int column)
    {
        return colours[Place(sub, labels == Labels::Columns ? 0 : row, labels == Labels::Rows ? 0 : column)];
    }
    void Clear()
    {
        slots.assign(std::size_t(subs * rows * columns), {});
        colours.assign(slots.size(), 0);
    }
};

struct CItemCollector::Grids {
    std::array<Grid, 17> all{{
        {1, 1, 1, 4, 6, Labels::Pairs},
        {1, 2, 2, 65, 19, Labels::Columns, true}, // indoor units
        {1, 3, 2, 11, 5, Labels::Rows, true},     // on and off
        {1, 4, 2, 8, 5, Labels::Rows, true},      // actuators
        {1, 5, 2, 22, 5, Labels::Rows, true},     // sensors
        {1, 6, 1, 1, 13, Labels::None},           // status panel
        {1, 8, 2, 5, 5, Labels::Rows, true},      // protections
        {5, 0, 1, 51, 71, Labels::Cells},         // special indoor units
        {6, 0, 2, 40, 5, Labels::Rows},           // self-diagnosis
        {7, 0, 2, 64, 65, Labels::Rows},          // heat-recovery units
        {8, 0, 2, 40, 5, Labels::Rows},           // noise
        {9, 0, 2, 40, 5, Labels::Rows},           // miscellaneous
        {10, 1, 2, 4, 5, Labels::Rows, true},     // engine
        {10, 2, 2, 4, 5, Labels::Rows, true},
        {10, 3, 2, 11, 5, Labels::Rows, true},
        {10, 4, 2, 11, 5, Labels::Rows, true},
        {11, 0, 2, 40, 5, Labels::Rows}, // check of the refrigerant amount
    }};
};

CItemCollector::CItemCollector() : m_grids(std::make_unique<Grids>())
{
    ClearAll();
}
CItemCollector::~CItemCollector() = default;

CItemCollector::Grid* CItemCollector::FindGrid(int group, int section) const
{
    for (Grid& grid : m_grids->all)
        if (grid.group == group && (grid.section == section || grid.section == 0))
            return &grid;
    return nullptr;
}

std::optional<UnitId> CItemCollector::ReporterOf(const ITEM_MSG& item)
{
    const int row = item.nRow, column = item.nColumn;
    const auto outdoor = [](int unit) { return OduId(unit < g_System.UnitOfODU ? unit : 0); }; // or a second circuit
    if (IsOnRequest(item))
        return {};
    if (item.nGroup == 1 && item.nSection == int(Section::Model))
        return column == kModeItem || column == kErrorItem ? std::optional(OduId(0)) : std::nullopt;
    if (row < 0 || column < 0)
        return {};
    switch (item.nGroup) {
    case 1:
        switch (Section(item.nSection)) {
        case Section::Targets:
            return column % 2 ? std::optional(FirstHeardOdu()) : std::nullopt; // with "-" for those that are silent
        case Section::IndoorUnits:
            return IduId(row + 1);
        case Section::Graphs:
            return {};
        default:
            return column ? std::optional(outdoor(column - 1)) : std::nullopt;
        }
    case int(Group::SpecialIdu):
        return item.nColour || row == 0 ? std::nullopt : SpecialUnitAt(column);
    case int(Group::HeatRecovery):
        return column && row ? std::optional(HruId(column)) : std::nullopt;
    case int(Group::Emergency):
    case int(Group::Noise):
    case int(Group::Miscellaneous):
        return column ? std::optional(outdoor(column - 1)) : std::nullopt;
    case int(Group::FaultDetection):
        return column == 1 ? std::optional(OduId(0)) : std::nullopt;
    default:
        return {};
    }
}

void CItemCollector::PostBlanks(std::optional<UnitId> unit) const
{
    PostBlanksWhere([&](const ITEM_VALUE& value, auto&) { return value.of && (!unit || value.of == unit); });
}

void CItemCollector::PostBlanksOfReads(int group, int section) const
{
    PostBlanksWhere([=](const ITEM_VALUE& value, const ItemAddress& item) {
        return value.readAt && (!group || item.group == group) && (!section || item.section == section);
    });
}

// visit: gets each value, and the item as which it came.
template <class Visit>
void CItemCollector::VisitValues(Visit visit) const
{
    for (const Grid& grid : m_grids->all)
        for (int place = 0; place < int(grid.slots.size()); ++place) {
            const ITEM_VALUE& value = grid.slots[std::size_t(place)];
            const int line = place / grid.columns, row = grid.labels == Labels::None ? 0 : line % grid.rows + 1;
            if (value.nCount)
                visit(value, ItemAddress{grid.group, std::max(grid.section, 1), line / grid.rows + 1,
                                         row * 100 + place % grid.columns + 1, value.kind, value.colour, value.flag});
        }
}

template <class Which>
void CItemCollector::PostBlanksWhere(Which which) const
{
    VisitValues([&](const ITEM_VALUE& value, ItemAddress item) {
        if (!which(value, item))
            return;
        if (item.kind != kIduMode && item.kind != kIduFan)
            item.kind = kLiteral;
        item.unit = item.flag = 0;
        g_ItemQueue.Post(item, "");
    });
}

void CItemCollector::PostAgain() const
{
    VisitValues([](const ITEM_VALUE& value, const ItemAddress& item) {
        std::string text = value.posted;
        for (std::size_t at = 0, n = 1; n < std::size_t(value.nCount); ++n) // "a/b\nc/d"
            text[at = text.find(',', at)] = n % 2 ? '/' : '\n';
        g_ItemQueue.Post(item, text);
    });
}

void CItemCollector::Store(const ITEM_MSG& item, std::optional<UnitId> reporter, bool again)
{
    Grid* grid = FindGrid(item.nGroup, item.nSection);
    if (!grid)
        return;
    const int column = item.nColumn;
    const int sub = grid->subs == 1 ? 0 : item.nSubIndex;
    const int row = grid->labels == Labels::None ? 0 : item.nRow;

    if (grid->header && row == -1) {
        if (!grid->Has(sub, 0, column))
            return;
        grid->At(sub, grid->DataRows(), column).posted = item.GetText();
        if (grid->labels == Labels::Columns && item.nColour)
            grid->Colour(sub, 0, column) = std::int8_t(item.nColour - 80);
        return;
    }
    if (!grid->Has(sub, row, column))
        return;

    bool label = false;
    switch (grid->labels) {
    case Labels::Pairs:
        label = column % 2 == 0;
        break;
    case Labels::Columns:
        if (column == 0) // the number of the unit
            return;
        break;
    case Labels::Rows:
        label = column == 0;
        break;
    case Labels::Cells:
        label = column == 0 || item.nColour != 0;
        break;
    case Labels::None:
        break;
    }
    ITEM_VALUE& slot = grid->At(sub, row, column);
    if (label) { // a value may have stood here: the blocks of the special indoor units move
        slot = {.posted = item.GetText(), .flag = item.nFlag, .key = item.text};
        if (grid->labels == Labels::Pairs)
            std::erase_if(slot.posted, [](char c) { return c == '\n' || c == '\r'; });
        if (item.nColour)
            grid->Colour(sub, row, column) = std::int8_t(item.nColour - 80);
        return;
    }
    slot.of = reporter;
    if (!IsOnRequest(item))
        slot.readAt.reset();
    else if (!again)
        slot.readAt = NowMs();
    slot.nCount = item.nValues;
    slot.posted = item.text;
    slot.kind = item.nKind;
    slot.colour = item.nUnit;
    slot.flag = item.nFlag;
    slot.key.clear();
    if (item.nValues > 1)
        std::replace_if(
            slot.posted.begin(), slot.posted.end(), [](char c) { return c == '/' || c == '\n'; }, ',');
    slot.shown = item.bConverted ? item.fConverted : item.fValue;
}

const ITEM_VALUE* CItemCollector::Find(int group, int section, int sub, int row, int column) const
{
    Grid* grid = FindGrid(group, section);
    if (!grid)
        return nullptr;
    if (grid->subs == 1)
        sub = 1;
    if (grid->labels == Labels::None)
        row = 1;
    if (row == 0 && grid->labels == Labels::Columns)
        return grid->Has(sub - 1, 0, column - 1) ? &grid->At(sub - 1, grid->DataRows(), column - 1) : nullptr;
    if (!grid->Has(sub - 1, row - 1, column - 1) || (group == 7 && row > 32 && !bExistNEWHRU))
        return nullptr;
    return &grid->At(sub - 1, row - 1, column - 1);
}

const ITEM_VALUE* CItemCollector::SpecialLabel(int row, int column, int& colour) const
{
    Grid& grid = *FindGrid(5, 1);
    const std::optional<SpecialColumn> at = FindSpecial(column - 1);
    const int first = at ? column - 1 - at->index : -1;
    if (!grid.Has(0, row - 1, first))
        return nullptr;
    colour = grid.Colour(0, row - 1, first);
    return &grid.At(0, row - 1, first);
}

const std::string& CItemCollector::GetText(int group, int section, int sub, int row, int column) const
{
    Grid* grid = FindGrid(group, section);
    if (!grid || grid->labels == Labels::None)
        return kEmpty;
    if (grid->subs == 1)
        sub = 1;
    if (grid->labels == Labels::Cells) {
        int colour = 0;
        const ITEM_VALUE* label = SpecialLabel(row, column, colour);
        return label ? label->posted : kEmpty;
    }
    if (grid->header && (row == 0 || grid->labels == Labels::Columns))
        return grid->Has(sub - 1, 0, column - 1) ? grid->At(sub - 1, grid->DataRows(), column - 1).posted : kEmpty;
    if (!grid->Has(sub - 1, row - 1, column - 1))
        return kEmpty;
    return grid->At(sub - 1, row - 1, grid->labels == Labels::Pairs ? (column - 1) / 2 * 2 : 0).posted;
}

const std::string& CItemCollector::GetKey(int section, int sub, int row, int column) const
{
    const Grid* const grid = FindGrid(1, section);
    const ITEM_VALUE* const label =
        grid ? Find(1, section, sub, row, grid->labels == Labels::Pairs ? (column - 1) / 2 * 2 + 1 : 1) : nullptr;
    return label ? label->key : kEmpty;
}

int CItemCollector::GetColour(int group, int section, int sub, int row, int column) const
{
    Grid* grid = FindGrid(group, section);
    if (!grid || grid->labels == Labels::None)
        return 0;
    if (grid->subs == 1)
        sub = 1;
    if (grid->labels == Labels::Cells) {
        int colour = 0;
        SpecialLabel(row, column, colour);
        return colour;
    }
    if (grid->labels == Labels::Columns)
        row = 1;
    if (!grid->Has(sub - 1, row - 1, column - 1))
        return 0;
    return grid->Colour(sub - 1, row - 1, grid->labels == Labels::Pairs ? (column - 1) / 2 * 2 : column - 1);
}

bool CItemCollector::ReportsFault(const ITEM_MSG& item) const
{
    if (item.nKind != kOnOff || item.GetInt() <= 0)
        return false;
    const ITEM_VALUE* const label = Find(item.nGroup, item.nSection, item.nSub, item.nRow + 1, 1);
    return label && label->flag == Measure::kFaultRow;
}

int CItemCollector::HasSeveralValues(int group, int section, int sub, int row, int column) const
{
    if (section != 4 || (sub == 2 && CurrentModel().Has(Feature::SingleActuatorValues)))
        return 0;
    return GetText(group, section, sub, row, column).find('/', 1) != std::string::npos;
}

bool CItemCollector::GetTextPadded(int group, int section, int sub, int row, int column, std::string& out,
                                   int fields) const
{
    const ITEM_VALUE* slot = Find(group, section, sub, row, column);
    if (!slot)
        return false;
    out = slot->posted;
    const int missing = fields - 1 - int(std::count(out.begin(), out.end(), ','));
    if (missing > 0)
        out.append(std::size_t(missing), ',');
    return true;
}

void CItemCollector::ClearAll()
{
    for (Grid& grid : m_grids->all)
        grid.Clear();
}

void CItemCollector::SetTimeStamp(int seconds)
{
    m_timeStamp = seconds < 0 ? ZtGetCurrentTimeStamp() : seconds;
}
