#pragma once

#include "decoders/sections/CommandCodeDecoder.h"
#include "decoders/sections/Drives.h"
#include "decoders/sections/EmergencyTable.h"
#include "decoders/sections/OduVersion.h"

// One refrigerant circuit of a QTC chiller. Pressures and temperatures are 10-bit sensor codes. The layouts stand in
// the files of the two families.
struct QtcCircuit {
    Reported<int> inverterTarget; // Hz
    Reported<int> fanTarget;      // in steps of 10 a minute
    Reported<int> highTarget, lowTarget;
    Reported<int> superheatTarget, subcoolTarget; // 0.1 K
    int error = 0;
    ErrorMemory told;

    Reported<bool> hotGas, heater, fourWay, receiverIn, receiverOut;
    Reported<bool> igbtFan;

    Reported<int> shellEev, subcoolEev, injectionEev; // pulses
    Reported<int> high, low, suction, discharge, exchanger, waterIn, waterOut;
    Reported<int> subcoolIn, subcoolOut, air, liquidPipe;

    Drives drives;
    Reported<int> inverterTrace, fanTrace;
    // A circuit has one compressor and one fan on show, but two pages for each: the one that came last counts.
    const InverterDrive& Inverter() const { return drives.inverter[m_inverter]; }
    const FanDrive& Fan() const { return drives.fan[m_fan]; }

    // Parts of the main page, at the places of the first circuit.
    void DecodeTargets(FrameBytes frame);
    void DecodeStates(FrameBytes frame, bool receiver);
    void DecodeReadings(FrameBytes frame);
    void DecodeDrivePage(FrameBytes frame, int subPage);

private:
    int m_inverter = 0, m_fan = 0;
};

// What the circuits of one outdoor unit share.
struct QtcModule {
    Reported<int> mode; // 0 off, 1 cooling, 2 heating
    int number = 0;     // its own
    Reported<bool> pump, loadSwitch, coolingFan;
    Reported<int> loadIn, loadOut; // water, sensor codes
    Reported<int> setPoint;        // degrees C
    Reported<int> mostDrive;
    OduVersion version;

    void DecodeCommonData(FrameBytes frame);
};

// What a row may look at.
struct QtcView {
    const QtcModule& module;
    const QtcCircuit &a, &b; // its first and its second circuit
    const CRefrigTable& match;
    const CSensorTable& sensor;
    int first; // the number of circuit a, from 0

    Cell Pipe(int code) const { return F1(sensor.m_aPipe[code]); }
};

// Cells of the actuator tables. circuit: its place in g_OduForceMarks.
Cell QtcInverter(const QtcCircuit& c, int circuit);
Cell QtcFanTrace(const QtcCircuit& c, int circuit);

// The QTC chillers: which page belongs to whom, and the tables that both families have. A module has a column. Only the
// outdoor-unit link tells about the chiller.
class QtcDecoder : public CommandCodeDecoder
{
public:
    void DecodeCommandPage(FrameBytes frame, int code, int index) final;

protected:
    static constexpr int kMostModules = 2;

    // circuits: of a module. name: for the status panel.
    QtcDecoder(int mostModules, int circuits);

    // ---- What the family adds. Sections are posted only for modules that the system has.
    virtual void DecodeModelPage() {} // it does not tell the types apart: the engineer's choice stands
    virtual void DecodeMainPage(FrameBytes frame, int index) = 0;
    virtual void SetOnOffSection(int module) const = 0;
    virtual void SetActuatorSection(int module) const = 0;
    virtual void SetSensorSection(int module) const = 0;
    virtual void SetErrorLine() = 0;

    int Modules() const { return std::min(OduCount(), m_mostModules); }
    QtcView ViewOf(int module) const
    {
        return {m_module[module], m_circuit[2 * module], m_circuit[2 * module + 1], m_cMatch, m_cSensor, 2 * module};
    }
    void PostFirstLabels() const; // before those of the family
    static void PostLastLabels(); // after them
    // g_OduStatus has a record for each circuit: `circuit` for `first`, the next one for `second`.
    static void SetStatusActuators(int circuit, const QtcCircuit& first, const QtcCircuit& second);

    std::array<QtcCircuit, 2 * kMostModules> m_circuit; // A, B of the first module, C, D of the second
    std::array<QtcModule, kMostModules> m_module;

private:
    bool HasModule(int module) const { return module >= 0 && module < Modules(); }
    void DecodeVersionPage(FrameBytes frame);
    void PostCommandPage(FrameBytes frame, int code, int index) final;
    void PostLinePage(int page) final;
    void PostEverything();
    void SetTargetSection() const;
    void SetModuleSections(int module) const;
    void SetLimitSection(int module) const;
    void SetEmergencySection(int module) const;
    void SetModelSection();

    const int m_mostModules, m_circuits;
    SystemControl m_control;
};
