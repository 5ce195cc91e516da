#pragma once

#include "proto/State.h"

#include <array>
#include <string>

// Service transfers. Services raises the flag of one (...Mode, ...Read), and the controller runs it and lowers the
// flag; so does Services at Cancel. A controller that needs the product texts raises that flag itself. The comments
// say who writes the rest, and behind "->" who reads it besides.

// The hub tells the engineer of a silent unit, or slave, whose values are missing in a whole file; a file that cannot
// be written is told by its writer.
enum TransferFailure : int { kNoFailure, kUnitSilent, kFileNotWritten, kSlaveSilent };
inline int g_TransferFailed = kNoFailure; // controller, Services: why it was given up -> progress window

inline int g_BlackBoxMode = 0, g_BlackBoxRecord = 0, g_BlackBoxSubPage = 0; // controller: asked for next
inline std::string g_BlackBoxPath;                                          // Services -> controller
inline int g_ItrMode = 0;
inline int g_ItrInfoRead = 0;                     // Page14Controller: it reads the indoor units' serial numbers
inline int g_ItrPageKind = 0, g_ItrPageIndex = 0; // Pixo4Controller: asked for next
inline int g_ItrCarryHigh = 0;                    // ReportPage13: byte of report page 246 that page 247 needs
inline std::string g_ItrPath;                     // Services -> report writers
inline std::array<std::string, 210> g_ItrText;    // report builders -> report writers
inline int g_ProductInfoRead = 0;
inline int g_ProductInfoPage = 0;     // decoder: asked for next, 100 to 103 -> controller
inline int g_ItrAfterProductInfo = 0; // Services: the report follows the read -> Crc16Controller
inline int g_ModelInfoPending = 0;    // Services: the list of models and serial numbers follows the read
inline std::string g_ModelInfoPath;   // Services
inline int g_IduOpTimeRead = 0;
inline int g_IduOpTimeIndex = 0; // decoder: indoor unit asked for next -> controller
inline int g_IduSerialIndex = 0; // decoder: the same for serial numbers -> controller
inline int g_IduOpTimeCount = 0; // decoder: the last indoor unit that can tell them -> controller, their window

// Product texts; decoders -> reports, the list of models. Unit n stands at n - 1. Emptied when the model objects are
// made anew, and before a report or a list reads them.
inline std::array<std::string, 4> g_OduModelText, g_OduSerialText, g_OduVersion;
inline std::array<std::string, 64> g_IduModelText, g_IduSerialText;
// The decoder of the compact units -> their report.
inline int g_OduCapacity = 0;
inline std::string g_MainSwVersion, g_EepromSwVersion;

// A black box, a report or information about the units is being read.
bool AnyTransfer();
// Forgets all texts that the units of one model have reported.
void ClearReportedTexts();
