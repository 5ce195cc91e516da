#include "app/RXInfoDlg.h"

#include "common/TextTable.h"
#include "common/Version.h"
#include "platform/core/Text.h"
#include "res/Looks.h"

namespace
{
constexpr ZtLook kVersionLook{.font = {Face::Sans, 10, 600}, .text = 0xCD2E6F, .align = kAlignMiddle};

constexpr int kClose = 1001, kVersionLabel = 1;
constexpr ZtRow kRows[] = {
    {ZtKind::Button, kClose, Rect::At(322, 5, 0, 0), &kCloseLook},
    {ZtKind::Label, kVersionLabel, Rect::At(88, 138, 250, 20), &kVersionLook},
};
} // namespace

void CRXInfoDlg::OnCreate()
{
    SetTitle(GetText("TXT_PIC_INFO"));
    SetBkImage(IDB_VARO_INFO_BG);
    m_sheet.Create(*this, kRows, GetText);
    m_sheet.Label(kVersionLabel).SetText(Format("VARO%s (%s)", kVersion, kVersionDate));
}

void CRXInfoDlg::OnCommand(int number)
{
    if (number == kClose)
        Post(kCloseMessage);
}
