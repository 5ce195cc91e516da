#include "record/RecordedSystem.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/SystemState.h"
#include "record/RecordTables.h"

#include <algorithm>

std::vector<RecordedSystem::SpecialColumns> RecordedSystem::SpecialUnits() const
{
    std::vector<SpecialColumns> units;
    int column = 1;
    for (const std::vector<int>& kind : special) {
        if (kind.empty())
            continue;
        const int label = column++;
        for (std::size_t n = 0; n < kind.size(); ++n)
            units.push_back({label, column++});
    }
    return units;
}

bool RecordedSystem::SameCells(const RecordedSystem& other) const
{
    const auto count = [](const std::vector<int>& kind) { return kind.size(); };
    return type == other.type && counts == other.counts && newHru == other.newHru && levels == other.levels &&
           newCapacities == other.newCapacities && std::ranges::equal(special, other.special, {}, count, count);
}

bool NamesChillerLevels(std::string_view text)
{
    const auto letters = [](std::string words) {
        std::erase_if(words, [](char c) { return c == ' ' || c == '\n' || c == ','; });
        return words;
    };
    const std::string label = letters(GetText("TXT_CHILLER_ECO_LEVEL_TRACE"));
    return !label.empty() && letters(std::string(text)).find(label) != label.npos;
}

RecordedSystem ConnectedSystem()
{
    constexpr int kMost = RecordedSystem::kMostUnits;

    RecordedSystem system;
    system.type = g_Proto.nModelType;
    const bool one = GetModelType(system.type).Has(Feature::TwoCircuits);
    system.counts = {one ? 1 : std::clamp(g_System.UnitOfODU, 1, RecordedSystem::kMostOdu),
                     std::clamp(g_System.UnitOfIDU, 1, kMost), std::clamp(g_System.UnitOfHRU, 0, kMost)};
    system.newHru = bExistNEWHRU != 0;
    system.newCapacities = g_bAltCapacityTable != 0;
    // By the label, for the decoder is ahead of the store.
    system.levels = NamesChillerLevels(CellPlace::In(Section::Targets, 3, 3).Text());

    int room = kMost;
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind) {
        const int count = std::clamp(g_System.SpecialIduCount[kind], 0, room);
        system.special[kind].resize(count);
        room -= count;
    }
    const auto columns = system.SpecialUnits();
    auto unit = columns.begin();
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind) {
        int entry = 0;
        for (int& address : system.special[kind]) {
            // The decoder's list is ahead of the store, whose columns may be empty or about to move.
            const CellPlace cell = CellPlace::In(Group::SpecialIdu, 2, (unit++)->data);
            address = g_SpecialIduList[kind][++entry];
            if (address == 0)
                address = std::clamp(ParseInt(cell.Text()), 0, kMost);
        }
    }
    return system;
}
