#include "controllers/families/Crc16Controller.h"

#include "controllers/families/CommandFrames.h"
#include "platform/core/Clock.h"
#include "proto/Decoder.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/TransferState.h"

#include <algorithm>
#include <map>
#include <utility>

using namespace crc16;
using Found = FrameReader::Found;

namespace
{
constexpr int kCode = 2, kIndex = 3, kAddress = 4, kPart = 4; // places in a reply
constexpr int kOfIndoorUnit = kFirstIndex + 1;                // the index of its operating times
constexpr int kShortest = 6;                                  // bytes of a frame
constexpr int kPollKey = 0x55;
constexpr int kMostSkipped = 50;
constexpr int kMostInfoRequests = 30;
constexpr int kLastRecord = 16, kSecondHalf = 0x10; // of the black box
constexpr int kLastReportPage = 7;
constexpr int kRest = 10; // ms

// Pages that are shown beside the values of the outdoor units. Those of the other units are reckoned with them.
constexpr CodeSet kHeldBack = {{kVersions, kLastOduPage}, kFaultDetection};

// What he asks for is shown while the display is paused, too.
constexpr CodeSet kOnRequest = {kOperatingTimes, {kEngineInfo, kLastEnginePage}};

// Counts of each class that go on over a change of the model: a unit that is chosen again is not asked everything anew.
struct RunCounters {
    int versions = 0;
    bool infoRead = false;
};
std::map<const Crc16Class*, RunCounters> g_counters;
const ResetWith kReset([] { g_counters = {}; });

FrameRules Replies(const Crc16Class& of, bool (CRxBuffer::*isHead)() const)
{
    return {kShortest, [isHead](const CRxBuffer& ring) { return (ring.*isHead)() ? ring.PeekByte1() : 0; },
            of.order == CheckOrder::HighFirst ? CheckCrc16BE : CheckCrc16LE};
}

FrameRules Records(const Crc16Class& of)
{
    FrameRules rules = Replies(of, &CRxBuffer::IsPage61Head);
    if (of.recordParts == Crc16Record::HalvesOfMaster) // their length differs by model
        rules.length = [](const CRxBuffer& ring) {
            const int length = ring.Peek(1);
            return ring.Peek(0) == 0x02 && ring.Peek(kCode) == kBlackBox && length >= 10 && length <= 100 ? length : 0;
        };
    return rules;
}

// The replies with this code, and the pages of a burst that is still on its way: they show that the unit is there.
FrameRules AmidData(FrameRules replies, int code)
{
    replies.length = [own = replies.length, code](const CRxBuffer& ring) {
        return ring.Peek(kCode) != code && ring.IsCmdFrameHead() ? ring.PeekByte1() : own(ring);
    };
    return replies;
}

FrameRules Pages(const Crc16Class& of)
{
    FrameRules rules = Replies(of, &CRxBuffer::IsCmdFrameHead);
    rules.mostSkipped = kMostSkipped;
    rules.mostWaiting = of.mostWaiting;
    return rules;
}

// Texts of the units consist of digits and letters; anything else is a spoilt read.
bool CheckProductInfo()
{
    const auto good = [](const std::string& text) {
        return std::all_of(text.begin(), text.end(),
                           [](char c) { return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'z'); });
    };
    return std::ranges::all_of(g_OduModelText, good) && std::ranges::all_of(g_OduSerialText, good);
}

// A report names the versions too, so they are read before the texts.
bool AwaitsVersions()
{
    return g_ItrAfterProductInfo && g_OduVersion[0].empty();
}
} // namespace

// clang-format off
Crc16Controller::Crc16Controller(const Crc16Class& of, int mostInfoRequests)
    : BurstController(of.commands, of.line, of.files),
      m_class(of),
      m_info(g_ProductInfoRead, [this] { AwaitsVersions() ? AskVersions() : AskInfo(); },
             [this] { EndInfo(false); }, [mostInfoRequests] { return mostInfoRequests; }),
      m_pages(Pages(of)),
      m_records(AmidData(Records(of), kBlackBox)),
      m_reportPages(AmidData(Replies(of, &CRxBuffer::IsHead203F), kReport)),
      m_gate([this] { return ExpectedPages(); }, [](int unit) { return PageId{kMainPage, unit}; },
             [this](PageId page) { return page.code == kDrives ? MainPageOf(page) : page; }),
      m_opTime(g_IduOpTimeRead, [this] { AskService(kOperatingTimes, g_IduOpTimeIndex); }, [this] { PassOverIdu(); },
               [this] { return RequestsOfIdu(g_IduOpTimeIndex); })
