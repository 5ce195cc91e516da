#include "platform/ui/Window.h"

#include "platform/core/Clock.h"
#include "platform/ui/Hint.h"
#include "platform/ui/Native.h"

#include <QAbstractScrollArea>
#include <QApplication>
#include <QCloseEvent>
#include <QEventLoop>
#include <QHelpEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QPointer>
#include <QScreen>
#include <QTimer>
#include <QToolTip>
#include <QWheelEvent>
#include <QWidget>
#include <QWindow>

#include <cmath>

struct ModalRun {
    QEventLoop loop;
    int result = 0;
    bool ended = false;
};

// The toolkit's side of one window.
class Pane : public QWidget
{
public:
    Pane(Window::Native& native, QWidget* parent, Qt::WindowFlags flags) : QWidget(parent, flags), m_native(&native)
    {
        setMouseTracking(true);
        // We find the window under the pointer ourselves, so the toolkit need not search among thousands.
        if (!isWindow())
            setAttribute(Qt::WA_TransparentForMouseEvents);
    }
    ~Pane() override
    {
        if (m_native)
            m_native->pane = nullptr;
    }
    void Detach() { m_native = nullptr; }
    Window* GetWindow() const { return m_native ? &m_native->window : nullptr; }

    bool event(QEvent* e) override;

private:
    void Paint();
    void ShowHint(const QHelpEvent& e);
    void PressKey(const QKeyEvent& e);
    void MoveFocus(bool back);

    Window::Native* m_native; // null when the window has gone, but an event of it may still be under way
};

// ---- The pointer

