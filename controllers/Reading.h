#pragma once

#include "common/PressureUnits.h"
#include "common/RefrigTable.h"
#include "common/Settings.h"
#include "platform/core/Text.h"
#include "proto/FrameBytes.h"

#include <string>

// What black boxes and reports have in common: how a byte becomes a text.
namespace reading
{
// One value of a black-box record or a report page: where it stands, and the curves of the system's refrigerant.
struct Reading {
    FrameBytes bytes;
    int place;
    const CRefrigTable& refrigerant;

    int Byte() const { return bytes[place]; }
};

// Makes the text that stands in the file.
using Conversion = std::string (*)(const Reading&);

// Not every unit of the screen is known in files: who has chosen another one gets kPa.
inline const PressureUnit& FilePressureUnit()
{
    const PressureUnit& unit = PressureUnitOf(g_Setup.Press);
    return unit.inFiles ? unit : kPressureUnits[0];
}

// Ready texts and templates know kPa and psi.
inline bool InPsi()
{
    return g_Setup.Press == 1;
}

inline std::string UsersPressure(int kPa, int decimals)
{
    const UnitScale scale = *FilePressureUnit().inFiles;
    if (scale == UnitScale())
        return std::to_string(kPa);
    return decimals ? Format("%.*f", decimals, scale.Show(kPa)) : std::to_string(int(scale.Show(kPa)));
}

inline bool InFahrenheit()
{
    return g_Setup.Temp == 1;
}

inline double UsersDegrees(double celsius)
{
    return InFahrenheit() ? kFahrenheit.Show(celsius) : celsius;
}

// The places of a unit that is not there or had no power hold zeros, and so do those of a record or a test run that
// there has not been. The curves would make 300 degrees of them. No bytes then.
inline FrameBytes Measured(FrameBytes bytes, int first, int last)
{
    return bytes.Any(first, last - first + 1) ? bytes : FrameBytes();
}

template <int Factor>
std::string Times(const Reading& r)
{
    return std::to_string(r.Byte() * Factor);
}

inline constexpr Conversion Number = Times<1>;

inline std::string Signed(const Reading& r)
{
    return std::to_string(r.bytes.s8(r.place));
}

// High byte first.
inline std::string WordBE(const Reading& r)
{
    return std::to_string(r.bytes.u16be(r.place));
}

template <int High, int Low>
std::string Bits(const Reading& r)
{
    return std::to_string(r.bytes.bits(r.place, Low, High - Low + 1));
}

template <int N>
inline constexpr Conversion Bit = Bits<N, N>;

template <int N>
std::string InvertedBit(const Reading& r)
{
    return r.bytes.bit(r.place, N) ? "0" : "1";
}

inline std::string Fifths(const Reading& r)
{
    return Format("%.1f", r.Byte() / 5.0);
}

inline std::string Tenths(const Reading& r)
{
    return Format("%.1f", r.Byte() / 10.0);
}

inline std::string Dash(const Reading&)
{
    return "-";
}

inline std::string Empty(const Reading&)
{
    return "";
}
} // namespace reading
