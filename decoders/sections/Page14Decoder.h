#pragma once

#include "decoders/idu/Page14Idus.h"
#include "decoders/sections/UnitView.h"

// The software of one outdoor unit. The system page has six bytes a unit from byte 4 on:
//    1, 2   main software
//    3-5    EEPROM
// and in byte 28 the number of indoor units. The units that have a third number for their main software have it in
// bytes 22 to 24.
struct Page14Version {
    int main[3] = {}, eeprom[3] = {};

    void Decode(FrameBytes systemPage, int unit);
    std::string TwoNumbers() const;
    std::string ThreeNumbers() const; // a first number from 100 on is hexadecimal
    std::string Eeprom() const;
};
constexpr int kIduCountPlace = 28;

// What every outdoor unit of the 14-byte link reports. Pressures and temperatures are 8-bit sensor codes.
struct Page14Unit {
    Reported<int> mode; // 0 off, 1 cooling, 2 heating
    int number = 0;     // the unit's own
    int error = 0;
    Reported<int> superheatTarget, subcoolTarget; // 0.1 K
    Reported<int> highTarget, high, lowTarget, low;
    Reported<int> air, suction, liquidPipe, subcoolOut, iduPipes;
    Limits limits;
    Page14Version version;
    ErrorMemory told;

    void DecodeMode(int byte); // 0-1 mode, 2-4 number of the unit
};

// A unit with one inverter compressor. Its page of the outdoor-unit link, with the family's own bytes between:
//    3      0-1 mode, 2-4 number of the unit
//    4, 5   inverter target, trace; Hz
//   11, 12  high pressure target, low pressure target
//   13      error
//   14, 15  superheat target, subcooling target
//   17      2 heater of the compressor, 7 4-way valve
//   20      main valve, 8 pulses
//   26-30   outdoor air, high pressure, low pressure, suction, discharge
//   41      0 power relay, 2 PFC, 6 inverter alarm
//   42      limits: 0 overload, 2 temperature
//   43, 44  input current (0.2 A), input voltage (5 V)
//   47      input frequency
//   51      UP current, 0.2 A
//   59      DC link, 5 V
//   61      power module, degrees C, signed
//   64      limits: 0 input current, 2 input voltage
//
// The indoor-unit line has the same in four pages; after the dash the places that they have above.
//   first    2-4 - 3-5;  10, 11 - 11, 12;  13-15 main software
//   second   2 - 17;  5-7 - 13-15;  8 - 20;  10 subcooling valve;  15 - 59
//   third    2-6 - 26-30;  9 heat exchanger;  13 subcooling pipe out;  14 liquid pipe;  17 pipes of the indoor units
//   fourth   2-5 - 41-44;  8 - 47;  10 - 51;  14 - 61;  17 - 64
struct OneInverterUnit : Page14Unit {
    Reported<int> inverterTarget, inverterTrace;
    Reported<bool> heater, fourWay, hotGas, powerRelay, pfc;
    bool inverterAlarm = false;
    Reported<int> mainEev, subcoolEev; // pulses
    Reported<int> discharge, exchanger;
    Reported<int> inputCurrent, inputVoltage, inputFrequency, upCurrent, dcLink, ipm;

    void DecodeCommonData(FrameBytes frame);
    void DecodeCommonLineData(FrameBytes frame, int kind);
    Cell Inverter(int hertz) const { return D(hertz, ActuatorColour(inverterAlarm, 0)); }

private:
    // Each from the first of its bytes on.
    void DecodeSensors(FrameBytes b);
    void DecodeDrive(FrameBytes b);
};

// The decoders of the 14-byte link: which page belongs to whom, and which tables it feeds.
class Page14Decoder : public Decoder
{
public:
    void DecodeOduPage(FrameBytes frame, int page) override;
    void DecodePage(FrameBytes frame, int page) override; // indoor-unit line
    void SetParser(FrameBytes frame, int page, int index = 0) override;
    const CRefrigTable& Refrigerant() const final { return m_cMatch; }

protected:
    struct Class {
        const char* name;
        void (CSensorTable::*sensors)();
        int linePages = 4; // of one outdoor unit on the indoor-unit line; 0: that line brings nothing
        int lineUnits = kMostOdu;
        bool newerIdus = false;
    };
    explicit Page14Decoder(const Class& of);

    // ---- What the family adds. Sections are posted only for units that the system has.
    virtual Page14Unit& Unit(int unit) = 0; // 0 to 3
    virtual void DecodeUnitPage(FrameBytes frame, int unit) = 0;
    virtual void DecodeLinePage(FrameBytes, int /*unit*/, int /*kind*/) {}
    virtual void SetTargetSection() const = 0;
    virtual void SetUnitSections(int unit) const = 0;
    virtual Cell ModelText() const = 0;
    virtual std::string MainVersion(int unit) { return Unit(unit).version.TwoNumbers(); }
    virtual std::string EepromVersion(int unit) { return Unit(unit).version.Eeprom(); }

    // The rows that the miscellaneous page fills, in the emergency table from this row on. Posts their labels.
    void SetMiscRows(int firstRow, std::span<const Row<FrameBytes>> rows);

    CRefrigTable m_cMatch;
    CSensorTable m_cSensor;

private:
    int LinePageEnd() const { return m_class.linePages * m_class.lineUnits; }
    void PostUnitPage(int unit);
    void PostUnit(int unit);
    void SetMiscSection() const;
    void SetModelSection();
    void SetErrorLine();

    Class m_class;
    Page14Idus m_idus;
    std::optional<std::array<std::uint8_t, 32>> m_misc; // the page as it came
    Table m_miscTable{Group::Emergency};
    std::span<const Row<FrameBytes>> m_miscRows;
};

// ---- Values of the miscellaneous page

template <int Place>
Cell MiscByte(const FrameBytes& b)
{
    return D(b[Place]);
}

template <int Place>
Cell MiscSigned(const FrameBytes& b)
{
    return D(b.s8(Place));
}

template <int Place, int N>
Cell MiscBit(const FrameBytes& b)
{
    return D(b.bit(Place, N));
}

// ---- Targets that some families show for each unit, in place of the cells of OduCommon.h

constexpr unsigned kPressureTargetCells = kHighTargetCell | kLowTargetCell;
// cells: of kPressureTargetCells and kSubcoolTargetCell. The labels stay those of PostTargetLabels.
void PostEachTarget(std::span<const OduTargets> units, unsigned cells);
