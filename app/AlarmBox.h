#pragma once

#include "proto/Alarms.h"
#include "tools/ToolDialog.h"
#include "ztlib/ZtLogEdit.h"

#include <optional>
#include <string>
#include <vector>

// The errors that the units have reported since the engineer last closed it, one a line. A dead bus makes dozens at
// once, so it is one window, and it leaves the others free.
class CAlarmBox : public CToolDialog
{
public:
    enum Number : int { kList = 1, kOk, kHint };

    CAlarmBox(const char* title, const char* hint, bool alert) : m_title(title), m_hint(hint), m_alert(alert) {}
    void Tell(Window& owner, std::string text, NoteOf of = NoteOf::Machine);
    // What holds no more goes, and the last line takes the window with it. since: lines that were told since that
    // BreakNumber stay.
    void Forget(NoteOf of, std::optional<int> since = {});

protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    const char *m_title, *m_hint; // their keys
    bool m_alert;
    struct Line {
        NoteOf of;
        int machineBreak; // BreakNumber when it was told
        std::string text;
    };
    std::vector<Line> m_lines;
    CZtLogEdit m_list;
};
