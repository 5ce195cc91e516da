#pragma once

#include "decoders/sections/Page14Decoder.h"

// One air-source chiller module. The layout of its pages stands in PrtcMchillerVanta.cpp.
struct AirModule : Page14Unit {
    struct Inverter {
        int target = 0, trace = 0; // Hz
        int discharge = 0, injectionEev = 0, inputCurrent = 0, inputVoltage = 0, upCurrent = 0, dcLink = 0, igbt = 0;
        bool heater = false, igbtFan = false, powerRelay = false, pfc = false, alarm = false;
        Limits limits;
    } inverter[2];
    int fanTarget = 0, fanTrace[2] = {}, fanCurrent[2] = {}, fanDcLink = 0;
    bool fanAlarm[2] = {}, fanLimited = false;
    bool hotGas = false, fourWay = false, coolingFan = false, loadSwitch = false, pump = false;
    bool vapourInjection = false, accumulator = false;
    int mainEev = 0, subEev = 0, subcoolEev = 0, oilEev = 0; // pulses
    int subcoolIn = 0, exchanger = 0, exchangerLeft = 0, exchangerRight = 0, boxAir = 0;
    int ownIn = 0, ownOut = 0, loadIn = 0, loadOut = 0;
    int setTemperature = 0, demandLimit = 0; // 0.1 degrees C; 10 %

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
