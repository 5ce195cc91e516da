#include "common/Names.h"

#include "common/PressureUnits.h"

#include <algorithm>
#include <span>

namespace
{
struct Entry {
    int code;
    const char* key;
};

const char* Look(std::span<const Entry> table, int code, const char* missing)
{
    const auto found = std::find_if(table.begin(), table.end(), [code](Entry e) { return e.code == (code & 0xFF); });
    return found == table.end() ? missing : found->key;
}

constexpr const char* kFddDefault = "TXT_FDD_DEFAULT";

constexpr Entry kFddStates[] = {
    {10, "TXT_FDD_STANDBY"},           {11, "TXT_FDD_AUTOCHARGE_COOL"},   {12, "TXT_FDD_AUTOCHARGE_HEAT"},
    {13, "TXT_FDD_REF_JUDGMENT_COOL"}, {14, "TXT_FDD_REF_JUDGMENT_HEAT"}, {15, "TXT_FDD_ITR_COOL"},
    {16, "TXT_FDD_ITR_HEAT"},          {17, "TXT_FDD_ITR_AUTO"},
};
constexpr Entry kFddModes[] = {{1, "TXT_MODE_FDD_COOL"}, {2, "TXT_MODE_FDD_HEAT"}, {3, "TXT_MODE_FDD_AUTO"}};
constexpr Entry kFddResults[] = {
    {0, "TXT_FDD_NORMAL"}, {1, "TXT_FDD_E01"},  {2, "TXT_FDD_E02"},  {3, "TXT_FDD_E03"},        {4, "TXT_FDD_E04"},
    {5, "TXT_FDD_E05"},    {6, "TXT_FDD_E06"},  {7, "TXT_FDD_E07"},  {8, "TXT_FDD_E08"},        {9, "TXT_FDD_WAIT"},
    {10, "TXT_FDD_REDY"},  {12, "TXT_FDD_E12"}, {13, "TXT_FDD_E13"}, {20, "TXT_FDD_COMPLETED"},
};
constexpr Entry kFddResults2[] = {
    {0, "TXT_FDD_NORMAL"}, {1, "TXT_FDD_E01"},  {2, "TXT_FDD_E02"},  {3, "TXT_FDD_E03"},   {4, "TXT_FDD_E04"},
    {5, "TXT_FDD_E05"},    {6, "TXT_FDD_E06"},  {8, "TXT_FDD_E08"},  {10, "TXT_FDD_REDY"}, {11, "TXT_FDD_E11"},
    {12, "TXT_FDD_E12"},   {13, "TXT_FDD_E13"}, {14, "TXT_FDD_E14"}, {15, "TXT_FDD_E15"},  {20, "TXT_FDD_COMPLETED"},
};
constexpr Entry kEevReport[] = {{0, "TXT_REPORT_EEV_MESSAGE2_CN"}, {1, "TXT_REPORT_EEV_MESSAGE3_C1"}};
constexpr Entry kReportMessages[] = {{0, "TXT_REPORT_MESSAGE4_NORMAL"},
                                     {2, "TXT_REPORT_MESSAGE2_LESS"},
                                     {3, "TXT_REPORT_MESSAGE1_MORE"},
                                     {4, "TXT_REPORT_MESSAGE4_SIDU"}};
} // namespace

const char* GetUnitName(int quantity, int choice)
{
    constexpr const char* kNames[][2] = {{"C", "F"}, {}, {"m3/h", "gal/m"}, {"kW", "kBtu/h"}, {"kg", "lbs"}};
    if (quantity < kTemperatureUnit || quantity > kMassUnit)
        return "";
    if (quantity == kPressureUnit)
        return PressureUnitOf(choice).name;
    return kNames[quantity][choice == 0 ? 0 : 1];
}

float KgToLbs(float kilograms)
{
    return kilograms * 2.20462f;
}

int CeilDiv(int a, int b)
{
    return b == 0 ? 0 : a / b + (a % b != 0);
}

const char* GetModeName(int mode)
{
    constexpr const char* kNames[] = {"OFF", "COOL", "HEAT", "WIND"};
    return mode >= 0 && mode < 4 ? kNames[mode] : "";
}

const char* GetFanStepText(int step)
{
    constexpr const char* kTexts[] = {"10", "170", "330", "490"};
    return step >= 0 && step < 4 ? kTexts[step] : "";
}

const char* GetFddStateKey(int code)
{
    return Look(kFddStates, code, kFddDefault);
}

const char* GetFddModeKey(int code)
{
    return Look(kFddModes, code, kFddDefault);
}

const char* GetFddResultKey(int code)
{
    return Look(kFddResults, code, kFddDefault);
}

const char* GetFddResultKey2(int code)
{
    return Look(kFddResults2, code, kFddDefault);
}

const char* GetEevReportKey(int code)
{
    return Look(kEevReport, code, "TXT_REPORT_EEV_MESSAGE1_CF");
}

const char* GetReportMessageKey(int code)
{
    return Look(kReportMessages, code, "TXT_REPORT_MESSAGE3_DISABLE");
}
