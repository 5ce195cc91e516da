#pragma once

#include "proto/ItemPosting.h"
#include "ztlib/ZtDTabCtrl.h"
#include "ztlib/ZtDialog.h"

#include <array>
#include <cstdint>
#include <memory>

class CMonIndexStrip;
class CMonMiniGraph;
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
// opens the windows of the special indoor units and of the heat-recovery units by kViewShowSpecial.
class CMonitoring : public CZtDialog
{
public:
    CMonitoring();
    ~CMonitoring() override;

    // Puts the item where it belongs and returns its status: 0 when a table or graph has taken it.
    std::uint32_t RouteItem(ITEM_MSG& item);
    // Samples the item store for the trend graphs: every two seconds, or for each row of a recording, when the store has
    // its new time stamp.
    void PushTrendSamples();
    // After a change of the display units: no curve holds old and new ones.
    void ClearTrends();
    // The fifth trend graph shows this indoor unit, from 0.
    void SelectTrendGraphUnit(int unit);
    int GetActiveGraphTab() const { return m_graphTabs.GetActive(); }

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    void OnDestroy() override;

private:
    struct Section;
    void CreateSection(const Section& section);
    void ShowUnitPage();

    static constexpr int kGraphs = 5;

    bool m_severalOdu = false;
    CZtButton m_iduMore, m_heatRecovery;
    std::unique_ptr<CMonTblSec> m_summary;
    std::unique_ptr<CMonTblSec2> m_units;
    // Sections 3, 4, 5 and 8; a second table with several outdoor units alone.
    std::array<std::array<std::unique_ptr<CMonTblSec>, 2>, 4> m_tables;
    std::array<CZtTabCtrl, 4> m_tableTabs;
    CZtDTabCtrl m_unitTabs;
    CZtTabCtrl m_graphTabs;
    std::array<std::unique_ptr<CMonMiniGraph>, kGraphs> m_graphs;
    std::unique_ptr<CMonIndexStrip> m_index;
};
