#pragma once

#include "decoders/sections/QtcDecoder.h"

// What the compact chiller reports on top of its circuit.
struct QtcPixoParts {
    Reported<bool> accumulator, exchangerVapour, oilLevel;
    Reported<int> secondShellEev, plateEev; // pulses
    Reported<int> rightExchanger;           // sensor code

    void Decode(FrameBytes frame);
};

// The compact chiller: one module with one circuit. Its second fan reports as the fan of a second circuit.
class PrtcQTCPixo final : public QtcDecoder
{
public:
    PrtcQTCPixo();

private:
    void DecodeModelPage() override;
    void DecodeMainPage(FrameBytes frame, int index) override;

    void SetMultiLang() const;
    static void SetGraphPreset();
    void SetOnOffSection(int module) const override;
    void SetActuatorSection(int module) const override;
    void SetSensorSection(int module) const override;
    void SetErrorLine() override;

    QtcPixoParts m_parts;
};
