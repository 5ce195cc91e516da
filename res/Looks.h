#pragma once

#include "res/Colours.h"
#include "res/Ids.h"
#include "ztlib/ZtTinyList.h"

// The looks of controls that several windows have.

// Stops for Tab they would be the first ones, and Space would take away a window that has just opened.
inline constexpr ZtLook kCloseLook{.picture = IDB_TITBTN_EXIT, .faces = 3, .tabStop = false};
inline constexpr ZtLook kMinimiseLook{.picture = IDB_TITBTN_ICONIC, .faces = 3, .tabStop = false};

// A dark button with white words.
constexpr ZtLook ButtonLook(int picture, int faces = 2)
{
    return {.picture = picture, .faces = faces, .font = {Face::Sans, 10, 500}, .text = kWhite};
}

inline constexpr ZtLook kFieldLook{.font = {Face::Sans, 11, 700},
                                   .text = Look::kText,
                                   .textDisabled = 0xA0A0A0,
                                   .ground = Look::kValue,
                                   .insets = {7, 2, 5, 2},
                                   .align = kAlignLeft,
                                   .border = 1,
                                   .borderColour = Look::kLine};

// On a page: what the program does not show of this model.
inline constexpr ZtLook kNoticeLook{.font = {Face::Sans, 9, 600},
                                    .text = 0x503C00,
                                    .ground = 0xFFF4CE,
                                    .align = kAlignLines | kAlignCentre | kAlignMiddle};

// A drop list, and the list that it opens.
constexpr ZtLook DropListLook(int picture)
{
    return {.picture = picture,
            .faces = 3,
            .font = {Face::Sans, 11, 600},
            .text = Look::kText,
            .textPressed = 0xB5B5B5, // on the dark face of an open one
            .textHover = Look::kAccent,
            .insets = {3, 0, 15, 0}};
}
inline constexpr ZtListLook kChoicesLook{.font = {Face::Sans, 10, 400},
                                         .text = Look::kText,
                                         .inactive = Look::kDisabled,
                                         .cursorText = Look::kAccent,
                                         .cursor = kWhite,
                                         .ground = kWhite,
                                         .borderColour = 0x787878,
                                         .lineHeight = 22,
                                         .margins = {2, 2, 2, 2},
                                         .padding = {10, 2, 10, 2}};

constexpr ZtLook TabLook(int picture, Insets insets = {9, 0, 8, 0})
{
    return {.picture = picture,
            .faces = 2,
            .font = {Face::Sans, 10, 600},
            .text = 0x606060,
            .textPressed = Look::kAccent,
            .insets = insets};
}
