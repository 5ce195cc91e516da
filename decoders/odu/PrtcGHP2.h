#pragma once

#include "decoders/sections/Page14Decoder.h"

// One gas heat pump of generation 2. The layout of its pages stands in PrtcGHP2.cpp.
struct Ghp2Unit : Page14Unit {
    int ctRange = 0;
    int discharge = 0, separatorOil = 0, compressorOil[2] = {}, exhaust = 0, engineRoom = 0;
    int hotWaterIn = 0, hotWaterOut = 0, waterCurrent = 0, starterCurrent = 0; // codes
    bool oilPressure = false, oilLevel = false, engineOilLevel = false, waterFloat = false, pressureSwitch = false;
    bool key = false, starter = false, fuelGas[2] = {}, capacityValve[2] = {}, clutch[2] = {};
    bool fourWay = false, oilValve[2] = {}, accumulator = false, hotGas = false, lowBypass = false;
    bool enginePump = false, waterPump = false, ghpPump = false;
    bool heater[2] = {}, drainHeater = false, separatorHeater = false;
    int engineValve = 0, plateValve = 0, mainEev = 0, subEev = 0, subcoolEev = 0, hotWaterValve = 0; // 8 pulses
    int fanTarget = 0, fanTrace[2] = {}, fanCurrent[2] = {}, fanAlarms = 0;
    int fanDcLink = 0, heatSink = 0, fanInputCurrent = 0, fanInputVoltage = 0;
    int stageTarget = 0, stage = 0;
    struct Engine {
        int target = 0, trace = 0; // a minute
        int water = 0, air = 0;    // degrees C
        int mapVoltage = 0, throttle = 0, stepMotor = 0, actuator = 0, load = 0, ignition = 0, map = 0;

        void Decode(FrameBytes b); // from its first byte on
    } engine;
    int ecuError = 0; // its single bits are known on the outdoor-unit link only
    int counter[11] = {};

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
