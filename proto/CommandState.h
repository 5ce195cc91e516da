#pragma once

#include "proto/SystemState.h"

#include <array>
#include <cstdint>
#include <optional>

// Commands: the control windows write them, the controllers send them. Where it is otherwise, the
// comment says who writes, and behind "->" who reads.

struct IDU_COMMAND {
    int nSelected = 0; // other than 0: addressed; with a controller, until it has gone out often enough
    int nSetTemp = 22; // 16 to 30 degrees C
    int nMode = 0;     // numbers of the window that serves the model type
    int nCurMode = 0;  // mode that a stopped unit keeps; PrtcIdu5
    int nFan = 0;      // 1 low, 2 middle, 3 high
    // nMode as the unit will report it
    IduMode runMode = IduMode::Unknown;
    bool keepsMode = false; // he has chosen none: it is what the unit did
    // runMode, when the order has ended before it had gone out, until the unit cools or heats; IduOrder -> "all on"
    IduMode cutShort = IduMode::Unknown;
};
using IduCommands = std::array<IDU_COMMAND, 64>; // unit n stands at n - 1
inline IduCommands g_IDUCommand;
// BreakNumber when a controller has taken each: see ForgetSetTemperatures.
inline std::array<int, 64> g_IduCommandBreaks;
// nMode by IduMode: of the 13- and 14-byte families, the CRC-16 families and the gas heat pumps III.
using IduCodes = std::array<int, 4>;
inline constexpr IduCodes kOlderIduModes = {0, 2, 3, 1}, kNewerIduModes = {0, 1, 2, 3}, kGhpIduModes = {5, 0, 4, 2};

constexpr std::uint8_t kEndOfGroups = 31;
struct IDU_EEV_TABLE {
    std::array<std::uint8_t, 8> aGroupCode{31, 31, 31, 31, 31, 31, 31, 31}; // groups of eight to send
    struct Entry {
        int nSelect = 0, nValue = 0;
    };
    std::array<Entry, 64> aEntry; // unit n stands at n - 1

    std::uint8_t Selection(int group) const; // bit k: its entry k
};
inline IDU_EEV_TABLE g_IduEevTable; // filled by the window; RaiseEevRequest sends it

// What the valve table can command, in the order in which it is served: "Original", "1pulse", "SC/SH TGT", "RPM",
// "Drain Pump with RPM".
enum class EevKind : int { Original, Pulse, Correction, FanSpeed, DrainPump };
constexpr int kEevKinds = 5;
// One frame has the fans and the drain pumps of a group: an order of either kind replaces the other.
constexpr EevKind InSameFrame(EevKind kind)
{
    return kind == EevKind::FanSpeed ? EevKind::DrainPump : kind == EevKind::DrainPump ? EevKind::FanSpeed : kind;
}
struct IDU_EEV_ORDER {
    IDU_EEV_TABLE table; // as it stood when the engineer gave the command
    int number = 0;      // another one: the walk over the groups begins anew
    bool urgent = false; // else it releases what nobody knows to be forced
};
inline std::array<IDU_EEV_ORDER, kEevKinds> g_IduEevOrders; // by kind

struct HRU_RECORD {
    int nZoningBits = 0; // bit 3 = pipe 1 ... bit 0 = pipe 4
    int nPipeCount = 0;
    int nOperation = 0; // 0 off, 1 cooling, 2 heating, 3 mixed

    // What is entered in "Setup", which empties its fields when this is new.
    bool isNew = true;
    int aSetIdu[4][8] = {};            // addresses of the central control, by pipe
    int nSetPipes = 0, nSetZoning = 0; // bit 3 = pipe 1 ...

    // Since the link is there.
    bool hasPage = false;                          // the unit has got what was entered:
    int aStoredIdu[4][8] = {};                     // these addresses
    std::optional<std::array<int, 8>> reported[8]; // numbers of its indoor units, by pipe. Nothing: it has not told

    bool operator==(const HRU_RECORD&) const = default;
};
inline std::array<HRU_RECORD, 16> g_HRUTable; // unit n stands at n - 1
inline int g_nHruCoolOnly = 0, g_nHruHeatOnly = 0;
inline int g_nHruSetIndex = 0; // from 0

