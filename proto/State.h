#pragma once

#include "common/Messages.h"
#include "common/Settings.h"

#include <array>
#include <cstdint>
#include <string>

// What the parts of the program share, each thing once. The comment says who writes it; everybody may read it.
// All of it belongs to the main thread.

// Puts everything here, and all that folders have added with OnResetState, to its start values. Every test begins with
// it.
void ResetState();
// A folder's own state that lives as long as the program takes part in ResetState.
void OnResetState(void (*reset)());
struct ResetWith {
    explicit ResetWith(void (*reset)()) { OnResetState(reset); }
};

// ---- The connected system

// Kinds of indoor units.
enum IduKind : int { kOrdinary, kAWHP, kDXC, kFAU, kGHU, kWHU, kCASCADE, kSHOWCASE };

struct SYSTEM_INFO { // identification, model dialog, settings; the player puts in its own
    int UnitOfIDU = 0;
    int UnitOfODU = 0;
    int UnitOfHRU = 16;
    std::array<int, 8> SpecialIduCount{}; // by kind, 1 to 7: the most ever seen; indoor-unit decoders
};
inline SYSTEM_INFO g_System;

struct PROTO_INFO {
    int nModelType = -1; // 0 to 71; SetModelType, decoders on identification. -1: none
};
inline PROTO_INFO g_Proto;

// What the model can do, its limits and its link: CurrentModel() in Model.h.

// ---- The run of the program

inline int g_RunMode = 0;          // run-mode dialog: 0 monitoring, 2 recordings, 3 manual, 4 program update
inline int g_bModelChosen = 0;     // hub, model dialog
inline int g_bNoLink = 0;          // hub: 1 while only recordings are viewed
inline int g_bLabMenu = 0;         // settings: the laboratory menu is there
inline int g_bHighVersion = 1;     // folder on the update server
inline int g_UpdateAccepted = 0;   // download windows: a finished download was accepted
inline int g_bDisplayRunning = 1;  // view: pages reach the decoder
inline int g_bPlayback = 0;        // player: a recording feeds the pages; nothing is sent to a unit
inline int g_bRecording = 0;       // recorder
inline int g_bRecordingLoaded = 0; // player: it holds a recording
inline int g_bAlarmPopup = 0;      // hub 1 at a new model, alarm button: error boxes are shown
inline int g_bCheckPointView = 0;  // check-point button: check points are judged and shown
inline int g_nCurrentError = 0;    // status panel: the error that the outdoor unit reports

// ---- The link

constexpr int kRxFrameSize = 4096;
inline std::array<std::uint8_t, kRxFrameSize> g_RxFrame{}; // controllers, hub: the frame in hand
inline int g_LinkAlive = 0;        // controllers 1 at a good frame, 0 at an error; hub 0 when the unit is silent
inline int g_UnansweredCount = 0;  // controllers: requests since the last decoded page
inline int g_CycleCount = 0;       // controllers; view (0 at a refresh, 222 after the automatic recording start)
inline int g_FirstCycleDone = 0;   // controllers: first complete data set
inline int g_IdentifyCount = 0;    // decoders: identification pages accepted; model dialog 0
inline int g_CycleViewRebuild = 0; // decoders 1 at identification; view counts it up
inline int g_nRxSkip = 0;          // hub: bytes skipped on the hunt for an identity frame, over the whole run
inline int g_bOneIduPerPage = 0;   // 13-byte controllers, PrtcOrbel3: one indoor unit on a page, else two

// ---- Service transfers: the hub starts them, the controller ends them, the progress window's Cancel too

inline int g_TransferFailed = 0; // controller: it has given up; hub 0 at the start

inline int g_BlackBoxMode = 0, g_BlackBoxRecord = 0, g_BlackBoxSubPage = 0, g_BlackBoxPart = 0;
inline std::string g_BlackBoxPath;
inline int g_ItrMode = 0;
inline int g_ItrInfoRead = 0; // CtrlPixo4 reads serial numbers for the report
inline int g_ItrPageKind = 0, g_ItrPageIndex = 0;
inline int g_ItrCarryHigh = 0; // byte of report page 246 that page 247 needs
inline std::string g_ItrPath;
inline std::array<std::string, 210> g_ItrText; // report builders; emptied when the model objects are made anew
inline int g_ProductInfoRead = 0;
inline int g_ProductInfoPage = 0; // decoder: asked for next, 100 to 103
inline int g_ItrAfterProductInfo = 0;
inline int g_ModelInfoPending = 0; // the list of models and serial numbers is written when the read ends
inline std::string g_ModelInfoPath;
inline int g_IduOpTimeRead = 0;
inline int g_IduOpTimeIndex = 0; // decoder: indoor unit asked for next
inline int g_IduOpTimeCount = 0; // decoder: indoor units that the outdoor unit reports

