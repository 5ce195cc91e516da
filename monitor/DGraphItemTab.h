#pragma once

#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"

#include <deque>

class CDGraphView;
class CZtPlotQueue;

// The row of one chosen item: whether it is drawn, its colour, its name, its value under the cross.
struct CDGraphItem {
    CZtCheck drawn;
    CZtButton swatch;
    CZtStatic unit, name, value;
    int colour = 0; // of kLineColours
    int band = -1;  // that its line holds, if it is only on or off

    void SetColour(int index);
};

// Thirty of the chosen items, beside a graph.
class CDGraphItemTab : public CZtDialog
{
public:
    static constexpr int kRows = 30;
    static constexpr int kFirstCheck = 2000, kFirstSwatch = 2500;

    CDGraphItemTab(int index, const CZtPlotQueue& queue, CDGraphView& view);

    void Rebuild();                // from g_GraphItems; nothing is drawn
    void ShowValues(int queueRow); // below 0: none
    int GetRowCount() const { return int(m_rows.size()); }
    CDGraphItem& Row(int row) { return m_rows[std::size_t(row)]; }

protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    const int m_first; // item
    const CZtPlotQueue& m_queue;
    CDGraphView& m_view;
    ZtSheet m_sheet;
    std::deque<CDGraphItem> m_rows;
};