// clang-format on
{
    m_OduCtrl.slots.resize(g_OduStatus.size());
    m_HruCtrl.slots.resize(g_HRUTable.size());
}

// ---- Sending

void Crc16Controller::Ask(int code, int index, int key)
{
    m_link.Write(BuildRequest(m_class.order, code, index, key));
}

void Crc16Controller::AskPage(int page)
{
    Ask(page, 0, kPollKey);
}

void Crc16Controller::AskService(int code, int index)
{
    HoldData();
    Pause(2 * kRest);
    Ask(code, index, kPollKey);
}

void Crc16Controller::AskAfterSilence()
{
    // Who it is, the hub asks; and some never tell that. Where the hub does not, both are asked for in turn, until its
    // data have come.
    const bool hubAsks = m_class.order == CheckOrder::HighFirst;
    const bool data = hubAsks || (!g_LinkDown && HasValues()) || std::exchange(m_versionsAsked, !m_versionsAsked);
    m_link.Write(BuildIdentifyRequest(m_class.order, data ? kAllData : kVersions));
}

// The encoders put the high byte of the check first.
bool Crc16Controller::WriteCommand(Frame frame)
{
    if (m_class.order == CheckOrder::LowFirst)
        std::reverse(frame.end() - 2, frame.end());
    return m_link.Write(frame);
}

bool Crc16Controller::SendSetPoint(float value)
{
    if (!CurrentModel().Has(Feature::AmountEntry))
        return false;
    m_commands.TakeAmount(BuildSetPointFrame(value));
    return true;
}

void Crc16Controller::OnTick()
{
    LinkController::OnTick();
    if (g_BlackBoxMode || g_ItrMode) // their replies alone are taken
        return;
    (m_opTime.Runs() ? m_opTime : m_info).OnTick(m_link);
}

// ---- Receiving

void Crc16Controller::OnCommunication_()
{
    if (g_BlackBoxMode)
        TakeBlackBox();
    else if (g_ItrMode)
        TakeReport();
    else
        TakePages(m_pages, kEndOfCycle, m_class.firstData);
}

bool Crc16Controller::TakeRead(FrameBytes frame)
{
    if (m_opTime.Runs())
        TakeOpTime(frame);
    else if (!m_info.Runs())
        return false;
    else if (AwaitsVersions())
        TakeVersions(frame);
    else
        TakeInfo(frame);
    return true;
}

// These come alone.
bool Crc16Controller::NothingFollows(int code) const
{
    return code == kVersions || code == kSubModel;
}

void Crc16Controller::Decode(FrameBytes frame)
{
    constexpr int kHruAddress = 64; // + n: heat-recovery unit n
    const int code = frame[kCode];
    int index = code == kIdu ? frame[kAddress] : code == kHru ? frame[kAddress] - kHruAddress : frame[kIndex];
    if (m_class.fromFirstIndex.Has(code))
        index -= kFirstIndex;
    else if (!m_class.asTheyCome.Has(code))
        return;
    Decoder& decoder = m_link.Pages();
    const bool shown = g_bDisplayRunning || kOnRequest.Has(code);
    if (shown || AnyTransfer()) // a file gets its texts all the same
        decoder.DecodeCommandPage(frame, code, index);
    if (!shown)
        return;
    // The page of a heat-recovery unit comes in two parts and is shown with the first.
    if (code == kHru && m_class.commands.hruUnitPage && frame[kIndex] != kFirstIndex)
        return;
    if (code == kIdu || code == kHru)
        m_gate.Post(decoder, frame, {code, index});
    else if (kHeldBack.Has(code))
        m_gate.Post(decoder, frame, {code, index}, MainPageOf({code, index}));
    else
        decoder.SetParser(frame, code, index);
}

