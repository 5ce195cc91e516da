#include "tests/controllers/HubTest.h"

#include "proto/Checks.h"
#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "tests/peer/PeerTerminal.h"

#include <thread>

namespace
{
class Disturbed : public HubTest
{
};

// The hub drops the beginning of a frame that was cut, but no byte that has just come and whose message still waits.
TEST_F(Disturbed, ATickLeavesTheFirstBytesOfAnAnswer)
{
    struct Hub : CProtoParser {
        using CProtoParser::OnTimer;
    };
    constexpr int kTickTimer = 1003;
    ConnectAndPoll("53");
    Disturb("lose times=100 02");
    Advance(2000);
    CRxBuffer& ring = g_Parser.m_CommPort.Ring();
    ASSERT_EQ(ring.GetCount(), 0);
    const std::vector<std::uint8_t> begun = {2, 90, 12, 100, 0, 0, 0, 0};
    g_Parser.m_CommPort.Arrive(begun);
    (g_Parser.*&Hub::OnTimer)(kTickTimer);
    EXPECT_EQ(ring.GetCount(), 8);
    Advance(400);
    EXPECT_EQ(ring.GetCount(), 8);
    Advance(1500);
    EXPECT_EQ(ring.GetCount(), 0) << "its rest never comes";
}

TEST_F(Disturbed, AnAdapterMayPauseWithinAFrame)
{
    for (const char* system : {"53", "24", "31", "38"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        peer->UseBlocks(20, 600);
        Advance(60'000);
        EXPECT_EQ(Told(kNoAnswer), 0);
        StartAnew();
    }
}

// One reply goes wrong. The pages behind it come all the same, polling goes on, and no wrong value is shown.
TEST_F(Disturbed, OneReply)
{
    const struct {
        const char* fault;
        int told; // 0: nothing that the engineer must know
    } cases[] = {
        {"lose 02 .. 29", 0},
        {"spoil 02 .. 29", kBadChecksum},
        {"spoil 02 .. 0C", kBadChecksum},
        {"noise 02 .. 0D", 0},
        {"noise times=20 02", 0},
        {"delay ms=1500 02 .. 0D", 0},
        {"cut 02 .. 0F", 0},
        {"lose 02 .. 0E", kNoAnswer},
        {"spoil 02 .. 0E", kBadChecksum},
        {"cut 02 .. 0E", kNoAnswer},
        {"noise 02 .. 0E", 0},
        {"delay ms=3000 02 .. 0E", 0},
        {"delay ms=6000 02 .. 0E", kNoAnswer},
    };
    for (const char* system : {"53", "58", "59"}) {
        ConnectAndPoll(system);
        const double pressure = ParseReal(Cell(1, 1, 1, 4));
        for (const auto& c : cases) {
            SCOPED_TRACE(std::string(system) + ": " + c.fault);
            status.notices.clear();
            Disturb(c.fault);
            for (int n = 0; n < 120; ++n) {
                Advance(100);
                ASSERT_NEAR(ParseReal(Cell(1, 1, 1, 4)), pressure, 150);
            }
            if (c.told)
                EXPECT_EQ(Told(c.told), 1);
            else
                EXPECT_EQ(Told(kNoAnswer), 0);
            EXPECT_TRUE(status.notices.empty() || LinkStatus() == kLinkAlive);
            EXPECT_EQ(g_LinkAlive, 1);
            peer->m_requests.clear();
            Advance(3000);
            EXPECT_GE(CountRequests("02 08 0C 00 55"), 2);
        }
        TearDown();
        SetUp();
    }
}

TEST_F(Disturbed, AUnitFallsSilentAndComesBack)
{
    for (const char* system : {"53", "57", "59", "53-line", "52-packets"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        status.notices.clear();
        Disturb("silence ms=30000");
        EXPECT_TRUE(Until(15'000, [this] { return LinkStatus() == kNoAnswer; }));
        EXPECT_EQ(g_LinkAlive, 0);
        Advance(10'000);
        EXPECT_EQ(LinkStatus(), kNoAnswer);
        EXPECT_TRUE(Until(25'000, [this] { return LinkStatus() == kLinkAlive; }));
        Advance(10'000);
        EXPECT_EQ(LinkStatus(), kLinkAlive);
        TearDown();
        SetUp();
    }
}

// The end of a burst, then short answers: on a bad line that happens every hour.
TEST_F(Disturbed, AFewLostFramesAreNoLostLink)
{
    for (const char* system : {"53", "52", "57", "58", "59", "51", "61", "49", "31", "32", "48", "36"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        Advance(10'000);
        const bool page14 = CurrentModel().protocol.framing == Framing::Page14;
        Disturb(page14 ? "lose 02 .. 6B" : "lose 02 .. 0E");
        Disturb(page14 ? "lose times=9 02 .. 64" : "lose times=9 02 .. 0B");
        Advance(20'000);
        EXPECT_EQ(view.Count(kViewLinkLost), 0);
        EXPECT_EQ(LinkStatus(), kLinkAlive);
        StartAnew();
    }
}

// Bytes that are no frame show no living unit.
TEST_F(Disturbed, NoiseDoesNotHideASilence)
{
    ConnectAndPoll("53");
    Disturb("silence ms=12000");
    for (int second = 0; second < 30; second += 2) {
        g_Parser.m_CommPort.Arrive(std::vector<std::uint8_t>{0x55});
        Advance(2000);
        if (second == 6)
            EXPECT_TRUE(g_LinkDown && LinkStatus() == kNoAnswer);
        if (second == 24)
            peer->m_requests.clear();
    }
    EXPECT_EQ(LinkStatus(), kLinkAlive);
    EXPECT_GE(CountRequests("02 08 0C"), 3);
}

// The sums of these framings are so short that minutes of noise hold frames that pass, even the page that is expected.
TEST_F(Disturbed, ChanceMakesNoFrame)
{
    for (const char* system : {"6", "17", "6-line", "53-line"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        Disturb("rubbish ms=1800000");
        ASSERT_TRUE(Until(15'000, [] { return g_LinkDown; }));
        status.notices.clear();
        const int before = posted;
        Advance(1'750'000);
        EXPECT_EQ(Told(kLinkAlive), 0);
        EXPECT_EQ(posted, before);
        EXPECT_TRUE(Until(60'000, [] { return !g_LinkDown; }));
        StartAnew();
    }
}

TEST_F(Disturbed, AStrayByteOnTheLineCostsOneFrameAtMost)
{
    for (const char* system : {"24-line", "6-line", "63-line", "53-line"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        peer->UseBlocks(1);
        Advance(10'000);
        for (int n = 0; n < 10; ++n) { // at other places of a frame, and between them
            status.notices.clear();
            g_Parser.m_CommPort.Arrive(std::vector<std::uint8_t>{0xFF});
            Advance(1530);
            EXPECT_EQ(LinkStatus(), kLinkAlive);
            EXPECT_LE(Told(kBadLineFrame), 2);
        }
        StartAnew();
    }
}

TEST_F(Disturbed, AShortFrameCanBeAnotherPage)
{
    Connect("0-line");
    Disturb("other times=20");
    EXPECT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
}

TEST_F(Disturbed, TheMonitorShowsWhatIsSkipped)
{
    const auto received = [this] {
        AdvanceTime(clock, 1000);
        std::vector<std::string> texts;
        for (ITEM_MSG item; g_ItemQueue.Pop(item);)
            if (item.nGroup == 17 && item.nCode == int(Passed::In) && !item.text.starts_with("56 "))
                texts.push_back(item.text);
        return texts;
    };
    for (const char* system : {"35", "53", "6", "38", "24-line", "53-packets"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        EXPECT_EQ(received(), std::vector<std::string>());
        g_Parser.m_CommPort.Arrive(std::vector<std::uint8_t>{0xEE, 0x0F, 0xA1});
        EXPECT_EQ(received(), std::vector<std::string>{"ee f a1  :[3] "});

        for (int n = 0; n < 200; ++n) {
            g_Parser.m_CommPort.Arrive(std::vector<std::uint8_t>(1000, 0xEE));
            HandleMessages();
        }
        const std::vector<std::string> flood = received();
        ASSERT_FALSE(flood.empty());
        EXPECT_LE(flood.size(), 10u);
        EXPECT_LT(flood[0].size(), 1000u);
        StartAnew();
    }
}

// The page before the rubbish has had its follow-up.
TEST_F(Disturbed, RubbishBringsNoStormOfRequests)
{
    ConnectAndPoll("53");
    g_Parser.RequestOduInfo();
    Disturb("lose times=9999 02");
    Advance(100);
    peer->m_requests.clear();
    for (int n = 0; n < 20; ++n) {
        g_Parser.m_CommPort.Arrive(std::vector<std::uint8_t>(62, 0xAA));
        Advance(150);
    }
    EXPECT_GT(Told(kBadChecksum), 0);
    EXPECT_EQ(CountRequests("02"), 0);
}

TEST_F(Disturbed, AnAdapterThatComesBackIsToldItsSpeed)
{
    ConnectAndPoll("53");
    line->Unplug();
    Advance(3000);
    peer->m_adapterCommands.clear();
    peer->m_requests.clear();
    line->m_plugged = true;
    ASSERT_TRUE(Until(5000, [] { return g_LinkAlive; }));
    ASSERT_EQ(peer->m_adapterCommands.size(), 1u);
    EXPECT_EQ(peer->m_adapterCommands[0].bytes, BuildAdapterCommand(9600, 0));
    EXPECT_GE(peer->m_requests.at(0).time, peer->m_adapterCommands[0].time + 500);

    // So is one that the engineer chooses after the first has gone.
    line->Unplug();
    Advance(100);
    line->m_plugged = true;
    g_Setup.Port = "/dev/other";
    g_Parser.ReopenPort();
    EXPECT_EQ(peer->m_adapterCommands.size(), 2u);
}

// Of a page that has not come the decoder has zeros: mode OFF, 220 degrees outdoors.
TEST_F(Disturbed, NoValueComesFromNothing)
{
    const auto mode = [this] { return Cell(6, 1, 1, 1); };
    const auto air = [this](int unit) { return Cell(5, 1, 1, 2 + unit); };
    Connect("53");
    Disturb("lose times=8 02 .. 0C 64");
    Disturb("lose times=16 02 .. 0C 65");
    ASSERT_TRUE(Until(20'000, [this] { return CountRequests("02 08 0C") == 8; }));
    EXPECT_EQ(mode() + air(0) + air(1), "");
    EXPECT_EQ(g_FirstCycleDone, 0);
    EXPECT_NE(Cell(2, 1, 1, 6), ""); // the indoor units do not wait for ever

    ASSERT_TRUE(Until(20'000, [this] { return CountRequests("02 08 0C") == 12; }));
    EXPECT_EQ(mode(), "1");
    EXPECT_NEAR(ParseReal(air(0)), 35, 1);
    EXPECT_EQ(air(1), "");
    ASSERT_TRUE(Until(20'000, [&] { return !air(1).empty(); }));
    EXPECT_NEAR(ParseReal(air(1)), 35, 1);

    // The main page also posts what the pages of the drives fill.
    StartAnew();
    Connect("53");
    Disturb("lose times=2 02 .. 0D 64");
    ASSERT_TRUE(Until(20'000, [&] { return !air(0).empty(); }));
    EXPECT_GE(CountRequests("02 08 0C"), 3);
}

TEST_F(Disturbed, EachFamilyWaitsForAllItsPages)
{
    // The engine stands in the fifth page of a gas heat pump on the line.
    Connect("63-line");
    Disturb("lose 58 05");
    ASSERT_TRUE(Until(60'000, [this] { return !Cell(4, 1, 2, 2).empty(); }));
    EXPECT_NEAR(ParseReal(Cell(4, 1, 2, 2)), 0x734, 9);

    // A drive page of the first module posts the sensors of the second.
    StartAnew();
    Connect("55");
    Disturb("lose times=100 02 .. 0C 65");
    ASSERT_TRUE(Until(60'000, [this] { return CountRequests("02 08 0C") == 8; }));
    EXPECT_NEAR(ParseReal(Cell(5, 1, 1, 2)), 33, 1);
    EXPECT_EQ(Cell(5, 1, 1, 3), "");
}

TEST_F(Disturbed, OnlySomeClassesTellOfALineFullOfRubbish)
{
    for (const auto& [system, told] : {std::pair{"57-line", 1u}, {"51-line", 0u}}) {
        ConnectAndPoll(system);
        Disturb("spoil times=15");
        Disturb("spoil good=16 times=15"); // a single good frame may be noise
        Advance(15'000);
        EXPECT_EQ(boxes.size(), told) << system;
        StartAnew();
    }
}

// The line knows 1200 baud only, so the probe for packets must give way.
TEST_F(Disturbed, TheProbeForPacketsEndsAfterSixSeconds)
{
    Connect("53-line");
    ASSERT_TRUE(Until(10'000, [] { return g_Setup.nBaudRate == 9600; }));
    ASSERT_TRUE(Until(12'000, [] { return g_Setup.nBaudRate == 1200; }));
    Advance(20'000);
    EXPECT_EQ(g_Setup.nBaudRate, 1200);
    EXPECT_EQ(LinkStatus(), kLinkAlive);
}

TEST_F(Disturbed, ALineThatWasQuietDuringTheProbeIsProbedAgain)
{
    for (const auto& [system, baud] : {std::pair{"25-packets", 9600}, {"25-line", 1200}}) {
        SCOPED_TRACE(system);
        Connect(system);
        ASSERT_TRUE(Until(10'000, [] { return g_Parser.CurrentController() != nullptr; }));
        Disturb("silence ms=15000");
        ASSERT_TRUE(Until(15'000, [] { return g_Setup.bBaudSwitched; }));
        ASSERT_EQ(g_Setup.nBaudRate, 1200);
        std::array<std::uint8_t, 20> chance = {0xE1}; // one frame proves nothing
        SetPacket20Sums(chance);
        g_Parser.m_CommPort.Arrive(chance);
        EXPECT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
        EXPECT_EQ(g_Setup.nBaudRate, baud);

        // A speed that has brought frames stays.
        const int opened = line->m_opened;
        Disturb("rubbish ms=30000");
        Advance(45'000);
        EXPECT_EQ(line->m_opened, opened);
        EXPECT_EQ(LinkStatus(), kLinkAlive);
        StartAnew();
    }
}

// At the wrong speed packets are rubbish. That is not the fault of the wiring.
TEST_F(Disturbed, TheLineIsBlamedOnlyAfterTheSecondProbe)
{
    for (const auto& [fault, told] : {std::pair{"silence ms=20000", 0u}, {"rubbish ms=90000", 1u}}) {
        SCOPED_TRACE(fault);
        ConnectAndPoll("53-packets");
        Disturb(fault);
        ASSERT_TRUE(Until(30'000, [] { return g_LinkDown; }));
        ChooseModel();
        g_Parser.m_CommPort.Arrive(std::vector<std::uint8_t>{0xFF});
        ASSERT_TRUE(Until(15'000, [] { return g_Setup.bBaudSwitched; }));
        ASSERT_EQ(g_Setup.nBaudRate, 1200);
        EXPECT_TRUE(Until(150'000, [] { return !g_LinkDown; }));
        EXPECT_EQ(boxes.size(), told);
        StartAnew();
    }
}

// On a noisy line it goes on for hours.
TEST_F(Disturbed, TheProbeDoesNotHoldUpTheWindows)
{
    struct : Receiver {
        std::int64_t last = NowMs(), longest = 0;
        void OnTimer(int) override { longest = std::max(longest, NowMs() - std::exchange(last, NowMs())); }
    } window;
    ConnectAndPoll("53-packets");
    Disturb("rubbish ms=90000");
    ASSERT_TRUE(Until(30'000, [] { return g_LinkDown; }));
    ChooseModel();
    window.last = NowMs();
    window.SetTimer(1, 20);
    const int opened = line->m_opened;
    Advance(60'000);
    EXPECT_GE(line->m_opened, opened + 6);
    EXPECT_LT(window.longest, 300);
}

TEST_F(Disturbed, AnotherModelWhileFramesArrive)
{
    ConnectAndPoll("53");
    const struct {
        const char *family, *model;
        ProtocolKind kind;
    } models[] = {{"Aeris Kesto", "Aeris 5", ProtocolKind::Vanta5AR},
                  {"Refrigeration", "Vanta Jorin", ProtocolKind::VantaJorin},
                  {"Aeris H/R", "Aeris 5 HR", ProtocolKind::Kadri5},
                  {"Aeris H/P", "Aeris IV", ProtocolKind::Vanta4}, // of another link
                  {"Aeris H/P", "Aeris 5", ProtocolKind::Vanta5}};
    for (const auto& m : models) {
        SCOPED_TRACE(m.model);
        AdvanceTime(clock, 333); // in the middle of a burst
        g_IduEevTable.aGroupCode[0] = 0;
        RaiseEevRequest(EevKind::Original);
        SetModelByName(m.family, m.model);
        // Until the new objects are there, nobody takes the frames.
        EXPECT_EQ(g_Parser.CurrentController(), nullptr);
        Advance(1000);
        EXPECT_EQ(peer->m_commands.size(), 0u);
        const int closed = closedWindows;
        g_Parser.CreateModelObjects();
        EXPECT_EQ(closedWindows, closed + 1);
        EXPECT_FALSE(AnyControlRequest());
        EXPECT_NE(g_Parser.CurrentController(), nullptr);
        if (m.kind != ProtocolKind::Vanta4) {
            Advance(6000);
            EXPECT_EQ(LinkStatus(), kLinkAlive);
        }
        peer->m_complaints.clear(); // requests of the other link
    }
    const int closed = closedWindows;
    g_Parser.CreateModelObjects(); // the same model, but new objects
    EXPECT_EQ(closedWindows, closed + 1);
}

// The settings of the link are then those of the recording.
TEST_F(Disturbed, APortThatClosesWhileARecordingPlays)
{
    ConnectAndPoll("53");
    const SETUP_INFO own = g_Setup;
    g_bPlayback = 1;
    SetModelByName("Aeris H/P", "Aeris IV"); // of a slower link
    g_Parser.m_CommPort.Close();
    Advance(10'000);
    SetModelByName(own.Model1, own.Model2);
    g_Setup = own;
    g_bPlayback = 0;
    Advance(10'000);
    EXPECT_EQ(g_LinkAlive, 1);
}

// An adapter at a real terminal, in real time.
TEST_F(Disturbed, TheAdapterIsPulledOutAndPutBack)
{
    SetClock(nullptr);
    PeerSystem system;
    ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, "tests/peer/57.peer")), "");
    SetModelByName("Aeris Kesto", "Aeris 5");
    g_Setup.Ref = "R410A";
    g_Setup.Port = home / "port";
    Peer unit(std::move(system));
    PeerTerminal terminal(unit, g_Setup.Port);
    ASSERT_TRUE(terminal.Plug());
    std::atomic<int> plugged = 1, wanted = 1;
    std::jthread far([&](std::stop_token stop) {
        while (!stop.stop_requested()) {
            if (wanted != plugged) {
                wanted ? void(terminal.Plug()) : terminal.Unplug();
                plugged = wanted.load();
            }
            plugged ? terminal.Serve(20) : Pause(20);
        }
    });
    const auto until = [this](int ms, const std::function<bool()>& done) {
        const std::int64_t end = NowMs() + ms;
        while (!done() && NowMs() < end) {
            HandleMessages();
            Drain();
            Pause(5);
        }
        return done();
    };
    g_Parser.Start(*this, factories);
    EXPECT_TRUE(until(10'000, [this] { return !Cell(1, 1, 1, 4).empty() && g_LinkAlive; }));
    for (int again = 0; again < 2; ++again) {
        wanted = 0;
        EXPECT_TRUE(until(3000, [this] { return LinkStatus() == kNoPort; }));
        EXPECT_FALSE(g_Parser.m_CommPort.IsOpen());
        until(1500, [] { return false; });
        wanted = 1;
        EXPECT_TRUE(until(5000, [this] { return LinkStatus() == kLinkAlive; }));
        EXPECT_TRUE(g_Parser.m_CommPort.IsOpen());
    }
    g_Parser.Stop();
    far.request_stop();
    far.join();
    EXPECT_EQ(unit.m_complaints, std::vector<std::string>());
    EXPECT_EQ(unit.m_commands.size(), 0u);
}
} // namespace
