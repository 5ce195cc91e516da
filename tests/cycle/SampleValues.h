#pragma once

#include "cycle/Diagrams.h"
#include "cycle/circuits/Spots.h"
#include "platform/core/Text.h"
#include "proto/ItemCollector.h"

#include <map>

// Puts values into the item store the way that the view does: through the queue, which converts them.
inline void StoreItem(CV_ITEM_KEY key, std::string_view text, int kind = kNumber, int colour = kNormal, int group = 1)
{
    g_ItemQueue.Post({group, key.section, key.subSection, key.code, kind, colour}, text);
    for (ITEM_MSG item; g_ItemQueue.Pop(item);)
        g_ItemStore.Store(item);
}

inline void StoreMode(int mode)
{
    StoreItem({6, 1, 1}, std::to_string(mode));
}

// A running unit with values that could be true, for every item that a circuit shows. They move a little with `step`.
inline void StoreSampleValues(const Cycle::Circuit& circuit, bool heating, int iduCount, int step = 0)
{
    using namespace Cycle;
    // clang-format off
    static const std::map<const Spot*, std::pair<double, double>> kUsual = { // cooling, heating
        {&kHighPressure, {2745, 2876}}, {&kMidPressure, {1130, 1130}}, {&kLowPressure, {843, 614}},
        {&kOilTankPressure, {260, 260}}, {&kOilPumpPressure, {410, 410}},
        {&kDischarge1, {78.4, 84.1}}, {&kDischarge2, {76.9, 82.6}}, {&kFixedDischarge1, {81.2, 86}},
        {&kFixedDischarge2, {34.5, 21}}, {&kSuction, {11.3, -1.6}}, {&kAccumulatorSuction, {12, 0.4}},
        {&kAir, {33.5, 4.5}}, {&kCoil, {39.2, -2.8}}, {&kCoilUpper, {40.1, -3.1}}, {&kCoilLower, {38.8, -2.4}},
        {&kSubcoolerIn, {9.6, 4.2}}, {&kSubcoolerOut, {17.4, 12.8}}, {&kEconomiserIn, {18.2, 14}},
        {&kEconomiserOut, {26.7, 22.3}}, {&kLiquidPipe, {29.8, 27.5}}, {&kLoadInlet, {8.5, 36}}, {&kLoadOutlet, {12.5, 62}},
        {&kWaterIn, {12.1, 40.2}}, {&kWaterOut, {7.2, 45.1}}, {&kSourceIn, {30.2, 15}}, {&kSourceOut, {35.1, 10.4}},
        {&kCoolant, {72, 68}}, {&kExhaust, {118, 104}}, {&kEvaporating, {4.8, 4.8}}, {&kHighGenerator, {152, 152}},
        {&kLowGenerator, {88, 88}}, {&kGenerator, {84, 84}}, {&kHotWaterIn, {95, 95}}, {&kHotWaterOut, {80, 80}},
        {&kMainEev, {1944, 612}}, {&kEngineSpeed, {1650, 1900}},
    };
    // clang-format on
    constexpr double kByGauge[] = {41.5, 24, 900, 120, 58, 720, 55, 45}; // in the order of Gauge
    StoreMode(heating ? 2 : 1);
    int n = 0;
    for (const Binding& binding : circuit.bindings) {
        const Gauge gauge = binding.spot.gauge;
        const auto usual = kUsual.find(&binding.spot);
        const double value = gauge == Gauge::OnOff   ? ++n % 2
                             : usual == kUsual.end() ? kByGauge[int(gauge)] + step
                                                     : (heating ? usual->second.second : usual->second.first) + step;
        const int kind = gauge == Gauge::Temperature ? kTemperature : gauge == Gauge::Pressure ? kPressure : kNumber;
        StoreItem(binding.key, Format("%g/%g", value, value), kind, kNormal, binding.owner == Owner::IduPage ? 5 : 1);
    }
    for (int idu = 1; idu <= iduCount; ++idu) {
        const bool runs = idu % 5 != 4;
        auto store = [&](int column, double value, int kind) {
            StoreItem({2, 1, 100 * idu + column}, Format("%g", value), kind);
        };
        store(3, !runs ? 0 : idu == 6 ? 3 : heating ? 2 : 1, kIduMode);
        store(4, runs ? 1 + idu % 3 : 0, kIduFan);
        store(5, runs ? 180 + 17 * idu + step : 0, kNumber);
        store(6, 21.25 + idu / 2.0 + step, kTemperature);
        store(7, (heating ? 35.5 : 7.5) + idu / 4.0 + step, kTemperature);
        store(8, (heating ? 58 : 11) + idu / 4.0 + step, kTemperature);
        store(9, 4, kNumber);
        store(14, 0, kNumber);
    }
}
