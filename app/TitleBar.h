#pragma once

#include "app/Menus.h"
#include "ztlib/ZtButton.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtTinyCombo.h"

// The upper edge of the main window: its menus, minimise and close. The window is moved by its ground.
// A chosen item is posted to the view as kViewMenu.
class CTitleBar : public CZtDialog
{
public:
    // After every change of the model, of recording and of playback.
    void UpdateMenus();
    // Until the next update; only the models whose decoder decides about the report.
    void SetReportItemActive(bool active);

    const CZtTinyCombo& GetMenu(int menu) const { return m_menus[menu]; }

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    bool OnPress(const Pointer& p) override;

private:
    CZtTinyCombo m_menus[kMenus];
    CZtButton m_minimise, m_close;
};
