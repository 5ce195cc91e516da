#include "app/VAROView.h"

#include "app/MainFrame.h"
#include "app/ModelSelect.h"
#include "common/Messages.h"
#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "platform/ui/Application.h"
#include "platform/ui/Dialogs.h"
#include "platform/ui/Hint.h"
#include "proto/Alarms.h"
#include "proto/CommandState.h"
#include "proto/HelpPages.h"
#include "proto/ItemCollector.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "proto/SettingsFile.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"
#include "proto/UnitReports.h"
#include "record/DataFile.h"
#include "res/Looks.h"

#include <utility>

namespace
{
constexpr int kDrainPeriod = 500, kRefreshPeriod = kLiveSampleSeconds * 1000;

constexpr ZtLook kFileLook{
    .font = {Face::Sans, 9, 400}, .ground = Look::kGround, .insets = {0, 7, 0, 0}, .align = kAlignRight};
constexpr ZtLook kHelpLook{.picture = IDB_VWICON_HELP, .faces = 3};
constexpr ZtLook kIduControlLook{.picture = IDB_VWICON_CTRL, .faces = 3};
constexpr ZtLook kCaptureLook{.picture = IDB_VWICON_CAPTURE, .faces = 3};
constexpr ZtLook kAlarmLook{.picture = IDB_VWICON_ALARM, .faces = 3};
constexpr ZtLook kCheckPointLook{.picture = IDB_VWICON_AI, .faces = 3};
constexpr ZtLook kRecordLook{.picture = IDB_VWICON_SAVE, .faces = 3};

constexpr ZtRow kHeader[] = {
    {ZtKind::Label, CVAROView::kFileName, Rect::At(531, 30, 400, 25), &kFileLook},
    {ZtKind::Check, CVAROView::kRecord, Rect::At(950, 30, 0, 0), &kRecordLook},
    {ZtKind::Check, CVAROView::kCheckPoints, Rect::At(980, 30, 0, 0), &kCheckPointLook},
    {ZtKind::Check, CVAROView::kAlarm, Rect::At(1010, 30, 0, 0), &kAlarmLook},
    {ZtKind::Button, CVAROView::kCapture, Rect::At(1040, 30, 0, 0), &kCaptureLook},
    {ZtKind::Button, CVAROView::kIduControl, Rect::At(1070, 30, 0, 0), &kIduControlLook},
    {ZtKind::Button, CVAROView::kHelp, Rect::At(1100, 30, 0, 0), &kHelpLook},
};

constexpr struct {
    int button;
    const char* text;
} kHints[] = {{CVAROView::kRecord, "TXT_HINT_RECORD"},         {CVAROView::kCheckPoints, "TXT_HINT_CHECK_POINTS"},
              {CVAROView::kAlarm, "TXT_HINT_ALARM"},           {CVAROView::kCapture, "TXT_MENU1_1_CAPTURE"},
              {CVAROView::kIduControl, "TXT_MENU4_0_IDUCTRL"}, {CVAROView::kHelp, "TXT_MENU2_2_ERRNO"}};

constexpr Rect kPagePlace = Rect::At(6, 59, 1119, 699);

void OpenHelp(const std::string& path, int page = 0)
{
    if (path.empty()) // the engineer knows
        return;
    if (const std::string error = OpenDocument(path, page); !error.empty())
        TellText("TXT_HELP_ERR", error);
}
} // namespace

CVAROView::CVAROView() : m_data(std::make_unique<CDataFile>()) {}

CVAROView::~CVAROView()
{
    DestroyWindow(); // nobody may keep calling it
}

bool CVAROView::Create(Window* frame)
{
    if (!CreateWindow(WindowKind::Child, frame, Rect::At({0, 0}, CMainFrame::kPage)))
        return false;
    g_pView = this;
    g_AlarmListener = [this](const std::string& text) { m_alarms.Tell(*this, text); };
    g_NoteListener = [this](const std::string& text, NoteOf of) { m_notes.Tell(*this, text, of); };
    m_updater.emplace(*frame);
    g_ItemQueue.SetNotify(this, kItemsMessage);
    m_title.Create(this, 0, 0);
    m_status.Create(this, 1129, 32);

    m_tabs.Create(kTabs, this, {7, 33}, 0, TabLook(IDB_VWTAB_MAIN), 3);
    m_header.Create(*this, kHeader, GetText);
    for (const auto& hint : kHints)
        SetHint(*m_header.Any(hint.button), GetText(hint.text));
    m_seen.CreateWindow(WindowKind::Child, this, kPagePlace);
    m_pages.CreateWindow(WindowKind::Child, &m_seen, Rect::At({}, kPagePlace.Extent()));
    m_tools.Create(*this);
    m_data->SetNotifyTarget(this, kRecorderMessage);

    RebuildPages();
    PostSetupHeaderItems();
    OnItemMessages();
    RunTimers(true, true);
    if (g_bModelChosen && !g_bNoLink) // before this window stood, so its notice is lost
        ArmStartTimers();
    return true;
}

