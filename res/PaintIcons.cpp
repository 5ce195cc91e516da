#include "res/Paint.h"

#include <cmath>
#include <numbers>

namespace
{
constexpr double kDegree = std::numbers::pi / 180;

// A point on a circle; 0 degrees is the top, clockwise.
PointF Around(PointF centre, double radius, double degrees)
{
    return {centre.x + radius * std::sin(degrees * kDegree), centre.y - radius * std::cos(degrees * kDegree)};
}
} // namespace

void Curve(std::vector<PointF>& outline, PointF control1, PointF control2, PointF to)
{
    constexpr int kSteps = 14;
    const PointF from = outline.back();
    for (int i = 1; i <= kSteps; ++i) {
        const double t = double(i) / kSteps, u = 1 - t;
        const double a = u * u * u, b = 3 * u * u * t, c = 3 * u * t * t, d = t * t * t;
        outline.push_back({a * from.x + b * control1.x + c * control2.x + d * to.x,
                           a * from.y + b * control1.y + c * control2.y + d * to.y});
    }
}

void IconPen::Line(std::initializer_list<PointF> points, double width, bool closed) const
{
    std::vector<PointF> placed;
    for (const PointF p : points)
        placed.push_back(At(p));
    canvas.Stroke(placed, Scaled(width), colour, closed);
}

void IconPen::Fill(std::span<const PointF> points) const
{
    std::vector<PointF> placed;
    for (const PointF p : points)
        placed.push_back(At(p));
    canvas.Shape(placed, colour);
}

void IconPen::Disc(double cx, double cy, double radius) const
{
    const PointF corner = At({cx - radius, cy - radius});
    canvas.Ellipse(corner.x, corner.y, Scaled(2 * radius), Scaled(2 * radius), colour);
}

void IconPen::Ring(double cx, double cy, double radius, double width) const
{
    Arc(cx, cy, radius, 0, 360, width);
}

void IconPen::Arc(double cx, double cy, double radius, double from, double sweep, double width) const
{
    const PointF corner = At({cx - radius, cy - radius});
    canvas.Arc(corner.x, corner.y, Scaled(2 * radius), Scaled(2 * radius), from, sweep, Scaled(width), colour);
}

void IconPen::Box(double left, double top, double width, double height, double radius) const
{
    const PointF corner = At({left, top});
    canvas.RoundRect(corner.x, corner.y, Scaled(width), Scaled(height), Scaled(radius), colour);
}

void IconPen::Outline(double left, double top, double width, double height, double radius, double line) const
{
    const PointF corner = At({left, top});
    canvas.StrokeRoundRect(corner.x, corner.y, Scaled(width), Scaled(height), Scaled(radius), Scaled(line), colour);
}

IconPen IconPen::Inside(double left, double top, double side) const
{
    return Inside(left, top, side, colour);
}

IconPen IconPen::Inside(double left, double top, double side, Colour other) const
{
    const PointF corner = At({left, top});
    return {canvas, corner.x, corner.y, Scaled(side), other, ground};
}

IconPen Centred(Canvas& canvas, Rect place, int size, Colour colour, Colour ground)
{
    const double x = place.left + (place.Width() - size) / 2.0, y = place.top + (place.Height() - size) / 2.0;
    return {canvas, x, y, double(size), colour, ground};
}

void Rotor(const IconPen& pen, int blades, double turn)
{
    // One blade, standing up from the middle: x to the right, y away from the hub, the tip at 11.
    std::vector<PointF> blade = {{-0.9, 2.2}};
    const double wide = blades <= 3 ? 1.4 : blades == 4 ? 1.0 : 0.8;
    Curve(blade, {-3.4 * wide, 3.6}, {-5.0 * wide, 8.4}, {-2.0 * wide, 10.7});
    Curve(blade, {0.6 * wide, 11.5}, {4.6 * wide, 9.6}, {3.7 * wide, 6.2});
    Curve(blade, {3.0 * wide, 4.4}, {1.6, 3.4}, {0.9, 2.2});
    for (int i = 0; i < blades; ++i) {
        const double angle = (turn + 360.0 * i / blades) * kDegree;
        std::vector<PointF> turned;
        for (const PointF p : blade) {
            turned.push_back({12 + p.x * std::cos(angle) + p.y * std::sin(angle),
                              12 + p.x * std::sin(angle) - p.y * std::cos(angle)});
        }
        pen.Fill(turned);
    }
    pen.Disc(12, 12, 2.4);
}

