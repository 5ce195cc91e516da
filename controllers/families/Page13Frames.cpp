#include "controllers/families/Page13Frames.h"

#include "controllers/families/CommandFrames.h"

#include <iterator>
#include <utility>

Frame page13::BuildRequest(Frame head)
{
    head.resize(kRequestLength);
    head.back() = std::uint8_t(SumXor55(head));
    return head;
}

Frame page13::BuildPoll(int page, int key)
{
    return BuildRequest({std::uint8_t(page - kFirstPage), 0xAA, 0x00, std::uint8_t(key)});
}

Frame page13::ForPage(Frame command, int page)
{
    command.at(0) |= std::uint8_t(page - kFirstPage);
    return BuildRequest(std::move(command));
}

Frame page13::EncodeIDUCommandFrame(int group, const IduCommands& commands)
{
    constexpr std::uint8_t kMarks[] = {0xBB, 0xCC, 0xDD, 0xEE, 0xFF, 0x99, 0x88};
    if (group < 0 || group >= int(std::size(kMarks)))
        return {};
    Frame frame = {0x80, kMarks[group]};
    for (int n = 0; n < 10; ++n)
        frame.push_back(IduCommandByte(10 * group + n, commands));
    return BuildRequest(frame);
}

Frame page13::BuildValveFrame(EevKind kind, int group)
{
    constexpr int kMark = 2;
    if (group < 0 || group > 7)
        return {};
    Frame frame = {0x00, std::uint8_t((kind == EevKind::Original ? 0xF0 : 0xE0) + group)};
    AddValves(frame, kind, group, false);
    frame[kMark] = 0x08;
    return BuildRequest(frame);
}

Frame page13::BuildControlFrame(Frame slot)
{
    if (slot.empty())
        return {};
    slot[0] = 0;
    return BuildRequest(std::move(slot));
}
