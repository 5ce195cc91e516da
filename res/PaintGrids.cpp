#include "res/Paint.h"

#include <algorithm>
#include <array>

using namespace Look;

namespace
{
constexpr int kMostRows = 21;
using Heights = std::array<int, kMostRows>; // ends at the first 0

constexpr Heights Same(int rows, int height)
{
    Heights heights = {};
    for (int i = 0; i < rows; ++i)
        heights[std::size_t(i)] = height;
    return heights;
}

// Where the cells of a table stand. The lines run through the gaps between them.
struct GridPlan {
    int number;
    int left;
    std::array<int, 10> widths; // ends at the first 0
    const char* columns;        // L label, V value
    int top;
    Heights heights;
    int lineBeforeColumn, lineBeforeRow;
    Colour around; // under the last row
};

constexpr Heights kRows3 = Same(10, 21), kRows4 = {21, 21, 20, 21, 21, 20, 20}, kRows5 = Same(21, 21),
                  kRows8 = Same(4, 21);
constexpr Heights kItems3 = {20, 20, 20, 20, 20, 20, 20, 19, 20, 19}, kItems8 = {20, 19, 20, 19};

constexpr GridPlan kGrids[] = {
    {IDB_MONTBL_SEC1_BK, 3, {86, 87, 87, 90, 86, 90}, "LVLVLV", 3, Same(4, 35), 3, 3, kValue},
    {IDB_MONTBL_SEC2_BK, 2, {51, 52, 51, 52, 51, 53, 51, 53, 51, 60}, "LVVVVVVVVV", 28, Same(8, 22), 2, 1, kValue},
    {IDB_MONTBL_SEC3_BK, 8, {89, 41, 41, 41, 41}, "LVVVV", 29, kRows3, 4, 4, kValue},
    {IDB_MONTBL_SEC3ONE_BK, 8, {89, 36, 89, 36}, "LVLV", 29, kRows3, 4, 4, kValue},
    {IDB_MONTBL_SEC4_BK, 8, {93, 52, 52, 52, 52}, "LVVVV", 27, kRows4, 3, 3, kValue},
    {IDB_MONTBL_SEC4ONE_BK, 8, {93, 56, 98, 54}, "LVLV", 27, kRows4, 3, 3, kValue},
    {IDB_MONTBL_SEC5_BK, 8, {94, 52, 53, 53, 52}, "LVVVV", 23, kRows5, 3, 3, kValue},
    {IDB_MONTBL_SEC5ONE_BK, 8, {88, 62, 88, 60}, "LVLV", 23, kRows5, 3, 3, kValue},
    {IDB_MONTBL_SEC8_BK, 8, {89, 41, 41, 41, 41}, "LVVVV", 29, kRows8, 4, 4, kValue},
    {IDB_MONTBL_SEC8ONE_BK, 8, {89, 36, 89, 36}, "LVLV", 29, kRows8, 4, 4, kValue},
    {IDB_SELITEM_SEC1_BK, 8, {95, 37, 37, 37, 37}, "LVVVV", 8, Same(12, 20), 4, 3, kPage},
    {IDB_SELITEM_SEC3_BK, 8, {95, 37, 37, 37, 37}, "LVVVV", 27, kItems3, 4, 3, kPage},
    {IDB_SELITEM_SEC3ONE_BK, 8, {95, 36, 84, 36}, "LVLV", 27, kItems3, 4, 3, kPage},
    {IDB_SELITEM_SEC4_BK, 8, {94, 52, 52, 52, 52}, "LVVVV", 27, Same(7, 21), 4, 3, kPage},
    {IDB_SELITEM_SEC4ONE_BK, 8, {90, 59, 93, 59}, "LVLV", 27, Same(7, 21), 4, 3, kPage},
    {IDB_SELITEM_SEC5_BK, 8, {94, 52, 53, 53, 52}, "LVVVV", 27, Same(21, 20), 4, 3, kPage},
    {IDB_SELITEM_SEC5ONE_BK, 8, {90, 60, 90, 60}, "LVLV", 27, Same(21, 20), 4, 3, kPage},
    {IDB_SELITEM_SEC8_BK, 8, {95, 37, 37, 37, 37}, "LVVVV", 27, kItems8, 4, 3, kPage},
    {IDB_SELITEM_SEC8ONE_BK, 8, {95, 36, 84, 36}, "LVLV", 27, kItems8, 4, 3, kPage},
    {IDB_ADDITIONALTBL_SEC1_BK, 12, {273, 69, 69, 69, 69}, "LVVVV", 27, Same(3, 29), 3, 3, kPage},
    {IDB_ADDITIONALTBL_SEC2_BK, 8, {89, 54, 54, 54, 54}, "LVVVV", 27, Same(3, 29), 3, 3, kPage},
    {IDB_ADDITIONALTBL_SEC3_BK, 12, {273, 69, 69, 69, 69}, "LVVVV", 27, Same(10, 29), 3, 3, kPage},
    {IDB_ADDITIONALTBL_SEC4_BK, 8, {89, 54, 54, 54, 54}, "LVVVV", 27, Same(10, 29), 3, 3, kPage},
};
} // namespace

void Grid(Canvas& canvas, const PictureFace& face)
{
    const Rect all = face.place;
    for (const GridPlan& plan : kGrids) {
        if (plan.number != face.row.number)
            continue;
        int bottom = plan.top - plan.lineBeforeRow;
        const int head = bottom;
        for (const int height : plan.heights)
            bottom += height;
        bottom = std::min(bottom, all.bottom - 1);
        // The tables of the middle column would touch those on their right.
        const int right = all.Width() == 264 ? all.right - 5 : all.right;
        canvas.Fill(all, plan.around);
        canvas.Fill({all.left, all.top, right, bottom}, kLabel);
        int x = plan.left;
        for (std::size_t c = 0; plan.columns[c]; ++c) {
            const int line = c ? x - plan.lineBeforeColumn : all.left;
            x += plan.widths[c];
            const int next = plan.columns[c + 1] ? x - plan.lineBeforeColumn : right;
            if (plan.columns[c] == 'V')
                canvas.Fill({line, head, next, bottom}, kValue);
            // A strip too low for a heading has no columns.
            if (c)
                canvas.Fill({line, head < 11 ? head : all.top, line + 1, bottom}, kLine);
        }
        int y = head;
        for (const int height : plan.heights) {
            if (y > all.top && height)
                canvas.Fill({all.left, y, right, y + 1}, y == head ? kEdge : kLine);
            y += height;
        }
        canvas.Frame({all.left, all.top, right, bottom + 1}, 1, kEdge);
    }
}

void IndexStrip(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, kValue);
    canvas.Frame(face.place, 1, kLine);
}