namespace
{
struct PointerState {
    Window* capture = nullptr;
    bool asked = false; // by Capture, not only by answering a press
    Window* hover = nullptr;
    Window* dragged = nullptr; // a whole window follows the pointer
    Point dragFrom;            // place of the pointer inside it
    Point at;                  // on the screen
    bool left = false, ctrl = false, shift = false;
    int wheel = 0;              // what a touch pad has turned of the next step
    std::vector<Window*> lists; // open drop lists
} s_pointer;

void (*s_screenHook)() = nullptr;

// Gives the notices that only the layer may call.
struct Notices : Window {
    static bool Press(Window& w, const Pointer& p) { return (w.*(&Notices::OnPress))(p); }
    static void Release(Window& w, const Pointer& p) { (w.*(&Notices::OnRelease))(p); }
    static void Move(Window& w, const Pointer& p) { (w.*(&Notices::OnMove))(p); }
    static void Hover(Window& w, bool inside) { (w.*(&Notices::OnHover))(inside); }
    static void CaptureLost(Window& w) { (w.*(&Notices::OnCaptureLost))(); }
    static void Close(Window& w) { (w.*(&Notices::OnClose))(); }
    static void Paint(Window& w, Canvas& c) { (w.*(&Notices::OnPaint))(c); }
    static void Size(Window& w, ::Size s) { (w.*(&Notices::OnSize))(s); }
    static bool Key(Window& w, ::Key k, bool ctrl, bool shift) { return (w.*(&Notices::OnKey))(k, ctrl, shift); }
    static bool Wheel(Window& w, int steps) { return (w.*(&Notices::OnWheel))(steps); }
};

bool IsInside(const Window* w, const Window* tree)
{
    while (w && w != tree)
        w = w->GetNative()->kind == WindowKind::Child ? w->Parent() : nullptr;
    return w != nullptr;
}

// The topmost window at a place inside `w`.
Window* Below(Window& w, Point p)
{
    const Window::Native& native = *w.GetNative();
    for (auto child = native.children.rbegin(); child != native.children.rend(); ++child) {
        const Window::Native& c = *(*child)->GetNative();
        if (c.shown && c.place.Has(p)) {
            if (Window* const hit = Below(**child, {p.x - c.place.left, p.y - c.place.top}))
                return hit;
        }
    }
    return native.through ? nullptr : &w;
}

Pointer PointerIn(const Window& w)
{
    return {w.FromScreen(s_pointer.at), s_pointer.left, s_pointer.ctrl, s_pointer.shift};
}

void SetHover(Window* to)
{
    if (to && !to->GetNative()->Reachable())
        to = nullptr;
    if (to == s_pointer.hover)
        return;
    const ReceiverRef target = to ? to->Ref() : ReceiverRef();
    if (Window* const old = std::exchange(s_pointer.hover, nullptr))
        Notices::Hover(*old, false);
    if (to && target && to->Exists() && !s_pointer.hover) {
        s_pointer.hover = to;
        Notices::Hover(*to, true);
    }
}

void LoseCapture()
{
    s_pointer.asked = false;
    s_pointer.dragged = nullptr;
    if (Window* const old = std::exchange(s_pointer.capture, nullptr))
        Notices::CaptureLost(*old);
}

struct OpenList {
    Window* window;
    ReceiverRef ref;
    int showing;
};

std::vector<OpenList> OpenLists()
{
    std::vector<OpenList> lists;
    for (Window* const w : s_pointer.lists)
        lists.push_back({w, w->Ref(), w->GetNative()->showings});
    return lists;
}

// All but the pressed one and those that have been shown anew since.
void CloseLists(const std::vector<OpenList>& lists, const Window* pressed)
{
    for (const OpenList& list : lists) {
        if (list.ref && list.window->IsShown() && list.window->GetNative()->showings == list.showing &&
            list.window != pressed)
            Notices::Close(*list.window);
    }
}

// Called where a window and what it holds can no longer be reached.
void LeaveTree(const Window& tree)
{
    std::vector<OpenList> lists = OpenLists();
    std::erase_if(lists, [&](const OpenList& list) { return !IsInside(list.window->Parent(), &tree); });
    if (IsInside(s_pointer.capture, &tree))
        LoseCapture();
    if (IsInside(s_pointer.hover, &tree))
        SetHover(nullptr);
    if (s_pointer.dragged == &tree)
        s_pointer.dragged = nullptr;
    CloseLists(lists, nullptr);
}

void HandlePress(Window& top)
{
    // Who goes on with the mouse forgets the button that he has left with Tab: a later Space must not press it.
    if (const Window* const stop = top.FocusedStop(); stop && !stop->GetNative()->inner)
        top.Focus();
    const std::vector<OpenList> lists = OpenLists();
    const ReceiverRef topRef = top.Ref();
    if (s_pointer.capture)
        LoseCapture();
    s_pointer.left = true;
    if (topRef && top.Exists()) {
        Window* w = Below(top, top.FromScreen(s_pointer.at));
        SetHover(w);
        // What is disabled swallows the press, or the engineer would hit something that lies behind.
        while (w && w->Exists() && w->GetNative()->Reachable()) {
            const ReceiverRef ref = w->Ref();
            s_pointer.capture = w;
            s_pointer.asked = false;
            const bool answered = Notices::Press(*w, PointerIn(*w));
            if (!ref || !w->Exists() || answered)
                break;
            if (s_pointer.capture != w || s_pointer.asked)
                break;
            s_pointer.capture = nullptr;
            w = w->GetNative()->kind == WindowKind::Child ? w->Parent() : nullptr;
        }
    }
    CloseLists(lists, topRef ? &top : nullptr);
}

void HandleMove(Window& top)
{
    if (s_pointer.dragged) {
        const Point from = s_pointer.dragFrom, at = s_pointer.dragged->FromScreen(s_pointer.at);
        constexpr int kFingerShakes = 3;
        if (std::abs(at.x - from.x) + std::abs(at.y - from.y) <= kFingerShakes)
            return;
        // The desktop moves the window until the button is released. After a mere click it would wait for that forever.
        QWindow* const handle = s_pointer.dragged->GetNative()->pane->windowHandle();
        if (handle && handle->startSystemMove()) {
            s_pointer.left = false;
            s_pointer.dragged = nullptr;
        } else {
            s_pointer.dragged->Move({s_pointer.at.x - from.x, s_pointer.at.y - from.y});
        }
        return;
    }
    if (Window* const w = s_pointer.capture) {
        const ReceiverRef ref = w->Ref();
        SetHover(w->Inside().Has(w->FromScreen(s_pointer.at)) ? w : nullptr);
        if (ref && s_pointer.capture == w)
            Notices::Move(*w, PointerIn(*w));
        return;
    }
    const ReceiverRef topRef = top.Ref();
    SetHover(Below(top, top.FromScreen(s_pointer.at)));
    if (Window* const w = s_pointer.hover; w && topRef)
        Notices::Move(*w, PointerIn(*w));
}

void HandleRelease(Window& top)
{
    s_pointer.left = false;
    s_pointer.dragged = nullptr;
    const ReceiverRef topRef = top.Ref();
    if (Window* const w = s_pointer.capture) {
        const ReceiverRef ref = w->Ref();
        Notices::Release(*w, PointerIn(*w));
        if (ref && s_pointer.capture == w)
            s_pointer.capture = nullptr;
    }
    if (topRef && top.Exists() && !s_pointer.capture)
        SetHover(top.Inside().Has(top.FromScreen(s_pointer.at)) ? Below(top, top.FromScreen(s_pointer.at)) : nullptr);
}

// The place in `top` of an event that came to `receiver`. Not every desktop tells where it has put a window, so its
// corner is learnt here too: drop lists must open at it.
Point PlaceIn(Window& top, const QWidget& receiver, const QSinglePointEvent& e)
{
    const QPointF at = receiver.mapTo(receiver.window(), e.position());
    const QPoint corner = (e.globalPosition() - at).toPoint();
    top.GetNative()->seenAt = Point{corner.x(), corner.y()};
    return {int(std::floor(at.x())), int(std::floor(at.y()))};
}

void HandleMouse(Window& top, const QWidget& receiver, const QMouseEvent& e)
{
    s_pointer.at = top.ToScreen(PlaceIn(top, receiver, e));
    s_pointer.ctrl = e.modifiers() & Qt::ControlModifier;
    s_pointer.shift = e.modifiers() & Qt::ShiftModifier;
    switch (e.type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick: // a quick second click is a press like any other
        if (e.button() == Qt::LeftButton)
            HandlePress(top);
        break;
    case QEvent::MouseButtonRelease:
        if (e.button() == Qt::LeftButton)
            HandleRelease(top);
        break;
    default:
        // The desktop may have swallowed the release, as after moving a window.
        if (s_pointer.left && !(e.buttons() & Qt::LeftButton)) {
            s_pointer.left = false;
            LoseCapture();
        }
        HandleMove(top);
        break;
    }
}

void HandleWheel(Window& top, const QWidget& receiver, const QWheelEvent& e)
{
    s_pointer.wheel -= e.angleDelta().y();
    const int steps = s_pointer.wheel / QWheelEvent::DefaultDeltasPerStep;
    s_pointer.wheel %= QWheelEvent::DefaultDeltasPerStep;
    if (steps == 0 || !s_pointer.lists.empty()) // a list would stay behind
        return;
    for (Window* w = Below(top, PlaceIn(top, receiver, e)); w;
         w = w->GetNative()->kind == WindowKind::Child ? w->Parent() : nullptr) {
        if (w->GetNative()->Reachable() && Notices::Wheel(*w, steps))
            return;
    }
}

// Sees what comes from outside before anybody else. After a sleep of the computer it may come before the first step of
// our queue. Presses on parts of the toolkit close the drop lists too.
class OutsideWatcher : public QObject
{
public:
    bool eventFilter(QObject* object, QEvent* e) override
    {
        if (!IsPaused() && ((e->isInputEvent() && e->spontaneous()) || e->type() == QEvent::SockAct)) {
            const QPointer<QObject> ref(object);
            NoticeSleep();
            if (!ref)
                return true;
        }
        if (e->type() == QEvent::Quit) // the session ends; the toolkit would begin with the latest pop-up
            for (QWidget* const widget : QApplication::topLevelWidgets())
                if (auto* const pane = dynamic_cast<Pane*>(widget);
                    pane && pane->isVisible() && pane->GetWindow()->GetNative()->kind == WindowKind::Main)
                    return pane->close(), true;
        if (e->type() != QEvent::MouseButtonPress && e->type() != QEvent::NonClientAreaMouseButtonPress)
            return false;
        if (s_pointer.lists.empty() || !object->isWidgetType() || dynamic_cast<Pane*>(object))
            return false;
        QTimer::singleShot(0, this, [lists = OpenLists()] { CloseLists(lists, nullptr); });
        return false;
    }
};

constexpr std::pair<int, Key> kKeys[] = {
    {Qt::Key_Return, Key::Enter}, {Qt::Key_Enter, Key::Enter},   {Qt::Key_Escape, Key::Escape},
    {Qt::Key_Tab, Key::Tab},      {Qt::Key_Backtab, Key::Tab},   {Qt::Key_Space, Key::Space},
    {Qt::Key_Left, Key::Left},    {Qt::Key_Right, Key::Right},   {Qt::Key_Up, Key::Up},
    {Qt::Key_Down, Key::Down},    {Qt::Key_PageUp, Key::PageUp}, {Qt::Key_PageDown, Key::PageDown},
    {Qt::Key_Home, Key::Home},    {Qt::Key_End, Key::End},       {Qt::Key_Delete, Key::Delete},
};

Key KeyOf(int code)
{
    const auto* const found = std::ranges::find(kKeys, code, &std::pair<int, Key>::first);
    return found == std::end(kKeys) ? Key::Other : found->second;
}

Rect FromQRect(QRect r)
{
    return Rect::At(r.x(), r.y(), r.width(), r.height());
}
} // namespace

