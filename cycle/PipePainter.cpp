#include "cycle/CircuitPainter.h"

#include "res/Colours.h"

#include <cmath>
#include <numbers>

// Pipes. Junctions, crossings and arrows are not described: they follow from where the pipes run.
namespace Cycle
{
namespace
{
// clang-format off
constexpr struct {
    Colour colour;
    const char* name;
} kFlows[] = { // in the order of Flow
    {Look::kHotGas,  "TXT_CY_FLOW_HOT_GAS"},
    {Look::kLiquid,  "TXT_CY_FLOW_LIQUID"},
    {0x35BDD6,       "TXT_CY_FLOW_WET"},
    {Look::kSuction, "TXT_CY_FLOW_SUCTION"},
    {0x9259CF,       "TXT_CY_FLOW_INJECTION"},
    {Look::kOil,     "TXT_CY_FLOW_OIL"},
    {0x14996B,       "TXT_CY_FLOW_WATER"},
    {0x86AD1F,       "TXT_CY_FLOW_COOLING_WATER"},
    {0xE0609E,       "TXT_CY_FLOW_HOT_WATER"},
    {0x14996B,       "TXT_CY_FLOW_ENGINE_COOLANT"},
    {0x7FA8E0,       "TXT_CY_FLOW_VAPOUR"},
    {0xB58BE0,       "TXT_CY_FLOW_WEAK_SOLUTION"},
    {0x5F2A96,       "TXT_CY_FLOW_STRONG_SOLUTION"},
    {Look::kHotGas,  "TXT_CY_FLOW_STEAM"},
    {0xCDB400,       "TXT_CY_FLOW_FUEL"},
    {0x858585,       "TXT_CY_FLOW_EXHAUST"},
    {0x2E373E,       "TXT_CY_FLOW_DRIVE"},
    {0x98A2AB,       "TXT_CY_FLOW_UNKNOWN"},
    {0xB9C0C6,       "TXT_CY_FLOW_IDLE"},
};
// clang-format on
static_assert(std::size(kFlows) == std::size_t(Flow::Idle) + 1);

// A straight piece, in the direction of its flow.
struct Piece {
    Point from, to;
    Flow flow;
    int half; // of its width

