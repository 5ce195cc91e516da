#include "tests/support/TempFolder.h"
#include "ztlib/ZtFile.h"

#include <gtest/gtest.h>

static std::vector<std::string> ReadAll(CZtFile& file, std::size_t limit = std::string::npos)
{
    std::vector<std::string> lines;
    std::string line;
    while (file.ReadString(line, limit))
        lines.push_back(line);
    EXPECT_FALSE(file.Failed());
    return lines;
}

TEST(ZtFile, WritesMarkAndLineEndsAndReadsThemBack)
{
    TempFolder folder;
    const std::string path = folder / "run.csv";
    CZtFile file;
    ASSERT_TRUE(file.Open(path, File::Mode::Write));
    EXPECT_FALSE(file.Open(path));
    EXPECT_TRUE(file.UTF8_WriteBOM() && file.WriteString("실외기,1\n") && file.WriteString("\nend\r\n") &&
                file.Close());
    EXPECT_EQ(*ReadWholeFile(path), "\xEF\xBB\xBF실외기,1\r\n\r\nend\r\n");

    ASSERT_TRUE(file.Open(path));
    EXPECT_EQ(ReadAll(file), (std::vector<std::string>{"실외기,1", "", "end"}));
}

TEST(ZtFile, TellsThatTheDiskIsFull)
{
    CZtFile file;
    ASSERT_TRUE(file.Open("/dev/full", File::Mode::Write));
    const bool written = file.WriteString("1\n");
    EXPECT_FALSE(file.Close() && written);
}

TEST(ZtFile, CutsLongLinesBetweenCharacters)
{
    TempFolder folder;
    std::string wide; // longer than any buffer, of two bytes a character, at an odd place
    for (int i = 0; i < 100'000; ++i)
        wide += "é";
    const struct {
        std::string content;
        std::size_t limit;
        std::vector<std::string> lines;
    } cases[] = {
        {"abcdef\r\ng\n", 3, {"abc", "def", "g"}},
        {"abc\r\nd", 3, {"abc", "d"}},
        {"aéé\r\n\r\nb\r\n", 2, {"a", "é", "é", "", "b"}},
        {"x" + wide + "\r\nlast", std::string::npos, {"x" + wide, "last"}},
    };
    for (const auto& c : cases) {
        ASSERT_TRUE(ReplaceWholeFile(folder / "a", c.content));
        CZtFile file;
        ASSERT_TRUE(file.Open(folder / "a"));
        EXPECT_EQ(ReadAll(file, c.limit), c.lines) << c.content.substr(0, 20);
    }

    ASSERT_TRUE(ReplaceWholeFile(folder / "a", wide + "\nnext\n"));
    CZtFile file;
    ASSERT_TRUE(file.Open(folder / "a"));
    std::string line, joined;
    while (joined.size() < wide.size() && file.ReadString(line, 1001)) {
        ASSERT_EQ(line.size() % 2, 0u);
        joined += line;
    }
    EXPECT_TRUE(joined == wide);
    EXPECT_EQ(ReadAll(file), std::vector<std::string>{"next"});
}

TEST(ZtFile, IndexLeadsToLines)
{
    TempFolder folder;
    const std::string path = folder / "run.csv";
    ASSERT_TRUE(ReplaceWholeFile(path, "\xEF\xBB\xBFhead\na\nb\nc\nd\ne\n"));
    CZtFile file;
    std::string line;
    ASSERT_TRUE(file.Open(path) && file.ReadString(line));
    ASSERT_TRUE(file.IdxCreate(2));
    EXPECT_FALSE(file.IdxCreate(2));
    const std::int64_t start = 8;
    ASSERT_EQ(file.IdxGetMaxCount(), 4); // the end of the file too, as a line stands behind the last full block
    for (int entry = 0; entry < 4; ++entry)
        EXPECT_EQ(file.IdxGetPos(entry), start + std::min(4 * entry, 10));
    EXPECT_EQ(file.IdxGetPos(4), -1);
    EXPECT_EQ(ReadAll(file).size(), 5u); // stands where it stood before
    EXPECT_TRUE(file.IdxSeek(1) && file.ReadString(line));
    EXPECT_EQ(line, "c");
    EXPECT_FALSE(file.IdxSeek(4) || file.IdxSeek(-1));
    EXPECT_TRUE(file.ReadString(line));
    EXPECT_EQ(line, "d");

    file.IdxDestroy();
    EXPECT_FALSE(file.IdxSeek(0));
    ASSERT_TRUE(file.Close() && file.Open(path) && file.ReadString(line));
    ASSERT_TRUE(file.ReadString(line) && file.IdxCreate(2)); // four lines are left: no block is begun after them
    EXPECT_EQ(file.IdxGetMaxCount(), 3);

    // Lines behind the first piece that is read from the disk.
    std::string many;
    for (int i = 0; i < 50'000; ++i)
        many += std::to_string(i) + "\r\n";
    ASSERT_TRUE(ReplaceWholeFile(path, many));
    file.IdxDestroy();
    ASSERT_TRUE(file.Close() && file.Open(path) && file.IdxCreate(1000));
    EXPECT_TRUE(file.IdxSeek(37) && file.ReadString(line));
    EXPECT_EQ(line, "37000");
    EXPECT_EQ(file.IdxCalcLineDensity(100), int(many.size() / 1024 / 100 + 1));

    CZtFile writer;
    ASSERT_TRUE(writer.Open(path, File::Mode::Append));
    EXPECT_FALSE(writer.IdxCreate(1));
}
