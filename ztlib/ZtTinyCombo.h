#pragma once

#include "ztlib/ZtControl.h"
#include "ztlib/ZtTinyList.h"

// A field that drops a list of items. As a drop list it takes the chosen item as its caption; as a menu it only
// tells which one was clicked, and the parent closes it. Either is posted to the parent.
// Faces: normal, open, hover, disabled; two to four of them.
class CZtTinyCombo : public CZtControl
{
public:
    // List width: 0 as the longest item needs it, negative that of the field. The number of items is fixed.
    bool Create(int number, Window* parent, int x, int y, int items, int listWidth, bool select = true);
    bool Create(int number, Window* parent, int x, int y, int items, int listWidth, bool select, const ZtLook& look,
                const ZtListLook& listLook);

    void SetListString(int item, std::string_view text);
    const std::string& GetListString(int item) const { return m_list.GetListString(item); }
    bool SetListActiveItem(int item, bool active) { return m_list.SetActiveItem(item, active); }
    bool GetListActiveItem(int item) const { return m_list.GetActiveItem(item); }
    void SetListData(int item, Param data) { m_list.SetListData(item, data); }
    Param GetListData(int item) const { return m_list.GetListData(item); }
    int FindString(std::string_view text, int start = 0) const { return m_list.FindString(text, start); }
    int FindStringNoCase(std::string_view text, int start = 0) const { return m_list.FindStringNoCase(text, start); }
    int GetItemCount() const { return m_list.GetItemCount(); }

    bool SetTopIndex(int item);                    // selects; false when there is no such item
    int GetTopIndex() const { return m_selected; } // -1: none
    const std::string& GetSelString() const { return m_list.GetListString(m_selected); }
    int GetLastClickItem() const { return m_lastClick; } // -1: the field itself

    void SetDropList(bool open);
    bool IsDropList() const { return m_open; }
    // Menu bar: while a list is open, moving to another title opens that one's. All menus of a bar name the same
    // one, their first.
    void SetChain(const CZtTinyCombo* first) { m_chain = first; }
    CZtTinyList& GetList() { return m_list; }

    void SetListLook(const ZtListLook& look) { m_list.SetLook(look); }
    void SetListBorder(int width, Colour colour) { m_list.SetBorder(width, colour); }
    void SetListBkColor(Colour colour) { m_list.SetBkColor(colour); }
    void SetListLineHeight(int height) { m_list.SetLineHeight(height); }
    void SetListMargin(int left, int top, int right, int bottom) { m_list.SetMargin(left, top, right, bottom); }
    void SetListPadding(int left, int top, int right, int bottom) { m_list.SetPadding(left, top, right, bottom); }
    void SetListPadding(int all) { m_list.SetPadding(all); }
    void SetListAlign(unsigned align) { m_list.SetAlign(align); }
    void SetListTextColor(Colour colour) { m_list.SetTextColor(colour); }
    void SetListInactiveColor(Colour colour) { m_list.SetInactiveColor(colour); }
    void SetListCursorColor(Colour text, Colour ground) { m_list.SetCursorColor(text, ground); }
    bool SetListFont(const Font& font) { return m_list.SetFont(font); }
    void SetListHideCursor(bool hide) { m_list.SetHideCursor(hide); }
    bool TakesFocus() const override { return true; }

protected:
    void OnPaint(Canvas& canvas) override;
    void OnEnable(bool enabled) override;
    void OnDestroy() override;
    bool OnKey(Key key, bool ctrl, bool shift) override;
    bool OnPress(const Pointer& p) override;
    void OnMove(const Pointer& p) override;
    void OnHover(bool inside) override;
    Param OnMessage(int message, Param a, Param b) override;

private:
    CZtTinyList m_list;
    bool m_select = true;
    bool m_open = false;
    bool m_over = false;
    int m_selected = -1;
    int m_lastClick = -1;
    const void* m_chain = nullptr; // only compared: the menu it stands for may have gone
};
