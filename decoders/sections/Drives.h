#pragma once

#include "decoders/sections/OduCommon.h"
#include "proto/FrameBytes.h"

// The drives of an outdoor unit of the CRC-16 families: two inverters for compressors, two for fans. Each sends a page
// of command code 13; the layouts stand in Drives.cpp.

struct InverterDrive {
    int alarm = 0; // other than 0: it reports a fault
    bool powerRelay = false, pfc = false;
    Limits limits;
    bool preheatLimit = false;
    int dcLink = 0, inputVoltage = 0;
    int inputFrequency = 0;              // Hz
    int inputCurrent = 0, upCurrent = 0; // 0.2 A
    int ipm = 0;                         // power module, degrees C
    int version = 0;
    int stopCondition = 0; // why the compressor stopped

    void Decode(FrameBytes frame); // sub-pages 0 and 1
};

struct FanDrive {
    int alarm = 0;
    Limits limits;
    int dcLink = 0;
    int heatSink = 0;    // degrees C
    int upCurrent = 0;   // 0.1 A
    int hundredths = -1; // a further digit of it; -1: the family has none
    int version = 0;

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
