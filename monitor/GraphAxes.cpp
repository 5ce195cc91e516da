#include "monitor/GraphAxes.h"

#include "common/PressureUnits.h"
#include "common/Settings.h"
#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/Model.h"
#include "res/Colours.h"

namespace
{
struct Axis {
    const char *item, *meaning; // keys
    int width;                  // pixels, of the band with its numbers
    int min, max, maxCompact;   // pressure: by its unit
};

// clang-format off
constexpr Axis kAxes[kAxisKinds] = {
    {"TXT_AXIS_ITEM_TEMP",    "TXT_AXIS_MEAN_TEMP",    40, -20, 120,  120},
    {"TXT_AXIS_ITEM_PRESS",   "TXT_AXIS_MEAN_PRESS",   40, 0,   0,    0},
    {"TXT_AXIS_ITEM_CURRENT", "TXT_AXIS_MEAN_CURRENT", 40, 0,   100,  100},
    {"TXT_AXIS_ITEM_VOLTAGE", "TXT_AXIS_MEAN_VOLTAGE", 40, 0,   1000, 200},
    {"TXT_AXIS_ITEM_POWER",   "TXT_AXIS_MEAN_POWER",   40, 0,   200,  200},
    {"TXT_AXIS_ITEM_PULSE",   "TXT_AXIS_MEAN_PULSE",   40, 0,   2000, 460},
    {"TXT_AXIS_ITEM_RPM",     "TXT_AXIS_MEAN_RPM",     40, 0,   2000, 1200},
    {"TXT_AXIS_ITEM_HZ",      "TXT_AXIS_MEAN_HZ",      40, 0,   200,  150},
    {"TXT_AXIS_ITEM_VALVE",   "TXT_AXIS_MEAN_VALVE",   30, 0,   100,  100},
    {"TXT_AXIS_ITEM_RATIO",   "TXT_AXIS_MEAN_RATIO",   40, 0,   10,   10},
    {"TXT_AXIS_ITEM_STAGE",   "TXT_AXIS_MEAN_STAGE",   40, 0,   10,   10},
    {"TXT_AXIS_ITEM_INT",     "TXT_AXIS_MEAN_INT",     40, 0,   200,  200},
    {"TXT_AXIS_ITEM_FLUX",    "TXT_AXIS_MEAN_FLUX",    40, 0,   200,  200},
};
// clang-format on

constexpr int kNone = -1;
constexpr int kKindOfType[] = {kNone,   kIntAxis,     kValveAxis,   kTempAxis,  kTempAxis,  kPressAxis,
                               kNone,   kNone,        kFluxAxis,    kPowerAxis, kPulseAxis, kRpmAxis,
                               kHzAxis, kVoltageAxis, kCurrentAxis, kRatioAxis, kStageAxis};

constexpr AxisBand kBands[kAxisBands] = {{2, 10},  {12, 20}, {22, 30}, {32, 40}, {42, 50}, {52, 60},
                                         {62, 70}, {72, 80}, {82, 90}, {92, 99}, {0, 0}};

std::string Name(const char* key)
{
    return std::string(FirstChars(GetText(key), 15));
}
} // namespace

void DressGraph(CZtGraph& graph)
{
    graph.SetGrid(10, 10, 0xDEDEDE);
    graph.SetRuler(6, kBlack);
    graph.SetPadding(8);
    graph.SetBkColor(Look::kPage);
    graph.SetPlotBkColor(kWhite);
    graph.SetTextColor(0x2E2E2E);
    graph.SetXLabelFormat(7);
    graph.SetFont({Face::Sans, 9, 400});
    graph.SetAxisNameFont({Face::Sans, 10, 400});
}

int AxisKindOfType(int type)
{
    return type >= 0 && type < int(std::size(kKindOfType)) ? kKindOfType[type] : kNone;
}

std::string AxisItemName(int kind)
{
    return Name(kAxes[kind].item);
}

std::string AxisMeaningName(int kind)
{
    return Name(kAxes[kind].meaning);
}

AXIS_INFO GetAxis(int kind, bool compact)
{
    const Axis& axis = kAxes[kind];
    AXIS_INFO info;
    info.nGroupCode = kind;
    info.nAxisWidth = axis.width;
    info.fMin = float(axis.min);
    info.fMax = float(compact ? axis.maxCompact : axis.max);
    if (kind == kPressAxis)
        info.fMax = float(PressureUnitOf(g_Setup.Press).axis);
    info.bDigital = kind == kValveAxis;
    info.nLineWidth = 2;
    info.szName = AxisMeaningName(kind);
    return info;
}

AxisBand GetAxisBand(int n)
{
    return kBands[n < kAxisBands ? n : kAxisBands - 1];
}

AxisSettings InitAxisSettings()
{
    const bool compact = CurrentModel().Has(Feature::CompactAxes);
    AxisSettings settings;
    for (int kind = 0; kind < kAxisKinds; ++kind) {
        const AXIS_INFO axis = GetAxis(kind, compact);
        settings[std::size_t(kind)] = {true, int(axis.fMin), int(axis.fMax)};
    }
    return settings;
}
