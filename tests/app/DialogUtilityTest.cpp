#include "app/AbbreviationDlg.h"
#include "app/CommCheck.h"
#include "app/CommSelect.h"
#include "app/ProgressDlg.h"
#include "app/RXInfoDlg.h"
#include "app/SaveOption.h"
#include "app/UnitConversion.h"
#include "proto/SettingsFile.h"
#include "proto/TransferState.h"
#include "tests/app/MainWindow.h"

namespace
{
using Dialogs = MainWindow;

template <class Control>
Control& In(const Window& dialog, int number)
{
    return dynamic_cast<Control&>(*dialog.Child(number));
}

std::string Log(const Window& dialog, int number)
{
    return In<CZtLogEdit>(dialog, number).GetText();
}
} // namespace

TEST_F(Dialogs, RunMode)
{
    const int modes[][2] = {{1502, 0}, {1503, 2}, {1505, 3}, {1504, 4}, {1501, 1}}; // button, mode; closed: as before
    for (const auto& [button, mode] : modes) {
        g_RunMode = 1;
        InDialog([&](Window& dialog) {
            EXPECT_EQ(dialog.Place(), Rect::At(0, 0, 600, 500));
            Probe::Move(*dialog.Child(button), {40, 40});
            Probe::KeepPicture(dialog, Format("run-mode-%d", mode));
            Probe::Click(*dialog.Child(button));
        });
        EXPECT_EQ(CCommSelect().DoModal(nullptr), mode);
    }
}

TEST_F(Dialogs, RecordingOptions)
{
    LoadSettings();
    g_Setup.Period = 120;
    CSaveOption options;
    options.Toggle(nullptr);
    auto& minutes = In<CZtEdit>(options, CSaveOption::kMinutes);
    auto period = [&]() -> CZtTinyCombo& { return In<CZtTinyCombo>(options, CSaveOption::kPeriod); };
    EXPECT_EQ(minutes.GetText(), "");
    EXPECT_EQ(period().GetText(), "120");

    Probe::Type(minutes, "9x0");
    Probe::Click(period());
    Probe::KeepPicture(period().GetList(), "recording-periods");
    Probe::Click(period().GetList(), {20, 10});
    Probe::Click(In<CZtCheck>(options, CSaveOption::kAuto));
    Probe::KeepPicture(options, "recording-options");
    Probe::Click(*options.Child(CSaveOption::kSet));
    EXPECT_FALSE(options.IsShown());
    g_Setup = {};
    LoadSettings();
    EXPECT_EQ(g_Setup.Times, 90);
    EXPECT_EQ(g_Setup.Period, 2);
    EXPECT_EQ(g_Setup.PopUp, 1);

    // What is closed without "Set" is forgotten. A period from the file that is in no list stays.
    options.Toggle(nullptr);
    Probe::Type(minutes, "5");
    Probe::Click(*options.Child(CSaveOption::kClose));
    g_Setup.Period = 30;
    options.Toggle(nullptr);
    EXPECT_EQ(minutes.GetText(), "90");
    EXPECT_EQ(period().GetText(), "30");
    minutes.SetText("");
    Probe::PressKey(minutes, Key::Enter);
    EXPECT_EQ(g_Setup.Times, 0);
    EXPECT_EQ(g_Setup.Period, 30);

    // The window has stayed open, and a recording has begun: that goes on as it was set.
    options.Toggle(nullptr);
    g_bRecording = 1;
    Probe::Type(minutes, "600");
    Probe::Click(*options.Child(CSaveOption::kSet));
    EXPECT_EQ(g_Setup.Times, 0);
    EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_ERROR_SETUP_BUSY")});
}

TEST_F(Dialogs, DisplayUnits)
{
    LoadSettings();
    CUnitConversion units;
    units.Toggle(nullptr);
    // The middle ones of pressure, the last ones of the others.
    for (const int radio : {1, 3, 6, 7})
        Probe::Click(*units.Child(CUnitConversion::kFirstUnit + radio), {7, 7});
    Probe::KeepPicture(units, "units");
    Probe::Click(*units.Child(CUnitConversion::kOk));
    EXPECT_FALSE(units.IsShown());
    g_Setup = {};
    LoadSettings();
    EXPECT_EQ((std::array{g_Setup.Temp, g_Setup.Press, g_Setup.Flux, g_Setup.Calory}), (std::array{1, 1, 1, 0}));

    // The standard units are only chosen, not yet set.
    units.Toggle(nullptr);
    Probe::Click(*units.Child(CUnitConversion::kDefault));
    EXPECT_TRUE(In<CZtCheck>(units, CUnitConversion::kFirstUnit).GetCheck());
    EXPECT_TRUE(In<CZtCheck>(units, CUnitConversion::kFirstUnit + 8).GetCheck());
    Probe::Click(*units.Child(CUnitConversion::kClose));
    EXPECT_EQ(g_Setup.Temp, 1);
    units.Toggle(nullptr);
    EXPECT_TRUE(In<CZtCheck>(units, CUnitConversion::kFirstUnit + 1).GetCheck());
}

