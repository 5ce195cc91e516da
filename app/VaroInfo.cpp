#include "app/VaroInfo.h"

#include "app/DialogLooks.h"
#include "common/TextTable.h"

namespace
{
constexpr ZtLook kVersionLook{.font = {Face::Sans, 10, 600}, .text = 0xCD2E6F, .align = kAlignMiddle};

constexpr int kClose = 1001;
constexpr ZtRow kRows[] = {
    {ZtKind::Button, kClose, Rect::At(322, 5, 0, 0), &kCloseLook},
    {ZtKind::Label, 1, Rect::At(88, 138, 250, 20), &kVersionLook, "VARO8.3.6 (20.09.08)"},
};
} // namespace

void CVaroInfo::OnCreate()
{
    SetTitle(GetText("TXT_PIC_INFO"));
    SetBkImage(IDB_VARO_INFO_BG);
    m_sheet.Create(*this, kRows, GetText);
}

void CVaroInfo::OnCommand(int number)
{
    if (number == kClose)
        Post(kCloseMessage);
}
