#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

std::string HostOf(const std::string& url);   // as the network names it; empty: none
std::string Sha256Of(std::string_view bytes); // hexadecimal

// Loads one file by HTTPS, with the certificate checked. The file appears only when all has come and is as expected.
class Download
{
public:
    enum class State { Idle, Running, Done, Failed };
    Download();
    ~Download(); // ends it
    // `limit`: bytes. `sha256`: hexadecimal; without it any contents will do.
    void Start(const std::string& url, const std::string& path, std::int64_t limit,
               std::optional<std::string> sha256 = {});
    void Cancel();
    State GetState() const;
    int Percent() const; // -1 while the size is not known
    std::string Error() const;
    std::string Sha256() const; // of what has come
    std::string Source() const; // its address: a server may lead to another one

private:
    struct Native;
    std::unique_ptr<Native> m_native;
};

// One client at a time; a second one is refused.
class ServerSocket
{
public:
    ServerSocket();
    ~ServerSocket();
    // Port 0: any free one. Others on the network reach it only at an address of theirs.
    bool Listen(int port, const std::string& address = "127.0.0.1");
    std::string Error() const; // why it could not
    int Port() const;          // 0 while it does not listen
    void Close();
    bool HasClient() const;
    std::string ClientName() const;
    // Goes out whole. False also for a client that has left too much unread; it is dropped.
    bool Send(std::string_view bytes);

    std::function<void()> onClient;               // one came or went
    std::function<void(std::string_view)> onData; // pieces of up to 1024 bytes

private:
    struct Native;
    std::unique_ptr<Native> m_native;
};
