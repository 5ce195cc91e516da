#include "decoders/sections/OduCommon.h"

#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

#include <limits>

namespace
{
constexpr Table kTargets{Section::Targets};
constexpr Table kLimits{Section::Limits};

// clang-format off
constexpr Pair<OduTargets> kTargetCells[] = {
    {kHighTargetCell,      1, 1, "TXT_HIGH_PRESSURE_TARGETTING",       kKilopascal, Of::First, [](const OduTargets& t) { return D(t.highTarget); }},
    {kHighCell,            1, 2, "TXT_HIGH_PRESSURE_TRACE",            kKilopascal, Of::Each,  [](const OduTargets& t) { return D(t.high, t.highColour); }},
    {kIduPipesCell,        1, 3, "TXT_IDU_TEMP_WEIGHTED_AVERAGE_PIPE", kCelsius,    Of::First, [](const OduTargets& t) { return F2(t.iduPipes); }},
    {kLowTargetCell,       2, 1, "TXT_LOW_PRESSURE_TARGETTING",        kKilopascal, Of::First, [](const OduTargets& t) { return D(t.lowTarget); }},
    {kLowCell,             2, 2, "TXT_LOW_PRESSURE_TRACE",             kKilopascal, Of::Each,  [](const OduTargets& t) { return D(t.low, t.lowColour); }},
    {kRatioCell,           2, 3, "TXT_COMP_RATIO",                     kRatio,      Of::Each,  [](const OduTargets& t) { return F2(t.Ratio(), t.ratioColour); }},
    {kSuperheatTargetCell, 3, 1, "TXT_SH_TARGETTING",                  kKelvin,     Of::Each,  [](const OduTargets& t) { return F1(t.superheatTarget); }},
    {kSuperheatCell,       3, 2, "TXT_SH_TRACE",                       kKelvin,     Of::Each,  [](const OduTargets& t) { return F1(t.Superheat(t.suction)); }},
    {kSubcoolingCell,      3, 3, "TXT_SC_TRACE",                       kKelvin,     Of::Each,  [](const OduTargets& t) { return F1(t.Subcooling(t.liquidPipe)); }},
    {kSubcoolTargetCell,   4, 1, "TXT_SCSH_TARGETTING",                kKelvin,     Of::First, [](const OduTargets& t) { return F1(t.subcoolTarget); }},
    {kSubcoolCell,         4, 2, "TXT_SCSH_TRACE",                     kKelvin,     Of::Each,  [](const OduTargets& t) { return F1(t.Superheat(t.subcoolOut)); }},
};

// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<Limits> kLimitRows[] = {
    {1, "TXT_OVERLOAD",   kLamp, [](const Limits& l) { return D(l.overload ? 2 : 0); }},
    {1, "TXT_LIMIT_CT",   kLamp, [](const Limits& l) { return D(l.current ? 2 : 0); }},
    {1, "TXT_LIMIT_TEMP", kLamp, [](const Limits& l) { return D(l.temperature ? 2 : 0); }},
    {1, "TXT_LIMIT_VT",   kLamp, [](const Limits& l) { return D(l.voltage ? 2 : 0); }},
};
// clang-format on
} // namespace

int OduCount()
{
    return std::clamp(g_System.UnitOfODU, 0, kMostOdu);
}

bool BecomeType(int modelType)
{
    if (modelType == g_Proto.nModelType)
        return false;
    g_CycleViewRebuild = 1;
    g_CheckPointResult = {}; // another model has other rules
    SetModelByName(GetModelType(modelType).family, GetModelType(modelType).model);
    return true;
}

int ActuatorColour(int alarm, int forced)
{
    return alarm ? kAlert : forced == 1 ? kForced : kNormal;
}

Cell TargetAndTrace(int target, int trace, int colour)
{
    return {std::to_string(target) + '/' + std::to_string(trace), colour};
}

Cell OduLinkOnly(Cell cell)
{
    return g_Setup.bIduLink ? Literal("-") : std::move(cell);
}

void PostBlankRows(const Table& table, int fromRow, int toRow, int units)
{
    for (int row = table.first + fromRow - 1; row < table.first + toRow; ++row)
        for (int column = 1; column <= units + 1; ++column)
            PostCell(table, row * 100 + column, kLiteral, {"", kText.quantity});
}

void ClearRows(const Table& table, int rows)
{
    PostBlankRows(table, 1, rows, OduCount());
    for (int row = table.first; row < table.first + rows; ++row)
        PostLabel(table, row * 100 + 1, Light(kText), "");
}

void OduTargets::SetPressures(const CRefrigTable& match, Reported<int> highCode, Reported<int> lowCode)
{
    high = At(match.m_aHighPressure, highCode);
    low = At(match.m_aLowPressure, lowCode);
    condensing = At(match.m_aHighSatTemp, highCode);
    evaporating = At(match.m_aLowSatTemp, lowCode);
    highGlide = At(match.m_aHighGlide, highCode);
    lowGlide = At(match.m_aLowGlide, lowCode);
}

void SetStatusPressures(int unit, const CRefrigTable& match, Reported<int> highCode, Reported<int> lowCode)
{
    constexpr float kUnknown = std::numeric_limits<float>::quiet_NaN();
    ODU_STATUS& status = g_OduStatus[unit];
    status.fCondensing = At(match.m_aHighSatTemp, highCode).Or(kUnknown);
    status.fEvaporating = At(match.m_aLowSatTemp, lowCode).Or(kUnknown);
    status.fHighGlide = At(match.m_aHighGlide, highCode);
}

void PostModelLine(ModelLine line, const Cell& cell)
{
    PostCell({Section::Model}, line, kWhole.kind, cell);
}

void PostUnknownVersions(std::initializer_list<ModelLine> lines)
{
    for (ModelLine line : lines)
        PostVersionLine(line, [](int) { return "-"; });
}

std::string OduErrorText(int error, int number)
{
    return error ? Format("%d-%d", error, number) : "";
}

void PostErrorLine(std::vector<std::string> texts, int colour)
{
    constexpr int kTurn = 4000; // ms at least; it ends with the next page
    ODU_ERRORS& errors = g_OduErrors;
    for (std::size_t unit = 0; unit < texts.size(); ++unit)
        if (IsSilent(OduId(int(unit))))
            texts[unit].clear();
    std::erase(texts, "");
    if (texts.size() < 2 || NowMs() - errors.since >= kTurn) {
        errors.turn = texts.size() < 2 ? 0 : errors.turn + 1;
        errors.since = NowMs();
    }
    PostModelLine(kErrorLine, texts.empty() ? Cell{} : Cell{texts[errors.turn % texts.size()], colour});
    errors.texts = std::move(texts);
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
    for (const char* keys : lists) {
        ++graph;
        if (keys)
            PostCell({Section::Graphs, graph}, 0, kLiteral, {keys});
    }
}

void PostLimitLabels()
{
    PostLabels(kLimits, kLimitRows, 1);
}

void PostLimits(int unit, const Limits& limits)
{
    PostValues(kLimits, kLimitRows, 1, 2 + unit, limits);
}

std::string ControlText(Reported<int> confirmed)
{
    const bool idu = g_IduCommandRequest || EevRequest(EevKind::Original) || EevRequest(EevKind::Correction) ||
                     EevRequest(EevKind::FanSpeed) || EevRequest(EevKind::DrainPump);
    const char letter = idu ? 'I' : g_OduControlPending ? 'O' : g_HruControlRequest ? 'H' : 'N';
    return letter == 'N' || !confirmed.IsKnown() ? std::string{letter} : Format("%c(%d)", letter, int(confirmed));
}
