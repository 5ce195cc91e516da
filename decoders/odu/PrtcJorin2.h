#pragma once

#include "decoders/sections/Page14Decoder.h"

// One unit of the second combination system. The layout of its pages stands in PrtcJorin2.cpp.
struct Jorin2Unit : OneInverterUnit {
    Reported<bool> coolerSide, midValve, fanOverload;
    bool fanAlarm[2] = {};
    Reported<int> fanTarget[2], fanTrace[2]; // in steps of 10 a minute
    Reported<int> intercoolerEev, intercoolerIn, intercoolerOut;

    void DecodeFanStates(FrameBytes b); // from the first byte of the drive on
};

// The combination unit of generation 2, and the condensing unit.
class PrtcJorin2 final : public Page14Decoder
{
public:
    explicit PrtcJorin2(int modelType);

private:
    Page14Unit& Unit(int unit) override { return m_unit[unit]; }
    void DecodeUnitPage(FrameBytes frame, int unit) override;
    void DecodeLinePage(FrameBytes frame, int unit, int kind) override;
    void SetTargetSection() const override;
    void SetUnitSections(int unit) const override;
    Cell ModelText() const override;
    std::string MainVersion(int unit) override { return m_unit[unit].version.ThreeNumbers(); }

    unsigned m_variant;
    std::array<Jorin2Unit, kMostOdu> m_unit;
};
