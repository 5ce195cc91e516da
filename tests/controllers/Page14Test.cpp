#include "controllers/families/CommandFrames.h"
#include "proto/CommandState.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"
#include "proto/VFrame.h"
#include "tests/controllers/HubTest.h"

#include <random>

// The 14-byte link, from the engineer's wish to the bytes on the wire and in the file.
namespace
{
using Texts = std::vector<std::string>;

class FourteenBytes : public HubTest
{
protected:
    // Bytes 2 and 3 of each request since the last call.
    std::string TakeRequests(std::size_t most = 1000)
    {
        std::string all;
        for (std::size_t n = 0; n < std::min(most, peer->m_requests.size()); ++n) {
            const auto& bytes = peer->m_requests[n].bytes;
            all += HexText(Bytes(bytes).subspan(2, 1)) + (bytes[3] ? Format(":%d ", bytes[3]) : " ");
        }
        peer->m_requests.clear();
        return all;
    }
    // Polling goes on without the watchdog.
    void ExpectData()
    {
        EXPECT_FALSE(AnyTransfer());
        peer->m_requests.clear();
        EXPECT_TRUE(Until(3000, [this] { return CountRequests("02 0E 02") > 1; }));
        EXPECT_EQ(CountRequests("02 0E 01"), 0);
        EXPECT_EQ(g_LinkAlive, 1);
    }
    // Sends what waits. The unit answers with its data, so that the link stays up.
    Texts Sent(std::size_t bytes)
    {
        peer->m_answersCommands = true;
        Until(12'000, [] { return !g_Parser.CommandsWait(); });
        return TakeCommands(bytes);
    }
    void Arrive(Frame frame, void (*addCheck)(Frame&))
    {
        addCheck(frame);
        g_Parser.m_CommPort.Arrive(frame);
        HandleMessages(1000);
        Drain();
    }
    std::string Saved(const char* extension) { return ReadWholeFile(home / (file + extension)).value_or(""); }
};

TEST_F(FourteenBytes, TheStartIsMadeOnceARun)
{
    // The first request is the hub's, which finds the model by its answer.
    const std::pair<const char*, const char*> cases[] = {
        {"35", "01 01 01 01 01 02 02 02 "}, {"36", "01 01 01 01 01 20 20 02 "}, {"32", "01 01 01 01 01 20 20 02 "}};
    for (const auto& [system, requests] : cases) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        EXPECT_EQ(CurrentModel().type, ParseInt(system));
        EXPECT_EQ(CountRequests("02 0E 02"), 6); // five cycles make the first complete data set
        EXPECT_EQ(TakeRequests(8), requests);
        EXPECT_EQ(g_OduSerialText[0], system[1] == '5' ? "" : Format("S%sA0001", system));
        g_Parser.CreateModelObjects();
        Advance(2000);
        EXPECT_EQ(TakeRequests(3), "01 02 02 ");
        StartAnew();
    }
}

TEST_F(FourteenBytes, NothingIsShownBeforeItsPageHasCome)
{
    Connect("36");
    Disturb("lose times=2 02 .. 66"); // the slave
    ASSERT_TRUE(Until(20'000, [this] { return CountRequests("02 0E 02") == 2; }));
    EXPECT_EQ(Cell(5, 1, 1, 2) + Cell(5, 1, 1, 3) + Cell(1, 1, 1, 4) + Cell(2, 1, 1, 6), "");
    ASSERT_TRUE(Until(20'000, [this] { return !Cell(5, 1, 1, 2).empty(); }));
    for (const int column : {2, 3})
        EXPECT_NEAR(ParseReal(Cell(5, 1, 1, column)), 26, 1); // air
    for (int unit = 1; unit <= 6; ++unit)
        EXPECT_NEAR(ParseReal(Cell(2, 1, unit, 6)), 24, 5) << unit;
}

TEST_F(FourteenBytes, EveryPageComesThroughInAnyBlocks)
{
    for (const int block : {1, 32, 62, 256}) {
        SCOPED_TRACE(block);
        Connect("36-large");
        peer->UseBlocks(block);
        ASSERT_TRUE(Until(60'000, [] { return g_FirstCycleDone == 1; }));
        status.notices.clear();
        peer->m_requests.clear();
        g_ItemStore.ClearAll();
        Advance(14'000);
        EXPECT_EQ(status.notices.size(), 0u);
        EXPECT_LE(CountRequests("02 0E 01"), 1); // now and then
        EXPECT_GE(CountRequests("02 0E 02"), 2);
        EXPECT_EQ(Cell(4, 1, 1, 5), "32"); // inverter of the fourth unit
        for (int unit = 1; unit <= 64; ++unit)
            EXPECT_NEAR(ParseReal(Cell(2, 1, unit, 6)), 25, 3) << unit;
        StartAnew();
    }
}

// Once the link is down it may be another unit, and is only asked who it is.
TEST_F(FourteenBytes, AfterASilenceDataAreAskedForAtOnce)
{
    for (const auto& [system, requests] :
         {std::pair{"35", "01 02 01 02 01 "}, {"32", "02 02 01 "}, {"48", "02 02 01 "}}) {
        ConnectAndPoll(system);
        Disturb("silence ms=20000");
        Advance(2000);
        TakeRequests();
        Advance(8000);
        EXPECT_EQ(TakeRequests(), requests) << system;
        StartAnew();
    }
}

TEST_F(FourteenBytes, RubbishMakesItAskWhatTheUnitIs)
{
    for (const auto& [system, request] : {std::pair{"28", "01 "}, {"27", "02 "}}) {
        ConnectAndPoll(system);
        TakeRequests();
        status.notices.clear();
        g_Parser.m_CommPort.Ring().Append(Frame(31, 0xEE));
        Arrive({0x02, 8, 107, 0, 0, 0, 0}, AddCrc8);
        EXPECT_EQ(TakeRequests(), request);
        EXPECT_EQ(Told(kBadChecksum), request[1] == '1');
        StartAnew();
    }
}

TEST_F(FourteenBytes, ShowcasesComeInFramesOfTheOtherLink)
{
    ConnectAndPoll("65");
    for (int unit = 1; unit <= 4; ++unit)
        EXPECT_NE(Cell(2, 1, unit, 6), "") << unit;
    EXPECT_EQ(Told(kBadChecksum), 0);
}

// ---- Commands

TEST_F(FourteenBytes, IndoorUnitsGetTheirGroupsTwice)
{
    for (const char* system : {"23", "24", "25", "26", "32", "35", "36", "48"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        Address(GroupOfTen(0) | GroupOfTen(6), {.nSelected = 1});
        g_IDUCommand[0] = {1, 24, 2, 0, 3};  // cool, high
        g_IDUCommand[8] = {1, 16, 1, 0, 1};  // fan, low
        g_IDUCommand[59] = {1, 26, 0, 2, 3}; // stop
        g_IDUCommand[63] = {1, 30, 3, 0, 2}; // heat, middle
        g_Parser.Send(kSendMessage, kSendIduCommands);
        g_IDUCommand[0].nMode = 3; // too late
        const std::string first = "02 0E B0 00 B9 07 07 07 07 07 07 07 51",
                          last = "02 0E B6 0B 07 07 07 EF 00 00 00 00 00";
        EXPECT_EQ(Sent(13), (Texts{first, first, last, last}));
        ExpectData();
        StartAnew();
    }
}

TEST_F(FourteenBytes, ValvesByKindAndClass)
{
    const char* frames[kEevKinds] = {"02 0E F1 80 81 34 00 00 00 00 00 00 07", "02 16 F9 80 81 12 34 00 00 00 00 00 00",
                                     "02 0E E1 80 81 34 00 00 00 00 00 00 07", "02 0E D1 80 81 34 00 00 00 00 00 00 07",
                                     "02 0E D1 81 81 34 00 00 00 00 00 00 07"};
    const std::pair<const char*, const char*> served[] = {
        {"23", "11111"}, {"25", "11111"}, {"32", "11111"}, {"24", "10111"}, {"35", "10111"},
        {"36", "10111"}, {"48", "10111"}, {"26", "10100"}, {"27", "10100"}, {"28", "10100"}};
    for (const auto& [system, kinds] : served) {
        ConnectAndPoll(system);
        g_IduEevTable.aEntry[8] = {1, 0x1234};
        g_IduEevTable.aEntry[15] = {1, 7};
        g_IduEevTable.aGroupCode[0] = 1;
        g_DrainPumpOn = 1;
        for (int kind = 0; kind < kEevKinds; ++kind) {
            RaiseEevRequest(EevKind(kind));
            peer->m_answersCommands = true;
            Advance(3500);
            EXPECT_EQ(TakeCommands(13), Texts(kinds[kind] == '1' ? 2 : 0, frames[kind])) << system << ", " << kind;
            EevRequest(EevKind(kind)) = 0;
        }
        ExpectData();
        StartAnew();
    }
}

TEST_F(FourteenBytes, ControlFramesGoRoundUntilTheWindowEndsThem)
{
    ConnectAndPoll("26");
    SendArea& area = g_Parser.CurrentController()->m_OduCtrl;
    ASSERT_EQ(area.slots.size(), 6u);
    area.slots[0] = {true, {0x02, 0x0E, 0xA0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 0xFF}};
    area.slots[1] = {false, {0x02, 0x0E, 0xA1}};
    area.slots[2] = {true, {0x02, 0x0E, 0xA6, 0x80}};
    area.count = 3;
    g_OduControlPending = 1;
    peer->m_requests.clear();
    ASSERT_TRUE(Until(30'000, [this] { return peer->m_commands.size() == 8; })); // and it answers none of them
    EXPECT_GE(CountRequests("02 0E 02"), 2); // so it is asked for its data in between
    g_OduControlPending = 0;
    const Texts sent = TakeCommands(13);
    for (std::size_t n = 0; n < sent.size(); ++n)
        EXPECT_EQ(sent[n], n % 2 ? "02 0E A6 80 00 00 00 00 00 00 00 00 00" : "02 0E A0 01 02 03 04 05 06 07 08 09 0A");
    Advance(2000);
    ExpectData();
    EXPECT_EQ(boxes, Texts());
}

TEST_F(FourteenBytes, PagesForHeatRecoveryUnitsKeepTheirLongCheck)
{
    ConnectAndPoll("35");
    g_Parser.Send(kSendMessage, kSendHruSystem);
    g_Parser.Send(kSendMessage, kSendHruUnit);
    EXPECT_EQ(Sent(4), (Texts{"02 1A 90 64", "02 1A 90 64", "02 29 8F 64", "02 29 8F 64"}));
    ExpectData();
}

TEST_F(FourteenBytes, TheSimulatedIndoorUnitsDoAsTheyAreTold)
{
    ConnectAndPoll("24");
    EXPECT_EQ(g_IduStatus[6].nMode, 0);
    Address(GroupOfTen(0), {.nSelected = 1});
    g_IDUCommand[5] = {1, 24, 2, 0, 3};
    g_Parser.Send(kSendMessage, kSendIduCommands);
    g_IduEevTable.aEntry[5] = {1, 35};
    g_IduEevTable.aGroupCode[0] = 0;
    RaiseEevRequest(EevKind::Original);
    EXPECT_EQ(Sent(3).size(), 4u);
    ExpectData();
    EXPECT_EQ(g_IduStatus[6].nMode, 2);
    EXPECT_EQ(g_IduStatus[1].nMode, 0);
    EXPECT_EQ(Cell(2, 1, 6, 5), "350");
}

// ---- The indoor-unit line

TEST_F(FourteenBytes, EntriesOfTheLine)
{
    const struct {
        int kind;
        IDU_COMMAND command;
        const char *entry, *ofChiller;
    } cases[] = {
        {0, {1, 24, 1, 0, 3}, "05 2B 32 09", "05 2B 32 09"},
        {0, {1, 24, 2, 0, 1}, "05 2B 10 09", "05 2B 10 09"},
        {0, {1, 30, 3, 0, 2}, "05 2B 24 0F", "05 2B 24 0F"},
        {0, {1, 24, 0, 3, 2}, "05 2A 20 09", "05 2A 20 09"},
        {kDXC, {1, 24, 3, 0, 2}, "05 2B 20 9C", "05 2B 20 96"},
        {kWHU, {1, 24, 3, 0, 2}, "05 8B B2 B2", "05 8B 00 00"},
        {kWHU, {1, 24, 2, 0, 2}, "05 0B 86 32", "05 0B 00 00"},
        {kWHU, {1, 24, 0, 3, 2}, "05 8A B2 32", "05 0A 00 00"},
        {kCASCADE, {1, 24, 3, 0, 2}, "05 8B D0 D0", "05 8B 00 00"},
        {kCASCADE, {1, 24, 1, 0, 2}, "05 8A D0 50", "05 4B 00 00"},
    };
    for (const auto& c : cases) {
        g_SpecialIduKind[5] = c.kind;
        EXPECT_EQ(HexText(PackIDUCommandB(5, c.command)), c.entry);
        EXPECT_EQ(HexText(PackChillerCommand(5, c.command)), c.ofChiller);
    }
}

TEST_F(FourteenBytes, CommandsAnswerThePollsOfTheLine)
{
    for (const char* system : {"23-line", "24-line", "26-line", "32-line", "35-line", "36-line"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        EXPECT_EQ(CountRequests("02"), 0);
        EXPECT_NEAR(ParseReal(Cell(2, 1, 5, 6)), 24, 5);
        g_IDUCommand[5] = {1, 24, 3, 0, 2};
        g_Parser.Send(kSendMessage, kSendIduCommands);
        Advance(15'000);
        EXPECT_EQ(TakeCommands(10), Texts{"58 81 00 00 00 00 06 2B 24 09"});
        StartAnew();
    }
}

TEST_F(FourteenBytes, CommandsGoAsPacketsWhereTheLineHasThem)
{
    ConnectAndPoll("23-packets");
    g_IDUCommand[5] = {1, 24, 3, 0, 2};
    g_Parser.Send(kSendMessage, kSendIduCommands);
    Advance(10'000);
    ASSERT_EQ(peer->m_commands.size(), 2u);
    CVFrameParser packet;
    packet.Parse(peer->m_commands[0].bytes);
    EXPECT_EQ(packet.Address2()[3], 106);
    EXPECT_EQ(packet.Items().at(3).nValue, 0x24);
    TakeCommands();
}

// The model dialog offers no line for these; the settings file may name it.
TEST_F(FourteenBytes, CombinationUnitsAndChillersOnTheLine)
{
    const auto sums = [](Frame& frame) {
        frame.resize(20);
        SetPacket20Sums(std::span(frame).first<20>());
    };
    const auto crc = [](Frame& frame) {
        frame.resize(18);
        AddCrc16BE(frame);
    };
    int answers = 0;
    g_Parser.m_CommPort.SetLine({nullptr, [&](Bytes frame) { answers += frame[0] == 'X'; }});
    for (const int type : {Type::SlimJorin, Type::QTCWater}) {
        const bool combination = type == Type::SlimJorin;
        SetModelType(type);
        g_Setup.Ref = "R410A";
        g_Setup.bIduLink = g_bModelChosen = g_System.UnitOfIDU = 1;
        g_Parser.Start(*this, factories);
        g_Parser.CreateModelObjects();
        status.notices.clear();
        answers = 0;

        Arrive({'Y', 1, 2}, crc);
        EXPECT_EQ(LinkStatus(), combination ? kLinkAlive : kBadLineFrame);
        Arrive({'Y', 1, 2}, sums);
        EXPECT_EQ(LinkStatus(), combination ? kBadChecksum : kLinkAlive);
        Arrive({0x90, 1, 2}, crc);
        Arrive({0xF0, 1, 2}, crc);
        EXPECT_EQ(Told(kBadLineFrame), combination ? 0 : 3);
        for (const std::uint8_t poll : {1, 2, 4, 1})
            Arrive({'X', poll}, sums);
        EXPECT_EQ(answers, combination ? 2 : 4);
        for (int n = 0; n < 5; ++n)
            Arrive({1, 0x3D, 9, 0x6F, 0xA2, 0x95}, sums);
        EXPECT_EQ(g_FirstCycleDone, combination);
        StartAnew();
    }
    g_Parser.m_CommPort.SetLine({});
}

// ---- Black box and report

TEST_F(FourteenBytes, BlackBoxesAreReadPartByPart)
{
    const struct {
        const char* system;
        int parts, columns;
        bool rewinds;
    } cases[] = {{"26", 4, 178, false}, {"27", 4, 164, false}, {"28", 1, 45, true},  {"29", 1, 38, true},
                 {"32", 1, 49, false},  {"34", 1, 48, false},  {"35", 1, 49, false}, {"36", 4, 219, false},
                 {"48", 2, 75, true},   {"65", 1, 33, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.system);
        file = c.system;
        ConnectAndPoll(file);
        peer->UseBlocks(62);
        Disturb("lose good=2 02 2C 6C");
        Disturb("spoil good=5 02 2C 6C");
        Disturb("cut good=9 02 2C 6C");
        Disturb("noise good=12 02 2C 6C");
        TakeRequests();
        g_Parser.SaveBlackBox();
        EXPECT_EQ(CountRequests("02 0E 03"), 17 * c.parts + 3 + c.rewinds);
        EXPECT_EQ(CountRequests(Format("02 0E 03 %02X", unsigned(16 * 8 + c.parts - 1)).c_str()), 1);
        const std::string text = Saved(".CSV");
        const auto lines = Split(Trim(text), '\n');
        ASSERT_EQ(lines.size(), 3u + 17);
        for (int n = 1; n <= 17; ++n) {
            const std::string_view record = lines[2 + n];
            EXPECT_EQ(ParseInt(record), n);
            EXPECT_EQ(std::ranges::count(record, ','), c.columns);
            EXPECT_EQ(Trim(record.substr(record.find(','))), Trim(lines[3].substr(1))); // no part in another's place
        }
        EXPECT_EQ(boxes, Texts());
        peer->UseBlocks(0);
        Advance(1500);
        ExpectData();
        StartAnew();
    }
}

TEST_F(FourteenBytes, TheBlackBoxWaitsForTheEndOfALongBurst)
{
    ConnectAndPoll("36-large");
    peer->UseBlocks(62);
    peer->m_finishesBursts = true;
    TakeRequests();
    ASSERT_TRUE(Until(10'000, [this] { return !peer->m_requests.empty(); }));
    Advance(300);
    g_Parser.SaveBlackBox();
    EXPECT_EQ(CountRequests("02 0E 03"), 68);
    EXPECT_EQ(boxes, Texts());
}

TEST_F(FourteenBytes, TheReportWaitsForTheEndOfALongBurst)
{
    for (const char* system : {"26", "35"}) {
        SCOPED_TRACE(system);
        file = system;
        // Its last page comes after those of 64 indoor units, six seconds in all.
        std::string text = *ReadWholeFile(JoinPath(SOURCE_DIR, "tests/peer/" + file + ".peer")), more;
        for (int n = 7; n <= 64; ++n)
            more += Format("send 02 00 6A %02X 00 3D 09 B4 00 6F A2 95 len=20\n", unsigned(n));
        text.insert(text.find("send 02 00 6B"), more);
        ReplaceWholeFile(home / "long.peer", text);
        PeerSystem unit;
        ASSERT_EQ(unit.Load(home / "long.peer"), "");
        Connect(std::move(unit));
        peer->UseBlocks(62);
        peer->m_finishesBursts = true;
        ASSERT_TRUE(Until(200'000, [] { return g_FirstCycleDone == 1; }));
        TakeRequests();
        ASSERT_TRUE(Until(10'000, [this] { return !peer->m_requests.empty(); }));
        status.notices.clear();
        g_Parser.SaveItrReport();
        EXPECT_EQ(boxes, Texts());
        EXPECT_NE(Saved(".HTML").find("COOLING"), std::string::npos);
        EXPECT_EQ(Told(kNoAnswer), 0);
        StartAnew();
    }
}

TEST_F(FourteenBytes, UnitsThatAreNotThereHaveNoValuesInTheFiles)
{
    // Each has two units, and sends zeros for the others.
    for (const char* system : {"26", "27", "36"}) {
        SCOPED_TRACE(system);
        file = system;
        ConnectAndPoll(file);
        ASSERT_EQ(g_System.UnitOfODU, 2);
        g_Parser.SaveBlackBox();
        const std::string text = Saved(".CSV");
        const auto lines = Split(text, '\n');
        const auto names = Split(lines.at(2), ','), fields = Split(lines.at(3), ',');
        ASSERT_EQ(names.size(), fields.size());
        for (std::size_t n = 0; n < names.size(); ++n) {
            if (names[n].ends_with("(S1)") || names[n].ends_with("(S2)")) {
                EXPECT_EQ(fields[n] == "-", names[n].ends_with("(S2)")) << names[n];
            } else if (names[n].ends_with("Operation Mode") && file != "27") { // of the system, in the frame of S2
                EXPECT_EQ(fields[n], "1");
            }
        }
        if (file != "36") {
            g_Parser.SaveItrReport();
            EXPECT_NE(g_ItrText[61], "-"); // discharge of S1
            for (const int field : {49, 65, 68, 72, 83, 91, 107, 118})
                EXPECT_EQ(g_ItrText[field], "-") << field;
        }
        Advance(1500);
        StartAnew();
    }
}

TEST_F(FourteenBytes, AnotherRecordOrPartThanWasAskedForIsNotWritten)
{
    ConnectAndPoll("36");
    Disturb("other good=1 02 2C 6C");
    TakeRequests();
    g_Parser.SaveBlackBox();
    EXPECT_EQ(TakeRequests(6), "03 03:1 03:1 03:2 03:3 03:8 ");
    EXPECT_NE(Saved(".CSV").find("\r\n1,56,56,"), std::string::npos);
}

TEST_F(FourteenBytes, ReportsAreReadToTheirEnd)
{
    for (const char* system : {"26", "27", "28", "35"}) {
        SCOPED_TRACE(system);
        file = system;
        ConnectAndPoll(file);
        g_Parser.SaveItrReport();
        const auto whole = g_ItrText;
        EXPECT_NE(Saved(".HTML").find("COOLING"), std::string::npos);
        ExpectData();

        Disturb("lose 02 1F 6D 01");
        Disturb("cut 02 1F 6D 02");
        Disturb(file == "35" ? "spoil 02 1F 6D 06" : "other 02 1F 6D 06");
        TakeRequests();
        g_Parser.SaveItrReport();
        EXPECT_EQ(TakeRequests(), "04:1 04:1 04:2 04:2 04:3 04:4 04:5 04:6 04:6 04:7 02 ");
        EXPECT_TRUE(std::equal(whole.begin() + 3, whole.end(), g_ItrText.begin() + 3)); // after the time of day
        EXPECT_EQ(boxes, Texts());
        ExpectData();
        StartAnew();
    }
}

TEST_F(FourteenBytes, ModelsWithoutSuchFilesAskForNothing)
{
    for (const char* system : {"23", "24", "36", "48"}) {
        ConnectAndPoll(system);
        const bool box = CurrentModel().Has(Feature::BlackBox);
        g_Parser.SaveItrReport();
        if (!box)
            g_Parser.SaveBlackBox();
        EXPECT_EQ(boxes.size(), box ? 1u : 2u);
        EXPECT_EQ(CountRequests("02 0E 03") + CountRequests("02 0E 04"), 0);
        StartAnew();
    }
}

// ---- Information about the units

TEST_F(FourteenBytes, InformationOfWaterSourceUnits)
{
    for (const char* system : {"24", "36"}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        items.clear();
        EXPECT_TRUE(g_Parser.RequestOduInfo());
        Advance(500);
        EXPECT_EQ(items["12.1.3.105"], "9120");
        ExpectData();

        g_OduSerialText = {};
        Disturb("lose 02 .. 8C");
        EXPECT_TRUE(g_Parser.RequestProductInfo());
        Advance(2000);
        EXPECT_EQ(g_OduSerialText[0], Format("S%sA0001", system));
        ExpectData();

        TakeRequests();
        Disturb("spoil 02 .. 83 03");
        EXPECT_TRUE(g_Parser.RequestIduOpTime());
        EXPECT_TRUE(Until(5000, [] { return !g_IduOpTimeRead; }));
        EXPECT_EQ(TakeRequests(8), "11:1 11:2 11:3 11:3 11:4 11:5 11:6 02 ");
        EXPECT_EQ(items["13.1.1.604"], "8400");
        ExpectData();

        items.clear();
        g_bDisplayRunning = 0;
        EXPECT_TRUE(g_Parser.RequestIduOpTime());
        EXPECT_TRUE(Until(5000, [] { return !g_IduOpTimeRead; }));
        EXPECT_EQ(items["13.1.1.604"], "8400");
        StartAnew();
    }
}

TEST_F(FourteenBytes, CompactUnitsTellTheSerialNumbersOfTheirIndoorUnits)
{
    ConnectAndPoll("32");
    const std::string serials = "21:1 21:2 21:3 21:4 21:5 21:6 02 ";
    TakeRequests();
    EXPECT_TRUE(g_Parser.RequestIduOpTime());
    Advance(3000);
    EXPECT_EQ(TakeRequests(13), "11:1 11:2 11:3 11:4 11:5 11:6 " + serials);

    ClearReportedTexts();
    g_Parser.SaveModelInfo();
    EXPECT_EQ(TakeRequests(8), "20 " + serials);
    EXPECT_EQ(g_IduModelText[5] + " " + g_IduSerialText[5], "CAS4W071 I32A0001");
    Advance(100);
    EXPECT_NE(Saved(".CSV").find("I32A0001"), std::string::npos);
    EXPECT_EQ(boxes, Texts());
    ExpectData();

    // There is a seventh, without power, which the outdoor unit does not count.
    g_System.UnitOfIDU = 7;
    g_Parser.SaveModelInfo();
    Advance(100);
    EXPECT_EQ(std::exchange(boxes, {}), Texts{AboutFile("TXT_MODEL_LIST_GAPS")});
    g_System.UnitOfIDU = 6;

    // Only the first one answers.
    Disturb("lose good=1 times=100 02 .. 8D");
    g_Parser.SaveModelInfo();
    Advance(100);
    EXPECT_EQ(boxes, Texts{AboutFile("TXT_MODEL_LIST_GAPS")});
    ExpectData();

    // A unit that does not know the question does not hold up the data for ever.
    Disturb("lose times=100 02 .. 8D");
    EXPECT_TRUE(g_Parser.RequestProductInfo());
    EXPECT_TRUE(Until(40'000, [] { return !AnyTransfer(); }));
    ExpectData();
}

TEST_F(FourteenBytes, HostileBytesHarmNobody)
{
    std::mt19937 random(14);
    g_Parser.m_CommPort.SetLine({nullptr, [](Bytes) {}});
    for (const int type : {Type::AerisIV, Type::NeritIV, Type::AerisIV_HR, Type::GHP_II, Type::QTCWater, Type::QTCVanta,
                           Type::AerisS, Type::AerisS_HR, Type::NeritIV_HR, Type::SlimJorin, Type::VantaCDU})
        for (const bool onLine : {false, true}) {
            SetModelType(type);
            g_Setup.Ref = "R410A";
            g_System.UnitOfODU = CurrentModel().most.odu;
            g_System.UnitOfIDU = CurrentModel().most.idu;
            g_Setup.bIduLink = onLine;
            g_bModelChosen = 1;
            g_Parser.Start(*this, factories);
            g_Parser.CreateModelObjects();
            g_Setup.bBaudSwitched = 1;
            g_BlackBoxPath = g_ItrPath = home / "file";
            Controller& controller = *g_Parser.CurrentController();
            for (int n = 0; n < 600; ++n) {
                constexpr int kCodes[] = {41,  100, 101, 102, 103, 104, 105, 106, 107,
                                          108, 109, 110, 111, 123, 130, 131, 140, 141};
                Frame bytes(onLine && n % 3 ? 20 : 1 + random() % 100);
                std::ranges::generate(bytes, [&] { return std::uint8_t(random()); });
                if (n % 3 && onLine) { // good frames with wild contents
                    bytes[0] = std::uint8_t(n % 2 ? 'X' : random() % 90);
                    SetPacket20Sums(std::span(bytes).first<20>());
                } else if (n % 3 && bytes.size() > 4) {
                    const int code = g_BlackBoxMode ? 108 : g_ItrMode ? 109 : kCodes[random() % std::size(kCodes)];
                    const bool crc8 = code == 100 || (code >= 105 && code <= 110 && code != 108);
                    bytes.resize(code == 108 ? 42 : code == 109 ? 30 : bytes.size());
                    bytes[0] = 2, bytes[1] = std::uint8_t(bytes.size() + (crc8 ? 1 : 2)), bytes[2] = std::uint8_t(code);
                    if (random() % 2)
                        bytes[3] = std::uint8_t(code == 41 ? 98 + random() % 12 : random() % 9);
                    if (code == 100)
                        bytes[3] = std::uint8_t(n); // the same name twice would be that of another machine
                    (crc8 ? AddCrc8 : AddCrc16BE)(bytes);
                }
                if (!onLine && n % 50 == 49) {
                    g_BlackBoxMode = g_ItrMode = g_BlackBoxRecord = g_BlackBoxSubPage = 0;
                    if (n % 200 == 49)
                        g_BlackBoxMode = controller.StartBlackBox();
                    else if (n % 200 == 99)
                        g_ItrMode = controller.StartItrReport();
                    else if (n % 200 == 149)
                        g_Parser.RequestIduOpTime();
                }
                g_Parser.m_CommPort.Arrive(bytes);
                HandleMessages(1000);
                if (random() % 20 == 0)
                    AdvanceTime(clock, 400);
                g_ItemQueue.RemoveAll();
            }
            EXPECT_GT(Told(kLinkAlive), 0) << type;
            StartAnew();
        }
    g_Parser.m_CommPort.SetLine({});
}
} // namespace
