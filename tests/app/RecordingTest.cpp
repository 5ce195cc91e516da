#include "app/SaveOption.h"
#include "monitor/DGraphView.h"
#include "monitor/MonMiniGraph.h"
#include "monitor/MonTblSec2.h"
#include "monitor/SelectItemDlg.h"
#include "platform/core/TimeStamp.h"
#include "proto/Alarms.h"
#include "proto/FrameCodes.h"
#include "proto/SettingsFile.h"
#include "record/Fields.h"
#include "record/Repost.h"
#include "tests/app/WholeProgram.h"

#include <cmath>
#include <ranges>
#include <set>

namespace
{
class Recording : public WholeProgram
{
protected:
    // From the column head on.
    std::vector<std::string> Lines(const std::string& name = "Site_ODU1.csv")
    {
        const std::string bytes = ReadWholeFile(home / name).value_or("");
        std::vector<std::string> lines;
        for (const std::string_view text : Split(bytes, '\n'))
            if (!text.empty() && (!lines.empty() || text.starts_with(kColumnHeadBegin)))
                lines.emplace_back(Trim(text));
        return lines;
    }
    // Of the last row of each file: how many fields hold something, beside number and time.
    std::map<std::string, int> Filled()
    {
        std::map<std::string, int> filled;
        for (const std::string& name : ListFolder(home.Path()))
            if (name.starts_with("Site_")) {
                const std::string row = Lines(name).back();
                filled[name] = int(std::ranges::count_if(Split(row, ','), [](auto f) { return !f.empty(); })) - 2;
            }
        return filled;
    }

    template <class Page>
    static Page* Under(Window& window)
    {
        for (Window* const child : window.Children())
            if (Page* const page = dynamic_cast<Page*>(child) ? dynamic_cast<Page*>(child) : Under<Page>(*child))
                return page;
        return nullptr;
    }
    CDetailGraph& Graphs() { return *Under<CDetailGraph>(View()); }
    // Numbers in the diagram of the circuit.
    int Drawn()
    {
        CCvDiagram& diagram = *Under<CCycleView>(View())->Diagram();
        int drawn = 0;
        for (int n = 0; n < int(diagram.ShownCircuit().readings.size()); ++n)
            drawn += !dynamic_cast<CZtStatic&>(*diagram.Child(CCvDiagram::kReadings + n)).GetText().empty();
        return drawn;
    }
    void ShowTab(int tab) { Probe::Click(*View().Child(CVAROView::kTabs)->Children()[std::size_t(tab)]); }
    void Draw(GRAPH_ITEM item)
    {
        ShowTab(2);
        ApplyGraphSelection({GraphItemKey(item)});
        Graphs().Send(CDetailGraph::kResetMessage);
        Probe::Click(Graphs().View(0).Item(0)->drawn);
    }
    static constexpr GRAPH_ITEM kHighPressure{1, 1, 1, 4};

    // What stands in the window of notes from now on.
    std::vector<std::string> notes;
    void CollectNotes()
    {
        g_NoteListener = [this](const std::string& text, NoteOf) { notes.push_back(text); };
    }

