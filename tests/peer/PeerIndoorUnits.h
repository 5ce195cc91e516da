#pragma once

#include "proto/Checks.h"

#include <array>
#include <deque>
#include <functional>
#include <optional>
#include <string_view>
#include <vector>

// The indoor units of a simulated system do as they are told. Until then they are as the page file has them.
class PeerIndoorUnits
{
public:
    explicit PeerIndoorUnits(std::string_view framing);

    void Set(int n, int mode, int fan);                                    // at the unit itself, long ago
    void Obey(Bytes command, std::int64_t now);                            // others than for indoor units do nothing
    void Report(std::vector<std::uint8_t>& frame, std::int64_t now) const; // into a frame, before it is closed

    struct Unit {
        bool commanded = false;
        int mode = 0; // 0 stopped, 1 cooling, 2 heating, 3 fan
        int fan = 0;
        std::optional<int> forcedValve; // pulses
    };
    using Units = std::array<Unit, 65>; // unit n stands at n
    struct Dialect;

    const Units& Now() const { return m_states.back().units; }
    int m_late = 0;                   // ms by which the reports lag behind
    std::function<void()> m_onObeyed; // after every command

private:
    struct State {
        std::int64_t since = 0;
        Units units;
    };

    const Dialect* m_dialect = nullptr; // null: the units of this framing take no notice
    std::deque<State> m_states{1};      // from the one that is still reported to the present one
};
