#pragma once

#include "common/UnitScale.h"

#include <iterator>
#include <optional>

// The units of pressure that the engineer can choose. Settings know them by their number: a new one goes behind the
// last.
struct PressureUnit {
    const char* name;
    UnitScale scale; // of kPa
    int axis;        // where the axis of a graph ends
    // The same in black boxes and reports, which round in their own way. None: they stay in kPa.
    std::optional<UnitScale> inFiles;
};

inline constexpr PressureUnit kPressureUnits[] = {
    {"kPa", {}, 3600, UnitScale()},
    {"psi", kPsi, 520, UnitScale{145, 1000}},
    {"kgf/cm2", kKgfPerCm2, 36, {}},
};
inline constexpr int kPressureChoices = int(std::size(kPressureUnits));

constexpr const PressureUnit& PressureUnitOf(int choice)
{
    return kPressureUnits[choice >= 0 && choice < kPressureChoices ? choice : 0];
}
