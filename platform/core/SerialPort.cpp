#include "platform/core/SerialPort.h"

#include "platform/core/Text.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>

#include <fcntl.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <termios.h>
#include <unistd.h>

namespace
{
struct Speed {
    int baud;
    speed_t code;
};
constexpr Speed kSpeeds[] = {{1200, B1200},   {2400, B2400},   {4800, B4800},   {9600, B9600},
                             {19200, B19200}, {38400, B38400}, {57600, B57600}, {115200, B115200}};

// The line lives in real time, whatever clock a test has put in place.
class Deadline
{
public:
    explicit Deadline(int ms) : m_end(std::chrono::steady_clock::now() + std::chrono::milliseconds(ms)) {}
    int Left() const
    {
        const auto left = m_end - std::chrono::steady_clock::now();
        return std::max(0, static_cast<int>(std::chrono::ceil<std::chrono::milliseconds>(left).count()));
    }

private:
    std::chrono::steady_clock::time_point m_end;
};

bool SetUpLine(int handle, speed_t speed)
{
    termios line{};
    if (tcgetattr(handle, &line) != 0)
        return false;
    cfmakeraw(&line);
    line.c_cflag &= ~(CSIZE | PARENB | CSTOPB | CRTSCTS);
    line.c_cflag |= CS8 | CREAD | CLOCAL;
    line.c_iflag &= ~(IXON | IXOFF | IXANY);
    line.c_cc[VMIN] = 1; // so that 0 bytes mean a line that has hung up
    line.c_cc[VTIME] = 0;
    cfsetispeed(&line, speed);
    cfsetospeed(&line, speed);
    // The call succeeds when any of the settings was taken: look at the one that matters.
    return tcsetattr(handle, TCSANOW, &line) == 0 && tcgetattr(handle, &line) == 0 && cfgetospeed(&line) == speed;
}

int WaitingToGoOut(int handle)
{
    int bytes = 0;
    return ioctl(handle, TIOCOUTQ, &bytes) == 0 ? bytes : 0;
}
} // namespace

// Keeps the handle open for one step of a thread. `Close` waits for the last one to end.
class SerialPort::Use
{
public:
    explicit Use(SerialPort& port) : m_port(port)
    {
        std::lock_guard guard(port.m_lock);
        if (port.m_handle < 0 || port.m_closing)
            return;
        handle = port.m_handle;
        ++port.m_users;
    }
    ~Use()
    {
        if (handle < 0)
            return;
        std::lock_guard guard(m_port.m_lock);
        if (--m_port.m_users == 0)
            m_port.m_unused.notify_all();
    }
    int handle = -1;

private:
    SerialPort& m_port;
};

std::string SerialPort::DevicePath(const std::string& name)
{
    if (name.find('/') != name.npos)
        return name;
    const std::string number = name.substr(std::min<std::size_t>(3, name.size()));
    const bool digits = !number.empty() && number.find_first_not_of("0123456789") == number.npos;
    if (!EqualNoCase(name.substr(0, 3), "COM") || !digits || ParseInt(number) < 1)
        return "";
    return "/dev/ttyS" + std::to_string(ParseInt(number) - 1);
}

bool SerialPort::Open(const std::string& name, int baud)
{
    Close();
    m_refusal = {};
    const auto speed = std::ranges::find(kSpeeds, baud, &Speed::baud);
    const std::string path = DevicePath(name);
    if (speed == std::end(kSpeeds) || path.empty())
        return false;
    const int handle = open(path.c_str(), O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
    if (handle < 0) {
        const int error = errno;
        m_refusal = {std::strerror(error), error == EACCES, error == EBUSY};
        return false;
    }
    int wake[2];
    // The lock keeps out other copies of this program, also those of root; TIOCEXCL keeps out everybody else.
    if (!isatty(handle) || flock(handle, LOCK_EX | LOCK_NB) != 0 || !SetUpLine(handle, speed->code) ||
        pipe2(wake, O_NONBLOCK | O_CLOEXEC) != 0) {
        if (errno == EWOULDBLOCK) // of the lock
            m_refusal = {std::strerror(EBUSY), false, true};
        close(handle);
        return false;
    }
    ioctl(handle, TIOCEXCL);
    tcflush(handle, TCIOFLUSH);
    std::lock_guard guard(m_lock);
    m_wake[0] = wake[0];
    m_wake[1] = wake[1];
    m_handle = handle;
    return true;
}

void SerialPort::Close()
{
    std::unique_lock guard(m_lock);
    if (m_handle < 0)
        return;
    m_closing = true;
    [[maybe_unused]] const ssize_t told = write(m_wake[1], "", 1);
    m_unused.wait(guard, [&] { return m_users == 0; });
    if (m_handle < 0) // another thread closed it too, and was quicker
        return;
    // What a dead line never took would hold up the closing for half a minute.
    if (WaitingToGoOut(m_handle) > 0)
        tcflush(m_handle, TCOFLUSH);
    ioctl(m_handle, TIOCNXCL);
    close(m_handle);
    close(m_wake[0]);
    close(m_wake[1]);
    m_handle = -1;
    m_closing = false;
}

int SerialPort::Read(std::span<std::uint8_t> into, int timeoutMs)
{
    const Use use(*this);
    if (use.handle < 0)
        return -1;
    const Deadline deadline(timeoutMs);
    for (;;) {
        pollfd waits[] = {{use.handle, POLLIN, 0}, {m_wake[0], POLLIN, 0}};
        const int ready = poll(waits, 2, deadline.Left());
        if (ready == 0 || (ready < 0 && errno != EINTR))
            return ready;
        if (ready < 0)
            continue;
        if (waits[1].revents) {
            char calls[64];
            while (!m_closing && read(m_wake[0], calls, sizeof calls) > 0) {
            }
            return 0;
        }
        const ssize_t n = read(use.handle, into.data(), into.size());
        if (n > 0)
            return static_cast<int>(n);
        if (n == 0 || (errno != EAGAIN && errno != EINTR) || waits[0].revents & (POLLHUP | POLLERR | POLLNVAL))
            return -1;
    }
}

int SerialPort::Write(std::span<const std::uint8_t> bytes, int timeoutMs)
{
    const Use use(*this);
    if (use.handle < 0)
        return 0;
    const Deadline deadline(timeoutMs);
    std::size_t taken = 0;
    while (taken < bytes.size()) {
        const ssize_t n = write(use.handle, bytes.data() + taken, bytes.size() - taken);
        if (n > 0) {
            taken += n;
            continue;
        }
        if (n < 0 && errno != EAGAIN && errno != EINTR)
            break;
        if (deadline.Left() == 0 || m_closing)
            break;
        pollfd room{use.handle, POLLOUT, 0};
        poll(&room, 1, std::min(deadline.Left(), 10));
    }
    int left;
    while ((left = WaitingToGoOut(use.handle)) > 0 && deadline.Left() > 0 && !m_closing)
        poll(nullptr, 0, 1);
    if (left == 0)
        tcdrain(use.handle); // the last bytes in the chip itself
    return std::max(0, static_cast<int>(taken) - left);
}

void SerialPort::Discard()
{
    if (const Use use(*this); use.handle >= 0)
        tcflush(use.handle, TCIOFLUSH);
}

void SerialPort::Interrupt()
{
    if (const Use use(*this); use.handle >= 0) [[maybe_unused]]
        const ssize_t told = write(m_wake[1], "", 1);
}