namespace Icons
{
void Fan(const IconPen& pen)
{
    Rotor(pen, 3, 15);
}

void Snow(const IconPen& pen)
{
    for (int arm = 0; arm < 6; ++arm) {
        const double angle = 60 * arm;
        const PointF middle = {12, 12}, fork = Around(middle, 6.2, angle);
        pen.Line({middle, Around(middle, 10.6, angle)}, 1.9);
        pen.Line({Around(fork, 3.7, angle - 52), fork, Around(fork, 3.7, angle + 52)}, 1.7);
    }
}

void Sun(const IconPen& pen)
{
    pen.Disc(12, 12, 4.9);
    for (int ray = 0; ray < 8; ++ray)
        pen.Line({Around({12, 12}, 7.7, 45 * ray), Around({12, 12}, 10.6, 45 * ray)}, 2.2);
}

void SnowAndSun(const IconPen& pen)
{
    // On a filled button both are white; else each has its own colour.
    const bool white = pen.colour == kWhite || pen.colour == Look::kDisabled;
    Snow(pen.Inside(0, 0, 14.5, white ? pen.colour : Look::kCool));
    Sun(pen.Inside(9.5, 9.5, 14.5, white ? pen.colour : Look::kHeat));
}

void Thermometer(const IconPen& pen)
{
    pen.Outline(6, 1.5, 6, 15, 3, 1.9);
    pen.Disc(9, 18, 5.2);
    pen.Cut().Disc(9, 18, 3.3);
    pen.Disc(9, 18, 2.4);
    pen.Line({{9, 17}, {9, 7.5}}, 1.9);
    pen.Line({{16, 4}, {20, 4}}, 1.8);
    pen.Line({{16, 8.5}, {19, 8.5}}, 1.8);
    pen.Line({{16, 13}, {20, 13}}, 1.8);
}

void Power(const IconPen& pen)
{
    pen.Arc(12, 13, 8.3, 36, 288, 2.4);
    pen.Line({{12, 3.2}, {12, 11.5}}, 2.4);
}

void Bell(const IconPen& pen)
{
    std::vector<PointF> body = {{3.2, 18.2}};
    Curve(body, {5.6, 16}, {5.6, 14}, {5.6, 10.5});
    Curve(body, {5.6, 6}, {8, 3.6}, {12, 3.6});
    Curve(body, {16, 3.6}, {18.4, 6}, {18.4, 10.5});
    Curve(body, {18.4, 14}, {18.4, 16}, {20.8, 18.2});
    pen.Fill(body);
    pen.Disc(12, 3.2, 1.7);
    pen.Fill({{9.2, 19.8}, {14.8, 19.8}, {13.8, 21.8}, {12, 22.4}, {10.2, 21.8}});
}

void BellOff(const IconPen& pen)
{
    Bell(pen);
    pen.Cut().Line({{4.6, 1.6}, {23, 20}}, 2.6);
    pen.Line({{2.2, 2.8}, {21.2, 21.8}}, 2.2);
}

void Record(const IconPen& pen)
{
    pen.Ring(12, 12, 9.4, 2.2);
    pen.Disc(12, 12, 5.2);
}

void Camera(const IconPen& pen)
{
    pen.Box(1.5, 6, 21, 14.5, 2.4);
    pen.Fill({{7.4, 6.4}, {9, 3.2}, {15, 3.2}, {16.6, 6.4}});
    pen.Cut().Disc(12, 13.2, 5);
    pen.Disc(12, 13.2, 3);
}

void Question(const IconPen& pen)
{
    pen.Arc(12, 8.2, 5, -90, 215, 2.9);
    pen.Line({{14.6, 12.2}, {12.6, 13.8}, {12, 15.2}, {12, 16}}, 2.9);
    pen.Disc(12, 20.6, 1.9);
}

void CheckPoint(const IconPen& pen)
{
    pen.Ring(10.4, 10.4, 7.8, 2.2);
    pen.Line({{16.4, 16.4}, {21.6, 21.6}}, 3);
    pen.Line({{7.2, 10.6}, {9.6, 13}, {13.8, 8}}, 2.1);
}

void Remote(const IconPen& pen)
{
    // An indoor unit, and the air that leaves it.
    pen.Box(1.5, 3.5, 21, 9.5, 2);
    pen.Cut().Box(4.5, 9, 15, 1.7);
    pen.Line({{6.4, 16}, {5, 20.6}}, 2);
    pen.Line({{12, 16}, {12, 20.6}}, 2);
    pen.Line({{17.6, 16}, {19, 20.6}}, 2);
}

void Disk(const IconPen& pen)
{
    pen.Fill({{3, 4}, {4, 3}, {17, 3}, {21, 7}, {21, 20}, {20, 21}, {4, 21}, {3, 20}});
    const IconPen cut = pen.Cut();
    cut.Box(7.5, 3, 8, 6);
    cut.Box(6.5, 12.5, 11, 8.5);
    pen.Box(12.3, 4, 2, 4);
    pen.Box(8.3, 14.6, 7.4, 1.5);
    pen.Box(8.3, 17.6, 7.4, 1.5);
}

void Play(const IconPen& pen)
{
    pen.Fill({{6.5, 3.5}, {20.5, 12}, {6.5, 20.5}});
    pen.Line({{6.5, 3.5}, {20.5, 12}, {6.5, 20.5}}, 1.5, true);
}

void Stop(const IconPen& pen)
{
    pen.Box(4.5, 4.5, 15, 15, 1.2);
}

void Reset(const IconPen& pen)
{
    pen.Arc(12, 12.5, 8, -40, -275, 2.4);
    pen.Fill({{2.4, 1.8}, {11, 4.6}, {4.6, 10.6}});
}

void Monitor(const IconPen& pen)
{
    pen.Outline(2, 3, 20, 13.5, 1.6, 1.8);
    pen.Line({{4.8, 10.4}, {8, 10.4}, {10, 6.2}, {13.2, 13.4}, {15, 10.4}, {19.2, 10.4}}, 1.5);
    pen.Line({{12, 17}, {12, 20.4}}, 1.8);
    pen.Line({{7.4, 20.8}, {16.6, 20.8}}, 1.8);
}

void Recording(const IconPen& pen)
{
    pen.Line({{2, 19.6}, {2, 4.2}, {9, 4.2}, {11, 6.8}, {22, 6.8}, {22, 19.6}}, 1.8, true);
    pen.Fill({{9.4, 9.4}, {15.6, 13.1}, {9.4, 16.8}});
}

void Manual(const IconPen& pen)
{
    pen.Line(
        {{12, 5.4}, {9, 3.6}, {2, 3.6}, {2, 18.2}, {9, 18.2}, {12, 20}, {15, 18.2}, {22, 18.2}, {22, 3.6}, {15, 3.6}},
        1.8, true);
    pen.Line({{12, 5.4}, {12, 20}}, 1.6);
    pen.Line({{5, 7.6}, {9, 7.6}}, 1.4);
    pen.Line({{5, 11}, {9, 11}}, 1.4);
    pen.Line({{5, 14.4}, {9, 14.4}}, 1.4);
    pen.Line({{15, 7.6}, {19, 7.6}}, 1.4);
    pen.Line({{15, 11}, {19, 11}}, 1.4);
    pen.Line({{15, 14.4}, {19, 14.4}}, 1.4);
}

void Update(const IconPen& pen)
{
    pen.Line({{12, 2.6}, {12, 14.6}}, 2);
    pen.Line({{7, 10}, {12, 15}, {17, 10}}, 2);
    pen.Line({{2.6, 15}, {2.6, 21}, {21.4, 21}, {21.4, 15}}, 1.8);
}

void Close(const IconPen& pen)
{
    pen.Line({{4, 4}, {20, 20}}, 3);
    pen.Line({{20, 4}, {4, 20}}, 3);
}

void Minimise(const IconPen& pen)
{
    pen.Line({{3.5, 19}, {20.5, 19}}, 3);
}

void Tick(const IconPen& pen)
{
    pen.Line({{4, 12.4}, {9.6, 18}, {20, 6.4}}, 3.4);
}

void Cross(const IconPen& pen)
{
    pen.Line({{5.4, 5.4}, {18.6, 18.6}}, 3.4);
    pen.Line({{18.6, 5.4}, {5.4, 18.6}}, 3.4);
}

void Dash(const IconPen& pen)
{
    pen.Line({{5.4, 12}, {18.6, 12}}, 3.4);
}

void Exclamation(const IconPen& pen)
{
    pen.Line({{12, 4}, {12, 13.4}}, 3.8);
    pen.Disc(12, 19.6, 2.3);
}

void Left(const IconPen& pen)
{
    pen.Line({{15.5, 4}, {7.5, 12}, {15.5, 20}}, 3.2);
}
void Right(const IconPen& pen)
{
    pen.Line({{8.5, 4}, {16.5, 12}, {8.5, 20}}, 3.2);
}
void Up(const IconPen& pen)
{
    pen.Line({{4, 15.5}, {12, 7.5}, {20, 15.5}}, 3.2);
}
void Down(const IconPen& pen)
{
    pen.Line({{4, 8.5}, {12, 16.5}, {20, 8.5}}, 3.2);
}

void Plus(const IconPen& pen)
{
    pen.Line({{12, 4}, {12, 20}}, 3.4);
    pen.Line({{4, 12}, {20, 12}}, 3.4);
}

void OutdoorUnit(const IconPen& pen)
{
    pen.Outline(2, 3, 20, 17, 1.4, 1.8);
    pen.Line({{5, 21.4}, {5, 20.8}}, 2.2);
    pen.Line({{19, 21.4}, {19, 20.8}}, 2.2);
    pen.Ring(9.6, 11.5, 5.4, 1.5);
    Rotor(pen.Inside(5.2, 7.1, 8.8), 3, 15);
    pen.Line({{17.8, 7}, {19.6, 7}}, 1.3);
    pen.Line({{17.8, 10}, {19.6, 10}}, 1.3);
    pen.Line({{17.8, 13}, {19.6, 13}}, 1.3);
    pen.Line({{17.8, 16}, {19.6, 16}}, 1.3);
}

void IndoorUnit(const IconPen& pen)
{
    pen.Outline(1.6, 6, 20.8, 9.6, 1.8, 1.8);
    pen.Line({{4.6, 12.4}, {19.4, 12.4}}, 1.5);
}

void Units(const IconPen& pen)
{
    // One outdoor unit and the indoor units behind it.
    pen.Outline(1.5, 2, 11, 9, 1, 1.5);
    pen.Ring(7, 6.5, 2.4, 1.4);
    pen.Line({{7, 11}, {7, 20.5}, {11, 20.5}}, 1.5);
    pen.Line({{7, 14.5}, {11, 14.5}}, 1.5);
    pen.Box(11.5, 12.4, 11, 4.2, 1);
    pen.Box(11.5, 18.4, 11, 4.2, 1);
}

void Drop(const IconPen& pen)
{
    std::vector<PointF> drop = {{12, 1.6}};
    Curve(drop, {14, 6}, {19.6, 10.4}, {19.6, 15});
    Curve(drop, {19.6, 19.4}, {16.2, 22.4}, {12, 22.4});
    Curve(drop, {7.8, 22.4}, {4.4, 19.4}, {4.4, 15});
    Curve(drop, {4.4, 10.4}, {10, 6}, {12, 1.6});
    pen.Fill(drop);
    pen.Cut().Arc(12, 15, 4.6, 190, 70, 1.8);
}

void Site(const IconPen& pen)
{
    pen.Fill({{3, 22}, {3, 4.4}, {13, 2}, {13, 22}});
    pen.Box(14.6, 9, 6.6, 13);
    const IconPen cut = pen.Cut();
    for (int floor = 0; floor < 3; ++floor) {
        cut.Box(5.2, 7 + 4 * floor, 2, 2.2);
        cut.Box(8.8, 7 + 4 * floor, 2, 2.2);
        cut.Box(16.9, 11.2 + 3.4 * floor, 2, 1.8);
    }
    cut.Box(6.8, 19, 2.4, 3);
}

void Link(const IconPen& pen)
{
    // A plug and its socket.
    pen.Line({{1, 12}, {5, 12}}, 2);
    pen.Fill({{5, 6.4}, {8, 6.4}, {10, 8}, {10, 16}, {8, 17.6}, {5, 17.6}});
    pen.Line({{10, 9.6}, {12.6, 9.6}}, 1.8);
    pen.Line({{10, 14.4}, {12.6, 14.4}}, 1.8);
    pen.Fill({{14.6, 6.4}, {19, 6.4}, {19, 17.6}, {14.6, 17.6}});
    pen.Line({{19, 12}, {23, 12}}, 2);
}

void Port(const IconPen& pen)
{
    // A serial connector with nine pins.
    pen.Line({{2, 6.6}, {22, 6.6}, {19.6, 17.4}, {4.4, 17.4}}, 1.8, true);
    for (int pin = 0; pin < 5; ++pin)
        pen.Disc(5.6 + 3.2 * pin, 10.3, 1.1);
    for (int pin = 0; pin < 4; ++pin)
        pen.Disc(7.2 + 3.2 * pin, 13.9, 1.1);
}
} // namespace Icons
