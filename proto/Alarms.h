#pragma once

#include "common/Messages.h"

#include <functional>
#include <string>

// Hears of each error that a unit reports. Set by the main view; without one they are boxes like any other message.
inline std::function<void(const std::string& text)> g_AlarmListener;

// What the engineer should know while nobody waits for him: a recording may run through the night. The same. Notes of a
// machine end when another one is connected, that of its silence when it answers.
enum class NoteOf { Machine, Silence, Recording };
inline std::function<void(const std::string& text, NoteOf of)> g_NoteListener;
inline void TellNote(const std::string& text, NoteOf of)
{
    g_NoteListener ? g_NoteListener(text, of) : MessageBoxF("%s", text.c_str());
}
