#pragma once

// What the sources of this folder share. Nobody else includes it.

#include "platform/ui/Window.h"

#include <optional>

class QFont;
class QImage;
class QPainter;
class QRect;
class QString;
class QWidget;

struct Canvas::Native {
    QPainter* painter = nullptr;
    double scale = 1; // device pixels to a logical one
    int clips = 0;
};

struct PictureAccess {
    static const QImage& Image(const Picture& picture);
    static Picture Make(const QImage& image);
};

class Pane;
struct ModalRun;

struct Window::Native {
    explicit Native(Window& w) : window(w) {}
    Window& window;
    Pane* pane = nullptr;     // null while there is no window
    QWidget* inner = nullptr; // fills the window and takes the focus for it
    WindowKind kind = WindowKind::Child;
    Window* parent = nullptr;      // the owner, where it is no child
    std::vector<Window*> children; // from the lowest to the topmost
    std::vector<Window*> owned;    // windows of their own on the screen
    std::vector<int> tabOrder;
    int number = 0;
    Rect place;
    std::optional<Point> seenAt; // its corner on the screen, as the pointer has shown it since it last moved
    bool shown = false, enabled = true, through = false;
    bool placed = false; // false: centred at its first showing
    bool destroying = false;
    int showings = 0;
    int invalid = 0; // pieces since the last painting, for the whole window on the screen
    ModalRun* modal = nullptr;

    Window* Top() const;          // the window on the screen that holds this one
    bool Reachable() const;       // it and all its parents are enabled and shown
    void Remove(bool withParent); // takes the window away, without a notice
    void SetGeometry();
    void Resized(Size size);
};

QWidget* WidgetOf(const Window& window);
// Parts of the toolkit inside this window hear of the pointer.
void LetToolkitIn(const Window& window);
// Puts a part of the toolkit into a window: it follows the size of the window and takes the focus for it.
void SetInner(Window& window, QWidget* inner);

QRect ToQRect(Rect r);
QString ToQt(std::string_view text);
std::string FromQt(const QString& text);
const QFont& QtFont(const Font& font);
double ScreenScale(); // the highest of all screens
int CodeOf(Key key);  // of the toolkit

bool IsRunning();      // inside Application::Run, where no test comes
bool AwaitDesktop();   // a moment, for what StayAwake has sent; false: it hangs
void WakePump();       // before every nested loop: the handler that opens it may hold up the queue
bool IsPaused();       // the program waits; no notices now
void LosePointer();    // another window or program takes over: ends capture, hover and drop lists
void WatchDesktop();   // once the connection to the desktop stands
Window* ActiveModal(); // the dialog that has all input now
