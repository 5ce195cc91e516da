#pragma once

#include "res/Ids.h"
#include "ztlib/ZtTinyList.h"

// What the dialogs of the program have in common.

inline constexpr Colour kDialogText = 0x474747;
inline constexpr Colour kDialogQuiet = 0x727272;
inline constexpr Colour kDialogAccent = 0xF80092;
inline constexpr Colour kDialogOpen = 0xB5B5B5;  // on the dark face of an open list
inline constexpr Colour kDialogWrong = 0xE00020; // an entry that cannot stand

inline constexpr ZtLook kCloseLook{.picture = IDB_TITBTN_EXIT, .faces = 3};
inline constexpr ZtLook kMinimiseLook{.picture = IDB_TITBTN_ICONIC, .faces = 3};

inline constexpr ZtLook kFieldLook{.font = {Face::Sans, 11, 700},
                                   .text = kDialogText,
                                   .textDisabled = 0xA0A0A0,
                                   .ground = kWhite,
                                   .insets = {7, 2, 5, 2},
                                   .align = kAlignLeft,
                                   .border = 1,
                                   .borderColour = 0xCACACA};

inline constexpr ZtListLook kChoicesLook{.font = {Face::Sans, 10, 400},
                                         .text = kDialogText,
                                         .inactive = 0xB9B9B9,
                                         .cursorText = kDialogAccent,
                                         .cursor = kWhite,
                                         .ground = kWhite,
                                         .borderColour = 0x787878,
                                         .lineHeight = 22,
                                         .margins = {2, 2, 2, 2},
                                         .padding = {10, 2, 10, 2}};