void CVAROView::OnDestroy()
{
    m_data->Abandon();
    StayAwake(false);
    g_ItemQueue.SetNotify(nullptr, 0);
    g_pView = nullptr;
    g_AlarmListener = nullptr;
    g_NoteListener = nullptr;
    m_updater->Stop();
    m_tools.Destroy();
    m_monitoring.reset();
    m_cycle.reset();
    m_graphs.reset();
    m_live.reset();
    m_header.Destroy();
}

void CVAROView::OnPaint(Canvas& canvas)
{
    canvas.Fill(Inside(), Look::kGround);
}

// On a low screen the menus, the tabs and the status stay where they are.
void CVAROView::OnSize(Size size)
{
    const int missing = CMainFrame::kPage.height - size.height;
    m_seen.Resize({kPagePlace.Width(), kPagePlace.Height() - missing});
    if (m_monitoring)
        m_monitoring->MakeLower(missing);
}

Param CVAROView::OnMessage(int message, Param a, Param b)
{
    switch (message) {
    case kCommandMessage:
        OnCommand(int(a));
        return 0;
    case kScrollMessage: // of the frame
        m_pages.Move({0, -int(a)});
        return 0;
    case kRecorderMessage:
        return OnRecorderCommand(int(a), b);
    case kNoticeMessage:
        return g_bRebuilding ? 0 : OnViewCommand(int(a), b);
    case kItemsMessage:
        return OnItemMessages();
    }
    return Window::OnMessage(message, a, b);
}

// ---- Items

Param CVAROView::OnItemMessages()
{
    if (g_bRebuilding)
        return 0;
    Drain(false);
    FollowUnits();
    if (m_tools.FollowVariant(*this))
        m_graphs->ClosePopups(); // the rows that they offer have moved
    NoticeGap();
    BlankSilentUnits();
    StayAwake(g_bRecording || AnyTransfer() || g_OduControlPending);
    if (g_bPlayback) // also a jump in a recording that stands still
        m_cycle->Refresh();
    return 1;
}

// again: the same values in other display units.
void CVAROView::Drain(bool again)
{
    ITEM_MSG item;
    while (g_ItemQueue.Pop(item)) {
        if (item.TestFlags(1)) { // malformed
            if (m_refused)
                m_refused(item);
            continue;
        }
        if (item.bMarker) {
            g_ItemQueue.ResetStored();
            continue;
        }
        const std::optional<UnitId> of = CItemCollector::ReporterOf(item);
        if (of && IsSilent(*of)) { // posted again, and from before
            if (item.nGroup == 1 && item.nSection == int(Section::IndoorUnits) && item.nColumn == 0)
                item.nUnit = kNormal; // its name stays
            else
                item.Blank();
        }
        if (g_ItemStore.ReportsFault(item)) // by its label, for a recording has no colours
            item.nUnit = kAlert;
        if (item.nGroup != 1)
            m_tools.Route(item);
        else if (item.nSection == 6)
            m_status.ShowInfoItem(item);
        else
            m_monitoring->RouteItem(item);
        if (item.status == 0) { // a window has taken it
            g_ItemStore.Store(item, of, again);
            g_ItemQueue.CountStored();
        } else if (m_refused) {
            m_refused(item);
        }
    }
}

// Whose values have become too old.
void CVAROView::BlankSilentUnits()
{
    std::vector<UnitId> silent = SilentUnits();
    for (const UnitId unit : silent)
        if (std::ranges::find(m_silent, unit) == m_silent.end())
            g_ItemStore.PostBlanks(unit);
    m_silent = std::move(silent);
    Drain(false);
}

