#pragma once

#include "platform/ui/Application.h"

#include <cstdint>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

// Works the windows until `done` says so. The network keeps its own time, whatever the clock of the test does.
template <class Done>
bool WaitForNet(Done done)
{
    for (int i = 0; i < 15'000; ++i) {
        Application::Pump();
        if (done())
            return true;
        usleep(2000);
    }
    return false;
}

// A client that never waits.
inline int ConnectTo(int port)
{
    const int handle = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    const sockaddr_in to{AF_INET, htons(std::uint16_t(port)), {htonl(INADDR_LOOPBACK)}};
    connect(handle, reinterpret_cast<const sockaddr*>(&to), sizeof to);
    return handle;
}
