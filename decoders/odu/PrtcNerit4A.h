#pragma once

#include "decoders/sections/Crc16Decoder.h"

// What a water-source unit of the CRC-16 link reports on top.
struct Nerit4AUnit : Crc16Unit {
    Reported<bool> fourWay, fourWay2, hotGas, equalising, vapourInjection;
    Reported<bool> coolingFan, flowSwitch, solenoidDdc, solenoid220;

    Reported<int> mainEev, subEev, injectionEev[2]; // pulses

    Reported<int> waterIn, waterOut, liquidPipe, iduPipes;

    void DecodeMainPage(FrameBytes frame); // command code 12
    // Indoor-unit line
    void DecodeStatePage(FrameBytes frame);
    void DecodeSensorPage(FrameBytes frame);
};

// Water-source outdoor units.
class PrtcNerit4A final : public Crc16Decoder
{
public:
    PrtcNerit4A();
    void DecodePage(FrameBytes frame, int page) override;

private:
    Crc16Unit& Unit(int unit) override { return m_unit[unit]; }
    void DecodeMainDataPage(FrameBytes frame, int unit) override { m_unit[unit].DecodeMainPage(frame); }

    void SetMultiLang() const;
    static void SetGraphPreset();
    void SetTargetSection() const override;
    void SetOnOffSection(int unit) const override;
    void SetActuatorSection(int unit) const override;
    void SetSensorSection(int unit) const override;
    void SetEmergencySection(int unit) const override;

    std::array<Nerit4AUnit, kMostOdu> m_unit;
};
