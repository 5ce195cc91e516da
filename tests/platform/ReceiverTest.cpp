#include "platform/core/Receiver.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "tests/support/RunUntil.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <ctime>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

namespace
{
class Listener : public Receiver
{
public:
    std::function<void(int message, Param a)> onMessage;
    std::function<void(int id)> onTimer;
    std::string log;

protected:
    Param OnMessage(int message, Param a, Param b) override
    {
        log += 'm' + std::to_string(message) + ' ';
        if (onMessage)
            onMessage(message, a);
        return a + b;
    }
    void OnTimer(int id) override
    {
        log += 't' + std::to_string(id) + ' ';
        if (onTimer)
            onTimer(id);
    }
};

class Messages : public testing::Test
{
protected:
    Messages() { SetClock(&clock); }
    ~Messages() override { HandleMessages(); }
    ManualClock clock;
};
} // namespace

TEST_F(Messages, ArriveInOrderAndSendAtOnce)
{
    Listener a, b;
    a.onMessage = [&](int message, Param) {
        if (message == 1)
            b.Post(5);
    };
    a.Post(1);
    a.Post(2);
    b.Post(3);
    EXPECT_EQ(a.Send(4, 20, 3), 23);
    EXPECT_EQ(HandleMessages(), 4);
    EXPECT_EQ(a.log, "m4 m1 m2 ");
    EXPECT_EQ(b.log, "m3 m5 ");
    EXPECT_FALSE(HandleNextMessage());
}

TEST_F(Messages, NoneIsLostFromFourThreads)
{
    constexpr int kThreads = 4, kEach = 20'000;
    static std::atomic<int> wakes;
    wakes = 0;
    SetWakeHook([] { ++wakes; });
    Listener listener;
    std::vector<int> next(kThreads);
    listener.onMessage = [&](int thread, Param number) { EXPECT_EQ(number, next[thread]++); };
    std::vector<std::thread> threads;
    for (int t = 0; t < kThreads; ++t)
        threads.emplace_back([t, ref = listener.Ref()] {
            for (int i = 0; i < kEach; ++i)
                ref.Post(t, i);
        });
    for (int handled = 0; handled < kThreads * kEach;)
        handled += HandleMessages();
    for (std::thread& thread : threads)
        thread.join();
    SetWakeHook(nullptr);
    EXPECT_EQ(next, std::vector<int>(kThreads, kEach));
    EXPECT_EQ(wakes, kThreads * kEach);
}

TEST_F(Messages, VanishWithTheirReceiver)
{
    auto gone = std::make_unique<Listener>();
    Listener stays;
    const ReceiverRef ref = gone->Ref();
    EXPECT_TRUE(ref);
    gone->Post(1);
    gone->SetTimer(1, 10);
    stays.Post(2);
    gone.reset();
    EXPECT_FALSE(ref);
    ref.Post(3);
    AdvanceTime(clock, 100);
    EXPECT_EQ(stays.log, "m2 ");
    EXPECT_EQ(TimeToNextTimer(), -1);

    // In the middle of its own handler, also with the queue running inside of it.
    gone = std::make_unique<Listener>();
    gone->onMessage = [&](int, Param) {
        stays.onMessage = [&](int, Param) { gone.reset(); };
        stays.Post(4);
        gone->Post(2);
        HandleMessages();
    };
    gone->SetTimer(1, 10);
    gone->Post(1);
    AdvanceTime(clock, 100);
    EXPECT_EQ(stays.log, "m2 m4 ");
    gone = std::make_unique<Listener>();
    gone->onTimer = [&](int) { gone.reset(); };
    gone->SetTimer(1, 10);
    AdvanceTime(clock, 100);
    EXPECT_EQ(gone, nullptr);
}

