#include "controllers/families/CommandFrames.h"

#include "proto/CommandState.h"
#include "proto/SystemState.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr std::uint8_t kSelected = 0x80;

// The mode bits of the indoor-unit line: cooling, heating, fan are 1, 2, 3 in the command table.
int LineMode(int mode)
{
    return mode == 2 ? 4 : mode == 3 ? 2 : 0;
}

// The window of the 13- and 14-byte families counts fan, cooling, heating. A unit that stops keeps no mode.
int OlderLineMode(int mode)
{
    return mode == 1 ? 2 : mode == 3 ? 4 : 0;
}

// `mode`: as the line counts it.
std::array<std::uint8_t, 4> PackEntry(int unit, const IDU_COMMAND& c, int run, int mode)
{
    const auto byte = [](int value) { return std::uint8_t(value); };
    switch (g_SpecialIduKind[unit]) {
    case kDXC:
        return {byte(unit), byte(0x2A | run), byte(c.nFan << 4), byte((c.nSetTemp + 1) << 4 | run << 3 | mode)};
    case kWHU:
        if (run && mode == 4)
            return {byte(unit), 0x8B, 0xB2, 0xB2};
        if (run && mode == 0)
            return {byte(unit), 0x0B, 0x86, 0x32};
        return {byte(unit), 0x8A, 0xB2, 0x32};
    case kCASCADE:
        if (mode == 4)
            return {byte(unit), byte(0x8A | run), 0xD0, 0xD0};
        return {byte(unit), 0x8A, 0xD0, 0x50};
    default:
        return {byte(unit), byte(0x2A | run), byte(c.nFan << 4 | mode), byte(c.nSetTemp - 15)};
    }
}

std::uint8_t MarkedCount(int count)
{
    return std::uint8_t(count ? count | 0x80 : 0);
}

constexpr int kGhpStop = 5;

// runAndMode: bits 3 to 6 of a unit's first byte.
Frame IduCommandFrame(int group, const IduCommands& commands, int (*runAndMode)(const IDU_COMMAND&))
{
    if (group < 0 || group > 7)
        return {};
    Frame frame = {0x02, 0x16, 0x8D, std::uint8_t(0x64 + group)};
    for (int n = 0; n < 8; ++n) {
        const IDU_COMMAND& c = commands[group * 8 + n];
        frame.push_back(std::uint8_t((c.nSelected ? kSelected : 0) + 8 * runAndMode(c) + c.nFan));
        frame.push_back(std::uint8_t(c.nSetTemp & 0x7F));
    }
    AddCrc16BE(frame);
    return frame;
}

Frame ValveFrame(EevKind kind, int group, bool highFirst)
{
    constexpr struct {
        std::uint8_t length, code;
    } kKinds[kEevKinds] = {{24, 110}, {24, 140}, {16, 120}, {16, 130}, {16, 130}};
    if (group < 0 || group > 7)
        return {};

    const auto [length, code] = kKinds[int(kind)];
    Frame frame = {0x02, length, 0x8D, std::uint8_t(code + group)};
    AddValves(frame, kind, group, length == 24, highFirst);
    AddCrc16BE(frame);
    return frame;
}
} // namespace

// A unit that is switched off goes off in its present mode.
Frame BuildIduCommandFrame(int group, const IduCommands& commands)
{
    return IduCommandFrame(group, commands, [](const IDU_COMMAND& c) { return c.nMode ? c.nMode + 4 : c.nCurMode; });
}

Frame BuildGhpIduCommandFrame(int group, const IduCommands& commands)
{
    return IduCommandFrame(group, commands,
                           [](const IDU_COMMAND& c) { return c.nMode != kGhpStop ? c.nMode + 8 : c.nCurMode; });
}

std::uint8_t IduCommandByte(int unit, const IduCommands& commands)
{
    if (unit < 1 || unit > int(commands.size()))
        return 0;
    const IDU_COMMAND& c = commands[unit - 1];
    return std::uint8_t((c.nMode ? c.nMode << 6 | c.nFan << 4 : 0) | (c.nSetTemp - 15));
}

std::array<std::uint8_t, 4> PackIDUCommand(int unit, const IDU_COMMAND& c)
{
    return PackEntry(unit, c, c.nMode != 0, LineMode(c.nMode ? c.nMode : c.nCurMode));
}

