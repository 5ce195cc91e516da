#pragma once

#include "tools/odu/ControlForm.h"

// The control frames of the 14-byte families: 02 0E, the page, ten bytes that the table places.
constexpr int kUnitPage = 0xA0, kRelayPage = 0xA4;
constexpr int kActuatorPanel = 0, kRelayPanel = 1;

inline ControlFrame Page14Frame(int page)
{
    return {0x02, 0x0E, std::uint8_t(page), 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
}
