#pragma once

#include "platform/ui/Probe.h"
#include "ztlib/ZtGrid.h"
#include "ztlib/ZtStatic.h"

#include <gtest/gtest.h>

// The controls of these numbers, one after the other.
inline void Click(Window& window, std::initializer_list<int> numbers)
{
    for (const int number : numbers) {
        ASSERT_TRUE(window.Child(number)) << number;
        Probe::Click(*window.Child(number));
    }
}

// Keeps its picture. Every control lies inside the window and shows all of its text.
inline void Portray(Window& window, const std::string& name)
{
    Probe::KeepPicture(window, "tool-" + name);
    for (Window* const child : window.Children()) {
        EXPECT_EQ(child->Place().Shared(window.Inside()), child->Place()) << name << ": " << child->Number();
        if (const auto* const label = dynamic_cast<CZtStatic*>(child); label && label->IsShown())
            EXPECT_TRUE(label->Fits()) << name << ": " << label->GetText();
        if (const auto* const grid = dynamic_cast<CZtGrid*>(child))
            for (int row = 0; row < grid->Rows(); ++row)
                for (int column = 0; column < grid->Columns(); ++column)
                    EXPECT_TRUE(grid->Fits(row, column)) << name << ": " << grid->Cell(row, column).text;
    }
}
