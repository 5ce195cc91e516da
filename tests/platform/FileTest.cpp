#include "platform/core/File.h"
#include "tests/support/FullDisk.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <thread>

#include <sys/stat.h>
#include <unistd.h>

namespace
{
mode_t RightsOf(const std::string& path)
{
    struct stat info {
    };
    stat(path.c_str(), &info);
    return info.st_mode & 07777;
}
} // namespace

TEST(Paths, BothSeparators)
{
    const struct {
        const char *path, *folder, *name, *extension;
    } cases[] = {{"a/b.csv", "a", "b.csv", "csv"},
                 {"C:\\x.y\\b", "C:/x.y", "b", ""},
                 {"b.tar.gz", "", "b.tar.gz", "gz"},
                 {"/b", "/", "b", ""},
                 {"a\\b/", "a/b", "", ""},
                 {"", "", "", ""},
                 {".ini", "", ".ini", ""}};
    for (const auto& c : cases) {
        EXPECT_EQ(FolderOf(c.path), c.folder) << c.path;
        EXPECT_EQ(FileNameOf(c.path), c.name) << c.path;
        EXPECT_EQ(ExtensionOf(c.path), c.extension) << c.path;
    }
    EXPECT_EQ(JoinPath("a\\b", "c"), "a/b/c");
    EXPECT_EQ(JoinPath("a/", "\\c"), "a/c");
    EXPECT_EQ(JoinPath("/", "c"), "/c");
    EXPECT_EQ(JoinPath("", "c"), "c");
    EXPECT_EQ(JoinPath("", "/c"), "/c");
}

TEST(Paths, ProgramFolder)
{
    unsetenv("VARO_HOME");
    EXPECT_TRUE(FileExists(JoinPath(ProgramFolder(), "test_platform")));
    setenv("VARO_HOME", "/somewhere/else//", 1);
    EXPECT_EQ(ProgramFolder(), "/somewhere/else");
    unsetenv("VARO_HOME");
}

TEST(Files, FoldersAndNames)
{
    const TempFolder folder;
    EXPECT_TRUE(MakeFolder(folder / "Data\\2026"));
    EXPECT_TRUE(MakeFolder(folder / "Data/2026"));
    const std::string file = folder / "Data/X_ODU1.csv";
    ASSERT_TRUE(AppendToFile(file, "12345"));
    EXPECT_FALSE(MakeFolder(file));
    EXPECT_EQ(FindNoCase(folder / "Data\\x_odu1.CSV"), file);
    EXPECT_EQ(FindNoCase(folder / "Data/x_odu2.csv"), "");
    EXPECT_EQ(ListFolder(folder / "Data"), (std::vector<std::string>{"2026", "X_ODU1.csv"}));
    EXPECT_TRUE(ListFolder(folder / "none").empty());
    EXPECT_EQ(FileSize(file), 5);
    EXPECT_EQ(FileSize(folder / "Data"), -1);
    EXPECT_FALSE(FileExists(folder / "Data"));
    EXPECT_FALSE(FileExists(file + '\0' + "x")) << "a zero byte must not cut the name";
    EXPECT_FALSE(RemoveFile(folder / "Data"));
    EXPECT_TRUE(RemoveFile(file));
    EXPECT_FALSE(RemoveFile(file));
}

TEST(Files, ReplaceKeepsRightsAndLinks)
{
    const TempFolder folder;
    const std::string file = folder / "VARO.ini", link = folder / "link.ini";
    const mode_t mask = umask(022);
    ASSERT_TRUE(ReplaceWholeFile(file, "new"));
    umask(mask);
    EXPECT_EQ(RightsOf(file), 0644u);
    chmod(file.c_str(), 0660);
    ASSERT_EQ(symlink("VARO.ini", link.c_str()), 0);
    ASSERT_TRUE(ReplaceWholeFile(link, std::string("a\0b", 3)));
    EXPECT_EQ(ReadWholeFile(file), std::string("a\0b", 3));
    EXPECT_EQ(RightsOf(file), 0660u);
    EXPECT_TRUE(std::filesystem::is_symlink(link));
    EXPECT_EQ(ListFolder(folder.Path()).size(), 2u) << "temporary files are left";
}

// In a folder from somebody else a name may lead to any file of the user's.
TEST(Files, ALinkIsFollowedOnlyToAFileBesideIt)
{
    const TempFolder home;
    const std::string site = home / "site", other = home / ".bashrc", beside = site + "/real";
    ASSERT_TRUE(MakeFolder(site) && MakeFolder(home / "elsewhere"));
    const struct {
        const char* name;
        bool (*write)(const std::string& path);
        const char* followed; // what stands in the file beside it
        bool givesWay;        // a link that is not followed
    } ways[] = {
        {"replace", [](const std::string& path) { return ReplaceWholeFile(path, "new"); }, "new", true},
        {"write",
         [](const std::string& path) {
             File file;
             return file.Open(path, File::Mode::Write) && file.Write("new") && file.Close();
         },
         "new", true},
        {"add", [](const std::string& path) { return AppendToFile(path, "new"); }, "oldnew", false},
        {"add to open file",
         [](const std::string& path) {
             File file;
             return file.Open(path, File::Mode::Append) && file.Write("new") && file.Close();
         },
         "oldnew", false},
        {"change",
         [](const std::string& path) {
             File file;
             return file.Open(path, File::Mode::Update) && file.Write("new") && file.Close();
         },
         "new", false},
    };
    for (const auto& way : ways) {
        for (const std::string target : {"../.bashrc", "../elsewhere/none", "real", "./real"}) {
            const bool isBeside = target.ends_with("real");
            const std::string link = site + "/VARO.ini", through = home / "his/VARO.ini";
            std::error_code none;
            std::filesystem::remove(link, none);
            ASSERT_TRUE(ReplaceWholeFile(other, "old") && ReplaceWholeFile(beside, "old"));
            ASSERT_EQ(symlink(target.c_str(), link.c_str()), 0);
            std::filesystem::remove(home / "his", none);
            ASSERT_EQ(symlink("site", (home / "his").c_str()), 0);
            EXPECT_EQ(way.write(through), isBeside || way.givesWay) << way.name << ' ' << target;
            EXPECT_EQ(ReadWholeFile(other), "old") << way.name;
            EXPECT_TRUE(ListFolder(home / "elsewhere").empty()) << way.name;
            EXPECT_EQ(ReadWholeFile(beside), isBeside ? way.followed : "old") << way.name;
            EXPECT_EQ(std::filesystem::is_symlink(link), isBeside || !way.givesWay) << way.name << ' ' << target;
            if (way.givesWay)
                EXPECT_EQ(ReadWholeFile(link), "new") << way.name << ' ' << target;
            else if (!isBeside)
                EXPECT_EQ(LastFileError(), "It is a link that leads to another folder");
        }
    }
}

