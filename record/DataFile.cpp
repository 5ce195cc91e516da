#include "record/DataFile.h"

#include "common/Messages.h"
#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "proto/LinkState.h"
#include "proto/ProtoParser.h"
#include "proto/SettingsFile.h"
#include "proto/UnitReports.h"
#include "res/Looks.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace
{
constexpr struct {
    int factor, period;
} g_PlaybackSpeeds[] = {{1, 2000}, {2, 1000}, {4, 500}, {8, 250}, {16, 125}, {32, 62}, {64, 31}, {128, 15}};

constexpr int kSliderMessage = kUserMessage + 100;
constexpr int kSeekTimer = 100, kSeekDelay = 100;
// From the left edge of the view. At the first place the window covers no table, at the second no control of a graph.
constexpr int kOverTrendGraph = 275, kBesideDetailGraph = 796;

constexpr ZtLook kReading{.font = {Face::Latin, 10, 700}, .text = 0x2E2E2E, .ground = kWhite};
constexpr ZtLook kButton = ButtonLook(IDB_DFILE_BUTTON, 3);
constexpr ZtSliderLook kSliderLook{IDB_DFILE_SLIDER, 15, 22, 12, 1, 404};

constexpr ZtRow kRows[] = {
    {ZtKind::Button, CDataFile::kMinimise, Rect::At(434, 6, 0, 0), &kMinimiseLook},
    {ZtKind::Button, CDataFile::kClose, Rect::At(454, 6, 0, 0), &kCloseLook},
    {ZtKind::Label, CDataFile::kTime, Rect::At(30, 73, 78, 20), &kReading},
    {ZtKind::Label, CDataFile::kSpeed, Rect::At(125, 73, 25, 20), &kReading},
    {ZtKind::Button, CDataFile::kSlower, Rect::At(241, 71, 0, 0), &kButton, "TXT_BTN_SLOW"},
    {ZtKind::Button, CDataFile::kPlay, Rect::At(315, 71, 0, 0), &kButton, "TXT_BTN_PLAY"},
    {ZtKind::Button, CDataFile::kFaster, Rect::At(389, 71, 0, 0), &kButton, "TXT_BTN_FAST"},
};

// The unit is being asked who it is, and no column has a name yet. Or just after a playback or a refresh no unit has
// told yet what stands in the header. Some never do.
bool AwaitsHeader()
{
    constexpr int kLongest = 15'000;
    if (!g_Parser.CurrentDecoder())
        return true;
    const auto isSteady = [](int n) { return IsSteady(IduId(n)); };
    return SinceForgotten() < kLongest && StatusCell(kFirstVersionItem).Text().empty() && !IsSteady(OduId(0)) &&
           std::ranges::none_of(std::views::iota(1, g_System.UnitOfIDU + 1), isSteady);
}
} // namespace

CDataFile::CDataFile()
{
    m_player.onOtherSystem = [this] { ShowSystem(); };
}

void CDataFile::SetNotifyTarget(Window* view, int message)
{
    m_view = view;
    m_message = message;
}

void CDataFile::Tell(RecorderCommand command, Param value)
{
    if (m_view)
        m_view->Send(m_message, command, value);
}

// ---- Start and end

bool CDataFile::StartRecording()
{
    if (IsBusy())
        return false;
    m_job = Job::Asking; // timers go on behind the dialog
    if (!m_recorder.ShowSaveDialog(m_view)) {
        m_job = Job::None;
        if (m_recorder.HasError())
            MessageBoxF("%s Saving error!", m_recorder.ErrorFile().c_str());
        return false;
    }
    m_job = Job::Recording;
    m_waits = AwaitsHeader();
    g_bRecording = 1;
    Tell(kRecorderTick, m_waits ? 1000 : g_Setup.Period * 1000);
    if (g_Setup.Times != 0)
        Tell(kRecorderStopAfter, Param(g_Setup.Times) * 60000);
    PostToStatus(kRecordingLine, 1);
    return true;
}

