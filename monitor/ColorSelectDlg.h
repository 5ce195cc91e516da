#pragma once

#include "monitor/GraphAxes.h"
#include "ztlib/ZtButton.h"
#include "ztlib/ZtDialog.h"

class CDGraphView;

// The colours that a line of a detail graph can have.
class CColorSelectDlg : public CZtDialog
{
public:
    static constexpr int kClose = 1000, kFirstSwatch = 1001;

    explicit CColorSelectDlg(CDGraphView& view) : m_view(view) {}
    void Open(int item); // hides it when it is open for this item

protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    CDGraphView& m_view;
    int m_item = -1;
    CZtButton m_close;
    std::array<CZtButton, kLineColours.size()> m_swatches;
};
