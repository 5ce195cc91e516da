#pragma once

#include "common/Messages.h"
#include "common/Settings.h"

#include <string>

// What the parts of the program share, each thing once. The comment says who writes it; everybody may read it.
// All of it belongs to the main thread. By topic: SystemState.h, LinkState.h, TransferState.h, CommandState.h, and here
// the run of the program.

// Puts all of it, and all that folders have added with OnResetState, to its start values. Every test begins with
// it.
void ResetState();
// A folder's own state that lives as long as the program takes part in ResetState.
void OnResetState(void (*reset)());
struct ResetWith {
    explicit ResetWith(void (*reset)()) { OnResetState(reset); }
};

// ---- The run of the program

enum RunMode : int { kRunMonitoring = 0, kRunRecordings = 2, kRunManualDownload = 3, kRunProgramUpdate = 4 };

inline int g_RunMode = kRunMonitoring; // run-mode dialog
inline int g_bModelChosen = 0;         // hub, model dialog
inline int g_bNoLink = 0;              // hub: 1 while only recordings are viewed
inline int g_bLabMenu = 0;             // settings: the laboratory menu is there
inline int g_bHighVersion = 1;         // folder on the update server
inline int g_UpdateAccepted = 0;       // download windows: a finished download was accepted
inline int g_bDisplayRunning = 1;      // view: pages reach the decoder
inline int g_bPlayback = 0;            // player: a recording feeds the pages; nothing is sent to a unit
inline int g_bRecording = 0;           // recorder
inline int g_bRecordingLoaded = 0;     // player: it holds a recording
inline int g_bAlarmPopup = 0;          // hub 1 at a new model, alarm button: error boxes are shown
inline int g_bCheckPointView = 0;      // check-point button: check points are judged and shown
inline int g_nCurrentError = 0;        // status panel: the error that the outdoor unit reports

// ---- Recordings

constexpr int kLiveSampleSeconds = 2;
inline int g_SampleSeconds = kLiveSampleSeconds; // from row to row of the graphs; player: the period of the recording
inline std::string g_DataFilePath;               // name of the recording, without folder and extension
inline std::string g_RecordFolder;               // empty: "Data" under the program folder
