#include "ztlib/GraphLines.h"

#include "platform/ui/Canvas.h"
#include "tests/support/WindowTest.h"

#include <cmath>
#include <ostream>

namespace
{
constexpr int kWidth = 90, kHeight = 60;
constexpr Colour kLineColour = 0x123456;

struct Case {
    const char* name;
    int capacity;
    int inserted; // rows at the first drawing
    int later;    // rows one by one after it
    float low;    // x range
    float span;
    bool steps = false;
    int pen = 1;
    friend std::ostream& operator<<(std::ostream& out, const Case& c) { return out << c.name; }
};

float ValueOf(int row)
{
    // Smooth, noisy and jumping stretches, and some far outside the area.
    if (row % 97 == 50)
        return 1e30f;
    const float wave = 50 + 40 * std::sin(float(row) / 23);
    return row / 40 % 3 == 0   ? wave
           : row / 40 % 3 == 1 ? wave + float(row * 7919 % 31) - 15
                               : float(row * 31 % 130 - 10);
}

class GraphLinesTest : public WindowTest, public testing::WithParamInterface<Case>
{
protected:
    static std::uint32_t Ground(int x, int y) { return 0xFF000000u | Colour(x * 1000 + y); }

    // The plain way: a piece of line from row to row, then the pen set on each of its pixels.
    static Picture DrawPlainly(const Case& c, const std::vector<Point>& points)
    {
        Picture thin({3 * kWidth, 3 * kHeight}, 1);
        {
            Canvas canvas(thin);
            for (std::size_t i = 1; i < points.size(); ++i) {
                const Point a = points[i - 1], b = points[i], corner = {b.x, a.y};
                canvas.Line(a, c.steps ? corner : b, kLineColour);
                if (c.steps)
                    canvas.Line(corner, b, kLineColour);
            }
            if (!points.empty())
                canvas.Fill(Rect::At(points.back(), {1, 1}), kLineColour);
        }
        Picture result({kWidth, kHeight}, 1);
        for (int y = 0; y < kHeight; ++y) {
            for (int x = 0; x < kWidth; ++x) {
                bool hit = false;
                for (int i = 0; i < c.pen * c.pen; ++i)
                    hit |= thin.At({kWidth + x + c.pen / 2 - i % c.pen, kHeight + y + c.pen / 2 - i / c.pen}) ==
                           kLineColour;
                result.Pixels()[y * result.Stride() + x] = hit ? 0xFF000000u | kLineColour : Ground(x, y);
            }
        }
        return result;
    }
};

TEST_P(GraphLinesTest, SameAsLineByLine)
{
    const Case& c = GetParam();
    Picture ground({kWidth, kHeight}, 1);
    for (int y = 0; y < kHeight; ++y) {
        for (int x = 0; x < kWidth; ++x)
            ground.Pixels()[y * ground.Stride() + x] = Ground(x, y);
    }
    Picture picture = ground;
    const GraphLines::Area area = {ground.Pixels(), picture.Pixels(), picture.Stride(), kWidth, kHeight};
    std::vector<float> ring(std::size_t(c.capacity));
    const double scale = kWidth / double(c.span);
    const std::vector<GraphLines::Line> lines = {{.ring = ring.data(),
                                                  .low = 0,
                                                  .scale = kHeight / 100.0f,
                                                  .steps = c.steps,
                                                  .on = 70,
                                                  .off = 20,
                                                  .pen = c.pen,
                                                  .pixel = 0xFF000000u | kLineColour}};
    int inserted = 0;
    auto rowsNow = [&] {
        const int count = std::min(inserted, c.capacity);
        return GraphLines::Rows{(inserted - count) % c.capacity, count, c.capacity, c.low, scale};
    };
    auto insert = [&] {
        ring[std::size_t(inserted % c.capacity)] = c.steps ? float(ValueOf(inserted) > 50) : ValueOf(inserted);
        ++inserted;
    };
    for (int i = 0; i < c.inserted; ++i)
        insert();

    GraphLines graph;
    graph.Draw(area, rowsNow(), lines);
    const int oldest = inserted - rowsNow().count; // at the first drawing
    for (int i = 0; i <= c.later; ++i) {
        if (i > 0) {
            insert();
            graph.Follow(area, rowsNow(), lines, 1);
        }
        if (i % 7 != 0 && i != c.later)
            continue;
        // Rows that have gone since then may still be seen at the left edge.
        const int dropped = inserted - rowsNow().count - oldest, shift = int(std::ceil(dropped * scale));
        std::vector<Point> points;
        for (int row = std::max(int(c.low), 0); oldest + row < inserted; ++row) {
            const float v = ValueOf(oldest + row), shown = c.steps ? (v > 50 ? 70.0f : 20.0f) : v;
            const int up = int(std::clamp(shown * kHeight / 100, -16384.0f, 16384.0f));
            const int x = int((row - double(c.low)) * scale) - shift;
            if (x >= -kWidth)
                points.push_back({kWidth + x, kHeight + kHeight - 1 - up});
            if (x >= kWidth)
                break;
        }
        const Picture plain = DrawPlainly(c, points);
        int different = 0;
        for (int y = 0; y < kHeight; ++y) {
            // A thick pen that stands outside does not reach into the area.
            for (int x = c.pen / 2; x < kWidth - c.pen / 2; ++x)
                different += plain.At({x, y}) != picture.At({x, y});
        }
        ASSERT_EQ(different, 0) << "pixels, after " << i << " rows";
    }
}

std::string NameOf(const testing::TestParamInfo<Case>& test)
{
    return test.param.name;
}

INSTANTIATE_TEST_SUITE_P(
    Views, GraphLinesTest,
    testing::Values(Case{"ManyRowsAPixel", 1000, 600, 0, 0, 1000}, Case{"OneRowAPixel", 1000, 90, 0, 0, 90},
                    Case{"ManyPixelsARow", 1000, 600, 0, 300.5, 12},
                    Case{"BeforeTheFirstRow", 1000, 200, 0, -100, 1000}, Case{"Growing", 1000, 5, 600, 0, 1000},
                    Case{"GrowingZoomed", 1000, 5, 40, 0, 30}, Case{"FullRing", 300, 400, 500, 0, 300},
                    Case{"FullRingZoomed", 300, 400, 60, 250, 50}, Case{"FullRingInThePast", 300, 400, 200, 40, 100},
                    Case{"Steps", 1000, 300, 300, 0, 700, true}, Case{"StepsZoomed", 1000, 300, 0, 200, 20, true},
                    Case{"ThickPen", 300, 200, 300, 0, 300, false, 2},
                    Case{"ThickSteps", 300, 200, 300, 0, 60, true, 3}),
    NameOf);
} // namespace
