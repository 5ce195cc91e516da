#pragma once

#include "monitor/GraphItems.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"
#include "ztlib/ZtTabCtrl.h"

#include <deque>

class CDGraphView;
struct GridPlan;

// A table of the monitoring page, with a check box in the place of each value.
class CSelItemCheck : public CZtDialog
{
public:
    CSelItemCheck(int oduCount, int section, int unit, ItemKeys& chosen);
    CZtCheck* BoxOf(const GRAPH_ITEM& item); // null: this page has none

protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    void AddSummary();
    void AddTable();
    void AddLabel(Rect place, const ZtLook& look, std::string_view text);
    void AddBox(Point place, const GRAPH_ITEM& item, std::string_view caption = {});

    struct Box {
        CZtCheck check;
        ItemKey key = 0;
    };
    const int m_oduCount, m_section, m_unit;
    const GridPlan& m_grid;
    ItemKeys& m_chosen;
    std::deque<CZtStatic> m_labels;
    std::deque<Box> m_boxes;
};

// Chooses the items of the detail graphs. Nothing changes before OK. Its view ends it.
class CSelectItemDlg : public CZtDialog
{
public:
    enum Number : int { kClose = 1501, kOk, kFirstTabs };

    CSelectItemDlg(int oduCount, CDGraphView& view) : m_oduCount(oduCount), m_view(view) {}
    CZtCheck* BoxOf(const GRAPH_ITEM& item); // null: it is not offered

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    void OnClose() override;

private:
    CZtTabCtrl& AddTabs(Point place, const ZtLook& look, int count);
    void AddPage(CZtTabCtrl& tabs, int section, int tab, std::string_view caption);

    const int m_oduCount;
    CDGraphView& m_view;
    ItemKeys m_chosen, m_before;
    ZtSheet m_sheet;
    std::deque<CSelItemCheck> m_pages;
    std::deque<CZtTabCtrl> m_tabs;
};
