#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

// What ./run does to the engineer's files, with a small repository in place of ours. All paths have a space.
namespace
{
class Home : public testing::Test
{
protected:
    static std::string Quoted(const std::string& path) { return '"' + path + '"'; }
    static bool Run(const std::string& script) { return std::system(("bash -c '" + script + "'").c_str()) == 0; }
    void SetUp() override
    {
        folder.AsHome();
        setenv("VARO_HOME", home.c_str(), 1);
        ASSERT_TRUE(MakeFolder(home));
        Release("first");
    }
    void Release(const std::string& contents)
    {
        MakeFolder(JoinPath(root, "res"));
        for (const char* const name : {"Lang.ini", "sample.html", "VARO.ini"})
            ASSERT_TRUE(ReplaceWholeFile(JoinPath(root, "res/" + std::string(name)), contents));
    }
    void Start()
    {
        ASSERT_TRUE(Run("root=" + Quoted(root) + "; . " + Quoted(SOURCE_DIR "/.ci/home.sh") + "; fill_home"));
    }
    static void Write(const std::string& path, const std::string& text)
    {
        ASSERT_TRUE(MakeFolder(FolderOf(path)) && ReplaceWholeFile(path, text) && MakeExecutable(path));
    }
    // With our scripts, and a program of this one line.
    void MakeRepository(const std::string& line)
    {
        for (const char* const script : {"run", "test", ".ci/setup.sh", ".ci/home.sh"})
            Write(JoinPath(root, script), *ReadWholeFile(JoinPath(SOURCE_DIR, script)));
        for (const char* const list : {".ci/packages", ".ci/test-packages"})
            Write(JoinPath(root, list), "bash\n");
        Write(JoinPath(root, "varo"), "#!/bin/sh\n" + line + "\n");
        Write(JoinPath(root, "CMakeLists.txt"), "cmake_minimum_required(VERSION 3.16)\nproject(small NONE)\n"
                                                "configure_file(varo varo COPYONLY)\n"
                                                "enable_testing()\nadd_test(NAME one COMMAND sh -c true)\n");
        setenv("QT_QPA_PLATFORM", "offscreen", 1);
    }
    // Texts, template, settings.
    std::string Files() const
    {
        std::string all;
        for (const char* const name : {"Lang.ini", "sample.html", "VARO.ini"})
            all += ReadWholeFile(His(name)).value_or("none") + ' ';
        return all;
    }

    std::string His(std::string_view name) const { return JoinPath(home, name); }

    TempFolder folder;
    const std::string root = folder / "our clone", home = folder / "his files";
};
} // namespace

TEST_F(Home, WhatTheEngineerHasChangedIsHis)
{
    Start();
    EXPECT_EQ(Files(), "first first first ");
    ReplaceWholeFile(His("Lang.ini"), "his");
    Release("second");
    Start();
    EXPECT_EQ(Files(), "his second first ");
    RemoveFile(His("Lang.ini"));
    Start();
    EXPECT_EQ(Files(), "second second first ");

    // Also when he prefers what we had before.
    ReplaceWholeFile(His("sample.html"), "first");
    Release("third");
    Start();
    Start();
    EXPECT_EQ(Files(), "third first first ");
}

TEST_F(Home, AFileOfUnknownOriginIsHis)
{
    ReplaceWholeFile(His("Lang.ini"), "first");
    Release("second");
    Start();
    Release("third");
    Start();
    EXPECT_EQ(Files(), "first third second ");
}

// In a folder without a history of its own git takes one from a folder above, and that may be anybody's.
TEST_F(Home, NoCommandOfAFolderAboveRuns)
{
    for (const char* const name : {".git/objects", ".git/refs"})
        MakeFolder(folder / name);
    ReplaceWholeFile(folder / ".git/HEAD", "ref: refs/heads/main\n");
    ReplaceWholeFile(folder / ".git/config", "[core]\nrepositoryformatversion = 1\n[extensions]\npartialClone = far\n"
                                             "[remote \"far\"]\npromisor = true\nurl = /\nuploadpack = \"touch '" +
                                                 (folder / "planted") + "'; false\"\n");
    ReplaceWholeFile(His("Lang.ini"), "his");
    Start();
    EXPECT_EQ(Files(), "his first first ");
    EXPECT_FALSE(FileExists(folder / "planted"));
}

// His folder may be from somebody else.
TEST_F(Home, NothingIsWrittenThroughALink)
{
    const std::string other = folder / ".bashrc";
    ASSERT_TRUE(ReplaceWholeFile(other, "his") && MakeFolder(folder / "elsewhere"));
    for (const char* const name : {"VARO.ini.new", "Lang.ini", "Lang.ini.new"})
        std::filesystem::create_symlink("../.bashrc", His(name));
    std::filesystem::create_symlink("../none", His("VARO.ini"));
    std::filesystem::create_directory_symlink("../elsewhere", His("sample.html.new"));
    std::filesystem::create_directory_symlink("../elsewhere", His(".shipped"));
    Start();
    EXPECT_EQ(Files(), "his first first ") << "a text that he has changed stays";
    EXPECT_EQ(ReadWholeFile(other), "his");
    EXPECT_FALSE(FileExists(folder / "none"));
    EXPECT_TRUE(ListFolder(folder / "elsewhere").empty());
}

// He may call ./run in the folder of a site. The build tool would take a program of its own name there for itself, and
// the modules beside that.
TEST_F(Home, NoProgramOfTheCurrentFolderRuns)
{
    const std::string site = folder / "site/bin", planted = folder / "planted";
    for (const char* const tool : {"cmake", "ctest", "ninja"})
        Write(JoinPath(site, tool), "#!/bin/sh\ntouch \"" + planted + "\"\n");
    Write(folder / "site/CMakeFiles/CMakeSourceDir.txt", folder / "site");
    Write(folder / "site/Modules/CMake.cmake", "");
    Write(folder / "site/Modules/CMakeDetermineSystem.cmake", "file(WRITE \"" + planted + "\" \"\")\n");

    MakeRepository("pwd >\"$VARO_HOME/started\"");
    EXPECT_TRUE(Run("cd " + Quoted(site) + " && " + Quoted(root + "/run")));
    EXPECT_EQ(ReadWholeFile(His("started")), site + "\n") << "what he names is looked for where he is";
    EXPECT_TRUE(Run("cd " + Quoted(site) + " && " + Quoted(root + "/test")));
    EXPECT_FALSE(FileExists(planted));
}

TEST_F(Home, WhoClosesTheTerminalKeepsHisRecording)
{
    MakeRepository("kill -HUP $$; touch \"$VARO_HOME/goes-on\"");
    Run(Quoted(root + "/run"));
    EXPECT_TRUE(FileExists(His("goes-on")));
}

TEST_F(Home, ARepositoryThatIsReadOnly)
{
    Start();
    Release("second");
    ASSERT_TRUE(Run("chmod a-w " + Quoted(root) + "/res/*"));
    Start();
    EXPECT_EQ(Files(), "second second first ");
    for (const char* const name : {"Lang.ini", "sample.html", "VARO.ini"})
        EXPECT_TRUE(Run("stat -c %A " + Quoted(His(name)) + " | grep -q ^-rw")) << name << " is his to change";
}
