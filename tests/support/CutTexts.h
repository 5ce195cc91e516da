#pragma once

#include "monitor/UxLabel.h"
#include "proto/ItemPosting.h"

#include <gtest/gtest.h>

// The visible cells of the monitoring page whose text does not fit. Each is told as a failure.
inline int CountCutTexts(Window& window)
{
    int count = 0;
    for (Window* child : window.Children()) {
        count += CountCutTexts(*child);
        auto* label = dynamic_cast<CUxLabel*>(child);
        if (!label || !label->IsShown())
            continue;
        const int weight = label->GetState() == kAlert ? 700 : kCellFont.weight;
        const Size text = MeasureText(label->GetText(), {kCellFont.face, kCellFont.points, weight});
        if (text.width > label->Place().Width() - 4 || text.height > label->Place().Height() + 6) {
            ADD_FAILURE() << "\"" << label->GetText() << "\" needs " << text.width << "x" << text.height << " in "
                          << label->Place().Width() << "x" << label->Place().Height();
            ++count;
        }
    }
    return count;
}
