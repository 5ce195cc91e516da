#pragma once

// Names of units and keys of texts that several parts show.

enum Quantity { kTemperatureUnit, kPressureUnit, kFlowUnit, kCapacityUnit, kMassUnit };
// choice: as in the settings.
const char* GetUnitName(int quantity, int choice);
float KgToLbs(float kilograms);
// Rounded up; 0 when b is 0.
int CeilDiv(int a, int b);

const char* GetModeName(int mode);    // heat-recovery tables: "OFF", "COOL", "HEAT", "WIND"
const char* GetFanStepText(int step); // "10" to "490"

// Keys of texts by the code that a unit reports; only its low byte counts.
const char* GetFddStateKey(int code);
const char* GetFddModeKey(int code);
const char* GetFddResultKey(int code);
const char* GetFddResultKey2(int code); // compact families
const char* GetEevReportKey(int code);
const char* GetReportMessageKey(int code);
