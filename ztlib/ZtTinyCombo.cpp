#include "ztlib/ZtTinyCombo.h"

constexpr int kListNumber = 1000;

bool CZtTinyCombo::Create(int number, Window* parent, int x, int y, int items, int listWidth, bool select)
{
    if (items < 1 || !CreateControl(number, parent, {x, y}))
        return false;
    m_select = select;
    m_selected = m_lastClick = -1;
    if (!m_list.Create(kListNumber, this, 0, 0, items, listWidth < 0 ? GetWidth() : listWidth, true)) {
        DestroyWindow();
        return false;
    }
    return true;
}

bool CZtTinyCombo::Create(int number, Window* parent, int x, int y, int items, int listWidth, bool select,
                          const ZtLook& look, const ZtListLook& listLook)
{
    if (Exists())
        return false;
    SetLook(look);
    SetListLook(listLook);
    return Create(number, parent, x, y, items, listWidth, select);
}

void CZtTinyCombo::SetListString(int item, std::string_view text)
{
    m_list.SetListString(item, text);
    if (m_select && item == m_selected)
        SetText(GetSelString());
}

bool CZtTinyCombo::SetTopIndex(int item)
{
    if (item < 0 || item >= GetItemCount())
        return false;
    m_selected = item;
    if (m_select)
        SetText(GetSelString());
    if (m_open)
        m_list.SetCursorItem(item);
    return true;
}

void CZtTinyCombo::SetDropList(bool open)
{
    if (!Exists() || open == m_open || (open && !IsEnabled()))
        return;
    if (open) {
        m_list.Move(ToScreen({0, m_strip.Face().height}));
        m_list.SetCursorItem(m_select ? m_selected : -1);
    }
    m_list.Show(open); // tells by kListShown
}

void CZtTinyCombo::OnPaint(Canvas& canvas)
{
    int face = m_open;
    if (!IsEnabled())
        face = FaceFor(3, face);
    else if (m_over)
        face = FaceFor(2, face);
    DrawFace(canvas, face, Rect::At({}, m_strip.Face()), face);
}

void CZtTinyCombo::OnEnable(bool enabled)
{
    m_over = false;
    if (!enabled)
        SetDropList(false);
    Invalidate();
}

void CZtTinyCombo::OnDestroy()
{
    m_open = m_over = false;
}

bool CZtTinyCombo::OnKey(Key key, bool, bool)
{
    if (key != Key::Space && key != Key::Down)
        return false;
    m_lastClick = -1;
    SetDropList(true);
    return true;
}

bool CZtTinyCombo::OnPress(const Pointer&)
{
    m_lastClick = -1;
    m_over = false; // shows the open face until the pointer moves again
    SetDropList(!m_open);
    return true;
}

void CZtTinyCombo::OnMove(const Pointer& p)
{
    const bool inside = Inside().Has(p.at); // a press that began here is followed to anywhere
    OnHover(inside && !p.left);
    if (!inside || !m_chain || m_open || !Parent())
        return;
    for (Window* sibling : Parent()->Children()) {
        auto* other = dynamic_cast<CZtTinyCombo*>(sibling);
        if (other && other->m_chain == m_chain && other->m_open) {
            other->SetDropList(false);
            SetDropList(true);
        }
    }
}

void CZtTinyCombo::OnHover(bool inside)
{
    if (Change(m_over, inside))
        Invalidate();
}

Param CZtTinyCombo::OnMessage(int message, Param a, Param b)
{
    if (message == CZtTinyList::kListShown) {
        m_open = a != 0;
        Invalidate();
        return 0;
    }
    if (message != kCommandMessage || a != kListNumber)
        return CZtControl::OnMessage(message, a, b);
    m_lastClick = m_selected = m_list.GetLastClickItem();
    if (m_select) {
        SetText(GetSelString());
        SetDropList(false);
    }
    if (Parent())
        Parent()->Post(kCommandMessage, Number());
    return 0;
}
