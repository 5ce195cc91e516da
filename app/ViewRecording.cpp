#include "app/VAROView.h"

#include "common/Messages.h"
#include "platform/core/Clock.h"
#include "record/DataFile.h"

#include <algorithm>

// The main view's share of recording and playback: its button, its menu items and the timers.

void CVAROView::ToggleRecording()
{
    if (m_data->IsRecording()) {
        m_data->Stop();
    } else if (!g_bNoLink && m_data->StartRecording()) {
        OnItemMessages();
        m_data->OnTick();
    }
    ShowRecorderState();
}

void CVAROView::TogglePlayback()
{
    if (m_data->IsPlaying()) {
        m_data->Stop();
    } else if (m_data->StartPlayback()) {
        PostToStatus(0, kSuspended);
    }
    ShowRecorderState();
}

// Always that of the recorder, whatever a click has made of the button.
void CVAROView::ShowRecorderState()
{
    m_header.Check(kRecord).SetCheck(m_data->IsRecording());
    m_header.Label(kFileName).SetText(m_data->IsRecording() || m_data->IsPlaying() ? g_DataFilePath : "");
    UpdateMenus();
}

Param CVAROView::OnRecorderCommand(int command, Param value)
{
    switch (command) {
    case kRecorderTick:
        KillTimer(kRecorderTimer);
        if (value != 0 && m_data->IsRecording())
            RunTimers(true, true); // the graphs keep step with the rows
        if (value != 0)
            SetTimer(kRecorderTimer, int(value));
        break;
    case kRecorderStopAfter:
        KillTimer(kStopTimer);
        m_stopAt = NowMs() + value;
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
    if (m_data->IsRecording())
        OnItemMessages(); // the row holds all that has come by now
    if (!m_data->OnTick())
        ShowRecorderState();
    else if (m_data->IsPlaying())
        RefreshPages();
}

void CVAROView::OnStopTimer()
{
    constexpr std::int64_t kDay = 24 * 60 * 60 * 1000; // a timer counts less than a month
    KillTimer(kStopTimer);
    if (const std::int64_t left = m_stopAt - NowMs(); left > 0)
        SetTimer(kStopTimer, int(std::min(left, kDay)));
    else if (m_data->IsRecording())
        ToggleRecording();
}
