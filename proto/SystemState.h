#pragma once

#include "proto/State.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// The connected system: which model it is, how many units it has, and what the decoders tell others about them.

// Kinds of indoor units.
enum IduKind : int { kOrdinary, kAWHP, kDXC, kFAU, kGHU, kWHU, kCASCADE, kSHOWCASE };

struct SYSTEM_INFO { // identification, model dialog, settings; the player puts in its own
    int UnitOfIDU = 0;
    int UnitOfODU = 0;
    int UnitOfHRU = 16;
    std::array<int, 8> SpecialIduCount{}; // by kind, 1 to 7: the most ever seen; indoor-unit decoders
};
inline SYSTEM_INFO g_System;

// Whose value this is among those in one cell, both from 0: an outdoor unit with two circuits has two there.
inline int OduOfValue(int value, int values)
{
    return values > g_System.UnitOfODU ? value * g_System.UnitOfODU / values : value;
}

struct PROTO_INFO {
    int nModelType = -1; // SetModelType, decoders on identification. -1: none
};
inline PROTO_INFO g_Proto;

// What the model can do, its limits and its link: CurrentModel() in Model.h.

// ---- What the decoders tell others about the units

// A check that a unit runs on itself: 1 running or passed, 2 failed, else nothing. No decoder knows their bytes.
struct SELF_CHECK {
    int nState = 0, nResult = 0;
};

struct ODU_STATUS {
    int nMode = 0;                                            // 0 off, 1 cooling, 2 heating
    float fEvaporating = 0, fCondensing = 0, fOutdoorAir = 0; // degrees C; the first two NaN: no page has told
    float fHighGlide = 0;  // K by which liquid is colder than fCondensing when it has just formed
    int nInverter[2] = {}; // compressor traces; these and the next -1: no page has told
    int nFan[2] = {};      // fan traces * 10
    int nMainEev = 0, nSubEev = 0, nSubcoolEev = 0, nFourthEev = 0;
    int nInjectionEev[2] = {};
    std::string text[2];
    SELF_CHECK aSensorCheck[3]; // discharge, pipe, subcooling
};
inline std::array<ODU_STATUS, 4> g_OduStatus; // outdoor-unit decoders; unit 0 is the master

// Outdoor-unit decoders: an error line for each unit that has an error. The status panel shows them in turn.
struct ODU_ERRORS {
    std::vector<std::string> texts;
    std::size_t turn = 0;
    std::int64_t since = 0; // ms
};
inline ODU_ERRORS g_OduErrors;

// What an indoor unit is set to do, also while it idles at its set temperature. Numbered as its mode bits.
enum class IduMode { Unknown = -1, Stop, Cool, Heat, Fan };

// Whether the system has a unit at an address, whatever number of units the engineer has entered.
enum class IduPresence { Unknown, Absent, There };

// What an indoor unit was told last, as long as its reports may be older than that.
struct IDU_LAST_ORDER {
    IduMode mode = IduMode::Unknown; // there is none
    int nFan = 0;
    std::int64_t sent = 0; // ms
    bool overtook = false; // another one before it was not reported yet, so a report that agrees may be older than both
    // It was cut short, or the link was lost, so it may not have arrived; or somebody may have switched the unit since.
    bool inDoubt = false;
    int gap = 0; // when it was sent
};

struct IDU_STATUS {
    float fAir = 0; // degrees C; 300: no value
    int nMode = 0;  // 255: no value yet
    int nFan = 0;
    int nCentral = 0;                   // address of the central control
    int nCapacity = 0;                  // code; PrtcIdu4 only
    bool newCapacityCodes = false;      // it tells them
    IduMode runMode = IduMode::Unknown; // until the unit has reported
    SELF_CHECK valveCheck;
    IduPresence presence = IduPresence::Unknown; // this and all below: IduOrders.h
    bool counted = false;                        // the system has counted it once
    IDU_LAST_ORDER order = {};
    std::int64_t switched = 0; // ms; when it last told of a change that nobody here had ordered
};
inline std::array<IDU_STATUS, 65> g_IduStatus;                  // indoor-unit decoders; unit n stands at n
inline std::array<int, 65> g_SpecialIduKind;                    // indoor-unit decoders; unit n stands at n
inline std::array<std::array<int, 65>, 8> g_SpecialIduList;     // by kind, entries from 1: addresses in order
inline std::array<std::array<int, 64>, 8> g_SpecialIduPlayList; // by kind, entries from 0: those of the recording
inline int g_bAltCapacityTable = 0; // indoor-unit decoders, player: the capacities are newer codes
inline int bExistNEWHRU = 0;        // heat-recovery decoders: a unit of the newer kind is there
inline int g_bCoolerSide = 0;       // combination decoders, for the diagram: the first outdoor unit is the cooler
inline int g_DataVersion = 0;       // single packages: version of their pages; the player puts in its own
inline int g_bChillerLevels = 0;    // turbo decoder, player: Turbo1C reports two levels in place of flows
inline int g_GhpCtRange = 0;        // gas heat pumps: other than 0 is current table 2

// Combination units: diagnoses by outdoor unit and check point, 0 none, 1 to 6. The decoder writes them while the
// check-point button is on; one stays until its value is found good again, or is judged by other rules.
inline std::array<std::array<int, 12>, 4> g_CheckPointResult;
