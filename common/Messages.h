#pragma once

#include "platform/core/Receiver.h"

#include <atomic>
#include <string>
#include <string_view>

// How the parts below the windows reach the engineer and the main window.

// View commands and status notices share this number; see the lists below.
constexpr int kNoticeMessage = kUserMessage + 100;
// To the main view: the recorder and the player report.
constexpr int kRecorderMessage = kUserMessage + 101;
// To the main view: the item queue is to be emptied.
constexpr int kItemsMessage = kUserMessage + 102;

// Category 0 of the status panel; categories 1 to 5 carry 1 or 0 for their line.
enum LinkStatus : int {
    kLinkAlive = 0x8000,
    kBadLineFrame = 0x8001, // indoor-unit line, 17-byte page, "V" packet
    kBadReply = 0x8002,     // Modbus reply, page out of order
    kBadChecksum = 0x8003,
    kSuspended = 0x8004, // a rebuild or a playback runs
    kNoPort = 0x8005,
    kPortInUse = 0x8006,   // by another program
    kPortRefused = 0x8007, // the user has no right to it
    kNoAnswer = 0x8FFF,
};
enum StatusLine : int { kRecordingLine = 1, kPlaybackLine, kFaultLine, kControlLine, kStoppedLine };

enum ViewCommand : int {
    kViewRebuild = 0,
    kViewTitle = 1,
    kViewNewModel = 3,    // rebuild and refresh
    kViewMenu = 4,        // parameter: menu * 65536 + item; posted
    kViewShowSpecial = 5, // window of the special indoor units; parameter 0: hide
    kViewShowHru = 6,     // window of the heat-recovery units; the same
    kViewArmUpdate = 7,
    kViewArmRecording = 8,
    kViewReportItem = 11, // parameter 0 or 1
    kViewLinkLost = 12,
    kViewEndRecording = 13, // another machine hangs at the port
    kViewLinkBack = 14,     // perhaps with another machine; posted
};

// Null while the window does not exist. Set by the windows themselves.
inline Receiver* g_pView = nullptr;
inline Receiver* g_pStatus = nullptr;
// 1 while the pages are built anew: view and status panel get nothing. Written by start-up and by the view.
// The receive thread reads it too.
inline std::atomic<int> g_bRebuilding = 0;

void PostToStatus(int category, int code);
Param SendToView(int command, Param value);
void PostToView(int command, Param value);

// A box with OK. Opens when the handling of the present message has ended; one at a time.
[[gnu::format(printf, 1, 2)]] void MessageBoxF(const char* format, ...);
// The same with a text of Lang.ini, by its key, and names or the like in the next line.
void TellText(std::string_view key, std::string_view names = {});
// Who shows it: the windows; tests collect the texts.
void SetMessageTeller(void (*teller)(const std::string& text));
