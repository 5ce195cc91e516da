#include "platform/core/Clock.h"
#include "platform/core/Receiver.h"
#include "proto/Checks.h"
#include "proto/CommPort.h"
#include "proto/ItemPosting.h"
#include "proto/Model.h"

#include <gtest/gtest.h>

#include <fcntl.h>
#include <random>
#include <stdlib.h>
#include <thread>
#include <unistd.h>

namespace
{
std::vector<std::uint8_t> Text(std::string_view text)
{
    return {text.begin(), text.end()};
}

TEST(Checks, MatchTheirPublishedValues)
{
    const auto digits = Text("123456789");
    EXPECT_EQ(Crc16Xmodem(digits), 0x31C3);
    EXPECT_EQ(Crc16Modbus(digits), 0x4B37);
    EXPECT_EQ(Crc8(digits), 0xA8);
    EXPECT_EQ(Crc8(Text("abc")), 0x42);
    EXPECT_EQ(SumXor55(Text("x")), 0x55);

    const std::vector<std::uint8_t> adapter = BuildAdapterCommand(2400, 1);
    EXPECT_EQ(std::vector(adapter.begin(), adapter.end() - 2),
              (std::vector<std::uint8_t>{0xD3, 1, 0x0F, 1, 3, 0, 0, 0, 0, 0, 0, 0, 0}));
    EXPECT_TRUE(CheckCrc16BE(adapter));
    EXPECT_EQ(BuildAdapterCommand(9600, 1)[8], 1);
    EXPECT_EQ(BaudToAdapterCode(14400), -1);
}

TEST(Checks, FindASpoiltByteAtEveryPlace)
{
    struct Framing {
        const char* name;
        void (*add)(std::vector<std::uint8_t>&);
        bool (*check)(Bytes);
    };
    const Framing framings[] = {
        {"sum",
         [](std::vector<std::uint8_t>& f) {
             f.push_back(0);
             f.back() = std::uint8_t(SumXor55(f));
         },
         CheckSumXor55},
        {"crc8", AddCrc8, CheckCrc8},
        {"crc16 high first", AddCrc16BE, CheckCrc16BE},
        {"crc16 low first", AddCrc16LE, CheckCrc16LE},
        {"modbus", AddCrc16Modbus, CheckCrc16Modbus},
        {"two sums",
         [](std::vector<std::uint8_t>& f) {
             f.resize(20);
             SetPacket20Sums(std::span(f).first<20>());
         },
         CheckPacket20Sums},
    };
    for (const Framing& framing : framings) {
        SCOPED_TRACE(framing.name);
        std::vector<std::uint8_t> frame = {2, 17, 100, 0, 255, 3, 8, 1, 9, 0, 0, 77, 5, 6, 7, 8, 9, 10};
        framing.add(frame);
        EXPECT_TRUE(framing.check(frame));
        for (std::uint8_t& byte : frame) {
            byte ^= 0x10;
            EXPECT_FALSE(framing.check(frame));
            byte ^= 0x10;
        }
        for (std::size_t length = 0; length < 2; ++length)
            EXPECT_FALSE(framing.check(Bytes(frame).first(length)));
    }
}

class Ring : public testing::Test
{
protected:
    void SetUp() override { ResetState(); }
    CRxBuffer m_ring;
};

TEST_F(Ring, LooksAndTakesAcrossItsEnd)
{
    std::vector<std::uint8_t> page = {100, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 0};
    page.back() = std::uint8_t(SumXor55(page));
    for (int place = CRxBuffer::kSize - 18; place <= CRxBuffer::kSize; ++place) {
        CRxBuffer ring;
        ring.Append(std::vector<std::uint8_t>(std::size_t(place - 1), 0xAA));
        ring.Drop(place - 1);
        ring.Append(page);
        EXPECT_TRUE(ring.IsSum17Valid());
        EXPECT_EQ(ring.PeekByte1(), 1);
        EXPECT_EQ(ring.GetFrameLength(), 7);
        std::vector<std::uint8_t> taken(17);
        EXPECT_EQ(ring.Take(taken.data(), 99), 17);
        EXPECT_EQ(taken, page);
    }
}

TEST_F(Ring, ABatchTooLargeEmptiesIt)
{
    EXPECT_TRUE(m_ring.Append(std::vector<std::uint8_t>(1000)));
    EXPECT_TRUE(m_ring.Append(std::vector<std::uint8_t>(CRxBuffer::kSize - 1001)));
    EXPECT_EQ(m_ring.GetCount(), CRxBuffer::kSize - 1);
    EXPECT_FALSE(m_ring.Append(std::vector<std::uint8_t>(1)));
    EXPECT_EQ(m_ring.GetCount(), 0);
    EXPECT_EQ(m_ring.Peek(0), 0);
}

TEST_F(Ring, KnowsTheHeadsOfEachFamily)
{
    auto stands = [this](std::initializer_list<std::uint8_t> bytes, bool (CRxBuffer::*test)() const) {
        m_ring.Clear();
        m_ring.Append(std::vector<std::uint8_t>(bytes));
        return (m_ring.*test)();
    };
    EXPECT_TRUE(stands({2, 31, 100}, &CRxBuffer::IsPageFrameHead));
    EXPECT_FALSE(stands({2, 31, 108}, &CRxBuffer::IsPageFrameHead));
    EXPECT_FALSE(stands({2, 31, 41}, &CRxBuffer::IsPageFrameHead));
    EXPECT_TRUE(stands({2, 57, 11}, &CRxBuffer::IsCmdFrameHead));
    EXPECT_FALSE(stands({2, 57, 9}, &CRxBuffer::IsCmdFrameHead));
    EXPECT_FALSE(stands({3, 57, 11}, &CRxBuffer::IsCmdFrameHead));
    SetModelType(Type::VantaCDU);
    EXPECT_TRUE(stands({2, 31, 41}, &CRxBuffer::IsPageFrameHead));
    const struct {
        int type;
        std::uint8_t length;
    } records[] = {{Type::Aeris5, 0xBB},
                   {Type::PackageII, 0x40},
                   {Type::QTCPixo, 0x3F},
                   {Type::GHP_III, 0x48},
                   {Type::GHP_III_HW, 0x18}};
    for (const auto& r : records) {
        SetModelType(r.type);
        EXPECT_TRUE(stands({2, r.length, 0x3D}, &CRxBuffer::IsPage61Head)) << r.type;
        EXPECT_FALSE(stands({2, 0x2F, 0x3D}, &CRxBuffer::IsPage61Head)) << r.type;
    }
}

TEST_F(Ring, FindsPacketsInNoise)
{
    g_VCounter1 = g_VCounter2 = 255;
    const std::vector<std::uint8_t> first = BuildVRequestB(), second = BuildVRequestA();
    EXPECT_EQ(first.size(), 21u);
    EXPECT_EQ(first[14], 255);
    EXPECT_EQ(second[14], 0);

    EXPECT_EQ(m_ring.FindVFrame(), 0);
    m_ring.Append(std::vector<std::uint8_t>(20, 0x11));
    EXPECT_EQ(m_ring.FindVFrame(), -1);
    EXPECT_EQ(m_ring.GetCount(), 0);

    m_ring.Append(Text("noise V\x0A noise"));
    m_ring.Append(first);
    m_ring.Append(Bytes(second).first(11));
    EXPECT_EQ(m_ring.FindVFrame(), 21);
    EXPECT_EQ(m_ring.Peek(0), 0x56);
    m_ring.Drop(21);
    EXPECT_EQ(m_ring.FindVFrame(), 0); // the rest is still on its way
    m_ring.Append(Bytes(second).subspan(11));
    EXPECT_EQ(m_ring.FindVFrame(), 21);
}

// What is written, what comes in pieces, and what the reader gets of it.
TEST(Echoes, AreTakenOutAndNothingElse)
{
    struct Case {
        const char* what;
        std::vector<std::string_view> written, pieces;
        std::string_view read;
        std::string_view held = ""; // until the time for an echo is over
    };
    const Case cases[] = {
        {"an adapter without echo", {"page?"}, {"page 1"}, "page 1"},
        {"its reply begins like the request, byte by byte", {"page?"}, {"p", "a", "g", "e", "!"}, "page!"},
        {"and ends there", {"page?"}, {"pa"}, "", "pa"},
        {"a reply that ends like a request begins", {"page?"}, {"1 pag"}, "1 pag"},
        {"an echo alone", {"page?"}, {"page?"}, ""},
        {"in pieces, glued to the reply", {"page?"}, {"pa", "ge?page", " 1"}, "page 1"},
        {"amid noise", {"page?"}, {"x p", "page?", "y"}, "x py"},
        {"a reply that was under way", {"page?"}, {"the pagepage?s"}, "the pages"},
        {"two requests at once", {"one", "two"}, {"onet", "woa reply"}, "a reply"},
        {"the first was cut", {"one", "two"}, {"ontwoa reply"}, "ona reply"},
        {"the first never left the port", {"one", "two"}, {"twoa reply"}, "a reply"},
        {"only once", {"page?"}, {"page?page?"}, "page?"},
        {"spoilt by noise", {"page?"}, {"pa#e?1"}, "pa#e?1"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        CRxBuffer ring;
        const auto read = [&ring] {
            std::string text(100, ' ');
            text.resize(std::size_t(ring.Take(reinterpret_cast<std::uint8_t*>(text.data()), 100)));
            return text;
        };
        for (const std::string_view frame : c.written)
            ring.ExpectEcho(Text(frame), false);
        for (const std::string_view piece : c.pieces)
            ring.Append(Text(piece));
        EXPECT_EQ(read(), c.read);
        EXPECT_EQ(ring.ShowHeld(), !c.held.empty());
        EXPECT_EQ(read(), c.held);
    }
}

// A unit that answers with a copy: only on an adapter that echoes there are two.
TEST(Echoes, OfAFrameThatIsAnsweredByACopy)
{
    CRxBuffer ring;
    const auto answers = [&ring](std::string_view written, std::string_view come, bool alike) {
        ring.Clear();
        ring.ExpectEcho(Text(written), alike);
        ring.Append(Text(come));
        return ring.GetCount();
    };
    EXPECT_EQ(answers("coil", "coil", true), 4) << "nobody knows this adapter yet";
    EXPECT_EQ(answers("read", "read1", false), 1);
    EXPECT_EQ(answers("coil", "coil", true), 0);
    EXPECT_EQ(answers("coil", "coilcoil", true), 4);
    EXPECT_EQ(answers("coil", "c#ilcoil", true), 8) << "the echo was spoilt, the answer is good";
    for (int n = 0; n < 8; ++n) // the same port has got another adapter
        EXPECT_EQ(answers("read", "a reply", false), 7);
    EXPECT_EQ(answers("coil", "coil", true), 4);
    EXPECT_EQ(answers("read", "read", false), 0);
    ring.ForgetEchoes();
    EXPECT_EQ(answers("coil", "coil", true), 4);
}

TEST(Packets, CarryTheirItems)
{
    CVFrame frame;
    frame.address1 = {0x44, 0x55, 0x80, 0xFF};
    frame.address2 = {7};
    frame.type = {2, 4};
    frame.items = {{0x77, 0, 1}, {0x6C, 1, 0x80}, {0, 0, 0}, {0x3FF, 2, 0x1234}, {1, 3, 0xABCDEF}};
    const std::vector<std::uint8_t> bytes = frame.Build();

    CVFrameParser parser;
    parser.Parse(bytes);
    ASSERT_TRUE(parser.Complete() && parser.OuterGood() && parser.InnerGood());
    EXPECT_EQ(parser.Length(), int(bytes.size()));
    EXPECT_EQ(parser.Type(), 0x0204);
    EXPECT_EQ(parser.Address1()[3], 0xFF);
    EXPECT_EQ(parser.Address2()[0], 7);
    EXPECT_EQ(parser.Data().u16be(0), 0x1DC1);
    ASSERT_EQ(parser.Items().size(), 4u); // an empty item is not sent
    EXPECT_EQ(parser.Items()[1].nValue, 0x80);
    EXPECT_EQ(parser.Items()[2].nTag, 0x3FF);
    EXPECT_EQ(parser.Items()[3].nValue, 0xABCDEF);

    // A bad inner check: the packet is whole, but nothing in it is believed.
    std::vector<std::uint8_t> spoilt(bytes.begin(), bytes.end() - 2);
    spoilt[14] ^= 1;
    AddCrc16BE(spoilt);
    parser.Parse(spoilt);
    EXPECT_TRUE(parser.OuterGood());
    EXPECT_FALSE(parser.InnerGood());
    EXPECT_TRUE(parser.Items().empty());

    std::mt19937 random(3);
    for (int n = 0; n < 20000; ++n) {
        std::vector<std::uint8_t> wild = bytes;
        wild.resize(random() % 60);
        for (unsigned k = random() % 5; k > 0 && wild.size() > 1; --k)
            wild[1 + random() % (wild.size() - 1)] = std::uint8_t(random());
        if (wild.size() > 3 && n % 2) {
            wild[1] = std::uint8_t(wild.size());
            wild.resize(wild.size() - 2);
            AddCrc16BE(wild);
        }
        parser.Parse(wild);
        parser.Data();
    }
}

// The far end of a serial line.
class FarEnd
{
public:
    FarEnd() : m_handle(posix_openpt(O_RDWR | O_NOCTTY))
    {
        grantpt(m_handle);
        unlockpt(m_handle);
        m_name = ptsname(m_handle);
        m_keep = open(m_name.c_str(), O_RDWR | O_NOCTTY);
    }
    ~FarEnd() { Unplug(); }
    void Unplug()
    {
        for (int* handle : {&m_keep, &m_handle})
            if (*handle >= 0)
                close(std::exchange(*handle, -1));
    }
    const std::string& Name() const { return m_name; }
    int Handle() const { return m_handle; }

private:
    int m_handle, m_keep = -1;
    std::string m_name;
};

class Owner : public Receiver
{
public:
    int received = 0;

protected:
    Param OnMessage(int message, Param, Param) override { return received += message == kReceivedMessage; }
};

TEST(Link, AMillionBytesComeWholeAndInOrder)
{
    ResetState();
    FarEnd far;
    Owner owner;
    CCommPort link;
    ASSERT_TRUE(link.Open(&owner, far.Name(), 19200, false));
    EXPECT_FALSE(link.Open(&owner, far.Name(), 19200, false));

    constexpr int kTotal = 1'000'000, kWindow = 3000;
    std::atomic<int> taken = 0;
    std::thread writer([&] {
        std::mt19937 random(1);
        for (int sent = 0; sent < kTotal;) {
            if (sent - taken > kWindow) {
                std::this_thread::yield();
                continue;
            }
            std::uint8_t piece[97];
            const int count = std::min(int(random() % sizeof piece) + 1, kTotal - sent);
            for (int n = 0; n < count; ++n)
                piece[n] = std::uint8_t((sent + n) * 7 + (sent + n) / 251);
            for (int gone = 0; gone < count;) {
                const auto n = write(far.Handle(), piece + gone, std::size_t(count - gone));
                gone += n > 0 ? int(n) : 0;
            }
            sent += count;
        }
    });
    int wrong = 0;
    std::uint8_t bytes[512];
    const std::int64_t end = NowMs() + 60'000;
    while (taken < kTotal && NowMs() < end) {
        const int count = link.Ring().Take(bytes, sizeof bytes);
        for (int n = 0; n < count; ++n)
            wrong += bytes[n] != std::uint8_t((taken + n) * 7 + (taken + n) / 251);
        taken += count;
        HandleMessages();
    }
    taken = 2 * kTotal; // lets the writer end after a failure too
    writer.join();
    EXPECT_EQ(taken, 2 * kTotal);
    EXPECT_EQ(wrong, 0);
    EXPECT_GT(owner.received, 0);
}

TEST(Link, SendsFramesAndTellsThemToTheMonitor)
{
    ResetState();
    g_ItemQueue.RemoveAll();
    FarEnd far;
    Owner owner;
    CCommPort link;
    EXPECT_EQ(link.Write(std::vector<std::uint8_t>{1}), 0);
    EXPECT_EQ(g_ItemQueue.GetCount(), 0);
    ASSERT_TRUE(link.Open(&owner, far.Name(), 9600, false));

    const std::vector<std::uint8_t> frame = {0x02, 0x0D, 0x0A, 0xFF, 0x11, 0x13, 0x00, 0x7F};
    EXPECT_EQ(link.Write(frame), 8);
    std::vector<std::uint8_t> got(8);
    EXPECT_EQ(read(far.Handle(), got.data(), got.size()), 8);
    EXPECT_EQ(got, frame); // nothing is translated on the way
    ITEM_MSG item;
    ASSERT_EQ(g_ItemQueue.Pop(item), 1);
    EXPECT_EQ(item.nGroup, 17);
    EXPECT_EQ(item.text, "2 d a ff 11 13 0 7f  :[8] ");

    g_bPlayback = 1;
    EXPECT_EQ(link.Write(frame), 0);
    EXPECT_EQ(g_ItemQueue.GetCount(), 0);
}

TEST(Link, DoesNotHearItself)
{
    ResetState();
    FarEnd far;
    Owner owner;
    CCommPort link;
    ASSERT_TRUE(link.Open(&owner, far.Name(), 9600, false));
    const std::vector<std::uint8_t> frame = {0x02, 0x08, 0x0C, 0x00, 0x55, 0x00, 0x12, 0x34};
    for (const std::size_t reply : {0, 5}) {
        EXPECT_EQ(link.Write(frame), 8);
        std::vector<std::uint8_t> passing(8 + reply);
        EXPECT_EQ(read(far.Handle(), passing.data(), 8), 8);
        EXPECT_EQ(write(far.Handle(), passing.data(), 3), 3);
        Pause(20);
        EXPECT_EQ(write(far.Handle(), passing.data() + 3, passing.size() - 3), ssize_t(passing.size() - 3));
        for (int n = 0; n < 200 && link.Ring().GetCount() == 0 && (reply || n < 10); ++n)
            Pause(10);
        HandleMessages();
        EXPECT_EQ(link.Ring().GetCount(), int(reply));
        EXPECT_EQ(owner.received, reply ? 1 : 0);
    }
}

TEST(Link, TellsAPortThatIsNoneAndAnAdapterPulledOut)
{
    ResetState();
    static std::string told;
    told.clear();
    SetMessageTeller([](const std::string& text) { told = text; });
    Owner owner;
    CCommPort link;
    EXPECT_FALSE(link.Open(&owner, "/dev/null", 9600, false, 1));
    EXPECT_TRUE(told.starts_with("Fail Port Open (/dev/null)")) << told;
    told.clear();
    EXPECT_FALSE(link.Open(&owner, "/dev/none", 9600, true, 1));
    EXPECT_EQ(told, "");
    SetMessageTeller(nullptr);

    FarEnd far;
    ASSERT_TRUE(link.Open(&owner, far.Name(), 9600, false));
    far.Unplug();
    for (int n = 0; n < 200 && !link.IsLost(); ++n)
        Pause(10);
    EXPECT_TRUE(link.IsLost());
    EXPECT_EQ(link.Write(std::vector<std::uint8_t>{1, 2}), 0);
    link.Close();
    link.Close();
}
} // namespace
