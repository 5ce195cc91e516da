#pragma once

#include "cycle/Circuit.h"

#include <initializer_list>

namespace Cycle
{
// ---- What pipes carry

constexpr Run Always(Flow flow)
{
    return {flow, flow};
}
constexpr Run kDischarge = Always(Flow::HotGas), kSuctionGas = Always(Flow::Suction);
constexpr Run kOil = Always(Flow::Oil).Thin(), kInjection = Always(Flow::Injection).Thin();
constexpr Run kLiquidBranch = Always(Flow::Liquid).Thin();
constexpr Run kWater = Always(Flow::Water), kCoolingWater = Always(Flow::CoolingWater);
// The way that the four-way valve reverses, in the order of cooling.
constexpr Run kSourceGas{Flow::HotGas, Flow::Suction, true};
constexpr Run kSourceLiquid{Flow::Liquid, Flow::Wet, true};
constexpr Run kLiquidLine{Flow::Liquid, Flow::Liquid, true};
constexpr Run kLoadLiquid{Flow::Wet, Flow::Liquid, true};
constexpr Run kLoadGas{Flow::Suction, Flow::HotGas, true};

using Bindings = std::vector<Binding>;
Bindings operator+(Bindings some, const Bindings& more);

constexpr bool kUpright = true, kLevel = false;

// The drawing board. It is given what a model shows; a spot that the model lacks gets no card and no lamp, so one
// piece of drawing serves many models. A spot that is bound twice is used up one by one.
class Plan
{
public:
    // Mirrored: the second circuit of a unit, on the right half of the sheet.
    Plan(Circuit& circuit, const Bindings& bindings, bool mirrored = false);

    bool Has(const Spot& spot) const;

    void Pipe(Run run, std::initializer_list<Point> through);
    void Passage(Run from, Run to, Point begin, Point end, int swing);
    void Put(Kind kind, Rect place, bool upright = false, Flow holds = Flow::Idle);
    void Symbol(Kind kind, Point centre, bool upright = false); // those of one size: valves, pumps, connections
    void Say(const char* key, Point at, Side side);
    void Heading(const char* key, Point at, Side side = Side::Centre, std::optional<Gauge> unit = {});

    void Card(const Spot& spot, Point centre);
    void Sensor(const Spot& spot, Point at, Side side, int gap = 12);
    void Actuator(Kind kind, const Spot& spot, Point centre, bool upright, Side card); // drawn with or without a card
    void Eev(const Spot& spot, Point centre, bool upright, Side card);
    void Lamp(const Spot& spot, Point centre, bool upright, Side caption, Kind on = Kind::Valve);

    // Live: a window of the diagram. Otherwise it is part of the picture.
    void Vessel(IconKind kind, Point centre, bool live = true);
    void Follower(IconKind kind, Point centre, const Spot& speed, bool moves = true); // before the card of its speed

    // ---- Indoor units
    void IduCell(const Spot& spot, int column, int slot, Point on); // a place on its pipe
    void IduLine(Cycle::IduLine::Tells tells, int slot, Rect place);
    void IduArea(int slot, Rect place);

private:
    const Binding* Take(const Spot& spot);
    Size CardOf(const Spot& spot) const;
    void AddCard(const Spot& spot, Rect card, std::optional<Point> sensor);
    Point Placed(Point p) const;
    Rect Placed(Rect r) const;
    Side Placed(Side side) const;

    Circuit& m_circuit;
    Bindings m_bindings;
    std::vector<const Binding*> m_open;
    bool m_mirrored;
};
} // namespace Cycle
