#pragma once

#include "common/SensorTable.h"
#include "decoders/odu/EmergencyTable.h"
#include "decoders/odu/FaultDetection.h"
#include "decoders/odu/ModelSection.h"
#include "decoders/odu/NoiseBands.h"

// What an outdoor unit of generation 5 reports. Pressures and temperatures are 10-bit sensor codes; the layouts of its
// pages stand in Gen5Odu.cpp.
struct Gen5Unit {
    int mode = 0, number = 0, error = 0;
    int inverterTarget[2] = {}, inverterTrace[2] = {}, inverterTenths[2] = {}; // Hz
    int fanTarget[2] = {}, fanTrace[2] = {};                                   // in steps of 10 a minute
    int superheatTarget = 0, subcoolTarget = 0;                                // 0.1 K

    bool accumulator = false, fourWay = false, fourWay2 = false, exchangerVapour = false, equalising = false;
    bool receiverIn = false, receiverOut = false, vapourInjection = false, oilLevel[2] = {};
    bool exchangerHigh = false, exchangerLow = false, preheat[2] = {}, activeOil[2] = {}, dryContact[2] = {};

    int mainEev = 0, subEev = 0, subcoolEev = 0, fourthEev = 0, injectionEev[2] = {}; // pulses

    int highTarget = 0, high = 0, lowTarget = 0, low = 0;
    int air = 0, suction = 0, discharge[2] = {}, snow = 0;
    int exchanger = 0, exchangerUp = 0, exchangerDown = 0, secondExchanger[3] = {};
    int subcoolIn = 0, subcoolOut = 0, liquidPipe = 0, dviIn = 0, dviOut = 0, iduPipes = 0;
    int humidity = 0, noise = 0;

    Drives drives;
    OduVersion version;
    ErrorMemory told;

    void DecodeMainPage(FrameBytes frame);        // command code 12
    void DecodeSecondExchanger(FrameBytes frame); // the same page of type 71
    // Indoor-unit line, four pages a unit. True: the first one carries the sub-model too.
    bool DecodeSummaryPage(FrameBytes frame);
    void DecodeStatePage(FrameBytes frame);
    void DecodeSensorPage(FrameBytes frame);
    void DecodeElectricPage(FrameBytes frame);
};

// Records and tables of the outdoor units of generation 5. `type` is the model type whose rows are shown.
class Gen5Odu
{
public:
    explicit Gen5Odu(const CRefrigTable& match);

    std::array<Gen5Unit, kMostOdu> m_unit;
    SystemControl m_control;

    void PostLabelsBefore() const;        // section 1 of group 1, which stands before the indoor units
    void PostLabelsAfter(int type) const; // all others
    void PostSecondExchangerLabels() const;
    void PostGraphs(int type) const;

    void SetTargetSection() const;
    // Of one unit, 0 to 3; nothing for a unit that the system has not.
    void SetOnOffSection(int type, int unit) const;
    void SetActuatorSection(int type, int unit) const;
    void SetSensorSection(int type, int unit) const;
    void SetLimitSection(int unit) const;
    void SetEmergencySection(int unit) const;
    // bothErrors: an error that was told the time before last is not told again either.
    void SetModelSection(int unit, const char* model, bool bothErrors);

private:
    const CRefrigTable& m_match;
    CSensorTable m_sensor;
};
