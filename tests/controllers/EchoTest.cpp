#include "proto/CommandState.h"
#include "tests/controllers/HubTest.h"

namespace
{
const std::string kWithoutCheck = "11"; // a single package: any bytes show that it is there, and it sends no values

// An adapter on two wires hands back what is written. The program must not take itself for a unit.
class Echo : public HubTest, public testing::WithParamInterface<const char*>
{
protected:
    void ConnectEchoing(int blocks, const char* dead = nullptr)
    {
        PeerSystem system;
        ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, Format("tests/peer/%s.peer", GetParam()))), "");
        if (dead) // also where the units speak unasked
            std::erase_if(system.answers, [](const PeerSystem::Answer& answer) { return answer.head.empty(); });
        Connect(std::move(system));
        if (dead)
            Disturb(dead);
        peer->Seed(unsigned(GTEST_FLAG_GET(random_seed)));
        peer->m_echoes = true;
        if (!g_Setup.bIduLink) // a poll that comes late cannot be answered
            peer->UseBlocks(blocks);
    }
};

TEST_P(Echo, ADeadUnitIsDeadFromTheStart)
{
    for (const char* dead : {"lose times=1000000", "rubbish ms=70000"})
        for (const int blocks : {0, 1, 62}) {
            SCOPED_TRACE(Format("%s, blocks of %d", dead, blocks));
            if (*dead == 'r' && GetParam() == kWithoutCheck)
                continue;
            ConnectEchoing(blocks, dead);
            EXPECT_FALSE(Until(60'000, [] { return g_LinkAlive || !g_LinkDown; }));
            EXPECT_EQ(Told(kLinkAlive), 0);
            EXPECT_TRUE(peer->m_requests.size() > 5 || g_Setup.bIduLink);
            StartAnew();
        }
}

TEST_P(Echo, ALivingUnitGivesItsValuesUntilItDies)
{
    const bool single = GetParam() == kWithoutCheck;
    for (const int blocks : {0, 1, 62}) {
        SCOPED_TRACE(blocks);
        ConnectEchoing(blocks);
        ASSERT_TRUE(Until(300'000, [&] { return single ? !g_LinkDown : g_FirstCycleDone == 1; }));
        Advance(5000);
        EXPECT_TRUE(g_LinkAlive);
        status.notices.clear();
        Advance(20'000);
        EXPECT_EQ(status.notices, (std::vector<std::pair<int, int>>())) << "no request is a bad reply";

        for (const char* fault : {"silence", "rubbish"}) {
            if (single && *fault == 'r')
                continue;
            SCOPED_TRACE(fault);
            Disturb(Format("%s ms=40000", fault));
            EXPECT_TRUE(Until(20'000, [] { return g_LinkDown == 1; }));
            EXPECT_FALSE(Until(15'000, [] { return !g_LinkDown || g_LinkAlive; }));
            EXPECT_TRUE(Until(60'000, [] { return g_LinkAlive && !g_LinkDown; }));
            Advance(5000);
        }
        StartAnew();
    }
}

TEST_P(Echo, OrdersReachTheirUnitsAsWithoutIt)
{
    std::vector<std::string> orders[2];
    for (const bool echoes : {false, true}) {
        ConnectEchoing(0);
        peer->m_echoes = echoes;
        ASSERT_TRUE(Until(300'000, [] { return g_FirstCycleDone == 1 || !g_LinkDown; }));
        Advance(20'000);
        g_IDUCommand[0] = {1, 24, 1, 0, 2};
        g_Parser.Send(kSendMessage, kSendIduCommands);
        Advance(30'000);
        EXPECT_FALSE(g_Parser.CommandsWait());
        for (const std::string& order : TakeCommands())
            orders[echoes].push_back(order.substr(2)); // on the 13-byte link it takes the place of any poll
        StartAnew();
    }
    EXPECT_EQ(orders[0], orders[1]);
}

const auto NameOfFile = [](const auto& file) {
    std::string name = file.param;
    ReplaceAll(name, "-", "_");
    return name;
};
INSTANTIATE_TEST_SUITE_P(Files, Echo,
                         testing::Values("53", "31", "36", "6", "11", "40", "24-line", "53-line", "53-packets"),
                         NameOfFile);
} // namespace
