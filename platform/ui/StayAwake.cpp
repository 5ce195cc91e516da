#include "platform/ui/Application.h"

#include "platform/ui/Native.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QVariantMap>

#include <atomic>
#include <future>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace
{
std::function<void(bool)> s_hook;
std::atomic<bool> s_on = false;
std::future<void> s_last;

// Of the threads, one at a time
std::mutex s_turn;
bool s_asked = false;
std::vector<QDBusMessage> s_releases;
QDBusMessage s_lock; // has the handle that holds the system's own service

QDBusMessage Request(const char* service, const QString& path, const char* interface, const char* method,
                     const QVariantList& arguments)
{
    QDBusMessage request = QDBusMessage::createMethodCall(service, path, interface, method);
    request.setArguments(arguments);
    request.setAutoStartService(false); // it would be that of another desktop
    return request;
}

void Ask(QDBusConnection& session)
{
    constexpr unsigned kNoSuspend = 4; // the same for both that take such a number
    const QString reason = "VARO records, or works with a unit";
    const struct {
        const char *service, *path, *interface, *release;
        QVariantList arguments;
    } kServices[] = {
        // GNOME, Cinnamon, MATE
        {"org.gnome.SessionManager",
         "/org/gnome/SessionManager",
         "org.gnome.SessionManager",
         "Uninhibit",
         {"varo", 0U, reason, kNoSuspend}},
        // KDE, Xfce
        {"org.freedesktop.PowerManagement",
         "/org/freedesktop/PowerManagement/Inhibit",
         "org.freedesktop.PowerManagement.Inhibit",
         "UnInhibit",
         {"VARO", reason}},
        {"org.freedesktop.portal.Desktop",
         "/org/freedesktop/portal/desktop",
         "org.freedesktop.portal.Inhibit",
         nullptr,
         {"", kNoSuspend, QVariantMap{{"reason", reason}}}},
    };
    for (const auto& its : kServices) {
        const QDBusMessage reply =
            session.call(Request(its.service, its.path, its.interface, "Inhibit", its.arguments));
        if (reply.type() != QDBusMessage::ReplyMessage || reply.arguments().isEmpty())
            continue;
        const QVariant ticket = reply.arguments().front();
        s_releases.push_back(its.release ? Request(its.service, its.path, its.interface, its.release, {ticket})
                                         : Request(its.service, ticket.value<QDBusObjectPath>().path(),
                                                   "org.freedesktop.portal.Request", "Close", {}));
    }
    // Where no desktop cares, the system itself may act on an idle user.
    s_lock = QDBusConnection::systemBus().call(Request("org.freedesktop.login1", "/org/freedesktop/login1",
                                                       "org.freedesktop.login1.Manager", "Inhibit",
                                                       {"idle", "VARO", reason, "block"}));
}

void Follow()
{
    const std::scoped_lock turn(s_turn);
    const bool on = s_on;
    if (std::exchange(s_asked, on) == on)
        return;
    QDBusConnection session = QDBusConnection::sessionBus();
    if (on)
        return Ask(session);
    // Told in words: there is a service that crashes when who has asked it just goes.
    for (const QDBusMessage& release : std::exchange(s_releases, {}))
        session.call(release);
    s_lock = {};
}
} // namespace

// Services, and the bus itself, may take half a minute to fail. So a thread waits for them.
void StayAwake(bool on)
{
    static bool mayAsk = false;
    if (s_on.exchange(on) == on)
        return;
    if (s_hook)
        return s_hook(on);
    mayAsk |= IsRunning();
    if (!mayAsk)
        return;
    std::packaged_task<void()> task(Follow);
    s_last = task.get_future();
    std::thread(std::move(task)).detach();
}

bool AwaitDesktop()
{
    return !s_last.valid() || s_last.wait_for(std::chrono::seconds(2)) == std::future_status::ready;
}

void SetAwakeHook(std::function<void(bool)> hook)
{
    s_hook = std::move(hook);
}
