#pragma once

#include "ztlib/ZtButton.h"
#include "ztlib/ZtTabCtrl.h"

// A row of tabs whose active tab carries two arrows, to step through what its page shows.
// Clicks on the arrows are posted to the parent too.
class CZtDTabCtrl : public CZtTabCtrl
{
public:
    // Arrows: normal, pressed, hover.
    bool Create(int number, Window* parent, int x, int y, int gap, int picture, int previousArrow, int nextArrow,
                int count, int active = 0);
    // The same with a look for the tabs. The arrows stand at `offset` from the left or right and the upper edge of the
    // tab.
    struct Arrows {
        int previous = 0, next = 0;
        Point offset;
    };
    bool Create(int number, Window* parent, Point place, int gap, const ZtLook& look, const Arrows& arrows, int count,
                int active = 0);
    // Of the last click: -1 previous, 1 next, 0 on a tab.
    int GetDirection() const { return m_direction; }
    // For the next Create.
    void SetArrowOffset(int x, int y) { m_offset = {x, y}; }

protected:
    void OnActivated() override;
    Param OnMessage(int message, Param a, Param b) override;

private:
    CZtButton m_arrows[2];
    Point m_offset;
    int m_direction = 0;
};
