#pragma once

#include "decoders/sections/OduCommon.h"
#include "proto/FrameCodes.h"
#include "proto/Told.h"

// What a chiller has answered, by the numbers that stand in the requests. The rows of its tables read here, so the
// table of a family is also its list of registers.
struct ChillerRegisters {
    static constexpr int kCount = 152;

    std::array<Reported<int>, kCount> input, holding;
    std::array<Reported<bool>, kCount> discrete;
};

// The decoders of the Modbus chillers. A chiller is one outdoor unit.
//
// A reply: 0 slave, 1 function, 2 number of data bytes; from 3 on registers, signed and high byte first, or discrete
// inputs from 0 on, eight a byte with the first in bit 0. Input register 2 is the error.
class ModbusDecoder : public Decoder
{
public:
    void DecodeModbusReply(FrameBytes reply, int function, int block) final;
    void SetParser(FrameBytes, int function, int block = 0) final;
    const CRefrigTable& Refrigerant() const final { return m_none; }

protected:
    using enum modbus::Function;
    using Rows = std::span<const Row<ChillerRegisters>>;

    // Each kind of register comes in two blocks, the first from register 1 on. Where they overlap the second counts.
    struct Class {
        int secondInputBlock, secondHoldingBlock;
        std::span<const Pair<ChillerRegisters>> targets;
        Rows onOff[2], actuators[2], sensors[2], emergency;
        bool discreteActuators = false; // they show discrete inputs too
    };
    explicit ModbusDecoder(const Class& of) : m_class(of) {}

    // ---- What the family adds
    virtual unsigned Variant() const = 0;              // of its tables
    virtual void OnReply(int function, int block) = 0; // it has been stored: the model may have shown itself
    virtual void SetModelSection() = 0;                // by PostModelLines
    virtual void SetStatus() const {}                  // for diagrams and control windows, after each posting

    // All labels, when the variant is another than the last time. What only the other one had is emptied.
    void SetMultiLang();
    void PostModelLines(int mode, const char* name);
    // The registers up to the one that names the model. False: only zeros, it has just started.
    static bool Knows(std::span<const Reported<int>> registers);
    // It has told its model. True: another one than before.
    bool HearModel(int modelType);

    ChillerRegisters m_registers;

private:
    void PostRows(Section section, const Rows (&rows)[2]) const;

    const Class& m_class;
    unsigned m_shown = 0; // variant
    Told<int> m_model;
    ErrorMemory m_told;
    CRefrigTable m_none; // chillers report temperatures and pressures themselves
};

// ---- Values of the rows

namespace chiller
{
Cell Pressure(int hundredthsOfKgf);

// clang-format off
template <int N> Cell Bit(const ChillerRegisters& r)             { return D(r.discrete[N]); }
template <int N> Cell Input(const ChillerRegisters& r)           { return D(r.input[N]); }
template <int N> Cell InputTenths(const ChillerRegisters& r)     { return F1(r.input[N] / 10.0); }
template <int N> Cell InputPressure(const ChillerRegisters& r)   { return Pressure(r.input[N]); }
template <int N> Cell Holding(const ChillerRegisters& r)         { return D(r.holding[N]); }
template <int N> Cell HoldingTenths(const ChillerRegisters& r)   { return F1(r.holding[N] / 10.0); }
template <int N> Cell HoldingPressure(const ChillerRegisters& r) { return Pressure(r.holding[N]); }
// clang-format on

// The water temperatures at which a chiller with compressors starts and stops.
Cell RunTemperature(const ChillerRegisters& r);
Cell StopTemperature(const ChillerRegisters& r);
} // namespace chiller
