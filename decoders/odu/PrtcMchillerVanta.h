#pragma once

#include "decoders/sections/Page14Decoder.h"

// One air-source chiller module. The layout of its pages stands in PrtcMchillerVanta.cpp.
struct AirModule : Page14Unit {
    struct Inverter {
        Reported<int> target, trace; // Hz
        Reported<int> discharge, injectionEev, inputCurrent, inputVoltage, upCurrent, dcLink, igbt;
        Reported<bool> heater, igbtFan, powerRelay, pfc;
        bool alarm = false;
        Limits limits;
    } inverter[2];
    Reported<int> fanTarget, fanTrace[2], fanCurrent[2], fanDcLink;
    Reported<bool> fanLimited;
    bool fanAlarm[2] = {};
    Reported<bool> hotGas, fourWay, coolingFan, loadSwitch, pump;
    Reported<bool> vapourInjection, accumulator;
    Reported<int> mainEev, subEev, subcoolEev, oilEev; // pulses
    Reported<int> subcoolIn, exchanger, exchangerLeft, exchangerRight, boxAir;
    Reported<int> ownIn, ownOut, loadIn, loadOut;
    Reported<int> setTemperature, demandLimit; // 0.1 degrees C; 10 %

    void DecodeUnitPage(FrameBytes frame);
};

// The air-source modular chillers: with plate exchanger, with shell and tube.
class PrtcMchillerVanta final : public Page14Decoder
{
public:
    explicit PrtcMchillerVanta(int modelType);

private:
    Page14Unit& Unit(int unit) override { return m_unit[unit]; }
    void DecodeUnitPage(FrameBytes frame, int unit) override { m_unit[unit].DecodeUnitPage(frame); }
    void SetTargetSection() const override;
    void SetUnitSections(int unit) const override;
    Cell ModelText() const override;

    unsigned m_variant;
    std::array<AirModule, kMostOdu> m_unit;
};
