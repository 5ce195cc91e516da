#pragma once

#include "tools/ToolDialog.h"

// A pop-up of any size that commands an outdoor unit. The band under its title tells what it is sending.
class CBandDialog : public CToolDialog
{
public:
    enum : int { kClose = 1501 };
    static constexpr int kTitleHeight = 29, kTop = kTitleHeight + 44; // of what is left for the dialog

    bool IsSending() const { return m_sending; }
    const std::string& BandText() const { return m_band; }
    std::optional<std::string> Sending() const override;

protected:
    // It cannot be minimised: hidden it sends nothing.
    void CreateFrame(std::string_view title, Size size) { SetGround(size, title, {0, kClose}); }
    void SetBand(bool sending, std::string word, std::string text);
    virtual void StopSending() = 0;
    // Before the window vanishes otherwise than by its close button: he would take the machine to be forced still.
    virtual void TellForcingEnds() const {}
    virtual void OnWatch() {} // five times a second while it is shown

    // Whoever overrides these calls them too.
    void OnPaint(Canvas& canvas) override;
    void OnShow(bool shown) override;
    void OnDestroy() override;
    void OnTimer(int id) override;

private:
    std::string m_word, m_band;
    bool m_sending = false;
};
