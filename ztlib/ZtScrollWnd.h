#pragma once

#include "platform/ui/Window.h"

// Lengths along a scroll bar, from its upper or left end.
struct ZtScrollSpans {
    int arrow = 0;     // each of the two
    int thumb = 0;     // place
    int thumbSize = 0; // 0: nothing to scroll, or no room
    int length = 0;
    bool CanScroll() const { return thumbSize > 0; }
};
ZtScrollSpans CalcScrollSpans(int length, int cell, int range, int page, int position);

// A painted scroll bar. The skin has 9 columns of 4 square cells: up, down, thumb, track, then the same for
// a level bar and the corner; normal, hover, pressed, disabled. Each wish to scroll is sent to the parent as
// kScrollMessage with the new position.
class CZtScrollWnd : public Window
{
public:
    // As wide as one cell. False when it exists already or the picture is missing.
    bool Create(int number, Window* parent, int x, int y, int length, int skin, bool level = false);
    void SetScroll(int range, int page, int position);
    int GetPos() const { return m_position; }
    int CellSize() const { return m_cell; }

protected:
    void OnPaint(Canvas& canvas) override;
    bool OnPress(const Pointer& p) override;
    void OnMove(const Pointer& p) override;
    void OnRelease(const Pointer& p) override;
    void OnHover(bool inside) override;
    void OnCaptureLost() override;
    void OnTimer(int id) override;

private:
    enum Part { kNone = -1, kUp, kDown, kPageUp, kPageDown, kThumb };
    ZtScrollSpans Spans() const;
    int Along(Point p) const { return m_level ? p.x : p.y; }
    Part PartAt(Point p) const;
    void Step();
    void Ask(int position);
    void EndPress();

    Picture m_skin;
    bool m_level = false;
    int m_cell = 0;
    int m_range = 0, m_page = 0, m_position = 0;
    Part m_pressed = kNone;
    Part m_hover = kNone;
    Point m_pointer;
    int m_grabbedAt = 0, m_grabbedPosition = 0;
};