int CodeOf(Key key)
{
    const auto* const found = std::ranges::find(kKeys, key, &std::pair<int, Key>::second);
    return found == std::end(kKeys) ? Qt::Key_F1 : found->first;
}

void LosePointer()
{
    if (IsPaused()) {
        QTimer::singleShot(20, qApp, LosePointer);
        return;
    }
    LoseCapture();
    SetHover(nullptr);
    CloseLists(OpenLists(), nullptr);
}

void WatchDesktop()
{
    static OutsideWatcher watcher;
    qApp->installEventFilter(&watcher);
    QObject::connect(qApp, &QGuiApplication::focusWindowChanged, qApp, [](QWindow* window) {
        if (!window)
            LosePointer();
    });
    auto changed = [] {
        ForgetPictures();
        if (s_screenHook)
            s_screenHook();
    };
    auto watch = [changed](QScreen* screen) {
        if (screen) {
            QObject::connect(screen, &QScreen::geometryChanged, qApp, changed);
            QObject::connect(screen, &QScreen::availableGeometryChanged, qApp, changed);
            QObject::connect(screen, &QScreen::logicalDotsPerInchChanged, qApp, changed);
        }
    };
    for (QScreen* const screen : QGuiApplication::screens())
        watch(screen);
    QObject::connect(qApp, &QGuiApplication::screenAdded, qApp, watch);
    QObject::connect(qApp, &QGuiApplication::primaryScreenChanged, qApp, changed);
}

