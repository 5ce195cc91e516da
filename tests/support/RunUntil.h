#pragma once

#include "platform/core/Clock.h"
#include "platform/core/Receiver.h"

#include <functional>

// Handles messages and timers until `done` says so. False when `ms` have passed before, on the clock in use.
inline bool RunUntil(const std::function<bool()>& done, int ms)
{
    for (const std::int64_t end = NowMs() + ms; !done(); Pause(1)) {
        if (NowMs() >= end)
            return false;
        HandleMessages();
    }
    return true;
}
