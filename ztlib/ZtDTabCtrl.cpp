#include "ztlib/ZtDTabCtrl.h"

constexpr int kPrevious = 1, kNext = 2; // numbers of the arrows

bool CZtDTabCtrl::Create(int number, Window* parent, int x, int y, int gap, int picture, int previousArrow,
                         int nextArrow, int count, int active)
{
    if (Exists() || !m_arrows[0].SetImageList(previousArrow, 3) || !m_arrows[1].SetImageList(nextArrow, 3) ||
        !CZtTabCtrl::Create(number, parent, x, y, gap, picture, count, active))
        return false;
    if (!m_arrows[0].Create(kPrevious, this, 0, 0) || !m_arrows[1].Create(kNext, this, 0, 0)) {
        DestroyWindow();
        return false;
    }
    m_direction = 0;
    OnActivated();
    return true;
}

bool CZtDTabCtrl::Create(int number, Window* parent, Point place, int gap, const ZtLook& look, const Arrows& arrows,
                         int count, int active)
{
    SetLook(look);
    SetArrowOffset(arrows.offset.x, arrows.offset.y);
    return Create(number, parent, place.x, place.y, gap, look.picture, arrows.previous, arrows.next, count, active);
}

void CZtDTabCtrl::OnActivated()
{
    const Rect tab = TabPlace(GetActive());
    m_arrows[0].Move({tab.left + m_offset.x, tab.top + m_offset.y});
    m_arrows[1].Move({tab.right - m_offset.x - m_arrows[1].GetWidth(), tab.top + m_offset.y});
}

Param CZtDTabCtrl::OnMessage(int message, Param a, Param b)
{
    if (message != kCommandMessage)
        return CZtTabCtrl::OnMessage(message, a, b);
    m_direction = a == kPrevious ? -1 : a == kNext ? 1 : 0;
    if (m_direction == 0)
        return CZtTabCtrl::OnMessage(message, a, b);
    TellParent();
    return 0;
}
