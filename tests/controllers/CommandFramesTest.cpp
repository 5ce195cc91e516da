#include "controllers/families/CommandFrames.h"
#include "controllers/families/Page13Frames.h"
#include "controllers/families/Page14Frames.h"
#include "controllers/link/IduLineTalk.h"
#include "controllers/link/SendTwice.h"
#include "proto/CommandState.h"
#include "proto/SystemState.h"
#include "tests/peer/PeerSystem.h"

#include <gtest/gtest.h>

#include <functional>
#include <set>

namespace
{
class CommandFrames : public testing::Test
{
protected:
    void SetUp() override { ResetState(); }
};

TEST_F(CommandFrames, IndoorUnitsOnTheOutdoorLink)
{
    g_IDUCommand[8] = {-1, 24, 2, 0, 3}; // heat, high
    g_IDUCommand[9] = {0, 18, 0, 3, 1};  // stopped: keeps its mode
    g_IDUCommand[15] = {1, 30, 1, 0, 2};
    const Frame frame = BuildIduCommandFrame(1, g_IDUCommand);
    EXPECT_EQ(HexText(Bytes(frame).first(8)), "02 16 8D 65 B3 18 19 12");
    EXPECT_EQ(frame[18], 0x80 + 8 * 5 + 2);
    EXPECT_EQ(frame.size(), 22u);
    EXPECT_TRUE(CheckCrc16BE(frame));
}

TEST_F(CommandFrames, IndoorUnitsOnTheirOwnLine)
{
    struct Case {
        int kind;
        IDU_COMMAND command;
        const char* bytes;
    };
    const Case cases[] = {
        {kOrdinary, {1, 24, 1, 0, 3}, "05 2B 30 09"}, {kOrdinary, {1, 24, 2, 0, 1}, "05 2B 14 09"},
        {kOrdinary, {1, 24, 3, 0, 2}, "05 2B 22 09"}, {kOrdinary, {1, 24, 0, 2, 0}, "05 2A 04 09"},
        {kDXC, {1, 5, 2, 0, 1}, "05 2B 10 6C"},       {kWHU, {1, 24, 2, 0, 0}, "05 8B B2 B2"},
        {kWHU, {1, 24, 1, 0, 0}, "05 0B 86 32"},      {kWHU, {1, 24, 3, 0, 0}, "05 8A B2 32"},
        {kWHU, {1, 24, 0, 2, 0}, "05 8A B2 32"},      {kCASCADE, {1, 24, 2, 0, 0}, "05 8B D0 D0"},
        {kCASCADE, {1, 24, 1, 0, 0}, "05 8A D0 50"},
    };
    for (const Case& c : cases) {
        g_SpecialIduKind[5] = c.kind;
        EXPECT_EQ(HexText(PackIDUCommand(5, c.command)), c.bytes);
    }

    g_SpecialIduKind = {};
    g_IDUCommand[4] = {1, 24, 1, 0, 0};
    g_IDUCommand[5] = {1, 20, 1, 0, 1};
    const auto answer = BuildPollAnswer(1, g_IDUCommand, PackIDUCommand);
    EXPECT_EQ(HexText(Bytes(answer).first(12)), "58 81 05 2B 00 09 06 2B 10 05 00 00");
    EXPECT_TRUE(CheckPacket20Sums(answer));
    const auto empty = BuildEmptyAnswer();
    EXPECT_EQ(HexText(BuildPollAnswer(40, g_IDUCommand, PackIDUCommand)), HexText(empty)); // beyond the last unit
    EXPECT_EQ(HexText(Bytes(empty).subspan(18)), "0D 55");
}

// A new field does not compile until somebody has said here which link carries it. Where one does not, the window must
// not offer it (CIduWindow::RefreshOffers).
enum Field { kSelected, kTemperature, kMode, kModeKept, kFan, kRunMode, kKeepsMode, kCutShort, kFields };
IDU_COMMAND Changed(IDU_COMMAND command, Field field)
{
    auto& [selected, setTemp, mode, modeKept, fan, runMode, keepsMode, cutShort] = command;
    int* const numbers[] = {&selected, &setTemp, &mode, &modeKept, &fan};
    if (field == kRunMode)
        runMode = IduMode::Fan;
    else if (field == kKeepsMode)
        keepsMode = true;
    else if (field == kCutShort)
        cutShort = IduMode::Fan;
    else
        *numbers[field] += field == kSelected ? -1 : field == kMode && mode == 5 ? -5 : 1;
    return command;
}

TEST_F(CommandFrames, WhichLinkCarriesWhichFieldOfAnOrder)
{
    using Fields = std::set<Field>;
    const auto ofGroup = [](Frame (*build)(int, const IduCommands&)) {
        return [build](const IDU_COMMAND& command) {
            IduCommands commands;
            commands[0] = command;
            return build(0, commands);
        };
    };
    const auto ofLine = [](PackCommand pack) {
        return [pack](const IDU_COMMAND& command) {
            const auto answer = BuildPollAnswer(0, {&command, 1}, pack);
            return Frame(answer.begin(), answer.end());
        };
    };
    const Fields all = {kSelected, kTemperature, kMode, kFan},
                 andModeKept = {kSelected, kTemperature, kMode, kModeKept, kFan};
    const Fields withoutMark = {kTemperature, kMode, kFan}, whileOff = {kTemperature, kMode};
    const struct {
        const char* link;
        std::function<Frame(const IDU_COMMAND&)> encode;
        int off;
        Fields running, stopped;
    } links[] = {
        {"CRC-16", ofGroup(BuildIduCommandFrame), 0, all, andModeKept},
        {"gas heat pumps III", ofGroup(BuildGhpIduCommandFrame), 5, all, andModeKept},
        {"14 bytes", ofGroup(page14::BuildIduCommandFrame), 0, withoutMark, whileOff},
        {"13 bytes", ofGroup(page13::EncodeIDUCommandFrame), 0, withoutMark, whileOff},
        {"line, CRC-16 families", ofLine(PackIDUCommand), 0, all, andModeKept},
        {"line, older families", ofLine(PackIDUCommandB), 0, all, all},
        {"line, chillers", ofLine(PackChillerCommand), 0, all, all},
        {"line, gas heat pumps III", ofLine(PackGhpIDUCommand), 5, all, all},
    };
    for (const auto& link : links)
        for (const bool runs : {true, false}) {
            const IDU_COMMAND command = {1, 22, runs ? 2 : link.off, 1, 1};
            Fields carried;
            for (int field = 0; field < kFields; ++field)
                if (link.encode(Changed(command, Field(field))) != link.encode(command))
                    carried.insert(Field(field));
            EXPECT_EQ(carried, runs ? link.running : link.stopped) << link.link << (runs ? "" : ", stopped");
        }
}

TEST_F(CommandFrames, ValvesByKind)
{
    g_IduEevTable.aEntry[16] = {1, 0x1234};
    g_IduEevTable.aEntry[23] = {1, 7};
    const struct {
        EevKind kind;
        const char* head;
        std::size_t length;
    } cases[] = {
        {EevKind::Original, "02 18 8D 70 80 81 12", 24},   {EevKind::Pulse, "02 18 8D 8E 80 81 12", 24},
        {EevKind::Correction, "02 10 8D 7A 80 81 34", 16}, {EevKind::FanSpeed, "02 10 8D 84 80 81 34", 16},
        {EevKind::DrainPump, "02 10 8D 84 81 81 34", 16},
    };
    g_DrainPumpOn = 1;
    for (const auto& c : cases) {
        RaiseEevRequest(c.kind);
        const Frame frame = BuildValveFrame(c.kind, 2);
        EXPECT_EQ(HexText(Bytes(frame).first(7)), c.head);
        EXPECT_EQ(frame.size(), c.length);
        EXPECT_TRUE(CheckCrc16BE(frame));
    }
    EXPECT_TRUE(BuildValveFrame(EevKind::Pulse, 8).empty());
}

TEST_F(CommandFrames, HeatRecoveryPages)
{
    EXPECT_EQ(HexText(Bytes(BuildHruSystemFrame()).first(8)), "02 1A 90 64 00 00 00 00");
    g_HRUTable[0].nOperation = 3;
    g_HRUTable[0].nPipeCount = 4;
    g_HRUTable[15] = {.nZoningBits = 9, .nPipeCount = 2};
    g_nHruCoolOnly = 15;
    const Frame system = BuildHruSystemFrame();
    EXPECT_EQ(HexText(Bytes(system).subspan(4, 5)), "80 30 8F 00 80");
    EXPECT_EQ(system[23], 0x49);
    EXPECT_EQ(system.size(), 26u);
    EXPECT_TRUE(CheckCrc16BE(system));

    g_nHruSetIndex = 15;
    g_HRUTable[15].nSetPipes = 0xC;
    g_HRUTable[15].nSetZoning = 8;
    g_HRUTable[15].aSetIdu[3][7] = 0x1FE;
    const Frame unit = BuildHruUnitFrame();
    EXPECT_EQ(HexText(Bytes(unit).first(7)), "02 29 8F 73 80 C8 00"); // unit 16 is 115
    EXPECT_EQ(unit[38], 0xFE);
    EXPECT_EQ(unit.size(), 41u);
    EXPECT_TRUE(CheckCrc16BE(unit));
    g_nHruSetIndex = 16; // there is none, and no other one gets its command
    EXPECT_TRUE(BuildHruUnitFrame().empty());
}

TEST_F(CommandFrames, SetPointAndDefrost)
{
    EXPECT_EQ(HexText(Bytes(BuildSetPointFrame(23.9f)).first(8)), "02 18 42 64 03 00 17 00");
    EXPECT_EQ(BuildSetPointFrame(1e30f).size(), 24u);
    EXPECT_EQ(HexText(Bytes(BuildDefrostFrame(true, true)).first(6)), "02 08 70 6E 0F 00");
    EXPECT_EQ(HexText(Bytes(BuildDefrostFrame(true, false)).first(6)), "02 08 70 6E 0C 00");
}

TEST(SendTwice, WalksEachListTwiceAndEnds)
{
    using Groups = std::vector<std::uint8_t>;
    const std::pair<Groups, Groups> cases[] = {
        {{0, 3, 31, 31}, {0, 3, 0, 3}},
        {{0, 1, 2, 3, 4, 5, 6, 7}, {0, 1, 2, 3, 4, 5, 6, 7, 0, 1, 2, 3, 4, 5, 6, 7}}, // no end mark
        {{31, 31}, {}},
        {{}, {}},
    };
    SendTwice walk;
    for (int again = 0; again < 2; ++again)
        for (const auto& [list, expected] : cases) {
            Groups sent;
            while (const std::optional<int> group = walk.Next(list)) {
                sent.push_back(std::uint8_t(*group));
                ASSERT_LE(sent.size(), 20u);
            }
            EXPECT_EQ(sent, expected);
        }
}
} // namespace
