#include "ztlib/ZtDTabCtrl.h"

constexpr int kPrevious = 1, kNext = 2; // numbers of the arrows

bool CZtDTabCtrl::Create(int number, Window* parent, Point place, int gap, const ZtLook& look, const Arrows& arrows,
                         int count, int active)
{
    if (Exists() || !m_arrows[0].SetImageList(arrows.previous, 3) || !m_arrows[1].SetImageList(arrows.next, 3) ||
        !CZtTabCtrl::Create(number, parent, place, gap, look, count, active))
        return false;
    if (!m_arrows[0].Create(kPrevious, this, 0, 0) || !m_arrows[1].Create(kNext, this, 0, 0)) {
        DestroyWindow();
        return false;
    }
    m_direction = 0;
    m_offset = arrows.offset;
    OnActivated();
    return true;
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
