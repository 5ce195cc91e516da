#pragma once

#include "common/Messages.h"
#include "proto/Checks.h"
#include "proto/CommPort.h"
#include "proto/Controller.h"

#include <cstdint>
#include <vector>

using Frame = std::vector<std::uint8_t>;

// What a controller is connected to, and how the connection stands.
class Link
{
public:
    void Attach(CCommPort& port, Decoder& decoder, ControllerHub& hub);

    CRxBuffer& Ring() const { return m_port->Ring(); }
    Decoder& Pages() const { return *m_decoder; }
    ControllerHub& Hub() const { return *m_hub; }

    // False: the frame has not gone out whole.
    bool Write(Bytes frame);

    // A frame has come that noise cannot have made: the unit is there.
    void OnGoodFrame(FrameBytes frame = {});
    std::int64_t SinceGoodFrame() const; // ms
    // A unit need not listen while it sends, and each frame that it gets may be answered, even a command with all data.
    // After this long without a page it is quiet, or at once when the last page of its answer has come.
    static constexpr int kLongestPause = 900; // ms
    bool UnitMaySend() const;
    bool WasAnswered() const { return m_lastGoodFrame > m_lastWritten; } // the frame that was written last
    void OnAnswerEnded() { m_answerEnded = true; }
    // Its answer has ended since the last frame was written, and it sends again: it has heard that frame after all.
    bool AnswersAnew() const { return m_answersAnew; }
    // In one of the ways that the status panel shows. One spoilt frame is not a lost link: the hub judges that.
    void OnFault(LinkStatus status) const;
    // All pages have come once more. After `needed` times the view is told, once a connection, that all values are
    // there.
    void CountCycle(int needed);
    std::int64_t SinceCycle() const; // ms

private:
    CCommPort* m_port = nullptr;
    Decoder* m_decoder = nullptr;
    ControllerHub* m_hub = nullptr;
    std::int64_t m_lastGoodFrame = 0, m_lastWritten = 0, m_lastCycle = 0; // when
    bool m_answerEnded = false, m_answersAnew = false;
};
