#include "ztlib/ZtEdit.h"

bool CZtEdit::Create(int number, Window* parent, Rect place)
{
    if (!CreateField(number, parent, place))
        return false;
    m_box.SetLimit(m_limit);
    m_box.SetDigitsOnly(m_digitsOnly, m_sign);
    m_box.SetReadOnly(m_readOnly);
    m_box.SetText(m_text);
    return true;
}

bool CZtEdit::Create(int number, Window* parent, Rect place, const ZtLook& look)
{
    if (Exists())
        return false;
    SetLook(look);
    return Create(number, parent, place);
}

void CZtEdit::SetText(std::string_view text)
{
    m_text = text;
    if (m_box.Exists())
        m_box.SetText(text);
}

std::string CZtEdit::GetText() const
{
    return m_box.Exists() ? m_box.GetText() : m_text;
}

void CZtEdit::LimitText(int characters)
{
    m_limit = characters;
    if (m_box.Exists())
        m_box.SetLimit(characters);
}

void CZtEdit::SetDigitsOnly(bool only, bool sign)
{
    m_digitsOnly = only;
    m_sign = sign;
    if (m_box.Exists())
        m_box.SetDigitsOnly(only, sign);
}

void CZtEdit::SetReadOnly(bool readOnly)
{
    m_readOnly = readOnly;
    if (m_box.Exists())
        m_box.SetReadOnly(readOnly);
}

void CZtEdit::SetFocus()
{
    m_box.Focus();
    m_box.SelectAll();
}

bool CZtEdit::CreateText(Rect place)
{
    return m_box.CreateTextBox(this, place, 0);
}

void CZtEdit::PlaceText(Rect place)
{
    if (m_box.Exists())
        m_box.SetPlace(place);
}

void CZtEdit::ShowLook()
{
    m_box.SetFont(m_look.font);
    const Colour disabled = m_look.textDisabled != kNoColour ? m_look.textDisabled : kDisabledText;
    m_box.SetColours(IsEnabled() ? m_look.text : disabled, m_look.ground);
    m_box.SetAlign(m_look.align);
}

Param CZtEdit::OnMessage(int message, Param a, Param b)
{
    if (message != TextBox::kTextChanged && message != TextBox::kTextEntered)
        return CZtField::OnMessage(message, a, b);
    return Parent() ? Parent()->Send(message, Number(), b) : 0;
}
