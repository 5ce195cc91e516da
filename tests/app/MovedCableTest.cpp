#include "app/AlarmBox.h"
#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/Decoder.h"
#include "proto/FrameCodes.h"
#include "proto/IduOrders.h"
#include "proto/SettingsFile.h"
#include "tests/app/WholeProgram.h"

// What happens at the port while the program runs: the cable is moved to another machine, or the same one comes back.
// Judged by what the engineer sees and by the frames that each machine gets.
namespace
{
enum class Way {
    Cable,     // pulled out at one machine, put in at the next
    Restart,   // the power of the unit was off
    Twice,     // the same, and it tells twice who it is; a new question breaks off the second answer
    Adapter,   // the same, with the adapter
    Sleep,     // the lid of the computer was closed meanwhile
    Playback,  // a recording was played meanwhile
    Late,      // the adapter was not there yet when the model was confirmed
    Confirmed, // the engineer moves the cable at once and confirms "Choose model" as it stands
};

struct Case {
    const char* name;
    const char* before; // the machine whose model is confirmed
    const char* after;  // the one that hangs at the port then
    Way way;
    enum Answer { Silence, Note, Dialog } answer; // what the engineer gets to see
};

// clang-format off
constexpr Case kCases[] = {
    // Another product
    {"HeatPumpToChiller",        "53", "55",       Way::Cable,     Case::Dialog},
    {"WaterSourceToHeatPump",    "24", "26",       Way::Cable,     Case::Dialog},
    {"WaterSourceToEngine",      "36", "26",       Way::Adapter,   Case::Dialog},
    {"HeatPumpToHeatRecovery",   "53", "58",       Way::Cable,     Case::Dialog},
    {"HeatPumpToUnnamedChiller", "53", "61",       Way::Cable,     Case::Dialog},
    {"LidClosedOnTheWay",        "53", "55",       Way::Sleep,     Case::Dialog},
    {"PlaybackOnTheWay",         "26", "24",       Way::Playback,  Case::Dialog},
    {"LateAdapterAtAnother",     "53", "55",       Way::Late,      Case::Dialog},
    // The same
    {"PowerCut",                 "53", "53",       Way::Cable,     Case::Silence},
    {"RestartWithoutAName",      "53", "53",       Way::Restart,   Case::Silence},
    {"RestartOfAVariant",        "54", "54",       Way::Restart,   Case::Silence},
    {"RestartOfAShowcaseRack",   "60", "60",       Way::Restart,   Case::Silence},
    {"PowerCutOfAnEngine",       "26", "26",       Way::Cable,     Case::Silence},
    {"PowerCutOfAnUnnamedOne",   "61", "61",       Way::Cable,     Case::Silence},
    {"PowerCutOfASilentOne",     "31", "31",       Way::Cable,     Case::Silence},
    {"PowerCutOfAVariant",       "71", "71",       Way::Cable,     Case::Silence},
    {"ToldTwice",                "51", "51",       Way::Twice,     Case::Silence},
    {"UnpluggedAdapter",         "24", "24",       Way::Adapter,   Case::Silence},
    {"LidClosed",                "53", "53",       Way::Sleep,     Case::Silence},
    {"Playback",                 "53", "53",       Way::Playback,  Case::Silence},
    {"LateAdapter",              "54", "54",       Way::Late,      Case::Silence},
    // Of the same product, but another variant or other numbers of units
    {"HeatPumpToVariant",        "53", "54",       Way::Cable,     Case::Silence},
    {"HeatPumpToLargerOne",      "53", "53-large", Way::Cable,     Case::Note},
    {"LargerOneConfirmed",       "53", "53-large", Way::Confirmed, Case::Dialog},
    {"AnotherOneConfirmed",      "53", "55",       Way::Confirmed, Case::Dialog},
    {"UnnamedOneConfirmed",      "53", "61",       Way::Confirmed, Case::Dialog},
    {"TheSameConfirmed",         "53", "53",       Way::Confirmed, Case::Silence},
};
// clang-format on

class MovedCable : public WholeProgram, public testing::WithParamInterface<Case>
{
protected:
    // What the pages show: labels as they stand, of values only where there are any.
    static std::map<std::string, std::string> Shape()
    {
        std::map<std::string, std::string> shape = Cells();
        for (auto& [place, text] : shape)
            if (text.find_first_of("0123456789") != text.npos || text == "-")
                text = "value";
        return shape;
    }
    static std::string Difference(const std::map<std::string, std::string>& is,
                                  const std::map<std::string, std::string>& wanted)
    {
        std::string text;
        for (const auto& [place, what] : is)
            if (!wanted.contains(place) || wanted.at(place) != what)
                text += "more: " + place + " " + what + "\n";
        for (const auto& [place, what] : wanted)
            if (!is.contains(place) || is.at(place) != what)
                text += "less: " + place + " " + what + "\n";
        return text.substr(0, 500);
    }
    static double LowPressure()
    {
        const ITEM_VALUE* const low = g_ItemStore.Find(1, 1, 1, 2, 4);
        return low && low->nCount ? low->shown[0] : -1;
    }