    bool Upright() const { return from.x == to.x; }
    int Length() const { return std::abs(to.x - from.x) + std::abs(to.y - from.y); }
    Point Step() const { return {(to.x > from.x) - (to.x < from.x), (to.y > from.y) - (to.y < from.y)}; }
    Point At(int way) const { return {from.x + Step().x * way, from.y + Step().y * way}; }
    bool Passes(Point p) const { return Touches(Between(from, to), p) && p != from && p != to; }
};

std::vector<Piece> PiecesOf(const Circuit& circuit, bool heating)
{
    std::vector<Piece> pieces;
    for (const Pipe& pipe : circuit.pipes)
        for (std::size_t i = 1; i < pipe.through.size(); ++i) {
            Piece piece{pipe.through[i - 1], pipe.through[i], pipe.run.In(heating), pipe.run.thin ? 1 : 2};
            if (heating && pipe.run.reverses)
                std::swap(piece.from, piece.to);
            pieces.push_back(piece);
        }
    // A branch ends under the pipe that it joins.
    std::ranges::stable_sort(pieces, {}, &Piece::half);
    return pieces;
}

// The upright pipe runs on, the level one is broken.
void PaintCrossings(Canvas& canvas, std::span<const Piece> pieces, std::vector<Rect>& taken)
{
    for (const Piece& over : pieces)
        for (const Piece& under : pieces) {
            const Point p{over.from.x, under.from.y};
            if (!over.Upright() || under.Upright() || !over.Passes(p) || !under.Passes(p))
                continue;
            canvas.Fill(Around(p, 2 * over.half + 8, 2 * under.half), Look::kPage);
            canvas.Fill(Around(p, 2 * over.half, 2 * under.half), ColourOf(over.flow));
            taken.push_back(Around(p, 12, 12));
        }
}

void PaintJunctions(Canvas& canvas, const Circuit& circuit, std::span<const Piece> pieces, std::vector<Rect>& taken)
{
    for (const Pipe& pipe : circuit.pipes)
        for (const Point p : {pipe.through.front(), pipe.through.back()}) {
            int ways = 0;
            const Piece* main = nullptr;
            for (const Piece& piece : pieces) {
                const int more = piece.Passes(p) ? 2 : p == piece.from || p == piece.to;
                ways += more;
                if (more && (!main || more == 2 || piece.half > main->half))
                    main = &piece;
            }
            if (ways < 3)
                continue;
            const double radius = main->half + 2.5;
            canvas.Ellipse(p.x - radius, p.y - radius, 2 * radius, 2 * radius, ColourOf(main->flow));
            taken.push_back(Around(p, 10, 10));
        }
}

void PaintArrow(Canvas& canvas, const Piece& piece, int way)
{
    const Point p = piece.At(way), step = piece.Step();
    const double length = 3 + 1.7 * piece.half, width = 2.4 + 2 * piece.half;
    auto at = [&](double along, double across) {
        return PointF{p.x + step.x * along - step.y * across, p.y + step.y * along + step.x * across};
    };
    const PointF head[] = {at(length + 1, 0), at(-length + 1, width), at(-length + 1, -width)};
    canvas.Shape(head, ColourOf(piece.flow));
}

// One in the middle of the longest free stretch, and one on every long stretch.
void PaintArrows(Canvas& canvas, const Piece& piece, std::span<const Rect> taken)
{
    constexpr int kShortest = 24, kLong = 100;
    if (piece.flow == Flow::Idle || piece.flow == Flow::Drive || piece.flow == Flow::Unknown)
        return;
    std::vector<Rect> near;
    std::ranges::copy_if(taken, std::back_inserter(near),
                         [&](Rect r) { return !r.Shared(Between(piece.from, piece.to).Shrunk(-1)).Empty(); });
    int begin = 0, longest = 0, middle = 0;
    for (int way = 0; way <= piece.Length(); ++way) {
        if (way < piece.Length() && std::ranges::none_of(near, [&](Rect r) { return Touches(r, piece.At(way)); }))
            continue;
        if (way - begin >= kLong)
            PaintArrow(canvas, piece, (begin + way) / 2);
        if (way - begin > longest) {
            longest = way - begin;
            middle = (begin + way) / 2;
        }
        begin = way;
    }
    if (longest >= kShortest && longest < kLong)
        PaintArrow(canvas, piece, middle);
}
} // namespace

Colour ColourOf(Flow flow)
{
    return kFlows[int(flow)].colour;
}

const char* NameOf(Flow flow)
{
    return kFlows[int(flow)].name;
}

void PaintPipes(Canvas& canvas, const Circuit& circuit, bool heating)
{
    const std::vector<Piece> pieces = PiecesOf(circuit, heating);
    for (const Piece& piece : pieces)
        canvas.Fill(Between(piece.from, piece.to).Shrunk(-piece.half), ColourOf(piece.flow));

    std::vector<Rect> taken; // no arrow stands there
    for (const Part& part : circuit.parts)
        taken.push_back(part.place);
    for (const Reading& reading : circuit.readings)
        if (reading.sensor)
            taken.push_back(Around(*reading.sensor, 10, 10));
    PaintCrossings(canvas, pieces, taken);
    PaintJunctions(canvas, circuit, pieces, taken);
    for (const Piece& piece : pieces)
        PaintArrows(canvas, piece, taken);
}

void PaintPassage(Canvas& canvas, const Passage& passage, bool heating)
{
    const Piece way{passage.begin, passage.end};
    const Point step = way.Step();
    // Wide passages are tubes with bends, narrow ones a zigzag.
    const bool bends = passage.swing >= 10;
    const double lead = bends ? 8 : 5, inner = way.Length() - 2 * lead;
    const int turns = std::max(2, int(inner / (bends ? 12 : 7)));
    const double pitch = inner / turns, radius = pitch / 2;
    auto at = [&](double along, double across) {
        return PointF{way.from.x + step.x * along + step.y * across, way.from.y + step.y * along - step.x * across};
    };
    const Colour from = ColourOf(passage.from.In(heating)), to = ColourOf(passage.to.In(heating));
    for (int turn = 0; turn < turns; ++turn) {
        const double start = lead + turn * pitch, side = turn % 2 ? -1 : 1;
        std::vector<PointF> line;
        if (turn == 0)
            line.push_back(at(0, 0));
        line.push_back(at(start, 0));
        constexpr int kBendSteps = 6;
        for (int i = 0; bends && i <= kBendSteps; ++i) {
            const double angle = std::numbers::pi * i / kBendSteps;
            line.push_back(at(start + radius - radius * std::cos(angle),
                              side * (passage.swing - radius + radius * std::sin(angle))));
        }
        if (!bends)
            line.push_back(at(start + radius, side * passage.swing));
        line.push_back(at(start + pitch, 0));
        if (turn == turns - 1)
            line.push_back(at(way.Length(), 0));
        canvas.Stroke(line, bends ? 3 : 2, Mix(from, to, 256 * turn / (turns - 1)));
    }
}
} // namespace Cycle
