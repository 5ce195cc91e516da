#pragma once

#include "decoders/sections/Crc16Decoder.h"

// What the outdoor unit of a system boiler reports on top. It has one compressor.
struct BoilerUnit : Crc16Unit {
    Reported<int> inverterTenths;           // of the trace
    Reported<int> dischargeSuperheatTarget; // 0.1 K
    Reported<bool> fourWay, hotGas, baseHeater, sumpHeater;
    Reported<int> mainEev; // pulses
    Reported<int> exchanger;

    void DecodeMainPage(FrameBytes frame); // command code 12
};

// Air-to-water units. They are connected at the outdoor unit only.
class PrtcSystemBoiler final : public Crc16Decoder
{
public:
    PrtcSystemBoiler();
    void DecodePage(FrameBytes, int) override {}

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
    void PostLinePage(int) override {}

    std::array<BoilerUnit, kMostOdu> m_unit;
};
