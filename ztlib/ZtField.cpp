#include "ztlib/ZtField.h"

bool CZtField::SetLook(const ZtLook& look)
{
    m_look = look;
    m_picture = look.picture ? GetPicture(look.picture) : Picture();
    Invalidate();
    if (Exists()) {
        if (m_picture)
            Resize(m_picture.Extent());
        PlaceText(TextPlace());
        ShowLook();
    }
    return m_picture || look.picture == 0;
}

void CZtField::SetTextColor(Colour colour)
{
    if (m_look.text == colour)
        return;
    m_look.text = colour;
    if (Exists())
        ShowLook();
}

bool CZtField::CreateField(int number, Window* parent, Rect place)
{
    if (Exists())
        return false;
    if (place.Empty() && m_picture)
        place = Rect::At(place.Corner(), m_picture.Extent());
    if (!CreateWindow(WindowKind::Child, parent, place, number))
        return false;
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
