#pragma once

#include "record/DataLoad.h"
#include "record/DataSave.h"
#include "record/SystemSwap.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"
#include "ztlib/ZtSlider.h"

// What CDataFile asks of the main view.
enum RecorderCommand : int {
    kRecorderTick = 1,       // parameter: period of OnTick in ms; 0: no more
    kRecorderStopAfter = 2,  // parameter: ms until the recording is to be stopped; 0: never
    kRecorderEnded = 3,      // the engineer has closed the player's window
    kRecorderLiveTimers = 4, // parameter: 1 or 0, the timers that take and refresh the live values
    kRecorderRebuild = 5,
};

// Runs the recorder or the player, never both, and is the player's window. g_bRecording and g_bPlayback tell which.
class CDataFile : public CZtDialog
{
public:
    CDataFile();
    void SetNotifyTarget(Window* view, int message);

    // They ask for the file, and tell the engineer of a failure.
    bool StartRecording();
    bool StartPlayback(); // paused at the first row
    void Stop();
    void Abandon(); // at the end of the program: nothing is built anew
    // A row is written or posted. False: the recording has failed and is over, or the playback is at its end.
    bool OnTick();

    bool IsBusy() const { return m_job != Job::None; }
    bool IsRecording() const { return m_job == Job::Recording; }
    bool IsPlaying() const { return m_job == Job::Playback; }

    void SetPlaying(bool run);
    void SetSpeed(int index);
    void ShowRow();    // again, on empty pages
    bool ShowSystem(); // pages, decoder and labels of the recorded system anew
    // For the controls of the detail graphs, or back. A window that the engineer has moved stays where it is.
    void StandAside(bool aside);

    enum Number : int { kMinimise = 1000, kClose, kSlider = 1500, kPlay, kSlower, kFaster, kTime, kSpeed };

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnCommand(int number) override;
    void OnClose() override;
    void OnTimer(int id) override;
    Param OnMessage(int message, Param a, Param b) override;

private:
    enum class Job { None, Asking, Recording, Playback };

    void Tell(RecorderCommand command, Param value = 0);
    void TellLoadingError();
    void EndPlayback();
    void RestoreLiveState();
    void RunTicks(bool run);
    void OnSliderNotify(bool taken);
    void Seek();
    void ShowState();
    void TakePlace();

    Window* m_view = nullptr;
    int m_message = 0;
    Job m_job = Job::None;
    CDataSave m_recorder;
    CDataLoad m_player;
    SystemDescription m_live;
    bool m_waits = false; // with the first row of the recording
    int m_speed = 0;
    bool m_running = false;
    bool m_dragged = false; // the thumb has left the player's position
    bool m_aside = false;
    Point m_corner; // where the window was put
    ZtSheet m_sheet;
    CZtSlider m_slider;
};
