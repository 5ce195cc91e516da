#include "controllers/link/CommandQueue.h"

#include "proto/ForcedState.h"
#include "proto/SystemState.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace
{
constexpr int kTimes = 2; // the units do not acknowledge
constexpr int kMostInARow = 4;
constexpr int kIduGroups = 8;
constexpr int kHruPlace = 3; // of the unit in a heat-recovery page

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

// The rooms that a heat-recovery unit has once it has got this page: one at a pipe that is in use, eight where it is
// zoned. What stands in the other fields goes out, too.
void StoreHruUnit(FrameBytes page)
{
    constexpr int kFirstUnit = 100, kInUse = 5, kAddresses = 7; // places
    HRU_RECORD& unit = g_HRUTable.at(page[kHruPlace] - kFirstUnit);
    auto& stored = unit.aStoredIdu;
    unit.hasPage = true;
    int place = kAddresses;
    for (int pipe = 0; pipe < int(std::size(stored)); ++pipe)
        for (int n = 0; n < int(std::size(stored[pipe])); ++n, ++place) {
            const bool open = page.bit(kInUse, 7 - pipe) && (n == 0 || page.bit(kInUse, 3 - pipe));
            stored[pipe][n] = open ? page[place] : 0;
        }
}
} // namespace

bool CommandQueue::Forces() const
{
    return g_OduControlPending && SlotsInUse(m_owner.m_OduCtrl) > 0;
}

bool CommandQueue::HruControlWaits() const
{
    return g_HruControlRequest && SlotsInUse(m_owner.m_HruCtrl) > 0;
}

bool CommandQueue::CountedWaits() const
{
    return WaitsBeforeControl() || HruControlWaits() || (g_DefrostOilRequest && m_rules.defrost);
}

bool CommandQueue::WaitsBeforeControl() const
{
    return NextIduGroup() || g_HruSystemRequest || g_HruUnitRequest || AnyValvesWait() || g_AmountRequest;
}

bool CommandQueue::AnyValvesWait() const
{
    return std::ranges::any_of(ValveKindsInTurn(), [this](EevKind kind) { return ValvesWait(kind); });
}

bool CommandQueue::GoesBefore(const SendArea& area) const
{
    return WaitsBeforeControl() || (g_HruControlRequest && &area != &m_owner.m_HruCtrl);
}

std::optional<Frame> CommandQueue::Next(bool dataFollow, bool amidData)
{
    m_amidData = amidData;
    m_onSent = nullptr;
    // A new order may be a stop, and takes every other turn; but no room waits longer for it.
    const bool newOrder = m_owner.m_OduCtrl.rounds < SlotsInUse(m_owner.m_OduCtrl) && !NextIduGroup();
    if ((dataFollow || AnyValvesWait()) && ++m_turns > (newOrder ? 1 : kMostInARow)) {
        m_turns = 0;
        if (auto frame = NextOduControl())
            return frame;
    }
    if (auto frame = NextIduFrame())
        return frame;
    if (auto frame = m_hruSystem.Next()) {
        m_onSent = [this] { m_hruSystem.OnSent(); };
        return frame;
    }
    if (auto frame = m_hruUnit.Next()) {
        m_onSent = [this, page = *frame] {
            if (std::ranges::count(m_hruUnit.turns, page) == 0)
                StoreHruUnit(Bytes(page));
            m_hruUnit.OnSent();
        };
        return frame;
    }
    for (const auto next : {&CommandQueue::NextValveFrame, &CommandQueue::NextAmount, &CommandQueue::NextHruControl,
                            &CommandQueue::NextDefrost, &CommandQueue::NextOduControl})
        if (auto frame = (this->*next)())
            return frame;
    m_turns = 0;
    return std::nullopt;
}

void CommandQueue::OnSent()
{
    if (m_onSent)
        m_onSent();
}

// A unit that shares a frame with them and is silent gets "stop": nothing is known of it, and the window names it.
bool CommandQueue::TakeIduCommands()
{
    if (!ServesIdus())
        return false;
    m_iduOrder.Add();
    const IduUnits addressed = IdusThat([](int n) { return g_IDUCommand[n - 1].nSelected != 0; });
    for (int group = 0; group < kIduGroups; ++group)
        for (int n = 1; n <= int(addressed.size()); ++n)
            if (const IduUnits units = m_rules.iduUnits(group); units[n - 1] && (units & addressed).any())
                m_iduOrder.Follow(n, m_rules.iduModes, {IduMode::Stop, 0});
    FollowNeighbours();
    return true;
}

std::optional<int> CommandQueue::NextIduGroup() const
{
    if (g_Setup.bIduLink || !ServesIdus())
        return std::nullopt;
    return m_iduOrder.NextGroup(m_rules.iduUnits, m_rules.marksIdus);
}

void CommandQueue::FollowNeighbours()
{
    if (m_iduOrder.Unsent().none() || !ServesIdus())
        return;
    for (int n = 1; n <= int(g_IDUCommand.size()); ++n)
        if (const IduSetting setting = SettingOfIdu(n); setting.mode != IduMode::Unknown)
            m_iduOrder.Follow(n, m_rules.iduModes, setting);
}

std::optional<Frame> CommandQueue::NextIduFrame()
{
    const std::optional<int> group = NextIduGroup();
    if (!group)
        return std::nullopt;
    FollowNeighbours();
    m_onSent = [this, units = m_rules.iduUnits(*group)] { m_iduOrder.OnSent(units, false); };
    return m_rules.iduFrame(*group, m_iduOrder.Commands());
}

