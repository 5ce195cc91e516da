#include "ztlib/ZtField.h"

bool CZtField::SetLook(const ZtLook& look)
{
    if (Change(m_look, look)) {
        Invalidate();
        if (Exists()) {
            PlaceText(TextPlace());
            ShowLook();
        }
    }
    return SetBkImage(look.picture);
}

bool CZtField::SetBkImage(int picture)
{
    const Picture ground = picture ? GetPicture(picture) : Picture();
    if (Change(m_picture, ground)) {
        Invalidate();
        if (m_picture && Exists())
            Resize(m_picture.Extent());
    }
    return m_picture || picture == 0;
}

void CZtField::SetBkColor(Colour colour)
{
    SetColor(m_look.text, colour);
}

void CZtField::SetTextColor(Colour colour)
{
    SetColor(colour, m_look.ground);
}

void CZtField::SetColor(Colour text, Colour ground)
{
    if (!(Change(m_look.text, text) | Change(m_look.ground, ground)))
        return;
    Invalidate();
    if (Exists())
        ShowLook();
}

void CZtField::SetBorder(int width, Colour colour)
{
    if (Change(m_look.border, width) | Change(m_look.borderColour, colour))
        Invalidate();
}

void CZtField::SetPadding(int left, int top, int right, int bottom)
{
    m_look.insets = {left, top, right, bottom};
    if (Exists())
        PlaceText(TextPlace());
}

bool CZtField::SetFont(const Font& font)
{
    if (font.points < 1)
        return false;
    m_look.font = font;
    if (Exists())
        ShowLook();
    return true;
}

bool CZtField::CreateField(int number, Window* parent, Rect place)
{
    if (Exists())
        return false;
    if (place.Empty() && m_picture)
        place = Rect::At(place.Corner(), m_picture.Extent());
    if (!CreateWindow(WindowKind::Child, parent, place, number))
        return false;
    InitControl();
    if (!CreateText(TextPlace())) {
        DestroyWindow();
        return false;
    }
    ShowLook();
    return true;
}

Rect CZtField::TextPlace() const
{
    const Rect all = Inside();
    Rect text = all;
    text.left = std::clamp(m_look.insets.left, 0, all.right);
    text.top = std::clamp(m_look.insets.top, 0, all.bottom);
    text.right = std::clamp(all.right - std::max(m_look.insets.right, 0), text.left, all.right);
    text.bottom = std::clamp(all.bottom - std::max(m_look.insets.bottom, 0), text.top, all.bottom);
    return text;
}

void CZtField::OnPaint(Canvas& canvas)
{
    if (m_picture)
        canvas.Draw(m_picture, {});
    else if (m_look.ground != kNoColour)
        canvas.Fill(Inside(), m_look.ground);
    canvas.Frame(Inside(), m_look.border, m_look.borderColour);
}

void CZtField::OnSize(Size)
{
    PlaceText(TextPlace());
}
