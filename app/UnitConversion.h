#pragma once

#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"

#include <deque>

// The units in which temperature, pressure, flow and capacity are shown.
class CUnitConversion : public CZtDialog
{
public:
    enum Number : int { kClose = 1501, kDefault = 1511, kOk, kFirstUnit };

protected:
    void OnCreate() override;
    void OnShow(bool shown) override;
    void OnCommand(int number) override;

private:
    void Apply();

    ZtSheet m_sheet;
    std::deque<CZtCheck> m_units;
};
