#include "decoders/odu/OduCommon.h"

#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

namespace
{
constexpr Table kTargets{1, 1};
constexpr Table kLimits{1, 8};

// clang-format off
constexpr Pair<OduTargets> kTargetCells[] = {
    {kHighTargetCell,      1, 1, "TXT_HIGH_PRESSURE_TARGETTING",       85, 0, kPressure,    Of::First, [](const OduTargets& t) { return D(t.highTarget); }},
    {kHighCell,            1, 2, "TXT_HIGH_PRESSURE_TRACE",            85, 0, kPressure,    Of::Each,  [](const OduTargets& t) { return D(t.high, t.highColour); }},
    {kIduPipesCell,        1, 3, "TXT_IDU_TEMP_WEIGHTED_AVERAGE_PIPE", 83, 0, kTemperature, Of::First, [](const OduTargets& t) { return F2(t.iduPipes); }},
    {kLowTargetCell,       2, 1, "TXT_LOW_PRESSURE_TARGETTING",        85, 0, kPressure,    Of::First, [](const OduTargets& t) { return D(t.lowTarget); }},
    {kLowCell,             2, 2, "TXT_LOW_PRESSURE_TRACE",             85, 0, kPressure,    Of::Each,  [](const OduTargets& t) { return D(t.low, t.lowColour); }},
    {kRatioCell,           2, 3, "TXT_COMP_RATIO",                     95, 0, 15,           Of::Each,  [](const OduTargets& t) { return F2(t.Ratio(), t.ratioColour); }},
    {kSuperheatTargetCell, 3, 1, "TXT_SH_TARGETTING",                  84, 1, kDifference,  Of::Each,  [](const OduTargets& t) { return F1(t.superheatTarget); }},
    {kSuperheatCell,       3, 2, "TXT_SH_TRACE",                       84, 1, kDifference,  Of::Each,  [](const OduTargets& t) { return F1(t.suction - t.evaporating); }},
    {kSubcoolingCell,      3, 3, "TXT_SC_TRACE",                       84, 1, kDifference,  Of::Each,  [](const OduTargets& t) { return F1(t.condensing - t.liquidPipe); }},
    {kSubcoolTargetCell,   4, 1, "TXT_SCSH_TARGETTING",                84, 1, kDifference,  Of::First, [](const OduTargets& t) { return F1(t.subcoolTarget); }},
    {kSubcoolCell,         4, 2, "TXT_SCSH_TRACE",                     84, 1, kDifference,  Of::Each,  [](const OduTargets& t) { return F1(t.subcoolOut - t.evaporating); }},
};

constexpr Row<Limits> kLimitRows[] = {
    {1, "TXT_OVERLOAD",   82, 0, kOnOff, [](const Limits& l) { return D(l.overload ? 2 : 0); }},
    {1, "TXT_LIMIT_CT",   82, 0, kOnOff, [](const Limits& l) { return D(l.current ? 2 : 0); }},
    {1, "TXT_LIMIT_TEMP", 82, 0, kOnOff, [](const Limits& l) { return D(l.temperature ? 2 : 0); }},
    {1, "TXT_LIMIT_VT",   82, 0, kOnOff, [](const Limits& l) { return D(l.voltage ? 2 : 0); }},
};
// clang-format on
} // namespace

int OduCount()
{
    return std::clamp(g_System.UnitOfODU, 0, kMostOdu);
}

bool Identify(int modelType)
{
    constexpr int kMost = 4;
    if (g_IdentifyCount >= kMost) {
        g_CycleViewRebuild = 0;
        return false;
    }
    ++g_IdentifyCount;
    g_CycleViewRebuild = 1;
    SetModelByName(GetModelType(modelType).family, GetModelType(modelType).model);
    return true;
}

int ActuatorColour(int alarm, int forced)
{
    return alarm ? kAlert : forced == 1 ? kForced : kNormal;
}

void PostBlankRows(const Table& table, int fromRow, int toRow, int units)
{
    for (int row = fromRow; row <= toRow; ++row)
        for (int column = 1; column <= units + 1; ++column)
            PostCell(table, row * 100 + column, kLiteral, {"", kNoQuantity});
}

void PostTargetLabels(unsigned cells)
{
    PostPairLabels(kTargets, kTargetCells, cells);
}

void PostTargets(std::span<const OduTargets> units, int count, unsigned cells)
{
    PostPairs(kTargets, kTargetCells, cells, units, std::size_t(count));
}

void PostGraphPresets(const std::array<const char*, 5>& lists)
{
    int graph = 0;
    for (const char* keys : lists)
        PostCell({1, 7, ++graph}, 0, kLiteral, {keys});
}

void PostLimitLabels()
{
    PostLabels(kLimits, kLimitRows, 1);
}

void PostLimits(int unit, const Limits& limits)
{
    PostValues(kLimits, kLimitRows, 1, 2 + unit, limits);
}

std::string ControlText(int confirmed)
{
    const auto& r = g_ControlRequest;
    const bool idu = r[kIduFrames].second || r[kEevOriginal].second || r[kDrainPump].first || r[kEevPulse].second ||
                     r[kIduFrames].first;
    const char letter = idu ? 'I' : g_OduControlPending ? 'O' : r[kHruFrames].first ? 'H' : 'N';
    return letter == 'N' ? "N" : std::string{letter, '('} + std::to_string(confirmed) + ')';
}
