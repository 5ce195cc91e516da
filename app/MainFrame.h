#pragma once

#include "platform/ui/Window.h"

#include <functional>

// The main window: without caption and frame, at most as large as its page. A narrower screen scrolls all of it;
// on a lower one the page is made lower, and is sent kScrollMessage with the place where its contents are to begin.
// It follows a new size of the screen, and keeps its place.
class CMainFrame : public Window
{
public:
    static constexpr Size kPage = {1276, 760};

    CMainFrame() : m_across(false), m_down(true) {}
    bool Create(); // hidden
    // The only child that scrolls. It must have been created in this window, with the size of the page.
    void SetPage(Window* page);

    std::function<void()> m_onClose; // every wish to end the program comes here

protected:
    void OnPaint(Canvas& canvas) override;
    void OnSize(Size size) override;
    bool OnWheel(int steps) override;
    void OnClose() override;
    void OnDestroy() override;
    Param OnMessage(int message, Param a, Param b) override;

private:
    // A plain bar at the edge. It tells its parent where the page is to begin.
    class Bar : public Window
    {
    public:
        explicit Bar(bool down) : m_down(down) {}
        void SetRange(int all, int seen); // `seen` of `all` are shown
        void Scroll(int position);
        int Position() const { return m_position; }

    protected:
        void OnPaint(Canvas& canvas) override;
        bool OnPress(const Pointer& p) override;
        void OnMove(const Pointer& p) override;

    private:
        int Along(Point p) const { return m_down ? p.y : p.x; }
        int Length() const { return m_down ? Inside().bottom : Inside().right; }
        Rect Thumb() const;

        bool m_down;
        int m_all = 1, m_seen = 1, m_position = 0;
        int m_grabbedAt = 0, m_grabbedPosition = 0;
    };

    void Arrange();

    Bar m_across, m_down;
    Window* m_page = nullptr;
};
