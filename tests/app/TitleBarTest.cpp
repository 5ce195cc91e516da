#include "proto/CommandState.h"
#include "tests/app/MainWindow.h"

namespace
{
// Hears what the title bar posts to the view.
class Listener : public Receiver
{
public:
    std::vector<std::pair<int, int>> chosen; // menu, item

protected:
    Param OnMessage(int message, Param a, Param b) override
    {
        if (message == kNoticeMessage && a == kViewMenu)
            chosen.emplace_back(int(b >> 16), int(b & 0xFFFF));
        return 0;
    }
};

class TitleBar : public MainWindow
{
protected:
    void SetUp() override
    {
        MainWindow::SetUp();
        g_bLabMenu = 1;
        frame.Create();
        frame.Resize(CMainFrame::kPage);
        frame.Show();
        ASSERT_TRUE(bar.Create(&frame, 0, 0));
        g_pView = &listener;
    }
    void TearDown() override
    {
        g_pView = nullptr;
        bar.DestroyWindow();
        MainWindow::TearDown();
    }

    bool IsActive(int menu, int item)
    {
        const CZtTinyCombo& m = bar.GetMenu(menu);
        return m.Exists() && m.IsEnabled() && m.GetListActiveItem(item);
    }
    // "0 1" for the items that can be chosen in this menu.
    std::string Active(int menu)
    {
        std::string items;
        for (int i = 0; i < bar.GetMenu(menu).GetItemCount(); ++i) {
            if (IsActive(menu, i))
                items += (items.empty() ? "" : " ") + std::to_string(i);
        }
        return items;
    }
    void Choose(int menu, int item)
    {
        CZtTinyCombo& title = const_cast<CZtTinyCombo&>(bar.GetMenu(menu));
        Probe::Click(title);
        if (title.IsDropList())
            Probe::Click(title.GetList(), {20, 13 + 20 * item});
        title.SetDropList(false);
    }

    CTitleBar bar;
    Listener listener;
};
} // namespace

TEST_F(TitleBar, OffersWhatTheModelHas)
{
    const struct {
        int menu, item;
        const char* what;
        const char* types; // those that have it
    } cases[] = {
        {0, 0, "start recording", "all"},
        {0, 1, "open recording", "all"},
        {0, 2, "recording options", "all"},
        {1, 0, "display units", "all"},
        {1, 1, "picture", "all"},
        {1, 2, "refresh", "all"},
        {1, 3, "pause of the display", "all"},
        {2, 0, "about", "all"},
        {2, 1, "abbreviations", "all"},
        {2, 2, "manual", "all"},
        {2, 3, "manual at the error", "all"},
        {2, 4, "guide of the engine control unit", "31 63-64"},
        {3, 0, "model", "all"},
        {4, 0, "indoor-unit control", "0-1 3-7 12 14-15 17-26 30-37 48-54 56-60 62-65 68-69 71"},
        {5, 0, "further values", "31 63-64"},
        {5, 1, "engine control unit", "31 63-64"},
        {5, 2, "test run", "24 31-32 36 52-54 56-58 63 71"},
        {5, 3, "outdoor-unit numbers", "24 31-32 36 52-53 57-58 63 71"},
        {5, 4, "indoor-unit times", "24 32 36 52-53 57-58 71"},
        {6, 0, "set-up of heat recovery", "35 52 58"},
        {6, 1, "search of heat recovery", "35 52 58"},
        {7, 0, "report, in the laboratory", "0-1 3-7 12 18 21-23 25-35 49-61 63-64 68-71"},
        {7, 1, "fault detection", ""},
        {7, 2, "black box", "0-1 3-7 14 16 18 21-36 48-65 68-71"},
        {7, 3, "refrigerant amount", "31 52-54 56-58 63 71"},
        {7, 4, "auto tuning", ""},
        {7, 5, "fault diagnosis, when the unit reports it", "10 12"},
        {7, 6, "model list", "32 52-54 56-58 71"},
        {8, 0, "emergency", "all"},
        {8, 1, "noise", "52-54 56-58 71"},
        {8, 2, "communication monitor", "all"},
        {8, 3, "outdoor-unit control", "all"},
        {8, 4, "valve control", "0-1 3-7 14 17-26 30-37 48-54 56-60 62-65 68-69 71"},
        {8, 5, "automatic check", "12"},
        {8, 6, "export server", "all"},
    };
    std::vector<std::vector<int>> active(std::size(cases));
    g_bSinglePFaultDiag = 1;
    for (int type = 0; type < kModelTypes; ++type) {
        SetModelType(type);
        bar.UpdateMenus();
        for (std::size_t n = 0; n < std::size(cases); ++n) {
            if (IsActive(cases[n].menu, cases[n].item))
                active[n].push_back(type);
        }
    }
    for (std::size_t n = 0; n < std::size(cases); ++n) {
        std::vector<int> expected;
        const std::string all = "0-" + std::to_string(kModelTypes - 1);
        const std::string types = cases[n].types == std::string_view("all") ? all : cases[n].types;
        for (const std::string_view range : Split(types, ' ')) {
            const std::size_t dash = range.find('-');
            for (int type = ParseInt(range); !range.empty() && type <= ParseInt(range.substr(dash + 1)); ++type)
                expected.push_back(type);
        }
        EXPECT_EQ(active[n], expected) << cases[n].what;
    }

    g_bSinglePFaultDiag = 0;
    SetModelType(Type::SinglePressure);
    bar.UpdateMenus();
    EXPECT_FALSE(IsActive(7, 5));
}

