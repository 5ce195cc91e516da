#pragma once

#include "proto/FrameBytes.h"
#include "proto/UnitReports.h"

#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

class Decoder;

// A page, by what Decoder::SetParser gets.
struct PageId {
    int code = 0, index = 0;

    auto operator<=>(const PageId&) const = default;
};

// Where the pages of the outdoor units are numbered through from 0: those of the system.
std::vector<PageId> OduPages(int pagesOfUnit);
constexpr PageId OduPage(int page)
{
    return {page, page};
}

// A page brings whole sections up to date, also the fields that other pages fill. Before those have come they are
// unknown. So the first postings are held back until all pages are there.
//
// A page that is expected but never comes must not hide the others: after some rounds they are shown without it, with
// dashes for what it would tell.
//
// After a gap those fields hold old values instead. They are shown at once, but an outdoor unit counts as heard only
// when a round is whole again: until then no file and no curve takes its values. One that joins later, or comes back,
// is silent until all its own pages have come, and so is one that has just started and has measured nothing yet.
class PageGate
{
public:
    static constexpr int kRoundsOfUnit = 6; // that it waits at most for the pages of such a unit

    // `expected`: the pages that fill the sections of the system as it is known at that moment.
    // `mainPage`: the one by which an outdoor unit (from 0) reports.
    // `mainPageOf`: that of the unit to which a page belongs; none where each unit has one page.
    PageGate(std::function<std::vector<PageId>()> expected, std::function<PageId(int unit)> mainPage,
             std::function<PageId(PageId page)> mainPageOf = {})
        : m_expected(std::move(expected)), m_mainPage(std::move(mainPage)), m_mainPageOf(std::move(mainPageOf)),
          m_gap(GapNumber())
    {
    }

    // The page has been decoded: posts it, now or later. Without the page that it `needs` it is never shown.
    void Post(Decoder& decoder, FrameBytes frame, PageId page, std::optional<PageId> needs = {});
    bool IsOpen() const { return m_open; }
    bool HasCome(PageId page) const { return m_come.contains(page); }

private:
    struct Held {
        PageId page;
        std::optional<PageId> needs;
        std::vector<std::uint8_t> frame;
    };

    using Counts = std::map<PageId, int>;

    // With a main page: only those of its unit.
    bool IsWhole(const Counts& pages, int rounds, std::optional<PageId> mainPage = {}) const;
    void Count(PageId page);
    void CountUnit(int unit, PageId page);
    PageId MainPageOf(PageId page) const { return m_mainPageOf ? m_mainPageOf(page) : page; }
    bool MayPass(std::optional<PageId> needs) const { return m_open && (!needs || HasCome(*needs)); }

    std::function<std::vector<PageId>()> m_expected;
    std::function<PageId(int unit)> m_mainPage;
    std::function<PageId(PageId page)> m_mainPageOf;
    std::set<PageId> m_come;
    std::optional<Counts> m_round = Counts(); // how often, since the start or the last gap: until the round is whole
    std::array<Counts, 4> m_ofSilent;         // the same of each silent unit, since it is heard again
    std::array<bool, 4> m_hasMeasured{};      // false: no main page yet, or one of zeros, as after a power cut
    int m_gap = 0;                            // the last one that it knows
    std::vector<Held> m_held;                 // the latest of each page, by their numbers
    bool m_open = false;
};
