#pragma once

#include <string>
#include <string_view>

// Shared records of proto/State.h by their names in the code, for the lines `set` and `state`:
// "g_bAlarmPopup", "g_OduStatus[0].nMode", "g_SpecialIduList[6][1]".

// The value as a text; texts stand in quotes. "?" for an unknown name.
std::string GetField(std::string_view name);
bool SetField(std::string_view name, std::string_view value);
