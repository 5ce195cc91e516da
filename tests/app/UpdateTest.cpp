#include "app/UpdateControl.h"
#include "app/Updater.h"
#include "tests/app/MainWindow.h"
#include "tests/support/HttpsServer.h"
#include "tests/support/Loopback.h"

namespace
{
using Dialog = CUpdateControl;
using Texts = std::vector<std::string>;
const std::string kInfoPath = "/Autoupdate/VARO/high_version/server_info.ini";
const std::string kInstallerPath = "/Autoupdate/VARO/high_version/VARO_Install_ENG.ext";
const std::string kNewVersion = "FILE_VERSION=8.4.0\nFILE_NAME_ENG=any\nFILE_SHA256_ENG=" + ToUpper(kHashOfAbc) + "\n";

// Stands for the main window, and for the engineer, who answers the update window with OK.
class Desk : public Window
{
public:
    Texts seen, details; // in the update window
    int closed = 0;
    std::function<void(Window& dialog)> onLoading;
    std::function<void()> onReady; // before he says that it may be installed
    std::string cancelAt;

protected:
    void OnClose() override { ++closed; }
    void OnTimer(int) override
    {
        auto* const dialog = dynamic_cast<Dialog*>(Probe::Modal());
        if (!dialog || std::exchange(m_busy, true))
            return;
        const auto read = [&](int label) { return dynamic_cast<CZtStatic&>(*dialog->Child(label)).GetText(); };
        const std::string text = read(Dialog::kText);
        if (text == GetText("TXT_UPDATE_LOADING")) {
            dialog->Send(kCommandMessage, Dialog::kOk); // once more
            if (onLoading)
                onLoading(*dialog);
        } else {
            seen.push_back(text);
            details.push_back(read(Dialog::kDetail));
            if (onReady && (text == GetText("TXT_UPDATE_RESTART") || text == GetText("TXT_UPDATE_UNZIP")))
                onReady();
            Probe::KeepPicture(*dialog, "update-" + std::string(FirstChars(text, 3)));
            Probe::Click(*dialog->Child(text == cancelAt ? Dialog::kCancel : Dialog::kOk));
        }
        m_busy = false;
    }

private:
    bool m_busy = false;
};

class Update : public MainWindow
{
protected:
    void SetUp() override
    {
        MainWindow::SetUp();
        SetClock(nullptr);
        setenv("TMPDIR", temporary.Path().c_str(), 1);
        Probe::TrustCertificate(server.Certificate());
        g_Setup.UpdateServer = server.Address() + "/";
        SetStartHook([this](const std::string& program, const Texts& arguments) {
            started.push_back(program);
            started.insert(started.end(), arguments.begin(), arguments.end());
            return startError;
        });
        desk.CreateWindow(WindowKind::Main, nullptr, Rect::At(0, 0, 800, 600));
        desk.SetTimer(1, 20);
    }
    void TearDown() override
    {
        SetStartHook(nullptr);
        unsetenv("TMPDIR");
        desk.DestroyWindow();
        MainWindow::TearDown();
    }
    void Publish(const std::string& info) { server.Offer(kInfoPath, HttpsServer::File("[MAIN]\n" + info)); }
    void RunUpdate()
    {
        desk.seen.clear();
        desk.details.clear();
        updater.RunProgramUpdate();
        Application::Pump();
    }
    static Texts Of(std::initializer_list<const char*> keys)
    {
        Texts texts;
        for (const char* const key : keys)
            texts.push_back(GetText(key));
        return texts;
    }
    Texts Files() { return ListFolder(home.Path()); }

    TempFolder temporary;
    HttpsServer server{"127.0.0.1,DNS:localhost"};
    Desk desk;
    CUpdater updater{desk};
    Texts started;
    std::string startError;
};
} // namespace

TEST_F(Update, AGoodInstallerIsStarted)
{
    Publish(kNewVersion);
    server.Offer(kInstallerPath, HttpsServer::File("abc"));
    desk.cancelAt = GetText("TXT_UPDATE_RESTART");
    RunUpdate();
    EXPECT_EQ(Files(), (Texts{"Lang.ini", "server_info.ini"}));
    EXPECT_TRUE(started.empty());
    EXPECT_EQ(server.Asked(), (Texts{kInfoPath, kInstallerPath}));

    desk.cancelAt.clear();
    startError = "It cannot be started.";
    RunUpdate();
    EXPECT_EQ(boxes, Texts{startError});
    EXPECT_EQ(desk.closed, 0);

    startError.clear();
    RunUpdate();
    EXPECT_EQ(desk.seen, Of({"TXT_UPDATE_NEWVERSION", "TXT_UPDATE_RESTART"}));
    EXPECT_EQ(desk.details, Texts(2, "https://127.0.0.1   Version: 8.4.0"));
    ASSERT_EQ(started.size(), 2u);
    EXPECT_EQ(FileNameOf(started[1]), "VARO_Install.exe");
    EXPECT_EQ(ReadWholeFile(started[1]), "abc");
    EXPECT_EQ(access(started[1].c_str(), X_OK), 0);
    EXPECT_EQ(desk.closed, 1);
}

