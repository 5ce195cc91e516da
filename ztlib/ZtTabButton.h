#pragma once

#include "ztlib/ZtControl.h"

// One tab of a row. Faces: active, inactive. The active one takes no clicks.
class CZtTabButton : public CZtControl
{
public:
    bool Create(int number, Window* parent, int x, int y);
    bool SetActive(bool active); // returns the state before
    bool GetActive() const { return m_active; }
    // The first also for a tab under the pointer.
    void SetTextColor(Colour active, Colour inactive);
    bool TakesFocus() const override { return true; }

protected:
    bool TakesFaces(int faces) const override { return faces == 2; }
    void OnPaint(Canvas& canvas) override;
    bool OnKey(Key key, bool ctrl, bool shift) override;
    bool OnPress(const Pointer& p) override;
    void OnRelease(const Pointer& p) override;
    void OnHover(bool inside) override;
    void OnCaptureLost() override { m_held = false; }

private:
    bool m_active = false;
    bool m_over = false;
    bool m_held = false;
};
