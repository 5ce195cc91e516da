#pragma once

#include <atomic>
#include <cstdint>

// Local time as on the wall.
struct DateTime {
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    int weekday = 0; // 0 Sunday
};

// The only door to the system's time. Tests put a clock of their own in its place and advance it by hand.
class Clock
{
public:
    virtual ~Clock() = default;
    virtual std::int64_t Milliseconds() = 0;        // steady, never set back
    virtual DateTime Local(std::int64_t ahead) = 0; // of so many seconds from now
    virtual void Sleep(int ms) = 0;
};

// Null puts the system's clock back. Timers that run keep the time that they have left.
void SetClock(Clock* clock);

std::int64_t NowMs();                      // steady
DateTime NowLocal(std::int64_t ahead = 0); // seconds; there it may be summer time already
// Waits without handling messages or timers. On the thread of the windows they stay painted meanwhile.
// Other threads always wait in real time: they serve devices, and must not advance the clock of a test.
void Pause(int ms);
// The window layer hangs its painting in here; called in small steps while `Pause` waits on the main thread.
void SetPauseHook(void (*hook)());

// The computer may sleep at any moment. Before the queue and the window layer serve anybody they call `NoticeSleep`,
// many times a second. After more than `ms` without it the hook comes first: all that waits is from before.
void SetSleepHook(void (*hook)(), int ms = 0);
void NoticeSleep();
bool HasSlept(); // since the present handler began

// English, whatever the desktop says.
const char* DayName(int weekday); // "Sunday"
const char* MonthName(int month); // 1: "January"

// A clock for tests: stands still until it is advanced; `Sleep` advances it.
class ManualClock : public Clock
{
public:
    explicit ManualClock(DateTime start = {2026, 3, 2, 9, 0, 0, 1}) : m_start(start) {}
    ~ManualClock() override; // puts the system's clock back if this one is in use
    std::int64_t Milliseconds() override { return m_now; }
    DateTime Local(std::int64_t ahead) override;
    void Sleep(int ms) override { m_now += ms; }
    // Only moves the time; see `AdvanceTime` in Receiver.h for time with timers and messages.
    void Advance(int ms) { m_now += ms; }

private:
    std::atomic<std::int64_t> m_now = 0;
    const DateTime m_start;
};
