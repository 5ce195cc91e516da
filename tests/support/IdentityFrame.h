#pragma once

#include <cstdint>
#include <vector>

// The page by which an outdoor unit tells its product and the numbers of units; `unitsPresent`: the places of outdoor
// units. Without its check.
inline std::vector<std::uint8_t> IdentityFrame(int page, int product, std::vector<int> unitsPresent, int idus, int hrus)
{
    const bool isOlder = page == 100;
    std::vector<std::uint8_t> frame(isOlder ? 31 : 57);
    frame[0] = 2;
    frame[1] = std::uint8_t(frame.size());
    frame[2] = std::uint8_t(page);
    frame[isOlder ? 3 : 4] = std::uint8_t(product);
    for (int unit : unitsPresent)
        frame[isOlder ? 4 + 6 * unit : 5 + 12 * unit] = 7;
    frame[isOlder ? 28 : 53] = std::uint8_t(idus);
    frame[isOlder ? 29 : 54] = std::uint8_t(hrus);
    return frame;
}
