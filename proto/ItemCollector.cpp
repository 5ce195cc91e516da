#include "proto/ItemCollector.h"

#include "platform/core/TimeStamp.h"
#include "platform/core/Text.h"
#include "proto/Model.h"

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
} // namespace

struct CItemCollector::Grid {
    int subs, rows, columns;
    Labels labels;
    bool header = false; // held in the last row
    bool units = false;
    std::vector<ITEM_VALUE> slots{};
    std::vector<std::int8_t> colours{};
    std::vector<std::uint8_t> unitBytes{};

    Grid(int s, int r, int c, Labels l, bool h = false, bool u = false)
        : subs(s), rows(r), columns(c), labels(l), header(h), units(u), slots(std::size_t(s * r * c)),
          colours(slots.size()), unitBytes(u ? slots.size() : 0)
    {
    }

    int DataRows() const { return rows - header; }
    bool Has(int sub, int row, int column) const
    {
        return sub >= 0 && sub < subs && row >= 0 && row < DataRows() && column >= 0 && column < columns;
    }
    std::size_t Place(int sub, int row, int column) const
    {
        return std::size_t((sub * rows + row) * columns + column);
    }
    ITEM_VALUE& At(int sub, int row, int column) { return slots[Place(sub, row, column)]; }
    // The colour belongs to the whole row, the whole column or the one cell.
    std::int8_t& Colour(int sub, int row, int column)
    {
        return colours[Place(sub, labels == Labels::Columns ? 0 : row, labels == Labels::Rows ? 0 : column)];
    }
    void Clear()
    {
        for (int sub = 0; sub < subs; ++sub)
            for (int row = 0; row < DataRows(); ++row)
                for (int column = 0; column < columns; ++column) {
                    ITEM_VALUE& slot = At(sub, row, column);
                    slot.nCount = 0;
                    slot.text.clear();
                }
        std::fill(colours.begin(), colours.end(), std::int8_t(0));
        std::fill(unitBytes.begin(), unitBytes.end(), std::uint8_t(0));
    }
};

struct CItemCollector::Grids {
    Grid system{1, 4, 6, Labels::Pairs};                 // 1.1
    Grid idu{2, 65, 19, Labels::Columns, true};          // 1.2
    Grid onOff{2, 11, 5, Labels::Rows, true};            // 1.3
    Grid actuators{2, 8, 5, Labels::Rows, true, true};   // 1.4
    Grid sensors{2, 22, 5, Labels::Rows, true, true};    // 1.5
    Grid model{1, 1, 13, Labels::None};                  // 1.6
    Grid limits{2, 5, 5, Labels::Rows, true};            // 1.8
    Grid special{1, 51, 71, Labels::Cells};              // 5
    Grid hru{2, 64, 65, Labels::Rows};                   // 7
    Grid emergency{2, 40, 5, Labels::Rows};              // 6
    Grid noise{2, 40, 5, Labels::Rows};                  // 8
    Grid misc{2, 40, 5, Labels::Rows};                   // 9
    Grid fault{2, 40, 5, Labels::Rows};                  // 11
    Grid engine1{2, 4, 5, Labels::Rows, true};           // 10.1 to 10.4
    Grid engine2{2, 4, 5, Labels::Rows, true};
    Grid engine3{2, 11, 5, Labels::Rows, true};
    Grid engine4{2, 11, 5, Labels::Rows, true};

    std::vector<Grid*> All()
    {
        return {&system, &idu,  &onOff, &actuators, &sensors, &model,   &limits,  &special, &hru,
                &emergency, &noise, &misc, &fault,  &engine1, &engine2, &engine3, &engine4};
    }
};

CItemCollector::CItemCollector() : m_grids(std::make_unique<Grids>()) {}
CItemCollector::~CItemCollector() = default;

CItemCollector::Grid* CItemCollector::FindGrid(int group, int section) const
{
    Grids& g = *m_grids;
    switch (group) {
    case 1:
        switch (section) {
        case 1:
            return &g.system;
        case 2:
            return &g.idu;
        case 3:
            return &g.onOff;
        case 4:
            return &g.actuators;
        case 5:
            return &g.sensors;
        case 6:
            return &g.model;
        case 8:
            return &g.limits;
        }
        return nullptr;
    case 5:
        return &g.special;
    case 6:
        return &g.emergency;
    case 7:
        return &g.hru;
    case 8:
        return &g.noise;
    case 9:
        return &g.misc;
    case 10:
        return section == 1 ? &g.engine1 : section == 2 ? &g.engine2 : section == 3 ? &g.engine3
                                       : section == 4   ? &g.engine4
                                                        : nullptr;
    case 11:
        return &g.fault;
    }
    return nullptr;
}

