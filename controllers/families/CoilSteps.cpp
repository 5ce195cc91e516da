#include "controllers/families/CoilSteps.h"

#include "proto/CommandState.h"

#include <cstdlib>
#include <limits>
#include <utility>

namespace
{
constexpr int kUp = 1, kDown = 2; // behind the mode coil
constexpr int kTolerance = 1;
} // namespace

void CoilSteps::Start(CoilOrder order)
{
    *this = {};
    m_order = order;
    m_state = State::Running;
    m_nearest = std::numeric_limits<int>::max();
    g_ChillerActuators[0] = order.target;
    g_OduControlPending = 1;
}

CoilSteps::State CoilSteps::Now() const
{
    return m_state == State::Running && !g_OduControlPending ? State::Idle : m_state;
}

void CoilSteps::End(State how)
{
    m_state = how;
    g_OduControlPending = 0;
}

std::optional<CoilWrite> CoilSteps::BuildCoilWrite()
{
    if (Now() != State::Running)
        return std::nullopt;
    if (!m_order.manual && m_writes == 2) {
        End(ReportsManual() ? State::StillManual : State::Done);
        return std::nullopt;
    }
    const std::optional<CoilWrite> write = m_writes == 0 || !m_order.manual ? ModeWrite() : Pulse();
    m_awaitsEcho = write.has_value();
    m_writes += m_awaitsEcho;
    return write;
}

bool CoilSteps::ReportsManual() const
{
    const int state = m_order.actuator->modeState;
    return state != CoilActuator::kNone && g_ChillerActuators[std::size_t(state)] == 1;
}

CoilWrite CoilSteps::ModeWrite() const
{
    const CoilActuator& actuator = *m_order.actuator;
    if (actuator.modeState == CoilActuator::kNone)
        return {actuator.coil, m_order.manual};
    return {actuator.coil, ReportsManual() != m_order.manual};
}

std::optional<CoilWrite> CoilSteps::Pulse()
{
    const CoilActuator& actuator = *m_order.actuator;
    if (actuator.IsPump())
        return CoilWrite{actuator.coil + (m_order.target ? kUp : kDown), true};

    const int way = m_order.target - g_ChillerActuators[std::size_t(actuator.reading)];
    const int distance = std::abs(way);
    if (distance < m_nearest) {
        m_nearest = distance;
        m_idleSteps = 0;
    }
    if (distance <= kTolerance)
        End(State::Done);
    else if (m_idleSteps++ >= kMostIdleSteps || m_writes > kMostSteps)
        End(State::Stuck);
    else
        return CoilWrite{actuator.coil + (way > 0 ? kUp : kDown), true};
    return std::nullopt;
}

void CoilSteps::OnWritten(bool confirmed)
{
    if (!std::exchange(m_awaitsEcho, false) || Now() != State::Running) // it was a write of the order before
        return;
    if (!confirmed)
        End(State::Unconfirmed);
    else if (m_writes == 2 && (m_order.manual ? m_order.actuator->IsPump() : !ReportsManual()))
        End(State::Done);
}

// Else the order would go on by itself, at a time when nobody expects it.
void CoilSteps::OnReadingsSkipped()
{
    if (Now() == State::Running)
        End(State::Blind);
}
