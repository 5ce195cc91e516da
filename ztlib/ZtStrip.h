#pragma once

#include "platform/ui/Canvas.h"

// A picture with its faces side by side.
class ZtStrip
{
public:
    // False, and without a picture, when there is none or a face would be smaller than 2x2.
    bool Set(const Picture& picture, int faces);
    void Clear() { *this = {}; }
    int Count() const { return m_count; } // 0: no picture
    Size Face() const { return m_face; }
    void Draw(Canvas& canvas, int face, Point to = {}) const;
    friend bool operator==(const ZtStrip&, const ZtStrip&) = default;

private:
    Picture m_picture;
    Size m_face;
    int m_count = 0;
};
