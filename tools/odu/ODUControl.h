#pragma once

#include "tools/odu/BandDialog.h"
#include "tools/odu/Forcing.h"
#include "tools/odu/FormLayout.h"
#include "tools/odu/SpinButton.h"

#include <list>

// The window of every control form. It shows a `Forcing` and passes on what the engineer does.
class CODUControl : public CBandDialog
{
public:
    enum : int { kExe = 1, kDefrostExe, kHelp, kFirstControl = 2000, kFirstButton = 3000 };

    explicit CODUControl(ControlForm form, ControllerSource source = CommandedController);
    const FormState& State() const { return m_forcing.State(); }
    bool Forces() const override { return m_forcing.Repeats(); }

protected:
    void TellForcingEnds() const override;
    void OnCreate() override;
    void OnPaint(Canvas& canvas) override;
    void OnCommand(int number) override;
    void OnShow(bool shown) override;
    Param OnMessage(int message, Param a, Param b) override;
    bool OnKey(Key key, bool ctrl, bool shift) override;
    void StopSending() override;
    void OnWatch() override;
    std::string LeftForced() const override { return m_forcing.LeftForced(); }

private:
    struct HelpSheet : CToolDialog {
        int picture = 0;
        void OnCreate() override;
    };

    void Refresh();
    void ShowBand();
    bool IsUnsent(int control) const;
    void PaintLegend(Canvas& canvas) const;

    Forcing m_forcing;
    FormLayout m_layout;
    std::list<SpinButton> m_spins;
    HelpSheet m_help;
};
