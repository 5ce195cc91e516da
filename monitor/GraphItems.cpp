#include "monitor/GraphItems.h"

#include "proto/ItemCollector.h"
#include "proto/State.h"
#include "ztlib/ZtPlotQueue.h"

#include <algorithm>
#include <span>

static const ResetWith s_reset([] { g_GraphItems.clear(); });

bool CheckItemAddress(const GRAPH_ITEM& item)
{
    // By section: units, rows and columns that the tables have.
    constexpr int kMost[][3] = {{}, {1, 4, 6}, {2, 8, 19}, {2, 10, 5}, {2, 7, 5}, {2, 21, 5}, {}, {}, {2, 4, 5}};
    if (item.section < 1 || item.section >= int(std::size(kMost)))
        return false;
    const auto& most = kMost[item.section];
    return item.unit >= 1 && item.unit <= most[0] && item.row >= 1 && item.row <= most[1] && item.column >= 1 &&
           item.column <= most[2] && item.value >= 0 && item.value <= 3;
}

int GetItemType(const GRAPH_ITEM& item)
{
    return g_ItemStore.GetColour(1, item.section, item.unit, item.row, item.column);
}

bool SampleItem(const GRAPH_ITEM& item, CZtPlotQueue& queue, int column)
{
    const ITEM_VALUE* const cell = g_ItemStore.Find(1, item.section, item.unit, item.row, item.column);
    const std::optional<float> number = cell && cell->IsCurrent() ? cell->Number(item.value) : std::nullopt;
    queue.PutNoValue(column);
    return number && queue.PutBuffer(column, *number);
}

void ConvertSamples(CZtPlotQueue& queue, int column, int type, const DISPLAY_UNITS& before)
{
    const UnitScale from = ScaleOf(type, before), to = ScaleOf(type);
    if (from == to)
        return;
    const double zero = to.Show(from.Back(0));
    queue.Rescale(column, to.Show(from.Back(1)) - zero, zero);
}

ItemKey GraphItemKey(const GRAPH_ITEM& item)
{
    return ItemKey(item.section * 100000 + item.unit * 10000 + item.row * 100 + item.column * 10 + item.value);
}

GRAPH_ITEM GraphItemOfKey(ItemKey key)
{
    return {int(key / 100000), int(key / 10000 % 10), int(key / 100 % 100), int(key / 10 % 10), int(key % 10)};
}

bool AddKey(ItemKeys& keys, ItemKey key)
{
    if (keys.size() >= kMostGraphItems)
        return false;
    if (std::ranges::find(keys, key) == keys.end())
        keys.push_back(key);
    return true;
}

bool RemoveKey(ItemKeys& keys, ItemKey key)
{
    const auto found = std::ranges::find(keys, key);
    if (found == keys.end())
        return false;
    keys.erase(found);
    return true;
}

bool SameKeySet(const ItemKeys& a, const ItemKeys& b)
{
    return a.size() == b.size() &&
           std::ranges::all_of(a, [&](ItemKey key) { return std::ranges::find(b, key) != b.end(); });
}

bool FindSelected(SELECTED_ITEM& selected)
{
    const auto isAt = [&](const GRAPH_ITEM& at) {
        return g_ItemStore.GetKey(at.section, at.unit, at.row, at.column) == selected.name &&
               GetItemType(at) == selected.type;
    };
    if (isAt(selected.item))
        return true;
    if (selected.name.empty())
        return false;
    // The tables of a single outdoor unit go on in the second sub-section. The summary has three pairs of columns, the
    // others a column for each outdoor unit.
    constexpr int kSummaryColumns[] = {2, 4, 6};
    const int own[] = {selected.item.column};
    const std::span<const int> columns = selected.item.section == 1 ? std::span<const int>(kSummaryColumns) : own;
    std::vector<GRAPH_ITEM> found;
    GRAPH_ITEM at = selected.item;
    for (at.unit = 1; CheckItemAddress({at.section, at.unit, 1, 1}); ++at.unit)
        for (at.row = 1; CheckItemAddress({at.section, at.unit, at.row, 1}); ++at.row)
            for (const int column : columns)
                if (at.column = column; isAt(at))
                    found.push_back(at);
    if (found.size() != 1) // of two nobody knows which it is
        return false;
    selected.item = found[0];
    return true;
}

void ApplyGraphSelection(const ItemKeys& keys)
{
    g_GraphItems.clear();
    for (const ItemKey key : keys) {
        if (g_GraphItems.size() == kMostGraphItems)
            break;
        const GRAPH_ITEM item = GraphItemOfKey(key);
        g_GraphItems.push_back(
            {item, GetItemType(item), g_ItemStore.GetKey(item.section, item.unit, item.row, item.column)});
    }
}

ItemKeys CopyGraphSelection()
{
    ItemKeys keys;
    for (SELECTED_ITEM& selected : g_GraphItems)
        if (FindSelected(selected))
            keys.push_back(GraphItemKey(selected.item));
    return keys;
}
