#pragma once

#include "proto/CommandState.h"
#include "tools/ToolDialog.h"

// Lets the outdoor unit find out by itself which indoor unit hangs on which pipe. The window keeps its values in
// g_HRUTable; START and DEFAULT send them.
class CHRUSearch : public CCommandDialog
{
public:
    enum Operation : int { kOff, kCooling, kHeating, kMixed };
    // What the temperatures indoors and outdoors allow; kOff: none.
    static Operation ChooseSearchMode();

    // clang-format off
    enum Number : int {
        kMinimise = 1500, kClose, kCool, kHeat, kBoth, kAutomatic, kDefault = 1507, kStart,
        kMoreCoolOnly = 1605, kMoreHeatOnly, kLessCoolOnly, kLessHeatOnly,
        kCoolOnly = 1, kHeatOnly,
        // of unit 1; the others follow
        kZoneBox = 1509, // four a unit
        kMorePipes = 1573, kLessPipes = 1589, kAllZoned = 1609, kIcon = 100, kPipeCount = 120,
    };
    // clang-format on

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    bool IsSending() const override { return g_HruSystemRequest; }
    void DropCommands() override { g_HruSystemRequest = 0; }
    void FollowUnits() override { Refresh(); }

private:
    void SetOperation(Operation operation);
    void ResetDefaults();
    void Refresh();
};
