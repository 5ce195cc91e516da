#include "cycle/CircuitPainter.h"

#include "common/Names.h"
#include "common/Settings.h"
#include "common/TextTable.h"
#include "res/Paint.h"

#include <set>

namespace Cycle
{
namespace
{
constexpr Font kHeadingFont{Face::Sans, 8, 700};
constexpr Colour kCaption = 0x55606A, kCardEdge = 0xB4BCC3;

std::string WordsOf(const Note& note)
{
    return note.key ? GetText(note.key) : std::to_string(note.number);
}

void PaintSensor(Canvas& canvas, Point at, Rect card)
{
    const Point edge{std::clamp(at.x, card.left, card.right), std::clamp(at.y, card.top, card.bottom)};
    const PointF lead[] = {{double(at.x), double(at.y)}, {double(edge.x), double(edge.y)}};
    canvas.Stroke(lead, 1.4, kOutline);
    canvas.Ellipse(at.x - 4.5, at.y - 4.5, 9, 9, kOutline);
    canvas.Ellipse(at.x - 3, at.y - 3, 6, 6, kWhite);
}

void PaintCard(Canvas& canvas, const Reading& reading, DisplayUnits units)
{
    const Rect r = reading.card;
    const Gauge gauge = reading.what.spot.gauge;
    if (gauge == Gauge::OnOff)
        return canvas.Frame(r, 1, kCardEdge);
    if (reading.sensor)
        PaintSensor(canvas, *reading.sensor, r);
    canvas.RoundRect(r.left, r.top, r.Width(), r.Height(), 3.5, kCardEdge);
    canvas.RoundRect(r.left + 1, r.top + 1, r.Width() - 2, r.Height() - 2, 2.5, Look::kValue);
    if (reading.bare)
        return;
    const Rect value = reading.ValuePlace();
    Words(canvas, {r.left + 1, r.top + 2, r.right - 1, value.top + 1}, reading.what.Caption(), kCaptionFont, kCaption);
    canvas.Text({value.right + 3, value.top + 1, r.right, value.bottom}, UnitOf(gauge, units), kCaptionFont, kCaption,
                kAlignMiddle, false);
}

void PaintNote(Canvas& canvas, const Note& note, DisplayUnits units)
{
    const Rect place = PlaceOf(note);
    canvas.Text(place, WordsOf(note), note.heading ? kHeadingFont : kCaptionFont, note.heading ? kOutline : kCaption,
                kAlignCentre, false);
    if (note.unit)
        canvas.Text(place, UnitOf(*note.unit, units), kCaptionFont, kCaption, kAlignCentre | kAlignBottom, false);
}

void PaintStill(Canvas& canvas, const Icon& icon)
{
    const Rect place = icon.Place();
    canvas.Draw(GetPicture(StripOf(icon.kind).picture), Rect::At({}, place.Extent()), place.Corner());
}

// The colours that this picture uses, and the two states of a lamp.
void PaintLegend(Canvas& canvas, const Circuit& circuit, bool heating)
{
    constexpr int kMiddle = (kLegendTop + kSheet.height) / 2;
    canvas.Fill({0, kLegendTop, kSheet.width, kSheet.height}, Look::kValue);
    canvas.Fill({0, kLegendTop, kSheet.width, kLegendTop + 1}, Look::kLine);
    int x = 12;
    auto word = [&](const char* key) {
        canvas.Text({x, kLegendTop, kSheet.width, kSheet.height}, GetText(key), kCaptionFont, kCaption, kAlignMiddle);
        x += MeasureText(GetText(key), kCaptionFont).width + 12;
    };
    std::set<Flow> flows;
    for (const Pipe& pipe : circuit.pipes)
        flows.insert(pipe.run.In(heating));
    for (const Flow flow : flows) {
        canvas.RoundRect(x, kMiddle - 2, 15, 4, 2, ColourOf(flow));
        x += 19;
        word(NameOf(flow));
    }
    for (int on = 1; on >= 0 && !circuit.lamps.empty(); --on) {
        canvas.Draw(GetPicture(IDB_CYCLEVIEW_VALVE_ONOFF), Rect::At(16 * on, 0, 16, 16), {x, kMiddle - 8});
        x += 19;
        word(on ? "TXT_PIC_ON" : "TXT_PIC_OFF");
    }
}
} // namespace

DisplayUnits DisplayUnits::Chosen()
{
    return {g_Setup.Temp, g_Setup.Press};
}

std::string UnitOf(Gauge gauge, DisplayUnits units)
{
    switch (gauge) {
    case Gauge::Temperature:
    case Gauge::Difference:
        return std::string("°") + GetUnitName(kTemperatureUnit, units.temperature);
    case Gauge::Pressure:
        return GetUnitName(kPressureUnit, units.pressure);
    case Gauge::Pulses:
        return GetText("TXT_CY_PULSES");
    case Gauge::Hertz:
        return "Hz";
    case Gauge::Rpm:
        return "rpm";
    case Gauge::Percent:
        return "%";
    case Gauge::Plain:
    case Gauge::OnOff:
        break;
    }
    return {};
}

Rect PlaceOf(const Note& note)
{
    Size size = MeasureText(WordsOf(note), note.heading ? kHeadingFont : kCaptionFont);
    if (note.unit)
        size.height *= 2;
    return Beside(note.at, note.side, size, 0);
}

void PaintFlowCaption(Canvas& canvas, bool heating)
{
    canvas.Text({0, kLegendTop, kSheet.width - 12, kSheet.height},
                GetText(heating ? "TXT_CY_SHOWS_HEATING" : "TXT_CY_SHOWS_COOLING"), kHeadingFont,
                heating ? Look::kHeat : Look::kCool, kAlignRight | kAlignMiddle);
}

void PaintVeil(Canvas& canvas, Rect place)
{
    Picture veil(place.Extent());
    Canvas(veil).Fill(Rect::At({}, place.Extent()), Look::kPage);
    for (int layer = 0; layer < 4; ++layer)
        canvas.DrawPale(veil, place.Corner());
}

void PaintCircuit(Canvas& canvas, const Circuit& circuit, bool heating, DisplayUnits units)
{
    canvas.Fill(Rect::At({}, kSheet), Look::kPage);
    PaintPipes(canvas, circuit, heating);
    for (const Part& part : circuit.parts)
        PaintPart(canvas, part, heating);
    for (const Passage& passage : circuit.passages)
        PaintPassage(canvas, passage, heating);
    for (const Icon& icon : circuit.drawnIcons)
        PaintStill(canvas, icon);
    for (const Reading& reading : circuit.readings)
        if (reading.what.ShownIn(heating))
            PaintCard(canvas, reading, units);
    for (const Note& note : circuit.notes)
        if (note.shown == Shown::Always || (note.shown == Shown::Heating) == heating)
            PaintNote(canvas, note, units);
    PaintLegend(canvas, circuit, heating);
}
} // namespace Cycle
