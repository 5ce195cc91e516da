#include "controllers/families/Pixo4Controller.h"

#include "controllers/report/PureParsers.h"
#include "controllers/report/ReportNames.h"
#include "controllers/report/ReportPixo4.h"
#include "proto/Decoder.h"
#include "proto/TransferState.h"

namespace
{
constexpr int kLength = 1, kCode = 2, kIndex = 3; // places in a reply
constexpr int kShortest = 6, kPageBytes = 44;
constexpr int kKinds = 3;     // of pages: 'x', 'y', 'z'
constexpr int kIndexStep = 8; // from one record to the next

FrameRules ReportPages()
{
    return {kShortest,
            [](const CRxBuffer& ring) {
                const int kind = ring.Peek(kCode) - 'x';
                return ring.Peek(0) == 0x02 && kind >= 0 && kind < kKinds ? kPageBytes : 0;
            },
            [](Bytes page) {
                const std::size_t length = page[kLength];
                return length >= kShortest && length <= kPageBytes && CheckCrc16BE(page.first(length));
            }};
}
} // namespace

Pixo4Controller::Pixo4Controller(const Page14Class& of) : Page14Controller(of), m_records(ReportPages()) {}

bool Pixo4Controller::StartItrReport()
{
    g_ItrPageKind = g_ItrPageIndex = 0;
    m_items.Clear();
    ClearReportedTexts(); // the cable may have been moved to a like unit
    g_ProductInfoRead = 1;
    return StartProductInfo(); // the indoor units follow
}

void Pixo4Controller::AskReport()
{
    Ask(page14::kAskReport + g_ItrPageKind, g_ItrPageIndex * kIndexStep);
}

void Pixo4Controller::TakeReport()
{
    using Found = FrameReader::Found;
    for (Found found; g_ItrMode && (found = m_records.Next(m_link.Ring())) != Found::Nothing;) {
        if (found != Found::Good)
            continue;
        m_link.OnGoodFrame();
        const FrameBytes page = m_records.Taken();
        VexilParserForPixo4 parser(m_link.Pages().Refrigerant());
        if (page[kIndex] / kIndexStep != g_ItrPageIndex || !parser.setData(page))
            continue;
        parser.setCount(g_IduOpTimeCount);
        parser.parsingToDataList(m_items);

        if (++g_ItrPageIndex == report_names::kRecords) {
            g_ItrPageIndex = 0;
            ++g_ItrPageKind;
        }
        if (g_ItrPageKind < kKinds) {
            AskNextReportPage();
        } else {
            g_ItrPageKind = 0;
            EndReport(WriteItrReport(m_items) ? kNoFailure : kFileNotWritten);
        }
    }
}
