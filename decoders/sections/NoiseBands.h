#pragma once

#include "proto/FrameBytes.h"

#include <array>

// Group 8: the noise of the system in 25 frequency bands and overall. Command code 31, one byte a level from byte 4 on.
class NoiseBands
{
public:
    static constexpr int kUnknown = -1;

    // overall: what is shown before a page has told it. Some families send the bands without it.
    explicit NoiseBands(int overall = 0) { m_level.back() = overall; }

    void Decode(FrameBytes frame);
    void Post() const;
    static void PostLabels();

private:
    std::array<int, 26> m_level{};
};