// ---- The toolkit's side

bool Pane::event(QEvent* e)
{
    if (!m_native) {
        // Nothing that was meant for a window that has gone may reach its parent.
        if (!e->isInputEvent())
            return QWidget::event(e);
        e->accept();
        return true;
    }
    Window& window = m_native->window;
    switch (e->type()) {
    case QEvent::Paint:
        Paint();
        return true;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove:
        HandleMouse(*m_native->Top(), *this, static_cast<const QMouseEvent&>(*e));
        e->accept();
        return true;
    case QEvent::ToolTip:
        ShowHint(static_cast<const QHelpEvent&>(*e));
        return true;
    case QEvent::Wheel:
        HandleWheel(*m_native->Top(), *this, static_cast<const QWheelEvent&>(*e));
        e->accept();
        return true;
    case QEvent::Leave:
        if (!s_pointer.capture && s_pointer.hover && IsInside(s_pointer.hover, &window))
            SetHover(nullptr);
        return true;
    case QEvent::KeyPress:
        PressKey(static_cast<const QKeyEvent&>(*e));
        e->accept(); // the parents have been asked
        return true;
    case QEvent::FocusIn:
    case QEvent::FocusOut: // the toolkit would paint every window anew
        if (window.TakesFocus())
            window.Invalidate();
        return true;
    case QEvent::Close:
        e->ignore();
        Notices::Close(window);
        return true;
    case QEvent::Move:
        m_native->seenAt.reset();
        return QWidget::event(e);
    case QEvent::Resize:
        if (isWindow())
            m_native->Resized({width(), height()});
        if (m_native && m_native->inner)
            m_native->inner->resize(size());
        return true;
    default:
        return QWidget::event(e);
    }
}

void Pane::Paint()
{
    m_native->invalid = 0;
    QPainter painter(this);
    Canvas::Native native{&painter, devicePixelRatioF()};
    Canvas canvas(native);
    Window& window = m_native->window;
    Notices::Paint(window, canvas);
    if (hasFocus() && window.TakesFocus()) { // in two colours, to be seen on every ground
        canvas.Frame(window.Inside(), 1, kHighlightColour);
        canvas.Frame(window.Inside().Shrunk(1), 1, kWhite);
    }
}

// The panes inside this one hear nothing of the pointer.
void Pane::ShowHint(const QHelpEvent& e)
{
    Window& top = *m_native->Top();
    const QPoint at = mapTo(window(), e.pos());
    const Window* const w = s_pointer.lists.empty() ? Below(top, {at.x(), at.y()}) : nullptr;
    QWidget* const pane = w ? w->GetNative()->pane : nullptr;
    QToolTip::showText(e.globalPos(), pane ? pane->toolTip() : QString(), pane);
}

void Pane::PressKey(const QKeyEvent& e)
{
    const Key key = KeyOf(e.key());
    const bool ctrl = e.modifiers() & Qt::ControlModifier, shift = e.modifiers() & Qt::ShiftModifier;
    // A key that is held presses once, and does not answer the window that comes next.
    if (e.isAutoRepeat() && (key == Key::Enter || key == Key::Space || key == Key::Escape))
        return;
    if (!s_pointer.lists.empty()) { // an open list has the keys, though never the focus
        if (key != Key::Escape && key != Key::Tab) {
            Notices::Key(*s_pointer.lists.back(), key, ctrl, shift);
            return;
        }
        CloseLists(OpenLists(), nullptr);
        if (key == Key::Escape || !m_native)
            return;
    }
    for (Window* w = &m_native->window; w;) {
        const ReceiverRef ref = w->Ref();
        if (!w->GetNative()->Reachable() || Notices::Key(*w, key, ctrl, shift) || !ref || !w->Exists())
            return;
        w = w->GetNative()->kind == WindowKind::Child ? w->Parent() : nullptr;
    }
    if (key == Key::Tab && m_native)
        m_native->Top()->GetNative()->pane->MoveFocus(shift);
}

void Pane::MoveFocus(bool back)
{
    std::vector<Window*> stops = m_native->window.TabStops();
    if (stops.empty()) { // parts of the toolkit, or nothing
        focusNextPrevChild(!back);
        return;
    }
    if (back)
        std::ranges::reverse(stops);
    auto next = std::ranges::find(stops, m_native->window.FocusedStop());
    if (next == stops.end() || ++next == stops.end())
        next = stops.begin();
    const Window::Native& to = *(*next)->GetNative();
    (to.inner ? to.inner : to.pane)->setFocus(Qt::TabFocusReason); // selects the text of a field
}

