#include "app/Menus.h"
#include "monitor/MonMiniGraph.h"
#include "proto/CommandState.h"
#include "record/Fields.h"
#include "tests/app/WholeProgram.h"
#include "tests/support/CutTexts.h"
#include "tests/support/ModelTypes.h"
#include "tools/info/GridWindow.h"

#include <ranges>
#include <set>

// One visit to a machine of each type, in the real windows: the engineer looks at all that is offered and commands
// nothing. The pictures are for people to look at.
namespace
{
class Visit : public WholeProgram, public testing::WithParamInterface<int>
{
protected:
    // All that can be read in a window fits, and no value stands beside an empty label.
    void Look(Window& window, const std::string& picture)
    {
        Application::Pump();
        EXPECT_EQ(CountCutTexts(window), 0) << picture;
        Probe::KeepPicture(window, Format("visit-%02d-%s", GetParam(), picture.c_str()));
    }
    static void CheckLabels()
    {
        for (const int section : {3, 4, 5, 8})
            for (int sub = 1; sub <= 2; ++sub)
                for (int row = 1; row <= 21; ++row) {
                    const ITEM_VALUE* const value = g_ItemStore.Find(1, section, sub, row, 2);
                    if (value && !Trim(value->posted).empty())
                        EXPECT_NE(g_ItemStore.GetText(1, section, sub, row, 2), "")
                            << "beside " << value->posted << " in 1." << section << '.' << sub << ", row " << row;
                }
    }

    void OpenTabs()
    {
        Window& tabs = *View().Child(CVAROView::kTabs);
        for (const int tab : {1, 2, 0}) {
            Probe::Click(tabs, {tabs.Place().Width() * (2 * tab + 1) / 6, 10});
            ASSERT_EQ(dynamic_cast<CZtTabCtrl&>(tabs).GetActive(), tab);
            Advance(2000);
            Look(View(), "tab" + std::to_string(tab + 1));
        }
    }

    // The boxes with which an item may answer: they tell what the model, or this computer, does not have.
    static std::vector<const char*> Answers(std::string_view item)
    {
        const ModelType& model = CurrentModel();
        if (item == "TXT_MENU1_1_CAPTURE")
            return {"TXT_FILE_SAVED"};
        if (item == "TXT_MENU2_2_ERRNO" || item == "TXT_MENU2_3_MEASURE" || item == "TXT_MENU2_4_ECUMEASURE")
            return {"TXT_HELP_ERR_2"};
        if (item == "TXT_MENU4_0_IDUCTRL" && model.protocol.iduWindow <= IduWindow::IfReported)
            return {"TXT_IDUCONTROL_ERR"};
        if (item == "TXT_MENU6_0_REPORT" && !model.Has(Feature::Report))
            return {"TXT_NO_REPORT"};
        if (item == "TXT_MENU6_2_BLACKBOX" && !model.Has(Feature::BlackBox))
            return {"TXT_NO_BLACK_BOX"};
        const bool outdoorValues =
            item == "TXT_MENU6_8_ODUINFO" || item == "TXT_MENU6_9_IDUINFO" || item == "TXT_MENU7_0_ALARM";
        if ((outdoorValues && !model.ShowsOutdoorValues()) ||
            (item == "TXT_MENU6_7_FDDINFO" && model.protocol.framing == Framing::Page14))
            return {"TXT_NOT_READ_FOR_MODEL"};
        if (item == "TXT_MENU6_0_REPORT" || item == "TXT_MENU6_2_BLACKBOX" || item == "TXT_MENU7_6_MODEL_INFORMATION")
            return {"TXT_FILE_SAVED"};
        return {};
    }

