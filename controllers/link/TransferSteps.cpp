#include "controllers/link/TransferSteps.h"

#include "proto/Controller.h"

void TransferSteps::AskNext()
{
    m_requests = 0;
    AskAgain();
}

void TransferSteps::AskAgain()
{
    m_silence = 0;
    if (++m_requests <= m_mostRequests) {
        m_ask();
        return;
    }
    m_running = 0;
    m_giveUp();
}

void TransferSteps::OnTick(const Link& link)
{
    constexpr int kPatience = 1000; // ms
    if (Runs() && (m_silence += Controller::kTick) > kPatience && link.SinceGoodFrame() > kPatience)
        AskAgain();
}
