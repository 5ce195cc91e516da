#include "tools/service/FDDControl.h"

#include "common/TextTable.h"
#include "tools/ToolLooks.h"

namespace
{
using W = CFDDControl;

constexpr ZtLook kCheckLook = DropListLook(IDB_DIALOG_FDD_COMBO);
constexpr ZtLook kCaption{.font = {Face::Sans, 8, 600}, .text = 0xC8C8C8, .align = kAlignMiddle};
constexpr ZtLook kDisplay{.picture = IDB_DIALOG_FDD_DP_STATE, .font = {Face::Sans, 8, 600}, .text = kWhite};

constexpr int kModeGroup = 1;
// clang-format off
constexpr ZtRow kControls[] = {
    {ZtKind::Check,  W::kCooling, Rect::At(21, 317, 0, 0),     &ToolLook::kRadio,  "Cooling mode", kModeGroup},
    {ZtKind::Check,  W::kHeating, Rect::At(126, 317, 0, 0),    &ToolLook::kRadio,  "Heating mode", kModeGroup},
    {ZtKind::Label,  0,           Rect::At(243, 279, 110, 18), &kCaption,          "FDD State Display"},
    {ZtKind::Label,  0,           Rect::At(243, 303, 0, 0),    &kDisplay,          "State Display"},
    {ZtKind::Label,  0,           Rect::At(353, 279, 90, 18),  &kCaption,          "Result Display"},
    {ZtKind::Label,  0,           Rect::At(353, 303, 0, 0),    &kDisplay,          "Result Display"},
    {ZtKind::Button, W::kControl, Rect::At(450, 279, 0, 0),    &ToolLook::kButton, "TXT_BTN_CONTROL"},
    {ZtKind::Button, W::kStart,   Rect::At(520, 279, 0, 0),    &ToolLook::kButton, "TXT_BTN_START"},
    {ZtKind::Button, W::kSetting, Rect::At(450, 311, 0, 0),    &ToolLook::kButton, "TXT_BTN_SETTING"},
    {ZtKind::Button, W::kCancel,  Rect::At(520, 311, 0, 0),    &ToolLook::kButton, "TXT_BTN_CANCEL"},
};
// clang-format on
} // namespace

void CFDDControl::OnCreate()
{
    SetGround(IDB_DIALOG_FDD_BG, GetText("TXT_PIC_FDD"), {0, kClose});
    m_check.Create(kCheck, this, 14, 279, 2, -1, true, kCheckLook, kChoicesLook);
    m_check.SetListString(0, "EEV Check");
    m_check.SetListString(1, "REF Check");
    m_check.SetTopIndex(0);
    AddPanel({14, 311, 234, 339});
    AddAll(kControls);
    m_sheet.Check(kCooling).SetCheck(true);
}