// A folder on a stick, say, is open to everybody.
TEST_F(Update, OnlyWhatWasCheckedIsStarted)
{
    Publish(kNewVersion);
    server.Offer(kInstallerPath, HttpsServer::File("abc"));
    desk.onReady = [&] { ReplaceWholeFile(home / "VARO_Install.exe", "abd"); };
    RunUpdate();
    EXPECT_EQ(boxes, Of({"TXT_UPDATE_CHANGED"}));
    EXPECT_TRUE(started.empty());
    EXPECT_EQ(desk.closed, 0);

    desk.onReady = nullptr;
    RunUpdate();
    ASSERT_EQ(started.size(), 1u);
    struct stat folder;
    ASSERT_EQ(stat(FolderOf(started[0]).c_str(), &folder), 0);
    EXPECT_EQ(folder.st_mode & 0777, 0700u) << "else it could be changed after the check";
}

// A host that everybody knows may lead to any other.
TEST_F(Update, TheHostThatTheInstallerCameFromIsNamed)
{
    Publish(kNewVersion);
    const std::string port = server.Address().substr(server.Address().rfind(':'));
    server.Offer(kInstallerPath, HttpsServer::LeadTo("https://localhost" + port + "/other"));
    server.Offer("/other", HttpsServer::File("abc"));
    RunUpdate();
    EXPECT_EQ(desk.details, (Texts{"https://127.0.0.1   Version: 8.4.0", "https://localhost   Version: 8.4.0"}));
}

TEST_F(Update, OfALongHostTheEndIsShown)
{
    std::string host;
    for (int n = 0; n < 12; ++n)
        host += "varo-updates.";
    for (const char* const version :
         {"8.4.0", "8.4.0 of the maker, tried and recommended by all of his engineers everywhere"}) {
        Dialog dialog(
            {"https://" + host + "other.example/a", home / "a", kHashOfAbc, version, "TXT_UPDATE_NEWVERSION", "", 1});
        desk.cancelAt = GetText("TXT_UPDATE_NEWVERSION");
        EXPECT_FALSE(dialog.DoModal(&desk));
        EXPECT_TRUE(desk.details.back().starts_with("https://\u2026")) << desk.details.back();
        EXPECT_NE(desk.details.back().find(".other.example   Version: 8.4"), std::string::npos) << desk.details.back();
    }
}

