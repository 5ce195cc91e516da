#pragma once

#include "controllers/families/CoilSteps.h"
#include "controllers/families/Requests.h"
#include "controllers/link/FrameReader.h"
#include "controllers/link/LinkController.h"
#include "controllers/link/PageGate.h"

// One read. A reply does not tell where it begins, so no two blocks of a class may have the same function and size.
struct ModbusBlock {
    modbus::Function function;
    int first, count;

    int DataBytes() const { return function == modbus::kReadDiscrete ? (count + 7) / 8 : 2 * count; }
};

// What sets one class of Modbus chillers apart.
struct ModbusClass {
    std::array<ModbusBlock, 5> blocks;
    int longestReply = 250;   // bytes
    bool controlCoil = false; // it takes coil 0 where others take the commands for their indoor units
    int timeToReport = 0;     // ms, for the new mode of an actuator; 0: it reports none
};

// The conversation with a chiller as Modbus RTU master, at 19200 baud; FrameCodes.h has its frames.
// The blocks are read in a ring, one request at a time. Between two rounds a coil may be written.
class ModbusController : public LinkController
{
public:
    explicit ModbusController(const ModbusClass& of);

    void OnCommunication_() override;
    bool HasValues() const override { return m_gate.IsOpen(); }
    void RequestControl() override;
    void OnTick() override;
    void SendIDUCommands() override;

    CoilSteps& Steps() { return m_steps; }

private:
    enum class Waits { Nothing, Reply, Echo, Rest };

    void AskPage(int) override { AskAfterSilence(); }
    int DataPage() const override { return 0; }
    void AskAfterSilence() override;

    void Wait(Waits what, int ms);
    bool Write(const Frame& request);
    void Read();
    bool WriteCoil(); // false: none is due
    void EndWrite(bool confirmed);
    void Take(FrameBytes reply);
    void TakeBlock(FrameBytes reply);
    std::vector<PageId> Pages() const;

    const ModbusClass& m_class;
    FrameReader m_replies;
    PageGate m_gate;
    CoilSteps m_steps;

    Waits m_waits = Waits::Nothing;
    std::int64_t m_until = 0;
    std::size_t m_nStep = 0; // the block that is asked for, or next
    int m_tries = 0;         // of that block
    std::size_t m_fresh = 0; // blocks decoded in a row since the last write
    Frame m_written;         // the coil write, which is also its echo
};
