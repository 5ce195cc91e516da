#pragma once

#include "proto/State.h"

#include <array>
#include <cstdint>

// How the conversation with the units stands.

constexpr int kRxFrameSize = 4096;
inline std::array<std::uint8_t, kRxFrameSize> g_RxFrame{}; // controllers, hub: the frame in hand
inline int g_LinkAlive = 0; // Link 1 at a good frame, 0 at a fault; hub, model dialog, player 0 -> hub, status panel
inline int g_LinkDown = 0;  // hub: 1 until a good frame, and when port or unit are gone -> MayCommand, control windows
inline int g_UnansweredCount = 0;  // controllers: requests since the last good frame -> only tests
inline int g_CycleCount = 0;       // Link: cycles until the first complete data set; view and model dialog 0
inline int g_FirstCycleDone = 0;   // Link: that set has come; view and model dialog 0 -> automatic recording
inline int g_IdentifyCount = 0;    // decoders: identification pages accepted; view, model dialog 0 -> controllers
inline int g_CycleViewRebuild = 0; // decoders 1 at identification; view counts it up
inline int g_bOneIduPerPage = 0;   // 13-byte controllers: one indoor unit on a page, else two
