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

    int mode = 0;   // 0 off, 1 cooling, 2 heating
    int number = 0; // of the unit that has the error
    int error = 0;
    ErrorMemory told;
    int variant = 0; // 1: it says that it is the Beta
    OduVersion version;

    int highTarget = 0, lowTarget = 0;
    int superheatTarget = 0, subcoolTarget = 0, plateSuperheatTarget = 0; // 0.1 K
    int stageTarget = 0, stage = 0;

    bool starter = false, driveKey = false, fuelValve[2] = {}, clutch[2] = {}, capacityValve[2] = {}, oilValve[2] = {};
    bool receiverIn = false, receiverOut = false, accumulator = false, fourWay = false, hotGas = false;
    bool hotWaterPump = false, waterPump = false, enginePump = false, oilLevel = false, coldDistrict = false;
    bool highPressureSwitch = false, oilPressureSwitch = false;

    int mainEev = 0, plateEev[2] = {}, subcoolEev = 0, plate3Way = 0, engine3Way = 0; // pulses

    int high = 0, low = 0, suction = 0, discharge[2] = {}, compressorOil[2] = {}, separatorOil = 0;
    int plateOut = 0, gasOut = 0, subcoolOut = 0, liquidPipe = 0, exhaust = 0, engineRoom = 0, air = 0;
    bool hotWaterKit = false;
    int kitWaterIn = 0, kitWaterOut = 0, kitIn = 0, kitOut = 0;
    int waterCurrent = 0, waterCurrentState = 0, starterCurrent = 0, currentRange = 0;

    struct {
        int speedTarget = 0, speed = 0;
        int water = 0, air = 0; // degrees C
        int driveMap = 0, throttle = 0, ignition = 0, error = 0;
        int mixer = 0, mixer2 = 0; // step motor; the Beta: two duties, 65536 is 100 %
        int fuelTarget = 0, fuel = 0;
        bool torqueLimit = false;
    } engine;

    struct {
        int target = 0, trace[2] = {}; // in steps of 10 a minute
        int alarms = 0;                // bit 0 fan 1, bit 1 fan 2
        int dcLink = 0, inputVoltage = 0, inputCurrent = 0, upCurrent[2] = {}, heatSink = 0;
        Limits limits;
        int version = 0;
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
    enum OwnCommand {
        kFans = 13,
        kSerialNumbers = 64, // UnitInfo.h
        kCounters = 65,      // GasEngine.cpp
        kFirstEcu = 66,      // the same, one code for each page of the control unit
        kLastEcu = 70,       // brings nothing
    };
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
    void SetModelSection(int unit);
    void SetErrorLine();

    std::array<Ghp3Unit, kMostOdu> m_unit;
    GhpEmergency m_emergency;
    FaultDetection m_fdd;
    Told<bool> m_beta, m_hotWater; // marks of the master
    unsigned m_shown = 0;          // variant that has its labels
};
