#pragma once

#include "decoders/sections/Page13Decoder.h"

// One unit of the first combination system. The layout of its pages stands in PrtcJorin.cpp.
struct FirstJorinUnit : FourPageUnit {
    Reported<int> heatSinkSensor; // chooses its curve
    Reported<int> intercoolerIn, intercoolerOut;
    Reported<bool> coolerSide, solenoidCheck;
};

// The combination of air conditioning and refrigeration of generation 1.
class PrtcJorin final : public Page13Decoder
{
public:
    PrtcJorin();

private:
    Page13Unit& Unit(int unit) override { return m_unit[unit]; }
    void DecodeUnitPage(FrameBytes data, int unit, int kind) override;
    void SetTargetSection() const override;
    void SetUnitSections(int unit) const override;
    const char* ModelText() const override { return "Jorin"; }

    std::array<FirstJorinUnit, kMostOdu> m_unit;
};
