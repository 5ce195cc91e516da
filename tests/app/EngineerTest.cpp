#include "app/ModelSelect.h"
#include "app/UnitConversion.h"
#include "cycle/circuits/Spots.h"
#include "proto/LinkState.h"
#include "proto/SystemState.h"
#include "tests/app/WholeProgram.h"

namespace
{
// A whole visit: the program with a unit at its port, from the first dialog to the end. Each step leaves a picture.
class Engineer : public WholeProgram
{
protected:
    void SetUp() override
    {
        WholeProgram::SetUp();
        Plug(System("53"));
    }

    void Picture(std::string_view name)
    {
        varo->Frame().Resize(CMainFrame::kPage);
        Probe::KeepPicture(varo->Frame(), name);
    }
    static std::string Stored(int section, int sub, int row, int column)
    {
        const ITEM_VALUE* const cell = g_ItemStore.Find(1, section, sub, row, column);
        return cell ? cell->posted : "no such cell";
    }
};
} // namespace

TEST_F(Engineer, AWholeVisit)
{
    InDialog([](Window& runMode) {
        Probe::KeepPicture(runMode, "visit-1-run-mode");
        Probe::Click(*runMode.Child(kMonitoring));
    });
    ASSERT_TRUE(varo.emplace().InitInstance());

    // The unit tells what it is; the engineer confirms it.
    OnFirstReply(*unit, [](Window& model) {
        EXPECT_EQ(g_System.UnitOfODU, 2);
        Probe::KeepPicture(model, "visit-2-model");
        ConfirmModel(model);
    });
    Advance(25000);
    EXPECT_TRUE(g_LinkAlive && g_FirstCycleDone);
    EXPECT_EQ(Stored(5, 1, 1, 2), "35.0"); // outdoor air
    Picture("visit-3-live");

    // Other units of measure, at once and in every table.
    View().OpenTool(Tool::UnitConversion);
    auto* const units = Find<CUnitConversion>();
    ASSERT_TRUE(units);
    Probe::Click(*units->Child(CUnitConversion::kFirstUnit + 1)); // degrees F
    Probe::Click(*units->Child(CUnitConversion::kOk));
    Advance(600);
    EXPECT_EQ(g_Setup.Temp, 1);
    EXPECT_FLOAT_EQ(g_ItemStore.Find(1, 5, 1, 1, 2)->shown[0], 95);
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
    View().ChooseModel();
    auto& model = *Find<CModelSelect>();
    EXPECT_FALSE(Probe::Modal());
    Choose(dynamic_cast<CZtTinyCombo&>(*model.Child(CModelSelect::kModel)), "Aeris IV");
    ConfirmModel(model);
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
    varo->ExitInstance();
    EXPECT_FALSE(g_Parser.m_CommPort.IsOpen());
}

TEST_F(Engineer, ShowsTheCycleToACustomer)
{
    Launch();
    Advance(3000);
    Window& tabs = *View().Child(CVAROView::kTabs);
    Probe::Click(tabs, Cycle::CentreOf(tabs.Inside()));
    auto diagram = [&]() -> CCvDiagram& {
        for (Window* const window : View().Pages().Children())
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

    View().OpenTool(Tool::UnitConversion);
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kFirstUnit + 1)); // degrees F
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kOk));
    Advance(600);
    EXPECT_EQ(outdoorAir(), "95");

    View().ChooseModel();
    auto& model = *Find<CModelSelect>();
    Choose(dynamic_cast<CZtTinyCombo&>(*model.Child(CModelSelect::kModel)), "Aeris IV");
    ConfirmModel(model);
    Advance(3000);
    EXPECT_STREQ(diagram().Model().name, "CCvVanta4");
    EXPECT_EQ(outdoorAir(), "");
}
