#pragma once

#include "decoders/sections/Drives.h"
#include "proto/FrameBytes.h"

// Group 6: the self-diagnosis table of the CRC-16 families.

// What the system tells once for all outdoor units: command codes 14 and 15, layouts in EmergencyTable.cpp.
struct SystemControl {
    // 14: steps of the controls
    int compressorStep = 0, fanStep = 0, eevStep = 0, subcoolEevStep = 0;
    int change4Way = 0;
    int dischargeTarget = 0; // degrees C
    int lowPressureSlope = 0;
    int defrostCondition = 0;
    // 15
    int defrostStep = 0, defrostFlag = 0, menuState = 0, menuCategory = 0;
    int protections = 0;                                  // bits 0 to 7, in the order of the table
    int liquid = 0;                                       // chillers: bits 0 to 2, in the order of the table
    int confirmed = 0;                                    // the unit has taken a control frame
    int testRun = 0, totalAmount = 0, standardAmount = 0; // refrigerant check

    void DecodeStepControlPage(FrameBytes frame);
    void DecodeEmergencyPage(FrameBytes frame);
};

// The rows that a family has. The numbers below are the usual ones: a chiller has three more at the end, a boiler lacks
// those of the second compressor and two of the steps.
enum EmergencyRows : unsigned { kUsualRows = 1, kChillerRows = 2, kBoilerRows = 4 };

// Rows 1 to 15: one outdoor unit, a column each.
struct EmergencyUnit {
    const Drives& drives;
    float dischargeSuperheat[2] = {}; // K
    int confirmed = 0;
};
void PostEmergencyUnitLabels(EmergencyRows rows = kUsualRows);
void PostEmergencyUnit(int unit, const EmergencyUnit& state, EmergencyRows rows = kUsualRows);

// Rows 16 to 36, on the outdoor-unit link only. The system's values stand in `column`, the stop conditions in that of
// the unit.
constexpr int kEmergencyRows = 36;
void PostEmergencySystemLabels(EmergencyRows rows = kUsualRows);
void PostEmergencySystem(int unit, const SystemControl& system, const Drives& drives, int column = 2,
                         EmergencyRows rows = kUsualRows);
