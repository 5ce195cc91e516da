#include "platform/ui/Net.h"
#include "platform/core/File.h"
#include "platform/ui/Probe.h"
#include "tests/support/HttpsServer.h"
#include "tests/support/Loopback.h"
#include "tests/support/TempFolder.h"
#include "tests/support/WindowTest.h"

#include <memory>

#include <linux/filter.h>

class Net : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        SetClock(nullptr); // the network keeps its own time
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

    const int client = ConnectTo(server.Port());
    ASSERT_TRUE(WaitForNet([&] { return server.HasClient(); }));
    EXPECT_EQ(server.ClientName(), "127.0.0.1");
    const std::string sent(3000, 'x');
    EXPECT_EQ(write(client, sent.data(), sent.size()), 3000);
    EXPECT_TRUE(WaitForNet([&] { return heard.size() == 3000; }));
    EXPECT_LE(longest, 1024u);

    const int refused = ConnectTo(server.Port());
    char byte;
    EXPECT_TRUE(WaitForNet([&] { return read(refused, &byte, 1) == 0 || errno == ECONNRESET; }));
    EXPECT_TRUE(server.HasClient());

    // A reply far larger than the line takes at once still goes out whole.
    ASSERT_TRUE(server.Send(std::string(5'000'000, 'y')));
    std::size_t got = 0;
    EXPECT_TRUE(WaitForNet([&] {
        std::string buffer(1 << 20, 0);
        for (ssize_t n; (n = read(client, buffer.data(), buffer.size())) > 0;)
            got += std::size_t(n);
        return got == 5'000'000;
    }));
    close(client);
    EXPECT_TRUE(WaitForNet([&] { return !server.HasClient(); }));
    EXPECT_FALSE(server.Send("late"));
    EXPECT_EQ(notices, 2);

    // The handler may end the server.
    auto doomed = std::make_unique<ServerSocket>();
    doomed->Listen(0);
    doomed->onData = [&](std::string_view) { doomed.reset(); };
    const int last = ConnectTo(doomed->Port());
    ASSERT_TRUE(WaitForNet([&] { return doomed->HasClient(); }));
    EXPECT_EQ(write(last, sent.data(), sent.size()), 3000);
    EXPECT_TRUE(WaitForNet([&] { return !doomed; }));
    close(last);
    close(refused);
}

TEST_F(Net, AClientWhoseNetworkHasVanishedLeavesItsPlace)
{
    sock_filter nothing = {BPF_RET | BPF_K, 0, 0, 0}; // reaches it, so no answer comes either
    const sock_fprog gone{1, &nothing};
    ServerSocket servers[4];
    int clients[4];
    for (int n = 0; n < 4; ++n) {
        ASSERT_TRUE(servers[n].Listen(0));
        clients[n] = ConnectTo(servers[n].Port());
        ASSERT_TRUE(WaitForNet([&] { return servers[n].HasClient(); }));
    }
    EXPECT_TRUE(servers[3].Send(std::string(9'000'000, 'y')));
    for (const int client : {clients[0], clients[1]})
        ASSERT_EQ(setsockopt(client, SOL_SOCKET, SO_ATTACH_FILTER, &gone, sizeof gone), 0);
    EXPECT_TRUE(servers[1].Send("an answer on its way"));
    EXPECT_TRUE(WaitForNet([&] { return !servers[0].HasClient() && !servers[1].HasClient(); }));
    EXPECT_TRUE(servers[2].HasClient()) << "it only has nothing to say";
    WaitForNet([n = 0]() mutable { return ++n > 2000; });
    EXPECT_TRUE(servers[3].HasClient()) << "it only reads slowly";
    for (const int client : clients)
        close(client);
}

TEST_F(Net, TheHostIsThatOfTheConnection)
{
    for (const auto& [url, host] : {std::pair{"https://varo.example/a", "varo.example"},
                                    {"https://varo.example:8443", "varo.example"},
                                    {"https://varo.example@other.example/a", "other.example"},
                                    {"https://v\u0430ro.example", "xn--vro-6cd.example"}, // a Cyrillic letter
                                    {"nothing", ""}})
        EXPECT_EQ(HostOf(url), host);
}

TEST_F(Net, DownloadReplacesTheFileOnlyWhenItIsWhole)
{
    const TempFolder folder;
    const std::string path = folder / "file.zip";
    HttpsServer server, stranger, misnamed("127.0.0.9");
    Probe::TrustCertificate(server.Certificate() + misnamed.Certificate());
    for (HttpsServer* const one : {&server, &stranger, &misnamed})
        one->Offer("/whole", HttpsServer::File("abc"));
    const std::string here = server.Address();
    // Would deliver, if it were asked.
    ServerSocket plain;
    plain.onData = [&](std::string_view) { plain.Send(HttpsServer::File("abc").bytes); };
    ASSERT_TRUE(plain.Listen(0));
    const std::string insecure = "http://127.0.0.1:" + std::to_string(plain.Port()) + "/whole";
    server.Offer("/moved", HttpsServer::LeadTo(here + "/whole"));
    server.Offer("/insecure", HttpsServer::LeadTo(insecure));
    server.Offer("/cut", HttpsServer::File("abc", 1));
    server.Offer("/changed", HttpsServer::File("abd"));
    server.Offer("/endless", HttpsServer::Endless());
    server.Offer("/endless-error", HttpsServer::Endless(500));
    const struct {
        const char* name;
        std::string url;
        bool works = false;
        std::optional<std::string> hash = {};
    } cases[] = {
        {"whole", here + "/whole", true},
        {"moved, checked", here + "/moved", true, kHashOfAbc},
        {"changed", here + "/changed", false, kHashOfAbc},
        {"empty hash", here + "/whole", false, ""},
        {"cut", here + "/cut"},
        {"endless", here + "/endless"},
        {"endless error", here + "/endless-error"},
        {"missing", here + "/missing"},
        {"unknown certificate", stranger.Address() + "/whole"},
        {"certificate of another", misnamed.Address() + "/whole"},
        {"to plain http", here + "/insecure"},
        {"plain http", insecure},
        {"local file", "file:///etc/hostname"},
    };
    for (const auto& test : cases) {
        ASSERT_TRUE(ReplaceWholeFile(path, "old"));
        Download download;
        download.Start(test.url, path, 20'000, test.hash);
        EXPECT_TRUE(WaitForNet([&] { return download.GetState() != Download::State::Running; })) << test.name;
        EXPECT_EQ(download.GetState(), test.works ? Download::State::Done : Download::State::Failed) << test.name;
        EXPECT_EQ(download.Error().empty(), test.works) << test.name;
        EXPECT_EQ(ReadWholeFile(path), test.works ? "abc" : "old") << test.name;
        EXPECT_EQ(ListFolder(folder.Path()).size(), 1u) << test.name;
    }

    // Another user may have laid a link there.
    const TempFolder other;
    ASSERT_TRUE(ReplaceWholeFile(other / ".bashrc", "his") && RemoveFile(path));
    std::filesystem::create_symlink(other / ".bashrc", path);
    Download download;
    download.Start(here + "/whole", path, 20'000);
    EXPECT_TRUE(WaitForNet([&] { return download.GetState() == Download::State::Done; }));
    EXPECT_EQ(ReadWholeFile(path), "abc");
    EXPECT_EQ(ReadWholeFile(other / ".bashrc"), "his");

    download.Start(here + "/endless", path, 1 << 30);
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
