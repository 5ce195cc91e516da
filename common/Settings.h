#pragma once

#include <string>

// The engineer's units, of all values that he sees.
struct DISPLAY_UNITS {
    int Temp = 0;   // 0 C, 1 F
    int Press = 0;  // 0 kPa, 1 psi, 2 kgf/cm2
    int Flux = 0;   // 0 m3/h, 1 gal/m
    int Calory = 0; // 0 kW, 1 kBtu/h
    friend bool operator==(const DISPLAY_UNITS&, const DISPLAY_UNITS&) = default;
};

// The settings of the program as they stand in VARO.ini, and a few of the link that are not stored.
// Written by the settings reader, the dialogs for model, recording and units, and the hub; read by everybody.
struct SETUP_INFO : DISPLAY_UNITS {
    std::string Model1;      // product family
    std::string Model2;      // model within the family
    std::string Ref;         // refrigerant
    std::string Distributor; // texts about the site, for reports
    std::string Installer;
    std::string ModelName;
    std::string SiteName;
    int bIduLink = 0; // key Connect. 0: outdoor unit's service connector, 1: indoor-unit line
    std::string Port;
    int nBaudRate = 0;        // in use now; not stored
    int bBaudSwitched = 0;    // 1: the speed of the indoor-unit line is settled; not stored
    int Times = 0;            // recording: minutes, 0 = no limit
    int Period = 0;           // recording: seconds, even, 2 to 180
    int PopUp = 0;            // 1: recording begins by itself after the first complete data set
    int nTold = 0;            // check of the frame in which the unit has told its numbers; 0: none
    std::string UpdateServer; // key Server of section Update; empty: no update check
};
inline SETUP_INFO g_Setup;

// Below 2 gives 2; else the next lower even number, at most 180.
int NormalizeSavePeriod(int period);
