#pragma once

#include "decoders/idu/PrtcIdu2.h"
#include "decoders/idu/PrtcIdu3.h"
#include "proto/FrameCodes.h"

#include <optional>

// The indoor units of the 13-byte families. Their own pages have the numbers of the link. The summaries are counted
// from 0, like the pages of the outdoor units.
class Page13Idus
{
public:
    enum Kind { kOneAPage, kOneOrTwoAPage }; // of the two, g_bOneIduPerPage tells which

    // unitPages: of one outdoor unit, 3 or 4.
    Page13Idus(int unitPages, Kind kind);

    int FirstSummary() const { return page13::FirstSummary(m_unitPages) - page13::kFirstPage; }
    bool IsSummary(int page) const { return page >= FirstSummary() && page <= FirstSummary() + m_unitPages; }

    void DecodePage(FrameBytes frame, int page); // from the first summary on
    void PostPage(int page);
    void PostAll();

private:
    int Number(int page) const { return page - page13::LastSummary(m_unitPages); }
    bool TwoAPage() const;

    int m_unitPages;
    std::optional<PrtcIdu2> m_idu2;
    PrtcIdu3 m_idu3;
};
