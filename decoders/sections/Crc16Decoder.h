#pragma once

#include "common/RefrigTable.h"
#include "common/SensorTable.h"
#include "decoders/idu/PrtcIdu5.h"
#include "decoders/sections/Drives.h"
#include "decoders/sections/HeatRecovery.h"
#include "decoders/sections/NoiseBands.h"
#include "proto/Decoder.h"
#include "proto/SystemState.h"

#include <optional>

// Software of one outdoor unit. The layout stands in Crc16Decoder.cpp.
struct OduVersion {
    int main[3] = {}, eeprom[3] = {}, extension = 0;

    void Decode(FrameBytes frame, int unit);
    std::string Eeprom() const;
};

// What every outdoor unit of the CRC-16 link reports. Pressures and temperatures are 10-bit sensor codes.
struct Crc16Unit {
    int mode = 0;   // 0 off, 1 cooling, 2 heating
    int number = 0; // the unit's own
    int error = 0;
    int inverterTarget[2] = {}, inverterTrace[2] = {}; // Hz
    int fanTarget[2] = {}, fanTrace[2] = {};           // in steps of 10 a minute
    int superheatTarget = 0, subcoolTarget = 0;        // 0.1 K
    bool accumulator = false, preheat[2] = {}, oilLevel[2] = {};
    int subcoolEev = 0; // pulses
    int highTarget = 0, high = 0, lowTarget = 0, low = 0;
    int air = 0, suction = 0, discharge[2] = {}, subcoolIn = 0, subcoolOut = 0;

    Drives drives;
    OduVersion version;
    ErrorMemory told;

    // The bytes of the main page that mean the same in all families.
    void DecodeCommonData(FrameBytes frame);
};

// The decoders of the CRC-16 link: which page belongs to whom, and which tables it feeds. A family adds its records,
// its own pages and its tables.
class Crc16Decoder : public Decoder
{
public:
    void DecodeCommandPage(FrameBytes frame, int code, int index) override;
    void DecodePage(FrameBytes frame, int page) override; // indoor-unit line
    void SetParser(FrameBytes frame, int code, int index = 0) final;
    const CRefrigTable& Refrigerant() const final { return m_cMatch; }

protected:
    // Byte 2 of a frame of the outdoor-unit link, and where the layout of its page stands.
    enum Command {
        kModel = 10,          // the file of the family
        kVersions = 11,       // Crc16Decoder.cpp
        kMain = 12,           // the file of the family
        kDrives = 13,         // Drives.cpp
        kStepControl = 14,    // EmergencyTable.cpp; PrtcVantaJorin.cpp
        kEmergency = 15,      // the same
        kNoise = 31,          // NoiseBands.h
        kFdd = 32,            // FaultDetection.cpp
        kOperatingTimes = 36, // UnitInfo.h
        kProductTexts = 37,   // UnitInfo.h
        kInitialMass = 38,    // FaultDetection.cpp
        kIdu = 41,            // PrtcIdu5.cpp
        kHru = 42,            // HeatRecovery.cpp
        kIduCounts = 43,      // one byte an indoor unit from byte 4 on: how often it has answered
    };
    // Pages of the indoor-unit line: four for each outdoor unit, then 64 + n for heat-recovery unit n and 120 + n for
    // indoor unit n.
    static constexpr int kOduPageEnd = 16, kModelPageEnd = 21, kHruPage = 64, kHruPageEnd = 81, kIduPage = 120,
                         kPageEnd = 201;

    // modelType: 0 when the unit tells which one it is.
    Crc16Decoder(int modelType, bool heatRecovery);

    int Type() const { return m_type ? m_type : g_Proto.nModelType; }

    // ---- What the family adds. Sections are posted only for units that the system has.
    virtual Crc16Unit& Unit(int unit) = 0; // 0 to 3
    virtual void SetTargetSection() const = 0;
    virtual void SetOnOffSection(int unit) const = 0;
    virtual void SetActuatorSection(int unit) const = 0;
    virtual void SetSensorSection(int unit) const = 0;
    virtual void SetEmergencySection(int unit) const = 0;
    virtual void PostCommandPage(FrameBytes frame, int code, int index);

    // ---- What the families post alike
    OduTargets TargetsOf(const Crc16Unit& o) const;
    void PostEmergencyRows(int unit, const Crc16Unit& o, int confirmed) const; // 1 to 15

    PrtcIdu5 m_idu;
    std::optional<HeatRecovery> m_hru;
    CRefrigTable m_cMatch;
    CSensorTable m_cSensor;

private:
    void PostLinePage(int page);
    void SetUnitSections(int unit);
    void SetLimitSection(int unit);
    void SetModelSection(int unit); // mode of the unit, errors and versions of all
    void SetErrorLine();

    int m_type;
    NoiseBands m_noise;
};
