#pragma once

#include "tests/peer/Peer.h"

#include <string>

// The simulated unit at the far end of a pseudo-terminal, in real time.
class PeerTerminal
{
public:
    // `link` becomes the name of the port.
    PeerTerminal(Peer& peer, std::string link);
    ~PeerTerminal() { Unplug(); }

    bool Plug();   // false: there is no terminal to be had, or the name is taken
    void Unplug(); // as when the adapter is pulled out
    void Serve(int ms);

private:
    void Speed();

    Peer& m_peer;
    std::string m_link;
    int m_handle = -1, m_keep = -1;
};
