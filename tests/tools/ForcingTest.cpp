// The control dialogs in their windows, with a controller that only holds what it is given.

#include "proto/Controller.h"
#include "proto/ForcedState.h"
#include "proto/ItemCollector.h"
#include "proto/ItemPlace.h"
#include "proto/LinkState.h"
#include "proto/UnitReports.h"
#include "tests/tools/ControlForms.h"
#include "tests/tools/ControlWindow.h"
#include "tests/tools/ToolTest.h"
#include "tools/odu/Forms.h"
#include "tools/odu/ServiceDialogs.h"

namespace
{
struct Holder : Controller {
    void Attach(CCommPort&, Decoder&, ControllerHub&) override {}
    bool HasValues() const override { return true; }
    void RequestPage(int) override {}
    void RequestControl() override {}
    void Restart() override {}
};
std::optional<Holder> s_controller;

Controller* Source()
{
    return MayCommand() ? &*s_controller : nullptr;
}

class ForcingWindow : public ToolWindow
{
protected:
    void SetUp() override
    {
        ToolWindow::SetUp();
        owner.CreateWindow(WindowKind::Main, nullptr, {0, 0, 100, 100});
        s_controller.emplace();
        g_System.UnitOfODU = 4;
    }
    void TearDown() override
    {
        window.reset();
        owner.DestroyWindow();
        ToolWindow::TearDown();
    }

    void Open(int type, std::string_view steps = {})
    {
        window.reset();
        boxes.clear();
        g_Proto.nModelType = type == kHruOf52 ? Type::Aeris5_HR : type;
        window.emplace(FormOfType(type), Source);
        window->Toggle(&owner);
        Do(steps);
    }
    void Do(std::string_view steps) { Work(*window, steps); }
    std::string Shown(std::string_view name) { return dynamic_cast<CZtEdit&>(ControlOf(*window, name)).GetText(); }
    bool Ticked(std::string_view name) { return dynamic_cast<CZtCheck&>(ControlOf(*window, name)).GetCheck(); }
    // Some bytes of a frame that waits to be sent.
    static std::string Sent(int slot, int first, int count)
    {
        const SendArea& area = s_controller->m_OduCtrl;
        if (!g_OduControlPending || slot >= area.count || !area.slots[slot].send)
            return "nothing";
        std::string text;
        for (int n = first; n < first + count; ++n)
            text += Format(n > first ? " %02X" : "%02X", area.slots[slot].frame.at(n));
        return text;
    }
    int RangeBoxes()
    {
        Application::Pump();
        return int(std::ranges::count_if(std::exchange(boxes, {}), [](const std::string& text) {
            return text.starts_with(GetText("TXT_ERROR_OVER_RANGE"));
        }));
    }

    Window owner;
    std::optional<CODUControl> window;
};
} // namespace

TEST_F(ForcingWindow, ExeSendsTheChosenUnitsAndMarksTheMasterOnly)
{
    Open(Type::Aeris5, "M|S3|PC|INV|SC EEV|0.1Hz|INV/INV1 S3=45.5|INV/INV2 S3=50.0");
    EXPECT_FALSE(g_OduControlPending || window->IsSending());
    Do("EXE");
    EXPECT_EQ(Sent(1, 0, 8), "02 1E 71 67 A1 2D 32 05");
    EXPECT_EQ(window->BandText(), "M, S3: INV, SC EEV");
    EXPECT_TRUE(g_OduForceMarks.aInverter[0] && g_OduForceMarks.aScEev[0] && !g_OduForceMarks.aFan[0]);

    Do("INV/INV1 S3=90|M");
    Advance(20000);
    EXPECT_EQ(Sent(1, 5, 1), "2D") << "not before the next EXE";
    s_controller->m_OduCtrl.next = 1;
    Do("EXE");
    EXPECT_EQ(Sent(0, 3, 3) + Sent(1, 0, 1), "67 A1 5Anothing");
    EXPECT_EQ(s_controller->m_OduCtrl.next, 1) << "the other units keep their turns";
    EXPECT_FALSE(g_OduForceMarks.aInverter[0]);

    Do("PC|EXE");
    EXPECT_FALSE(g_OduControlPending || window->IsSending());

    Do("M|Valve Control Group/PC|EXE"); // the boxes of the actuators stay checked, but without their PC
    EXPECT_TRUE(g_OduControlPending && !g_OduForceMarks.aInverter[0]);

    Open(Type::QTCShellII, "M|PC|INV 2|FAN 1|EXE"); // two devices of each kind
    EXPECT_EQ(g_OduForceMarks.aInverter, (std::array{0, 1, 0, 0}));
    EXPECT_EQ(g_OduForceMarks.aFan, (std::array{1, 0, 0, 0}));
}

