#include "ztlib/ZtTabButton.h"

#include <utility>

bool CZtTabButton::Create(int number, Window* parent, int x, int y)
{
    return CreateControl(number, parent, {x, y});
}

bool CZtTabButton::SetActive(bool active)
{
    if (active != m_active)
        Invalidate();
    return std::exchange(m_active, active);
}

void CZtTabButton::SetTextColor(Colour active, Colour inactive)
{
    CZtControl::SetTextColor(0, inactive);
    CZtControl::SetTextColor(1, active);
}

void CZtTabButton::OnPaint(Canvas& canvas)
{
    DrawFace(canvas, m_active ? 0 : 1, Rect::At({}, m_strip.Face()), m_active || m_over ? 1 : 0);
}

bool CZtTabButton::OnKey(Key key, bool, bool)
{
    if (key != Key::Space)
        return false;
    if (!m_active)
        Parent()->Send(kCommandMessage, Number());
    return true;
}

bool CZtTabButton::OnPress(const Pointer&)
{
    if (!m_active) {
        m_held = true;
        Capture();
    }
    return true;
}

void CZtTabButton::OnRelease(const Pointer& p)
{
    const bool clicked = m_held && Inside().Has(p.at);
    m_held = false;
    Release();
    if (clicked && Parent())
        Parent()->Send(kCommandMessage, Number()); // last: the tab may be gone afterwards
}

void CZtTabButton::OnHover(bool inside)
{
    if (Change(m_over, inside))
        Invalidate();
}
