#pragma once

#include <functional>
#include <string>

// Hears of each error that a unit reports. Set by the main view; without one they are boxes like any other message.
inline std::function<void(const std::string& text)> g_AlarmListener;
