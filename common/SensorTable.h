#pragma once

#include "common/Curve.h"

// The characteristics of the sensors, by 8-bit code. The ends of a thermistor's curve (codes 0 and 255: a short or
// open sensor) are marks, not temperatures.

// Tenths of a degree C, falling.
extern const Curve<int, 256> g_PipeSensorTable; // rises from code 0 to 1
extern const Curve<int, 256> g_AirSensorTable;
extern const Curve<int, 256> g_SuctionSensorTable;
extern const Curve<int, 256> g_WidePipeSensorTable;
extern const Curve<int, 512> g_PairSensorTable; // two sensors: 256 codes each, the second is g_WidePipeSensorTable

// Whole degrees C, falling.
extern const Curve<int, 256> g_DischargeSensorTable;
extern const Curve<int, 256> g_HighRangeSensorTable;  // power module
extern const Curve<int, 256> g_HighRangeSensorTable2; // heat sink

// Degrees C, falling: the air and the pipe curve at two decimals.
extern const Curve<double, 256> g_IduAirSensorTable;
extern const Curve<double, 256> g_IduPipeSensorTable;

// Heat sinks and power modules, degrees C, rising.
extern const Curve<int, 256> g_RisingSensorTable;
extern const Curve<double, 256> g_RisingDoubleSensorTable;
extern const Curve<int, 256> g_RisingSensorTable2;
extern const Curve<int, 256> g_RisingSensorTable3;
extern const Curve<int, 256> g_RisingSensorTable4;

// Currents, amperes, rising.
extern const Curve<double, 256> g_CurrentSensorTable;   // 0 at code 255
extern const Curve<double, 256> g_PressureSensorTableB; // wide range
extern const Curve<int, 512> g_CentiSensorTable;        // both in hundredths, 256 codes each

extern const Curve<double, 512> g_PercentSensorTable; // percent, two runs of 256 codes

// Air of a showcase, tenths of a degree C, falling, by 12-bit code from the first to the last.
constexpr int kShowcaseAirFirst = 1228;
constexpr int kShowcaseAirLast = 3832;
extern const Curve<int, kShowcaseAirLast + 1> g_ShowcaseAirSensorTable;

// The sensor curves of one decoder: degrees C, amperes or percent, by code. The builder of its family fills the arrays
// that the family reads; the others stay 0. An array of 1024 entries is indexed by a 10-bit reading (or 4 x an 8-bit
// code) after BuildGen5 and BuildSupplement, and by an 8-bit code after the others.
class CSensorTable
{
public:
    void Clear();

    void BuildOrbel4();
    void BuildIdu();        // indoor units
    void BuildSupplement(); // after the family's own: heat-recovery and current generation
    void BuildSingleP();
    void BuildSingleT();
    void BuildVanta3();
    void BuildUnitary();
    void BuildJorin();
    void BuildOrbel3();
    void BuildVanta2();
    void BuildNerit2();
    void BuildGen4();
    void BuildGhp();
    void BuildPixo();
    void BuildNeritPixo();
    void BuildJorin2();
    void BuildGen5();

    Curve<float, 256> m_aAux1; // power module
    Curve<float, 256> m_aAux2; // power module, other sensor
    Curve<float, 256> m_aAux3;
    Curve<float, 1024> m_aPipe;
    Curve<float, 1024> m_aAir;
    Curve<float, 256> m_aIduPipe;
    Curve<float, 256> m_aIduAir;
    Curve<float, 256> m_aIduPipe2; // pipes of the heat-recovery units
    Curve<float, 512> m_aPair;
    Curve<float, 1024> m_aPipeFine; // 10-bit
    Curve<float, 1024> m_aDischarge;
    Curve<float, 1024> m_aSuction;
    Curve<double, 256> m_dAux1; // heat sink
    Curve<double, 256> m_dAux2; // heat sink, other sensor
    Curve<double, 256> m_dAux3;
    Curve<double, 256> m_dAux4; // heat sink
    Curve<double, 256> m_dAux5;
    Curve<float, 256> m_aIduAux;
    Curve<float, 256> m_aIduDischarge;
    Curve<float, 256> m_aIduSuction;
    Curve<double, 256> m_dIduAux1;
    Curve<double, 256> m_dIduAux2; // heat sink
    Curve<float, 512> m_aPercent;
    Curve<double, 256> m_dCurrent;
    Curve<double, 256> m_dAux6; // current, wide range

private:
    void CopyThermistors();
};
