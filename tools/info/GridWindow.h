#pragma once

#include "proto/ItemPosting.h"
#include "tools/ToolDialog.h"
#include "ztlib/ZtGrid.h"

// What sets one grid window apart.
struct GridForm {
    int ground;        // picture
    const char* title; // or its key
    Rect place;        // of the grid
    int rows, rowHeight, columns;
    std::vector<int> widths; // the last one holds for all further columns
    std::vector<const char*> headings;
    const char* button = nullptr; // below the grid
};

// A window with one table that the decoders fill, shown or hidden. They decide what its rows hold; the code of an item
// chooses the cell.
class CGridWindow : public CToolDialog
{
public:
    enum Number : int { kGrid = 1, kButton = 1500, kMinimise, kClose };

    void Open(Window* owner); // or hides it
    // Row of the code, below the headings; its column 1 holds the labels. Answers the item: 0 is taken.
    std::uint32_t RouteItem(ITEM_MSG& item);
    CZtGrid& Grid() { return m_grid; }

protected:
    explicit CGridWindow(const GridForm& form) : m_form(form) {}
    void OnCreate() override;
    void OnCommand(int number) override;
    virtual bool IsRead() const { return true; } // false: the decoder of this model has no values for it
    virtual void OnButton() { Post(kCloseMessage); }
    virtual ZtCell BlankCell(int row, int column) const;
    virtual std::string TextOf(const ITEM_MSG& item) const { return item.GetText(); }

    const GridForm& m_form;
    CZtGrid m_grid;
};

// Steps and protections of the outdoor units' controls.
class CEmerControl : public CGridWindow
{
public:
    CEmerControl();

protected:
    bool IsRead() const override;
};

// Sound levels by band.
class CNoiseInfoDlg : public CGridWindow
{
public:
    CNoiseInfoDlg();
};

// Hours, starts and errors of gas engines. They are read only when the engineer asks for them.
class CMiscInfoDlg : public CGridWindow
{
public:
    CMiscInfoDlg();

protected:
    void OnButton() override;
    void OnShow(bool shown) override;
};

// How the test run stands, and what it has found.
class CFDDInfoDlg : public CGridWindow
{
public:
    CFDDInfoDlg();
    std::uint32_t RouteItem(ITEM_MSG& item);

protected:
    bool IsRead() const override;
    void OnButton() override;
    ZtCell BlankCell(int row, int column) const override;
    std::string TextOf(const ITEM_MSG& item) const override;
};

// Special indoor units or heat-recovery units, a column each. The decoders write the headings too.
class CSpecialIDU : public CGridWindow
{
public:
    enum Kind { kIndoorUnits = 5, kHeatRecovery = 7 }; // their groups of items
    explicit CSpecialIDU(Kind kind = kIndoorUnits);
    std::uint32_t RouteItem(ITEM_MSG& item);

protected:
    ZtCell BlankCell(int row, int column) const override;
};

class CHruList : public CSpecialIDU
{
public:
    CHruList() : CSpecialIDU(kHeatRecovery) {}

protected:
    bool IsRead() const override;
};

// The diagnoses of g_CheckPointResult, a row each.
class CRXCheckPoint : public CGridWindow
{
public:
    CRXCheckPoint();
    void RefreshResults();

protected:
    void OnCreate() override;
    void OnShow(bool shown) override;
    void OnTimer(int) override { RefreshResults(); }
};
