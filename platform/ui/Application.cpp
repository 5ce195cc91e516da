#include "platform/ui/Application.h"

#include "platform/core/Clock.h"
#include "platform/core/Receiver.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Native.h"

#include <QApplication>
#include <QEvent>
#include <QFileInfo>
#include <QLibraryInfo>
#include <QLocale>
#include <QPalette>
#include <QScreen>
#include <QTimer>
#include <QWidget>

#include <atomic>
#include <clocale>
#include <cmath>
#include <cstdlib>

#include <dlfcn.h>

namespace
{
QApplication* s_application = nullptr;
bool s_running = false, s_quit = false;
std::function<void()> s_quitHook;
bool s_paused = false;

// Runs our queue from the toolkit's event loop, also from the nested loops of dialogs.
class QueuePump : public QObject
{
public:
    QueuePump()
    {
        m_timer.setSingleShot(true);
        m_timer.setTimerType(Qt::PreciseTimer);
        connect(&m_timer, &QTimer::timeout, this, [this] { Handle(); });
    }

    void Wake() // any thread
    {
        if (!m_woken.exchange(true))
            QCoreApplication::postEvent(this, new QEvent(QEvent::User));
    }

    bool event(QEvent* e) override
    {
        if (e->type() != QEvent::User)
            return QObject::event(e);
        m_woken = false;
        Handle();
        return true;
    }

private:
    void Handle()
    {
        if (s_paused)
            return Wake();
        // In slices, so that a busy queue leaves time to paint and to hear the engineer.
        constexpr int kSliceMs = 4, kSliceSteps = 500;
        const std::int64_t end = NowMs() + kSliceMs;
        bool more = true;
        for (int steps = 0; more && steps < kSliceSteps && NowMs() < end; ++steps)
            more = HandleNextMessage();
        const int next = more ? 0 : TimeToNextTimer();
        if (next == 0)
            Wake();
        else if (next > 0)
            m_timer.start(next);
    }

    std::atomic<bool> m_woken = false;
    QTimer m_timer;
};

// Never destroyed: other threads may post to the very end.
QueuePump* s_pump = nullptr;

void PaintWhilePaused()
{
    if (!s_application || s_paused)
        return;
    s_paused = true;
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::ExcludeSocketNotifiers);
    s_paused = false;
}

// The toolkit ends the program where it finds no display, so the question is asked before. The connection is held until
// the toolkit has its own: a server without other programs starts anew when the last one leaves it.
void* s_connection = nullptr;
void (*s_disconnect)(void*) = nullptr;

bool ReachesX()
{
    if (s_connection)
        return true;
    void* const library = dlopen("libxcb.so.1", RTLD_NOW | RTLD_LOCAL);
    if (!library)
        return false;
    const auto connect = reinterpret_cast<void* (*)(const char*, int*)>(dlsym(library, "xcb_connect"));
    const auto failed = reinterpret_cast<int (*)(void*)>(dlsym(library, "xcb_connection_has_error"));
    s_disconnect = reinterpret_cast<void (*)(void*)>(dlsym(library, "xcb_disconnect"));
    if (!connect || !failed || !s_disconnect)
        return false;
    void* const connection = connect(nullptr, nullptr);
    if (connection && !failed(connection))
        s_connection = connection;
    else
        s_disconnect(connection);
    return s_connection != nullptr;
}

std::string Variable(const char* name)
{
    const char* const value = std::getenv(name);
    return value ? value : "";
}

bool ReachesWayland()
{
    const std::string display = Variable("WAYLAND_DISPLAY");
    if (display.empty())
        return false;
    const std::string socket = display[0] == '/' ? display : Variable("XDG_RUNTIME_DIR") + "/" + display;
    // The toolkit has given its plugin another name: the newer one is shorter.
    const QString plugin = QLibraryInfo::path(QLibraryInfo::PluginsPath) + "/platforms/libqwayland";
    return QFileInfo::exists(ToQt(socket)) &&
           (QFileInfo::exists(plugin + ".so") || QFileInfo::exists(plugin + "-generic.so"));
}

// The same colours on every desktop: the program's own pictures are made for them.
QPalette FixedPalette()
{
    QPalette palette{QColor::fromRgb(kFaceColour)};
    palette.setColor(QPalette::Window, QColor::fromRgb(kFaceColour));
    palette.setColor(QPalette::Base, Qt::white);
    palette.setColor(QPalette::WindowText, Qt::black);
    palette.setColor(QPalette::Text, Qt::black);
    palette.setColor(QPalette::ButtonText, Qt::black);
    for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        palette.setColor(QPalette::Disabled, role, QColor(0x80, 0x80, 0x80));
    palette.setColor(QPalette::Highlight, QColor::fromRgb(kHighlightColour));
    palette.setColor(QPalette::HighlightedText, QColor::fromRgb(kHighlightTextColour));
    return palette;
}

