#pragma once

#include "proto/FrameBytes.h"

// How the pages of a class of the 13-byte link are numbered.
struct Page13Pages {
    int ofUnit = 3;                   // pages of an outdoor unit: 3 or 4
    bool allSummariesWhenFew = false; // with less than 15 indoor units; with more, only those that are begun
    bool hru = false;                 // heat-recovery units follow the indoor units

    bool operator==(const Page13Pages&) const = default;
};

// Which page is asked for next, by the counts of g_System and by g_bOneIduPerPage. FrameCodes.h has their numbers.
//
// In a large system the numbers of the stages run into each other, so the stage is kept beside the number.
class Page13Cycle
{
public:
    enum Stage { kUnits, kSummaries, kIdus, kHrus };

    explicit Page13Cycle(const Page13Pages& pages) : m_pages(pages) {}
    bool operator==(const Page13Cycle&) const = default; // the same page

    void Restart() { m_stage = kUnits, m_step = 0; }
    bool Advance(); // true: it has come back to its start

    bool Exists() const { return m_step < Length(m_stage); } // the system still has this page
    Stage CurrentStage() const { return m_stage; }
    int Step() const { return m_step; } // within the stage, from 0
    int Page() const;
    int DecoderPage() const;
    bool IsAnswer(FrameBytes reply) const;
    // Neither this page of the outdoor units nor another one of them is meant.
    bool IsStray(FrameBytes reply) const;

private:
    int Length(Stage stage) const;
    int FirstUnitOnPage() const;

    Page13Pages m_pages;
    Stage m_stage = kUnits;
    int m_step = 0;
};
