#include "proto/SilenceWatch.h"

#include <utility>

void SilenceWatch::HearGoodFrame(std::int64_t now)
{
    m_frame = now;
    m_waited = false;
    m_down.reset();
}

// One spoilt page breaks the chain, and a unit need not answer commands. So the link is down only when the two requests
// that follow the silence stay unanswered too.
SilenceWatch::Judgement SilenceWatch::Judge(std::int64_t now, const Line& line)
{
    constexpr int kJustNow = 300, kRestOfFrame = 500;
    if (m_down && now >= *m_down) {
        m_down.reset();
        return {Verdict::Down};
    }
    if (line.packets && now < m_frame + kPacketSilence)
        return {Verdict::Wait, UntilPacketSilence(now)};
    // Bytes have just come and may yet become a good frame. Waited for once only: noise looks the same.
    if (!line.packets && line.bytesWait && now - m_bytes < kJustNow && !std::exchange(m_waited, true))
        return {Verdict::Wait, line.down ? 0 : kRestOfFrame};

    const bool begins = !m_down;
    if (begins && !line.down)
        m_down = now + kLastChance;
    if (line.packets)
        return {Verdict::AskAnew, kPacketSilence};
    // The answer may get lost too.
    return {Verdict::AskAnew, !m_down ? 0 : begins && line.asks ? kLastChance / 2 : kSilence};
}

bool SilenceWatch::IsCutFrame(std::int64_t now, bool bytesWait)
{
    constexpr int kLongestPause = 1000; // that an adapter may make within a frame
    if (!bytesWait)
        m_bytes = now;
    return now - m_bytes >= kLongestPause;
}
