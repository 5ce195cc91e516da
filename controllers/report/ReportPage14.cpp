// The test-run report of the gas heat pump II and the modular chillers: always in degrees C and kPa. Byte 3 is the
// number of the page, words have their high byte first. The wording stands in the template.
//
//   page 1      air indoors, pipes and valves of the indoor units
//   page 2      air outdoors, pressures, input voltage and current
//   page 3 - 6  M, S1, S2, S3
//   page 7      the system, and the results

#include "controllers/report/Reports.h"

#include "common/SensorTable.h"
#include "controllers/report/ItrHtml.h"

#include <bit>

using namespace reading;

namespace
{
// Code 0 is a value that was not measured.
std::string Degrees(const Curve<int, 256>& curve, const Reading& r)
{
    return r.Byte() ? Format("%.1f", curve[r.Byte()] * 0.1) : "-";
}

std::string Air(const Reading& r)
{
    return Degrees(g_AirSensorTable, r);
}

std::string Pipe(const Reading& r)
{
    return Degrees(g_PipeSensorTable, r);
}

std::string Discharge(const Reading& r)
{
    return r.Byte() ? std::to_string(g_DischargeSensorTable[r.Byte()]) : "-";
}

std::string HighPressure(const Reading& r)
{
    return r.Byte() ? std::to_string(r.refrigerant.HighPressure8(r.Byte())) : "-";
}

std::string LowPressure(const Reading& r)
{
    return r.Byte() ? std::to_string(r.refrigerant.LowPressure8(r.Byte())) : "-";
}

std::string Difference(const Reading& r)
{
    return Format("%.1f", r.bytes.s16be(r.place) * 0.1);
}

std::string Voltage(const Reading& r)
{
    return std::to_string(r.bytes.s8(r.place) * 5);
}

std::string Current(const Reading& r)
{
    return r.Byte() ? Fifths(r) : "0";
}

template <Conversion Text>
std::string OfUnit(const Reading& r)
{
    return Measured(r.bytes, 4, 25).size() ? Text(r) : "-";
}

std::string SetBits(const Reading& r)
{
    return std::to_string(std::popcount(unsigned(r.Byte())));
}

std::string Mode(const Reading& r)
{
    constexpr const char* kModes[] = {"OFF", "COOLING", "HEATING"};
    return r.Byte() < int(std::size(kModes)) ? kModes[r.Byte()] : "-";
}

std::string Charge(const Reading& r)
{
    constexpr int kModeAt = 10, kNotJudged = 0x80;
    if (!r.bytes.Any(kModeAt, 5)) // before the first test run 0 would mean: just right
        return "-";
    return r.Byte() == kNotJudged ? ReportText("TXT_REPORT_MESSAGE3") : Signed(r);
}

std::string ValveVerdict(const Reading& r)
{
    return ReportText(r.Byte() == 1   ? "TXT_REPORT_EEV_MESSAGE2"
                      : r.Byte() == 2 ? "TXT_REPORT_EEV_MESSAGE3"
                                      : "TXT_REPORT_EEV_MESSAGE1");
}

// clang-format off
constexpr ReportValue kIndoors[] = {
    { 7,  4, Air},
    { 9,  5, Pipe}, {10,  6, Pipe}, {11,  7, Pipe},
    {15,  8, Pipe}, {16,  9, Pipe}, {17, 10, Pipe},
    {21, 11, WordBE}, {22, 13, WordBE}, {23, 15, WordBE},
    {12, 17, Pipe}, {13, 18, Pipe}, {14, 19, Pipe},
    {18, 20, Pipe}, {19, 21, Pipe}, {20, 22, Pipe},
    {24, 23, WordBE}, {25, 25, WordBE}, {26, 27, WordBE},
};

constexpr ReportValue kOutdoors[] = {
    { 8,  4, Air},
    {27,  5, HighPressure}, {28,  6, HighPressure}, {29,  7, HighPressure},
    {33,  8, LowPressure},  {34,  9, LowPressure},  {35, 10, LowPressure},
    {73, 11, Voltage},      {74, 12, Voltage},      {75, 13, Voltage},
    {76, 14, Current},      {77, 15, Current},      {78, 16, Current},
    {40, 17, SetBits},
    {39, 18, Number},
    {30, 19, HighPressure}, {31, 20, HighPressure}, {32, 21, HighPressure},
    {36, 22, LowPressure},  {37, 23, LowPressure},  {38, 24, LowPressure},
};

constexpr ReportValue kUnit[] = {
    {95,  4, OfUnit<Times<8>>,   6}, {96,  5, OfUnit<Times<8>>,   6}, { 97,  6, OfUnit<Times<8>>, 6},
    {41,  7, OfUnit<Fifths>,     4}, {43,  8, OfUnit<Fifths>,     4},
    {87,  9, OfUnit<Difference>, 2}, {79, 11, OfUnit<Difference>, 2},
    {57, 13, OfUnit<Discharge>,  4}, {59, 14, OfUnit<Discharge>,  4},
    {98, 15, OfUnit<Times<8>>,   6}, {99, 16, OfUnit<Times<8>>,   6}, {100, 17, OfUnit<Times<8>>, 6},
    {88, 18, OfUnit<Difference>, 2}, {80, 20, OfUnit<Difference>, 2},
    {58, 22, OfUnit<Discharge>,  4}, {60, 23, OfUnit<Discharge>,  4},
    {42, 24, OfUnit<Fifths>,     4}, {44, 25, OfUnit<Fifths>,     4},
};

constexpr ReportValue kResults[] = {
    {  0,  4, Number}, {1, 5, Number}, {2, 6, Number}, {3, 7, Number}, {4, 8, Number}, {5, 9, Number},
    {  6, 10, Mode},
    {119, 11, Charge},
    {120, 12, ValveVerdict},
    {121, 13, ValveVerdict},
    {122, 14, Number},
};

constexpr ReportPage kPages[] = {{1, 1, {}, kIndoors}, {2, 2, {}, kOutdoors}, {3, 6, {}, kUnit}, {7, 7, {}, kResults}};
// clang-format on
} // namespace

constexpr ReportTable kReportPage14 = {kPages, WriteItrHtml2};
