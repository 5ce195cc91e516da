#include "tools/odu/TemperatureControl.h"

#include "common/SensorTable.h"

#include <algorithm>
#include <cmath>

double SnapTarget(double celsius)
{
    const double tenths = 10 * std::clamp(celsius, -25.0, 54.0);
    int nearest = g_AirSensorTable[0];
    for (int code = 1; code < 256; ++code) {
        if (std::abs(g_AirSensorTable[code] - tenths) < std::abs(nearest - tenths))
            nearest = g_AirSensorTable[code];
    }
    return nearest / 10.0;
}

int NextFrequency(int hertz, int step, double target, double measured, bool heating)
{
    constexpr int kLowest = 15, kHighest = 130;
    constexpr long kBand = 100;
    // In hundredths, so that a difference of exactly one degree is one.
    const long above = std::lround(100 * (target - measured));
    if (std::abs(above) > kBand) {
        const bool down = (above > 0) == heating;
        const int next = down ? hertz - step : hertz + step;
        return down && next == kLowest ? 0 : std::clamp(next, kLowest, kHighest);
    }
    if (heating)
        return hertz;
    if (std::abs(above) < kBand)
        return hertz > kLowest ? kLowest : 0;
    return hertz == kLowest ? 0 : hertz;
}