// Requests: a window raises one, the controller clears it when it has gone out often enough, and the window clears it
// when it closes.
struct CONTROL_REQUESTS {
    int hruFrames = 0; // heat-recovery control frames
    int hruSystemPage = 0, hruUnitPage = 0;
    int iduCommands = 0;              // over the outdoor-unit link
    std::array<int, kEevKinds> eev{}; // valve table, by kind: EevRequest
    int drainPumpOn = 0;              // 1 pump on, 0 release
};
inline CONTROL_REQUESTS g_ControlRequest;
inline int& g_HruControlRequest = g_ControlRequest.hruFrames;
inline int& g_HruSystemRequest = g_ControlRequest.hruSystemPage;
inline int& g_HruUnitRequest = g_ControlRequest.hruUnitPage;
inline int& g_IduCommandRequest = g_ControlRequest.iduCommands;
inline int& g_DrainPumpOn = g_ControlRequest.drainPumpOn;

// Outdoor-unit control frames wait in the controller. Forcing raises and lowers it, for the chillers CoilSteps and
// their window; EndCommands lowers it -> controllers, hub, Services, and the decoders for the status panel.
inline int g_OduControlPending = 0;
inline int g_OduStepArmed = 0;          // Forcing: a step is going to send them without an EXE -> hub, Services
inline int g_DefrostOilRequest = 0;     // defrost or oil return is to be sent once
inline int g_AmountRequest = 0;         // command queue: so often the amount of refrigerant still goes out
inline int g_SpecialCommandPending = 0; // single packages
inline int g_bSinglePIduControl = 0;    // no decoder knows its byte: the unit takes indoor-unit commands -> view
inline int g_bSinglePFaultDiag = 0;     // the same: the unit has the fault diagnosis -> menus
// Gas heat pumps: page requests with the keys A to F.
inline int g_MiscInfoRequest = 0, g_EcuNameRequest = 0, g_EcuStateRequest = 0;
inline int g_EcuDtcRequest = 0, g_EcuNgRequest = 0, g_EcuDtcClearRequest = 0;

// Single packages. The controller puts the request back to 0 when it has gone out often enough.
enum : int { kAutoCheckClear = 1, kAutoCheckSet = 2 };
inline int g_AutoCheckRequest = 0;
inline int g_AutoChecksSent = 0;           // of this request: the window begins at 0, the controller counts
inline int g_SingleUnitCode = 0;           // no decoder knows its byte: the kind of the unit -> their form
constexpr int kSingleWithValveFrame = 161; // this kind takes three control frames, the others two

// Outputs that the engineer forces: entry u is 1 while that output of outdoor unit u is forced. Forcing
// -> decoders, which colour the values.
struct ODU_FORCE_MARKS {
    std::array<int, 4> aInverter{}, aTviEev{}, aEev{}, aFan{}, aViEev{}, aScEev{};
};
inline ODU_FORCE_MARKS g_OduForceMarks;

// Positions of the chiller actuators: entry 0 is the target that the engineer types, the others come from the decoder.
inline std::array<int, 16> g_ChillerActuators;

// Sends g_IduEevTable as it stands now. A command of another kind that is still on its way goes on; one that is not
// urgent lets the others pass.
void RaiseEevRequest(EevKind kind, bool urgent = true);
int& EevRequest(EevKind kind);
// A command for the expansion valves and fans of the indoor units waits.
bool AnyEevRequest();
// Anything waits that a control window wants to be sent.
bool AnyControlRequest();
// Forgets all commands that wait, and what is forced.
void EndCommands();
// The same for new objects of the model: also what the engineer has selected, and what the unit has said that it takes.
void ClearControlRequests();
// The link was lost: what was sent to heat-recovery units may not have arrived, and another machine may be there.
void ForgetHruPipes();
// Asked by a window at the moment when the engineer gives a command. False: nothing can reach a unit now, he has been
// told why, and the window must raise no request.
bool MayCommand();
// The same for commands that only the outdoor unit takes or passes on.
bool MayCommandOutdoorUnit();
// Somebody may work at a unit that is forced. What would give it back, or leave no room on the line for its frames,
// waits until the control is closed. True: the engineer has been told.
bool RefusedWhileForcing();
// Asks a gas engine for what fills a table, which is emptied: what has come before is not the answer. But an engine
// that is forced refuses.
void AskEngine(int& request, int group, int section = 0);
