#include "platform/core/Receiver.h"

#include "platform/core/Clock.h"

#include <algorithm>
#include <atomic>
#include <climits>
#include <deque>
#include <mutex>
#include <vector>

// Outlives its receiver as long as messages or references point to it.
struct ReceiverState {
    Receiver* receiver = nullptr; // main thread only; null when it has gone

    static void Deliver(Receiver& to, int message, Param a, Param b) { to.OnMessage(message, a, b); }
    static void Tick(Receiver& to, int id) { to.OnTimer(id); }
};

namespace
{
struct Message {
    std::shared_ptr<ReceiverState> to;
    int message;
    Param a, b;
};

struct Timer {
    ReceiverState* to;
    int id;
    int period;
    std::int64_t due;
};

struct Queue {
    std::mutex lock;
    std::deque<Message> messages;
    std::vector<Timer> timers;
    std::atomic<void (*)()> wake = nullptr;
};

// Never destroyed: receivers and threads may live to the very end of the program.
Queue& TheQueue()
{
    static Queue& queue = *new Queue;
    return queue;
}

void Wake()
{
    if (const auto hook = TheQueue().wake.load())
        hook();
}

void PostTo(std::shared_ptr<ReceiverState> to, int message, Param a, Param b)
{
    Queue& queue = TheQueue();
    {
        std::lock_guard guard(queue.lock);
        queue.messages.push_back({std::move(to), message, a, b});
    }
    Wake();
}

bool HandlePosted()
{
    NoticeSleep();
    Queue& queue = TheQueue();
    for (;;) {
        Message next;
        {
            std::lock_guard guard(queue.lock);
            if (queue.messages.empty())
                return false;
            next = std::move(queue.messages.front());
            queue.messages.pop_front();
        }
        if (Receiver* const receiver = next.to->receiver) {
            ReceiverState::Deliver(*receiver, next.message, next.a, next.b);
            return true;
        }
    }
}

// The timer that is longest due, if it was due at `latest`.
bool HandleTimer(std::int64_t latest)
{
    Queue& queue = TheQueue();
    Receiver* receiver;
    int id;
    {
        const std::int64_t now = NowMs();
        std::lock_guard guard(queue.lock);
        const auto timer = std::ranges::min_element(queue.timers, {}, &Timer::due);
        if (timer == queue.timers.end() || timer->due > latest)
            return false;
        // In step with its period; ticks that were missed are not made up.
        timer->due += timer->period;
        if (timer->due <= now)
            timer->due = now + timer->period;
        receiver = timer->to->receiver;
        id = timer->id;
    }
    ReceiverState::Tick(*receiver, id);
    return true;
}

std::vector<Timer>::iterator FindTimer(Queue& queue, const ReceiverState* to, int id)
{
    return std::ranges::find_if(queue.timers, [&](const Timer& t) { return t.to == to && t.id == id; });
}
} // namespace

void MoveTimers(std::int64_t ms)
{
    Queue& queue = TheQueue();
    std::lock_guard guard(queue.lock);
    for (Timer& timer : queue.timers)
        timer.due += ms;
}

void ReceiverRef::Post(int message, Param a) const
{
    if (auto state = m_state.lock())
        PostTo(std::move(state), message, a, 0);
}

ReceiverRef::operator bool() const
{
    const auto state = m_state.lock();
    return state && state->receiver;
}

Receiver::Receiver() : m_state(std::make_shared<ReceiverState>(this)) {}

Receiver::~Receiver()
{
    m_state->receiver = nullptr;
    DropAll();
}

void Receiver::DropAll()
{
    Queue& queue = TheQueue();
    std::lock_guard guard(queue.lock);
    std::erase_if(queue.timers, [&](const Timer& t) { return t.to == m_state.get(); });
    std::erase_if(queue.messages, [&](const Message& m) { return m.to == m_state; });
}

void Receiver::Post(int message, Param a, Param b)
{
    PostTo(m_state, message, a, b);
}

ReceiverRef Receiver::Ref() const
{
    ReceiverRef ref;
    ref.m_state = m_state;
    return ref;
}

void Receiver::SetTimer(int id, int ms)
{
    Queue& queue = TheQueue();
    const int period = std::max(ms, 1);
    const Timer timer{m_state.get(), id, period, NowMs() + period};
    {
        std::lock_guard guard(queue.lock);
        if (const auto old = FindTimer(queue, m_state.get(), id); old != queue.timers.end())
            *old = timer;
        else
            queue.timers.push_back(timer);
    }
    Wake();
}

void Receiver::KillTimer(int id)
{
    Queue& queue = TheQueue();
    std::lock_guard guard(queue.lock);
    if (const auto timer = FindTimer(queue, m_state.get(), id); timer != queue.timers.end())
        queue.timers.erase(timer);
}

bool Receiver::HasTimer(int id) const
{
    Queue& queue = TheQueue();
    std::lock_guard guard(queue.lock);
    return FindTimer(queue, m_state.get(), id) != queue.timers.end();
}

Param Receiver::OnMessage(int, Param, Param)
{
    return 0;
}
void Receiver::OnTimer(int) {}

bool HandleNextMessage()
{
    return HandlePosted() || HandleTimer(NowMs());
}

int HandleMessages(int limit)
{
    // A timer ticks once here at most, even if its handler takes longer than its period.
    const std::int64_t begin = NowMs();
    int steps = 0;
    while (steps < limit && (HandlePosted() || HandleTimer(begin)))
        ++steps;
    return steps;
}

int TimeToNextTimer()
{
    Queue& queue = TheQueue();
    const std::int64_t now = NowMs();
    std::lock_guard guard(queue.lock);
    if (!queue.messages.empty())
        return 0;
    const auto timer = std::ranges::min_element(queue.timers, {}, &Timer::due);
    return timer == queue.timers.end() ? -1 : static_cast<int>(std::clamp<std::int64_t>(timer->due - now, 0, INT_MAX));
}

void SetWakeHook(void (*hook)())
{
    TheQueue().wake = hook;
}

void AdvanceTime(ManualClock& clock, int ms)
{
    const std::int64_t end = clock.Milliseconds() + ms;
    for (;;) {
        HandleMessages();
        const std::int64_t left = end - clock.Milliseconds();
        if (left <= 0)
            return;
        const int next = TimeToNextTimer();
        clock.Advance(static_cast<int>(next < 0 ? left : std::min<std::int64_t>(next, left)));
    }
}
