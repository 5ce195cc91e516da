#pragma once

#include <optional>

// What a unit says again on page after page: which variant it is, how its pages are laid out. The first word counts at
// once, another one when two pages in a row have it, for a single frame may be spoilt. Who asks leaves out the pages that
// are all zeros: a unit that has just started does not know yet.
template <class T>
class Told
{
public:
    void Hear(T word)
    {
        if (!m_counts || m_last == word)
            m_counts = word;
        m_last = word;
    }
    bool Is(T word) const { return m_counts == word; } // false also while nothing has been told
    T Or(T untold) const { return m_counts.value_or(untold); }

private:
    std::optional<T> m_counts, m_last;
};
