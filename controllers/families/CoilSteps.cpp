#include "controllers/families/CoilSteps.h"

#include "common/Messages.h"
#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "proto/CommandState.h"
#include "proto/ForcedState.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <utility>

namespace
{
constexpr int kUp = 1, kDown = 2; // behind the mode coil
constexpr int kTolerance = 1;

bool ReportsManual(int modeState)
{
    return modeState != CoilActuator::kNone && g_ChillerActuators[std::size_t(modeState)] == 1;
}

void NoteManual(const CoilActuator* actuator)
{
    if (std::ranges::count(g_ManualActuators, actuator->name) == 0)
        g_ManualActuators.emplace_back(actuator->name);
}

void TellDropped(const CoilOrder& order)
{
    TellText("TXT_COIL_DROPPED", order.Describe());
}
} // namespace

std::string CoilOrder::Describe() const
{
    const std::string aim = !manual              ? GetText("TXT_COIL_AUTO")
                            : actuator->IsPump() ? GetText(target ? "TXT_COIL_ON" : "TXT_COIL_OFF")
                                                 : std::to_string(target);
    return GetText(actuator->name) + " → " + aim + ".";
}

void CoilSteps::Start(CoilOrder order)
{
    if (!order.manual) // he takes it to be manual, whoever has made it so
        NoteManual(order.actuator);
    Drop(order.actuator);
    m_next.push_back(order);
    if (Now() != State::Running)
        BeginNext();
}

// Ends every EXE, and whatever waits for this actuator.
void CoilSteps::Drop(const CoilActuator* replaced)
{
    if (Now() != State::Running) {
        m_next.clear();
        return;
    }
    const auto ends = [replaced](const CoilOrder& order) {
        if (order.manual && order.actuator != replaced)
            TellDropped(order);
        return order.manual || order.actuator == replaced;
    };
    std::erase_if(m_next, ends);
    if (ends(m_run.order))
        End(State::Idle);
}

void CoilSteps::BeginNext()
{
    m_run = {.order = m_next.front(), .nearest = std::numeric_limits<int>::max()};
    m_next.pop_front();
    m_state = State::Running;
    g_ChillerActuators[0] = m_run.order.target;
    g_OduControlPending = 1;
}

CoilSteps::State CoilSteps::Now() const
{
    return m_state == State::Running && !g_OduControlPending ? State::Idle : m_state;
}

// A failure stays for the engineer to see, so nothing follows it.
void CoilSteps::End(State how)
{
    m_state = how;
    g_OduControlPending = 0;
    if (how == State::Done && !m_run.order.manual)
        std::erase(g_ManualActuators, m_run.order.actuator->name);
    if (how != State::Done && how != State::Idle)
        std::ranges::for_each(std::exchange(m_next, {}), TellDropped);
    if (!m_next.empty())
        BeginNext();
}

std::optional<CoilWrite> CoilSteps::BuildCoilWrite()
{
    std::erase_if(g_UnreportedModes, [](const auto& entry) {
        const auto& [modeState, press] = entry;
        return ReportsManual(modeState) == press.manual || NowMs() >= press.until;
    });
    if (Now() != State::Running)
        return std::nullopt;
    const CoilOrder& order = m_run.order;
    const bool ofMode = m_run.writes == 0 || !order.manual;
    if (ofMode && g_UnreportedModes.contains(order.actuator->modeState))
        return std::nullopt;
    if (!order.manual && (m_run.pressedKey || m_run.writes == 2)) {
        End(ReportsManual(order.actuator->modeState) ? State::StillManual : State::Done);
        return std::nullopt;
    }
    const std::optional<CoilWrite> write = ofMode ? ModeWrite() : Pulse();
    m_run.awaitsEcho = write.has_value();
    m_run.writes += m_run.awaitsEcho;
    return write;
}

CoilWrite CoilSteps::ModeWrite()
{
    const auto [actuator, manual, target] = m_run.order;
    NoteManual(actuator);
    if (actuator->modeState == CoilActuator::kNone)
        return {actuator->coil, manual};
    m_run.pressedKey = ReportsManual(actuator->modeState) != manual;
    if (m_run.pressedKey)
        g_UnreportedModes[actuator->modeState] = {manual, NowMs() + m_timeToReport};
    return {actuator->coil, m_run.pressedKey};
}

std::optional<CoilWrite> CoilSteps::Pulse()
{
    const CoilActuator& actuator = *m_run.order.actuator;
    if (actuator.IsPump())
        return CoilWrite{actuator.coil + (m_run.order.target ? kUp : kDown), true};

    const int way = m_run.order.target - g_ChillerActuators[std::size_t(actuator.reading)];
    const int distance = std::abs(way);
    if (distance < m_run.nearest) {
        m_run.nearest = distance;
        m_run.idleSteps = 0;
    }
    if (distance <= kTolerance)
        End(State::Done);
    else if (m_run.idleSteps++ >= kMostIdleSteps || m_run.writes > kMostSteps)
        End(State::Stuck);
    else
        return CoilWrite{actuator.coil + (way > 0 ? kUp : kDown), true};
    return std::nullopt;
}

void CoilSteps::OnWritten(bool confirmed)
{
    if (!std::exchange(m_run.awaitsEcho, false) || Now() != State::Running) // it was a write of the order before
        return;
    if (!confirmed)
        End(State::Unconfirmed);
    else if (m_run.writes == 2 &&
             (m_run.order.manual ? m_run.order.actuator->IsPump() : !ReportsManual(m_run.order.actuator->modeState)))
        End(State::Done);
}

// Else the order would go on by itself, at a time when nobody expects it.
void CoilSteps::OnReadingsSkipped()
{
    if (Now() == State::Running)
        End(State::Blind);
}
