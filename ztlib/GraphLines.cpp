#include "ztlib/GraphLines.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>

namespace
{
// Strokes may end this far outside the area, so that the edge of a thick pen is right.
constexpr int kOutside = 64;
// Pixel rows of values far outside.
constexpr float kFar = 1 << 24;

struct Extent {
    float first, last, low, high; // low > high: no row has a value
};

Extent FindExtent(const float* ring, int capacity, int at, int count)
{
    Extent e = {ring[at], ring[at], INFINITY, -INFINITY};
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

void GraphLines::FindColumns(std::int64_t from, int width)
{
    m_columns.clear();
    // The first row beyond the right edge belongs to it: the line goes there.
    const std::int64_t end = m_dropped + m_rows.count;
    for (m_end = from; m_end < end && (m_columns.empty() || m_columns.back().x < width); ++m_end) {
        const int x = XOf(m_end);
        if (m_columns.empty() || m_columns.back().x != x)
            m_columns.push_back({x, m_end, m_end});
        m_columns.back().end = m_end + 1;
    }
}

void GraphLines::FindStrokes(const Area& area, const Line& line, Stroke* strokes, bool goesOn) const
{
    auto placeOf = [&](std::int64_t row) { return int((m_rows.front + row - m_dropped) % m_rows.capacity); };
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
    if (goesOn) {
        const std::int64_t last = m_columns[0].first - 1;
        lastX = XOf(last);
        const float v = line.ring[placeOf(last)];
        goesOn = !std::isnan(v);
        if (goesOn)
            lastY = top = bottom = yOf(v);
    }
    for (const Column& c : m_columns) {
        const Extent e = FindExtent(line.ring, m_rows.capacity, placeOf(c.first), int(c.end - c.first));
        if (e.low > e.high) {
            goesOn = false;
            continue;
        }
        const int a = yOf(e.high), b = yOf(e.low);
        int newTop = std::min(a, b), newBottom = std::max(a, b);
        if (goesOn && !std::isnan(e.first)) {
            const int first = yOf(e.first), rise = first - lastY;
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
        }
        if (top <= bottom)
            cover(lastX, top, bottom);
        goesOn = !std::isnan(e.last);
        lastX = c.x;
        if (goesOn)
            lastY = yOf(e.last);
        top = newTop;
        bottom = newBottom;
    }
    if (top <= bottom)
        cover(lastX, top, bottom);
}

void GraphLines::Paint(const Area& area, const std::vector<Line>& lines, int from, int to)
{
    const std::size_t width = std::size_t(area.width);
    m_next.resize(m_painted.size());
    m_changed.assign(width, 0);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const Stroke* thin = &m_strokes[i * width];
        const Stroke* old = &m_painted[i * width];
        Stroke* next = &m_next[i * width];
        const int pen = lines[i].pen, before = pen / 2, after = pen - 1 - before;
        for (int x = from; x < to; ++x) {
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
        for (int x = from; x < to; ++x) {
            if (!m_changed[std::size_t(x)])
                continue;
            Stroke& old = m_painted[i * width + std::size_t(x)];
            std::ptrdiff_t at = std::ptrdiff_t(old.top) * area.stride + x;
            for (int y = old.top; y <= old.bottom; ++y, at += area.stride)
                area.pixels[at] = area.ground[at];
        }
    }
    for (std::size_t i = 0; i < lines.size(); ++i) {
        for (int x = from; x < to; ++x) {
            if (!m_changed[std::size_t(x)])
                continue;
            const Stroke s = m_painted[i * width + std::size_t(x)] = m_next[i * width + std::size_t(x)];
            std::ptrdiff_t at = std::ptrdiff_t(s.top) * area.stride + x;
            for (int y = s.top; y <= s.bottom; ++y, at += area.stride)
                area.pixels[at] = lines[i].pixel;
        }
    }
}

void GraphLines::Draw(const Area& area, const Rows& rows, const std::vector<Line>& lines)
{
    m_rows = rows;
    m_dropped = m_shift = 0;
    m_strokes.assign(lines.size() * std::size_t(area.width), {});
    m_painted.assign(m_strokes.size(), {});
    m_first = std::max(int(rows.low), 0);
    FindColumns(m_first, area.width);
    for (std::size_t i = 0; i < lines.size(); ++i)
        FindStrokes(area, lines[i], &m_strokes[i * std::size_t(area.width)], false);
    Paint(area, lines, 0, area.width);
}

int GraphLines::Follow(const Area& area, const Rows& rows, const std::vector<Line>& lines, int added)
{
    // The line goes on from the last column inside.
    std::int64_t from = m_end;
    while (from > m_first && XOf(from - 1) >= area.width)
        --from;
    for (const int x = XOf(from - 1); from > m_first && XOf(from - 1) == x;)
        --from;
    const bool goesOn = from > m_first;

    const std::int64_t dropped = m_dropped + m_rows.count + added - rows.count;
    if (from - goesOn < dropped || lines.empty()) {
        for (int y = 0; y < area.height; ++y) {
            const std::ptrdiff_t at = std::ptrdiff_t(y) * area.stride;
            std::memcpy(area.pixels + at, area.ground + at, std::size_t(area.width) * sizeof(std::uint32_t));
        }
        Draw(area, rows, lines);
        return 0;
    }
    m_rows = rows;
    m_dropped = dropped;
    const int shift = int(std::ceil(double(dropped) * rows.scale)), step = std::min(shift - m_shift, area.width);
    m_shift = shift;
    FindColumns(from, area.width);
    if (m_columns.empty())
        return area.width; // the view begins behind the newest row
    const int x = std::clamp(XOf(from), 0, area.width);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        Stroke* strokes = &m_strokes[i * std::size_t(area.width)];
        std::copy(strokes + step, strokes + area.width, strokes);
        std::fill(strokes + x, strokes + area.width, Stroke());
        FindStrokes(area, lines[i], strokes, goesOn);
    }
    const int pen = std::ranges::max(lines, {}, &Line::pen).pen;
    const int first = step > 0 ? 0 : std::max(x - 1 - pen, 0);
    Paint(area, lines, first, step > 0 ? area.width : std::min(m_columns.back().x + pen, area.width));
    return first;
}
