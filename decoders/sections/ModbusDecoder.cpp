#include "decoders/sections/ModbusDecoder.h"

#include "proto/SystemState.h"

#include <utility>

namespace
{
constexpr int kData = 3;
constexpr int kErrorRegister = 2;
constexpr int kValueColumn = 2;

void Store(std::array<Reported<int>, ChillerRegisters::kCount>& registers, FrameBytes reply, int block, int secondBlock)
{
    if (block != 1 && block != secondBlock)
        return;
    const int end = block == 1 ? secondBlock : ChillerRegisters::kCount;
    for (int n = block; n < end; ++n)
        registers[std::size_t(n)] = reply.s16be(kData + 2 * (n - block));
}
} // namespace

Cell chiller::Pressure(int hundredthsOfKgf)
{
    return F2(double(float(100.0 * hundredthsOfKgf + 0.5)) / 10000 * 98.0665);
}

Cell chiller::RunTemperature(const ChillerRegisters& r)
{
    return F1((r.holding[2] + r.input[10]) / 10.0);
}

Cell chiller::StopTemperature(const ChillerRegisters& r)
{
    return F1((r.holding[2] - r.input[11]) / 10.0);
}

// ---- Replies

void ModbusDecoder::DecodeModbusReply(FrameBytes reply, int function, int block)
{
    if (function == kReadDiscrete) {
        for (int n = 0; n < ChillerRegisters::kCount; ++n)
            m_registers.discrete[std::size_t(n)] = reply.bit(kData + n / 8, n % 8);
    } else if (function == kReadHolding) {
        Store(m_registers.holding, reply, block, m_class.secondHoldingBlock);
    } else if (function == kReadInputs) {
        Store(m_registers.input, reply, block, m_class.secondInputBlock);
    } else {
        return;
    }
    OnReply(function, block);
    SetMultiLang();
}

bool ModbusDecoder::Knows(std::span<const Reported<int>> registers)
{
    return std::ranges::any_of(registers, [](int value) { return value != 0; });
}

bool ModbusDecoder::HearModel(int modelType)
{
    m_model.Hear(modelType);
    return BecomeType(m_model.Or(modelType));
}

// ---- Items

void ModbusDecoder::SetMultiLang()
{
    const unsigned is = Variant(), was = std::exchange(m_shown, is);
    if (is == was)
        return;
    PostVariantPairLabels(Table{Section::Targets}, m_class.targets, is, was);
    for (int n = 0; n < 2; ++n) {
        PostVariantLabels({Section::OnOff, n + 1}, m_class.onOff[n], is, was);
        PostVariantLabels({Section::Actuators, n + 1}, m_class.actuators[n], is, was);
        PostVariantLabels({Section::Sensors, n + 1}, m_class.sensors[n], is, was);
    }
    PostVariantLabels({Group::Emergency}, m_class.emergency, is, was);
}

void ModbusDecoder::PostRows(Section section, const Rows (&rows)[2]) const
{
    for (int n = 0; n < 2; ++n)
        PostValues({section, n + 1}, rows[n], m_shown, kValueColumn, m_registers);
}

void ModbusDecoder::SetParser(FrameBytes, int function, int)
{
    const bool states = function == kReadCoils || function == kReadDiscrete || function == kAll;
    const bool readings = function == kReadHolding || function == kReadInputs || function == kAll;
    if (g_Setup.bIduLink || !HasOdu(0) || !(states || readings))
        return;
    if (readings) {
        PostPairs({Section::Targets}, m_class.targets, m_shown, std::span(&std::as_const(m_registers), 1), 1);
        PostRows(Section::Sensors, m_class.sensors);
        PostValues({Group::Emergency}, m_class.emergency, m_shown, kValueColumn, m_registers);
    }
    if (function == kReadInputs || function == kAll || m_class.discreteActuators)
        PostRows(Section::Actuators, m_class.actuators);
    if (states) {
        PostRows(Section::OnOff, m_class.onOff);
        SetModelSection();
    }
    SetStatus();
}

void ModbusDecoder::PostModelLines(int mode, const char* name)
{
    const int error = m_registers.input[kErrorRegister];
    g_OduStatus[0].nMode = mode;
    PostModelLine(kModeLine, D(mode));
    PostErrorLine({OduErrorText(error, 1)});
    PostModelLine(kNameLine, {name});
    m_told.Tell("ODU", 1, error);
}
