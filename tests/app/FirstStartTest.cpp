#include "app/AlarmBox.h"
#include "app/ModelSelect.h"
#include "proto/LinkState.h"
#include "tests/app/MainWindow.h"
#include "tests/peer/PeerLine.h"

#include <deque>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{
using Dialog = CModelSelect;
constexpr int kMonitoring = 1502, kManual = 1505;

// The program as it is shipped, at the largest system. Each model dialog of the hub is answered by the next step.
class FirstStart : public MainWindow
{
protected:
    void SetUp() override
    {
        MainWindow::SetUp();
        ReplaceWholeFile(home / "VARO.ini", *ReadWholeFile(JoinPath(SOURCE_DIR, "res/VARO.ini")));
        PeerSystem system;
        ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, "tests/peer/53-large.peer")), "");
        unit.emplace(system);
        line.emplace(g_Parser.m_CommPort, *unit);
    }
    void TearDown() override
    {
        varo.ExitInstance();
        line.reset();
        MainWindow::TearDown();
    }

    struct Program : CVARO8 {
        std::function<void()> beforeDialog;
        bool ChooseModel() override
        {
            beforeDialog();
            return CVARO8::ChooseModel();
        }
    };
    void Run(int mode)
    {
        varo.beforeDialog = [this] {
            InDialog([this](Window& dialog) {
                hints.push_back(dynamic_cast<CZtStatic&>(*dialog.Child(Dialog::kHint)).GetText());
                EXPECT_TRUE(dynamic_cast<CZtStatic&>(*dialog.Child(Dialog::kHint)).Fits());
                if (steps.empty())
                    return dialog.EndModal(0);
                const auto step = steps.front();
                steps.pop_front();
                step(dialog);
            });
        };
        InDialog([mode](Window& runMode) { Probe::Click(*runMode.Child(mode)); });
        ASSERT_TRUE(varo.InitInstance());
    }
    static void Fill(Window& dialog, std::string_view model)
    {
        const std::pair<int, std::string_view> choices[] = {
            {Dialog::kFamily, "Aeris H/P"}, {Dialog::kModel, model}, {Dialog::kRefrigerant, "R410A"}};
        for (const auto& [list, item] : choices)
            Choose(dynamic_cast<CZtTinyCombo&>(*dialog.Child(list)), item);
        for (int site = Dialog::kDistributor; site <= Dialog::kSiteName; ++site)
            dynamic_cast<CZtEdit&>(*dialog.Child(site)).SetText("Site");
        Probe::Click(*dialog.Child(Dialog::kOduSide));
    }
    static void Ok(Window& dialog) { Probe::Click(*dialog.Child(Dialog::kOk)); }
    static bool Monitors(UnitCounts counts)
    {
        return g_LinkAlive && g_bAlarmPopup && g_Proto.nModelType == 53 &&
               counts == UnitCounts{g_System.UnitOfODU, g_System.UnitOfIDU, g_System.UnitOfHRU};
    }

    std::optional<Peer> unit;
    std::optional<PeerLine> line;
    Program varo;
    std::deque<std::function<void(Window&)>> steps;
    std::vector<std::string> hints;
};
} // namespace