    void Choose(int menu, int item)
    {
        const std::string name = g_Menus[menu].items[std::size_t(item)].text;
        SCOPED_TRACE(name);
        file = home / name;
        View().OnMenuCommand(menu, item);
        Advance(3000);
        for (Window* const window : Probe::PopUps(View()))
            if (window->IsShown()) {
                if (s_seen.insert(name).second || name == "TXT_MENU7_3_ODUCTRL")
                    Look(*window, name.substr(4));
                else
                    EXPECT_EQ(CountCutTexts(*window), 0);
                if (auto* const table = dynamic_cast<CGridWindow*>(window))
                    EXPECT_NE(table->Grid().Cell(1, 0).text, "") << "blank without a word";
                window->Post(kCloseMessage);
            }
        if (!g_bDisplayRunning)
            View().OnMenuCommand(menu, item);
        Advance(500);

        const std::vector<const char*> answers = Answers(name);
        EXPECT_EQ(boxes.size(), answers.size()) << testing::PrintToString(boxes);
        for (std::size_t n = 0; n < std::min(boxes.size(), answers.size()); ++n) {
            EXPECT_TRUE(boxes[n].starts_with(GetText(answers[n]))) << boxes[n];
            if (answers[n] == std::string_view("TXT_FILE_SAVED"))
                EXPECT_NE(ReadWholeFile(boxes[n].substr(boxes[n].find('\n') + 1)).value_or(""), "");
        }
        boxes.clear();
        EXPECT_EQ(unit->m_commands.size(), 0u);
        unit->m_commands.clear();
    }

    void OpenMenus()
    {
        constexpr int kRecordingItems = 2; // the first of the first menu: they have a turn of their own
        for (int menu = 0; menu < kMenus; ++menu)
            for (int item = menu == 0 ? kRecordingItems : 0; item < int(g_Menus[menu].items.size()); ++item)
                if (g_Menus[menu].IsActive() && g_Menus[menu].items[std::size_t(item)].IsActive()) {
                    Choose(menu, item);
                    AwaitData();
                }
    }

    template <class Page>
    static void Collect(Window& window, std::vector<Page*>& found)
    {
        for (Window* const child : window.Children()) {
            if (Page* const page = dynamic_cast<Page*>(child))
                found.push_back(page);
            Collect(*child, found);
        }
    }
    // Draws what has a unit to choose, beside the trend graphs.
    void ChooseMeasuredItems()
    {
        ItemKeys keys;
        for (const int section : {1, 3, 4, 5, 8})
            for (int at = 0; at < 2 * 21 * 4; ++at) {
                const GRAPH_ITEM item{section, at / 84 + 1, at / 4 % 21 + 1, at % 4 + 2};
                if (CheckItemAddress(item) && ScaleOf(GetItemType(item), {1, 1, 1}) != UnitScale())
                    AddKey(keys, GraphItemKey(item));
            }
        ApplyGraphSelection(keys);
    }
    // In other units every curve goes on without a step. No time passes meanwhile: the values of the unit swing.
    void ChangeUnits()
    {
        std::vector<CDetailGraph*> detail;
        std::vector<CMonMiniGraph*> trends;
        Collect(View(), detail);
        Collect(View(), trends);
        ASSERT_EQ(std::pair(detail.size(), trends.size()), std::pair(std::size_t(1), std::size_t(5)));
        ChooseMeasuredItems();
        detail[0]->Send(CDetailGraph::kResetMessage);
        constexpr int kDegrees = CUnitConversion::kFirstUnit, kPressures = kDegrees + 2, kFlows = kPressures + 3;
        for (const auto& [degrees, pressure, flow] : {std::array{1, 1, 1}, {0, 2, 0}, {1, 1, 1}}) {
            View().OpenTool(Tool::UnitConversion);
            for (const int choice :
                 {kDegrees + degrees, kPressures + pressure, kFlows + flow, int(CUnitConversion::kOk)})
                Probe::Click(*Find<CUnitConversion>()->Child(choice));
            detail[0]->PushSample();
            for (CMonMiniGraph* const graph : trends)
                graph->PushSample();
        }

        std::vector<const CZtPlotQueue*> queues{&detail[0]->GetQueue()};
        for (const CMonMiniGraph* const graph : trends)
            queues.push_back(&graph->GetQueue());
        for (const CZtPlotQueue* const queue : queues)
            for (int column = 0; queue->GetCount() >= 3 && column < queue->GetItemCount(); ++column) {
                const float now = queue->GetData(column, queue->GetCount() - 1);
                for (const int back : {2, 3}) {
                    const float before = queue->GetData(column, queue->GetCount() - back);
                    EXPECT_EQ(std::isnan(before), std::isnan(now)) << column;
                    if (!std::isnan(before)) // two decimals of a kgf/cm2 are 0.15 psi
                        EXPECT_NEAR(before, now, back == 2 ? 0.15 : 0.011)
                            << "column " << column << " of " << queue->GetItemCount();
                }
            }
    }