// Product texts; decoders. Unit n stands at n - 1. Emptied when the model objects are made anew.
inline std::array<std::string, 4> g_OduModelText, g_OduSerialText, g_OduVersion;
inline std::array<std::string, 64> g_IduModelText, g_IduSerialText;

// ---- Recordings

inline std::string g_DataFilePath; // name of the recording, without folder and extension
inline std::string g_RecordFolder; // empty: "Data" under the program folder

// ---- What the decoders tell others about the units

struct ODU_STATUS {
    int nMode = 0;                                            // 0 off, 1 cooling, 2 heating
    float fEvaporating = 0, fCondensing = 0, fOutdoorAir = 0; // degrees C
    int nInverter[2] = {};                                    // compressor traces
    int nFan[2] = {};                                         // fan traces * 10
    int nMainEev = 0, nSubEev = 0, nSubcoolEev = 0, nFourthEev = 0;
    int nInjectionEev[2] = {};
    std::string text[2];
};
inline std::array<ODU_STATUS, 4> g_OduStatus; // outdoor-unit decoders; unit 0 is the master

struct IDU_STATUS {
    float fAir = 0; // degrees C; 300: no value
    int nMode = 0;  // 255: no value yet
    int nFan = 0;
    int nCentral = 0;  // address of the central control
    int nCapacity = 0; // code; PrtcIdu4 only
};
inline std::array<IDU_STATUS, 65> g_IduStatus;                  // indoor-unit decoders; unit n stands at n
inline std::array<int, 65> g_SpecialIduKind;                    // indoor-unit decoders; unit n stands at n
inline std::array<std::array<int, 65>, 8> g_SpecialIduList;     // by kind, entries from 1: addresses in order
inline std::array<std::array<int, 64>, 8> g_SpecialIduPlayList; // by kind, entries from 0: those of the recording
inline int g_bAltCapacityTable = 0; // indoor-unit decoders 1; hub and rebuild of the pages 0: newer capacity codes
inline int bExistNEWHRU = 0;        // heat-recovery decoders: a unit of the newer kind is there
inline int g_bCoolerSide = 0;       // combination units: the cooler reports
inline int g_GhpCtRange = 0;        // gas heat pumps: other than 0 is current table 2

// Combination units: diagnoses by outdoor unit and check point, 0 none, 1 to 6. The decoder writes them while the
// check-point button is on; one stays until its value is found good again.
inline std::array<std::array<int, 12>, 4> g_CheckPointResult;

// ---- Commands: the control windows write them, the controllers send them. See ControlRequests for who clears what.

struct IDU_COMMAND {
    int nSelected = 0; // other than 0: addressed
    int nSetTemp = 22; // 16 to 30 degrees C
    int nMode = 0;     // numbers of the window that serves the model type
    int nCurMode = 0;  // mode that a stopped unit keeps; PrtcIdu5
    int nFan = 0;      // 1 low, 2 middle, 3 high
};
inline std::array<IDU_COMMAND, 64> g_IDUCommand; // unit n stands at n - 1

constexpr std::uint8_t kEndOfGroups = 31;
// Groups of ten (0: units 1 to 9) for the 13- and 14-byte families; the rest holds 31.
inline std::array<std::uint8_t, 8> g_IDUCommandGroups{31, 31, 31, 31, 31, 31, 31, 31};
// Groups of eight for the CRC-16 families.
inline std::array<std::uint8_t, 9> g_IDUCommandGroups8{31, 31, 31, 31, 31, 31, 31, 31, 31};