bool CDataFile::StartPlayback()
{
    if (IsBusy())
        return false;
    m_job = Job::Asking;
    if (!m_player.ShowLoadDialog(m_view)) {
        m_job = Job::None;
        TellLoadingError();
        return false;
    }
    Tell(kRecorderLiveTimers, 0);
    g_ItemQueue.Notify();
    m_live = SystemDescription::Live();
    g_bPlayback = 1; // from here on the link is silent
    g_LinkAlive = 0;
    SystemDescription::Of(m_player.Header()).ApplyUnits();
    if (!ShowSystem()) {
        EndPlayback();
        m_job = Job::None;
        MessageBoxF("%s Loading error!", g_DataFilePath.c_str());
        return false;
    }
    m_job = Job::Playback;
    ShowRow();
    CreatePopup(m_view, 0, 0, false, true);
    TakePlace();
    Show();
    PostToStatus(kPlaybackLine, 1);
    return true;
}

bool CDataFile::ShowSystem()
{
    g_ItemStore.ClearAll();
    SystemDescription::Of(m_player.Header()).Apply();
    g_SampleSeconds = m_player.Header().setup.Period;
    Tell(kRecorderRebuild);
    if (g_Parser.CreateModelObjects() != 1)
        return false;
    PostRecordedCaptions(m_player.Header());
    return true;
}

void CDataFile::RestoreLiveState()
{
    m_player.Close();
    m_running = m_dragged = false;
    DestroyWindow();
    m_live.Apply();
    m_live.ApplyUnits();
    g_SampleSeconds = kLiveSampleSeconds;
    g_bPlayback = 0;
    if (m_live.OtherSaveOptions()) // nothing could be saved while the settings were those of the recording
        SaveSettings();
}

void CDataFile::EndPlayback()
{
    RestoreLiveState();
    g_ItemStore.ClearAll(); // the new pages begin with what stands there
    Tell(kRecorderLiveTimers, 1);
    Tell(kRecorderRebuild);
    g_Parser.CreateModelObjects();
    PostSetupHeaderItems();
    g_ItemQueue.Notify();
}

void CDataFile::Stop()
{
    if (!IsRecording() && !IsPlaying())
        return;
    Tell(kRecorderTick, 0);
    if (std::exchange(m_job, Job::None) == Job::Playback) {
        EndPlayback();
        PostToStatus(kPlaybackLine, 0);
        return;
    }
    if (std::exchange(m_waits, false) && g_Parser.CurrentDecoder())
        m_recorder.WriteRow(); // else its files would stay empty
    m_recorder.CloseFiles();
    g_bRecording = 0;
    Tell(kRecorderStopAfter, 0);
    PostToStatus(kRecordingLine, 0);
    if (!m_recorder.HasError())
        return;
    const DateTime now = NowLocal(); // the box may be read days later
    MessageBoxF("%s\n%04d-%02d-%02d %02d:%02d, %s", GetText("TXT_RECORDING_BROKEN").c_str(), now.year, now.month,
                now.day, now.hour, now.minute, m_recorder.ErrorFile().c_str());
}

void CDataFile::Abandon()
{
    if (IsPlaying())
        RestoreLiveState();
    else
        Stop();
    m_job = Job::None;
}

void CDataFile::TellLoadingError()
{
    if (m_player.HasError())
        MessageBoxF("%s Loading error!", m_player.ErrorFile().c_str());
}

// ---- Ticks

bool CDataFile::OnTick()
{
    if (IsRecording()) {
        if (m_waits ? AwaitsHeader() : !g_Parser.CurrentDecoder())
            return true;
        if (std::exchange(m_waits, false))
            Tell(kRecorderTick, g_Setup.Period * 1000);
        if (m_recorder.WriteRow())
            return true;
        Stop();
        return false;
    }
    if (!IsPlaying())
        return false;
    if (!m_running || m_slider.IsHolding())
        return true;
    const bool goesOn = m_player.Step();
    if (!goesOn) {
        SetPlaying(false);
        TellLoadingError();
    }
    ShowState();
    return goesOn;
}

void CDataFile::RunTicks(bool run)
{
    Tell(kRecorderTick, run ? g_PlaybackSpeeds[m_speed].period : 0);
}

