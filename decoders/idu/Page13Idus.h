#pragma once

#include "decoders/idu/PrtcIdu2.h"
#include "decoders/idu/PrtcIdu3.h"

#include <optional>

// The indoor units of the 13-byte families. Behind the pages of the four outdoor units come the summary pages, each
// with the communication counts of 15 units, and then the pages of the units themselves.
class Page13Idus
{
public:
    enum Kind { kOneAPage, kOneOrTwoAPage }; // of the two, g_bOneIduPerPage tells which

    // unitPages: of one outdoor unit, 3 or 4.
    Page13Idus(int unitPages, Kind kind);

    int FirstSummary() const { return 4 * m_unitPages; }
    bool IsSummary(int page) const { return page >= FirstSummary() && page <= FirstSummary() + m_unitPages; }

    void DecodePage(FrameBytes frame, int page); // from the first summary on
    void PostPage(int page);
    void PostAll();

private:
    int Number(int page) const { return page - (m_unitPages == 3 ? 115 : 120); }
    bool TwoAPage() const;

    int m_unitPages;
    std::optional<PrtcIdu2> m_idu2;
    PrtcIdu3 m_idu3;
};
