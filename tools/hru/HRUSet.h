#pragma once

#include "proto/CommandState.h"
#include "tools/ToolDialog.h"
#include "ztlib/ZtTinyCombo.h"

#include <string>
#include <tuple>

// Tells the outdoor unit by hand which indoor units hang on which pipe of one heat-recovery unit.
class CHRUSet : public CCommandDialog
{
public:
    // clang-format off
    enum Number : int {
        kMinimise = 1500, kClose, kSave = 1503, kUnit,
        kPipe = 1505, kZoning = 1509, // of pipe 1; the others follow
        kAddress = 1513,              // eight a pipe
        kAllSet = 1, kUnsettledTitle, kUnsettled = 100,
    };
    // clang-format on
    CZtTinyCombo& UnitList() { return m_unit; }

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    bool IsSending() const override { return g_HruUnitRequest; }
    void DropCommands() override;
    void FollowUnits() override;

private:
    void EnableAddresses();
    void ShowUnit();
    void ShowEntries();
    bool TakeEntries();
    std::string TakenOff();
    void Save();

    CZtTinyCombo m_unit;
    int m_shownUnit = -1;
    std::tuple<int, HRU_RECORD, std::string> m_asked; // the next click on the same order sends it
};

// Four check boxes from this number on as the pages carry them: bit 3 is pipe 1, bit 0 pipe 4.
int PipeBits(ZtSheet& sheet, int firstBox);
