#pragma once

#include "common/Settings.h"
#include "monitor/SampleQueue.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtTabCtrl.h"

#include <array>
#include <memory>

class CDGraphView;

// The page of the graphs that the engineer puts together himself. All items of g_GraphItems are sampled into one queue
// of four hours; each of the three views draws some of them. A new page begins without items.
class CDetailGraph : public CZtDialog
{
public:
    static constexpr int kViews = 3;
    static constexpr int kViewTabs = 1000;
    static constexpr int kResetMessage = kUserMessage + 100; // other items have been chosen

    CDetailGraph();
    ~CDetailGraph() override;

    // Every two seconds, or for each row of a recording, when the item store has its new time stamp.
    void PushSample();
    // No curve may hold values in old and new units.
    void DisplayUnitsChanged(const DISPLAY_UNITS& before);
    void ForgetOtherMachine(); // the choice stays
    void ClosePopups();

    CDGraphView& View(int index) { return *m_views[std::size_t(index)]; }
    const CZtPlotQueue& GetQueue() const { return m_queue; }

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    Param OnMessage(int message, Param a, Param b) override;

private:
    SampleQueue m_queue;
    std::array<std::unique_ptr<CDGraphView>, kViews> m_views;
    CZtTabCtrl m_tabs;
};
