#include "ztlib/ZtGrid.h"

#include "ztlib/ZtDraw.h"

#include <numeric>

namespace
{
constexpr int kMargin = 2; // between a text and the lines

int RoomIn(int width)
{
    return width - 1 - 2 * kMargin;
}
} // namespace

bool CZtGrid::Create(int number, Window* parent, Rect place, int rows, int rowHeight, std::vector<int> columnWidths,
                     const ZtGridLook& look, const ZtCell& blank)
{
    if (rows < look.fixedRows || rowHeight < 1 || !CreateWindow(WindowKind::Child, parent, place, number))
        return false;
    m_look = look;
    m_rows = rows;
    m_rowHeight = rowHeight;
    m_widths = std::move(columnWidths);
    m_cells.assign(std::size_t(rows) * m_widths.size(), blank);

    // One bar may take the room that makes the other one necessary.
    const Picture skin = GetPicture(look.scrollSkin);
    const int bar = skin ? skin.Extent().width / 9 : 0;
    const Size all = {std::accumulate(m_widths.begin(), m_widths.end(), 0), rows * rowHeight};
    const bool level = all.width > place.Width() - (all.height > place.Height() ? bar : 0);
    const bool upright = all.height > place.Height() - (level ? bar : 0);
    m_area = {0, 0, place.Width() - (upright ? bar : 0), place.Height() - (level ? bar : 0)};
    if (upright)
        m_upright.Create(kUprightBar, this, m_area.right, 0, m_area.Height(), look.scrollSkin);
    if (level)
        m_level.Create(kLevelBar, this, 0, m_area.bottom, m_area.Width(), look.scrollSkin, true);
    else if (!m_widths.empty())
        m_widths.back() += m_area.Width() - all.width;
    ScrollTo(0, 0);
    return true;
}

// ---- Cells

const ZtCell& CZtGrid::Cell(int row, int column) const
{
    static const ZtCell none;
    return Has(row, column) ? m_cells[std::size_t(row * Columns() + column)] : none;
}

void CZtGrid::SetCell(int row, int column, ZtCell cell)
{
    if (!Has(row, column) || cell == Cell(row, column))
        return;
    m_cells[std::size_t(row * Columns() + column)] = std::move(cell);
    Invalidate(CellPlace(row, column));
}

void CZtGrid::SetText(int row, int column, std::string_view text)
{
    const ZtCell& old = Cell(row, column);
    SetCell(row, column, {std::string(text), old.ink, old.ground});
}

void CZtGrid::SetPicture(int row, int column, int picture)
{
    const ZtCell& old = Cell(row, column);
    SetCell(row, column, {"", old.ink, old.ground, picture});
}

void CZtGrid::SetColours(int row, int column, Colour ink, Colour ground)
{
    const ZtCell& old = Cell(row, column);
    SetCell(row, column, {old.text, ink, ground, old.picture});
}

Rect CZtGrid::CellPlace(int row, int column) const
{
    const bool fixed = row < m_look.fixedRows;
    if (!Has(row, column) || column < m_left || (!fixed && row < m_top))
        return {};
    const int x = std::accumulate(m_widths.begin() + m_left, m_widths.begin() + column, 0);
    const int y = (fixed ? row : row - m_top + m_look.fixedRows) * m_rowHeight;
    return m_area.Has({x, y}) ? Rect::At(x, y, m_widths[std::size_t(column)], m_rowHeight) : Rect();
}

bool CZtGrid::Fits(int row, int column) const
{
    if (!Has(row, column))
        return false;
    const std::string& text = Cell(row, column).text;
    const int width = m_widths[std::size_t(column)];
    const Size size = MeasureText(text, ZtFittingFont(text, m_look.font, RoomIn(width)));
    return size.width <= RoomIn(width) && size.height <= m_rowHeight;
}

// ---- Painting

void CZtGrid::PaintCell(Canvas& canvas, const ZtCell& cell, Rect place) const
{
    const Rect inside = {place.left, place.top, place.right - 1, place.bottom - 1};
    canvas.Fill(inside, cell.ground);
    if (const Picture picture = cell.picture ? GetPicture(cell.picture) : Picture()) {
        const Size size = picture.Extent();
        canvas.Draw(picture, {inside.left + (inside.Width() - size.width) / 2,
                              inside.top + (inside.Height() - size.height) / 2});
    } else if (!cell.text.empty()) {
        const Rect room = inside.Shrunk(kMargin, 0);
        canvas.Text(room, cell.text, ZtFittingFont(cell.text, m_look.font, room.Width()), cell.ink,
                    kAlignCentre | kAlignMiddle);
    }
}

void CZtGrid::OnPaint(Canvas& canvas)
{
    canvas.Fill(Inside(), m_look.lines); // the cells leave the lines standing
    canvas.Clip(m_area);
    for (int line = 0; line * m_rowHeight < m_area.bottom; ++line) {
        const int row = line < m_look.fixedRows ? line : line - m_look.fixedRows + m_top;
        for (int column = m_left, x = 0; Has(row, column) && x < m_area.right; x += m_widths[std::size_t(column++)])
            PaintCell(canvas, Cell(row, column),
                      Rect::At(x, line * m_rowHeight, m_widths[std::size_t(column)], m_rowHeight));
    }
    canvas.Unclip();
}

// ---- Scrolling

// From this column on the last one is seen whole.
int CZtGrid::LastLeft() const
{
    int column = Columns();
    for (int room = m_area.Width(); column > 0 && m_widths[std::size_t(column - 1)] <= room; --column)
        room -= m_widths[std::size_t(column - 1)];
    return std::max(std::min(column, Columns() - 1), 0);
}

void CZtGrid::ScrollTo(int row, int column)
{
    const int fixed = m_look.fixedRows;
    const int top = std::clamp(row, fixed, std::max(m_rows - RowsInSight(), fixed));
    if (Change(m_top, top) | Change(m_left, std::clamp(column, 0, LastLeft())))
        Invalidate();
    m_upright.SetScroll(m_rows - fixed, RowsInSight(), m_top - fixed);
    m_level.SetScroll(Columns(), Columns() - LastLeft(), m_left);
}

Param CZtGrid::OnMessage(int message, Param a, Param b)
{
    if (message != kScrollMessage)
        return Window::OnMessage(message, a, b);
    if (b == kUprightBar)
        ScrollTo(int(a) + m_look.fixedRows, m_left);
    else
        ScrollTo(m_top, int(a));
    return 0;
}

bool CZtGrid::OnPress(const Pointer&)
{
    if (TakesFocus())
        Focus();
    return true;
}

bool CZtGrid::OnWheel(int steps)
{
    constexpr int kRowsOfStep = 3;
    ScrollTo(m_top + kRowsOfStep * steps, m_left);
    return true;
}

bool CZtGrid::OnKey(Key key, bool, bool)
{
    const struct {
        Key key;
        int down, right;
    } moves[] = {
        {Key::Up, -1, 0},
        {Key::Down, 1, 0},
        {Key::Left, 0, -1},
        {Key::Right, 0, 1},
        {Key::PageUp, -RowsInSight(), 0},
        {Key::PageDown, RowsInSight(), 0},
        {Key::Home, -m_rows, -Columns()},
        {Key::End, m_rows, 0},
    };
    for (const auto& move : moves) {
        if (move.key == key) {
            ScrollTo(m_top + move.down, m_left + move.right);
            return true;
        }
    }
    return false;
}
