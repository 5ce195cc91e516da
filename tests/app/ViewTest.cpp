#include "tests/app/MainWindow.h"

#include "proto/Alarms.h"
#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "proto/UnitReports.h"
#include "tests/support/SampleSystem.h"

namespace
{
class MainView : public MainWindow
{
protected:
    void PostItem(int group, int section, int code, std::string_view text = "5", int unit = 0)
    {
        g_ItemQueue.Post({group, section, 1, code, kNumber, unit, 0}, text);
    }
    // What the windows have taken of what is posted here.
    int Stored(int group, int section, int code, std::string_view text = "5", int unit = 0)
    {
        g_ItemQueue.ResetStored();
        PostItem(group, section, code, text, unit);
        g_ItemQueue.Notify();
        EXPECT_EQ(g_ItemQueue.GetCount(), 0);
        return g_ItemQueue.GetStored();
    }
    CZtCheck& Check(int number) { return dynamic_cast<CZtCheck&>(*view.Child(number)); }
    std::string LastBox() { return boxes.empty() ? "" : boxes.back(); }
    bool Told(std::string_view key) { return LastBox().find(GetText(key)) != std::string::npos; }
};
} // namespace

TEST_F(MainView, StoresWhatAWindowTakes)
{
    Open(Type::Aeris5, {2, 16, 0});
    EXPECT_EQ(Stored(1, 6, 1), 1);            // status panel
    EXPECT_EQ(Stored(1, 5, 102), 1);          // table of the monitoring page
    EXPECT_EQ(Stored(1, 6, 14), 0);           // no such field
    EXPECT_EQ(Stored(2, 1, 101), 0);          // nobody shows this group
    EXPECT_EQ(Stored(1, 5, 102, "7", 50), 0); // malformed
    const ITEM_VALUE* value = g_ItemStore.Find(1, 5, 1, 1, 2);
    ASSERT_TRUE(value);
    EXPECT_EQ(value->posted, "5");

    // The end of a data set begins a new count, and is kept nowhere.
    PostItem(1, 5, 102);
    PostItem(99, 99, 0);
    PostItem(1, 5, 202);
    Advance(500);
    EXPECT_EQ(g_ItemQueue.GetStored(), 1);
}

TEST_F(MainView, ARebuildKeepsStoppedTimersStopped)
{
    Open(Type::Aeris5);
    auto drains = [this] {
        PostItem(1, 5, 102);
        Advance(500);
        return g_ItemQueue.GetCount() == 0;
    };
    SendToView(kViewRebuild, 0);
    EXPECT_TRUE(drains());
    view.Send(kRecorderMessage, 4, 0);
    view.Send(kRecorderMessage, 5);
    EXPECT_FALSE(drains());
    view.Send(kRecorderMessage, 4, 1);
    EXPECT_TRUE(drains());

    g_bRebuilding = 1;
    EXPECT_EQ(view.Send(kNoticeMessage, kViewTitle, 0), 0);
    EXPECT_EQ(view.Send(kItemsMessage), 0);
    EXPECT_FALSE(drains());
    g_bRebuilding = 0;
    EXPECT_EQ(view.Send(kNoticeMessage, kViewTitle, 0), 1);
}

TEST_F(MainView, ErrorBoxesAreSilencedForOneModel)
{
    Open(Type::Aeris5);
    g_bAlarmPopup = 1;
    Probe::Click(Check(CVAROView::kAlarm));
    EXPECT_EQ(g_bAlarmPopup, 0);
    Probe::Click(Check(CVAROView::kAlarm));
    EXPECT_EQ(g_bAlarmPopup, 1);
    Probe::Click(Check(CVAROView::kAlarm));
    SendToView(kViewNewModel, 0); // the hub switches them on again
    EXPECT_FALSE(Check(CVAROView::kAlarm).GetCheck());
}

