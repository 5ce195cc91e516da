#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "proto/TransferState.h"
#include "tests/controllers/HubTest.h"
#include "tests/support/FullDisk.h"

namespace
{
using Texts = std::vector<std::string>;

class Transfers : public HubTest
{
protected:
    // Data are asked for again, and the window of the transfer has closed.
    void ExpectData()
    {
        EXPECT_FALSE(AnyTransfer());
        peer->m_requests.clear();
        EXPECT_TRUE(Until(5000, [this] { return CountRequests("02 08 0C") > 1; }));
        EXPECT_EQ(g_LinkAlive, 1);
    }
    std::string Saved(const char* extension) { return ReadWholeFile(home / (file + extension)).value_or(""); }
    // The first field of each whole line of the black box after its head.
    std::string Records()
    {
        const std::string text = Saved(".CSV");
        const auto lines = Split(text, '\n');
        std::string numbers;
        for (std::size_t n = 3; n + 1 < lines.size(); ++n) {
            EXPECT_EQ(std::ranges::count(lines[n], ','), std::ranges::count(lines[2], ','));
            numbers += std::string(lines[n].substr(0, lines[n].find(','))) + " ";
        }
        EXPECT_EQ(lines.back(), "");
        return numbers;
    }

    End ShowProgress(const std::string& text, int ticks, const std::function<bool()>& done) override
    {
        const End end = HubTest::ShowProgress(text, ticks, [&] {
            if (++tick == pulledOut)
                line->Unplug();
            if (tick == lidClosed)
                clock.Advance(3'600'000);
            line->m_plugged |= tick == pluggedIn;
            return done();
        });
        if (std::exchange(pulledOutAtItsEnd, false)) { // the bar still fills up
            line->Unplug();
            Advance(1000);
        }
        return end;
    }
    std::string AskFile(const std::string& extension, OldFile old) override
    {
        if (std::exchange(pulledOutBehindDialog, false)) {
            line->Unplug();
            Advance(1000);
        }
        if (!std::exchange(line->m_plugged, true))
            Advance(5000);
        return HubTest::AskFile(extension, old);
    }

