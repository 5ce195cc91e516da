#include "controllers/families/Page13Cycle.h"

#include "proto/FrameCodes.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

#include <algorithm>

using namespace page13;

namespace
{
constexpr int kMostUnits = 4, kMostIdus = 64, kMostHrus = 16;
constexpr int kFirstHruPage = 191, kFirstHruPairPage = 141;
constexpr int kHruAddress = 64; // + n: heat-recovery unit n, for the decoder too
constexpr int kSecondHalf = 8;  // of a page with two units

int UnitsAPage()
{
    return g_bOneIduPerPage ? 1 : 2;
}

int PagesFor(int units)
{
    return (units + UnitsAPage() - 1) / UnitsAPage();
}

// A command for the last unit that was entered reaches all of its group of ten, so it has to be known whether there are
// more of them, and what they do.
int LastIduToCount(int entered)
{
    return std::min({entered / 10 * 10 + 9, CurrentModel().most.idu, kMostIdus});
}

int LastIduToRead(int entered)
{
    int last = entered;
    for (int n = entered + 1; n <= LastIduToCount(entered); ++n)
        if (g_IduStatus[n].presence == IduPresence::There)
            last = n;
    return last;
}
} // namespace

int Page13Cycle::Length(Stage stage) const
{
    const int idus = std::clamp(g_System.UnitOfIDU, 0, kMostIdus);
    const int mostSummaries = m_pages.ofUnit + 1;
    switch (stage) {
    case kUnits:
        return m_pages.ofUnit * std::clamp(g_System.UnitOfODU, 1, kMostUnits);
    case kSummaries:
        if (m_pages.allSummariesWhenFew && idus < kIdusOfSummary)
            return mostSummaries;
        return std::min((LastIduToCount(idus) + kIdusOfSummary - 1) / kIdusOfSummary, mostSummaries);
    case kIdus:
        return PagesFor(LastIduToRead(idus));
    case kHrus:
        return m_pages.hru ? PagesFor(std::clamp(g_System.UnitOfHRU, 0, kMostHrus)) : 0;
    }
    return 0;
}

bool Page13Cycle::Advance()
{
    for (++m_step; m_step >= Length(m_stage); m_step = 0)
        m_stage = m_stage == kHrus ? kUnits : Stage(m_stage + 1);
    return m_stage == kUnits && m_step == 0;
}

int Page13Cycle::Page() const
{
    const int first[] = {kFirstPage, FirstSummary(m_pages.ofUnit), LastSummary(m_pages.ofUnit) + 1,
                         g_bOneIduPerPage ? kFirstHruPage : kFirstHruPairPage};
    return first[m_stage] + m_step;
}

int Page13Cycle::FirstUnitOnPage() const
{
    return UnitsAPage() * m_step + 1;
}

int Page13Cycle::DecoderPage() const
{
    return m_stage == kHrus ? kHruAddress + FirstUnitOnPage() : m_stage == kIdus ? Page() : Page() - kFirstPage;
}

bool Page13Cycle::IsAnswer(FrameBytes reply) const
{
    const int unit = FirstUnitOnPage();
    if (m_stage == kIdus) // six bits of address: unit 64 says 0
        return reply.bits(0, 0, 6) == unit % kMostIdus &&
               (g_bOneIduPerPage || reply.bits(kSecondHalf, 0, 6) == (unit + 1) % kMostIdus);
    if (m_stage == kHrus)
        return reply[0] == kHruAddress + unit &&
               (g_bOneIduPerPage || reply.bits(kSecondHalf, 0, 7) == kHruAddress + unit + 1);
    return reply[0] == Page();
}

bool Page13Cycle::IsStray(FrameBytes reply) const
{
    return m_stage <= kSummaries && (reply[0] < kFirstPage || reply[0] > LastSummary(m_pages.ofUnit));
}
