#pragma once

#include "proto/ItemPlace.h"
#include "proto/Measure.h"
#include "proto/Reported.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"

#include <algorithm>
#include <cstddef>
#include <optional>
#include <span>
#include <string>

// The engine behind all decoders: a table has one row a displayed line, with its label and its value side by side,
// in the order shown.

// A cell of a table as it is posted.
struct Cell {
    std::string text{};
    int colour = kNormal;
    int flag = 0;
    int kind = -1;     // -1: the kind of its row
    bool none = false; // the row counts, but nothing is posted
};

// One line: its label, and how its value is made. A new one goes behind the last that its variants have: a recording
// does not name its values, so older ones would show all that moves up or down under wrong names. One that is no longer
// reported stays, with "-".
template <class Unit>
struct Row {
    unsigned on;       // the variants that have this row
    const char* label; // a TXT_ key, a literal text, or null
    Measure measure;
    Cell (*value)(const Unit&); // null: a label without value
    int column = 0;             // 0: the column of the unit that is posted
};

// ---- Cells from numbers and texts

Cell D(int value, int colour = kNormal, int flag = 0);
Cell F1(double value, int colour = kNormal, int flag = 0); // one decimal
Cell F2(double value, int colour = kNormal, int flag = 0); // two decimals
Cell Key(const char* key, int colour = kNormal);
Cell Literal(std::string text);
Cell IfKnown(std::optional<int> value); // "-" before the unit has told it, and where the link does not carry it
Cell IfKnown(Reported<int> value);
inline Cell None()
{
    return {{}, kNormal, 0, -1, true};
}

// "-" when a field is needed that no page has brought yet.
template <class Make>
Cell CellOf(Make make, const Cell& unknown = Literal("-"))
{
    bool none = false;
    const Reported<Cell> cell = Derive([&] {
        Cell made = make();
        none = made.none;
        return made;
    });
    return cell.IsKnown() ? Cell(cell) : none ? None() : unknown;
}

// ---- Posting

void PostCell(const Table& table, int code, int kind, const Cell& cell);
// A label that begins with TXT_ is a key, any other text stands as it is.
void PostLabel(const Table& table, int code, Measure measure, const char* label);

template <class Unit>
int CountRows(std::span<const Row<Unit>> rows, unsigned is)
{
    return int(std::ranges::count_if(rows, [is](const Row<Unit>& r) { return (r.on & is) != 0; }));
}

// Rows number themselves: a row that a variant lacks moves the later ones up.
template <class Unit>
void PostLabels(Table table, std::span<const Row<Unit>> rows, unsigned is, int column = 1)
{
    int row = table.first;
    for (const Row<Unit>& r : rows) {
        if (!(r.on & is))
            continue;
        if (r.label)
            PostLabel(table, row * 100 + column, r.measure, r.label);
        ++row;
    }
}

template <class Unit>
void PostValues(Table table, std::span<const Row<Unit>> rows, unsigned is, int column, const Unit& unit)
{
    int row = table.first;
    for (const Row<Unit>& r : rows) {
        if (!(r.on & is))
            continue;
        if (r.value)
            PostCell(table, row * 100 + (r.column ? r.column : column), r.measure.kind,
                     CellOf([&] { return r.value(unit); }));
        ++row;
    }
}

// The same for a table that is an array.
template <class Unit, std::size_t N>
int CountRows(const Row<Unit> (&rows)[N], unsigned is)
{
    return CountRows(std::span<const Row<Unit>>(rows), is);
}

template <class Unit, std::size_t N>
void PostLabels(Table table, const Row<Unit> (&rows)[N], unsigned is)
{
    PostLabels(table, std::span<const Row<Unit>>(rows), is);
}

template <class Unit, std::size_t N>
void PostValues(Table table, const Row<Unit> (&rows)[N], unsigned is, int column, const Unit& unit)
{
    PostValues(table, std::span<const Row<Unit>>(rows), is, column, unit);
}

// ---- Section 1 of group 1 shows the whole system: three pairs of label and value a row.

enum class Of { First, Each }; // the first unit's value; one value a unit, joined "a/b\nc/d"

template <class Unit>
struct Pair {
    unsigned on;
    int row, pair; // pair 1, 2, 3: label in column 1, 3, 5, value beside it
    const char* label;
    Measure measure; // its flag stands on label and value
    Of of;
    Cell (*value)(const Unit&);
};

// pairs: an array or a span of Pair.
template <class Pairs>
void PostPairLabels(Table table, const Pairs& pairs, unsigned is)
{
    for (const auto& p : pairs)
        if (p.on & is)
            PostLabel(table, p.row * 100 + p.pair * 2 - 1, p.measure, p.label);
}

template <class Pairs, class Unit>
void PostPairs(Table table, const Pairs& pairs, unsigned is, std::span<const Unit> units, std::size_t count)
{
    for (const Pair<Unit>& p : pairs) {
        if (!(p.on & is) || units.empty() || (p.of == Of::Each && (count < 1 || count > units.size())))
            continue;
        // One value is a text of its own; of several each is in the measure of the cell.
        const Cell unknown = p.of == Of::First ? Literal("-") : Cell{"-"};
        const auto cellOf = [&](std::size_t n) {
            return IsSilent(OduId(OduOfValue(int(n), int(count)))) ? unknown
                                                                   : CellOf([&] { return p.value(units[n]); }, unknown);
        };
        Cell all = cellOf(0);
        for (std::size_t n = 1; p.of == Of::Each && n < count; ++n) {
            const Cell one = cellOf(n);
            all.text += (n % 2 ? "/" : "\n") + one.text;
            all.colour = std::max(all.colour, one.colour);
        }
        all.flag = p.measure.flag;
        PostCell(table, p.row * 100 + p.pair * 2, p.measure.kind, all);
    }
}
