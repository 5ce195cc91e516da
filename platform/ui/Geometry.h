#pragma once

#include <algorithm>
#include <cstdint>

// Logical pixels at 96 to the inch. On a dense screen the layer enlarges everything evenly.

struct Point {
    int x = 0, y = 0;
    friend bool operator==(const Point&, const Point&) = default;
};

struct Size {
    int width = 0, height = 0;
    friend bool operator==(const Size&, const Size&) = default;
};

// Right and bottom edge are excluded.
struct Rect {
    int left = 0, top = 0, right = 0, bottom = 0;

    static constexpr Rect At(int x, int y, int width, int height) { return {x, y, x + width, y + height}; }
    static constexpr Rect At(Point p, Size s) { return {p.x, p.y, p.x + s.width, p.y + s.height}; }
    constexpr int Width() const { return right - left; }
    constexpr int Height() const { return bottom - top; }
    constexpr Point Corner() const { return {left, top}; }
    constexpr Size Extent() const { return {Width(), Height()}; }
    constexpr bool Empty() const { return right <= left || bottom <= top; }
    constexpr bool Has(Point p) const { return p.x >= left && p.x < right && p.y >= top && p.y < bottom; }
    constexpr Rect Moved(int dx, int dy) const { return {left + dx, top + dy, right + dx, bottom + dy}; }
    constexpr Rect Shrunk(int dx, int dy) const { return {left + dx, top + dy, right - dx, bottom - dy}; }
    constexpr Rect Shrunk(int d) const { return Shrunk(d, d); }
    constexpr Rect Shared(Rect r) const
    {
        return {std::max(left, r.left), std::max(top, r.top), std::min(right, r.right), std::min(bottom, r.bottom)};
    }
    friend bool operator==(const Rect&, const Rect&) = default;
};

// 0xRRGGBB.
using Colour = std::uint32_t;
constexpr Colour kNoColour = 0xFFFFFFFF;
constexpr Colour Rgb(int red, int green, int blue)
{
    return Colour(red) << 16 | Colour(green) << 8 | Colour(blue);
}
// `part` of 256 of b, the rest a.
constexpr Colour Mix(Colour a, Colour b, int part)
{
    auto mix = [&](int shift) {
        const int x = int(a >> shift & 0xFF), y = int(b >> shift & 0xFF);
        return Colour(x + (y - x) * part / 256) << shift;
    };
    return mix(16) | mix(8) | mix(0);
}

constexpr Colour kBlack = 0x000000, kWhite = 0xFFFFFF;
constexpr Colour kFaceColour = 0xF0F0F0;                                       // ground of plain dialogs
constexpr Colour kHighlightColour = 0xF80092, kHighlightTextColour = 0xFFFFFF; // the accent of the program
