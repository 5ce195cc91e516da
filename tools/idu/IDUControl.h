#pragma once

#include "proto/IduOrders.h"
#include "proto/ItemPosting.h"
#include "tools/ToolDialog.h"

#include <array>
#include <optional>

struct IduForm; // what sets the three windows apart

// Runs, stops and sets the indoor units, sixteen to a page. A row shows its unit, and where it is ticked what the
// engineer has chosen for it: marked until it is sent, beside the picture of what the unit does. START and STOP hand
// g_IDUCommand to the hub; from then on the row shows its unit again.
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
        kPageTitle = 1, kTemperature, kReceivers, kOtherPages, kWarning, kNotSent,
        // of the first row; the others follow
        kRowBox = 1521, kRowIcon = 100, kRowRoom = 120, kRowSet = 140, kRowMode = 160, kRowFan = 180, kRowWish = 200,
    };
    // clang-format on

    std::optional<std::string> Sending() const override; // also what he has chosen without START

protected:
    explicit CIduWindow(const IduForm& form) : m_form(form) {}
    void OnCreate() override;
    void OnShow(bool shown) override;
    void OnCommand(int number) override;
    bool IsSending() const override;
    bool SendsAll() const override { return false; } // a box names the rooms that were left out
    std::string NameUnsent() const override;
    void DropCommands() override;
    void FollowUnits() override;

private:
    // Of a ticked unit: what is not chosen stays as it is.
    struct Wish {
        bool selected = false;
        std::optional<IduMode> mode = {}; // after "all on" that of the outdoor unit, while it decides
        std::optional<int> fan = {};
        std::optional<int> temperature = {};  // degrees C
        std::optional<IduMode> idleMode = {}; // of "all on", for a room that neither cools nor heats. Unknown: it waits
    };
    using Units = IduUnits;

    std::span<Wish> Wishes(); // of the units that the system has
    static void Tick(Wish& wish, bool selected);
    void SetSelectedMode(IduMode mode);
    void SetAll(std::optional<IduMode> mode);
    void GiveMarkedMode();
    bool MarkMode();
    IduMode MarkedMode();
    void MarkHeating(bool heats);
    void StepTemperature(int step);

    IduSetting SettingOf(int index) const;
    Units WithOpenWish() const;
    int TemperatureOf(int index) const;
    Units Selected() const;
    Units SelectedForStop() const;
    Units Reached(Units addressed) const;
    Units Bystanders(Units addressed) const;
    Units Silent(Units others) const;
    bool MaySend(Units addressed, Units mustBeKnown) const;
    void Start();
    void Stop();
    void TellMissedStops();
    void HandOver(Units addressed);

    void RefreshPage();
    std::string TemperatureOfSelected();
    void RefreshRow(int row);
    void RefreshReceivers();
    void RefreshOffers();

    const IduForm& m_form;
    std::array<Wish, kUnits> m_wishes;
    int m_nPage = 0;
    bool m_choseMode = false; // that of "all on"
    Units m_unheard;          // since they were told to stop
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
