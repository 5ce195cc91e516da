#include "cycle/CircuitPainter.h"

#include "res/Paint.h"

// The symbols of the trade.
namespace Cycle
{
namespace
{
constexpr Colour kSteelLight = 0xFAFBFC, kSteel = 0xD3DAE0, kFin = 0xC5CDD4, kDarkField = 0x0B0E11;

// Draws around the centre of a part; for an upright one x and y change places.
struct Pen {
    Canvas& canvas;
    Rect place;
    bool upright;

    PointF At(PointF p) const
    {
        const double x = (place.left + place.right) / 2.0, y = (place.top + place.bottom) / 2.0;
        return upright ? PointF{x + p.y, y + p.x} : PointF{x + p.x, y + p.y};
    }
    std::vector<PointF> At(std::initializer_list<PointF> points) const
    {
        std::vector<PointF> placed;
        for (const PointF p : points)
            placed.push_back(At(p));
        return placed;
    }
    void Line(std::initializer_list<PointF> points, double width = 1.5) const
    {
        canvas.Stroke(At(points), width, kOutline);
    }
    void Figure(std::initializer_list<PointF> points, Colour fill) const
    {
        canvas.Shape(At(points), fill);
        canvas.Stroke(At(points), 1.5, kOutline, true);
    }
    void Disc(PointF centre, double radius) const
    {
        const PointF c = At(centre);
        canvas.Ellipse(c.x - radius, c.y - radius, 2 * radius, 2 * radius, kOutline);
        radius -= 1.5;
        canvas.Ellipse(c.x - radius, c.y - radius, 2 * radius, 2 * radius, kWhite);
    }
    void Body(double radius, Colour top, Colour bottom = kNoColour) const
    {
        canvas.RoundRect(place.left, place.top, place.Width(), place.Height(), radius, kOutline);
        canvas.RoundRect(place.left + 1.5, place.top + 1.5, place.Width() - 3, place.Height() - 3,
                         std::max(radius - 1.5, 0.0), top, bottom);
    }
    void ValveBody(double length, double width, Colour fill) const
    {
        canvas.Shape(At({{-length, -3}, {length, -3}, {length, 3}, {-length, 3}}), Look::kPage);
        Figure({{-length, -width}, {0, 0}, {-length, width}}, fill);
        Figure({{length, -width}, {0, 0}, {length, width}}, fill);
    }
};

// Fins lie across the tubes, plates along the flow.
void PaintExchanger(const Pen& pen, bool rows, int pitch)
{
    pen.Body(3, kWhite);
    const Rect r = pen.place.Shrunk(4);
    for (int y = r.top + 1; rows && y < r.bottom; y += pitch)
        pen.canvas.Fill({r.left, y, r.right, y + 1}, kFin);
    for (int x = r.left + 1; !rows && x < r.right; x += pitch)
        pen.canvas.Fill({x, r.top, x + 1, r.bottom}, kFin);
}

void PaintShell(const Pen& pen, Flow holds)
{
    const Rect r = pen.place;
    const double radius = std::min({r.Width() / 2, r.Height() / 2, 22});
    pen.Body(radius, kSteelLight, holds == Flow::Idle ? kSteel : kSteelLight);
    if (holds == Flow::Idle)
        return;
    pen.canvas.Clip({r.left, r.bottom - 20, r.right, r.bottom});
    pen.Body(radius, Mix(ColourOf(holds), kWhite, 90));
    pen.canvas.Unclip();
}

// A hermetic shell with the sign of a compressor, which narrows towards the discharge.
void PaintCompressor(const Pen& pen)
{
    pen.Body(14, kSteelLight, kSteel);
    const double y = 19 - pen.place.Height() / 2.0;
    pen.Disc({0, y}, 14);
    pen.Line({{-10.5, y + 8}, {-4, y - 12.5}});
    pen.Line({{10.5, y + 8}, {4, y - 12.5}});
}

void PaintImpeller(const Pen& pen)
{
    const double x = pen.place.Width() / 2.0, y = pen.place.Height() / 2.0;
    pen.Figure({{-x, -y}, {x, -y / 2.5}, {x, y / 2.5}, {-x, y}}, kSteel);
    pen.Disc({-6, 0}, 27);
    Rotor(Centred(pen.canvas, pen.place.Moved(-6, 0), 46, kOutline), 7, 0);
}

void PaintEngine(const Pen& pen)
{
    pen.Body(6, kSteelLight, kSteel);
    const double top = 9 - pen.place.Height() / 2.0;
    for (int cylinder = 0; cylinder < 4; ++cylinder) {
        const double x = -24 + 16 * cylinder, piston = top + (cylinder % 3 ? 9 : 3);
        pen.Figure({{x - 6, top}, {x + 6, top}, {x + 6, top + 18}, {x - 6, top + 18}}, kWhite);
        pen.Figure({{x - 3, piston}, {x + 3, piston}, {x + 3, piston + 4}, {x - 3, piston + 4}}, kOutline);
        pen.Line({{x, piston + 4}, {x, top + 24}});
    }
    pen.Line({{-30, top + 24}, {30, top + 24}}, 2);
}

// Hot gas comes from above and suction gas leaves below. In cooling the hot gas turns to the source side, which is the
// left one; of a mirrored valve the right one.
void PaintFourWay(Canvas& canvas, const Part& part, bool heating)
{
    const double radius = part.place.Width() / 2.0;
    Pen{canvas, part.place, false}.Disc({}, radius);
    if (part.holds == Flow::Unknown)
        return;
    const Point c = CentreOf(part.place);
    const bool left = heating == part.flipped;
    const double size = 2 * radius;
    canvas.Arc(left ? c.x - size : c.x, c.y - size, size, size, left ? 90 : 180, 90, 4, ColourOf(Flow::HotGas));
    canvas.Arc(left ? c.x : c.x - size, c.y, size, size, left ? 270 : 0, 90, 4, ColourOf(Flow::Suction));
}

void PaintBurner(const Pen& pen)
{
    pen.Body(4, kSteelLight, kSteel);
    for (const auto& [size, colour] : {std::pair{1.0, Look::kHeat}, {0.55, Look::kWarning}}) {
        std::vector<PointF> flame = {pen.At({0, 13})};
        Curve(flame, pen.At({-20 * size, 11}), pen.At({-4 * size, 13 - 17 * size}), pen.At({1, 13 - 28 * size}));
        Curve(flame, pen.At({3 * size, 13 - 17 * size}), pen.At({20 * size, 11}), pen.At({0, 13}));
        pen.canvas.Shape(flame, colour);
    }
}
} // namespace

void PaintPart(Canvas& canvas, const Part& part, bool heating)
{
    const Pen pen{canvas, part.place, part.upright};
    switch (part.kind) {
    case Kind::AirCoil:
        return PaintExchanger(pen, !part.upright, 4);
    case Kind::Plates:
        return pen.Body(3, kSteelLight, kSteel);
    case Kind::Shell:
        return PaintShell(pen, part.holds);
    case Kind::Casing:
        return pen.Body(4, kWhite);
    case Kind::DarkField:
        return canvas.RoundRect(part.place.left, part.place.top, part.place.Width(), part.place.Height(), 3,
                                kDarkField);
    case Kind::Compressor:
        return PaintCompressor(pen);
    case Kind::Impeller:
        return PaintImpeller(pen);
    case Kind::Engine:
        return PaintEngine(pen);
    case Kind::FourWay:
        return PaintFourWay(canvas, part, heating);
    case Kind::Eev: // the slanted arrow: it regulates
        pen.ValveBody(11, 7, kWhite);
        pen.Line({{-4.5, 9.5}, {3.5, -7.5}}, 1.3);
        return canvas.Shape(pen.At({{5.5, -12}, {0.3, -7.6}, {5.6, -5.2}}), kOutline);
    case Kind::Valve:
        return pen.ValveBody(13, 8, kWhite);
    case Kind::StopValve:
        return pen.ValveBody(7, 5.5, kOutline);
    case Kind::ThreeWay: // the third way is below; of an upright one above
    {
        const Pen level{canvas, part.place, false};
        const double third = part.upright ? -11 : 11;
        level.ValveBody(11, 7, kWhite);
        return level.Figure({{-7, third}, {0, 0}, {7, third}}, kWhite);
    }
    case Kind::Pump: {
        const double tip = part.flipped ? -1 : 1;
        pen.Disc({}, 13);
        return pen.Figure({{-6 * tip, -10}, {11.5 * tip, 0}, {-6 * tip, 10}}, kWhite);
    }
    case Kind::Fan:
        pen.Disc({}, part.place.Width() / 2.0);
        return Rotor(Centred(canvas, part.place, part.place.Width() - 10, 0x8896A1), 4, 0);
    case Kind::Burner:
        return PaintBurner(pen);
    case Kind::Connection:
        return pen.Disc({}, 6);
    case Kind::Switch:
    case Kind::Vessel:
        return;
    }
}
} // namespace Cycle
