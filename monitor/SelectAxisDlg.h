#pragma once

#include "monitor/GraphAxes.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"

class CDGraphView;

// Which axes a detail graph shows, and their ranges. Its view ends it.
class CSelectAxisDlg : public CZtDialog
{
public:
    // The last three by the kind of the axis.
    enum Number : int { kClose = 1000, kOk, kFirstShown = 1100, kFirstMin = 1200, kFirstMax = 1600 };

    explicit CSelectAxisDlg(CDGraphView& view) : m_view(view) {}

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    void OnClose() override;

private:
    bool Apply();

    struct Row {
        CZtCheck shown;
        CZtStatic meaning;
        CZtEdit min, max;
    };
    CDGraphView& m_view;
    ZtSheet m_sheet;
    std::array<Row, kAxisKinds> m_rows;
};
