#pragma once

#include <array>
#include <initializer_list>

// Command codes or page numbers, for the record of a class: {{10, 17}, 31, 43}.
class CodeSet
{
public:
    struct Range {
        constexpr Range(int code) : first(code), last(code) {}
        constexpr Range(int from, int to) : first(from), last(to) {}
        int first, last;
    };

    constexpr CodeSet(std::initializer_list<Range> ranges = {})
    {
        for (const Range range : ranges)
            for (int code = range.first; code <= range.last; ++code)
                m_has[code] = true;
    }
    constexpr bool Has(int code) const { return code >= 0 && code < int(m_has.size()) && m_has[code]; }

private:
    std::array<bool, 256> m_has{};
};
