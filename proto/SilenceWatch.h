#pragma once

#include <cstdint>
#include <optional>

// Is the unit still there? Judges by what has come and when, and nothing else: to ask, to keep the time and to tell the
// engineer is the hub's part. All times are milliseconds of the caller's.
class SilenceWatch
{
public:
    static constexpr int kSilence = 4000, kPacketSilence = 7000; // without a good frame, until the unit is asked anew
    static constexpr int kLastChance = 2000;                     // from then, until the link is down

    void HearBytes(std::int64_t now) { m_bytes = now; }
    void HearGoodFrame(std::int64_t now);

    // How the link stands at the moment.
    struct Line {
        bool packets = false;   // of the indoor-unit line: they come unasked
        bool asks = false;      // the hub asks anew; else the controller does, or the units talk by themselves
        bool down = false;      // already
        bool bytesWait = false; // that are no whole frame yet
    };
    enum class Verdict {
        Wait,
        AskAnew, // no good frame has come for too long
        Down,    // and none in the last chance
    };
    struct Judgement {
        Verdict verdict = Verdict::Wait;
        int next = 0; // when to judge again; 0: in the same time as before
        bool operator==(const Judgement&) const = default;
    };
    // To be asked when that time is over, and at the end of the last chance.
    Judgement Judge(std::int64_t now, const Line& line);

    // A command would break off the answer now.
    bool IsLastChance() const { return m_down.has_value(); }
    void EndLastChance() { m_down.reset(); }
    // When to judge packets again.
    int UntilPacketSilence(std::int64_t now) const
    {
        return now < m_frame + kPacketSilence ? int(m_frame + kPacketSilence - now) : kPacketSilence;
    }

    // A unit may break off an answer when it is asked anew. The rest never comes, and the new answer, if it is shorter,
    // would be taken for it. To be asked at each tick: what comes into an empty ring is new, also while its message
    // still waits.
    bool IsCutFrame(std::int64_t now, bool bytesWait);

private:
    std::int64_t m_bytes = 0;           // when they came, or none waited
    std::int64_t m_frame = 0;           // the last good one
    bool m_waited = false;              // for the rest of a frame, since then
    std::optional<std::int64_t> m_down; // end of the last chance
};
