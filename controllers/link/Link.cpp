#include "controllers/link/Link.h"

#include "platform/core/Clock.h"
#include "proto/LinkState.h"
#include "proto/UnitReports.h"

#include <algorithm>
#include <utility>

void Link::Attach(CCommPort& port, Decoder& decoder, ControllerHub& hub)
{
    m_port = &port;
    m_decoder = &decoder;
    m_hub = &hub;
}

bool Link::Write(Bytes frame)
{
    m_lastWritten = NowMs();
    m_answerEnded = m_answersAnew = false;
    return m_port->Write(frame) == int(frame.size());
}

void Link::OnGoodFrame(FrameBytes frame)
{
    m_lastGoodFrame = NowMs();
    m_answersAnew |= std::exchange(m_answerEnded, false);
    CountHearing();
    g_UnansweredCount = 0;
    if (!g_LinkAlive) {
        PostToStatus(0, kLinkAlive);
        g_LinkAlive = 1;
    }
    m_hub->OnGoodFrame(frame);
}

std::int64_t Link::SinceGoodFrame() const
{
    return NowMs() - m_lastGoodFrame;
}

bool Link::UnitMaySend() const
{
    return !m_answerEnded && NowMs() - std::max(m_lastGoodFrame, m_lastWritten) < kLongestPause;
}

void Link::OnFault(LinkStatus status) const
{
    PostToStatus(0, status);
    g_LinkAlive = 0;
}

std::int64_t Link::SinceCycle() const
{
    return NowMs() - m_lastCycle;
}

void Link::CountCycle(int needed)
{
    m_lastCycle = NowMs();
    NoteRound();
    if (++g_CycleCount >= needed)
        g_FirstCycleDone = 1;
}
