#include "tests/controllers/HubTest.h"

#include <filesystem>

// What holds for every framing, tried with each page file of tests/peer. A new file takes part by being there.
namespace
{
std::vector<std::string> PageFiles()
{
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(JoinPath(SOURCE_DIR, "tests/peer")))
        if (PeerSystem system; file.path().extension() == ".peer" &&
                               !(system.Load(file.path()).empty() && system.framing == "single")) // sends no values
            names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

const auto NameOfFile = [](const auto& file) {
    std::string name = file.param;
    ReplaceAll(name, "-", "_");
    return name;
};

class EverySystem : public HubTest, public testing::WithParamInterface<std::string>
{
protected:
    // Pages are decoded and posted again.
    bool GoesOn(int ms)
    {
        const int before = posted;
        return Until(ms, [&] { return posted > before && g_LinkAlive && !g_LinkDown; });
    }

    // Other noise with --gtest_random_seed=N.
    void ConnectSeeded()
    {
        Connect(GetParam());
        peer->Seed(unsigned(GTEST_FLAG_GET(random_seed)));
    }
};

TEST_P(EverySystem, SurvivesABadLine)
{
    ConnectSeeded();
    if (!g_Setup.bIduLink) // on the indoor-unit line a poll that comes late cannot be answered
        peer->UseBlocks(62);
    ASSERT_TRUE(Until(300'000, [] { return g_FirstCycleDone == 1; }));
    peer->UseBlocks(0);

    for (const char* fault : {"lose", "spoil", "cut", "noise"}) {
        Disturb(std::string(fault) + " times=2");
        Advance(3000);
        EXPECT_TRUE(GoesOn(15'000)) << fault;
    }
    Disturb("silence ms=25000");
    EXPECT_TRUE(Until(40'000, [] { return g_LinkDown == 1; }));
    EXPECT_EQ(LinkStatus(), kNoAnswer);
    EXPECT_TRUE(GoesOn(40'000));
    EXPECT_EQ(view.Count(kViewFirstData), 1);
    EXPECT_EQ(boxes, std::vector<std::string>());
}

// An on-board port hands over every byte by itself, and the unit does not listen while it sends.
TEST_P(EverySystem, ComesBackAfterLongNoise)
{
    ConnectSeeded();
    peer->UseBlocks(1);
    peer->m_deafInBursts = true;
    Disturb("rubbish ms=20000");
    ASSERT_TRUE(Until(300'000, [] { return g_FirstCycleDone == 1; }));

    Disturb("noise");
    EXPECT_FALSE(Until(8000, [] { return g_LinkDown; }));
    EXPECT_TRUE(GoesOn(6000));

    Disturb("rubbish ms=25000");
    ASSERT_TRUE(Until(20'000, [] { return g_LinkDown == 1; }));
    const int before = posted;
    EXPECT_FALSE(Until(8000, [] { return !g_LinkDown; }));
    EXPECT_EQ(posted, before);
    EXPECT_TRUE(GoesOn(30'000));
    std::erase(boxes, GetText("TXT_IDU_CONNECT_ERROR"));
    EXPECT_EQ(boxes, std::vector<std::string>());
}

class OneUnitTooMany : public HubTest, public testing::WithParamInterface<const char*>
{
};

// The settings count a third outdoor unit that is not there.
TEST_P(OneUnitTooMany, GivesNoValuesOfIt)
{
    Connect(GetParam());
    ASSERT_TRUE(Until(60'000, [] { return g_bModelChosen == 1; })); // the unit may tell the count itself
    ASSERT_EQ(g_System.UnitOfODU++, 2);
    ASSERT_TRUE(Until(600'000, [this] { return !Cell(1, 1, 1, 4).empty(); }));
    const std::string pressures = Cell(1, 1, 1, 4);
    const auto ofUnit = Split(pressures, ',');
    ASSERT_EQ(ofUnit.size(), 3u) << pressures;
    EXPECT_TRUE(ParseInt(ofUnit[0]) > 1000 && ParseInt(ofUnit[1]) > 1000 && ofUnit[2] == "-") << pressures;
}

INSTANTIATE_TEST_SUITE_P(Files, OneUnitTooMany, testing::Values("53", "53-line", "24", "31"), NameOfFile);
INSTANTIATE_TEST_SUITE_P(Files, EverySystem, testing::ValuesIn(PageFiles()), NameOfFile);
} // namespace
