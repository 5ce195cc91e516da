#include "app/AbbreviationDlg.h"

#include "common/TextTable.h"
#include "res/Looks.h"

namespace
{
constexpr Size kSize = {710, 450};

constexpr ZtLook kTextLook{.font = {Face::Sans, 10, 600}, .text = 0xC8C8C8, .align = kAlignLines};

constexpr int kMinimise = 1500, kClose = 1501;
constexpr ZtRow kRows[] = {
    {ZtKind::Button, kMinimise, Rect::At(661, 5, 0, 0), &kMinimiseLook},
    {ZtKind::Button, kClose, Rect::At(681, 5, 0, 0), &kCloseLook},
    {ZtKind::Label, 1, Rect::At(12, 36, 336, 410), &kTextLook, "TXT_ABB_1"},
    {ZtKind::Label, 2, Rect::At(366, 36, 336, 410), &kTextLook, "TXT_ABB_2"},
};
} // namespace

void CAbbreviationDlg::Toggle(Window* owner)
{
    // Without an owner it has an entry in the task bar, where it stays when it is minimised.
    if (CreatePopup(nullptr, kSize.width, kSize.height, false))
        CentreOn(owner);
    if (IsShown() && !IsVisible())
        ToFront();
    else
        Show(!IsShown());
}

void CAbbreviationDlg::OnCreate()
{
    SetTitle(GetText("TXT_PIC_ABBREVIATIONS"));
    SetBkColor(Look::kDark);
    SetBkImage(IDB_HEADER_FULL);
    m_sheet.Create(*this, kRows, GetText);
}

void CAbbreviationDlg::OnCommand(int number)
{
    if (number == kMinimise || number == kClose)
        Post(number == kClose ? kCloseMessage : kMinimiseMessage);
}
