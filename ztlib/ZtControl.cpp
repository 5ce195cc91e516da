#include "ztlib/ZtControl.h"

#include "ztlib/ZtDraw.h"

constexpr Colour ZtLook::*kTextOf[] = {&ZtLook::text, &ZtLook::textPressed, &ZtLook::textHover, &ZtLook::textDisabled};

bool CZtControl::SetLook(const ZtLook& look)
{
    if (Change(m_look, look))
        Invalidate();
    const bool found = SetImageList(look.picture, look.faces);
    Fit();
    return found;
}

bool CZtControl::SetImageList(int picture, int faces)
{
    if (picture == 0) {
        SetImageList(Picture(), 0);
        return true;
    }
    return SetImageList(GetPicture(picture), faces) && m_strip.Count() > 0;
}

bool CZtControl::SetImageList(const Picture& picture, int faces)
{
    if (picture && !TakesFaces(faces))
        return false;
    ZtStrip strip;
    const bool set = !picture || strip.Set(picture, faces);
    if (Change(m_strip, strip)) {
        Invalidate();
        Fit();
    }
    return set;
}

void CZtControl::SetDisableHoverOrder(bool disabledThird)
{
    if (Change(m_look.disabledThird, disabledThird))
        Invalidate();
}

void CZtControl::SetText(std::string_view text)
{
    if (m_text == text)
        return;
    m_text = text;
    Fit();
    Invalidate();
}

bool CZtControl::SetFont(const Font& font)
{
    if (font.points < 1)
        return false;
    if (Change(m_look.font, font)) {
        Fit();
        Invalidate();
    }
    return true;
}

void CZtControl::SetTextColor(int face, Colour colour)
{
    if (face < 0 || face > 3 || m_look.*kTextOf[face] == colour)
        return;
    if (face == 0) // these followed it until now, and keep the colour they had
        for (const int other : {1, 2})
            if (m_look.*kTextOf[other] == kNoColour)
                m_look.*kTextOf[other] = m_look.text;
    m_look.*kTextOf[face] = colour;
    Invalidate();
}

void CZtControl::SetTextColorAll(Colour colour)
{
    ZtLook look = m_look;
    look.text = look.textDisabled = colour;
    look.textPressed = look.textHover = kNoColour;
    if (Change(m_look, look))
        Invalidate();
}

void CZtControl::SetPadding(int left, int top, int right, int bottom)
{
    if (Change(m_look.insets, {left, top, right, bottom})) {
        Fit();
        Invalidate();
    }
}

void CZtControl::SetAlign(unsigned align)
{
    if (Change(m_look.align, align))
        Invalidate();
}

bool CZtControl::CreateControl(int number, Window* parent, Point place)
{
    if (Exists())
        return false;
    InitControl();
    return m_strip.Count() > 0 && CreateWindow(WindowKind::Child, parent, Rect::At(place, m_size), number);
}

void CZtControl::Fit()
{
    const Size size = BestfitSize();
    if (size == m_size)
        return;
    m_size = size;
    if (Exists() && size.width > 0 && size.height > 0)
        Resize(size);
}

int CZtControl::FaceFor(int state, int otherwise) const
{
    const bool third = (state == 3) == m_look.disabledThird;
    return m_strip.Count() >= (third ? 3 : 4) ? state : otherwise;
}

void CZtControl::DrawFace(Canvas& canvas, int face, Rect caption, int colourOf) const
{
    const auto draw = [&](Canvas& on) {
        m_strip.Draw(on, m_look.disabledThird && face >= 2 ? 5 - face : face);
        DrawCaption(on, caption, colourOf);
    };
    if (IsEnabled() || face == 3)
        return draw(canvas);
    Picture whole(m_size);
    {
        Canvas on(whole);
        draw(on);
    }
    canvas.DrawPale(whole, {});
}

void CZtControl::DrawCaption(Canvas& canvas, Rect place, int colourOf) const
{
    if (m_text.empty())
        return;
    Colour colour = m_look.*kTextOf[colourOf];
    if (colour == kNoColour)
        colour = colourOf == 3 && FaceFor(3, 0) == 3 ? kDisabledText : m_look.text;
    const Rect room = m_look.insets.In(place);
    canvas.Text(room, m_text, ZtFittingFont(m_text, m_look.font, room.Width()), colour, CaptionAlign());
}