TEST_F(Update, ABadInstallerLeavesNothingBehind)
{
    const struct {
        const char* name;
        std::string info;
        HttpsServer::Answer installer;
    } cases[] = {
        {"changed", kNewVersion, HttpsServer::File("abd")},
        {"cut", kNewVersion, HttpsServer::File("ab", 1)},
        {"missing", kNewVersion, {"HTTP/1.1 404 Not Found\r\nContent-Length: 3\r\n\r\nabc"}},
        {"no hash", "FILE_VERSION=9\nFILE_NAME_ENG=any\nFILE_SHA256=" + kHashOfAbc, HttpsServer::File("abc")},
        {"endless", kNewVersion, HttpsServer::Endless()},
    };
    for (const auto& test : cases) {
        Publish(test.info);
        server.Offer(kInstallerPath, test.installer);
        ReplaceWholeFile(home / "VARO_Install.exe", "abc"); // an old one must not decide
        // The window lives while the bytes come; then its time runs out.
        desk.onLoading = [&, looks = 0](Window&) mutable {
            if (!test.installer.endless || ++looks != 10)
                return;
            SetClock(&clock);
            Advance(501'000);
            SetClock(nullptr);
        };
        RunUpdate();
        EXPECT_EQ(desk.seen, Of({"TXT_UPDATE_NEWVERSION", "TXT_UPDATE_CHECK_FAIL"})) << test.name;
        EXPECT_EQ(Files(), (Texts{"Lang.ini", "server_info.ini"})) << test.name;
    }
    EXPECT_TRUE(started.empty());
    EXPECT_EQ(desk.closed, 0);
}

TEST_F(Update, WhatCountsAsANewVersion)
{
    desk.cancelAt = GetText("TXT_UPDATE_NEWVERSION");
    for (const auto& [info, offered] : {std::pair{"FILE_VERSION=8.3.5\nFILE_NAME_ENG=a", true},
                                        {"FILE_VERSION=8.3.6\nFILE_NAME_ENG=a", false},
                                        {"FILE_VERSION=9\nFILE_NAME=a", false}}) {
        boxes.clear();
        desk.closed = 0;
        Publish(info);
        RunUpdate();
        EXPECT_EQ(desk.seen.size(), std::size_t(offered)) << info;
        EXPECT_EQ(boxes, offered ? Texts() : Of({"TXT_UPDATE_LATEST"})) << info;
        EXPECT_EQ(desk.closed, !offered) << info;
    }
}

TEST_F(Update, AnAnswerWithoutAVersionIsAFailure)
{
    for (const char* const answer :
         {"<html><body>We will be back soon.</body></html>", "", "[MAIN]\nFILE_VERSION=\nFILE_NAME_ENG=a"}) {
        boxes.clear();
        server.Offer(kInfoPath, HttpsServer::File(answer));
        RunUpdate();
        ASSERT_EQ(boxes.size(), 1u) << answer;
        EXPECT_TRUE(boxes[0].starts_with(GetText("TXT_UPDATE_CHECK_FAIL"))) << boxes[0];
    }
}

TEST_F(Update, AServerWithAWrongCertificateIsNotHeard)
{
    Publish(kNewVersion);
    Probe::TrustCertificate(HttpsServer().Certificate());
    ReplaceWholeFile(home / "server_info.ini", "[MAIN]\n" + kNewVersion);
    RunUpdate();
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_TRUE(boxes[0].starts_with(GetText("TXT_UPDATE_CHECK_FAIL")));
    EXPECT_TRUE(desk.seen.empty() && server.Asked().empty());
    EXPECT_EQ(Files(), Texts{"Lang.ini"});
}

TEST_F(Update, TheManualsAreCheckedToo)
{
    server.Offer("/Autoupdate/VARO/Help/ENG/Help.zip", HttpsServer::File("abc"));
    Publish("HELP_SHA256=" + std::string(64, '0'));
    updater.RunManualDownload();
    EXPECT_EQ(desk.seen, Of({"TXT_UPDATE_NEWPDF", "TXT_UPDATE_CHECK_FAIL"}));
    EXPECT_FALSE(FileExists(home / "Help.zip"));

    Publish("HELP_SHA256=" + kHashOfAbc);
    updater.RunManualDownload();
    Application::Pump();
    EXPECT_EQ(desk.seen.back(), GetText("TXT_UPDATE_UNZIP"));
    EXPECT_EQ(desk.details.back(), "https://127.0.0.1");
    EXPECT_EQ(ReadWholeFile(home / "Help.zip"), "abc");
    // Opened, or the engineer hears that this desktop has no program for it.
    EXPECT_EQ(desk.closed, int(!started.empty()));
    EXPECT_EQ(boxes.size(), std::size_t(started.empty()));

    started.clear();
    boxes.clear();
    desk.closed = 0;
    desk.onReady = [&] { ReplaceWholeFile(home / "Help.zip", "abd"); };
    updater.RunManualDownload();
    Application::Pump();
    EXPECT_EQ(boxes, Of({"TXT_UPDATE_CHANGED"}));
    EXPECT_TRUE(started.empty());
    EXPECT_EQ(desk.closed, 0);
}

TEST_F(Update, WhileMonitoringOnlyANewVersionIsTold)
{
    SetClock(&clock);
    desk.KillTimer(1);
    Open(Type::Aeris5);
    Advance(19'000);
    EXPECT_TRUE(server.Asked().empty());
    EXPECT_TRUE(WaitForNet([this] {
        Advance(100);
        return server.Asked().size() == 5;
    }));
    Advance(10'000);
    SendToView(kViewArmUpdate, 1);
    Advance(30'000);
    EXPECT_EQ(server.Asked().size(), 5u);
    EXPECT_TRUE(boxes.empty());

    SetClock(nullptr);
    desk.SetTimer(1, 20);
    Publish(kNewVersion);
    desk.cancelAt = GetText("TXT_UPDATE_NEWVERSION");
    updater.CheckQuietly();
    EXPECT_TRUE(WaitForNet([this] { return !desk.seen.empty(); }));

    // An installer that he accepts would run although he does not let the recording end.
    desk.seen.clear();
    g_bRecording = 1;
    updater.CheckQuietly();
    EXPECT_TRUE(desk.seen.empty());
    g_bRecording = 0;
    updater.CheckQuietly();
    EXPECT_FALSE(desk.seen.empty());
}

// Else two downloads would write one file, and one window could remove what the other has checked.
TEST_F(Update, AnOfferThatIsOpenIsNotMadeAgain)
{
    Publish(kNewVersion);
    server.Offer(kInstallerPath, HttpsServer::File("abc"));
    desk.onLoading = [&](Window& first) {
        Later([&first] {
            if (Window* const top = Probe::Modal(); top && top != &first) {
                ADD_FAILURE() << "a second window";
                top->EndModal(0);
            }
        });
        updater.CheckQuietly(); // a model was confirmed while the server was slow
    };
    updater.CheckQuietly();
    EXPECT_TRUE(WaitForNet([this] { return desk.closed == 1; }));
    EXPECT_EQ(started.size(), 1u);
}
