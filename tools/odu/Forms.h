#pragma once

#include "tools/odu/ControlForm.h"

// The tables of the control dialogs, each for one of the model types that the dialog serves.

// CRC-16 families: one frame a unit. Crc16Forms.cpp
ControlForm ODUControlVanta5(int type);
ControlForm ODUControlJorin(int type);
ControlForm ODUControlNerit5(int type);
ControlForm ODUControlQTC(int type);
ControlForm HRUControlKadri5(int type);

// 14-byte families: one frame a unit, and one for the relays. Page14Forms.cpp
ControlForm ODUControlVanta4(int type);
ControlForm ODUControlNerit4(int type);

// Gas heat pumps. GasHeatPumpForms.cpp
ControlForm ODUControlGHP3(int type);
ControlForm ODUControlGHP2(int type);

// 13-byte families: frames by kind of actuator. Page13Forms.cpp
ControlForm ODUControlVanta3(int type);
ControlForm ODUControlSingleP(int type);
