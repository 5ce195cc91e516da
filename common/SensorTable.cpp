#include "common/SensorTable.h"

#include "common/CurveMath.h"

#include <algorithm>

namespace
{
// Polynomials that give 1000 / T.
constexpr double kDischarge[] = {2.66837, 0.27449, 0.004892, 0.000346}; // of ln(code / (255 - code))
constexpr double kShowcase[] = {3.40841, 0.256052, 0.002587};           // of ln(code / (4095 - code))
// Polynomials of code / 255 that give degrees C.
constexpr double kHeatSink[] = {-58.2, 524.0, -2056.4, 4608.1, -4942.6, 2057.7};
constexpr double kHeatSinkFine[] = {-40.56, 209.04, 27.08, -2035.35, 6015.55, -6918.65, 2882.43};

// A thermistor below a fixed resistor, read by an 8-bit converter, so that code / 255 is its share of the voltage.
struct Thermistor {
    double ratio; // the fixed resistor / the thermistor at 25 degrees C
    double beta;
    double zero; // 0 degrees C in kelvin, as the maker of the curve took it

    constexpr double At(int code) const
    {
        return 1 / (1 / (zero + 25) + Log(ratio * code / (255.0 - code)) / beta) - zero;
    }
};

constexpr Thermistor kAir = {1.21, 4100, 273};
constexpr Thermistor kPipe = {1.24, 3950, 273};
constexpr Thermistor kSuction = {2.42, 3950, 273.15};
constexpr Thermistor kWidePipe = {1.24, 3976, 273.15};
constexpr Thermistor kPair = {1.21, 3976, 273.15};
constexpr Thermistor kHighRange = {0.1522, 3950, 273};

// Tenths of a degree C between the marks of a short and an open sensor.
constexpr Curve<int, 256> Tenths(const Thermistor& sensor, int shorted, int open)
{
    return MakeCurve([&](int code) { return code == 0 ? shorted : code == 255 ? open : Round(10 * sensor.At(code)); });
}

constexpr double TwoDecimals(double value)
{
    return Round(100 * value) / 100.0;
}

constexpr Curve<double, 256> IduCurve(const Thermistor& sensor)
{
    return MakeCurve([&](int code) { return code == 0 ? 300.0 : code == 255 ? -100.0 : TwoDecimals(sensor.At(code)); });
}

// Straight lines lead to both ends, where a thermistor's own curve is too steep. From code 87 to 187 the second curve
// reads 0.35 K higher.
constexpr Curve<int, 256> HighRange(double middleOffset)
{
    return MakeCurve([=](int code) {
        if (code <= 2)
            return 400 - 40 * code;
        if (code >= 251)
            return static_cast<int>(4.2 * (255 - code) - 35);
        return static_cast<int>(kHighRange.At(code) + (code >= 87 && code <= 187 ? middleOffset : 0));
    });
}

template <typename T>
constexpr Curve<T, 512> Join(const Curve<T, 256>& first, const Curve<T, 256>& second)
{
    return MakeCurve<512>([&](int code) { return code < 256 ? first[code] : second[code - 256]; });
}

constexpr int CentiAmperes(int code)
{
    return Round(113.27 + 7.85 * code);
}

constexpr int CentiAmperesWide(int code)
{
    return Round(99 + 21.246 * code - 0.01999 * code * code);
}
} // namespace

constexpr Curve<int, 256> g_PipeSensorTable = Tenths(kPipe, 2200, -1000);
constexpr Curve<int, 256> g_AirSensorTable = Tenths(kAir, 2200, -1000);
constexpr Curve<int, 256> g_SuctionSensorTable = Tenths(kSuction, 2000, -1000);
constexpr Curve<int, 256> g_WidePipeSensorTable = Tenths(kWidePipe, 12000, -1950);
constexpr Curve<int, 512> g_PairSensorTable = Join(Tenths(kPair, 12100, -1100), g_WidePipeSensorTable);

