#include "cycle/Circuit.h"

#include "res/Pictures.h"

namespace Cycle
{
Rect Reading::ValuePlace() const
{
    constexpr Size kNumber{43, 15};
    if (what.spot.gauge == Gauge::OnOff)
        return card;
    if (bare)
        return Around(CentreOf(card), kNumber.width, kNumber.height);
    return Rect::At({card.left + 2, card.bottom - kNumber.height - 1}, kNumber);
}

const IconStrip& StripOf(IconKind kind)
{
    static constexpr IconStrip kStrips[] = {
        {IDB_CYCLEVIEW_FAN, 4, IDB_CYCLEVIEW_FAN_RED, 4, 0},
        {IDB_CYCLEVIEW_COMP_PROGRESS, 6, IDB_CYCLEVIEW_COMP_PROGRESS_RED, 1, 0},
        {IDB_CYCLEVIEW_ACC, 2, 0, 0, 700},
        {IDB_CYCLEVIEW_REC, 2, 0, 0, 700},
        {IDB_CYCLEVIEW_OS, 2, 0, 0, 700},
        {IDB_CYCLEVIEW_EVA, 3, 0, 0, 800},
        {IDB_CYCLEVIEW_CON, 3, 0, 0, 800},
        {IDB_CYCLEVIEW_MOTOR, 5, 0, 0, 500},
    };
    return kStrips[int(kind)];
}

Rect Icon::Place() const
{
    const PictureRow& strip = *FindPicture(StripOf(kind).picture);
    return Around(centre, strip.width / strip.Faces(), strip.height);
}

bool Circuit::Reversible() const
{
    return std::ranges::count(parts, Kind::FourWay, &Part::kind) > 0;
}

Circuit Circuit::WithoutMode() const
{
    const auto forget = [](Run& run) {
        if (run.reverses || run.cooling != run.heating)
            run.cooling = run.heating = Flow::Unknown;
    };
    Circuit circuit = *this;
    for (Pipe& pipe : circuit.pipes)
        forget(pipe.run);
    for (Passage& passage : circuit.passages) {
        forget(passage.from);
        forget(passage.to);
    }
    for (Part& part : circuit.parts)
        if (part.kind == Kind::FourWay)
            part.holds = Flow::Unknown;
    return circuit;
}

Rect Beside(Point p, Side side, Size size, int gap)
{
    const int dx = gap + size.width / 2, dy = gap + size.height / 2;
    p.x += side == Side::Right ? dx : side == Side::Left ? -dx : 0;
    p.y += side == Side::Below ? dy : side == Side::Above ? -dy : 0;
    return Around(p, size.width, size.height);
}

bool LiesOn(const Pipe& pipe, Point p)
{
    for (std::size_t i = 1; i < pipe.through.size(); ++i)
        if (Touches(Between(pipe.through[i - 1], pipe.through[i]), p))
            return true;
    return false;
}
} // namespace Cycle
