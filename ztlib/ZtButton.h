#pragma once

#include "ztlib/ZtControl.h"

// Faces: normal, pressed, hover, disabled; two to four of them. A click is sent to the parent, which may destroy
// the button while it handles it.
class CZtButton : public CZtControl
{
public:
    // False when it exists already or has no picture.
    bool Create(int number, Window* parent, int x, int y);
    bool Create(int number, Window* parent, int x, int y, const ZtLook& look);
    bool TakesFocus() const override { return m_look.tabStop; }

protected:
    void OnPaint(Canvas& canvas) override;
    void OnEnable(bool enabled) override;
    bool OnKey(Key key, bool ctrl, bool shift) override;
    bool OnPress(const Pointer& p) override;
    void OnMove(const Pointer& p) override;
    void OnRelease(const Pointer& p) override;
    void OnHover(bool inside) override;
    void OnCaptureLost() override;

    Point m_pointer; // place of the last move over it

private:
    int State() const; // 0 normal, 1 pressed, 2 hover, 3 disabled
    void Change(bool& flag, bool value);

    bool m_held = false; // pressed and not yet released, wherever the pointer is
    bool m_over = false;
};
