#pragma once

#include "proto/CommPort.h"

#include <functional>
#include <utility>

// The indoor-unit line of some models speaks packets at 9600 baud or plain frames at 1200. This asks for packets for
// six seconds, and settles the speed in g_Setup. Without packets it falls back to plain frames; but the line may only
// have been quiet, so the speed is open again unless some of them come.
class SpeedProbe : public Receiver
{
public:
    static constexpr int kPacketBaud = 9600, kFrameBaud = 1200;
    static constexpr int kAdapterTime = 500; // ms, to take up another speed

    // `reopen` opens the port anew, at the speed of g_Setup.
    SpeedProbe(CCommPort& port, std::function<void()> reopen) : m_port(port), m_reopen(std::move(reopen)) {}

    // Bytes have come on a line whose speed is not settled. True: it speaks packets.
    bool OnReceived();
    void OnGoodFrame();
    void Stop();

    bool WaitsForAdapter() const { return HasTimer(kAdapterTimer); } // nothing may be written meanwhile
    bool IsFirstGuess() const { return HasTimer(kFallbackTimer) && !m_bRepeats; }

protected:
    void OnTimer(int id) override;

private:
    static constexpr int kProbeTimer = 1006, kFallbackTimer = 1008, kStartTimer = 1009, kAdapterTimer = 1010;

    void EndProbe();
    void TellAdapter(int baud);
    void FollowAdapter();
    void AskForPackets();
    bool ScanVLink();

    CCommPort& m_port;
    std::function<void()> m_reopen;
    int m_nBaud = 0;         // that the adapter was told
    bool m_bRepeats = false; // a fallback has brought nothing before
    int m_nTries = 0;        // requests left
    int m_nVFrames = 0;      // good packets
    int m_nFrames = 0;       // good plain frames since the fallback
};
