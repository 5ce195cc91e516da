#pragma once

#include "proto/FrameBytes.h"
#include "proto/Reported.h"

#include <array>

class CVFrameParser;

// One heat-recovery unit. Pipes and list positions count from 0.
struct HRU_INFO {
    int address = 0; // 1 to 16; 0: nothing has come yet
    int kind = 0;    // 0 Gen II, 1 Gen IV, 2 Gen V
    // Pipe search
    int searchEnable = 0, main = 0, searching = 0, searchEnd = 0, searchStep = 0;
    int searchedIdu = 0;
    // The newest kind tells its readings in a frame of their own.
    Reported<int> setIdu;
    Reported<int> subcoolEev;                  // pulses
    std::array<int, 8> pipeState{};            // 0 off, 1 cooling, 2 heating, 3 fan
    std::array<Reported<int>, 8> middleEev;    // 0 to 3
    Reported<int> liquidPipe, pipeIn, pipeOut; // sensor codes
    int listPipe = 0;                          // whose list has come last on the indoor-unit line
    std::array<std::array<int, 8>, 8> idu{};   // by pipe: addresses of its indoor units, 0 none
};

// Heat-recovery units 1 to 16 and their table (group 7), a column each. As soon as one of the newest kind is there, the
// table has rows for eight pipes. Layouts of the frames stand in HeatRecovery.cpp.
class HeatRecovery
{
public:
    static constexpr int kUnits = 16;
    // The number of the unit that has this address, which is also its page on the indoor-unit line; 0: none.
    static int NumberAt(int address);

    // generation: of the outdoor unit, 2, 4 or 5. The older ones have shorter tables.
    explicit HeatRecovery(int generation);

    void DecodeCommandPage(FrameBytes frame); // command code 42
    void DecodePage110(FrameBytes frame);     // 14-byte link
    void DecodePage111(FrameBytes frame);     // 14-byte link, newest kind
    void DecodeBlock(FrameBytes block);       // 13-byte link
    void DecodeLineFrame(FrameBytes frame);   // indoor-unit line
    void SetHruAttributeData(const CVFrameParser& packet);

    void SetHRUMultiLang() const;
    void SetHruSection(int n); // column of unit n
    void SetHruSections();     // all of them

private:
    // The record to be filled. Null: there is no such unit, or nothing but zeros has come of it.
    HRU_INFO* Reports(int number, bool told = true);
    unsigned Layout() const;
    void PostColumn(int n) const;

    int m_generation;
    std::array<HRU_INFO, kUnits + 1> m_unit{};
    std::array<int, kUnits + 1> m_shownKind{}; // kind when its column was posted last, -1: never
};