TEST(Files, APipeKeepsNobodyWaiting)
{
    const TempFolder folder;
    const std::string pipe = folder / "VARO.ini";
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    EXPECT_FALSE(ReadWholeFile(pipe));
    EXPECT_FALSE(AppendToFile(pipe, "x"));
    EXPECT_FALSE(ReplaceWholeFile(pipe, "x"));
}

TEST(Files, FullDiskLosesNothing)
{
    const TempFolder folder;
    const std::string file = folder / "report.csv", old(60'000, 'o'), more(10'000, 'm');
    ASSERT_TRUE(AppendToFile(file, old));
    {
        const FullDisk full(65'000);
        EXPECT_FALSE(AppendToFile(file, more));
        EXPECT_EQ(LastFileError(), "File too large");
        EXPECT_FALSE(ReplaceWholeFile(file, old + more));
        EXPECT_FALSE(AppendToFile(folder / "new.csv", old + more));
        File growing;
        ASSERT_TRUE(growing.Open(folder / "growing", File::Mode::Write));
        EXPECT_FALSE(growing.Write(old + more));
        EXPECT_TRUE(growing.Write(""));
        EXPECT_FALSE(growing.Close()) << "forgets that a write was lost";
    }
    EXPECT_EQ(ReadWholeFile(file), old);
    EXPECT_EQ(ListFolder(folder.Path()), (std::vector<std::string>{"growing", "report.csv"}));
}

TEST(Files, FailuresAreTold)
{
    const TempFolder folder;
    File file;
    const std::string missing = folder / "none/a.csv";
    EXPECT_FALSE(file.Open(missing, File::Mode::Write));
    EXPECT_FALSE(AppendToFile(missing, "x"));
    EXPECT_FALSE(ReplaceWholeFile(missing, "x"));
    EXPECT_FALSE(ReadWholeFile(missing));
    EXPECT_EQ(LastFileError(), "No such file or directory");
    EXPECT_FALSE(ReadWholeFile(folder.Path()));
    EXPECT_FALSE(ReplaceWholeFile(folder.Path(), "x"));
    EXPECT_EQ(LastFileError(), "Is a directory");
    EXPECT_FALSE(ReadWholeFile("/dev/zero", 1000));

    EXPECT_FALSE(AppendToFile("/dev/full", "x"));
    EXPECT_EQ(LastFileError(), "No space left on device");
    EXPECT_FALSE(ReplaceWholeFile("/dev/full", "x"));
    EXPECT_TRUE(std::filesystem::is_character_file("/dev/full")) << "a device was replaced by a file";
    std::thread([] { EXPECT_EQ(LastFileError(), ""); }).join();
}

TEST(Files, ModesAndOffsets)
{
    const TempFolder folder;
    const std::string path = folder / "a";
    File file, reader;
    ASSERT_TRUE(file.Open(path, File::Mode::Write));
    ASSERT_TRUE(file.Write("0123456789"));
    ASSERT_TRUE(reader.Open(path, File::Mode::Read)); // while it is being written
    ASSERT_TRUE(file.Close());
    ASSERT_TRUE(file.Open(path, File::Mode::Append));
    EXPECT_EQ(file.Position(), 10);
    ASSERT_TRUE(file.Write("ab"));
    ASSERT_TRUE(file.Open(path, File::Mode::Update));
    ASSERT_TRUE(file.Seek(4));
    ASSERT_TRUE(file.Write("xy"));
    char part[8];
    EXPECT_EQ(file.Read(part), 6);
    EXPECT_EQ(std::string_view(part, 6), "6789ab");
    EXPECT_EQ(file.Read(part), 0);
    EXPECT_FALSE(file.Seek(-1));
    constexpr std::int64_t kFar = 5'000'000'000;
    ASSERT_TRUE(file.Seek(kFar));
    ASSERT_TRUE(file.Write("!"));
    EXPECT_EQ(reader.Size(), kFar + 1);
    EXPECT_FALSE(reader.Write("x"));
    EXPECT_FALSE(reader.Close());
    EXPECT_TRUE(reader.Close());
    EXPECT_EQ(file.Read(part), 0);
    EXPECT_TRUE(file.Close());
    EXPECT_EQ(file.Read(part), -1);
    EXPECT_FALSE(ReadWholeFile(path, 1000));
}
