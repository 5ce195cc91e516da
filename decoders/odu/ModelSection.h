#pragma once

#include "decoders/odu/Drives.h"
#include "proto/FrameBytes.h"

#include <span>

// Group 1, section 6: mode, error, model and software versions of the CRC-16 families, for the status panel.

// Software of one outdoor unit: command code 11 carries all four, the layout stands in ModelSection.cpp.
struct OduVersion {
    int main[3] = {}, eeprom[3] = {}, extension = 0;

    void Decode(FrameBytes frame, int unit);
    std::string Eeprom() const;
};

struct OduIdentity {
    int mode = 0;   // 0 off, 1 cooling, 2 heating
    int number = 0; // the unit's own
    int error = 0;
    const OduVersion* version = nullptr;
    const Drives* drives = nullptr;
};

// Mode and error of `unit`, versions of all. The mode is told to the other windows too.
void PostModelSection(int unit, std::span<const OduIdentity> all, const char* model);
