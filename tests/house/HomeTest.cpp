#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

// What ./run does to the engineer's files, with a small repository in place of ours.
namespace
{
class Home : public testing::Test
{
protected:
    static bool Run(const std::string& script) { return std::system(("bash -c '" + script + "'").c_str()) == 0; }
    void SetUp() override
    {
        home.AsHome();
        ASSERT_TRUE(Run("git init -q " + root.Path())) << "needs the package git";
        Release("first");
    }
    void Release(const std::string& contents)
    {
        MakeFolder(root / "res");
        for (const char* const name : {"Lang.ini", "sample.html", "VARO.ini"})
            ReplaceWholeFile(root / ("res/" + std::string(name)), contents);
        ASSERT_TRUE(Run("cd " + root.Path() +
                        " && git add . && git -c user.name=VARO -c user.email=varo@localhost commit -qm " + contents));
    }
    void Start() { ASSERT_TRUE(Run("root=" + root.Path() + "; . " SOURCE_DIR "/.ci/home.sh; fill_home")); }
    // Texts, template, settings.
    std::string Files() const
    {
        std::string all;
        for (const char* const name : {"Lang.ini", "sample.html", "VARO.ini"})
            all += ReadWholeFile(home / name).value_or("none") + ' ';
        return all;
    }

    TempFolder root, home;
};
} // namespace

TEST_F(Home, WhatTheEngineerHasChangedIsHis)
{
    Start();
    EXPECT_EQ(Files(), "first first first ");
    ReplaceWholeFile(home / "Lang.ini", "his");
    Release("second");
    Start();
    EXPECT_EQ(Files(), "his second first ");
    RemoveFile(home / "Lang.ini");
    Start();
    EXPECT_EQ(Files(), "second second first ");

    // Also when he prefers what we had before.
    ReplaceWholeFile(home / "sample.html", "first");
    Release("third");
    Start();
    Start();
    EXPECT_EQ(Files(), "third first first ");
}

TEST_F(Home, AnOlderFolderFollowsWhereNothingWasChanged)
{
    ReplaceWholeFile(home / "Lang.ini", "first");
    ReplaceWholeFile(home / "sample.html", "his");
    Release("second");
    Start();
    EXPECT_EQ(Files(), "second his second ");
    Release("third");
    Start();
    EXPECT_EQ(Files(), "third his second ");
}

TEST_F(Home, ARepositoryThatIsReadOnlyAndSomebodyElses)
{
    ReplaceWholeFile(home / "Lang.ini", "first");
    Release("second");
    ASSERT_TRUE(Run("chmod a-w " + root.Path() + "/res/*"));
    setenv("GIT_TEST_ASSUME_DIFFERENT_OWNER", "1", 1);
    Start();
    unsetenv("GIT_TEST_ASSUME_DIFFERENT_OWNER");
    EXPECT_EQ(Files(), "second second second ");
    for (const char* const name : {"Lang.ini", "sample.html", "VARO.ini"})
        EXPECT_TRUE(Run("stat -c %A " + (home / name) + " | grep -q ^-rw")) << name << " is his to change";
}
