#pragma once

#include "platform/ui/Window.h"

// The picture: above the track, `trackHeight` rows; below it the thumb, and right of that the bar of the gauge.
struct ZtSliderLook {
    int picture = 0;
    int trackHeight = 0;
    int thumbWidth = 0;
    int trackStart = 0; // left edge of the thumb at the lowest position
    int thumbTop = 0;
    int trackLength = 0; // from there to the left edge of the thumb at the highest position
    bool gauge = false;
};

// A thumb on a track, with a gauge as second mark. Each change by dragging is sent to the parent as kScrollMessage;
// the parent may refuse it by ResetPos before it returns.
class CZtSlider : public Window
{
public:
    bool Create(int number, Window* parent, int x, int y, const ZtSliderLook& look);
    bool IsCreated() const { return Exists(); }
    // Sent to the parent with b = 1 when the thumb is taken, b = 0 at every release. 0: none.
    void SetNotify(int message) { m_notify = message; }

    void SetRange(int a, int b);
    void SetPos(int position); // does nothing while the thumb is held
    void SetGaugePos(int position);
    void ResetPos(); // back to the position before the last change
    int GetPos() const { return m_position; }
    int GetMin() const { return m_min; }
    int GetMax() const { return m_max; }
    int GetGaugePos() const { return m_gauge; }
    bool IsHolding() const { return m_holding; }
    int GetWidth() const { return Place().Width(); }
    int GetHeight() const { return Place().Height(); }
    bool TakesFocus() const override { return true; }

protected:
    void OnPaint(Canvas& canvas) override;
    bool OnKey(Key key, bool ctrl, bool shift) override;
    bool OnPress(const Pointer& p) override;
    void OnMove(const Pointer& p) override;
    void OnRelease(const Pointer& p) override;
    void OnCaptureLost() override;

private:
    int PixelOf(int position) const; // from the start of the track
    void PlaceThumb(int x);
    void EndPress();

    ZtSliderLook m_look;
    Picture m_picture;
    int m_min = 0, m_max = 0;
    int m_position = 0, m_previous = 0, m_gauge = 0;
    int m_thumb = 0; // left edge
    int m_grabbedAt = 0;
    int m_notify = 0;
    bool m_pressed = false; // anywhere on the slider
    bool m_holding = false; // on the thumb
};
