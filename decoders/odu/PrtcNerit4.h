#pragma once

#include "decoders/sections/HeatRecovery.h"
#include "decoders/sections/Page14Decoder.h"

// One water-source unit of generation 4. The layout of its pages stands in PrtcNerit4.cpp.
struct Nerit4Unit : OneInverterUnit {
    Reported<bool> solenoidCheck, coolingFan, flowSwitch, solenoidDdc, solenoid220;
    Reported<bool> oilLevel;

    void DecodeSwitches(FrameBytes b); // from the first of their three bytes on
};

// The water-source units of generation 4: PrtcNerit4, and PrtcNerit4Kadri with its heat-recovery units.
class PrtcNerit4 final : public Page14Decoder
{
public:
    enum Model : unsigned { kPrtcNerit4 = 1, kPrtcNerit4Kadri = 2 };
    explicit PrtcNerit4(Model model);

    void DecodeOduPage(FrameBytes frame, int page) override;
    void DecodePage(FrameBytes frame, int page) override;
    void SetParser(FrameBytes frame, int page, int index = 0) override;

private:
    Page14Unit& Unit(int unit) override { return m_unit[unit]; }
    void DecodeUnitPage(FrameBytes frame, int unit) override;
    void DecodeLinePage(FrameBytes frame, int unit, int kind) override;
    void SetTargetSection() const override;
    void SetUnitSections(int unit) const override;
    Cell ModelText() const override { return {m_hru ? "NeritⅣ HR" : "Nerit IV"}; }

    Model m_model;
    std::array<Nerit4Unit, kMostOdu> m_unit;
    std::optional<HeatRecovery> m_hru;
};
