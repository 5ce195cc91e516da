#pragma once

#include "proto/CommandState.h"

#include <bitset>
#include <map>
#include <string>
#include <vector>

// What may stay forced on the machine although nothing is sent any more. As the forcing does, it outlives the link,
// the windows and the objects of the model.

// Command queue, as the frames go out -> valve window. The indoor units that keep what a command of this kind has told
// them, by group; bit k is unit 8 * group + k + 1.
inline std::array<std::array<std::uint8_t, 8>, kEevKinds> g_IduEevForced;
// Their control window. The groups that a heat-recovery unit keeps: bit k of unit n stands at 8 * (n - 1) + k.
constexpr std::size_t kHruGroups = 8;
inline std::bitset<16 * kHruGroups> g_HruForced;

// Coil steps -> chiller window: the text keys of the actuators that have had an order and were not given back since.
inline std::vector<std::string> g_ManualActuators;
struct MODE_KEY_PRESS {
    bool manual;        // the mode that it asks for
    std::int64_t until; // when the chiller has had time enough to report it
};
inline std::map<int, MODE_KEY_PRESS> g_UnreportedModes; // coil steps; by the entry of the mode in g_ChillerActuators

// A line is dead some seconds before the link is down. So a release counts only when the unit is heard after it.
void TrustReleases();
void DoubtReleases();
// The system at the port is of another type.
void ForgetForced();
