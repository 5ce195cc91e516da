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

    // `switchBaud` tells the adapter and opens the port anew.
    SpeedProbe(CCommPort& port, std::function<void(int baud)> switchBaud)
        : m_port(port), m_switchBaud(std::move(switchBaud))
    {
    }

    // Bytes have come on a line whose speed is not settled. True: it speaks packets.
    bool OnReceived();
    void OnGoodFrame();
    void Stop();

protected:
    void OnTimer(int id) override;

private:
    static constexpr int kProbeTimer = 1006, kFallbackTimer = 1008;

    void StartBaudProbe();
    bool ScanVLink();
    void FallbackBaud();

    CCommPort& m_port;
    std::function<void(int baud)> m_switchBaud;
    int m_nTries = 0;   // requests left
    int m_nVFrames = 0; // good packets
    int m_nFrames = 0;  // good plain frames since the fallback
};
