#pragma once

#include "controllers/report/ReportTable.h"

// The test-run report of each controller class.

// Pages 1 to 7 of 32 bytes: ReportGen5.cpp
extern const ReportTable kReportFull;    // CtrlVanta5, CtrlKadri5
extern const ReportTable kReportFullAR;  // CtrlVanta5AR, CtrlKadri5AR
extern const ReportTable kReportGHP3;    // CtrlGHP3
extern const ReportTable kReportCompact; // CtrlVantaJorin, CtrlNerit4A, CtrlQTCPixo, CtrlQTCShell2, CtrlVIZ2
extern const ReportTable kReportSKadri;  // CtrlSKadri, whose pages have 31 bytes

// Pages 1 to 7 of 31 bytes: ReportPage14.cpp
extern const ReportTable kReportPage14; // CtrlGHP2, CtrlMchillerVanta, CtrlMchillerWater

// Pages 243 to 255 of the 13-byte link: ReportPage13.cpp
extern const ReportTable kReportVanta2; // CtrlVanta2, CtrlNerit2, CtrlNeritPixo, CtrlNerit2Kadri
extern const ReportTable kReportPixo, kReportOrbel4;
