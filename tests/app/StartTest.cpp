#include "app/CommSelect.h"
#include "app/ModelSelect.h"
#include "tests/app/MainWindow.h"

#include "proto/Checks.h"

#include <filesystem>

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
                                             Answer(answer);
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
        Later([this, choice] {
            Window* const dialog = Probe::Modal();
            ASSERT_TRUE(dialog);
            Probe::KeepPicture(*dialog, "start");
            if (choice == kClosed)
                dialog->Post(kCloseMessage);
            else
                Probe::Click(*dialog->Child(choice));
        });
        return varo.InitInstance();
    }
    // In the model dialog that opens next.
    void Answer(int button)
    {
        Later([this, button] {
            Window* const dialog = Probe::Modal();
            ASSERT_TRUE(dialog && dialog->Child(button));
            asked = true;
            Probe::Click(*dialog->Child(button));
        });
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
    int answer = CModelSelect::kOk;
};
} // namespace

TEST_F(Start, MonitoringIdentifiesTheUnit)
{
    ASSERT_TRUE(Run(kClosed)); // nothing chosen: monitoring
    EXPECT_EQ(g_RunMode, 0);
    EXPECT_EQ(opened, "/dev/ttyTEST");
    EXPECT_TRUE(varo.Frame().IsVisible());
    EXPECT_FALSE(g_bModelChosen);

    std::vector<std::uint8_t> frame(55);
    frame[0] = 2;
    frame[1] = 57;
    frame[2] = 11;
    frame[4] = 150;           // Aeris 5 HR
    frame[5] = frame[17] = 1; // two outdoor units
    frame[53] = 12;
    frame[54] = 2;
    AddCrc16BE(frame);
    g_Parser.m_CommPort.Arrive(frame);
    Answer(CModelSelect::kOk);
    Advance(3000);
    EXPECT_TRUE(asked);
    EXPECT_TRUE(g_bModelChosen);
    EXPECT_EQ(g_Proto.nModelType, 52);
    EXPECT_EQ(g_System.UnitOfODU, 2);
    EXPECT_TRUE(g_Parser.CurrentDecoder());
    Probe::KeepPicture(varo.Frame(), "start-identified");
}

TEST_F(Start, OtherRunModes)
{
    ASSERT_TRUE(Run(kRecordings));
    EXPECT_TRUE(g_bNoLink && opened.empty());
    varo.ExitInstance();

    for (const int choice : {kManual, kUpdate}) {
        ResetState();
        boxes.clear();
        ASSERT_TRUE(Run(choice));
        Advance(1000);
        EXPECT_TRUE(Told(GetText("TXT_NOT_YET")));
        EXPECT_TRUE(varo.Frame().IsVisible() && opened.empty());
        varo.ExitInstance();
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
}
