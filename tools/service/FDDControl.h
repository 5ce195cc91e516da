#pragma once

#include "proto/ItemPosting.h"
#include "tools/ToolDialog.h"
#include "ztlib/ZtTinyCombo.h"

// The choice of a fault-detection check and of its mode. No unit takes it: the buttons do nothing, and its item of the
// menu is never active.
class CFDDControl : public CToolDialog
{
public:
    enum Number : int { kClose = 1501, kCheck, kCooling, kHeating, kControl, kStart, kSetting, kCancel };

    int ChosenCheck() const { return m_check.GetTopIndex(); } // 0 expansion valves, 1 refrigerant
    bool IsHeating() { return m_sheet.Check(kHeating).GetCheck(); }
    std::uint32_t RouteItem(ITEM_MSG& item) { return item.SetFlags(0); }

protected:
    void OnCreate() override;

private:
    CZtTinyCombo m_check;
};
