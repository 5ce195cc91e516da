#pragma once

#include "decoders/sections/Page13Decoder.h"

// One module of the first modular chiller. The layout of its pages stands in PrtcMchiller.cpp.
struct MchillerUnit : FourPageUnit {
    Reported<int> loadOut, commonIn, commonOut, secondExchanger;
    Reported<bool> coolingFan;
    int kind = 0;            // 0 heat pump, 1 cooling only
    Reported<int> ipmSensor; // which of two curves
};

// The modular chiller of generation 1.
class PrtcMchiller final : public Page13Decoder
{
public:
    PrtcMchiller();

private:
    Page13Unit& Unit(int unit) override { return m_unit[unit]; }
    void DecodeUnitPage(FrameBytes data, int unit, int kind) override;
    void SetTargetSection() const override;
    void SetUnitSections(int unit) const override;
    const char* ModelText() const override;

    std::array<MchillerUnit, kMostOdu> m_unit;
    bool m_knownKind = false; // a module has said that it is of one of the two kinds
};
