#pragma once

#include "decoders/sections/OduCommon.h"
#include "proto/FrameBytes.h"

// The drives of an outdoor unit of the CRC-16 families: two inverters for compressors, two for fans. Each sends a page
// of command code 13; the layouts stand in Drives.cpp.

struct InverterDrive {
    int alarm = 0; // other than 0: it reports a fault
    Reported<bool> powerRelay, pfc;
    Limits limits;
    bool preheatLimit = false;
    Reported<int> dcLink, inputVoltage;    // 5 V
    Reported<int> inputFrequency;          // Hz
    Reported<int> inputCurrent, upCurrent; // 0.2 A
    Reported<int> ipm;                     // power module, degrees C
    Reported<int> version;
    Reported<int> stopCondition; // why the compressor stopped

    void Decode(FrameBytes frame); // sub-pages 0 and 1
};

struct FanDrive {
    int alarm = 0;
    Limits limits;
    Reported<int> dcLink;    // 5 V
    Reported<int> heatSink;  // degrees C
    Reported<int> upCurrent; // 0.1 A
    int hundredths = -1;     // a further digit of it; -1: the family has none
    Reported<int> version;

    void Decode(FrameBytes frame); // sub-pages 2 and 3
};

struct Drives {
    InverterDrive inverter[2];
    FanDrive fan[2];

    void Decode(FrameBytes frame, int subPage); // 0 to 3
    void DecodeLineInverters(FrameBytes frame); // the fourth page of a unit on the indoor-unit line
    Limits AnyLimit() const;
};

// The first protection that holds one of the compressors back.
Cell InverterReason(const Drives& drives);

// Group 1, section 5, sub-section 2, rows 1 to 15: currents, voltages, and what holds the drives back.
constexpr int kElectricRows = 15;
void PostElectricLabels();
void PostElectric(int unit, const Drives& drives);