TEST_F(ForcingWindow, BadValuesAreRefusedAndEndTheForcing)
{
    Open(Type::Aeris5, "M|PC|INV|EEV");
    for (const char* entry :
         {"INV/INV1 M=171", "INV/INV1 M=170.1", "INV/INV1 M=", "INV/INV1 M=-1", "INV/INV1 M=x", "INV/INV1 M=6O",
          "INV/INV1 M=45.25", "INV/INV1 M=4,5", "EEV/EEV2 M=1.5", "EEV/EEV2 M=1e3"}) {
        for (const bool steps : {false, true}) {
            SCOPED_TRACE(entry);
            Do("INV/INV1 M=60|EEV/EEV2 M=200|INV Auto Set|EXE");
            Do(entry);
            if (steps) { // they go on from what was sent, and leave the field to him
                Advance(30'000);
                EXPECT_EQ(Sent(0, 5, 1), "40");
                EXPECT_EQ(RangeBoxes(), 0);
                EXPECT_EQ(Shown(std::string_view(entry).substr(0, 10)), std::string_view(entry).substr(11));
            }
            const SendArea before = s_controller->m_OduCtrl;
            Do("EXE");
            Advance(46000);
            const std::string range = entry[0] == 'I' ? "INV1 M: 0 ... 170" : "EEV2 M: 0 ... 2500";
            EXPECT_TRUE(boxes.at(0).ends_with(range + "\n" + GetText("TXT_FORCE_STOPPED"))) << boxes[0];
            EXPECT_EQ(RangeBoxes(), 1);
            Do("EXE");
            EXPECT_TRUE(boxes.at(0).ends_with(range)) << "nothing was forced any more";
            EXPECT_EQ(RangeBoxes(), 1);
            EXPECT_FALSE(g_OduControlPending || window->IsSending() || Ticked("INV Auto Set"));
            EXPECT_EQ(s_controller->m_OduCtrl.slots[0].frame, before.slots[0].frame);
        }
    }
}

// The window was opened before they came, and nobody may take an empty field for 0.
TEST_F(ForcingWindow, FieldsWaitForTheFirstReportOfTheirUnit)
{
    const auto report = [this](int unit, int hertz, int opening) {
        g_OduStatus[unit] = {.nInverter = {hertz}, .nMainEev = opening};
        NoteReport(OduId(unit));
        Advance(200);
    };
    const auto refused = [this](const char* units) {
        const std::string forced = Sent(0, 3, 8);
        Do("EXE");
        EXPECT_EQ(Sent(0, 3, 8), forced) << "that goes on";
        EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_FORCE_NOT_REPORTED") + "\n" + units});
    };
    g_System.UnitOfODU = 2;
    ForgetReports();
    Open(Type::Aeris5, "M|S1|PC|INV");
    const int spin = CODUControl::kFirstButton + window->State().Find("INV/INV1 M");
    Probe::Click(*window->Child(spin), {8, 3});
    EXPECT_EQ(Shown("INV/INV1 M") + Shown("EEV/EEV1 S1"), "");
    refused("M, S1");
    Probe::KeepPicture(*window, "force-not-reported");
    Do("INV/INV1 M=45"); // what he has typed stays
    refused("M, S1");

    Probe::Click(ControlOf(*window, "INV/INV2 M"), {5, 5}); // and where he is about to type, that takes its place
    report(0, 56, 300);
    Probe::Type(ControlOf(*window, "INV/INV2 M"), "7");
    EXPECT_EQ(Shown("INV/INV1 M") + " " + Shown("INV/INV2 M") + " " + Shown("EEV/EEV1 M"), "45 7 300");
    refused("S1");
    Do("S1|EXE");
    EXPECT_EQ(Sent(0, 3, 8), "64 A0 2D 07 00 00 01 2C");
    Do("S1");
    refused("S1");

    Do("S2"); // more than were entered: it may run all the same
    report(2, 50, 200);
    refused("S1, S2");
    Do("S2");

    report(1, 60, 400);
    report(0, 70, 500);
    EXPECT_EQ(Shown("INV/INV1 S1") + " " + Shown("EEV/EEV1 M"), "60 500") << "it shows the present state";
    Do("EEV"); // he may go for lunch before he presses EXE
    report(0, 70, 520);
    EXPECT_EQ(Shown("INV/INV1 M") + " " + Shown("EEV/EEV1 M"), "45 520");
    Do("EXE");
    report(0, 70, 530);
    g_bDisplayRunning = 0;
    Advance(200);
    EXPECT_EQ(Shown("EEV/EEV1 M"), "520") << "it is forced";
    g_bDisplayRunning = 1;
    Do("EEV|EXE");
    EXPECT_EQ(Sent(1, 3, 8), "65 A0 3C 00 00 00 01 90");
    report(0, 70, 540);
    EXPECT_EQ(Shown("EEV/EEV1 M"), "540");
    EXPECT_EQ(Sent(0, 3, 8), "64 A0 2D 07 00 00 02 08") << "what was sent stays";

    g_bDisplayRunning = 0; // nobody knows what the unit does until the end of the pause
    Advance(200);
    EXPECT_EQ(Shown("INV/INV1 M") + " " + Shown("EEV/EEV1 M"), "45 ");
    Do("S1|INV/INV1 M=46|EXE"); // that needs no other field
    EXPECT_EQ(Sent(0, 3, 3), "64 A0 2E");
    Do("S1|INV/INV1 M=45|EEV|EXE|EEV");
    EXPECT_EQ(Sent(0, 3, 3), "64 A0 2D") << "what needs no other field goes out";
    EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_FORCE_PAUSED") + "\nM, S1"});
    BeginGap(); // as the view does in a pause, and while a unit is read out
    g_bDisplayRunning = 1;
    Advance(200);
    EXPECT_EQ(Shown("EEV/EEV1 M"), "");
    report(1, 60, 400);
    report(0, 70, 560);
    EXPECT_EQ(Shown("EEV/EEV1 M") + " " + Shown("EEV/EEV1 S1"), "560 400");
    Do("S1|EXE");         // also while the master is forced
    NoteAbsent(OduId(1)); // its breaker has tripped
    Advance(200);
    EXPECT_EQ(Shown("EEV/EEV1 M") + " " + Shown("EEV/EEV1 S1"), "560 ");
    Do("S1");
    refused("S1");

    Do("PC|EXE");
    g_LinkDown = 1; // and another machine comes to the cable
    ForgetReports();
    Advance(200);
    g_LinkDown = 0;
    Do("PC|EEV");
    refused("M, S1");
    report(0, 33, 600);
    EXPECT_EQ(Shown("INV/INV1 M") + " " + Shown("EEV/EEV1 M") + " " + Shown("EEV/EEV1 S1"), "45 600 ");

    g_bDisplayRunning = 0;
    Do("EXE");
    EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_FORCE_PAUSED") + "\nS1"});
    g_bDisplayRunning = 1;

    g_bPlayback = 1; // a recording is no report
    for (const int linkDown : {0, 1, 1, 1}) {
        g_LinkDown = linkDown;
        Advance(200);
        EXPECT_EQ(Shown("INV/INV1 M") + " " + Shown("EEV/EEV1 M"), "45 ") << linkDown;
    }
    g_LinkDown = g_bPlayback = 0;

    window->Toggle(&owner); // closed, and opened again with its boxes still ticked
    report(0, 0, 0);
    window->Toggle(&owner);
    EXPECT_EQ(Shown("INV/INV1 M") + " " + Shown("EEV/EEV1 M"), "0 0");
    report(0, 70, 570);
    EXPECT_EQ(Shown("INV/INV1 M") + " " + Shown("EEV/EEV1 M"), "70 570");
}

// He takes one actuator over and types one value: a 0 in the other fields would stop what runs.
TEST_F(ForcingWindow, WhatNoUnitReportsIsEnteredBeforeItIsForced)
{
    const struct {
        int type;
        const char *steps, *missing, *rest;
    } cases[] = {
        {Type::Jorin, "PC|FAN|FAN/FAN M=700", "FAN S1: 0 ... 2500", "FAN/FAN S1=700"}, // there are two
        {Type::AerisIV_Plus, "M|PC|INV", "INV1 M, INV2 M: 0 ... 165", "INV/INV1 M=60|INV/INV2 M=0"},
        {Type::SingleTemp, "PC|FAN|FAN/FAN2 RPM=700", "FAN1 RPM: 0 ... 2500\nSC EEV/ FAN Step: 0 ... 255",
         "FAN/FAN1 RPM=700|SC EEV/SC EEV/ FAN Step=0"},
        {Type::SingleTemp, "PC|EEV|EEV/Main EEV=100", "EEV1, EEV2: 0 ... 511", "EEV1=100|EEV2=100"}, // there are two
        {Type::GHP_III, "M|PC|Fan M", "FAN M: 0 ... 2500", "Fan/FAN M=700"},
        {Type::AerisIII, "PC|INV|INV Auto Set", "manual comp hz: 0 ... 150", "INV/manual comp hz=40"}, // the step too
    };
    g_System.UnitOfODU = g_System.UnitOfIDU = 2;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.missing);
        Open(c.type, c.steps);
        Do("EXE");
        Advance(30'000);
        EXPECT_FALSE(g_OduControlPending);
        ASSERT_FALSE(boxes.empty());
        EXPECT_EQ(boxes[0], GetText("TXT_ERROR_OVER_RANGE") + "\n" + c.missing);
        Do(c.rest);
        Do("EXE|EXE"); // the first may ask
        EXPECT_TRUE(g_OduControlPending);
    }
}

TEST_F(ForcingWindow, AFieldShowsWhatGoesOut)
{
    const struct {
        int type;
        const char *steps, *field, *shown;
    } cases[] = {
        {Type::Aeris5, "M|PC|INV|INV/INV1 M=45.5|EXE", "INV/INV1 M", "45"},
        {Type::Aeris5, "M|PC|INV|0.1Hz|INV/INV1 M=45.5|EXE", "INV/INV1 M", "45.5"},
        {Type::AerisIV, "M|PC|INV|INV/INV1 M=45.5|INV/INV2 M=0|EXE", "INV/INV1 M", "45.5"},
        {Type::AerisS, "M|PC|EEV|EEV/EEV1 M=500|EEV/EEV2 M=0|EXE", "EEV/EEV1 M", "496"},
        {Type::AerisIII, "PC|INV|INV/manual comp hz=45.5|INV Auto Set|EXE", "INV/manual comp hz", "45"},
    };
    for (const auto& c : cases) {
        Open(c.type, c.steps);
        EXPECT_EQ(Shown(c.field), c.shown) << c.type;
        EXPECT_TRUE(g_OduControlPending);
    }
    // He has typed it into a field, and taken its group out again.
    Open(Type::AerisIV, "M|PC|FAN|FAN/FAN M=9999|FAN|INV|INV/INV1 M=60|INV/INV2 M=0|EXE");
    EXPECT_EQ(Sent(0, 5, 3), "3C 00 00");
}