// The enlargement at which this size finds room; 0: the one in use will do. Below 1 the toolkit paints wrongly.
double SmallerScale(Size needed)
{
    const QScreen* const screen = QGuiApplication::primaryScreen();
    if (!screen || needed.width <= 0 || needed.height <= 0 || QGuiApplication::platformName() != "xcb")
        return 0;
    const QSizeF room = screen->availableSize();
    const double scale = screen->devicePixelRatio();
    const double share = std::min(room.width() / needed.width, room.height() / needed.height);
    constexpr double kSteps = 20;
    return share >= 1 || scale <= 1 ? 0 : std::max(std::floor(scale * share * kSteps) / kSteps, 1.0);
}

// The toolkit reads the enlargement when it begins. Programs that we start must not inherit it.
QApplication* BeginWithScale(double scale, int& argc, char** argv)
{
    std::pair<const char*, QByteArray> variables[] = {{"QT_SCALE_FACTOR", QByteArray::number(scale)},
                                                      {"QT_ENABLE_HIGHDPI_SCALING", "0"},
                                                      {"QT_SCREEN_SCALE_FACTORS", {}}};
    const auto exchange = [&variables] {
        for (auto& [name, value] : variables) {
            const QByteArray set = std::exchange(value, qgetenv(name));
            set.isEmpty() ? qunsetenv(name) : qputenv(name, set);
        }
    };
    exchange();
    auto* const application = new QApplication(argc, argv);
    exchange();
    return application;
}
} // namespace

bool IsPaused()
{
    return s_paused;
}

void WakePump()
{
    if (s_pump)
        s_pump->Wake();
}

Application::Application(int& argc, char** argv, Size needed)
{
    // Windows stand at places of our own choice, which only X gives; every desktop has it.
    if (Variable("QT_QPA_PLATFORM").empty() && !Variable("DISPLAY").empty() && ReachesX())
        qputenv("QT_QPA_PLATFORM", "xcb");
    QApplication::setStyle("Fusion");
    s_application = new QApplication(argc, argv);
    if (const double scale = SmallerScale(needed); scale > 0) {
        delete s_application;
        s_application = BeginWithScale(scale, argc, argv);
        QApplication::setStyle("Fusion");
    }
    if (void* const connection = std::exchange(s_connection, nullptr))
        s_disconnect(connection);
    std::setlocale(LC_NUMERIC, "C");
    QLocale::setDefault(QLocale::c());
    QApplication::setQuitOnLastWindowClosed(false);
    QApplication::setPalette(FixedPalette());
    QApplication::setFont(QtFont({}));
    WatchDesktop();
    s_pump = new QueuePump;
    SetWakeHook(WakePump);
    SetPauseHook(PaintWhilePaused);
    WakePump();
}

Application::~Application()
{
    SetPauseHook(nullptr);
    SetWakeHook(nullptr);
    if (!AwaitDesktop()) // the thread that waits there needs what is taken down now
        std::_Exit(0);
    ForgetPictures();
    // What still stands goes while the desktop is there, and takes along what belongs to it.
    while (!QApplication::topLevelWidgets().isEmpty())
        delete QApplication::topLevelWidgets().front();
    delete std::exchange(s_application, nullptr);
}

void Application::Run()
{
    s_running = true;
    if (!s_quit)
        s_application->exec();
    s_running = false;
}

bool IsRunning()
{
    return s_running;
}

void Application::Quit()
{
    if (s_quitHook)
        return s_quitHook();
    s_quit = true;
    QCoreApplication::exit();
}

void Application::SetQuitHook(std::function<void()> hook)
{
    s_quitHook = std::move(hook);
}

void Application::Pump()
{
    // Painting and notices of the desktop may post, and messages may invalidate.
    for (int pass = 0; pass < 2; ++pass) {
        HandleMessages();
        QCoreApplication::processEvents();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

std::string Application::MissingDisplay()
{
    const std::string platform = Variable("QT_QPA_PLATFORM");
    if (!platform.empty() && !platform.starts_with("xcb") && !platform.starts_with("wayland"))
        return {};
    if (ReachesX() || ReachesWayland())
        return {};
    const std::string display = Variable("DISPLAY");
    if (display.empty())
        return "VARO needs a display: the variable DISPLAY is not set.";
    return "VARO needs a display: \"" + display + "\" cannot be reached.";
}
