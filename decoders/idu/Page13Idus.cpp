#include "decoders/idu/Page13Idus.h"

#include "proto/IduOrders.h"
#include "proto/LinkState.h"

Page13Idus::Page13Idus(int unitPages, Kind kind) : m_unitPages(unitPages)
{
    if (kind == kOneOrTwoAPage)
        m_idu2.emplace();
}

bool Page13Idus::TwoAPage() const
{
    return m_idu2 && !g_bOneIduPerPage;
}

void Page13Idus::DecodePage(FrameBytes frame, int page)
{
    constexpr int kLastPage = 200;
    if (page < FirstSummary() || page > kLastPage)
        return;
    auto decode = [&](auto& idu) {
        if (IsSummary(page)) {
            const int first = page13::kIdusOfSummary * (page - FirstSummary()) + 1;
            idu.DecodeIduCommPage(frame, first);
            for (int n = 0; n < page13::kIdusOfSummary; ++n)
                NoteIduCounted(first + n, frame[1 + n] != 0);
        } else {
            idu.DecodeIduRow(frame, Number(page));
            idu.DecodeIduDetail(frame, Number(page));
        }
    };
    if (TwoAPage())
        decode(*m_idu2);
    else
        decode(m_idu3);
}

void Page13Idus::PostPage(int page)
{
    // With two a page, page n brings units 2n - 1 and 2n on the outdoor-unit link, and unit n on the indoor-unit line.
    const int first = Number(page);
    const int last = TwoAPage() ? 2 * first : m_idu2 ? first + 1 : first;
    IduDecoder& idu = TwoAPage() && !g_bPlayback ? static_cast<IduDecoder&>(*m_idu2) : m_idu3;
    for (int n = first; n <= last; ++n) {
        if (n <= g_System.UnitOfIDU)
            idu.SetIduSection(n);
        else
            idu.NoteUnlisted(n);
    }
}

void Page13Idus::PostAll()
{
    if (TwoAPage() && !g_bPlayback)
        m_idu2->SetIduSections();
    else
        m_idu3.SetIduSections();
}
