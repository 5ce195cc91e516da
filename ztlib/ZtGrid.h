#pragma once

#include "ztlib/ZtLook.h"
#include "ztlib/ZtScrollWnd.h"

#include <string>
#include <vector>

struct ZtCell {
    std::string text;
    Colour ink = kBlack, ground = kWhite;
    int picture = 0; // by its number; shown in place of the text
    friend bool operator==(const ZtCell&, const ZtCell&) = default;
};

struct ZtGridLook {
    Font font; // a text that does not fit its cell is written smaller
    Colour lines = 0xCACACA;
    int scrollSkin = 0;
    int fixedRows = 0; // stay at the top
};

// A table to read: no selecting, editing or sorting. It scrolls by whole cells, and has a bar for each way in which it
// is larger than its place. Only the cells in sight are painted.
class CZtGrid : public Window
{
public:
    // All cells are like `blank` at first.
    bool Create(int number, Window* parent, Rect place, int rows, int rowHeight, std::vector<int> columnWidths,
                const ZtGridLook& look, const ZtCell& blank = {});

    int Rows() const { return m_rows; }
    int Columns() const { return int(m_widths.size()); }
    // Outside the table there is an empty cell, and writing does nothing.
    const ZtCell& Cell(int row, int column) const;
    void SetCell(int row, int column, ZtCell cell);
    void SetText(int row, int column, std::string_view text); // takes the picture away, keeps the colours
    void SetPicture(int row, int column, int picture);        // takes the text away
    void SetColours(int row, int column, Colour ink, Colour ground);

    void ScrollTo(int row, int column);  // as far as it goes
    int TopRow() const { return m_top; } // the first one below the fixed rows
    int LeftColumn() const { return m_left; }
    Rect CellPlace(int row, int column) const; // empty when it is out of sight
    bool Fits(int row, int column) const;      // all of its text is seen

    bool TakesFocus() const override { return m_upright.Exists() || m_level.Exists(); }
    enum Number : int { kUprightBar = 1, kLevelBar };

protected:
    void OnPaint(Canvas& canvas) override;
    bool OnPress(const Pointer& p) override;
    bool OnKey(Key key, bool ctrl, bool shift) override;
    bool OnWheel(int steps) override;
    Param OnMessage(int message, Param a, Param b) override;

private:
    bool Has(int row, int column) const { return row >= 0 && row < m_rows && column >= 0 && column < Columns(); }
    int RowsInSight() const { return m_area.Height() / m_rowHeight - m_look.fixedRows; }
    int LastLeft() const;
    void PaintCell(Canvas& canvas, const ZtCell& cell, Rect place) const;

    ZtGridLook m_look;
    std::vector<ZtCell> m_cells; // row by row
    std::vector<int> m_widths;
    int m_rows = 0, m_rowHeight = 1;
    int m_top = 0, m_left = 0;
    Rect m_area; // without the bars
    CZtScrollWnd m_upright, m_level;
};
