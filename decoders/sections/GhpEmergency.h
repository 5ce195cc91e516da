#pragma once

#include "proto/FrameBytes.h"

// Group 6: the self-diagnosis table of the gas heat pump III. Command code 14; the layout stands in GhpEmergency.cpp.
struct GhpEmergency {
    static constexpr int kUnits = 3;

    struct Unit {
        bool oilLimit = false;
        int fanStep = 0, fanLimit = 0;
        int valve[5] = {}; // main, plate heat exchanger, subcooling, 3-way of that exchanger, 3-way of the engine
    };
    // What the main page of a unit adds.
    struct FromMain {
        float dischargeSuperheat[2] = {}; // K
        int plateSuperheatTarget = 0;     // 0.1 K
        int stageTarget = 0;
    };

    int state = 0, operation = 0, oilReturnStep = 0, speedTarget = 0;
    bool change4Way = false;
    int compressorStep = 0, compressorLimit = 0, stageLimit = 0, hotGasStep = 0, receiverStep = 0, iduStep[3] = {};
    Unit units[kUnits];

    void Decode(FrameBytes frame);
    static void PostLabels();
    void Post(int unit, const FromMain& main) const;
};
