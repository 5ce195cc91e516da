#include "app/ModelSelect.h"
#include "app/UnitConversion.h"
#include "cycle/circuits/Spots.h"
#include "proto/LinkState.h"
#include "proto/SystemState.h"
#include "tests/app/MainWindow.h"
#include "tests/peer/PeerLine.h"

namespace
{
constexpr int kMonitoring = 1502;

// A whole visit: the program with a unit at its port, from the first dialog to the end. Each step leaves a picture.
class Engineer : public MainWindow
{
protected:
    void SetUp() override
    {
        MainWindow::SetUp();
        PeerSystem system;
        ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, "tests/peer/53.peer")), "");
        std::string settings = "[Setup]\nPort=/dev/simulated\nDistributor=Kim\nInstaller=Lee\nModelName=Roof\n"
                               "SiteName=Tower\n";
        for (const auto& [key, value] : system.settings)
            settings += key + "=" + value + "\n";
        ReplaceWholeFile(home / "VARO.ini", settings);
        unit.emplace(system);
        line.emplace(g_Parser.m_CommPort, *unit);
    }
    void TearDown() override
    {
        varo.ExitInstance();
        line.reset();
        MainWindow::TearDown();
    }

    void Picture(std::string_view name)
    {
        varo.Frame().Resize(CMainFrame::kPage);
        Probe::KeepPicture(varo.Frame(), name);
    }
    static std::string Stored(int section, int sub, int row, int column)
    {
        const ITEM_VALUE* const cell = g_ItemStore.Find(1, section, sub, row, column);
        return cell ? cell->text : "no such cell";
    }
    template <class Tool>
    Tool* Find()
    {
        for (Window* const window : Probe::PopUps(varo.View()))
            if (auto* const tool = dynamic_cast<Tool*>(window))
                return tool;
        return nullptr;
    }

    std::optional<Peer> unit;
    std::optional<PeerLine> line;
    CVARO8 varo;
};
} // namespace

TEST_F(Engineer, AWholeVisit)
{
    InDialog([](Window& runMode) {
        Probe::KeepPicture(runMode, "visit-1-run-mode");
        Probe::Click(*runMode.Child(kMonitoring));
    });
    ASSERT_TRUE(varo.InitInstance());

    // The unit tells what it is; the engineer confirms it.
    OnFirstReply(*unit, [](Window& model) {
        EXPECT_EQ(g_System.UnitOfODU, 2);
        Probe::KeepPicture(model, "visit-2-model");
        Probe::Click(*model.Child(CModelSelect::kOk));
    });
    Advance(25000);
    EXPECT_TRUE(g_LinkAlive && g_FirstCycleDone);
    EXPECT_EQ(Stored(5, 1, 1, 2), "35.0"); // outdoor air
    Picture("visit-3-live");

    // Other units of measure, at once and in every table.
    varo.View().OpenTool(Tool::UnitConversion);
    auto* const units = Find<CUnitConversion>();
    ASSERT_TRUE(units);
    Probe::Click(*units->Child(CUnitConversion::kFirstUnit + 1)); // degrees F
    Probe::Click(*units->Child(CUnitConversion::kOk));
    Advance(600);
    EXPECT_EQ(g_Setup.Temp, 1);
    EXPECT_FLOAT_EQ(g_ItemStore.Find(1, 5, 1, 1, 2)->value[0], 95);
    Picture("visit-4-units");

    // The unit falls silent and comes back.
    unit->Disturb({PeerFault::kSilence, {}, 0, 1, 20000});
    Advance(12000);
    EXPECT_FALSE(g_LinkAlive);
    Picture("visit-5-silent");
    Advance(20000);
    EXPECT_TRUE(g_LinkAlive);
    Picture("visit-6-back");

    // Another model: nothing of the old one stays.
    varo.View().ChooseModel();
    auto& model = *Find<CModelSelect>();
    EXPECT_FALSE(Probe::Modal());
    Choose(dynamic_cast<CZtTinyCombo&>(*model.Child(CModelSelect::kModel)), "Aeris IV");
    Probe::Click(*model.Child(CModelSelect::kOk));
    EXPECT_FALSE(model.IsShown());
    Advance(3000);
    EXPECT_EQ(g_Proto.nModelType, 23);
    EXPECT_EQ(Stored(5, 1, 1, 2), "");
    EXPECT_FALSE(g_LinkAlive);
    Picture("visit-7-other-model");

    for (const std::string& complaint : unit->m_complaints)
        if (complaint.find("02 0E") == complaint.npos) // requests for the other model
            ADD_FAILURE() << complaint;
    EXPECT_TRUE(unit->m_commands.empty());
    varo.ExitInstance();
    EXPECT_FALSE(g_Parser.m_CommPort.IsOpen());
}

TEST_F(Engineer, ShowsTheCycleToACustomer)
{
    InDialog([](Window& runMode) { Probe::Click(*runMode.Child(kMonitoring)); });
    ASSERT_TRUE(varo.InitInstance());
    OnFirstReply(*unit, [](Window& model) { Probe::Click(*model.Child(CModelSelect::kOk)); });
    Advance(3000);
    Window& tabs = *varo.View().Child(CVAROView::kTabs);
    Probe::Click(tabs, Cycle::CentreOf(tabs.Inside()));
    auto diagram = [&]() -> CCvDiagram& {
        for (Window* const window : varo.View().Pages().Children())
            if (auto* const page = dynamic_cast<CCycleView*>(window); page && page->IsShown())
                return *page->Diagram();
        throw std::runtime_error("no cycle page");
    };
    auto outdoorAir = [&] {
        const auto& readings = diagram().ShownCircuit().readings;
        const auto air = std::ranges::find(readings, &Cycle::kAir, [](const auto& r) { return &r.what.spot; });
        return dynamic_cast<CZtStatic&>(*diagram().Child(CCvDiagram::kReadings + int(air - readings.begin())))
            .GetText();
    };
    Advance(22000);
    EXPECT_EQ(outdoorAir(), "35");
    Picture("visit-cycle");

    varo.View().OpenTool(Tool::UnitConversion);
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kFirstUnit + 1)); // degrees F
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kOk));
    Advance(600);
    EXPECT_EQ(outdoorAir(), "95");

    varo.View().ChooseModel();
    auto& model = *Find<CModelSelect>();
    Choose(dynamic_cast<CZtTinyCombo&>(*model.Child(CModelSelect::kModel)), "Aeris IV");
    Probe::Click(*model.Child(CModelSelect::kOk));
    Advance(3000);
    EXPECT_STREQ(diagram().Model().name, "CCvVanta4");
    EXPECT_EQ(outdoorAir(), "");
}
