#include "platform/ui/Probe.h"

#include "platform/core/File.h"
#include "platform/ui/Application.h"
#include "platform/ui/Native.h"

#include <QApplication>
#include <QFileDialog>
#include <QInputMethodEvent>
#include <QLineEdit>
#include <QPointer>
#include <QSslConfiguration>
#include <QTimer>
#include <QWheelEvent>
#include <QWidget>
#include <QWindow>

#include <cstdlib>
#include <utility>

// The doors that the toolkit keeps open for tests: events enter where those of the window system do.
Q_GUI_EXPORT void qt_handleMouseEvent(QWindow*, const QPointF&, const QPointF&, Qt::MouseButtons, Qt::MouseButton,
                                      QEvent::Type, Qt::KeyboardModifiers, int);
Q_GUI_EXPORT void qt_handleKeyEvent(QWindow*, QEvent::Type, int, Qt::KeyboardModifiers, const QString&, bool, ushort);

namespace
{
QPointer<QWindow> s_under; // the pointer is in it
bool s_left = false;
int s_time = 0;

Qt::KeyboardModifiers Modifiers(bool ctrl, bool shift)
{
    return (ctrl ? Qt::ControlModifier : Qt::NoModifier) | (shift ? Qt::ShiftModifier : Qt::NoModifier);
}

constexpr const char* kUntold = "untold"; // how far the desktop has moved a window without a word

// A place inside a window, as the desktop tells it: in the window on the screen, and on the screen.
std::pair<QPointF, QPointF> PlacesOf(const Window& window, Point at)
{
    const QWidget* const top = WidgetOf(window)->window();
    const QPoint inside = WidgetOf(window)->mapTo(top, QPoint(at.x, at.y));
    return {inside, inside + top->geometry().topLeft() + top->property(kUntold).toPoint()};
}

void Mouse(Window& window, Point at, QEvent::Type type, bool ctrl = false, bool shift = false)
{
    QWindow* const handle = window.Exists() ? WidgetOf(window)->window()->windowHandle() : nullptr;
    if (!handle || !window.IsVisible())
        return;
    if (s_under && s_under != handle && !s_left) {
        QEvent leave(QEvent::Leave);
        QCoreApplication::sendEvent(s_under, &leave);
    }
    s_under = handle;
    if (type == QEvent::MouseButtonPress)
        s_left = true;
    else if (type == QEvent::MouseButtonRelease)
        s_left = false;
    const auto [inside, global] = PlacesOf(window, at);
    const Qt::MouseButton button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    qt_handleMouseEvent(handle, inside, global, s_left ? Qt::LeftButton : Qt::NoButton, button, type,
                        Modifiers(ctrl, shift), s_time += 20);
    Application::Pump();
    if (!s_under)
        s_left = false; // the window went in the press; the hand lets go
}

// The window itself or the first edit field in it.
Window* Field(Window& window)
{
    if (window.GetNative()->inner)
        return &window;
    for (Window* const child : window.Children()) {
        if (Window* const field = Field(*child))
            return field;
    }
    return nullptr;
}

// The window gets the keys, unless the focus lies in it already.
QWindow* Focused(Window& window)
{
    if (!window.Exists())
        return nullptr;
    QWidget* const widget = WidgetOf(window);
    if (!widget->window()->isActiveWindow()) {
        widget->window()->activateWindow();
        Application::Pump();
    }
    const QWidget* const now = QApplication::focusWidget();
    if (!now || (now != widget && !widget->isAncestorOf(now))) {
        Window* const field = Field(window);
        (field ? *field : window).Focus();
        if (auto* const edit = field ? qobject_cast<QLineEdit*>(field->GetNative()->inner) : nullptr)
            edit->end(false);
    }
    return widget->window()->windowHandle();
}

void StrikeKey(QWindow* window, int key, Qt::KeyboardModifiers modifiers, const QString& text)
{
    const QPointer<QWindow> guard(window);
    qt_handleKeyEvent(window, QEvent::KeyPress, key, modifiers, text, false, 1);
    if (guard)
        qt_handleKeyEvent(window, QEvent::KeyRelease, key, modifiers, text, false, 1);
    Application::Pump();
}

} // namespace

