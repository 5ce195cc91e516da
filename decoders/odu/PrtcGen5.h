#pragma once

#include "decoders/sections/Crc16Decoder.h"
#include "decoders/sections/FaultDetection.h"
#include "proto/Told.h"

#include <optional>

// What an Aeris 5 outdoor unit reports on top.
struct Gen5Unit : Crc16Unit {
    int inverterTenths[2] = {}; // of the traces; the indoor-unit line lacks them

    Reported<bool> fourWay, fourWay2, exchangerVapour, equalising;
    Reported<bool> receiverIn, receiverOut, vapourInjection;
    Reported<bool> exchangerHigh, exchangerLow, activeOil[2], dryContact[2];

    Reported<int> mainEev, subEev, fourthEev, injectionEev[2]; // pulses

    Reported<int> snow;
    Reported<int> exchanger, exchangerUp, exchangerDown;
    std::optional<bool> hasSecondExchanger; // none: it has not told yet
    Reported<int> secondExchanger[3];
    Reported<int> liquidPipe, dviIn, dviOut, iduPipes;
    std::optional<int> humidity, noise; // the indoor-unit line carries one of them

    void DecodeMainDataPage(FrameBytes frame); // command code 12
    void DecodeSecondExchanger(FrameBytes frame);
    // Indoor-unit line, four pages a unit. True: the first one carries the sub-model too.
    bool DecodeSummaryPage(FrameBytes frame);
    void DecodeStatePage(FrameBytes frame);
    void DecodeSensorPage(FrameBytes frame);
    void DecodeElectricPage(FrameBytes frame);
};

// The outdoor units of Aeris 5 and Kesto: four classes of models that show the same records in tables a little
// different.
class PrtcGen5 final : public Crc16Decoder
{
public:
    // What sets the classes apart.
    struct Class {
        const char* name;      // for messages
        int type;              // 0: the unit tells which Aeris 5 it is
        bool heatRecovery;     // has heat-recovery units
        bool initialMass;      // reports the mass of refrigerant that was there at first
        int testRunCode = 101; // where the automatic test run shows the mass
    };

    explicit PrtcGen5(const Class& model);
    void DecodeCommandPage(FrameBytes frame, int code, int index) override;
    void DecodePage(FrameBytes frame, int page) override;
    void SetIduAttributeData(const CVFrameParser& packet) override;

private:
    Crc16Unit& Unit(int unit) override { return m_unit[unit]; }
    void DecodeModelPage(FrameBytes frame) override;
    void DecodeMainDataPage(FrameBytes frame, int unit) override;

    void FollowVariant();
    void SetMultiLang();
    void SetGraphPreset() const;
    void SetTargetSection() const override;
    void SetOnOffSection(int unit) const override;
    void SetActuatorSection(int unit) const override;
    void SetSensorSection(int unit) const override;
    void SetEmergencySection(int unit) const override;
    void PostCommandPage(FrameBytes frame, int code, int index) override;

    const Class& m_class;
    std::array<Gen5Unit, kMostOdu> m_unit;
    Told<int> m_lineType;
    FaultDetection m_fdd;
    int m_chassis;        // the type that the sub-model tells; it does not tell an Aeris 5 UXC
    unsigned m_shown = 0; // variant that has its labels
};
