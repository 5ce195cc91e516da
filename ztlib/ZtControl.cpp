#include "ztlib/ZtControl.h"

static Colour& TextColour(ZtLook& look, int face)
{
    Colour* colours[] = {&look.text, &look.textPressed, &look.textHover, &look.textDisabled};
    return *colours[face];
}

bool CZtControl::SetLook(const ZtLook& look)
{
    if (look != m_look) {
        m_look = look;
        Invalidate();
    }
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
    if (strip != m_strip) {
        m_strip = strip;
        Invalidate();
        Fit();
    }
    return set;
}

void CZtControl::SetDisableHoverOrder(bool disabledThird)
{
    if (m_look.disabledThird != disabledThird) {
        m_look.disabledThird = disabledThird;
        Invalidate();
    }
}

void CZtControl::SetText(std::string_view text)
{
    if (m_text == text)
        return;
    m_text = text;
    Fit();
    Invalidate();
}

void CZtControl::SetFont(const Font& font)
{
    if (m_look.font == font)
        return;
    m_look.font = font;
    Fit();
    Invalidate();
}

void CZtControl::SetTextColor(int face, Colour colour)
{
    if (face < 0 || face > 3 || TextColour(m_look, face) == colour)
        return;
    if (face == 0) // the others followed it until now, and keep the colour they had
        for (int other = 1; other <= 3; ++other)
            if (TextColour(m_look, other) == kNoColour)
                TextColour(m_look, other) = m_look.text;
    TextColour(m_look, face) = colour;
    Invalidate();
}

void CZtControl::SetTextColorAll(Colour colour)
{
    ZtLook look = m_look;
    look.text = colour;
    look.textPressed = look.textHover = look.textDisabled = kNoColour;
    if (look != m_look) {
        m_look = look;
        Invalidate();
    }
}

void CZtControl::SetPadding(int left, int top, int right, int bottom)
{
    const Insets insets{left, top, right, bottom};
    if (m_look.insets == insets)
        return;
    m_look.insets = insets;
    Fit();
    Invalidate();
}

void CZtControl::SetAlign(unsigned align)
{
    if (m_look.align != align) {
        m_look.align = align;
        Invalidate();
    }
}

bool CZtControl::CreateControl(int number, Window* parent, Rect place)
{
    return CreateWindow(WindowKind::Child, parent, place, number);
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

void CZtControl::DrawFace(Canvas& canvas, int face) const
{
    if (m_look.disabledThird && face >= 2)
        face = 5 - face;
    m_strip.Draw(canvas, face);
}

void CZtControl::DrawCaption(Canvas& canvas, Rect place, int colourOf) const
{
    if (m_text.empty())
        return;
    const Colour own = TextColour(const_cast<ZtLook&>(m_look), colourOf);
    const unsigned align = m_look.align & kAlignLines ? m_look.align : m_look.align | kAlignOneLine;
    canvas.Text(m_look.insets.In(place), m_text, m_look.font, own == kNoColour ? m_look.text : own, align);
}
