#include "record/SystemSwap.h"

#include "proto/Model.h"
#include "proto/SettingsFile.h"
#include "record/RecordTables.h"
#include "record/Repost.h"

#include <algorithm>
#include <set>

SystemDescription SystemDescription::Live()
{
    SystemDescription live;
    live.m_setup = g_Setup;
    live.m_counts = g_System;
    live.m_type = g_Proto.nModelType;
    live.m_newHru = bExistNEWHRU;
    live.m_levels = g_bChillerLevels;
    live.m_newCapacities = g_bAltCapacityTable;
    live.m_dataVersion = g_DataVersion;
    live.m_kinds = g_SpecialIduKind;
    live.m_lists = g_SpecialIduList;
    return live;
}

SystemDescription SystemDescription::Of(const RecordHeader& header)
{
    const RecordedSystem& system = header.system;
    SystemDescription recorded;
    recorded.m_setup = header.setup;
    recorded.m_counts.UnitOfODU = system.counts.odu;
    recorded.m_counts.UnitOfIDU = system.counts.idu;
    recorded.m_counts.UnitOfHRU = system.counts.hru;
    recorded.m_type = system.type;
    recorded.m_newHru = system.newHru;
    recorded.m_levels = system.levels;
    recorded.m_newCapacities = system.newCapacities;
    recorded.m_dataVersion = header.dataVersion;
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind) {
        recorded.m_counts.SpecialIduCount[kind] = int(system.special[kind].size());
        std::ranges::copy(system.special[kind], recorded.m_playLists[kind].begin());
    }
    return recorded;
}

void SystemDescription::Apply() const
{
    for (const auto text : {&SETUP_INFO::Model1, &SETUP_INFO::Model2, &SETUP_INFO::Ref, &SETUP_INFO::Distributor,
                            &SETUP_INFO::Installer, &SETUP_INFO::ModelName, &SETUP_INFO::SiteName})
        g_Setup.*text = m_setup.*text;
    g_Setup.bIduLink = m_setup.bIduLink;
    g_System = m_counts;
    SetModelType(m_type);
    bExistNEWHRU = m_newHru;
    g_bChillerLevels = m_levels;
    g_bAltCapacityTable = m_newCapacities;
    g_DataVersion = m_dataVersion;
    g_SpecialIduKind = m_kinds;
    g_SpecialIduList = m_lists;
    g_SpecialIduPlayList = m_playLists;
}

void SystemDescription::ApplyUnits() const
{
    static_cast<DISPLAY_UNITS&>(g_Setup) = m_setup;
}

bool SystemDescription::OtherSaveOptions() const
{
    return g_Setup.Times != m_setup.Times || g_Setup.Period != m_setup.Period || g_Setup.PopUp != m_setup.PopUp;
}

void PostRecordedCaptions(const RecordHeader& header)
{
    std::set<int> groups;
    std::set<CellPlace> values;
    for (const RecordTable* table : TablesOf(header.system))
        for (const RecordItem& item : ItemsOf(header.system, *table))
            item.ForEachCell([&](CellPlace cell, int) {
                groups.insert(cell.group);
                values.insert(cell);
            });
    // The decoder has seen no unit: its values would be zeros, and temperatures made of them.
    RepostFromDecoder([&](const ITEM_MSG& item) {
        const CellPlace cell{item.nGroup, item.nSection, item.nSub, item.nCode / 100, item.nCode % 100};
        if (cell.group == 1 && cell.section == int(Section::Model))
            return item.nCode == kProductItem;
        // The player names the indoor units that have values.
        const bool isIdu = cell.group == 1 && cell.section == int(Section::IndoorUnits) && cell.row > 0;
        return item.nKind >= kTextKey && groups.contains(cell.group) && !values.contains(cell) && !isIdu;
    });

    int item = kFirstVersionItem;
    for (const std::string& version : header.versions)
        g_ItemQueue.Post(StatusCell(item++).Address(kLiteral), version);
    PostSetupHeaderItems();
    g_ItemQueue.Notify();
}
