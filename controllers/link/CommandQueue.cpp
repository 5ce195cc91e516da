#include "controllers/link/CommandQueue.h"

#include "proto/SystemState.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr int kTimes = 2; // the units do not acknowledge

int SlotsInUse(const SendArea& area)
{
    return std::min(area.count, int(area.slots.size()));
}

Frame NextSlot(SendArea& area, Frame (*encode)(Frame))
{
    const int count = SlotsInUse(area);
    const SendArea::Slot& slot = area.slots[area.next % count];
    area.next = (area.next + 1) % count;
    return slot.send ? encode(slot.frame) : Frame();
}

// The addresses that a heat-recovery unit has once it has got this page.
void StoreHruUnit(FrameBytes page)
{
    constexpr int kUnit = 3, kFirstUnit = 100, kAddresses = 7;
    int place = kAddresses;
    for (auto& pipe : g_HRUTable.at(page[kUnit] - kFirstUnit).aStoredIdu)
        for (int& address : pipe)
            address = page[place++];
}
} // namespace

bool CommandQueue::HoldsCycle() const
{
    using enum EevKind;
    return g_IduCommandRequest || g_HruSystemRequest || (g_OduControlPending && SlotsInUse(m_owner.m_OduCtrl) > 0) ||
           (g_HruControlRequest && SlotsInUse(m_owner.m_HruCtrl) > 0) || ValvesWait(Original) ||
           ValvesWait(Correction) || ValvesWait(FanSpeed) || ValvesWait(DrainPump);
}

bool CommandQueue::Waits() const
{
    return HoldsCycle() || g_HruUnitRequest || ValvesWait(EevKind::Pulse) || (g_DefrostOilRequest && m_rules.defrost);
}

std::optional<Frame> CommandQueue::Next()
{
    m_lastOfHruUnit = false;
    m_iduInHand.reset();
    if (auto frame = NextIduFrame())
        return frame;
    if (auto frame = m_hruSystem.Next())
        return frame;
    if (auto frame = m_hruUnit.Next()) {
        m_lastOfHruUnit = m_hruUnit.sent == kTimes;
        return frame;
    }
    for (const auto next : {&CommandQueue::NextValveFrame, &CommandQueue::NextHruControl, &CommandQueue::NextOduControl,
                            &CommandQueue::NextDefrost})
        if (auto frame = (this->*next)())
            return frame;
    return std::nullopt;
}

void CommandQueue::OnSent()
{
    for (std::size_t index = 0; index < m_iduInHand.size(); ++index)
        if (m_iduInHand[index])
            NoteIduOrder(int(index) + 1, m_iduCommands[index]);
    if (m_iduWalk.Repeats())
        m_iduUnsent &= ~m_iduInHand;
    if (m_lastOfHruUnit)
        StoreHruUnit(Bytes(m_hruUnit.frame));
}

bool CommandQueue::TakeIduCommands()
{
    if (!ServesIdus())
        return false;
    m_iduCommands = g_IDUCommand;
    m_iduUnsent = AddressedIdus();
    m_iduGroups.clear();
    for (const std::uint8_t group : m_rules.iduGroups) {
        if (group >= kEndOfGroups)
            break;
        m_iduGroups.push_back(group);
        m_IduCmdFrames[group] = m_rules.iduFrame(group);
    }
    m_iduWalk.Restart();
    g_IduCommandRequest = 1;
    return true;
}

std::optional<Frame> CommandQueue::NextIduFrame()
{
    const std::optional<int> group = g_IduCommandRequest ? m_iduWalk.Next(m_iduGroups) : std::nullopt;
    if (!group) {
        g_IduCommandRequest = 0;
        return std::nullopt;
    }
    m_iduInHand = m_iduUnsent & m_rules.iduUnits(*group);
    return m_IduCmdFrames[*group];
}

bool CommandQueue::HruPage::Take(Frame (*build)())
{
    if (!build)
        return false;
    frame = build();
    sent = 0;
    request = 1;
    return true;
}

std::optional<Frame> CommandQueue::HruPage::Next()
{
    if (request && !frame.empty() && sent < kTimes) {
        ++sent;
        return frame;
    }
    request = 0;
    return std::nullopt;
}

std::optional<Frame> CommandQueue::NextValveFrame()
{
    for (int n = 0; n < kEevKinds; ++n) {
        const EevKind kind = EevKind(n);
        if (!ValvesWait(kind))
            continue;
        IDU_EEV_ORDER& order = g_IduEevOrders[n];
        auto& valves = m_valves[n];
        if (std::exchange(valves.number, order.number) != order.number)
            valves.walk.Restart();
        if (const std::optional<int> group = valves.walk.Next(order.table.aGroupCode))
            return m_rules.valveFrame(kind, *group);
        EevRequest(kind) = 0;
        order = {};
    }
    return std::nullopt;
}

std::optional<Frame> CommandQueue::NextHruControl()
{
    SendArea& area = m_owner.m_HruCtrl;
    if (g_HruControlRequest && m_rules.hruControl && SlotsInUse(area) > 0 &&
        area.rounds < kTimes * g_System.UnitOfHRU) {
        ++area.rounds;
        return NextSlot(area, m_rules.hruControl);
    }
    g_HruControlRequest = area.rounds = area.next = 0;
    return std::nullopt;
}

std::optional<Frame> CommandQueue::NextOduControl()
{
    if (!g_OduControlPending || !m_rules.oduControl || SlotsInUse(m_owner.m_OduCtrl) < 1)
        return std::nullopt;
    return NextSlot(m_owner.m_OduCtrl, m_rules.oduControl);
}

std::optional<Frame> CommandQueue::NextDefrost()
{
    if (!m_rules.defrost || !std::exchange(g_DefrostOilRequest, 0))
        return std::nullopt;
    return m_rules.defrost(m_owner.m_bDefrost, m_owner.m_bOilReturn);
}