constexpr Curve<int, 256> g_DischargeSensorTable = MakeCurve([](int code) {
    if (code <= 7)
        return 300;
    if (code >= 247)
        return Round(2.17 * (255 - code) - 18.2);
    return Round(Inverse(kDischarge, Log(code / (255.0 - code))));
});
constexpr Curve<int, 256> g_HighRangeSensorTable = HighRange(0);
constexpr Curve<int, 256> g_HighRangeSensorTable2 = HighRange(0.35);

constexpr Curve<double, 256> g_IduAirSensorTable = IduCurve(kAir);
constexpr Curve<double, 256> g_IduPipeSensorTable = IduCurve(kPipe);

constexpr Curve<int, 256> g_RisingSensorTable =
    MakeCurve([](int code) { return Round(Polynomial(kHeatSink, code / 255.0)); });
constexpr Curve<double, 256> g_RisingDoubleSensorTable =
    MakeCurve([](int code) { return TwoDecimals(Polynomial(kHeatSinkFine, code / 255.0)); });
constexpr Curve<int, 256> g_RisingSensorTable2 = MakeCurve([](int code) { return (200 * code + 255) / 256 - 60; });
constexpr Curve<int, 256> g_RisingSensorTable3 = MakeCurve([](int code) { return g_AirSensorTable[255 - code] / 10; });
constexpr Curve<int, 256> g_RisingSensorTable4 =
    MakeCurve([](int code) { return std::max(0, Round(-2.71 + 0.8944 * code - 0.0002588 * code * code)); });

constexpr Curve<double, 256> g_CurrentSensorTable =
    MakeCurve([](int code) { return code == 255 ? 0 : CentiAmperes(code) / 100.0; });
constexpr Curve<double, 256> g_PressureSensorTableB =
    MakeCurve([](int code) { return CentiAmperesWide(code) / 100.0; });
constexpr Curve<int, 512> g_CentiSensorTable = Join(MakeCurve(CentiAmperes), MakeCurve(CentiAmperesWide));

constexpr Curve<double, 512> g_PercentSensorTable = MakeCurve<512>([](int code) {
    const double x = code % 256 / 255.0;
    return Round(10 * (code < 256 ? 20 + 142.2 * x - 62.2 * x * x : 20 + 56.6 * x + 23.4 * x * x)) / 10.0;
});

constexpr Curve<int, kShowcaseAirLast + 1> g_ShowcaseAirSensorTable = MakeCurve<kShowcaseAirLast + 1>([](int code) {
    return code < kShowcaseAirFirst ? 0 : Round(10 * Inverse(kShowcase, Log(code / (4095.0 - code))));
});

void CSensorTable::Clear()
{
    *this = CSensorTable{};
}

// What every outdoor unit with 8-bit codes has.
void CSensorTable::CopyThermistors()
{
    Copy(m_aPipe, g_PipeSensorTable, 10);
    Copy(m_aAir, g_AirSensorTable, 10);
    Copy(m_aDischarge, g_DischargeSensorTable);
    Copy(m_aSuction, g_SuctionSensorTable, 10);
}

void CSensorTable::BuildOrbel4()
{
    CopyThermistors();
    Copy(m_aAux1, g_HighRangeSensorTable);
    Copy(m_dAux1, g_RisingSensorTable);
    Copy(m_dCurrent, g_CurrentSensorTable);
}

void CSensorTable::BuildIdu()
{
    Copy(m_aAux1, g_IduAirSensorTable);
    Copy(m_aIduPipe, g_IduPipeSensorTable);
    Copy(m_aIduAir, g_IduAirSensorTable);
    Copy(m_aIduAux, g_WidePipeSensorTable, 10);
    Copy(m_aIduDischarge, g_DischargeSensorTable);
    Copy(m_aIduSuction, g_SuctionSensorTable, 10);
    Copy(m_dIduAux1, g_RisingDoubleSensorTable);
    Copy(m_dIduAux2, g_HighRangeSensorTable2);
}

void CSensorTable::BuildSupplement()
{
    Copy(m_aIduPipe2, g_IduPipeSensorTable);
    CopyQuarters(m_aPipeFine, g_PipeSensorTable, 10);
}

void CSensorTable::BuildSingleP()
{
    BuildSingleT();
    Copy(m_aPair, g_PairSensorTable);
    Copy(m_aPercent, g_PercentSensorTable);
}

