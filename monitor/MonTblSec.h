#pragma once

#include "monitor/UxLabel.h"
#include "proto/ItemPosting.h"
#include "ztlib/ZtDialog.h"

#include <deque>

struct GridPlan;
struct MonTable;

// A table of the monitoring page: the summary (section 1), lamps (3 and 8), actuators (4) and sensors (5). Labels,
// headings and values all come as items, which name the cell.
//
// With several outdoor units there is one column of labels and one of values for each unit. With one unit there are two
// pairs of labels and values, for the sub-sections 1 and 2.
class CMonTblSec : public CZtDialog
{
public:
    CMonTblSec(int section, bool severalOdu);

    std::uint32_t SetItem(ITEM_MSG& item); // 0: taken

protected:
    void OnCreate() override;

private:
    CUxLabel& CellAt(int row, int column); // row -1: heading
    void ShowLamp(CUxLabel& lamp, const ITEM_MSG& item);
    void AddCell(Rect place, const ZtLook& look);

    const MonTable& m_table;
    const GridPlan& m_grid;
    bool m_pairs;
    std::deque<CUxLabel> m_cells; // row after row
};
