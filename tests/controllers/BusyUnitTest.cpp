// Commands for a unit that hears nothing while it sends. Only what it has really got counts.

#include "proto/CommandState.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"
#include "proto/UnitReports.h"
#include "tests/controllers/HubTest.h"

#include <map>
#include <numeric>

namespace
{
using Texts = std::vector<std::string>;

class BusyUnit : public HubTest
{
protected:
    // `answers`: each command brings all data.
    void Begin(const char* system, bool answers)
    {
        ConnectAndPoll(system);
        peer->UseBlocks(62);
        peer->m_deafInBursts = true;
        peer->m_answersCommands = answers;
        status.notices.clear();
    }
    // Some way into a burst, which lasts for 300 ms up to seven seconds.
    void AwaitBurst(int ms)
    {
        peer->m_requests.clear();
        ASSERT_TRUE(Until(20'000, [this] { return !peer->m_requests.empty(); }));
        Advance(ms);
    }
    void StopAll()
    {
        for (int n = 1; n <= g_System.UnitOfIDU; ++n)
            peer->IndoorUnits().Set(n, 1, 2);
        Address(IdusBetween(1, g_System.UnitOfIDU),
                {1, 24, g_Proto.nModelType == Type::GHP_III ? 5 : 0, 0, 0, IduMode::Stop});
        g_Parser.Send(kSendMessage, kSendIduCommands);
    }
    // The first outdoor unit, as EXE does.
    void Force(int hertz)
    {
        const bool page14 = g_Proto.nModelType == Type::NeritIV_HR;
        SendArea& area = g_Parser.CurrentController()->m_OduCtrl;
        area.slots[0] = {true, {0x02, std::uint8_t(page14 ? 14 : 27), std::uint8_t(page14 ? 0xA0 : 0x70), 0x64}};
        area.slots[0].frame.resize(30);
        area.slots[0].frame[5] = std::uint8_t(hertz);
        area.next = area.rounds = 0;
        area.count = g_OduControlPending = 1;
    }
    int Running()
    {
        return int(std::ranges::count_if(peer->IndoorUnits().Now(), [](const auto& unit) { return unit.mode != 0; }));
    }
    // How long it took, in ms.
    std::int64_t AwaitAllSent()
    {
        const std::int64_t begin = NowMs();
        EXPECT_TRUE(Until(200'000, [] { return !g_Parser.CommandsWait(); }));
        return NowMs() - begin;
    }
};

TEST_F(BusyUnit, AllOffStopsAll)
{
    for (const char* system : {"36-large", "53-large", "57", "23", "51", "54", "31"})
        for (const bool answers : {true, false}) {
            SCOPED_TRACE(Format("%s answers=%d", system, answers));
            Begin(system, answers);
            for (int order = 0; order < 5; ++order) {
                AwaitBurst(230 * order);
                StopAll();
                const std::int64_t took = AwaitAllSent();
                EXPECT_EQ(Running(), 0);
                const int groups = int(TakeCommands().size());
                if (!answers && groups <= 4) // else the watchdog asks in between, as it should
                    EXPECT_LE(took, 1000 * groups + 1000);
                Advance(3000);
                EXPECT_TRUE(g_LinkAlive);
            }
            EXPECT_EQ(boxes, Texts());
            StartAnew();
        }
}

// A long list leaves no room for data, so after four seconds the unit is asked in between.
TEST_F(BusyUnit, OneLostAnswerEndsNoOrder)
{
    for (const char* system : {"36-large", "53-large", "31"}) {
        SCOPED_TRACE(system);
        Begin(system, false);
        StopAll();
        ASSERT_TRUE(Until(20'000, [this] { return !peer->m_commands.empty(); }));
        peer->Disturb({});
        AwaitAllSent();
        EXPECT_EQ(Running(), 0);
        TakeCommands();
        EXPECT_EQ(boxes, Texts());
        StartAnew();
    }
}

// Four frames take as long as the watchdog waits.
TEST_F(BusyUnit, AfterAnOrderTheDataAreAskedForOnce)
{
    Begin("36-large", false);
    Address(GroupOfTen(1) | GroupOfTen(4), {1, 24, 0, 0, 0});
    for (int order = 0; order < 10; ++order) {
        AwaitBurst(170 * order);
        g_Parser.Send(kSendMessage, kSendIduCommands);
        AwaitAllSent();
        Advance(3000);
        for (std::size_t n = 1; n < peer->m_requests.size(); ++n) {
            const std::int64_t apart = peer->m_requests[n].time - peer->m_requests[n - 1].time;
            EXPECT_TRUE(apart == 0 || apart > 200) << apart << " ms";
        }
        TakeCommands();
    }
}

// Each question who it is would leave one more request in the queue of such a unit, and all values grow older.
TEST_F(BusyUnit, QueuedRequestsStayFew)
{
    constexpr int kTwoRounds = 10'000; // ms
    for (const auto& [name, question, data] : {std::tuple("53", 0x0B, 0x0C), std::tuple("36", 1, 2)}) {
        PeerSystem system;
        ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, "tests/peer/") + name + ".peer"), "");
        const auto answerTo = [&system](int code) -> PeerSystem::Answer& {
            return *std::ranges::find_if(system.answers, [code](const PeerSystem::Answer& answer) {
                return answer.head.size() > 2 && answer.head[2].value == code;
            });
        };
        const std::vector<PeerBytes> pages = answerTo(data).turns[0];
        for (std::vector<PeerBytes>& turn : answerTo(question).turns) // it tells all at once
            turn.insert(turn.end(), pages.begin(), pages.end());
        Connect(system);
        peer->m_finishesBursts = true;
        Advance(300'000);
        std::int64_t end = NowMs();
        for (std::int64_t next; (next = peer->NextTime(end)) >= 0; peer->Give(end))
            end = std::max(end, next);
        EXPECT_LT(end - NowMs(), kTwoRounds) << name;
        EXPECT_TRUE(g_LinkAlive);
        StartAnew();
    }
}

// The read asks for its pages in vain, and must not end the wait of the order.
TEST_F(BusyUnit, AReadThatBeginsInTheSameBurstCostsNoOrder)
{
    const std::pair<const char*, std::function<void()>> reads[] = {
        {"serial numbers", [] { g_Parser.RequestProductInfo(); }},
        {"operating times", [] { g_Parser.RequestOduInfo(); }},
        {"indoor units", [] { g_Parser.RequestIduOpTime(); }},
        {"list", [] { g_Parser.SaveModelInfo(); }},
        {"report", [] { g_Parser.ReadProductInfo(); }},
    };
    for (const char* system : {"53-large", "36-large"})
        for (const auto& [name, read] : reads)
            for (const bool answers : {true, false}) {
                SCOPED_TRACE(Format("%s %s answers=%d", system, name, answers));
                Begin(system, answers);
                for (const bool orderFirst : {true, false}) {
                    AwaitBurst(100);
                    if (orderFirst)
                        StopAll();
                    read();
                    if (!orderFirst)
                        StopAll();
                    AwaitAllSent();
                    EXPECT_EQ(Running(), 0);
                    Advance(20'000);
                    TakeCommands();
                    EXPECT_FALSE(AnyTransfer() || g_IduOpTimeRead);
                }
                for (const char* failure : {"TXT_COMMANDS_ENDED", "TXT_TRANSFER_TIMEOUT"})
                    EXPECT_EQ(std::ranges::count(boxes, GetText(failure)), 0);
                StartAnew();
            }
}

TEST_F(BusyUnit, TheAmountOfRefrigerantArrives)
{
    for (const char* system : {"53-large", "57", "54", "31"}) {
        SCOPED_TRACE(system);
        Begin(system, true);
        for (int n = 0; n < 20; ++n) {
            AwaitBurst(37 * n);
            EXPECT_TRUE(g_Parser.SendSetPoint(123));
            AwaitAllSent();
            EXPECT_EQ(TakeCommands(7), Texts(2, "02 18 42 64 03 00 7B"));
        }
        StartAnew();
    }
}

// He clears all valves, and wants a compressor to stop a moment before that, or meanwhile.
TEST_F(BusyUnit, AStopDoesNotWaitForTheValves)
{
    for (const char* system : {"53-large", "36-large"})
        for (const bool answers : {true, false}) {
            SCOPED_TRACE(Format("%s answers=%d", system, answers));
            Begin(system, answers);
            Force(100);
            Advance(20'000);
            for (int hertz = 5; hertz > 0; --hertz) {
                Force(hertz);
                if (hertz == 5) {
                    Advance(1000);
                    std::iota(g_IduEevTable.aGroupCode.begin(), g_IduEevTable.aGroupCode.end(), std::uint8_t(0));
                    for (const EevKind kind : {EevKind::Original, EevKind::Correction, EevKind::FanSpeed})
                        RaiseEevRequest(kind);
                }
                EXPECT_TRUE(Until(answers ? 15'000 : 6000, [&] {
                    return std::ranges::any_of(peer->m_commands, [&](const Peer::Request& command) {
                        return (command.bytes[2] == 0x70 || command.bytes[2] == 0xA0) && command.bytes[5] == hertz;
                    });
                })) << hertz;
            }
            EXPECT_TRUE(EevRequest(EevKind::FanSpeed)) << "they go on behind it";
            g_OduControlPending = 0;
            Advance(200'000);
            TakeCommands();
            StartAnew();
        }
}

// Frames that force go on while an order waits for the end of a burst, and neither keeps the other from the line.
TEST_F(BusyUnit, AnOrderGetsThroughWhileAUnitIsForced)
{
    for (const char* system : {"53-large", "36-large", "57"})
        for (const int kind : {0, 1, 2, 3}) {
            SCOPED_TRACE(Format("%s %d", system, kind));
            Begin(system, kind & 1);
            peer->m_deafInBursts = kind & 2;
            Force(50);
            Advance(4000);
            StopAll();
            const std::int64_t begin = NowMs();
            EXPECT_TRUE(Until(300'000, [this] {
                Force(50); // he presses EXE again and again
                return !g_Parser.CurrentController()->IduCommandsWait();
            }));
            EXPECT_EQ(Running(), 0);
            std::int64_t last = begin, gap = 0;
            for (const auto& c : peer->m_commands)
                if (c.bytes[2] == 0x70 || c.bytes[2] == 0xA0) {
                    gap = std::max(gap, c.time - last);
                    last = c.time;
                }
            EXPECT_LE(gap, 35'000); // of frames that it has heard
            g_OduControlPending = 0;
            TakeCommands();
            Advance(8000);
            TakeCommands();
            EXPECT_EQ(boxes, Texts());
            StartAnew();
        }
}

// The releases of 64 indoor units.
TEST_F(BusyUnit, AVeryLongListLeavesNoValueOld)
{
    for (const char* system : {"36-large", "53-large"}) {
        SCOPED_TRACE(system);
        Begin(system, false);
        std::iota(g_IduEevTable.aGroupCode.begin(), g_IduEevTable.aGroupCode.end(), std::uint8_t(0));
        for (const EevKind kind : {EevKind::Original, EevKind::Correction, EevKind::FanSpeed})
            RaiseEevRequest(kind);
        Advance(8000);
        BeginGap(); // who has reported before it is no longer current
        EXPECT_TRUE(Until(22'000, [] { return IsCurrent(IduId(g_System.UnitOfIDU)); }));
        EXPECT_TRUE(AnyEevRequest());
        AwaitAllSent();
        EXPECT_EQ(TakeCommands().size(), 48u);
        StartAnew();
    }
}

// What a unit answers to a frame that forces it is not known: nothing, what it is, one page or all data.
TEST_F(BusyUnit, ForcingHidesNoValueAndEveryUnitHearsItsFrames)
{
    enum Answer { kNothing, kWhatItIs, kMainPage, kAllData };
    const struct {
        const char* system;
        int length; // of the frames
    } systems[] = {{"53-large", 27}, {"52", 27}, {"59", 27}, {"51", 27},      {"31", 40},
                   {"23", 14},       {"36", 14}, {"32", 14}, {"36-large", 14}};
    for (const auto& [name, length] : systems)
        for (const Answer answer : {kNothing, kWhatItIs, kMainPage, kAllData}) {
            SCOPED_TRACE(Format("%s answer=%d", name, answer));
            PeerSystem system;
            ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, Format("tests/peer/%s.peer", name))), "");
            const bool page14 = length == 14;
            const int command = page14 ? 0xA0 : 0x70, asked = answer == kWhatItIs ? (page14 ? 1 : 11) : page14 ? 2 : 12;
            const auto own = std::ranges::find_if(
                system.answers, [&](const auto& a) { return a.head.size() == 3 && a.head[2].value == asked; });
            ASSERT_NE(own, system.answers.end());
            if (answer == kWhatItIs || answer == kMainPage)
                system.answers.push_back(
                    {{{0x02}, {.mask = 0}, {.value = command, .mask = 0xF0}}, {{own->turns[0][0]}}});
            Connect(std::move(system));
            ASSERT_TRUE(Until(200'000, [] { return g_FirstCycleDone == 1; }));
            peer->UseBlocks(62);
            peer->m_deafInBursts = true;
            peer->m_answersCommands = answer == kAllData;

            SendArea& area = g_Parser.CurrentController()->m_OduCtrl;
            const int units = std::max(g_System.UnitOfODU, 2);
            for (int unit = 0; unit < units; ++unit) {
                const int code = page14 ? command + unit : command, index = page14 ? 0 : 100 + unit;
                area.slots[unit] = {true, {0x02, std::uint8_t(length), std::uint8_t(code), std::uint8_t(index)}};
                area.slots[unit].frame.resize(40);
            }
            area.count = units;
            g_OduControlPending = 1;
            Advance(3000);
            peer->m_requests.clear();
            peer->m_commands.clear();
            const auto allHeard = [] {
                bool all = true;
                for (int n = 0; n < g_System.UnitOfODU; ++n)
                    all &= IsCurrent(OduId(n));
                for (int n = 1; n <= g_System.UnitOfIDU; ++n)
                    all &= IsCurrent(IduId(n));
                return all;
            };
            for (int n = 0; n < 4; ++n) {
                BeginGap(); // who has reported before it is no longer current
                EXPECT_TRUE(Until(25'000, allHeard));
                Advance(5000);
            }
            std::int64_t last = 0;
            for (const auto& request : peer->m_requests)
                if ((request.bytes[2] & 0xF0) == command) {
                    EXPECT_TRUE(last == 0 || (request.time - last >= 900 && request.time - last <= 2800))
                        << request.time - last;
                    last = request.time;
                }
            std::map<std::vector<std::uint8_t>, int> heard;
            for (const auto& frame : peer->m_commands)
                ++heard[frame.bytes];
            EXPECT_EQ(int(heard.size()), units);
            for (const auto& [frame, times] : heard)
                EXPECT_GE(2 * units * times, int(peer->m_commands.size())) << HexText(frame);
            EXPECT_EQ(view.Count(kViewLinkLost), 0);
            g_OduControlPending = 0;
            TakeCommands();
            StartAnew();
        }
}
} // namespace