// After a change of the display units no cell and no curve may keep values in the old ones.
void CVAROView::FollowUnits()
{
    const DISPLAY_UNITS before = std::exchange(m_units, g_Setup);
    if (before == m_units)
        return;
    m_monitoring->DisplayUnitsChanged(before);
    m_graphs->DisplayUnitsChanged(before);
    g_ItemStore.PostAgain();
    Drain(true);
    m_cycle->Refresh();
}

// ---- Pages

// Those of the page that is rebuilt. Without m_graphs the detail graphs begin anew too.
CMonitoring::Trends CVAROView::KeepCurves()
{
    if (!m_monitoring)
        return {};
    CMonitoring::Trends trends = m_monitoring->TakeTrends();
    m_graphs->ClosePopups();
    if (g_bPlayback && !m_live) {
        m_graphs->Show(false);
        m_live = {std::move(m_graphs), std::exchange(g_GraphItems, {}), std::move(trends),
                  std::exchange(m_units, g_Setup)};
        return {};
    }
    if (g_bPlayback) // another set of the same recording
        return trends;
    if (m_live) {
        m_graphs = std::move(m_live->page);
        g_GraphItems = std::move(m_live->items);
        trends = std::move(m_live->trends);
        m_units = m_live->units;
        m_live.reset();
        NoteBreak(); // nobody has listened meanwhile
        return trends;
    }
    const Source now{g_Proto.nModelType, g_Setup.bIduLink, g_Setup.Ref, g_Setup.Port};
    if (std::exchange(m_source, now) != now) {
        m_graphs.reset();
        return {};
    }
    m_graphs->ForgetOtherMachine();
    for (const CMonMiniGraph::History& trend : trends)
        if (trend.queue)
            trend.queue->ForgetOtherMachine();
    return trends;
}

void CVAROView::RebuildPages()
{
    const bool drain = HasTimer(kDrainTimer), refresh = HasTimer(kRefreshTimer);
    RunTimers(false, false);
    g_bRebuilding = 1;

    m_tabs.SetTab(0, nullptr);
    m_tabs.SetTab(2, nullptr);
    CMonitoring::Trends trends = KeepCurves();
    m_monitoring = std::make_unique<CMonitoring>();
    m_monitoring->Create(&m_pages, 0, 0, kPagePlace.Width(), kPagePlace.Height(), false);
    m_monitoring->GoOnWith(std::move(trends));
    OnSize(Place().Extent());
    m_tabs.SetTab(0, m_monitoring.get(), GetText("TXT_VWTAB_MONITORING"));
    CreateCyclePage();
    if (!m_graphs) {
        m_graphs = std::make_unique<CDetailGraph>();
        m_graphs->Create(&m_pages, 0, 0, kPagePlace.Width(), kPagePlace.Height(), false);
    }
    m_tabs.SetTab(2, m_graphs.get(), GetText("TXT_VWTAB_DETAILGRAPH"));
    if (m_live)
        m_live->page->ToFront(); // hidden; who looks for the page finds the other one first
    m_tools.Rebuild(*this);
    m_tools.Hide(Tool::ModelSelect); // would offer the model before
    m_status.ForgetUnit();
    g_bCheckPointView = 0; // their window has gone
    m_header.Check(kCheckPoints).SetCheck(false);

    g_bRebuilding = 0;
    RunTimers(drain, refresh);
    g_OduModelText = g_OduSerialText = {};
    g_IduModelText = g_IduSerialText = {};
}

void CVAROView::CreateCyclePage()
{
    m_tabs.SetTab(1, nullptr);
    m_cycle = std::make_unique<CCycleView>();
    m_cycle->Create(&m_pages, 0, 0, kPagePlace.Width(), kPagePlace.Height(), false);
    m_tabs.SetTab(1, m_cycle.get(), GetText("TXT_VWTAB_CYCLEVIEW")); // shown, it reads its values
}

void CVAROView::RefreshPages()
{
    m_monitoring->PushTrendSamples();
    m_graphs->PushSample();
    if (g_CycleViewRebuild == 0)
        return m_cycle->Refresh();
    // The unit has told which variant of its model it is.
    m_source.type = g_Proto.nModelType;
    UpdateMenus();
    CreateCyclePage();
    g_CycleViewRebuild = g_CycleViewRebuild < 3 ? g_CycleViewRebuild + 1 : 0;
}

