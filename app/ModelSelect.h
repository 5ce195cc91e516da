#pragma once

#include "common/Settings.h"
#include "proto/ModelTable.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"
#include "ztlib/ZtTinyCombo.h"

#include <map>
#include <string>
#include <utility>

// Tells and asks what is connected: model, refrigerant, number of units, site, and how the unit is reached. Begins with
// the settings, which hold what the unit has told about itself.
class CModelSelect : public CZtDialog
{
public:
    // At the start; the menu shows and hides it by Toggle.
    // 1: the engineer's choice has been applied and saved, and the link to the unit begins anew. 0: he has cancelled. A
    // unit that has told its model is monitored all the same, so what its settings lacked has been filled in and saved.
    int DoModal(Window* owner);
    // Nothing can be chosen while a recording or a playback runs, or a unit is forced: the engineer is told.
    static bool IsRefused();

    enum Number : int {
        kHint = 100,
        kFamily = 1502,
        kModel,
        kRefrigerant,
        kOduSide = 1506,
        kIduSide,
        kOk,
        kIduCount,
        kDistributor,
        kInstaller,
        kModelName,
        kSiteName,
        kHruCount,
        kOduCount,
        kCancel = 1501,
        kIduLabel = 201,
        kHruLabel,
        kPort = 4000,
    };

protected:
    void OnCreate() override;
    void OnShow(bool shown) override;
    void OnCommand(int number) override;
    Param OnMessage(int message, Param a, Param b) override;
    void OnClose() override;

private:
    void Load();
    void ShowSystem();
    void ListModels();
    void ListRefrigerants();
    void FollowModel();
    void ShowLimits();
    void MarkCounts();
    int ChosenType() const;
    UnitCounts EnteredCounts();
    SETUP_INFO Entered();
    SETUP_INFO Completed();
    bool IsComplete(const SETUP_INFO& setup);
    bool HasSite(const SETUP_INFO& setup);
    bool BeginsMonitoring() const;
    bool KeepTold();
    void End(bool accepted);
    void Apply();

    bool m_atStart = false;
    using Model = std::pair<std::string, int>; // family and type
    Model m_chosen;
    std::map<Model, int> m_refrigerants; // that were chosen for the others
    ZtSheet m_sheet;
    CZtTinyCombo m_family, m_model, m_refrigerant, m_oduCount;
};