// Of the outdoor unit whose sections this page brings up to date.
PageId Crc16Controller::MainPageOf(PageId page) const
{
    const int unit = page.code == kDrives ? page.index / m_class.pages.drivesOfUnit : 0;
    return {kMainPage, unit < g_System.UnitOfODU ? unit : 0};
}

std::vector<PageId> Crc16Controller::ExpectedPages() const
{
    std::vector<PageId> pages = {{kEndOfCycle, 0}};
    if (m_class.pages.emergency)
        pages.push_back({kEmergency, 0});
    if (m_class.pages.faultDetection)
        pages.push_back({kFaultDetection, 0});
    for (int unit = 0; unit < std::max(g_System.UnitOfODU, 1); ++unit) {
        pages.push_back({kMainPage, unit});
        for (int drive = 0; drive < m_class.pages.drivesOfUnit; ++drive)
            if (m_class.pages.drives.Has(drive))
                pages.push_back({kDrives, unit * m_class.pages.drivesOfUnit + drive});
    }
    return pages;
}

bool Crc16Controller::HasValues() const
{
    return (m_gate.IsOpen() && m_gate.HasCome({kMainPage, 0})) || LinkController::HasValues();
}

void Crc16Controller::FollowUp(int code, bool huntFailed)
{
    RunCounters& run = g_counters[&m_class];
    const bool asksSubModel =
        g_IdentifyCount <= 1 && (m_class.subModel == AsksSubModel::BeforeData ||
                                 (m_class.subModel != AsksSubModel::Never && code == kEndOfCycle));
    const bool alone = code == kVersions || code == kSubModel || code == kOperatingTimes;
    if (alone && m_commands.Forces()) { // the hub sends the next frame, once a second
        HoldDataForCommands();
    } else if (code == kVersions) {
        run.versions += run.versions <= m_class.versionReplies;
        RequestPage(run.versions <= m_class.versionReplies ? kVersions : asksSubModel ? kSubModel : kAllData);
        Pause(4 * kRest);
    } else if (code == kOperatingTimes) { // it has interrupted the data
        RequestPage(kAllData);
    } else if (code != kSubModel && code != kEndOfCycle) {
        return; // the burst goes on
    } else if (m_commands.Waits()) {
        HoldDataForCommands();
    } else if (AnswersOlder()) {
        return;
    } else if (huntFailed) {
        RequestPage(kVersions);
        Pause(4 * kRest);
    } else if (asksSubModel) {
        RequestPage(kSubModel);
    } else if (!m_class.readsInfo || run.infoRead || !m_link.Hub().RequestProductInfo()) {
        RequestPage(kAllData);
    }
}

// ---- Black box and test-run report

std::vector<int> Crc16Controller::Parts() const
{
    std::vector<int> parts = {0};
    if (m_class.recordParts == Crc16Record::HalvesOfMaster)
        parts.push_back(kSecondHalf);
    if (m_class.recordParts != Crc16Record::One)
        for (int unit = 1; unit < g_System.UnitOfODU; ++unit)
            parts.push_back(unit);
    return parts;
}

void Crc16Controller::AskBlackBox()
{
    Ask(kBlackBox, g_BlackBoxRecord, Parts().at(std::size_t(g_BlackBoxSubPage)));
}

bool Crc16Controller::IsPartOfSlave() const
{
    const int part = Parts().at(std::size_t(g_BlackBoxSubPage));
    return part != 0 && part != kSecondHalf;
}

void Crc16Controller::TakeBlackBox()
{
    for (Found found; g_BlackBoxMode && (found = m_records.Next(m_link.Ring())) != Found::Nothing;) {
        if (found != Found::Good)
            continue;
        m_link.OnGoodFrame();
        const FrameBytes record = m_records.Taken();
        const std::vector<int> parts = Parts();
        if (record[kCode] != kBlackBox || record[kIndex] != g_BlackBoxRecord ||
            (m_class.recordParts != Crc16Record::One && record[kPart] != parts.at(std::size_t(g_BlackBoxSubPage))))
            continue;
        OnBlackBoxPart(record, {int(parts.size()), kLastRecord});
    }
}

bool Crc16Controller::StartItrReport()
{
    m_nItrPage = 1;
    return LinkController::StartItrReport();
}

