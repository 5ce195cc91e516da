#include "ztlib/ZtButton.h"

bool CZtButton::Create(int number, Window* parent, int x, int y)
{
    return CreateControl(number, parent, {x, y});
}

bool CZtButton::Create(int number, Window* parent, int x, int y, const ZtLook& look)
{
    if (Exists())
        return false;
    SetLook(look);
    return Create(number, parent, x, y);
}

int CZtButton::State() const
{
    if (!IsEnabled())
        return 3;
    if (m_held)
        return m_over ? 1 : 0;
    return m_over && m_strip.Count() > 2 ? 2 : 0;
}

void CZtButton::OnPaint(Canvas& canvas)
{
    const int state = State();
    DrawFace(canvas, state < 2 ? state : FaceFor(state, 0), Rect::At({}, m_strip.Face()), state);
}

void CZtButton::Change(bool& flag, bool value)
{
    if (::Change(flag, value))
        Invalidate();
}

void CZtButton::OnEnable(bool)
{
    m_held = m_over = false;
    Invalidate();
}

bool CZtButton::OnKey(Key key, bool, bool)
{
    if (key != Key::Space)
        return false;
    Parent()->Send(kCommandMessage, Number());
    return true;
}

bool CZtButton::OnPress(const Pointer& p)
{
    m_pointer = p.at;
    Change(m_held, true);
    Change(m_over, true);
    Capture();
    return true;
}

void CZtButton::OnMove(const Pointer& p)
{
    m_pointer = p.at;
    Change(m_over, Inside().Has(p.at));
}

void CZtButton::OnRelease(const Pointer& p)
{
    const bool inside = Inside().Has(p.at);
    const bool clicked = m_held && inside;
    Change(m_held, false);
    Change(m_over, inside);
    Release();
    if (clicked && Parent())
        Parent()->Send(kCommandMessage, Number()); // last: the button may be gone afterwards
}

void CZtButton::OnHover(bool inside)
{
    Change(m_over, inside);
}

void CZtButton::OnCaptureLost()
{
    Change(m_held, false);
    Change(m_over, false);
}
