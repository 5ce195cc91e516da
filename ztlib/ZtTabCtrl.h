#pragma once

#include "ztlib/ZtTabButton.h"

#include <memory>
#include <vector>

// A row of equal tabs, one of them active, each with a page that is shown while its tab is active.
// A click on a tab is posted to the parent, after the pages have changed. Pages belong to the caller.
class CZtTabCtrl : public Window
{
public:
    // Picture: active and inactive face of one tab. `textPressed` is the colour of the active one and of one under the
    // pointer. 1 to 1024 tabs, `gap` pixels apart.
    bool Create(int number, Window* parent, Point place, int gap, const ZtLook& look, int count, int active = 0);

    void SetTab(int index, Window* page, std::string_view caption);
    void SetTab(int index, Window* page); // keeps the caption
    void SetText(int index, std::string_view caption);
    std::string GetText(int index) const;
    bool SetActive(int index); // tells nobody; false when there is no such tab
    int GetActive() const { return m_active; }
    int GetCount() const { return int(m_tabs.size()); }

protected:
    virtual void OnActivated() {}
    Param OnMessage(int message, Param a, Param b) override;
    void OnDestroy() override;
    Rect TabPlace(int index) const { return m_tabs[index].button->Place(); }
    void TellParent();

    static constexpr int kFirstTab = 1000; // numbers of the tabs

private:
    struct Tab {
        std::unique_ptr<CZtTabButton> button;
        Window* page = nullptr;
    };
    std::vector<Tab> m_tabs;
    int m_active = 0;
};