TEST_F(MainView, ManyErrorsAreOneWindowThatTheBellEnds)
{
    Open(Type::Aeris5);
    g_bAlarmPopup = 1;
    for (int n = 1; n <= 56; ++n)
        ErrorMemory().Tell("IDU", n, 5);
    Application::Pump();
    EXPECT_TRUE(boxes.empty());
    EXPECT_FALSE(Probe::Modal());
    auto& alarms = dynamic_cast<CAlarmBox&>(*Probe::PopUps(view).back());
    auto lines = [&] { return dynamic_cast<CZtLogEdit&>(*alarms.Child(CAlarmBox::kList)).GetText(); };
    EXPECT_TRUE(lines().starts_with("IDU1 CH5 Err (9h-0m-0s)\nIDU2 CH5 "));
    EXPECT_EQ(std::ranges::count(lines(), '\n'), 56);
    Probe::KeepPicture(alarms, "alarms");
    Probe::PressKey(alarms, Key::Enter);
    ErrorMemory().Tell("ODU", 1, 21);
    EXPECT_EQ(lines(), "ODU1 CH21 Err (9h-0m-0s)\n");
    Probe::Click(Check(CVAROView::kAlarm));
    ErrorMemory().Tell("ODU", 1, 22);
    EXPECT_FALSE(alarms.IsShown());
}

TEST_F(MainView, WhatTellsOfTheLastMachineGoesWithIt)
{
    Open(Type::Aeris5);
    for (const int command : {kViewRebuild, kViewNewModel}) {
        g_bAlarmPopup = 1;
        ErrorMemory().Tell("IDU", 3, 5);
        TellNote("more units than are shown", NoteOf::Machine);
        TellNote("the recording has ended", NoteOf::Recording);
        TellNote("no answer", NoteOf::Machine);
        const auto shown = [this] {
            std::vector<std::string> lists;
            for (Window* const window : Probe::PopUps(view))
                if (auto* const box = dynamic_cast<CAlarmBox*>(window); box && box->IsShown())
                    lists.push_back(dynamic_cast<CZtLogEdit&>(*box->Child(CAlarmBox::kList)).GetText());
            return lists;
        };
        view.Send(kRecorderMessage, 5); // a playback leaves the machine as it is
        EXPECT_EQ(shown().size(), 2u);
        NoteBreak();
        SendToView(command, 0);
        EXPECT_EQ(shown(), std::vector<std::string>{"the recording has ended\n"});
        for (Window* const window : Probe::PopUps(view))
            if (auto* const box = dynamic_cast<CAlarmBox*>(window))
                Probe::Click(*box->Child(CAlarmBox::kOk));
        TellNote("no answer", NoteOf::Machine);
        SendToView(command, 0);
        EXPECT_EQ(shown().size(), 0u) << "an empty box";
    }
}

TEST_F(MainView, ALongSiteTextShowsThatItIsCut)
{
    Open(Type::Aeris5);
    g_ItemQueue.Post({1, 6, 1, 12, kLiteral}, "Harbour Tower, north wing");
    Advance(500);
    auto& field = dynamic_cast<CZtStatic&>(*Status().Child(CStateInfo::kFields + 11));
    EXPECT_TRUE(field.GetText().starts_with("Harbour") && field.GetText().ends_with("\u2026")) << field.GetText();
    EXPECT_TRUE(field.Fits());
    EXPECT_EQ(g_ItemStore.Find(1, 6, 1, 0, 12)->posted, "Harbour Tower, north wing");
}

TEST_F(MainView, AnotherModelTakesNothingOver)
{
    Open(Type::Aeris5);
    auto text = [this](int label) { return dynamic_cast<CZtStatic&>(*Status().Child(label)).GetText(); };
    PostToStatus(0, kLinkAlive);
    PostItem(1, 6, 1, "1");
    PostItem(1, 6, 3, "21-2", kAlert);
    PostItem(1, 6, 9, "5.1");
    PostItem(1, 6, 12, "Tower");
    Advance(500);
    EXPECT_EQ(g_nCurrentError, 21);
    SendToView(kViewRebuild, 0);
    for (const int code : {1, 3, 9})
        EXPECT_EQ(text(CStateInfo::kFields + code - 1), "") << code;
    EXPECT_EQ(g_nCurrentError, 0);
    EXPECT_EQ(text(CStateInfo::kFields + 11), "Tower");
    EXPECT_EQ(text(CStateInfo::kLines), GetText("TXT_INFO_COMM_WAIT"));
}

