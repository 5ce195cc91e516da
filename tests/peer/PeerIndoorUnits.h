#pragma once

#include "proto/Checks.h"

#include <array>
#include <optional>
#include <string_view>
#include <vector>

// The indoor units of a simulated system do as they are told. Until then they are as the page file has them.
class PeerIndoorUnits
{
public:
    explicit PeerIndoorUnits(std::string_view framing);

    void Obey(Bytes command);                            // anything but one for indoor units does nothing
    void Report(std::vector<std::uint8_t>& frame) const; // puts the state into a frame, before it is closed

    struct Unit {
        bool commanded = false;
        int mode = 0; // 0 stopped, 1 cooling, 2 heating, 3 fan
        int fan = 0;
        std::optional<int> forcedValve; // pulses
    };
    using Units = std::array<Unit, 65>; // unit n stands at n
    struct Dialect;

private:
    const Dialect* m_dialect = nullptr; // null: the units of this framing take no notice
    Units m_units;
};
