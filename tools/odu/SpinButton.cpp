#include "tools/odu/SpinButton.h"

#include "res/Colours.h"

namespace
{
constexpr int kRepeatTimer = 1, kFirstRepeat = 500, kRepeat = 100;
} // namespace

void SpinButton::OnPaint(Canvas& canvas)
{
    const Rect all = Inside();
    for (const int direction : {1, -1}) {
        const Rect half =
            direction > 0 ? Rect{0, 0, all.right, all.bottom / 2 + 1} : Rect{0, all.bottom / 2, all.right, all.bottom};
        canvas.Fill(half, m_held == direction ? Look::kAccentLight : IsEnabled() ? Look::kLabel : Look::kPage);
        canvas.Frame(half, 1, IsEnabled() ? Look::kEdge : Look::kLine);
        const double x = all.right / 2.0, y = (half.top + half.bottom) / 2.0, tip = -2.0 * direction;
        const PointF arrow[] = {{x, y + tip}, {x - 4, y - tip}, {x + 4, y - tip}};
        canvas.Shape(arrow, IsEnabled() ? Look::kText : Look::kLine);
    }
}

bool SpinButton::OnPress(const Pointer& p)
{
    Hold(p.at.y < Inside().bottom / 2 ? 1 : -1);
    Capture();
    SetTimer(kRepeatTimer, kFirstRepeat);
    Parent()->Send(kTurned, Number(), m_held);
    return true;
}

void SpinButton::OnTimer(int)
{
    SetTimer(kRepeatTimer, kRepeat);
    Parent()->Send(kTurned, Number(), m_held);
}

void SpinButton::Hold(int direction)
{
    m_held = direction;
    KillTimer(kRepeatTimer);
    if (direction == 0 && HasCapture())
        Release();
    Invalidate();
}
