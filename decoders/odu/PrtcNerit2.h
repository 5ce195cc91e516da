#pragma once

#include "decoders/sections/HeatRecovery.h"
#include "decoders/sections/Page13Decoder.h"

// One water-source unit of generation 2. The layout of its pages stands in PrtcNerit2.cpp.
struct Nerit2Unit : Page13Unit {
    Reported<bool> fourWay, hotGas, injection, inverterInjection, heater;
    Reported<bool> inverterHeater, constantSpeed, coolingFan;
    Reported<bool> accumulator, solenoidDdc, solenoidCheck, solenoid220;
    Reported<int> mainEev, subEev, subcoolEev; // pulses
    Reported<int> constantDischarge, constantCurrent, waterOut, subcoolIn, heatSink;
    Reported<int> protections, waterFlow, eevStep;

    Nerit2Unit() { version = "0.0"; }
    void DecodeCtrlPage(FrameBytes data, bool master);
    void DecodeCyclePage(FrameBytes data);
    void DecodeElecPage(FrameBytes data);
};

// The water-source units of generation 2: PrtcNerit2, the compact PrtcNeritPixo, and PrtcNerit2Kadri with its
// heat-recovery units.
class PrtcNerit2 final : public Page13Decoder
{
public:
    enum Model : unsigned { kPrtcNerit2 = 1, kPrtcNeritPixo = 2, kPrtcNerit2Kadri = 4 };
    explicit PrtcNerit2(Model model);

    void DecodePage(FrameBytes frame, int page) override;
    void SetParser(FrameBytes frame, int page, int index = 0) override;

private:
    static Class ClassOf(Model model);
    bool IsHruPage(int page) const;

    Page13Unit& Unit(int unit) override { return m_unit[unit]; }
    void DecodeUnitPage(FrameBytes data, int unit, int kind) override;
    void SetMultiLang() const;
    void SetGraphPreset() const;
    void SetTargetSection() const override;
    void SetUnitSections(int unit) const override;
    const char* ModelText() const override;

    Model m_model;
    std::array<Nerit2Unit, kMostOdu> m_unit;
    std::optional<HeatRecovery> m_hru;
};
