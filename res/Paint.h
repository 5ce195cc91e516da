#pragma once

#include "res/Colours.h"
#include "res/Pictures.h"

#include <initializer_list>
#include <vector>

// One face of a picture while it is painted.
struct PictureFace {
    const PictureRow& row;
    Rect place;
    char state; // as in PictureRow::faces
    int Frame() const { return state - '0'; }
};

// The words of a key, smaller than `font` where they would not fit.
void Words(Canvas& canvas, Rect place, const char* key, Font font, Colour colour,
           unsigned align = kAlignCentre | kAlignMiddle);

// ---- Icons are drawn on a square of 24 units, whatever its size.
struct IconPen {
    Canvas& canvas;
    double x, y, size;
    Colour colour;
    Colour ground = Look::kValue; // for what is cut out

    double Scaled(double units) const { return units * size / 24; }
    PointF At(PointF p) const { return {x + Scaled(p.x), y + Scaled(p.y)}; }
    void Line(std::initializer_list<PointF> points, double width = 2, bool closed = false) const;
    void Fill(std::span<const PointF> points) const;
    void Fill(std::initializer_list<PointF> points) const { Fill(std::span(points.begin(), points.size())); }
    void Disc(double cx, double cy, double radius) const;
    void Ring(double cx, double cy, double radius, double width = 2) const;
    void Arc(double cx, double cy, double radius, double from, double sweep, double width = 2) const;
    void Box(double left, double top, double width, double height, double radius = 0) const;
    void Outline(double left, double top, double width, double height, double radius, double line = 2) const;
    IconPen Cut() const { return {canvas, x, y, size, ground, colour}; }
    // The same pen on a smaller square inside this one.
    IconPen Inside(double left, double top, double side) const;
    IconPen Inside(double left, double top, double side, Colour other) const;
};
using Icon = void (*)(const IconPen& pen);

// An icon of this size in the middle of a place, on whole pixels.
IconPen Centred(Canvas& canvas, Rect place, int size, Colour colour, Colour ground = Look::kValue);
// Adds a curve from the last point of the outline.
void Curve(std::vector<PointF>& outline, PointF control1, PointF control2, PointF to);
// `turn` in degrees; the blades reach to the edge of the square.
void Rotor(const IconPen& pen, int blades, double turn);

namespace Icons
{
void Fan(const IconPen& pen);
void Snow(const IconPen& pen);
void Sun(const IconPen& pen);
void SnowAndSun(const IconPen& pen);
void Thermometer(const IconPen& pen);
void Power(const IconPen& pen);
void Bell(const IconPen& pen);
void BellOff(const IconPen& pen);
void Record(const IconPen& pen);
void Camera(const IconPen& pen);
void Question(const IconPen& pen);
void CheckPoint(const IconPen& pen);
void Remote(const IconPen& pen);
void Disk(const IconPen& pen);
void Play(const IconPen& pen);
void Stop(const IconPen& pen);
void Reset(const IconPen& pen);
void Monitor(const IconPen& pen);
void Recording(const IconPen& pen);
void Manual(const IconPen& pen);
void Update(const IconPen& pen);
void Close(const IconPen& pen);
void Minimise(const IconPen& pen);
void Tick(const IconPen& pen);
void Cross(const IconPen& pen);
void Dash(const IconPen& pen);
void Exclamation(const IconPen& pen);
void Left(const IconPen& pen);
void Right(const IconPen& pen);
void Up(const IconPen& pen);
void Down(const IconPen& pen);
void Plus(const IconPen& pen);
void OutdoorUnit(const IconPen& pen);
void IndoorUnit(const IconPen& pen);
void Units(const IconPen& pen);
void Drop(const IconPen& pen);
void Site(const IconPen& pen);
void Link(const IconPen& pen);
void Port(const IconPen& pen);
} // namespace Icons

// ---- Controls (PaintControls.cpp)
void DarkButton(Canvas& canvas, const PictureFace& face);  // under white captions
void LightButton(Canvas& canvas, const PictureFace& face); // under dark captions
void OkButton(Canvas& canvas, const PictureFace& face);
void CancelButton(Canvas& canvas, const PictureFace& face);
void CheckBox(Canvas& canvas, const PictureFace& face);
void Radio(Canvas& canvas, const PictureFace& face);
void Switch(Canvas& canvas, const PictureFace& face);
void DropList(Canvas& canvas, const PictureFace& face);
void MenuTitle(Canvas& canvas, const PictureFace& face);
void Tab(Canvas& canvas, const PictureFace& face);
void TabGround(Canvas& canvas, const PictureFace& face);
void Field(Canvas& canvas, const PictureFace& face);
void DarkField(Canvas& canvas, const PictureFace& face);
void Slider(Canvas& canvas, const PictureFace& face);
void ScrollSkin(Canvas& canvas, const PictureFace& face);
void Swatch(Canvas& canvas, const PictureFace& face);
void Trough(Canvas& canvas, const PictureFace& face);
void FullBar(Canvas& canvas, const PictureFace& face);

// The box of a button with an icon, and the colour of the icon in it.
Colour ButtonBox(Canvas& canvas, const PictureFace& face, Colour accent = Look::kAccent, Colour icon = Look::kText);

