#include "controllers/families/Page14Controller.h"

#include "platform/core/Clock.h"
#include "proto/Decoder.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"

#include <algorithm>
#include <iterator>
#include <map>

using namespace page14;
using Found = FrameReader::Found;

namespace
{
constexpr int kCode = 2, kIndex = 3; // places in a reply
constexpr int kShortest = 6;         // bytes of a frame
constexpr int kMostSkipped = 30;
constexpr int kFirstData = 5;                          // cycles until the first complete data set
constexpr int kSystemReplies = 3, kSerialRequests = 2; // at the start
constexpr int kMostInfoRequests = 30;                  // for one unit
constexpr int kLastRecord = 16, kPartsInIndex = 8;     // of the black box: the index is record x 8 + part
constexpr int kLastReportPage = 7;
constexpr int kRest = 10, kTimeOfRequest = 60; // ms

constexpr CodeSet kEndsInCrc8 = {kSystem, {kIduCounts, kEndOfCycle}, kHruGen4};
// They come alone: after them, good or spoilt, there is nothing to wait for.
constexpr CodeSet kAlone = {kSystem, kOduTimes, kOduSerial, kRecord};
// What he asks for is shown while the display is paused, too.
constexpr CodeSet kOnRequest = {kOduTimes, kIduTimes};
constexpr CodeSet kPagesOfData = {{kSystem, kEndOfCycle}, kHruGen4, kHruGen5};
// Pages that are shown beside the values of the outdoor units, or reckoned with them.
constexpr CodeSet kHeldBack = kPagesOfData;

// Counts of each class that go on over a change of the model: a unit that is chosen again is not asked everything anew.
struct RunCounters {
    int systemReplies = 0, serialRequests = 0;
};
std::map<const Page14Class*, RunCounters> g_counters;
const ResetWith kReset([] { g_counters = {}; });

// And the records of the black box: the data may still be on their way when it begins, and a record when it has ended.
FrameRules Pages(const Page14Class& of)
{
    return {kShortest,
            [&of](const CRxBuffer& ring) {
                const bool head = ring.IsPageFrameHead() || ring.IsHead2C6C();
                return head && ring.PeekByte1() <= of.longest ? ring.PeekByte1() : 0;
            },
            [](Bytes frame) { return kEndsInCrc8.Has(frame[kCode]) ? CheckCrc8(frame) : CheckCrc16BE(frame); },
            of.mindsRubbish ? kMostSkipped : CRxBuffer::kSize, of.mostWaiting};
}

// And those of the burst that is still on its way, for they show that the unit is there. Of them the system page is as
// long as a page of the report.
FrameRules ReportPages(const Page14Class& of)
{
    const FrameRules data = Pages(of);
    return {kShortest,
            [&of, data](const CRxBuffer& ring) {
                if (ring.IsPageFrameHead())
                    return kPagesOfData.Has(ring.Peek(kCode)) ? data.length(ring) : 0;
                return ring.IsHead1F() && (of.checksReport || ring.Peek(kCode) == kReportPage) ? ring.PeekByte1() : 0;
            },
            [&of, data](Bytes frame) {
                return kPagesOfData.Has(frame[kCode]) ? data.check(frame) : !of.checksReport || CheckCrc8(frame);
            }};
}

// As the decoders count it.
constexpr PageId Page(int code, int address = 0)
{
    return {DecoderPage(code), address};
}

// A report names the versions too, so the system page is read before the serial numbers.
bool AwaitsVersions()
{
    return g_ItrMode && g_MainSwVersion.empty();
}
} // namespace

