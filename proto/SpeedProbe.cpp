#include "proto/SpeedProbe.h"

#include "platform/core/Clock.h"
#include "proto/Checks.h"
#include "proto/State.h"

namespace
{
constexpr int kTries = 20;
constexpr int kNeeded = 4;            // packets or frames that prove a speed: a single one may be chance
constexpr int kTimeForFrame = 10'000; // ms, after the fallback
} // namespace

bool SpeedProbe::OnReceived()
{
    if (HasTimer(kProbeTimer))
        return ScanVLink();
    StartBaudProbe();
    return false;
}

void SpeedProbe::OnGoodFrame()
{
    if (HasTimer(kFallbackTimer) && ++m_nFrames < kNeeded)
        SetTimer(kFallbackTimer, kTimeForFrame);
    else
        KillTimer(kFallbackTimer);
}

void SpeedProbe::Stop()
{
    KillTimer(kProbeTimer);
    KillTimer(kFallbackTimer);
}

void SpeedProbe::StartBaudProbe()
{
    m_nTries = kTries;
    m_nVFrames = 0;
    Pause(500);
    m_switchBaud(kPacketBaud);
    if (m_port.IsOpen())
        SetTimer(kProbeTimer, 300);
    else
        FallbackBaud();
}

bool SpeedProbe::ScanVLink()
{
    CRxBuffer& ring = m_port.Ring();
    for (int length; (length = ring.FindVFrame()) > 0;) {
        ring.Drop(length);
        if (++m_nVFrames >= kNeeded) {
            Stop();
            g_Setup.bBaudSwitched = 1;
            return true;
        }
    }
    return false;
}

void SpeedProbe::OnTimer(int id)
{
    if (g_bPlayback) { // the settings of the link are those of the recording; it begins anew afterwards
        KillTimer(kProbeTimer);
        return;
    }
    if (id == kFallbackTimer) { // the next bytes begin another probe
        Stop();
        g_Setup.bBaudSwitched = 0;
        return;
    }
    if (m_nTries-- <= 0) {
        FallbackBaud();
        return;
    }
    if (m_nTries == kTries / 2)
        m_port.Write(BuildAdapterCommand(kPacketBaud, 1));
    m_port.Write(BuildVRequestB());
}

void SpeedProbe::FallbackBaud()
{
    Stop();
    g_Setup.bBaudSwitched = 1;
    m_switchBaud(kFrameBaud);
    m_nFrames = 0;
    SetTimer(kFallbackTimer, kTimeForFrame);
}
