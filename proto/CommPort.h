#pragma once

#include "common/Messages.h"
#include "platform/core/Receiver.h"
#include "platform/core/SerialPort.h"
#include "proto/RxBuffer.h"

#include <atomic>
#include <functional>
#include <string>
#include <thread>

// Posted to the owner of the link whenever bytes have come, and when the link is lost.
constexpr int kReceivedMessage = 9;

// For the communication monitor: what has passed on the line, in hexadecimal.
enum class Passed { In = 1, Out = 2 };
void TellMonitor(Passed way, std::span<const std::uint8_t> frame);

// The only way between the program and the units: writes frames, and collects what comes in a ring, without the echo
// of some adapters.
class CCommPort : private Receiver
{
public:
    ~CCommPort() override { Close(); }

    // False when it is open already or cannot be opened; then the engineer is told unless `quiet`.
    // An adapter that was just closed or plugged in may need several tries, 50 ms apart.
    bool Open(Receiver* owner, const std::string& port, int baud, bool quiet, int tries = 10);
    void Close();
    bool IsOpen() const { return m_open; }
    // What the system has said, and what the engineer can do: once, until it has been opened.
    void TellNotOpen();
    LinkStatus WhySilent() const;                      // nothing has come: kNoAnswer, or what is wrong with the port
    const std::string& Name() const { return m_name; } // of the port opened last
    // The adapter was pulled out; the port must be closed and opened again. True until that has succeeded.
    bool IsLost() const { return m_lost; }

    // Discards what waits in both directions, sends, and waits until all has gone out. The number of bytes sent;
    // 0 when the port is closed, while a recording is played back, when the line fails, and when the computer has slept
    // since the handler began.
    int Write(std::span<const std::uint8_t> frame);

    CRxBuffer& Ring() { return m_ring; }
    // After a sleep: what adapter and system have kept since before it passes by unread.
    void DropKept();

    // A line without a port, for tests: `write` gets each frame; its answers come in through Arrive.
    struct Line {
        std::function<bool(const std::string& port, int baud)> open;
        std::function<void(std::span<const std::uint8_t> frame)> write;
    };
    void SetLine(Line line) { m_line = std::move(line); }
    void Arrive(std::span<const std::uint8_t> bytes);
    void Lose(); // its adapter is pulled out

private:
    void OnTimer(int) override; // an echo would have come
    void Watch(std::stop_token stop, ReceiverRef owner);
    int WriteTime(std::size_t bytes) const;

    SerialPort m_port;
    CRxBuffer m_ring;
    std::jthread m_watch;
    ReceiverRef m_owner;
    Line m_line;
    std::string m_name;
    std::string m_told; // of a port that cannot be opened
    int m_baud = 0;
    bool m_open = false;
    std::atomic<bool> m_lost = false;
};
