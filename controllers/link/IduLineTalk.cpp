#include "controllers/link/IduLineTalk.h"

#include "platform/core/Clock.h"
#include "proto/Decoder.h"
#include "proto/SystemState.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr int kOutdoorUnit = 'X', kSenderY = 'Y', kLastIdu = 64, kLastHru = 80; // senders of plain frames
constexpr int kLength = 20;
constexpr int kGroup = 4; // indoor units in one answer

// Types of packets
constexpr int kAttributes = 0x0201, kMoreAttributes = 0x0204, kOduPages = 0x0212;
constexpr int kBetweenPackets = 400; // ms

bool IsKnownSender(int head)
{
    return head == kOutdoorUnit || head == kSenderY || head <= kLastIdu;
}

bool IsOtherSender(int head)
{
    return head >= 0x80 && head <= 0x80 + kLastIdu;
}
} // namespace

std::array<std::uint8_t, 20> BuildEmptyAnswer()
{
    std::array<std::uint8_t, 20> answer = {kOutdoorUnit};
    SetPacket20Sums(answer);
    return answer;
}

std::array<std::uint8_t, 20> BuildPollAnswer(int group, std::span<const IDU_COMMAND> commands, PackCommand pack,
                                             int firstGroup)
{
    std::array<std::uint8_t, 20> answer = {kOutdoorUnit};
    for (int n = 0; n < kGroup; ++n) {
        const int unit = group * kGroup + n + 1;
        if (unit > int(commands.size()) || !commands[unit - 1].nSelected)
            continue;
        std::ranges::copy(pack(unit, commands[unit - 1]), answer.begin() + 2 + 4 * n);
        answer[1] = std::uint8_t(0x80 + firstGroup + group);
    }
    SetPacket20Sums(answer);
    return answer;
}

IduLineTalk::IduLineTalk(Link& link, const LineRules& rules, IduOrder& order)
    : m_link(link), m_rules(rules),
      m_frames({kLength, [](const CRxBuffer&) { return kLength; }, [this](Bytes frame) { return PassesCheck(frame); }}),
      m_gate([this] { return OduPages(m_rules.pagesOfUnit); },
             [this](int unit) { return OduPage(unit * m_rules.pagesOfUnit); },
             [this](PageId page) { return OduPage(page.index - page.index % std::max(m_rules.pagesOfUnit, 1)); }),
      m_order(order)
{
}

void IduLineTalk::RestartCommands()
{
    m_order.Add();
    m_announced = false;
}

void IduLineTalk::OnWritten(bool sent, IduUnits units)
{
    if (sent)
        m_order.OnSent(units, true);
    m_link.Hub().OnCommandWritten(sent);
}

void IduLineTalk::TakeOduPage(FrameBytes frame, int page)
{
    if (page < 0)
        return;
    m_link.Pages().DecodePage(frame, page);
    m_gate.Post(m_link.Pages(), frame, {page, page});
}

// ---- Plain frames

bool IduLineTalk::PassesCheck(Bytes frame) const
{
    // The check of other senders is not known. Their frames are passed over whole, as long as we are in step.
    if (IsForeign(frame[0]))
        return IsOtherSender(frame[0]) && m_badFrames == 0;
    return HasCrc(frame[0]) ? CheckCrc16BE(frame) : CheckPacket20Sums(frame);
}

bool IduLineTalk::IsForeign(int sender) const
{
    return m_rules.sortsHeads && !IsKnownSender(sender);
}

bool IduLineTalk::HasCrc(int sender) const
{
    return m_rules.sortsHeads && sender == kSenderY;
}

// Noise passes both sums once in ten minutes. So the first frame behind a long run of bad ones is not believed.
void IduLineTalk::OnFrames()
{
    using Found = FrameReader::Found;
    constexpr int kMostBadFrames = 10;
    for (Found found; (found = m_frames.Next(m_link.Ring())) != Found::Nothing;) {
        const FrameBytes frame = m_frames.Taken();
        m_badFrames += found != Found::Good;
        if (IsForeign(frame[0]))
            continue;
        if (found != Found::Good) {
            m_link.OnFault(HasCrc(frame[0]) ? kBadChecksum : kBadLineFrame);
            if (m_rules.tellsRubbish && !m_link.Hub().DoubtsSpeed() && ++m_blamedFrames == kMostBadFrames + 1)
                TellText("TXT_IDU_CONNECT_ERROR");
            continue;
        }
        if (std::exchange(m_badFrames, 0) > kMostBadFrames)
            continue;
        m_blamedFrames = 0;
        TakeFrame(frame);
    }
}

