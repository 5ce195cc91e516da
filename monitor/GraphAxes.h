#pragma once

#include "ztlib/ZtGraph.h"

#include <array>
#include <string>

// What the trend graphs and the detail graphs share: their look, and that values of one kind stand on one axis.

void DressGraph(CZtGraph& graph);

enum AxisKind : int {
    kTempAxis,
    kPressAxis,
    kCurrentAxis,
    kVoltageAxis,
    kPowerAxis,
    kPulseAxis,
    kRpmAxis,
    kHzAxis,
    kValveAxis, // on and off
    kRatioAxis,
    kStageAxis,
    kIntAxis,
    kFluxAxis,
    kAxisKinds,
};

// By the type code of a table row (CItemCollector::GetColour); -1: its values are not drawn.
int AxisKindOfType(int type);

// At most 15 characters, from the text table.
std::string AxisItemName(int kind);    // "Expansion valve"
std::string AxisMeaningName(int kind); // "Pulses", what stands at the axis

// A line on the axis of this kind, still without column and colour. `compact`: the smaller ranges of small models.
// The range of the pressures is that of their display unit.
AXIS_INFO GetAxis(int kind, bool compact);

// Lines that are only on or off each get a band of their own, in percent of the axis. Further ones share the last.
struct AxisBand {
    int off = 0, on = 0;
};
constexpr int kAxisBands = 11;
AxisBand GetAxisBand(int n);

// What the engineer chooses for each kind in a detail graph.
struct AxisSetting {
    bool shown = true;
    int min = 0, max = 0;
};
using AxisSettings = std::array<AxisSetting, kAxisKinds>;
// The home ranges of the current model.
AxisSettings InitAxisSettings();

// Colours for lines, in the order of their pictures IDB_COLORTBL_000000 and so on.
constexpr std::array<Colour, 28> kLineColours = {0x000000, 0x808080, 0x800000, 0x808000, 0x008000, 0x008080, 0x000080,
                                                 0x800080, 0x808040, 0x004040, 0x0080FF, 0x004080, 0x8000FF, 0x804000,
                                                 0xFFFFFF, 0xC0C0C0, 0xFF0000, 0xFFFF00, 0x00FF00, 0x00FFFF, 0x0000FF,
                                                 0xFF00FF, 0xFFFF80, 0x00FF80, 0x80FFFF, 0x8080FF, 0xFF0080, 0xFF8040};
// Places in that table: by the colour digit of a preset, and by the row of an item in the detail graphs.
constexpr std::array<int, 10> kPresetColours = {0, 16, 27, 17, 4, 20, 11, 12, 21, 15};
// Yellow and cyan are hardly seen on white, so they come late.
constexpr std::array<int, 30> kItemColours = {18, 20, 16, 21, 27, 10, 1,  2,  3,  4,  5,  6,  7,  8,  9,
                                              19, 11, 12, 13, 15, 0,  23, 25, 24, 26, 17, 22, 16, 20, 18};
