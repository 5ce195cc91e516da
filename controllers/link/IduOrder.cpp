#include "controllers/link/IduOrder.h"

#include "platform/core/Clock.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"

#include <utility>

namespace
{
constexpr int kLatestOrder = 120'000, kLatestRepetition = 15'000; // ms
constexpr int kAtOnce = 5000; // ms; what is reported so soon after START may have happened before
} // namespace

IduUnits IduOrder::Unsent() const
{
    return IdusThat([this](int n) { return m_commands[n - 1].nSelected != 0; });
}

void IduOrder::Add()
{
    for (std::size_t index = 0; index < m_commands.size(); ++index) {
        if (g_IDUCommand[index].nSelected) {
            const std::int64_t since = m_commands[index].nSelected ? m_waiting[index].since : NowMs();
            g_IDUCommand[index].cutShort = IduMode::Unknown;
            m_commands[index] = g_IDUCommand[index];
            g_IduCommandBreaks[index] = BreakNumber();
            m_waiting[index] = {
                .since = since, .given = NowMs(), .gap = GapNumber(), .known = IsIduHeard(int(index) + 1)};
        } else if (!m_commands[index].nSelected) {
            m_commands[index].nSetTemp = g_IDUCommand[index].nSetTemp; // no unit reports it
            m_commands[index].nCurMode = g_IDUCommand[index].nCurMode;
        }
    }
}

void IduOrder::Follow(int n, const IduCodes& codes, IduSetting setting)
{
    IDU_COMMAND& command = m_commands[n - 1];
    if (command.nSelected)
        return;
    command.nMode = codes[std::size_t(setting.mode)];
    command.nFan = setting.fan;
}

bool IduOrder::HasMissed(int n) const
{
    return m_commands[n - 1].nSelected && m_waiting[n - 1].gap != GapNumber();
}

// After a pause or a read it is not known what the neighbours do, nor what has become of the unit itself.
std::optional<int> IduOrder::NextGroup(IduUnits (*unitsOf)(int group), bool marks) const
{
    const IduUnits unsent = Unsent();
    if (unsent.none())
        return std::nullopt;
    const IduUnits unknown = IdusThat([&](int n) {
        const bool matters = unsent[n - 1] ? HasMissed(n) && g_bDisplayRunning : !marks;
        return matters && g_IduStatus[n].presence == IduPresence::There && IsIduAwaited(n);
    });
    std::optional<int> next;
    std::pair<bool, std::int64_t> first;
    for (int group = 0; group <= int(unsent.size()); ++group) {
        const IduUnits units = unitsOf(group);
        for (int n = 1; n <= int(units.size()) && (units & unknown).none(); ++n) {
            const std::pair turn(m_commands[n - 1].runMode != IduMode::Stop, m_waiting[n - 1].since);
            if (!(units & unsent)[n - 1] || (next && turn >= first))
                continue;
            next = group;
            first = turn;
        }
    }
    return next;
}

void IduOrder::OnSent(IduUnits units, bool oftenEnough)
{
    units &= Unsent();
    for (int n = 1; n <= int(units.size()); ++n) {
        if (!units[n - 1])
            continue;
        NoteIduOrder(n, m_commands[n - 1]);
        if (std::exchange(m_waiting[n - 1].sent, NowMs()) || oftenEnough)
            m_commands[n - 1].nSelected = 0;
    }
}

// Where a frame cannot leave them out they get "stop", unless it is known what they do. One copy may have gone out
// already, and have been heard or not.
void IduOrder::Drop(IduUnits units)
{
    units &= Unsent();
    for (std::size_t index = 0; index < m_commands.size(); ++index) {
        if (!units[index])
            continue;
        g_IDUCommand[index].cutShort = m_commands[index].runMode;
        m_commands[index] = {.nSetTemp = m_commands[index].nSetTemp, .nCurMode = m_commands[index].nCurMode};
    }
    DoubtIduOrders(units);
}

void IduOrder::YieldToRooms()
{
    for (int n = 1; n <= int(m_commands.size()); ++n) {
        IDU_COMMAND& command = m_commands[n - 1];
        Waiting& order = m_waiting[n - 1];
        const bool late = order.sent && NowMs() - order.sent > kLatestRepetition;
        // Whoever wants all off gets it, also where a room has just been switched on. He who only wants it warmer wants
        // nobody switched on or off.
        const bool starts = command.runMode != IduMode::Stop && NowMs() - order.given > kAtOnce;
        const bool yields = HasMissed(n) || command.keepsMode || starts;
        const bool switched = yields && order.known && g_IduStatus[n].switched > order.given;
        if (!command.nSelected || !(late || switched))
            continue;
        command.nSelected = 0;
        order.leftOut = !order.sent && (command.runMode != IduMode::Stop || g_IduStatus[n].runMode != IduMode::Stop);
    }
}

IduUnits IduOrder::TakeLeftOut()
{
    return IdusThat([this](int n) { return std::exchange(m_waiting[n - 1].leftOut, false); });
}

IduUnits IduOrder::Late() const
{
    return Unsent() & IdusThat([this](int n) { return NowMs() - m_waiting[n - 1].given > kLatestOrder; });
}
