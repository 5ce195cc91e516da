#include "controllers/families/CtrlSingle.h"

#include "controllers/families/Page13Frames.h"
#include "proto/Model.h"

#include <utility>

namespace
{
constexpr int kPages = 13, kPeriod = 1000;
constexpr int kSecondFrom = 3, kLastFrom = 5; // the pages that carry the second and the last frame of a command
} // namespace

void CtrlSingle::OnCommunication_()
{
    if (m_link.Ring().GetCount() == 0)
        return;
    m_link.Ring().Clear();
    m_link.OnGoodFrame();
}

void CtrlSingle::OnTick()
{
    if (g_Setup.bIduLink && CurrentModel().protocol.iduLine != IduLine::AsUnit)
        return;
    m_sinceRequest += kTick;
    if (m_sinceRequest < kPeriod)
        return;
    m_sinceRequest = 0;
    if (g_OduControlPending && !m_controlActive)
        m_page = 0; // in the middle of a ring, what is taken over would be without its values until the next one
    RequestPage(std::exchange(m_page, (m_page + 1) % kPages));
}

bool CtrlSingle::HoldsBack(const SendArea&) const
{
    return g_AutoCheckRequest;
}

void CtrlSingle::AskPage(int page)
{
    page %= kPages;
    Frame command = ControlFrameFor(page);
    if (SendAutoCheck())
        return;
    if (!g_OduControlPending)
        command = SpecialCommandFor(page);
    if (command.empty()) {
        m_link.Write(page13::BuildRequest({std::uint8_t(page)}));
    } else {
        command[0] = std::uint8_t(page);
        ++m_OduCtrl.rounds;
        SendCommandFrame(std::move(command));
    }
}

void CtrlSingle::SendCommandFrame(Frame frame)
{
    m_link.Hub().OnCommandWritten(m_link.Write(page13::BuildRequest(std::move(frame))));
}

// Two or three frames. The last holds the values for the bits of the first, and never goes out without it.
Frame CtrlSingle::ControlFrameFor(int page)
{
    const SendArea& area = m_OduCtrl;
    const bool forcing = g_OduControlPending && area.count >= 2 && area.count <= int(area.slots.size());
    m_controlActive = forcing && !g_AutoCheckRequest && (page == 0 || m_controlActive);
    if (!forcing)
        return {};
    if (page < kLastFrom)
        return area.slots[page >= kSecondFrom && area.count == 3 ? 1 : 0].frame;
    return m_controlActive ? area.slots[area.count - 1].frame : Frame();
}

Frame CtrlSingle::SpecialCommandFor(int page) const
{
    const bool itsTurn = g_SpecialCommandPending && page >= kSecondFrom && page < kLastFrom;
    return itsTurn && m_OduCtrl.slots.size() > 1 ? m_OduCtrl.slots[1].frame : Frame();
}

bool CtrlSingle::SendAutoCheck()
{
    constexpr int kTimes = 20;
    if (!g_AutoCheckRequest)
        return false;
    // Byte 2 counts the pages of a report, and none is read.
    SendCommandFrame({0xFE, 0x03, 0x00, 0x01, std::uint8_t(g_AutoCheckRequest)});
    if (++g_AutoChecksSent >= kTimes)
        g_AutoCheckRequest = 0;
    return true;
}