TEST_F(FirstStart, TheChosenFamilyIsAskedAndMayKnowBetter)
{
    steps = {[](Window& dialog) {
                 Fill(dialog, "Aeris 5");
                 Ok(dialog);
             },
             Ok};
    Run(kMonitoring);
    Advance(10'000);
    EXPECT_EQ(hints, (std::vector{GetText("TXT_MODELSELECT_NOT_ASKED"), GetText("TXT_MODELSELECT_OTHER")}));
    EXPECT_TRUE(Monitors({4, 64, 0}));
    EXPECT_NE(ReadWholeFile(home / "VARO.ini")->find("UnitOfIDU=64"), std::string::npos);
    EXPECT_TRUE(boxes.empty() && unit->m_commands.empty());
}

TEST_F(FirstStart, WithoutAnAnswerTheChoiceHolds)
{
    unit->Disturb({PeerFault::kLose, {}, 0, 5});
    steps = {[](Window& dialog) {
        Fill(dialog, "Aeris 5");
        Ok(dialog);
    }};
    Run(kMonitoring);
    Advance(10'000);
    EXPECT_EQ(hints.size(), 1u);
    EXPECT_TRUE(g_bModelChosen && g_Parser.CurrentController());
}

TEST_F(FirstStart, MonitoringBeginsFromTheMenuAfterTheManualMode)
{
    Run(kManual);
    Advance(1000);
    varo.View().ChooseModel();
    Window& dialog = *Probe::PopUps(varo.View()).back();
    varo.View().ChooseModel();
    EXPECT_FALSE(dialog.IsShown());
    varo.View().ChooseModel();
    Fill(dialog, "Aeris 5");
    Choose(dynamic_cast<CZtTinyCombo&>(*dialog.Child(Dialog::kOduCount)), "4Unit");
    dynamic_cast<CZtEdit&>(*dialog.Child(Dialog::kIduCount)).SetText("64");
    Ok(dialog);
    Advance(10'000);
    EXPECT_TRUE(hints.empty()) << "the unit has told the same";
    EXPECT_TRUE(Monitors({4, 64, 0}));
}

// Neither the power of the unit nor its model is to blame, and the first box has told it.
TEST_F(FirstStart, AMissingPortIsNamedUntilThereIsOne)
{
    line->m_plugged = false;
    steps = {[](Window& dialog) {
        Fill(dialog, "Aeris 5");
        Ok(dialog);
    }};
    Run(kMonitoring);
    const auto says = [this](const char* key) {
        const Window& status = *varo.View().Children()[1];
        return dynamic_cast<CZtStatic&>(*status.Child(CStateInfo::kLines)).GetText() == GetText(key);
    };
    const auto notes = [this] {
        for (Window* const window : Probe::PopUps(varo.View()))
            if (auto* const box = dynamic_cast<CAlarmBox*>(window); box && box->IsShown())
                return dynamic_cast<CZtLogEdit&>(*box->Child(CAlarmBox::kList)).GetText();
        return std::string();
    };
    for (int second = 0; second < 90; ++second) {
        Advance(1000);
        EXPECT_TRUE(says("TXT_INFO_NO_PORT")) << second;
    }
    EXPECT_EQ(boxes.size(), 1u);
    EXPECT_EQ(notes(), "");

    unit->Disturb({.kind = PeerFault::kSilence, .ms = 50'000});
    line->m_plugged = true;
    Advance(10'000);
    EXPECT_TRUE(says("TXT_INFO_COMM_WAIT"));
    EXPECT_EQ(notes(), "");
    Advance(30'000);
    EXPECT_TRUE(says("TXT_INFO_COMM_ERR"));
    EXPECT_EQ(notes(), GetText("TXT_NEVER_ANSWERED") + "\n");
    Advance(15'000);
    EXPECT_TRUE(says("TXT_INFO_COMM_OK"));
    EXPECT_EQ(notes(), "") << "the unit has answered";
    line->Unplug();
    Advance(1000);
    EXPECT_TRUE(says("TXT_INFO_NO_PORT"));
}

TEST_F(FirstStart, APortThatIsRefusedTellsWhy)
{
    line.reset();
    ReplaceWholeFile(home / "port", "");
    chmod((home / "port").c_str(), 0);
    CCommPort port;
    const uid_t user = geteuid();
    constexpr uid_t kNobody = 65534;
    ASSERT_TRUE(user != 0 || seteuid(kNobody) == 0); // root may do anything
    EXPECT_FALSE(port.Open(nullptr, home / "port", 9600, false, 1));
    ASSERT_EQ(seteuid(user), 0);
    EXPECT_EQ(port.WhySilent(), kPortRefused);
    EXPECT_FALSE(port.Open(nullptr, home / "none", 9600, false, 1));
    EXPECT_EQ(port.WhySilent(), kNoPort);

    const int far = posix_openpt(O_RDWR | O_NOCTTY);
    ASSERT_TRUE(far >= 0 && grantpt(far) == 0 && unlockpt(far) == 0);
    SerialPort other; // of another program
    ASSERT_TRUE(other.Open(ptsname(far), 9600));
    for (int n = 0; n < 2; ++n)
        EXPECT_FALSE(port.Open(nullptr, ptsname(far), 9600, false, 1));
    EXPECT_EQ(port.WhySilent(), kPortInUse);
    close(far);
    Application::Pump();
    ASSERT_EQ(boxes.size(), 3u);
    EXPECT_NE(boxes[0].find("\nPermission denied\nYour user needs to be in the group dialout"), std::string::npos);
    EXPECT_TRUE(boxes[1].ends_with("none)\nNo such file or directory\n" + GetText("TXT_ERROR_SETUP_PORT")));
    EXPECT_TRUE(boxes[2].ends_with(")\nDevice or resource busy\n" + GetText("TXT_PORT_IN_USE")));
}

TEST_F(FirstStart, EverySimulatedSystemThatIsOfferedCanBeChosen)
{
    const std::string folder = JoinPath(SOURCE_DIR, "tests/peer");
    for (const std::string& name : ListFolder(folder)) {
        PeerSystem system;
        if (ExtensionOf(name) != "peer" || !system.Load(JoinPath(folder, name)).empty())
            continue;
        const bool marked = ReadWholeFile(JoinPath(folder, name))->find("\n# For tests only") != std::string::npos;
        EXPECT_TRUE(marked || system.settings["Connect"] == "ODU" || OffersIduLine(system.settings["Model1"]))
            << name << " needs the line \"# For tests only\"";
    }
}
