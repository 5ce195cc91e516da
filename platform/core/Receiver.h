#pragma once

#include <cstdint>
#include <memory>

using Param = std::int64_t;

// Numbers from here on are free for the windows of the program.
constexpr int kUserMessage = 0x400;

struct ReceiverState;

// Stands for a receiver that may already have gone. Any thread may post through it.
class ReceiverRef
{
public:
    void Post(int message, Param a = 0) const;
    explicit operator bool() const; // still there; of use on the main thread only

private:
    friend class Receiver;
    std::weak_ptr<ReceiverState> m_state;
};

// Something that gets messages and timer ticks, all on the main thread.
// Posted messages arrive in the order of posting; what is posted to a receiver that has gone, vanishes.
class Receiver
{
public:
    Receiver();
    virtual ~Receiver();
    Receiver(const Receiver&) = delete;
    Receiver& operator=(const Receiver&) = delete;

    void Post(int message, Param a = 0, Param b = 0); // any thread, while the receiver lives
    Param Send(int message, Param a = 0, Param b = 0) { return OnMessage(message, a, b); }
    ReceiverRef Ref() const; // for threads that may outlive the receiver

    // Periodic until it is stopped. The same number again starts anew with the new period.
    void SetTimer(int id, int ms);
    void KillTimer(int id);
    bool HasTimer(int id) const;

protected:
    virtual Param OnMessage(int message, Param a, Param b);
    virtual void OnTimer(int id);
    // Ends its timers and drops what has been posted to it so far.
    void DropAll();

private:
    friend struct ReceiverState;
    std::shared_ptr<ReceiverState> m_state;
};

// ---- The queue, for the window layer, for tests and for programs without a window.

// Handles one posted message, or else one timer that is due. False when there was nothing to do.
bool HandleNextMessage();
// Handles all that waits at this moment and all that it brings about, `limit` steps at most.
int HandleMessages(int limit = 1'000'000);
// Milliseconds until the next timer is due (0: something waits now), -1 when there is none.
int TimeToNextTimer();
// Called from any thread when a message comes in or a timer is set: the pump must look again.
void SetWakeHook(void (*hook)());

// For SetClock: the due times follow when another clock takes over.
void MoveTimers(std::int64_t ms);

class ManualClock;
// Advances the clock in steps from timer to timer and handles everything on the way.
void AdvanceTime(ManualClock& clock, int ms);
