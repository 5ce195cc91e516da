#pragma once

#include "proto/FrameBytes.h"

#include <string>

// Software of one outdoor unit of the CRC-16 link. The layout stands in OduVersion.cpp.
struct OduVersion {
    int main[3] = {}, eeprom[3] = {}, extension = 0;

    // The page has a short form in some families; the others must not ask.
    static bool IsShortPage(FrameBytes frame) { return frame[1] == 53; }
    void Decode(FrameBytes frame, int unit, bool shortPage);

    // "1.2.3". Of the first `hexParts` numbers, one from 100 on is written hexadecimal.
    std::string Main(int hexParts) const;
    std::string Eeprom() const;
};
