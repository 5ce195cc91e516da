#pragma once

#include "proto/State.h"

#include <array>
#include <string>

// Service transfers: the hub starts them, the controller ends them, the progress window's Cancel too.

// The hub tells the engineer of a silent unit; a file that cannot be written is told by its writer.
enum TransferFailure : int { kNoFailure, kUnitSilent, kFileNotWritten };
inline int g_TransferFailed = kNoFailure; // controller: why it has given up; hub kNoFailure at the start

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
inline int g_IduSerialIndex = 0; // decoder: indoor unit whose serial number is asked for next
inline int g_IduOpTimeCount = 0; // decoder: indoor units that the outdoor unit reports

// Product texts; decoders. Unit n stands at n - 1. Emptied when the model objects are made anew.
inline std::array<std::string, 4> g_OduModelText, g_OduSerialText, g_OduVersion;
inline std::array<std::string, 64> g_IduModelText, g_IduSerialText;
// PrtcPixo4, for its report.
inline int g_OduCapacity = 0;
inline std::string g_MainSwVersion, g_EepromSwVersion;

// A black box, a report or information about the units is being read.
bool AnyTransfer();
// Forgets all texts that the units of one model have reported.
void ClearReportedTexts();
