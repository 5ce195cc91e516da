#pragma once

#include "tools/ToolDialog.h"
#include "ztlib/ZtLogEdit.h"

// The errors that the units have reported since the engineer last closed it, one a line. A dead bus makes dozens at
// once, so it is one window, and it leaves the others free.
class CAlarmBox : public CToolDialog
{
public:
    enum Number : int { kList = 1, kOk, kHint };

    CAlarmBox(const char* title, const char* hint, bool alert) : m_title(title), m_hint(hint), m_alert(alert) {}
    void Tell(Window& owner, std::string text);
    void Withdraw(const std::string& text); // it holds no more

protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    const char *m_title, *m_hint; // their keys
    bool m_alert;
    CZtLogEdit m_list;
};
