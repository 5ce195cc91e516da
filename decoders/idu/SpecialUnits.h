#pragma once

#include "common/RefrigTable.h"
#include "common/SensorTable.h"
#include "proto/Decoder.h"
#include "proto/ItemTable.h"
#include "proto/SystemState.h"

#include <span>

// One line of the indoor-unit table, as the unit reports it. Temperatures are sensor codes.
struct IDU_ROW {
    int address = 0;      // 0: has not reported yet
    bool fresh = false;   // the control windows have not been told of its last report yet
    int kind = kOrdinary; // IduKind
    int mode = 0;         // bit 0 cooling, bit 1 heating, bit 2: conditions now
    int run = 0, fan = 0;
    int capacity = 0, factor = 0; // capacity code; the Davedu and the Vizudi multiply it
    Reported<int> eev;
    Reported<int> air, pipeIn, pipeOut;
    Reported<int> humidity, lock; // not every link carries them
    int gapTarget = 0;
    int marker = 0; // kind of the page that came last
    int error = 0;
    int central = 0; // address of the central control
    ErrorMemory told;

    // A unit that has just started tells its mode before it has measured anything.
    bool HasMeasured() const { return air || pipeIn || pipeOut; }
};

// What the special kinds report on top.
struct IDU_DETAIL {
    bool auxiliary = false; // its auxiliary frame has come, and since the last gap
    int error = 0;          // SHOWCASE
    int gapTarget = 0;

    // DXC, FAU
    int aircon = 0, vent = 0;
    int outdoorAir = 0, returnAir = 0;
    int suction = 0; // CASCADE too

    // WHU, CASCADE, AWHP
    int waterPump = 0, flowSwitch = 0, relay1 = 0, relay2 = 0, threeWay = 0, twoWay = 0, fourWay = 0;
    int fcu = 0, heater = 0, heaterWaterMode = 0, tankHeater = 0;
    int tempChoice = 0, airOutTarget = 0;
    int heatWaterActive = 0, heatWaterTarget = 0;
    int waterIn = 0, waterOut = 0, heatWater = 0, heaterOut = 0;

    // CASCADE, AWHP: a compressor of their own
    int hotGas = 0, fanHeatSink = 0, sumpHeater = 0;
    int cascadeError = 0;
    ErrorMemory told; // its errors
    int highPressure = 0, lowPressure = 0, discharge = 0, heatSink = 0;
    int inputCurrent = 0, compCurrent = 0, compVoltage = 0; // raw
    int compTarget = 0, compTrace = 0;
    int eev = 0;

    // SHOWCASE; temperatures in tenths of a degree C
    int operation = 0, refrigeration = 0, defrost = 0, troubleDefrosting = 0;
    int controller = 0;
    Reported<int> airTemp, defrostTemp, pipeInTemp, pipeOutTemp, targetTemp, thermoGap;
};

// The special units have a table of their own: a block of columns for each kind, one column with the labels and one for
// each unit. What the rows are depends on the decoder.
enum SpecialVariant : unsigned {
    kIdu2 = 1,
    kIdu3 = 2,
    kIdu4 = 4,
    kIdu4Tank = 8, // with a heater in the storage tank
    kIdu5 = 16,
    kBoiler = 32, // system boiler
    kBoilerR134A = 64,
};

struct SpecialUnit {
    int address;
    const IDU_ROW& row;
    const IDU_DETAIL& d;
    const CSensorTable& sensor;
    const CRefrigTable& match;

    float Air(int code) const { return sensor.m_aIduAir[code]; }
    float Pipe(int code) const { return sensor.m_aIduPipe[code]; }
};

// The rows of a kind below its header; none for a kind that the decoder does not know.
std::span<const Row<SpecialUnit>> SpecialBlock(int kind, SpecialVariant variant);
