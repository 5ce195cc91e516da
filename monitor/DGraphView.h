#pragma once

#include "monitor/ColorSelectDlg.h"
#include "monitor/DGraphItemTab.h"
#include "monitor/GraphAxes.h"
#include "monitor/SampleQueue.h"
#include "ztlib/ZtSlider.h"
#include "ztlib/ZtTabCtrl.h"

// One of the detail graphs: the plot, its buttons and sliders, and the list of the chosen items. An item is counted
// by its place in g_GraphItems, which is its column in the queue.
class CDGraphView : public CZtDialog
{
public:
    static constexpr int kRows = 7200; // of the queue: four hours of live values
    static constexpr int kMostSeries = 11;
    static constexpr int kDialogDone = kUserMessage + 501; // from the axis dialog and the item chooser
    enum Number : int {
        kAxes = 1002,
        kItems,
        kUnzoom,
        kZoom,
        kPan,
        kTrace,
        kPosition,
        kSpan,
        kItemTabs,
        kTracedValue = 1,
        kTime,
    };

    explicit CDGraphView(SampleQueue& queue);

    void ResetView();                     // for other items; none is drawn
    void DisplayUnitsChanged();           // the same items stay drawn
    bool ToggleSeries(int item, bool on); // false: refused, and the engineer has been told why
    void ChooseColour(int item);
    void SetItemColour(int item, int colour);
    const AxisSettings& GetAxes() const { return m_axes; }
    void SetAxes(const AxisSettings& axes); // for the lines that are drawn and those that will be
    void ClosePopups();

    CZtGraph& Graph() { return m_graph; }
    CDGraphItem* Item(int item); // null when there is none

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    Param OnMessage(int message, Param a, Param b) override;

private:
    void CreateGraph();
    void EndModes();
    int FreeBand();
    void OnTraceMove(int notice, int part, Param value);
    void OnHScroll(int slider, int position);
    void ShowTime();
    void ShowValues(int queueRow);
    void UpdateModeButtons();

    SampleQueue& m_queue;
    AxisSettings m_axes;
    CZtGraph m_graph;
    ZtSheet m_sheet;
    CZtSlider m_position, m_span;
    std::deque<CDGraphItemTab> m_itemTabs;
    CZtTabCtrl m_tabs;
    std::unique_ptr<CZtDialog> m_dialog; // for axes or items
    CColorSelectDlg m_colours;
};