TEST_F(Messages, GoOnInAModalRun)
{
    Listener listener;
    listener.SetTimer(1, 100);
    bool closed = false;
    listener.onMessage = [&](int message, Param) {
        if (message == 1) {
            listener.Post(2);
            EXPECT_TRUE(RunUntil([&] { return closed; }, 10'000));
            listener.log += "closed ";
        }
    };
    listener.onTimer = [&](int) { closed = true; };
    listener.Post(1);
    HandleMessages();
    EXPECT_EQ(listener.log, "m1 m2 t1 closed ");
    AdvanceTime(clock, 100);
    EXPECT_EQ(listener.log, "m1 m2 t1 closed t1 ");
}

TEST_F(Messages, TimersArePeriodicAndStartAnew)
{
    Listener listener;
    listener.SetTimer(1, 100);
    listener.SetTimer(2, 250);
    AdvanceTime(clock, 500);
    EXPECT_EQ(listener.log, "t1 t1 t2 t1 t1 t1 t2 ");
    listener.log.clear();
    AdvanceTime(clock, 90);
    listener.SetTimer(1, 300); // ten milliseconds before it was due
    listener.KillTimer(2);
    EXPECT_TRUE(listener.HasTimer(1));
    EXPECT_FALSE(listener.HasTimer(2));
    AdvanceTime(clock, 299);
    EXPECT_EQ(listener.log, "");
    EXPECT_EQ(TimeToNextTimer(), 1);
    AdvanceTime(clock, 1);
    EXPECT_EQ(listener.log, "t1 ");
    listener.onTimer = [&](int id) { listener.KillTimer(id); };
    AdvanceTime(clock, 1000);
    EXPECT_EQ(listener.log, "t1 t1 ");
}

TEST_F(Messages, TicksDoNotPileUpAndComeAfterMessages)
{
    Listener listener;
    listener.SetTimer(1, 10);
    clock.Advance(1000);
    listener.Post(1);
    listener.Post(2);
    EXPECT_EQ(TimeToNextTimer(), 0);
    HandleMessages();
    EXPECT_EQ(listener.log, "m1 m2 t1 ");
    listener.onTimer = [](int) { Pause(500); }; // slower than its period: the queue must still come to an end
    clock.Advance(10);
    EXPECT_EQ(HandleMessages(), 1);
}

// Whoever is served first would take what waits for new.
TEST_F(Messages, ASleepIsToldBeforeAllThatWaits)
{
    static Listener* listener;
    Listener only;
    listener = &only;
    SetSleepHook([] { listener->log += "slept "; }, 6000);
    only.SetTimer(1, 1000);
    only.onMessage = [&](int message, Param) {
        if (message == 3)
            clock.Advance(3'600'000); // amid a handler
        only.log += HasSlept() ? "old " : "";
    };
    AdvanceTime(clock, 1500);
    clock.Advance(3'600'000);
    HandleMessages();
    only.Post(2);
    clock.Advance(3'600'000);
    HandleMessages();
    EXPECT_EQ(only.log, "t1 slept t1 slept m2 t1 ");

    only.log.clear();
    clock.Advance(5000); // only busy
    ManualClock other;
    other.Advance(3'600'000);
    SetClock(&other);
    HandleMessages();
    only.KillTimer(1);
    EXPECT_EQ(only.log, "t1 ");
    SetClock(&clock);

    only.log.clear();
    only.Post(3);
    only.Post(4);
    HandleMessages();
    EXPECT_EQ(only.log, "m3 old slept m4 ");
    SetSleepHook(nullptr);
}

TEST_F(Messages, AnotherClockLeavesTimersTheirRest)
{
    Listener listener;
    listener.SetTimer(1, 100);
    clock.Advance(1'000'000);
    HandleMessages();
    AdvanceTime(clock, 40);
    ManualClock other;
    SetClock(&other);
    EXPECT_EQ(TimeToNextTimer(), 60);
    AdvanceTime(other, 59);
    EXPECT_EQ(listener.log, "t1 ");
    AdvanceTime(other, 1);
    EXPECT_EQ(listener.log, "t1 t1 ");
}

TEST(RealTime, TimersTickAndThreadsPost)
{
    Listener listener;
    std::atomic<bool> ticked = false;
    listener.onTimer = [&](int) { ticked = true; };
    listener.SetTimer(1, 5);
    std::thread thread([&ticked, ref = listener.Ref()] {
        while (!ticked)
            Pause(1);
        ref.Post(7);
    });
    EXPECT_TRUE(RunUntil([&] { return listener.log.find("m7 ") != std::string::npos; }, 60'000));
    thread.join();
}

TEST(Clock, ATravellerGetsTheTimeOfThePlace)
{
    const char* const before = std::getenv("TZ");
    const std::string zone = before ? before : "";
    setenv("TZ", "HERE0", 1);
    EXPECT_TRUE(RunUntil([] { return NowLocal().hour == std::time(nullptr) / 3600 % 24; }, 5000));
    setenv("TZ", "THERE-5", 1);
    EXPECT_TRUE(RunUntil([] { return NowLocal().hour == (std::time(nullptr) / 3600 + 5) % 24; }, 5000));

    // Summer time begins tomorrow.
    constexpr int kDay = 24 * 60 * 60;
    const std::time_t tomorrow = std::time(nullptr) + kDay;
    const int begin = std::gmtime(&tomorrow)->tm_yday;
    setenv("TZ", Format("HERE0THERE,%d/0,%d/0", begin, (begin + 30) % 365).c_str(), 1);
    EXPECT_TRUE(RunUntil([] { return NowLocal(3 * kDay).hour == (std::time(nullptr) / 3600 + 1) % 24; }, 5000));
    before ? setenv("TZ", zone.c_str(), 1) : unsetenv("TZ");
}

TEST(Clock, PausePaintsAndOtherThreadsLeaveATestsClockAlone)
{
    ManualClock clock({2028, 2, 28, 23, 59, 59});
    SetClock(&clock);
    static int painted;
    painted = 0;
    SetPauseHook([] {
        ++painted;
        Pause(100); // from within the painting: no painting again
    });
    Pause(100);
    EXPECT_GE(painted, 1);
    SetPauseHook(nullptr);
    clock.Advance(1000 - static_cast<int>(clock.Milliseconds() % 1000));
    const std::int64_t before = NowMs();
    std::thread([] { Pause(1); }).join();
    EXPECT_EQ(NowMs(), before);

    clock.Advance(24 * 3600 * 1000);
    const DateTime now = NowLocal();
    EXPECT_EQ(now.month, 3); // over the leap day
    EXPECT_EQ(now.day, 1);
    EXPECT_STREQ(DayName(now.weekday), "Wednesday");
    EXPECT_STREQ(MonthName(now.month), "March");
    EXPECT_STREQ(DayName(7), "");
    EXPECT_STREQ(MonthName(0), "");
}
