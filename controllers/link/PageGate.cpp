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

// A page that has not come after so many rounds never will. Some come twice a round.
bool PageGate::IsWhole(const Counts& pages, int rounds, std::optional<PageId> mainPage) const
{
    if (mainPage && !pages.contains(*mainPage))
        return false;
    bool all = true;
    int kinds = 0, times = 0;
    for (const PageId page : m_expected()) {
        if (mainPage && MainPageOf(page) != *mainPage)
            continue;
        const auto come = pages.find(page);
        if (come == pages.end()) {
            all = false;
        } else {
            ++kinds;
            times += come->second;
        }
    }
    return all || times > rounds * kinds;
}

void PageGate::Count(PageId page)
{
    constexpr int kRounds = 3;
    if (const int gap = GapNumber(); std::exchange(m_gap, gap) != gap)
        m_round = Counts();
    m_come.insert(page);
    const bool first = m_round.has_value();
    if (first) {
        ++(*m_round)[page];
        if (!IsWhole(*m_round, kRounds))
            return;
        m_open = true;
    }
    for (int unit = 0; unit < int(m_ofSilent.size()); ++unit)
        CountUnit(unit, page);
    m_round.reset();
}

// An outdoor unit reports by its main page. One that was not heard before does so only when all its own have come, and
// waits longer for them: they would be zeros, or as old as its silence.
void PageGate::CountUnit(int unit, PageId page)
{
    const UnitId id = OduId(unit);
    const PageId itsPage = m_mainPage(unit);
    Counts& pages = m_ofSilent[std::size_t(unit)];
    if (!m_hasMeasured[std::size_t(unit)]) {
        pages.clear();
        return NoteAbsent(id);
    }
    if (m_round) {
        pages = *m_round;
    } else if (MainPageOf(page) != itsPage) {
        return;
    } else if (IsSilent(id)) {
        ++pages[page];
    } else {
        if (page == itsPage)
            NoteReport(id);
        return;
    }
    if (IsWhole(pages, kRoundsOfUnit, itsPage)) {
        pages.clear();
        NoteReport(id);
    } else {
        NoteAbsent(id);
    }
}

void PageGate::Post(Decoder& decoder, FrameBytes frame, PageId page, std::optional<PageId> needs)
{
    constexpr int kLongestHead = 5, kLongestCheck = 2;
    for (int unit = 0; unit < int(m_hasMeasured.size()); ++unit)
        if (page == m_mainPage(unit)) {
            m_hasMeasured[std::size_t(unit)] = frame.Any(kLongestHead, frame.size() - kLongestHead - kLongestCheck);
            if (!m_hasMeasured[std::size_t(unit)])
                NoteAbsent(OduId(unit)); // at once, for a round may take long
        }
    Count(page);
    if (m_held.empty() && MayPass(needs)) {
        PostPage(decoder, frame, page);
        return;
    }
    // By their numbers those of the outdoor units go first. The lines of the indoor units ask for their mode and
    // pressures, and after a refresh amid the data may have come before them.
    auto place = std::ranges::lower_bound(m_held, page, {}, &Held::page);
    if (place == m_held.end() || place->page != page)
        place = m_held.insert(place, {page, needs, {}});
    place->frame.assign(frame.Bytes().begin(), frame.Bytes().end());

    for (const Held& held : m_held)
        if (MayPass(held.needs))
            PostPage(decoder, FrameBytes(held.frame), held.page);
    std::erase_if(m_held, [this](const Held& held) { return MayPass(held.needs); });
}
