#include "monitor/MonTblSec2.h"

#include "common/Messages.h"
#include "common/Names.h"
#include "res/Colours.h"
#include "res/Grids.h"
#include "res/Ids.h"

#include <algorithm>

namespace
{
constexpr int kColumnsOnPage = 9;                  // beside the first one, which both pages show
constexpr int kModeHeading = 97, kFanHeading = 98; // colours of the headings over icons

constexpr ZtLook kHeading{.font = {Face::Sans, 9, 500}, .ground = Look::kLabel};
constexpr ZtLook kName{.font = kCellFont, .ground = Look::kLabel};
constexpr ZtLook kValue{.font = kCellFont, .ground = kWhite};
constexpr ZtLook kMode{.picture = IDB_MONICON_MODE, .faces = 9};
constexpr ZtLook kFan{.picture = IDB_MONICON_WIND, .faces = 8};

// Numbers of the controls
constexpr int kFirstHeading = 100, kFirstRow = 1000, kRowStep = 100, kModeIcon = 10, kFanIcon = 11;
} // namespace

CMonTblSec2::CMonTblSec2(int units, std::function<void(int unit)> onUnit)
    : m_unitCount(std::clamp(units, 1, 64)), m_onUnit(std::move(onUnit)),
      m_units(std::size_t(CeilDiv(m_unitCount, kRows) * kRows))
{
    SetBkImage(IDB_MONTBL_SEC2_BK);
}

void CMonTblSec2::OnCreate()
{
    const GridPlan& grid = GetGridPlan(IDB_MONTBL_SEC2_BK);
    for (int c = 0; c < kCells; ++c)
        m_headingCells[std::size_t(c)].Create(kFirstHeading + c, this, grid.Heading(c), kHeading);
    for (int row = 0; row < kRows; ++row) {
        const int first = kFirstRow + kRowStep * row;
        for (int c = 0; c < kCells; ++c) {
            CUxLabel& cell = m_cells[std::size_t(row)][std::size_t(c)];
            cell.EnableClick(c == 0 || c == kCells - 1);
            cell.Create(first + c, this, grid.Field(row, c), c == 0 ? kName : kValue);
        }
        m_modeIcons.rows[std::size_t(row)].Create(first + kModeIcon, this, {}, kMode);
        m_fanIcons.rows[std::size_t(row)].Create(first + kFanIcon, this, {}, kFan);
    }
    PlaceIcons();
}

int CMonTblSec2::CellOf(int column) const
{
    if (column <= 0)
        return column;
    return (column - 1) / kColumnsOnPage == m_columnPage ? (column - 1) % kColumnsOnPage + 1 : -1;
}

void CMonTblSec2::ShowHeading(int column)
{
    if (const int cell = CellOf(column); cell >= 0)
        m_headingCells[std::size_t(cell)].SetText(m_headings[std::size_t(column)]);
}

void CMonTblSec2::ShowValue(int unit, int column)
{
    const int cell = CellOf(column);
    if (unit / kRows != m_page || cell < 0)
        return;
    const std::size_t row = std::size_t(unit % kRows);
    const Unit& of = m_units[std::size_t(unit)];
    if (column == m_modeIcons.column) {
        m_modeIcons.rows[row].SetBkIndex(of.mode);
    } else if (column == m_fanIcons.column) {
        m_fanIcons.rows[row].SetBkIndex(of.fan);
    } else {
        const Value& value = of.values[std::size_t(column)];
        CUxLabel& shown = m_cells[row][std::size_t(cell)];
        shown.SetState(value.state);
        shown.SetText(value.text);
    }
}

void CMonTblSec2::ShowAll()
{
    for (int column = 0; column < kColumns; ++column) {
        ShowHeading(column);
        for (int row = 0; row < kRows; ++row)
            ShowValue(m_page * kRows + row, column);
    }
}

// Icons stand in the place of the cells of their column.
void CMonTblSec2::PlaceIcons()
{
    const int mode = CellOf(m_modeIcons.column), fan = CellOf(m_fanIcons.column);
    for (std::size_t row = 0; row < kRows; ++row) {
        for (int c = 1; c < kCells; ++c)
            m_cells[row][std::size_t(c)].Show(c != mode && c != fan);
        for (auto [icon, cell] : {std::pair(&m_modeIcons.rows[row], mode), std::pair(&m_fanIcons.rows[row], fan)}) {
            if (cell > 0) {
                const Rect place = m_cells[row][std::size_t(cell)].Place();
                icon->Move({place.left + (place.Width() - icon->GetWidth()) / 2, place.top});
            }
            icon->Show(cell > 0);
        }
    }
}

std::uint32_t CMonTblSec2::SetItem(ITEM_MSG& item)
{
    if (item.nSection != 2)
        return item.SetFlags(kWrongSection);
    const int column = item.nColumn, unit = item.nRow;
    if (column < 0 || column >= kColumns)
        return item.SetFlags(kNoColumn);

    if (unit < 0) {
        m_headings[std::size_t(column)] = item.GetText();
        int& icons = item.nColour == kModeHeading ? m_modeIcons.column : m_fanIcons.column;
        const bool overIcons = item.nColour == kModeHeading || item.nColour == kFanHeading;
        if (overIcons && column > 0 && icons != column) {
            icons = column;
            PlaceIcons();
            ShowAll();
        }
        ShowHeading(column);
        return item.SetFlags(0);
    }
    if (unit >= m_unitCount)
        return item.SetFlags(kNoRow);

    Unit& of = m_units[std::size_t(unit)];
    if (column == m_modeIcons.column || column == m_fanIcons.column) {
        const bool mode = column == m_modeIcons.column;
        if (item.nKind != (mode ? kIduMode : kIduFan))
            return item.SetFlags(kNoIconCode);
        (mode ? of.mode : of.fan) = item.GetInt() + 1;
    } else {
        of.values[std::size_t(column)] = {item.GetText(), item.nUnit};
    }
    ShowValue(unit, column);
    return item.SetFlags(0);
}

int CMonTblSec2::StepPage(int direction)
{
    const int pages = int(m_units.size()) / kRows;
    m_page = (m_page + pages + std::clamp(direction, -1, 1)) % pages;
    ShowAll();
    return m_page;
}

int CMonTblSec2::ToggleColumnPage()
{
    m_columnPage = 1 - m_columnPage;
    PlaceIcons();
    ShowAll();
    return m_columnPage;
}

void CMonTblSec2::OnCommand(int number)
{
    const int row = (number - kFirstRow) / kRowStep, cell = (number - kFirstRow) % kRowStep;
    if (number < kFirstRow || row >= kRows)
        return;
    const int unit = m_page * kRows + row;
    if (cell == 0) {
        if (unit < m_unitCount && !m_units[std::size_t(unit)].values[0].text.empty())
            m_onUnit(unit);
    } else if (!m_cells[std::size_t(row)][kCells - 1].GetText().empty()) {
        SendToView(kViewShowSpecial, 1);
    }
}