    // From now on the outdoor units of the CRC-16 link report these errors.
    void SetErrors(const char* peer, std::array<int, 2> errors)
    {
        constexpr int kCode = 2, kIndex = 3, kError = 13;
        PeerSystem system = System(peer);
        for (PeerSystem::Answer& answer : system.answers)
            for (std::vector<PeerBytes>& turn : answer.turns)
                for (PeerBytes& frame : turn)
                    if (frame[kCode].value == crc16::kMainPage)
                        frame[kError] = {errors.at(std::size_t(frame[kIndex].value - crc16::kFirstIndex))};
        unit.emplace(system);
    }
};

class GapIn : public Recording, public testing::WithParamInterface<const char*>
{
};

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
    ASSERT_GT(recorded.size(), 30u);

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
INSTANTIATE_TEST_SUITE_P(Unit, RecordingOf, testing::Values("38", "39", "43", "46", "52", "53", "59", "68"),
                         [](const auto& test) { return std::string(test.param); });

TEST_P(GapIn, TheValuesLeavesEmptyFields)
{
    Connect(GetParam());
    AwaitFirstData();
    Advance(30000);
    file = home / "Site.csv";
    Probe::Click(Button());
    const auto whole = Filled();
    auto none = whole;
    for (auto& [name, count] : none)
        count = 0;
    ASSERT_NE(whole, none);

    unit->Disturb({.kind = PeerFault::kSilence, .ms = 30000});
    Advance(24000);
    EXPECT_EQ(Filled(), none) << "silent";
    Advance(60000);
    EXPECT_EQ(Filled(), whole);

    View().PauseDisplay();
    Advance(2000);
    EXPECT_EQ(Filled(), none) << "paused";
    View().PauseDisplay();
    Advance(50000);
    EXPECT_EQ(Filled(), whole);
    EXPECT_EQ(Rows(), 69);
}
// The row that is due first would get the values of before, and bytes that have waited in the port would pass for new.
TEST_P(GapIn, TheTimeLeavesEmptyFields)
{
    Connect(GetParam());
    AwaitFirstData();
    Advance(30033); // the rows come between the ticks of the hub
    file = home / "Site.csv";
    for (const bool waiting : {false, true}) {
        SCOPED_TRACE(waiting);
        Probe::Click(Button());
        Advance(39999);
        const auto whole = Filled();
        auto none = whole;
        for (auto& [name, count] : none)
            count = 0;
        ASSERT_NE(whole, none);
        const int rows = Rows();

        std::vector<std::uint8_t> kept;
        if (waiting)
            for (std::vector<std::uint8_t> bytes; !(bytes = unit->Give(NowMs() + 1000)).empty();)
                kept.insert(kept.end(), bytes.begin(), bytes.end());
        line->m_plugged = false;
        clock.Advance(600'000);
        g_Parser.m_CommPort.Arrive(kept);
        for (int n = 1; n <= 3; ++n) {
            Advance(1);
            EXPECT_EQ(Rows(), rows + n);
            EXPECT_EQ(Filled(), none) << "row " << n;
            Advance(1999);
        }
        line->m_plugged = true;
        Advance(60000);
        EXPECT_EQ(Filled(), whole);
        Probe::Click(Button());
    }
}
INSTANTIATE_TEST_SUITE_P(Unit, GapIn, testing::Values("6", "31", "36", "38", "52", "53-line", "53-packets", "69"));

// The page of the master brings the summary up to date, also the values of the other units.
TEST_F(Recording, NoOldValueComesBackWithTheFirstPage)
{
    Start("53");
    file = home / "Site.csv";
    Probe::Click(Button());
    View().PauseDisplay();
    SetErrors("53", {0, 22});
    Advance(10000);
    const PeerBytes slave = {{2}, {PeerByte::kAny}, {0x0C}, {0x65}};
    unit->Disturb({.kind = PeerFault::kLose, .head = slave, .times = 2});
    View().PauseDisplay();
    Advance(30000);
    std::set<std::string> errors;
    for (const std::string& row : Lines() | std::views::drop(2))
        if (const auto fields = Split(row, ','); !fields[kModeField].empty())
            errors.emplace(fields[kErrorField]);
    EXPECT_EQ(errors, std::set<std::string>{"22"});

    // Nor when the slave stays away.
    constexpr std::size_t kSlavePressure = 11;
    ASSERT_GT(ParseInt(Split(Lines().back(), ',')[kSlavePressure]), 2000);
    View().PauseDisplay();
    unit->Disturb({.kind = PeerFault::kLose, .head = slave, .times = 1000});
    Advance(4000);
    View().PauseDisplay();
    Advance(30000);
    EXPECT_EQ(Split(Lines().back(), ',')[kSlavePressure], "-");
    EXPECT_EQ(ParseInt(Split(Lines().back(), ',')[kErrorField]), 0);
}

TEST_F(Recording, NoOldValueComesBackOnTheIndoorUnitLine)
{
    constexpr std::size_t kSlavePressure = 11;
    Connect("53-line");
    AwaitFirstData();
    file = home / "Site.csv";
    Probe::Click(Button());
    const auto whole = Filled();
    ASSERT_GT(ParseInt(Split(Lines().back(), ',')[kSlavePressure]), 2000);
    // After a pause the outdoor pages from this number on stay away.
    const auto goOnWithout = [&](int page) {
        View().PauseDisplay();
        PeerSystem system = System("53-line");
        std::erase_if(system.answers.front().turns.front(),
                      [&](const PeerBytes& frame) { return frame[0].value == 'X' && frame[1].value % 32 >= page; });
        unit.emplace(system);
        Advance(4000);
        View().PauseDisplay();
        Advance(40000);
    };

    goOnWithout(5); // those of the slave
    std::set<std::string> pressures;
    for (const std::string& row : Lines() | std::views::drop(2))
        pressures.emplace(Split(row, ',')[kSlavePressure]);
    EXPECT_EQ(pressures, (std::set<std::string>{"", "-"}));

    goOnWithout(1); // the indoor units do not wait for them
    EXPECT_EQ(Filled()["Site_ODU1.csv"], 0);
    EXPECT_GT(Filled()["Site_IDU1.csv"], whole.at("Site_IDU1.csv") * 3 / 4);
}

// After a power cut its pages are zeros at first, and the sensor curves make 220 or 300 degrees of them.
TEST_F(Recording, AMachineThatHasJustStartedHasMeasuredNothing)
{
    const struct {
        const char* peer;
        std::size_t data; // place in its frames; on the indoor-unit line the outdoor unit has its page there
        int identity;     // the page that is known at once
    } kCases[] = {{"53", 5, 0x0B}, {"26", 4, 0x64}, {"7", 1, -1}, {"58-line", 1, -1}, {"38", 0, -1}};
    for (const auto& c : kCases) {
        SCOPED_TRACE(c.peer);
        for (const std::string& name : ListFolder(home.Path()))
            if (name.starts_with("Site_"))
                RemoveFile(home / name);
        Connect(c.peer);
        AwaitFirstData();
        Advance(20'000);
        file = home / "Site.csv";
        Probe::Click(Button());
        Advance(20'000);
        const auto whole = Filled();
        PeerSystem starting = System(c.peer);
        for (PeerSystem::Answer& answer : starting.answers)
            for (auto& turn : answer.turns)
                for (PeerBytes& frame : turn)
                    if (frame.size() <= 2 || frame[2].value != c.identity)
                        std::fill(frame.begin() +
                                      std::ptrdiff_t(std::min(c.data + (frame[0].value == 'X'), frame.size())),
                                  frame.end(), PeerByte{0});
        for (auto& [place, value] : starting.registers.values)
            value = {};
        const int baud = unit->Baud();
        unit.emplace(starting);
        unit->SetBaud(baud);
        Advance(30'000);
        for (const auto& [name, count] : Filled())
            EXPECT_EQ(count, 0) << name;
        unit.emplace(System(c.peer));
        unit->SetBaud(baud);
        Advance(30'000);
        EXPECT_EQ(Filled(), whole);
        Probe::Click(Button());
        for (const auto& [name, count] : whole)
            for (const char* const zero : {",220.0", ",300.0", ",-49.5"})
                EXPECT_EQ(ReadWholeFile(home / name).value_or("").find(zero), std::string::npos) << name << zero;
    }
}

TEST_F(Recording, NoValuesComeWhileTheBlackBoxIsRead)
{
    Start("53");
    file = home / "Site.csv";
    Probe::Click(Button());
    file = home / "box.csv";
    unit->Disturb({.kind = PeerFault::kLose, .times = 3});
    g_Parser.SaveBlackBox();
    ASSERT_GT(Rows(), 2);
    EXPECT_EQ(Split(Lines()[2], ',')[kModeField], "");
}

TEST_F(Recording, EmptyFieldsAreNoValuesInTheGraphs)
{
    Start("53");
    file = home / "Site.csv";
    Probe::Click(Button());
    Advance(40000);
    unit->Disturb({.kind = PeerFault::kSilence, .ms = 3000});
    View().RefreshModel();
    Advance(40000);
    View().PauseDisplay();
    Advance(20000);
    View().PauseDisplay();
    Advance(20000);
    Probe::Click(Button());

    Start();
    OpenRecording();
    Draw(kHighPressure);
    CDGraphView& graph = Graphs().View(0);
    graph.Graph().Rescalex(70);
    Press(CDataFile::kPlay);
    Advance(96000); // into the pause
    EXPECT_TRUE(StatusTexts().starts_with("|")) << "no mode";
    Advance(40000);
    for (const CZtPlotQueue* queue : {&Graphs().GetQueue(), &Under<CMonMiniGraph>(View())->GetQueue()}) {
        EXPECT_GT(queue->GetQueueData(0)->fMin, 2000);
        EXPECT_TRUE(std::isnan(queue->GetData(0, 47)));
    }

    // The cross is put on the line, and led along it into the pause.
    Probe::Click(*graph.Child(CDGraphView::kTrace));
    Probe::Drag(graph.Graph(), {408, 238}, {150, 100});
    EXPECT_GT(ParseInt(TextOf(graph, CDGraphView::kTracedValue)), 2000);
    Probe::Drag(graph.Graph(), {150, 400}, {528, 400});
    EXPECT_EQ(TextOf(graph, CDGraphView::kTracedValue), "");
    EXPECT_EQ(graph.Item(0)->value.GetText(), "");
    Probe::KeepPicture(varo->Frame(), "playback-gaps");
}

TEST_F(Recording, TheErrorsOfSeveralUnitsComeInTurn)
{
    using Texts = std::set<std::string>;
    const struct {
        const char* peer;
        int period;
        Texts shown, recorded;
    } kCases[] = {{"55", 2, {"105-A, ", "22-C, "}, {"105/ A/", "22/ C/"}},
                  {"53", 60, {"105-0", "22-1"}, {"105 0", "22 1"}}};
    for (const auto& c : kCases) {
        Start(c.peer, Format("[Saving]\nPeriod=%d\n", c.period));
        SetErrors(c.peer, {105, 22});
        Advance(10000);
        file = home / "Site.csv";
        Probe::Click(Button());
        Texts shown, recorded;
        std::string last;
        int changes = 0;
        for (int second = 0; second < 60; ++second) {
            Advance(1000);
            const std::string text = TextOf(*View().Children()[1], CStateInfo::kFields + 2);
            changes += std::exchange(last, text) != text;
            shown.insert(text);
        }
        Probe::Click(Button());
        for (const std::string& row : Lines() | std::views::drop(1)) {
            const auto fields = Split(row, ',');
            recorded.insert(std::string(fields[kErrorField]) + ' ' + std::string(fields[kErrorUnitField]));
        }
        EXPECT_EQ(shown, c.shown);
        EXPECT_LT(changes, 20) << "each stands long enough to be read";
        EXPECT_EQ(recorded, c.recorded);
    }
}

TEST_F(Recording, ColumnsHaveTheirNamesJustAfterARefreshOrAnotherChoice)
{
    for (const char* peer : {"65", "53", "31"}) {
        Start(peer);
        Record(0);
        std::map<std::string, std::string> heads;
        for (const auto& [name, count] : Filled())
            heads[name] = Lines(name).front();
        const auto expectNames = [&](const char* after) {
            for (const auto& [name, head] : heads) {
                const auto lines = Lines(name);
                EXPECT_EQ(lines.empty() ? "none" : lines.front(), head) << peer << name << after;
                RemoveFile(home / name);
            }
        };
        View().RefreshModel();
        Record(0);
        expectNames("Refresh");
        View().ChooseModel();
        ConfirmModel(*Find<CModelSelect>());
        Record(0);
        EXPECT_TRUE(Lines().empty()) << "the unit is still being asked what it is";
        Record(6);
        expectNames("OK");
    }
}

// They come only once, when the units have told that they are of the newer kind.
TEST_F(Recording, AHeaderTakesNoLabelsAway)
{
    const auto labels = [] {
        std::string all;
        for (int row = 1; row <= 64; ++row)
            all += g_ItemStore.GetText(int(Group::HeatRecovery), 1, 1, row, 1) + '\n';
        return all;
    };
    Start("52");
    const std::string before = labels();
    View().RefreshModel();
    for (int n = 0; n < 50; ++n) {
        Advance(100);
        RepostFromDecoder([](const ITEM_MSG&) { return false; });
    }
    Advance(20000);
    EXPECT_EQ(labels(), before);
}

TEST_F(Recording, ARefreshBeginsNoOtherSet)
{
    for (const char* peer : {"36", "52"}) { // heat-recovery units of the newer kind
        Start(peer);
        file = home / (std::string(peer) + ".csv");
        Probe::Click(Button());
        for (int times = 0; times < 3; ++times) {
            Advance(7500); // a row follows soon
            View().RefreshModel();
        }
        Advance(10000);
        Probe::Click(Button());
        EXPECT_TRUE(FileExists(home / (std::string(peer) + "_HR1.csv")));
        EXPECT_FALSE(FileExists(home / (std::string(peer) + "_ODU1-2.csv"))) << peer;
    }
}

TEST_F(Recording, TheGraphsCountInItsPeriodAndAreNotCovered)
{
    Start("59", "[Saving]\nPeriod=60\n");
    Record(0);
    Start();
    OpenRecording();
    ShowTab(2);
    CDGraphView& graph = Graphs().View(0);
    EXPECT_EQ(TextOf(graph, CDGraphView::kTime), "0(2/12:00:00)"); // 3600 rows
    EXPECT_EQ(Under<CMonMiniGraph>(View())->GetQueue().GetDataInterval(), 60);
    for (Window* const control : graph.Children())
        if (!dynamic_cast<CDGraphItemTab*>(control))
            EXPECT_TRUE(control->ScreenPlace().Shared(Player().ScreenPlace()).Empty()) << control->Number();
    Probe::KeepPicture(varo->Frame(), "playback-period");
    Player().Move({5, 5}); // where the engineer puts it, it stays
    ShowTab(0);
    EXPECT_EQ(Player().Place().left, 5);

    Press(CDataFile::kClose);
    EXPECT_EQ(TextOf(Graphs().View(0), CDGraphView::kTime), "0(2:00:00)");
}

TEST_F(Recording, PlaysWhileAnotherModelIsConnected)
{
    Start("53");
    Record(120);
    Start("59");
    const std::string status = StatusTexts(), settings = *ReadWholeFile(home / "VARO.ini");
    const std::size_t cells = Cells().size();

    OpenRecording();
    const std::size_t requests = unit->m_requests.size();
    EXPECT_EQ(g_Proto.nModelType, Type::Aeris5);
    const ITEM_VALUE& air = *g_ItemStore.Find(1, 5, 1, 1, 2);
    EXPECT_FLOAT_EQ(air.shown[0], 35);

    // Other units, while it pauses.
    View().OpenTool(Tool::UnitConversion);
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kFirstUnit + 1));
    Probe::Click(*Find<CUnitConversion>()->Child(CUnitConversion::kOk));
    EXPECT_FLOAT_EQ(air.shown[0], 95);
    View().RefreshModel();
    EXPECT_FLOAT_EQ(air.shown[0], 95);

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
    EXPECT_EQ(g_Proto.nModelType, Type::VantaJorin);
    EXPECT_EQ(StatusTexts(), status);
    EXPECT_EQ(Cells().size(), cells);
    EXPECT_EQ(ReadWholeFile(home / "VARO.ini"), settings);
    EXPECT_TRUE(unit->m_complaints.empty() && unit->m_commands.empty());
}

TEST_F(Recording, TheDiagramShowsNoRecordedValuesAsLive)
{
    Start("53");
    Record(4);
    OpenRecording();
    ShowTab(1);
    EXPECT_GT(Drawn(), 10);
    Press(CDataFile::kClose);
    EXPECT_EQ(Drawn(), 0);
}

TEST_F(Recording, TheGraphsGoOnAsLongAsItIsTheSameMachine)
{
    Start("54"); // a variant: it has been taken for a 53 at first
    Draw(kHighPressure);
    Advance(60'000);
    const auto rows = [&] { return Graphs().GetQueue().GetCount(); };
    const auto trend = [&] { return Under<CMonMiniGraph>(View())->GetQueue().GetCount(); };
    const auto confirm = [&] {
        View().ChooseModel();
        Probe::Click(*Find<CModelSelect>()->Child(CModelSelect::kOk));
        Advance(30'000);
    };
    const auto isDrawn = [&] {
        return Graphs().View(0).Graph().GetAxisCount() == 1 && !std::isnan(Graphs().GetQueue().GetData(0, rows() - 1));
    };
    int before = rows(), trendBefore = trend();
    confirm();
    EXPECT_GT(rows(), before + 10);
    EXPECT_GT(trend(), trendBefore + 10);
    EXPECT_TRUE(isDrawn());

    Record(10);
    before = rows();
    trendBefore = trend();
    OpenRecording();
    EXPECT_TRUE(g_GraphItems.empty());
    Draw({1, 1, 2, 4});
    g_Setup.Press = 1; // in other units
    Press(CDataFile::kPlay);
    Advance(8000);
    EXPECT_LE(rows(), 5);
    const float pressure = g_ItemStore.Find(1, 1, 1, 1, 4)->shown[0];
    Press(CDataFile::kClose);
    Advance(30'000);
    EXPECT_GT(rows(), before + 10);
    EXPECT_GT(trend(), trendBefore + 10);
    EXPECT_TRUE(isDrawn());
    EXPECT_GT(Graphs().GetQueue().GetData(0, 0), 3 * pressure) << "kPa, not psi";

    // Two systems of one model: he moves the cable and presses OK.
    line->m_plugged = false;
    Advance(10'000);
    line->m_plugged = true;
    Advance(20'000);
    before = rows();
    confirm();
    EXPECT_LT(rows(), before);
    EXPECT_TRUE(isDrawn());

    g_Setup.Ref = "R32"; // other pressures mean other temperatures
    confirm();
    EXPECT_TRUE(g_GraphItems.empty());
    EXPECT_EQ(rows(), 0);
}

// It offers the rows of the plain model, in which the variant has other values.
TEST_F(Recording, TheChooserOfCurvesEndsWhenTheUnitTellsItsVariant)
{
    Start("53");
    ShowTab(2);
    Probe::Click(*Graphs().View(0).Child(CDGraphView::kItems));
    const auto choosers = [&] {
        return std::ranges::count_if(Probe::PopUps(Graphs().View(0)),
                                     [](Window* popUp) { return dynamic_cast<CSelectItemDlg*>(popUp); });
    };
    Advance(8000);
    EXPECT_EQ(choosers(), 1);
    SetModelType(Type::Aeris5_A);
    Advance(1000);
    EXPECT_EQ(choosers(), 0);
}

// As live: a chiller has none.
TEST_F(Recording, OnlyIndoorUnitsWithValuesAreNamed)
{
    for (const auto& [peer, first] : {std::pair("27", ""), {"55", ""}, {"70", ""}, {"53", "IDU1"}}) {
        const auto name = [&] { return TextOf(*Under<CMonTblSec2>(View()), 1000); };
        Start(peer);
        EXPECT_EQ(name(), first) << peer;
        Record(6);
        OpenRecording();
        EXPECT_EQ(name(), first) << peer;
    }
}

// Only what is still to come is worth a wait, and a long period makes it no longer.
TEST_F(Recording, TheFirstRowWaitsForTheVersionsOnlyBehindAPlaybackOrARefresh)
{
    const auto versionsInFile = [this] {
        const std::string bytes = *ReadWholeFile(home / "Site_ODU1.csv");
        const std::size_t at = std::min(bytes.size(), bytes.find("Version:"));
        return bytes.substr(at, bytes.find("VARO:", at) - at);
    };
    file = home / "Site.csv";
    for (const char* peer : {"53", "36-line", "3", "37"}) { // the last two never tell any
        Connect(peer, "[Saving]\nPopUp=0\nPeriod=60\n");
        Advance(60'000);
        Probe::Click(Button());
        EXPECT_EQ(Rows(), 1) << peer;
        Probe::Click(Button());
        const std::string versions = versionsInFile();
        for (const bool played : {true, false}) {
            if (played) {
                OpenRecording();
                View().TogglePlayback();
            } else {
                View().RefreshModel();
            }
            file = home / "Site.csv";
            Probe::Click(Button());
            Advance(15'000);
            EXPECT_EQ(Rows(), 1) << peer << played;
            EXPECT_EQ(versionsInFile(), versions) << peer << played;
            Advance(44'000);
            EXPECT_EQ(Rows(), 1) << peer << played;
            Advance(16'000);
            EXPECT_EQ(Rows(), 2) << peer << played;
            Probe::Click(Button());
            EXPECT_EQ(Rows(), 2) << peer << played;
        }

        // A unit that was silent meanwhile has still to tell them.
        unit->Disturb({.kind = PeerFault::kSilence, .ms = 25'000});
        Advance(8000);
        View().RefreshModel();
        Advance(16'500);
        Probe::Click(Button());
        Advance(30'000);
        Probe::Click(Button());
        EXPECT_EQ(versionsInFile(), versions) << peer;
    }
}

TEST_F(Recording, ThePagesFollowASetWithOtherUnits)
{
    Start("52");
    // As just after the start: the units have not told yet what they are.
    g_System.SpecialIduCount = {};
    g_SpecialIduKind = {};
    bExistNEWHRU = 0;
    Record(10);
    ASSERT_TRUE(FileExists(home / "Site_ODU1-2.csv"));
    const auto recorded = Cells();

    Start();
    OpenRecording();
    EXPECT_EQ(g_System.SpecialIduCount[kCASCADE] + bExistNEWHRU, 0);
    Draw(kHighPressure);
    Press(CDataFile::kPlay);
    Advance(14000);
    EXPECT_EQ(g_GraphItems.size(), 1u);
    EXPECT_EQ(Graphs().View(0).Graph().GetAxisCount(), 1);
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
    // By a colleague whose texts are in another language.
    std::string bytes = *ReadWholeFile(home / "Site_ODU1-2.csv");
    ReplaceAll(bytes, "Economiser level", "Niveau Economiser");
    ReplaceWholeFile(home / "Site_ODU1-2.csv", bytes);

    Start();
    OpenRecording();
    Draw({1, 1, 3, 4});
    Press(CDataFile::kPlay);
    Advance(2500);
    EXPECT_TRUE(Cells()["1.1.1 3,3"].ends_with("flow"));
    Advance(20000);
    EXPECT_TRUE(Cells()["1.1.1 3,3"].ends_with("level"));
    EXPECT_EQ(Cells()["1.1.1 3,4"], "45.5 45.5");
    EXPECT_TRUE(std::isnan(Graphs().GetQueue().GetData(0, Graphs().GetQueue().GetCount() - 1)));
}

TEST_F(Recording, NewerCapacityCodesKeepTheirMeaning)
{
    constexpr int kFlags = 5;
    Start("53", "[Unit]\nCalory=0\n");
    PeerSystem newer = System("53");
    for (PeerSystem::Answer& answer : newer.answers)
        for (auto& turn : answer.turns)
            for (PeerBytes& frame : turn)
                if (frame[2].value == crc16::kIdu)
                    frame[kFlags] = {1};
    unit.emplace(newer);
    Advance(20000);
    Record(6);
    EXPECT_EQ(Cells()["1.2.1 1,2"], "9 2.8"); // of older units 2.3

    Start();
    OpenRecording();
    EXPECT_EQ(Cells()["1.2.1 1,2"], "9 2.8");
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
    Probe::Move(slider, {12 + 10 + 206, 6});
    Advance(5000);
    EXPECT_EQ(state(), "51 51 x1 Pause");
    Probe::Release(slider, {12 + 10 + 206, 6});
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
    Start("53", "[Saving]\nPopUp=1\nTimes=1\nPeriod=6\n");
    CollectNotes();
    EXPECT_EQ(Shown(), "10 1 Site, until 09:01|Recording");
    View().TogglePlayback();
    EXPECT_EQ(Shown(), "10 1 Site, until 09:01|Recording");
    Advance(120000);
    EXPECT_EQ(Shown(), "00 0 |");
    EXPECT_EQ(notes, std::vector{GetText("TXT_RECORDING_TIME_UP") + " 1"});
    EXPECT_EQ(Rows(), 11);
    EXPECT_NE(ReadWholeFile(home / "Site_SIDU1.csv").value_or("").find("WHU:,1;"), std::string::npos);

    g_Setup.Times = 999999; // more than a timer counts
    Probe::Click(Button());
    Advance(10000);
    EXPECT_TRUE(Shown().starts_with("10 1 Site, until 2028-01-25 19:4")) << Shown();
}

TEST_F(Recording, WantsValuesAndNoSleep)
{
    std::string awake;
    SetAwakeHook([&](bool on) { awake += on ? "on " : "off "; });
    Start("53");
    CollectNotes();
    file = home / "Site.csv";
    View().PauseDisplay();
    Advance(10000);
    EXPECT_EQ(awake, "");
    Probe::Click(Button());
    EXPECT_EQ(Shown(), "10 1 Site|Recording");
    Advance(30000);
    EXPECT_GT(Filled()["Site_ODU1.csv"], 20);

    View().PauseDisplay();
    EXPECT_EQ(TextOf(View(), CVAROView::kFileName), GetText("TXT_RECORDING_PAUSED"));
    Probe::KeepPicture(varo->Frame(), "recording-paused");
    View().PauseDisplay();
    EXPECT_EQ(TextOf(View(), CVAROView::kFileName), "Site");
    EXPECT_EQ(awake, "on ");

    // It has slept all the same, from 9:01 on.
    Advance(5000);
    EXPECT_TRUE(notes.empty());
    clock.Advance(22 * 60 * 60 * 1000);
    Advance(5000);
    EXPECT_EQ(notes, std::vector{GetText("TXT_RECORDING_GAP") + " 2026-03-02 09:01 - 07:01"});
    Probe::Click(Button());
    Advance(1000);
    EXPECT_EQ(awake, "on off ");

    file = home / "box.csv";
    g_Parser.SaveBlackBox();
    Advance(1000);
    EXPECT_EQ(awake, "on off on off ");

    g_OduControlPending = 1; // a compressor is held at 0 while somebody works on it
    Advance(1000);
    g_OduControlPending = 0;
    Advance(1000);
    EXPECT_EQ(awake, "on off on off on off ");
    SetAwakeHook(nullptr);
}

// While a recording is played no settings can be saved, for they are those of the recording.
TEST_F(Recording, OptionsThatWereSetWhileItPlaysOutliveTheProgram)
{
    Start("53");
    Record(10);
    OpenRecording();
    Advance(1000);
    ASSERT_TRUE(g_bPlayback);
    View().OpenTool(Tool::SaveOption);
    auto& options = *Find<CSaveOption>();
    Probe::Click(*options.Child(CSaveOption::kAuto));
    Probe::Click(*options.Child(CSaveOption::kSet));
    Quit();
    g_Setup = {};
    LoadSettings();
    EXPECT_EQ(g_Setup.PopUp, 1);
    EXPECT_EQ(g_Setup.SiteName, "Tower 53");
}

// Then a file dialog would lie over the one of the model, and its OK would be refused.
TEST_F(Recording, StartsByItselfOnlyWithTheFirstData)
{
    file = home / "Site.csv";
    Connect("53", "[Saving]\nPopUp=1\n");
    const auto answer = [this](int button) { Probe::Click(*Find<CModelSelect>()->Child(button)); };
    Advance(3000);
    ASSERT_FALSE(g_FirstCycleDone);
    View().ChooseModel();
    AwaitFirstData();
    Advance(10000);
    EXPECT_EQ(Shown(), "00 0 |") << "they have come behind the dialog";
    answer(CModelSelect::kCancel);
    Advance(3000);
    EXPECT_EQ(Shown(), "10 1 Site|Recording");
    Probe::Click(Button());

    View().ChooseModel();
    Advance(10000);
    EXPECT_EQ(Shown(), "00 0 |");
    answer(CModelSelect::kOk);
    EXPECT_FALSE(g_FirstCycleDone);
    AwaitFirstData();
    Advance(3000);
    EXPECT_EQ(Shown(), "10 1 Site|Recording") << "other data, another recording";
}

TEST_F(Recording, NoModelIsChosenWhileItRuns)
{
    Start("53");
    Record(4);
    const auto isOpen = [this] { return Find<CModelSelect>() && Find<CModelSelect>()->IsShown(); };
    const auto isRefused = [&](const std::function<void()>& choose) {
        boxes.clear();
        choose();
        Application::Pump();
        return boxes == std::vector{GetText("TXT_ERROR_SETUP_BUSY")};
    };
    for (const bool plays : {false, true}) {
        const auto toggle = [&] { plays ? OpenRecording() : Probe::Click(Button()); };
        toggle();
        EXPECT_TRUE(isRefused([this] { View().ChooseModel(); }) && !isOpen());
        toggle();
    }
    // It may begin behind the dialog: then he loses nothing of what he has typed.
    View().ChooseModel();
    CModelSelect& dialog = *Find<CModelSelect>();
    dynamic_cast<CZtEdit&>(*dialog.Child(CModelSelect::kSiteName)).SetText("Harbour");
    Probe::Click(Button());
    EXPECT_TRUE(isRefused([&] { ConfirmModel(dialog); }) && isOpen());
    Probe::Click(Button());
    ConfirmModel(dialog);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(g_Setup.SiteName, "Harbour");
}

TEST_F(Recording, ReplacesAllFilesThatTheQuestionLists)
{
    Start("59");
    Record(2);
    const std::vector<std::string> names = ListFolder(home.Path());
    for (const char* old : {"Site_ODU1-2.csv", "SITE_idu1-3.csv"})
        ReplaceWholeFile(home / old, "of an older recording");
    RemoveFile(home / "Site_ODU2.csv");
    MakeFolder(home / "Site_ODU2.csv"); // cannot be written
    Record(2);
    EXPECT_TRUE(FileExists(home / "Site_ODU1-2.csv")) << "there is no new recording";
    std::filesystem::remove(home / "Site_ODU2.csv");
    Record(2);
    EXPECT_EQ(ListFolder(home.Path()), names);
    EXPECT_EQ(Rows(), 2);

    // On a stick that knows no letter case "site" names the same files.
    for (const std::string& name : names)
        if (const std::string other = home / ("site" + name.substr(4)); name.starts_with("Site_") && !FileExists(other))
            std::filesystem::create_hard_link(home / name, other);
    const std::vector<std::string> all = ListFolder(home.Path());
    file = home / "site.csv";
    Probe::Click(Button());
    Advance(6000);
    Probe::Click(Button());
    EXPECT_EQ(ListFolder(home.Path()), all);
    EXPECT_EQ(Rows(), 4);
}

TEST_F(Recording, ANameKeepsItsDots)
{
    Start("59");
    for (const std::string ending : {"", ".CSV", "_ODU1.csv"}) {
        file = home / ("site 26.12.2026" + ending);
        Probe::Click(Button());
        Probe::Click(Button());
        EXPECT_TRUE(RemoveFile(home / "site 26.12.2026_ODU1.csv")) << ending;
    }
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
    EXPECT_TRUE(boxes[0].starts_with(GetText("TXT_RECORDING_BROKEN") + "\n2026-03-02 09:00, Site_")) << boxes[0];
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
