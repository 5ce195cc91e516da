#pragma once

#include <cstdint>
#include <vector>

// Draws the lines of a graph into the pixels of a picture. All places are device pixels of the data area, x from its
// left edge, y from its top.
//
// Many rows share a pixel column. Instead of a piece of line from row to row, each line gets one upright stroke a
// column: from its smallest to its largest value there, and half the way to its neighbours. The pixels are the same.
// Strokes are remembered, so that after a new row only the columns that look different are painted.
class GraphLines
{
public:
    // The data area in two pictures of the same size: what lies under the lines, and where they are painted.
    struct Area {
        const std::uint32_t* ground = nullptr;
        std::uint32_t* pixels = nullptr;
        int stride = 0, width = 0, height = 0;
        friend bool operator==(const Area&, const Area&) = default;
    };
    // Row r stands at (front + r) % capacity of every ring, and at pixel column trunc((r - low) * scale).
    struct Rows {
        int front = 0, count = 0, capacity = 1;
        float low = 0, scale = 1;
    };
    struct Line {
        const float* ring = nullptr;
        float low = 0, scale = 1; // a value v lies trunc((v - low) * scale) above the lowest pixel row
        bool steps = false;       // two levels: values above 0 are drawn at `on`, others at `off`, first across, then up
        float on = 0, off = 0;
        int pen = 1; // pixels; 0: not drawn
        std::uint32_t pixel = 0;
    };

    // All lines on fresh ground.
    void Draw(const Area& area, const Rows& rows, const std::vector<Line>& lines);
    // The same area and the same lines with new rows from `firstNew` on; 0: all rows have moved.
    void Follow(const Area& area, const Rows& rows, const std::vector<Line>& lines, int firstNew);

private:
    // Rows of one pixel column.
    struct Column {
        int x = 0, first = 0, end = 0;
    };
    // Upright, both ends included; none while top > bottom.
    struct Stroke {
        std::int16_t top = INT16_MAX, bottom = INT16_MIN;
        friend bool operator==(const Stroke&, const Stroke&) = default;
    };

    void FindColumns(const Rows& rows, int width);
    void FindStrokes(const Area& area, const Rows& rows, const Line& line, Stroke* strokes, std::size_t from) const;
    void Paint(const Area& area, const std::vector<Line>& lines, int from);

    std::vector<Column> m_columns;
    Rows m_columnsOf; // what they were made for
    int m_columnsWidth = 0;
    std::vector<Stroke> m_strokes; // width of the area a line, for a pen of one pixel
    std::vector<Stroke> m_painted; // the same, as thick as the pen
    std::vector<Stroke> m_next;    // what m_painted becomes
    std::vector<std::uint8_t> m_changed;
};
