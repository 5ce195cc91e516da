#pragma once

#include "proto/ItemPosting.h"

// What a row of a table shows. The quantity goes with the label and chooses the name of the unit and the axis of a
// graph; the kind goes with each value and says how it is converted. They nearly always belong together.
struct Measure {
    enum Flag : int { kNoFlag = 0, kIsDifference = 1, kLightRow = 6, kDarkRow = 7, kFaultRow = 8, kOnRequest = 9 };

    int quantity = 0;
    int kind = kNumber;
    int flag = kNoFlag; // of the label; kOnRequest: of a value

    static constexpr Measure Of(int kind, int flag = kNoFlag) { return {80 + kind, kind, flag}; }
    // Labelled as this, but the values are read like those of another.
    constexpr Measure As(Measure values) const { return {quantity, values.kind, flag}; }
};

// clang-format off
constexpr Measure kDecimal      = Measure::Of(kNumber);
constexpr Measure kWhole        = Measure::Of(1);
constexpr Measure kLamp         = Measure::Of(kOnOff);
constexpr Measure kFault        = Measure::Of(kOnOff, Measure::kFaultRow); // on is an alert; its row is shaded
constexpr Measure kCelsius      = Measure::Of(kTemperature);
constexpr Measure kKelvin       = Measure::Of(kDifference, Measure::kIsDifference);
constexpr Measure kKilopascal   = Measure::Of(kPressure);
constexpr Measure kUnitSize     = Measure::Of(kCapacity);
constexpr Measure kCubicMetres  = Measure::Of(kFlow); // an hour
constexpr Measure kWatts        = Measure::Of(9);
constexpr Measure kPulses       = Measure::Of(10);
constexpr Measure kRpm          = Measure::Of(11);
constexpr Measure kHertz        = Measure::Of(12);
constexpr Measure kVolts        = Measure::Of(13);
constexpr Measure kAmperes      = Measure::Of(14);
constexpr Measure kRatio        = Measure::Of(15);
constexpr Measure kStage        = Measure::Of(16);
constexpr Measure kModeIcon     = Measure::Of(kIduMode);
constexpr Measure kFanIcon      = Measure::Of(kIduFan);
constexpr Measure kWording      = Measure::Of(kTextKey); // a TXT_ key
constexpr Measure kText         = Measure::Of(kLiteral);
constexpr Measure kBare         = {};                    // the label names no quantity
// clang-format on

// The ground of the row on the monitoring page: dark, light again, or left as it is.
constexpr Measure Shaded(Measure m)
{
    return {m.quantity, m.kind, Measure::kDarkRow};
}
constexpr Measure Light(Measure m)
{
    return {m.quantity, m.kind, Measure::kLightRow};
}
constexpr Measure Unflagged(Measure m)
{
    return {m.quantity, m.kind, Measure::kNoFlag};
}
