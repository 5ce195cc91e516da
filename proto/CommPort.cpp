#include "proto/CommPort.h"

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/FrameCodes.h"
#include "proto/ItemPosting.h"
#include "proto/Model.h"

#include <algorithm>
#include <array>
#include <utility>

void TellMonitor(Passed way, std::span<const std::uint8_t> frame)
{
    constexpr std::size_t kMostShown = 256; // no frame is longer, but a flood of rubbish may be
    std::string text;
    for (const std::uint8_t byte : frame.first(std::min(frame.size(), kMostShown)))
        text += Format("%x ", byte);
    if (frame.size() > kMostShown)
        text += "... ";
    g_ItemQueue.Post({17, 1, 1, int(way), kLiteral, 0, 0}, text + Format(" :[%d] ", int(frame.size())));
}

namespace
{
constexpr int kEchoTimer = 1;
constexpr int kHandOver = 300; // ms that an adapter may keep what it has

// A Modbus unit confirms a coil with a copy of the request.
bool IsAnsweredAlike(std::span<const std::uint8_t> frame)
{
    return CurrentModel().protocol.framing == Framing::Modbus && frame.size() > 1 && frame[1] == modbus::kWriteCoil;
}
} // namespace

bool CCommPort::Open(Receiver* owner, const std::string& port, int baud, bool quiet, int tries)
{
    if (m_open)
        return false;
    m_ring.ForgetEchoes();
    m_ring.Clear();
    m_owner = owner ? owner->Ref() : ReceiverRef();
    m_name = port;
    m_baud = baud;
    if (m_line.write) {
        m_open = !m_line.open || m_line.open(port, baud);
    } else {
        for (int n = 0; n < tries && !m_open; ++n) {
            if (n > 0)
                Pause(50);
            m_open = m_port.Open(port, baud);
        }
    }
    if (!m_open) {
        if (!quiet)
            TellNotOpen();
        return false;
    }
    m_lost = false;
    m_told.clear();
    if (!m_line.write) {
        Pause(10);
        m_watch = std::jthread([this](std::stop_token stop) { Watch(stop, m_owner); });
    }
    return true;
}

void CCommPort::TellNotOpen()
{
    const auto& [words, noRight, inUse] = m_port.LastRefusal();
    const char* const advice = noRight ? "TXT_PORT_NO_RIGHT" : inUse ? "TXT_PORT_IN_USE" : "TXT_ERROR_SETUP_PORT";
    const std::string text = Format("Fail Port Open (%s)%s%s\n%s", m_name.c_str(), words.empty() ? "" : "\n",
                                    words.c_str(), GetText(advice).c_str());
    if (std::exchange(m_told, text) != text)
        MessageBoxF("%s", text.c_str());
}

LinkStatus CCommPort::WhySilent() const
{
    const SerialPort::Refusal& refusal = m_port.LastRefusal();
    return m_open && !m_lost ? kNoAnswer : refusal.inUse ? kPortInUse : refusal.noRight ? kPortRefused : kNoPort;
}

void CCommPort::Close()
{
    m_open = false;
    KillTimer(kEchoTimer);
    m_watch.request_stop();
    m_port.Interrupt();
    if (m_watch.joinable())
        m_watch.join();
    m_port.Close();
}

void CCommPort::Watch(std::stop_token stop, ReceiverRef owner)
{
    std::array<std::uint8_t, CRxBuffer::kSize> batch;
    while (!stop.stop_requested()) {
        if (g_bRebuilding) { // the pages are being built anew; the bytes wait in the line
            Pause(2);
            continue;
        }
        const int count = m_port.Read(batch, 1000);
        if (count < 0) {
            m_lost = true;
            owner.Post(kReceivedMessage);
            return;
        }
        if (count == 0)
            continue;
        m_ring.Append(std::span(batch).first(std::size_t(count)));
        if (m_ring.GetCount() > 0) // else it was an echo
            owner.Post(kReceivedMessage);
        // What follows at once comes with the next batch.
        Pause(2);
    }
}

void CCommPort::Arrive(std::span<const std::uint8_t> bytes)
{
    if (!m_open)
        return;
    m_ring.Append(bytes);
    if (m_ring.GetCount() > 0)
        m_owner.Post(kReceivedMessage);
}

void CCommPort::Lose()
{
    m_lost = true;
    m_owner.Post(kReceivedMessage);
}

// Milliseconds that the line may take: twice the time of the bytes, and more where an adapter is slow.
int CCommPort::WriteTime(std::size_t bytes) const
{
    const Framing framing = CurrentModel().protocol.framing;
    const int rate = g_Setup.bIduLink                                             ? 19200
                     : framing == Framing::Modbus || framing == Framing::Crc16Low ? 76800
                     : framing == Framing::Crc16                                  ? 38400
                                                                                  : 19200;
    return int(bytes) * rate / std::max(m_baud, 1);
}

int CCommPort::Write(std::span<const std::uint8_t> frame)
{
    if (!m_open || m_lost || g_bPlayback || frame.empty() || HasSlept())
        return 0;

    TellMonitor(Passed::Out, frame);
    if (!m_line.write)
        m_port.Discard();
    m_ring.ExpectEcho(frame, IsAnsweredAlike(frame));
    SetTimer(kEchoTimer, int(frame.size()) * 10'000 / std::max(m_baud, 1) + kHandOver);
    if (m_line.write) {
        m_line.write(frame);
        return int(frame.size());
    }
    return std::max(0, m_port.Write(frame, std::max(50, WriteTime(frame.size()))));
}

void CCommPort::DropKept()
{
    if (m_open)
        Pause(kHandOver);
    m_ring.ShowHeld();
    m_ring.Drop(CRxBuffer::kSize);
}

void CCommPort::OnTimer(int)
{
    KillTimer(kEchoTimer);
    if (m_ring.ShowHeld())
        m_owner.Post(kReceivedMessage);
}
