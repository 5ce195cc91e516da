#pragma once

// How a value that a unit has reported becomes one in a display unit, and back.
struct UnitScale {
    double times = 1, over = 1, zero = 0;

    constexpr double Show(double value) const { return value * times / over + zero; }
    constexpr double Back(double shown) const { return (shown - zero) * over / times; }
    friend constexpr bool operator==(const UnitScale&, const UnitScale&) = default;
};

inline constexpr UnitScale kFahrenheit{9, 5, 32};     // of degrees C
inline constexpr UnitScale kFahrenheitSteps{9, 5};    // of a difference in K
inline constexpr UnitScale kPsi{1, 6.89473};          // of kPa
inline constexpr UnitScale kKgfPerCm2{1, 98.0665};    // of kPa
inline constexpr UnitScale kGallonsPerMinute{4.4031}; // of m3/h
