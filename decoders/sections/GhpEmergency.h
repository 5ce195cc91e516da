#pragma once

#include "proto/FrameBytes.h"
#include "proto/Reported.h"

// Group 6: the self-diagnosis table of the gas heat pump III. Command code 14; the layout stands in GhpEmergency.cpp.
struct GhpEmergency {
    static constexpr int kUnits = 3;

    struct Unit {
        Reported<bool> oilLimit;
        Reported<int> fanStep, fanLimit;
        Reported<int> valve[5]; // main, plate heat exchanger, subcooling, 3-way of that exchanger, 3-way of the engine
    };
    // What the main page of a unit adds.
    struct FromMain {
        Reported<float> dischargeSuperheat[2]; // K
        Reported<int> plateSuperheatTarget;    // 0.1 K
        Reported<int> stageTarget;
    };

    Reported<int> state, operation, oilReturnStep, speedTarget;
    Reported<bool> change4Way;
    Reported<int> compressorStep, compressorLimit, stageLimit, hotGasStep, receiverStep, iduStep[3];
    Unit units[kUnits];

    void Decode(FrameBytes frame);
    static void PostLabels();
    void Post(int unit, const FromMain& main) const;
};
