#include "decoders/sections/UnitInfo.h"

#include "platform/core/Text.h"
#include "proto/ItemTable.h"
#include "proto/TransferState.h"

namespace
{
Cell Counter(FrameBytes b, int place)
{
    return D(b[place] << 16 | b.u16be(place + 1));
}
} // namespace

std::string FrameText(FrameBytes frame, int place, int length)
{
    std::string bytes;
    for (int i = 0; i < length && frame[place + i]; ++i)
        bytes += char(frame[place + i]);
    return ToUtf8(bytes, Encoding::Latin1);
}

void SetODUOpTimeData(FrameBytes b)
{
    constexpr Table kTimes{Group::OduInfo, 3};
    for (int unit = 0; unit < 4; ++unit) {
        const int first = 15 * unit, row = (unit + 1) * 100;
        const bool told = b.Any(first, 15); // one that is not there or has no power leaves zeros
        for (int column = 1; column <= 5; ++column)
            PostCell(kTimes, row + column, kWhole.kind, told ? Counter(b, first + 3 * (column % 5)) : Literal("-"));
    }
}

bool SetIDUOpTimeData(int idu, FrameBytes b)
{
    if (idu < 1 || idu > int(g_IduModelText.size()))
        return false;
    constexpr Table kTimes{Group::IduInfo};
    const int row = idu * 100;
    PostCell(kTimes, row + 1, kLiteral, {"IDU " + std::to_string(idu)});
    PostCell(kTimes, row + 2, kLiteral, {"-"});
    PostCell(kTimes, row + 3, kLiteral, {"-"});
    const bool told = b.Any(0, 13);
    for (int k = 0; k < 3; ++k)
        PostCell(kTimes, row + 4 + k, kWhole.kind, told ? Counter(b, 3 * k) : Literal("-"));
    for (int k = 0; k < 4; ++k)
        PostCell(kTimes, row + 7 + k, kWhole.kind, told ? D(b[9 + k] * 10) : Literal("-"));
    g_IduOpTimeIndex = idu + 1;
    return true;
}

bool SetODUSerialNumberData(int odu, FrameBytes frame, int code)
{
    if (odu < 0 || odu >= int(g_OduModelText.size()))
        return false;
    const std::string model = FrameText(frame, 4, 15), serial = FrameText(frame, 19, 15);
    PostCell({Group::OduInfo}, code, kLiteral, {model});
    PostCell({Group::OduInfo, 2}, code, kLiteral, {serial});
    g_OduModelText[odu] = model;
    g_OduSerialText[odu] = serial;
    return true;
}
