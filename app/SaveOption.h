#pragma once

#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"
#include "ztlib/ZtTinyCombo.h"

// How recordings are made: for how long, how often a row, and whether they begin by themselves.
class CSaveOption : public CZtDialog
{
public:
    enum Number : int { kClose = 1501, kAuto, kPeriod, kSet, kMinutes = 4000 };

protected:
    void OnCreate() override;
    void OnShow(bool shown) override;
    void OnCommand(int number) override;

private:
    void Refresh();
    void Apply();

    ZtSheet m_sheet;
    CZtTinyCombo m_period;
};
