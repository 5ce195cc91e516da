#pragma once

#include "proto/ItemPosting.h"
#include "tools/ToolDialog.h"
#include "ztlib/ZtGrid.h"

// A window whose values the outdoor unit sends only when it is asked: at each opening, and by the button.
class CInfoDialog : public CToolDialog
{
public:
    enum : int { kMinimise = 1500, kClose, kUpdate, kReading };
    void Open(Window* owner); // never hides it
    virtual void Clear() = 0; // before all is read anew, and when the cable may have been moved to a like unit

protected:
    virtual bool Request(bool byButton) = 0; // false: this model cannot be asked
    virtual bool IsRunning() const = 0;      // the hub still waits for the unit
    virtual void Abandon() = 0;

    void AddUpdateButton();
    void SetReading(bool reading); // until the last value has come, or the engineer is told that it will not
    void OnShow(bool shown) override;
    void OnCommand(int number) override;
    void OnTimer(int id) override;

private:
    void Read(bool byButton);

    int m_ticksLeft = 0;
};

// Models, serial numbers and hours of the outdoor units; items of group 12.
class DlgODUSerialNum : public CInfoDialog
{
public:
    // The fields: of unit 0 to 3, and five counters a unit.
    enum Number : int { kModel = 100, kSerial = 110, kHours = 120 };
    std::uint32_t RouteItem(ITEM_MSG& item);
    void Clear() override;

protected:
    void OnCreate() override;
    bool Request(bool byButton) override;
    bool IsRunning() const override;
    void Abandon() override;
    void OnTimer(int id) override;

private:
    void ClearHours();

    bool m_productsFollow = false; // they are asked for at the next tick
    bool m_readsProducts = false;
};

// Hours and fan speeds of the indoor units; items of group 13.
class IDUOpTimeDlg : public CInfoDialog
{
public:
    std::uint32_t RouteItem(ITEM_MSG& item);
    void Clear() override;
    CZtGrid& Grid() { return m_grid; }

protected:
    void OnCreate() override;
    bool Request(bool byButton) override;
    bool IsRunning() const override;
    void Abandon() override;

private:
    CZtGrid m_grid;
};
