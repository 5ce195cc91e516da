#pragma once

#include "controllers/families/CoilSteps.h"
#include "tools/odu/BandDialog.h"
#include "tools/odu/SpinButton.h"

#include <list>

// The control window of the Modbus chillers. The engineer chooses one actuator; EXE and CLEAR hand the order to the
// CoilSteps of the controller, and the band tells what has become of it.
class CChillerControl : public CBandDialog
{
public:
    // Controls of a compressor group: + its number, from 0. Of an actuator: + 10 * group + row.
    enum : int {
        kExe = 1,
        kClear,
        kHelp,
        kMaster = 10,
        kPc = 20,
        kChoice = 100,
        kTarget = 200, // an edit; for a pump the box "On"
        kSpin = 300,
        kReading = 400,
    };

protected:
    struct Group {
        const char* caption;
        std::span<const CoilActuator> actuators;
    };
    explicit CChillerControl(std::vector<Group> groups) : m_groups(std::move(groups)) {}
    // An actuator whose position the chiller does not report cannot be stepped.
    virtual bool ReportsPosition(int group) const = 0;

    void OnCreate() override;
    void OnCommand(int number) override;
    void OnShow(bool shown) override;
    Param OnMessage(int message, Param a, Param b) override;
    void OnWatch() override { Refresh(); }
    void StopSending() override;
    std::string LeftForced() const override;

private:
    struct HelpSheet : CToolDialog {
        void OnCreate() override;
    };

    void AddGroup(int group, Rect place);
    const CoilActuator& ActuatorAt(int place) const;
    std::vector<int> Places() const;
    bool Checked(int number) { return m_sheet.Check(number).GetCheck(); }
    std::optional<int> Chosen();
    std::optional<int> Target(int place); // nothing: it is not a number from 0 to 100
    void Give(bool manual);
    void Refresh();
    void ShowOrder();

    std::vector<Group> m_groups;
    std::list<SpinButton> m_spins;
    HelpSheet m_help;
    bool m_toldOff = false; // that a pump would be switched off
};

class CODUControlTurboChiller : public CChillerControl
{
public:
    CODUControlTurboChiller() : CChillerControl({{"1Comp", kTurboActuators[0]}, {"2Comp", kTurboActuators[1]}}) {}

private:
    bool ReportsPosition(int group) const override;
};

// Also for the screw chillers.
class CODUControlABSChiller : public CChillerControl
{
public:
    CODUControlABSChiller() : CChillerControl({{"Control Group", kAbsorptionActuators}}) {}

private:
    bool ReportsPosition(int group) const override;
};
