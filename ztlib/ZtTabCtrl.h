#pragma once

#include "ztlib/ZtTabButton.h"

#include <memory>
#include <vector>

// A row of equal tabs, one of them active, each with a page that is shown while its tab is active.
// A click on a tab is posted to the parent, after the pages have changed. Pages belong to the caller.
class CZtTabCtrl : public Window
{
public:
    // Picture: active and inactive face of one tab. 1 to 1024 tabs, `gap` pixels apart.
    bool Create(int number, Window* parent, int x, int y, int gap, int picture, int count, int active = 0);
    // The same with a look for the tabs: `textPressed` is the colour of the active one and of one under the pointer.
    bool Create(int number, Window* parent, Point place, int gap, const ZtLook& look, int count, int active = 0);
    bool IsCreated() const { return Exists(); }

    void SetTab(int index, Window* page, std::string_view caption);
    void SetTab(int index, Window* page); // keeps the caption
    void SetText(int index, std::string_view caption);
    std::string GetText(int index) const;
    bool SetActive(int index); // tells nobody; false when there is no such tab
    int GetActive() const { return m_active; }
    int GetCount() const { return int(m_tabs.size()); }

    // For the tabs that the next Create makes.
    void SetPadding(int left, int top, int right, int bottom) { m_look.insets = {left, top, right, bottom}; }
    void SetPadding(int all) { SetPadding(all, all, all, all); }
    void SetAlign(unsigned align) { m_look.align = align; }
    void SetTextColor(Colour active, Colour inactive);
    void SetFont(const Font& font) { m_look.font = font; }
    void SetLook(const ZtLook& look) { m_look = look; }

    void SetBkColor(Colour colour); // between the tabs

protected:
    // Runs before the tabs are made.
    virtual void InitControl() {}
    virtual void OnActivated() {}
    void OnPaint(Canvas& canvas) override;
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
    ZtLook m_look;
    Colour m_ground = kNoColour;
};
