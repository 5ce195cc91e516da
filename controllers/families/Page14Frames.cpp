#include "controllers/families/Page14Frames.h"

#include "controllers/families/CommandFrames.h"

namespace
{
constexpr std::uint8_t kLength = 14, kWideLength = 22;
}

Frame page14::BuildIduCommandFrame(int group, const IduCommands& commands)
{
    constexpr int kUnits = 10, kLastGroup = 6;
    if (group < 0 || group > kLastGroup)
        return {};
    Frame frame = {0x02, kLength, std::uint8_t(0xB0 + group)};
    for (int n = 0; n < kUnits; ++n)
        frame.push_back(IduCommandByte(group * kUnits + n, commands));
    AddCrc8(frame);
    return frame;
}

Frame page14::BuildValveFrame(EevKind kind, int group)
{
    constexpr struct {
        std::uint8_t length, code;
    } kKinds[kEevKinds] = {{kLength, 0xF0}, {kWideLength, 0xF8}, {kLength, 0xE0}, {kLength, 0xD0}, {kLength, 0xD0}};
    if (group < 0 || group > 7)
        return {};

    const auto [length, code] = kKinds[int(kind)];
    Frame frame = {0x02, length, std::uint8_t(code + group)};
    AddValves(frame, kind, group, length == kWideLength);
    AddCrc8(frame);
    return frame;
}

Frame page14::BuildControlFrame(Frame slot)
{
    if (slot.size() < 2 || slot[1] != kLength)
        return {};
    slot.resize(kLength - 1);
    AddCrc8(slot);
    return slot;
}
