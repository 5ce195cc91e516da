#pragma once

#include <cstdint>
#include <vector>

// Draws the lines of a graph into the pixels of a picture. All places are device pixels of the data area, x from its
// left edge, y from its top.
//
// Many rows share a pixel column. Instead of a piece of line from row to row, each line gets one upright stroke a
// column: from its smallest to its largest value there, and half the way to its neighbours. The pixels are the same.
//
// New rows cost no more than the columns that they fall into. Once the ring drops its oldest rows, the lines go to the
// left by whole pixels, so that most new rows still touch the last column alone; they then lie less than a pixel left
// of their exact place.
class GraphLines
{
public:
    // The data area in two pictures of the same size: what lies under the lines, and where they are painted.
    struct Area {
        const std::uint32_t* ground = nullptr;
        std::uint32_t* pixels = nullptr;
        int stride = 0, width = 0, height = 0;
    };
    // Row r stands at (front + r) % capacity of every ring, and in pixel column trunc((r - low) * scale).
    struct Rows {
        int front = 0, count = 0, capacity = 1;
        double low = 0, scale = 1;
    };
    struct Line {
        const float* ring = nullptr; // not a number: a gap in the line
        float low = 0, scale = 1;    // a value v lies trunc((v - low) * scale) above the lowest pixel row
        bool steps = false;          // values above 0 lie at `on`, others at `off`; drawn first across, then up or down
        float on = 0, off = 0;
        int pen = 1; // pixels; 0: not drawn
        std::uint32_t pixel = 0;
    };

    // All lines. The pixels hold nothing but the ground yet.
    void Draw(const Area& area, const Rows& rows, const std::vector<Line>& lines);
    // The same area, scales and lines after `added` more rows. Returns the first pixel column that has changed.
    int Follow(const Area& area, const Rows& rows, const std::vector<Line>& lines, int added);

private:
    // Rows are counted on from the oldest one at the last Draw.
    struct Column {
        int x = 0;
        std::int64_t first = 0, end = 0;
    };
    // Upright, both ends included; none while top > bottom.
    struct Stroke {
        std::int16_t top = INT16_MAX, bottom = INT16_MIN;
        friend bool operator==(const Stroke&, const Stroke&) = default;
    };

    int XOf(std::int64_t row) const { return int((double(row) - m_rows.low) * m_rows.scale) - m_shift; }
    void FindColumns(std::int64_t from, int width);
    void FindStrokes(const Area& area, const Line& line, Stroke* strokes, bool goesOn) const;
    void Paint(const Area& area, const std::vector<Line>& lines, int from, int to);

    Rows m_rows;
    std::int64_t m_dropped = 0; // rows since the last Draw
    int m_shift = 0;            // pixels
    std::int64_t m_first = 0;   // drawn
    std::int64_t m_end = 0;     // behind the last one drawn
    std::vector<Column> m_columns;
    std::vector<Stroke> m_strokes; // as many for each line as the area is wide, for a pen of one pixel
    std::vector<Stroke> m_painted; // the same, as thick as the pen
    std::vector<Stroke> m_next;    // what m_painted becomes
    std::vector<std::uint8_t> m_changed;
};
