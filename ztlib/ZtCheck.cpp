#include "ztlib/ZtCheck.h"

#include "ztlib/ZtDraw.h"

#include <utility>

bool CZtCheck::Create(int number, Window* parent, int x, int y, int group, bool groupUncheck)
{
    if (!CreateControl(number, parent, {x, y}))
        return false;
    m_group = group;
    m_groupUncheck = groupUncheck;
    return true;
}

bool CZtCheck::Create(int number, Window* parent, int x, int y, const ZtLook& look, int group, bool groupUncheck)
{
    if (Exists())
        return false;
    SetLook(look);
    return Create(number, parent, x, y, group, groupUncheck);
}

Size CZtCheck::BestfitSize() const
{
    const Size face = m_strip.Face();
    if (m_text.empty())
        return face;
    const Size text = ZtCalcText(m_text, CaptionAlign(), m_look.font);
    return {face.width + m_look.insets.left + text.width, std::max(face.height, text.height)};
}

bool CZtCheck::SetCheck(bool check)
{
    const bool before = m_checked;
    if (check == before || (!check && m_group != 0 && !m_groupUncheck))
        return before;
    m_checked = check;
    Invalidate();
    if (check && m_group != 0 && Parent())
        for (Window* sibling : Parent()->Children()) {
            auto* other = dynamic_cast<CZtCheck*>(sibling);
            if (other && other != this && other->m_group == m_group && other->m_checked) {
                other->m_checked = false;
                other->Invalidate();
            }
        }
    return before;
}

int CZtCheck::SetGroupID(int group)
{
    return std::exchange(m_group, group);
}

bool CZtCheck::SetGroupUncheck(bool on)
{
    return std::exchange(m_groupUncheck, on);
}

void CZtCheck::SetBkColor(Colour colour)
{
    if (Change(m_look.ground, colour))
        Invalidate();
}

void CZtCheck::OnPaint(Canvas& canvas)
{
    const Rect all = Rect::At({}, m_size);
    const Rect box = Rect::At({}, m_strip.Face());
    int face = m_checked;
    if (!IsEnabled())
        face = FaceFor(3, face);
    else if (m_over && !m_held)
        face = FaceFor(2, face);
    if (m_look.ground != kNoColour && all != box)
        canvas.FillAround(all, box, m_look.ground);
    DrawFace(canvas, face, {box.right, 0, all.right, all.bottom}, face);
}

void CZtCheck::OnEnable(bool)
{
    m_held = m_over = false;
    Invalidate();
}

bool CZtCheck::OnKey(Key key, bool, bool)
{
    if (key != Key::Space)
        return false;
    SetCheck(!m_checked);
    Parent()->Send(kCommandMessage, Number());
    return true;
}

bool CZtCheck::OnPress(const Pointer&)
{
    m_held = true;
    Capture();
    Invalidate();
    return true;
}

void CZtCheck::OnMove(const Pointer& p)
{
    OnHover(Inside().Has(p.at));
}

void CZtCheck::OnRelease(const Pointer& p)
{
    const bool clicked = m_held && Inside().Has(p.at);
    m_held = false;
    Release();
    Invalidate();
    if (!clicked)
        return;
    SetCheck(!m_checked);
    if (Parent())
        Parent()->Send(kCommandMessage, Number()); // last: the box may be gone afterwards
}

void CZtCheck::OnHover(bool inside)
{
    if (Change(m_over, inside))
        Invalidate();
}

void CZtCheck::OnCaptureLost()
{
    m_held = false;
    OnHover(false);
}
