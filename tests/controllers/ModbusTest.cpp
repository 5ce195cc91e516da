#include "controllers/families/ModbusController.h"
#include "tests/controllers/HubTest.h"

#include <random>

namespace
{
using Texts = std::vector<std::string>;
using State = CoilSteps::State;

class Modbus : public HubTest
{
protected:
    int& Register(int function, int number) { return peer->Registers().values[{function, number}].value; }
    CoilSteps& Steps() { return dynamic_cast<ModbusController&>(*g_Parser.CurrentController()).Steps(); }
    std::string LastRequest() { return HexText(Bytes(peer->m_requests.back().bytes).first(6)); }

    // Until the order has ended and a while longer. The writes: "coil+" on, "coil-" off.
    std::string Finish()
    {
        EXPECT_TRUE(Until(120'000, [&] { return Steps().Now() != State::Running; }));
        Advance(8000);
        std::string writes;
        for (const Peer::Request& write : std::exchange(peer->m_commands, {}))
            writes += Format(writes.empty() ? "%d%c" : " %d%c", write.bytes[3], write.bytes[4] ? '+' : '-');
        return writes;
    }
    void UntilWrites(std::size_t count)
    {
        ASSERT_TRUE(Until(30'000, [&] { return peer->m_commands.size() >= count; }));
    }

    // With a good check, as if the chiller had sent it.
    void Arrive(const char* text, int times = 1)
    {
        PeerBytes bytes;
        ASSERT_TRUE(ReadPeerBytes(text, bytes));
        Frame frame;
        for (const PeerByte& byte : bytes)
            frame.push_back(std::uint8_t(byte.value));
        AddCrc16Modbus(frame);
        while (times-- > 0)
            g_Parser.m_CommPort.Arrive(frame);
        HandleMessages();
        Drain();
    }
};

TEST_F(Modbus, ReadsItsBlocksInARingAndShowsNothingBeforeAllHaveCome)
{
    const struct {
        const char* file;
        Texts reads;
    } cases[] = {
        {"38", {"04 00 01 00 32", "04 00 3C 00 40", "02 00 00 00 7F", "03 00 01 00 64", "03 00 47 00 46"}},
        {"40", {"04 00 01 00 33", "04 00 5B 00 1A", "02 00 00 00 5F", "03 00 01 00 30", "03 00 47 00 18"}},
        {"46", {"04 00 01 00 4E", "04 00 28 00 68", "02 00 00 00 96", "03 00 01 00 3E", "03 00 27 00 6A"}},
    };
    for (const auto& c : cases) {
        StartAnew();
        Connect(c.file);
        Disturb("lose good=1 times=8 01 03"); // the last block
        ASSERT_TRUE(Until(30'000, [&] { return CountRequests(("01 " + c.reads[4]).c_str()) == 8; })) << c.file;
        EXPECT_EQ(Cell(5, 1, 1, 2), "");
        ASSERT_TRUE(Until(30'000, [] { return g_FirstCycleDone == 1; }));
        EXPECT_NEAR(ParseReal(Cell(5, 1, 1, 2)), 12, 0.31);

        peer->m_requests.clear();
        ASSERT_TRUE(Until(5000, [&] { return peer->m_requests.size() >= 10; }));
        for (std::size_t n = 0; n < 10; ++n)
            EXPECT_EQ(HexText(Bytes(peer->m_requests[n].bytes).subspan(1, 5)), c.reads[n % 5]);
    }
}

TEST_F(Modbus, TakesAReplyOnlyForTheReadThatItAnswers)
{
    ConnectAndPoll("38");
    peer->Registers().values[{4, 20}] = {123};
    const struct {
        const char *what, *frame;
    } strangers[] = {
        {"refusal", "01 84 02"},
        {"short", "01 04 02 7F 7F"},
        {"the block before, late", "01 04 64 b43=7F 7F len=103"},
        {"other function", "01 03 80 b43=7F 7F len=131"},
        {"other slave", "02 04 80 b43=7F 7F len=131"},
        {"echo of nothing", "01 05 00 02 FF 00"},
    };
    for (const auto& stranger : strangers) {
        Disturb("lose 01 04 80");
        ASSERT_TRUE(Until(5000, [&] { return LastRequest() == "01 04 00 3C 00 40"; }));
        Arrive(stranger.frame);
        EXPECT_EQ(LinkStatus(), kBadReply) << stranger.what;
        EXPECT_EQ(Cell(4, 1, 3, 2), "62") << stranger.what; // register 80, at bytes 43 and 44
        Advance(500);
        EXPECT_EQ(LastRequest(), "01 04 00 3C 00 40") << stranger.what;
        EXPECT_TRUE(Until(1500, [&] { return LastRequest() == "01 02 00 00 00 7F"; })) << stranger.what;
        EXPECT_EQ(LinkStatus(), kLinkAlive);
    }

    // The copy of a reply is not the next block, which has the same function.
    Disturb("lose 01 04 64");
    ASSERT_TRUE(Until(5000, [&] { return LastRequest() == "01 04 00 01 00 32"; }));
    Arrive("01 04 64 b41=00 63 7F 7F len=103", 2);
    EXPECT_EQ(Cell(5, 1, 1, 2) + " " + Cell(4, 1, 3, 2), "9.9 62");

    for (const auto& [fault, code] : {std::pair{"spoil", kBadLineFrame}, {"delay ms=900", kLinkAlive}}) {
        status.notices.clear();
        g_LinkAlive = 0;
        Disturb(fault);
        Advance(4000);
        EXPECT_GT(Told(code), 0) << fault;
        EXPECT_EQ(Told(kNoAnswer), 0) << fault;
        EXPECT_EQ(Cell(5, 1, 1, 2) + " " + Cell(4, 1, 3, 2), "12.3 62") << fault;
    }
    Arrive("01 04 F0 00");
    EXPECT_GT(Told(kBadChecksum), 0) << "longer than any reply";
}

TEST_F(Modbus, CarriesOutAnOrder)
{
    const CoilActuator &valve = kAbsorptionActuators[0], &purge = kAbsorptionActuators[1],
                       &refrigerant = kAbsorptionActuators[2];
    const struct {
        const char* file; // null: the same chiller goes on
        CoilOrder order;
        const char* writes;
    } cases[] = {
        {"38", {&kTurboActuators[0][0], true, 67}, "2+ 3+ 3+"}, // from 62 in steps of 2
        {nullptr, {&kTurboActuators[0][0], true, 64}, "2+ 4+"},
        {nullptr, {&kTurboActuators[0][0], true, 63}, "2+"},
        {nullptr, {&kTurboActuators[0][0], false}, "2- 2-"},
        {nullptr, {&kTurboActuators[0][1], true, 50}, "161+ 162+"},
        {nullptr, {&kTurboActuators[0][2], true, 8}, "164+ 166+"},
        {nullptr, {&kTurboActuators[0][3], true, 47}, "168+ 169+"},
        {nullptr, {&kTurboActuators[0][4], true, 50}, "171+ 173+"},
        {nullptr, {&kTurboActuators[1][0], true, 60}, "174+ 175+"},
        {nullptr, {&kTurboActuators[1][1], true, 43}, "180+ 182+"},
        {nullptr, {&kTurboActuators[1][2], true, 14}, "183+ 184+"},
        {nullptr, {&kTurboActuators[1][3], true, 41}, "186+ 188+"},
        {nullptr, {&kTurboActuators[1][4], true, 53}, "189+ 190+"},
        {"40", {&valve, true, 60}, "2+ 4+ 4+"}, // from 64
        {nullptr, {&valve, true, 62}, "2- 3+"}, // it is in hand already
        {nullptr, {&purge, true, 1}, "5+ 6+"},
        {nullptr, {&purge, true, 0}, "5- 7+"},
        {nullptr, {&refrigerant, true, 0}, "11+ 13+"},
        {nullptr, {&purge, false}, "5+"},
        {nullptr, {&valve, false}, "2+"},
        {nullptr, {&valve, false}, "2- 2-"},
        {"46", {&refrigerant, true, 1}, "11+ 12+"},
    };
    for (const auto& c : cases) {
        if (c.file) {
            StartAnew();
            g_ChillerActuators.fill(1); // left by another chiller
            ConnectAndPoll(c.file);
        }
        Steps().Start(c.order);
        EXPECT_EQ(Finish(), c.writes);
        EXPECT_EQ(Steps().Now(), State::Done) << c.writes;
        EXPECT_EQ(Told(kNoAnswer), 0);
    }
}

TEST_F(Modbus, AWriteStandsBetweenTwoRoundsAndLeavesTimeToMove)
{
    ConnectAndPoll("40");
    Advance(500);
    Steps().Start({&kAbsorptionActuators[0], true, 70});
    EXPECT_EQ(Finish(), "2+ 3+ 3+ 3+");
    const auto& all = peer->m_requests;
    for (std::size_t n = 1; n + 1 < all.size(); ++n)
        if (all[n].bytes[1] == 5) {
            EXPECT_EQ(HexText(Bytes(all[n - 1].bytes).first(6)), "01 03 00 47 00 18");
            EXPECT_EQ(HexText(Bytes(all[n + 1].bytes).first(6)), "01 04 00 01 00 33");
            EXPECT_GE(all[n + 1].time - all[n].time, 2000);
        }

    g_Parser.Send(kSendMessage, kSendIduCommands);
    Advance(5000);
    EXPECT_EQ(TakeCommands(8), Texts{"01 05 00 00 FF 00 8C 3A"});
}

TEST_F(Modbus, SteppingEndsWhenItLeadsNowhere)
{
    const CoilOrder open = {&kTurboActuators[0][0], true, 100};
    ConnectAndPoll("38");

    peer->Registers().coils[3].amount = 0; // the vane sticks
    Steps().Start(open);
    EXPECT_EQ(Finish(), "2+ 3+ 3+ 3+ 3+ 3+ 3+ 3+ 3+ 3+ 3+");
    EXPECT_EQ(Steps().Now(), State::Stuck);

    peer->Registers().coils[3].amount = 10; // each pulse jumps over the target
    peer->Registers().coils[4].amount = -10;
    Steps().Start({open.actuator, true, 67});
    EXPECT_EQ(Finish(), "2+ 3+ 4+ 3+ 4+ 3+ 4+ 3+ 4+ 3+ 4+");
    EXPECT_EQ(Steps().Now(), State::Stuck);

    g_bDisplayRunning = 0; // no readings, no steps
    Advance(300);
    Steps().Start(open);
    Advance(2000);
    g_bDisplayRunning = 1;
    EXPECT_EQ(Finish(), "");
    EXPECT_EQ(Steps().Now(), State::Blind);

    Steps().Start(open);
    UntilWrites(2);
    Disturb("silence ms=12000");
    const int closed = closedWindows;
    Finish();
    EXPECT_EQ(closedWindows, closed + 1);
    EXPECT_EQ(boxes, Texts{GetText("TXT_COMMANDS_ENDED")});
    EXPECT_TRUE(Until(20'000, [] { return !g_LinkDown; }));
    EXPECT_EQ(Finish(), "");
    EXPECT_EQ(Register(4, 80), 72) << "one pulse, and none when the chiller is back";
}

TEST_F(Modbus, AnActuatorThatStillReportsManualIsNotGivenBack)
{
    ConnectAndPoll("40");
    const CoilOrder giveBack = {&kAbsorptionActuators[0], false};
    const auto key = std::exchange(peer->Registers().coils[2], peer->Registers().coils[3]); // the mode stays
    Register(2, 1) = 1;
    Advance(2000);
    Steps().Start(giveBack);
    EXPECT_EQ(Finish(), "2+");
    EXPECT_EQ(Steps().Now(), State::StillManual);

    peer->Registers().coils[2] = key; // it takes the next CLEAR
    Steps().Start(giveBack);
    EXPECT_EQ(Finish(), "2+");
    EXPECT_EQ(Steps().Now(), State::Done);
}

TEST_F(Modbus, OnlyItsEchoConfirmsAWrite)
{
    ConnectAndPoll("40");
    const CoilOrder pumpOn = {&kAbsorptionActuators[1], true, 1};
    for (const char* instead : {"", "01 85 04", "01 05 00 07 FF 00", "01 05 00 06 00 00"}) {
        Register(2, 4) = 0;
        Advance(2000);
        Disturb("lose 01 05 00 06");
        Steps().Start(pumpOn);
        UntilWrites(2);
        if (*instead)
            Arrive(instead);
        EXPECT_EQ(Finish(), "5+ 6+") << instead;
        EXPECT_EQ(Steps().Now(), State::Unconfirmed) << instead;
    }
    EXPECT_EQ(Told(kNoAnswer), 0);

    // The missing echo of the order before says nothing about the new one.
    Disturb("lose 01 05");
    Steps().Start(pumpOn);
    UntilWrites(1);
    Steps().Start({&kAbsorptionActuators[2], true, 1});
    EXPECT_EQ(Finish(), "5- 11+ 12+");
    EXPECT_EQ(Steps().Now(), State::Done);
}

// An adapter that echoes hands back the write first. A chiller that does not hear it has confirmed nothing.
TEST_F(Modbus, TheEchoOfTheAdapterConfirmsNoWrite)
{
    Connect("40");
    peer->m_echoes = true;
    ASSERT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
    for (const int blocks : {0, 1, 62}) {
        peer->UseBlocks(blocks);
        for (const bool heard : {true, false}) {
            SCOPED_TRACE(Format("blocks %d, heard %d", blocks, heard));
            Register(2, 4) = 0;
            Advance(2000);
            if (!heard)
                Disturb("lose 01 05 00 06");
            Steps().Start({&kAbsorptionActuators[1], true, 1});
            EXPECT_EQ(Finish(), "5+ 6+");
            EXPECT_EQ(Steps().Now(), heard ? State::Done : State::Unconfirmed);
        }
    }
    EXPECT_EQ(Told(kBadReply) + Told(kNoAnswer), 0);
}

TEST_F(Modbus, WildRepliesHarmNobody)
{
    std::mt19937 random(3);
    for (const char* file : {"38", "40", "46"}) {
        StartAnew();
        ConnectAndPoll(file);
        for (int n = 0; n < 300; ++n) {
            peer->Registers().values[{2 + random() % 3, random() % 100}] = {int(random() % 65536)};
            Frame bytes(3 + random() % 260);
            std::ranges::generate(bytes, [&] { return std::uint8_t(random()); });
            if (n % 3) {
                bytes[0] = 1, bytes[1] = std::uint8_t(random() % 7), bytes[2] = std::uint8_t(bytes.size() - 3);
                AddCrc16Modbus(bytes);
            }
            g_Parser.m_CommPort.Arrive(bytes);
            Advance(50);
        }
        const int before = posted;
        EXPECT_TRUE(Until(10'000, [&] { return posted > before && g_LinkAlive; }));
    }
}
} // namespace
