#pragma once

#include "proto/ItemPosting.h"
#include "tools/odu/BandDialog.h"
#include "tools/odu/Forcing.h"

// Four small dialogs that start service modes of the outdoor unit. The first three are for the single packages.

// Its command travels on two pages of every cycle for as long as the dialog is open. There is room for one such
// command: the later one ends the earlier one, and so does the control dialog.
class CSpecialCommandDialog : public CBandDialog
{
public:
    explicit CSpecialCommandDialog(ControllerSource source = CommandedController) : m_source(source) {}
    ~CSpecialCommandDialog() override;

protected:
    bool SendSpecialCommand(int mode, const std::string& what); // false: the engineer has been told
    void StopSending() override;
    void OnWatch() override;

private:
    ControllerSource m_source;
};

class CFaultDiagnosis : public CSpecialCommandDialog
{
public:
    enum : int { kSwitch = 1, kLamp, kRunning, kBlocked };
    using CSpecialCommandDialog::CSpecialCommandDialog;
    void RouteItem(ITEM_MSG& item);

protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    void ShowSwitch();

    bool m_entered = false;
    int m_nChecking = 0; // as the unit reports it
};

class AutoTuning : public CSpecialCommandDialog
{
public:
    // Enter and release of the compressor, of fan 1 and of fan 2; a lamp for each of the three.
    enum : int { kExe = 1, kFirstRadio = 10, kFirstLamp = 20 };
    using CSpecialCommandDialog::CSpecialCommandDialog;
    void RouteItem(ITEM_MSG& item);

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
};

class AutoCheckDlg : public CBandDialog
{
public:
    enum : int { kSet = 1, kClear };
    explicit AutoCheckDlg(ControllerSource source = CommandedController) : m_source(source) {}

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    void StopSending() override;
    void OnWatch() override;

private:
    ControllerSource m_source;
};

// The amount of refrigerant in the system, for the automatic test run, in the unit that the window of this run shows.
class AutoITRDlg : public CBandDialog
{
public:
    enum : int { kStart = 1, kKilograms /* or pounds */, kTenths, kUnit };
    void RouteItem(ITEM_MSG& item);
    void ShowAmount();

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    void OnShow(bool shown) override;
    void StopSending() override;
    void OnWatch() override;

private:
    void Follow();
    double PerKilogram() const;
    std::string Entered();

    double m_amount = -1; // tenths of a kilogram, as the unit reports it; below 0: it has not
    std::string m_shown;  // in the fields, when they were last as the unit has it
    int m_unit = 0;       // of what is entered, as in the settings
};
