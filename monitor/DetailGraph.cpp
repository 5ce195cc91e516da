#include "monitor/DetailGraph.h"

#include "common/TextTable.h"
#include "monitor/DGraphView.h"
#include "monitor/GraphItems.h"
#include "platform/core/Text.h"
#include "proto/State.h"
#include "res/Looks.h"

CDetailGraph::CDetailGraph()
{
    g_GraphItems.clear();
    SetBkColor(Look::kPage);
    SetBorder(1, Look::kLine);
}

CDetailGraph::~CDetailGraph() = default;

void CDetailGraph::OnCreate()
{
    m_queue.Create(CDGraphView::kRows, int(kMostGraphItems), g_SampleSeconds, kViews);
    m_tabs.Create(kViewTabs, this, {7, 7}, 0, TabLook(IDB_MONTAB_BIG), kViews);
    for (int i = 0; i < kViews; ++i) {
        auto& view = m_views[std::size_t(i)];
        view = std::make_unique<CDGraphView>(m_queue);
        view->Create(this, 6, 33, false);
        m_tabs.SetTab(i, view.get(), GetText(Format("TXT_DGTAB_GRAPH%d", i + 1)));
    }
}

void CDetailGraph::PushSample()
{
    bool any = false;
    int column = 0;
    m_queue.BeginRow();
    for (SELECTED_ITEM& selected : g_GraphItems) {
        if (FindSelected(selected))
            any |= SampleItem(selected.item, m_queue, column);
        else
            m_queue.PutNoValue(column);
        ++column;
    }
    if (any || !m_queue.IsEmpty())
        m_queue.EndRow();
}

void CDetailGraph::DisplayUnitsChanged(const DISPLAY_UNITS& before)
{
    int column = 0;
    for (const SELECTED_ITEM& selected : g_GraphItems)
        ConvertSamples(m_queue, column++, selected.type, before);
    for (const auto& view : m_views)
        view->DisplayUnitsChanged();
}

void CDetailGraph::ForgetOtherMachine()
{
    m_queue.ForgetOtherMachine();
}

void CDetailGraph::ClosePopups()
{
    for (const auto& view : m_views)
        view->ClosePopups();
}

void CDetailGraph::OnCommand(int number)
{
    if (number == kViewTabs)
        ClosePopups();
}

Param CDetailGraph::OnMessage(int message, Param a, Param b)
{
    if (message != kResetMessage)
        return CZtDialog::OnMessage(message, a, b);
    for (const auto& view : m_views)
        view->ResetView();
    m_queue.Clear();
    return 0;
}
