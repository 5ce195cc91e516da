#include "tools/ToolDialog.h"

#include "common/TextTable.h"
#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "res/Looks.h"

void CToolDialog::SetGround(int picture, std::string_view title, TitleButtons buttons)
{
    SetTitle(title);
    SetBkImage(picture);
    AddTitleButtons(buttons);
}

void CToolDialog::SetGround(Size size, std::string_view title, TitleButtons buttons)
{
    constexpr int kTitleHeight = 29;
    constexpr ZtLook kTitleLook{.font = {Face::Sans, 10, 700},
                                .text = kWhite,
                                .ground = Look::kTitle,
                                .insets = {10, 0, 0, 0},
                                .align = kAlignMiddle};
    SetTitle(title);
    Resize(size);
    SetBkColor(Look::kGround);
    SetBorder(1, Look::kTitle);
    AddLabel({0, 0, 4, kTitleHeight}, {.ground = Look::kAccent}, "");
    AddLabel({4, 0, size.width, kTitleHeight}, kTitleLook, title);
    AddTitleButtons(buttons);
}

void CToolDialog::AddTitleButtons(TitleButtons buttons)
{
    m_buttons = buttons;
    if (buttons.minimise)
        Add(ZtKind::Button, buttons.minimise, Rect::At(Inside().right - 49, 5, 0, 0), kMinimiseLook);
    Add(ZtKind::Button, buttons.close, Rect::At(Inside().right - 27, 5, 0, 0), kCloseLook);
}

void CToolDialog::AddAll(std::span<const ZtRow> rows)
{
    m_sheet.Create(*this, rows, GetText);
}

void CToolDialog::Add(ZtKind kind, int number, Rect place, const ZtLook& look, std::string_view text)
{
    const std::string words(text);
    const ZtRow row = {kind, number, place, &look, words.c_str()};
    AddAll({&row, 1});
}

void CToolDialog::AddLabel(Rect place, const ZtLook& look, std::string_view text)
{
    Add(ZtKind::Label, 0, place, look, text);
}

void CToolDialog::AddPanel(Rect place)
{
    AddLabel(place, {.ground = Look::kPage, .border = 1, .borderColour = 0xB4B4B4}, "");
}

void CToolDialog::OnCommand(int number)
{
    if (number == m_buttons.close)
        Post(kCloseMessage);
    else if (number != 0 && number == m_buttons.minimise)
        Post(kMinimiseMessage);
}

void CToolDialog::TellLeftForced() const
{
    if (const std::string what = LeftForced(); !what.empty() && !g_LinkDown) // else it is told with the loss
        TellText("TXT_CTR_STAYS_FORCED", what);
}

void TellCutShort(const std::string& units)
{
    if (!g_LinkDown) // else the hub tells it
        MessageBoxF("%s%s%s", GetText("TXT_CTR_CUT_SHORT").c_str(), units.empty() ? "" : "\n", units.c_str());
}

void CCommandDialog::OnShow(bool shown)
{
    constexpr int kFollowTimer = 1, kPeriod = 500;
    constexpr ZtLook kNoteLook{
        .font = {Face::Sans, 9, 700}, .text = Look::kWarning, .align = kAlignRight | kAlignMiddle};
    CToolDialog::OnShow(shown);
    if (shown) {
        if (!m_sheet.Any(kSendingNote))
            Add(ZtKind::Label, kSendingNote, Rect::At(Inside().right - 270, 0, 210, 29), kNoteLook);
        SetTimer(kFollowTimer, kPeriod);
        OnTimer(kFollowTimer);
        return;
    }
    KillTimer(kFollowTimer);
    if (IsSending())
        TellCutShort(NameUnsent());
    DropCommands();
    m_sending = false;
    m_sheet.Label(kSendingNote).SetText("");
    TellLeftForced();
}

std::optional<std::string> CCommandDialog::Sending() const
{
    return IsShown() && IsSending() ? std::optional(NameUnsent()) : std::nullopt;
}

void CCommandDialog::OnCommand(int number)
{
    if (!m_sending) // what is chosen from now on has not been sent
        m_sheet.Label(kSendingNote).SetText("");
    ShowSending();
    CToolDialog::OnCommand(number);
}

void CCommandDialog::OnTimer(int)
{
    FollowUnits();
    ShowSending();
}

void CCommandDialog::ShowSending()
{
    CZtStatic& note = m_sheet.Label(kSendingNote);
    if (Change(m_sending, IsSending())) {
        note.SetTextColor(m_sending ? Look::kWarning : kWhite);
        note.SetText(m_sending ? GetText("TXT_CTR_SENDING") : SendsAll() ? GetText("TXT_COMMAND_SENT") : "");
    }
    if (g_LinkDown) // the next machine may be another one
        note.SetText("");
}