// clang-format off
Page14Controller::Page14Controller(const Page14Class& of)
    : BurstController(of.commands, of.line, of.files),
      m_class(of),
      m_pages(Pages(of)),
      m_reportPages(ReportPages(of)),
      m_gate([this] { return ExpectedPages(); }, [](int unit) { return Page(kFirstUnit + unit); }),
      m_info(g_ProductInfoRead, [this] { AskService(AwaitsVersions() ? kIdentity : kAskOduSerial); },
             [this] { EndInfo(false); }, [] { return kMostInfoRequests; }),
      m_opTime(g_IduOpTimeRead, [this] { AskService(kAskIduTimes, g_IduOpTimeIndex); },
               [this] { PassOverIdu(m_opTime, kIduTimes, g_IduOpTimeIndex, &Page14Controller::EndOpTime); },
               [this] { return RequestsOfIdu(g_IduOpTimeIndex); }),
      m_iduSerials(g_ItrInfoRead, [this] { AskService(kAskIduSerial, g_IduSerialIndex); },
                   [this] { PassOverIdu(m_iduSerials, kIduSerial, g_IduSerialIndex, &Page14Controller::EndIduSerials); },
                   [this] { return RequestsOfIdu(g_IduSerialIndex); })
// clang-format on
{
    m_OduCtrl.slots.resize(std::size_t(of.controlSlots));
}

// ---- Sending

void Page14Controller::Ask(int command, int argument)
{
    m_link.Write(BuildRequest(command, argument));
}

void Page14Controller::AskPage(int page)
{
    Ask(page == kSystem ? kIdentity : kAskData);
}

void Page14Controller::AskService(int command, int argument)
{
    HoldData();
    Pause(2 * kRest);
    Ask(command, argument);
}

// Both requests in one piece: every writing throws away what has not left the port yet. No data while commands wait
// that go out a counted number of times: the next one follows the first reply, and would fall into the burst. Only a
// list that takes very long has to wait for them. Some classes get one request only: once their values are there, that
// for the data.
void Page14Controller::AskAfterSilence()
{
    constexpr int kOldData = 15'000; // ms
    if (g_Setup.bIduLink)
        return;
    const bool counted = m_commands.CountedWaits(), both = CurrentModel().Has(Feature::AsksData);
    if (!g_LinkDown && HasValues() && (counted ? m_link.SinceCycle() > kOldData : !both))
        return Ask(kAskData);
    Frame requests = BuildRequest(kIdentity);
    if (!counted && both)
        std::ranges::copy(BuildRequest(kAskData), std::back_inserter(requests));
    m_link.Write(requests);
}

void Page14Controller::OnTick()
{
    LinkController::OnTick();
    if (g_BlackBoxMode || (g_ItrMode && !ReportWaits())) // their replies alone are taken
        return;
    (m_opTime.Runs() ? m_opTime : m_iduSerials.Runs() ? m_iduSerials : m_info).OnTick(m_link);
}

// ---- Receiving

void Page14Controller::OnCommunication_()
{
    if (g_BlackBoxMode)
        TakeBlackBox();
    else if (g_ItrMode && !ReportWaits())
        TakeReport();
    else
        TakePages(m_pages, kEndOfCycle, kFirstData);
}

bool Page14Controller::NothingFollows(int code) const
{
    return kAlone.Has(code) && !Reads();
}

void Page14Controller::Decode(FrameBytes frame)
{
    const bool wrapped = frame[kCode] == kWrapped;
    const int code = wrapped ? frame[kIndex] : frame[kCode];
    if (const auto identity = ReadIdentityFrame(frame.Bytes()); identity && identity->counts.idu > 0)
        for (int n = 1; n < int(g_IduStatus.size()); ++n)
            NoteIduCounted(n, n <= identity->counts.idu);
    if (!m_class.pages.Has(code))
        return;
    const bool oneOfMany = code == kIdu || code == kHruGen4 || code == kHruGen5;
    const PageId page = Page(code, oneOfMany ? frame[kIndex + wrapped] : 0);
    // Each of these brings the lines of the whole system up to date, and most of them are the master's.
    const bool needsMaster = code >= kSystem && code <= kLastUnit;

    Decoder& decoder = m_link.Pages();
    const bool shown = g_bDisplayRunning || kOnRequest.Has(code);
    if (shown || AnyTransfer()) // a file gets its texts all the same
        decoder.DecodeOduPage(frame, page.code);
    if (!shown)
        return;
    if (kHeldBack.Has(code))
        m_gate.Post(decoder, frame, page, needsMaster ? std::optional(Page(kFirstUnit)) : std::nullopt);
    else
        decoder.SetParser(frame, page.code);
}

