#include "common/RefrigTable.h"

#include "common/CurveMath.h"
#include "platform/core/Text.h"

#include <algorithm>

namespace
{
// Polynomials of ln(p / MPa absolute) that give 1000 / T, fitted to published saturation pressures.
constexpr double kR22[] = {3.371892, -0.416812, -0.002475, 0.001292, 0.000570, 0.000195, 0.000014};
constexpr double kR32[] = {3.574162, -0.419023, -0.001302, 0.000648, -0.000163, 0.000335, 0.000148};
constexpr double kR134A[] = {3.199605, -0.379646, -0.002298, 0.000506, 0.000444, 0.000763, 0.000229};
constexpr double kR410A[] = {3.565114, -0.422850, -0.000215, 0.001094, -0.001235, 0.000821, 0.000454};
// R407C boils over a range of temperatures: the high side has the dew line, the low side the bubble line.
constexpr double kR407CHigh[] = {3.361616, -0.388027, -0.001312, -0.000186, -0.000591, 0.001343, 0.000636};
constexpr double kR407CLow[] = {3.426791, -0.414599, -0.008039, -0.012849, 0.015190, 0.027008, 0.008495};
constexpr double kR407CBubble[] = {3.4259, -0.415297, -0.000547, 0.00057, -0.000469}; // at high pressures

// The sensor reports 0 kPa as code 25.5 and its full scale as 255.
constexpr int kFirstCode = 26;

constexpr int Pressure(int code, int fullScale)
{
    return code < kFirstCode ? 0 : Round((code - 25.5) * fullScale / 229.5);
}

constexpr Curve<int, 256> PressureCurve(int fullScale)
{
    return MakeCurve([=](int code) { return Pressure(code, fullScale); });
}

// Tenths of a degree C. The curve is flat below the first code, and above the last one: beyond the critical pressure
// nothing boils.
constexpr Curve<int, 256> SaturationCurve(std::span<const double> a, int fullScale, int lastCode = 255)
{
    return MakeCurve([=](int code) {
        const int gauge = Pressure(std::clamp(code, kFirstCode, lastCode), fullScale);
        return Round(10 * Inverse(a, Log((gauge + 101.3) / 1000)));
    });
}

// Without pressure the high side of R134A shows the mark of an idle sensor.
constexpr Curve<int, 256> HighSaturationR134A()
{
    Curve<int, 256> curve = SaturationCurve(kR134A, 7500, 146);
    std::fill_n(curve.values.begin(), kFirstCode, -479);
    return curve;
}

constexpr Curve<int, 256> kPressure7500 = PressureCurve(7500);
constexpr Curve<int, 256> kPressure4500 = PressureCurve(4500);
constexpr Curve<int, 256> kPressure3000 = PressureCurve(3000);
constexpr Curve<int, 256> kPressure1500 = PressureCurve(1500);

struct Refrigerant {
    std::string_view name;
    Curve<int, 256> highSatTemp; // tenths of a degree C
    Curve<int, 256> lowSatTemp;
    const Curve<int, 256>& highPressure;
    const Curve<int, 256>& lowPressure;
    Curve<int, 256> highBubble = highSatTemp, lowDew = lowSatTemp;
};

constexpr Refrigerant kRefrigerants[] = {
    {"R410A", SaturationCurve(kR410A, 7500, 195), SaturationCurve(kR410A, 3000), kPressure7500, kPressure3000},
    {"R22", SaturationCurve(kR22, 4500), SaturationCurve(kR22, 1500), kPressure4500, kPressure1500},
    {"R407C", SaturationCurve(kR407CHigh, 4500, 237), SaturationCurve(kR407CLow, 1500), kPressure4500, kPressure1500,
     SaturationCurve(kR407CBubble, 4500, 237), SaturationCurve(kR407CHigh, 1500)},
    {"R134A", HighSaturationR134A(), SaturationCurve(kR134A, 3000), kPressure7500, kPressure3000},
    {"R32", SaturationCurve(kR32, 7500, 199), SaturationCurve(kR32, 3000), kPressure7500, kPressure3000},
};
} // namespace

bool CRefrigTable::Build(std::string_view refrigerant, bool tenBit)
{
    Clear();
    const auto* r = std::ranges::find_if(
        kRefrigerants, [&](std::string_view name) { return EqualNoCase(name, refrigerant); }, &Refrigerant::name);
    if (r == std::end(kRefrigerants))
        return false;
    Copy(m_aFixedHighPressure, kPressure7500);
    Copy(m_aFixedLowPressure, kPressure3000);
    const auto highGlide = MakeCurve([r](int code) { return r->highSatTemp[code] - r->highBubble[code]; });
    const auto lowGlide = MakeCurve([r](int code) { return r->lowDew[code] - r->lowSatTemp[code]; });
    if (tenBit) {
        m_nEntriesPerCode = 4;
        CopyQuarters(m_aHighSatTemp, r->highSatTemp, 10);
        CopyQuarters(m_aLowSatTemp, r->lowSatTemp, 10);
        CopyQuarters(m_aHighGlide, highGlide, 10);
        CopyQuarters(m_aLowGlide, lowGlide, 10);
        CopyQuarters(m_aHighPressure, r->highPressure);
        CopyQuarters(m_aLowPressure, r->lowPressure);
    } else {
        Copy(m_aHighSatTemp, r->highSatTemp, 10);
        Copy(m_aLowSatTemp, r->lowSatTemp, 10);
        Copy(m_aHighGlide, highGlide, 10);
        Copy(m_aLowGlide, lowGlide, 10);
        Copy(m_aHighPressure, r->highPressure);
        Copy(m_aLowPressure, r->lowPressure);
    }
    return true;
}
