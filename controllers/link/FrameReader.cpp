#include "controllers/link/FrameReader.h"

#include "proto/LinkState.h"

FrameBytes FrameReader::Taken() const
{
    return {g_RxFrame.data(), std::size_t(m_length)};
}

// Of a bad frame only the first byte is dropped: it may have been cut, and then the next good one begins inside it.
FrameReader::Found FrameReader::Next(CRxBuffer& ring)
{
    for (int waiting; (waiting = ring.GetCount()) >= m_rules.shortest;) {
        const int length = m_rules.length(ring);
        const bool head = length >= m_rules.shortest, whole = length <= waiting;
        if (head && !whole && waiting <= m_rules.mostWaiting)
            break;
        if (head && whole) {
            m_length = ring.Copy(g_RxFrame.data(), length);
            if (m_rules.check(Taken().Bytes())) {
                ring.Drop(length);
                m_skipped = m_doubted = 0;
                return Found::Good;
            }
        }
        ring.Skip(1);
        if (m_doubted > 0) {
            --m_doubted;
        } else if (head) {
            m_skipped = 0;
            m_doubted = length - 1;
            return whole ? Found::Spoilt : Found::TooLong;
        } else if (++m_skipped > m_rules.mostSkipped) {
            m_skipped = 0;
            return Found::NoHead;
        }
    }
    return Found::Nothing;
}