void Crc16Controller::AskReport()
{
    Ask(kReport, m_nItrPage, 0);
}

void Crc16Controller::TakeReport()
{
    for (Found found; g_ItrMode && (found = m_reportPages.Next(m_link.Ring())) != Found::Nothing;) {
        if (found != Found::Good)
            continue;
        m_link.OnGoodFrame();
        const FrameBytes page = m_reportPages.Taken();
        if (page[kCode] == kReport && page[kIndex] == m_nItrPage)
            OnReportPage(page, m_nItrPage++ == kLastReportPage);
    }
}

// ---- Information about the units

bool Crc16Controller::StartOduInfo()
{
    if (m_class.readsInfo)
        AskService(kOperatingTimes, 0);
    return m_class.readsInfo;
}

bool Crc16Controller::StartIduOpTime()
{
    m_silentIdus = 0;
    if (m_class.readsInfo)
        m_opTime.AskNext();
    return m_class.readsInfo;
}

void Crc16Controller::TakeOpTime(FrameBytes frame)
{
    if (frame[kCode] != kOperatingTimes || frame[kIndex] != kOfIndoorUnit)
        return;
    const int asked = g_IduOpTimeIndex;
    Decode(frame); // moves on to the next unit
    if (g_IduOpTimeIndex > g_IduOpTimeCount)
        EndOpTime();
    else if (g_IduOpTimeIndex != asked)
        m_opTime.AskNext();
    else
        m_opTime.AskAgain();
}

void Crc16Controller::PassOverIdu()
{
    const int asked = g_IduOpTimeIndex, count = g_IduOpTimeCount ? g_IduOpTimeCount : g_System.UnitOfIDU;
    const std::uint8_t zeros[] = {0x02,          kShortest,           kOperatingTimes,
                                  kOfIndoorUnit, std::uint8_t(asked), std::uint8_t(count)};
    Decode(FrameBytes(zeros)); // only an answer tells how many there are
    if (EndsAtSilentIdu(asked) || g_IduOpTimeIndex == asked || g_IduOpTimeIndex > g_IduOpTimeCount)
        EndOpTime();
    else
        m_opTime.AskNext();
}

void Crc16Controller::EndOpTime()
{
    g_IduOpTimeRead = g_IduOpTimeIndex = 0;
    RequestPage(kAllData);
}

bool Crc16Controller::StartProductInfo()
{
    if (!m_class.readsInfo)
        return false;
    m_nInfoRequests = 0;
    m_info.AskNext();
    return true;
}

void Crc16Controller::AskVersions()
{
    HoldData();
    m_link.Write(BuildIdentifyRequest(m_class.order, kVersions));
}

void Crc16Controller::TakeVersions(FrameBytes frame)
{
    if (frame[kCode] != kVersions)
        return;
    Decode(frame);
    m_info.AskNext();
}

void Crc16Controller::AskInfo()
{
    AskService(kProductInfo, g_ProductInfoPage);
}

void Crc16Controller::TakeInfo(FrameBytes frame)
{
    constexpr int kLastPage = kFirstIndex + 3, kMostReads = 4;
    if (frame[kCode] != kProductInfo || frame[kIndex] < kFirstIndex || frame[kIndex] > kLastPage)
        return;
    Decode(frame); // moves on to the next page
    if (g_ProductInfoPage <= kLastPage) {
        if (++m_nInfoRequests > kMostInfoRequests)
            EndInfo(false);
        else
            m_info.AskNext();
    } else if (CheckProductInfo() || ++m_nInfoRetries >= kMostReads) {
        EndInfo(true);
    } else {
        g_ProductInfoPage = kFirstIndex;
        StartProductInfo();
    }
}

// What waits for the texts goes on, whether all have come or not. The hours follow them, for the window of the outdoor
// units may wait too.
void Crc16Controller::EndInfo(bool complete)
{
    g_ProductInfoRead = g_ProductInfoPage = m_nInfoRetries = 0;
    g_counters[&m_class].infoRead = true;
    m_link.Hub().OnProductInfoEnded();
    if (!complete || !CurrentModel().Has(Feature::OduInfo) || !StartOduInfo())
        RequestPage(kAllData);
}
