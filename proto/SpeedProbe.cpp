#include "proto/SpeedProbe.h"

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
    if (!HasTimer(kStartTimer) && !WaitsForAdapter())
        SetTimer(kStartTimer, 500);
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
    EndProbe();
    KillTimer(kFallbackTimer);
    m_bRepeats = false;
}

void SpeedProbe::EndProbe()
{
    for (const int timer : {kStartTimer, kAdapterTimer, kProbeTimer})
        KillTimer(timer);
}

// On a noisy line these steps come round for hours, so they wait by timers and the windows go on.
void SpeedProbe::OnTimer(int id)
{
    if (g_bPlayback) { // the settings of the link are those of the recording; it begins anew afterwards
        EndProbe();
        return;
    }
    switch (id) {
    case kStartTimer:
        TellAdapter(kPacketBaud);
        break;
    case kAdapterTimer:
        FollowAdapter();
        break;
    case kProbeTimer:
        AskForPackets();
        break;
    case kFallbackTimer: // the next bytes begin another probe
        KillTimer(kFallbackTimer);
        m_bRepeats = true;
        g_Setup.bBaudSwitched = 0;
        break;
    }
}

// While the port still runs at the old speed.
void SpeedProbe::TellAdapter(int baud)
{
    EndProbe();
    m_nBaud = baud;
    m_port.Write(BuildAdapterCommand(baud, 0));
    SetTimer(kAdapterTimer, kAdapterTime);
}

void SpeedProbe::FollowAdapter()
{
    EndProbe();
    g_Setup.nBaudRate = m_nBaud;
    m_reopen();
    if (m_nBaud == kFrameBaud) {
        g_Setup.bBaudSwitched = 1;
        m_nFrames = 0;
        SetTimer(kFallbackTimer, kTimeForFrame);
    } else if (m_port.IsOpen()) {
        m_nTries = kTries;
        m_nVFrames = 0;
        SetTimer(kProbeTimer, 300);
    } else {
        TellAdapter(kFrameBaud);
    }
}

void SpeedProbe::AskForPackets()
{
    if (m_nTries-- <= 0) {
        TellAdapter(kFrameBaud);
        return;
    }
    if (m_nTries == kTries / 2)
        m_port.Write(BuildAdapterCommand(kPacketBaud, 1));
    m_port.Write(BuildVRequestB());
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
