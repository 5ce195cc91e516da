#pragma once

#include "decoders/sections/CommandCodeDecoder.h"
#include "decoders/sections/Drives.h"
#include "decoders/sections/EmergencyTable.h"
#include "decoders/sections/HeatRecovery.h"
#include "decoders/sections/OduVersion.h"
#include "proto/SystemState.h"

#include <optional>

// A reading of 8 bits as a 10-bit sensor code.
inline int Code8(FrameBytes frame, int place)
{
    return frame[place] * 4;
}

// What every outdoor unit of the CRC-16 link reports. Pressures and temperatures are 10-bit sensor codes.
struct Crc16Unit {
    Reported<int> mode; // 0 off, 1 cooling, 2 heating
    int number = 0;     // the unit's own
    int error = 0;
    Reported<int> inverterTarget[2], inverterTrace[2]; // Hz
    Reported<int> fanTarget[2], fanTrace[2];           // in steps of 10 a minute
    Reported<int> superheatTarget, subcoolTarget;      // 0.1 K
    Reported<bool> accumulator, preheat[2], oilLevel[2];
    Reported<int> subcoolEev; // pulses
    Reported<int> highTarget, high, lowTarget, low;
    Reported<int> air, suction, discharge[2], subcoolIn, subcoolOut;

    Drives drives;
    OduVersion version;
    ErrorMemory told;

    // The bytes of the main page that mean the same in all families.
    void DecodeCommonData(FrameBytes frame);
    // The same of the first two pages on the indoor-unit line. True: the summary tells the model too.
    bool DecodeCommonSummary(FrameBytes frame);
    void DecodeCommonState(FrameBytes frame);
};

// Where a family departs from the Aeris 5.
struct Crc16Habits {
    bool shortVersions = true; // the page of the versions may have its short form
    int hexParts = 3;          // see OduVersion::Main
};

// The systems of up to four like outdoor units on the CRC-16 link: which page belongs to whom, and which tables it
// feeds. A family adds its records, its own pages and its tables.
class Crc16Decoder : public CommandCodeDecoder
{
public:
    void DecodeCommandPage(FrameBytes frame, int code, int index) override;
    void DecodePage(FrameBytes frame, int page) override;

protected:
    // modelType: 0 when the unit tells which one it is.
    Crc16Decoder(int modelType, bool heatRecovery, Crc16Habits habits = {});

    int CurrentType() const { return m_type ? m_type : g_Proto.nModelType; }
    // A unit that has just started tells 0 as its sub-model, and is still what it was. False: it has told.
    bool IsStarting(int subModel);
    void AskAgain(); // such a one; after each round of data

    // ---- What the family adds. Sections are posted only for units that the system has.
    virtual Crc16Unit& Unit(int unit) = 0; // 0 to 3
    virtual void DecodeModelPage(FrameBytes) {}
    virtual void DecodeMainDataPage(FrameBytes frame, int unit) = 0;
    virtual void SetTargetSection() const = 0;
    virtual void SetOnOffSection(int unit) const = 0;
    virtual void SetActuatorSection(int unit) const = 0;
    virtual void SetSensorSection(int unit) const = 0;
    virtual void SetEmergencySection(int unit) const = 0;
    void PostCommandPage(FrameBytes frame, int code, int index) override;
    void PostLinePage(int page) override;

    // ---- What the families post alike
    void PostEmergencyRows(int unit, const Crc16Unit& o, Reported<int> confirmed,
                           EmergencyRows rows = kUsualRows) const;

    std::optional<HeatRecovery> m_hru;
    SystemControl m_control;

private:
    void SetUnitSections(int unit);
    void SetLimitSection(int unit);
    void SetModelSection(); // mode of the master, errors and versions of all
    void SetErrorLine();

    int m_type;
    struct Untold {
        int gap;            // after which it tells 0
        std::int64_t since; // ms
        int rounds = 0;     // of data since
    };
    std::optional<Untold> m_untold;
    Crc16Habits m_habits;
};
