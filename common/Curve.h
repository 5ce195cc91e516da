#pragma once

#include <array>

// What a sensor measures, by the code that it reports. A code outside the curve gives 0.
template <typename T, int N>
struct Curve {
    std::array<T, N> values{};

    constexpr T operator[](int code) const { return code >= 0 && code < N ? values[code] : T{}; }
};
