#pragma once

#include "platform/core/Receiver.h"
#include "tests/peer/Peer.h"

class CCommPort;

// Puts a simulated unit in place of the serial port, on the clock of the test.
class PeerLine : public Receiver
{
public:
    PeerLine(CCommPort& port, Peer& peer);
    ~PeerLine() override;

    void Unplug();         // while the port is open
    bool m_plugged = true; // false: the port cannot be opened
    int m_opened = 0;

protected:
    void OnTimer(int) override;

private:
    void Deliver();

    CCommPort& m_port;
    Peer& m_peer;
};
