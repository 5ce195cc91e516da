#pragma once

#include "platform/ui/TextBox.h"
#include "ztlib/ZtField.h"
#include "ztlib/ZtScrollWnd.h"

// Lines that are added at the end; old ones are dropped above the limit.
class CZtLogEdit : public CZtField
{
public:
    bool Create(int number, Window* parent, Rect place);
    bool Create(int number, Window* parent, Rect place, const ZtLook& look);

    void LimitText(int characters); // 65,536 at first
    [[gnu::format(printf, 2, 3)]] void LogPrintf(const char* format, ...);
    void SetText(std::string_view text); // in place of all lines
    std::string GetText() const;
    void Clear() { SetText({}); }

protected:
    bool CreateText(Rect place) override;
    void PlaceText(Rect place) override;
    void ShowLook() override;
    Param OnMessage(int message, Param a, Param b) override;

private:
    friend bool ZtLoadScroll(CZtLogEdit& log, int skin);
    friend void ZtUnloadScroll(CZtLogEdit& log);

    LogBox m_box;
    CZtScrollWnd m_scroll;
    int m_limit = 65536;
};

// Gives a created log a painted scroll bar. False when the picture is missing.
bool ZtLoadScroll(CZtLogEdit& log, int skin);
void ZtUnloadScroll(CZtLogEdit& log);
