#include "cycle/circuits/Plan.h"

#include <iterator>

namespace Cycle
{
Bindings operator+(Bindings some, const Bindings& more)
{
    std::ranges::copy(more, std::back_inserter(some));
    return some;
}

namespace
{
auto At(const Spot& spot)
{
    return [&spot](const Binding* binding) { return &binding->spot == &spot; };
}
} // namespace

Plan::Plan(Circuit& circuit, const Bindings& bindings, bool mirrored)
    : m_circuit(circuit), m_bindings(bindings), m_mirrored(mirrored)
{
    for (const Binding& binding : m_bindings) {
        m_open.push_back(&binding);
        circuit.bindings.push_back(binding);
    }
}

bool Plan::Has(const Spot& spot) const
{
    return std::ranges::any_of(m_open, At(spot));
}

const Binding* Plan::Take(const Spot& spot)
{
    const auto found = std::ranges::find_if(m_open, At(spot));
    if (found == m_open.end())
        return nullptr;
    const Binding* const binding = *found;
    m_open.erase(found);
    return binding;
}

Point Plan::Placed(Point p) const
{
    return m_mirrored ? Point{kSheet.width - 1 - p.x, p.y} : p;
}

Rect Plan::Placed(Rect r) const
{
    return Between(Placed(r.Corner()), Placed(Point{r.right, r.bottom}));
}

Side Plan::Placed(Side side) const
{
    return m_mirrored && side == Side::Left ? Side::Right : m_mirrored && side == Side::Right ? Side::Left : side;
}

// ---- Pipes, parts and words

void Plan::Pipe(Run run, std::initializer_list<Point> through)
{
    std::vector<Point> points;
    for (const Point p : through)
        if (points.empty() || points.back() != Placed(p))
            points.push_back(Placed(p));
    if (points.size() > 1)
        m_circuit.pipes.push_back({run, points});
}

void Plan::Passage(Run from, Run to, Point begin, Point end, int swing)
{
    m_circuit.passages.push_back({from, to, Placed(begin), Placed(end), swing});
}

void Plan::Put(Kind kind, Rect place, bool upright, Flow holds)
{
    m_circuit.parts.push_back({kind, Placed(place), upright, holds, m_mirrored});
}

void Plan::Symbol(Kind kind, Point centre, bool upright)
{
    Size size{26, 18};
    if (kind == Kind::Pump || kind == Kind::Eev || kind == Kind::ThreeWay)
        size = {24, 24};
    else if (kind == Kind::StopValve || kind == Kind::Connection || kind == Kind::Switch)
        size = {14, 14};
    if (upright)
        std::swap(size.width, size.height);
    Put(kind, Around(centre, size.width, size.height), upright);
    if (kind != Kind::Pump)
        return;
    // It points the way of the pipe that was drawn for it.
    for (const Cycle::Pipe& pipe : m_circuit.pipes)
        for (std::size_t i = 1; i < pipe.through.size(); ++i)
            if (const Point a = pipe.through[i - 1], b = pipe.through[i]; Touches(Between(a, b), Placed(centre)))
                m_circuit.parts.back().flipped = b.x < a.x || b.y < a.y;
}

void Plan::Say(const char* key, Point at, Side side)
{
    m_circuit.notes.push_back({key, Placed(at), Placed(side)});
}

void Plan::Heading(const char* key, Point at, Side side, std::optional<Gauge> unit)
{
    m_circuit.notes.push_back({key, Placed(at), Placed(side), true, unit});
}

// ---- Values

Size Plan::CardOf(const Spot& spot) const
{
    if (spot.gauge == Gauge::OnOff)
        return {40, 20};
    return {spot.gauge == Gauge::Pressure ? 92 : 72, 30};
}

void Plan::AddCard(const Spot& spot, Rect card, std::optional<Point> sensor)
{
    if (const Binding* binding = Take(spot))
        m_circuit.readings.push_back({*binding, Placed(card), sensor ? Placed(*sensor) : sensor});
}

void Plan::Card(const Spot& spot, Point centre)
{
    AddCard(spot, Beside(centre, Side::Centre, CardOf(spot), 0), {});
}

void Plan::Sensor(const Spot& spot, Point at, Side side, int gap)
{
    AddCard(spot, Beside(at, side, CardOf(spot), gap), at);
}

void Plan::Actuator(Kind kind, const Spot& spot, Point centre, bool upright, Side card)
{
    Symbol(kind, centre, upright);
    AddCard(spot, Beside(centre, card, CardOf(spot), 15), {});
}

void Plan::Eev(const Spot& spot, Point centre, bool upright, Side card)
{
    Actuator(Kind::Eev, spot, centre, upright, card);
}

void Plan::Lamp(const Spot& spot, Point centre, bool upright, Side caption, Kind on)
{
    const Binding* const binding = Take(spot);
    if (!binding)
        return;
    Symbol(on, centre, upright);
    m_circuit.lamps.push_back({*binding, Placed(centre)});
    if (caption == Side::Centre) // its part has a name already
        return;
    Say(binding->Caption(), Beside(centre, caption, {}, on == Kind::Pump ? 16 : 11).Corner(), caption);
    m_circuit.notes.back().shown = binding->shown;
}

void Plan::Vessel(IconKind kind, Point centre, bool live)
{
    const bool round = kind == IconKind::Evaporator || kind == IconKind::Condenser;
    Put(Kind::Vessel, round ? Around(centre, 82, 82) : Around(centre, kind == IconKind::Motor ? 30 : 42, 78));
    (live ? m_circuit.icons : m_circuit.drawnIcons).push_back({kind, Placed(centre)});
}

void Plan::Follower(IconKind kind, Point centre, const Spot& speed, bool moves)
{
    if (const auto found = std::ranges::find_if(m_open, At(speed)); found != m_open.end())
        m_circuit.icons.push_back({kind, Placed(centre), **found, moves});
}

// ---- Indoor units

void Plan::IduCell(const Spot& spot, int column, int slot, Point on)
{
    const Binding cell{spot, {2, 1, 100 + column}, nullptr, Owner::Idu};
    m_circuit.readings.push_back({cell, Beside(on, Side::Below, {46, 17}, 12),
                                  spot.gauge == Gauge::Pulses ? std::nullopt : std::optional(on), true, slot});
}

void Plan::IduLine(Cycle::IduLine::Tells tells, int slot, Rect place)
{
    m_circuit.iduLines.push_back({tells, slot, place});
}

void Plan::IduArea(int slot, Rect place)
{
    m_circuit.iduAreas.push_back({slot, place});
}
} // namespace Cycle
