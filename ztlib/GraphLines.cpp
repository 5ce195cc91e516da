#include "ztlib/GraphLines.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace
{
// Strokes may end this far outside the area, so that the edge of a thick pen is right.
constexpr int kOutside = 64;
// Pixel rows of values far outside.
constexpr float kFar = 1 << 24;

struct Extent {
    float first, last, low, high;
};

Extent FindExtent(const float* ring, int capacity, int at, int count)
{
    if (at >= capacity)
        at -= capacity;
    Extent e = {ring[at], ring[at], ring[at], ring[at]};
    auto take = [&](const float* p, const float* end) {
        float low = e.low, high = e.high;
        for (; p != end; ++p) {
            low = std::min(low, *p);
            high = std::max(high, *p);
        }
        e = {e.first, end[-1], low, high};
    };
    const int before = std::min(count, capacity - at);
    take(ring + at, ring + at + before);
    if (before < count)
        take(ring, ring + count - before);
    return e;
}
} // namespace

void GraphLines::FindColumns(const Rows& rows, int width)
{
    const bool same = m_columnsOf.low == rows.low && m_columnsOf.scale == rows.scale && m_columnsWidth == width &&
                      m_columnsOf.count <= rows.count;
    if (!same)
        m_columns.clear();
    m_columnsOf = rows;
    m_columnsWidth = width;
    // One row beyond each edge belongs to it: the line comes from there or goes there.
    int row = m_columns.empty() ? std::max(int(rows.low), 0) : m_columns.back().end;
    while (row < rows.count && (m_columns.empty() || m_columns.back().x < width)) {
        const int x = int((float(row) - rows.low) * rows.scale);
        if (m_columns.empty() || m_columns.back().x != x)
            m_columns.push_back({x, row, row});
        m_columns.back().end = ++row;
    }
}

void GraphLines::FindStrokes(const Area& area, const Rows& rows, const Line& line, Stroke* strokes,
                             std::size_t from) const
{
    auto yOf = [&](float v) {
        if (line.steps)
            v = v > 0 ? line.on : line.off;
        return area.height - 1 - int(std::clamp((v - line.low) * line.scale, -kFar, kFar));
    };
    auto cover = [&](int x, int top, int bottom) {
        if (unsigned(x) >= unsigned(area.width))
            return;
        Stroke& s = strokes[x];
        s.top = std::int16_t(std::clamp<int>(top, -kOutside, s.top));
        s.bottom = std::int16_t(std::clamp<int>(bottom, s.bottom, area.height + kOutside));
    };
    // The columns between two neighbours further apart, and what the line covers of their own columns.
    auto bridge = [&](int x, int y, int toX, int toY) {
        const std::int64_t dx = toX - x, dy = std::abs(toY - y), side = toY < y ? -1 : 1;
        const std::int64_t begin = std::max(0, -x), end = std::min<std::int64_t>(dx, area.width - 1 - x);
        for (std::int64_t i = begin; i <= end; ++i) {
            std::int64_t a = 0, b = 0;
            if (dx >= dy) {
                a = b = (2 * i * dy + dx - 1) / (2 * dx);
            } else {
                a = i == 0 ? 0 : (2 * i * dy - dy + 2 * dx) / (2 * dx);
                b = i == dx ? dy : (2 * i * dy + dy + 2 * dx) / (2 * dx) - 1;
            }
            const int ya = int(y + side * a), yb = int(y + side * b);
            cover(x + int(i), std::min(ya, yb), std::max(ya, yb));
        }
    };

    int lastX = 0, lastY = 0, top = 0, bottom = -1; // of the column before
    bool begun = from > 0;
    if (begun) {
        const Column& c = m_columns[from - 1];
        lastX = c.x;
        lastY = top = bottom = yOf(line.ring[(rows.front + c.end - 1) % rows.capacity]);
    }
    for (std::size_t i = from; i < m_columns.size(); ++i) {
        const Column& c = m_columns[i];
        const Extent e = FindExtent(line.ring, rows.capacity, rows.front + c.first, c.end - c.first);
        const int a = yOf(e.high), b = yOf(e.low), first = yOf(e.first);
        int newTop = std::min(a, b), newBottom = std::max(a, b);
        if (begun) {
            const int rise = first - lastY;
            if (line.steps) {
                for (int x = std::max(lastX + 1, 0); x < std::min(c.x, area.width); ++x)
                    cover(x, lastY, lastY);
                newTop = std::min(newTop, lastY);
                newBottom = std::max(newBottom, lastY);
            } else if (c.x - lastX > 1) {
                bridge(lastX, lastY, c.x, first);
            } else if (rise > 0) {
                bottom = std::max(bottom, lastY + rise / 2);
                newTop = std::min(newTop, first - (rise - 1) / 2);
            } else if (rise < 0) {
                top = std::min(top, lastY + rise / 2);
                newBottom = std::max(newBottom, first - (rise + 1) / 2);
            }
            cover(lastX, top, bottom);
        }
        begun = true;
        lastX = c.x;
        lastY = yOf(e.last);
        top = newTop;
        bottom = newBottom;
    }
    if (begun)
        cover(lastX, top, bottom);
}

