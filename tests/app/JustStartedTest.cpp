#include "app/AlarmBox.h"
#include "platform/core/Text.h"
#include "proto/FrameCodes.h"
#include "tests/app/WholeProgram.h"

// VARO is started together with the machine, which does not know yet what it is or how many units it has.
namespace
{
class JustStarted : public WholeProgram
{
protected:
    enum Place { kProduct = 4, kVersion = 7, kSlave = 17, kIdus = 53, kHrus = 54 }; // in the identity frame

    static PeerSystem Telling(const std::string& peer, Place place, int value)
    {
        return Telling(System(peer), place, value);
    }
    static PeerSystem Telling(PeerSystem system, Place place, int value)
    {
        for (PeerSystem::Answer& answer : system.answers)
            if (answer.head.size() > 2 && answer.head[2].value == crc16::kVersions)
                answer.turns[0][0].at(std::size_t(place)) = {value};
        return system;
    }
    // Those that it has not counted yet do not report either.
    static PeerSystem Counting(int idus)
    {
        PeerSystem system = Telling("53", kIdus, idus);
        for (PeerSystem::Answer& answer : system.answers)
            for (auto& turn : answer.turns)
                std::erase_if(turn, [&](const PeerBytes& frame) {
                    return frame.size() > 4 && frame[2].value == crc16::kIdu && frame[4].value > idus;
                });
        return system;
    }
    // The settings are those of `chosen`, and he presses OK whenever he is asked.
    void StartAt(const PeerSystem& machine, const std::string& chosen) { StartAt(machine, System(chosen)); }
    void StartAt(const PeerSystem& machine, const PeerSystem& last)
    {
        Plug(last);
        Become(machine);
        Begin();
    }
    void BeginNextMorning()
    {
        Quit();
        ResetState();
        line.emplace(g_Parser.m_CommPort, *unit);
        Begin();
    }
    void Begin()
    {
        asked = 0;
        Launch();
        Probe::WhileModal([this](Window& dialog) {
            ++asked;
            shown = dynamic_cast<CZtEdit&>(*dialog.Child(CModelSelect::kIduCount)).GetText();
            shownHrus = dynamic_cast<CZtEdit&>(*dialog.Child(CModelSelect::kHruCount)).GetText();
            ConfirmModel(dialog);
        });
        for (int n = 0; n < 50 && asked == 0; ++n)
            Advance(100);
        ASSERT_EQ(asked, 1);
    }
    void Become(const PeerSystem& machine)
    {
        const int baud = unit->Baud();
        unit.emplace(machine);
        unit->SetBaud(baud);
    }
    bool IsNoteShown()
    {
        auto* const note = Find<CAlarmBox>();
        return note && note->IsShown();
    }
    std::string Notes()
    {
        return IsNoteShown() ? dynamic_cast<CZtLogEdit&>(*Find<CAlarmBox>()->Child(CAlarmBox::kList)).GetText() : "";
    }
    int asked = 0;
    std::string shown, shownHrus; // as the numbers of indoor and heat-recovery units in the dialog
};
} // namespace

