#include "proto/ForcedState.h"

namespace
{
// When the unit was last heard.
decltype(g_IduEevForced) s_valves;
decltype(g_HruForced) s_hrus;
} // namespace

void TrustReleases()
{
    s_valves = g_IduEevForced;
    s_hrus = g_HruForced;
}

void DoubtReleases()
{
    for (std::size_t kind = 0; kind < s_valves.size(); ++kind)
        for (std::size_t group = 0; group < s_valves[kind].size(); ++group)
            g_IduEevForced[kind][group] |= s_valves[kind][group];
    g_HruForced |= s_hrus;
}

void ForgetForced()
{
    g_IduEevForced = s_valves = {};
    g_HruForced = s_hrus = {};
    g_ManualActuators.clear();
    g_UnreportedModes.clear();
}