TEST_F(ForcingWindow, RampsOfEveryDialog)
{
    struct Case {
        int type;
        const char* steps;
        int seconds; // of one step
        int slot, first;
        const char* before;
        const char* afterOne;
        const char* atLast;
    };
    // clang-format off
    const Case cases[] = {
        {Type::Aeris5, "M|PC|INV|INV/INV1 M=45.5|INV/INV2 M=49|INV Auto Set/Max HZ:=50|INV Auto Set|EXE", 15, 0, 5, "2D 31", "2F 32", "32 32"},
        {Type::Aeris5, "M|PC|INV|INV/INV1 M=165|INV Auto Set/Max HZ:=300|INV Auto Set/Timer:=20|INV Auto Set|EXE", 20, 0, 5, "A5", "A7", "AA"},
        {Type::Davedu, "M|S1|PC|INV|INV/INV1 M=0|INV/INV1 S1=30|INV Auto Set/Max HZ:=34|INV Auto Set|EXE", 15, 1, 5, "1E 00", "20 00", "22 00"},
        {Type::VantaJorin, "M|PC|FAN|FAN/FAN1 M=880|FAN/FAN2 M=870|FAN Auto Set|EXE", 5, 0, 7, "58 57", "59 58", "5A 5A"},
        {Type::NeritIV_A, "M|PC|INV|INV/INV1 M=166|INV Auto Set|EXE", 15, 0, 5, "A6", "A8", "AA"},
        {Type::QTCShellII, "M|PC|FAN 2|FAN 2/FAN2 M=1470|FAN Auto Set|EXE", 5, 0, 7, "00 00 00 00 00 00 00 00 93", "00 00 00 00 00 00 00 00 94", "00 00 00 00 00 00 00 00 96"},
        {Type::AerisM, "M|PC|INV|INV/INV1 M=156|INV Auto Set|EXE", 10, 0, 5, "9C", "9E", "A0"},
        {Type::AerisS, "M|PC|FAN|FAN/FAN M=0|FAN/FAN2 M=1980|FAN Auto Set|EXE", 5, 0, 11, "C6", "C7", "C8"},
        {Type::NeritIV, "M|PC|INV|INV/INV1 M=117|INV Auto Set|EXE", 15, 0, 5, "75", "77", "78"},
        {Type::NeritIV, "M|PC|INV|INV/INV1 M=0|INV Auto Set|EXE", 15, 0, 5, "00 00", "02 00", "0A 00"}, // it has one compressor
        {Type::GHP_III, "M|PC|Engine M|Engine/ENGINE M=2385|(15s) Increment|EXE", 15, 0, 35, "51 09", "5B 09", "60 09"},
        {Type::GHP_II, "M|PC|Engine|Engine/ENGINE M=1985|Engine Timer (15s)Increment|EXE", 15, 0, 11, "07 C1", "07 CB", "07 D0"},
        {Type::AerisIII, "PC|INV|INV/manual comp hz=117|INV Auto Set|EXE", 15, 0, 6, "75", "77", "78"},
        {Type::CondensingUnit, "PC|INV|INV/INV HZ=97|INV Auto Set|EXE", 15, 0, 2, "61", "63", "64"},
        {Type::CondensingUnit, "PC|FAN|FAN/FAN1 RPM=880|FAN/FAN2 RPM=870|SC EEV/SC EEV/ FAN Step=0|FAN Auto Set|EXE", 5, 1, 6, "58 57", "59 58", "5A 5A"},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(Format("%d %s", c.type, c.steps));
        Open(c.type, c.steps);
        const auto sent = [&] { return Sent(c.slot, c.first, int(std::string_view(c.before).size() + 1) / 3); };
        Advance(1000 * c.seconds - 1);
        EXPECT_EQ(sent(), c.before);
        Advance(1);
        EXPECT_EQ(sent(), c.afterOne);
        Advance(4000 * c.seconds);
        EXPECT_EQ(sent(), c.atLast);
        EXPECT_TRUE(boxes.empty());
    }
}

TEST_F(ForcingWindow, AStepSendsNothingThatExeHasNotSent)
{
    Open(Type::Aeris5, "M|S1|PC|INV|INV/INV1 M=60|INV Auto Set/Timer:=12|INV Auto Set");
    EXPECT_EQ(RangeBoxes(), 1);
    EXPECT_EQ(Shown("INV Auto Set/Timer:"), "15");
    Advance(30000);
    EXPECT_EQ(Sent(0, 0, 1) + Shown("INV/INV1 M"), "nothing60");

    Do("EXE|EEV|EEV/EEV1 M=12|0.1Hz"); // on the way to 1200
    Advance(15000);
    EXPECT_EQ(Sent(0, 1, 10), "1B 70 64 A0 3E 00 00 00 00 00");
    EXPECT_EQ(Shown("INV/INV1 M") + " " + Shown("EEV/EEV1 M"), "62 12");

    g_OduStatus[0].nInverter[0] = 33;
    Do("M|EXE|M|INV Auto Set"); // the master is not among the units sent
    Advance(30000);
    EXPECT_EQ(Sent(0, 3, 1) + Sent(1, 3, 1) + Shown("INV/INV1 M"), "65nothing33") << "it shows what the unit does";

    Do("INV Auto Set|INV Auto Set/Max HZ:=|INV Auto Set");
    EXPECT_EQ(RangeBoxes(), 1);
    EXPECT_FALSE(Ticked("INV Auto Set"));
}

