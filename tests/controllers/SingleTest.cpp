#include "proto/CommandState.h"
#include "tests/controllers/HubTest.h"

namespace
{
class SinglePackage : public HubTest
{
protected:
    // Until page 12 has been asked for.
    void SetUp() override
    {
        HubTest::SetUp();
        Connect("11");
        ASSERT_TRUE(Until(30'000, [this] { return !g_LinkDown && peer->m_requests.back().bytes[0] == 12; }));
    }
    // Frames that can be told by their byte 5.
    static void Fill(std::initializer_list<std::uint8_t> marks)
    {
        SendArea& area = g_Parser.CurrentController()->m_OduCtrl;
        area = {.count = int(marks.size())};
        for (const std::uint8_t mark : marks)
            area.slots.push_back({true, {0x06, 0x3A, 0, 0, 0, mark, 0, 0, 0, 0, 0, 0}});
    }
    // The marks of the next requests, which must go through the pages in order or begin anew; "." for a plain one.
    std::string Next(int requests)
    {
        int page = peer->m_requests.back().bytes[0];
        peer->m_requests.clear();
        Advance(1000 * requests);
        std::string marks;
        for (const Peer::Request& request : peer->m_requests) {
            page = request.bytes[0] ? page + 1 : 0;
            EXPECT_EQ(request.bytes[0], page);
            marks += request.bytes[5] ? char(request.bytes[5]) : '.';
        }
        peer->m_commands.clear();
        return marks;
    }
};
} // namespace

TEST_F(SinglePackage, CommandsTakeThePlaceOfTheirPages)
{
    EXPECT_EQ(Next(13), ".............");
    Fill({'A', 'B', 'C'});
    g_OduControlPending = 1;
    EXPECT_EQ(Next(13), "AAABBCCCCCCCC");
    Fill({'A', 'C'});
    EXPECT_EQ(Next(15), "AAAAACCCCCCCCAA");

    // The last frame holds the values for the bits of the first, so both go out in the same ring.
    g_OduControlPending = 0;
    EXPECT_EQ(Next(2), "..");
    g_OduControlPending = 1;
    EXPECT_EQ(Next(13), "AAAAACCCCCCCC");

    g_OduControlPending = 0;
    Fill({0, 'S'});
    g_SpecialCommandPending = 1;
    EXPECT_EQ(Next(13), "...SS........");
}

TEST_F(SinglePackage, CommandsEndWhenTheUnitFallsSilent)
{
    Fill({0, 'S'});
    g_SpecialCommandPending = 1;
    Disturb("silence ms=10000");
    Next(13);
    EXPECT_FALSE(g_SpecialCommandPending);
    EXPECT_EQ(Next(13), ".............");
    EXPECT_FALSE(g_LinkDown);
}
