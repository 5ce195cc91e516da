#include "controllers/families/ModbusController.h"

#include "platform/core/Clock.h"
#include "proto/Decoder.h"
#include "proto/LinkState.h"

#include <algorithm>
#include <utility>

using namespace modbus;
using Found = FrameReader::Found;

namespace
{
constexpr int kFunction = 1, kByteCount = 2;         // places in a reply
constexpr int kExceptionLength = 5, kEchoLength = 8; // bytes
constexpr int kFirstData = 5;                        // rounds until the first complete data set
constexpr int kMostTries = 3;                        // of a read; then the hub asks

// Milliseconds
constexpr int kTimeToReply = 1000, kTimeToEcho = 1500;
constexpr int kRest = 100;
constexpr int kTimeToMove = 2000; // after a coil, until the readings show what it has done

int ReplyLength(const CRxBuffer& ring)
{
    const int function = ring.Peek(kFunction), asked = function & ~kException;
    if (ring.Peek(0) != kSlave || asked < kReadDiscrete || asked > kWriteCoil)
        return 0;
    return function != asked ? kExceptionLength : function == kWriteCoil ? kEchoLength : ring.GetFrameLength();
}

PageId PageOf(const ModbusBlock& block)
{
    return {block.function, block.first};
}

constexpr PageId kReadings = {kReadInputs, 1};
} // namespace

ModbusController::ModbusController(const ModbusClass& of)
    : LinkController({}, {}, {}), m_class(of),
      m_replies({.shortest = kExceptionLength, .length = ReplyLength, .check = CheckCrc16Modbus, .mostSkipped = 0}),
      m_gate([this] { return Pages(); }, [](int) { return kReadings; }, [](PageId) { return kReadings; }),
      m_steps(of.timeToReport)
{
    g_ChillerActuators = {}; // those of the chiller before: not every decoder fills them
}

std::vector<PageId> ModbusController::Pages() const
{
    std::vector<PageId> pages(m_class.blocks.size());
    std::ranges::transform(m_class.blocks, pages.begin(), PageOf);
    return pages;
}

// ---- Sending

void ModbusController::Wait(Waits what, int ms)
{
    m_waits = what;
    m_until = NowMs() + ms;
}

bool ModbusController::Write(const Frame& request)
{
    m_link.Ring().Clear(); // a reply that was cut would swallow the next one
    ++g_UnansweredCount;
    return m_link.Write(request);
}

void ModbusController::Read()
{
    const ModbusBlock& block = m_class.blocks[m_nStep];
    ++m_tries;
    Wait(Waits::Reply, kTimeToReply);
    Write(BuildRequest(block.function, block.first, block.count));
}

bool ModbusController::WriteCoil()
{
    std::optional<CoilWrite> write;
    if (m_class.controlCoil && std::exchange(g_IduCommandRequest, 0))
        write = {0, true};
    else if (m_nStep == 0 && m_fresh >= m_class.blocks.size())
        write = m_steps.BuildCoilWrite();
    if (!write)
        return false;
    m_fresh = 0;
    m_written = BuildCoilRequest(write->coil, write->on);
    Wait(Waits::Echo, kTimeToEcho);
    m_link.Hub().OnCommandWritten(Write(m_written));
    return true;
}

void ModbusController::EndWrite(bool confirmed)
{
    m_steps.OnWritten(confirmed);
    Wait(Waits::Rest, confirmed ? kTimeToMove : kRest);
}

void ModbusController::SendIDUCommands()
{
    g_IduCommandRequest = m_class.controlCoil;
}

// Only sets the polling going: a coil waits for its place in the ring.
void ModbusController::RequestControl()
{
    if (m_waits == Waits::Nothing)
        Read();
}

void ModbusController::AskAfterSilence()
{
    if (m_waits == Waits::Echo)
        EndWrite(false);
    m_fresh = 0;
    Read();
}

void ModbusController::OnTick()
{
    if (m_waits == Waits::Nothing || NowMs() < m_until)
        return;
    if (m_waits == Waits::Echo)
        EndWrite(false);
    else if (m_waits == Waits::Reply && m_tries >= kMostTries)
        m_waits = Waits::Nothing;
    else if (m_waits == Waits::Reply || !WriteCoil())
        Read();
}

// ---- Receiving

void ModbusController::OnCommunication_()
{
    CRxBuffer& ring = m_link.Ring();
    if (ReplyLength(ring) > m_class.longestReply) {
        m_link.OnFault(kBadChecksum);
        ring.Skip(1);
    }
    bool told = false; // of the rubbish before the next good frame
    for (Found found; (found = m_replies.Next(ring)) != Found::Nothing;) {
        if (found == Found::Good)
            Take(m_replies.Taken());
        else if (!std::exchange(told, true))
            m_link.OnFault(found == Found::Spoilt ? kBadLineFrame : kBadReply);
    }
}

// What is not the answer to the open request is no sign of life: values that are not renewed must not pass for live.
void ModbusController::Take(FrameBytes reply)
{
    const ModbusBlock& block = m_class.blocks[m_nStep];
    const bool reads = m_waits == Waits::Reply || m_waits == Waits::Nothing;
    if (reads && reply[kFunction] == block.function && reply[kByteCount] == block.DataBytes()) {
        m_link.OnGoodFrame();
        TakeBlock(reply);
    } else if (m_waits == Waits::Echo && std::ranges::equal(reply.Bytes(), m_written)) {
        m_link.OnGoodFrame();
        EndWrite(true);
    } else {
        m_link.OnFault(kBadReply);
    }
}

void ModbusController::TakeBlock(FrameBytes reply)
{
    const PageId page = PageOf(m_class.blocks[m_nStep]);
    m_nStep = (m_nStep + 1) % m_class.blocks.size();
    m_tries = 0;
    Wait(Waits::Rest, kRest);
    if (!g_bDisplayRunning) {
        m_fresh = 0;
        m_steps.OnReadingsSkipped();
        return;
    }
    m_link.Pages().DecodeModbusReply(reply, page.code, page.index);
    m_gate.Post(m_link.Pages(), reply, page);
    m_fresh = std::min(m_fresh + 1, m_class.blocks.size());
    if (m_nStep == 0 && HasValues())
        m_link.CountCycle(kFirstData);
}