void SetHint(const Window& window, std::string_view text)
{
    if (QWidget* const pane = window.GetNative()->pane)
        pane->setToolTip(ToQt(text));
}

std::string ShownHint()
{
    return FromQt(QToolTip::text());
}

QWidget* WidgetOf(const Window& window)
{
    return window.GetNative()->pane;
}

namespace
{
// Hears for a window what the toolkit's part in it is told.
class PartWatcher : public QObject
{
public:
    PartWatcher(Window& window, QObject* parent) : QObject(parent), m_window(&window), m_ref(window.Ref()) {}

    bool eventFilter(QObject* part, QEvent* e) override
    {
        if (!m_ref || !m_window->Exists())
            return false;
        switch (e->type()) {
        case QEvent::Leave:
            if (s_pointer.hover == m_window)
                SetHover(nullptr);
            return false;
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseMove:
            return Covered(static_cast<const QWidget&>(*part), static_cast<const QMouseEvent&>(*e));
        default:
            return false;
        }
    }

private:
    // One of our windows may lie over the part: then the pointer is its.
    bool Covered(const QWidget& part, const QMouseEvent& e)
    {
        Window& top = *m_window->GetNative()->Top();
        const bool free = e.type() == QEvent::MouseMove && e.buttons() == Qt::NoButton;
        if (free || e.type() == QEvent::MouseButtonPress || e.type() == QEvent::MouseButtonDblClick) {
            Window* const hit = Below(top, PlaceIn(top, part, e));
            m_covered = hit != m_window;
            if (!m_covered) {
                SetHover(m_window);
                if (!free)
                    m_window->Focus();
            }
        }
        if (m_covered)
            HandleMouse(top, part, e);
        return m_covered;
    }

    Window* m_window;
    ReceiverRef m_ref;
    bool m_covered = false;
};
} // namespace

void LetToolkitIn(const Window& window)
{
    for (const Window* w = &window; w && w->GetNative()->kind == WindowKind::Child; w = w->Parent())
        w->GetNative()->pane->setAttribute(Qt::WA_TransparentForMouseEvents, false);
}

void SetInner(Window& window, QWidget* inner)
{
    Window::Native& native = *window.GetNative();
    LetToolkitIn(window);
    native.inner = inner;
    inner->setGeometry(0, 0, native.place.Width(), native.place.Height());
    inner->setMouseTracking(true);
    // A text changes only where the engineer has pressed, never by the focus wandering on.
    inner->setFocusPolicy(Qt::NoFocus);
    auto* const watcher = new PartWatcher(window, inner);
    inner->installEventFilter(watcher);
    if (auto* const area = qobject_cast<QAbstractScrollArea*>(inner)) {
        area->viewport()->setMouseTracking(true);
        area->viewport()->installEventFilter(watcher);
    }
    inner->show();
}

Window* Window::Native::Top() const
{
    const Native* n = this;
    while (n->kind == WindowKind::Child && n->parent)
        n = n->parent->GetNative();
    return &n->window;
}

bool Window::Native::Reachable() const
{
    for (const Native* n = this; n; n = n->kind == WindowKind::Child && n->parent ? n->parent->GetNative() : nullptr) {
        if (!n->enabled || !n->shown || !n->pane)
            return false;
    }
    return true;
}

void Window::Native::SetGeometry()
{
    if (kind == WindowKind::Child) {
        pane->setGeometry(ToQRect(place));
        if (inner)
            inner->resize(place.Width(), place.Height());
        return;
    }
    seenAt.reset();
    // No desktop may stretch a window that is laid out for one size.
    pane->setFixedSize(std::max(place.Width(), 1), std::max(place.Height(), 1));
    pane->setGeometry(ToQRect(place));
}

// The desktop has given the window another size.
void Window::Native::Resized(Size size)
{
    if (size == place.Extent() || place.Empty())
        return;
    place = Rect::At(place.Corner(), size);
    Notices::Size(window, size);
}

void Window::Native::Remove(bool withParent)
{
    for (std::vector<Window*>* const held : {&owned, &children}) {
        while (!held->empty()) {
            Native& one = *held->back()->m_native;
            if (!std::exchange(one.destroying, true)) {
                const ReceiverRef ref = one.window.Ref();
                one.window.OnDestroy();
                if (!ref || !one.pane)
                    continue;
            }
            one.Remove(held == &children);
        }
    }
    LeaveTree(window);
    std::erase(s_pointer.lists, &window);
    if (parent) {
        std::erase(parent->m_native->children, &window);
        std::erase(parent->m_native->owned, &window);
        parent = nullptr;
    }
    if (modal) {
        modal->ended = true;
        modal->loop.exit();
        modal = nullptr;
    }
    if (pane) {
        // An event of this very window may be under way: the toolkit's side goes when it has returned.
        pane->Detach();
        if (!withParent) {
            pane->hide();
            pane->deleteLater();
        }
        pane = nullptr;
    }
    window.DropAll();
    inner = nullptr;
    seenAt.reset();
    tabOrder.clear();
    shown = placed = destroying = false;
    enabled = true;
    through = false;
}

