#pragma once

#include "proto/IduOrders.h"
#include "proto/ItemPosting.h"
#include "tools/ToolDialog.h"

#include <array>

struct IduForm; // what sets the three windows apart

// Runs, stops and sets the indoor units, sixteen to a page. Every button but START and STOP only changes the wishes
// that the rows show; these two write g_IDUCommand and its list of groups, and hand them to the hub.
class CIduWindow : public CCommandDialog
{
public:
    static constexpr int kUnits = 64, kRows = 16;
    // clang-format off
    enum Number : int {
        kMinimise = 1500, kClose, kPageBack, kPageOn, kSelectPage,
        kModeStop, kModeCool, kModeHeat, kModeFan, kFanLow, kFanMiddle, kFanHigh,
        kAllOn, kAllOff, kAllCool, kAllHeat,
        kStop = 1517, kWarmer, kCooler, kStart,
        kPageTitle = 1, kTemperature, kReceivers, kWarning,
        // of the first row; the others follow
        kRowBox = 1521, kRowIcon = 100, kRowRoom = 120, kRowSet = 140, kRowMode = 160, kRowFan = 180,
    };
    // clang-format on

protected:
    explicit CIduWindow(const IduForm& form) : m_form(form) {}
    void OnCreate() override;
    void OnShow(bool shown) override;
    void OnCommand(int number) override;
    bool IsSending() const override;
    std::string NameUnsent() const override;
    void DropCommands() override;
    void FollowUnits() override;

private:
    struct Wish {
        bool selected = false;
        IduMode mode = IduMode::Unknown;
        int fan = 0;
        int temperature = 22; // degrees C
    };
    using Units = IduUnits;

    std::span<Wish> Wishes(); // of the units that the system has
    void SetSelectedMode(IduMode mode);
    void SetAll(IduMode mode);
    IduMode ModeOfAllOn();
    void StepTemperature(int step);

    Units Selected();
    Units Reached(Units addressed) const;
    Units Bystanders(Units addressed) const;
    bool MaySend(Units addressed, Units mustBeKnown) const;
    void Start();
    void Stop();
    void HandOver(Units addressed);

    void RefreshPage();
    void RefreshRow(int row);
    void RefreshReceivers();
    void RefreshOffers();

    const IduForm& m_form;
    std::array<Wish, kUnits> m_wishes;
    int m_nPage = 0;
    int m_nSetTemp = 22, m_nSetTempMin = 18;
    bool m_selectAll = false;
};

// 13- and 14-byte families.
class CIDUControl : public CIduWindow
{
public:
    CIDUControl();
    std::uint32_t RouteItem(ITEM_MSG& item); // group 3: taken, and not shown
};

// CRC-16 families.
class CNewIDUControl : public CIduWindow
{
public:
    CNewIDUControl();
};

// Gas heat pumps of the third generation.
class CNewGHPIDUControl : public CIduWindow
{
public:
    CNewGHPIDUControl();
};
