#include "platform/core/TimeStamp.h"
#include "tests/app/WholeProgram.h"

namespace
{
using Recording = WholeProgram;

class RecordingOf : public Recording, public testing::WithParamInterface<const char*>
{
};
} // namespace

TEST_P(RecordingOf, PlaysWithoutAUnit)
{
    Start(GetParam(), "[Unit]\nTemp=1\nPress=1\nFlux=1\nCalory=0\n");
    Record(6);
    EXPECT_EQ(Rows(), 4);
    const auto recorded = Cells();
    const std::string status = StatusTexts();
    ASSERT_GT(recorded.size(), 100u);

    Start();
    Probe::Click(Button());
    EXPECT_EQ(Shown(), "00 0 |");
    OpenRecording();
    EXPECT_EQ(Shown(), "01 0 Site_ODU1|" + GetText("TXT_INFO_DATA_LOAD"));
    Press(CDataFile::kPlay);
    Advance(10000);
    auto played = Cells();
    for (const auto& [cell, text] : recorded)
        EXPECT_EQ(played[cell], text) << cell;
    EXPECT_EQ(played.size(), recorded.size());
    EXPECT_EQ(StatusTexts(), status);

    Press(CDataFile::kClose);
    EXPECT_EQ(Shown(), "00 0 |");
    EXPECT_TRUE(Cells().empty());
    EXPECT_EQ(g_Setup.Temp, 0);
    EXPECT_TRUE(boxes.empty());
}
INSTANTIATE_TEST_SUITE_P(Unit, RecordingOf, testing::Values("38", "39", "43", "46", "52", "53", "59"),
                         [](const auto& test) { return std::string(test.param); });

TEST_F(Recording, PlaysWhileAnotherModelIsConnected)
{
    Start("53");
    Record(120);
    Start("59");
    const std::string status = StatusTexts(), settings = *ReadWholeFile(home / "VARO.ini");
    const std::size_t cells = Cells().size();

    OpenRecording();
    const std::size_t requests = unit->m_requests.size();
    EXPECT_EQ(g_Proto.nModelType, 53);
    const ITEM_VALUE& air = *g_ItemStore.Find(1, 5, 1, 1, 2);
    EXPECT_FLOAT_EQ(air.value[0], 35);

    // Other units, while it pauses.
    View().OpenTool(Tool::UnitConversion);
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kFirstUnit + 1));
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kOk));
    EXPECT_FLOAT_EQ(air.value[0], 95);
    View().RefreshModel();
    EXPECT_FLOAT_EQ(air.value[0], 95);

    Press(CDataFile::kPlay);
    Press(CDataFile::kFaster);
    Advance(45000);
    Probe::KeepPicture(varo->Frame(), "playback-page");
    Probe::KeepPicture(Player(), "playback-window");
    EXPECT_EQ(unit->m_requests.size(), requests);

    View().OnMenuCommand(0, 1);
    EXPECT_FALSE(Find<CDataFile>());
    Advance(25000);
    EXPECT_TRUE(g_LinkAlive);
    EXPECT_EQ(g_Proto.nModelType, 59);
    EXPECT_EQ(StatusTexts(), status);
    EXPECT_EQ(Cells().size(), cells);
    EXPECT_EQ(ReadWholeFile(home / "VARO.ini"), settings);
    EXPECT_TRUE(unit->m_complaints.empty() && unit->m_commands.empty());
}

TEST_F(Recording, ThePagesFollowASetWithOtherUnits)
{
    Start("52");
    // As just after the start: the units have not told yet what they are.
    g_System.SpecialIduCount = {};
    bExistNEWHRU = 0;
    View().RefreshModel();
    Record(10);
    ASSERT_TRUE(FileExists(home / "Site_ODU1-2.csv"));
    const auto recorded = Cells();

    Start();
    OpenRecording();
    EXPECT_EQ(g_System.SpecialIduCount[kCASCADE] + bExistNEWHRU, 0);
    Press(CDataFile::kPlay);
    Advance(14000);
    EXPECT_EQ(g_System.SpecialIduCount[kCASCADE] + bExistNEWHRU, 2);
    EXPECT_EQ(Cells(), recorded);
    EXPECT_TRUE(boxes.empty());
}

TEST_F(Recording, TheLevelsOfAChillerAreNotPlayedAsItsFlows)
{
    Start("39", "[Unit]\nFlux=1\n");
    file = home / "Site.csv";
    Probe::Click(Button());
    Advance(6000);
    unit->Registers().values[{3, 54}] = {1};
    unit->Registers().values[{4, 28}] = {455};
    Advance(6000);
    Probe::Click(Button());

    Start();
    OpenRecording();
    Press(CDataFile::kPlay);
    Advance(2500);
    EXPECT_TRUE(Cells()["1.1.1 3,3"].ends_with("flow"));
    Advance(20000);
    EXPECT_TRUE(Cells()["1.1.1 3,3"].ends_with("level"));
    EXPECT_EQ(Cells()["1.1.1 3,4"], "45.5 45.5");
}

