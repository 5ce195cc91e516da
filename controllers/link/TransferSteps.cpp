#include "controllers/link/TransferSteps.h"

#include "proto/CommandState.h"
#include "proto/Controller.h"

void TransferSteps::AskNext()
{
    m_requests = m_sinceStep = 0;
    AskAgain();
}

void TransferSteps::AskAgain()
{
    m_sinceRequest = 0;
    if (++m_requests <= m_mostRequests()) {
        m_ask();
        return;
    }
    m_giveUp();
}

void TransferSteps::OnTick(const Link& link)
{
    constexpr int kPatience = 1000, kLongestBurst = 15'000; // ms
    if (!Runs())
        return;
    m_sinceRequest += Controller::kTick;
    m_sinceStep += Controller::kTick;
    // Frames that force go out every second, and each may be answered.
    const bool neverQuiet = g_OduControlPending || m_sinceStep > kLongestBurst;
    if (m_sinceRequest > kPatience && (neverQuiet || link.SinceGoodFrame() > kPatience))
        AskAgain();
}
