#include "controllers/link/PageGate.h"
#include "proto/FrameCodes.h"
#include "tests/controllers/HubTest.h"
#include "tests/support/IdentityFrame.h"

#include <filesystem>
#include <set>

// What holds for every framing, tried with each page file of tests/peer. A new file takes part by being there.
namespace
{
std::vector<std::string> PageFiles()
{
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(JoinPath(SOURCE_DIR, "tests/peer")))
        if (PeerSystem system; file.path().extension() == ".peer" &&
                               !(system.Load(file.path()).empty() && system.framing == "single")) // sends no values
            names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

const auto NameOfFile = [](const auto& file) {
    std::string name = file.param;
    ReplaceAll(name, "-", "_");
    return name;
};

// A decoder that gets each frame with other bytes in the place of its check and behind its end.
class Overlong : public Decoder
{
public:
    static inline std::uint8_t s_filler = 0;

    explicit Overlong(int type) : m_decoder(::MakeDecoder(type)) {}
    static std::unique_ptr<Decoder> Make(int type) { return std::make_unique<Overlong>(type); }

    void DecodeCommandPage(FrameBytes b, int code, int index) override
    {
        m_decoder->DecodeCommandPage(Lengthen(b, 2), code, index);
    }
    void DecodeOduPage(FrameBytes b, int page) override { m_decoder->DecodeOduPage(Lengthen(b, 1), page); }
    void DecodePage(FrameBytes b, int page) override
    {
        const bool inPacket = g_Setup.bIduLink && b.size() <= kRoomLine.data; // which has the check
        m_decoder->DecodePage(Lengthen(b, inPacket ? 0 : g_Setup.bIduLink ? 2 : 1), page);
    }
    void DecodeModbusReply(FrameBytes b, int function, int block) override
    {
        m_decoder->DecodeModbusReply(Lengthen(b, 2), function, block);
    }
    void SetParser(FrameBytes b, int code, int index) override
    {
        m_decoder->SetParser(b.size() ? FrameBytes(m_bytes) : b, code, index);
    }
    void SetIduAttributeData(const CVFrameParser& packet) override { m_decoder->SetIduAttributeData(packet); }
    const CRefrigTable& Refrigerant() const override { return m_decoder->Refrigerant(); }
    bool AutoTestRuns() const override { return m_decoder->AutoTestRuns(); }

private:
    FrameBytes Lengthen(FrameBytes frame, int check)
    {
        if (frame.size() <= check)
            return frame;
        m_bytes.assign(frame.Bytes().begin(), frame.Bytes().end() - check);
        m_bytes.resize(300, s_filler);
        return FrameBytes(m_bytes);
    }
    std::unique_ptr<Decoder> m_decoder;
    std::vector<std::uint8_t> m_bytes;
};

// A decoder that keeps the latest of each page, so that a second one can be given all but one.
class PageKeeper : public Decoder
{
public:
    using Values = std::map<std::string, std::string>; // by place

    explicit PageKeeper(int type) : m_decoder(::MakeDecoder(type)) { s_pages.clear(); }
    static std::unique_ptr<Decoder> Make(int type) { return std::make_unique<PageKeeper>(type); }

    void DecodeCommandPage(FrameBytes b, int code, int index) override
    {
        Keep(b, {code, index}, [=](Decoder& d, FrameBytes page) { d.DecodeCommandPage(page, code, index); });
    }
    void DecodeOduPage(FrameBytes b, int n) override
    {
        Keep(b, {n, n}, [=](Decoder& d, FrameBytes page) { d.DecodeOduPage(page, n); });
    }
    void DecodePage(FrameBytes b, int n) override
    {
        Keep(b, {n, n}, [=](Decoder& d, FrameBytes page) { d.DecodePage(page, n); });
    }
    void DecodeModbusReply(FrameBytes b, int function, int block) override
    {
        Keep(b, {function, block}, [=](Decoder& d, FrameBytes page) { d.DecodeModbusReply(page, function, block); });
    }
    void SetParser(FrameBytes b, int code, int index) override { m_decoder->SetParser(b, code, index); }
    void SetIduAttributeData(const CVFrameParser& packet) override { m_decoder->SetIduAttributeData(packet); }
    const CRefrigTable& Refrigerant() const override { return m_decoder->Refrigerant(); }
    bool AutoTestRuns() const override { return m_decoder->AutoTestRuns(); }

    static std::vector<PageId> Pages()
    {
        std::vector<PageId> ids;
        for (const auto& [id, page] : s_pages)
            ids.push_back(id);
        return ids;
    }

