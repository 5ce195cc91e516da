#pragma once

#include "proto/CommandState.h"

#include <cstdint>
#include <optional>
#include <span>

// Commands go out twice, for the units do not acknowledge them: a whole list, then once more from its beginning.
class SendTwice
{
public:
    void Restart() { m_place = m_pass = 0; }
    bool Repeats() const { return m_pass > 0; } // the group that Next has given goes out for the last time

    bool WasThrough(std::span<const std::uint8_t> groups) const { return Repeats() || IsAtEnd(groups); } // once
    bool IsThrough(std::span<const std::uint8_t> groups) const { return Repeats() && IsAtEnd(groups); }

    // The next group of a list that ends with kEndOfGroups or with its last entry. Nothing: all has gone out, or there
    // was nothing to send. The walk is then at its beginning again.
    std::optional<int> Next(std::span<const std::uint8_t> groups)
    {
        if (IsAtEnd(groups)) {
            m_place = 0;
            ++m_pass;
        }
        if (m_pass >= 2 || IsAtEnd(groups)) {
            Restart();
            return std::nullopt;
        }
        return groups[m_place++];
    }

private:
    bool IsAtEnd(std::span<const std::uint8_t> groups) const
    {
        return m_place >= groups.size() || groups[m_place] == kEndOfGroups;
    }

    std::size_t m_place = 0;
    int m_pass = 0;
};
