#pragma once

#include "common/Settings.h"

#include <cstdint>
#include <vector>

class CZtPlotQueue;

// Which values the graphs show. An item stands in group 1 of the item store, and is counted from 1 as it is there.
struct GRAPH_ITEM {
    int section = 0, unit = 0, row = 0, column = 0; // unit: the sub-section
    int value = 0;                                  // 0 to 3, of a cell with several numbers
    friend bool operator==(const GRAPH_ITEM&, const GRAPH_ITEM&) = default;
};
// There is such a cell.
bool CheckItemAddress(const GRAPH_ITEM& item);
int GetItemType(const GRAPH_ITEM& item); // quantity of its row; 0: its label has not come yet
// For the next row of the queue: its number in the item store, or no value. False: the latter.
bool SampleItem(const GRAPH_ITEM& item, CZtPlotQueue& queue, int column);

// After a change of the display units: what the queue holds of an item of this type, in the new ones.
void ConvertSamples(CZtPlotQueue& queue, int column, int type, const DISPLAY_UNITS& before);

// An item as one number, in six digits: section, unit, row (2), column, value. Columns above 9 have none.
using ItemKey = std::uint32_t;
ItemKey GraphItemKey(const GRAPH_ITEM& item);
GRAPH_ITEM GraphItemOfKey(ItemKey key);

// Items that the engineer is choosing, in the order of the choice.
using ItemKeys = std::vector<ItemKey>;
constexpr std::size_t kMostGraphItems = 120;
bool AddKey(ItemKeys& keys, ItemKey key);    // false: the list is full
bool RemoveKey(ItemKeys& keys, ItemKey key); // false: it was not there
bool SameKeySet(const ItemKeys& a, const ItemKeys& b);

// The chosen items of the detail graphs: each has the column of its place in their plot queue. What he has chosen is a
// value with its name, of one outdoor unit. Variants of a product have it in other rows, or not at all.
struct SELECTED_ITEM {
    GRAPH_ITEM item;  // where it was last
    int type = 0;     // quantity and name as they were when the choice was applied
    std::string name; // key of its label
};
inline std::vector<SELECTED_ITEM> g_GraphItems;
bool FindSelected(SELECTED_ITEM& selected); // false: the machine has no such value now
void ApplyGraphSelection(const ItemKeys& keys);
ItemKeys CopyGraphSelection(); // those that the machine has
