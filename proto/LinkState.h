#pragma once

#include "proto/State.h"

#include <array>
#include <cstdint>

// How the conversation with the units stands.

constexpr int kRxFrameSize = 4096;
inline std::array<std::uint8_t, kRxFrameSize> g_RxFrame{}; // controllers, hub: the frame in hand
inline int g_LinkAlive = 0; // controllers 1 at a good frame, 0 at an error; hub 0 when the unit is silent
inline int g_LinkDown = 0;  // hub: 1 until the first good frame, and when the port is gone or requests stay unanswered
inline int g_UnansweredCount = 0;  // controllers: requests since the last decoded page
inline int g_CycleCount = 0;       // controllers; view (0 at a refresh, 222 after the automatic recording start)
inline int g_FirstCycleDone = 0;   // controllers: first complete data set
inline int g_IdentifyCount = 0;    // decoders: identification pages accepted; model dialog 0
inline int g_CycleViewRebuild = 0; // decoders 1 at identification; view counts it up
inline int g_nRxSkip = 0;          // hub: bytes skipped on the hunt for an identity frame, over the whole run
inline int g_bOneIduPerPage = 0;   // 13-byte controllers, PrtcOrbel3: one indoor unit on a page, else two

// The view finds that no values come. When pages come again, the controller's PageGate waits for a whole round of them.
enum class ValueFlow { Running, Stopped, Returning };
inline ValueFlow g_ValueFlow = ValueFlow::Running;
