#include "controllers/IduLineTalk.h"

#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/CommPort.h"
#include "proto/Decoder.h"
#include "proto/ItemPosting.h"
#include "proto/LinkState.h"
#include "proto/SystemState.h"

#include <algorithm>

bool BeginDecoding()
{
    g_UnansweredCount = 0;
    if (!g_LinkAlive) {
        PostToStatus(0, kLinkAlive);
        g_LinkAlive = 1;
    }
    return g_bDisplayRunning;
}

void LinkFailed(int status)
{
    PostToStatus(0, status);
    g_LinkAlive = 0;
}

void AnnounceFirstData()
{
    constexpr int kAnnounced = 255;
    if (!g_bPlayback)
        SendToView(kViewFirstData, 1);
    g_CycleCount = kAnnounced;
    g_FirstCycleDone = 1;
}

// ---- Plain frames

void IduLineTalk::OnFrames(CCommPort& link, Decoder& decoder)
{
    constexpr int kLength = 20, kTellAfter = 200;
    CRxBuffer& ring = link.Ring();
    if (ring.GetCount() < kLength)
        return;
    do {
        std::uint8_t bytes[kLength];
        for (int n = 0; n < kLength; ++n)
            bytes[n] = std::uint8_t(ring.Peek(n));
        if (!CheckPacket20Sums(bytes)) {
            LinkFailed(kBadLineFrame);
            if (m_rules.emptiesRing) {
                ring.Clear();
                break;
            }
            ring.Drop(1);
            if (++m_badFrames == kTellAfter + 1)
                TellText("TXT_IDU_CONNECT_ERROR");
            continue;
        }
        m_badFrames = 0;
        ring.Drop(kLength);

        const FrameBytes frame(bytes);
        const int sender = frame[0];
        if (BeginDecoding()) {
            const int page = sender == 'X' ? (frame[1] & 0x3F) - 1 : sender <= 64 ? sender + 120 : sender;
            if (sender == 'X' || (sender >= 1 && sender <= 80))
                TakePage(decoder, frame, page);
            if (sender == 1 && g_CycleCount < m_rules.firstData)
                ++g_CycleCount;
        }
        Answer(link, frame);
        // The last frame of a batch waits for the next batch, but not where a bad one costs all that follow.
    } while (ring.GetCount() >= kLength + !m_rules.emptiesRing);

    if (g_CycleCount == m_rules.firstData)
        AnnounceFirstData();
}

// Each outdoor unit has four pages, and every page brings all rows up to date, also those of other pages and units. So
// nothing is shown before all have come, or zeros would stand there for seconds. A unit that is counted but never
// speaks must not hide the others.
void IduLineTalk::TakePage(Decoder& decoder, FrameBytes frame, int page)
{
    constexpr int kPagesOfUnit = 4, kMostUnits = 4, kRounds = 3;
    decoder.DecodePage(frame, page);
    const int wanted = kPagesOfUnit * std::clamp(g_System.UnitOfODU, 1, kMostUnits);
    if (page >= 0 && page < kPagesOfUnit * kMostUnits && m_held < kRounds * wanted) {
        m_pages |= 1u << page;
        const unsigned all = (1u << wanted) - 1;
        if ((m_pages & all) != all) {
            ++m_held;
            return;
        }
    }
    decoder.SetParser(frame, page, page);
}

void IduLineTalk::Answer(CCommPort& link, FrameBytes frame)
{
    if (frame[0] != 'X')
        return;
    if (m_nIduPass < kAllSent) {
        link.Write(BuildPollAnswer(m_nIduCursor, m_commands, m_rules.pack));
        if (m_nIduCursor < g_System.UnitOfIDU / 4 + 1)
            ++m_nIduCursor;
        else
            ++m_nIduPass; // the last group is answered twice
    } else if (frame[1] == m_nIduPoll) {
        link.Write(BuildEmptyAnswer());
        m_nIduPoll = m_nIduPoll == 1 ? 4 : m_nIduPoll - 1;
    }
}

// ---- Packets

void IduLineTalk::OnPackets(CCommPort& link, Decoder& decoder)
{
    constexpr int kFirstData = 51, kMostFailures = 5;
    CRxBuffer& ring = link.Ring();
    int length;
    while ((length = ring.FindVFrame()) > 0) {
        ring.Drop(length);
        const CVFrameParser& packet = ring.FoundVFrame();
        TellMonitor(Passed::In, packet.Frame().Bytes());
        if (g_CycleCount < kFirstData)
            ++g_CycleCount;
        if (BeginDecoding())
            TakePacket(decoder, packet);
        if (g_CycleCount == kFirstData)
            AnnounceFirstData();
    }
    if (length < 0 && ++m_badSearches >= kMostFailures) {
        m_badSearches = 0;
        LinkFailed(kBadLineFrame);
    }
}

void IduLineTalk::TakePacket(Decoder& decoder, const CVFrameParser& packet)
{
    constexpr int kRecord = 18;
    const FrameBytes receiver = packet.Address1();
    if (packet.Type() == 0x0212 && receiver.size() >= 2 && receiver.u16be(receiver.size() - 2) == 0x80FF) {
        for (const int place : {0, kRecord}) // two pages of the outdoor unit
            if (const FrameBytes record = packet.Data().From(place); record.size() >= kRecord)
                TakePage(decoder, record, record[1] - 1);
    } else if (packet.Type() == 0x0201 || packet.Type() == 0x0204) {
        decoder.SetIduAttributeData(packet);
    }
}

bool IduLineTalk::SameForAll() const
{
    const int units = std::min(g_System.UnitOfIDU, int(m_commands.size()));
    for (int unit = 1; unit < units; ++unit) {
        const auto here = Pack(unit), next = Pack(unit + 1);
        if (!m_commands[unit].nSelected || !std::equal(here.begin() + 1, here.end(), next.begin() + 1))
            return false;
    }
    return units > 1;
}

void IduLineTalk::SendCommandPacket(CCommPort& link, const Frame& target, int unit)
{
    const Frame self = {0x44, 0x55, 0x80, 0xFF};
    const auto entry = Pack(unit);
    CVFrame packet;
    packet.address1 = m_rules.targetFirst ? target : self;
    packet.address2 = m_rules.targetFirst ? self : target;
    packet.type = {0x02, 0x01};
    packet.items = {{0x77, 0, 1}, {0x6C, 1, 0x80}, {0x6D, 0, entry[1]}, {0x6E, 1, entry[2]}, {0x6F, 1, entry[3]}};
    const Frame bytes = packet.Build();
    link.Write(bytes);
    Pause(400);
    link.Write(bytes);
}

bool IduLineTalk::SendNextPacket(CCommPort& link)
{
    if (m_nIduPass >= kAllSent)
        return false;
    const int units = std::min(g_System.UnitOfIDU, int(m_commands.size()));
    if (m_nIduCursor == 0) {
        link.Write(BuildVRequestA());
        Pause(400);
        if (SameForAll()) {
            SendCommandPacket(link, {0xFF, 0xFF, 0xFF, 0xFF}, 1);
            m_nIduCursor = units;
        }
    }
    while (m_nIduCursor < units && !m_commands[m_nIduCursor].nSelected)
        ++m_nIduCursor;
    if (m_nIduCursor < units) {
        const int unit = ++m_nIduCursor;
        SendCommandPacket(link, {0x44, 0x55, 0x00, std::uint8_t(100 + unit)}, unit);
    }
    if (m_nIduCursor < units)
        return true;
    m_nIduPass = kAllSent;
    return false;
}