bool CommandQueue::HruPages::Take(Frame (*build)())
{
    if (!build)
        return false;
    if (!std::exchange(request, 1)) // whoever has lowered it has dropped them
        turns.clear();
    if (const Frame page = build(); !page.empty()) {
        std::erase_if(turns, [&](const Frame& older) { return older[kHruPlace] == page[kHruPlace]; });
        turns.insert(turns.end(), kTimes, page);
    }
    return true;
}

std::optional<Frame> CommandQueue::HruPages::Next()
{
    if (!request || turns.empty()) {
        request = 0;
        return std::nullopt;
    }
    Frame page = std::move(turns.front());
    turns.pop_front();
    return page;
}

// Of two kinds that move the same thing the older order goes first, or it would undo the newer one. Releases that are
// not urgent follow the others, and go once through all kinds before any is repeated.
std::array<EevKind, kEevKinds> CommandQueue::ValveKindsInTurn() const
{
    using enum EevKind;
    constexpr EevKind kLikes[kEevKinds] = {Pulse, Original, Correction, DrainPump, FanSpeed};
    std::array<EevKind, kEevKinds> kinds = {Original, Pulse, Correction, FanSpeed, DrainPump};
    std::ranges::sort(kinds, {}, [this, &kLikes](EevKind kind) {
        const EevKind like = kLikes[int(kind)];
        const IDU_EEV_ORDER &order = g_IduEevOrders[int(kind)], &other = g_IduEevOrders[int(like)];
        const auto& [walk, number] = m_valves[int(kind)];
        const bool once = number == order.number && walk.WasThrough(order.table.aGroupCode);
        const bool late = !order.urgent && !(EevRequest(like) && other.urgent && other.number > order.number);
        return std::tuple(late, late && once, std::min(kind, like), order.number);
    });
    return kinds;
}

std::optional<Frame> CommandQueue::NextValveFrame()
{
    for (const EevKind kind : ValveKindsInTurn()) {
        const int n = int(kind);
        if (!ValvesWait(kind))
            continue;
        IDU_EEV_ORDER& order = g_IduEevOrders[n];
        auto& valves = m_valves[n];
        if (std::exchange(valves.number, order.number) != order.number)
            valves.walk.Restart();
        if (const std::optional<int> group = valves.walk.Next(order.table.aGroupCode)) {
            m_onSent = [this, kind, group = *group] { OnValvesSent(kind, group); };
            return m_rules.valveFrame(kind, *group);
        }
        EevRequest(kind) = 0;
        order = {};
    }
    return std::nullopt;
}

// One frame may force a unit; it counts as released after both.
void CommandQueue::OnValvesSent(EevKind kind, int group)
{
    IDU_EEV_ORDER& order = g_IduEevOrders[int(kind)];
    const SendTwice& walk = m_valves[int(kind)].walk;
    std::uint8_t& forced = g_IduEevForced[int(kind)].at(group);
    const std::uint8_t selection = order.table.Selection(group);
    if (walk.Repeats())
        g_IduEevForced[int(InSameFrame(kind))].at(group) = 0;
    forced = walk.Repeats() ? selection : forced | selection;
    if (!walk.IsThrough(order.table.aGroupCode))
        return;
    EevRequest(kind) = 0;
    order = {};
}

void CommandQueue::TakeAmount(Frame frame)
{
    m_amount = std::move(frame);
    g_AmountRequest = kTimes;
}

std::optional<Frame> CommandQueue::NextAmount()
{
    if (!g_AmountRequest)
        return std::nullopt;
    m_onSent = [] { --g_AmountRequest; };
    return m_amount;
}

std::optional<Frame> CommandQueue::NextHruControl()
{
    SendArea& area = m_owner.m_HruCtrl;
    const int turns = kTimes * std::max(g_System.UnitOfHRU, SlotsInUse(area));
    const auto end = [&area] { g_HruControlRequest = area.rounds = area.next = 0; };
    if (g_HruControlRequest && m_rules.hruControl && SlotsInUse(area) > 0 && area.rounds < turns) {
        if (++area.rounds == turns)
            m_onSent = end;
        return NextSlot(area, m_rules.hruControl);
    }
    end();
    return std::nullopt;
}

std::optional<Frame> CommandQueue::NextOduControl()
{
    if (!g_OduControlPending || !m_rules.oduControl || SlotsInUse(m_owner.m_OduCtrl) < 1)
        return std::nullopt;
    SendArea& area = m_owner.m_OduCtrl;
    m_ahead = m_amidData ? m_ahead + 1 : 0;
    if (!m_amidData) {
        ++area.rounds;
        return NextSlot(area, m_rules.oduControl);
    }
    const int turn = std::exchange(area.next, TurnAhead());
    Frame frame = NextSlot(area, m_rules.oduControl);
    area.next = turn;
    return frame;
}

// Where a unit answers with all data, it hears one frame a burst: always the same of them, for both keep their pace.
// The slot whose turn it is goes out with that one, and the others go round it.
int CommandQueue::TurnAhead() const
{
    const SendArea& area = m_owner.m_OduCtrl;
    const int count = SlotsInUse(area);
    return (area.next + m_ahead + (count - 1) * m_heardAt) % count;
}

void CommandQueue::OnHeard()
{
    if (m_ahead == 0 || !Forces())
        return;
    m_owner.m_OduCtrl.next = TurnAhead() + 1;
    ++m_owner.m_OduCtrl.rounds;
    m_heardAt = std::exchange(m_ahead, 0);
}

std::optional<Frame> CommandQueue::NextDefrost()
{
    if (!m_rules.defrost || !std::exchange(g_DefrostOilRequest, 0))
        return std::nullopt;
    return m_rules.defrost(m_owner.m_bDefrost, m_owner.m_bOilReturn);
}