void CVAROView::RunTimers(bool drain, bool refresh)
{
    KillTimer(kDrainTimer);
    KillTimer(kRefreshTimer);
    if (drain)
        SetTimer(kDrainTimer, kDrainPeriod);
    if (refresh)
        SetTimer(kRefreshTimer, kRefreshPeriod);
}

void CVAROView::ArmStartTimers()
{
    OnViewCommand(kViewArmUpdate, 1);
    OnViewCommand(kViewArmRecording, 1);
}

void CVAROView::OnTimer(int id)
{
    switch (id) {
    case kDrainTimer:
        OnItemMessages();
        break;
    case kRefreshTimer:
        g_ItemStore.SetTimeStamp(-1);
        RefreshPages();
        break;
    case kRecorderTimer:
        OnRecorderTick();
        break;
    case kStopTimer:
        OnStopTimer();
        break;
    case kUpdateTimer:
        KillTimer(kUpdateTimer);
        m_updater->CheckQuietly();
        break;
    case kAutoRecordTimer:
        if (!g_FirstCycleDone || g_LinkDown) // as after a playback: another machine may be there
            break;
        if (m_tools.IsShown(Tool::ModelSelect)) // while it records, OK would be refused there
            break;
        if (m_data->IsBusy() && !m_data->IsRecording()) // a file is being chosen or played
            break;
        KillTimer(kAutoRecordTimer);
        UpdateMenus(); // the unit may have reported what it can do
        if (g_Setup.PopUp && !g_bNoLink && !g_bRecording)
            ToggleRecording();
        break;
    }
}

// ---- Commands from other parts

Param CVAROView::OnViewCommand(int command, Param value)
{
    switch (command) {
    case kViewNewModel:
        m_header.Check(kAlarm).SetCheck(false); // the hub switches the error boxes on
        [[fallthrough]];
    case kViewRebuild:
        m_alarms.Forget(NoteOf::Machine, BreakNumber()); // the model may only have been confirmed anew
        m_notes.Forget(NoteOf::Machine);
        m_notes.Forget(NoteOf::Silence);
        RebuildPages();
        if (!g_bDisplayRunning) // the values of the other model must come
            PauseDisplay();
        UpdateMenus();
        break;
    case kViewTitle:
        UpdateMenus();
        break;
    case kViewMenu:
        OnMenuCommand(int(value >> 16), int(value & 0xFFFF));
        break;
    case kViewShowSpecial:
    case kViewShowHru: {
        const Tool tool = command == kViewShowHru ? Tool::HruList : Tool::SpecialIdu;
        if (value)
            m_tools.Show(tool, *this);
        else
            m_tools.Hide(tool);
        break;
    }
    case kViewArmUpdate:
        if (!g_Setup.UpdateServer.empty())
            SetTimer(kUpdateTimer, 20000);
        break;
    case kViewArmRecording:
        SetTimer(kAutoRecordTimer, 2000);
        break;
    case kViewLinkLost:
        if (g_bPlayback) // the link only rests
            break;
        if (const std::string names = m_tools.NameCommands().leftForced; !names.empty() && names != m_namedForced)
            MessageBoxF("%s%s", GetText("TXT_CTR_STAYS_FORCED_NO_LINK").c_str(), names.c_str());
        break;
    case kViewLinkBack:
        m_notes.Forget(NoteOf::Silence);
        m_tools.ForgetReads();
        break;
    case kViewEndRecording:
        if (m_data->IsRecording()) {
            ToggleRecording();
            TellText("TXT_RECORDING_ENDED");
        }
        break;
    case kViewReportItem:
        m_title.SetReportItemActive(value == 0);
        break;
    }
    return 1;
}

// What the question has named is told no more.
bool CVAROView::MayClose()
{
    CToolWindows::Commands commands = m_tools.NameCommands();
    if (g_EcuDtcClearRequest)
        commands.unsent += "\n    " + GetText("TXT_MONTAB_ECU_DTC");
    std::string files, text;
    for (const auto& [runs, path] : {std::pair(g_bRecording, g_DataFilePath),
                                     {g_BlackBoxMode, g_BlackBoxPath},
                                     {g_ItrMode, g_ItrPath},
                                     {g_ModelInfoPending, g_ModelInfoPath}})
        if (runs)
            files += "\n    " + FileNameOf(path);
    for (const auto& [heading, names] : {std::pair("TXT_CLOSE_SAVING", files),
                                         {"TXT_CLOSE_UNSENT", commands.unsent},
                                         {"TXT_CLOSE_FORCED", commands.forced},
                                         {"TXT_CLOSE_LEFT_FORCED", commands.leftForced}})
        if (!names.empty())
            text += GetText(heading) + names + "\n\n";
    m_namedForced = commands.leftForced;
    const bool may = text.empty() || AskYesNo(text + GetText("TXT_CLOSE_ANYWAY"));
    m_namedForced.clear();
    return may;
}

