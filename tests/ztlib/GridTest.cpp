#include "platform/ui/Probe.h"
#include "tests/support/WindowTest.h"
#include "tests/ztlib/Panel.h"
#include "ztlib/ZtGrid.h"

namespace
{
class ZtGrid : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        SetPictureSource(PlainPicture);
    }
};

TEST_F(ZtGrid, ScrollsBothWaysUntilTheLastCellIsWhole)
{
    Panel panel;
    CZtGrid grid;
    // 250 x 110 beside the bars: two and a half columns, five and a half rows.
    ASSERT_TRUE(grid.Create(1, &panel, Rect::At(0, 0, 266, 126), 30, 20, std::vector(10, 100),
                            {.scrollSkin = kScrollPicture, .fixedRows = 1}));
    grid.SetColours(0, 9, kBlack, 0x0000FF);
    grid.SetColours(29, 9, kBlack, 0xFF0000);
    grid.SetText(30, 0, "outside");
    grid.SetText(1, -1, "outside");
    EXPECT_EQ(grid.Cell(0, 9).text, "");

    Probe::Wheel(grid, {50, 50}, 1);
    EXPECT_EQ(grid.TopRow(), 4);
    Probe::Click(*grid.Child(CZtGrid::kLevelBar), {245, 8}); // its right arrow
    EXPECT_EQ(grid.LeftColumn(), 1);
    Probe::Drag(*grid.Child(CZtGrid::kLevelBar), {55, 8}, {249, 8});
    Probe::Click(grid, {50, 50});
    Probe::PressKey(grid, Key::End);
    EXPECT_EQ(grid.CellPlace(29, 9), Rect::At(100, 80, 100, 20));
    EXPECT_TRUE(grid.CellPlace(25, 9).Empty());
    EXPECT_EQ(grid.Snapshot().At({150, 90}), 0xFF0000u);
    EXPECT_EQ(grid.Snapshot().At({150, 10}), 0x0000FFu) << "the fixed row";

    Probe::Click(*grid.Child(CZtGrid::kUprightBar), {8, 3});
    EXPECT_EQ(grid.TopRow(), 25);
    Probe::PressKey(grid, Key::Home);
    EXPECT_EQ(grid.CellPlace(1, 0), Rect::At(0, 20, 100, 20));
}

TEST_F(ZtGrid, HasOnlyTheBarsThatItNeeds)
{
    Panel panel;
    const struct {
        int rows, width;
        bool upright, level;
    } cases[] = {{5, 200, false, false},
                 {6, 184, true, false},
                 {6, 185, true, true},
                 {5, 201, true, true},
                 {4, 201, false, true}};
    for (const auto& c : cases) {
        CZtGrid grid;
        grid.Create(1, &panel, Rect::At(0, 0, 200, 100), c.rows, 20, {c.width}, {.scrollSkin = kScrollPicture});
        EXPECT_EQ(grid.Child(CZtGrid::kUprightBar) != nullptr, c.upright) << c.rows << " " << c.width;
        EXPECT_EQ(grid.Child(CZtGrid::kLevelBar) != nullptr, c.level) << c.rows << " " << c.width;
    }
}
} // namespace
