#include "platform/core/Clock.h"

#include "platform/core/Receiver.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

#include <unistd.h>

namespace
{
class SystemClock : public Clock
{
public:
    std::int64_t Milliseconds() override
    {
        timespec now{};
        clock_gettime(CLOCK_BOOTTIME, &now); // the others stand still while the computer sleeps
        return std::int64_t(now.tv_sec) * 1000 + now.tv_nsec / 1'000'000;
    }
    DateTime Local(std::int64_t ahead) override
    {
        const std::time_t now = std::time(nullptr), then = now + ahead;
        if (m_zoneReadAt.exchange(now) != now) // a traveller's computer gets another time zone
            tzset();
        std::tm t{};
        localtime_r(&then, &t);
        return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min, std::min(t.tm_sec, 59), t.tm_wday};
    }
    void Sleep(int ms) override { std::this_thread::sleep_for(std::chrono::milliseconds(ms)); }

private:
    std::atomic<std::time_t> m_zoneReadAt = 0;
};

SystemClock s_system;
std::atomic<Clock*> s_clock = &s_system;
std::atomic<void (*)()> s_pauseHook = nullptr;

// Main thread only
void (*s_sleepHook)() = nullptr;
std::int64_t s_lastAwake = 0;
int s_longestRest = 0;

bool OnMainThread()
{
    return gettid() == getpid();
}
} // namespace

void SetClock(Clock* clock)
{
    const std::int64_t before = NowMs();
    s_clock = clock ? clock : &s_system;
    MoveTimers(NowMs() - before);
    s_lastAwake += NowMs() - before;
}

std::int64_t NowMs()
{
    return s_clock.load()->Milliseconds();
}
DateTime NowLocal(std::int64_t ahead)
{
    return s_clock.load()->Local(ahead);
}

void Pause(int ms)
{
    if (!OnMainThread()) {
        s_system.Sleep(ms);
        return;
    }
    constexpr int kStep = 15;
    static std::int64_t lastPainted = 0;
    static bool painting = false;
    const std::int64_t end = NowMs() + ms;
    for (std::int64_t now = NowMs(); now < end; now = NowMs()) {
        s_clock.load()->Sleep(static_cast<int>(std::min<std::int64_t>(end - now, kStep)));
        const auto hook = s_pauseHook.load();
        // Many short waits in a row count as one long wait.
        if (hook && !painting && (NowMs() - lastPainted >= kStep || NowMs() < lastPainted)) {
            painting = true;
            hook();
            painting = false;
            lastPainted = NowMs();
        }
    }
}

void SetPauseHook(void (*hook)())
{
    s_pauseHook = hook;
}

void SetSleepHook(void (*hook)(), int ms)
{
    s_sleepHook = hook;
    s_longestRest = ms;
    if (hook)
        s_lastAwake = NowMs();
}

bool HasSlept()
{
    return s_sleepHook && NowMs() - s_lastAwake > s_longestRest;
}

void NoticeSleep()
{
    const bool slept = HasSlept();
    s_lastAwake = NowMs();
    if (slept)
        s_sleepHook();
}

const char* DayName(int weekday)
{
    constexpr const char* kNames[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    return weekday >= 0 && weekday < 7 ? kNames[weekday] : "";
}

const char* MonthName(int month)
{
    constexpr const char* kNames[] = {"January", "February", "March",     "April",   "May",      "June",
                                      "July",    "August",   "September", "October", "November", "December"};
    return month >= 1 && month <= 12 ? kNames[month - 1] : "";
}

ManualClock::~ManualClock()
{
    if (s_clock == this)
        SetClock(nullptr);
}

DateTime ManualClock::Local(std::int64_t ahead)
{
    using namespace std::chrono;
    const sys_days date = year(m_start.year) / m_start.month / m_start.day;
    const sys_seconds then =
        date + hours(m_start.hour) + minutes(m_start.minute) + seconds(m_start.second + m_now / 1000 + ahead);
    const sys_days midnight = floor<days>(then);
    const year_month_day day(midnight);
    const hh_mm_ss clock(then - midnight);
    return {int(day.year()),
            int(unsigned(day.month())),
            int(unsigned(day.day())),
            int(clock.hours().count()),
            int(clock.minutes().count()),
            int(clock.seconds().count()),
            int(weekday(midnight).c_encoding())};
}