std::array<std::uint8_t, 4> PackIDUCommandB(int unit, const IDU_COMMAND& c)
{
    return PackEntry(unit, c, c.nMode != 0, OlderLineMode(c.nMode));
}

std::array<std::uint8_t, 4> PackChillerCommand(int unit, const IDU_COMMAND& c)
{
    const int run = c.nMode != 0, mode = OlderLineMode(c.nMode), kind = g_SpecialIduKind[unit];
    if (kind == kWHU || kind == kCASCADE)
        return {std::uint8_t(unit), std::uint8_t(0x0A | mode << 5 | run), 0, 0};
    std::array<std::uint8_t, 4> entry = PackEntry(unit, c, c.nMode != 0, mode);
    if (kind == kDXC)
        entry[3] = std::uint8_t((c.nSetTemp + 1) << 4 | run << 1 | mode);
    return entry;
}

void AddValves(Frame& frame, EevKind kind, int group, bool wide, bool highFirst)
{
    const IDU_EEV_TABLE& table = g_IduEevOrders[int(kind)].table;
    const std::uint8_t selection = table.Selection(group); // none: the frame releases its group, and the pumps too
    frame.push_back(std::uint8_t(0x80 + (kind == EevKind::DrainPump && selection ? g_DrainPumpOn : 0)));
    frame.push_back(selection);
    for (int n = 0; n < 8; ++n) {
        const IDU_EEV_TABLE::Entry& entry = table.aEntry[group * 8 + n];
        frame.push_back(std::uint8_t(entry.nValue));
        if (wide)
            frame.insert(frame.end() - highFirst, std::uint8_t(entry.nValue >> 8));
    }
}

std::array<std::uint8_t, 4> PackGhpIDUCommand(int unit, const IDU_COMMAND& c)
{
    return PackEntry(unit, c, c.nMode != kGhpStop, c.nMode != kGhpStop ? c.nMode : 0);
}

Frame BuildValveFrame(EevKind kind, int group)
{
    return ValveFrame(kind, group, true);
}

Frame BuildGhpValveFrame(EevKind kind, int group)
{
    return ValveFrame(kind, group, false);
}

Frame BuildHruSystemFrame()
{
    const int operation = g_HRUTable[0].nOperation;
    const std::uint8_t mark = operation ? 0x80 : 0, mode = std::uint8_t(operation << 4);
    Frame frame = {0x02, 0x1A, 0x90, 0x64, mark, mode, MarkedCount(g_nHruCoolOnly), MarkedCount(g_nHruHeatOnly)};
    for (const HRU_RECORD& unit : g_HRUTable)
        frame.push_back(std::uint8_t(unit.nPipeCount << 5 | unit.nZoningBits));
    AddCrc16BE(frame);
    return frame;
}

Frame BuildHruUnitFrame()
{
    const int unit = g_nHruSetIndex;
    if (unit < 0 || unit >= int(g_HRUTable.size()))
        return {};
    const HRU_RECORD& set = g_HRUTable[unit];
    const std::uint8_t mark = set.nSetPipes ? 0x80 : 0, pipes = std::uint8_t(set.nSetPipes << 4 | set.nSetZoning);
    Frame frame = {0x02, 0x29, 0x8F, std::uint8_t(100 + unit), mark, pipes, 0};
    for (const auto& pipe : set.aSetIdu)
        for (const int address : pipe)
            frame.push_back(std::uint8_t(address));
    AddCrc16BE(frame);
    return frame;
}

Frame BuildControlFrame(Frame slot)
{
    constexpr int kShortest = 8, kCheck = 2;
    if (slot.size() < 2 || slot[1] < kShortest)
        return {};
    slot.resize(slot[1] - kCheck);
    AddCrc16BE(slot);
    return slot;
}

Frame BuildSetPointFrame(float value)
{
    const int whole = std::isfinite(value) ? int(std::clamp(value, 0.0f, 65535.0f)) : 0;
    Frame frame = {0x02, 0x18, 0x42, 0x64, 0x03, std::uint8_t(whole >> 8), std::uint8_t(whole)};
    frame.resize(22);
    AddCrc16BE(frame);
    return frame;
}

Frame BuildDefrostFrame(bool defrost, bool oilReturn)
{
    Frame frame = {0x02, 0x08, 0x70, 0x6E, std::uint8_t((defrost ? 0x0C : 0) | (oilReturn ? 0x03 : 0)), 0};
    AddCrc16BE(frame);
    return frame;
}
