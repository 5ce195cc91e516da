#include "common/TextTable.h"
#include "decoders/odu/Decoders.h"
#include "proto/ItemPosting.h"
#include "proto/LinkState.h"
#include "proto/ModelTable.h"
#include "proto/SystemState.h"
#include "proto/VFrame.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

namespace
{
// Every decoder, on both links: random frames, cut and overlong ones, with every page, code and unit number. Nothing
// may touch memory that is not its own, and what is posted must be an item that the main view can take.
class HostileFrames : public testing::TestWithParam<int>
{
protected:
    static void SetUpTestSuite()
    {
        setenv("VARO_HOME", SOURCE_DIR "/res", 1);
        ASSERT_TRUE(LoadTextTable("Lang.ini"));
    }
    static void TearDownTestSuite() { unsetenv("VARO_HOME"); }

    void SetUp() override
    {
        SetMessageTeller([](const std::string&) {});
        ResetState();
        g_ItemQueue.RemoveAll();
    }
    void TearDown() override
    {
        SetMessageTeller(nullptr);
        ResetState();
        g_ItemQueue.RemoveAll();
    }

    int Any(int below) { return int(m_random() % unsigned(below)); }

    FrameBytes RandomFrame()
    {
        constexpr int kLengths[] = {0, 1, 5, 17, 19, 20, 57, 100, 300};
        m_frame.resize(std::size_t(kLengths[Any(9)]));
        // Many zeros and ones now and then: flags and addresses in their ranges.
        const int most = Any(3) == 0 ? 8 : 256;
        for (std::uint8_t& byte : m_frame)
            byte = std::uint8_t(Any(most));
        m_frame.shrink_to_fit();
        return FrameBytes(m_frame);
    }

    void CheckItems(const std::string& after)
    {
        ASSERT_LT(g_ItemQueue.GetCount(), CItemPosting::kLimit) << after;
        for (ITEM_MSG item; g_ItemQueue.Pop(item);) {
            // Modes and states out of range come from the frames themselves.
            ASSERT_LE(item.TestFlags(kBadMode | kBadFan | kBadOnOff), 1u)
                << after << " posts " << item.nGroup << '.' << item.nSection << '.' << item.nSub << ' ' << item.nCode
                << " k" << item.nKind << " u" << item.nUnit << " \"" << item.text << '"';
        }
    }

    void Feed(Decoder& decoder)
    {
        for (int number = -2; number <= 260; ++number) {
            const FrameBytes b = RandomFrame();
            const int index = Any(4) == 0 ? Any(300) - 20 : Any(16);
            decoder.DecodeCommandPage(b, number, index);
            decoder.SetParser(b, number, index);
            decoder.DecodeOduPage(b, number);
            decoder.SetParser(b, number);
            decoder.DecodePage(b, number);
            decoder.SetParser(b, number);
            CheckItems("page " + std::to_string(number));
        }
        for (int function = 0; function <= 6; ++function)
            for (int block : {-1, 0, 1, 48, 89, 100, 127, 200, 254, 1000, 65536}) {
                const FrameBytes b = RandomFrame();
                decoder.DecodeModbusReply(b, function, block);
                decoder.SetParser(b, function, block);
            }
        CVFrame frame;
        frame.address1 = frame.address2 = {0, 0, 0, std::uint8_t(Any(256))};
        for (int i = 0; i < 40; ++i)
            frame.items.push_back({Any(2) ? 386 + Any(11) : Any(1024), 1 + Any(3), Any(0x1000000)});
        CVFrameParser packet;
        packet.Parse(frame.Build());
        decoder.SetIduAttributeData(packet);
        decoder.SetIduAttributeData(CVFrameParser());
        decoder.SetParser({}, Decoder::kAll, Decoder::kAll);
        CheckItems("the end");
    }

    std::mt19937 m_random{unsigned(GetParam())};
    std::vector<std::uint8_t> m_frame;
};

TEST_P(HostileFrames, DoNoHarm)
{
    const ModelType& model = GetModelType(GetParam());
    for (int link = 0; link < 2; ++link)
        for (int unitsToo = 0; unitsToo < 2; ++unitsToo) {
            ResetState();
            g_Proto.nModelType = GetParam();
            g_Setup.Ref = "R410A";
            g_Setup.bIduLink = link;
            g_bAlarmPopup = g_bCheckPointView = g_bLabMenu = 1;
            g_bOneIduPerPage = unitsToo;
            g_System.UnitOfODU = unitsToo ? model.most.odu : 1;
            g_System.UnitOfIDU = unitsToo ? model.most.idu : 0;
            g_System.UnitOfHRU = unitsToo ? model.most.hru : 0;
            std::unique_ptr<Decoder> decoder = MakeDecoder(GetParam());
            ASSERT_EQ(decoder != nullptr, *model.model != 0) << "every model has a decoder, and nothing else has";
            if (!decoder)
                return;
            decoder->SetParser({}, Decoder::kAll, Decoder::kAll);
            CheckItems("the start");
            for (int round = 0; round < 3 && !HasFatalFailure(); ++round)
                Feed(*decoder);
        }
}

INSTANTIATE_TEST_SUITE_P(Types, HostileFrames, testing::Range(0, kModelTypes));
} // namespace
