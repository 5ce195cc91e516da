#pragma once

#include "proto/FrameBytes.h"

#include <optional>
#include <string>

// What the gas engine of one outdoor unit tells on request. The layouts stand in GasEngine.cpp.
//
// The pages come one by one, or never, and each is posted once: a reading is true for its moment only.

// Group 9: running times and starts, with the heaters of the main page between them.
struct EngineCounters {
    bool come = false; // on the indoor-unit line, where they come by themselves
    int engineTime = 0, oilChangeTime = 0, compressorTime[2] = {}, starts = 0, goodStarts = 0;
    bool compressorHeater[2] = {}, separatorHeater = false, drainHeater = false;

    void Decode(FrameBytes counters); // the frame from its first counter on
    static void PostLabels();
    void Post(int unit, bool counters) const; // else only the heaters
};

// Group 10: the control unit of the engine.
struct EngineControlUnit {
    enum Page { kNames, kSensors, kTroubleCodes, kEngine }; // in the order of their command codes

    std::string hardware, software, calibration;
    int states = 0; // bits
    int battery = 0, manifold = 0, throttle[2] = {}, charge = 0, torque = 0, ignition[4] = {};
    int troubleCode[9] = {};
    int water = 0, driveMap = 0, speedTarget = 0;

    void Decode(FrameBytes frame, Page page);
    static void PostLabels();
    void Post(int unit, std::optional<Page> page = {}) const; // none: all
};

constexpr double kIgnitionStep = 0.75; // degrees
