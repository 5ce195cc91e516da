#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "common/Capacity.h"
#include "common/RefrigTable.h"
#include "common/SensorTable.h"

namespace
{
using Entries = std::vector<std::pair<int, int>>; // code, stored value

enum class Trend { Falling, Rising };

struct CurveCase {
    std::string name;
    std::vector<int> stored;
    int sum;
    Trend trend;
    int first, last; // codes between which the trend holds
    Entries entries;
};

template <int N>
std::vector<int> Stored(const Curve<int, N>& curve)
{
    return {curve.values.begin(), curve.values.end()};
}

// In hundredths, which is all that such a curve may hold.
template <int N>
std::vector<int> Stored(const Curve<double, N>& curve)
{
    std::vector<int> stored;
    for (double value : curve.values) {
        stored.push_back(static_cast<int>(std::lround(value * 100)));
        EXPECT_EQ(value, stored.back() / 100.0);
    }
    return stored;
}

void Check(const CurveCase& c)
{
    SCOPED_TRACE(c.name);
    int sum = 0;
    for (int value : c.stored)
        sum += value;
    EXPECT_EQ(sum, c.sum);
    for (const auto& [code, value] : c.entries)
        EXPECT_EQ(c.stored.at(code), value) << "code " << code;
    for (int code = c.first; code < c.last; ++code) {
        const int step = c.stored.at(code + 1) - c.stored.at(code);
        EXPECT_GE(c.trend == Trend::Rising ? step : -step, 0) << "after code " << code;
    }
}

Entries FlatTo(int last, int value, Entries more)
{
    for (int code = 0; code <= last; ++code)
        more.push_back({code, value});
    return more;
}

// The whole air curve, tenths of a degree C.
const std::vector<int> kAir = {
    2200, 2144, 1771, 1578, 1449, 1355, 1280, 1219, 1168, 1123, 1084, 1049, 1017, 989,  963,  938,  916,  895,  876,
    857,  840,  823,  808,  793,  779,  765,  752,  740,  728,  717,  706,  695,  685,  675,  665,  655,  646,  637,
    629,  620,  612,  604,  596,  589,  581,  574,  567,  560,  553,  547,  540,  534,  527,  521,  515,  509,  503,
    497,  492,  486,  481,  475,  470,  464,  459,  454,  449,  444,  439,  434,  429,  425,  420,  415,  411,  406,
    402,  397,  393,  388,  384,  380,  375,  371,  367,  363,  359,  355,  351,  347,  343,  339,  335,  331,  327,
    323,  320,  316,  312,  308,  305,  301,  297,  294,  290,  286,  283,  279,  276,  272,  269,  265,  262,  258,
    255,  251,  248,  244,  241,  238,  234,  231,  228,  224,  221,  218,  214,  211,  208,  204,  201,  198,  194,
    191,  188,  185,  181,  178,  175,  172,  168,  165,  162,  159,  155,  152,  149,  146,  142,  139,  136,  133,
    130,  126,  123,  120,  116,  113,  110,  107,  103,  100,  97,   94,   90,   87,   84,   80,   77,   74,   70,
    67,   63,   60,   57,   53,   50,   46,   43,   39,   36,   32,   29,   25,   21,   18,   14,   11,   7,    3,
    -1,   -4,   -8,   -12,  -16,  -20,  -24,  -28,  -32,  -36,  -40,  -44,  -48,  -52,  -56,  -61,  -65,  -69,  -74,
    -78,  -83,  -88,  -92,  -97,  -102, -107, -112, -117, -122, -128, -133, -138, -144, -150, -156, -162, -168, -174,
    -181, -187, -194, -201, -209, -216, -224, -232, -240, -249, -258, -268, -278, -289, -300, -312, -325, -339, -354,
    -371, -389, -410, -435, -463, -499, -548, -626, -1000};

TEST(Curves, SensorsHoldEveryKnownEntry)
{
    constexpr Trend kFalling = Trend::Falling, kRising = Trend::Rising;
    const CurveCase cases[] = {
        {"pipe",
         Stored(g_PipeSensorTable),
         66095,
         kFalling,
         1,
         255,
         {{0, 2200},
          {1, 2249},
          {2, 1847},
          {16, 939},
          {32, 696},
          {64, 461},
          {128, 201},
          {192, -22},
          {200, -54},
          {240, -298},
          {254, -652},
          {255, -1000}}},
        {"indoor pipe",
         Stored(g_IduPipeSensorTable),
         669062,
         kFalling,
         0,
         255,
         {{0, 30000}, {1, 22493}, {64, 4615}, {128, 2007}, {200, -541}, {254, -6519}, {255, -10000}}},
        {"air", Stored(g_AirSensorTable), 66910, kFalling, 0, 255, {}},
        {"indoor air",
         Stored(g_IduAirSensorTable),
         677108,
         kFalling,
         0,
         255,
         {{0, 30000}, {1, 21442}, {64, 4593}, {128, 2076}, {254, -6260}, {255, -10000}}},
        {"discharge", Stored(g_DischargeSensorTable), 28495, kFalling, 0, 255,
         FlatTo(7, 300,
                {{8, 292}, {16, 238}, {32, 192}, {64, 148}, {128, 101}, {192, 62}, {240, 15}, {254, -16}, {255, -18}})},
        {"suction",
         Stored(g_SuctionSensorTable),
         28753,
         kFalling,
         0,
         255,
         {{0, 2000}, {1, 1864}, {64, 298}, {128, 62}, {192, -141}, {255, -1000}}},
        {"wide pipe",
         Stored(g_WidePipeSensorTable),
         74856,
         kFalling,
         0,
         255,
         {{0, 12000}, {1, 2230}, {64, 460}, {128, 201}, {254, -649}, {255, -1950}}},
        {"pair",
         Stored(g_PairSensorTable),
         77233 + 74856,
         kFalling,
         0,
         255,
         {{0, 12100}, {1, 2245}, {128, 206}, {255, -1100}, {256, 12000}, {257, 2230}, {384, 201}, {511, -1950}}},
        {"high range",
         Stored(g_HighRangeSensorTable),
         21390,
         kFalling,
         0,
         255,
         {{0, 400},
          {1, 360},
          {2, 320},
          {64, 111},
          {87, 95},
          {122, 76},
          {128, 74},
          {187, 45},
          {192, 43},
          {248, -8},
          {255, -35}}},
        {"high range 2",
         Stored(g_HighRangeSensorTable2),
         21425,
         kFalling,
         0,
         255,
         {{0, 400},
          {1, 360},
          {2, 320},
          {64, 111},
          {87, 96},
          {120, 78},
          {122, 77},
          {128, 74},
          {135, 71},
          {187, 46},
          {192, 43},
          {248, -8},
          {255, -35}}},
        {"rising",
         Stored(g_RisingSensorTable),
         6356,
         kRising,
         0,
         255,
         {{0, -58}, {1, -56}, {64, -1}, {128, 21}, {192, 47}, {255, 133}}},
        {"rising double",
         Stored(g_RisingDoubleSensorTable),
         666096,
         kRising,
         0,
         255,
         {{0, -4056}, {1, -3974}, {64, -87}, {128, 2130}, {192, 4770}, {255, 13954}}},
        {"rising 2",
         Stored(g_RisingSensorTable2),
         10264,
         kRising,
         0,
         255,
         {{0, -60}, {1, -59}, {64, -10}, {128, 40}, {192, 90}, {255, 140}}},
        {"rising 3",
         Stored(g_RisingSensorTable3),
         6635,
         kRising,
         0,
         255,
         {{0, -100}, {1, -62}, {2, -54}, {64, 0}, {128, 21}, {192, 46}, {254, 214}, {255, 220}}},
        {"rising 4",
         Stored(g_RisingSensorTable4),
         27064,
         kRising,
         0,
         255,
         {{0, 0}, {1, 0}, {2, 0}, {64, 53}, {128, 108}, {192, 159}, {255, 209}}},
        {"current",
         Stored(g_CurrentSensorTable),
         283107,
         kRising,
         0,
         254,
         {{0, 113}, {1, 121}, {16, 239}, {64, 616}, {128, 1118}, {192, 1620}, {254, 2107}, {255, 0}}},
        {"wide current",
         Stored(g_PressureSensorTableB),
         607672,
         kRising,
         0,
         255,
         {{0, 99}, {1, 120}, {64, 1377}, {128, 2491}, {192, 3441}, {255, 4217}}},
        {"hundredths",
         Stored(g_CentiSensorTable),
         892894,
         kRising,
         0,
         255,
         {{0, 113},
          {1, 121},
          {16, 239},
          {64, 616},
          {128, 1118},
          {192, 1620},
          {254, 2107},
          {255, 2115},
          {256, 99},
          {257, 120},
          {320, 1377},
          {384, 2491},
          {448, 3441},
          {511, 4217}}},
    };
    for (const CurveCase& c : cases)
        Check(c);
    EXPECT_EQ(Stored(g_AirSensorTable), kAir);

    int higher = 0;
    for (int code = 0; code < 256; ++code) {
        const int difference = g_HighRangeSensorTable2[code] - g_HighRangeSensorTable[code];
        ASSERT_TRUE(difference == 0 || (difference == 1 && code >= 87 && code <= 187)) << "code " << code;
        higher += difference;
    }
    EXPECT_EQ(higher, 35);

    const std::vector<int> percent = Stored(g_PercentSensorTable);
    for (auto [code, value] : Entries{{0, 2000}, {128, 7570}, {255, 10000}, {256, 2000}, {384, 5430}, {511, 10000}})
        EXPECT_EQ(percent[code], value) << "code " << code;
    EXPECT_TRUE(std::is_sorted(percent.begin(), percent.begin() + 256));
    EXPECT_TRUE(std::is_sorted(percent.begin() + 256, percent.end()));

    Check({"showcase air",
           Stored(g_ShowcaseAirSensorTable),
           230447,
           kFalling,
           kShowcaseAirFirst,
           kShowcaseAirLast,
           {{1228, 400}, {1500, 328}, {2048, 202}, {2600, 85}, {3000, -6}, {3400, -115}, {3832, -300}}});
}

template <typename T, int N>
std::vector<int> Tenths(const Curve<T, N>& curve)
{
    std::vector<int> stored;
    for (int code = 0; code < 256; ++code) {
        stored.push_back(static_cast<int>(std::lround(curve[code] * 10)));
        EXPECT_EQ(curve[code], static_cast<float>(stored.back() / 10.0));
    }
    return stored;
}

struct RefrigerantCase {
    const char* name;
    int highFull, lowFull;
    int highSum, lowSum;
    Entries high, low;
    int at0, at40; // kPa absolute at which the gas boils at 0 and 40 degrees C: published values
};

const std::vector<RefrigerantCase> kRefrigerants = {
    {"R22", 4500, 1500, 107742, 20066, FlatTo(26, -388, {{64, 178}, {128, 537}, {192, 757}, {255, 919}}),
     FlatTo(26, -401, {{64, -101}, {128, 142}, {192, 299}, {255, 418}}), 498, 1534},
    {"R407C", 4500, 1500, 105169, 8121, FlatTo(26, -350, {{64, 191}, {128, 525}, {192, 726}, {255, 829}}),
     FlatTo(26, -463, {{64, -141}, {128, 98}, {192, 249}, {255, 365}}), 461, 1541},
    {"R134A", 7500, 3000, 172399, 112368, FlatTo(25, -479, {{64, 512}, {128, 930}, {192, 1008}, {255, 1008}}),
     FlatTo(26, -246, {{64, 218}, {128, 536}, {192, 733}, {255, 878}}), 293, 1017},
    {"R32", 7500, 3000, 100404, 26976, FlatTo(26, -487, {{64, 171}, {128, 541}, {192, 761}, {255, 780}}),
     FlatTo(26, -503, {{64, -89}, {128, 192}, {192, 366}, {255, 494}}), 813, 2478},
    {"R410A", 7500, 3000, 101852, 29201,
     FlatTo(26, -479, {{64, 179}, {102, 431}, {128, 553}, {192, 766}, {200, 774}, {228, 774}, {255, 774}}),
     FlatTo(26, -495, {{64, -84}, {128, 201}, {192, 377}, {255, 507}}), 798, 2419},
};

TEST(Curves, RefrigerantsHoldEveryKnownEntry)
{
    for (const RefrigerantCase& c : kRefrigerants) {
        SCOPED_TRACE(c.name);
        CRefrigTable table;
        ASSERT_TRUE(table.Build(c.name, false));
        Check({"high side", Tenths(table.m_aHighSatTemp), c.highSum, Trend::Rising, 0, 255, c.high});
        Check({"low side", Tenths(table.m_aLowSatTemp), c.lowSum, Trend::Rising, 0, 255, c.low});

        // Where the high side reads the published pressure, its temperature is the published one.
        for (auto [pressure, celsius] : {std::pair{c.at0, 0}, std::pair{c.at40, 40}}) {
            const double gauge = pressure - 101.3;
            int code = 26;
            while (table.m_aHighPressure[code + 1] < gauge)
                ++code;
            const double share =
                (gauge - table.m_aHighPressure[code]) / (table.m_aHighPressure[code + 1] - table.m_aHighPressure[code]);
            EXPECT_NEAR(std::lerp(table.m_aHighSatTemp[code], table.m_aHighSatTemp[code + 1], share), celsius, 0.3);
        }
    }
}

TEST(Curves, PressuresFollowTheFullScale)
{
    const std::vector<std::pair<int, Entries>> cases = {
        {7500, FlatTo(25, 0, {{26, 16}, {102, 2500}, {128, 3350}, {255, 7500}})},
        {3000, FlatTo(25, 0, {{26, 7}, {102, 1000}, {128, 1340}, {255, 3000}})},
        {4500, FlatTo(25, 0, {{26, 10}, {102, 1500}, {128, 2010}, {255, 4500}})},
        {1500, FlatTo(25, 0, {{26, 3}, {102, 500}, {128, 670}, {255, 1500}})},
    };
    const auto check = [&](const auto& curve, int full) {
        const auto found = std::ranges::find(cases, full, &std::pair<int, Entries>::first);
        for (auto [code, value] : found->second)
            EXPECT_EQ(curve[code], value) << "full scale " << full << ", code " << code;
    };
    for (const RefrigerantCase& c : kRefrigerants) {
        SCOPED_TRACE(c.name);
        CRefrigTable table;
        table.Build(c.name, false);
        check(table.m_aHighPressure, c.highFull);
        check(table.m_aLowPressure, c.lowFull);
        check(table.m_aFixedHighPressure, 7500);
        check(table.m_aFixedLowPressure, 3000);
    }
}

TEST(Curves, TenBitReadingsHaveFourEntriesACode)
{
    for (const RefrigerantCase& c : kRefrigerants) {
        SCOPED_TRACE(c.name);
        CRefrigTable coarse;
        coarse.Build(c.name, false);
        EXPECT_EQ(coarse.m_aHighPressure[1020], 0);
        EXPECT_EQ(coarse.m_aHighSatTemp[256], 0);
        EXPECT_EQ(coarse.HighPressure8(255), c.highFull);
        CRefrigTable table;
        table.Build(c.name, true);
        for (int code = 0; code < 256; ++code) {
            const int next = std::min(code + 1, 255);
            for (int quarter = 0; quarter < 4; ++quarter) {
                const int i = 4 * code + quarter;
                const auto line = [&](const auto& curve) {
                    return std::lerp(double(curve[code]), double(curve[next]), quarter / 4.0);
                };
                ASSERT_NEAR(table.m_aHighSatTemp[i], line(coarse.m_aHighSatTemp), 1e-4) << "reading " << i;
                ASSERT_NEAR(table.m_aLowSatTemp[i], line(coarse.m_aLowSatTemp), 1e-4) << "reading " << i;
                ASSERT_EQ(table.m_aHighPressure[i], int(line(coarse.m_aHighPressure))) << "reading " << i;
                ASSERT_EQ(table.m_aLowPressure[i], int(line(coarse.m_aLowPressure))) << "reading " << i;
            }
            // The same question for an 8-bit code has the same answer in both forms.
            ASSERT_EQ(table.HighPressure8(code), coarse.HighPressure8(code));
            ASSERT_EQ(table.LowPressure8(code), coarse.LowPressure8(code));
            ASSERT_EQ(table.HighSatTemp8(code), coarse.HighSatTemp8(code));
        }
    }
}

TEST(Curves, RefrigerantIsChosenByName)
{
    CRefrigTable table;
    EXPECT_TRUE(table.Build("r410a", true));
    EXPECT_FLOAT_EQ(table.m_aHighSatTemp[4 * 102], 43.1f);

    // A table that is built again keeps nothing of the last refrigerant or form.
    EXPECT_TRUE(table.Build("R22", false));
    EXPECT_EQ(table.m_aHighPressure[255], 4500);
    EXPECT_EQ(table.m_aHighPressure[1020], 0);

    for (const char* unknown : {"R-410A", "", "R41", "R410A "}) {
        table.Build("R410A", true);
        EXPECT_FALSE(table.Build(unknown, true)) << unknown;
        EXPECT_EQ(table.m_aHighPressure[1020], 0);
        EXPECT_EQ(table.m_aFixedLowPressure[255], 0);
        EXPECT_EQ(table.HighSatTemp8(128), 0);
    }
}

TEST(Curves, CodesOutsideACurveGiveZero)
{
    CRefrigTable table;
    table.Build("R410A", true);
    for (int code : {-2147483647 - 1, -1, 1024, 2147483647}) {
        EXPECT_EQ(g_PipeSensorTable[code], 0);
        EXPECT_EQ(table.m_aHighSatTemp[code], 0);
        EXPECT_EQ(table.HighPressure8(code), 0);
    }
    EXPECT_EQ(table.HighPressure8(256), 0);
}

// The arrays of a sensor table in their order, to be asked for by number.
constexpr int kArrays = 25;

float At(const CSensorTable& t, int array, int code)
{
    const auto pick = [&](const auto&... curves) {
        float value = 0;
        int n = 0;
        ((++n == array ? void(value = static_cast<float>(curves[code])) : void()), ...);
        EXPECT_EQ(n, kArrays);
        return value;
    };
    return pick(t.m_aAux1, t.m_aAux2, t.m_aAux3, t.m_aPipe, t.m_aAir, t.m_aIduPipe, t.m_aIduAir, t.m_aIduPipe2,
                t.m_aPair, t.m_aPipeFine, t.m_aDischarge, t.m_aSuction, t.m_dAux1, t.m_dAux2, t.m_dAux3, t.m_dAux4,
                t.m_dAux5, t.m_aIduAux, t.m_aIduDischarge, t.m_aIduSuction, t.m_dIduAux1, t.m_dIduAux2, t.m_aPercent,
                t.m_dCurrent, t.m_dAux6);
}

TEST(Curves, EachFamilyFillsItsArrays)
{
    using Source = std::function<double(int)>;
    const auto plain = [](const auto& curve) -> Source { return [&](int code) { return curve[code]; }; };
    const auto tenths = [](const auto& curve) -> Source { return [&](int code) { return curve[code] / 10.0; }; };
    const auto quarters = [](Source curve) -> Source {
        return [=](int i) { return std::lerp(curve(i / 4), curve(std::min(i / 4 + 1, 255)), i % 4 / 4.0); };
    };
    const Source pipe = tenths(g_PipeSensorTable), air = tenths(g_AirSensorTable),
                 discharge = plain(g_DischargeSensorTable), suction = tenths(g_SuctionSensorTable),
                 wide = tenths(g_WidePipeSensorTable), pair = plain(g_PairSensorTable),
                 iduAir = plain(g_IduAirSensorTable), iduPipe = plain(g_IduPipeSensorTable),
                 high = plain(g_HighRangeSensorTable), high2 = plain(g_HighRangeSensorTable2),
                 rising = plain(g_RisingSensorTable), risingDouble = plain(g_RisingDoubleSensorTable),
                 rising2 = plain(g_RisingSensorTable2), rising3 = plain(g_RisingSensorTable3),
                 rising4 = plain(g_RisingSensorTable4), percent = plain(g_PercentSensorTable),
                 current = plain(g_CurrentSensorTable), wideCurrent = plain(g_PressureSensorTableB);
    const Source ghpCurrent = [](int code) { return code < 256 ? g_CentiSensorTable[code] / 100.0 : 0; };

    struct Family {
        const char* name;
        void (CSensorTable::*build)();
        bool thermistors; // arrays 4, 5, 11 and 12 hold the plain curves
        std::vector<std::pair<int, Source>> arrays;
    };
    const Family families[] = {
        {"Orbel4", &CSensorTable::BuildOrbel4, true, {{1, high}, {13, rising}, {24, current}}},
        {"Idu",
         &CSensorTable::BuildIdu,
         false,
         {{1, iduAir},
          {6, iduPipe},
          {7, iduAir},
          {18, wide},
          {19, discharge},
          {20, suction},
          {21, risingDouble},
          {22, high2}}},
        {"Supplement", &CSensorTable::BuildSupplement, false, {{8, iduPipe}, {10, quarters(pipe)}}},
        {"SingleP",
         &CSensorTable::BuildSingleP,
         true,
         {{1, iduAir}, {6, iduPipe}, {7, iduAir}, {9, pair}, {13, high2}, {23, percent}, {24, current}}},
        {"SingleT",
         &CSensorTable::BuildSingleT,
         true,
         {{1, iduAir}, {6, iduPipe}, {7, iduAir}, {13, high2}, {24, current}}},
        {"Vanta3",
         &CSensorTable::BuildVanta3,
         true,
         {{1, iduAir}, {2, rising2}, {13, risingDouble}, {24, current}, {25, wideCurrent}}},
        {"Unitary",
         &CSensorTable::BuildUnitary,
         true,
         {{1, iduAir}, {2, rising2}, {13, risingDouble}, {15, rising3}, {24, current}, {25, wideCurrent}}},
        {"Jorin",
         &CSensorTable::BuildJorin,
         true,
         {{1, high2}, {3, high2}, {13, rising}, {14, rising3}, {24, current}}},
        {"Orbel3", &CSensorTable::BuildOrbel3, true, {{1, iduAir}, {16, high}, {17, rising3}, {24, current}}},
        {"Vanta2", &CSensorTable::BuildVanta2, true, {{1, iduAir}, {16, high}, {17, high}, {24, current}}},
        {"Nerit2", &CSensorTable::BuildNerit2, true, {{1, iduAir}, {16, risingDouble}, {24, current}}},
        {"Gen4", &CSensorTable::BuildGen4, true, {{13, rising3}, {24, rising4}}},
        {"Ghp", &CSensorTable::BuildGhp, true, {{13, rising3}, {24, ghpCurrent}, {25, wideCurrent}}},
        {"Pixo", &CSensorTable::BuildPixo, true, {{16, high}}},
        {"NeritPixo", &CSensorTable::BuildNeritPixo, true, {{1, iduAir}, {16, high2}, {24, current}}},
        {"Jorin2", &CSensorTable::BuildJorin2, true, {{1, high2}, {3, high2}, {16, high}, {24, current}}},
        {"Gen5",
         &CSensorTable::BuildGen5,
         false,
         {{4, quarters(pipe)},
          {5, quarters(air)},
          {6, iduPipe},
          {11, quarters(discharge)},
          {12, quarters(suction)},
          {13, rising3},
          {24, rising4}}},
    };
    for (const Family& family : families) {
        SCOPED_TRACE(family.name);
        std::vector<Source> expected(kArrays + 1, [](int) { return 0; });
        if (family.thermistors) {
            expected[4] = pipe;
            expected[5] = air;
            expected[11] = discharge;
            expected[12] = suction;
        }
        for (const auto& [array, source] : family.arrays)
            expected[array] = source;

        CSensorTable table;
        (table.*family.build)();
        for (int array = 1; array <= kArrays; ++array)
            for (int code = 0; code < 1024; ++code)
                ASSERT_NEAR(At(table, array, code), expected[array](code), 1e-4) << "array " << array << ", " << code;

        table.Clear();
        for (int array = 1; array <= kArrays; ++array)
            ASSERT_EQ(At(table, array, 128), 0);
    }
}

TEST(Capacity, CodesBecomeKilowatts)
{
    using enum CapacityTable;
    const struct {
        CapacityTable table;
        int code;
        double kw;
    } cases[] = {
        {Single, 4, 1.2},           {Single, 48, 14.1},       {Single, 240, 70.0},
        {Single, 241, 0},           {Single, 6, 0},           {Showcase, 23, 7.3},
        {Showcase, 36, 10.5},       {Showcase, 101, 0},       {IduAlternative, 24, 7.1},
        {IduAlternative, 76, 22.4}, {IduAlternative, 161, 0}, {IduStandard, 24, 7.2},
        {IduStandard, 76, 25.2},    {IduStandard, 152, 46.4}, {IduStandard, 6, 0},
        {IduStandard, 0, 0},        {IduStandard, -1, 0},     {IduStandard, 2147483647, 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(CapacityKw(c.table, c.code), c.kw) << "table " << int(c.table) << ", code " << c.code;
}
} // namespace