// ---- Window

Window::Window() : m_native(std::make_unique<Native>(*this)) {}

Window::~Window()
{
    if (Exists())
        m_native->Remove(false);
}

bool Window::CreateWindow(WindowKind kind, Window* parent, Rect place, int number, bool shown)
{
    if (Exists() || (parent ? !parent->Exists() : kind == WindowKind::Child))
        return false;
    Native& n = *m_native;
    Qt::WindowFlags flags;
    switch (kind) {
    case WindowKind::Child:
        flags = Qt::Widget;
        break;
    case WindowKind::Main:
        flags = Qt::Window | Qt::FramelessWindowHint;
        break;
    case WindowKind::PopUp: // a dialog stays above its owner
        flags = (parent ? Qt::Dialog : Qt::Window) | Qt::FramelessWindowHint;
        break;
    case WindowKind::Dialog:
        flags = Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint;
        break;
    case WindowKind::DropList:
        flags = Qt::Tool | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus | Qt::X11BypassWindowManagerHint;
        break;
    }
    QWidget* holder = nullptr;
    if (parent)
        holder = kind == WindowKind::Child ? parent->m_native->pane : parent->m_native->pane->window();
    n.pane = new Pane(n, holder, flags);
    n.kind = kind;
    n.parent = parent;
    n.number = number;
    n.place = place;
    n.shown = false;
    n.placed = kind == WindowKind::Main || kind == WindowKind::DropList || place.Corner() != Point();
    if (kind == WindowKind::DropList)
        n.pane->setAttribute(Qt::WA_ShowWithoutActivating);
    n.pane->hide(); // the toolkit would show it together with its parent
    if (!n.enabled)
        n.pane->setEnabled(false);
    if (parent)
        (kind == WindowKind::Child ? parent->m_native->children : parent->m_native->owned).push_back(this);
    n.SetGeometry();
    const ReceiverRef ref = Ref();
    if (place.Extent() != Size())
        OnSize(place.Extent());
    if (shown && ref && Exists())
        Show();
    return ref && Exists();
}

void Window::DestroyWindow()
{
    if (!Exists() || std::exchange(m_native->destroying, true))
        return;
    const ReceiverRef ref = Ref();
    LeaveTree(*this);
    if (ref)
        OnDestroy();
    if (ref && Exists())
        m_native->Remove(false);
}

bool Window::Exists() const
{
    return m_native->pane != nullptr;
}
Window* Window::Parent() const
{
    return m_native->parent;
}
int Window::Number() const
{
    return m_native->number;
}

Window* Window::Child(int number) const
{
    for (Window* const child : m_native->children) {
        if (child->m_native->number == number)
            return child;
    }
    return nullptr;
}

std::vector<Window*> Window::Children() const
{
    return m_native->children;
}

void Window::Show(bool shown)
{
    Native& n = *m_native;
    if (!Exists() || n.shown == shown)
        return;
    n.shown = shown;
    n.showings += shown;
    if (n.kind != WindowKind::Child && shown && !n.placed)
        CentreOn(n.parent);
    if (n.kind == WindowKind::DropList) {
        std::erase(s_pointer.lists, this);
        if (shown)
            s_pointer.lists.push_back(this);
    }
    const ReceiverRef ref = Ref();
    if (!shown)
        LeaveTree(*this);
    if (!ref || !Exists())
        return;
    if (shown && n.pane->isMinimized()) // it was closed so, and would take its owner along
        n.pane->setWindowState(n.pane->windowState() & ~Qt::WindowMinimized);
    n.pane->setVisible(shown);
    if (shown && n.kind != WindowKind::Child) {
        n.pane->raise();
        if (n.kind != WindowKind::DropList)
            n.pane->activateWindow();
    }
    OnShow(shown);
}

bool Window::IsShown() const
{
    return m_native->shown;
}

bool Window::IsVisible() const
{
    const Native* n = m_native.get();
    for (; n->kind == WindowKind::Child; n = n->parent->m_native.get()) {
        if (!n->shown || !n->parent)
            return false;
    }
    return n->shown && !n->pane->isMinimized();
}

void Window::Enable(bool enabled)
{
    Native& n = *m_native;
    if (n.enabled == enabled)
        return;
    n.enabled = enabled;
    if (!Exists())
        return;
    const ReceiverRef ref = Ref();
    if (!enabled)
        LeaveTree(*this);
    if (!ref || !Exists())
        return;
    n.pane->setEnabled(enabled);
    OnEnable(enabled);
}

bool Window::IsEnabled() const
{
    return m_native->enabled;
}

