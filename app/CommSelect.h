#pragma once

#include "ztlib/ZtButton.h"
#include "ztlib/ZtDialog.h"

// The first window of the program: monitoring, a recording, the manuals or an update. The choice goes to g_RunMode;
// closed without one it stays as it is.
class CCommSelect : public CZtDialog
{
public:
    int DoModal(Window* owner); // g_RunMode

protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    CZtButton m_buttons[4], m_minimise, m_close;
};
