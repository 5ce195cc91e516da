#pragma once

#include "decoders/sections/CheckPoints.h"
#include "decoders/sections/Crc16Decoder.h"

// What an outdoor unit for air conditioning and refrigeration reports on top.
struct JorinUnit : Crc16Unit {
    bool reported = false; // its main page has come
    Reported<bool> twoStage, midValve;

    // Valves, pulses
    Reported<int> upperBypassEev, lowerBypassEev, intercoolerEev, hotGasEev;
    Reported<int> oilEev; // oil equalising; Vanta Jorin R: upper liquid injection

    Reported<int> midTarget, mid;
    Reported<int> intercoolerIn, intercoolerOut;

    void DecodeMainDataPage(FrameBytes frame);
};

// What the system tells once for all outdoor units.
struct JorinControl {
    Reported<int> step[8];
    Reported<int> oilFlag, menuState, menuCategory;
    Reported<int> protections; // bits
    Reported<int> confirmed;   // the unit has taken a control frame

    void DecodeStepControlPage(FrameBytes frame);
    void DecodeEmergencyPage(FrameBytes frame);
};

// Combination units for air conditioning and refrigeration: the plain one with a freezer, the R with a cooler. Only the
// outdoor-unit link tells about the outdoor units; the indoor-unit line carries the indoor units.
class PrtcVantaJorin final : public Crc16Decoder
{
public:
    PrtcVantaJorin();
    void DecodeCommandPage(FrameBytes frame, int code, int index) override;

private:
    Crc16Unit& Unit(int unit) override { return m_unit[unit]; }
    void DecodeModelPage(FrameBytes frame) override;
    void DecodeMainDataPage(FrameBytes frame, int unit) override { m_unit[unit].DecodeMainDataPage(frame); }

    void SetMultiLang();
    void SetGraphPreset() const;
    void SetTargetSection() const override;
    void SetOnOffSection(int unit) const override;
    void SetActuatorSection(int unit) const override;
    void SetSensorSection(int unit) const override;
    void SetEmergencySection(int unit) const override;

    int Judge(int unit, CheckPoint point, float value) const; // the colour of the value

    std::array<JorinUnit, kMostOdu> m_unit;
    unsigned m_shown = 0;      // variant that has its labels
    JorinControl m_ownControl; // in place of m_control: the two pages have another layout
};