void CDataFile::SetPlaying(bool run)
{
    if (!IsPlaying() || run == m_running)
        return;
    if (run && m_player.IsEnded()) {
        if (!m_player.Rewind())
            return TellLoadingError();
        ShowRow();
    }
    m_running = run;
    RunTicks(run);
    ShowState();
}

void CDataFile::SetSpeed(int index)
{
    if (!IsPlaying() || index < 0 || index >= int(std::size(g_PlaybackSpeeds)))
        return;
    m_speed = index;
    RunTicks(m_running);
    ShowState();
}

void CDataFile::ShowRow()
{
    if (IsPlaying())
        m_player.PostRow();
}

// ---- The window

void CDataFile::OnCreate()
{
    SetTitle("CSV Data View");
    SetBkImage(IDB_DIALOG_DATAFILE_BG);
    m_sheet.Create(*this, kRows, GetText);
    m_slider.Create(kSlider, this, 15, 50, kSliderLook);
    m_slider.SetNotify(kSliderMessage);
    m_slider.SetRange(0, m_player.GetEntryCount());
    ShowState();
}

void CDataFile::TakePlace()
{
    if (!m_view)
        return;
    const Rect page = m_view->ScreenPlace();
    m_corner = {page.left + (m_aside ? kBesideDetailGraph : kOverTrendGraph),
                std::min(page.bottom, ScreenSize().height) - GetHeight()};
    Move(m_corner);
}

void CDataFile::StandAside(bool aside)
{
    m_aside = aside;
    if (IsPlaying() && Place().Corner() == m_corner)
        TakePlace();
}

void CDataFile::OnDestroy()
{
    m_sheet.Destroy();
}

void CDataFile::ShowState()
{
    m_sheet.Label(kTime).SetText(m_player.GetTime());
    m_sheet.Label(kSpeed).SetText(std::to_string(g_PlaybackSpeeds[m_speed].factor));
    m_sheet.Button(kPlay).SetText(GetText(m_running ? "TXT_BTN_PAUSE" : "TXT_BTN_PLAY"));
    m_slider.SetPos(m_player.IsEnded() ? m_slider.GetMax() : m_player.GetEntry());
}

void CDataFile::OnCommand(int number)
{
    switch (number) {
    case kMinimise:
        Post(kMinimiseMessage);
        break;
    case kClose:
        Post(kCloseMessage);
        break;
    case kPlay:
        SetPlaying(!m_running);
        break;
    case kSlower:
        SetSpeed(m_speed - 1);
        break;
    case kFaster:
        SetSpeed(m_speed + 1);
        break;
    }
}

void CDataFile::OnClose()
{
    Stop();
    Tell(kRecorderEnded);
}

Param CDataFile::OnMessage(int message, Param a, Param b)
{
    if (message == kSliderMessage) {
        OnSliderNotify(b != 0);
    } else if (message == kScrollMessage && m_player.IsEnded()) {
        m_slider.ResetPos();
    } else if (message == kScrollMessage) {
        m_dragged = true;
        SetTimer(kSeekTimer, kSeekDelay);
    } else if (message == kMinimiseMessage && Parent()) {
        // Only a window without an owner has a button in the task bar, by which it comes back.
        const Rect place = Place();
        DestroyWindow();
        CreatePopup(nullptr, 0, 0, false);
        SetPlace(place);
        Show();
        Minimise();
    } else {
        return CZtDialog::OnMessage(message, a, b);
    }
    return 0;
}

void CDataFile::OnSliderNotify(bool taken)
{
    if (!taken)
        Seek();
    if (m_running)
        RunTicks(!taken);
}

void CDataFile::OnTimer(int id)
{
    if (id == kSeekTimer)
        Seek();
}

// The pages show the row whose time stands in the window.
void CDataFile::Seek()
{
    KillTimer(kSeekTimer);
    if (!IsPlaying())
        return;
    if (std::exchange(m_dragged, false)) {
        if (m_player.SeekRow(std::min(m_slider.GetPos(), m_player.GetEntryCount() - 1)))
            ShowRow();
        else if (m_slider.IsHolding())
            m_dragged = true; // told once, where the thumb is let go
        else
            TellLoadingError();
    }
    ShowState();
}
