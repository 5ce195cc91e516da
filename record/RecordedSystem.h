#pragma once

#include "proto/ModelTable.h"

#include <array>
#include <string_view>
#include <vector>

// What decides which tables a file set has, and which columns they have.
struct RecordedSystem {
    static constexpr int kMostOdu = 4, kMostUnits = 64;

    int type = MTYPE_NONE;
    UnitCounts counts;
    bool newHru = false;                     // the long table of the heat-recovery units
    std::array<std::vector<int>, 8> special; // by IduKind: addresses of the special indoor units
    bool levels = false;                     // of a turbo chiller
    bool newCapacities = false;              // newer codes of the indoor units

    // Where a special indoor unit stands in the item store.
    struct SpecialColumns {
        int label = 0, data = 0;
    };
    std::vector<SpecialColumns> SpecialUnits() const; // all kinds together

    // Every value stands in the same cell in both, and means the same.
    bool SameCells(const RecordedSystem& other) const;
    bool operator==(const RecordedSystem&) const = default;
};

// A label or a column head has the levels of a turbo chiller, which stand in the cells of its flows.
bool NamesChillerLevels(std::string_view text);

// The system as it is known now.
RecordedSystem ConnectedSystem();