    // What is shown when this page never comes.
    static Values ShownWithout(std::optional<PageId> lost)
    {
        g_ItemQueue.RemoveAll();
        g_OduStatus = {};
        const auto decoder = ::MakeDecoder(g_Proto.nModelType);
        g_ItemQueue.RemoveAll(); // its labels
        for (const auto& [id, page] : s_pages)
            if (id != lost) {
                page.decode(*decoder, FrameBytes(page.bytes));
                decoder->SetParser(FrameBytes(page.bytes), id.code, id.index);
            }
        Values values;
        for (ITEM_MSG item; g_ItemQueue.Pop(item);)
            if (IsOfOutdoorUnits(item))
                values[Format("%d.%d.%d %d", item.nGroup, item.nSection, item.nSub, item.nCode)] = item.text;
        return values;
    }

private:
    static bool IsOfOutdoorUnits(const ITEM_MSG& item)
    {
        return item.nGroup == 6 || (item.nGroup == 1 && item.nSection != 2 && item.nSection <= 5);
    }

    struct Page {
        std::vector<std::uint8_t> bytes;
        std::function<void(Decoder&, FrameBytes)> decode;
    };

    void Keep(FrameBytes frame, PageId id, std::function<void(Decoder&, FrameBytes)> decode)
    {
        decode(*m_decoder, frame);
        s_pages[id] = {{frame.Bytes().begin(), frame.Bytes().end()}, std::move(decode)};
    }
    std::unique_ptr<Decoder> m_decoder;
    static inline std::map<PageId, Page> s_pages;
};

// "-/1720" of "1830/1720": all that is known is right.
bool IsKnownPart(std::string part, std::string whole)
{
    ReplaceAll(part, "\n", "/");
    ReplaceAll(whole, "\n", "/");
    const auto a = Split(part, '/'), b = Split(whole, '/');
    return part == "-" || (a.size() == b.size() && std::ranges::equal(a, b, [](const auto& one, const auto& all) {
                               return one == "-" || one == all;
                           }));
}

class EverySystem : public HubTest, public testing::WithParamInterface<std::string>
{
protected:
    // Pages are decoded and posted again.
    bool GoesOn(int ms)
    {
        const int before = posted;
        return Until(ms, [&] { return posted > before && g_LinkAlive && !g_LinkDown; });
    }

    // Not every file of the CRC-16 link lets its unit tell what it is.
    static void TellProduct(PeerSystem& system, int type)
    {
        const auto versions = std::ranges::find_if(system.answers, [](const PeerSystem::Answer& answer) {
            return answer.head.size() > 2 && answer.head[2].value == crc16::kVersions;
        });
        if (system.framing != "crc16" || versions == system.answers.end())
            return;
        const auto count = [&](const char* key) { return ParseInt(system.settings[key]); };
        for (const int page : std::vector<int>{crc16::kVersions, page14::kSystem})
            for (int product = 1; product < 256; ++product) {
                const auto frame =
                    IdentityFrame(page, product, count("UnitOfODU") > 1 ? std::vector{0, 1} : std::vector{0},
                                  count("UnitOfIDU"), count("UnitOfHRU"));
                if (!ReadIdentityFrame(frame) || !CanBeType(frame, type))
                    continue;
                PeerBytes bytes;
                ASSERT_TRUE(ReadPeerBytes(HexText(frame), bytes));
                versions->turns[0].insert(versions->turns[0].begin(), bytes);
                return;
            }
    }

