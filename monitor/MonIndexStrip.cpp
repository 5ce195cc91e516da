#include "monitor/MonIndexStrip.h"

#include "res/Ids.h"

constexpr ZtLook kLook{
    .picture = IDB_INDEX_MINIG_TAB1, .font = {Face::Sans, 8, 600}, .text = 0x474747, .align = kAlignMiddle};
constexpr int kDash = 14, kGap = 4, kApart = 18; // length of the piece of line, to its name, to the next one

bool CMonIndexStrip::Create(Window* parent, int x, int y)
{
    return CZtStatic::Create(0, parent, Rect::At(x, y, 0, 0), kLook);
}

void CMonIndexStrip::SetLegend(std::vector<CMonMiniGraph::Line> lines)
{
    m_lines = std::move(lines);
    Invalidate();
}

void CMonIndexStrip::OnPaint(Canvas& canvas)
{
    CZtStatic::OnPaint(canvas);
    const Rect all = Inside();
    int x = all.left + 10;
    for (const CMonMiniGraph::Line& line : m_lines) {
        canvas.Fill(Rect::At(x, all.Height() / 2 - 2, kDash, 4), line.colour);
        x += kDash + kGap;
        const int width = MeasureText(line.name, kLook.font).width;
        canvas.Text({x, all.top, all.right - 2, all.bottom}, line.name, kLook.font, kLook.text, kLook.align);
        x += width + kApart;
    }
}
