#include "proto/LinkState.h"
#include "proto/TransferState.h"
#include "tests/controllers/HubTest.h"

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
        EXPECT_TRUE(Until(5000, [this] { return CountRequests("02 08 0C 00 55") > 1; }));
        EXPECT_EQ(g_LinkAlive, 1);
    }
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
            g_Parser.SaveBlackBox();
            EXPECT_EQ(CountRequests("02 08 3D"), c.requests);
            EXPECT_NE(boxes, Texts{GetText("TXT_TRANSFER_TIMEOUT")});
            ExpectData();
        }
        Disturb("lose good=3 02 20 3F");
        boxes.clear();
        peer->m_requests.clear();
        if (CurrentModel().Has(Feature::InfoBeforeReport))
            g_Parser.ReadProductInfo();
        else
            g_Parser.SaveItrReport();
        Advance(100);
        EXPECT_EQ(progress.back(), "Now saving ITR data");
        EXPECT_EQ(CountRequests("02 08 3F"), 8);
        EXPECT_NE(boxes, Texts{GetText("TXT_TRANSFER_TIMEOUT")});
        ExpectData();
        TearDown();
        SetUp();
    }
}

TEST_F(Transfers, AUnitThatIsGoneEndsThem)
{
    ConnectAndPoll("53");
    const std::pair<void (CProtoParser::*)(), const char*> services[] = {{&CProtoParser::SaveBlackBox, "02 08 3D"},
                                                                         {&CProtoParser::SaveItrReport, "02 08 3F"}};
    for (const auto& [service, request] : services) {
        Disturb("silence good=3 ms=20000 02 .. 3D");
        Disturb("silence good=3 ms=20000 02 .. 3F");
        boxes.clear();
        peer->m_requests.clear();
        const std::int64_t begin = NowMs();
        (g_Parser.*service)();
        EXPECT_EQ(boxes, Texts{GetText("TXT_TRANSFER_TIMEOUT")});
        EXPECT_EQ(CountRequests(request), 3 + 4); // the last one was asked for four times
        EXPECT_LT(NowMs() - begin, 6000);
        EXPECT_FALSE(AnyTransfer());
        Advance(25'000);
        ExpectData();
    }
}

TEST_F(Transfers, TheEngineerCancels)
{
    ConnectAndPoll("53");
    cancelAfter = 2;
    for (const auto service :
         {&CProtoParser::SaveBlackBox, &CProtoParser::SaveModelInfo, &CProtoParser::SaveItrReport}) {
        status.notices.clear();
        boxes.clear();
        if (service == &CProtoParser::SaveModelInfo)
            Disturb("silence ms=1000 02 .. 25");
        (g_Parser.*service)();
        EXPECT_EQ(boxes, Texts());
        peer->m_requests.clear();
        Advance(3000);
        EXPECT_EQ(CountRequests("02 08 3D") + CountRequests("02 08 3F") + CountRequests("02 08 25"), 0);
        ExpectData();
    }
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
    SetModelByName("Aeris H/P", "Aeris 5 A");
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
} // namespace