    // Other noise with --gtest_random_seed=N.
    void ConnectSeeded()
    {
        Connect(GetParam());
        peer->Seed(unsigned(GTEST_FLAG_GET(random_seed)));
    }
};

TEST_P(EverySystem, SurvivesABadLine)
{
    ConnectSeeded();
    if (!g_Setup.bIduLink) // on the indoor-unit line a poll that comes late cannot be answered
        peer->UseBlocks(62);
    ASSERT_TRUE(Until(300'000, [] { return g_FirstCycleDone == 1; }));
    peer->UseBlocks(0);

    for (const char* fault : {"lose", "spoil", "cut", "noise"}) {
        Disturb(std::string(fault) + " times=2");
        Advance(3000);
        EXPECT_TRUE(GoesOn(15'000)) << fault;
    }
    Disturb("silence ms=25000");
    EXPECT_TRUE(Until(40'000, [] { return g_LinkDown == 1; }));
    EXPECT_EQ(LinkStatus(), kNoAnswer);
    EXPECT_TRUE(GoesOn(40'000));
    EXPECT_EQ(boxes, std::vector<std::string>());
}

// An on-board port hands over every byte by itself, and the unit does not listen while it sends.
TEST_P(EverySystem, ComesBackAfterLongNoise)
{
    ConnectSeeded();
    peer->UseBlocks(1);
    peer->m_deafInBursts = true;
    Disturb("rubbish ms=20000");
    ASSERT_TRUE(Until(300'000, [] { return g_FirstCycleDone == 1; }));

    Disturb("noise");
    EXPECT_FALSE(Until(8000, [] { return g_LinkDown; }));
    EXPECT_TRUE(GoesOn(6000));

    Disturb("rubbish ms=25000");
    ASSERT_TRUE(Until(20'000, [] { return g_LinkDown == 1; }));
    const int before = posted;
    EXPECT_FALSE(Until(8000, [] { return !g_LinkDown; }));
    EXPECT_EQ(posted, before);
    EXPECT_TRUE(GoesOn(30'000));
    for (const char* const advice : {"TXT_IDU_CONNECT_ERROR", "TXT_NEVER_ANSWERED"})
        std::erase(boxes, GetText(advice));
    EXPECT_EQ(boxes, std::vector<std::string>());
}

// What stands behind the end of a page reads 0, and 0 shows as a temperature of 220 degrees.
TEST_P(EverySystem, NoValueComesFromBehindTheEndOfItsPage)
{
    factories.decoder = Overlong::Make;
    std::map<std::string, std::set<std::string>> values[2];
    for (auto& ofRun : values) {
        Overlong::s_filler = &ofRun == values ? 0 : 0xA5;
        onItem = [&](const ITEM_MSG& item) {
            if (item.nGroup != 17) // the frames as they came
                ofRun[Format("%d.%d.%d %d", item.nGroup, item.nSection, item.nSub, item.nCode)].insert(item.text);
        };
        Connect(GetParam());
        ASSERT_TRUE(Until(300'000, [] { return g_FirstCycleDone == 1; }));
        StartAnew();
        constexpr int kSwing = 60'000; // ms: so the values of the unit move
        clock.Advance(int(kSwing - clock.Milliseconds() % kSwing));
    }
    for (const auto& [place, texts] : values[0])
        EXPECT_EQ(values[1][place], texts) << place;
}

TEST_P(EverySystem, ShowsADashForWhatAPageThatNeverComesWouldTell)
{
    factories.decoder = PageKeeper::Make;
    Connect(GetParam());
    ASSERT_TRUE(Until(300'000, [] { return g_FirstCycleDone == 1; }));
    const PageKeeper::Values whole = PageKeeper::ShownWithout({});
    for (const PageId lost : PageKeeper::Pages())
        for (const auto& [place, text] : PageKeeper::ShownWithout(lost))
            if (const auto it = whole.find(place); it != whole.end())
                EXPECT_PRED2(IsKnownPart, text, it->second)
                    << place << " without page " << lost.code << ' ' << lost.index;
}

// Every start begins with the model that the unit tells, and for a variant that is the plain one of its family.
TEST_P(EverySystem, IsTheModelOfItsSettings)
{
    PeerSystem system;
    ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, "tests/peer/" + GetParam() + ".peer")), "");
    const int type = FindModelType(system.settings["Model1"], system.settings["Model2"]);
    TellProduct(system, type);
    Connect(system);
    ASSERT_TRUE(Until(300'000, [] { return g_FirstCycleDone == 1; }));
    Advance(20'000);
    EXPECT_EQ(g_Proto.nModelType, type);
}

TEST(PageFiles, RefuseAByteThatNeverComes)
{
    const struct {
        const char *framing, *send, *wrong;
    } cases[] = {
        {"crc16", "02 b71=01 len=72", ""},
        {"crc16", "02 b72=01 len=72", "byte 72 is behind the end"},
        {"crc16", "02 b253=01", "byte 253 never comes"},
        {"page13", "b15=0101", "byte 16 never comes"},
        {"line", "len=19", "byte 18 never comes"},
    };
    for (const auto& c : cases) {
        const std::string told = PeerSystem().Read(Format("framing %s\non 02\nsend %s", c.framing, c.send));
        EXPECT_EQ(told.empty(), !*c.wrong) << told;
        EXPECT_NE(told.find(c.wrong), told.npos) << told;
    }
}

class OneUnitTooMany : public HubTest, public testing::WithParamInterface<const char*>
{
};

// The settings count a third outdoor unit that is not there.
TEST_P(OneUnitTooMany, GivesNoValuesOfIt)
{
    Connect(GetParam());
    ASSERT_TRUE(Until(60'000, [] { return g_bModelChosen == 1; })); // the unit may tell the count itself
    ASSERT_EQ(g_System.UnitOfODU++, 2);
    ASSERT_TRUE(Until(600'000, [this] { return !Cell(1, 1, 1, 4).empty(); }));
    const std::string pressures = Cell(1, 1, 1, 4);
    const auto ofUnit = Split(pressures, ',');
    ASSERT_EQ(ofUnit.size(), 3u) << pressures;
    EXPECT_TRUE(ParseInt(ofUnit[0]) > 1000 && ParseInt(ofUnit[1]) > 1000 && ofUnit[2] == "-") << pressures;
}

INSTANTIATE_TEST_SUITE_P(Files, OneUnitTooMany, testing::Values("53", "53-line", "24", "31"), NameOfFile);
INSTANTIATE_TEST_SUITE_P(Files, EverySystem, testing::ValuesIn(PageFiles()), NameOfFile);
} // namespace
