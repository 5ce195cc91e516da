#include "tools/odu/BandDialog.h"

#include "platform/core/Text.h"
#include "proto/LinkState.h"
#include "res/Colours.h"

namespace
{
constexpr int kWatchTimer = 1, kWatchPeriod = 200;
constexpr Font kWordFont{Face::Sans, 13, 700}, kBandFont{Face::Sans, 10, 600};

// Broken at blanks; what two lines cannot hold is left out.
std::string InTwoLines(std::string_view text, int width)
{
    std::string lines;
    for (const std::string_view word : Split(text, ' ')) {
        const std::string longer = lines + (lines.empty() ? "" : " ") + std::string(word);
        if (MeasureText(longer + " …", kBandFont).width <= width)
            lines = longer;
        else if (lines.find('\n') == lines.npos)
            lines += "\n" + std::string(word);
        else
            return lines + " …";
    }
    return lines;
}
} // namespace

void CBandDialog::SetBand(bool sending, std::string word, std::string text)
{
    if (Change(m_sending, sending) | Change(m_word, word) | Change(m_band, text))
        Invalidate({0, kTitleHeight, Inside().right, kTop});
}

void CBandDialog::OnPaint(Canvas& canvas)
{
    CZtDialog::OnPaint(canvas);
    const int width = Inside().right;
    const Colour ink = m_sending ? kWhite : Look::kText;
    const Rect text = {14 + MeasureText(m_word, kWordFont).width + 16, kTitleHeight, width - 10, kTop};
    canvas.Fill({1, kTitleHeight, width - 1, kTop}, m_sending ? Look::kAccentDark : Look::kLabel);
    canvas.Text({14, kTitleHeight, text.left, kTop}, m_word, kWordFont, ink, kAlignMiddle | kAlignOneLine);
    canvas.Text(text, InTwoLines(m_band, text.Width()), kBandFont, ink, kAlignMiddle | kAlignLines);
}

void CBandDialog::OnShow(bool shown)
{
    CZtDialog::OnShow(shown);
    if (shown) {
        SetTimer(kWatchTimer, kWatchPeriod);
    } else {
        KillTimer(kWatchTimer);
        TellForcingEnds();
        StopSending();
        TellLeftForced();
    }
}

std::optional<std::string> CBandDialog::Sending() const
{
    return IsShown() && m_sending ? std::optional(m_band) : std::nullopt;
}

void CBandDialog::OnDestroy()
{
    if (IsShown())
        StopSending();
}

void CBandDialog::OnTimer(int)
{
    OnWatch();
}
