#pragma once

#include "proto/ItemPosting.h"
#include "ztlib/ZtDialog.h"

#include <array>
#include <memory>

// The windows beside the main one. Each has a row in the table of ToolWindows.cpp.
enum class Tool {
    ModelSelect,
    SaveOption,
    UnitConversion,
    Info,
    Abbreviations,
    CommCheck,
    IduControl,
    NewIduControl,
    GhpIduControl,
    ValveControl,
    HruSet,
    HruSearch,
    OduControl,
    HruControl,
    Emergency,
    CheckPoints,
    SpecialIdu,
    HruList,
    NoiseInfo,
    MiscInfo,
    AdditionalInfo,
    FddInfo,
    FddControl,
    SensorCheck,
    OduInfo,
    IduInfo,
    AmountEntry,
    AutoCheck,
    AutoTuning,
    FaultDiagnosis,
    ExportServer,
    Count
};

class CToolWindows
{
public:
    // What must hear of items before it is first opened is made hidden.
    void Create(Window& owner);
    // The windows that show the connected model are made anew, hidden.
    void Rebuild(Window& owner);
    // What has come only on request goes: it may be of another machine.
    void ForgetReads();
    // The unit may tell its variant when a window already stands that commands another one. False: it has not.
    bool FollowVariant(Window& owner);
    void Destroy();

    // Shows a hidden window and hides a shown one. The engineer is told of one that the model does not have.
    void Toggle(Tool tool, Window& owner);
    void Show(Tool tool, Window& owner);
    void Hide(Tool tool);
    bool IsShown(Tool tool) const;
    // Indoor units, their valves, heat-recovery units and outdoor units: they hold values of one model.
    void HideControls();
    // What ends with them now, and what may stay forced on the machine: also by those that have gone with the pages. A
    // line for each, with its name.
    struct Commands {
        std::string unsent, forced, leftForced;
    };
    Commands NameCommands() const;
    // The window that shows this group of items answers by their status. Nobody answers for a group without one.
    void Route(ITEM_MSG& item);

private:
    void Renew(Tool tool, Window& owner);

    std::array<std::unique_ptr<CZtDialog>, std::size_t(Tool::Count)> m_windows;
    int m_type = -1; // of the model that they were last made for
};
