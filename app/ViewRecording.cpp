#include "app/VAROView.h"

#include "common/Messages.h"
#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/Alarms.h"
#include "proto/CommandState.h"
#include "proto/ProtoParser.h"
#include "record/DataFile.h"
#include "res/Colours.h"

#include <algorithm>

// The main view's share of recording and playback: its button, its menu items and the timers.

namespace
{
// "23:04" of today, with its date on another day.
std::string WallTime(const DateTime& time)
{
    const DateTime now = NowLocal();
    const std::string clock = Format("%02d:%02d", time.hour, time.minute);
    const bool today = time.day == now.day && time.month == now.month && time.year == now.year;
    return today ? clock : Format("%04d-%02d-%02d ", time.year, time.month, time.day) + clock;
}
} // namespace

void CVAROView::ToggleRecording()
{
    if (m_data->IsRecording()) {
        NoteGap();
        m_data->Stop();
    } else if (g_Parser.WaitsForChoice()) {
        TellText("TXT_ERROR_SETUP_MODEL");
    } else if (!g_bNoLink && m_data->StartRecording()) {
        if (!g_bDisplayRunning) // whoever records wants values
            PauseDisplay();
        OnItemMessages();
        m_data->OnTick();
    }
    ShowRecorderState();
}

void CVAROView::TogglePlayback()
{
    if (m_data->IsPlaying()) {
        m_data->Stop();
    } else if (!RefusedWhileForcing() && m_data->StartPlayback()) {
        PostToStatus(0, kSuspended);
    }
    ShowRecorderState();
}

// Always that of the recorder, whatever a click has made of the button.
void CVAROView::ShowRecorderState()
{
    m_header.Check(kRecord).SetCheck(m_data->IsRecording());
    const bool staysEmpty = m_data->IsRecording() && !g_bDisplayRunning;
    std::string text = m_data->IsRecording() || m_data->IsPlaying() ? g_DataFilePath : "";
    if (staysEmpty)
        text = GetText("TXT_RECORDING_PAUSED");
    else if (m_data->IsRecording() && !m_until.empty())
        text += ", " + m_until;
    m_header.Label(kFileName).SetTextColor(staysEmpty ? Look::kAlert : kBlack);
    m_header.Label(kFileName).SetText(text);
    UpdateMenus();
}

// The rows come in time, but while the computer sleeps.
void CVAROView::NoteGap()
{
    constexpr int kLate = 6000;
    const int period = g_Setup.Period * 1000;
    if (m_data->IsRecording() && NowMs() - m_tickAt >= period + std::max(period, kLate))
        TellNote(GetText("TXT_RECORDING_GAP") + ' ' + WallTime(m_tickTime) + " - " + WallTime(NowLocal()),
                 NoteOf::Recording);
    m_tickAt = NowMs();
    m_tickTime = NowLocal();
}

Param CVAROView::OnRecorderCommand(int command, Param value)
{
    switch (command) {
    case kRecorderTick:
        KillTimer(kRecorderTimer);
        if (value != 0 && m_data->IsRecording()) {
            m_tickAt = NowMs();
            m_tickTime = NowLocal();
            RunTimers(true, true); // the graphs keep step with the rows
        }
        if (value != 0)
            SetTimer(kRecorderTimer, int(value));
        break;
    case kRecorderStopAfter:
        KillTimer(kStopTimer);
        m_stopAt = NowMs() + value;
        m_until = value == 0 ? "" : GetText("TXT_RECORDING_UNTIL") + ' ' + WallTime(NowLocal(value / 1000));
        if (value != 0)
            OnStopTimer();
        break;
    case kRecorderEnded:
        ShowRecorderState();
        break;
    case kRecorderLiveTimers:
        if (value == 0)
            CloseControlWindows(); // as long as they find the controller that holds their commands
        RunTimers(value != 0, value != 0);
        break;
    case kRecorderRebuild:
        RebuildPages();
        break;
    }
    return 0;
}

void CVAROView::OnRecorderTick()
{
    if (m_data->IsRecording()) {
        NoteGap();
        OnItemMessages(); // the row holds all that has come by now
    }
    if (!m_data->OnTick())
        ShowRecorderState();
    else if (m_data->IsPlaying())
        RefreshPages();
}

void CVAROView::OnStopTimer()
{
    constexpr std::int64_t kDay = 24 * 60 * 60 * 1000; // a timer counts less than a month
    KillTimer(kStopTimer);
    const std::int64_t left = m_stopAt - NowMs();
    if (left > 0)
        SetTimer(kStopTimer, int(std::min(left, kDay)));
    if (left > 0 || !m_data->IsRecording())
        return;
    ToggleRecording();
    TellNote(GetText("TXT_RECORDING_TIME_UP") + ' ' + std::to_string(g_Setup.Times), NoteOf::Recording);
}