int CItemCollector::Store(const ITEM_MSG& item)
{
    Grid* grid = FindGrid(item.nGroup, item.nSection);
    if (!grid)
        return 1;
    const int column = item.nColumn;
    const int sub = grid->subs == 1 ? 0 : item.nSubIndex;
    const int row = grid->labels == Labels::None ? 0 : item.nRow;

    if (grid->header && row == -1) {
        if (!grid->Has(sub, 0, column))
            return 1;
        grid->At(sub, grid->DataRows(), column).text = item.GetText();
        if (grid->labels == Labels::Columns && item.nColour)
            grid->Colour(sub, 0, column) = std::int8_t(item.nColour - 80);
        return 1;
    }
    if (!grid->Has(sub, row, column))
        return 1;

    bool label = false;
    switch (grid->labels) {
    case Labels::Pairs:
        label = column % 2 == 0;
        break;
    case Labels::Columns:
        if (column == 0) // the number of the unit
            return 1;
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
    if (label) {
        slot.text = item.GetText();
        if (grid->labels == Labels::Pairs)
            std::erase_if(slot.text, [](char c) { return c == '\n' || c == '\r'; });
        if (item.nColour)
            grid->Colour(sub, row, column) = std::int8_t(item.nColour - 80);
        return 1;
    }
    slot.nCount = item.nValues;
    slot.text = item.text;
    if (item.nValues > 1)
        std::replace_if(slot.text.begin(), slot.text.end(), [](char c) { return c == '/' || c == '\n'; }, ',');
    slot.value = item.bConverted ? item.fConverted : item.fValue;
    if (grid->units)
        grid->unitBytes[grid->Place(sub, row, column)] = std::uint8_t(item.nUnit);
    return 1;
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
    if (!grid->Has(sub - 1, row - 1, column - 1) || (grid == &m_grids->hru && row > 32 && !bExistNEWHRU))
        return nullptr;
    return &grid->At(sub - 1, row - 1, column - 1);
}

// The special indoor units stand in blocks, one a kind, each with a column of labels before its units.
const ITEM_VALUE* CItemCollector::SpecialLabel(int row, int column, int& colour) const
{
    Grid& grid = m_grids->special;
    int first = 0;
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind) {
        const int units = g_System.SpecialIduCount[std::size_t(kind)];
        int& present = m_present[std::size_t(kind)];
        if (column <= first + units + 1) {
            present = units > 0;
            if (present) {
                if (column < 1 || !grid.Has(0, row - 1, first))
                    return nullptr;
                colour = grid.Colour(0, row - 1, first);
                return &grid.At(0, row - 1, first);
            }
        }
        first += units + present;
    }
    return nullptr;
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
        return label ? label->text : kEmpty;
    }
    if (grid->header && (row == 0 || grid->labels == Labels::Columns))
        return grid->Has(sub - 1, 0, column - 1) ? grid->At(sub - 1, grid->DataRows(), column - 1).text : kEmpty;
    if (!grid->Has(sub - 1, row - 1, column - 1))
        return kEmpty;
    return grid->At(sub - 1, row - 1, grid->labels == Labels::Pairs ? (column - 1) / 2 * 2 : 0).text;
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

int CItemCollector::GetUnitCode(int section, int sub, int row, int column) const
{
    Grid* grid = FindGrid(1, section);
    if (!grid || !grid->units || !grid->Has(sub - 1, row - 1, column - 1))
        return 0;
    return grid->unitBytes[grid->Place(sub - 1, row - 1, column - 1)];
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
    out = slot->text;
    const int missing = fields - 1 - int(std::count(out.begin(), out.end(), ','));
    if (missing > 0)
        out.append(std::size_t(missing), ',');
    return true;
}

void CItemCollector::ClearAll()
{
    for (Grid* grid : m_grids->All())
        grid->Clear();
    m_present = {};
}

void CItemCollector::ClearIdu()
{
    m_grids->special.Clear();
    m_present = {};
}

void CItemCollector::SetTimeStamp(int seconds)
{
    m_timeStamp = seconds < 0 ? ZtGetCurrentTimeStamp() : seconds;
}
