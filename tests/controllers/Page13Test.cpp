#include "tests/controllers/HubTest.h"

#include "controllers/families/Page13Frames.h"
#include "proto/CommandState.h"
#include "proto/TransferState.h"

#include <random>

namespace
{
using namespace Type;

using Texts = std::vector<std::string>;

// Their outdoor units have three pages, all others four.
constexpr int kThreePages[] = {AerisII_MM, AerisII_MS, HighTemp, Pixo,       NeritS,
                               NeritII,    NeritII_HR, OrbelIII, OrbelIII_3P};

struct System {
    int type, odu, idu, hru;
    bool oneAPage;
};

class Page13 : public HubTest
{
protected:
    // A unit that has all pages of the largest system, with hardly anything on them but indoor units that cool.
    void ConnectMade(const System& s)
    {
        const ModelType& model = GetModelType(s.type);
        const bool four = !std::ranges::count(kThreePages, s.type);
        const int firstIdu = four ? 21 : 16, step = s.oneAPage ? 1 : 2;
        std::string text = Format("framing page13\nsetting Model1=%s\nsetting Model2=%s\nsetting Connect=ODU\n"
                                  "setting Ref=R410A\non 00\nsend 64 b%d=%s\n",
                                  model.family, model.model, four ? 15 : 13, s.oneAPage ? "80" : "00");
        const auto on = [&](int page, int first, int second) {
            text += Format("on %02X\nsend %02X 0D 09 b8=%02X 0D 09\n", page, first, s.oneAPage ? 0 : second);
        };
        for (int page = 1; page < firstIdu; ++page) {
            const int ofUnit = four ? 4 : 3;
            const bool isSensors = page < 4 * ofUnit && page % ofUnit == 1;
            text += Format("on %02X\nsend %02X%s\n", page, 100 + page, isSensors ? " b6=60" : "");
        }
        for (int n = 1; n <= s.idu; n += step)
            on(firstIdu + (n - 1) / step, n % 64, (n + 1) % 64);
        for (int n = 1; n <= s.hru; n += step)
            on((s.oneAPage ? 91 : 41) + (n - 1) / step, 64 + n, 65 + n);
        PeerSystem system;
        ASSERT_EQ(system.Read(text), "");
        Connect(system);
        ASSERT_TRUE(Until(10'000, [] { return g_Parser.CurrentController() != nullptr; }));
        g_System.UnitOfODU = s.odu;
        g_System.UnitOfIDU = s.idu;
        g_System.UnitOfHRU = s.hru;
    }

    // The pages of the next whole cycle: "100-102 112".
    std::string Cycle()
    {
        peer->m_requests.clear();
        EXPECT_TRUE(Until(120'000, [this] { return CountRequests("00") >= 2; }));
        std::vector<int> pages;
        for (const Peer::Request& request : peer->m_requests)
            if (!pages.empty() || request.bytes[0] == 0)
                pages.push_back(100 + request.bytes[0]);
        if (!pages.empty())
            pages.erase(std::find(pages.begin() + 1, pages.end(), 100), pages.end());
        std::string text;
        for (std::size_t first = 0, last = 0; first < pages.size(); first = ++last) {
            while (last + 1 < pages.size() && pages[last + 1] == pages[last] + 1)
                ++last;
            text += first == last ? Format(" %d", pages[first]) : Format(" %d-%d", pages[first], pages[last]);
        }
        return std::string(Trim(text));
    }

    // Commands without the page that they ask for. Each has moved the cycle on as a poll does.
    Texts Sent()
    {
        Texts all;
        for (const Peer::Request& command : std::exchange(peer->m_commands, {}))
            all.push_back((command.bytes[0] & 0x80 ? "+ " : "") + HexText(Bytes(command.bytes).subspan(1, 11)));
        EXPECT_EQ(Told(kBadReply), 0);
        return all;
    }

    // The first field of each line of the black box after its head.
    std::string Records(std::size_t headLines)
    {
        const std::string text = ReadWholeFile(home / "report.CSV").value_or("");
        RemoveFile(home / "report.CSV");
        const auto lines = Split(text, '\n');
        if (lines.size() <= headLines)
            return "no head";
        std::string numbers;
        for (std::size_t n = headLines; n + 1 < lines.size(); ++n) {
            EXPECT_EQ(std::ranges::count(lines[n], ','), std::ranges::count(lines[headLines - 1], ','));
            numbers += std::string(lines[n].substr(0, lines[n].find(','))) + " ";
        }
        return numbers;
    }

    void ExpectPollingFromTheStart()
    {
        EXPECT_FALSE(AnyTransfer());
        const auto& all = peer->m_requests;
        const auto last = std::find_if(all.rbegin(), all.rend(), [](const auto& r) { return r.bytes[1] != 0xAA; });
        ASSERT_TRUE(last != all.rbegin() && last != all.rend());
        EXPECT_EQ(last.base()->bytes[0], 0);
        EXPECT_LT(last.base()->time - last->time, 1200);
    }
};

TEST_F(Page13, TheCycleReachesEveryUnit)
{
    // clang-format off
    const std::pair<System, const char*> cases[] = {
        {{AerisII_MM,  1, 10,  0, true},  "100-102 112-125"},
        {{AerisII_MM,  1, 15,  0, true},  "100-102 112-113 116-130"},
        {{AerisII_MM,  2, 16,  0, true},  "100-105 112-113 116-131"},
        {{AerisII_MS,  3, 30,  0, false}, "100-108 112-114 116-130"},
        {{AerisII_MS,  1, 50,  0, false}, "100-102 112-140"},
        {{HighTemp,    1,  1,  0, true},  "100-102 112 116"},
        {{Pixo,        1, 20,  0, true},  "100-102 112-113 116-135"},
        {{Pixo,        1,  7,  0, false}, "100-102 112 116-119"},
        {{NeritS,      1, 64,  0, true},  "100-102 112-179"},
        {{NeritS,      1, 64,  0, false}, "100-102 112-147"},
        {{NeritII,     3, 15,  0, false}, "100-108 112-113 116-123"},
        {{NeritII,     1,  1,  0, false}, "100-102 112 116"},
        {{NeritII_HR,  1, 16,  0, true},  "100-102 112-113 116-131"},
        {{NeritII_HR,  1, 16,  0, false}, "100-102 112-113 116-123"},
        {{NeritII_HR,  2,  1,  3, true},  "100-105 112 116 191-193"},
        {{NeritII_HR,  1,  1,  3, false}, "100-102 112 116 141-142"},
        {{NeritII_HR,  3, 50, 16, true},  "100-108 112-165 191-206"},
        {{NeritII_HR,  3, 50, 16, false}, "100-108 112-148"},
        {{Package,     2,  1,  0, true},  "100-107 116 121"},
        {{QTC,         1,  1,  0, true},  "100-103 116 121"},
        {{Jorin,       2, 64,  0, true},  "100-107 116-184"},
        {{Orbel,       2, 31,  0, true},  "100-107 116-118 121-151"},
        {{Orbel,       1,  7,  0, false}, "100-103 116 121-124"},
        {{OrbelIII,    1, 16,  0, false}, "100-102 112-113 116-123"},
        {{OrbelIII_3P, 1, 15,  0, true},  "100-102 112-113 116-130"},
        {{AerisIII_HR, 4, 64,  5, true},  "100-184"},
        {{AerisIII,    1, 50,  0, false}, "100-103 116-119 121-145"},
    };
    // clang-format on
    for (const auto& [system, pages] : cases) {
        SCOPED_TRACE(Format("type %d: %s", system.type, pages));
        g_bOneIduPerPage = !system.oneAPage; // of the unit before
        ConnectMade(system);
        ASSERT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
        EXPECT_EQ(Cycle(), pages);
        EXPECT_EQ(Told(kBadReply), 0);
        // The last one has reached the table, but for the Orbel in pairs.
        EXPECT_EQ(g_IduStatus[system.idu].runMode == IduMode::Cool, system.type != Orbel || system.oneAPage);
        EXPECT_EQ(CountRequests(system.type == NeritII_HR ? ".. AA 00 07" : ".. AA 00 06"),
                  int(peer->m_requests.size()));
        StartAnew();
    }
}

TEST_F(Page13, SevenRepliesOnlyStartTheConversation)
{
    Connect("6");
    ASSERT_TRUE(Until(20'000, [this] { return CountRequests("01 AA") > 0; }));
    EXPECT_EQ(CountRequests("00 AA"), 8);
    EXPECT_EQ(Told(kSuspended), 7);
    EXPECT_EQ(LinkStatus(), kLinkAlive);
}

TEST_F(Page13, NoValueIsShownBeforeItsPage)
{
    Connect("6");
    Disturb("lose times=2 68"); // the sensors of the second unit
    ASSERT_TRUE(Until(30'000, [this] { return CountRequests("04 AA") == 2; }));
    EXPECT_EQ(Cell(5, 1, 1, 2), "");
    EXPECT_FALSE(g_Parser.CurrentController()->HasValues());
    ASSERT_TRUE(Until(30'000, [this] { return !Cell(5, 1, 1, 3).empty(); }));
    EXPECT_EQ(Cell(5, 1, 1, 3), Cell(5, 1, 1, 2)); // the same air
}

TEST_F(Page13, AWrongPageIsAskedForAgainButNotForEver)
{
    ConnectAndPoll("6");
    peer->m_requests.clear();
    Disturb("other times=2 66");
    Disturb("other times=6 05"); // the last page of the cycle
    Advance(10'000);
    EXPECT_EQ(Told(kBadReply), 8);
    EXPECT_EQ(Cycle(), "100-105 112 116-118");
}

// Their values may go. All others go on at nearly the usual pace, the link stays, and who returns is soon heard.
TEST_F(Page13, ASilentPageCostsOnlyItsOwnValues)
{
    const struct {
        System system;
        const char* fault;
        std::vector<int> silent; // what begins their pages
    } cases[] = {
        {{NeritII, 1, 10, 0, true}, "lose", {4}},
        {{NeritII, 1, 10, 0, true}, "lose", {10}}, // the last of the cycle
        {{NeritII, 1, 10, 0, true}, "lose", {2, 4, 5, 6, 9}},
        {{NeritII, 1, 10, 0, true}, "other", {2, 4, 5, 6, 9}},
        {{NeritII, 2, 10, 0, false}, "lose", {103, 104, 105}}, // slave
        {{Orbel, 2, 10, 0, true}, "lose", {104, 105, 106, 107}},
        {{AerisIII_HR, 1, 10, 3, true}, "lose", {64 + 2}}, // heat-recovery unit
        {{AerisIII, 1, 50, 0, true}, "lose", {35, 36, 37}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(Format("type %d, %s %d", c.system.type, c.fault, c.silent[0]));
        ConnectMade(c.system);
        peer->UseBlocks(1);
        ASSERT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
        const std::string whole = Cycle();
        const auto rounds = [this] {
            peer->m_requests.clear();
            Advance(60'000);
            return CountRequests("01 AA");
        };
        const int usual = rounds();
        for (const int page : c.silent)
            Disturb(Format("%s times=100000 %02X", c.fault, page));
        status.notices.clear();
        Advance(10'000); // it is found out
        EXPECT_GE(rounds(), usual * 8 / 10);
        EXPECT_EQ(Told(kNoAnswer), 0);
        EXPECT_FALSE(g_LinkDown);

        peer->Heal();
        Advance(18'000); // two rounds of the largest
        EXPECT_EQ(Cycle(), whole);

        Disturb("lose times=100000");
        EXPECT_FALSE(Until(5000, [] { return g_LinkDown; }));
        EXPECT_EQ(LinkStatus(), kNoAnswer);
        EXPECT_TRUE(Until(1500, [] { return g_LinkDown; }));
        StartAnew();
    }
}

TEST_F(Page13, LostFramesCostNoSeconds)
{
    ConnectMade({AerisIII, 1, 40, 0, true});
    peer->UseBlocks(1);
    ASSERT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
    std::mt19937 random(5);
    for (int reply = 0; reply < 2000; ++reply)
        if (random() % 20 == 0)
            Disturb(Format("lose good=%d", reply));
    peer->m_requests.clear();
    status.notices.clear();
    Advance(240'000);
    EXPECT_GE(CountRequests("01 AA"), 40); // 57 on a good line
    EXPECT_EQ(Told(kNoAnswer), 0);
}

// Nor values. A silent page must not have to wait for those of units that are gone.
TEST_F(Page13, ABadLineSilencesNoUnit)
{
    const struct {
        System system;
        int dead;             // each of so many indoor units
        unsigned lostPercent; // 0: two frames of each of the others
    } cases[] = {{{21, 4, 64, 16, true}, 100, 10}, {{22, 2, 40, 0, true}, 2, 10}, {{22, 2, 40, 0, true}, 2, 0}};
    for (const auto& [system, dead, lostPercent] : cases) {
        SCOPED_TRACE(system.type);
        ConnectMade(system);
        peer->UseBlocks(1);
        ASSERT_TRUE(Until(120'000, [] { return g_FirstCycleDone == 1; }));
        peer->m_lostPercent = lostPercent;
        for (int n = 1; n <= system.idu; ++n)
            if (n % dead == 0 || lostPercent == 0)
                Disturb(Format("lose times=%d %02X", n % dead == 0 ? 1'000'000 : 2, n % 64));
        int silent = 0; // seconds, all together
        for (int second = 0; second < 1800; ++second) {
            Advance(1000);
            for (int n = 0; n < system.odu; ++n)
                silent += IsSilent(OduId(n));
            for (int n = 1; n <= system.idu; ++n)
                silent += n % dead != 0 && IsSilent(IduId(n));
        }
        EXPECT_EQ(silent, 0);
        EXPECT_FALSE(g_LinkDown);
        StartAnew();
    }
}

// The unit would not hear it either.
TEST_F(Page13, NoCommandGoesOutIntoASilence)
{
    ConnectAndPoll("6");
    Disturb("silence ms=3000");
    Advance(1000);
    g_IDUCommand[0] = {1, 24, 2, 0, 3};
    g_Parser.Send(kSendMessage, kSendIduCommands);
    Advance(1500);
    EXPECT_EQ(peer->m_commands.size(), 0u);
    Advance(2500);
    EXPECT_EQ(TakeCommands().size(), 2u);
}

TEST_F(Page13, ASlowUnitIsWaitedFor)
{
    ConnectMade({AerisIII, 1, 40, 0, true});
    Disturb("delay ms=900 times=100000");
    ASSERT_TRUE(Until(180'000, [] { return g_FirstCycleDone == 1; }));
    EXPECT_EQ(g_IduStatus[40].runMode, IduMode::Cool);
    status.notices.clear();
    Advance(60'000);
    EXPECT_EQ(LinkStatus(), 0);
}

// Whether a new request ends its answer or waits for it.
TEST_F(Page13, AUnitThatBecomesSlowerIsWaitedForToo)
{
    for (const bool finishes : {false, true})
        for (const int ms : {450, 520, 1200, 2500}) {
            SCOPED_TRACE(Format("%d ms, finishes %d", ms, finishes));
            ConnectMade({NeritII, 2, 10, 0, true});
            peer->UseBlocks(1);
            peer->m_finishesBursts = finishes;
            ASSERT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
            const auto rounds = [this] {
                peer->m_requests.clear();
                status.notices.clear();
                Advance(60'000);
                EXPECT_EQ(status.notices.size(), 0u);
                return CountRequests("01 AA");
            };
            const int usual = rounds();
            Disturb(Format("delay ms=%d times=1000000", ms));
            Advance(240'000);
            EXPECT_GE(rounds(), ms < 2000 ? 2 : 1);
            for (int n = 1; n <= 10; ++n)
                EXPECT_TRUE(IsCurrent(IduId(n))) << n;

            peer->Heal();
            Advance(10'000);
            EXPECT_GE(rounds(), usual * 9 / 10);
            Disturb("lose good=10"); // nor is a lost frame waited for so long any more
            Disturb("lose good=40");
            EXPECT_GE(rounds(), usual * 8 / 10);
            StartAnew();
        }
}

// The address of an indoor unit has six bits, and page 100 looks like unit 36.
TEST_F(Page13, NoLatePageBecomesAnIndoorUnit)
{
    ConnectMade({AerisIII, 1, 40, 0, true});
    ASSERT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
    ASSERT_EQ(g_IduStatus[36].runMode, IduMode::Cool);
    peer->m_finishesBursts = true;
    peer->m_requests.clear();
    Disturb("lose times=100000 23"); // unit 35, and then the answer that shows whether the link lives
    ASSERT_TRUE(Until(20'000, [this] { return CountRequests("37 AA") == 1; }));
    Disturb("delay ms=700 times=2 64");
    EXPECT_FALSE(Until(20'000, [] { return g_IduStatus[36].runMode != IduMode::Cool; }));
    EXPECT_GE(CountRequests("00 AA"), 8);
}

// While one is silent for long, others fall silent now and then.
TEST_F(Page13, AUnitThatIsBackIsHeardSoonAlthoughOthersHaveJustGone)
{
    ConnectMade({NeritII, 1, 12, 0, true});
    peer->UseBlocks(1);
    ASSERT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
    constexpr int kThird = 3;
    std::vector<int> silent = {kThird};
    peer->m_loses = [&](Bytes frame) { return std::ranges::count(silent, frame[0]) > 0; };
    Advance(60'000);
    for (int next = 5; next <= 12; ++next) {
        SCOPED_TRACE(next);
        g_IduStatus[kThird].runMode = IduMode::Unknown;
        silent = {next};
        EXPECT_TRUE(Until(8000, [] { return g_IduStatus[kThird].runMode == IduMode::Cool; }));
        silent = {kThird};
        Advance(30'000);
    }
}

TEST_F(Page13, UnitsThatAreEnteredButNotThereDoNotCostTheLink)
{
    ConnectMade({NeritII, 1, 16, 0, true});
    peer->UseBlocks(1);
    ASSERT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
    for (int unit = 3; unit <= 15; ++unit)
        Disturb(Format("other times=1000 %02X", unit));
    g_IduStatus[16] = {};
    status.notices.clear();
    EXPECT_FALSE(Until(40'000, [] { return g_LinkDown; }));
    EXPECT_EQ(Told(kNoAnswer), 0);
    EXPECT_EQ(g_IduStatus[16].runMode, IduMode::Cool);

    Disturb("other times=1000"); // no page is the right one
    EXPECT_TRUE(Until(12'000, [] { return g_LinkDown; }));
}

TEST_F(Page13, NoiseDoesNotKeepItFromAskingAgain)
{
    ConnectAndPoll("5");
    Disturb("lose");
    Advance(500);
    peer->m_requests.clear();
    for (int n = 0; n < 8; ++n) {
        g_Parser.m_CommPort.Arrive(std::vector<std::uint8_t>(9, 0xF7));
        Advance(500);
    }
    EXPECT_FALSE(peer->m_requests.empty());
    EXPECT_EQ(Cycle(), "100-102 112 116-119");
    EXPECT_EQ(LinkStatus(), kLinkAlive);
}

TEST_F(Page13, NoiseDoesNotUseUpTheStart)
{
    ConnectMade({NeritII, 1, 8, 0, true});
    Disturb("rubbish ms=20000");
    ASSERT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
    EXPECT_EQ(Told(kSuspended), 7);
    EXPECT_EQ(g_IduStatus[8].runMode, IduMode::Cool);
}

// The watchdog and the repeated request have the same period, so whatever falls together once does so for ever.
TEST_F(Page13, TheWatchdogCutsNoReply)
{
    for (int pages = 1; pages <= 10; ++pages) { // each moves the request against the tick
        SCOPED_TRACE(pages);
        ConnectAndPoll("6");
        peer->UseBlocks(1);
        Disturb(Format("spoil good=%d times=15", pages));
        ASSERT_TRUE(Until(12'000, [] { return g_LinkDown; }));
        EXPECT_TRUE(Until(15'000, [] { return !g_LinkDown; }));
        StartAnew();
    }
}

TEST_F(Page13, CommandsTakeThePlaceOfPolls)
{
    for (const char* system : {"0", "4", "5", "6", "7", "14", "16", "17", "18", "19", "21", "22"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        Address(GroupOfTen(0) | GroupOfTen(6), {.nSelected = 1});
        g_IDUCommand[0] = {1, 24, 2, 0, 3};  // cooling
        g_IDUCommand[8] = {1, 26, 0, 0, 3};  // stop
        g_IDUCommand[63] = {1, 30, 3, 0, 1}; // heating
        g_Parser.Send(kSendMessage, kSendIduCommands);
        g_IDUCommand[0].nMode = 3; // not sent
        g_IduEevTable.aEntry[9] = {1, 0x196};
        g_IduEevTable.aGroupCode[0] = 1;
        RaiseEevRequest(EevKind::Original);
        RaiseEevRequest(EevKind::Correction);
        Advance(2000);
        const std::string first = "+ BB 00 B9 07 07 07 07 07 07 07 0B", last = "+ 88 07 07 07 07 DF 00 00 00 00 00";
        const std::string valves = " 08 02 00 96 00 00 00 00 00 00";
        EXPECT_EQ(Sent(),
                  (Texts{first, first, last, last, "F1" + valves, "F1" + valves, "E1" + valves, "E1" + valves}));
        EXPECT_FALSE(AnyControlRequest());
        EXPECT_EQ(g_IduStatus[1].runMode, IduMode::Cool);
        if (g_System.UnitOfIDU > 1)
            EXPECT_EQ(g_IduStatus[2].runMode, IduMode::Stop);

        Controller& controller = *g_Parser.CurrentController();
        for (const EevKind kind : {EevKind::Pulse, EevKind::FanSpeed, EevKind::DrainPump})
            EXPECT_FALSE(controller.Serves(kind));
        Address({}, {});
        g_Parser.Send(kSendMessage, kSendIduCommands);
        g_OduControlPending = 1; // without frames
        Advance(1000);
        EXPECT_EQ(Sent(), Texts());

        controller.m_OduCtrl.slots[0] = {true, {0x77, 0xAA, 1, 6, 4, 5, 6, 7, 8, 9, 10, 11}};
        controller.m_OduCtrl.slots[1] = {true, {0, 0xAB, 2}};
        controller.m_OduCtrl.count = 2;
        const std::string pages = Cycle();
        g_OduControlPending = 0;
        const Texts forced = Sent();
        ASSERT_GT(forced.size(), 4u);
        for (std::size_t n = 0; n < forced.size(); ++n)
            EXPECT_EQ(forced[n], n % 2 ? "AB 02 00 00 00 00 00 00 00 00 00" : "AA 01 06 04 05 06 07 08 09 0A 0B");
        EXPECT_EQ(Cycle(), pages);
        StartAnew();
    }
}

TEST_F(Page13, TheLineIsAnsweredOnlyWithCommands)
{
    for (const char* system : {"6-line", "22-line"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        EXPECT_EQ(peer->m_requests.size(), 0u);
        EXPECT_EQ(g_IduStatus[5].runMode, IduMode::Cool);
        g_IDUCommand[0] = {1, 24, 2, 0, 3};
        g_IDUCommand[5] = {1, 20, 3, 0, 1};
        g_Parser.Send(kSendMessage, kSendIduCommands);
        Advance(20'000);
        EXPECT_EQ(TakeCommands(10), (Texts{"58 80 01 2B 30 09 00 00 00 00", "58 81 00 00 00 00 06 2B 14 05"}));
        EXPECT_EQ(peer->m_requests.size(), 2u);
        StartAnew();
    }
}

TEST_F(Page13, BlackBoxAndReportAreReadToTheirEnd)
{
    const std::string seventeen = "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 ";
    for (const char* system : {"0", "3", "5", "6", "7", "18"}) {
        SCOPED_TRACE(system);
        const bool numbered = system == std::string("18");
        ConnectAndPoll(system);
        peer->m_finishesBursts = true; // the reply to the last poll still comes
        for (const char* fault : {"lose good=4 58", "spoil good=20 58", "cut good=40 58", "noise good=60 58", "lose F6",
                                  "spoil F9", "other FB"})
            Disturb(fault);
        peer->m_requests.clear();
        g_Parser.SaveBlackBox();
        EXPECT_EQ(Records(numbered ? 3 : 2), numbered ? seventeen : seventeen + "18 19 ");
        EXPECT_EQ(CountRequests("58"), (numbered ? 170 : 152) + 3);
        EXPECT_EQ(CountRequests(numbered ? "58 10 09" : "58 07 00"), numbered ? 1 : 19);
        ExpectPollingFromTheStart();

        Advance(300);
        g_Parser.SaveItrReport();
        EXPECT_EQ(CountRequests("73 00 00 00 00 00 00 00 00 00 00 00 26"), 1);
        EXPECT_EQ(CountRequests("7B"), 2);
        ExpectPollingFromTheStart();
        const std::string html = ReadWholeFile(home / "report.HTML").value_or("");
        EXPECT_NE(html.find("COOLING"), html.npos);
        EXPECT_EQ(html.find("%ITR_"), html.npos);
        RemoveFile(home / "report.HTML");
        EXPECT_EQ(boxes, Texts());
        StartAnew();
    }
}

TEST_F(Page13, TheUnitEndsItsBlackBoxOrFallsSilent)
{
    const struct {
        int part, turn; // the request that brings the end mark
        const char* records;
    } cases[] = {{0, 0, ""}, {0, 2, "1 2 "}, {5, 1, "1 2 "}};
    for (const auto& c : cases) {
        PeerSystem system;
        ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, "tests/peer/6.peer")), "");
        auto& turns = std::ranges::find(system.answers, PeerBytes{{'X'}, {c.part}}, &PeerSystem::Answer::head)->turns;
        turns.resize(c.turn, turns[0]);
        turns.push_back({{{'X'}, {'X'}}});
        Connect(system);
        ASSERT_TRUE(Until(30'000, [] { return g_FirstCycleDone == 1; }));
        g_Parser.SaveBlackBox();
        EXPECT_EQ(Records(2), c.records);
        EXPECT_EQ(CountRequests("58"), 8 * c.turn + c.part + 1);
        EXPECT_EQ(boxes, Texts());
        ExpectPollingFromTheStart();
        StartAnew();
    }

    ConnectAndPoll("6");
    Disturb("lose good=11 times=4 58");
    g_Parser.SaveBlackBox();
    EXPECT_EQ(Records(2), "1 ");
    EXPECT_EQ(boxes.size(), 1u);
    ExpectPollingFromTheStart();

    cancelAfter = 3;
    g_Parser.SaveItrReport();
    ExpectPollingFromTheStart();
    EXPECT_FALSE(ReadWholeFile(home / "report.HTML"));
    Advance(500); // the late page of the report has cost a second request, and no more than that
    EXPECT_EQ(Cycle(), "100-105 112 116-118");
}

TEST_F(Page13, HostileBytesHarmNobody)
{
    std::mt19937 random(13);
    for (const int type : {AerisII_MM, NeritS, NeritII_HR, QTC, Jorin, Orbel, OrbelIII, AerisIII_HR}) {
        ConnectMade({type, 4, 64, 16, false});
        std::vector<std::uint8_t> asked(page13::kRequestLength);
        g_Parser.m_CommPort.SetLine({nullptr, [&](Bytes frame) { asked.assign(frame.begin(), frame.end()); }});
        for (int n = 0; n < 1200; ++n) {
            g_Setup.bIduLink = n >= 1000;
            std::vector<std::uint8_t> bytes(n % 5 ? 17 + 3 * g_Setup.bIduLink : 1 + random() % 130);
            std::ranges::generate(bytes, [&] { return std::uint8_t(random()); });
            if (bytes.size() == 20) {
                bytes[0] %= 90;
                SetPacket20Sums(std::span(bytes).first<20>());
            } else if (bytes.size() == 17) { // often the page that was asked for, with wild contents
                const int page = asked[0];
                const int heads[] = {100 + page, page - 15, page - 20, page - 26, page | 0x80, page};
                bytes[0] = std::uint8_t(heads[random() % std::size(heads)]);
                if (page == 'X')
                    bytes[1] = asked[1], bytes[2] = asked[2];
                bytes.back() = std::uint8_t(SumXor55(bytes));
            }
            if (n % 300 == 200) {
                g_BlackBoxPath = g_ItrPath = home / "file";
                Controller& controller = *g_Parser.CurrentController();
                g_BlackBoxMode = n == 200 && controller.StartBlackBox();
                g_ItrMode = n == 500 && controller.StartItrReport();
            }
            g_Parser.m_CommPort.Arrive(bytes);
            HandleMessages(1000);
            g_ItemQueue.RemoveAll();
        }
        StartAnew();
    }
}
} // namespace
