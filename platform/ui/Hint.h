#pragma once

#include "platform/ui/Window.h"

// Shown while the pointer rests on the window. Empty: none.
void SetHint(const Window& window, std::string_view text);
std::string ShownHint(); // empty: none