Rect Window::Place() const
{
    const Native& n = *m_native;
    if (!n.pane || n.kind == WindowKind::Child)
        return n.place;
    // The desktop moves windows too.
    return Rect::At(n.seenAt.value_or(FromQRect(n.pane->geometry()).Corner()), n.place.Extent());
}

Rect Window::ScreenPlace() const
{
    return Rect::At(ToScreen({0, 0}), Place().Extent());
}

void Window::SetPlace(Rect place)
{
    Native& n = *m_native;
    const Rect old = Place();
    n.placed = true;
    if (place == old)
        return;
    n.place = place;
    if (!Exists())
        return;
    n.SetGeometry();
    if (place.Extent() != old.Extent())
        OnSize(place.Extent());
}

void Window::Move(Point corner)
{
    SetPlace(Rect::At(corner, m_native->place.Extent()));
}

void Window::Resize(Size size)
{
    const bool placed = m_native->placed;
    SetPlace(Rect::At(Place().Corner(), size));
    m_native->placed = placed;
}

void Window::CentreOn(const Window* other)
{
    const Rect screen = Rect::At({0, 0}, ScreenSize());
    const Rect on = other && other->Exists() ? other->m_native->Top()->ScreenPlace() : screen;
    const Size size = Place().Extent();
    const Point corner = {on.left + (on.Width() - size.width) / 2, on.top + (on.Height() - size.height) / 2};
    Move({std::max(corner.x, 0), std::max(corner.y, 0)});
}

Point Window::ToScreen(Point p) const
{
    for (const Window* w = this; w; w = w->m_native->kind == WindowKind::Child ? w->m_native->parent : nullptr) {
        const Point corner = w->Place().Corner();
        p = {p.x + corner.x, p.y + corner.y};
    }
    return p;
}

Point Window::FromScreen(Point p) const
{
    const Point corner = ToScreen({0, 0});
    return {p.x - corner.x, p.y - corner.y};
}

void Window::ToFront()
{
    Native& n = *m_native;
    if (!Exists())
        return;
    n.pane->raise();
    if (n.kind == WindowKind::Child) {
        std::vector<Window*>& siblings = n.parent->m_native->children;
        std::erase(siblings, this);
        siblings.push_back(this);
    } else if (n.kind != WindowKind::DropList) {
        if (n.pane->isMinimized())
            n.pane->showNormal();
        n.pane->activateWindow();
    }
}

void Window::Minimise()
{
    if (!Exists())
        return;
    Window& top = *m_native->Top();
    if (top.m_native->kind == WindowKind::PopUp && top.m_native->parent)
        top.Show(false); // the desktop would take the owner along
    else
        top.m_native->pane->showMinimized();
}

void Window::SetTitle(std::string_view title)
{
    if (Exists())
        m_native->pane->setWindowTitle(ToQt(title));
}

void Window::Invalidate()
{
    Invalidate(Inside());
}

void Window::Invalidate(Rect r)
{
    if (!Exists() || r.Empty() || !m_native->pane->isVisible())
        return;
    // The toolkit compares each piece with all windows around it: many pieces cost more than the whole.
    constexpr int kMany = 150;
    Native& top = *m_native->Top()->m_native;
    if (top.invalid > kMany)
        return;
    if (++top.invalid > kMany)
        top.pane->update();
    else
        m_native->pane->update(ToQRect(r));
}

void Window::UpdateNow()
{
    if (!Exists() || !IsVisible())
        return;
    QEvent request(QEvent::UpdateRequest);
    QCoreApplication::sendEvent(m_native->pane->window(), &request);
}

void Window::Capture()
{
    if (s_pointer.capture != this)
        LoseCapture();
    s_pointer.capture = this;
    s_pointer.asked = true;
}

void Window::Release()
{
    if (s_pointer.capture == this)
        s_pointer.capture = nullptr;
    s_pointer.asked = false;
}

bool Window::HasCapture() const
{
    return s_pointer.capture == this;
}

void Window::Focus()
{
    if (Exists())
        (m_native->inner ? m_native->inner : m_native->pane)->setFocus(Qt::OtherFocusReason);
}

bool Window::HasFocus() const
{
    return Exists() && (m_native->inner ? m_native->inner : m_native->pane)->hasFocus();
}

std::vector<Window*> Window::TabStops() const
{
    std::vector<Window*> children = m_native->children;
    std::erase_if(children, [](const Window* w) { return !w->IsShown() || !w->IsEnabled() || w->Place().Empty(); });
    std::vector<std::vector<Window*>> stopsOf; // of each child that has some, with the child in front
    for (Window* const child : children) {
        std::vector<Window*> stops = child->TakesFocus() ? std::vector{child} : child->TabStops();
        if (stops.empty())
            continue;
        stops.insert(stops.begin(), child);
        stopsOf.push_back(std::move(stops));
    }
    // Controls of one line differ in height, so their upper edges do too.
    constexpr int kSameLine = 10;
    const auto top = [](const std::vector<Window*>& stops) { return stops.front()->Place().top; };
    std::ranges::stable_sort(stopsOf, {}, top);
    for (auto line = stopsOf.begin(); line != stopsOf.end();) {
        const auto end =
            std::find_if(line, stopsOf.end(), [&](const auto& s) { return top(s) >= top(*line) + kSameLine; });
        std::ranges::stable_sort(line, end, {}, [](const auto& stops) { return stops.front()->Place().left; });
        line = end;
    }
    const std::vector<int>& order = m_native->tabOrder;
    std::ranges::stable_sort(stopsOf, {}, [&](const auto& s) { return std::ranges::find(order, s.front()->Number()); });
    std::vector<Window*> all;
    for (const std::vector<Window*>& stops : stopsOf)
        all.insert(all.end(), stops.begin() + 1, stops.end());
    return all;
}

