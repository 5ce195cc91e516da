#pragma once

// The places of the monitoring page, which is group 1.
enum class Section { Targets = 1, IndoorUnits, OnOff, Actuators, Sensors, Model, Graphs, Limits };
// The other windows that show items.
enum class Group {
    SpecialIdu = 5,
    Emergency,
    HeatRecovery,
    Noise,
    Miscellaneous,
    Additional,
    FaultDetection,
    OduInfo,
    IduInfo,
    AmountEntry,
};

// Where a table stands: its place, its sub-section there, and the number of its first row.
struct Table {
    int group, section, sub, first;

    constexpr Table(Section place, int subSection = 1, int firstRow = 1)
        : group(1), section(int(place)), sub(subSection), first(firstRow)
    {
    }
    constexpr Table(Group window, int subSection = 1, int firstRow = 1)
        : group(int(window)), section(1), sub(subSection), first(firstRow)
    {
    }
    // For a window that has several sections.
    constexpr Table InSection(int number) const
    {
        Table moved = *this;
        moved.section = number;
        return moved;
    }
};
