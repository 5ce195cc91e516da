#include "tests/controllers/HubTest.h"

#include <map>

namespace
{
std::map<std::pair<int, int>, int> g_decoded; // by code and index

// Counts the pages on their way to the real decoder.
class CountingDecoder : public Decoder
{
public:
    explicit CountingDecoder(int type) : m_real(MakeDecoder(type)) {}

    void DecodeCommandPage(FrameBytes frame, int code, int index) override
    {
        ++g_decoded[{code, index}];
        m_real->DecodeCommandPage(frame, code, index);
    }
    void SetParser(FrameBytes frame, int code, int index) override { m_real->SetParser(frame, code, index); }
    const CRefrigTable& Refrigerant() const override { return m_real->Refrigerant(); }

private:
    std::unique_ptr<Decoder> m_real;
};

class Blocks : public HubTest, public testing::WithParamInterface<int>
{
protected:
    // To the moment at which the next burst has been asked for.
    void FinishBurst()
    {
        peer->m_requests.clear();
        for (int ms = 0; ms < 5000 && CountRequests("02 08 0C") == 0; ms += 10)
            Advance(10);
    }
};

TEST_P(Blocks, EveryPageOfTheLargestSystemIsDecoded)
{
    factories.decoder = [](int type) -> std::unique_ptr<Decoder> { return std::make_unique<CountingDecoder>(type); };
    Connect("53-large");
    peer->UseBlocks(GetParam());
    ASSERT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
    FinishBurst();
    g_decoded.clear();
    status.notices.clear();

    constexpr int kBursts = 5;
    for (int n = 0; n < kBursts; ++n)
        FinishBurst();
    g_decoded.erase({11, 0}); // what the unit is, now and then
    EXPECT_EQ(g_decoded.size(), 4u * 5 + 64 + 5); // and five pages of the whole system
    for (const auto& [page, times] : g_decoded)
        EXPECT_EQ(times, kBursts) << "code " << page.first << ", index " << page.second;
    EXPECT_EQ(status.notices.size(), 0u);
    EXPECT_NEAR(ParseReal(Cell(5, 1, 1, 5)), 35, 1); // outdoors, at the fourth unit
    EXPECT_NEAR(ParseReal(Cell(2, 1, 64, 6)), 25, 2);
}

INSTANTIATE_TEST_SUITE_P(Bytes, Blocks, testing::Values(1, 32, 62, 256), testing::PrintToStringParamName());

// The next page begins inside what a cut one has announced, and rubbish stands in one block with good pages.
TEST_F(Blocks, OnlyTheBadPageIsLost)
{
    factories.decoder = [](int type) -> std::unique_ptr<Decoder> { return std::make_unique<CountingDecoder>(type); };
    ConnectAndPoll("53");
    peer->UseBlocks(256);
    FinishBurst();
    Disturb("cut 02 .. 0C 64");
    for (int n = 0; n < 12; ++n) // some 70 bytes
        Disturb("noise");
    FinishBurst();
    g_decoded.clear();
    FinishBurst();
    EXPECT_EQ(g_decoded.count({12, 0}), 0u);
    EXPECT_EQ(g_decoded.size(), 2u * 5 + 10 + 5 - 1);
}
} // namespace
