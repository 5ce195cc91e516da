#pragma once

#include "common/SensorTable.h"
#include "decoders/idu/PrtcIdu5.h"
#include "decoders/odu/CheckPoints.h"
#include "decoders/odu/EmergencyTable.h"
#include "decoders/odu/ModelSection.h"
#include "decoders/odu/NoiseBands.h"
#include "proto/Decoder.h"

// What an outdoor unit for air conditioning and refrigeration reports. Pressures and temperatures are 10-bit sensor
// codes; the layouts stand in PrtcVantaJorin.cpp.
struct JorinUnit {
    bool reported = false; // its main page has come
    int mode = 0, number = 0, error = 0;
    int inverterTarget[2] = {}, inverterTrace[2] = {}; // Hz
    int fanTarget[2] = {}, fanTrace[2] = {};           // in steps of 10 a minute
    int superheatTarget = 0, subcoolTarget = 0;        // 0.1 K

    bool twoStage = false, preheat[2] = {}, accumulator = false, midValve = false, oilLevel[2] = {};

    // Valves, pulses
    int upperBypassEev = 0, lowerBypassEev = 0, subcoolEev = 0, intercoolerEev = 0, hotGasEev = 0;
    int oilEev = 0; // oil equalising; type 60: upper liquid injection

    int highTarget = 0, high = 0, lowTarget = 0, low = 0, midTarget = 0, mid = 0;
    int air = 0, suction = 0, discharge[2] = {};
    int intercoolerIn = 0, intercoolerOut = 0, subcoolIn = 0, subcoolOut = 0;

    Drives drives;
    OduVersion version;
    ErrorMemory told;

    void DecodeMainDataPage(FrameBytes frame);
};

// What the system tells once for all outdoor units.
struct JorinControl {
    int step[8] = {};
    int oilFlag = 0, menuState = 0, menuCategory = 0;
    int protections = 0; // bits
    int confirmed = 0;   // the unit has taken a control frame

    void DecodeStepControlPage(FrameBytes frame);
    void DecodeEmergencyPage(FrameBytes frame);
};

// Combination units for air conditioning and refrigeration: type 59 with a freezer, type 60 with a cooler. Only the
// outdoor-unit link tells about the outdoor units; the indoor-unit line carries the indoor units.
class PrtcVantaJorin final : public Decoder
{
public:
    PrtcVantaJorin();
    void DecodeCommandPage(FrameBytes frame, int code, int index) override;
    void DecodePage(FrameBytes frame, int page) override; // indoor-unit line
    void SetParser(FrameBytes frame, int code, int index = 0) override;
    const CRefrigTable& Refrigerant() const override { return m_cMatch; }

private:
    void DecodeModelPage(FrameBytes frame);
    void SetMultiLang() const;
    void SetGraphPreset() const;

    void PostLinePage(int page);
    void PostCommandPage(FrameBytes frame, int code, int index);
    void SetTargetSection() const;
    // Of one unit, 0 to 3; nothing for a unit that the system has not.
    void SetUnitSections(int unit) const; // the four that follow
    void SetOnOffSection(int unit) const;
    void SetActuatorSection(int unit) const;
    void SetSensorSection(int unit) const;
    void SetEmergencySection(int unit) const;
    void SetLimitSection(int unit) const;
    void SetModelSection(int unit);

    int Judge(int unit, CheckPoint point, float value) const; // the colour of the value

    PrtcIdu5 m_idu;
    CRefrigTable m_cMatch;
    CSensorTable m_cSensor;
    std::array<JorinUnit, kMostOdu> m_unit;
    JorinControl m_control;
    NoiseBands m_noise;
};
