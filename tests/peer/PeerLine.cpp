#include "tests/peer/PeerLine.h"

#include "platform/core/Clock.h"
#include "proto/CommPort.h"

#include <algorithm>

PeerLine::PeerLine(CCommPort& port, Peer& peer) : m_port(port), m_peer(peer)
{
    m_port.SetLine({[this](const std::string&, int baud) {
                        m_peer.SetBaud(baud);
                        m_opened += m_plugged;
                        Deliver();
                        return m_plugged;
                    },
                    [this](Bytes frame) {
                        Deliver(); // what has come before
                        m_peer.Take(frame, NowMs());
                        Deliver();
                    }});
}

PeerLine::~PeerLine()
{
    m_port.Close();
    m_port.SetLine({});
}

void PeerLine::Unplug()
{
    m_plugged = false;
    m_port.Lose();
}

void PeerLine::OnTimer(int)
{
    Deliver();
}

void PeerLine::Deliver()
{
    const std::int64_t now = NowMs();
    for (std::vector<std::uint8_t> bytes; !(bytes = m_peer.Give(now)).empty();)
        if (m_plugged)
            m_port.Arrive(bytes);
    if (const std::int64_t next = m_peer.NextTime(now); next >= 0)
        SetTimer(1, int(std::max<std::int64_t>(next - now, 1)));
    else
        KillTimer(1);
}
