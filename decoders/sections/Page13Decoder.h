#pragma once

#include "decoders/idu/Page13Idus.h"
#include "decoders/sections/UnitView.h"

// What every outdoor unit of the 13-byte link reports. Pressures and temperatures are 8-bit sensor codes.
struct Page13Unit {
    Reported<int> mode; // 0 off, 1 cooling, 2 heating
    int number = 0;     // the unit's own
    int error = 0;
    Reported<int> inverterTarget, inverterTrace;  // Hz
    Reported<int> superheatTarget, subcoolTarget; // 0.1 K
    Reported<int> highTarget, high, lowTarget, low;
    Reported<int> air, suction, discharge, exchanger, liquidPipe, subcoolOut, iduPipes;
    Reported<int> inputCurrent, upCurrent; // 0.2 A
    Reported<int> inputVoltage, inputFrequency, dcLink;
    std::string version;  // of the main software
    Reported<int> option; // stands where the newer families have the version of their EEPROM
    ErrorMemory told;
};

// The decoders of the 13-byte link. A reply has its page number in byte 0 and 15 bytes of data; on the indoor-unit line
// the same data stand one byte later. The layouts of the families count places as the reply does, 1 to 15.
class Page13Decoder : public Decoder
{
public:
    void DecodePage(FrameBytes frame, int page) override;
    void SetParser(FrameBytes frame, int page, int index = 0) override;
    const CRefrigTable& Refrigerant() const final { return m_cMatch; }

protected:
    struct Class {
        const char* name;
        int unitPages; // of one outdoor unit
        Page13Idus::Kind idus;
        void (CSensorTable::*sensors)();
        int errorColour = kAlert;
        bool remembersTwoErrors = true;
    };
    explicit Page13Decoder(const Class& of);

    // ---- What the family adds. Sections are posted only for units that the system has.
    virtual Page13Unit& Unit(int unit) = 0; // 0 to 3
    virtual void DecodeUnitPage(FrameBytes data, int unit, int kind) = 0;
    virtual void SetTargetSection() const = 0;
    virtual void SetUnitSections(int unit) const = 0;
    virtual const char* ModelText() const = 0;

    CRefrigTable m_cMatch;
    CSensorTable m_cSensor;

private:
    void PostUnit(int unit);
    void SetModelSection();
    void SetErrorLine();

    Class m_class;
    Page13Idus m_idus;
};

// The families with four pages a unit and an air-cooled heat exchanger begin their first and third page alike.
//
// First page
//    1      0-1 mode, 2-4 number of the unit, 5 compressor limited, 6 PFC limited, 7 fan limited
//    2, 3   inverter target, trace
//    4-7    fan 1 target, trace; fan 2 target, trace; in steps of 10 a minute
//    8, 9   high pressure target, low pressure target
//   10      error
//   11, 12  superheat target, subcooling target
//   13      option
//   14, 15  second and first number of the version
//
// Second page
//    1      0 constant-speed compressor 2, 1 compressor 1; heaters: 2 inverter, 3 compressor 1, 4 compressor 2;
//           5 accumulator (0 is on), 6 hot gas, 7 4-way valve
//    2-4    valves: main, subcooling (8 pulses), sub
//    5-7    outdoor air, high pressure, low pressure
//    9      suction
//   10-12   discharge: inverter, constant-speed compressor 1, 2
//   13      heat exchanger
//
// Third page
//    1, 2   liquid pipe, power module
//    3      0-1 power relay, 2-3 PFC: on when both bits are set; alarms: 4 fan 1, 5 fan 2
//    4-6    inverter input current, voltage, frequency
//    7, 8   current of the constant-speed compressors 1, 2
//   10-12   UP current of the inverter (0.2 A), of fan 1 and 2 (0.1 A)
//   15      DC link, 5 V
//
// Fourth page
//    9      heat sink of the fan
//   14      third number of the version
struct FourPageUnit : Page13Unit {
    Reported<bool> compressorLimited, pfcLimited, fanLimited, powerRelay, pfc;
    Reported<bool> constantSpeed[2], heater[2], inverterHeater;
    Reported<bool> accumulator, hotGas, fourWay;
    Reported<int> fanTarget[2], fanTrace[2], fanCurrent[2];
    int fanAlarm[2] = {};
    Reported<int> mainEev, subEev, subcoolEev;
    Reported<int> constantDischarge[2], constantCurrent[2], ipm, heatSink;
    int versionPart[3] = {};

    FourPageUnit() { version = "0.0.0"; }
    void DecodeCommonData(FrameBytes data, int kind);
    Cell Inverter() const;
    Cell Fan(int n, int speed) const { return D(speed * 10, ActuatorColour(fanAlarm[n], 0)); }
    Cell Overload() const { return D(compressorLimited || fanLimited ? 2 : 0); }
};
