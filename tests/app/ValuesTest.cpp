// What the pages say of a machine that is in trouble, live and played back.

#include "monitor/AdditionalInfoDlg.h"
#include "monitor/MonTblSec.h"
#include "proto/CommandState.h"
#include "proto/FrameCodes.h"
#include "tests/app/WholeProgram.h"
#include "tests/support/CutTexts.h"
#include "tools/info/GridWindow.h"

#include <set>

namespace
{
using Texts = std::set<std::string>;

class Values : public WholeProgram
{
protected:
    void Run(const PeerSystem& system, const std::string& more = "")
    {
        Plug(system, more + "[Saving]\nPopUp=0\n");
        Launch();
        AwaitFirstData();
        Advance(4000);
    }
    // It no longer sends the frames that begin so.
    static void Silence(PeerSystem& system, const std::vector<int>& head)
    {
        for (PeerSystem::Answer& answer : system.answers)
            for (auto& frames : answer.turns)
                std::erase_if(frames, [&](const PeerBytes& frame) {
                    return frame.size() >= head.size() &&
                           std::ranges::equal(head, std::span(frame).first(head.size()), {}, {}, &PeerByte::value);
                });
    }
    void PlayBack()
    {
        OpenRecording();
        ASSERT_TRUE(g_bPlayback) << testing::PrintToString(boxes);
        Press(CDataFile::kPlay);
        Advance(4000);
    }