    void Answer()
    {
        Probe::WhileModal([this](Window& dialog) {
            auto* const choose = dynamic_cast<CModelSelect*>(&dialog);
            if (!choose)
                return Advance(500);
            ++asked;
            for (const Peer::Request& request : unit->m_requests) // nothing but the question who it is
                EXPECT_TRUE(IsQuestion(request.bytes)) << HexText(request.bytes);
            Advance(20'000); // he is on his way back
            EXPECT_TRUE(Cells().empty()) << "values of the last machine";
            Probe::KeepPicture(dialog, std::string("moved-") + GetParam().name);
            if (std::string_view(GetParam().after) == "61") { // it does not tell: the engineer reads the plate
                MainWindow::Choose(dynamic_cast<CZtTinyCombo&>(*dialog.Child(CModelSelect::kFamily)), "Chiller");
                MainWindow::Choose(dynamic_cast<CZtTinyCombo&>(*dialog.Child(CModelSelect::kModel)), "QTC Vanta II");
            }
            ConfirmModel(dialog);
        });
    }
    // Without a port the model dialog comes before the main window.
    void ConfirmAtStart()
    {
        Later([this] {
            auto* const dialog = dynamic_cast<CModelSelect*>(Probe::Modal());
            dialog ? ConfirmModel(*dialog) : ConfirmAtStart();
        });
    }
    static bool IsQuestion(Bytes request)
    {
        return request.size() > 2 && request[0] == 2 && request[2] == (request[1] == 14 ? 1 : 11);
    }

    void Move(const Case& c)
    {
        const auto plug = [&] {
            const int baud = unit->Baud();
            PeerSystem system = System(c.after);
            if (c.way == Way::Twice)
                for (PeerSystem::Answer& answer : system.answers)
                    if (answer.head.size() > 2 && answer.head[2].value == crc16::kVersions)
                        answer.turns[0].push_back(answer.turns[0][0]);
            if (c.way == Way::Restart) // at first it does not know what it is, and later not which variant
                for (PeerSystem::Answer& answer : system.answers) {
                    constexpr int kTold = 4, kTimes = 8;
                    if (answer.head.size() < 3 ||
                        (answer.head[2].value != crc16::kSubModel && answer.head[2].value != crc16::kVersions))
                        continue;
                    std::vector<PeerBytes> untold = answer.turns[0];
                    untold[0].at(kTold).value = 0;
                    answer.turns.insert(answer.turns.begin(), kTimes, untold);
                }
            unit.emplace(system);
            unit->SetBaud(baud);
            if (c.way == Way::Twice) // the second answer has begun when the first one is read
                unit->UseBlocks(62, 16);
        };
        if (c.way == Way::Confirmed) {
            Advance(777); // amid a burst
            plug();
            View().ChooseModel();
            ConfirmModel(*Find<CModelSelect>());
            return;
        }
        if (c.way == Way::Adapter)
            line->Unplug();
        line->m_plugged = false;
        if (c.way == Way::Playback) {
            OpenRecording();
            Advance(10'000);
            Player().Post(kCloseMessage);
        } else if (c.way == Way::Sleep) {
            clock.Advance(3'600'000);
        } else {
            Advance(10'000);
        }
        plug();
        line->m_plugged = true;
    }

    int asked = 0;
};
} // namespace

TEST_P(MovedCable, IsNoticed)
{
    const Case& c = GetParam();
    // As a visit shows it that begins there.
    Start(c.after);
    Advance(30'000);
    const auto shape = Shape();
    const double low = LowPressure();
    ASSERT_FALSE(shape.empty());

    if (c.way == Way::Late) {
        Quit();
        ResetState();
        Plug(System(c.before));
        line->m_plugged = false;
        ConfirmAtStart();
        Launch();
        Advance(10'000);
        unit.emplace(System(c.after));
        boxes.clear(); // that it cannot be opened
        Answer();
        line->m_plugged = true;
    } else {
        Start(c.before);
        Advance(30'000);
        if (c.way == Way::Playback)
            Record(10);
        if (c.way == Way::Confirmed)
            ErrorMemory().Tell("IDU", 3, 5);
        boxes.clear();
        Answer();
        const bool records =
            c.way == Way::Cable || c.way == Way::Restart || c.way == Way::Adapter || c.way == Way::Sleep;
        file = home / "Night.csv";
        if (records)
            Probe::Click(Button());
        Advance(10'000);
        g_IduStatus[50].runMode = IduMode::Cool; // of this machine alone
        Move(c);
        Advance(20'000);
        EXPECT_EQ(g_bRecording, records && c.answer != Case::Dialog);
    }
    Advance(60'000);

    if (c.way == Way::Sleep) { // what was recorded, and the gap in it, are those of the last machine
        const std::string notes = ErrorsAndNotes();
        EXPECT_TRUE(notes.starts_with(GetText("TXT_RECORDING_GAP"))) << notes;
    }
    if (c.way == Way::Confirmed) // nobody can tell two systems of one model apart
        EXPECT_EQ(ErrorsAndNotes().find("IDU3 CH5") != std::string::npos,
                  std::string_view(c.after).starts_with(c.before));
    EXPECT_EQ(asked, c.answer == Case::Dialog);
    EXPECT_FALSE(g_LinkDown);
    EXPECT_TRUE(IsCurrent(OduId(0))) << "the values are old ones";
    EXPECT_TRUE(!IsIduHeard(50) || g_IduStatus[50].presence == IduPresence::There);
    EXPECT_TRUE(unit->m_commands.empty() && unit->m_complaints.empty());
    if (c.answer == Case::Note) {
        auto* const note = Find<CAlarmBox>();
        ASSERT_TRUE(note && note->IsShown());
        Probe::KeepPicture(*note, "moved-note");
        return;
    }
    EXPECT_EQ(Difference(Shape(), shape), "");
    EXPECT_NEAR(LowPressure(), low, 30);
}

INSTANTIATE_TEST_SUITE_P(Ways, MovedCable, testing::ValuesIn(kCases),
                         [](const auto& c) { return std::string(c.param.name); });

// ---- An engineer who presses at the wrong moment
namespace
{
class HastyEngineer : public WholeProgram, public testing::WithParamInterface<const char*>
{
protected:
    enum Step { Choose, Refresh, Pause, Play };

    void Do(Step step)
    {
        switch (step) {
        case Choose:
            if (!g_bRecording)
                View().ChooseModel();
            if (auto* const dialog = Find<CModelSelect>(); dialog && dialog->IsShown())
                ConfirmModel(*dialog);
            break;
        case Refresh:
            View().RefreshModel();
            break;
        case Pause:
            View().PauseDisplay();
            break;
        case Play:
            OpenRecording();
            Advance(700);
            Player().Post(kCloseMessage);
            break;
        }
    }
    bool ChooseModelOpens()
    {
        View().ChooseModel();
        auto* const dialog = Find<CModelSelect>();
        const bool opens = dialog && dialog->IsShown();
        if (opens)
            Probe::Click(*dialog->Child(CModelSelect::kCancel));
        return opens;
    }
};
} // namespace

// Whatever he does, and when: "Choose model" opens, and a unit that answers is heard.
TEST_P(HastyEngineer, IsNeverLeftWithoutAWayBack)
{
    const std::vector<Step> ways[] = {{Refresh},
                                      {Choose, Refresh},
                                      {Choose, Choose},
                                      {Choose, Play},
                                      {Choose, Pause, Refresh},
                                      {Play, Choose, Refresh},
                                      {Refresh, Choose},
                                      {Choose, Play, Refresh, Choose}};
    Connect(GetParam()); // the unit is still being asked
    int gap = 100;
    for (int n = 0; n < 2 * int(std::size(ways)); ++n) {
        const auto& way = ways[n % std::size(ways)];
        SCOPED_TRACE(Format("way %d, %d ms", n % int(std::size(ways)), gap));
        const bool absent = n % 3 == 2;
        if (absent)
            unit->Disturb({PeerFault::kSilence, {}, 0, 1, 8000});
        for (const Step step : way) {
            Do(step);
            Advance(gap);
        }
        Advance(absent ? 20'000 : 8000);
        EXPECT_FALSE(g_LinkDown);
        EXPECT_TRUE(ChooseModelOpens());
        if (n == 0)
            Record(4);
        gap = gap * 7 % 2400 + 50;
    }
    EXPECT_TRUE(unit->m_commands.empty());
}

// It tells its product, or one that is not known, or never any.
INSTANTIATE_TEST_SUITE_P(Units, HastyEngineer, testing::Values("53", "51", "6"),
                         [](const auto& unit) { return std::string("Type") + unit.param; });

// He cancels where he should say what the new machine is.
TEST_F(WholeProgram, ACancelledQuestionLeavesAWayBack)
{
    int ends = 0, asked = 0;
    Application::SetQuitHook([&] { ++ends; });
    Start("53");
    Probe::WhileModal([&](Window& dialog) {
        ++asked;
        Probe::PressKey(dialog, Key::Escape);
    });
    line->m_plugged = false;
    Advance(10'000);
    unit.emplace(System("61"));
    line->m_plugged = true;
    Advance(30'000);
    EXPECT_EQ(asked, 1);
    EXPECT_TRUE(Cells().empty());
    Probe::Click(Button());
    EXPECT_FALSE(g_bRecording) << "the files would stay empty";
    EXPECT_EQ(boxes.empty() ? "" : boxes.back(), GetText("TXT_ERROR_SETUP_MODEL"));
    View().RefreshModel();
    Advance(5000);

    View().ChooseModel();
    auto* const dialog = Find<CModelSelect>();
    ASSERT_TRUE(dialog && dialog->IsShown());
    SaveSettings(); // as with any other choice that he makes
    EXPECT_NE(ReadWholeFile(home / "VARO.ini").value_or("").find("Model2=Aeris 5"), std::string::npos)
        << "the next start would not know how to ask";
    MainWindow::Choose(dynamic_cast<CZtTinyCombo&>(*dialog->Child(CModelSelect::kFamily)), "Chiller");
    MainWindow::Choose(dynamic_cast<CZtTinyCombo&>(*dialog->Child(CModelSelect::kModel)), "QTC Vanta II");
    ConfirmModel(*dialog);
    Advance(15'000);
    EXPECT_TRUE(!g_LinkDown && g_Proto.nModelType == 61 && !Cells().empty());
    EXPECT_EQ(ends, 0);
    Application::SetQuitHook(nullptr);
}
