#pragma once

#include "platform/ui/Window.h"

// Two arrows beside an edit. Sends kTurned to the parent at a press, and again and again while it is held.
class SpinButton : public Window
{
public:
    static constexpr int kTurned = kUserMessage + 1; // a: its number, b: 1 up, -1 down

protected:
    void OnPaint(Canvas& canvas) override;
    void OnEnable(bool) override { Hold(0); }
    bool OnPress(const Pointer& p) override;
    void OnRelease(const Pointer&) override { Hold(0); }
    void OnCaptureLost() override { Hold(0); }
    void OnTimer(int id) override;

private:
    void Hold(int direction);

    int m_held = 0;
};
