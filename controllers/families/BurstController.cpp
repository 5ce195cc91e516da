#include "controllers/families/BurstController.h"

#include <optional>

// Every request discards the rest of the reply. So a call follows up once, on the last page that it has taken itself;
// where that leaves the chain broken, the hub sets it going again.
void BurstController::TakePages(FrameReader& pages, int lastPage, int firstData)
{
    using Found = FrameReader::Found;
    constexpr int kCode = 2;
    std::optional<int> last;
    bool huntFailed = false;
    for (Found found; (found = pages.Next(m_link.Ring())) != Found::Nothing;) {
        const FrameBytes frame = pages.Taken();
        const int code = frame[kCode];
        if (found != Found::Good) {
            m_link.OnFault(found == Found::TooLong ? kNoAnswer : kBadChecksum);
            huntFailed |= found == Found::NoHead;
            if (found == Found::Spoilt && NothingFollows(code))
                last = code;
            continue;
        }
        m_link.OnGoodFrame(frame);
        OnPageCode(code);
        last.reset();
        if (TakeRead(frame))
            continue;
        last = code;
        Decode(frame);
        // What is held back is no part of a complete data set.
        if (last == lastPage && HasValues())
            m_link.CountCycle(firstData);
    }
    if (last)
        FollowUp(*last, huntFailed);
}
