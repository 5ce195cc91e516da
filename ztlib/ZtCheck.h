#pragma once

#include "ztlib/ZtControl.h"

// Check box, or with a group the radio button of that group among its siblings. The caption stands to the right of
// the face; the left inset is the gap between them. Faces: unchecked, checked, hover, disabled; two to four of them.
// Every click changes the state and is then sent to the parent, which may destroy the box.
class CZtCheck : public CZtControl
{
public:
    // groupUncheck: a click on the checked radio button unchecks it.
    bool Create(int number, Window* parent, int x, int y, int group = 0, bool groupUncheck = false);
    bool Create(int number, Window* parent, int x, int y, const ZtLook& look, int group = 0, bool groupUncheck = false);

    bool GetCheck() const { return m_checked; }
    // Returns the state before. Clears the others of its group; a radio button is not unchecked by this, unless
    // groupUncheck is set.
    bool SetCheck(bool check);
    int GetGroupID() const { return m_group; }
    int SetGroupID(int group); // returns the one before, as does the next
    bool SetGroupUncheck(bool on);
    void SetBkColor(Colour colour); // seen around the face when the caption makes the box larger
    bool TakesFocus() const override { return true; }

protected:
    Size BestfitSize() const override;
    void OnPaint(Canvas& canvas) override;
    void OnEnable(bool enabled) override;
    bool OnKey(Key key, bool ctrl, bool shift) override;
    bool OnPress(const Pointer& p) override;
    void OnMove(const Pointer& p) override;
    void OnRelease(const Pointer& p) override;
    void OnHover(bool inside) override;
    void OnCaptureLost() override;

private:
    int m_group = 0;
    bool m_groupUncheck = false;
    bool m_checked = false;
    bool m_held = false;
    bool m_over = false;
};
