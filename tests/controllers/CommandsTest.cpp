#include "tests/controllers/HubTest.h"

#include "proto/CommandState.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"
#include "proto/VFrame.h"

namespace
{
using Texts = std::vector<std::string>;

// What the engineer sends reaches the unit as often as it must, and no more: see also the end of every test.
class Commands : public HubTest
{
protected:
    static void Select(std::initializer_list<int> units, const IDU_COMMAND& command)
    {
        for (const int unit : units)
            g_IDUCommand[std::size_t(unit - 1)] = command;
    }
    static void Groups(std::span<std::uint8_t> list, std::initializer_list<std::uint8_t> groups)
    {
        std::ranges::fill(list, kEndOfGroups);
        std::ranges::copy(groups, list.begin());
    }
    static SendArea::Slot Slot(std::initializer_list<std::uint8_t> head)
    {
        SendArea::Slot slot{true, head};
        slot.frame.resize(30);
        return slot;
    }
    // Polling has gone on by itself, and the unit was never called silent.
    void ExpectData()
    {
        peer->m_requests.clear();
        Advance(3000);
        EXPECT_GT(CountRequests("02 08 0C"), 0);
        EXPECT_EQ(LinkStatus(), kLinkAlive);
        EXPECT_EQ(peer->m_commands.size(), 0u);
    }
};

TEST_F(Commands, GasHeatPumpsHaveTheirOwnCoding)
{
    ConnectAndPoll("31");
    EXPECT_NE(g_OduSerialText[1], ""); // of both units, read at the start
    Select({1}, {1, 24, 4, 0, 2});     // heating
    Select({2}, {1, 18, 5, 2, 1});     // stopped, it was a fan
    g_Parser.Send(kSendMessage, kSendIduCommands);
    Advance(5000);
    EXPECT_EQ(TakeCommands(8), Texts(2, "02 16 8D 64 E2 18 91 12"));

    g_IduEevTable.aGroupCode[0] = 0;
    g_IduEevTable.aEntry[0] = {1, 0x0102};
    RaiseEevRequest(EevKind::Original);
    Advance(5000);
    EXPECT_EQ(TakeCommands(8), Texts(2, "02 18 8D 6E 80 01 02 01"));
    EXPECT_TRUE(g_Parser.SendSetPoint(25.9f));
    Advance(5000);
    EXPECT_EQ(TakeCommands(7), Texts(2, "02 18 42 64 03 00 19"));
    ExpectData();
    StartAnew();

    ConnectAndPoll("31-line");
    Select({1}, {1, 26, 4, 0, 3});
    Select({2}, {1, 20, 5, 4, 1});
    g_Parser.Send(kSendMessage, kSendIduCommands);
    Advance(20'000);
    EXPECT_EQ(TakeCommands(10), Texts{"58 80 01 2B 34 0B 02 2A 10 05"});
}

TEST_F(Commands, EachKeyOfTheEngineGoesOutTwiceAndOnlyWhenAsked)
{
    ConnectAndPoll("31");
    EXPECT_EQ(CountRequests("02 08 0C 64 00 46"), 0);

    // Each minute the versions are asked for, and a key there would be lost.
    peer->m_requests.clear();
    EXPECT_TRUE(Until(70'000, [this] {
        g_EcuNgRequest = 1;
        return CountRequests("02 08 0B") > 0;
    }));
    Advance(5000);
    EXPECT_EQ(CountRequests("02 08 0B 64 00 00"), 1);
    EXPECT_EQ(CountRequests("02 08 0C 64 00 45") % 2, 0);

    peer->m_requests.clear();
    g_EcuDtcClearRequest = g_EcuDtcRequest = g_EcuNgRequest = g_MiscInfoRequest = 1;
    Advance(30'000);
    std::string keys;
    for (const Peer::Request& request : peer->m_requests)
        if (const int key = request.bytes[4] | request.bytes[5])
            keys += char(key);
    EXPECT_EQ(keys, "AAEEDDFF");

    // Trouble codes are not cleared an hour later.
    Disturb("silence ms=20000");
    Advance(2000);
    g_EcuDtcClearRequest = 1;
    Advance(40'000);
    EXPECT_EQ(CountRequests("02 08 0C 64 00 46"), 2);
    EXPECT_EQ(boxes, Texts{GetText("TXT_COMMANDS_ENDED")});
}

TEST_F(Commands, IndoorUnitsGetTheirFramesTwiceInARowAndNoOthers)
{
    for (const char* system : {"53", "57", "52", "58", "59", "51", "49", "62"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        for (const bool answered : {true, false}) {
            peer->m_answersCommands = answered;
            Select({1, 3, 57}, {1, 24, 1, 0, 2});
            g_Parser.Send(kSendMessage, kSendIduCommands);
            Advance(8000);
            EXPECT_EQ(TakeCommands(6),
                      (Texts{"02 16 8D 64 AA 18", "02 16 8D 64 AA 18", "02 16 8D 6B AA 18", "02 16 8D 6B AA 18"}));
            EXPECT_FALSE(g_Parser.CommandsWait());
            ExpectData();
        }
        g_IDUCommand = {};
        g_Parser.Send(kSendMessage, kSendIduCommands);
        Advance(3000);
        ExpectData();
        TearDown();
        SetUp();
    }
}

TEST_F(Commands, TheyWaitForTheEndOfTheBurst)
{
    for (const auto& [system, lastPage] : {std::pair{"53-large", "02 .. 0E"}, {"36-large", ".. .. 6B"}}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        peer->UseBlocks(62);
        peer->m_deafInBursts = true;
        for (const bool endComes : {true, false}) {
            Advance(5000);
            peer->m_requests.clear();
            if (!endComes)
                Disturb(Format("lose %s", lastPage));
            ASSERT_TRUE(Until(20'000, [this] { return !peer->m_requests.empty(); }));
            Advance(200);
            Select({1, 11, 21, 31}, {1, 24, 1, 0, 2}); // so many frames that the watchdog asks in between
            g_Parser.Send(kSendMessage, kSendIduCommands);
            EXPECT_TRUE(Until(1000, [] { return g_IduCommandRequest != 0; })); // a table shows that they wait
            EXPECT_TRUE(Until(40'000, [] { return !g_Parser.CommandsWait(); }));
            EXPECT_EQ(g_IduCommandRequest, 0);
            EXPECT_EQ(TakeCommands().size(), 8u);
            EXPECT_EQ(boxes, Texts());
        }
        StartAnew();
    }
}

TEST_F(Commands, ANewOrderGoesOutWhole)
{
    ConnectAndPoll("53");
    Select({1, 9}, {1, 24, 1, 0, 2});
    g_Parser.Send(kSendMessage, kSendIduCommands);
    ASSERT_TRUE(Until(5000, [this] { return peer->m_commands.size() == 3; }));
    g_Parser.Send(kSendMessage, kSendIduCommands);
    Advance(8000);
    // The second group still waited, and keeps its turn.
    EXPECT_EQ(TakeCommands(), (Texts{"02 16 8D 64", "02 16 8D 64", "02 16 8D 65", "02 16 8D 65", "02 16 8D 65",
                                     "02 16 8D 64", "02 16 8D 64"}));
}

TEST_F(Commands, ValvesByKind)
{
    ConnectAndPoll("53");
    const struct {
        EevKind kind;
        Texts frames;
    } cases[] = {
        {EevKind::Original, {"02 18 8D 6E", "02 18 8D 6F", "02 18 8D 6E", "02 18 8D 6F"}},
        {EevKind::Pulse, {"02 18 8D 8C", "02 18 8D 8D", "02 18 8D 8C", "02 18 8D 8D"}},
        {EevKind::Correction, {"02 10 8D 78", "02 10 8D 79", "02 10 8D 78", "02 10 8D 79"}},
        {EevKind::FanSpeed, {"02 10 8D 82", "02 10 8D 83", "02 10 8D 82", "02 10 8D 83"}},
        {EevKind::DrainPump, {"02 10 8D 82", "02 10 8D 83", "02 10 8D 82", "02 10 8D 83"}},
    };
    for (const auto& c : cases) {
        g_IduEevTable.aEntry[0] = {1, 150};
        Groups(g_IduEevTable.aGroupCode, {0, 1});
        RaiseEevRequest(c.kind);
        Advance(8000);
        EXPECT_EQ(TakeCommands(), c.frames);
        EXPECT_FALSE(AnyControlRequest());
        ExpectData();
    }
}

// The window edits its table with every click, and its values have another meaning in each kind.
TEST_F(Commands, ValvesGetWhatWasSentAlthoughTheTableChanges)
{
    ConnectAndPoll("53");
    g_IduEevTable.aEntry[0] = {1, 0x1234};
    Groups(g_IduEevTable.aGroupCode, {0});
    RaiseEevRequest(EevKind::Original);
    ASSERT_TRUE(Until(5000, [this] { return peer->m_commands.size() == 1; }));
    g_IduEevTable.aEntry.fill({1, 7});
    RaiseEevRequest(EevKind::FanSpeed);
    g_IduEevTable.aEntry.fill({});
    Advance(8000);
    EXPECT_EQ(TakeCommands(9), (Texts{"02 18 8D 6E 80 01 12 34 00", "02 18 8D 6E 80 01 12 34 00",
                                      "02 10 8D 82 80 FF 07 07 07", "02 10 8D 82 80 FF 07 07 07"}));

    // The window has closed halfway; then the same again.
    g_IduEevTable.aEntry[0] = {1, 5};
    for (const int sent : {1, 2}) {
        RaiseEevRequest(EevKind::Pulse);
        ASSERT_TRUE(Until(5000, [&] { return int(peer->m_commands.size()) == sent; }));
        if (sent == 1)
            EevRequest(EevKind::Pulse) = 0;
    }
    Advance(8000);
    EXPECT_EQ(TakeCommands().size(), 3u);
}

TEST_F(Commands, HeatRecoveryPages)
{
    ConnectAndPoll("52");
    g_HRUTable[0].nOperation = 3;
    g_nHruSetIndex = 1;
    HRU_RECORD& unit = g_HRUTable[1];
    unit.aSetIdu[2][0] = 0x16;
    unit.aSetIdu[2][5] = 0x17;
    unit.nSetPipes = unit.nSetZoning = 0b0010;
    g_Parser.Send(kSendMessage, kSendHruSystem);
    g_Parser.Send(kSendMessage, kSendHruUnit); // the first one still waits
    Advance(8000);
    EXPECT_EQ(TakeCommands(6),
              (Texts{"02 1A 90 64 80 30", "02 1A 90 64 80 30", "02 29 8F 65 80 22", "02 29 8F 65 80 22"}));
    const auto stored = [&unit] { return std::pair(unit.aStoredIdu[2][0], unit.aStoredIdu[2][5]); };
    EXPECT_EQ(stored(), std::pair(0x16, 0x17)); // what the unit now has

    // He closes the zones, then the pipe: their rooms have to be set elsewhere.
    for (int* const closed : {&unit.nSetZoning, &unit.nSetPipes}) {
        *closed = 0;
        g_Parser.Send(kSendMessage, kSendHruUnit);
        Advance(8000);
        EXPECT_EQ(TakeCommands().size(), 2u);
        EXPECT_EQ(stored(), std::pair(closed == &unit.nSetZoning ? 0x16 : 0, 0));
    }
    ExpectData();

    // Valves that the engineer forces: every frame as often as there are turns, two for each unit of the system.
    Controller& controller = *g_Parser.CurrentController();
    controller.m_HruCtrl.slots[0] = Slot({0x02, 0x19, 0x8E, 0x65});
    controller.m_HruCtrl.slots[1] = Slot({0x02, 0x19, 0x8E, 0x64});
    controller.m_HruCtrl.count = 2;
    g_HruControlRequest = 1;
    Advance(8000);
    EXPECT_EQ(TakeCommands(), (Texts{"02 19 8E 65", "02 19 8E 64", "02 19 8E 65", "02 19 8E 64"}));
    ExpectData();

    TearDown();
    SetUp();
    ConnectAndPoll("53");
    g_Parser.Send(kSendMessage, kSendHruUnit);
    EXPECT_EQ(boxes, Texts{"SendPage Code Error"});
}

TEST_F(Commands, OutdoorUnitsAreForcedUntilTheWindowLetsGo)
{
    ConnectAndPoll("53");
    Controller& controller = *g_Parser.CurrentController();
    g_OduControlPending = 1; // no frame yet: as if nothing waited
    ExpectData();

    controller.m_OduCtrl.slots[0] = Slot({0x02, 0x1B, 0x70, 0x64});
    controller.m_OduCtrl.slots[1] = Slot({0x02, 0x1E, 0x71, 0x65});
    controller.m_OduCtrl.count = 2;
    Advance(5000);
    Texts sent = TakeCommands();
    if (sent.at(0) == sent.at(1)) // the first has fallen into the data
        sent.erase(sent.begin());
    ASSERT_GE(sent.size(), 3u);
    for (std::size_t n = 0; n < sent.size(); ++n)
        EXPECT_EQ(sent[n], n % 2 ? "02 1E 71 65" : "02 1B 70 64");
    g_OduControlPending = 0;
    Advance(4500);
    ExpectData();
}

// The unit complains of a wrong length or check.
TEST_F(Commands, EachClassSendsWhatItsUnitsTakeAndNothingElse)
{
    const struct {
        const char* system;
        std::uint8_t controlLength;
        bool singlePulses, amount;
    } cases[] = {{"51", 27, false, false}, {"49", 27, false, false}, {"62", 27, true, false}, {"55", 28, false, false},
                 {"70", 28, false, false}, {"63", 40, false, true},  {"64", 40, false, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.system);
        ConnectAndPoll(c.system);
        Groups(g_IduEevTable.aGroupCode, {3});
        RaiseEevRequest(EevKind::Correction);
        RaiseEevRequest(EevKind::Pulse);
        Advance(8000);
        Texts valves(c.singlePulses ? 2 : 0, "02 18 8D 8F");
        valves.resize(valves.size() + 2, "02 10 8D 7B");
        EXPECT_EQ(TakeCommands(), valves);

        EXPECT_EQ(g_Parser.SendSetPoint(300), c.amount);
        Advance(5000);
        EXPECT_EQ(TakeCommands(7), Texts(2 * c.amount, "02 18 42 64 03 01 2C"));

        SendArea& area = g_Parser.CurrentController()->m_OduCtrl;
        area.slots[0] = Slot({0x02, c.controlLength, 0x70, 0x64});
        area.count = g_OduControlPending = 1;
        ASSERT_TRUE(Until(5000, [this] { return peer->m_commands.size() == 2; }));
        g_OduControlPending = 0;
        EXPECT_EQ(TakeCommands(), Texts(2, Format("02 %02X 70 64", unsigned(c.controlLength))));
        Advance(2000);
        ExpectData();
        StartAnew();
    }
}

TEST_F(Commands, AnOldListDoesNotDecideWhoGoesFirst)
{
    ConnectAndPoll("53");
    Groups(g_IduEevTable.aGroupCode, {3});
    RaiseEevRequest(EevKind::Correction);
    Advance(8000);
    EXPECT_EQ(TakeCommands(), Texts(2, "02 10 8D 7B"));

    SendArea& area = g_Parser.CurrentController()->m_OduCtrl;
    area.slots[0] = Slot({0x02, 27, 0x70, 0x64});
    area.count = g_OduControlPending = 1;
    RaiseEevRequest(EevKind::Correction);
    Advance(8000);
    g_OduControlPending = 0;
    EXPECT_EQ(TakeCommands().at(0), "02 10 8D 7B");
    Advance(2000);
    TakeCommands();
}

TEST_F(Commands, DefrostGoesOutOnceAndTheAmountOfRefrigerantTwice)
{
    for (const char* system : {"57", "58"}) {
        ConnectAndPoll(system);
        g_Parser.CurrentController()->m_bDefrost = 1;
        g_DefrostOilRequest = 1;
        Advance(5000);
        EXPECT_EQ(TakeCommands(6), Texts{"02 08 70 6E 0C 00"});

        SendArea& area = g_Parser.CurrentController()->m_OduCtrl; // forced before it has left
        area.slots[0] = Slot({0x02, 27, 0x70, 0x64});
        area.count = g_OduControlPending = g_DefrostOilRequest = 1;
        Advance(3000);
        g_OduControlPending = 0;
        const Texts both = TakeCommands(4);
        EXPECT_TRUE(both.at(0) == "02 08 70 6E" && std::ranges::count(both, "02 1B 70 64") >= 2);
        EXPECT_TRUE(g_Parser.SendSetPoint(123));
        Advance(5000);
        EXPECT_EQ(TakeCommands(7), Texts(2, "02 18 42 64 03 00 7B"));
        ExpectData();
        TearDown();
        SetUp();
    }
    ConnectAndPoll("59");
    EXPECT_FALSE(g_Parser.SendSetPoint(123));
}

TEST_F(Commands, NothingWhileARecordingIsPlayed)
{
    ConnectAndPoll("53");
    g_bPlayback = 1;
    peer->m_requests.clear();
    Select({1}, {1, 24, 1, 0, 2});
    g_Parser.Send(kSendMessage, kSendIduCommands);
    EXPECT_FALSE(g_Parser.SendSetPoint(10));
    Advance(10'000);
    EXPECT_EQ(peer->m_requests.size(), 0u);
    g_bPlayback = 0; // what was refused does not go out later
    Advance(10'000);
    EXPECT_GT(CountRequests("02 08 0C"), 0);
}

TEST_F(Commands, OnTheLineTheyAnswerThePolls)
{
    for (const char* system : {"57-line", "59-line", "51-line"}) {
        ConnectAndPoll(system);
        EXPECT_GT(CountRequests("58 00"), 0); // idle answers
        Select({2, 5}, {1, 24, 2, 0, 1});
        peer->m_requests.clear();
        g_Parser.Send(kSendMessage, kSendIduCommands);
        Advance(30'000);
        EXPECT_EQ(TakeCommands(10), (Texts{"58 80 00 00 00 00 02 2B 14 09", "58 81 05 2B 14 09 00 00 00 00"}));
        EXPECT_EQ(peer->m_requests[0].bytes[1], 0x80);
        // Other commands do not exist here, and the engineer is told.
        boxes.clear();
        g_Parser.SaveBlackBox();
        EXPECT_EQ(boxes, Texts{GetText("TXT_ODU_LINK_ONLY")});
        EXPECT_FALSE(g_Parser.SendSetPoint(12));
        TearDown();
        SetUp();
    }
}

// The window edits its table with every click. Units only get what has been sent.
TEST_F(Commands, ClicksDoNotChangeWhatIsOnItsWay)
{
    for (const char* system : {"57-line", "57-packets"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        Select({2, 5}, {1, 24, 2, 0, 1});
        g_Parser.Send(kSendMessage, kSendIduCommands);
        Texts sent = TakeCommands(40);
        g_IDUCommand.fill({1, 22, 0, 0, 0}); // "all off", but not sent
        Advance(30'000);
        for (const std::string& command : TakeCommands(40))
            sent.push_back(command);
        const bool packets = g_Setup.nBaudRate == 9600;
        ASSERT_EQ(sent.size(), packets ? 4u : 2u);
        for (std::size_t n = 0; n < sent.size(); ++n)
            EXPECT_NE(sent[n].find(packets ? "1B 4B 1B 90 14 1B D0 09" : "2B 14 09"), std::string::npos) << sent[n];
        TearDown();
        SetUp();
    }
}

// In the first seconds nobody knows whether the line speaks packets.
TEST_F(Commands, OnALineWhoseSpeedIsNotKnownTheyAreRefused)
{
    for (const char* system : {"57-line", "57-packets"}) {
        SCOPED_TRACE(system);
        Connect(system);
        ASSERT_TRUE(Until(10'000, [] { return g_Parser.CurrentController() != nullptr; }));
        ASSERT_FALSE(g_Setup.bBaudSwitched);
        Select({2}, {1, 24, 2, 0, 1});
        g_Parser.Send(kSendMessage, kSendIduCommands);
        EXPECT_EQ(boxes, Texts{GetText("TXT_NO_COMMAND_LINK_DOWN")});
        Advance(60'000);
        EXPECT_EQ(TakeCommands(), Texts());
        EXPECT_TRUE(MayCommand());
        TearDown();
        SetUp();
    }
}

TEST_F(Commands, InPacketsEachUnitGetsItsOwnTwice)
{
    const struct {
        const char* system;
        bool targetFirst;
    } cases[] = {{"53-packets", false}, {"57-packets", false}, {"52-packets", true}, {"58-packets", true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.system);
        ConnectAndPoll(c.system);
        const auto targets = [&] {
            Texts all;
            for (const Peer::Request& command : peer->m_commands) {
                CVFrameParser packet;
                packet.Parse(command.bytes);
                const FrameBytes target = c.targetFirst ? packet.Address1() : packet.Address2();
                const FrameBytes self = c.targetFirst ? packet.Address2() : packet.Address1();
                EXPECT_EQ(self.u16be(2), 0x80FF);
                EXPECT_EQ(packet.Items().size(), 5u);
                all.push_back(Format("%02X%02X", unsigned(target[2]), unsigned(target[3])));
            }
            peer->m_commands.clear();
            return all;
        };
        Select({2, 4}, {1, 24, 2, 0, 1});
        g_Parser.Send(kSendMessage, kSendIduCommands);
        Advance(10'000);
        EXPECT_EQ(targets(), (Texts{"0066", "0066", "0068", "0068"}));

        Address(IdusBetween(1, g_System.UnitOfIDU), {1, 22, 1, 0, 3});
        g_SpecialIduKind = {};
        g_Parser.Send(kSendMessage, kSendIduCommands);
        EXPECT_EQ(targets(), (Texts{"FFFF", "FFFF"}));
        Advance(10'000);

        // All but the first one: a command to all would reach that one too.
        g_IDUCommand[0].nSelected = 0;
        g_SpecialIduKind = {};
        g_Parser.Send(kSendMessage, kSendIduCommands);
        Advance(20'000);
        Texts others;
        for (int unit = 2; unit <= g_System.UnitOfIDU; ++unit)
            others.insert(others.end(), 2, Format("%04X", unsigned(100 + unit)));
        EXPECT_EQ(targets(), others);
        TearDown();
        SetUp();
    }
}

TEST_F(Commands, AnotherModelFindsNothingSelected)
{
    ConnectAndPoll("53");
    ASSERT_EQ(g_SpecialIduKind[10], kWHU);
    Select({3}, {1, 24, 2, 0, 1});
    SetModelByName("Aeris Kesto", "Aeris 5");
    g_Parser.CreateModelObjects();
    EXPECT_EQ(g_IDUCommand[2].nSelected, 0);
    EXPECT_EQ(g_SpecialIduKind[10], kOrdinary);
}

TEST_F(Commands, WhatHasNotGoneOutIsDroppedWhenItsWindowCloses)
{
    for (const char* system : {"57", "57-line"}) {
        ConnectAndPoll(system);
        Select({2}, {1, 24, 2, 0, 1});
        g_Parser.Send(kSendMessage, kSendIduCommands);
        g_Parser.DropIduCommands();
        Advance(10'000);
        EXPECT_EQ(TakeCommands(), Texts()) << system;
        StartAnew();
    }
}

// ---- When the link goes down

class LostLink : public Commands
{
protected:
    void Start()
    {
        Select({2, 5}, {1, 24, 2, 0, 1});
        g_Parser.Send(kSendMessage, kSendIduCommands);
    }
    void Force()
    {
        g_Parser.CurrentController()->m_OduCtrl.slots[0] = Slot({0x02, 0x1B, 0x70, 0x64});
        g_Parser.CurrentController()->m_OduCtrl.count = 1;
        g_OduControlPending = 1;
    }
    void GoDown(bool unplugged) { unplugged ? line->Unplug() : Disturb("silence ms=40000"); }
    // Nothing reaches the units when they are back.
    void ComeBack()
    {
        TakeCommands();
        line->m_plugged = true;
        ASSERT_TRUE(Until(60'000, [] { return g_LinkAlive; }));
        Advance(20'000);
        EXPECT_EQ(TakeCommands(), Texts());
        EXPECT_TRUE(MayCommand());
    }
};

TEST_F(LostLink, CommandsAreRefused)
{
    for (const char* system : {"57", "57-line", "57-packets"})
        for (const bool unplugged : {true, false}) {
            SCOPED_TRACE(std::string(system) + (unplugged ? " unplugged" : " silent"));
            ConnectAndPoll(system);
            GoDown(unplugged);
            Advance(unplugged ? 100 : 25'000);
            EXPECT_EQ(boxes, Texts()); // nothing was waiting
            Start();
            EXPECT_EQ(boxes, Texts{GetText("TXT_NO_COMMAND_LINK_DOWN")});
            EXPECT_FALSE(g_Parser.SendSetPoint(12));
            EXPECT_EQ(TakeCommands(), Texts());
            ComeBack();
            StartAnew();
        }
}

TEST_F(LostLink, WhatWaitsEndsAndTheEngineerIsTold)
{
    const struct {
        const char* system;
        bool forced, unplugged;
    } cases[] = {{"57", true, true},   {"57", true, false},      {"57", false, true},
                 {"57", false, false}, {"57-line", false, true}, {"57-packets", false, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(Format("%s forced=%d unplugged=%d", c.system, c.forced, c.unplugged));
        ConnectAndPoll(c.system);
        if (!c.unplugged) { // nobody knows yet
            GoDown(false);
            Advance(1000);
        }
        const int closed = closedWindows;
        c.forced ? Force() : Start();
        if (c.unplugged)
            GoDown(true);
        Advance(8000);
        EXPECT_EQ(boxes, Texts{GetText("TXT_COMMANDS_ENDED")});
        EXPECT_EQ(closedWindows, closed + 1);
        EXPECT_FALSE(AnyControlRequest());
        ComeBack();
        StartAnew();
    }
}

TEST_F(LostLink, ForcingDoesNotOutliveAPlayback)
{
    ConnectAndPoll("53");
    Force();
    g_bPlayback = 1;
    peer->m_requests.clear();
    Advance(10'000);
    EXPECT_EQ(peer->m_requests.size(), 0u);
    EXPECT_EQ(boxes, Texts{GetText("TXT_NO_COMMAND_PLAYBACK")});
    g_bPlayback = 0;
    ComeBack();
}

// The lid is closed at one machine and opened at another, which answers at once.
TEST_F(LostLink, NothingOutlivesTheSleepOfTheComputer)
{
    for (const std::string system : {"57", "36", "5", "57-line"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        system == "57-line" ? Start() : Force();
        clock.Advance(3'600'000);
        Advance(10'000);
        EXPECT_EQ(TakeCommands(), Texts());
        EXPECT_EQ(boxes, Texts{GetText("TXT_COMMANDS_ENDED")});
        EXPECT_FALSE(AnyControlRequest());
        ComeBack();
        StartAnew();
    }
}

// Between a command and its repetition.
TEST_F(LostLink, NothingGoesOutWhenItSleepsAmidAnOrder)
{
    static decltype(this) test;
    test = this;
    ConnectAndPoll("57-packets");
    SetPauseHook([] {
        if (test->peer->m_commands.size() == 1)
            test->clock.Advance(3'600'000);
    });
    Start();
    SetPauseHook(nullptr);
    EXPECT_EQ(TakeCommands().size(), 1u);
    Advance(10'000);
    EXPECT_EQ(TakeCommands(), Texts());
    EXPECT_EQ(boxes, Texts{GetText("TXT_COMMANDS_ENDED")});
    ComeBack();
}

TEST_F(LostLink, NothingWaitsWhileTheSpeedOfTheLineIsFoundAnew)
{
    ConnectAndPoll("57-packets");
    Start(); // the first of two units has got its command
    g_Setup.bBaudSwitched = 0;
    g_Setup.nBaudRate = BaudOfLink();
    g_Parser.ReopenPort(); // as the model dialog does, also when nothing was changed
    EXPECT_EQ(boxes, Texts{GetText("TXT_COMMANDS_ENDED")});
    EXPECT_FALSE(MayCommand());
    EXPECT_FALSE(g_Parser.CurrentController()->IduCommandsWait());
    ComeBack();
}

TEST_F(LostLink, TroubleCodesAreNeitherReadNorClearedWhenForcingEnds)
{
    ConnectAndPoll("31");
    Force();
    g_EcuDtcRequest = g_EcuDtcClearRequest = 1;
    Advance(10'000);
    EXPECT_EQ(boxes, Texts{GetText("TXT_FORCE_BUSY")});
    g_OduControlPending = 0;
    Advance(20'000);
    EXPECT_EQ(CountRequests("02 08 0C 64 00 44") + CountRequests("02 08 0C 64 00 46"), 0);
    EXPECT_FALSE(TakeCommands().empty());
}

TEST_F(LostLink, AWriteThatFailsIsNoSending)
{
    ConnectAndPoll("52");
    g_HRUTable[0].aSetIdu[0][0] = 0x17;
    g_Parser.Send(kSendMessage, kSendHruUnit);
    ASSERT_TRUE(Until(5000, [this] { return peer->m_commands.size() == 1; }));
    g_Parser.m_CommPort.Close();
    Advance(1100);
    EXPECT_EQ(boxes, Texts{GetText("TXT_COMMANDS_ENDED")});
    EXPECT_EQ(g_HRUTable[0].aStoredIdu[0][0], 0);
    ComeBack();
}

// Neither is a unit that does not answer commands.
TEST_F(LostLink, IsNotOneSpoiltFrame)
{
    ConnectAndPoll("53");
    Disturb("spoil 02 .. 0E");
    EXPECT_FALSE(Until(10'000, [] { return !MayCommand(); }));
    Force();
    for (const bool answered : {true, false}) {
        peer->m_answersCommands = answered;
        Disturb("spoil 02 .. 0E");
        Advance(30'000);
        EXPECT_GE(TakeCommands().size(), 20u);
    }
    EXPECT_EQ(g_OduControlPending, 1);
    EXPECT_EQ(boxes, Texts());
}
} // namespace
