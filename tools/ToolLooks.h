#pragma once

#include "res/Looks.h"
#include "ztlib/ZtGrid.h"

// The looks that the tool windows share.

namespace ToolLook
{
inline constexpr ZtLook kBand{.font = {Face::Sans, 9, 700}, .text = kWhite}; // on a dark strip of the ground
inline constexpr ZtLook kOwnBand{.font = {Face::Sans, 9, 700}, .text = kWhite, .ground = Look::kButton};
inline constexpr ZtLook kCaption{.font = {Face::Sans, 9, 400}, .text = Look::kText};
inline constexpr ZtLook kLeftCaption{.font = {Face::Sans, 9, 400}, .text = Look::kText, .align = kAlignMiddle};
inline constexpr ZtLook kSmallCaption{.font = {Face::Sans, 8, 400}, .text = Look::kText};
inline constexpr ZtLook kValue{.font = {Face::Sans, 9, 700}, .text = 0x2E2E2E};
inline constexpr ZtLook kCheck{
    .picture = IDB_COMCHK_CHECK, .faces = 2, .font = {Face::Sans, 9, 600}, .text = 0x2E2E2E, .insets = {5, 0, 0, 0}};
inline constexpr ZtLook kRadio{.picture = IDB_COMCHK_RADIO_BLACK,
                               .faces = 3,
                               .disabledThird = true,
                               .font = {Face::Sans, 9, 400},
                               .text = Look::kText,
                               .insets = {4, 0, 0, 0}};
inline constexpr ZtLook kField{.font = {Face::Sans, 9, 400},
                               .text = 0x2E2E2E,
                               .textDisabled = 0xA0A0A0,
                               .ground = Look::kValue,
                               .insets = {2, 2, 2, 2},
                               .align = kAlignCentre,
                               .border = 1,
                               .borderColour = Look::kEdge};
inline constexpr ZtLook kLightButton{
    .picture = IDB_DIALOG_IDUCONTROL_ALL_SELECT, .faces = 2, .font = {Face::Sans, 9, 600}, .text = 0x515151};
inline constexpr ZtLook kButton = ButtonLook(IDB_DIALOG_FDD_BT);
inline constexpr ZtLook kWideButton = ButtonLook(IDB_DIALOG_FDD_BT2);
inline constexpr ZtLook kPipeBox{.picture = IDB_COMCHK_CHECKBOX, .faces = 3, .disabledThird = true};
inline constexpr ZtLook kSwitch{.picture = IDB_DIALOG_SAVE_OPTION_TG, .faces = 3, .disabledThird = true};
inline constexpr ZtLook kStart{.picture = IDB_DIALOG_IDUCONTROL_DRIVE_ON, .faces = 2};
inline constexpr ZtLook kUp{.picture = IDB_DIALOG_HRUSEARCH_LBT_UP, .faces = 2};
inline constexpr ZtLook kDown{.picture = IDB_DIALOG_HRUSEARCH_LBT_DOWN, .faces = 2};
inline constexpr ZtGridLook kGrid{
    .font = {Face::Sans, 9, 400}, .lines = Look::kLine, .scrollSkin = IDB_COMSCR_SCROLLBAR};

// A button that is its picture; of three faces the last is the disabled one.
constexpr ZtLook Icon(int picture, int faces = 2)
{
    return {.picture = picture, .faces = faces, .disabledThird = faces == 3};
}
} // namespace ToolLook