// A button in a title bar.
template <Icon icon>
void TitleButton(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, face.state == 'H' ? Look::kButton : face.state == 'P' ? Look::kAccent : Look::kTitle);
    icon(Centred(canvas, face.place, 12, face.state == 'N' ? 0xC8C8C8 : kWhite));
}

// An icon of the header; `checked` shows the other state of a check.
template <Icon icon, Icon checked = icon>
void Tool(Canvas& canvas, const PictureFace& face)
{
    const Colour colour = ButtonBox(canvas, face);
    const bool filled = face.state == 'C' || face.state == 'P';
    (face.state == 'C' ? checked
                       : icon)(Centred(canvas, face.place, 17, colour, filled ? Look::kAccent : Look::kValue));
}

// A command with an icon in the colour of what it does.
template <Icon icon, Colour colour, int size = 28>
void Command(Canvas& canvas, const PictureFace& face)
{
    const Colour drawn = ButtonBox(canvas, face, colour, colour);
    icon(Centred(canvas, face.place, size, drawn, face.state == 'P' ? colour : Look::kValue));
}

// A small arrow without a box, on a tab.
template <Icon icon>
void TabArrow(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, Look::kValue);
    icon(Centred(canvas, face.place, 10,
                 face.state == 'N'   ? Look::kQuiet
                 : face.state == 'P' ? kBlack
                                     : Look::kAccent));
}

// ---- States (PaintStates.cpp)
void Lamp(Canvas& canvas, const PictureFace& face);        // no value, off, on, limit or alert
void ModeCode(Canvas& canvas, const PictureFace& face);    // blank, then bits: 0 cooling, 1 heating, 2 conditioning now
void FanCode(Canvas& canvas, const PictureFace& face);     // blank, then 0 to 6
void SetMode(Canvas& canvas, const PictureFace& face);     // in the order of the window that it belongs to
void SetFan(Canvas& canvas, const PictureFace& face);      // none, then low, middle, high in three colours each
void FanSpeed(Canvas& canvas, const PictureFace& face);    // buttons for low, middle and high
void UnitMode(Canvas& canvas, const PictureFace& face);    // an indoor unit: off, cooling, heating
void BranchMode(Canvas& canvas, const PictureFace& face);  // a heat-recovery unit: off, cooling, heating, both
void CheckedUnit(Canvas& canvas, const PictureFace& face); // a unit that is counted, has failed or passed
void CheckLamp(Canvas& canvas, const PictureFace& face);
void CellState(Canvas& canvas, const PictureFace& face); // a state in a cell of a grid window

// ---- Grids of cells (PaintGrids.cpp)
void Grid(Canvas& canvas, const PictureFace& face);
void IndexStrip(Canvas& canvas, const PictureFace& face);

// ---- Grounds of windows (PaintPanels.cpp)
void RunModeGround(Canvas& canvas, const PictureFace& face);
void RunModeButton(Canvas& canvas, const PictureFace& face);
void MainTitle(Canvas& canvas, const PictureFace& face);
void StatusGround(Canvas& canvas, const PictureFace& face);
void ModelGround(Canvas& canvas, const PictureFace& face);
void RecordingOptionsGround(Canvas& canvas, const PictureFace& face);
void UnitsGround(Canvas& canvas, const PictureFace& face);
void GraphGround(Canvas& canvas, const PictureFace& face);
void GraphItemsGround(Canvas& canvas, const PictureFace& face);
void GraphAxesGround(Canvas& canvas, const PictureFace& face);
void GraphColoursGround(Canvas& canvas, const PictureFace& face);
void DownloadGround(Canvas& canvas, const PictureFace& face);
void EngineGround(Canvas& canvas, const PictureFace& face);
void AbbreviationsTitle(Canvas& canvas, const PictureFace& face);
void LinkMonitorGround(Canvas& canvas, const PictureFace& face);
void ProgramGround(Canvas& canvas, const PictureFace& face);
void PlayerGround(Canvas& canvas, const PictureFace& face);
void PlainTitle(Canvas& canvas, const PictureFace& face); // the dialog writes its own caption
void HelpSheet(Canvas& canvas, const PictureFace& face);
void IndoorUnitsGround(Canvas& canvas, const PictureFace& face);
void BranchSetGround(Canvas& canvas, const PictureFace& face);
void BranchSearchGround(Canvas& canvas, const PictureFace& face);
void FaultCheckGround(Canvas& canvas, const PictureFace& face);
void SensorCheckGround(Canvas& canvas, const PictureFace& face);
void GridWindowGround(Canvas& canvas, const PictureFace& face);

// ---- The cycle page (PaintCycle.cpp)
void CycleTitle(Canvas& canvas, const PictureFace& face);
void PageButton(Canvas& canvas, const PictureFace& face);
void TurningFan(Canvas& canvas, const PictureFace& face);
void Vessel(Canvas& canvas, const PictureFace& face);
void OnOff(Canvas& canvas, const PictureFace& face);
void CompressorBar(Canvas& canvas, const PictureFace& face);
void Evaporator(Canvas& canvas, const PictureFace& face);
void Condenser(Canvas& canvas, const PictureFace& face);
void Motor(Canvas& canvas, const PictureFace& face);
void Valve(Canvas& canvas, const PictureFace& face);
void CircuitGround(Canvas& canvas, const PictureFace& face);
