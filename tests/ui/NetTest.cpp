#include "platform/ui/Net.h"
#include "platform/core/File.h"
#include "tests/support/TempFolder.h"
#include "tests/support/WindowTest.h"

#include <memory>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

class Net : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        SetClock(nullptr); // the network keeps its own time
    }
    template <class Done>
    static bool Wait(Done done)
    {
        for (int i = 0; i < 1000; ++i) {
            Application::Pump();
            if (done())
                return true;
            usleep(2000);
        }
        return false;
    }
    static int Connect(int port)
    {
        const int handle = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
        sockaddr_in to{};
        to.sin_family = AF_INET;
        to.sin_port = htons(std::uint16_t(port));
        to.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        connect(handle, reinterpret_cast<const sockaddr*>(&to), sizeof to);
        return handle;
    }
};

TEST_F(Net, ServerHasOneClient)
{
    ServerSocket server;
    std::string heard;
    std::size_t longest = 0;
    int notices = 0;
    server.onClient = [&] { ++notices; };
    server.onData = [&](std::string_view piece) {
        heard += piece;
        longest = std::max(longest, piece.size());
    };
    EXPECT_FALSE(server.Listen(70'000));
    ASSERT_TRUE(server.Listen(0));
    ServerSocket second;
    EXPECT_FALSE(second.Listen(server.Port()));

    const int client = Connect(server.Port());
    ASSERT_TRUE(Wait([&] { return server.HasClient(); }));
    EXPECT_EQ(server.ClientName(), "127.0.0.1");
    const std::string sent(3000, 'x');
    EXPECT_EQ(write(client, sent.data(), sent.size()), 3000);
    EXPECT_TRUE(Wait([&] { return heard.size() == 3000; }));
    EXPECT_LE(longest, 1024u);

    const int refused = Connect(server.Port());
    char byte;
    EXPECT_TRUE(Wait([&] { return read(refused, &byte, 1) == 0 || errno == ECONNRESET; }));
    EXPECT_TRUE(server.HasClient());

    // A reply far larger than the line takes at once still goes out whole.
    ASSERT_TRUE(server.Send(std::string(5'000'000, 'y')));
    std::size_t got = 0;
    EXPECT_TRUE(Wait([&] {
        std::string buffer(1 << 20, 0);
        for (ssize_t n; (n = read(client, buffer.data(), buffer.size())) > 0;)
            got += std::size_t(n);
        return got == 5'000'000;
    }));
    close(client);
    EXPECT_TRUE(Wait([&] { return !server.HasClient(); }));
    EXPECT_FALSE(server.Send("late"));
    EXPECT_EQ(notices, 2);

    // The handler may end the server.
    auto doomed = std::make_unique<ServerSocket>();
    doomed->Listen(0);
    doomed->onData = [&](std::string_view) { doomed.reset(); };
    const int last = Connect(doomed->Port());
    ASSERT_TRUE(Wait([&] { return doomed->HasClient(); }));
    EXPECT_EQ(write(last, sent.data(), sent.size()), 3000);
    EXPECT_TRUE(Wait([&] { return !doomed; }));
    close(last);
    close(refused);
}

TEST_F(Net, DownloadReplacesTheFileOnlyWhenItIsWhole)
{
    const TempFolder folder;
    const std::string path = folder / "file.zip";
    ServerSocket server;
    std::string answer;
    server.onData = [&](std::string_view) {
        server.Send(answer);
        server.DropClient();
    };
    ASSERT_TRUE(server.Listen(0));
    const std::string here = "http://127.0.0.1:" + std::to_string(server.Port()) + "/file";
    const std::string head = "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: ";
    const struct {
        const char* name;
        std::string url, answer;
        std::int64_t limit;
        bool works;
    } cases[] = {
        {"whole", here, head + "5\r\n\r\nhello", 100, true},
        {"cut", here, head + "50\r\n\r\nhello", 100, false},
        {"too large", here, head + "5\r\n\r\nhello", 4, false},
        {"missing", here, "HTTP/1.1 404 Not Found\r\nContent-Length: 5\r\n\r\nhello", 100, false},
        {"to plain http", here, "HTTP/1.1 302 Found\r\nLocation: http://example.com/\r\nContent-Length: 0\r\n\r\n", 100,
         false},
        {"not here", "http://example.com/file", "", 100, false},
        {"local file", "file:///etc/hostname", "", 100, false},
    };
    for (const auto& test : cases) {
        ASSERT_TRUE(ReplaceWholeFile(path, "old"));
        answer = test.answer;
        Download download;
        download.Start(test.url, path, test.limit);
        EXPECT_TRUE(Wait([&] { return download.GetState() != Download::State::Running; })) << test.name;
        EXPECT_EQ(download.GetState(), test.works ? Download::State::Done : Download::State::Failed) << test.name;
        EXPECT_EQ(download.Error().empty(), test.works) << test.name;
        EXPECT_EQ(ReadWholeFile(path), test.works ? "hello" : "old") << test.name;
        EXPECT_EQ(ListFolder(folder.Path()).size(), 1u) << test.name;
    }

    Download download;
    answer = head + "500000\r\n\r\nhello";
    download.Start(here, path);
    download.Cancel();
    Application::Pump();
    EXPECT_EQ(download.GetState(), Download::State::Idle);
    EXPECT_EQ(ListFolder(folder.Path()).size(), 1u);
}

TEST_F(Net, DocumentsOpenWithTheRegisteredProgram)
{
    const TempFolder folder;
    MakeFolder(folder / "applications");
    setenv("XDG_DATA_HOME", folder.Path().c_str(), 1);
    setenv("XDG_CONFIG_HOME", folder.Path().c_str(), 1);
    setenv("XDG_DATA_DIRS", (folder / "none").c_str(), 1);
    setenv("XDG_CONFIG_DIRS", (folder / "none").c_str(), 1);
    std::string started;
    SetStartHook([&](const std::string& program, const std::vector<std::string>& arguments) {
        started = program;
        for (const std::string& argument : arguments)
            started += "|" + argument;
        return std::string();
    });
    const std::string guide = folder / "a guide; $(rm) %d.pdf";
    ReplaceWholeFile(guide, "%PDF-1.4");
    EXPECT_NE(OpenDocument(folder / "missing.pdf"), "");
    EXPECT_NE(OpenDocument(guide), "");
    EXPECT_EQ(started, "");

    ReplaceWholeFile(folder / "mimeapps.list",
                     "[Default Applications]\napplication/pdf=gone.desktop;reader.desktop;\n");
    const struct {
        const char* exec;
        int page;
        std::string expected;
    } cases[] = {
        {"/usr/bin/evince %U", 7, "/usr/bin/evince|--page-index=7|" + guide},
        {"okular -qwindowtitle %c %F", 12, "okular|-p|12|" + guide},
        {"xpdf %f", 3, "xpdf|" + guide + "|3"},
        {"xpdf %f", 0, "xpdf|" + guide},
        {"\"my reader\" --new", 5, "my reader|--new|" + guide},
    };
    for (const auto& test : cases) {
        ReplaceWholeFile(folder / "applications/reader.desktop",
                         "[Desktop Action x]\nExec=wrong\n[Desktop Entry]\nName=R\nExec=" + std::string(test.exec) +
                             "\n");
        EXPECT_EQ(OpenDocument(guide, test.page), "");
        EXPECT_EQ(started, test.expected);
    }
    SetStartHook(nullptr);
    EXPECT_NE(StartProgram(folder / "missing", {}), "");
    for (const char* const name : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_DATA_DIRS", "XDG_CONFIG_DIRS"})
        unsetenv(name);
}