// ---- Menus and buttons

void CVAROView::OnMenuCommand(int menu, int item)
{
    if (menu < 0 || menu >= kMenus || item < 0 || item >= int(g_Menus[menu].items.size()))
        return;
    if (menu != kLabMenu || g_bLabMenu)
        g_Menus[menu].items[item].run(*this);
}

void CVAROView::OnCommand(int number)
{
    switch (number) {
    case kTabs:
        m_data->StandAside(m_graphs->IsShown());
        break;
    case kRecord:
        ToggleRecording();
        break;
    case kCapture:
        CaptureMain();
        break;
    case kIduControl:
        OpenIduControl();
        break;
    case kHelp:
        OpenManualAtError();
        break;
    case kAlarm:
        g_bAlarmPopup = !m_header.Check(kAlarm).GetCheck();
        m_alarms.Show(false);
        break;
    case kCheckPoints:
        SwitchCheckPoints();
        break;
    }
}

void CVAROView::CaptureMain()
{
    const DateTime now = NowLocal();
    const std::string name =
        Format("VARO_%04d%02d%02d_%02d%02d%02d.png", now.year, now.month, now.day, now.hour, now.minute, now.second);
    const std::string path = JoinPath(ProgramFolder(), name);
    TellText(Snapshot().Save(path) ? "TXT_FILE_SAVED" : "TXT_FILE_NOT_SAVED", path);
}

void CVAROView::RefreshModel()
{
    if (m_data->IsPlaying()) {
        m_data->ShowSystem();
        m_data->ShowRow();
        return;
    }
    if (RefusedWhileForcing())
        return;
    g_IdentifyCount = g_CycleViewRebuild = g_CycleCount = g_FirstCycleDone = 0;
    g_ItemStore.PostBlanks(); // a unit that has gone would stay on the pages
    m_tools.ForgetReads();
    Drain(false);
    if (g_Parser.CreateModelObjects() == CProtoParser::kNoObjects)
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
}

void CVAROView::PauseDisplay()
{
    g_bDisplayRunning = !g_bDisplayRunning;
    BeginGap();
    PostToStatus(kStoppedLine, !g_bDisplayRunning);
    ShowRecorderState();
}

void CVAROView::OpenManual()
{
    OpenHelp(GetManualPath());
}

void CVAROView::OpenManualAtError()
{
    OpenHelp(GetManualPath(), GetErrorHelpPage(g_nCurrentError));
}

void CVAROView::OpenEcuGuide()
{
    OpenHelp(GetEcuErrorGuidePath());
}

void CVAROView::ChooseModel()
{
    if (!CModelSelect::IsRefused() && g_Parser.BeginChoice())
        OpenTool(Tool::ModelSelect);
}

void CVAROView::OpenIduControl()
{
    IduWindow window = CurrentModel().protocol.iduWindow;
    if (window == IduWindow::IfReported)
        window = g_bSinglePIduControl ? IduWindow::Older : IduWindow::Refused;
    switch (window) {
    case IduWindow::Older:
        OpenTool(Tool::IduControl);
        break;
    case IduWindow::Newer:
        OpenTool(Tool::NewIduControl);
        break;
    case IduWindow::Ghp3:
        OpenTool(Tool::GhpIduControl);
        break;
    default:
        TellText("TXT_IDUCONTROL_ERR");
        break;
    }
}

void CVAROView::SwitchCheckPoints()
{
    CZtCheck& check = m_header.Check(kCheckPoints);
    if (!CurrentModel().Has(Feature::CheckPoints)) {
        check.SetCheck(false);
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
    }
    g_bCheckPointView = check.GetCheck();
    if (g_bCheckPointView)
        m_tools.Show(Tool::CheckPoints, *this);
    else
        m_tools.Hide(Tool::CheckPoints);
}
