#pragma once

#include "platform/ui/Window.h"
#include "ztlib/ZtLook.h"

#include <string>
#include <vector>

struct ZtListLook {
    Font font;
    Colour text = kBlack;
    Colour inactive = Rgb(100, 100, 100);
    Colour cursorText = kHighlightTextColour, cursor = kHighlightColour; // the line under the pointer
    Colour ground = kFaceColour;
    int border = 1;
    Colour borderColour = kBlack;
    int lineHeight = 0;            // 0: by the font, at first 18
    Insets margins = {3, 2, 3, 2}; // between border and lines
    Insets padding = {5, 2, 5, 2}; // between the edge of a line and its text
    unsigned align = kAlignMiddle;
    bool hideCursor = false; // no line stays marked when the pointer leaves
    friend bool operator==(const ZtListLook&, const ZtListLook&) = default;
};

// A list of lines to choose from. Lines that are not active cannot be chosen.
// A choice is posted to the parent; GetLastClickItem tells it.
class CZtTinyList : public Window
{
public:
    // Width below 1: as the longest line needs it. A pop-up is created hidden at a place on the screen.
    bool Create(int number, Window* parent, int x, int y, int items, int width, bool popup);
    bool IsCreated() const { return Exists(); }

    // An item that does not exist gives "", 0 or false, and cannot be set.
    void SetListString(int item, std::string_view text);
    const std::string& GetListString(int item) const;
    bool SetActiveItem(int item, bool active); // returns the state before
    bool GetActiveItem(int item) const;
    void SetListData(int item, Param data);
    Param GetListData(int item) const;
    int FindString(std::string_view text, int start = 0) const; // -1: none
    int FindStringNoCase(std::string_view text, int start = 0) const;
    int GetItemCount() const { return int(m_items.size()); }
    int GetLastClickItem() const { return m_lastClick; } // -1: none
    void SetCursorItem(int item);
    int GetCursorItem() const { return m_cursor; }

    void SetLook(const ZtListLook& look);
    const ZtListLook& GetLook() const { return m_look; }
    void SetBorder(int width, Colour colour);
    void SetBkColor(Colour colour) { Set(&ZtListLook::ground, colour); }
    void SetLineHeight(int height); // at least 1; from now on whatever the font
    int GetLineHeight() const;
    void SetMargin(int left, int top, int right, int bottom);
    void SetPadding(int left, int top, int right, int bottom);
    void SetPadding(int all) { SetPadding(all, all, all, all); }
    void SetAlign(unsigned align) { Set(&ZtListLook::align, align); }
    void SetTextColor(Colour colour) { Set(&ZtListLook::text, colour); }
    void SetInactiveColor(Colour colour) { Set(&ZtListLook::inactive, colour); }
    void SetCursorColor(Colour text, Colour ground);
    bool SetFont(const Font& font); // false, and the old one stays, below 1 point
    void SetHideCursor(bool hide) { m_look.hideCursor = hide; }
    bool GetHideCursor() const { return m_look.hideCursor; }
    int GetWidth() const { return BestfitSize().width; }
    int GetHeight() const { return BestfitSize().height; }

    // Sent to the parent with true or false whenever the list is shown or hidden.
    static constexpr int kListShown = 8;
    bool TakesFocus() const override { return true; }

protected:
    virtual void InitControl() {}
    void OnPaint(Canvas& canvas) override;
    void OnShow(bool shown) override;
    bool OnKey(Key key, bool ctrl, bool shift) override;
    bool OnPress(const Pointer& p) override;
    void OnMove(const Pointer& p) override;
    void OnRelease(const Pointer& p) override;
    void OnHover(bool inside) override;

private:
    struct Item {
        std::string text;
        Param data = 0;
        bool active = true;
    };
    template <class T>
    void Set(T ZtListLook::*member, const T& value)
    {
        ZtListLook look = m_look;
        look.*member = value;
        SetLook(look);
    }
    bool Has(int item) const { return item >= 0 && item < GetItemCount(); }
    Size BestfitSize() const;
    void Fit();
    void ChooseCursorItem();
    Rect LinePlace(int item) const;

    std::vector<Item> m_items;
    ZtListLook m_look;
    int m_width = 0; // 0: by the longest line
    int m_cursor = -1;
    int m_lastClick = -1;
};
