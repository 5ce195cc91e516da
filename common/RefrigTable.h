#pragma once

#include "common/Curve.h"

#include <string_view>

// Pressures and boiling temperatures of the refrigerant in the system, by the code of a pressure sensor.
//
// For 10-bit readings the arrays after the first two have 1024 entries: index them with the reading, or with 4 x an
// 8-bit code. Else they have 256 entries, indexed with the 8-bit code.
class CRefrigTable
{
public:
    // Fills the arrays for "R410A", "R22", "R407C", "R134A" or "R32", in any case. Another name leaves zeros: false.
    bool Build(std::string_view refrigerant, bool tenBit);
    void Clear() { *this = {}; }

    // At an 8-bit code, whatever the form of the arrays.
    int HighPressure8(int code) const { return m_aHighPressure[Entry(code)]; }
    int LowPressure8(int code) const { return m_aLowPressure[Entry(code)]; }
    float HighSatTemp8(int code) const { return m_aHighSatTemp[Entry(code)]; }

    Curve<int, 256> m_aFixedHighPressure; // kPa, full scale 7500 whatever the refrigerant; 8-bit code
    Curve<int, 256> m_aFixedLowPressure;  // kPa, full scale 3000
    Curve<float, 1024> m_aHighSatTemp;    // degrees C: condensing temperature
    Curve<float, 1024> m_aLowSatTemp;     // degrees C: evaporating temperature
    Curve<int, 1024> m_aHighPressure;     // kPa, gauge
    Curve<int, 1024> m_aLowPressure;      // kPa, gauge
    // A blend boils over a range of temperatures; K, 0 for the others. Subcooling counts from the condensing
    // temperature less this glide, the superheat of suction gas from the evaporating temperature plus that one.
    Curve<float, 1024> m_aHighGlide, m_aLowGlide;

private:
    int Entry(int code) const { return code >= 0 && code < 256 ? code * m_nEntriesPerCode : -1; }

    int m_nEntriesPerCode = 1;
};
