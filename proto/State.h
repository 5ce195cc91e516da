#pragma once

#include "common/Messages.h"
#include "common/Settings.h"

#include <string>

// What the parts of the program share, each thing once. The comment says who writes it, and behind "->" who
// reads it besides.
// All of it belongs to the main thread. By topic: SystemState.h, LinkState.h, TransferState.h, CommandState.h,
// ForcedState.h, and here the run of the program.

// Puts all of it, and all that folders have added with OnResetState, to its start values. Every test begins with
// it.
void ResetState();
// Only what the units have told, and what they were told: another machine hangs at the port.
void ForgetUnits();
// A folder's own state that lives as long as the program takes part in ResetState.
void OnResetState(void (*reset)());
struct ResetWith {
    explicit ResetWith(void (*reset)()) { OnResetState(reset); }
};

// ---- The run of the program

enum RunMode : int { kRunMonitoring = 0, kRunRecordings = 2, kRunManualDownload = 3, kRunProgramUpdate = 4 };

inline int g_RunMode = kRunMonitoring; // run-mode dialog; hub, when a model is chosen after a download -> main window
inline int g_bModelChosen = 0;         // hub, model dialog -> settings, main window
inline int g_bNoLink = 0;              // hub: 1 while only recordings are viewed -> menus, view, MayCommand
inline int g_bLabMenu = 0;             // settings: the laboratory menu is there -> menus, model dialog, decoders
inline int g_UpdateAccepted = 0;       // updater: a finished download was accepted
inline int g_bDisplayRunning = 1;      // view: pages reach the decoder -> controllers, control windows
inline int g_bPlayback = 0;            // player: a recording feeds the pages, nothing is sent -> all
inline int g_bRecording = 0;           // recorder -> menus, view
inline int g_bRecordingLoaded = 0;     // player: it holds a recording -> hub, decoders
inline int g_bAlarmPopup = 0;          // hub 1 at a new model, alarm button: errors open boxes -> decoders
inline int g_bCheckPointView = 0;      // check-point button, hub 0 at a new model -> decoders, which judge them
inline int g_nCurrentError = 0;        // status panel: the error that it shows -> view, for the manual

// ---- Recordings

constexpr int kLiveSampleSeconds = 2;
inline int g_SampleSeconds = kLiveSampleSeconds; // player: from row to row -> graphs
inline std::string g_DataFilePath;               // recorder, player: its name without folder and extension -> view
inline std::string g_RecordFolder;               // recorder, player; empty: "Data" under the program folder
