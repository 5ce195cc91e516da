#include "ztlib/ZtStatic.h"

#include "ztlib/ZtDraw.h"

constexpr int kNextFrame = 100; // timer

bool CZtStatic::Create(int number, Window* parent, int x, int y, int width, int height)
{
    return Create(number, parent, Rect::At(x, y, std::max(width, 0), std::max(height, 0)));
}

bool CZtStatic::Create(int number, Window* parent, Rect place)
{
    if (Exists())
        return false;
    InitControl();
    if (place.Empty() && m_strip.Count() > 0)
        place = Rect::At(place.Corner(), m_strip.Face());
    if (!CreateWindow(WindowKind::Child, parent, place, number))
        return false;
    LetPointerThrough(!m_clickable);
    return true;
}

bool CZtStatic::Create(int number, Window* parent, Rect place, const ZtLook& look)
{
    if (Exists())
        return false;
    SetLook(look);
    return Create(number, parent, place);
}

void CZtStatic::EnableClick(bool on)
{
    m_clickable = on;
    if (Exists())
        LetPointerThrough(!on);
}

bool CZtStatic::Fits() const
{
    const Size text = ZtCalcText(m_text, CaptionAlign(), m_look.font);
    const Rect room = m_look.insets.In(Inside().Shrunk(m_look.border));
    return m_text.empty() || (text.width <= room.Width() && text.height <= room.Height());
}

void CZtStatic::SetTextColor(Colour colour)
{
    if (Change(m_look.text, colour))
        Invalidate();
}

void CZtStatic::SetBkColor(Colour colour)
{
    if (Change(m_look.ground, colour))
        Invalidate();
}

void CZtStatic::SetBorder(int width, Colour colour)
{
    if (Change(m_look.border, width) | Change(m_look.borderColour, colour))
        Invalidate();
}

bool CZtStatic::SetBkImage(const Picture& picture)
{
    SetBkIndex(0);
    return SetImageList(picture, 1);
}

bool CZtStatic::SetBkImageList(int picture, int frames)
{
    SetBkIndex(0);
    return SetImageList(picture, frames);
}

bool CZtStatic::SetBkIndex(int frame)
{
    const int count = m_strip.Count();
    if (count == 0)
        return false;
    if (frame >= count)
        frame = 0;
    if (frame < 0)
        frame = count - 1;
    if (Change(m_frame, frame))
        Invalidate();
    return true;
}

bool CZtStatic::SetAnimation(int ms)
{
    if (!Exists() || m_strip.Count() == 0)
        return false;
    ms = std::max(ms, 0);
    if (ms == m_period)
        return true;
    m_period = ms;
    if (ms > 0)
        SetTimer(kNextFrame, ms);
    else
        KillTimer(kNextFrame);
    return true;
}

void CZtStatic::OnTimer(int id)
{
    if (id == kNextFrame && !SetBkIndex(m_frame + 1)) {
        KillTimer(kNextFrame);
        m_period = 0;
    }
}

void CZtStatic::OnDestroy()
{
    m_period = 0; // its timer goes with the window
}

void CZtStatic::OnPaint(Canvas& canvas)
{
    const Rect all = Inside();
    if (all.Width() <= 1 || all.Height() <= 1)
        return;
    if (m_strip.Count() > 0)
        m_strip.Draw(canvas, m_frame < m_strip.Count() ? m_frame : 0);
    else if (m_look.ground != kNoColour)
        canvas.Fill(all, m_look.ground);
    if (m_look.border != 0)
        canvas.Frame(all, m_look.border, m_look.borderColour);
    DrawCaption(canvas, all.Shrunk(m_look.border), 0);
}

bool CZtStatic::OnKey(Key key, bool, bool)
{
    if (key != Key::Space || !HasFocus() || !m_clickable)
        return false;
    Parent()->Post(kCommandMessage, Number());
    return true;
}

bool CZtStatic::OnPress(const Pointer&)
{
    if (!m_clickable)
        return false;
    m_pressed = true;
    Capture();
    return true;
}

void CZtStatic::OnRelease(const Pointer& p)
{
    const bool clicked = m_pressed && Inside().Has(p.at);
    m_pressed = false;
    Release();
    if (clicked && Parent())
        Parent()->Post(kCommandMessage, Number());
}
