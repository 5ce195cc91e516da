#pragma once

#include "cycle/Circuit.h"

#include <string>

// Draws the background of a diagram: all but what changes with the values.
namespace Cycle
{
// The choices of the engineer, as in the settings.
struct DisplayUnits {
    int temperature = 0, pressure = 0;
    static DisplayUnits Chosen();
    friend bool operator==(const DisplayUnits&, const DisplayUnits&) = default;
};

void PaintCircuit(Canvas& canvas, const Circuit& circuit, bool heating, DisplayUnits units);
void PaintFlowCaption(Canvas& canvas, bool heating); // at the end of the legend
void PaintVeil(Canvas& canvas, Rect place);          // over what the system does not have

constexpr Font kCaptionFont{Face::Sans, 8};
std::string UnitOf(Gauge gauge, DisplayUnits units);
Rect PlaceOf(const Note& note);

// ---- Its steps

Colour ColourOf(Flow flow);
const char* NameOf(Flow flow);
void PaintPipes(Canvas& canvas, const Circuit& circuit, bool heating);
void PaintPassage(Canvas& canvas, const Passage& passage, bool heating);
void PaintPart(Canvas& canvas, const Part& part, bool heating);

constexpr Colour kOutline = 0x4A5863; // of all parts
} // namespace Cycle
