#include "app/ModelSelect.h"
#include "tests/app/MainWindow.h"

#include "proto/LinkState.h"
#include "proto/SystemState.h"
#include "tests/peer/PeerLine.h"

namespace
{
constexpr int kMonitoring = 1502, kRecordings = 1503, kUpdate = 1504, kManual = 1505, kClosed = 0;

// The whole program, from the first dialog on.
class Start : public MainWindow
{
protected:
    void SetUp() override
    {
        MainWindow::SetUp();
        Settings("Port=/dev/ttyTEST\n");
        g_Parser.m_CommPort.SetLine({[this](const std::string& port, int) {
                                         opened = port;
                                         if (!lineWorks && !asked)
                                             InDialog([this](Window& model) { Answer(model); });
                                         return lineWorks;
                                     },
                                     [](std::span<const std::uint8_t>) {}});
    }
    void TearDown() override
    {
        varo.ExitInstance();
        g_Parser.m_CommPort.SetLine({});
        MainWindow::TearDown();
    }

    void Settings(const std::string& more)
    {
        ReplaceWholeFile(home / "VARO.ini", "[Setup]\nModel1=Aeris H/P\nModel2=Aeris 5\nRef=R410A\nConnect=ODU\n"
                                            "Distributor=Kim\nInstaller=Lee\nModelName=Roof\nSiteName=Tower\n" +
                                                more);
    }
    bool Run(int choice)
    {
        InDialog([choice](Window& runMode) {
            Probe::KeepPicture(runMode, "start");
            if (choice == kClosed)
                runMode.Post(kCloseMessage);
            else
                Probe::Click(*runMode.Child(choice));
        });
        return varo.InitInstance();
    }
    void Answer(Window& model)
    {
        ASSERT_TRUE(model.Child(answer));
        asked = true;
        Probe::Click(*model.Child(answer));
    }
    bool Told(std::string_view text)
    {
        Application::Pump();
        return std::ranges::any_of(boxes, [&](const std::string& box) { return box.find(text) != box.npos; });
    }

    CVARO8 varo;
    std::string opened;
    bool lineWorks = true;
    bool asked = false;
    int answer = CModelSelect::kOk; // to the question for the model
};
} // namespace

TEST_F(Start, MonitoringWaitsForTheUnit)
{
    ASSERT_TRUE(Run(kClosed)); // nothing chosen: monitoring
    EXPECT_EQ(g_RunMode, 0);
    EXPECT_EQ(opened, "/dev/ttyTEST");
    EXPECT_TRUE(varo.Frame().IsVisible());
    EXPECT_FALSE(g_bModelChosen);
}

TEST_F(Start, EndsInAWindowFullOfLiveValues)
{
    PeerSystem system;
    ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, "tests/peer/53.peer")), "");
    Peer unit(system);
    {
        PeerLine line(g_Parser.m_CommPort, unit);
        ASSERT_TRUE(Run(kMonitoring));
        OnFirstReply(unit, [this](Window& model) { Answer(model); });
        Advance(1000);
        EXPECT_TRUE(asked && g_bModelChosen);
        EXPECT_EQ(g_Proto.nModelType, 53);
        EXPECT_EQ(g_System.UnitOfODU, 2);
        auto outdoorAir = [](int odu) { return g_ItemStore.Find(1, 5, 1, 1, 2 + odu)->posted; };
        EXPECT_EQ(outdoorAir(0), ""); // nothing is shown before it has been reported

        Advance(20000);
        EXPECT_TRUE(unit.m_complaints.empty()) << unit.m_complaints[0];
        EXPECT_TRUE(g_LinkAlive);
        EXPECT_EQ(outdoorAir(0), "35.0");
        varo.Frame().Resize(CMainFrame::kPage);
        Probe::KeepPicture(varo.Frame(), "start-live");

        // Other units hold for all that is shown, at once, and bring nothing of units that are not there.
        unit.Disturb({PeerFault::kSilence, {}, 0, 1, 60000});
        Advance(3000);
        g_Setup.Temp = 1;
        Advance(500);
        EXPECT_EQ(g_ItemStore.Find(1, 5, 1, 1, 2)->shown[0], 95.f);
        EXPECT_EQ(outdoorAir(2), "");
        varo.ExitInstance();
    }
}

TEST_F(Start, OtherRunModes)
{
    ReplaceWholeFile(home / "VARO_Install.exe", "old");
    ReplaceWholeFile(home / "Help.zip", "manuals");
    ASSERT_TRUE(Run(kRecordings));
    EXPECT_TRUE(g_bNoLink && opened.empty());
    EXPECT_FALSE(FileExists(home / "VARO_Install.exe"));
    EXPECT_TRUE(FileExists(home / "Help.zip")) << "he may not have unpacked it yet";
    varo.ExitInstance();

    for (const int choice : {kManual, kUpdate}) {
        ResetState();
        boxes.clear();
        ASSERT_TRUE(Run(choice));
        EXPECT_TRUE(varo.Frame().IsVisible() && opened.empty());
        SetDialogScript({[this](const std::string& text, const std::string&) {
            boxes.push_back(text);
            Later([this] { varo.ExitInstance(); }); // before the update mode ends the program of the tests
        }});
        Advance(1000);
        EXPECT_TRUE(Told(GetText("TXT_UPDATE_NO_SERVER")));
    }
}

TEST_F(Start, WithoutTexts)
{
    RemoveFile(home / "Lang.ini");
    EXPECT_FALSE(varo.InitInstance());
    EXPECT_TRUE(Told(home / "Lang.ini"));
}

TEST_F(Start, WithoutSettings)
{
    RemoveFile(home / "VARO.ini");
    EXPECT_TRUE(Run(kMonitoring));
    EXPECT_EQ(opened, "/dev/ttyUSB0");
    EXPECT_TRUE(boxes.empty());
}

TEST_F(Start, SettingsThatCannotBeWritten)
{
    RemoveFile(home / "VARO.ini");
    MakeFolder(home / "VARO.ini");
    EXPECT_TRUE(Run(kRecordings));
    EXPECT_TRUE(Told("VARO.ini Error!"));
}

TEST_F(Start, WithoutThePort)
{
    lineWorks = false;
    answer = CModelSelect::kCancel;
    EXPECT_FALSE(Run(kMonitoring));
    EXPECT_TRUE(asked);
    EXPECT_TRUE(Told("/dev/ttyTEST"));
    varo.ExitInstance();

    // With a model the engineer can go on, and connect later.
    ResetState();
    asked = false;
    answer = CModelSelect::kOk;
    EXPECT_TRUE(Run(kMonitoring));
    EXPECT_TRUE(asked && g_bModelChosen);
    EXPECT_TRUE(varo.Frame().IsVisible());
    Advance(5000);
    EXPECT_FALSE(g_Parser.m_CommPort.IsOpen());
    lineWorks = true;
    Advance(5000);
    EXPECT_TRUE(g_Parser.m_CommPort.IsOpen());
}

TEST_F(MainWindow, FileDialogsBeginAmongTheEngineersFiles)
{
    std::vector<std::string> folders;
    SetDialogScript({.file = [&](const FileQuestion& question, bool) {
        folders.push_back(question.folder);
        return std::string();
    }});
    Open(Type::Aeris5);
    CVARO8().AskFile("CSV", HubWindows::OldFile::Replaced);
    view.TogglePlayback();
    EXPECT_EQ(folders, (std::vector{home.Path(), home / "Data"}));
}
