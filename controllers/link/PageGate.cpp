#include "controllers/link/PageGate.h"

#include "proto/Decoder.h"
#include "proto/ItemPosting.h"
#include "proto/SystemState.h"

#include <algorithm>

namespace
{
// The pages of many special units fill the queue between two ticks of the view, and labels that it drops never come
// again.
void PostPage(Decoder& decoder, FrameBytes frame, PageId page)
{
    if (g_ItemQueue.GetCount() > CItemPosting::kLimit / 2)
        g_ItemQueue.Notify();
    decoder.SetParser(frame, page.code, page.index);
}
} // namespace

std::vector<PageId> OduPages(int pagesOfUnit)
{
    std::vector<PageId> pages;
    for (int page = 0; page < pagesOfUnit * std::clamp(g_System.UnitOfODU, 1, int(g_OduStatus.size())); ++page)
        pages.push_back({page, page});
    return pages;
}

bool PageGate::IsWhole(const Counts& pages) const
{
    constexpr int kRounds = 3;
    bool all = true;
    for (const PageId page : m_expected()) {
        const auto come = pages.find(page);
        if (come == pages.end())
            all = false;
        else if (come->second > kRounds)
            return true;
    }
    return all;
}

// Reports of the outdoor units: in a whole round all that have come, then each by its main page.
void PageGate::Count(PageId page)
{
    if (const int gap = GapNumber(); std::exchange(m_gap, gap) != gap)
        m_round = Counts();
    m_come.insert(page);
    const bool first = m_round.has_value();
    if (first) {
        ++(*m_round)[page];
        if (!IsWhole(*m_round))
            return;
        m_open = true;
    }
    for (int unit = 0; unit < int(g_OduStatus.size()); ++unit) {
        const auto itsPage = m_mainPage ? m_mainPage(unit) : page;
        if (first ? m_round->contains(itsPage) : page == itsPage)
            NoteReport(OduId(unit));
        else if (first)
            NoteAbsent(OduId(unit));
    }
    m_round.reset();
}

void PageGate::Post(Decoder& decoder, FrameBytes frame, PageId page, std::optional<PageId> needs)
{
    Count(page);
    if (m_held.empty() && MayPass(needs)) {
        PostPage(decoder, frame, page);
        return;
    }
    auto place = std::ranges::find(m_held, page, &Held::page);
    if (place == m_held.end())
        place = m_held.insert(place, {page, needs, {}});
    place->frame.assign(frame.Bytes().begin(), frame.Bytes().end());

    for (const Held& held : m_held)
        if (MayPass(held.needs))
            PostPage(decoder, FrameBytes(held.frame), held.page);
    std::erase_if(m_held, [this](const Held& held) { return MayPass(held.needs); });
}