TEST_F(TitleBar, FollowsRecordingAndPlayback)
{
    const struct {
        const char* state;
        int *flag, *second;
        const char* active[kMenus];
    } cases[] = {
        {"monitoring",
         nullptr,
         nullptr,
         {"0 1 2", "0 1 2 3", "0 1 2 3", "0", "0", "2 3 4", "0 1", "0 2 3 6", "0 1 2 3 4 6 7"}},
        {"recording",
         &g_bRecording,
         nullptr,
         {"0", "0 1 2 3", "0 1 2 3", "0", "0", "2 3 4", "0 1", "0 2 3 6", "0 1 2 3 4 6 7"}},
        {"playback", &g_bPlayback, nullptr, {"1 2", "0 1 2 3", "", "0", "", "2 3 4", "", "", "0 1"}},
        {"only recordings",
         &g_bNoLink,
         nullptr,
         {"1", "0 1", "0 1 2 3", "", "", "2 3 4", "0 1", "0 2 3 6", "0 1 2 3 4 6 7"}},
        {"one of them runs", &g_bNoLink, &g_bPlayback, {"1", "0 1", "", "", "", "2 3 4", "", "", "0 1"}},
    };
    SetModelType(Type::Aeris5_HR);
    for (const auto& c : cases) {
        for (int* flag : {c.flag, c.second}) {
            if (flag)
                *flag = 1;
        }
        bar.UpdateMenus();
        for (int menu = 0; menu < kMenus; ++menu)
            EXPECT_EQ(Active(menu), c.active[menu]) << c.state << ", menu " << menu;
        EXPECT_EQ(bar.GetMenu(0).GetListString(0), g_bRecording ? "Stop recording" : "Start recording");
        EXPECT_EQ(bar.GetMenu(0).GetListString(1), g_bPlayback ? "Close recording" : "Open recording");
        g_bRecording = g_bPlayback = g_bNoLink = 0;
    }

    // The laboratory comes and goes without a new start.
    g_bLabMenu = 0;
    bar.UpdateMenus();
    EXPECT_FALSE(bar.GetMenu(kLabMenu).Exists());
    g_bLabMenu = 1;
    bar.UpdateMenus();
    EXPECT_EQ(bar.GetMenu(kLabMenu).Place().left, 768);
    EXPECT_EQ(Active(kLabMenu), "0 1 2 3 4 6 7");
}

TEST_F(TitleBar, PostsWhatIsChosen)
{
    SetModelType(Type::Aeris5);
    bar.UpdateMenus();
    Choose(0, 2);
    Choose(7, 1); // cannot be chosen
    Choose(7, 2);
    Choose(8, 3);
    g_bPlayback = 1;
    bar.UpdateMenus();
    Choose(7, 2);
    EXPECT_EQ(listener.chosen, (std::vector<std::pair<int, int>>{{0, 2}, {7, 2}, {8, 3}}));

    // The decoder of these models decides about the report, until the menus are refreshed.
    g_bPlayback = 0;
    bar.UpdateMenus();
    bar.SetReportItemActive(false);
    EXPECT_FALSE(IsActive(7, 0));
    bar.UpdateMenus();
    EXPECT_TRUE(IsActive(7, 0));
    SetModelType(Type::AerisS);
    bar.SetReportItemActive(false);
    EXPECT_TRUE(IsActive(7, 0));

    g_bLabMenu = 0;
    for (int type : {Type::Aeris5, Type::VantaJorin}) {
        SetModelType(type);
        bar.UpdateMenus();
        EXPECT_EQ(IsActive(7, 0), type == Type::Aeris5) << "the other report is for the laboratory";
    }
}

TEST_F(TitleBar, EveryTextFits)
{
    SetModelType(Type::Aeris5);
    bar.UpdateMenus();
    for (int menu = 0; menu < kMenus; ++menu)
        EXPECT_LE(MeasureText(bar.GetMenu(menu).GetText(), {Face::Sans, 10, 600}).width, 75) << menu;
    Picture all({1276, 240});
    Canvas canvas(all);
    canvas.Draw(bar.Snapshot(), {0, 0});
    for (int menu : {0, 2, 5, 7, 8}) {
        CZtTinyCombo& title = const_cast<CZtTinyCombo&>(bar.GetMenu(menu));
        title.SetDropList(true);
        canvas.Draw(title.GetList().Snapshot(), {title.Place().left, 30});
        title.SetDropList(false);
    }
    Probe::KeepPicture(all, "main-menus");
}
