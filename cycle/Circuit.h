#pragma once

#include "platform/ui/Canvas.h"

#include <optional>
#include <vector>

// The address of a value in the item store: 4.1.102, second value, is {4, 1, 102, 1}.
struct CV_ITEM_KEY {
    int section = 0, subSection = 0, code = 0, valueIndex = 0;
    int Row() const { return code / 100; }
    int Column() const { return code % 100; }
    friend bool operator==(const CV_ITEM_KEY&, const CV_ITEM_KEY&) = default;
};

// A circuit is described once. The painter draws the background from the description and the diagram puts its labels,
// lamps and icons at the places that it names, so the two cannot drift apart.
namespace Cycle
{
constexpr Size kSheet{1097, 615};
constexpr int kLegendTop = 596; // circuits stay above it

// ---- Values

enum class Gauge { Temperature, Difference, Pressure, Pulses, Hertz, Rpm, Percent, Plain, OnOff };

// A place of a circuit where something is measured or switched: see Spots.h.
struct Spot {
    const char* caption;
    Gauge gauge;
};

// Whose value a key names.
enum class Owner {
    Odu,     // the outdoor unit shown
    Idu,     // a column of the indoor-unit list
    IduPage, // the page of the special indoor units
};

enum class Shown { Always, Cooling, Heating };

// What a model shows at a spot.
struct Binding {
    const Spot& spot;
    CV_ITEM_KEY key;
    const char* caption = nullptr; // where the model calls it otherwise
    Owner owner = Owner::Odu;
    Shown shown = Shown::Always;

    const char* Caption() const { return caption ? caption : spot.caption; }
    bool ShownIn(bool heating) const { return shown == Shown::Always || (shown == Shown::Heating) == heating; }
};

// A number on its card.
struct Reading {
    Binding what;
    Rect card;
    std::optional<Point> sensor; // where it is measured, if the card does not lie on or beside its part
    bool bare = false;           // caption and unit stand at the head of its column
    int slot = 0;                // of the page of indoor units

    Rect ValuePlace() const;
};

struct Lamp {
    Binding what;
    Point centre;
};

enum class IconKind { Fan, CompressorBar, Accumulator, Receiver, OilSeparator, Evaporator, Condenser, Motor };

struct Icon {
    IconKind kind;
    Point centre;
    std::optional<Binding> follows; // speed and alert of fans and bars
    bool moves = true;

    Rect Place() const;
};

// The strips of an icon, and its own pace in ms a frame; 0: that of the value that it follows.
struct IconStrip {
    int picture, frames, alertPicture, alertFrames, period;
};
const IconStrip& StripOf(IconKind kind);

// A line on the dark field of an indoor unit.
struct IduLine {
    enum Tells { Number, Air, Fan } tells;
    int slot;
    Rect place;
};

// It pales where the system has no unit for this slot.
struct IduArea {
    int slot;
    Rect place;
};

// ---- Pipes and parts

enum class Flow {
    HotGas,
    Liquid,
    Wet, // behind an expansion valve
    Suction,
    Injection,
    Oil,
    Water,
    CoolingWater,
    HotWater,
    EngineCoolant,
    Vapour,
    WeakSolution,
    StrongSolution,
    Steam,
    Fuel,
    Exhaust,
    Drive,
    Unknown, // it depends on the mode, which the unit has not reported
    Idle,
};

// What a pipe carries in the two modes.
struct Run {
    Flow cooling, heating;
    bool reverses = false; // in heating it flows from the last point to the first
    bool thin = false;

    Flow In(bool heats) const { return heats ? heating : cooling; }
    constexpr Run Thin() const { return {cooling, heating, reverses, true}; }
};

// Its points follow the flow of cooling. It ends in a part or on another pipe.
struct Pipe {
    Run run;
    std::vector<Point> through;
};

// The winding way through an exchanger, on which one flow becomes another.
struct Passage {
    Run from, to;
    Point begin, end;
    int swing;
};

enum class Kind {
    AirCoil,
    Plates,
    Shell,
    Casing,
    DarkField,
    Compressor,
    Impeller, // turbo compressor
    Engine,
    FourWay,
    Eev,
    Valve,
    StopValve,
    ThreeWay,
    Pump,
    Switch, // a lamp that is no valve
    Fan,
    Burner,
    Connection, // the pipe goes on outside the unit
    Vessel,     // under its icon
};

struct Part {
    Kind kind;
    Rect place;
    bool upright = false;
    Flow holds = Flow::Idle; // what stands at the bottom of a shell; Unknown: a four-way valve shows no way
    bool flipped = false;    // a pump delivers to the left or upwards; a four-way valve is mirrored
};

enum class Side { Above, Below, Left, Right, Centre };

// Words of the picture, on one side of a point.
struct Note {
    const char* key = nullptr;
    Point at;
    Side side;
    bool heading = false;
    std::optional<Gauge> unit{}; // the head of a column: its unit stands in a second line
    Shown shown = Shown::Always;
    int number = 0; // stands there where it has no key
};

struct Circuit {
    int coolingPicture = 0, heatingPicture = 0; // may be the same twice
    std::vector<Binding> bindings;

    std::vector<Part> parts;
    std::vector<Pipe> pipes;
    std::vector<Passage> passages;
    std::vector<Note> notes;
    std::vector<Icon> drawnIcons; // part of the picture: they stand still

    std::vector<Reading> readings;
    std::vector<Lamp> lamps;
    std::vector<Icon> icons;
    std::vector<IduLine> iduLines;
    std::vector<IduArea> iduAreas;

    bool Reversible() const;     // it has a four-way valve, and its flow follows the mode
    Circuit WithoutMode() const; // all that the mode decides is Flow::Unknown
};

// ---- Geometry

constexpr Rect Around(Point centre, int width, int height)
{
    return Rect::At(centre.x - width / 2, centre.y - height / 2, width, height);
}
constexpr Point CentreOf(Rect r)
{
    return {(r.left + r.right) / 2, (r.top + r.bottom) / 2};
}
// With its edges.
constexpr bool Touches(Rect r, Point p)
{
    return p.x >= r.left && p.x <= r.right && p.y >= r.top && p.y <= r.bottom;
}
constexpr Rect Between(Point a, Point b)
{
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}
Rect Beside(Point p, Side side, Size size, int gap);
bool LiesOn(const Pipe& pipe, Point p);
} // namespace Cycle
