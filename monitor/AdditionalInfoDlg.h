#pragma once

#include "monitor/UxLabel.h"
#include "proto/ItemPosting.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"
#include "ztlib/ZtTabCtrl.h"

#include <deque>

struct GridPlan;

// One table of the engine control unit: a column of labels, and one of values for each outdoor unit.
class CAdditionalTbl : public CZtDialog
{
public:
    static constexpr int kFirstCell = 100; // the headings, then row after row

    explicit CAdditionalTbl(int picture);
    std::uint32_t SetItem(ITEM_MSG& item); // 0: taken

protected:
    void OnCreate() override;

private:
    const GridPlan& m_grid;
    std::deque<CUxLabel> m_cells;
};

// What the engine control units of a gas heat pump report: versions, faults, states and trouble codes. A table is sent
// only when the engineer asks for it.
class CAdditionalInfoDlg : public CZtDialog
{
public:
    enum Number : int {
        kMinimise = 1501,
        kClose,
        kAskNames = 1504,
        kAskFaults,
        kAskStates,
        kAskCodes,
        kClearCodes,
        kFirstTabs
    };

    std::uint32_t RouteItem(ITEM_MSG& item); // 0: taken

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    void OnClose() override;

private:
    ZtSheet m_sheet;
    std::array<std::deque<CAdditionalTbl>, 4> m_pages; // by section
    std::array<CZtTabCtrl, 4> m_tabs;
};
