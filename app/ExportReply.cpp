#include "app/ExportReply.h"

#include "common/TextTable.h"
#include "common/Version.h"
#include "platform/core/Text.h"
#include "proto/ItemCollector.h"
#include "proto/ItemTable.h"
#include "proto/State.h"
#include "proto/SystemState.h"

namespace
{
// Column 1, the display units, is not told.
constexpr ExportPoint kPoints[] = {
    {6, 1, 0, 0, "TXT_INFO_DRIVING_MODE"}, {6, 1, 0, 2, "TXT_INFO_ERROR"},       {6, 1, 0, 3, "TXT_INFO_PRODUCT_TYPE"},
    {6, 1, 0, 4, "TXT_INFO_VERSION"},      {6, 1, 0, 5, "TXT_INFO_EXT_VERSION"}, {6, 1, 0, 6, "TXT_INFO_EEPROM"},
    {6, 1, 0, 7, "TXT_INFO_COMP_VERSION"}, {6, 1, 0, 8, "TXT_INFO_FAN_VERSION"}, {6, 1, 0, 9, "TXT_INFO_DISTRIBUTOR"},
    {6, 1, 0, 10, "TXT_INFO_INSTALLER"},   {6, 1, 0, 11, "TXT_INFO_SITENAME"},   {6, 1, 0, 12, "TXT_INFO_MODEL_INFO"},
};

// clang-format off
constexpr std::string_view kTypes[] = {
    "IPT_REAL", "IPT_INT", "IPT_SWITCH", "UNIT_CTEMP", "UNIT_CTEMP", "UNIT_KPA", "UNIT_KW", "UNIT_KW", "UNIT_MHFLUX",
    "IPT_POWER", "IPT_EEV", "IPT_RPM", "IPT_HZ", "IPT_VOLTAGE", "IPT_CURRENT", "IPT_RATIO", "IPT_STAGE", "IPT_MODE",
    "IPT_WIND", "IPT_LANG", "IPT_STRING",
};
// clang-format on

// Pressure and capacity go by the unit of the temperature: clients expect it so.
constexpr struct {
    std::string_view type, other;
    int SETUP_INFO::*setting;
} kOtherUnits[] = {
    {"UNIT_CTEMP", "UNIT_FTEMP", &SETUP_INFO::Temp},
    {"UNIT_KPA", "UNIT_PSI", &SETUP_INFO::Temp},
    {"UNIT_KW", "UNIT_KBTU", &SETUP_INFO::Temp},
    {"UNIT_MHFLUX", "UNIT_GMFLUX", &SETUP_INFO::Flux},
};

// With its comma; empty for a cell without a text. Units count from 1.
std::string BuildEntry(const ExportPoint& point, int n)
{
    const auto section = Section(point.section);
    const bool indoor = section == Section::IndoorUnits;
    const bool oneCell = section == Section::Targets || section == Section::Model;
    const int row = point.row + (indoor ? n : 0), column = point.column + (indoor ? 0 : oneCell ? 1 : n);
    std::string text;
    const ITEM_VALUE* const cell = g_ItemStore.Find(1, point.section, point.unit, row, column);
    if (cell && cell->IsCurrent()) // the client takes them as of now
        g_ItemStore.GetTextPadded(1, point.section, point.unit, row, column, text, 1);
    if (section == Section::Targets) { // the numbers of all outdoor units
        const std::vector<std::string_view> fields = Split(text, ',');
        const std::string_view own = n <= int(fields.size()) ? fields[std::size_t(n - 1)] : "";
        text = std::string(own == "-" ? "" : own); // a silent unit has no entry
    }
    if (text.empty())
        return {};
    if (text.starts_with("TXT_")) // the side of a combination is kept in no language
        text = GetText(text);
    ReplaceAll(text, ",", "/");
    const std::string type(ExportTypeName(g_ItemStore.GetColour(1, point.section, point.unit, row, column)));
    return Format("%s%d..%s:%s:%s,", indoor ? "IDU" : "ODU", n, point.name, text.c_str(), type.c_str());
}
} // namespace

std::span<const ExportPoint> ExportPoints()
{
    return kPoints;
}

std::string_view ExportTypeName(int code)
{
    if (code < 0 || code >= int(std::size(kTypes)))
        return "NONE";
    for (const auto& unit : kOtherUnits) {
        if (unit.type == kTypes[code] && g_Setup.*unit.setting != 0)
            return unit.other;
    }
    return kTypes[code];
}

std::string BuildExportReply(std::span<const ExportPoint> points)
{
    // Who does not know what the machine does, does not know its error either. Beside its names the missing error would
    // mean that there is none.
    if (g_bPlayback || BuildEntry(kPoints[0], 1).empty())
        points = {};
    std::string reply = "[";
    for (const ExportPoint& point : points) {
        const auto section = Section(point.section);
        const int units = section == Section::Model         ? 1
                          : section == Section::IndoorUnits ? g_System.UnitOfIDU
                                                            : g_System.UnitOfODU;
        for (int n = 1; n <= units; ++n)
            reply += BuildEntry(point, n);
    }
    return reply + "ODU1.SEC6.TXT_INFO_VARO_VERSION:" + kVersion + " :]";
}
