#pragma once

#include "controllers/blackbox/BlackBoxTable.h"

// The black box of each controller class, and the frames that make one record.

// One frame of 187 bytes for all outdoor units: BlackBoxGen5.cpp
extern const BlackBoxTable kBlackBoxVanta5, kBlackBoxVanta5AR, kBlackBoxKadri5, kBlackBoxKadri5AR;
extern const BlackBoxTable kBlackBoxVantaJorin, kBlackBoxNerit4A, kBlackBoxSystemBoiler;

// BlackBoxCircuits.cpp
extern const BlackBoxTable kBlackBoxQTCPixo, kBlackBoxQTCShell2; // a frame of 63 bytes for each of one or two units
extern const BlackBoxTable kBlackBoxVIZ2;                        // one frame of 64 bytes

// The master's two halves, then a frame for each slave: BlackBoxGHP3.cpp
extern const BlackBoxTable kBlackBoxGHP3;

// ---- The 14-byte link: frames of 44 bytes

// BlackBoxCompact.cpp
extern const BlackBoxTable kBlackBoxSKadri; // a frame for each outdoor unit
extern const BlackBoxTable kBlackBoxPixo4;  // one frame
extern const BlackBoxTable kBlackBoxJorin2; // a frame for each side: heat pump, cooler

// BlackBoxWater.cpp
extern const BlackBoxTable kBlackBoxNerit4Kadri, kBlackBoxMchillerWater; // four frames
extern const BlackBoxTable kBlackBoxMchillerVanta;                       // one frame

// Four frames: BlackBoxGHP2.cpp
extern const BlackBoxTable kBlackBoxGHP2;

// Replies of the 13-byte link: BlackBoxPage13.cpp
extern const BlackBoxTable kBlackBoxPage13; // eight a record
extern const BlackBoxTable kBlackBoxOrbel4; // ten
