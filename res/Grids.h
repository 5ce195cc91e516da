#pragma once

#include "platform/ui/Geometry.h"

#include <algorithm>
#include <array>
#include <string_view>

constexpr int kMostGridRows = 21;
using GridHeights = std::array<int, kMostGridRows>; // ends at the first 0

// Where the cells of a table stand on its ground picture. The lines run through the gaps between them.
struct GridPlan {
    int picture;
    int left;
    std::array<int, 10> widths; // from cell to cell
    std::string_view columns;   // L label, V value
    int top;
    GridHeights heights; // from row to row
    int lineBeforeColumn, lineBeforeRow;
    Colour around; // under the last row

    constexpr int Columns() const { return int(columns.size()); }
    constexpr int Rows() const { return int(std::ranges::find(heights, 0) - heights.begin()); }
    constexpr bool IsLabel(int column) const { return columns[std::size_t(column)] == 'L'; }
    constexpr Point Corner(int row, int column) const
    {
        Point p{left, top};
        for (int c = 0; c < column; ++c)
            p.x += widths[std::size_t(c)];
        for (int r = 0; r < row; ++r)
            p.y += heights[std::size_t(r)];
        return p;
    }
    Rect Field(int row, int column) const; // all between the lines around a cell
    Rect Heading(int column) const;        // the same above the first row
};

// By the number of its ground picture, which must be one of a grid.
const GridPlan& GetGridPlan(int picture);

// The fields of the status panel, by the code of their item less 1. Their frames are painted on its ground.
inline constexpr std::array kStatusFields = {
    Rect::At(68, 43, 62, 16),  Rect::At(68, 70, 62, 20),  Rect::At(68, 103, 62, 16), Rect::At(50, 163, 80, 20),
    Rect::At(50, 192, 80, 20), Rect::At(68, 225, 62, 20), Rect::At(50, 258, 80, 20), Rect::At(68, 292, 62, 20),
    Rect::At(68, 325, 62, 20), Rect::At(68, 394, 62, 16), Rect::At(68, 421, 62, 16), Rect::At(68, 448, 62, 16),
    Rect::At(68, 475, 62, 16),
};
