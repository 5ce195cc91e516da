#include "monitor/MonTblSec.h"

#include "res/Colours.h"
#include "res/Grids.h"
#include "res/Ids.h"

struct MonTable {
    int section;
    int several, one; // ground by the number of outdoor units
    bool lamps;       // instead of values
};

namespace
{
constexpr MonTable kTables[] = {
    {1, IDB_MONTBL_SEC1_BK, IDB_MONTBL_SEC1_BK, false},    {3, IDB_MONTBL_SEC3_BK, IDB_MONTBL_SEC3ONE_BK, true},
    {4, IDB_MONTBL_SEC4_BK, IDB_MONTBL_SEC4ONE_BK, false}, {5, IDB_MONTBL_SEC5_BK, IDB_MONTBL_SEC5ONE_BK, false},
    {8, IDB_MONTBL_SEC8_BK, IDB_MONTBL_SEC8ONE_BK, true},
};
constexpr int kSummary = 1, kLimits = 8;
constexpr int kFirstCell = 100; // number of the first control
constexpr int kLampFaces = 4;   // no value, off, on, limit or alert
constexpr int kLampSize = 20;

constexpr ZtLook kHeading{.font = kCellFont, .ground = Look::kLabel};
constexpr ZtLook kLabel{
    .font = kCellFont, .ground = Look::kLabel, .insets = {4, 0, 0, 0}, .align = kAlignLines | kAlignMiddle};
constexpr ZtLook kValue{.font = kCellFont, .ground = kWhite, .align = kAlignLines | kAlignCentre | kAlignMiddle};
constexpr ZtLook kLamp{.picture = IDB_MONICON_LAMP, .faces = kLampFaces, .font = kCellFont, .ground = kWhite};
} // namespace

CMonTblSec::CMonTblSec(int section, bool severalOdu)
    : m_table(*std::ranges::find(kTables, section, &MonTable::section)),
      m_grid(GetGridPlan(severalOdu ? m_table.several : m_table.one)), m_pairs(!severalOdu && section != kSummary)
{
    SetBkImage(m_grid.picture);
}

void CMonTblSec::AddCell(Rect place, const ZtLook& look)
{
    const int number = kFirstCell + int(m_cells.size());
    m_cells.emplace_back().Create(number, this, place, look);
}

void CMonTblSec::OnCreate()
{
    m_cells.clear();
    if (m_table.section != kSummary)
        for (int c = 0; c < m_grid.Columns(); ++c)
            AddCell(m_grid.Heading(c), kHeading);
    for (int row = 0; row < m_grid.Rows(); ++row)
        for (int c = 0; c < m_grid.Columns(); ++c) {
            const Rect field = m_grid.Field(row, c);
            if (m_grid.IsLabel(c))
                AddCell(field, kLabel);
            else if (m_table.lamps)
                AddCell(Rect::At(field.left + (field.Width() - kLampSize) / 2, field.top, 0, 0), kLamp);
            else
                AddCell(field, kValue);
        }
}

CUxLabel& CMonTblSec::CellAt(int row, int column)
{
    const int headings = m_table.section == kSummary ? 0 : 1;
    return m_cells[std::size_t((row + headings) * m_grid.Columns() + column)];
}

std::uint32_t CMonTblSec::SetItem(ITEM_MSG& item)
{
    if (item.nSection != m_table.section)
        return item.SetFlags(kWrongSection);
    const int columns = m_pairs ? 2 : m_grid.Columns();
    if (item.nColumn < 0 || item.nColumn >= columns)
        return item.SetFlags(kNoColumn);
    const int column = item.nColumn + (m_pairs ? 2 * item.nSubIndex : 0);
    if (item.nRow < (m_table.section == kSummary ? 0 : -1) || item.nRow >= m_grid.Rows() || column >= m_grid.Columns())
        return item.SetFlags(kNoRow);

    CUxLabel& cell = CellAt(item.nRow, column);
    if (item.nRow < 0) {
        cell.SetText(item.GetText());
    } else if (m_table.lamps && !m_grid.IsLabel(column)) {
        ShowLamp(cell, item);
    } else {
        cell.ShowItem(item, m_table.section != kSummary);
    }
    return item.SetFlags(0);
}

void CMonTblSec::ShowLamp(CUxLabel& lamp, const ITEM_MSG& item)
{
    // A few models show a number among the limits.
    const bool number = item.nKind != kOnOff && m_table.section == kLimits &&
                        item.GetText().find_first_not_of(' ') != std::string::npos;
    lamp.SetImageList(number ? 0 : IDB_MONICON_LAMP, kLampFaces);
    lamp.SetBkIndex(item.nKind == kOnOff ? std::max(item.GetLamp() + 1, 0) : 0);
    lamp.SetText(number ? item.GetText() : std::string());
    lamp.SetState(number && item.nColour == 0 ? item.nUnit : 0);
}