TEST_F(Dialogs, ProgressEndsInThreeWays)
{
    using End = HubWindows::End;
    bool done = false;
    std::string text;
    auto run = [&](int ticks, const std::function<void(Window&)>& way) {
        done = false;
        InDialog(way);
        return CProgressDlg("Now saving black box data", ticks, [&] { return done; }).DoModal(nullptr);
    };
    auto shown = [](Window& dialog) { return In<CZtStatic>(dialog, CProgressDlg::kText).GetText(); };

    EXPECT_EQ(run(1600,
                  [&](Window& dialog) {
                      Advance(200 * 50);
                      EXPECT_EQ(shown(dialog), "Now saving black box data...............12%");
                      done = true; // the rest runs through on a tenth of the scale, ten milliseconds a tick
                      Advance(50);
                      EXPECT_EQ(shown(dialog), "Now saving black box data...............13%");
                      Advance(1000);
                      Probe::KeepPicture(dialog, "progress");
                      EXPECT_EQ(shown(dialog), "Now saving black box data...............75%");
                      Advance(400);
                  }),
              End::Done);
    EXPECT_EQ(run(20,
                  [&](Window& dialog) {
                      Advance(20 * 50);
                      EXPECT_EQ(shown(dialog), "Now saving black box data...............100%");
                      Advance(50);
                  }),
              End::TimeUp);
    EXPECT_EQ(run(20,
                  [&](Window& dialog) {
                      Advance(500);
                      Probe::Click(*dialog.Child(CProgressDlg::kCancel));
                  }),
              End::Cancelled);
    EXPECT_EQ(run(20, [](Window& dialog) { dialog.Post(kCloseMessage); }), End::Cancelled);

    // What has failed does not run on to a full bar.
    g_TransferFailed = kFileNotWritten;
    run(1600, [&](Window& dialog) {
        Advance(200 * 50);
        done = true;
        Advance(2000);
        EXPECT_EQ(shown(dialog), "Now saving black box data...............12%");
    });
}

TEST_F(Dialogs, CommunicationMonitor)
{
    CCommCheck monitor;
    ASSERT_TRUE(monitor.CreatePopup(nullptr, 0, 0, false));
    auto route = [&](int group, int code, const std::string& bytes) {
        g_ItemQueue.Post({group, 1, 1, code, kLiteral, 0, 0}, bytes);
        ITEM_MSG item;
        EXPECT_TRUE(g_ItemQueue.Pop(item));
        return monitor.RouteItem(item);
    };
    // Logs while it is hidden.
    EXPECT_EQ(route(17, 1, "02 0E 0B 00 19"), 0u);
    EXPECT_EQ(route(17, 2, "02 08 0B 00 00 00 5C 1E"), 0u);
    EXPECT_NE(route(17, 3, "x"), 0u);
    EXPECT_NE(route(1, 1, "x"), 0u);
    EXPECT_EQ(Log(monitor, CCommCheck::kReceived), "02 0E 0B 00 19\n\n");
    EXPECT_EQ(Log(monitor, CCommCheck::kSent), "02 08 0B 00 00 00 5C 1E\n\n");

    monitor.Toggle(nullptr);
    for (int i = 0; i < 30; ++i)
        route(17, 1, Format("02 54 0D %02X 00 00 0F 00 00 38", i));
    g_ItemQueue.Post({1, 1, 1, 101, kLiteral, 0, 0}, "waits");
    Advance(300);
    EXPECT_EQ(In<CZtStatic>(monitor, CCommCheck::kQueue).GetText(), "C : 1");
    g_ItemQueue.RemoveAll();
    Probe::KeepPicture(monitor, "communication");

    // Stopped: taken, but not shown.
    Probe::Click(*monitor.Child(CCommCheck::kClear));
    Probe::Click(*monitor.Child(CCommCheck::kRun));
    EXPECT_EQ(route(17, 1, "lost"), 0u);
    Probe::Click(*monitor.Child(CCommCheck::kRun));
    route(17, 1, "seen");
    EXPECT_EQ(Log(monitor, CCommCheck::kReceived), "seen\n\n");
    EXPECT_EQ(Log(monitor, CCommCheck::kSent), "");
    Probe::Click(*monitor.Child(CCommCheck::kOk));
    EXPECT_FALSE(monitor.IsShown());
}

TEST_F(Dialogs, Information)
{
    CRXInfoDlg info;
    info.Toggle(nullptr);
    Probe::KeepPicture(info, "about");
    Probe::Click(*info.Child(1001));
    EXPECT_FALSE(info.IsShown());

    CAbbreviationDlg names;
    names.Toggle(nullptr);
    EXPECT_EQ(names.Place().Extent(), (Size{710, 450}));
    Probe::KeepPicture(names, "abbreviations");
    names.Toggle(nullptr);
    EXPECT_FALSE(names.IsShown());
}