void GraphLines::Paint(const Area& area, const std::vector<Line>& lines, int from)
{
    const std::size_t width = std::size_t(area.width);
    m_next.resize(m_painted.size());
    m_changed.assign(width, 0);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const Stroke* thin = &m_strokes[i * width];
        const Stroke* old = &m_painted[i * width];
        Stroke* next = &m_next[i * width];
        const int pen = lines[i].pen, before = pen / 2, after = pen - 1 - before;
        for (int x = from; x < area.width; ++x) {
            int top = thin[x].top, bottom = thin[x].bottom;
            for (int n = std::max(x - after, 0); n <= std::min(x + before, area.width - 1); ++n) {
                top = std::min<int>(top, thin[n].top);
                bottom = std::max<int>(bottom, thin[n].bottom);
            }
            if (pen > 0 && top <= bottom) {
                top = std::max(top - before, 0);
                bottom = std::min(bottom + after, area.height - 1);
            }
            next[x] = pen > 0 && top <= bottom ? Stroke{std::int16_t(top), std::int16_t(bottom)} : Stroke();
            m_changed[std::size_t(x)] |= next[x] != old[x];
        }
    }
    for (std::size_t i = 0; i < lines.size(); ++i) {
        for (int x = from; x < area.width; ++x) {
            if (!m_changed[std::size_t(x)])
                continue;
            Stroke& old = m_painted[i * width + std::size_t(x)];
            std::ptrdiff_t at = std::ptrdiff_t(old.top) * area.stride + x;
            for (int y = old.top; y <= old.bottom; ++y, at += area.stride)
                area.pixels[at] = area.ground[at];
        }
    }
    for (std::size_t i = 0; i < lines.size(); ++i) {
        for (int x = from; x < area.width; ++x) {
            if (!m_changed[std::size_t(x)])
                continue;
            const Stroke s = m_painted[i * width + std::size_t(x)] = m_next[i * width + std::size_t(x)];
            std::uint32_t* p = area.pixels + std::ptrdiff_t(s.top) * area.stride + x;
            for (int y = s.top; y <= s.bottom; ++y, p += area.stride)
                *p = lines[i].pixel;
        }
    }
}

void GraphLines::Draw(const Area& area, const Rows& rows, const std::vector<Line>& lines)
{
    for (int y = 0; y < area.height; ++y) {
        const std::ptrdiff_t at = std::ptrdiff_t(y) * area.stride;
        std::memcpy(area.pixels + at, area.ground + at, std::size_t(area.width) * sizeof(std::uint32_t));
    }
    m_painted.assign(lines.size() * std::size_t(area.width), {});
    Follow(area, rows, lines, 0);
}

void GraphLines::Follow(const Area& area, const Rows& rows, const std::vector<Line>& lines, int firstNew)
{
    FindColumns(rows, area.width);
    // The line goes on from the last row that was there.
    std::size_t from = 0;
    if (firstNew > 0) {
        from = m_columns.size();
        while (from > 0 && m_columns[from - 1].end >= firstNew)
            --from;
    }
    const int x = from < m_columns.size() ? std::clamp(m_columns[from].x, 0, area.width) : 0;
    m_strokes.resize(m_painted.size());
    int pen = 0;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        Stroke* strokes = &m_strokes[i * std::size_t(area.width)];
        std::fill(strokes + x, strokes + area.width, Stroke());
        if (lines[i].pen > 0)
            FindStrokes(area, rows, lines[i], strokes, from);
        pen = std::max(pen, lines[i].pen);
    }
    Paint(area, lines, std::max(x - pen - 1, 0));
}