TEST_F(MainView, APausedDisplaySaysSo)
{
    Open(Type::Aeris5);
    auto says = [this] {
        Application::Pump();
        return dynamic_cast<CZtStatic&>(*Status().Child(CStateInfo::kLines + 1)).GetText();
    };
    constexpr int kPause = 1 << 16 | 3;
    PostToView(kViewMenu, kPause);
    EXPECT_EQ(says(), GetText("TXT_INFO_COMM_STOP"));
    EXPECT_EQ(g_bDisplayRunning, 0);
    PostToView(kViewMenu, kPause);
    EXPECT_EQ(says(), "");
    for (const int command : {kViewNewModel, kViewRebuild}) {
        PostToView(kViewMenu, kPause);
        Application::Pump();
        SendToView(command, 0); // its values must come
        EXPECT_EQ(says(), "");
        EXPECT_EQ(g_bDisplayRunning, 1);
    }
}

TEST_F(MainView, CheckPointsAreForTheirModels)
{
    Open(Type::Aeris5);
    Probe::Click(Check(CVAROView::kCheckPoints));
    EXPECT_TRUE(Told("TXT_NOT_SUPPORTED_FUCTION_ERR"));
    EXPECT_FALSE(Check(CVAROView::kCheckPoints).GetCheck() || g_bCheckPointView);
    for (int type : {Type::VantaJorin, Type::VantaJorin_R}) {
        SetModelType(type);
        Probe::Click(Check(CVAROView::kCheckPoints));
        EXPECT_EQ(g_bCheckPointView, 1);
        Probe::Click(Check(CVAROView::kCheckPoints));
        EXPECT_EQ(g_bCheckPointView, 0);
    }
    Probe::Click(Check(CVAROView::kCheckPoints));
    SendToView(kViewRebuild, 0); // as for a playback: their window closes
    EXPECT_FALSE(Check(CVAROView::kCheckPoints).GetCheck() || g_bCheckPointView);
}

TEST_F(MainView, IndoorUnitControlOnlyWhereTheModelHasIt)
{
    Open(Type::Aeris5);
    for (const auto& [type, reported, refused] :
         {std::tuple{62, 0, true}, {12, 0, true}, {12, 1, false}, {13, 0, true}, {55, 0, true}, {53, 0, false}}) {
        boxes.clear();
        SetModelType(type);
        g_bSinglePIduControl = reported;
        Probe::Click(*view.Child(CVAROView::kIduControl));
        EXPECT_EQ(Told("TXT_IDUCONTROL_ERR"), refused) << type;
    }
}

TEST_F(MainView, RecordingBeginsByItselfAfterTheFirstDataSet)
{
    Open(Type::Aeris5);
    file = home / "nowhere/Site.csv"; // each attempt ends in a box
    g_Setup.PopUp = 1;
    SendToView(kViewArmRecording, 1);
    Advance(10000);
    EXPECT_TRUE(boxes.empty());
    g_FirstCycleDone = g_LinkDown = 1; // he has played an older recording, and now another machine is there
    Advance(10000);
    EXPECT_TRUE(boxes.empty());
    g_LinkDown = 0;
    Advance(2000);
    EXPECT_EQ(boxes.size(), 1u);
    Advance(10000);
    EXPECT_EQ(boxes.size(), 1u);
}

TEST_F(MainView, RecordingBeginsByItselfOnceNoFileIsBeingChosen)
{
    Open(Type::Aeris5);
    int asked = 0;
    SetDialogScript({.message = {}, .yesNo = {}, .file = [&](const FileQuestion&, bool save) {
                         asked += save;
                         if (!save)
                             Advance(10000); // he looks for an older recording, and gives it up
                         return std::string();
                     }});
    g_Setup.PopUp = g_FirstCycleDone = 1;
    SendToView(kViewArmRecording, 1);
    view.TogglePlayback();
    EXPECT_EQ(asked, 0);
    Advance(10000);
    EXPECT_EQ(asked, 1);
}

