#pragma once

#include "cycle/Circuit.h"

#include <span>

// Which model type has which diagram.
namespace Cycle
{
enum class Pages {
    Units,      // the button steps through the outdoor units
    One,        // of one unit. Where that has two circuits it changes between them: `second` has the other's keys
    WithCooler, // as Units; `second` is the cooler, which is the second unit, and the first if it says so
};

// Some units tell only after a while which variant of their family they are. Then the open page takes the diagram of
// that variant: once for each of the first two families, for the third whenever it has another one.
enum class Late { Never, CondensingUnit, GasHeatPump, Always };

struct DiagramModel {
    const char* name;
    std::vector<int> types;
    Circuit (*circuit)();
    int iduPerPage = 8;
    Pages pages = Pages::Units;
    Circuit (*second)() = nullptr;
    int summaryStep = 1; // values that each outdoor unit has in a cell of the summary
    Late late = Late::Never;

    bool HasTwoCircuits() const;
};

std::span<const DiagramModel> AllDiagrams();
const DiagramModel& DiagramOf(int modelType); // `CCvNull` for a type without one

// Makes GetPicture give the circuits of all backgrounds.
void InstallCircuitPictures();
} // namespace Cycle