// An hour later he takes the compressor over as it runs.
TEST_F(ForcingWindow, WhatHeHasGivenBackFollowsItsUnit)
{
    const auto report = [this](int hertz) {
        g_OduStatus[0] = {.nInverter = {hertz}};
        NoteReport(OduId(0));
        Advance(200);
    };
    for (const char* begin : {"M|PC|INV|INV Auto Set|EXE", "M|PC|INV|INV/INV1 M=45|INV Auto Set|EXE"}) {
        report(45);
        Open(Type::Aeris5, begin);
        Advance(30'000);
        report(48);
        EXPECT_EQ(Shown("INV/INV1 M"), "49") << "it is forced";
        Do("INV|EXE");
        report(30);
        Do("INV|EXE");
        EXPECT_EQ(Sent(0, 5, 1), "1E") << begin;
    }

    Open(Type::Aeris5, "M|PC|INV|INV/INV1 M=90|EXE");
    Do("INV|EXE");
    report(30);
    Do("INV|EXE");
    EXPECT_EQ(Sent(0, 5, 1), "1E") << "nor is it his value of this morning";

    Open(Type::AerisIII, "PC|INV|INV/manual comp hz=40|INV Auto Set"); // which reports none
    Advance(30'000);
    Do("INV Auto Set|EXE");
    EXPECT_EQ(Sent(0, 6, 1), "2C") << "it is forced";
    Do("INV|EXE");
    Advance(200);
    Do("INV|EXE");
    EXPECT_EQ(RangeBoxes(), 1);
    EXPECT_EQ(Sent(0, 2, 1), "80") << "PC alone";
}

// A colleague changes the belt of the engine.
TEST_F(ForcingWindow, WhatHasNoValueYetHoldsBackOnlyItself)
{
    Open(Type::GHP_III, "M|PC|Engine M|Engine/ENGINE M=0|EXE");
    for (const char* entry : {"Fan M", "Fan/FAN M=2501"}) {
        Do(entry);
        Do("EXE");
        Application::Pump();
        EXPECT_TRUE(boxes.back().ends_with(GetText("TXT_FORCE_REST_SENT"))) << entry;
        EXPECT_EQ(Sent(0, 9, 1) + Sent(0, 35, 2), "0100 00") << entry;
    }
    Do("Fan/FAN M=600|EXE");
    EXPECT_EQ(Sent(0, 9, 1) + Sent(0, 35, 3), "0300 00 3C");
    Do("Fan/FAN M=6OO|EXE");
    EXPECT_EQ(Sent(0, 9, 1), "nothing") << "it was being forced";
}

TEST_F(ForcingWindow, AStepStartsNothingBesideWhatRuns)
{
    Open(Type::Aeris5, "M|PC|INV|INV/INV1 M=60|INV/INV2 M=0|INV Auto Set|EXE");
    Advance(30'000);
    EXPECT_EQ(Sent(0, 5, 2), "40 00");

    // Somebody works on the master, and he wants the other unit to climb.
    Open(Type::Aeris5, "M|S1|PC|INV|INV/INV1 M=0|INV/INV2 M=0|INV/INV1 S1=60|INV/INV2 S1=0|INV Auto Set|EXE");
    Advance(30'000);
    EXPECT_EQ(Sent(0, 5, 2), "00 00");
    EXPECT_FALSE(Ticked("INV Auto Set")) << "an hour later he starts the master himself";
}

TEST_F(ForcingWindow, WhatHeOrdersBehindAStepThatHasArrivedHolds)
{
    Open(Type::Aeris5, "M|PC|INV|INV/INV1 M=47|INV/INV2 M=48|INV Auto Set/Max HZ:=50|INV Auto Set|EXE");
    Advance(16'000);
    EXPECT_TRUE(Ticked("INV Auto Set")) << "one of them is still on its way";
    Advance(15'000);
    EXPECT_EQ(Sent(0, 5, 2), "32 32");
    Do("INV/INV1 M=80|INV/INV2 M=30|EXE");
    Advance(31'000);
    EXPECT_EQ(Sent(0, 5, 2), "50 1E");
}

// He enters 0 and forgets the step, or is still reading the question about the hot gas.
TEST_F(ForcingWindow, AStepStartsNothingThatHeHasStopped)
{
    const struct {
        int type;
        const char *climbs, *stop;
        int first, count;
    } cases[] = {
        {Type::Aeris5, "M|PC|INV|INV/INV1 M=40|INV/INV2 M=0|INV Auto Set|EXE", "INV/INV1 M=0", 5, 2},
        {Type::GHP_II, "M|PC|Engine|Engine/ENGINE M=1500|Engine Timer (15s)Increment|EXE", "Engine/ENGINE M=0", 11, 2},
        {Type::Aeris5, "M|S1|PC|INV|INV/INV1 M=40|INV/INV2 M=0|INV/INV1 S1=40|INV/INV2 S1=0|INV Auto Set|EXE",
         "INV/INV1 M=0", 5, 2}, // the slave runs on
        {Type::AerisIII, "PC|INV|INV/manual comp hz=40|INV Auto Set", "INV/manual comp hz=0|Hotgas", 6, 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.climbs);
        const std::string stopped = c.count == 2 ? "00 00" : "00";
        Open(c.type, c.climbs);
        Advance(20'000);
        EXPECT_NE(Sent(0, c.first, c.count), stopped);
        Do(c.stop);
        Do("EXE");
        Advance(40'000);
        EXPECT_EQ(Sent(0, c.first, c.count), stopped);
    }
    EXPECT_FALSE(Ticked("INV Auto Set"));
    Do("INV Auto Set"); // from standstill, as he wants it
    Advance(15'000);
    EXPECT_EQ(Sent(0, 6, 1), "02");
}

// He forgets a box, or does not know that one frame has the boxes of all units.
TEST_F(ForcingWindow, AGroupWithoutATickIsNotSwitchedOffAtOnce)
{
    const struct {
        int type;
        const char *forced, *steps, *off, *more;
    } cases[] = {
        {Type::Jorin, "PC|INV|INV/manual comp hz=50|EXE", "Const|Const/COMP_STD2 M",
         "COMP_STD1 M, COMP_STD1 S1, COMP_STD2 S1", "Const/COMP_STD1 S1"},
        {Type::AerisIV, "M|PC|EXE", "Relay/PC|4way|4way/4way M", "4way S1", "4way/4way S1"},
        {Type::NeritIV, "M|PC|EXE", "Relay/PC|Heater|Heater/Heater2 S1", "Heater1 M, Heater1 S1, Heater2 M",
         "Heater/Heater1 M"},
        {Type::Aeris5, "M|PC|EXE", "Valve Control Group/PC|4way|HEX|HEX/Upper M", "4way M, 4way2 M, Lower M",
         "4way/4way2 M"},
        {Type::QTCShellII, "M|PC|EXE", "Valve Control Group/PC|4way A|4way A/4way M|4way B", "4way B M",
         "4way B/4way M"},
        {Type::GHP_III, "M|PC|EXE", "Valve/PC|HotWater Pump M|HotWater Pump/On M|4Way M", "4Way M", "4Way/On M"},
        {kHruOf52, "HRU1|pc|liquid V/V|liquid V/V/Liquid V/V|EXE", "pipe2 ctrl", "pipe2 ctrl", "pipe2 ctrl/low"},
        {Type::Aeris5_HR, "M|PC|EXE", "Valve Control Group/PC|HRU LiquidV/V", "HRU LiquidV/V", ""}, // its box is locked
    };
    g_System.UnitOfODU = 2;
    g_System.UnitOfHRU = 1;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.off);
        const SendArea& area = c.type == kHruOf52 ? s_controller->m_HruCtrl : s_controller->m_OduCtrl;
        for (const bool ticks : {true, false}) {
            ForgetForced();
            Open(c.type, c.forced);
            const ControlFrame before = area.slots.at(0).frame;
            Do(c.steps);
            Do("EXE");
            EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_FORCE_SWITCHES_OFF") + "\n" + c.off});
            EXPECT_TRUE(window->IsSending() && area.slots[0].frame == before);
            Do(ticks ? c.more : "");
            Do("EXE|EXE");
            EXPECT_TRUE(boxes.empty());
            EXPECT_NE(area.slots[area.count - 1].frame, before);
        }
    }
}

TEST_F(ForcingWindow, OnlyWhatMayRunIsNamedBeforeItIsSwitchedOff)
{
    const struct {
        int type;
        const char *steps, *label;
        std::vector<const char*> states; // of M, S1
        const char* off;
    } cases[] = {
        {Type::Aeris5, "M|Valve Control Group/PC|4way|4way/4way M|EXE", "TXT_4WAY", {"1"}, ""}, // it has no second one
        {Type::Aeris5, "M|Valve Control Group/PC|HEX|HEX/Upper M|EXE", "TXT_HEX_LOW", {"0"}, ""},
        {Type::Aeris5, "M|Valve Control Group/PC|HEX|HEX/Upper M|EXE", "TXT_HEX_LOW", {"1"}, "Lower M"},
        {Type::Aeris5, "M|Valve Control Group/PC|HEX|HEX/Upper M|EXE", "TXT_HEX_LOW", {"-"}, "Lower M"},
        {Type::QTCVanta, "M|Relay/PC|4way|4way/4way M|EXE", "TXT_4WAY", {"0", "0"}, ""},
        {Type::QTCVanta, "M|Relay/PC|4way|4way/4way M|EXE", "TXT_4WAY", {"0", "1"}, "4way S1"},
    };
    g_System.UnitOfODU = 2;
    const auto show = [](int code, int kind, const char* text) {
        ITEM_MSG item;
        g_ItemQueue.Post({1, int(Section::OnOff), 1, code, kind}, text);
        g_ItemQueue.Pop(item);
        g_ItemStore.Store(item);
    };
    for (const auto& c : cases) {
        g_ItemStore.ClearAll();
        show(101, kTextKey, "TXT_ACCUM");
        show(102, kOnOff, "1");
        show(201, kTextKey, c.label);
        for (int unit = 0; unit < int(c.states.size()); ++unit)
            show(202 + unit, kOnOff, c.states[std::size_t(unit)]);
        Open(c.type, c.steps);
        EXPECT_EQ(std::exchange(boxes, {}), std::vector(*c.off != 0, GetText("TXT_FORCE_SWITCHES_OFF") + "\n" + c.off));
    }
    g_ItemStore.ClearAll();
}

// Between the question and the next EXE the unit goes on by itself, and the cable may be moved.
TEST_F(ForcingWindow, OnlyWhatWasNamedIsSwitchedOff)
{
    const auto show = [](int code, int kind, const char* text) {
        ITEM_MSG item;
        g_ItemQueue.Post({1, int(Section::OnOff), 1, code, kind}, text);
        g_ItemQueue.Pop(item);
        g_ItemStore.Store(item);
    };
    const auto named = [](const char* what) { return std::vector{GetText("TXT_FORCE_SWITCHES_OFF") + "\n" + what}; };
    g_System.UnitOfODU = 1;
    g_ItemStore.ClearAll();
    show(101, kTextKey, "TXT_HEX_HIGH");
    show(102, kOnOff, "1");
    show(201, kTextKey, "TXT_HEX_LOW");
    show(202, kOnOff, "0");
    Open(Type::Aeris5, "M|Valve Control Group/PC|HEX|EXE");
    EXPECT_EQ(std::exchange(boxes, {}), named("Upper M"));
    show(202, kOnOff, "1");
    Do("EXE");
    EXPECT_EQ(std::exchange(boxes, {}), named("Lower M, Upper M"));
    EXPECT_FALSE(g_OduControlPending);
    Do("EXE");
    EXPECT_TRUE(g_OduControlPending && boxes.empty());

    Do("HEX|Valve Control Group/PC|EXE"); // given back
    EXPECT_FALSE(g_OduControlPending);
    Advance(1000);
    NoteLostLink(); // the window stays open
    Advance(1000);
    Do("Valve Control Group/PC|HEX|EXE");
    EXPECT_EQ(std::exchange(boxes, {}), named("Lower M, Upper M"));
    EXPECT_FALSE(g_OduControlPending);
    g_ItemStore.ClearAll();
}

TEST_F(ForcingWindow, TheQuestionAboutBoxesHoldsUpNoStop)
{
    Open(Type::AerisIII, "PC|INV|INV/manual comp hz=50|EXE");
    Do("INV/manual comp hz=0|Hotgas|Hotgas/Hot Gas M|EXE");
    EXPECT_EQ(boxes.size(), 1u);
    EXPECT_EQ(Sent(0, 2, 7), "C0 06 00 00 00 00 00") << "the hot gas waits";
    Do("EXE");
    EXPECT_EQ(Sent(0, 2, 7), "C4 06 00 00 00 00 01");

    Open(Type::Aeris5, "M|PC|INV|EXE|PC|Valve Control Group/PC|4way|EXE"); // the compressor is given back
    EXPECT_EQ(boxes.size(), 1u);
    EXPECT_FALSE(g_OduControlPending);
    Do("EXE");
    EXPECT_TRUE(g_OduControlPending);
}

// He has entered one, or the numbers of the last site stand there.
TEST_F(ForcingWindow, OnceHeIsAskedWhetherThereAreMoreUnitsThanWereEntered)
{
    const char* const fan = "PC|FAN|FAN/FAN M=700|INV|INV/manual comp hz=50|EXE";
    const std::vector question = {GetText("TXT_FORCE_MORE_UNITS") + " 1"};
    g_System.UnitOfODU = 1;
    for (const char* order : {fan, "EXE", "Hotgas|Hotgas/Hot Gas M|EXE"}) {
        order == fan ? Open(Type::AerisIII, fan) : Do(order);
        EXPECT_EQ(std::exchange(boxes, {}), order == fan ? question : std::vector<std::string>());
        EXPECT_EQ(Sent(0, 5, 1) + " " + Sent(0, 9, 3), order == fan ? "nothing nothing" : "46 00 00 00");
    }
    Open(Type::AerisIII, fan);
    EXPECT_TRUE(g_OduControlPending && boxes.empty()) << "he has answered";
    Advance(1000);
    NoteLostLink(); // the next system may have two
    Advance(1000);
    Open(Type::AerisIII, fan);
    EXPECT_EQ(std::exchange(boxes, {}), question);
    Do("EXE");

    // A 0 would shut the valves of rooms that nobody has entered.
    Advance(1000);
    NoteLostLink();
    Advance(1000);
    g_System.UnitOfIDU = 1;
    Open(Type::SinglePressure, "PC|EEV|EEV/Main EEV=100|EEV1=300|EXE");
    EXPECT_EQ(std::exchange(boxes, {}), question);
    EXPECT_FALSE(g_OduControlPending);
    Do("EXE");
    EXPECT_TRUE(g_OduControlPending && boxes.empty());
    Open(Type::Monobloc, "PC|EEV|EEV/Main EEV=100|EEV1=300|EXE");
    EXPECT_TRUE(g_OduControlPending && boxes.empty());

    Open(Type::Pixo, "PC|FAN|FAN/FAN M=700|EXE"); // there is never another one
    EXPECT_TRUE(g_OduControlPending && boxes.empty());

    const char* const relay = "M|Relay/PC|4way|4way/4way M|EXE";
    Open(Type::AerisIV, relay);
    EXPECT_TRUE(g_OduControlPending && boxes.empty()) << "this unit tells its number";
    for (int report = 0; report < 2; ++report) { // its breaker was off at the start
        CountHearing();
        NoteReport(OduId(1));
        Advance(1000);
    }
    Open(Type::AerisIII, fan);
    EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_FORCE_SWITCHES_OFF") + "\nFAN S1"});
    Open(Type::AerisIV, relay);
    EXPECT_EQ(boxes, std::vector{GetText("TXT_FORCE_SWITCHES_OFF") + "\n4way S1"});
    Open(Type::Aeris5, "S1|PC|INV|EXE"); // it is no question of boxes what its compressor does
    EXPECT_EQ(boxes, std::vector{GetText("TXT_FORCE_NOT_REPORTED") + "\nS1"});
}

// One frame has the relays of all units, so to leave one out is no answer.
TEST_F(ForcingWindow, AnotherOrderIsAskedAboutAgain)
{
    g_System.UnitOfODU = 2;
    Open(Type::AerisIV, "M|S1|Relay/PC|4way|4way/4way M");
    for (const char* order : {"EXE", "S1|EXE"}) {
        Do(order);
        EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_FORCE_SWITCHES_OFF") + "\n4way S1"});
        EXPECT_FALSE(g_OduControlPending);
    }
    Do("EXE");
    EXPECT_TRUE(g_OduControlPending && boxes.empty());
}

// Of yesterday, or of another machine.
TEST_F(ForcingWindow, WhatWasTickedBeforeDoesNotGoOutWithTheNextOrder)
{
    for (const char* before : {"M|PC|Oil Return|EXE", "M|PC|Engine|Engine/ENGINE M=1500|EXE"}) {
        Open(Type::GHP_II, before);
        EXPECT_TRUE(g_OduControlPending) << before;
        Probe::Click(*window->Child(CODUControl::kClose));
        Application::Pump();
        window->Show();
        Do("M|PC|Fan|EXE");
        EXPECT_EQ(window->BandText(), "M: Fan") << before;
    }
}

// No frame would carry its tick, and the band says that others are forced.
TEST_F(ForcingWindow, ABoxWaitsForItsUnit)
{
    constexpr struct {
        int type;
        const char *steps, *relay;
    } kCases[] = {{Type::GHP_III, "M|Valve/PC", "GasV/V S1"},
                  {Type::GHP_II, "M|Relay/PC|Relay/Engine", "Engine/Gas Valve S1"},
                  {Type::Aeris5, "M|Valve Control Group/PC|4way", "4way/4way S1"}};
    for (const auto& [type, steps, relay] : kCases) {
        Open(type, steps);
        EXPECT_FALSE(ControlOf(*window, relay).IsEnabled()) << relay;
        Do("S1");
        EXPECT_TRUE(ControlOf(*window, relay).IsEnabled()) << relay;
        window->Toggle(&owner);
        window->Toggle(&owner);
        EXPECT_FALSE(ControlOf(*window, "PC").IsEnabled()) << relay; // after lunch nothing is chosen
    }
}

// It is S1 of a machine that is one unit.
TEST_F(ForcingWindow, TheSecondCircuitOfAPackageIsNamedBeforeItIsReversed)
{
    g_System.UnitOfODU = 1;
    NoteAbsent(OduId(1));
    Open(Type::Vizudi, "M|S1|Valve Control Group/PC|4way|4way/4way M|EXE");
    EXPECT_EQ(boxes, std::vector{GetText("TXT_FORCE_SWITCHES_OFF") + "\n4way S1"});
    EXPECT_FALSE(g_OduControlPending);
    Do("4way/4way S1|EXE");
    EXPECT_EQ(Sent(1, 23, 1) + " " + window->BandText(), "01 M, S1: 4way");
}

// He is asked once about what he takes over, and never about what he stops himself.
TEST_F(ForcingWindow, AnUntickedCompressorStopsAtOnce)
{
    g_System.UnitOfODU = 2;
    Open(Type::Jorin, "PC|Const|EXE");
    EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_FORCE_SWITCHES_OFF") +
                                                    "\nCOMP_STD1 M, COMP_STD1 S1, COMP_STD2 M, COMP_STD2 S1"});
    Do("Const/COMP_STD1 M|EXE");
    EXPECT_EQ(Sent(0, 7, 1), "01");
    Do("Const/COMP_STD1 M|EXE");
    EXPECT_EQ(Sent(0, 7, 1), "00");
    EXPECT_TRUE(boxes.empty());
    Do("Const|EXE|Const|EXE"); // given back, and taken over anew
    EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_FORCE_SWITCHES_OFF") + "\nCOMP_STD1 M"});
    Do("EXE|Const|EXE|Const|EXE");
    EXPECT_TRUE(boxes.empty()) << "he has read it";
}

TEST_F(ForcingWindow, AStepThatNeedsNoExeIsAnnounced)
{
    Open(Type::AerisIII, "PC|INV|INV/manual comp hz=0|INV Auto Set");
    EXPECT_EQ(window->BandText(), GetText("TXT_FORCE_BY_STEP"));
    Probe::KeepPicture(*window, "force-announced");
    Probe::PressKey(*window, Key::Escape);
    Advance(30000);
    EXPECT_FALSE(g_OduControlPending);
    Open(Type::AerisIII, "PC|INV|INV/manual comp hz=0|INV Auto Set");
    Do("INV Auto Set");
    EXPECT_EQ(window->BandText(), GetText("TXT_FORCE_HOW"));
    Advance(30000);
    EXPECT_FALSE(g_OduControlPending);
    Do("INV Auto Set");
    Advance(15000);
    EXPECT_EQ(Sent(0, 6, 1) + " " + window->BandText(), "02 INV");

    Advance(14000);
    Do("INV/manual comp hz=10"); // on the way to 100, a second before the next step
    Advance(2000);
    EXPECT_EQ(Sent(0, 6, 1), "04");
    Do("INV/manual comp hz=100|EXE");
    Advance(15000);
    EXPECT_EQ(Sent(0, 6, 1), "66");
}

TEST_F(ForcingWindow, NorDoesSuchAStepSendWhatWasEnteredLater)
{
    const struct {
        int type;
        const char *ramp, *later;
        int first;
        const char *stepped, *withExe;
    } cases[] = {
        {Type::NeritS, "PC|INV|INV/manual comp hz=75", "EEV|EEV/Main EEV M=0", 2, "C0 06 00 00 4F", "C2 06 00 00 4F"},
        {Type::NeritS, "PC|INV|EEV|EEV/Main EEV M=800|INV/manual comp hz=75", "EEV/Main EEV M=12", 4, "64 00 4F",
         "01 00 4F"},
        {Type::Residence, "PC|INV|INV/INV HZ=75", "Sub EEV|Sub EEV/Sub EEV=0", 2, "4F 08", "4F 09"},
    };
    g_System.UnitOfODU = 1;
    for (const auto& c : cases) {
        SCOPED_TRACE(Format("%d %s", c.type, c.later));
        const auto sent = [&] { return Sent(0, c.first, int(std::string_view(c.stepped).size() + 1) / 3); };
        Open(c.type, Format("%s|INV Auto Set", c.ramp));
        Advance(16000);
        Do(c.later);
        Advance(15000);
        EXPECT_EQ(sent(), c.stepped);
        Do("EXE");
        EXPECT_EQ(sent(), c.withExe);

        Open(c.type, Format("%s|INV Auto Set|%s", c.ramp, c.later)); // before the first step
        EXPECT_EQ(window->BandText(), GetText("TXT_FORCE_HOW"));
        Advance(31000);
        EXPECT_EQ(sent(), "nothing");
        Do("EXE");
        Advance(30000);
        EXPECT_EQ(sent(), c.withExe);
    }
}

TEST_F(ForcingWindow, EveryWayOutEndsItForGood)
{
    const std::function<void()> ways[] = {
        [&] { window->Toggle(&owner); }, // only after this he may not know it
        [&] { Probe::Click(*window->Child(CODUControl::kClose)); },
        [&] { g_bPlayback = 1; },
        [&] { EndCommands(); },
    };
    for (const auto& way : ways) {
        for (const int type : {Type::Aeris5, Type::AerisIII}) { // a step of the second is an EXE of its own
            SCOPED_TRACE(Format("way %d, type %d", int(&way - ways), type));
            Open(type,
                 type == Type::Aeris5 ? "M|PC|INV|INV Auto Set|EXE" : "PC|INV|INV/manual comp hz=40|INV Auto Set|EXE");
            Probe::PressKey(*window, Key::Escape); // for a typing error
            owner.Show(false);                     // he looks at another program
            Advance(1000);
            owner.Show();
            ASSERT_TRUE(g_OduControlPending && window->IsShown());
            way();
            Advance(200);
            EXPECT_FALSE(g_OduControlPending || g_OduForceMarks.aInverter[0]);
            Application::Pump();
            EXPECT_EQ(std::ranges::count(boxes, GetText("TXT_FORCE_ENDED")), &way == ways);
            g_bPlayback = 0;
            const bool closed = !window->IsShown();
            window->Show();
            EXPECT_EQ(Ticked("PC"), !closed) << "by tomorrow he has forgotten it";
            Advance(31000);
            EXPECT_FALSE(g_OduControlPending || window->IsSending() || Ticked("INV Auto Set"));
        }
    }
    Open(Type::Aeris5, "M|PC|EXE");
    window.reset();
    EXPECT_FALSE(g_OduControlPending);
}

TEST_F(ForcingWindow, RefusesWhereNothingCanBeSent)
{
    Open(Type::Aeris5, "M|PC");
    g_bPlayback = 1;
    Do("EXE");
    g_bPlayback = 0;
    g_Proto.nModelType = Type::Aeris5_A;
    Do("EXE");
    g_Proto.nModelType = Type::OrbelIII;
    window.emplace(ODUControlVanta3(Type::OrbelIII), Source);
    window->Toggle(&owner);
    Do("PC|EXE");
    EXPECT_EQ(boxes.size(), 3u);
    EXPECT_EQ(s_controller->m_OduCtrl.count + g_OduControlPending, 0);
}

TEST_F(ForcingWindow, WhatAFieldTakes)
{
    const struct {
        int type;
        const char *steps, *field, *takes;
    } cases[] = {
        {Type::QTCShellII, "M|PC|INV 1", "INV 1/INV1 M", "4x.5-"}, // whatever is typed
        {Type::QTCShellII, "M|PC|FAN 1", "FAN 1/FAN1 M", "45"},
        {Type::QTCPixo, "M|PC|EEV 1", "EEV 1/EEV1", "45"},
        {kHruOf52, "HRU1|pc|SC EEV", "SC EEV/EEV", "45"},
    };
    for (const auto& c : cases) {
        Open(c.type, c.steps);
        TypeOver(ControlOf(*window, c.field), "4x.5-");
        EXPECT_EQ(Shown(c.field), c.takes) << c.type << c.field;
    }
}

TEST_F(ForcingWindow, SpinsAndSetAll)
{
    Open(Type::CDU2, "PC|FAN|EEV|Set all Value=120");
    Window& spin = *window->Child(CODUControl::kFirstButton + window->State().Find("FAN/FAN1 RPM"));
    Probe::Click(spin, {8, 3});
    Probe::Click(spin, {8, 3});
    EXPECT_EQ(Shown("FAN/FAN1 RPM"), "160") << "from the lowest speed of this model";
    Probe::Press(spin, {8, 3});
    Advance(10000);
    Probe::Release(spin, {8, 3});
    Probe::Click(spin, {8, 19});
    Advance(1000);
    EXPECT_EQ(Shown("FAN/FAN1 RPM"), "890");

    Probe::Click(*window->Child(CODUControl::kFirstButton + window->State().Find("Set all Value")));
    EXPECT_EQ(Shown("EEV1") + Shown("EEV12") + Shown("EEV/Main EEV"), "120120");

    Open(Type::Aeris5, "M|PC|FAN|FAN/FAN1 M=1495");
    Probe::Click(*window->Child(CODUControl::kFirstButton + window->State().Find("FAN/FAN1 M")), {8, 3});
    EXPECT_EQ(Shown("FAN/FAN1 M"), "1500") << "EXE takes no more";
}

TEST_F(ForcingWindow, TemperatureControl)
{
    Open(Type::CondensingUnit, "PC|INV|INV/INV HZ=30|Ctrl/Target T:=25|Ctrl/Timer:=900|Ctrl");
    EXPECT_EQ(boxes, std::vector{GetText("TXT_FORCE_NO_TEMPERATURE")});
    EXPECT_FALSE(Ticked("Ctrl"));

    g_OduStatus[0] = {.nMode = 2, .fOutdoorAir = 20};
    Do("Ctrl");
    EXPECT_EQ(RangeBoxes(), 1);
    EXPECT_EQ(Shown("Ctrl/Timer:"), "600");
    Do("Ctrl|Ctrl/Timer:=60|Ctrl");
    EXPECT_FALSE(ControlOf(*window, "Ctrl/Target T:").IsEnabled());
    Advance(60000);
    EXPECT_EQ(Sent(0, 1, 3), "3A 19 08");
    Do("Ctrl");
    Advance(120000);
    EXPECT_EQ(Sent(0, 1, 3), "3A 19 08");

    Do("Ctrl");
    boxes.clear();
    g_OduStatus[0] = {};
    Advance(120000);
    EXPECT_EQ(boxes, std::vector{GetText("TXT_FORCE_NO_TEMPERATURE") + "\n" + GetText("TXT_FORCE_STOPPED")});
    EXPECT_FALSE(g_OduControlPending);
}

TEST_F(ForcingWindow, DefrostTakesThePlaceOfForcing)
{
    Open(Type::Aeris5);
    EXPECT_FALSE(ControlOf(*window, "Defrosting").IsEnabled() || window->Child(CODUControl::kDefrostExe)->IsEnabled());
    Open(Type::Kesto5, "M|PC|INV|EXE|Oil Return");
    Probe::Click(*window->Child(CODUControl::kDefrostExe));
    EXPECT_TRUE(g_DefrostOilRequest && s_controller->m_bOilReturn && !s_controller->m_bDefrost);
    EXPECT_FALSE(g_OduControlPending || g_OduForceMarks.aInverter[0]);
    EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_FORCE_STOPPED")});
    Probe::Click(*window->Child(CODUControl::kDefrostExe));
    EXPECT_TRUE(boxes.empty()) << "nothing was forced any more";
    Do("EXE");
    EXPECT_TRUE(g_OduControlPending && g_DefrostOilRequest) << "it has not gone out yet";
}

TEST_F(ForcingWindow, AnAmountThatTheUnitHasNotToldIsEntered)
{
    AutoITRDlg amount;
    ITEM_MSG unknown;
    unknown.text = "-";
    amount.RouteItem(unknown);
    amount.Toggle(&owner);
    EXPECT_EQ(dynamic_cast<CZtEdit&>(*amount.Child(AutoITRDlg::kKilograms)).GetText(), "");
    Probe::Click(*amount.Child(AutoITRDlg::kStart));
    EXPECT_EQ(RangeBoxes(), 1);
}

// He leaves the window open and goes on to the next system.
TEST_F(ForcingWindow, AnAmountFollowsTheUnitUntilHeTypes)
{
    AutoITRDlg amount;
    auto& whole = [&]() -> CZtEdit& {
        amount.Toggle(&owner);
        return dynamic_cast<CZtEdit&>(*amount.Child(AutoITRDlg::kKilograms));
    }();
    const auto after = [&](const char* tenths) {
        ITEM_MSG item;
        item.text = tenths;
        amount.RouteItem(item);
        return whole.GetText();
    };
    EXPECT_EQ(after("146"), "14");
    EXPECT_EQ(after("300"), "30");
    g_Setup.Temp = 1;
    Advance(200);
    EXPECT_EQ(whole.GetText(), "66");
    EXPECT_EQ(dynamic_cast<CZtStatic&>(*amount.Child(AutoITRDlg::kUnit)).GetText(), "lbs");
    EXPECT_EQ(after("-"), "");
    whole.SetText("12");
    EXPECT_EQ(after("146"), "12");
}

TEST_F(ForcingWindow, SpecialCommands)
{
    Open(Type::Monobloc, "PC|EXE");
    CFaultDiagnosis fault(Source);
    AutoTuning tuning(Source);
    fault.Toggle(&owner);
    tuning.Toggle(&owner);
    const auto mode = [] { return g_SpecialCommandPending ? s_controller->m_OduCtrl.slots[1].frame[5] : -1; };
    auto& button = dynamic_cast<CZtStatic&>(*fault.Child(CFaultDiagnosis::kSwitch));
    Probe::Click(button);
    EXPECT_EQ(boxes, std::vector{GetText("TXT_FORCE_BUSY")});
    EXPECT_EQ(button.GetText(), "Off");
    EXPECT_EQ(Sent(0, 1, 1), "3A");

    window->Show(false);
    Probe::Click(button);
    EXPECT_EQ(mode(), 0x80);
    EXPECT_EQ(button.GetText(), "On");
    const auto report = [&](auto& dialog, int code, int value) {
        ITEM_MSG item;
        item.nCode = code;
        item.nValues = 1;
        item.nValue[0] = value;
        dialog.RouteItem(item);
        EXPECT_EQ(item.status, 0u);
    };
    report(fault, 102, 1);
    report(fault, 101, 2);
    EXPECT_EQ(dynamic_cast<CZtStatic&>(*fault.Child(CFaultDiagnosis::kRunning)).GetText(), "Diagnosis is running");
    Probe::KeepPicture(fault, "force-fault-diagnosis");
    report(fault, 103, 1);
    Probe::Click(button);
    EXPECT_EQ(mode(), 0x80);
    report(fault, 103, 0);
    Probe::Click(button);
    EXPECT_EQ(mode(), 0);

    for (const int radio : {1, 0, 3, 5})
        Probe::Click(*tuning.Child(AutoTuning::kFirstRadio + radio));
    Probe::Click(*tuning.Child(AutoTuning::kExe));
    report(tuning, 101, 1);
    Advance(200);
    Probe::KeepPicture(tuning, "force-auto-tuning");
    EXPECT_FALSE(fault.IsSending());
    fault.Show(false);
    EXPECT_EQ(mode(), 0x29);

    // Control frames that stay in the slots must not go on as a special command.
    window->Show();
    Do("PC|EXE");
    window->Show(false);
    EXPECT_EQ(mode(), -1);
    Probe::Click(*tuning.Child(AutoTuning::kExe));
    tuning.Show(false);
    EXPECT_EQ(mode(), -1);

    g_Proto.nModelType = Type::Aeris5;
    tuning.Show();
    Probe::Click(*tuning.Child(AutoTuning::kExe));
    EXPECT_EQ(mode(), -1);
    EXPECT_EQ(boxes.back(), GetText("TXT_NOT_SUPPORTED_FUCTION_ERR"));
}

// A page may be lost or never come, and a 0 would stop the compressor.
TEST_F(ForcingWindow, AFieldWaitsForThePageThatTellsIt)
{
    ForgetReports();
    Open(Type::Aeris5);
    g_OduStatus[0] = {.nInverter = {-1}, .nMainEev = 300};
    NoteReport(OduId(0));
    Advance(200);
    EXPECT_EQ(Shown("INV/INV1 M") + "/" + Shown("EEV/EEV1 M"), "/300");
}

// It is forced again when its breaker comes on: the window says so, for somebody may work on it.
TEST_F(ForcingWindow, NamesTheForcedUnitsThatAreSilent)
{
    g_System.UnitOfODU = 2;
    NoteReport(OduId(1));
    for (const int place : {2, 3}) // where no unit is
        NoteAbsent(OduId(place));
    for (const auto& [type, steps, told] :
         {std::tuple{Type::Aeris5, "M|PC|INV|EXE", ""},
          {Type::Aeris5, "M|S1|PC|INV|EXE", " S1. M, S1: INV"},
          {Type::Jorin, "PC|INV|INV/manual comp hz=50|EXE", " S1. INV"},
          {Type::AerisIV, "M|Relay/PC|4way|4way/4way M|4way/4way S1|EXE", " S1. all units: 4way"}}) {
        NoteReport(OduId(1));
        Open(type, steps);
        const std::string before = window->BandText();
        NoteAbsent(OduId(1));
        Advance(1000);
        EXPECT_EQ(window->BandText(), *told ? GetText("TXT_FORCE_SILENT") + told : before);
        EXPECT_TRUE(g_OduControlPending && boxes.empty());
    }
}

// Each while it forces, with something typed since.
TEST_F(ForcingWindow, EveryDialogFitsASmallScreen)
{
    g_System.UnitOfODU = 2;
    g_OduStatus[0] = g_OduStatus[1] = {.nInverter = {58, 120}, .nFan = {850, 840}, .nMainEev = 488, .nSubEev = 200};
    for (const int type : AllControlledTypes()) {
        SCOPED_TRACE(type);
        Open(type);
        const auto controls = window->State().Controls();
        for (int n = 0, groups = 0; n < int(controls.size()); ++n) {
            const FormControl::Role role = controls[n].role;
            const bool wanted = role == FormControl::kGroup ? groups++ % 5 % 2 == 0 : role <= FormControl::kMaster;
            if (wanted && controls[n].unit < 2 && window->State().Enabled(n))
                window->Send(kCommandMessage, CODUControl::kFirstControl + n);
        }
        for (int n = 0; n < int(controls.size()); ++n) {
            if (controls[n].IsEdit() && window->State().Enabled(n) && window->State().Text(n).empty())
                Do(controls[n].name + "=0");
        }
        Do("EXE|EXE"); // the first may ask
        EXPECT_TRUE(window->IsSending());
        for (int n = 0; n < int(controls.size()); ++n) {
            if (controls[n].IsEdit() && window->State().Enabled(n)) {
                Do(controls[n].name + "=75");
                break;
            }
        }
        Probe::KeepPicture(*window, Format("force-%d", type));

        EXPECT_LE(window->Place().Width(), 1300);
        EXPECT_LE(window->Place().Height(), 700); // beside a panel of the desktop
        const std::vector<Window*> children = window->Children();
        for (const Window* const a : children) {
            EXPECT_EQ(a->Place().Shared(window->Inside()), a->Place());
            for (const Window* const b : children) // 0: the title bar; a spin shares its border with the edit
                EXPECT_TRUE(a == b || a->Number() == 0 || b->Number() == 0 ||
                            a->Place().Shrunk(1).Shared(b->Place()).Empty())
                    << a->Number() << " " << b->Number();
        }
    }
}

// The value under his hands changes, for the unit runs on, or a step climbs. What he has selected is still replaced,
// and what he has not is still there.
TEST_F(ForcingWindow, AValueThatChangesStaysUnderTheHandsOfWhoTypes)
{
    const auto report = [this](int speed) {
        g_OduStatus[0] = {.nFan = {speed, speed}};
        NoteReport(OduId(0));
        Advance(200);
    };
    report(780);
    Open(Type::Aeris5, "M|PC|FAN");
    Window& fan = ControlOf(*window, "FAN/FAN1 M");
    Probe::Click(fan);
    Probe::PressKey(fan, Key::Home);
    report(790);
    Probe::PressKey(fan, Key::Delete);
    Probe::Type(fan, "5");
    EXPECT_EQ(Shown("FAN/FAN1 M"), "590");

    Window& second = ControlOf(*window, "FAN/FAN2 M");
    Probe::Click(second);
    Probe::PressKey(second, Key::Home);
    Probe::PressKey(second, Key::Right, false, true);
    report(810);
    Probe::Type(second, "6");
    EXPECT_EQ(Shown("FAN/FAN2 M"), "610") << "one digit was marked";

    Do("FAN/FAN1 M=120|EXE|FAN Auto Set");
    Probe::Click(fan);
    Probe::PressKey(fan, Key::Home);
    Probe::PressKey(fan, Key::End, false, true);
    owner.Show(); // he looks at another window meanwhile
    owner.ToFront();
    Application::Pump();
    Advance(5000);
    Probe::Type(fan, "0");
    Do("EXE");
    EXPECT_EQ(Shown("FAN/FAN1 M") + " " + Sent(0, 7, 1), "0 00") << "a stop, not 1300 rpm";

    Do("FAN/FAN1 M=120|EXE"); // the other fan still climbs
    const int right = fan.Place().Width() - 3;
    Probe::Press(fan, {right, 10}); // it changes while he drags over it
    Probe::Move(fan, {2, 10});
    Advance(5000);
    Probe::Move(fan, {1, 10});
    Probe::Release(fan, {1, 10});
    Probe::Type(fan, "0");
    Do("EXE");
    EXPECT_EQ(Shown("FAN/FAN1 M") + " " + Sent(0, 7, 1), "0 00");

    Do("0.1Hz|INV");
    Window& compressor = ControlOf(*window, "INV/INV1 M");
    for (const int place : {right, right / 2}) {
        Do("INV/INV1 M=45.5");
        Probe::Click(compressor, {place, 10});
        Probe::Press(compressor, {place, 10}); // a double-click, and the hand slides a little with it
        Probe::Move(compressor, {place - 1, 10});
        Probe::Release(compressor, {place - 1, 10});
        Probe::Type(compressor, "0");
        EXPECT_EQ(Shown("INV/INV1 M"), "0") << place;

        Do("INV/INV1 M=45.5");
        for (int click = 0; click < 3; ++click) // some mark a line so
            Probe::Click(compressor, {place - 8, 10});
        Probe::Type(compressor, "0");
        EXPECT_EQ(Shown("INV/INV1 M"), "0") << place;
    }
}
