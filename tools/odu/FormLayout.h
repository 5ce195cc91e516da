#pragma once

#include "platform/ui/Canvas.h"
#include "tools/odu/FormState.h"

// Where everything of a form stands: rows downwards, units across, each panel in a frame, the frames in two halves.
struct FormLayout {
    static constexpr Font kFont{Face::Sans, 9, 400}, kBold{Face::Sans, 9, 700};
    static constexpr int kBox = 15, kBoxGap = 6;

    struct Place {
        Rect control, ground; // the ground is coloured while the control forces
        Rect button;          // spin, or "SET"
        bool captioned = false;
    };
    struct Label {
        Rect place;
        std::string text;
        enum Style { kPlain, kHead, kColumn, kNote } style = kPlain;
        int control = FormControl::kNone; // pale when the model lacks this one
    };

    FormLayout(const FormState& state, int top);

    Size size;
    std::vector<Place> places; // by control; empty for a hidden one
    std::vector<Label> labels;
    std::vector<Rect> frames, heads, rules;
    Point defrostButton;
    Rect foot; // for EXE and Help

private:
    class Builder;
};
