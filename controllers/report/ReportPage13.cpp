#include "controllers/report/Reports.h"

#include "common/SensorTable.h"
#include "controllers/report/ItrHtml.h"
#include "proto/TransferState.h"

#include <bit>

// The report of the 13-byte link: pages 243 to 255, with their number in byte 0. Page 243 holds nothing for it.
// The tables that depend on `Users` give the engineer's units of measure when it is true, else degrees C and kPa.

namespace
{
using namespace reading;

// A sensor code of 0 means that nothing was measured.
template <bool Users, const Curve<int, 256>& Tenths>
std::string Temperature(const Reading& r)
{
    const double celsius = Tenths[r.Byte()] * 0.1;
    return r.Byte() ? Format("%.1f", Users ? UsersDegrees(celsius) : celsius) : "-";
}

template <bool Users>
constexpr Conversion Air = Temperature<Users, g_AirSensorTable>;
template <bool Users>
constexpr Conversion Pipe = Temperature<Users, g_PipeSensorTable>;

template <bool Users>
std::string Discharge(const Reading& r)
{
    const int celsius = g_DischargeSensorTable[r.Byte()];
    return !r.Byte() ? "-" : Users ? Format("%.1f", UsersDegrees(celsius)) : std::to_string(celsius);
}

std::string Pressure(bool users, int code, int kPa)
{
    return !code ? "-" : users ? UsersPressure(kPa, 0) : std::to_string(kPa);
}

template <bool Users>
std::string High(const Reading& r)
{
    return Pressure(Users, r.Byte(), r.refrigerant.HighPressure8(r.Byte()));
}

template <bool Users>
std::string Low(const Reading& r)
{
    return Pressure(Users, r.Byte(), r.refrigerant.LowPressure8(r.Byte()));
}

std::string Current(const Reading& r)
{
    return Format("%.1f", r.Byte() ? g_CurrentSensorTable[r.Byte()] : 0.0);
}

std::string Kelvin(bool users, int tenths)
{
    return Format("%.1f", tenths * 0.1 * (users && InFahrenheit() ? 1.8 : 1));
}

template <bool Users>
std::string Difference(const Reading& r)
{
    return Kelvin(Users, r.bytes.s16be(r.place));
}

// One difference has its high byte at the end of page 246 and its low byte at the start of the next.
void KeepCarry(FrameBytes page)
{
    g_ItrCarryHigh = page.s8(15) * 256;
}

template <bool Users>
std::string CarriedDifference(const Reading& r)
{
    return Kelvin(Users, g_ItrCarryHigh + r.Byte());
}

// "1,3,": the bits that are set, counted from bit 7.
template <int Count>
std::string Marks(const Reading& r)
{
    std::string list = r.bytes.bits(r.place, 4, 4) ? "" : "0";
    for (int n = 1; n <= Count; ++n)
        if (r.bytes.bit(r.place, 8 - n))
            list += std::to_string(n) + ",";
    return list;
}

std::string Tens(const Reading& r)
{
    return std::to_string(r.bytes.bits(r.place, 0, 4) * 10);
}

std::string BitsSet(const Reading& r)
{
    return std::to_string(std::popcount(unsigned(r.Byte())));
}

constexpr int kCooling = 1, kHeating = 2;

std::string Mode(const Reading& r)
{
    return r.Byte() == kCooling ? "COOLING" : r.Byte() == kHeating ? "HEATING" : "Unknown";
}

// The amount of refrigerant is judged in cooling alone. The mode stands in the byte before.
std::string Verdict(const Reading& r)
{
    constexpr int kFirst = 61, kLast = 65, kNotJudged = 63;
    const int code = r.Byte() >= kFirst && r.Byte() <= kLast ? r.Byte() : kNotJudged;
    return r.bytes[r.place - 1] == kCooling ? ReportText(Format("TXT_REPORT_MESSAGE%d", code - kFirst + 1)) : "-";
}

constexpr Conversion Valve = Times<8>;

// clang-format off
// field, byte, conversion
template <bool U>
constexpr ReportValue k244[] = {
    { 7, 1, Air<U>},  { 8,  2, Air<U>},
    { 9, 3, Pipe<U>}, {10,  4, Pipe<U>}, {11,  5, Pipe<U>},
    {15, 6, Pipe<U>}, {16,  7, Pipe<U>}, {17,  8, Pipe<U>},
    {21, 9, WordBE},  {22, 11, WordBE},  {23, 13, WordBE},
    {27, 15, High<U>},
};
template <bool U>
constexpr ReportValue k245[] = {
    {28, 1, High<U>}, {29, 2, High<U>},
    {33, 3, Low<U>},  {34, 4, Low<U>}, {35, 5, Low<U>},
    {42, 6, Fifths},  {44, 7, Fifths}, {46, 8, Fifths}, {48, 9, Fifths},
};
template <bool U>
constexpr ReportValue k246[] = {
    {78,  1, Current},      {80,  2, Current},
    {50,  3, Discharge<U>}, {52,  4, Discharge<U>}, {54,  5, Discharge<U>}, {56,  6, Discharge<U>},
    {58,  7, Discharge<U>}, {59,  8, Discharge<U>}, {60,  9, Discharge<U>}, {61, 10, Discharge<U>},
    {62, 11, Discharge<U>}, {63, 12, Discharge<U>}, {64, 13, Discharge<U>}, {65, 14, Discharge<U>},
};
template <bool U>
constexpr ReportValue k247[] = {
    {96, 1, CarriedDifference<U>}, {98, 2, Difference<U>}, {100, 4, Difference<U>}, {102, 6, Difference<U>},
    {88, 8, Difference<U>}, {90, 10, Difference<U>}, {92, 12, Difference<U>}, {94, 14, Difference<U>},
};
constexpr ReportValue k248[] = {
    { 82,  1, Times<5>}, { 83,  2, Times<5>}, { 84,  3, Times<5>},
    { 85,  4, Fifths},   { 86,  5, Fifths},   { 87,  6, Fifths},
    {104,  7, Valve},    {110,  8, Valve},    {116,  9, Valve}, {122, 10, Valve},
    {105, 11, Valve},    {111, 12, Valve},    {117, 13, Valve}, {123, 14, Valve},
    {106, 15, Valve},
};
constexpr ReportValue k249[] = {{112, 1, Valve}, {118, 2, Valve}, {124, 3, Valve}};
constexpr ReportValue k250[] = {{39, 14, Tens}, {40, 14, Marks<3>}, {41, 15, BitsSet}};
constexpr ReportValue k251[] = {
    {0, 1, Number}, {2, 2, Number}, {1, 3, Number}, {3, 4, Number}, {4, 5, Number}, {5, 6, Number},
    {6, 7, Mode}, {128, 8, Verdict}, {129, 9, Number},
};
template <bool U>
constexpr ReportValue k252[] = {
    {12,  1, Pipe<U>}, {13,  2, Pipe<U>}, {14,  3, Pipe<U>},
    {18,  4, Pipe<U>}, {19,  5, Pipe<U>}, {20,  6, Pipe<U>},
    {24,  7, WordBE},  {25,  9, WordBE},  {26, 11, WordBE},
    {30, 13, High<U>}, {31, 14, High<U>}, {32, 15, High<U>},
};
template <bool U>
constexpr ReportValue k253[] = {
    {36,  1, Low<U>},        {37,  2, Low<U>},       {38,  3, Low<U>},
    {43,  4, Fifths},        {45,  5, Fifths},       {47,  6, Fifths},       {49,  7, Fifths},
    {51,  8, Discharge<U>},  {53,  9, Discharge<U>}, {55, 10, Discharge<U>}, {57, 11, Discharge<U>},
    {97, 12, Difference<U>}, {99, 14, Difference<U>},
};
template <bool U>
constexpr ReportValue k254[] = {
    {101,  1, Difference<U>}, {103,  3, Difference<U>},
    { 89,  5, Difference<U>}, { 91,  7, Difference<U>}, {93, 9, Difference<U>}, {95, 11, Difference<U>},
    {107, 13, Valve}, {113, 14, Valve}, {119, 15, Valve},
};
constexpr ReportValue k255[] = {
    {125, 1, Valve},
    {108, 2, Valve}, {114, 3, Valve}, {120, 4, Valve}, {126, 5, Valve},
    {109, 6, Valve}, {115, 7, Valve}, {121, 8, Valve}, {127, 9, Valve},
    {130, 0, Dash},  {131, 0, Dash},  {132, 0, Dash},
};

// What the later classes add
constexpr ReportValue kFourMarks[] = {{40, 14, Marks<4>}};
constexpr ReportValue kMoreCurrents[] = {
    {66, 10, Current}, {68, 11, Current}, {70, 12, Current}, {72, 13, Current}, {74, 14, Current}, {76, 15, Current},
    {67, 0, Dash}, {69, 0, Dash}, {71, 0, Dash}, {73, 0, Dash}, {75, 0, Dash}, {77, 0, Dash}, {79, 0, Dash},
    {81, 0, Dash},
};

template <bool U>
constexpr ReportPage kPages[] = {
    {244, 244, {}, k244<U>},
    {245, 245, {}, k245<U>},
    {246, 246, {}, k246<U>, KeepCarry},
    {247, 247, {}, k247<U>},
    {248, 248, {}, k248},
    {249, 249, {}, k249},
    {250, 250, {}, k250},
    {251, 251, {}, k251},
    {252, 252, {}, k252<U>},
    {253, 253, {}, k253<U>},
    {254, 254, {}, k254<U>},
    {255, 255, {}, k255},
    {250, 250, {}, kFourMarks},    // from CtrlPixo on
    {245, 245, {}, kMoreCurrents}, // CtrlOrbel4
};
// clang-format on

constexpr std::size_t kCommonRows = 12;
} // namespace

const ReportTable kReportVanta2 = {std::span(kPages<false>).first(kCommonRows), WriteItrHtml, 0};
const ReportTable kReportPixo = {std::span(kPages<false>).first(kCommonRows + 1), WriteItrHtml, 0};
const ReportTable kReportOrbel4 = {kPages<true>, WriteItrHtmlInUsersUnits, 0};
