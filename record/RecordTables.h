#pragma once

#include "proto/ItemCollector.h"
#include "proto/ItemPlace.h"
#include "record/RecordedSystem.h"

#include <string>
#include <vector>

// The tables of a recording, one file each, and the one walk over their cells that column head, row and playback
// all take. docs/recording.md shows the files.

enum class TableKind { Odu, Idu, Hru, SpecialIdu, Emergency, Noise, Misc, Ecu, Fdd };

struct RecordTable {
    const char* name;
    TableKind kind;
    int file = 0; // among those of its kind

    // Recordings of earlier programs may lack it.
    bool MayBeMissing() const { return kind > TableKind::SpecialIdu; }
};
extern const RecordTable g_RecordTables[31];

// Those that a recording of this system has, ODU1 first.
std::vector<const RecordTable*> TablesOf(const RecordedSystem& system);

// A cell of the item store.
struct CellPlace {
    int group = 0, section = 0, sub = 0, row = 0, column = 0;

    static constexpr CellPlace In(Table table, int row, int column)
    {
        return {table.group, table.section, table.sub, row, column};
    }
    const ITEM_VALUE* Find() const { return g_ItemStore.Find(group, section, sub, row, column); }
    const std::string& Text() const; // empty without such a cell
    ItemAddress Address(int kind) const { return {group, section, sub, row * 100 + column, kind}; }
    auto operator<=>(const CellPlace&) const = default;
};

// The items of the status panel.
enum StatusItem : int { kModeItem = 1, kErrorItem = 3, kProductItem, kFirstVersionItem };
constexpr CellPlace StatusCell(int item)
{
    return CellPlace::In(Section::Model, 0, item);
}

// A label, and the fields that stand under its name.
struct RecordItem {
    CellPlace label, value;
    int spread = 1;            // names: the label, or label_M, label_S1 and so on
    bool oneCell = false;      // their values all stand in the one cell; else side by side, a cell each
    bool mayPair = false;      // a "/" in the label means two values a cell, target and trace
    int width = 1;             // fields a name: 2 for such a pair. Settled with the column head
    std::string before, after; // around the label
    // A column that no cell feeds: key of its name, key of what it holds.
    const char *fixedName = nullptr, *fixedValue = nullptr;

    int Fields() const { return spread * width; }
    // visit(CellPlace, int fields)
    template <class Visit>
    void ForEachCell(Visit visit) const
    {
        if (oneCell)
            return visit(value, Fields());
        for (CellPlace cell = value; cell.column < value.column + spread; ++cell.column)
            visit(cell, width);
    }
};

// What follows the five fixed fields, in the order of the file.
std::vector<RecordItem> ItemsOf(const RecordedSystem& system, const RecordTable& table);