void IduLineTalk::TakeFrame(FrameBytes frame)
{
    m_link.OnGoodFrame();
    const int sender = frame[0];
    const bool decodes = g_bDisplayRunning && m_rules.decodes;
    if (sender == kOutdoorUnit) {
        if (decodes)
            TakeOduPage(frame, frame.bits(1, 0, 6) - 1);
        if (m_link.Ring().GetCount() < kLength) // else the line has gone on, and nobody listens any more
            Answer(frame[1]);
    } else if (decodes && sender >= 1 && sender <= kLastHru) {
        const int page = sender <= kLastIdu ? m_rules.iduPage + sender : sender;
        m_link.Pages().DecodePage(frame, page);
        m_link.Pages().SetParser(frame, page, page);
        if (sender == 1)
            m_link.CountCycle(m_rules.firstData);
    }
}

void IduLineTalk::Answer(int poll)
{
    const std::optional<int> group = m_order.NextGroup(GroupOfFour);
    if (group)
        OnWritten(m_link.Write(BuildPollAnswer(*group, m_order.Commands(), m_rules.pack, m_rules.firstGroup)),
                  GroupOfFour(*group));
    else if (AnswersIdle(poll))
        m_link.Write(BuildEmptyAnswer());
}

bool IduLineTalk::AnswersIdle(int poll)
{
    if (m_rules.idle == IdleAnswer::EveryPoll)
        return true;
    if (m_rules.idle == IdleAnswer::None || poll != m_nIduPoll)
        return false;
    if (m_rules.idle == IdleAnswer::InTurn)
        m_nIduPoll = m_nIduPoll == 1 ? 4 : m_nIduPoll - 1;
    return true;
}

// ---- Packets

void IduLineTalk::OnPackets()
{
    constexpr int kFirstData = 51, kMostFailures = 5;
    CRxBuffer& ring = m_link.Ring();
    int length;
    while ((length = ring.FindVFrame()) > 0) {
        ring.Drop(length);
        const CVFrameParser& packet = ring.FoundVFrame();
        TellMonitor(Passed::In, packet.Frame().Bytes());
        m_link.OnGoodFrame();
        if (g_bDisplayRunning)
            TakePacket(packet);
        m_link.CountCycle(kFirstData);
    }
    if (length < 0 && ++m_badSearches >= kMostFailures) {
        m_badSearches = 0;
        m_link.OnFault(kBadLineFrame);
    }
}

void IduLineTalk::TakePacket(const CVFrameParser& packet)
{
    constexpr int kRecord = 18;
    const FrameBytes receiver = packet.Address1();
    if (packet.Type() == kOduPages && receiver.size() >= 2 && receiver.u16be(receiver.size() - 2) == 0x80FF) {
        for (const int place : {0, kRecord}) // two pages of the outdoor unit
            if (const FrameBytes record = packet.Data().From(place); record.size() >= kRecord)
                TakeOduPage(record, record[1] - 1);
    } else if (packet.Type() == kAttributes || packet.Type() == kMoreAttributes) {
        m_link.Pages().SetIduAttributeData(packet);
    }
}

int IduLineTalk::Units() const
{
    return std::min(g_System.UnitOfIDU, int(m_order.Commands().size()));
}

bool IduLineTalk::SameForAll() const
{
    for (int unit = Units() + 1; unit <= kLastIdu; ++unit) // the system has more than were entered
        if (g_IduStatus[unit].presence == IduPresence::There)
            return false;
    const auto first = Pack(1);
    for (int unit = 1; unit <= Units(); ++unit)
        if (!m_order.Commands()[unit - 1].nSelected ||
            !std::equal(first.begin() + 1, first.end(), Pack(unit).begin() + 1))
            return false;
    return Units() > 1;
}

void IduLineTalk::SendCommandPacket(const Frame& target, IduUnits units, int like)
{
    const Frame self = {0x44, 0x55, 0x80, 0xFF};
    const auto entry = Pack(like);
    CVFrame packet;
    packet.address1 = m_rules.targetFirst ? target : self;
    packet.address2 = m_rules.targetFirst ? self : target;
    packet.type = {kAttributes >> 8, kAttributes & 0xFF};
    packet.items = {{0x77, 0, 1}, {0x6C, 1, 0x80}, {0x6D, 0, entry[1]}, {0x6E, 1, entry[2]}, {0x6F, 1, entry[3]}};
    const Frame bytes = packet.Build();
    const bool once = m_link.Write(bytes);
    Pause(kBetweenPackets);
    OnWritten(once && m_link.Write(bytes), units);
}

bool IduLineTalk::SendNextPacket()
{
    const std::optional<int> next = m_order.NextGroup(GroupOfOne);
    if (!next)
        return m_order.Unsent().any();
    if (!std::exchange(m_announced, true)) {
        m_link.Write(BuildVRequestA());
        Pause(kBetweenPackets);
    }
    if (SameForAll())
        SendCommandPacket({0xFF, 0xFF, 0xFF, 0xFF}, IdusBetween(1, Units()), 1);
    else
        SendCommandPacket({0x44, 0x55, 0x00, std::uint8_t(101 + *next)}, GroupOfOne(*next), *next + 1);
    return m_order.Unsent().any();
}
