#include "proto/FrameCodes.h"
#include "proto/LinkState.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"
#include "tests/controllers/HubTest.h"

namespace
{
// A cell of the item store and what must stand there.
struct Value {
    int group, section, sub, row, column;
    double least, most;
};

// Fed by the outdoor-unit link alone, in the order of its pages: versions, drives, steps, protections, noise, indoor
// units that answer.
const std::vector<Value> kLinkValues = {
    {1, 6, 1, 1, 5, 1, 2},    {1, 5, 2, 1, 2, 5, 17},  {6, 1, 1, 16, 2, 2, 2},
    {8, 1, 1, 26, 2, 55, 57}, {1, 2, 1, 1, 11, 5, 15},
};

struct System {
    const char* name;
    int type;
    UnitCounts counts;
    std::vector<Value> values; // main page, indoor units, heat-recovery units
};

class Polling : public HubTest, public testing::WithParamInterface<System>
{
protected:
    void ExpectValues(const std::vector<Value>& values)
    {
        for (const Value& v : values) {
            const std::string text = Cell(v.section, v.sub, v.row, v.column, v.group);
            const std::string place = Format("%d.%d.%d row %d column %d", v.group, v.section, v.sub, v.row, v.column);
            EXPECT_FALSE(text.empty()) << place;
            EXPECT_GE(ParseReal(text), v.least) << place;
            EXPECT_LE(ParseReal(text), v.most) << place;
        }
    }
};

// From the opened port to the first complete data set, and on.
TEST_P(Polling, FillsAllTables)
{
    const System& system = GetParam();
    const bool link =
        ParseInt(std::string_view(system.name).substr(2)) == 0 && std::string_view(system.name).size() == 2;
    ConnectAndPoll(system.name);
    EXPECT_EQ(g_Proto.nModelType, system.type);
    EXPECT_EQ(g_System.UnitOfODU, system.counts.odu);
    EXPECT_EQ(g_System.UnitOfIDU, system.counts.idu);
    EXPECT_EQ(g_System.UnitOfHRU, system.counts.hru);
    EXPECT_EQ(asked, 1);
    ExpectValues(system.values);
    if (link)
        ExpectValues(kLinkValues);

    // All goes on, and nothing is announced twice. A healthy unit is never called silent.
    status.notices.clear();
    peer->m_requests.clear();
    const int cycles = link ? 20 : 0;
    Advance(30'000);
    EXPECT_EQ(status.notices.size(), 0u);
    EXPECT_GE(CountRequests("02 08 0C 00 55"), cycles);
    EXPECT_EQ(boxes, std::vector<std::string>());
    EXPECT_EQ(closedProgram, 0);
}

// A slow line brings a frame in pieces, and a request in the middle of it would cost the rest.
TEST_P(Polling, TakesFramesByteByByte)
{
    Connect(GetParam().name);
    peer->UseBlocks(1);
    EXPECT_TRUE(Until(300'000, [] { return g_FirstCycleDone == 1; }));
    EXPECT_EQ(LinkStatus(), kLinkAlive);
    ExpectValues(GetParam().values);
}

// Some units let a burst of pages run to its end before they look at the next request. They must not be flooded.
TEST_P(Polling, WaitsForWhatIsOnItsWay)
{
    Connect(GetParam().name);
    peer->m_finishesBursts = true;
    ASSERT_TRUE(Until(300'000, [] { return g_FirstCycleDone == 1; }));
    EXPECT_LE(CountRequests("02 08 0A"), 8);
    EXPECT_LE(CountRequests("02 08 25"), 6);
    EXPECT_EQ(LinkStatus(), kLinkAlive);
    ExpectValues(GetParam().values);
}

// clang-format off
const System kSystems[] = {
    {"53", Type::Aeris5,            {2, 10, 0}, {{1, 1, 1, 1, 4, 2700, 2950}, {1, 5, 1, 1, 3, 34, 36}, {1, 2, 1, 10, 6, 23, 25}, {5, 1, 1, 2, 2, 10, 10},
                            {11, 1, 1, 3, 2, 14.6, 14.6}}},
    {"57", Type::Kesto5,            {1, 6, 0},  {{1, 1, 1, 1, 4, 2700, 2950}, {1, 5, 1, 1, 2, 1, 3}, {1, 2, 1, 1, 7, 40, 43}, {5, 1, 1, 2, 2, 6, 6}}},
    {"52", Type::Aeris5_HR,         {2, 8, 2},  {{1, 1, 1, 1, 4, 2500, 2700}, {1, 5, 1, 1, 3, 17, 19}, {1, 2, 1, 8, 6, 19, 21}, {5, 1, 1, 6, 2, 60, 60},
                            {7, 1, 1, 26, 3, 4, 4}, {7, 1, 1, 34, 3, 8, 8}}},
    {"58", Type::Kesto5_HR,         {1, 5, 1},  {{1, 1, 1, 1, 4, 2500, 2700}, {1, 5, 1, 1, 2, 17, 19}, {1, 2, 1, 5, 6, 20, 23}, {7, 1, 1, 26, 2, 4, 4}}},
    {"59", Type::VantaJorin,        {1, 4, 0},  {{1, 1, 1, 1, 4, 2300, 2500}, {1, 5, 1, 1, 2, 27, 29}, {1, 2, 1, 1, 6, -22, -19}, {5, 1, 1, 2, 5, 4, 4}}},
    {"53-line", Type::Aeris5,       {2, 10, 0}, {{1, 1, 1, 1, 4, 2700, 2950}, {1, 5, 1, 1, 3, 34, 36}, {1, 2, 1, 10, 6, 23, 25}, {5, 1, 1, 2, 2, 10, 10}}},
    {"57-line", Type::Kesto5,       {1, 6, 0},  {{1, 1, 1, 1, 4, 2700, 2950}, {1, 5, 1, 1, 2, 1, 3}, {1, 2, 1, 1, 7, 39, 43}, {5, 1, 1, 2, 2, 6, 6}}},
    {"52-line", Type::Aeris5_HR,    {2, 8, 2},  {{1, 1, 1, 1, 4, 2500, 2700}, {1, 2, 1, 8, 6, 19, 21}, {5, 1, 1, 11, 2, 57, 62}, {7, 1, 1, 26, 3, 4, 4}}},
    {"58-line", Type::Kesto5_HR,    {1, 5, 1},  {{1, 1, 1, 1, 4, 2500, 2700}, {1, 2, 1, 5, 6, 20, 23}, {7, 1, 1, 18, 2, 4, 4}}},
    {"59-line", Type::VantaJorin,   {1, 4, 0},  {{1, 2, 1, 1, 2, 12, 12}, {1, 2, 1, 4, 2, 9, 9}}},
    {"53-packets", Type::Aeris5,    {2, 10, 0}, {{1, 1, 1, 1, 4, 2700, 2950}, {1, 5, 1, 1, 3, 34, 36}, {1, 2, 1, 10, 6, 23, 25}}},
    {"57-packets", Type::Kesto5,    {1, 6, 0},  {{1, 1, 1, 1, 4, 2700, 2950}, {1, 5, 1, 1, 2, 1, 3}, {1, 2, 1, 1, 7, 39, 43}}},
    {"52-packets", Type::Aeris5_HR, {2, 8, 2},  {{1, 1, 1, 1, 4, 2500, 2700}, {1, 2, 1, 8, 6, 19, 21}, {7, 1, 1, 26, 3, 4, 4}}},
    {"58-packets", Type::Kesto5_HR, {1, 5, 1},  {{1, 1, 1, 1, 4, 2500, 2700}, {1, 2, 1, 5, 6, 20, 23}, {7, 1, 1, 18, 2, 4, 4}}},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(Systems, Polling, testing::ValuesIn(kSystems), [](const auto& system) {
    std::string name = system.param.name;
    ReplaceAll(name, "-", "_");
    return name;
});

// ---- Identification

class Identification : public HubTest
{
protected:
    static PeerSystem System(const std::string& name)
    {
        PeerSystem system;
        EXPECT_EQ(system.Load(JoinPath(SOURCE_DIR, "tests/peer/" + name + ".peer")), "");
        return system;
    }
    // The cable is pulled out, and hangs at this unit when so much time has passed.
    void Move(const PeerSystem& system, int ms)
    {
        line->m_plugged = false;
        Advance(ms);
        const int baud = peer->Baud();
        peer.emplace(system).SetBaud(baud);
        line->m_plugged = true;
    }
};

TEST_F(Identification, ASilentUnitIsAskedFiveTimesThenTheEngineer)
{
    accepts = false;
    Connect("53");
    peer->Disturb({.kind = PeerFault::kSilence, .ms = 60'000});
    Advance(1700);
    EXPECT_EQ(peer->m_adapterCommands.size(), 1u); // it may stand at another speed, and needs time to change it
    EXPECT_GE(peer->m_requests.at(0).time, peer->m_adapterCommands[0].time + 500);
    EXPECT_EQ(CountRequests("02 08 0B 00 00 00"), 5);
    EXPECT_EQ(asked, 0);
    Advance(400);
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(closedProgram, 1); // nothing was chosen
}

TEST_F(Identification, EachFramingHasItsRequest)
{
    const struct {
        int type;
        const char* head;
        bool (*check)(Bytes);
    } cases[] = {{Type::Aeris5, "02 08 0B 00 00 00", CheckCrc16BE},
                 {Type::GHP_III, "02 08 0B 64 00 00", CheckCrc16LE},
                 {Type::Turbo2C, "01 04 00 01 00 32", CheckCrc16Modbus},
                 {Type::AerisIV, "02 0E 01 00 00 00", CheckCrc8},
                 {MTYPE_NONE, "02 0E 01 00 00 00", CheckCrc8}};
    for (const auto& c : cases) {
        const std::vector<std::uint8_t> request = IdentifyRequest(c.type);
        ASSERT_EQ(request.size(), c.check == CheckCrc8 ? 14u : 8u) << c.type;
        EXPECT_EQ(HexText(Bytes(request).first(6)), c.head);
        EXPECT_TRUE(c.check(request)) << c.type;
    }
}

TEST_F(Identification, ASpoiltAnswerNamesNoModel)
{
    Connect("53");
    SetModelByName("Aeris H/R", "Aeris 5 HR"); // what the settings said
    peer->Disturb({.kind = PeerFault::kSpoil, .times = 2});
    peer->Disturb({.kind = PeerFault::kNoise, .good = 2});
    ASSERT_TRUE(Until(3000, [this] { return asked == 1; }));
    EXPECT_EQ(g_Proto.nModelType, 53);
    EXPECT_EQ(CountRequests("02 08 0B 00 00 00"), 3);
}

TEST_F(Identification, TheRefrigerantOfAnotherMachineGoes)
{
    const struct {
        const char *family, *model, *refrigerant;
    } yesterday[] = {
        {"Aeris H/R", "Aeris 5 HR", ""},
        {"Aeris H/P", "Aeris 5", "R22"},
        {"Aeris H/P", "Aeris 5 A", "R22"}, // the same: a variant names itself later
    };
    for (const auto& was : yesterday) {
        PeerSystem system = System("53");
        system.settings["Model1"] = was.family;
        system.settings["Model2"] = was.model;
        system.settings["Ref"] = "R22";
        Connect(system);
        ASSERT_TRUE(Until(3000, [this] { return asked == 1; }));
        EXPECT_EQ(g_Setup.Ref, was.refrigerant) << was.model;
        StartAnew();
    }
}

TEST_F(Identification, AUnitThatNeverTellsItsVersionsIsAskedForItsData)
{
    for (const char* name : {"53", "51", "31"}) {
        Connect(name);
        Disturb("lose times=1000000 02 .. 0B");
        EXPECT_TRUE(Until(60'000, [] { return g_FirstCycleDone && !g_LinkDown; })) << name;
        Advance(60'000);
        EXPECT_FALSE(g_LinkDown) << name;
        peer->m_requests.clear();
        Advance(30'000);
        EXPECT_GT(CountRequests("02 08 0C"), 15) << name << ": a round of data takes a second";
        StartAnew();
    }
}

TEST_F(Identification, OneThatNeverAnswersTellsTheEngineerWhatToTry)
{
    Connect("53");
    peer->Disturb({.kind = PeerFault::kSilence, .ms = 600'000});
    Advance(15'000);
    EXPECT_EQ(boxes, std::vector<std::string>());
    Advance(60'000);
    EXPECT_EQ(boxes, std::vector{GetText("TXT_NEVER_ANSWERED")});
}

TEST_F(Identification, Page100ComesWithEitherCheck)
{
    for (void (*const addCheck)(std::vector<std::uint8_t>&) : {AddCrc8, AddCrc16BE}) {
        Connect("53");
        peer->Disturb({.kind = PeerFault::kSilence, .ms = 60'000});
        std::vector<std::uint8_t> frame = {0x02, 0x20, 0x64, 21, 1};
        frame.resize(addCheck == AddCrc8 ? 31 : 30);
        addCheck(frame);
        g_Parser.m_CommPort.Arrive(frame);
        HandleMessages(1);
        EXPECT_EQ(g_Proto.nModelType, 51);
        g_Parser.Stop();
        peer->m_complaints.clear();
        TearDown();
        SetUp();
    }
}

// Their pages come one by one there, over seconds.
TEST_F(Identification, OutdoorUnitsAreShownWholeOnTheIndoorLine)
{
    for (const char* const name : {"53-line", "53-packets"}) {
        Connect(name);
        ASSERT_TRUE(Until(60'000, [this] { return !Cell(1, 1, 1, 4).empty(); })) << name;
        const ITEM_VALUE* const highPressure = g_ItemStore.Find(1, 1, 1, 1, 4);
        EXPECT_GT(highPressure->shown[0], 2000) << name;
        EXPECT_GT(highPressure->shown[1], 2000) << name;
        TearDown();
        peer.reset();
        SetUp();
    }
}

// What has not come holds zeros, and no file may take them.
TEST_F(Identification, AnOutdoorUnitCountsAsHeardWithAllItsPages)
{
    const struct {
        const char* name;
        int unit;
        std::vector<int> lost; // byte 1 of its pages on the line, else byte 0
        int ms;                // for so long
        int again = -1;        // and this one once more
        std::vector<int> dead = {};
    } cases[] = {
        {"53-line", 1, {5, 6, 7, 8}, 70'000}, // it joins late
        {"53-line", 0, {2}, 20'000},          // two times, while page 1 comes four times
        {"6", 1, {103, 104, 105}, 60'000},
        {"6", 1, {103, 104, 105}, 60'000, 103, {1, 3, 5}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(Format("%s, unit %d", c.name, c.unit));
        Connect(c.name);
        const std::int64_t until = NowMs() + c.ms;
        int again = c.again;
        peer->m_loses = [&](Bytes frame) {
            const int page = frame[0] == 'X' ? frame[1] & 0x1F : frame[0];
            if (NowMs() >= until && page == again)
                return std::exchange(again, -1) == page;
            return std::ranges::count(c.dead, page) > 0 || (NowMs() < until && std::ranges::count(c.lost, page) > 0);
        };
        const auto values = [&] {
            std::vector<double> all;
            for (const int section : {4, 5})
                for (const int sub : {1, 2})
                    for (int row = 1; row <= 8; ++row)
                        all.push_back(ParseReal(Cell(section, sub, row, 2 + c.unit)));
            return all;
        };
        ASSERT_TRUE(Until(10'000, [] { return g_Parser.CurrentController() != nullptr; }));
        ASSERT_TRUE(Until(150'000, [&] { return IsCurrent(OduId(c.unit)); }));
        const std::vector<double> first = values();
        Advance(60'000);
        const std::vector<double> later = values();
        for (std::size_t n = 0; n < first.size(); ++n)
            EXPECT_NEAR(first[n], later[n], 5 + later[n] / 10) << n;
        StartAnew();
    }
}

TEST_F(Identification, WithoutAPortTheEngineerIsAskedAtOnce)
{
    PeerSystem system;
    ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, "tests/peer/53.peer")), "");
    peer.emplace(std::move(system));
    line.emplace(g_Parser.m_CommPort, *peer);
    line->m_plugged = false;
    SetModelByName("Aeris H/P", "Aeris 5");
    g_Setup.Ref = "R410A";
    g_Setup.Port = "/dev/none";
    g_Parser.Start(*this, factories);
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(boxes, std::vector{"Fail Port Open (/dev/none)\n" + GetText("TXT_ERROR_SETUP_PORT")});
    Advance(5000);
    EXPECT_EQ(LinkStatus(), kNoPort);
    EXPECT_EQ(peer->m_requests.size(), 0u);

    // The adapter comes later: the unit tells its versions all the same.
    line->m_plugged = true;
    g_System.UnitOfODU = 2;
    Advance(20'000);
    EXPECT_EQ(LinkStatus(), kLinkAlive);
    EXPECT_EQ(Cell(6, 1, 1, 7), "3.4.1,3.5.1");
}

TEST_F(Identification, AUnitThatIsPluggedInAfterABlackBoxIsNoticed)
{
    ConnectAndPoll("53");
    const std::int64_t begin = NowMs();
    Disturb("silence good=1 ms=20000 02 .. 3D");
    g_Parser.SaveBlackBox();
    Move(System("58"), int(begin + 7500 - NowMs()));
    EXPECT_TRUE(Until(10'000, [this] { return asked == 2; }));
    EXPECT_EQ(g_Proto.nModelType, 58);
}

// The unit was still counting when it was identified.
TEST_F(Identification, OtherNumbersOfUnitsAreANoteUnlessTheyWereEntered)
{
    ConnectAndPoll("53");
    g_System.UnitOfIDU = 12;
    PeerSystem system = System("53");
    for (const int told : {12, 10, 13}) {
        boxes.clear();
        constexpr int kIdus = 53;
        system.answers[0].turns[0][0].at(kIdus).value = told;
        Move(system, 10'000);
        Advance(65'000);
        EXPECT_FALSE(g_LinkDown);
        EXPECT_EQ(boxes.size(), told == 13 ? 1u : 0u) << told;
    }
}

// A unit that has just started sends pages of zeros. They decide nothing, and what it tells later counts.
TEST_F(Identification, PagesOfZerosDecideNothing)
{
    const struct {
        const char *name, *version = "";
        bool indoorUnits = false;
    } cases[] = {{"18", "", true}, {"31", "1.17.2,1.17.2", true}, {"38", "112"},         {"41"}, {"42"},
                 {"46"},           {"63", "1.17.2", true},        {"64", "1.17.2", true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const PeerSystem system = System(c.name);
        PeerSystem starting = system;
        for (auto& [place, value] : starting.registers.values)
            value = {};
        for (PeerSystem::Answer& answer : starting.answers)
            for (PeerBytes& frame : answer.turns.back())
                for (std::size_t n = system.framing == "page13" ? 1 : 4; n < frame.size(); ++n)
                    frame[n] = {};
        Connect(starting);
        Advance(40'000);
        EXPECT_EQ(g_Proto.nModelType, ParseInt(c.name));
        const int baud = peer->Baud();
        peer.emplace(system).SetBaud(baud);
        Advance(60'000);
        EXPECT_EQ(g_Proto.nModelType, ParseInt(c.name));
        EXPECT_EQ(Cell(6, 1, 1, 5), c.version);
        EXPECT_EQ(!Cell(2, 1, 1, 6).empty(), c.indoorUnits);
        StartAnew();
    }
}

// The versions of a gas heat pump III tell its variant, and so how its pages are read.
TEST_F(Identification, AGasHeatPumpThatHasJustStartedSoonTellsItsVariant)
{
    for (const auto& [name, yesterday] : {std::pair{"63", "GHP Vanta III"}, {"31", "GHP Vanta III Beta"}}) {
        SCOPED_TRACE(name);
        const PeerSystem system = System(name);
        PeerSystem starting = system;
        starting.settings["Model2"] = yesterday;
        for (PeerSystem::Answer& answer : starting.answers)
            if (PeerBytes& frame = answer.turns[0][0]; frame[2].value == crc16::kVersions)
                std::fill(frame.begin() + 4, frame.end(), PeerBytes::value_type());
        Connect(starting);
        Advance(30'000);
        EXPECT_NE(g_Proto.nModelType, ParseInt(name));
        const int baud = peer->Baud();
        peer.emplace(system).SetBaud(baud);
        EXPECT_TRUE(Until(20'000, [&] { return g_Proto.nModelType == ParseInt(name); }));
        StartAnew();
    }
}

// The frame that the hub knows does not tell it from the plain model.
TEST_F(Identification, AVariantMayNameItselfLate)
{
    for (const char* const name : {"54", "56", "60"}) {
        SCOPED_TRACE(name);
        PeerSystem system = System(name);
        for (PeerSystem::Answer& answer : system.answers)
            if (constexpr int kTold = 4; answer.turns[0][0][2].value == crc16::kSubModel) {
                answer.turns.insert(answer.turns.begin(), 10, answer.turns[0]);
                for (int turn = 0; turn < 10; ++turn)
                    answer.turns[turn][0][kTold] = {};
            }
        Connect(system);
        const int plain = ParseInt(name) == 60 ? 59 : 53;
        ASSERT_TRUE(Until(10'000, [&] { return g_Proto.nModelType == plain; }));
        EXPECT_TRUE(Until(60'000, [&] { return g_Proto.nModelType == ParseInt(name); }));
        StartAnew();
    }
}

TEST_F(Identification, ASlaveMayTellItsVersionsLate)
{
    PeerSystem system = System("53");
    auto& turns = system.answers[0].turns;
    turns.insert(turns.begin(), 10, turns[0]);
    for (int turn = 0; turn < 10; ++turn)
        for (int place = 17; place < 29; ++place)
            turns[turn][0][place] = {};
    Connect(system);
    ASSERT_TRUE(Until(10'000, [] { return g_Parser.CurrentController() != nullptr; }));
    g_System.UnitOfODU = 2; // entered by the engineer
    constexpr int kEeprom = 7;
    EXPECT_TRUE(Until(20'000, [this] { return Cell(6, 1, 1, kEeprom) == "3.4.1,-"; }));
    EXPECT_TRUE(Until(200'000, [this] { return Cell(6, 1, 1, kEeprom) == "3.4.1,3.5.1"; }));
}

TEST_F(Identification, LaterTheProgramStaysWithoutAModel)
{
    ConnectAndPoll("53");
    accepts = false;
    Move(System("61"), 10'000);
    Advance(60'000);
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(closedProgram, 0);
    g_Parser.CreateModelObjects(); // Refresh
    Advance(10'000);
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(g_Parser.CurrentController(), nullptr);

    ASSERT_TRUE(g_Parser.BeginChoice());
    SetModelByName("Chiller", "QTC Vanta II");
    accepts = true;
    EXPECT_TRUE(HubTest::ChooseModel() && g_Parser.OnModelConfirmed());
    EXPECT_TRUE(Until(10'000, [] { return !g_LinkDown; }));
}
} // namespace
