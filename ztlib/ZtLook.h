#pragma once

#include "platform/ui/Canvas.h"

#include <type_traits>

struct Insets {
    int left = 0, top = 0, right = 0, bottom = 0;
    Rect In(Rect r) const { return {r.left + left, r.top + top, r.right - right, r.bottom - bottom}; }
    friend bool operator==(const Insets&, const Insets&) = default;
};

constexpr Colour kDisabledText = 0x909090;

// How a control looks. Windows keep a few constant records and hand each to many controls:
//     constexpr ZtLook kValueCell{.font = {Face::Sans, 8}, .text = 0x474747, .ground = kWhite};
struct ZtLook {
    int picture = 0;            // its faces lie side by side; the control takes the size of one
    int faces = 1;              // normal, pressed, hover, disabled; other orders stand at the control
    bool disabledThird = false; // disabled and hover have changed places: of three faces the last is the disabled one
    Font font;
    Colour text = kBlack;
    Colour textPressed = kNoColour; // also checked, open, active tab; kNoColour, here and in the next: as `text`
    Colour textHover = kNoColour;
    Colour textDisabled = kNoColour; // kNoColour: grey
    Colour ground = kNoColour;       // kNoColour: what lies below shows through
    Insets insets;                   // around the caption
    unsigned align = kAlignCentre | kAlignMiddle;
    int border = 0;
    Colour borderColour = kBlack;
    bool tabStop = true; // of a button
    friend bool operator==(const ZtLook&, const ZtLook&) = default;
};

// False when the member has this value already: then there is nothing to repaint.
template <class T>
bool Change(T& member, const std::type_identity_t<T>& value)
{
    if (member == value)
        return false;
    member = value;
    return true;
}
