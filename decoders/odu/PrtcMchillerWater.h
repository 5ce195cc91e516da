#pragma once

#include "decoders/sections/Page14Decoder.h"

// One water-cooled chiller module. The layout of its pages stands in PrtcMchillerWater.cpp.
struct WaterModule : OneInverterUnit {
    Reported<bool> coolingFan, backUp;
    Reported<int> setTemperature;         // 0.1 degrees C
    Reported<int> mostDrive, demandLimit; // codes
    Reported<int> injectionEev;           // pulses
    Reported<int> subcoolIn, exchangerUp, exchangerDown, sourceIn, sourceOut, loadIn, loadOut;
};

// The water-cooled modular chiller.
class PrtcMchillerWater final : public Page14Decoder
{
public:
    PrtcMchillerWater();

private:
    Page14Unit& Unit(int unit) override { return m_unit[unit]; }
    void DecodeUnitPage(FrameBytes frame, int unit) override;
    void SetTargetSection() const override;
    void SetUnitSections(int unit) const override;
    Cell ModelText() const override { return {"QTC Water"}; }
    // Only the first module tells its versions.
    std::string MainVersion(int unit) override { return unit ? "-" : Page14Decoder::MainVersion(0); }
    std::string EepromVersion(int unit) override { return unit ? "-" : Page14Decoder::EepromVersion(0); }

    std::array<WaterModule, kMostOdu> m_unit;
};
