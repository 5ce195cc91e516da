#include "controllers/Crc16Controller.h"

#include "platform/core/Clock.h"
#include "proto/CommandState.h"
#include "proto/Decoder.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"

#include <algorithm>
#include <map>
#include <utility>

namespace
{
constexpr int kData = 12;         // asks for all pages
constexpr int kShortest = 6;      // bytes of a frame
constexpr int kMostWaiting = 120; // more: pages were lost on the way, the rest is no use
constexpr int kMostSkipped = 50;  // bytes without the head of a frame
constexpr int kMostInfoRequests = 30;
constexpr int kLastRecord = 16; // of the black box
constexpr int kLastReportPage = 7;
constexpr int kFirstData = 5; // data cycles until the first complete data set

// Counts of each class that go on over a change of the model: a unit that is chosen again is not asked everything anew.
struct RunCounters {
    int skipped = 0;
    int versions = 0;
    bool infoRead = false;
};
std::map<const Crc16Class*, RunCounters> g_counters;
const ResetWith kReset([] { g_counters = {}; });

bool In(int code, std::initializer_list<std::pair<int, int>> ranges)
{
    return std::any_of(ranges.begin(), ranges.end(), [code](auto r) { return code >= r.first && code <= r.second; });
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

void Rest(int steps)
{
    Pause(10 * steps);
}

// The addresses that a heat-recovery unit now has; any other page changes nothing.
void StoreHruUnit(FrameBytes page)
{
    const int unit = page[3] - 100;
    if (page[2] != 0x8F || unit < 0 || unit >= int(g_HRUTable.size()))
        return;
    int place = 7;
    for (auto& pipe : g_HRUTable[unit].aStoredIdu)
        for (int& address : pipe)
            address = page[place++];
}
} // namespace

Crc16Controller::Crc16Controller(const Crc16Class& of) : m_class(of), m_line(of.line)
{
    m_OduCtrl.slots.resize(4);
    m_HruCtrl.slots.resize(16);
}

// ---- Sending: one frame a call, the first that applies

void Crc16Controller::Write(Frame frame)
{
    AddCrc16BE(frame);
    if (m_pComm)
        m_pComm->Write(frame);
}

void Crc16Controller::AskPage(int page)
{
    Write({0x02, 0x08, std::uint8_t(page), 0x00, 0x55, 0x00});
    ++g_UnansweredCount;
}

void Crc16Controller::RequestPage(int page)
{
    if (g_BlackBoxMode || g_ItrMode || g_IduOpTimeRead)
        return;
    if (!SendWaitingCommand())
        AskPage(page);
}

void Crc16Controller::RequestControl()
{
    if (g_BlackBoxMode || g_ItrMode || g_IduOpTimeRead)
        return;
    // The commands have made the data wait.
    if (!SendWaitingCommand() && !AnyControlRequest())
        AskPage(kData);
}

// Commands that make the end of a data cycle wait; the hub sends them one a second.
bool Crc16Controller::HoldsCycle() const
{
    const auto& r = g_ControlRequest;
    return (g_OduControlPending && m_OduCtrl.count > 0) || (r[kHruFrames].first && m_HruCtrl.count > 0) ||
           r[kEevOriginal].second || r[kIduFrames].first || r[kIduFrames].second || r[kEevPulse].second ||
           r[kDrainPump].first || r[kHruPages].first;
}

// False when no command waits.
bool Crc16Controller::SendWaitingCommand()
{
    if (SendIduFrame())
        return true;
    if (m_class.hruUnits && (SendHruPage(g_ControlRequest[kHruPages].first, m_hruSystemPage, m_hruSystemSent) ||
                             SendHruPage(g_ControlRequest[kHruPages].second, m_hruUnitPage, m_hruUnitSent)))
        return true;
    if (SendValveFrame() || SendHruControl() || SendOduControl())
        return true;
    if (m_class.defrost && g_DefrostOilRequest) {
        g_DefrostOilRequest = 0;
        if (m_pComm)
            m_pComm->Write(BuildDefrostFrame(m_bDefrost, m_bOilReturn));
        return true;
    }
    return false;
}

void Crc16Controller::SendIDUCommands()
{
    m_IduCmdFrames.clear();
    for (int group = 0; group < 8; ++group)
        m_IduCmdFrames.push_back(BuildIduCommandFrame(group));
    m_iduWalk.Restart();
    g_ControlRequest[kIduFrames].second = 1;
}

bool Crc16Controller::SendIduFrame()
{
    int& request = g_ControlRequest[kIduFrames].second;
    if (!request)
        return false;
    const std::optional<int> group = m_iduWalk.Next(g_IDUCommandGroups8);
    if (!group || *group >= int(m_IduCmdFrames.size())) {
        request = 0;
        return false;
    }
    if (m_pComm)
        m_pComm->Write(m_IduCmdFrames[*group]);
    return true;
}

bool Crc16Controller::BuildHruSystemPage()
{
    if (!m_class.hruUnits)
        return false;
    m_hruSystemPage = BuildHruSystemFrame();
    m_hruSystemSent = 0;
    g_ControlRequest[kHruPages].first = 1;
    return true;
}

bool Crc16Controller::BuildHruUnitPage()
{
    if (!m_class.hruUnits)
        return false;
    m_hruUnitPage = BuildHruUnitFrame();
    m_hruUnitSent = 0;
    g_ControlRequest[kHruPages].second = 1;
    return true;
}

bool Crc16Controller::SendHruPage(int& request, const Frame& page, int& sent)
{
    if (!request)
        return false;
    if (sent >= 2 || page.empty()) {
        request = sent = 0;
        return false;
    }
    if (m_pComm)
        m_pComm->Write(page);
    if (++sent == 2)
        StoreHruUnit(Bytes(page));
    return true;
}

bool Crc16Controller::SendValveFrame()
{
    for (int kind = 0; kind < kEevKinds; ++kind) {
        int& request = EevRequest(EevKind(kind));
        if (!request)
            continue;
        IDU_EEV_ORDER& order = g_IduEevOrders[kind];
        auto& valves = m_valves[kind];
        if (std::exchange(valves.number, order.number) != order.number)
            valves.walk.Restart();
        if (const std::optional<int> group = valves.walk.Next(order.table.aGroupCode)) {
            if (m_pComm)
                m_pComm->Write(BuildValveFrame(EevKind(kind), *group));
            return true;
        }
        request = 0;
        order = {};
    }
    return false;
}

bool Crc16Controller::SendHruControl()
{
    int& request = g_ControlRequest[kHruFrames].first;
    const int count = std::min(m_HruCtrl.count, int(m_HruCtrl.slots.size()));
    if (!request || count < 1 || m_HruCtrl.rounds >= 2 * g_System.UnitOfHRU) {
        request = m_HruCtrl.rounds = m_HruCtrl.next = 0;
        return false;
    }
    const SendArea::Slot& slot = m_HruCtrl.slots[m_HruCtrl.next % count];
    if (slot.send) {
        Frame frame = slot.frame;
        frame.resize(23);
        Write(std::move(frame));
    }
    m_HruCtrl.next = (m_HruCtrl.next + 1) % count;
    ++m_HruCtrl.rounds;
    return true;
}

// The frames go out in turn for as long as the control window asks for it.
bool Crc16Controller::SendOduControl()
{
    const int count = std::min(m_OduCtrl.count, int(m_OduCtrl.slots.size()));
    if (!g_OduControlPending || count < 1)
        return false;
    const SendArea::Slot& slot = m_OduCtrl.slots[m_OduCtrl.next % count];
    if (slot.send) {
        // Byte 1 tells which of the two forms this frame has.
        constexpr int kFine = 30;
        Frame frame = slot.frame;
        frame.resize(frame.size() > 1 && frame[1] == kFine ? 28 : 25);
        Write(std::move(frame));
    }
    m_OduCtrl.next = (m_OduCtrl.next + 1) % count;
    return true;
}

bool Crc16Controller::SendSetPoint(float value)
{
    return m_class.readsInfo && m_pComm && m_pComm->Write(BuildSetPointFrame(value)) > 0;
}

// ---- Receiving

void Crc16Controller::OnCommunication()
{
    if (m_pComm && m_pDecoder)
        m_line.OnFrames(*m_pComm, *m_pDecoder);
}

void Crc16Controller::OnCommunicationFramed()
{
    if (m_pComm && m_pDecoder)
        m_line.OnPackets(*m_pComm, *m_pDecoder);
}

void Crc16Controller::OnCommunication_()
{
    if (!m_pComm || !m_pDecoder)
        return;
    if (g_BlackBoxMode)
        TakeBlackBox();
    else if (g_ItrMode)
        TakeReport();
    else
        TakePages();
    if (g_CycleCount == kFirstData)
        AnnounceFirstData();
}

// A frame begins here. One that is too short for its own head and check is none.
bool Crc16Controller::AtHead() const
{
    const CRxBuffer& ring = m_pComm->Ring();
    return ring.IsCmdFrameHead() && ring.PeekByte1() >= kShortest;
}

// Skips what is no frame. False: there is none, and the ring has been emptied.
bool Crc16Controller::HuntHead()
{
    CRxBuffer& ring = m_pComm->Ring();
    int& skipped = g_counters[&m_class].skipped;
    while (!AtHead()) {
        if (ring.GetCount() < kShortest)
            break;
        if (++skipped > kMostSkipped) {
            ring.Clear();
            LinkFailed(kBadChecksum);
            return false;
        }
        ring.Drop(1);
    }
    skipped = 0;
    return true;
}

bool Crc16Controller::TakeFrame(int length)
{
    return m_pComm->Ring().Take(g_RxFrame.data(), length) == length;
}

void Crc16Controller::TakePages()
{
    CRxBuffer& ring = m_pComm->Ring();
    if (ring.GetCount() > kMostWaiting) {
        ring.Clear();
        LinkFailed(kNoAnswer);
        return;
    }
    bool taken = false, huntFailed = false;
    m_dataPage = false;
    while (ring.GetCount() >= kShortest) {
        if (!HuntHead()) {
            huntFailed = true;
            break;
        }
        const int length = ring.PeekByte1();
        if (!AtHead() || length > ring.GetCount() || !TakeFrame(length))
            break;
        const FrameBytes frame(g_RxFrame.data(), std::size_t(length));
        taken = true;
        m_nCode = frame[2];
        m_dataPage = false;
        const bool good = CheckCrc16BE(frame.Bytes());
        if (g_IduOpTimeRead)
            TakeOpTime(frame, good);
        else if (g_ProductInfoRead)
            TakeInfo(frame, good);
        else
            HandleFrame(frame, good);
        if (!g_Parser.m_bIdentified)
            break;
    }
    // A reply that is still coming in must not be followed up: every request discards what waits in the line.
    if (taken || huntFailed)
        FollowUp(huntFailed);
}

void Crc16Controller::HandleFrame(FrameBytes frame, bool good)
{
    if (!In(m_nCode, {{10, 17}, {31, 34}, {41, 43}}) && !(m_class.codes36 && In(m_nCode, {{36, 37}})) &&
        !(m_class.code38 && m_nCode == 38))
        return;
    if (!good) {
        LinkFailed(kBadChecksum);
        return;
    }
    if (m_nCode == 10 || m_nCode == 11)
        g_Parser.m_bIdentified = 1;
    m_dataPage = In(m_nCode, {{12, 17}, {41, 43}});
    Decode(frame);
}

void Crc16Controller::Decode(FrameBytes frame)
{
    if (!BeginDecoding())
        return;
    const int code = frame[2];
    int index = code == 41 ? frame[4] : code == 42 ? frame[4] - 64 : frame[3];
    if (In(code, {{10, 17}, {31, 31}, {43, 43}}) || (m_class.code32 && code == 32))
        index -= 100;
    else if (!In(code, {{41, 42}}) && !(m_class.codes36 && In(code, {{36, 37}})) && !(m_class.code38 && code == 38))
        return;
    m_pDecoder->DecodeCommandPage(frame, code, index);
    // The page of a heat-recovery unit comes in two parts and is shown with the first.
    if (!(m_class.hruUnits && code == 42 && frame[3] != 100))
        m_pDecoder->SetParser(frame, code, index);
}

// What is asked next depends on the last frame that was taken.
void Crc16Controller::FollowUp(bool huntFailed)
{
    RunCounters& run = g_counters[&m_class];
    const bool identified = !m_class.waitsForIdentity || g_IdentifyCount > 1;
    const bool endOfCycle = m_nCode == 14 && m_dataPage;
    if (m_nCode == 11) {
        run.versions = std::min(run.versions + 1, 255);
        RequestPage(run.versions <= m_class.versionReplies ? 11 : identified ? kData : 10);
        Rest(4);
    } else if (m_nCode == 10 || endOfCycle) {
        if (endOfCycle && g_CycleCount < kFirstData)
            ++g_CycleCount;
        if (HoldsCycle())
            return;
        if (huntFailed) {
            RequestPage(11);
            Rest(4);
        } else if (!identified) {
            RequestPage(10);
        } else if (m_class.readsInfo && !run.infoRead) {
            g_Parser.RequestProductInfo();
        } else {
            RequestPage(kData);
        }
    } else if (m_class.asksIdentityAfterAll && m_nCode == kData && g_IdentifyCount <= 1) {
        RequestPage(10); // once a burst, not after each of its pages
    } else if (m_nCode == 36 && !g_IduOpTimeRead) {
        RequestPage(kData); // the information that interrupted the data has come
    }
}

// ---- Black box and test-run report: records and pages one after the other

bool Crc16Controller::StartBlackBox()
{
    m_silence = m_asked = 0;
    AskAgain();
    return true;
}

bool Crc16Controller::StartItrReport()
{
    m_nItrPage = 1;
    m_silence = m_asked = 0;
    AskAgain();
    return true;
}

void Crc16Controller::AskAgain()
{
    if (g_BlackBoxMode)
        Write({0x02, 0x08, 0x3D, std::uint8_t(g_BlackBoxRecord), 0x00, 0x00});
    else if (g_ItrMode)
        Write({0x02, 0x08, 0x3F, std::uint8_t(m_nItrPage), 0x00, 0x00});
}

// A whole good record stands in g_RxFrame.
bool Crc16Controller::TakeRecord(bool (CRxBuffer::*isHead)() const, int length)
{
    CRxBuffer& ring = m_pComm->Ring();
    while (!(ring.*isHead)() && ring.GetCount() >= 10)
        ring.Drop(1);
    const int announced = ring.PeekByte1();
    if (ring.GetCount() < length || announced < length || ring.GetCount() < announced || !TakeFrame(announced))
        return false;
    return CheckCrc16BE(Bytes(g_RxFrame).first(std::size_t(announced)));
}

void Crc16Controller::TakeBlackBox()
{
    if (!TakeRecord(&CRxBuffer::IsPage61Head, m_class.blackBoxLength) || g_RxFrame[3] != g_BlackBoxRecord)
        return;
    g_BlackBoxSubPage = g_RxFrame[2];
    m_silence = m_asked = 0;
    PostToStatus(0, kLinkAlive);
    if (++g_BlackBoxRecord <= kLastRecord) {
        AskAgain();
        return;
    }
    g_BlackBoxMode = g_BlackBoxRecord = 0;
    m_pComm->Ring().Clear();
    RequestPage(kData);
}

void Crc16Controller::TakeReport()
{
    if (!TakeRecord(&CRxBuffer::IsHead203F, 32) || g_RxFrame[3] != m_nItrPage)
        return;
    m_silence = m_asked = 0;
    if (m_nItrPage < kLastReportPage) {
        ++m_nItrPage;
        AskAgain();
        return;
    }
    g_ItrMode = 0;
    RequestPage(kData);
}

void Crc16Controller::Fail()
{
    g_TransferFailed = 1;
    g_BlackBoxMode = g_BlackBoxRecord = g_ItrMode = 0;
    RequestPage(kData);
}

void Crc16Controller::OnTransferTick()
{
    constexpr int kTick = 100, kPatience = 1000, kMostAsked = 3;
    m_silence += kTick;
    if (m_silence < kPatience)
        return;
    m_silence = 0;
    if (g_IduOpTimeRead) {
        AskOpTime();
        return;
    }
    const bool givesUp = ++m_asked > kMostAsked;
    if (g_BlackBoxMode || g_ItrMode)
        givesUp ? Fail() : AskAgain();
    else if (g_ProductInfoRead)
        givesUp ? EndInfo(false) : AskInfo();
}

// ---- Information about the units

bool Crc16Controller::StartOduInfo()
{
    if (!m_class.readsInfo)
        return false;
    Rest(2);
    Write({0x02, 0x08, 0x24, 0x00, 0x55, 0x00});
    return true;
}

bool Crc16Controller::StartIduOpTime()
{
    if (!m_class.readsInfo)
        return false;
    m_opTimeRequests = m_silence = 0;
    AskOpTime();
    return true;
}

void Crc16Controller::AskOpTime()
{
    if (++m_opTimeRequests > kMostInfoRequests) {
        g_Parser.EndIduOpTime();
        RequestPage(kData);
        return;
    }
    Rest(2);
    Write({0x02, 0x08, 0x24, std::uint8_t(g_IduOpTimeIndex), 0x55, 0x00});
}

// Other pages may still be on their way: only silence makes the controller ask again.
void Crc16Controller::TakeOpTime(FrameBytes frame, bool good)
{
    if (frame[2] != 36 || frame[3] != 101 || !good)
        return;
    const int asked = g_IduOpTimeIndex;
    Decode(frame); // moves on to the next unit
    m_silence = 0;
    if (g_IduOpTimeIndex > g_IduOpTimeCount) {
        g_Parser.EndIduOpTime();
        return;
    }
    if (g_IduOpTimeIndex != asked)
        m_opTimeRequests = 0;
    AskOpTime();
}

bool Crc16Controller::StartProductInfo()
{
    if (!m_class.readsInfo)
        return false;
    m_nInfoRequests = m_silence = m_asked = 0;
    AskInfo();
    return true;
}

void Crc16Controller::AskInfo()
{
    if (m_nInfoRequests > kMostInfoRequests) {
        EndInfo(false);
        return;
    }
    ++m_nInfoRequests;
    Rest(2);
    Write({0x02, 0x08, 0x25, std::uint8_t(g_ProductInfoPage), 0x55, 0x00});
}

void Crc16Controller::TakeInfo(FrameBytes frame, bool good)
{
    constexpr int kLastPage = 103, kMostReads = 4;
    if (frame[2] != 37 || frame[3] < 100 || frame[3] > kLastPage || !good)
        return;
    Decode(frame); // moves on to the next page
    m_silence = m_asked = 0;
    if (g_ProductInfoPage > kLastPage) {
        if (CheckProductInfo() || ++m_nInfoRetries >= kMostReads) {
            m_nInfoRetries = 0;
            EndInfo(true);
            return;
        }
        g_ProductInfoPage = 100;
        m_nInfoRequests = 0;
    }
    AskInfo();
}

// What waits for the texts goes on, whether all have come or not.
void Crc16Controller::EndInfo(bool complete)
{
    g_ProductInfoRead = g_ProductInfoPage = m_nInfoRequests = 0;
    g_counters[&m_class].infoRead = true;
    if (g_ItrAfterProductInfo) {
        g_Parser.Continue(CProtoParser::kNextReport);
    } else if (g_ModelInfoPending) {
        g_Parser.Continue(CProtoParser::kNextModelList);
    } else if (complete && g_Parser.RequestOduInfo()) {
        return;
    }
    RequestPage(kData); // meanwhile
}