    int tick = 0, pulledOut = -1, pluggedIn = -1, lidClosed = -1; // ticks of progress windows
    bool pulledOutAtItsEnd = false, pulledOutBehindDialog = false;
};

TEST_F(Transfers, BlackBoxAndReportAreReadToTheirEnd)
{
    const struct {
        const char* fault;
        int requests; // for the black box
    } cases[] = {{"", 17},
                 {"lose good=4 02 BB 3D", 18},
                 {"spoil good=16 02 BB 3D", 18},
                 {"cut times=2 02 BB 3D", 19},
                 {"other good=2 02 BB 3D", 18},
                 {"noise times=17 02 BB 3D", 17}};
    for (const char* system : {"53", "57", "52", "58", "59"}) {
        ConnectAndPoll(system);
        for (const auto& c : cases) {
            SCOPED_TRACE(std::string(system) + ": " + c.fault);
            if (*c.fault)
                Disturb(c.fault);
            peer->m_requests.clear();
            boxes.clear();
            RemoveFile(home / "report.CSV");
            g_Parser.SaveBlackBox();
            EXPECT_EQ(Records(), "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 ");
            EXPECT_EQ(CountRequests("02 08 3D"), c.requests);
            EXPECT_EQ(boxes, Texts());
            ExpectData();
        }
        Disturb("lose good=3 02 20 3F");
        Disturb("spoil good=4 02 20 3F");
        RemoveFile(home / "report.HTML");
        boxes.clear();
        peer->m_requests.clear();
        if (CurrentModel().Has(Feature::InfoBeforeReport))
            g_Parser.ReadProductInfo();
        else
            g_Parser.SaveItrReport();
        Advance(100);
        EXPECT_EQ(progress.back(), "Now saving ITR data");
        EXPECT_EQ(CountRequests("02 08 3F"), 9);
        EXPECT_NE(Saved(".HTML").find(CurrentModel().type == Type::Kesto5 ? "HEATING" : "COOLING"), std::string::npos);
        EXPECT_EQ(boxes, Texts());
        ExpectData();
        TearDown();
        SetUp();
    }
}

TEST_F(Transfers, TheyWaitForTheEndOfALongBurst)
{
    // With the pages of 64 indoor units and 16 heat-recovery units it lasts for five seconds.
    std::string text = *ReadWholeFile(JoinPath(SOURCE_DIR, "tests/peer/52.peer")), more;
    for (unsigned n = 9; n <= 64; ++n)
        more += Format("send 02 00 29 64 %02X 00 00 2D 00 05 8C 00 75 A1 94 32 len=50\n", n);
    for (unsigned n = 2 * 3; n < 2 * 17; ++n)
        more += Format("send 02 00 2A 64 %02X 20 04 len=42\n", 64 + n / 2);
    text.insert(text.find("send 02 00 0E"), more);
    PeerSystem unit;
    ASSERT_EQ(unit.Read(text), "");
    Connect(std::move(unit));
    peer->UseBlocks(62);
    peer->m_deafInBursts = true;
    ASSERT_TRUE(Until(100'000, [] { return g_FirstCycleDone == 1; }));
    status.notices.clear();

    const std::pair<void (CProtoParser::*)(), const char*> services[] = {{&CProtoParser::SaveBlackBox, ".CSV"},
                                                                         {&CProtoParser::SaveItrReport, ".HTML"},
                                                                         {&CProtoParser::SaveModelInfo, ".CSV"}};
    for (const auto& [service, extension] : services) {
        file += "x";
        SCOPED_TRACE(file);
        peer->m_requests.clear();
        ASSERT_TRUE(Until(15'000, [this] { return CountRequests("02 08 0C") > 0; }));
        Advance(100);
        (g_Parser.*service)();
        Advance(100);
        EXPECT_NE(Saved(extension), "");
        EXPECT_EQ(std::exchange(boxes, {}), Texts());
    }
    EXPECT_EQ(CountRequests("02 08 25 67"), 1); // the last page of the product information
    EXPECT_EQ(Told(kNoAnswer), 0);
}

// The report of a gas heat pump begins with models and serial numbers, and does not depend on them.
TEST_F(Transfers, AUnitThatDoesNotTellItsModelsGetsItsReport)
{
    for (const char* type : {"31", "63", "64"})
        for (const bool silent : {true, false}) {
            SCOPED_TRACE(Format("type %s, silent %d", type, silent));
            std::string text = *ReadWholeFile(JoinPath(SOURCE_DIR, Format("tests/peer/%s.peer", type))), units;
            for (unsigned n = 7; n <= 64; ++n)
                units += Format("send 02 00 29 64 %02X 00 00 2D 00 05 8C 00 75 A1 94 32 len=50\n", n);
            text.insert(text.find("# steps of the controls"), units);
            if (!silent) // it overlooks the key, and sends all its data each time
                ReplaceAll(text, "on 02 08 0C 64 40", "on 02 08 0C 64 99");
            PeerSystem unit;
            ASSERT_EQ(unit.Read(text), "");
            Connect(std::move(unit));
            g_System.UnitOfIDU = 64;
            peer->UseBlocks(62);
            ASSERT_TRUE(Until(100'000, [] { return g_FirstCycleDone == 1; }));
            Disturb("lose times=1000 02 .. 40");
            g_Parser.ReadProductInfo();
            Advance(100);
            EXPECT_NE(Saved(".HTML"), "");
            EXPECT_EQ(boxes, Texts());
            RemoveFile(home / "report.HTML");
            StartAnew();
        }
}

TEST_F(Transfers, RecordsOfSeveralParts)
{
    const struct {
        const char* system;
        Texts parts; // byte 4 of the requests for one record
    } cases[] = {{"51", {"00"}},
                 {"62", {"00"}},
                 {"49", {"00"}},
                 {"70", {"00"}},
                 {"55", {"00", "01"}},
                 {"63", {"00", "10"}},
                 {"31", {"00", "10", "01"}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.system);
        file = c.system;
        ConnectAndPoll(c.system);
        peer->m_requests.clear();
        Disturb("lose good=3 02 .. 3D");
        g_Parser.SaveBlackBox();
        EXPECT_EQ(Records(), "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 ");
        EXPECT_EQ(CountRequests("02 08 3D"), 17 * int(c.parts.size()) + 1);
        Texts last;
        for (const Peer::Request& request : peer->m_requests)
            if (request.bytes[2] == 0x3D && request.bytes[3] == 16)
                last.push_back(Format("%02X", request.bytes[4]));
        EXPECT_EQ(last, c.parts);
        ExpectData();

        g_Parser.SaveItrReport();
        const bool boiler = CurrentModel().type == Type::SystemBoiler;
        EXPECT_EQ(Saved(".HTML").empty(), boiler);
        EXPECT_EQ(boxes, boiler ? Texts{GetText("TXT_NO_REPORT")} : Texts());
        ExpectData();
        StartAnew();
    }
}

TEST_F(Transfers, SubModelsHaveColumnsOfTheirOwn)
{
    for (const auto& [type, columns] : {std::pair{Type::Aeris5_A, 2 * 50 + 9},
                                        {Type::Aeris5_H, 2 * 52 + 9},
                                        {Type::Aeris5_UXC, 2 * 55 + 9},
                                        {Type::VantaJorin_R, 39 + 7}}) {
        file = std::to_string(type);
        ConnectAndPoll(file);
        EXPECT_EQ(CurrentModel().type, type);
        g_Parser.SaveBlackBox();
        EXPECT_EQ(std::ranges::count(Saved(".CSV"), ','), 3 + 2 + 18 * columns) << type;
        g_Parser.SaveItrReport();
        EXPECT_NE(Saved(".HTML").find(g_Setup.Model2), std::string::npos) << type;
        EXPECT_EQ(boxes, Texts());
        StartAnew();
    }
}

TEST_F(Transfers, AUnitThatIsGoneEndsThem)
{
    ConnectAndPoll("53");
    ReplaceWholeFile(home / "report.HTML", "older");
    const std::tuple<void (CProtoParser::*)(), const char*, std::string> services[] = {
        {&CProtoParser::SaveBlackBox, "02 08 3D", AboutFile("TXT_BLACK_BOX_INCOMPLETE")},
        {&CProtoParser::SaveItrReport, "02 08 3F", GetText("TXT_REPORT_NOT_SAVED")}};
    for (const auto& [service, request, told] : services) {
        Disturb("silence good=3 ms=20000 02 .. 3D");
        Disturb("silence good=3 ms=20000 02 .. 3F");
        boxes.clear();
        peer->m_requests.clear();
        const std::int64_t begin = NowMs();
        (g_Parser.*service)();
        EXPECT_EQ(boxes, Texts{GetText("TXT_TRANSFER_TIMEOUT") + "\n" + told});
        EXPECT_EQ(CountRequests(request), 3 + 4); // the last one was asked for four times
        EXPECT_LT(NowMs() - begin, 6000);
        EXPECT_FALSE(AnyTransfer());
        Advance(25'000);
        ExpectData();
    }
    EXPECT_EQ(Records(), "1 2 3 ");
    EXPECT_EQ(Saved(".HTML"), "older");
}

// The next unit at the adapter may be another one, and what it tells would stand beside the numbers of the first.
TEST_F(Transfers, NoneBeginsDuringAPlayback)
{
    ConnectAndPoll("53");
    for (const int type : {Type::Aeris5, Type::Aeris5_HR}) { // the player shows the system of the recording
        SetModelType(type);
        g_bPlayback = 1;
        for (const auto service : {&CProtoParser::SaveBlackBox, &CProtoParser::SaveItrReport,
                                   &CProtoParser::SaveModelInfo, &CProtoParser::ReadProductInfo}) {
            boxes.clear();
            (g_Parser.*service)();
            EXPECT_EQ(boxes, Texts{GetText("TXT_NO_COMMAND_PLAYBACK")});
        }
        g_bPlayback = 0;
    }
    EXPECT_TRUE(progress.empty());
}

TEST_F(Transfers, AReportEndsWithTheLinkOnWhichItHasBegun)
{
    constexpr int kNever = -1;
    const struct {
        const char *system, *texts; // of models and serial numbers
        int pulledOut, pluggedIn;   // ticks of the progress window
        bool atItsEnd = false, behindDialog = false;
    } cases[] = {{"53", "25", 20, kNever},
                 {"53", "25", 20, 100},
                 {"31", "40", 20, kNever},
                 {"32", "8C", 20, 800},
                 {"32", "8C", 20, 100},
                 {"53", "25", kNever, kNever, true},
                 {"53", "25", kNever, kNever, false, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(Format("%s %d %d", c.system, c.pulledOut, c.pluggedIn));
        ConnectAndPoll(c.system);
        ReplaceWholeFile(home / "report.HTML", "older");
        const auto service = CurrentModel().Has(Feature::InfoBeforeReport) ? &CProtoParser::ReadProductInfo
                                                                           : &CProtoParser::SaveItrReport;
        tick = 0;
        pulledOut = c.pulledOut;
        pluggedIn = c.pluggedIn;
        pulledOutAtItsEnd = c.atItsEnd;
        pulledOutBehindDialog = c.behindDialog;
        Disturb(Format("lose times=3 02 .. %s", c.texts)); // so that it lasts
        (g_Parser.*service)();
        Advance(100);
        EXPECT_EQ(boxes, Texts{GetText("TXT_TRANSFER_TIMEOUT") + "\n" + GetText("TXT_REPORT_NOT_SAVED")});
        EXPECT_EQ(Saved(".HTML"), "older");
        EXPECT_FALSE(AnyTransfer());

        peer->Heal();
        line->m_plugged = true;
        EXPECT_TRUE(Until(20'000, [] { return !g_LinkDown; }));
        boxes.clear();
        pulledOut = kNever;
        (g_Parser.*service)();
        Advance(100);
        EXPECT_EQ(boxes, Texts());
        EXPECT_NE(Saved(".HTML").find("A0001"), std::string::npos) << "its serial number";
        StartAnew();
    }
}

TEST_F(Transfers, NoneGoesOnAfterASleep)
{
    const std::string silent = GetText("TXT_TRANSFER_TIMEOUT");
    const struct {
        const char* system;
        void (CProtoParser::*service)();
        std::string told;
    } cases[] = {{"53", &CProtoParser::SaveBlackBox, silent + "\n" + AboutFile("TXT_BLACK_BOX_INCOMPLETE")},
                 {"6", &CProtoParser::SaveBlackBox, silent + "\n" + AboutFile("TXT_BLACK_BOX_INCOMPLETE")},
                 {"32", &CProtoParser::SaveBlackBox, silent + "\n" + AboutFile("TXT_BLACK_BOX_INCOMPLETE")},
                 {"53", &CProtoParser::SaveModelInfo, silent},
                 {"32", &CProtoParser::SaveModelInfo, silent}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.system + c.told);
        ConnectAndPoll(c.system);
        peer->UseBlocks(20, 200); // so that it lasts
        RemoveFile(home / "report.CSV");
        tick = 0;
        const bool list = c.service == &CProtoParser::SaveModelInfo;
        lidClosed = list ? 10 : 60;
        (g_Parser.*c.service)();
        Advance(100);
        EXPECT_GE(tick, lidClosed);
        EXPECT_EQ(boxes, Texts{c.told});
        EXPECT_FALSE(AnyTransfer());
        EXPECT_TRUE(list ? Saved(".CSV").empty() : !Records().ends_with("17 "));
        EXPECT_TRUE(Until(20'000, [] { return !g_LinkDown; }));
        StartAnew();
    }
}

TEST_F(Transfers, AListThatWasReadToItsEndIsSaved)
{
    ConnectAndPoll("53");
    pulledOutAtItsEnd = true;
    g_Parser.SaveModelInfo();
    Advance(100);
    EXPECT_NE(Saved(".CSV").find("S53A0001"), std::string::npos);
    EXPECT_EQ(boxes, Texts());
}

TEST_F(Transfers, AFileThatCannotBeWrittenEndsThem)
{
    ConnectAndPoll("53");
    std::filesystem::create_symlink("/dev/full", home / "report.CSV");
    peer->m_requests.clear();
    g_Parser.SaveBlackBox();
    EXPECT_EQ(CountRequests("02 08 3D"), 1);
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_TRUE(boxes[0].starts_with(GetText("TXT_BLACK_BOX_NOT_WRITTEN")));
    EXPECT_TRUE(g_TransferFailed);
    ExpectData();

    boxes.clear();
    ReplaceWholeFile(home / "report.HTML", "older");
    RemoveFile(home / "sample3.html");
    g_Parser.SaveItrReport();
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_TRUE(boxes[0].starts_with(GetText("TXT_REPORT_ERROR2")));
    EXPECT_TRUE(g_TransferFailed);
    EXPECT_EQ(Saved(".HTML"), "older");
    ExpectData();
}

TEST_F(Transfers, NothingIsSavedOverATemplate)
{
    ConnectAndPoll("53");
    std::filesystem::create_directory_symlink(home.Path(), home / "link");
    for (const char* name : {"sample.html", "sample2.html", "link/sample3.html", "ITR_format_aeris_s_hp.html"})
        for (const auto service :
             {&CProtoParser::SaveItrReport, &CProtoParser::SaveBlackBox, &CProtoParser::SaveModelInfo}) {
            const auto before = ReadWholeFile(home / name);
            file = name;
            boxes.clear();
            (g_Parser.*service)();
            Advance(100);
            EXPECT_TRUE(ReadWholeFile(home / name) == before) << name;
            EXPECT_EQ(boxes, Texts{GetText("TXT_FILE_IS_TEMPLATE") + "\n" + home / name});
        }
    ASSERT_TRUE(MakeFolder(home / "site"));
    file = "site/sample3.html";
    g_Parser.SaveItrReport();
    EXPECT_TRUE(FileExists(home / file));
}

// As an earlier version allowed it, or a file manager.
TEST_F(Transfers, AReportInThePlaceOfItsTemplateIsNotCopied)
{
    for (const auto& [system, name] : {std::pair{"6", "sample.html"},
                                       {"26", "sample2.html"},
                                       {"53", "sample3.html"},
                                       {"59", "sample3.html"},
                                       {"32", "ITR_format_aeris_s_hp.html"}}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        g_Parser.SaveItrReport();
        std::filesystem::rename(home / "report.HTML", home / name);
        Advance(3000);
        g_Parser.SaveItrReport();
        EXPECT_FALSE(RemoveFile(home / "report.HTML"));
        EXPECT_EQ(boxes, Texts{GetText("TXT_REPORT_ERROR2") + "\n" + home / name + "\n" +
                               GetText("TXT_REPORT_TEMPLATE_BACK")});
        StartAnew();
    }
}

TEST_F(Transfers, TheDiskFillsUpOnTheWay)
{
    ConnectAndPoll("53");
    ReplaceWholeFile(home / "report.HTML", "older");
    const Texts files = ListFolder(home.Path());
    {
        const FullDisk disk(4000);
        g_Parser.SaveItrReport();
    }
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_TRUE(boxes[0].starts_with(GetText("TXT_REPORT_NOT_WRITTEN")));
    EXPECT_EQ(g_TransferFailed, kFileNotWritten);
    EXPECT_EQ(Saved(".HTML"), "older");
    EXPECT_EQ(ListFolder(home.Path()), files) << "no half report under another name";
    ExpectData();

    boxes.clear();
    {
        const FullDisk disk(4000);
        g_Parser.SaveBlackBox();
    }
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_TRUE(boxes[0].starts_with(GetText("TXT_BLACK_BOX_NOT_WRITTEN")));
    EXPECT_EQ(g_TransferFailed, kFileNotWritten);
    EXPECT_TRUE(Records().starts_with("1 2 ")) << "whole lines stay";
    ExpectData();
}

TEST_F(Transfers, TheEngineerCancels)
{
    ConnectAndPoll("53");
    cancelAfter = 2;
    ReplaceWholeFile(home / "report.HTML", "older");
    for (const auto service :
         {&CProtoParser::SaveBlackBox, &CProtoParser::SaveModelInfo, &CProtoParser::SaveItrReport}) {
        status.notices.clear();
        boxes.clear();
        if (service == &CProtoParser::SaveModelInfo)
            Disturb("silence ms=1000 02 .. 25");
        (g_Parser.*service)();
        EXPECT_EQ(boxes, service == &CProtoParser::SaveBlackBox    ? Texts{AboutFile("TXT_BLACK_BOX_INCOMPLETE")}
                         : service == &CProtoParser::SaveItrReport ? Texts{GetText("TXT_REPORT_NOT_SAVED")}
                                                                   : Texts());
        peer->m_requests.clear();
        Advance(3000);
        EXPECT_EQ(CountRequests("02 08 3D") + CountRequests("02 08 3F") + CountRequests("02 08 25"), 0);
        ExpectData();
    }
    EXPECT_EQ(Saved(".HTML"), "older");
    file.clear(); // no name, no transfer
    peer->m_requests.clear();
    g_Parser.SaveBlackBox();
    g_Parser.SaveItrReport();
    EXPECT_EQ(CountRequests("02 08 3D") + CountRequests("02 08 3F"), 0);
}

TEST_F(Transfers, ProductInformationIsReadOnceARun)
{
    ConnectAndPoll("53");
    EXPECT_EQ(CountRequests("02 08 25"), 4);
    EXPECT_EQ(g_OduModelText[1], "HP5200A2");
    EXPECT_EQ(g_OduSerialText[0], "S53A0001");
    EXPECT_EQ(items["12.1.3.105"], "9120"); // operating times came along
    g_Parser.CreateModelObjects();
    Advance(10'000);
    EXPECT_EQ(CountRequests("02 08 25"), 4);

    // This model tells nothing about its outdoor units afterwards.
    StartAnew();
    ConnectAndPoll("54");
    peer->m_requests.clear();
    g_Parser.SaveModelInfo();
    Advance(1000);
    boxes.clear();
    EXPECT_TRUE(g_Parser.RequestProductInfo());
    Advance(3000);
    EXPECT_EQ(CountRequests("02 08 25"), 8);
    EXPECT_EQ(CountRequests("02 08 24"), 0);
    EXPECT_EQ(boxes, Texts()); // the list was wanted once
    ExpectData();

    // Texts that no unit has are read four times at most.
    peer->m_requests.clear();
    Disturb("other times=200 02 .. 25");
    EXPECT_TRUE(g_Parser.RequestProductInfo());
    EXPECT_TRUE(Until(60'000, [] { return !g_ProductInfoRead; }));
    EXPECT_LE(CountRequests("02 08 25"), 32);
    ExpectData();
}

// A read holds up the data, and some reads the commands too.
TEST_F(Transfers, ALineThatNeverGetsQuietDoesNotHoldThem)
{
    ConnectAndPoll("52");
    std::vector<std::uint8_t> page = {0x02, 50, 0x29, 0x64, 1};
    page.resize(48);
    AddCrc16BE(page);
    Disturb("lose 02 .. 24 65");
    ASSERT_TRUE(g_Parser.RequestIduOpTime());
    for (int ms = 0; ms < 25'000 && g_IduOpTimeRead; ms += 500) {
        Advance(500);
        g_Parser.m_CommPort.Arrive(page);
    }
    EXPECT_EQ(items["13.1.1.804"], "8400");

    // The unit answers every frame that forces it with its data.
    peer->m_answersCommands = true;
    SendArea& area = g_Parser.CurrentController()->m_OduCtrl;
    area.slots[0] = {true, {0x02, 0x1B, 0x70, 0x64}};
    area.slots[0].frame.resize(30);
    area.count = g_OduControlPending = 1;
    Advance(3000);
    Disturb("lose 02 .. 25");
    ASSERT_TRUE(g_Parser.RequestProductInfo());
    EXPECT_TRUE(Until(5000, [] { return !g_ProductInfoRead; }));
    g_OduControlPending = 0;
    EXPECT_FALSE(TakeCommands().empty());
}

// What the old controller was reading ends with it.
TEST_F(Transfers, ANewModelEndsThem)
{
    const std::pair<bool (CProtoParser::*)(), const char*> reads[] = {{&CProtoParser::RequestProductInfo, "02 08 25"},
                                                                      {&CProtoParser::RequestIduOpTime, "02 08 24"}};
    for (const auto& [read, request] : reads)
        for (const char* family : {"Aeris H/P", "Refrigeration"}) {
            SCOPED_TRACE(std::string(request) + " " + family);
            ConnectAndPoll("53");
            EXPECT_TRUE((g_Parser.*read)());
            SetModelByName(family, family[0] == 'R' ? "Vanta Jorin" : "Aeris 5");
            g_Parser.CreateModelObjects();
            peer->m_requests.clear();
            Advance(4000);
            EXPECT_EQ(CountRequests(request), 0);
            EXPECT_GT(CountRequests("02 08 0C"), 1);
            TearDown();
            SetUp();
        }
}

TEST_F(Transfers, RightAfterTheChoiceOfAModelThereIsNoLinkYet)
{
    ConnectAndPoll("53");
    ASSERT_TRUE(g_Parser.BeginChoice());
    EXPECT_TRUE(ChooseModel() && g_Parser.OnModelConfirmed());
    boxes.clear();
    g_Parser.SaveBlackBox();
    g_Parser.SaveItrReport();
    g_Parser.SaveModelInfo();
    EXPECT_EQ(boxes, Texts(3, GetText("TXT_NO_COMMAND_LINK_DOWN")));
    ExpectData();
    g_Parser.SaveBlackBox();
    EXPECT_EQ(Records(), "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 ");
}

TEST_F(Transfers, OperatingTimesOfAllIndoorUnits)
{
    ConnectAndPoll("52");
    peer->m_requests.clear();
    Disturb("lose good=2 02 .. 24 65");
    Disturb("spoil good=4 02 .. 24 65");
    EXPECT_TRUE(g_Parser.RequestIduOpTime());
    EXPECT_TRUE(Until(10'000, [] { return !g_IduOpTimeRead; }));
    for (int unit = 1; unit <= 8; ++unit)
        EXPECT_EQ(items[Format("13.1.1.%d04", unit)], "8400");
    EXPECT_LE(CountRequests("02 08 24"), 8 + 2 + 1); // once more for a page that was on its way
    ExpectData();

    // Without an answer it ends after a while, and so it does when its window closes.
    Disturb("lose times=100 02 .. 24");
    EXPECT_TRUE(g_Parser.RequestIduOpTime());
    EXPECT_TRUE(Until(40'000, [] { return !g_IduOpTimeRead; }));
    ExpectData();
    EXPECT_TRUE(g_Parser.RequestIduOpTime());
    Advance(1500);
    peer->m_requests.clear();
    g_Parser.EndIduOpTime();
    EXPECT_EQ(CountRequests("02 08 0C"), 1);
    Advance(5000);
    ExpectData();
}

// Its breaker may be off, and just then he wants to know what the others have to tell.
TEST_F(Transfers, ASilentUnitHidesNoOther)
{
    for (const char* system : {"55", "31"}) {
        SCOPED_TRACE(system);
        file = system;
        ConnectAndPoll(system);
        Disturb("lose times=1000 02 .. 3D .. 01");
        g_Parser.SaveBlackBox();
        EXPECT_EQ(Records(), "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 ");
        EXPECT_TRUE(Saved(".CSV").ends_with(",-,-,-,-\r\n")) << "the columns of the silent one come last";
        EXPECT_EQ(CountRequests("02 08 3D 00 01"), 4);
        EXPECT_EQ(CountRequests("02 08 3D 01 01"), 0);
        EXPECT_EQ(boxes, Texts{AboutFile("TXT_BLACK_BOX_GAPS")});
        ExpectData();
        StartAnew();
    }

    for (const auto& [system, reply, unit] :
         {std::tuple{"52", "02 .. 24 65 01", 1}, {"36", "02 .. 83 03", 3}, {"24", "02 .. 83 06", 6}}) {
        SCOPED_TRACE(system);
        ConnectAndPoll(system);
        Disturb(Format("lose times=1000 %s", reply));
        EXPECT_TRUE(g_Parser.RequestIduOpTime());
        EXPECT_TRUE(Until(20'000, [] { return !g_IduOpTimeRead; }));
        for (int n = 1; n <= 6; ++n)
            EXPECT_EQ(items[Format("13.1.1.%d04", n)], n == unit ? "-" : "8400") << n;
        StartAnew();
    }

    ConnectAndPoll("32");
    Disturb("lose times=1000 02 .. 8D 00 02");
    g_Parser.SaveModelInfo();
    Advance(100);
    EXPECT_EQ(g_IduSerialText[1], "");
    EXPECT_EQ(g_IduSerialText[2], "I32A0001");
    EXPECT_EQ(boxes, Texts{AboutFile("TXT_MODEL_LIST_GAPS")});
    StartAnew();

    // Rooms 1 to 5 of eight, or of six, have no power. The outdoor unit counts only the others.
    for (const auto& [system, page, counted, fewer, reply] :
         {std::tuple{"52", "send 02 00 29 64 %02X", "24 65 @3 08", "24 65 @3 03", "02 .. 24 65 %02X"},
          {"32", "send 02 00 6A %02X", "b28=06", "b28=01", "02 .. 8D 00 %02X"}}) {
        SCOPED_TRACE(system);
        std::string text = *ReadWholeFile(JoinPath(SOURCE_DIR, Format("tests/peer/%s.peer", system)));
        for (int room = 1; room <= 5; ++room) {
            const std::size_t line = text.find(Format(page, room));
            text.erase(line, text.find('\n', line) - line);
        }
        ReplaceAll(text, counted, fewer);
        PeerSystem unit;
        ASSERT_EQ(unit.Read(text), "");
        Connect(std::move(unit));
        for (int room = 1; room <= 5; ++room)
            Disturb("lose times=1000 " + Format(reply, room));
        Advance(60'000);
        g_Parser.SaveModelInfo();
        EXPECT_TRUE(g_Parser.RequestIduOpTime());
        EXPECT_TRUE(Until(10'000, [] { return !g_IduOpTimeRead; }));
        EXPECT_EQ(g_IduOpTimeCount, CurrentModel().ListsIdus() ? 6 : 8);
        EXPECT_EQ(g_IduSerialText[5], CurrentModel().ListsIdus() ? "I32A0001" : "");
        EXPECT_EQ(items["13.1.1.604"], "8400");

        // Or it remembers what they told. It does not hear the first request amid its data.
        peer->Heal();
        peer->m_deafInBursts = true;
        Advance(1000);
        EXPECT_TRUE(g_Parser.RequestIduOpTime());
        EXPECT_TRUE(Until(10'000, [] { return !g_IduOpTimeRead; }));
        EXPECT_EQ(items["13.1.1.104"], "8400");
        StartAnew();
    }
}
} // namespace
