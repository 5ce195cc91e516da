#pragma once

#include "platform/ui/Window.h"

// A page inside another window, or a pop-up without a caption that is moved by its ground.
//
//     void CMyWindow::OnCreate()              // makes the controls
//     {
//         SetBkImage(IDB_MY_BG);              // the window takes its size
//         m_ok.Create(1, this, 20, 60, kOkLook);
//     }
//     void CMyWindow::OnCommand(int number)   // hears of their clicks
//
// Keys: Tab leads through the controls and Space works the one that has the focus. Esc is the same as the desktop's
// wish to close a pop-up: both come to OnClose. Enter does nothing, unless SetEnterButton is called.
class CZtDialog : public Window
{
public:
    // Size 0: that of the picture. False when it exists already.
    bool Create(Window* parent, int x, int y, int width, int height, bool show = true);
    bool Create(Window* parent, int x, int y, bool show = true) { return Create(parent, x, y, 0, 0, show); }
    // Makes a pop-up of the next Create, centred on its owner; closing hides it. Topmost: it comes to the front at its
    // first showing. False when the window exists already.
    bool SetPopup(bool topmost = false);
    bool CreatePopup(Window* owner, int width = 0, int height = 0, bool show = true, bool topmost = false);
    // Creates a pop-up when there is none, otherwise hides the visible one and shows the hidden one.
    void Toggle(Window* owner, int width = 0, int height = 0);
    bool IsCreated() const { return Exists(); }
    // Enter presses this button, or another one that has the focus; the pop-up opens with the focus in its first field.
    // For dialogs of settings only, never for one that sends anything to a unit.
    void SetEnterButton(int number) { m_enterButton = number; }

    void SetBkColor(Colour colour);
    void SetBorder(int width, Colour colour);
    // At its own size; a created window takes this size. A negative place keeps the one before. False, and without
    // a picture, when there is none.
    bool SetBkImage(int picture, int x = -1, int y = -1);
    bool SetBkImage(const Picture& picture, int x = -1, int y = -1);
    int GetWidth() const { return m_picture.Extent().width; }
    int GetHeight() const { return m_picture.Extent().height; }

protected:
    virtual void OnCreate() {}
    virtual void OnCommand(int number); // a control of this number was clicked or has a new choice

    // Whoever overrides these calls them too.
    Param OnMessage(int message, Param a, Param b) override;
    void OnShow(bool shown) override;
    void OnPaint(Canvas& canvas) override;
    bool OnKey(Key key, bool ctrl, bool shift) override;
    bool OnPress(const Pointer& p) override;

private:
    Picture m_picture;
    Point m_corner;
    Colour m_ground = kFaceColour;
    int m_border = 0;
    Colour m_borderColour = kBlack;
    int m_enterButton = 0;
    bool m_popup = false;
    bool m_toFront = false;
};
