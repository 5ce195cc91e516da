#include "controllers/link/PageGate.h"

#include "proto/Decoder.h"
#include "proto/ItemPosting.h"
#include "proto/ItemTable.h"
#include "proto/LinkState.h"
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

PageGate::~PageGate()
{
    g_OduSilent = {};
    if (g_ValueFlow == ValueFlow::Returning) // the next gate counts anew
        g_ValueFlow = ValueFlow::Stopped;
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

void PageGate::EndGap()
{
    if (g_ValueFlow != ValueFlow::Stopped)
        return;
    g_ValueFlow = ValueFlow::Running;
    m_afterGap = Counts();
}

void PageGate::CountAfterGap(PageId page)
{
    EndGap();
    if (!m_afterGap)
        return;
    ++(*m_afterGap)[page];
    g_ValueFlow = IsWhole(*m_afterGap) ? ValueFlow::Running : ValueFlow::Returning;
    if (g_ValueFlow == ValueFlow::Returning)
        return;
    for (int unit = 1; m_mainPage && unit < int(g_OduSilent.size()); ++unit)
        if (!m_afterGap->contains(m_mainPage(unit))) // a further unit that has not come back is silent
            m_come.erase(m_mainPage(unit));
    m_afterGap.reset();
}

void PageGate::Post(Decoder& decoder, FrameBytes frame, PageId page, std::optional<PageId> needs)
{
    m_come[page] += !m_open;
    m_open = m_open || IsWhole(m_come);
    CountAfterGap(page);
    if (m_mainPage)
        for (std::size_t unit = 0; unit < g_OduSilent.size(); ++unit)
            g_OduSilent[unit] = !HasCome(m_mainPage(int(unit)));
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
