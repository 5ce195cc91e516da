#pragma once

// Check points of the combination units for air conditioning and refrigeration: what the key values of an outdoor unit
// should be at the present outdoor temperature.

// In the order of g_CheckPointResult.
enum class CheckPoint {
    HighPressure, // kPa
    LowPressure,
    Ratio, // of compression; one stage
    SubcoolEev,
    SuctionSuperheat,
    Condensing,
    Evaporating,
    DischargeSuperheat1, // compressor 1
    Discharge1,
    DischargeSuperheat2,
    Discharge2,
    TwoStageRatio,
};

// The colour for the displayed value. While the check-point button is on, the diagnosis goes to g_CheckPointResult. A
// value that no rule covers stays uncoloured and keeps its earlier diagnosis.
int EvaluateCheckPoint(int modelType, CheckPoint point, float outdoorAir, int unit, float value);
