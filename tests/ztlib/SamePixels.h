#pragma once

#include "platform/ui/Canvas.h"

#include <algorithm>

inline bool SamePixels(const Picture& a, const Picture& b)
{
    if (a.PixelWidth() != b.PixelWidth() || a.PixelHeight() != b.PixelHeight())
        return false;
    for (int y = 0; y < a.PixelHeight(); ++y)
        if (!std::equal(a.Pixels() + y * a.Stride(), a.Pixels() + y * a.Stride() + a.PixelWidth(),
                        b.Pixels() + y * b.Stride()))
            return false;
    return true;
}
