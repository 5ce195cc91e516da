#pragma once

#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"

// What the short names in the tables stand for.
class CAbbreviationDlg : public CZtDialog
{
public:
    void Toggle(Window* owner);

protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    ZtSheet m_sheet;
};
