#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

// Loads one file by HTTPS, with the certificate checked, into a temporary file and renames it when all has come.
class Download
{
public:
    enum class State { Idle, Running, Done, Failed };
    Download();
    ~Download(); // ends it
    // Plain HTTP is taken from this machine only, for tests.
    void Start(const std::string& url, const std::string& path, std::int64_t limit = std::int64_t(1) << 30);
    void Cancel();
    State GetState() const;
    int Percent() const; // -1 while the size is not known
    std::string Error() const;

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
    int Port() const; // 0 while it does not listen
    void Close();
    bool HasClient() const;
    std::string ClientName() const;
    void DropClient();
    bool Send(std::string_view bytes); // goes out whole

    std::function<void()> onClient;               // one came or went
    std::function<void(std::string_view)> onData; // pieces of up to 1024 bytes

private:
    struct Native;
    std::unique_ptr<Native> m_native;
};
