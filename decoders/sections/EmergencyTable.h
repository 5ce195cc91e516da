#pragma once

#include "decoders/sections/Drives.h"
#include "proto/FrameBytes.h"

// Group 6: the self-diagnosis table of the CRC-16 families.

// What the system tells once for all outdoor units: command codes 14 and 15, layouts in EmergencyTable.cpp.
struct SystemControl {
    // 14: steps of the controls
    Reported<int> compressorStep, fanStep, eevStep, subcoolEevStep;
    Reported<int> change4Way;
    Reported<int> dischargeTarget; // degrees C
    Reported<int> lowPressureSlope;
    Reported<int> defrostCondition;
    // 15
    Reported<int> defrostStep, defrostFlag, menuState, menuCategory;
    Reported<int> protections;                          // bits 0 to 7, in the order of the table
    Reported<int> liquid;                               // chillers: bits 0 to 2, in the order of the table
    Reported<int> confirmed;                            // the unit has taken a control frame
    Reported<int> testRun, totalAmount, standardAmount; // refrigerant check

    void DecodeStepControlPage(FrameBytes frame);
    void DecodeEmergencyPage(FrameBytes frame);
};

// The rows that a family has. The numbers below are the usual ones: a chiller has three more at the end, a boiler lacks
// those of the second compressor and two of the steps.
enum EmergencyRows : unsigned { kUsualRows = 1, kChillerRows = 2, kBoilerRows = 4 };

// Rows 1 to 15: one outdoor unit, a column each.
struct EmergencyUnit {
    const Drives& drives;
    Reported<float> dischargeSuperheat[2]; // K
    Reported<int> confirmed;
};
void PostEmergencyUnitLabels(EmergencyRows rows = kUsualRows);
void PostEmergencyUnit(int unit, const EmergencyUnit& state, EmergencyRows rows = kUsualRows);

// Rows 16 to 36, on the outdoor-unit link only. The system's values stand in `column`, the stop conditions in that of
// the unit.
constexpr int kEmergencyRows = 36;
void PostEmergencySystemLabels(EmergencyRows rows = kUsualRows);
void PostEmergencySystem(int unit, const SystemControl& system, const Drives& drives, int column = 2,
                         EmergencyRows rows = kUsualRows);