TEST_F(Recording, ThePlayersWindow)
{
    Start("59");
    Record(198); // 100 rows
    Start();
    OpenRecording();
    auto& slider = dynamic_cast<CZtSlider&>(*Player().Child(CDataFile::kSlider));
    const int begin = ZtStrToTimeStamp(TextOf(Player(), CDataFile::kTime));
    // Row in the window, row on the pages, speed, button.
    const auto state = [&] {
        return Format("%d %d x%s %s", (ZtStrToTimeStamp(TextOf(Player(), CDataFile::kTime)) - begin) / 2 + 1,
                      (g_ItemStore.GetTimeStamp() - begin) / 2 + 1, TextOf(Player(), CDataFile::kSpeed).c_str(),
                      TextOf(Player(), CDataFile::kPlay).c_str());
    };
    Advance(5000);
    Press(CDataFile::kSlower);
    EXPECT_EQ(state(), "1 1 x1 Play");
    Press(CDataFile::kPlay);
    Advance(6000);
    EXPECT_EQ(state(), "3 3 x1 Pause");

    // The ticks wait while the thumb is held.
    Probe::Press(slider, {27 + 10, 6});
    Probe::Move(slider, {12 + 10 + 250, 6});
    Advance(5000);
    EXPECT_EQ(state(), "51 51 x1 Pause");
    Probe::Release(slider, {12 + 10 + 250, 6});
    Advance(4000);
    EXPECT_EQ(state(), "52 52 x1 Pause");

    for (int n = 0; n < 8; ++n)
        Press(CDataFile::kFaster);
    Advance(150);
    EXPECT_EQ(state(), "62 62 x128 Pause");
    Advance(1000);
    EXPECT_EQ(state(), "100 100 x128 Play");
    EXPECT_EQ(slider.GetPos(), slider.GetMax());
    Probe::KeepPicture(Player(), "playback-end");
    Press(CDataFile::kPlay);
    Advance(30);
    EXPECT_EQ(state(), "2 2 x128 Pause");

    // From the task bar it can come back.
    CDataFile& player = Player();
    Press(CDataFile::kMinimise);
    Advance(30);
    EXPECT_TRUE(player.IsShown() && !player.Parent());
    EXPECT_EQ(g_ItemStore.GetTimeStamp(), begin + 6);
}

TEST_F(Recording, StartsByItselfAndEndsAfterItsTime)
{
    file = home / "Site.csv";
    Start("53", "[Saving]\nPopUp=1\nTimes=1\nPeriod=8\n");
    EXPECT_EQ(Shown(), "10 1 Site|Recording");
    View().TogglePlayback();
    EXPECT_EQ(Shown(), "10 1 Site|Recording");
    Advance(120000);
    EXPECT_EQ(Shown(), "00 0 |");
    EXPECT_EQ(Rows(), 8);
    EXPECT_NE(ReadWholeFile(home / "Site_SIDU1.csv").value_or("").find("WHU:,1;"), std::string::npos);

    g_Setup.Times = 999999; // more than a timer counts
    Probe::Click(Button());
    Advance(10000);
    EXPECT_EQ(Shown(), "10 1 Site|Recording");
}

TEST_F(Recording, FailuresAreToldOnce)
{
    Start("59");
    MakeFolder(home / "stick");
    file = home / "stick/Site.csv";
    View().OnMenuCommand(0, 0);
    EXPECT_EQ(Shown(), "10 1 Site|Recording");
    std::filesystem::remove_all(home / "stick");
    Advance(10000);
    EXPECT_EQ(Shown(), "00 0 |");
    Probe::Click(Button());
    EXPECT_EQ(Shown(), "00 0 |");
    file = ""; // cancelled
    Probe::Click(Button());
    ASSERT_EQ(boxes.size(), 2u);
    EXPECT_TRUE(boxes[0].ends_with(" Saving error!"));
    EXPECT_EQ(boxes[1], "Site_ODU1 Saving error!");

    // "Site" is no file, but the files that it stands for are.
    Record(2);
    std::filesystem::rename(home / "Site_ODU2.csv", home / "SITE_odu2-3.csv");
    boxes.clear();
    yes = false;
    Probe::Click(Button());
    EXPECT_EQ(Shown(), "00 0 |");
    EXPECT_EQ(Rows(), 2);
    ASSERT_EQ(boxes.size(), 1u);
    for (const char* name : {"Site_ODU1.csv", "Site_IDU1.csv", "SITE_odu2-3.csv"})
        EXPECT_NE(boxes[0].find(name), std::string::npos) << boxes[0];

    // A recording that is refused does not even interrupt the polling.
    boxes.clear();
    const auto cells = Cells();
    OpenRecording();
    EXPECT_EQ(Cells(), cells);
    EXPECT_EQ(Shown(), "00 0 |");
    EXPECT_EQ(boxes, std::vector<std::string>{"Site_ODU2 Loading error!"});
    EXPECT_TRUE(g_LinkAlive && !g_bRecordingLoaded);
}
