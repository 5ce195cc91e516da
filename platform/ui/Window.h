#pragma once

#include "platform/core/Receiver.h"
#include "platform/ui/Canvas.h"

#include <memory>
#include <vector>

// Messages that controls send or post to their parent (with their number) and windows to themselves.
constexpr int kCommandMessage = 1; // a: number of the control, b: 0
constexpr int kScrollMessage = 2;  // a: place, b: number of the slider
constexpr int kCloseMessage = 3;
constexpr int kMinimiseMessage = 4;

struct Pointer {
    Point at; // in the window that hears of it
    bool left = false, ctrl = false, shift = false;
};

enum class Key { Enter, Escape, Tab, Space, Left, Right, Up, Down, PageUp, PageDown, Home, End, Delete, Other };

enum class WindowKind {
    Child,
    Main,     // no frame and no caption, entry in the task bar
    PopUp,    // the same, over its owner; closing hides it
    Dialog,   // the desktop's own frame
    DropList, // frameless, never takes the focus; closes at a press elsewhere and when the program loses the focus
};

// One window on the screen, or a part of one. The object may live long before and after its window.
class Window : public Receiver
{
public:
    Window();
    ~Window() override;

    // False when it exists already or the parent does not. Children may have the size 0x0. Windows with an owner
    // and without a place of their own are centred on it at their first showing.
    bool CreateWindow(WindowKind kind, Window* parent, Rect place, int number = 0, bool shown = true);
    // Children first; afterwards it can be created again. Destroying inside one of its own handlers is safe.
    void DestroyWindow();
    bool Exists() const;

    Window* Parent() const;
    int Number() const;
    Window* Child(int number) const;       // null when there is none
    std::vector<Window*> Children() const; // from the lowest to the topmost

    void Show(bool shown = true);
    bool IsShown() const;   // its own state
    bool IsVisible() const; // with all its parents, and not minimised
    void Enable(bool enabled = true);
    bool IsEnabled() const; // its own state

    Rect Place() const; // inside the parent; on the screen for a window without one
    Rect Inside() const { return Rect::At(0, 0, Place().Width(), Place().Height()); }
    Rect ScreenPlace() const;
    void SetPlace(Rect place);
    void Move(Point corner);
    void Resize(Size size);
    void CentreOn(const Window* other);
    Point ToScreen(Point p) const;
    Point FromScreen(Point p) const;
    void ToFront();
    void Minimise(); // a pop-up is hidden
    void SetTitle(std::string_view title);

    void Invalidate();
    void Invalidate(Rect r);
    void UpdateNow(); // paints what is invalid at once

    void Capture(); // all pointer events come here until Release
    void Release();
    bool HasCapture() const;
    void Focus();
    bool HasFocus() const;
    // The Tab key stops here, and the window wears a ring while it has the focus.
    virtual bool TakesFocus() const { return false; }
    // The stops inside this window that can be used now: in reading order, or in that of SetTabOrder.
    std::vector<Window*> TabStops() const;
    void SetTabOrder(std::vector<int> numbers); // of children; those that are not named come last
    Window* FocusedStop() const;                // null when the focus is on none of them
    // Presses and moves go on to what lies below, as if this window were not there.
    void LetPointerThrough(bool through);
    // Asked for a move by the desktop: the whole pop-up or main window follows the pointer.
    void DragTopWindow();

    // Runs until EndModal, with messages and timers going on. Shows the window, keeps the others of the program
    // from input, and hides it again. Returns the result of EndModal, 0 when it was closed.
    int RunModal();
    void EndModal(int result);
    bool IsModal() const;

    // What the window shows now, with its children; also of a window that is covered or off-screen.
    Picture Snapshot();

protected:
    virtual void OnPaint(Canvas& canvas);
    virtual void OnSize(Size size);
    virtual void OnShow(bool shown); // on every real change of its own state, whether the parent is visible or not
    virtual void OnEnable(bool enabled);
    virtual void OnDestroy(); // its children still exist
    virtual void OnClose();   // wish of the desktop or of kCloseMessage; hides, and ends a modal run with 0

    // Pointer. False: the press goes on to the parent.
    virtual bool OnPress(const Pointer& p);
    virtual void OnRelease(const Pointer& p);
    virtual void OnMove(const Pointer& p);
    virtual void OnHover(bool inside);
    virtual void OnCaptureLost();
    virtual bool OnKey(Key key, bool ctrl, bool shift); // false: the parent is asked
    virtual bool OnWheel(int steps);                    // positive: down. False: the parent is asked

    Param OnMessage(int message, Param a, Param b) override; // kCloseMessage, kMinimiseMessage

public:
    struct Native; // for the layer itself
    Native* GetNative() const { return m_native.get(); }

private:
    friend struct Native;
    std::unique_ptr<Native> m_native;
};

Size ScreenSize(); // without the panels of the desktop
// Called when the size of the screen changes.
void SetScreenHook(void (*hook)());