std::vector<PageId> Page14Controller::ExpectedPages() const
{
    std::vector<PageId> pages = {Page(kEndOfCycle)};
    if (!m_gate.HasCome(Page(kSystem))) // its repeats at the start are no rounds of data
        pages.push_back(Page(kSystem));
    for (int unit = 0; unit < std::max(g_System.UnitOfODU, 1); ++unit)
        pages.push_back(Page(kFirstUnit + unit));
    return pages;
}

bool Page14Controller::HasValues() const
{
    return (m_gate.IsOpen() && m_gate.HasCome(Page(kFirstUnit))) || LinkController::HasValues();
}

void Page14Controller::FollowUp(int code, bool huntFailed)
{
    RunCounters& run = g_counters[&m_class];
    const bool alone = kAlone.Has(code);
    if (alone && m_commands.Forces()) { // the hub sends the next frame, once a second
        HoldDataForCommands();
    } else if (code == kSystem || code == kOduSerial) {
        if (run.systemReplies < kSystemReplies) {
            ++run.systemReplies;
            RequestPage(kSystem);
        } else if (m_class.reads != UnitReads::None && run.serialRequests < kSerialRequests) {
            ++run.serialRequests;
            AskService(kAskOduSerial);
        } else {
            RequestPage(DataPage());
        }
        Pause(4 * kRest);
    } else if (alone) { // it has interrupted the data
        RequestPage(DataPage());
    } else if (code != kEndOfCycle) {
        return; // the burst goes on
    } else if (m_commands.Waits()) {
        HoldDataForCommands();
    } else if (AnswersOlder()) {
        return;
    } else if (huntFailed) {
        RequestPage(kSystem);
        Pause(4 * kRest);
    } else {
        RequestPage(DataPage());
    }
}

// ---- Black box and test-run report

void Page14Controller::AskBlackBox()
{
    Ask(kAskRecord, g_BlackBoxRecord * kPartsInIndex + g_BlackBoxSubPage);
}

int Page14Controller::PartsOf(FrameBytes part) const
{
    constexpr int kSides = 4; // place: bits 0-1 count the heat pumps of a combination, bits 2-3 its coolers
    switch (m_class.parts) {
    case RecordParts::One:
        break;
    case RecordParts::Four:
        return 4;
    case RecordParts::OnePerUnit:
        return std::clamp(g_System.UnitOfODU, 1, 4);
    case RecordParts::AsTheFrameSays:
        return part.bits(kSides, 0, 2) + part.bits(kSides, 2, 2) == 2 ? 2 : 1;
    }
    return 1;
}

bool Page14Controller::IsPartOfSlave() const
{
    const bool ofUnits = m_class.parts == RecordParts::OnePerUnit || m_class.parts == RecordParts::AsTheFrameSays;
    return ofUnits && g_BlackBoxSubPage > 0;
}

void Page14Controller::TakeBlackBox()
{
    for (Found found; g_BlackBoxMode && (found = m_pages.Next(m_link.Ring())) != Found::Nothing;) {
        if (found != Found::Good)
            continue;
        m_link.OnGoodFrame();
        const FrameBytes part = m_pages.Taken();
        const int record = part[kIndex] / kPartsInIndex;
        const bool partFits = m_class.parts == RecordParts::One || part[kIndex] % kPartsInIndex == g_BlackBoxSubPage;
        if (part[kCode] != kRecord || record != g_BlackBoxRecord || !partFits)
            continue;
        OnBlackBoxPart(part, {PartsOf(part), kLastRecord});
        if (record == kLastRecord && g_BlackBoxSubPage == 0 && m_class.rewindsBlackBox) {
            Pause(kTimeOfRequest);
            Ask(kAskRecord, 0);
            HoldData(); // it may have broken off the data
        }
    }
}

bool Page14Controller::StartItrReport()
{
    m_nItrPage = 1;
    return LinkController::StartItrReport();
}

void Page14Controller::AskReport()
{
    Ask(kAskReport, m_nItrPage);
}

