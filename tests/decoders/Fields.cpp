#include "tests/decoders/Fields.h"

#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"

#include <variant>

namespace
{
using Field = std::variant<std::monostate, int*, float*, std::string*>;

// An index stands as [] in the name; `size` limits both.
struct Name {
    std::string_view name;
    std::size_t size[2];
    Field (*field)(std::size_t i, std::size_t k);
};

// clang-format off
constexpr Name kNames[] = {
    {"g_bAlarmPopup",              {},      [](auto, auto) -> Field { return &g_bAlarmPopup; }},
    {"g_bCheckPointView",          {},      [](auto, auto) -> Field { return &g_bCheckPointView; }},
    {"g_bPlayback",                {},      [](auto, auto) -> Field { return &g_bPlayback; }},
    {"g_bLabMenu",                 {},      [](auto, auto) -> Field { return &g_bLabMenu; }},
    {"g_bOneIduPerPage",           {},      [](auto, auto) -> Field { return &g_bOneIduPerPage; }},
    {"g_bAltCapacityTable",        {},      [](auto, auto) -> Field { return &g_bAltCapacityTable; }},
    {"g_bCoolerSide",              {},      [](auto, auto) -> Field { return &g_bCoolerSide; }},
    {"bExistNEWHRU",               {},      [](auto, auto) -> Field { return &bExistNEWHRU; }},
    {"g_GhpCtRange",               {},      [](auto, auto) -> Field { return &g_GhpCtRange; }},
    {"g_IdentifyCount",            {},      [](auto, auto) -> Field { return &g_IdentifyCount; }},
    {"g_CycleViewRebuild",         {},      [](auto, auto) -> Field { return &g_CycleViewRebuild; }},
    {"g_ProductInfoRead",          {},      [](auto, auto) -> Field { return &g_ProductInfoRead; }},
    {"g_ProductInfoPage",          {},      [](auto, auto) -> Field { return &g_ProductInfoPage; }},
    {"g_IduOpTimeRead",            {},      [](auto, auto) -> Field { return &g_IduOpTimeRead; }},
    {"g_IduOpTimeIndex",           {},      [](auto, auto) -> Field { return &g_IduOpTimeIndex; }},
    {"g_IduSerialIndex",           {},      [](auto, auto) -> Field { return &g_IduSerialIndex; }},
    {"g_MainSwVersion",            {},      [](auto, auto) -> Field { return &g_MainSwVersion; }},
    {"g_IduOpTimeCount",           {},      [](auto, auto) -> Field { return &g_IduOpTimeCount; }},
    {"g_ItrInfoRead",              {},      [](auto, auto) -> Field { return &g_ItrInfoRead; }},
    {"g_OduControlPending",        {},      [](auto, auto) -> Field { return &g_OduControlPending; }},
    {"g_bRecordingLoaded",         {},      [](auto, auto) -> Field { return &g_bRecordingLoaded; }},
    {"g_Proto.nModelType",         {},      [](auto, auto) -> Field { return &g_Proto.nModelType; }},
    {"g_Setup.Temp",               {},      [](auto, auto) -> Field { return &g_Setup.Temp; }},
    {"g_Setup.Ref",                {},      [](auto, auto) -> Field { return &g_Setup.Ref; }},
    {"g_System.UnitOfIDU",         {},      [](auto, auto) -> Field { return &g_System.UnitOfIDU; }},
    {"g_System.UnitOfODU",         {},      [](auto, auto) -> Field { return &g_System.UnitOfODU; }},
    {"g_System.UnitOfHRU",         {},      [](auto, auto) -> Field { return &g_System.UnitOfHRU; }},
    {"g_System.SpecialIduCount[]", {8},     [](auto i, auto) -> Field { return &g_System.SpecialIduCount[i]; }},
    {"g_SpecialIduKind[]",         {65},    [](auto i, auto) -> Field { return &g_SpecialIduKind[i]; }},
    {"g_SpecialIduList[][]",       {8, 65}, [](auto i, auto k) -> Field { return &g_SpecialIduList[i][k]; }},
    {"g_SpecialIduPlayList[][]",   {8, 64}, [](auto i, auto k) -> Field { return &g_SpecialIduPlayList[i][k]; }},

    {"g_OduStatus[].mode",         {4},     [](auto i, auto) -> Field { return &g_OduStatus[i].nMode; }},
    {"g_OduStatus[].nMode",        {4},     [](auto i, auto) -> Field { return &g_OduStatus[i].nMode; }},
    {"g_OduStatus[].fEvaporating", {4},     [](auto i, auto) -> Field { return &g_OduStatus[i].fEvaporating; }},
    {"g_OduStatus[].fCondensing",  {4},     [](auto i, auto) -> Field { return &g_OduStatus[i].fCondensing; }},
    {"g_OduStatus[].fOutdoorAir",  {4},     [](auto i, auto) -> Field { return &g_OduStatus[i].fOutdoorAir; }},
    {"g_OduStatus[].nInverter[]",  {4, 2},  [](auto i, auto k) -> Field { return &g_OduStatus[i].nInverter[k]; }},
    {"g_OduStatus[].nFan[]",       {4, 2},  [](auto i, auto k) -> Field { return &g_OduStatus[i].nFan[k]; }},
    {"g_OduStatus[].nMainEev",     {4},     [](auto i, auto) -> Field { return &g_OduStatus[i].nMainEev; }},
    {"g_OduStatus[].nSubEev",      {4},     [](auto i, auto) -> Field { return &g_OduStatus[i].nSubEev; }},
    {"g_OduStatus[].nSubcoolEev",  {4},     [](auto i, auto) -> Field { return &g_OduStatus[i].nSubcoolEev; }},
    {"g_OduStatus[].nFourthEev",   {4},     [](auto i, auto) -> Field { return &g_OduStatus[i].nFourthEev; }},
    {"g_OduStatus[].nInjectionEev[]", {4, 2}, [](auto i, auto k) -> Field { return &g_OduStatus[i].nInjectionEev[k]; }},
    {"g_OduStatus[].text[]",       {4, 2},  [](auto i, auto k) -> Field { return &g_OduStatus[i].text[k]; }},

    {"g_IduStatus[].fAir",         {65},    [](auto i, auto) -> Field { return &g_IduStatus[i].fAir; }},
    {"g_IduStatus[].nMode",        {65},    [](auto i, auto) -> Field { return &g_IduStatus[i].nMode; }},
    {"g_IduStatus[].nFan",         {65},    [](auto i, auto) -> Field { return &g_IduStatus[i].nFan; }},
    {"g_IduStatus[].nCentral",     {65},    [](auto i, auto) -> Field { return &g_IduStatus[i].nCentral; }},
    {"g_IduStatus[].nCapacity",    {65},    [](auto i, auto) -> Field { return &g_IduStatus[i].nCapacity; }},
    {"g_IDUCommand[].nCurMode",    {64},    [](auto i, auto) -> Field { return &g_IDUCommand[i].nCurMode; }},
    {"g_HruControlRequest",        {},      [](auto, auto) -> Field { return &g_HruControlRequest; }},
    {"g_IduCommandRequest",        {},      [](auto, auto) -> Field { return &g_IduCommandRequest; }},
    {"g_CheckPointResult[][]",     {4, 12}, [](auto i, auto k) -> Field { return &g_CheckPointResult[i][k]; }},
    {"g_OduForceMarks.aInverter[]", {4},     [](auto i, auto) -> Field { return &g_OduForceMarks.aInverter[i]; }},
    {"g_OduForceMarks.aTviEev[]",   {4},     [](auto i, auto) -> Field { return &g_OduForceMarks.aTviEev[i]; }},
    {"g_OduForceMarks.aEev[]",      {4},     [](auto i, auto) -> Field { return &g_OduForceMarks.aEev[i]; }},
    {"g_OduForceMarks.aFan[]",      {4},     [](auto i, auto) -> Field { return &g_OduForceMarks.aFan[i]; }},
    {"g_OduForceMarks.aViEev[]",    {4},     [](auto i, auto) -> Field { return &g_OduForceMarks.aViEev[i]; }},
    {"g_OduForceMarks.aScEev[]",    {4},     [](auto i, auto) -> Field { return &g_OduForceMarks.aScEev[i]; }},
    {"g_ChillerActuators[]",       {16},    [](auto i, auto) -> Field { return &g_ChillerActuators[i]; }},

    {"g_HRUTable[].nZoningBits",   {16},    [](auto i, auto) -> Field { return &g_HRUTable[i].nZoningBits; }},
    {"g_HRUTable[].nPipeCount",    {16},    [](auto i, auto) -> Field { return &g_HRUTable[i].nPipeCount; }},
    {"g_HRUTable[].nOperation",    {16},    [](auto i, auto) -> Field { return &g_HRUTable[i].nOperation; }},
    // The pipe is the second index; the first of its eight addresses.
    {"g_HRUTable[].aStoredIdu[]",  {16, 4}, [](auto i, auto k) -> Field { return &g_HRUTable[i].aStoredIdu[k][0]; }},
    {"g_HRUTable[].aSetIdu[]",     {16, 4}, [](auto i, auto k) -> Field { return &g_HRUTable[i].aSetIdu[k][0]; }},

    {"g_OduModelText[]",           {4},     [](auto i, auto) -> Field { return &g_OduModelText[i]; }},
    {"g_OduSerialText[]",          {4},     [](auto i, auto) -> Field { return &g_OduSerialText[i]; }},
    {"g_OduVersion[]",             {4},     [](auto i, auto) -> Field { return &g_OduVersion[i]; }},
    {"g_IduModelText[]",           {64},    [](auto i, auto) -> Field { return &g_IduModelText[i]; }},
    {"g_IduSerialText[]",          {64},    [](auto i, auto) -> Field { return &g_IduSerialText[i]; }},
    {"g_ItrText[]",                {210},   [](auto i, auto) -> Field { return &g_ItrText[i]; }},
};
// clang-format on

// Null for a name that is not listed and for an index that is too high.
Field Find(std::string_view text)
{
    std::string name;
    std::size_t index[2] = {}, count = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        name += text[i];
        if (text[i] != '[' || count == 2)
            continue;
        index[count++] = std::size_t(ParseInt(text.substr(i + 1)));
        i = std::min(text.find(']', i), text.size()) - 1;
    }
    for (const Name& n : kNames)
        if (n.name == name && (count < 1 || index[0] < n.size[0]) && (count < 2 || index[1] < n.size[1]))
            return n.field(index[0], index[1]);
    return {};
}
} // namespace

std::string GetField(std::string_view name)
{
    const Field field = Find(name);
    if (const auto* number = std::get_if<int*>(&field))
        return std::to_string(**number);
    if (const auto* real = std::get_if<float*>(&field))
        return Format("%.2f", **real);
    if (const auto* text = std::get_if<std::string*>(&field))
        return '"' + **text + '"';
    return "?";
}

bool SetField(std::string_view name, std::string_view value)
{
    const Field field = Find(name);
    if (const auto* number = std::get_if<int*>(&field))
        **number = ParseInt(value);
    else if (const auto* real = std::get_if<float*>(&field))
        **real = float(ParseReal(value));
    else if (const auto* text = std::get_if<std::string*>(&field))
        **text = value;
    else
        return false;
    return true;
}