    // The single packages are only talked to.
    static bool GivesData() { return CurrentModel().protocol.oduWindow != OduWindow::SingleP; }
    void AwaitData()
    {
        for (int second = 0; second < 120 && GivesData() && !(g_FirstCycleDone && g_LinkAlive); ++second)
            Advance(1000);
        EXPECT_TRUE(!GivesData() || (g_FirstCycleDone && g_LinkAlive));
    }

    static inline std::set<std::string> s_seen;
};

TEST_P(Visit, ShowsAllAndCommandsNothing)
{
    std::set<std::string> refused;
    Connect(std::to_string(GetParam()), "[Unit]\nTemp=0\nPress=0\n");
    View().m_refused = [&](const ITEM_MSG& i) {
        refused.insert(Format("%d.%d.%d %d, %08X", i.nGroup, i.nSection, i.nSub, i.nCode, i.status));
    };
    for (int second = 0; second < 20 && !g_bModelChosen; ++second)
        Advance(1000);
    AwaitData();
    Advance(10000);
    ASSERT_EQ(g_Proto.nModelType, GetParam());
    EXPECT_EQ(boxes, std::vector<std::string>());
    for (Window* const window : Probe::PopUps(View()))
        EXPECT_FALSE(window->IsShown()) << "opens by itself, as the box of errors does";
    CheckLabels();
    OpenTabs();

    g_bLabMenu = 1; // has all that the field has
    View().UpdateMenus();
    OpenMenus();
    Advance(10000);

    const auto metric = Cells();
    ChangeUnits();
    EXPECT_EQ(g_Setup.Temp, 1);
    EXPECT_EQ(Cells().size(), metric.size());
    EXPECT_EQ(CountCutTexts(View()), 0);

    constexpr int kHeadLines = 7;
    Record(6);
    const auto recorded = Cells();
    for (const std::string& name : ListFolder(home.Path()))
        if (name.starts_with("Site_")) {
            const std::string bytes = *ReadWholeFile(home / name);
            for (const std::string_view line : Split(bytes, '\n') | std::views::drop(kHeadLines))
                EXPECT_TRUE(line.empty() || KeepsValues(Trim(line))) << name << " would not play from a spreadsheet";
        }
    OpenRecording();
    ASSERT_TRUE(g_bPlayback) << testing::PrintToString(boxes);
    Press(CDataFile::kPlay);
    Advance(10000);
    auto played = Cells();
    for (const auto& [cell, text] : recorded)
        EXPECT_EQ(played[cell], text) << cell;
    Press(CDataFile::kClose);
    AwaitData();

    View().m_refused = nullptr;
    Quit();
    EXPECT_EQ(refused, std::set<std::string>());
    EXPECT_EQ(boxes, std::vector<std::string>());
    EXPECT_EQ(unit->m_complaints, std::vector<std::string>());
    EXPECT_EQ(unit->m_commands.size(), 0u);
}

INSTANTIATE_TEST_SUITE_P(Type, Visit, testing::ValuesIn(TypesThat(AnyModel)), testing::PrintToStringParamName());
} // namespace
