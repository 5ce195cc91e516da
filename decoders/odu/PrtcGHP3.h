#pragma once

#include "decoders/sections/CommandCodeDecoder.h"
#include "decoders/sections/FaultDetection.h"
#include "decoders/sections/GasEngine.h"
#include "decoders/sections/GhpEmergency.h"
#include "decoders/sections/OduCommon.h"
#include "decoders/sections/OduVersion.h"
#include "proto/Told.h"

// One outdoor unit of a gas heat pump III. Pressures, temperatures and the two currents are 8-bit sensor codes.
struct Ghp3Unit {
    bool mainCame = false; // command code 12

    Reported<int> mode; // 0 off, 1 cooling, 2 heating
    int number = 0;     // of the unit that has the error
    int error = 0;
    ErrorMemory told;
    int variant = 0; // 1: it says that it is the Beta
    OduVersion version;

    Reported<int> highTarget, lowTarget;
    Reported<int> superheatTarget, subcoolTarget, plateSuperheatTarget; // 0.1 K
    Reported<int> stageTarget, stage;

    Reported<bool> starter, driveKey, fuelValve[2], clutch[2], capacityValve[2], oilValve[2];
    Reported<bool> receiverIn, receiverOut, accumulator, fourWay, hotGas;
    Reported<bool> hotWaterPump, waterPump, enginePump, oilLevel, coldDistrict;
    Reported<bool> highPressureSwitch, oilPressureSwitch;

    Reported<int> mainEev, plateEev[2], subcoolEev, plate3Way, engine3Way; // pulses

    Reported<int> high, low, suction, discharge[2], compressorOil[2], separatorOil;
    Reported<int> plateOut, gasOut, subcoolOut, liquidPipe, exhaust, engineRoom, air;
    Reported<bool> hotWaterKit;
    Reported<int> kitWaterIn, kitWaterOut, kitIn, kitOut;
    Reported<int> waterCurrent, waterCurrentState, starterCurrent;
    Reported<int> currentRange;

    struct {
        Reported<int> speedTarget, speed;
        Reported<int> water, air; // degrees C
        Reported<int> driveMap, throttle, ignition;
        int error = 0;
        Reported<int> mixer, mixer2; // step motor; the Beta: two duties, 65536 is 100 %
        Reported<int> fuelTarget, fuel;
        Reported<bool> torqueLimit;
    } engine;

    struct {
        Reported<int> target, trace[2]; // in steps of 10 a minute
        int alarms = 0;                 // bit 0 fan 1, bit 1 fan 2
        Reported<int> dcLink, inputVoltage, inputCurrent, upCurrent[2], heatSink;
        Limits limits;
        Reported<int> version;
    } fan;

    EngineCounters counters;
    EngineControlUnit ecu;

    void DecodeVersions(FrameBytes block);
    void DecodeMainPage(FrameBytes frame);
    void DecodeFanPage(FrameBytes frame);
    void DecodeLinePage(FrameBytes frame, int kind); // 0 to 5

private:
    void DecodeState(FrameBytes state);
    void DecodeSwitches(FrameBytes switches);
    void DecodeValves(FrameBytes valves);
    void DecodeTemperatures(FrameBytes temperatures);
    void DecodeEngine(FrameBytes values);
    void DecodeSummaryPage(FrameBytes frame);
    void DecodeCurrentPage(FrameBytes frame);
};

// Gas heat pumps III: the plain one, the Beta and the one with a hot-water kit.
class PrtcGHP3 final : public CommandCodeDecoder
{
public:
    PrtcGHP3();
    void DecodeCommandPage(FrameBytes frame, int code, int index) override;
    void DecodePage(FrameBytes frame, int page) override;

private:
    static constexpr int kMostUnits = 3, kLinePages = 6; // a unit

    void DecodeVersionPage(FrameBytes frame);
    void DecodeUnitPage(FrameBytes frame, int code, int unit);
    void FollowMarks();

    void SetMultiLang();
    static void SetGraphPreset();
    void PostCommandPage(FrameBytes frame, int code, int index) override;
    void PostLinePage(int page) override;
    void SetTargetSection() const;
    void SetOnOffSection(int unit) const;
    void SetActuatorSection(int unit) const;
    void SetSensorSection(int unit) const;
    void SetLimitSection(int unit) const;
    void SetEmergencySection(int unit) const;
    void SetUnitSections(int unit) const; // these five
    void SetModelSection();
    void SetErrorLine();

    std::array<Ghp3Unit, kMostOdu> m_unit;
    GhpEmergency m_emergency;
    FaultDetection m_fdd;
    Told<bool> m_beta, m_hotWater; // marks of the master
    unsigned m_shown = 0;          // variant that has its labels
};
