#include "ztlib/ZtTinyList.h"

#include "platform/core/Text.h"

#include <utility>

bool CZtTinyList::Create(int number, Window* parent, int x, int y, int items, int width, bool popup)
{
    if (Exists() || items < 1)
        return false;
    m_items.clear();
    InitControl();
    m_items.resize(items);
    m_width = std::max(width, 0);
    m_cursor = m_lastClick = -1;
    return CreateWindow(popup ? WindowKind::DropList : WindowKind::Child, parent, Rect::At({x, y}, BestfitSize()),
                        number, !popup);
}

void CZtTinyList::SetListString(int item, std::string_view text)
{
    if (!Has(item) || m_items[item].text == text)
        return;
    m_items[item].text = text;
    Fit();
    Invalidate();
}

const std::string& CZtTinyList::GetListString(int item) const
{
    static const std::string none;
    return Has(item) ? m_items[item].text : none;
}

bool CZtTinyList::SetActiveItem(int item, bool active)
{
    if (!Has(item))
        return false;
    if (m_items[item].active != active)
        Invalidate();
    return std::exchange(m_items[item].active, active);
}

bool CZtTinyList::GetActiveItem(int item) const
{
    return Has(item) && m_items[item].active;
}

void CZtTinyList::SetListData(int item, Param data)
{
    if (Has(item))
        m_items[item].data = data;
}

Param CZtTinyList::GetListData(int item) const
{
    return Has(item) ? m_items[item].data : 0;
}

int CZtTinyList::FindString(std::string_view text, int start) const
{
    for (int i = start; Has(i); ++i)
        if (m_items[i].text == text)
            return i;
    return -1;
}

int CZtTinyList::FindStringNoCase(std::string_view text, int start) const
{
    for (int i = start; Has(i); ++i)
        if (EqualNoCase(m_items[i].text, text))
            return i;
    return -1;
}

void CZtTinyList::SetCursorItem(int item)
{
    if (item == m_cursor)
        return;
    Invalidate(LinePlace(m_cursor));
    m_cursor = item;
    Invalidate(LinePlace(m_cursor));
}

void CZtTinyList::SetLook(const ZtListLook& look)
{
    if (Change(m_look, look)) {
        Fit();
        Invalidate();
    }
}

void CZtTinyList::SetBorder(int width, Colour colour)
{
    Set(&ZtListLook::border, width);
    Set(&ZtListLook::borderColour, colour);
}

void CZtTinyList::SetLineHeight(int height)
{
    if (height > 0)
        Set(&ZtListLook::lineHeight, height);
}

static Insets AtLeast0(int left, int top, int right, int bottom)
{
    return {std::max(left, 0), std::max(top, 0), std::max(right, 0), std::max(bottom, 0)};
}

void CZtTinyList::SetMargin(int left, int top, int right, int bottom)
{
    Set(&ZtListLook::margins, AtLeast0(left, top, right, bottom));
}

void CZtTinyList::SetPadding(int left, int top, int right, int bottom)
{
    Set(&ZtListLook::padding, AtLeast0(left, top, right, bottom));
}

void CZtTinyList::SetCursorColor(Colour text, Colour ground)
{
    Set(&ZtListLook::cursorText, text);
    Set(&ZtListLook::cursor, ground);
}

bool CZtTinyList::SetFont(const Font& font)
{
    if (font.points < 1)
        return false;
    Set(&ZtListLook::font, font);
    return true;
}

int CZtTinyList::GetLineHeight() const
{
    return m_look.lineHeight > 0 ? m_look.lineHeight
                                 : m_look.margins.top + m_look.margins.bottom + m_look.font.Pixels() + 2;
}

Size CZtTinyList::BestfitSize() const
{
    int width = m_width;
    if (width == 0) {
        for (const Item& item : m_items)
            width = std::max(width, MeasureText(item.text, m_look.font).width);
        width +=
            m_look.padding.left + m_look.padding.right + 2 * m_look.border + m_look.margins.left + m_look.margins.right;
    }
    return {width, GetLineHeight() * GetItemCount() + m_look.margins.top + m_look.margins.bottom + 2 * m_look.border};
}

void CZtTinyList::Fit()
{
    if (Exists() && BestfitSize() != Place().Extent())
        Resize(BestfitSize());
}

Rect CZtTinyList::LinePlace(int item) const
{
    if (!Has(item))
        return {};
    const Rect lines = m_look.margins.In(Inside().Shrunk(m_look.border));
    return Rect::At(lines.left, lines.top + item * GetLineHeight(), lines.Width(), GetLineHeight());
}

void CZtTinyList::OnPaint(Canvas& canvas)
{
    canvas.Fill(Inside(), m_look.ground);
    canvas.Frame(Inside(), m_look.border, m_look.borderColour);
    for (int i = 0; i < GetItemCount(); ++i) {
        const Item& item = m_items[i];
        const Rect line = LinePlace(i);
        Colour text = item.active ? m_look.text : m_look.inactive;
        if (i == m_cursor && item.active) {
            canvas.Fill(line, m_look.cursor);
            text = m_look.cursorText;
        }
        const unsigned align = m_look.align & kAlignLines ? m_look.align : m_look.align | kAlignOneLine;
        canvas.Text(m_look.padding.In(line), item.text, m_look.font, text, align);
    }
}

void CZtTinyList::OnShow(bool shown)
{
    if (Parent())
        Parent()->Send(kListShown, shown);
}

bool CZtTinyList::OnKey(Key key, bool, bool)
{
    if (key == Key::Up || key == Key::Down) {
        const int step = key == Key::Up ? -1 : 1;
        int item = Has(m_cursor) ? m_cursor + step : step > 0 ? 0 : GetItemCount() - 1;
        while (Has(item) && !m_items[item].active)
            item += step;
        if (Has(item))
            SetCursorItem(item);
        return true;
    }
    if (key != Key::Enter && key != Key::Space)
        return false;
    ChooseCursorItem();
    return true;
}

bool CZtTinyList::OnPress(const Pointer&)
{
    return true;
}

void CZtTinyList::OnMove(const Pointer& p)
{
    for (int i = 0; i < GetItemCount(); ++i)
        if (LinePlace(i).Has(p.at))
            SetCursorItem(i);
}

void CZtTinyList::OnRelease(const Pointer& p)
{
    OnMove(p);
    if (LinePlace(m_cursor).Has(p.at))
        ChooseCursorItem();
}

void CZtTinyList::ChooseCursorItem()
{
    if (!GetActiveItem(m_cursor))
        return;
    m_lastClick = m_cursor;
    if (Parent())
        Parent()->Post(kCommandMessage, Number());
}

void CZtTinyList::OnHover(bool inside)
{
    if (!inside && m_look.hideCursor)
        SetCursorItem(-1);
}
