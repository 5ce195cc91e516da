#include "proto/IduOrders.h"

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/State.h"
#include "proto/UnitReports.h"

#include <utility>

namespace
{
constexpr int kLatestReport = 60'000, kLatestOrder = 120'000, kLatestRepetition = 15'000; // ms
constexpr int kAtOnce = 5000; // ms; what is reported so soon after START may have happened before

// ms; when each unit last told of a change that nobody here had ordered
std::array<std::int64_t, 65> g_switched{};
// BreakNumber when g_IDUCommand of each unit was sent
std::array<int, 64> g_commandedAt{};
const ResetWith kReset([] {
    g_switched = {};
    g_commandedAt = {};
});
} // namespace

IduUnits IdusBetween(int first, int last)
{
    return IdusThat([=](int n) { return n >= first && n <= last; });
}

IduUnits GroupOfEight(int group)
{
    return IdusBetween(8 * group + 1, 8 * group + 8);
}

IduUnits GroupOfTen(int group)
{
    return IdusBetween(10 * group, 10 * group + 9);
}

IduUnits GroupOfFour(int group)
{
    return IdusBetween(4 * group + 1, 4 * group + 4);
}

IduUnits GroupOfOne(int group)
{
    return IdusBetween(group + 1, group + 1);
}

std::string ListIdus(IduUnits units)
{
    const int count = int(units.size());
    std::string list;
    for (int first = 0, last = 0; first < count; first = ++last) {
        if (!units[first])
            continue;
        while (last + 1 < count && units[last + 1])
            ++last;
        list += (list.empty() ? "" : ", ") + std::to_string(first + 1) + (last > first ? Format("-%d", last + 1) : "");
    }
    return list;
}

std::string NameIdus(IduUnits units)
{
    constexpr std::size_t kLongest = 36;
    const std::string list = ListIdus(units);
    const std::string& name = GetText("TXT_HEADER_IDU");
    return list.size() <= kLongest ? name + " " + list : std::to_string(units.count()) + " " + name;
}

IduUnits IduOrder::Unsent() const
{
    return IdusThat([this](int n) { return m_commands[n - 1].nSelected != 0; });
}

void IduOrder::Add()
{
    for (std::size_t index = 0; index < m_commands.size(); ++index) {
        if (g_IDUCommand[index].nSelected) {
            const std::int64_t since = m_commands[index].nSelected ? m_waiting[index].since : NowMs();
            m_commands[index] = g_IDUCommand[index];
            g_commandedAt[index] = BreakNumber();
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
    for (std::size_t index = 0; index < m_commands.size(); ++index)
        if (units[index])
            m_commands[index] = {.nSetTemp = m_commands[index].nSetTemp, .nCurMode = m_commands[index].nCurMode};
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
        const bool switched = yields && order.known && g_switched[n] > order.given;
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

void ForgetSetTemperatures()
{
    for (std::size_t index = 0; index < g_IDUCommand.size(); ++index)
        if (g_commandedAt[index] != BreakNumber())
            g_IDUCommand[index] = {};
}

void NoteIduOrder(int n, const IDU_COMMAND& command)
{
    IDU_ORDER& order = g_IduStatus[n].order;
    const bool other = order.mode != IduMode::Unknown && (order.mode != command.runMode || order.nFan != command.nFan);
    order = {command.runMode, command.nFan, NowMs(), order.overtook || other, false, GapNumber()};
}

// Only a report ends an order: while no page is read, the order is the latest that is known.
void NoteIduReport(int n, IduMode mode)
{
    IDU_STATUS& unit = g_IduStatus[n];
    IDU_ORDER& order = unit.order;
    const IduMode before = std::exchange(unit.runMode, mode);
    const bool changed = before != IduMode::Unknown && before != mode;
    unit.presence = IduPresence::There;
    // It may obey late, but only what it was told. Of two different orders in a row it may tell either.
    if (changed && mode != order.mode && !order.overtook)
        g_switched[n] = NowMs();
    if (order.mode == IduMode::Unknown)
        return;
    // Not every unit blows as it is told. One that changes to the mode of the order has obeyed.
    const bool agrees =
        mode == order.mode && (changed || mode == IduMode::Stop || order.nFan == 0 || order.nFan == unit.nFan);
    if ((agrees && !order.overtook) || NowMs() - order.sent > kLatestReport)
        order = {};
    else if (mode != order.mode && (order.gap != GapNumber() || (before == order.mode && !order.overtook)))
        order.inDoubt = true; // it is late, or has been switched in its room
}

void NoteIduCounted(int n, bool counted)
{
    if (n >= int(g_IduStatus.size()))
        return;
    IDU_STATUS& unit = g_IduStatus[n];
    if (counted && !std::exchange(unit.counted, true))
        AwaitReport(IduId(n));
    if (!IsIduHeard(n))
        unit.presence = counted ? IduPresence::There : IduPresence::Absent;
}

void DoubtIduOrders(IduUnits units)
{
    for (int n = 1; n <= int(units.size()); ++n)
        g_IduStatus[n].order.inDoubt |= units[n - 1] && g_IduStatus[n].order.mode != IduMode::Unknown;
}

void ForgetIdus()
{
    for (IDU_STATUS& unit : g_IduStatus) {
        unit.runMode = IduMode::Unknown;
        unit.counted = false;
        if (!g_Setup.bIduLink) // on that line nobody counts them anew
            unit.presence = IduPresence::Unknown;
    }
}

bool HasIduPower(int n)
{
    return n < int(g_IduStatus.size()) && g_IduStatus[n].runMode != IduMode::Unknown && !IsSilent(IduId(n));
}

int LastIdu(int counted)
{
    int last = counted;
    for (int n = counted + 1; n < int(g_IduStatus.size()); ++n)
        if (HasIduPower(n))
            last = n;
    return last;
}

bool IsIduHeard(int n)
{
    return g_IduStatus[n].runMode != IduMode::Unknown && IsCurrent(IduId(n));
}

bool IsIduAwaited(int n)
{
    if (IsIduHeard(n))
        return g_IduStatus[n].order.inDoubt;
    // On the 13-byte link pages of two units that were missed are asked for again, one every five seconds.
    const IduUnits missed = IdusThat([](int other) { return other <= g_System.UnitOfIDU && !IsIduHeard(other); });
    return RoundsWithout(IduId(n)) <= kLatestReport + 2500 * int(missed.count());
}

IduSetting SettingOfIdu(int n)
{
    if (!IsIduHeard(n))
        return {IduMode::Unknown, 0};
    const IDU_STATUS& unit = g_IduStatus[n];
    if (unit.order.mode != IduMode::Unknown && !unit.order.inDoubt)
        return {unit.order.mode, unit.order.nFan};
    return {unit.runMode, unit.nFan};
}
