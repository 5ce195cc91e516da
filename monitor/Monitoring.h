#pragma once

#include "monitor/MonMiniGraph.h"
#include "proto/ItemPosting.h"
#include "ztlib/ZtDTabCtrl.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtStatic.h"

#include <array>
#include <cstdint>
#include <memory>

class CMonIndexStrip;
class CMonTblSec;
class CMonTblSec2;

// The page that an engineer watches: tables of all values that the outdoor unit reports, the list of the indoor units
// and five trend graphs.
//
//     page = std::make_unique<CMonitoring>();
//     page->Create(this, 6, 59, 1119, 699);      // for the units that g_System names now
//     if (page->RouteItem(item) == 0)            // group 1 but for section 6
//         g_ItemStore.Store(item);
//
// It is made anew for another model, and then is empty until the decoder has posted its labels and values again. It
// asks the view for the windows of the special indoor units and of the heat-recovery units.
class CMonitoring : public CZtDialog
{
public:
    CMonitoring();
    ~CMonitoring() override;

    // Puts the item where it belongs and returns its status: 0 when a table or graph has taken it.
    std::uint32_t RouteItem(ITEM_MSG& item);
    // Samples the item store for the trend graphs: every two seconds, or for each row of a recording, when the store
    // has its new time stamp.
    void PushTrendSamples();
    // For the page that takes its place: the trend graphs go on.
    using Trends = std::vector<CMonMiniGraph::History>;
    Trends TakeTrends();
    void GoOnWith(Trends trends);
    // The engineer has chosen other units. No curve may hold values in old and new ones.
    void DisplayUnitsChanged(const DISPLAY_UNITS& before);
    // The fifth trend graph shows this indoor unit, from 0.
    void SelectTrendGraphUnit(int unit);
    // So many pixels of the page are below the screen: the trend graphs give way, and their legend stays in sight.
    void MakeLower(int pixels);
    int GetActiveGraphTab() const { return m_graphTabs.GetActive(); }

protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    static constexpr int kSections = 4; // 3, 4, 5 and 8

    static constexpr int kGraphs = 5;

    void CreateSection(int index);
    void TellNoOutdoorValues();
    void ShowUnitPage(int page);
    void ShowLegend();
    void ShowDisplayUnits();

    bool m_severalOdu = false;
    CZtButton m_iduMore, m_heatRecovery;
    CZtStatic m_displayUnits, m_noOutdoorValues;
    std::unique_ptr<CMonTblSec> m_summary;
    std::unique_ptr<CMonTblSec2> m_units;
    // With several outdoor units each has two tables, one a tab.
    std::array<std::array<std::unique_ptr<CMonTblSec>, 2>, kSections> m_tables;
    std::array<CZtTabCtrl, kSections> m_tableTabs;
    CZtDTabCtrl m_unitTabs;
    CZtTabCtrl m_graphTabs;
    std::array<std::unique_ptr<CMonMiniGraph>, kGraphs> m_graphs;
    std::unique_ptr<CMonIndexStrip> m_index;
};
