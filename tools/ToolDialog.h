#pragma once

#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"

#include <optional>

// A pop-up of the tools: its title bar with the buttons that hide it, and its controls. Whatever must end with the
// window belongs into OnShow(false), which every way of hiding passes.
class CToolDialog : public CZtDialog
{
public:
    ZtSheet& Sheet() { return m_sheet; }

    // What would end with the window now: commands that wait, and what it forces. By name, where they have any.
    virtual std::optional<std::string> Sending() const { return {}; }
    virtual bool Forces() const { return false; } // it is that
    // What its commands hold on the machine although nothing is sent any more. Empty: nothing.
    virtual std::string LeftForced() const { return {}; }

protected:
    void TellLeftForced() const; // when the window has closed

    struct TitleButtons {
        int minimise = 1500, close = 1501; // minimise 0: there is none
    };
    // In OnCreate, before the controls. The ground is a picture with the title painted in, or a plain one.
    void SetGround(int picture, std::string_view title, TitleButtons buttons);
    void SetGround(Size size, std::string_view title, TitleButtons buttons);

    // For rows and columns of controls; the fixed ones stand in a table for AddAll.
    void AddAll(std::span<const ZtRow> rows);
    void Add(ZtKind kind, int number, Rect place, const ZtLook& look, std::string_view text = {});
    void AddLabel(Rect place, const ZtLook& look, std::string_view text); // one that never changes
    void AddPanel(Rect place);

    void OnCommand(int number) override; // whoever overrides it calls it too

    ZtSheet m_sheet;

private:
    void AddTitleButtons(TitleButtons buttons);

    TitleButtons m_buttons;
};

// A window is being hidden while its commands still wait; for these units, where it can name them.
void TellCutShort(const std::string& units = {});

// One whose commands take some seconds to go out. Its title bar says so, and then that they have; what still waits when
// it is hidden is never sent.
class CCommandDialog : public CToolDialog
{
public:
    static constexpr int kSendingNote = 99; // a label
    std::optional<std::string> Sending() const override;

protected:
    virtual bool IsSending() const = 0;
    virtual bool SendsAll() const { return true; }        // else a command may end before it has gone out
    virtual std::string NameUnsent() const { return {}; } // the units whose commands still wait
    virtual void DropCommands() = 0;
    virtual void FollowUnits() {} // at each showing, and twice a second while it is shown

    void OnShow(bool shown) override;
    void OnCommand(int number) override;
    void OnTimer(int id) override;

private:
    void ShowSending();

    bool m_sending = false;
};
