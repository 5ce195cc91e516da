#pragma once

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <span>
#include <string>

// A serial line with 8 data bits, no parity, one stop bit and no flow control, opened for us alone.
class SerialPort
{
public:
    SerialPort() = default;
    ~SerialPort() { Close(); }
    SerialPort(const SerialPort&) = delete;
    SerialPort& operator=(const SerialPort&) = delete;

    // With "/" a device path as it stands; "COM3" is the third on-board port. False when it is no terminal,
    // is taken or does not know the baud rate. Whatever waited in both directions is discarded.
    bool Open(const std::string& name, int baud);
    // Ends a waiting `Read` on another thread at once. Closing twice does no harm.
    void Close();
    struct Refusal {
        std::string words; // of the system
        bool noRight = false, inUse = false;
    };
    const Refusal& LastRefusal() const { return m_refusal; } // of the last Open; empty when the system gave none
    bool IsOpen() const { return m_handle >= 0; }

    // Waits for the first byte, takes all that has come. 0: time is up, or `Interrupt` or `Close` was
    // called meanwhile; -1: the line is gone or closed. An `Interrupt` before the call counts too.
    int Read(std::span<std::uint8_t> into, int timeoutMs);
    // Returns when the bytes have gone out or the time is up; the number of bytes sent.
    int Write(std::span<const std::uint8_t> bytes, int timeoutMs);
    void Discard(); // what waits in both directions
    void Interrupt();

    static std::string DevicePath(const std::string& name);

private:
    class Use;
    Refusal m_refusal;
    std::mutex m_lock;
    std::condition_variable m_unused;
    int m_users = 0;
    std::atomic<bool> m_closing = false;
    std::atomic<int> m_handle = -1;
    int m_wake[2] = {-1, -1};
};