struct IDU_EEV_TABLE {
    std::array<std::uint8_t, 8> aGroupCode{31, 31, 31, 31, 31, 31, 31, 31}; // groups of eight to send
    struct Entry {
        int nSelect = 0, nValue = 0;
    };
    std::array<Entry, 64> aEntry; // unit n stands at n - 1
};
inline IDU_EEV_TABLE g_IduEevTable; // changes with every click in the window; RaiseEevRequest sends it

// What the valve table can command, in the order in which it is served: "Original", "1pulse", "SC/SH TGT", "RPM",
// "Drain Pump with RPM".
enum class EevKind : int { Original, Pulse, Correction, FanSpeed, DrainPump };
constexpr int kEevKinds = 5;
struct IDU_EEV_ORDER {
    IDU_EEV_TABLE table; // as it stood when the engineer gave the command
    int number = 0;      // another one: the walk over the groups begins anew
};
inline std::array<IDU_EEV_ORDER, kEevKinds> g_IduEevOrders; // by kind

struct HRU_RECORD {
    int nZoningBits = 0; // bit 3 = pipe 1 ... bit 0 = pipe 4
    int nPipeCount = 0;
    int nOperation = 0; // 0 off, 1 cooling, 2 heating, 3 mixed
    int aStoredIdu[4][8] = {};
    int aSetIdu[4][8] = {}; // addresses of the central control, by pipe
};
inline std::array<HRU_RECORD, 16> g_HRUTable; // unit n stands at n - 1
inline int g_nHruCoolOnly = 0, g_nHruHeatOnly = 0;
inline int g_nHruSetIndex = 0;                      // from 0
inline int g_nHruSetPipes = 0, g_nHruSetZoning = 0; // bit 3 = pipe 1 ...

// Requests by slot: a window raises one, the controller clears it when it has gone out often enough,
// and the window clears it when it closes.
struct REQUEST {
    int first = 0, second = 0;
};
inline std::array<REQUEST, 10> g_ControlRequest;
enum : int {
    kHruFrames = 2,   // first: heat-recovery control frames. second: coil cycle of the chillers (1 runs, 5 finished)
    kEevOriginal = 3, // second: valve table, "Original". first: a step of the absorption chiller has reached its target
    kEevPulse = 4,    // first: "1pulse". second: "RPM"
    kDrainPump = 5,   // first: "Drain Pump with RPM". second: 1 pump on, 0 release
    kIduFrames = 6,   // first: "SC/SH TGT". second: indoor-unit commands over the outdoor-unit link
    kHruPages = 8,    // first: system page. second: unit page
    kFineTables = 9,  // first: single packages ask for the fine refrigerant tables
};
inline int g_OduControlPending = 0;     // outdoor-unit control frames wait in the controller
inline int g_DefrostOilRequest = 0;     // defrost or oil return is to be sent once
inline int g_SpecialCommandPending = 0; // single packages
inline int g_bSinglePIduControl = 0;    // type 12: the unit takes indoor-unit commands
inline int g_bSinglePFaultDiag = 0;     // single-package decoder: the unit has the fault diagnosis
// Gas heat pumps: page requests with the keys A to F.
inline int g_MiscInfoRequest = 0, g_EcuNameRequest = 0, g_EcuStateRequest = 0;
inline int g_EcuDtcRequest = 0, g_EcuNgRequest = 0, g_EcuDtcClearRequest = 0;

// Outputs that the engineer forces: entry u is 1 while that output of outdoor unit u is forced.
struct ODU_FORCE_MARKS {
    std::array<int, 4> aInverter{}, aTviEev{}, aEev{}, aFan{}, aViEev{}, aScEev{};
};
inline ODU_FORCE_MARKS g_OduForceMarks;

// Positions of the chiller actuators: entry 0 is the target that the engineer types, the others come from the decoder.
inline std::array<int, 16> g_ChillerActuators;

// Sends g_IduEevTable as it stands now. A command of another kind that is still on its way goes on.
void RaiseEevRequest(EevKind kind);
int& EevRequest(EevKind kind); // its place in g_ControlRequest
// A command for the expansion valves and fans of the indoor units waits.
bool AnyEevRequest();
// Anything waits that a control window wants to be sent.
bool AnyControlRequest();
// Forgets all commands that wait.
void ClearControlRequests();
// A black box, a report or information about the units is being read.
bool AnyTransfer();
// Forgets all texts that the units of one model have reported.
void ClearReportedTexts();