void Window::SetTabOrder(std::vector<int> numbers)
{
    m_native->tabOrder = std::move(numbers);
}

Window* Window::FocusedStop() const
{
    for (QWidget* w = Exists() ? m_native->pane->window()->focusWidget() : nullptr; w; w = w->parentWidget()) {
        if (const auto* const pane = dynamic_cast<Pane*>(w)) {
            Window* const stop = pane->GetWindow();
            return stop && stop->TakesFocus() && stop->m_native->Reachable() && IsInside(stop, this) ? stop : nullptr;
        }
    }
    return nullptr;
}

void Window::LetPointerThrough(bool through)
{
    m_native->through = through;
}

void Window::DragTopWindow()
{
    if (!Exists() || !s_pointer.left)
        return;
    Window& top = *m_native->Top();
    s_pointer.capture = nullptr;
    s_pointer.asked = false;
    s_pointer.dragged = &top;
    s_pointer.dragFrom = top.FromScreen(s_pointer.at);
}

int Window::RunModal()
{
    Native& n = *m_native;
    if (!Exists() || n.modal || n.kind == WindowKind::Child)
        return 0;
    LosePointer();
    const ReceiverRef ref = Ref();
    ModalRun run;
    n.modal = &run;
    // The toolkit reads this at the moment of showing.
    n.pane->hide();
    n.pane->setWindowModality(Qt::ApplicationModal);
    if (n.shown)
        n.pane->show();
    else
        Show();
    if (!run.ended) {
        WakePump();
        run.loop.exec();
    }
    if (!ref)
        return run.result;
    if (n.modal == &run) { // else the window has gone meanwhile
        n.modal = nullptr;
        Show(false);
        if (ref && n.pane)
            n.pane->setWindowModality(Qt::NonModal); // only after hiding, or the toolkit keeps the others blocked
    }
    return run.result;
}

void Window::EndModal(int result)
{
    if (ModalRun* const run = m_native->modal; run && !run->ended) {
        run->result = result;
        run->ended = true;
        run->loop.exit();
    }
}

bool Window::IsModal() const
{
    return m_native->modal != nullptr;
}

Picture Window::Snapshot()
{
    if (!Exists())
        return {};
    // With its parents, whose ground shows through.
    const Window& from = IsVisible() ? *m_native->Top() : *this;
    const Point at = &from == this ? Point() : from.FromScreen(ToScreen({0, 0}));
    const Size size = Place().Extent();
    Picture picture(size, m_native->pane->devicePixelRatioF());
    if (!picture)
        return {};
    QImage image = PictureAccess::Image(picture);
    image.fill(QColor::fromRgb(kFaceColour));
    {
        QPainter painter(&image);
        from.m_native->pane->render(&painter, QPoint(), QRegion(at.x, at.y, size.width, size.height));
    }
    return PictureAccess::Make(image);
}

void Window::OnPaint(Canvas&) {}
void Window::OnSize(Size) {}
void Window::OnShow(bool) {}
void Window::OnEnable(bool) {}
void Window::OnDestroy() {}

void Window::OnClose()
{
    EndModal(0);
    Show(false);
}

bool Window::OnPress(const Pointer&)
{
    return false;
}
void Window::OnRelease(const Pointer&) {}
void Window::OnMove(const Pointer&) {}
void Window::OnHover(bool) {}
void Window::OnCaptureLost() {}
bool Window::OnKey(Key, bool, bool)
{
    return false;
}

bool Window::OnWheel(int)
{
    return false;
}

Param Window::OnMessage(int message, Param, Param)
{
    if (message == kCloseMessage && Exists())
        OnClose();
    else if (message == kMinimiseMessage)
        Minimise();
    return 0;
}

Size ScreenSize()
{
    const QScreen* const screen = QGuiApplication::primaryScreen();
    return screen ? Size{screen->availableSize().width(), screen->availableSize().height()} : Size{1024, 768};
}

Window* ActiveModal()
{
    const auto* const pane = dynamic_cast<Pane*>(QApplication::activeModalWidget());
    return pane ? pane->GetWindow() : nullptr;
}

void SetScreenHook(void (*hook)())
{
    s_screenHook = hook;
}
