#pragma once

#include "common/Curve.h"

#include <span>
#include <type_traits>

// What the static curves are made of. The compiler computes them, so a running program only reads. That is also why
// the logarithm is our own: the library's is no constant expression.

constexpr double Log(double x)
{
    constexpr double kLn2 = 0.693147180559945309;
    double y = 0;
    for (; x > 1.5; x /= 2)
        y += kLn2;
    for (; x < 0.75; x *= 2)
        y -= kLn2;
    const double z = (x - 1) / (x + 1); // ln x = 2 (z + z^3 / 3 + z^5 / 5 + ...), |z| at most 0.2
    double sum = 0;
    for (int n = 25; n > 0; n -= 2)
        sum = sum * z * z + 1.0 / n;
    return y + 2 * z * sum;
}

// To the nearest whole number, halves away from 0.
constexpr int Round(double x)
{
    return static_cast<int>(x < 0 ? x - 0.5 : x + 0.5);
}

// a[0] + a[1] x + a[2] x^2 + ...
constexpr double Polynomial(std::span<const double> a, double x)
{
    double y = 0;
    for (std::size_t i = a.size(); i-- > 0;)
        y = y * x + a[i];
    return y;
}

// Degrees C, where 1000 / T is a polynomial of x.
constexpr double Inverse(std::span<const double> a, double x)
{
    return 1000 / Polynomial(a, x) - 273.15;
}

// The curve whose value at each code is f(code).
template <int N = 256, typename F>
constexpr auto MakeCurve(F f)
{
    Curve<decltype(f(0)), N> curve;
    for (int code = 0; code < N; ++code)
        curve.values[code] = f(code);
    return curve;
}

// Each value of the curve divided by the divisor, one entry a code. What the curve does not reach is 0.
template <typename To, int N, typename From, int M>
void Copy(Curve<To, N>& to, const Curve<From, M>& from, double divisor = 1)
{
    static_assert(M <= N);
    to = {};
    for (int code = 0; code < M; ++code)
        to.values[code] = static_cast<To>(from.values[code] / divisor);
}

// Four entries a code: its value and three steps on the straight line to the next one. The last code holds its value.
template <typename To>
void CopyQuarters(Curve<To, 1024>& to, const Curve<int, 256>& from, double divisor = 1)
{
    for (int i = 0; i < 1024; ++i) {
        const int value = from.values[i / 4];
        const int rise = i < 1020 ? from.values[i / 4 + 1] - value : 0;
        if constexpr (std::is_integral_v<To>)
            to.values[i] = value + rise * (i % 4) / 4;
        else
            to.values[i] = static_cast<To>(static_cast<To>(value + rise * (i % 4) / 4.0) / divisor);
    }
}
