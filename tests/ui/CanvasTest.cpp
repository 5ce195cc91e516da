#include "platform/ui/Probe.h"
#include "tests/support/TempFolder.h"
#include "tests/support/WindowTest.h"

class Painting : public WindowTest
{
protected:
    // The pixels of a picture as text: "#" where it is painted. On a dense one every logical pixel must be even.
    static std::string Show(const std::function<void(Canvas&)>& paint, Size size, double scale)
    {
        Picture picture(size, scale);
        {
            Canvas canvas(picture);
            paint(canvas);
        }
        const Picture& read = picture;
        const int s = int(scale);
        std::string text;
        for (int y = 0; y < size.height; ++y) {
            for (int x = 0; x < size.width; ++x) {
                int set = 0;
                for (int i = 0; i < s * s; ++i)
                    set += read.Pixels()[(y * s + i / s) * read.Stride() + x * s + i % s] != 0;
                text += set == 0 ? '.' : set == s * s ? '#' : '?';
            }
            text += '\n';
        }
        return text;
    }
};

TEST_F(Painting, ExactPixelsAtEveryDensity)
{
    constexpr Colour c = 0x123456;
    const struct {
        const char* name;
        Size size;
        std::function<void(Canvas&)> paint;
        const char* expected;
    } cases[] = {
        {"fill",
         {4, 3},
         [](Canvas& k) {
             k.Fill({1, 1, 3, 2}, c);
         },
         "....\n.##.\n....\n"},
        {"around",
         {4, 3},
         [](Canvas& k) {
             k.FillAround({0, 0, 4, 3}, {1, 1, 3, 2}, c);
         },
         "####\n#..#\n####\n"},
        {"frame inside",
         {4, 4},
         [](Canvas& k) {
             k.Frame({0, 0, 4, 4}, 1, c);
         },
         "####\n#..#\n#..#\n####\n"},
        {"frame outside",
         {4, 4},
         [](Canvas& k) {
             k.Frame({1, 1, 3, 3}, -1, c);
         },
         "####\n#..#\n#..#\n####\n"},
        {"no frame",
         {2, 1},
         [](Canvas& k) {
             k.Frame({0, 0, 2, 1}, 0, c);
         },
         "..\n"},
        {"without the end",
         {4, 1},
         [](Canvas& k) {
             k.Line({0, 0}, {3, 0}, c);
         },
         "###.\n"},
        {"to the left",
         {4, 1},
         [](Canvas& k) {
             k.Line({3, 0}, {0, 0}, c);
         },
         ".###\n"},
        {"up",
         {1, 4},
         [](Canvas& k) {
             k.Line({0, 3}, {0, 1}, c);
         },
         ".\n.\n#\n#\n"},
        {"dashes",
         {7, 1},
         [](Canvas& k) {
             k.Line({0, 0}, {7, 0}, c, true);
         },
         "##.##.#\n"},
        {"dashes down",
         {1, 5},
         [](Canvas& k) {
             k.Line({0, 0}, {0, 5}, c, true);
         },
         "#\n#\n.\n#\n#\n"},
        {"round",
         {5, 5},
         [](Canvas& k) {
             k.RoundFrame({0, 0, 5, 5}, c);
         },
         ".###.\n#...#\n#...#\n#...#\n.###.\n"},
        {"clip",
         {4, 3},
         [](Canvas& k) {
             k.Clip({1, 0, 4, 2});
             k.Clip({0, 0, 3, 3});
             k.Fill({0, 0, 4, 3}, c);
             k.Unclip();
             k.Unclip();
             k.Fill({0, 2, 1, 3}, c);
         },
         ".##.\n.##.\n#...\n"},
        {"nothing",
         {1, 1},
         [](Canvas& k) {
             k.Fill({0, 0, 1, 1}, kNoColour);
         },
         ".\n"},
    };
    for (const auto& test : cases) {
        for (const double scale : {1.0, 2.0})
            EXPECT_EQ(Show(test.paint, test.size, scale), test.expected) << test.name << " at " << scale;
    }
    // A slanted line has one pixel in each column.
    EXPECT_EQ(Show([](Canvas& k) { k.Line({0, 0}, {6, 3}, c); }, {6, 3}, 1), "##....\n..##..\n....##\n");
}

TEST_F(Painting, PicturesAreCopiedExactly)
{
    for (const double scale : {1.0, 2.0}) {
        Picture strip({6, 4}, scale);
        {
            Canvas canvas(strip);
            for (int i = 0; i < 6; ++i)
                canvas.Fill(Rect::At(i, 0, 1, 4), Colour(0x200000 * (i + 1)));
        }
        const Picture before = strip;
        EXPECT_TRUE(before == strip);
        Picture target({20, 4}, scale);
        {
            Canvas canvas(target);
            canvas.Draw(strip, {2, 2, 4, 4}, {1, 0});
            canvas.Tile(strip, {0, 0, 2, 1}, {5, 0, 10, 2});
            canvas.Stretch(strip, {0, 0, 2, 1}, {12, 0, 16, 4});
        }
        std::string colours;
        for (int x = 0; x < 18; ++x)
            colours += target.At({x, 1}) == kNoColour ? '.' : char('0' + target.At({x, 1}) / 0x200000);
        EXPECT_EQ(colours, ".34..12121..1122..") << scale;

        // Writing into one copy leaves the other alone.
        strip.Pixels()[0] = 0xFFFFFFFF;
        EXPECT_EQ(strip.At({0, 0}), scale == 1 ? kWhite : 0x200000u);
        EXPECT_EQ(before.At({0, 0}), 0x200000u);
    }
    const Picture none;
    EXPECT_FALSE(none || Picture({0, 5}));
    EXPECT_EQ(none.At({0, 0}), kNoColour);
}

