#include "proto/IduOrders.h"

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/State.h"
#include "proto/UnitReports.h"

#include <utility>

namespace
{
constexpr int kLatestReport = 60'000, kLatestOrder = 120'000; // ms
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

void IduOrder::Add()
{
    for (std::size_t index = 0; index < commands.size(); ++index) {
        const bool addressed = g_IDUCommand[index].nSelected;
        if (unsent[index] && !addressed)
            continue;
        commands[index] = g_IDUCommand[index];
        unsent[index] = addressed;
        given[index] = NowMs();
    }
}

void IduOrder::OnSent(IduUnits units, bool oftenEnough)
{
    units &= unsent;
    for (int n = 1; n <= int(units.size()); ++n)
        if (units[n - 1])
            NoteIduOrder(n, commands[n - 1]);
    if (oftenEnough)
        unsent &= ~units;
}

// Where a frame cannot leave them out they get "stop", unless it is known what they do. One copy may have gone out
// already, and have been heard or not. The table of the window forgets them too: a later order would bring them back.
void IduOrder::Drop(IduUnits units)
{
    units &= unsent;
    unsent &= ~units;
    for (std::size_t index = 0; index < commands.size(); ++index) {
        if (!units[index])
            continue;
        IDU_COMMAND& entry = g_IDUCommand[index];
        entry = commands[index] = {.nSetTemp = entry.nSetTemp, .nCurMode = entry.nCurMode};
    }
    DoubtIduOrders(units);
}

IduUnits IduOrder::Late() const
{
    return IdusThat([this](int n) { return unsent[n - 1] && NowMs() - given[n - 1] > kLatestOrder; });
}

void NoteIduOrder(int n, const IDU_COMMAND& command)
{
    IDU_ORDER& order = g_IduStatus[n].order;
    const bool other = order.mode != IduMode::Unknown && (order.mode != command.runMode || order.nFan != command.nFan);
    order = {command.runMode, command.nFan, NowMs(), order.overtook || other};
}

// Only a report ends an order: while no page is read, the order is the latest that is known.
void NoteIduReport(int n, IduMode mode)
{
    IDU_STATUS& unit = g_IduStatus[n];
    unit.runMode = mode;
    unit.presence = IduPresence::There;
    const IDU_ORDER& order = unit.order;
    const bool agrees = mode == order.mode && (mode == IduMode::Stop || order.nFan == 0 || order.nFan == unit.nFan);
    if ((agrees && !order.overtook) || NowMs() - order.sent > kLatestReport)
        unit.order = {};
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