void Page14Controller::TakeReport()
{
    for (Found found; g_ItrMode && (found = m_reportPages.Next(m_link.Ring())) != Found::Nothing;) {
        const FrameBytes page = m_reportPages.Taken();
        if (found != Found::Good)
            continue;
        m_link.OnGoodFrame();
        if (!kPagesOfData.Has(page[kCode]) && page[kIndex] == m_nItrPage)
            OnReportPage(page, m_nItrPage++ == kLastReportPage);
    }
}

// ---- Information about the units

bool Page14Controller::StartOduInfo()
{
    if (m_class.reads != UnitReads::None)
        AskService(kAskOduTimes);
    return m_class.reads != UnitReads::None;
}

bool Page14Controller::StartProductInfo()
{
    if (m_class.reads != UnitReads::None)
        m_info.AskNext();
    return m_class.reads != UnitReads::None;
}

bool Page14Controller::StartIduOpTime()
{
    m_silentIdus = 0;
    if (m_class.reads != UnitReads::None)
        m_opTime.AskNext();
    return m_class.reads != UnitReads::None;
}

// One read at a time: the others wait for its end.
bool Page14Controller::TakeRead(FrameBytes frame)
{
    if (!Reads())
        return false;
    const int code = frame[kCode];
    if (m_opTime.Runs()) {
        if (code == kIduTimes)
            StepOn(m_opTime, frame, g_IduOpTimeIndex, &Page14Controller::EndOpTime);
    } else if (m_iduSerials.Runs()) {
        if (code == kIduSerial)
            StepOn(m_iduSerials, frame, g_IduSerialIndex, &Page14Controller::EndIduSerials);
    } else if (AwaitsVersions()) {
        if (code == kSystem) {
            Decode(frame);
            m_info.AskNext();
        }
    } else if (code == kOduSerial) {
        Decode(frame);
        EndInfo(true);
    }
    return true;
}

// The decoder moves `unit` on to the next indoor unit.
void Page14Controller::StepOn(TransferSteps& steps, FrameBytes frame, const int& unit, void (Page14Controller::*end)())
{
    const int asked = unit;
    Decode(frame);
    if (unit > g_IduOpTimeCount)
        (this->*end)();
    else if (unit > asked)
        steps.AskNext();
    else
        steps.AskAgain();
}

void Page14Controller::PassOverIdu(TransferSteps& steps, int code, const int& unit, void (Page14Controller::*end)())
{
    const int asked = unit;
    const std::uint8_t zeros[] = {0x02, kShortest, std::uint8_t(code), std::uint8_t(asked), std::uint8_t(asked)};
    Decode(FrameBytes(zeros));
    if (EndsAtSilentIdu(asked) || unit == asked || unit > g_IduOpTimeCount)
        (this->*end)();
    else
        steps.AskNext();
}

// What waits for the texts goes on, whether they have come or not.
void Page14Controller::EndInfo(bool came)
{
    g_ProductInfoRead = g_ProductInfoPage = 0;
    if (StartIduSerials())
        return;
    m_link.Hub().OnProductInfoEnded();
    if (!came || !StartOduInfo())
        RequestPage(DataPage());
}

void Page14Controller::EndOpTime()
{
    const bool answered = m_silentIdus <= kMostSilentIdus;
    g_IduOpTimeRead = g_IduOpTimeIndex = 0;
    if (!answered || !StartIduSerials())
        RequestPage(DataPage());
}

bool Page14Controller::StartIduSerials()
{
    if (m_class.reads != UnitReads::InfoAndIdus)
        return false;
    g_ItrInfoRead = g_IduSerialIndex = 1;
    m_silentIdus = 0;
    m_iduSerials.AskNext();
    return true;
}

void Page14Controller::EndIduSerials()
{
    g_ItrInfoRead = 0;
    g_IduSerialIndex = 1;
    if (!m_info.Runs()) // else its page is still to come, and these follow it once more
        m_link.Hub().OnProductInfoEnded();
    if (g_ItrMode && !ReportWaits())
        AskNextReportPage();
    else
        RequestPage(DataPage());
}
