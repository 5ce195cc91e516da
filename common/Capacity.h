#pragma once

// The ratings that a capacity code (thousands of Btu/h) stands for.
enum class CapacityTable {
    Single,         // single and condensing units
    Showcase,       // codes of item kind 6 and of the showcase units
    IduAlternative, // indoor units with the newer capacity codes
    IduStandard,    // all other indoor units
};

// kW. A code that the table does not list gives 0.
double CapacityKw(CapacityTable table, int code);