TEST_F(Painting, PicturesOfTheProgramArePaintedOnce)
{
    static int painted = 0;
    SetPictureSource([](int number) {
        ++painted;
        return number == 5 ? Picture({3, 3}) : Picture();
    });
    painted = 0;
    EXPECT_TRUE(GetPicture(5) && GetPicture(5) == GetPicture(5));
    EXPECT_FALSE(GetPicture(6) || GetPicture(6));
    EXPECT_EQ(painted, 2);
    ForgetPictures();
    GetPicture(5);
    EXPECT_EQ(painted, 3);
}

TEST_F(Painting, PicturesInFiles)
{
    const TempFolder folder;
    Picture picture({3, 2}, 1);
    Canvas(picture).Fill({0, 0, 3, 2}, 0x102030);
    for (const char* const name : {"a.png", "a.bmp"}) {
        EXPECT_TRUE(picture.Save(folder / name));
        const Picture read = Picture::Load(folder / name);
        EXPECT_EQ(read.Extent(), (Size{3, 2}));
        EXPECT_EQ(read.At({2, 1}), 0x102030u) << name;
    }
    const TempFolder other;
    std::filesystem::create_symlink(other / "none", folder / "link.png");
    EXPECT_TRUE(picture.Save(folder / "link.png"));
    EXPECT_FALSE(FileExists(other / "none"));
    EXPECT_FALSE(picture.Save(folder / "missing/a.png"));
    EXPECT_FALSE(Picture::Load(folder / "missing.png"));
}

TEST_F(Painting, TextStandsWhereItBelongs)
{
    // Where the ink of a text lies.
    auto ink = [](Rect r, const char* text, unsigned align, bool clip = true) {
        Picture picture({100, 60}, 1);
        Canvas(picture).Text(r, text, {}, kBlack, align, clip);
        Rect box = {100, 60, 0, 0};
        for (int y = 0; y < 60; ++y) {
            for (int x = 0; x < 100; ++x) {
                if (picture.At({x, y}) != kNoColour)
                    box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x + 1),
                           std::max(box.bottom, y + 1)};
            }
        }
        return box;
    };
    const Rect r = {10, 10, 90, 50};
    const Size size = MeasureText("Hg", {});
    const Rect corner = ink(r, "Hg", 0);
    EXPECT_EQ(ink(r, "Hg", kAlignRight | kAlignBottom), corner.Moved(80 - size.width, 40 - size.height));
    EXPECT_EQ(ink(r, "Hg", kAlignCentre | kAlignMiddle | kAlignOneLine),
              corner.Moved((80 - size.width) / 2, (40 - size.height) / 2));
    EXPECT_EQ(MeasureText("H\nHgg", {}).height, 2 * size.height);
    EXPECT_EQ(ink(r, "\nHg", kAlignLines), corner.Moved(0, size.height));
    EXPECT_GT(MeasureText("a&b", {}).width, MeasureText("ab", {}).width);

    // Too high: one line keeps its middle, several begin at the top. Clipped unless asked otherwise.
    const Rect low = {10, 20, 90, 26};
    EXPECT_EQ(ink(low, "Hg", kAlignMiddle).Shared(low), ink(low, "Hg", kAlignMiddle));
    EXPECT_GT(ink(low, "Hg", kAlignMiddle, false).Height(), 6);
    EXPECT_EQ(ink(low, "Hg\nHg", kAlignMiddle | kAlignLines, false).top, corner.top + 10);
    EXPECT_EQ(ink({10, 10, 14, 50}, "HHHHHH", 0).right, 14);
}

TEST_F(Painting, Gallery)
{
    // For people to look at.
    for (const double scale : {1.0, 2.0}) {
        Picture picture({620, 250}, scale);
        Canvas canvas(picture);
        canvas.Fill({0, 0, 620, 250}, kWhite);
        int y = 5;
        for (const Face face : {Face::Sans, Face::Latin}) {
            for (const int points : {7, 8, 9, 10, 11}) {
                canvas.Text({5, y, 400, y + 16}, "123456 -12.5 kgf/cm² 80.3℃ Outdoor unit 실외기 운전 &",
                            {face, points}, kBlack, kAlignMiddle);
                canvas.Text({410, y, 620, y + 16}, "Bold 60.0 Hz 압축기", {face, points, 700}, kBlack, kAlignMiddle);
                y += 16;
            }
        }
        canvas.RoundRect(560, 10, 40, 20, 4, 0xF0F0F0, 0xC0C0C0);
        canvas.StrokeRoundRect(560.5, 10.5, 39, 19, 4, 1, 0x808080);
        canvas.Ellipse(560, 40, 20, 20, 0x40A0F0);
        canvas.Arc(590, 40, 20, 20, 0, 270, 3, 0xF04040);
        canvas.Shape(std::vector<PointF>{{560, 90}, {570, 70}, {580, 90}}, 0x20A040);
        canvas.Stroke(std::vector<PointF>{{590, 90}, {600, 70}, {610, 90}}, 2, kBlack, true);
        canvas.Line({560, 120}, {615, 100}, 0xC02020);
        Probe::KeepPicture(picture, scale == 1 ? "canvas" : "canvas-dense");
    }
}
