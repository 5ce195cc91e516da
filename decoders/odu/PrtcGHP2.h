#pragma once

#include "decoders/sections/Page14Decoder.h"

// One gas heat pump of generation 2. The layout of its pages stands in PrtcGHP2.cpp.
struct Ghp2Unit : Page14Unit {
    int ctRange = 0;
    Reported<int> discharge, separatorOil, compressorOil[2], exhaust, engineRoom;
    Reported<int> hotWaterIn, hotWaterOut, waterCurrent, starterCurrent; // codes
    Reported<bool> oilPressure, oilLevel, engineOilLevel, waterFloat, pressureSwitch;
    Reported<bool> key, starter, fuelGas[2], capacityValve[2], clutch[2];
    Reported<bool> fourWay, oilValve[2], accumulator, hotGas, lowBypass;
    Reported<bool> enginePump, waterPump, ghpPump;
    Reported<bool> heater[2], drainHeater, separatorHeater;
    Reported<int> engineValve, plateValve, mainEev, subEev, subcoolEev, hotWaterValve; // 8 pulses
    Reported<int> fanTarget, fanTrace[2], fanCurrent[2];
    int fanAlarms = 0;
    Reported<int> fanDcLink, heatSink, fanInputCurrent, fanInputVoltage;
    Reported<int> stageTarget, stage;
    struct Engine {
        Reported<int> target, trace; // a minute
        Reported<int> water, air;    // degrees C
        Reported<int> mapVoltage, throttle, stepMotor, actuator, load, ignition, map;

        void Decode(FrameBytes b); // from its first byte on
    } engine;
    Reported<int> ecuError; // its single bits are known on the outdoor-unit link only
    Reported<int> counter[11];

    void DecodeUnitPage(FrameBytes frame);
    void DecodeLinePage(FrameBytes frame, int kind);

private:
    void DecodeLineSwitches(FrameBytes frame);
};

// The gas heat pump of generation 2.
class PrtcGHP2 final : public Page14Decoder
{
public:
    PrtcGHP2();

private:
    Page14Unit& Unit(int unit) override { return m_unit[unit]; }
    void DecodeUnitPage(FrameBytes frame, int unit) override { m_unit[unit].DecodeUnitPage(frame); }
    void DecodeLinePage(FrameBytes frame, int unit, int kind) override { m_unit[unit].DecodeLinePage(frame, kind); }
    void SetTargetSection() const override;
    void SetUnitSections(int unit) const override;
    Cell ModelText() const override { return {"GHP Vanta"}; }

    std::array<Ghp2Unit, kMostOdu> m_unit;
};
