#pragma once

#include <utility>

// What a page has brought for the record of a unit. Until that page has come the value is unknown, and so is all that
// is made of it: a page may be lost, or never come, and a 0 would show as 220 degrees.

inline bool g_unknownRead = false; // Reported: an unknown one has been read. Derive takes it

template <class T>
class Reported
{
public:
    Reported() = default;
    Reported(T value) : m_value(value), m_known(true) {}

    // To be read within a Derive, as all cells of a table are. Elsewhere an unknown value counts as 0.
    operator T() const
    {
        g_unknownRead |= !m_known;
        return m_value;
    }
    bool IsKnown() const { return m_known; }
    T Or(T unknown) const { return m_known ? m_value : unknown; }

private:
    T m_value{};
    bool m_known = false;
};

// What `make` makes of fields: unknown when it has read one that is.
template <class Make>
auto Derive(Make make) -> Reported<decltype(make())>
{
    const bool before = std::exchange(g_unknownRead, false);
    Reported<decltype(make())> made = make();
    if (std::exchange(g_unknownRead, before))
        made = {};
    return made;
}

// What a curve says at the code of a sensor.
template <class Curve>
auto At(const Curve& curve, Reported<int> code)
{
    return Derive([&] { return curve[code]; });
}

inline Reported<int> Times(Reported<int> steps, int step)
{
    return Derive([&] { return steps * step; });
}
