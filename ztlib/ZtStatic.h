#pragma once

#include "ztlib/ZtControl.h"

// A label, a value cell or a picture, also a moving one. Without EnableClick the pointer goes through it.
class CZtStatic : public CZtControl
{
public:
    CZtStatic() { m_look.ground = kFaceColour; }
    // A width or height below 1: the size of the picture.
    bool Create(int number, Window* parent, int x, int y, int width = 0, int height = 0);
    bool Create(int number, Window* parent, Rect place);
    bool Create(int number, Window* parent, Rect place, const ZtLook& look);

    void EnableClick(bool on = true); // a click is posted to the parent
    bool Fits() const;                // all of its text is seen
    void SetTextColor(Colour colour);
    void SetBkColor(Colour colour);
    void SetBorder(int width, Colour colour);

    // These begin with the first frame.
    bool SetBkImage(int picture) { return SetBkImageList(picture, 1); }
    bool SetBkImage(const Picture& picture);
    bool SetBkImageList(int picture, int frames);
    // Too high shows the first frame, a negative one the last. False without a picture.
    bool SetBkIndex(int frame);
    int GetBkIndex() const { return m_frame; }
    // Shows one frame after the other; 0 ms: stops. False without a window or a picture.
    bool SetAnimation(int ms);
    int GetAnimation() const { return m_period; }
    bool TakesFocus() const override { return m_clickable; }

protected:
    bool TakesFaces(int faces) const override { return faces >= 1; }
    void OnPaint(Canvas& canvas) override;
    void OnTimer(int id) override;
    bool OnKey(Key key, bool ctrl, bool shift) override;
    bool OnPress(const Pointer& p) override;
    void OnRelease(const Pointer& p) override;
    void OnCaptureLost() override { m_pressed = false; }
    void OnDestroy() override;

private:
    int m_frame = 0;
    int m_period = 0;
    bool m_clickable = false;
    bool m_pressed = false;
};
