#pragma once

#include "app/AlarmBox.h"
#include "app/StateInfo.h"
#include "app/TitleBar.h"
#include "app/ToolWindows.h"
#include "app/Updater.h"
#include "cycle/CycleView.h"
#include "monitor/DetailGraph.h"
#include "monitor/GraphItems.h"
#include "monitor/Monitoring.h"
#include "platform/core/Clock.h"
#include "proto/UnitReports.h"
#include "ztlib/ZtTabCtrl.h"

#include <optional>

class CDataFile;

// The page of the main window: title bar, status panel, the header with its buttons, and three tabs. It empties the
// item queue into the windows that show the items, and keeps in the item store what they take.
//
// Controllers, decoders and pages steer it by the view commands of common/Messages.h, recorder and player by
// kRecorderMessage.
class CVAROView : public Window
{
public:
    CVAROView();
    ~CVAROView() override;
    bool Create(Window* frame);

    // ---- The commands of menus and buttons
    void OnMenuCommand(int menu, int item);
    void OpenTool(Tool tool) { m_tools.Toggle(tool, *this); }
    void CloseControlWindows() { m_tools.HideControls(); }
    bool MayClose(); // asks, once, when something would end with VARO or stay forced
    void ToggleRecording();
    void TogglePlayback();
    void CaptureMain();
    void RefreshModel(); // reads everything anew
    void PauseDisplay(); // and on again
    void OpenManual();
    void OpenManualAtError();
    void OpenEcuGuide();
    void ChooseModel();
    void OpenIduControl();

    void RebuildPages(); // for another model; empty until the decoder reports again
    CUpdater& Updater() { return *m_updater; }
    Window& Pages() { return m_pages; }
    void UpdateMenus() { m_title.UpdateMenus(); }

    // Hears of the items that are malformed or have no place in any window: faults of a decoder.
    std::function<void(const ITEM_MSG&)> m_refused;

    enum Number : int {
        kFileName = 0,
        kTabs = 1000,
        kRecord,
        kCapture,
        kIduControl,
        kHelp,
        kAlarm,
        kCheckPoints,
    };

protected:
    void OnPaint(Canvas& canvas) override;
    void OnSize(Size size) override;
    void OnDestroy() override;
    Param OnMessage(int message, Param a, Param b) override;
    void OnTimer(int id) override;

private:
    enum Timer : int { kDrainTimer = 100, kRefreshTimer = 101, kUpdateTimer = 104, kAutoRecordTimer = 105 };
    enum : int { kRecorderTimer = 102, kStopTimer = 103 };

    void OnCommand(int number);
    Param OnViewCommand(int command, Param value);
    Param OnItemMessages(); // 1 when the queue is empty
    void CreateCyclePage();
    CMonitoring::Trends KeepCurves();
    void RefreshPages();
    void RunTimers(bool drain, bool refresh);
    void ArmStartTimers();
    void SwitchCheckPoints();
    void Drain(bool again);
    void FollowUnits();
    void BlankSilentUnits();

    // Recording and playback: ViewRecording.cpp
    Param OnRecorderCommand(int command, Param value);
    void OnRecorderTick();
    void OnStopTimer();
    void ShowRecorderState();
    void NoteGap();
    std::unique_ptr<CDataFile> m_data;
    std::int64_t m_stopAt = 0; // the recording's time is up
    std::string m_until;       // the same in words
    std::int64_t m_tickAt = 0; // of the recording
    DateTime m_tickTime;

    CTitleBar m_title;
    CStateInfo m_status;
    CZtTabCtrl m_tabs;
    ZtSheet m_header;
    Window m_seen, m_pages; // the pages lie in the second, which scrolls inside the first
    std::unique_ptr<CMonitoring> m_monitoring;
    std::unique_ptr<CCycleView> m_cycle;
    std::unique_ptr<CDetailGraph> m_graphs;
    CToolWindows m_tools;
    CAlarmBox m_alarms{"TXT_ALARM_TITLE", "TXT_ALARM_HINT", true};
    CAlarmBox m_notes{"TXT_NOTE_TITLE", "TXT_NOTE_HINT", false};
    std::optional<CUpdater> m_updater;
    // What makes values of the bytes that come. While it stays, the curves go on.
    struct Source {
        int type = 0;
        int iduLink = 0;
        std::string refrigerant, port;
        bool operator==(const Source&) const = default;
    };
    Source m_source;
    // The curves of the machine, while a recording has the pages.
    struct LiveCurves {
        std::unique_ptr<CDetailGraph> page;
        std::vector<SELECTED_ITEM> items;
        CMonitoring::Trends trends;
        DISPLAY_UNITS units;
    };
    std::optional<LiveCurves> m_live;
    DISPLAY_UNITS m_units;        // in which the pages show their values
    std::vector<UnitId> m_silent; // the pages show no values of theirs
    std::string m_namedForced;    // by the question that stands open
};