void CSensorTable::BuildSingleT()
{
    CopyThermistors();
    Copy(m_aAux1, g_IduAirSensorTable);
    Copy(m_aIduPipe, g_IduPipeSensorTable);
    Copy(m_aIduAir, g_IduAirSensorTable);
    Copy(m_dAux1, g_HighRangeSensorTable2);
    Copy(m_dCurrent, g_CurrentSensorTable);
}

void CSensorTable::BuildVanta3()
{
    CopyThermistors();
    Copy(m_aAux1, g_IduAirSensorTable);
    Copy(m_aAux2, g_RisingSensorTable2);
    Copy(m_dAux1, g_RisingDoubleSensorTable);
    Copy(m_dCurrent, g_CurrentSensorTable);
    Copy(m_dAux6, g_PressureSensorTableB);
}

void CSensorTable::BuildUnitary()
{
    BuildVanta3();
    Copy(m_dAux3, g_RisingSensorTable3);
}

void CSensorTable::BuildJorin()
{
    CopyThermistors();
    Copy(m_aAux1, g_HighRangeSensorTable2);
    Copy(m_aAux3, g_HighRangeSensorTable2);
    Copy(m_dAux1, g_RisingSensorTable);
    Copy(m_dAux2, g_RisingSensorTable3);
    Copy(m_dCurrent, g_CurrentSensorTable);
}

void CSensorTable::BuildOrbel3()
{
    CopyThermistors();
    Copy(m_aAux1, g_IduAirSensorTable);
    Copy(m_dAux4, g_HighRangeSensorTable);
    Copy(m_dAux5, g_RisingSensorTable3);
    Copy(m_dCurrent, g_CurrentSensorTable);
}

void CSensorTable::BuildVanta2()
{
    BuildOrbel3();
    Copy(m_dAux5, g_HighRangeSensorTable);
}

void CSensorTable::BuildNerit2()
{
    CopyThermistors();
    Copy(m_aAux1, g_IduAirSensorTable);
    Copy(m_dAux4, g_RisingDoubleSensorTable);
    Copy(m_dCurrent, g_CurrentSensorTable);
}

void CSensorTable::BuildGen4()
{
    CopyThermistors();
    Copy(m_dAux1, g_RisingSensorTable3);
    Copy(m_dCurrent, g_RisingSensorTable4);
}

void CSensorTable::BuildGhp()
{
    CopyThermistors();
    Copy(m_dAux1, g_RisingSensorTable3);
    for (int code = 0; code < 256; ++code) {
        m_dCurrent.values[code] = g_CentiSensorTable[code] / 100.0;
        m_dAux6.values[code] = g_CentiSensorTable[code + 256] / 100.0;
    }
}

void CSensorTable::BuildPixo()
{
    CopyThermistors();
    Copy(m_dAux4, g_HighRangeSensorTable);
}

void CSensorTable::BuildNeritPixo()
{
    CopyThermistors();
    Copy(m_aAux1, g_IduAirSensorTable);
    Copy(m_dAux4, g_HighRangeSensorTable2);
    Copy(m_dCurrent, g_CurrentSensorTable);
}

void CSensorTable::BuildJorin2()
{
    CopyThermistors();
    Copy(m_aAux1, g_HighRangeSensorTable2);
    Copy(m_aAux3, g_HighRangeSensorTable2);
    Copy(m_dAux4, g_HighRangeSensorTable);
    Copy(m_dCurrent, g_CurrentSensorTable);
}

void CSensorTable::BuildGen5()
{
    CopyQuarters(m_aPipe, g_PipeSensorTable, 10);
    CopyQuarters(m_aAir, g_AirSensorTable, 10);
    CopyQuarters(m_aDischarge, g_DischargeSensorTable);
    CopyQuarters(m_aSuction, g_SuctionSensorTable, 10);
    Copy(m_aIduPipe, g_IduPipeSensorTable);
    Copy(m_dAux1, g_RisingSensorTable3);
    Copy(m_dCurrent, g_RisingSensorTable4);
}
