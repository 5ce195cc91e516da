#pragma once

#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"

// The version of the program.
class CRXInfoDlg : public CZtDialog
{
protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    ZtSheet m_sheet;
};
