#include "res/Grids.h"
#include "res/Paint.h"

#include <algorithm>

using namespace Look;

namespace
{
constexpr GridHeights Same(int rows, int height)
{
    GridHeights heights = {};
    std::fill_n(heights.begin(), rows, height);
    return heights;
}

constexpr GridHeights kRows3 = Same(10, 21), kRows4 = {21, 21, 20, 21, 21, 20, 20}, kRows5 = Same(21, 21),
                      kRows8 = Same(4, 21);
constexpr GridHeights kItems3 = {20, 20, 20, 20, 20, 20, 20, 19, 20, 19}, kItems8 = {20, 19, 20, 19};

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
    {IDB_SELITEM_SEC1_BK, 8, {143, 41, 41, 41, 41}, "LVVVV", 8, Same(12, 20), 4, 3, kPage},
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

const GridPlan& GetGridPlan(int picture)
{
    return *std::ranges::find(kGrids, picture, &GridPlan::picture);
}

// Without the frame. The tables of the middle column would touch those on their right.
static Rect InsideOf(const GridPlan& plan)
{
    const PictureRow& picture = *FindPicture(plan.picture);
    const int end = plan.Corner(plan.Rows(), 0).y - plan.lineBeforeRow;
    return {1, 1, picture.width - (picture.width == 264 ? 6 : 1), std::min(end, picture.height - 1)};
}

Rect GridPlan::Field(int row, int column) const
{
    const Rect inside = InsideOf(*this);
    const Point from = Corner(row, column), to = Corner(row + 1, column + 1);
    return {column ? from.x - lineBeforeColumn + 1 : inside.left, std::max(from.y - lineBeforeRow + 1, inside.top),
            column + 1 < Columns() ? to.x - lineBeforeColumn : inside.right,
            std::min(to.y - lineBeforeRow, inside.bottom)};
}

Rect GridPlan::Heading(int column) const
{
    const Rect below = Field(0, column);
    return {below.left, 1, below.right, below.top - 1};
}

void Grid(Canvas& canvas, const PictureFace& face)
{
    const GridPlan& plan = GetGridPlan(face.row.number);
    const Rect inside = InsideOf(plan).Moved(face.place.left, face.place.top);
    canvas.Fill(face.place, plan.around);
    canvas.Fill(inside, kLine);
    for (int c = 0; c < plan.Columns(); ++c) {
        for (int row = 0; row < plan.Rows(); ++row)
            canvas.Fill(plan.Field(row, c), plan.IsLabel(c) ? kLabel : kValue);
        canvas.Fill(plan.Heading(c), kLabel);
    }
    const int head = plan.Field(0, 0).top - 1;
    if (head < 11) // a strip, too low for words
        canvas.Fill({inside.left, inside.top, inside.right, head}, kLabel);
    canvas.Fill({inside.left, head, inside.right, head + 1}, kEdge);
    canvas.Frame(inside.Shrunk(-1), 1, kEdge);
}

void IndexStrip(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, kValue);
    canvas.Frame(face.place, 1, kLine);
}
