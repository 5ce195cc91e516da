#include "proto/IduOrders.h"

#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/State.h"
#include "proto/UnitReports.h"

namespace
{
constexpr int kLatestReport = 60'000; // ms

IduUnits Between(int first, int last)
{
    IduUnits units;
    for (int n = 1; n <= int(units.size()); ++n)
        units[n - 1] = n >= first && n <= last;
    return units;
}
} // namespace

IduUnits AddressedIdus()
{
    IduUnits units;
    for (std::size_t index = 0; index < units.size(); ++index)
        units[index] = g_IDUCommand[index].nSelected;
    return units;
}

IduUnits GroupOfEight(int group)
{
    return Between(8 * group + 1, 8 * group + 8);
}

IduUnits GroupOfTen(int group)
{
    return Between(10 * group, 10 * group + 9);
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

void NoteIduOrder(int n, const IDU_COMMAND& command)
{
    IDU_ORDER& order = g_IduStatus[n].order;
    const bool other = order.mode != IduMode::Unknown && (order.mode != command.runMode || order.nFan != command.nFan);
    order = {command.runMode, command.nFan, NowMs(), order.overtook || other};
}

// Only a report ends an order: while no page is read, the order is the latest that is known.
void NoteIduReport(int n, IduMode mode)
{
    NoteIduPage();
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
    NoteIduPage();
    if (n >= int(g_IduStatus.size()))
        return;
    IDU_STATUS& unit = g_IduStatus[n];
    if (counted && unit.counted == 0)
        unit.counted = NowMs();
    if (!IsIduHeard(n))
        unit.presence = counted ? IduPresence::There : IduPresence::Absent;
}

void DoubtIduOrders()
{
    for (IDU_STATUS& unit : g_IduStatus)
        unit.order.inDoubt = unit.order.mode != IduMode::Unknown;
}

void ForgetIdus()
{
    for (IDU_STATUS& unit : g_IduStatus) {
        unit.runMode = IduMode::Unknown;
        unit.counted = 0;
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
        return false;
    // On the 13-byte link pages of two units that were missed are asked for again, one every five seconds.
    int wait = kLatestReport;
    for (int other = 1; other <= g_System.UnitOfIDU && other < int(g_IduStatus.size()); ++other)
        wait += IsIduHeard(other) ? 0 : 2500;
    return IdusHeardFor() <= wait || NowMs() - g_IduStatus[n].counted <= wait;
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
