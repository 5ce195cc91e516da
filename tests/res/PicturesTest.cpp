// The table of pictures against the program, and every painter at the scales of usual screens.

#include "res/Pictures.h"
#include "common/TextTable.h"
#include "tests/res/SourceLines.h"
#include "tests/support/WindowTest.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <set>
#include <string>

namespace
{

class Pictures : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        setenv("VARO_HOME", SOURCE_DIR "/res", 1);
        ASSERT_EQ(LoadTextTable("Lang.ini"), 1);
    }
};

TEST_F(Pictures, TableHoldsEveryPictureOfTheCode)
{
    std::set<std::string> names;
    std::set<int> numbers;
    for (const PictureRow& row : AllPictures()) {
        SCOPED_TRACE(row.name);
        EXPECT_TRUE(names.insert(row.name).second);
        EXPECT_TRUE(numbers.insert(row.number).second) << "the number of another picture";
        ASSERT_GT(row.Faces(), 0);
        EXPECT_EQ(row.width % row.Faces(), 0);
        EXPECT_GE(row.width / row.Faces(), 2);
        EXPECT_GE(row.height, 2);
        EXPECT_EQ(FindPicture(row.number), &row);
    }

    // Numbers that the code counts up to.
    EXPECT_EQ(IDB_COLORTBL_FF8040, IDB_COLORTBL_000000 + 27);

    ForEachSourceLine([&](const std::filesystem::path& file, const std::string& line) {
        for (std::size_t at = line.find("IDB_"); at != std::string::npos; at = line.find("IDB_", at + 1)) {
            const auto end = std::find_if_not(line.begin() + std::ptrdiff_t(at), line.end(),
                                              [](unsigned char c) { return std::isalnum(c) || c == '_'; });
            const std::string name(line.begin() + std::ptrdiff_t(at), end);
            EXPECT_TRUE(names.contains(name)) << name << " in " << file.filename();
        }
    });
}

TEST_F(Pictures, EveryOnePaintsAtEveryScale)
{
    for (const double scale : {1.0, 1.5, 2.0}) {
        for (const PictureRow& row : AllPictures()) {
            SCOPED_TRACE(std::string(row.name) + " at scale " + std::to_string(scale));
            const Picture picture = PaintPicture(row.number, scale);
            ASSERT_TRUE(picture);
            EXPECT_EQ(picture.Extent(), (Size{row.width, row.height}));
            // At a broken scale the last pixels are covered in part only.
            const int width = int(row.width * scale), height = int(row.height * scale);
            int see_through = 0, drawn = 0;
            for (int y = 0; y < height; ++y) {
                const std::uint32_t* line = picture.Pixels() + std::ptrdiff_t(y) * picture.Stride();
                see_through += int(std::count_if(line, line + width, [](std::uint32_t p) { return p >> 24 != 0xFF; }));
                drawn += int(std::count_if(line, line + width, [](std::uint32_t p) { return p >> 24 != 0; }));
            }
            EXPECT_GT(drawn, 0);
            EXPECT_EQ(see_through > 0, row.clear) << see_through << " pixels";
        }
    }
}

TEST_F(Pictures, EveryFaceShowsItsState)
{
    // Two states that look alike would mislead. Frames may repeat: a code without a picture of its own is blank.
    for (const PictureRow& row : AllPictures()) {
        if (row.Faces() < 2 || row.faces[0] == '0')
            continue;
        SCOPED_TRACE(row.name);
        const Picture picture = PaintPicture(row.number, 1);
        const int width = row.width / row.Faces();
        for (int a = 0; a < row.Faces(); ++a) {
            for (int b = a + 1; b < row.Faces(); ++b) {
                int different = 0;
                for (int y = 0; y < row.height; ++y) {
                    for (int x = 0; x < width; ++x)
                        different += picture.At({a * width + x, y}) != picture.At({b * width + x, y});
                }
                // The arrow alone tells a menu that cannot be opened: its caption is grey.
                EXPECT_GT(different, row.number == IDB_TITCMB_MENU ? 5 : width * row.height / 20)
                    << row.faces[a] << " and " << row.faces[b];
            }
        }
    }
}

TEST_F(Pictures, AreFoundOnceInstalled)
{
    InstallPictures();
    EXPECT_EQ(GetPicture(IDB_TITBTN_EXIT).Extent(), (Size{60, 20}));
    EXPECT_EQ(GetPicture(IDB_TITBTN_EXIT), GetPicture(IDB_TITBTN_EXIT)) << "painted again";
    EXPECT_FALSE(GetPicture(1));

    SetCircuitPainter([](Canvas& canvas, int number, Size size) {
        canvas.Fill(Rect::At({}, size), 0x123456);
        return number == IDB_CYVANTA5_COLD_BK;
    });
    ForgetPictures();
    EXPECT_EQ(GetPicture(IDB_CYVANTA5_COLD_BK).At({0, 0}), 0x123456u);
    EXPECT_NE(GetPicture(IDB_CYVANTA5_HEAT_BK).At({0, 0}), 0x123456u) << "no circuit of its own";
    SetCircuitPainter(nullptr);
    ForgetPictures();
}

} // namespace
