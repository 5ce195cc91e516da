#include "proto/IduOrders.h"

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/UnitReports.h"

#include <utility>

namespace
{
constexpr int kLatestReport = 60'000; // ms

// On the 13-byte link pages of two units that were missed are asked for again, one every five seconds.
int LongestSilence()
{
    const IduUnits missed = IdusThat([](int other) { return other <= g_System.UnitOfIDU && !IsIduHeard(other); });
    return kLatestReport + 2500 * int(missed.count());
}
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
        AddName(list, std::to_string(first + 1) + (last > first ? Format("-%d", last + 1) : ""));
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

void ForgetSetTemperatures()
{
    for (std::size_t index = 0; index < g_IDUCommand.size(); ++index)
        if (g_IduCommandBreaks[index] != BreakNumber())
            g_IDUCommand[index] = {};
}

void NoteIduOrder(int n, const IDU_COMMAND& command)
{
    IDU_LAST_ORDER& order = g_IduStatus[n].order;
    const bool other = order.mode != IduMode::Unknown && (order.mode != command.runMode || order.nFan != command.nFan);
    order = {command.runMode, command.nFan, NowMs(), order.overtook || other, false, GapNumber()};
}

// Only a report ends an order: while no page is read, the order is the latest that is known.
void NoteIduReport(int n, IduMode mode)
{
    IDU_STATUS& unit = g_IduStatus[n];
    IDU_LAST_ORDER& order = unit.order;
    const IduMode before = std::exchange(unit.runMode, mode);
    const bool changed = before != IduMode::Unknown && before != mode;
    unit.presence = IduPresence::There;
    if (mode == IduMode::Cool || mode == IduMode::Heat) // ventilating tells nothing of it
        g_IDUCommand[n - 1].cutShort = IduMode::Unknown;
    // It may obey late, but only what it was told. Of two different orders in a row it may tell either.
    if (changed && mode != order.mode && !order.overtook)
        unit.switched = NowMs();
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
    return IsIduHeard(n) ? g_IduStatus[n].order.inDoubt : RoundsWithout(IduId(n)) <= LongestSilence();
}

bool IsIduStillSilent(int n)
{
    return !IsIduHeard(n) && RoundsSinceReport(IduId(n)) > LongestSilence();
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
