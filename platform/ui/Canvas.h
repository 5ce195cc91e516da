#pragma once

#include "platform/ui/Geometry.h"

#include <memory>
#include <span>
#include <string_view>

// What a text is aligned to. Without one of them: left and top.
enum Align : unsigned {
    kAlignLeft = 0,
    kAlignCentre = 1,
    kAlignRight = 2,
    kAlignMiddle = 4,
    kAlignBottom = 8,
    kAlignOneLine = 0x20,
    kAlignLines = 0x200, // broken at line feeds only; too high: begins at the top
};

enum class Face { Sans, Latin }; // Latin and Korean glyphs; Latin only

// A font is a value: cheap to copy and to compare.
struct Font {
    Face face = Face::Sans;
    int points = 9;   // points * 96 / 72, rounded, is the em in pixels
    int weight = 400; // 400 to 700
    int Pixels() const { return (points * 96 + 36) / 72; }
    friend bool operator==(const Font&, const Font&) = default;
};

// Width and height of a text as it would be drawn; line feeds begin new lines.
Size MeasureText(std::string_view text, const Font& font);

// A point between pixels, for shapes.
struct PointF {
    double x = 0, y = 0;
};

class Canvas;

// A picture of logical size `Extent`, held at a whole or broken number of device pixels for each. Copies share the
// pixels.
class Picture
{
public:
    Picture() = default;
    // Transparent at first. Scale 0: that of the screen.
    Picture(Size size, double scale = 0);
    explicit operator bool() const { return m_data != nullptr; }
    Size Extent() const;
    double Scale() const;

    // Device pixels, 0xAARRGGBB with premultiplied colour. Rows follow each other at `Stride` pixels.
    // Writing changes this picture alone: shared pixels are copied first.
    int PixelWidth() const;
    int PixelHeight() const;
    int Stride() const;
    std::uint32_t* Pixels();
    const std::uint32_t* Pixels() const;
    // The colour at a logical place; kNoColour where it is transparent.
    Colour At(Point p) const;

    bool Save(std::string_view path) const; // PNG or BMP, by the name
    static Picture Load(std::string_view path);
    friend bool operator==(const Picture& a, const Picture& b) { return a.m_data == b.m_data; }

private:
    friend class Canvas;
    friend struct PictureAccess;
    struct Data;
    std::shared_ptr<Data> m_data;
};

// Draws into a window (inside OnPaint) or into a picture.
class Canvas
{
public:
    explicit Canvas(Picture& into);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    // ---- Exact pixels
    void Fill(Rect r, Colour c);
    void FillAround(Rect r, Rect hole, Colour c);
    // width > 0: a ring just inside, < 0: just outside, 0: nothing.
    void Frame(Rect r, int width, Colour c);
    // 1 pixel wide and without the end pixel; dashed: 2 on, 1 off.
    void Line(Point from, Point to, Colour c, bool dashed = false);
    void RoundFrame(Rect r, Colour c); // hollow, corners of 5x5

    void Text(Rect r, std::string_view text, const Font& font, Colour c, unsigned align, bool clip = true);

    void Draw(const Picture& picture, Point to);
    void Draw(const Picture& picture, Rect from, Point to);
    void DrawPale(const Picture& picture, Point to); // what lies below shows through
    void Stretch(const Picture& picture, Rect from, Rect to);
    void Tile(const Picture& picture, Rect from, Rect to); // repeats `from` over all of `to`

    void Clip(Rect r); // narrows what is drawn until the matching Unclip
    void Unclip();

    // ---- Smooth shapes, for pictures. Whole numbers lie between the pixels.
    void Shape(std::span<const PointF> points, Colour c);
    // `to` other than kNoColour: shaded from c at the top to `to` at the bottom.
    void RoundRect(double x, double y, double width, double height, double radius, Colour c, Colour to = kNoColour);
    void Ellipse(double x, double y, double width, double height, Colour c, Colour to = kNoColour);
    void Stroke(std::span<const PointF> points, double width, Colour c, bool closed = false);
    void StrokeRoundRect(double x, double y, double width, double height, double radius, double line, Colour c);
    // Degrees clockwise from the top; a part of the ellipse in this box.
    void Arc(double x, double y, double width, double height, double from, double sweep, double line, Colour c);

    struct Native;
    explicit Canvas(Native& native); // for the layer itself
private:
    std::unique_ptr<Native> m_own;
    Native* m_native;
};

// ---- The pictures of the program by their number: where they come from is told by whoever paints them.
using PictureSource = Picture (*)(int number);
void SetPictureSource(PictureSource source);
// Painted at first use and kept. Empty when there is none of this number.
Picture GetPicture(int number);
void ForgetPictures();