    static void Collect(Window& window, std::vector<CUxLabel*>& cells)
    {
        for (Window* const child : window.Children())
            if (auto* const cell = dynamic_cast<CUxLabel*>(child))
                cells.push_back(cell);
            else
                Collect(*child, cells);
    }
    static std::vector<CUxLabel*> CellsOf(Window& window)
    {
        std::vector<CUxLabel*> cells;
        Collect(window, cells);
        return cells;
    }
    // The cell beside the first label that reads so.
    static CUxLabel& Beside(Window& window, const char* key)
    {
        const auto cells = CellsOf(window);
        const auto label = std::ranges::find(cells, GetText(key), &CUxLabel::GetText);
        if (label == cells.end())
            throw std::logic_error(key);
        return **(label + 1);
    }
    // The labels beside the lamps that show the alert.
    Texts Alerts()
    {
        constexpr int kAlertFace = 3;
        const auto cells = CellsOf(View());
        Texts labels;
        for (std::size_t n = 1; n < cells.size(); ++n)
            if (cells[n]->GetBkIndex() == kAlertFace)
                labels.insert(cells[n - 1]->GetText());
        return labels;
    }
};

struct Trip {
    const char* peer;
    Texts alerts;
};

class TrippedChiller : public Values, public testing::WithParamInterface<Trip>
{
};

TEST_P(TrippedChiller, ShowsAlertsForItsFaultsAlone)
{
    Run(System(GetParam().peer));
    EXPECT_EQ(Alerts(), Texts());
    for (int input = 0; input < 150; ++input)
        unit->Registers().values[{2, input}] = {1};
    Advance(6000);
    EXPECT_EQ(Alerts(), GetParam().alerts);
    Probe::KeepPicture(View(), std::string("tripped-") + GetParam().peer);

    // The files have 1 for every lamp that is on, and those of other days have other words in their heads.
    Record(4);
    std::string recorded = *ReadWholeFile(home / "Site_ODU1.csv");
    EXPECT_NE(recorded.find(",1,1,1,1,"), recorded.npos);
    EXPECT_NE(recorded.find("Cond. water"), recorded.npos);
    ReplaceAll(recorded, "Cond. water", "Coolant");
    ReplaceWholeFile(home / "Site_ODU1.csv", recorded);
    PlayBack();
    EXPECT_EQ(Alerts(), GetParam().alerts);
}

INSTANTIATE_TEST_SUITE_P(
    Type, TrippedChiller,
    testing::Values(Trip{"38", {"Alarm", "Fault", "Start error 1", "Start error 2", "Buzzer 1", "Buzzer 2"}},
                    Trip{"40",
                         {"Alarm", "Fault", "Buzzer 1", "Abs. p.1 overl.", "Abs. p.2 overl.", "Refr. p. overl.",
                          "Purge p. overl.", "Flame failure"}},
                    Trip{"46", {"Fault"}}),
    [](const auto& trip) { return std::string(trip.param.peer); });

TEST_F(Values, TheErrorsOfAnEngineAreAlerts)
{
    constexpr int kErrors = 73, kHeaterRow = 12, kStageFlagRow = 16, kCrankingRow = 31;
    PeerSystem system = System("26");
    for (PeerSystem::Answer& answer : system.answers)
        for (PeerBytes& frame : answer.turns.back())
            if (frame.size() > kErrors + 1 && frame[2].value == page14::kFirstUnit)
                frame[kErrors] = frame[kErrors + 1] = {0xFF};
    Run(system);
    View().OpenTool(Tool::Emergency);
    const CZtGrid& grid = Find<CEmerControl>()->Grid();
    EXPECT_EQ(grid.Cell(kHeaterRow, 1).picture, IDB_DIALOG_EMERGE_VALUE_G);
    for (int row = kStageFlagRow; row <= kCrankingRow; ++row)
        EXPECT_EQ(grid.Cell(row, 1).picture,
                  row < kStageFlagRow + 2 ? IDB_DIALOG_EMERGE_VALUE_B : IDB_DIALOG_EMERGE_VALUE_R)
            << grid.Cell(row, 0).text;
}

TEST_F(Values, TheEngineWindowsForgetTheirValuesWithRefreshAndWithTheLink)
{
    Run(System("31"));
    const auto shown = [this] {
        return Beside(*Find<CAdditionalInfoDlg>(), "TXT_GHP_TARGETTING").GetText() + "|" +
               Find<CMiscInfoDlg>()->Grid().Cell(1, 1).text;
    };
    g_EcuNgRequest = g_MiscInfoRequest = 1;
    Advance(12000);
    EXPECT_EQ(shown(), "1850.00|8123");
    View().RefreshModel();
    Advance(2000);
    EXPECT_EQ(shown(), "|");

    g_EcuNgRequest = g_MiscInfoRequest = 1;
    Advance(12000);
    line.reset();
    Advance(20000);
    EXPECT_EQ(shown(), "1850.00|8123");
    line.emplace(g_Parser.m_CommPort, *unit); // perhaps that of another engine
    Advance(10000);
    EXPECT_EQ(shown(), "|");
    Advance(60000);
    g_Setup.Temp = 1;
    Advance(2000);
    EXPECT_EQ(shown(), "|") << "a change of the display units reads nothing";
}

// In psi, where a dash must not become 0.00.
TEST_F(Values, ASilentUnitHasADashInItsOwnPlace)
{
    PeerSystem system = System("53-line");
    system.settings["UnitOfODU"] = "3";
    for (PeerSystem::Answer& answer : system.answers)
        for (PeerBytes& frame : answer.turns.back())
            if (frame[0].value == 0x58 && frame[1].value >= 5 && frame[1].value <= 8)
                frame[1].value += 4; // the second unit becomes the third
    Run(system, "[Unit]\nPress=1\n");
    const auto check = [this] {
        const std::string text = Beside(View(), "TXT_HIGH_PRESSURE_TRACE").GetText();
        const std::size_t dash = text.find("/-\n");
        ASSERT_NE(dash, text.npos) << text;
        EXPECT_NEAR(ParseReal(text), 380, 60) << text;
        EXPECT_NEAR(ParseReal(text.substr(dash + 3)), 380, 60) << text;
    };
    check();
    EXPECT_NE(StatusTexts().find("|1.17.2/-\n1.17.2|"), std::string::npos) << StatusTexts();
    EXPECT_EQ(CountCutTexts(View()), 0);
    Probe::KeepPicture(View(), "silent-unit");
    Record(4);
    PlayBack();
    check();
}

TEST_F(Values, SoHasASilentMaster)
{
    PeerSystem system = System("53-line");
    for (int page = 1; page <= 4; ++page)
        Silence(system, {0x58, page});
    Plug(system, "[Unit]\nPress=1\n[Saving]\nPopUp=0\n");
    Launch();
    Advance(60000);
    const auto check = [this] {
        const std::string text = Beside(View(), "TXT_HIGH_PRESSURE_TRACE").GetText();
        ASSERT_TRUE(text.starts_with("-/")) << text;
        EXPECT_NEAR(ParseReal(text.substr(2)), 380, 60) << text;
        EXPECT_EQ(Beside(View(), "TXT_IDU_TEMP_WEIGHTED_AVERAGE_PIPE").GetText(), "-");
        constexpr int kIduSuperheat = 9; // it needs the mode of the master
        EXPECT_EQ(g_ItemStore.Find(1, 2, 1, 1, kIduSuperheat)->posted, "");
    };
    check();
    Record(4);
    PlayBack();
    check();
}

TEST_F(Values, AModuleThatIsNeverHeardHasNoValues)
{
    PeerSystem system = System("55");
    Silence(system, {0x02, 0x00, 0x0C, 0x65});
    for (int drive = 0x6C; drive <= 0x73; ++drive)
        Silence(system, {0x02, 0x00, 0x0D, drive});
    Run(system);
    for (const char* versions : {"|31.31/-|", "|21.21/-|"}) // of inverters and fans
        EXPECT_NE(StatusTexts().find(versions), std::string::npos) << StatusTexts();
    EXPECT_TRUE(Beside(View(), "TXT_LOAD_TEMP_GAP").GetText().ends_with("/-"));
    EXPECT_TRUE(Beside(View(), "TXT_HIGH_PRESSURE_TRACE").GetText().ends_with("\n-/-"));
}
} // namespace