namespace Probe
{
void Move(Window& window, Point at)
{
    Mouse(window, at, QEvent::MouseMove);
}

void Press(Window& window, Point at, bool ctrl, bool shift)
{
    Mouse(window, at, QEvent::MouseMove, ctrl, shift);
    Mouse(window, at, QEvent::MouseButtonPress, ctrl, shift);
}

void Release(Window& window, Point at)
{
    Mouse(window, at, QEvent::MouseButtonRelease);
}

void Click(Window& window, Point at)
{
    const ReceiverRef ref = window.Ref();
    Press(window, at);
    if (ref && window.IsVisible())
        Release(window, at);
    s_left = false;
}

void Click(Window& window)
{
    Click(window, {window.Place().Width() / 2, window.Place().Height() / 2});
}

void Drag(Window& window, Point from, Point to, bool ctrl, bool shift)
{
    Press(window, from, ctrl, shift);
    // Places on the screen: the window may follow the pointer.
    const Point corner = window.ToScreen({0, 0});
    auto at = [&](int part) {
        return window.FromScreen(
            {corner.x + from.x + (to.x - from.x) * part / 4, corner.y + from.y + (to.y - from.y) * part / 4});
    };
    for (int part = 1; part <= 4; ++part)
        Mouse(window, at(part), QEvent::MouseMove, ctrl, shift);
    Mouse(window, at(4), QEvent::MouseButtonRelease, ctrl, shift);
}

void Type(Window& window, std::string_view text)
{
    QWindow* const handle = Focused(window);
    for (const char32_t c : ToQt(text).toUcs4()) {
        const QString character = QString::fromUcs4(&c, 1);
        if (c < 0x80) {
            StrikeKey(handle, character.toUpper()[0].unicode(), Qt::NoModifier, character);
        } else if (QObject* const focus = QGuiApplication::focusObject()) {
            QInputMethodEvent event;
            event.setCommitString(character);
            QCoreApplication::sendEvent(focus, &event);
            Application::Pump();
        }
    }
}

void PressKey(Window& window, Key key, bool ctrl, bool shift)
{
    if (QWindow* const handle = Focused(window))
        StrikeKey(handle, CodeOf(key), Modifiers(ctrl, shift), key == Key::Space ? " " : "");
}

void Wheel(Window& window, Point at, int steps)
{
    if (!window.IsVisible())
        return;
    QWidget* const top = WidgetOf(window)->window();
    const auto [inside, global] = PlacesOf(window, at);
    QWheelEvent turn(inside, global, {}, {0, -steps * QWheelEvent::DefaultDeltasPerStep}, Qt::NoButton, Qt::NoModifier,
                     Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(top, &turn);
    Application::Pump();
}

void MoveUntold(Window& window, Point by)
{
    WidgetOf(window)->window()->setProperty(kUntold, QPoint(by.x, by.y));
}

void LeaveProgram()
{
    emit qGuiApp->focusWindowChanged(nullptr);
    Application::Pump();
}

Window* Modal()
{
    return ActiveModal();
}

void WhileModal(std::function<void(Window& dialog)> act)
{
    static QTimer* timer = nullptr; // one that runs keeps the loop of a dialog awake
    delete std::exchange(timer, act ? new QTimer : nullptr);
    if (!timer)
        return;
    QObject::connect(timer, &QTimer::timeout, [act = std::move(act)] {
        if (Window* const dialog = ActiveModal())
            act(*dialog);
    });
    timer->start(1);
}

void NameFile(std::string name)
{
    auto* const timer = new QTimer;
    QObject::connect(timer, &QTimer::timeout, [timer, name = ToQt(name)] {
        auto* const dialog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
        auto* const field = dialog ? dialog->findChild<QLineEdit*>() : nullptr;
        if (!field)
            return;
        timer->stop();
        timer->deleteLater();
        field->setText(name);
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        QApplication::sendEvent(field, &enter);
    });
    timer->start(1);
}

std::vector<Window*> PopUps(const Window& owner)
{
    return owner.GetNative()->owned;
}

void EndSession()
{
    QEvent quit(QEvent::Quit);
    QCoreApplication::sendEvent(qApp, &quit);
}

void TrustCertificate(std::string_view certificate)
{
    QSslConfiguration trust = QSslConfiguration::defaultConfiguration();
    trust.setCaCertificates(QSslCertificate::fromData(QByteArray(certificate.data(), qsizetype(certificate.size()))));
    QSslConfiguration::setDefaultConfiguration(trust);
}

void KeepPicture(Window& window, std::string_view name)
{
    KeepPicture(window.Snapshot(), name);
}

void KeepPicture(const Picture& picture, std::string_view name)
{
    const char* const folder = std::getenv("VARO_PICTURES");
    const std::string into = folder && *folder ? folder : "pictures";
    MakeFolder(into);
    picture.Save(JoinPath(into, std::string(name) + ".png"));
}
} // namespace Probe