TEST_F(JustStarted, WhatIsNotCountedYetReplacesNoNumber)
{
    StartAt(Telling("53", kIdus, 0), "53");
    EXPECT_EQ(shown, "10");
    EXPECT_NE(ReadWholeFile(home / "VARO.ini").value_or("").find("UnitOfIDU=10"), std::string::npos);
    Advance(60'000);
    Become(Telling("53", kIdus, 4));
    Advance(60'000);
    Become(System("53"));
    Advance(100'000);
    EXPECT_EQ(asked, 1);
    EXPECT_FALSE(IsNoteShown()) << "all of them are shown already";
}

TEST_F(JustStarted, UnitsThatAreCountedLaterAreToldOnce)
{
    StartAt(Counting(3), "53");
    EXPECT_EQ(shown, "3");
    Advance(20'000);
    file = home / "Site.csv";
    Probe::Click(Button());
    for (int idus = 4; idus < 10; ++idus) {
        Become(Counting(idus));
        Advance(20'000);
        EXPECT_FALSE(IsNoteShown()) << idus;
    }
    Become(System("53"));
    Advance(80'000);
    ASSERT_TRUE(IsNoteShown());
    Probe::Click(*Find<CAlarmBox>()->Child(CAlarmBox::kOk));
    Advance(120'000);
    EXPECT_FALSE(IsNoteShown());
    EXPECT_TRUE(g_bRecording && asked == 1 && boxes.empty());
}

// He has come for the unit that has no power. Nobody counts it, and the last one would be missing without a word.
TEST_F(JustStarted, AUnitWithoutPowerHidesNoOther)
{
    const struct {
        const char* machine;
        Place place;
        int counted;
        const std::string& offered; // by the dialog
        const int& taken;
    } cases[] = {{"53", kIdus, 9, shown, g_System.UnitOfIDU}, {"52", kHrus, 1, shownHrus, g_System.UnitOfHRU}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.machine);
        Quit();
        ResetState();
        StartAt(Telling(c.machine, c.place, c.counted), c.machine);
        EXPECT_EQ(c.offered, std::to_string(c.counted));
        Advance(100'000);
        EXPECT_NE(Notes().find(GetText("TXT_OTHER_COUNTS")), std::string::npos);
        View().ChooseModel();
        ConfirmModel(*Find<CModelSelect>());
        Advance(20'000);
        EXPECT_EQ(c.offered, std::to_string(c.counted + 1));
        EXPECT_EQ(c.taken, c.counted + 1);

        BeginNextMorning();
        EXPECT_EQ(c.offered, std::to_string(c.counted + 1)) << "nothing has changed";
        Advance(100'000);
        EXPECT_FALSE(IsNoteShown());
        Become(Telling(Telling(c.machine, c.place, c.counted), kVersion, 0x77));
        BeginNextMorning();
        EXPECT_EQ(c.offered, std::to_string(c.counted)) << "another system";
    }
}

TEST_F(JustStarted, ASpoiltFrameMakesNoRoom)
{
    StartAt(System("53"), "53");
    Advance(60'000);
    g_IduStatus[47].runMode = IduMode::Cool;
    NoteReport(IduId(47));
    Advance(100'000);
    EXPECT_FALSE(IsNoteShown());
}

// The next system on the roof is of the same model. He has moved the cable within seconds and presses OK.
TEST_F(JustStarted, NoRoomOfTheLastSystemIsOfferedAtTheNext)
{
    StartAt(System("53"), "53");
    Advance(60'000);
    Become(Counting(6));
    Advance(15'000);
    View().ChooseModel();
    ConfirmModel(*Find<CModelSelect>());
    Advance(20'000);
    EXPECT_EQ(shown + ' ' + std::to_string(g_System.UnitOfIDU), "6 6");
}

// He would be told that all is well, and never see the slave.
TEST_F(JustStarted, ASlaveThatComesIsToldAlsoWhileTheLastRoomHasNoPower)
{
    StartAt(Telling("53", kSlave, 0), "53");
    ASSERT_EQ(g_System.UnitOfODU, 1);
    Become(Telling(Counting(9), kSlave, 0));
    Advance(200'000);
    EXPECT_EQ(Notes(), GetText("TXT_FEWER_COUNTS") + '\n');
    Become(Counting(9));
    Advance(100'000);
    EXPECT_TRUE(Notes().ends_with(GetText("TXT_OTHER_COUNTS") + '\n')) << Notes();
}

// Where no unit tells numbers the dialog begins with those of the last site.
TEST_F(JustStarted, UnitsThatReportButAreNotShownAreTold)
{
    constexpr int kNotKnownHere = 0xFE;
    const struct {
        const char* what;
        PeerSystem machine;
        const char* numbers;
    } cases[] = {
        {"a gas heat pump never tells", System("31"), "ODU 2, IDU 6\n"},
        {"nor does anybody at a room", System("52-packets"), "ODU 2, IDU 8, HRU 2\n"},
        {"a product that is not known", Telling("53", kProduct, kNotKnownHere), "ODU 2, IDU 10\n"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Quit();
        ResetState();
        PeerSystem last = c.machine;
        for (const char* const number : {"UnitOfODU", "UnitOfIDU", "UnitOfHRU"})
            last.settings[number] = "1";
        StartAt(c.machine, last);
        Advance(100'000);
        EXPECT_TRUE(Notes().ends_with(c.numbers)) << Notes();
        Probe::Click(*Find<CAlarmBox>()->Child(CAlarmBox::kOk));
        Advance(120'000);
        EXPECT_FALSE(IsNoteShown());
    }
}

// Were he told to press OK in "Choose model", a room without power would leave the table.
TEST_F(JustStarted, FewerUnitsAreNoReasonToChooseAnew)
{
    StartAt(System("53"), "53");
    Advance(20'000);
    unit->Disturb({.kind = PeerFault::kSilence, .ms = 10'000});
    Advance(12'000);
    Become(Counting(9));
    Advance(80'000);
    ASSERT_TRUE(IsNoteShown());
    EXPECT_NE(Notes().find(GetText("TXT_FEWER_COUNTS")), std::string::npos);
}

// He has pressed OK on the model of the last site.
TEST_F(JustStarted, AMachineThatNamesItselfLaterIsAskedAbout)
{
    for (const int seconds : {5, 40}) {
        Quit();
        ResetState();
        StartAt(Telling("59", kProduct, 0), "53");
        Advance(seconds * 1000);
        Become(System("59"));
        Advance(40'000);
        EXPECT_EQ(asked, 2) << seconds;
        EXPECT_EQ(g_Proto.nModelType, Type::VantaJorin);
        EXPECT_TRUE(unit->m_commands.empty());
    }
}

TEST_F(JustStarted, ItIsAskedWhatItIsAlsoWhileItIsForced)
{
    for (const bool answersWithData : {false, true}) {
        Quit();
        ResetState();
        StartAt(Telling("59", kProduct, 0), "53");
        Advance(40'000);
        SendArea& area = g_Parser.CurrentController()->m_OduCtrl;
        area.slots[0] = {true, std::vector<std::uint8_t>(27)};
        std::ranges::copy(std::initializer_list<std::uint8_t>{2, 27, 0x70, 100}, area.slots[0].frame.begin());
        area.count = 1;
        g_OduControlPending = 1;
        Become(System("59"));
        unit->m_answersCommands = answersWithData;
        Advance(90'000);
        EXPECT_EQ(asked, 2) << answersWithData;
        EXPECT_EQ(g_Proto.nModelType, Type::VantaJorin);
        EXPECT_FALSE(g_OduControlPending);
    }
}

TEST_F(JustStarted, AMachineThatNeverNamesItselfIsLikeAnyOther)
{
    StartAt(Telling("53", kProduct, 0), "53");
    Advance(30'000);
    EXPECT_TRUE(g_FirstCycleDone && !Cells().empty() && !g_LinkDown);
    file = home / "Site.csv";
    Probe::Click(Button());
    Advance(300'000);
    EXPECT_TRUE(g_bRecording && asked == 1 && boxes.empty() && !IsNoteShown());
    EXPECT_GT(std::ranges::count(*ReadWholeFile(home / "Site_ODU1.csv"), '\n'), 140);
}