TEST_F(MainView, HelpNamesAMissingManual)
{
    Open(Type::Aeris5);
    Probe::Click(Status(), {80, 110}); // the error
    EXPECT_NE(LastBox().find(home / "Help/Aeris 5/VARO_Total_ENG.pdf"), std::string::npos) << LastBox();
    boxes.clear();
    Probe::Click(Status(), {80, 80});
    EXPECT_TRUE(boxes.empty());
}

TEST_F(MainView, KeepsAPictureOfTheWindow)
{
    Open(Type::Aeris5);
    Probe::Click(*view.Child(CVAROView::kCapture));
    EXPECT_EQ(LastBox(), GetText("TXT_FILE_SAVED") + "\n" + home / "VARO_20260302_090000.png");
    EXPECT_EQ(Picture::Load(home / "VARO_20260302_090000.png").Extent(), CMainFrame::kPage);
    setenv("VARO_HOME", (home / "none").c_str(), 1);
    Probe::Click(*view.Child(CVAROView::kCapture));
    EXPECT_EQ(LastBox(), GetText("TXT_FILE_NOT_SAVED") + "\n" + home / "none/VARO_20260302_090000.png");
}

TEST_F(MainView, ScrollsOnASmallScreen)
{
    Open(Type::Aeris5);
    EXPECT_EQ(frame.Children().size(), 3u);
    frame.Resize({1024, 768 - 40});
    Probe::Drag(frame, {500, 720}, {1000, 720});
    Probe::Drag(frame, {1020, 300}, {1020, 700});
    EXPECT_EQ(view.Place().right, 1024 - 14);
    EXPECT_EQ(view.Pages().ScreenPlace().bottom, 728 - 14 - 2);
    Probe::KeepPicture(frame, "main-small");

    // A laptop with a panel: nothing is cut at the side, the legend is in sight, and only the page scrolls.
    frame.Resize({CMainFrame::kPage.width + 14, 700});
    Probe::Wheel(frame, {300, 300}, -5);
    SendToView(kViewRebuild, 0);
    EXPECT_EQ(view.Place(), Rect::At(0, 0, CMainFrame::kPage.width, 700));
    EXPECT_EQ(view.Pages().ScreenPlace().top, 59);
    EXPECT_LE(view.Pages().Children()[0]->Children().back()->ScreenPlace().bottom, 700);
    Probe::KeepPicture(frame, "main-laptop");
    Probe::Wheel(frame, {300, 300}, 5);
    EXPECT_EQ(view.Pages().ScreenPlace().bottom, 700 - 2);
    EXPECT_EQ(Title().ScreenPlace().top, 0);
    EXPECT_LE(Status().Child(CStateInfo::kLines + 6)->ScreenPlace().bottom, 700);
    frame.Resize(CMainFrame::kPage);
    EXPECT_EQ(view.Pages().ScreenPlace(), Rect::At(6, 59, 1119, 699));
}

// For people to look at.
TEST_F(MainView, FullOfValues)
{
    g_Setup.Distributor = "Kim & Partner";
    g_Setup.Installer = "Cool Air";
    g_Setup.SiteName = "Seoul Tower";
    g_Setup.ModelName = "Roof 2";
    Open(Type::Aeris5, {4, 64, 0});
    SampleSystem units(Type::Aeris5, 4, 64);
    units.faultyOdu = 1;
    for (int step = 0; step < 60; ++step) {
        units.Report(step);
        Advance(2000);
    }
    PostItem(1, 6, 3, "21-2", kAlert);
    PostToStatus(0, kLinkAlive);
    PostToStatus(kRecordingLine, 1);
    PostToStatus(kControlLine, 1);
    g_LinkAlive = 1;
    Advance(1400);
    Probe::KeepPicture(frame, "main");
}
