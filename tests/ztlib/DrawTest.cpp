#include "ztlib/ZtDraw.h"

#include "tests/support/WindowTest.h"

namespace
{
class ZtDraw : public WindowTest
{
};
} // namespace

TEST_F(ZtDraw, SplitsPathsAsRecordingsNameThem)
{
    const struct {
        const char *path, *folder, *name, *extension;
    } cases[] = {
        {"C:\\Data\\a.b.csv", "C:\\Data\\", "a.b", ".csv"},
        {"/data/site 1/run_ODU1.csv", "/data/site 1/", "run_ODU1", ".csv"},
        {"C:run.csv", "C:", "run", ".csv"},
        {"run", "", "run", ""},
        {"/data.old/run", "/data.old/", "run", ""},
        {"", "", "", ""},
    };
    for (const auto& c : cases) {
        const ZtFilePath path = ZtSplitFilePath(c.path);
        EXPECT_EQ(path.folder, c.folder);
        EXPECT_EQ(path.name, c.name);
        EXPECT_EQ(path.extension, c.extension);
    }
    EXPECT_EQ(ZtGetCharCount("1/2,3/4", "/,"), 3);
    EXPECT_EQ(ZtGetCharCount("1/2", ""), 0);
    EXPECT_EQ(ZtGetCharCount("21 °C, 서울", "°울"), 2) << "characters, not bytes";
}

TEST_F(ZtDraw, CopiesAPartStretched)
{
    Picture source({60, 20}, 1);
    {
        Canvas canvas(source);
        ZtFillRect(canvas, {0, 0, 60, 20}, 0x00FF00);
        const Rect hole = {20, 0, 60, 20};
        ZtFillRect(canvas, {0, 0, 60, 20}, 0x0000FF, &hole);
        ZtDrawBorder(canvas, {50, 0, 60, 20}, 10, 0xFF0000);
    }
    const Picture copy = ZtCopyBitmap(source, {45, 15});
    EXPECT_EQ(copy.Extent(), (Size{45, 15}));
    EXPECT_EQ(copy.At({2, 7}), 0x0000FFu);
    EXPECT_EQ(copy.At({25, 7}), 0x00FF00u);
    EXPECT_EQ(copy.At({43, 7}), 0xFF0000u);
    EXPECT_EQ(ZtCopyBitmap(source, {10, 10}, {20, 0}).At({1, 5}), 0x00FF00u);
    EXPECT_FALSE(ZtCopyBitmap(source, {10, 10}, {60, 0}));
    EXPECT_FALSE(ZtCopyBitmap({}, {10, 10}));
}

TEST_F(ZtDraw, MeasuresTextByLines)
{
    const Font font{.points = 9};
    const Size one = ZtCalcText("Suction", 0, font), two = ZtCalcText("Suction\ntemp.", 0, font);
    EXPECT_EQ(two.height, 2 * one.height);
    EXPECT_EQ(ZtCalcText("Suction\ntemp.", kAlignOneLine, font), ZtCalcText("Suction temp.", 0, font));
    EXPECT_EQ(ZtCalcPointFont(9), 12);
    EXPECT_EQ(ZtCalcPointFont(0), 0);
}
