#include "tests/peer/PeerTerminal.h"

#include "platform/core/Clock.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <utility>

#include <fcntl.h>
#include <poll.h>
#include <stdlib.h>
#include <termios.h>
#include <unistd.h>

PeerTerminal::PeerTerminal(Peer& peer, std::string link) : m_peer(peer), m_link(std::move(link)) {}

bool PeerTerminal::Plug()
{
    m_handle = posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
    if (m_handle < 0 || grantpt(m_handle) != 0 || unlockpt(m_handle) != 0)
        return false;
    const std::string name = ptsname(m_handle);
    // The program closes and opens its port at will: somebody must stay at its end.
    m_keep = open(name.c_str(), O_RDWR | O_NOCTTY | O_CLOEXEC);
    termios line{};
    if (m_keep < 0 || tcgetattr(m_keep, &line) != 0)
        return false;
    cfmakeraw(&line); // nothing is echoed before the program opens the port
    tcsetattr(m_keep, TCSANOW, &line);

    std::error_code error;
    if (std::filesystem::is_symlink(m_link, error))
        std::filesystem::remove(m_link, error);
    std::filesystem::create_symlink(name, m_link, error);
    return !error;
}

void PeerTerminal::Unplug()
{
    std::error_code error;
    if (m_handle >= 0)
        std::filesystem::remove(m_link, error);
    for (int* handle : {&m_keep, &m_handle})
        if (*handle >= 0)
            close(std::exchange(*handle, -1));
}

// The far end shows at which speed the program has opened the port.
void PeerTerminal::Speed()
{
    constexpr std::pair<speed_t, int> kSpeeds[] = {{B1200, 1200}, {B2400, 2400}, {B9600, 9600}, {B19200, 19200}};
    termios line{};
    if (tcgetattr(m_handle, &line) != 0)
        return;
    const auto* speed = std::ranges::find(kSpeeds, cfgetospeed(&line), &std::pair<speed_t, int>::first);
    m_peer.SetBaud(speed == std::end(kSpeeds) ? 0 : speed->second);
}

void PeerTerminal::Serve(int ms)
{
    const std::int64_t end = NowMs() + ms;
    for (std::int64_t now; (now = NowMs()) < end && m_handle >= 0;) {
        Speed();
        for (std::vector<std::uint8_t> bytes; !(bytes = m_peer.Give(now)).empty();) {
            // What nobody takes is lost, as on a real line.
            [[maybe_unused]] const ssize_t sent = write(m_handle, bytes.data(), bytes.size());
        }
        const std::int64_t next = m_peer.NextTime(now);
        const std::int64_t wait = std::min(end, next < 0 ? end : next) - now;
        pollfd input{m_handle, POLLIN, 0};
        if (poll(&input, 1, int(std::clamp<std::int64_t>(wait, 0, 1000))) <= 0)
            continue;
        std::array<std::uint8_t, 512> bytes;
        const ssize_t count = read(m_handle, bytes.data(), bytes.size());
        if (count > 0)
            m_peer.Take(Bytes(bytes).first(std::size_t(count)), NowMs());
    }
}
