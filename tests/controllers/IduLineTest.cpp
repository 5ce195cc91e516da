#include "controllers/families/CommandFrames.h"
#include "controllers/link/IduLineTalk.h"
#include "decoders/odu/Decoders.h"
#include "proto/CommPort.h"
#include "proto/CommandState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"
#include "tests/controllers/HubTest.h"

namespace
{
// The same talk on a line whose speed is settled anew, as after an adapter was pulled out.
class IduLineCommands : public HubTest, ControllerHub
{
protected:
    void SetUp() override
    {
        HubTest::SetUp();
        SetModelType(Type::Aeris5);
        g_System.UnitOfIDU = 20;
        port.SetLine({{}, [this](Bytes frame) { sent.emplace_back(frame.begin(), frame.end()); }});
        ASSERT_TRUE(port.Open(nullptr, "line", 1200, true));
        decoder = MakeDecoder(Type::Aeris5);
        link.Attach(port, *decoder, *this);
        g_IDUCommand[11] = {.nSelected = 1, .nMode = 1};
        talk.RestartCommands();
    }

    // The outdoor unit asks; what comes back holds a command.
    int Poll(int times)
    {
        sent.clear();
        std::array<std::uint8_t, 20> poll = {'X', 1};
        SetPacket20Sums(poll);
        for (int n = 0; n < times; ++n) {
            port.Arrive(poll);
            talk.OnFrames();
        }
        return int(std::ranges::count_if(sent, [](const Frame& frame) { return frame[1] != 0; }));
    }
    int SendPackets()
    {
        sent.clear();
        while (talk.SendNextPacket()) {
        }
        return int(sent.size());
    }

    void OnGoodFrame(FrameBytes) override {}
    bool IsToAskWho() override { return false; }
    bool DoubtsSpeed() const override { return false; }
    void OnCommandWritten(bool) override {}
    bool RequestProductInfo() override { return false; }
    void OnProductInfoEnded() override {}

    CCommPort port;
    Link link;
    std::unique_ptr<Decoder> decoder;
    std::vector<Frame> sent;
    IduOrder order;
    IduLineTalk talk{link, {.pack = PackIDUCommand}, order};
};
} // namespace

TEST_F(IduLineCommands, WhatHasGoneOutDoesNotGoOutAgainInTheOtherForm)
{
    EXPECT_EQ(Poll(30), 1);
    EXPECT_EQ(SendPackets(), 0);

    talk.RestartCommands();
    EXPECT_GT(SendPackets(), 0);
    EXPECT_EQ(Poll(30), 0);
    EXPECT_LE(sent.size(), 1u); // idle answers only: one for the polls of this number
}

TEST_F(IduLineCommands, ClassesDifferInTheirAnswers)
{
    // Which of the polls 1, 2, 3, 4, 1, 2, 3, 4 are answered.
    const auto answered = [this](IduLineTalk& of) {
        std::string polls;
        for (int n = 0; n < 8; ++n) {
            std::array<std::uint8_t, 20> poll = {'X', std::uint8_t(n % 4 + 1)};
            SetPacket20Sums(poll);
            sent.clear();
            port.Arrive(poll);
            of.OnFrames();
            polls += sent.empty() ? "-" : sent[0][1] ? Format("[%02X]", unsigned(sent[0][1])) : "i";
        }
        return polls;
    };
    const std::pair<IdleAnswer, const char*> cases[] = {{IdleAnswer::InTurn, "i--i--i-"},
                                                        {IdleAnswer::FirstPoll, "i---i---"},
                                                        {IdleAnswer::EveryPoll, "iiiiiiii"},
                                                        {IdleAnswer::None, "--------"}};
    order.Drop(~IduUnits());
    for (const auto& [idle, polls] : cases) {
        IduLineTalk other(link, {.pack = PackIDUCommand, .idle = idle}, order);
        EXPECT_EQ(answered(other), polls);
    }

    // Unit 12 of 20: only its group.
    IduLineTalk fromOne(link, {.pack = PackIDUCommand, .idle = IdleAnswer::None, .firstGroup = 1}, order);
    fromOne.RestartCommands();
    EXPECT_EQ(answered(fromOne), "[83]-------");
}
