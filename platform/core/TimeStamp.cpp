#include "platform/core/TimeStamp.h"

#include "platform/core/Clock.h"
#include "platform/core/Text.h"

TimeStamp ZtGetCurrentTimeStamp()
{
    const DateTime t = NowLocal();
    return ((t.day * 24 + t.hour) * 60 + t.minute) * 60 + t.second;
}

TimeStamp ZtStrToTimeStamp(std::string_view text)
{
    int part[3] = {};
    for (int i = 0; i < 3; ++i) {
        const std::size_t colon = text.find(':');
        if (i < 2 && (colon == std::string_view::npos || colon == 0))
            return 0;
        part[i] = ParseInt(text);
        if (part[i] < 0 || part[i] >= (i == 0 ? 24 : 60))
            return 0;
        if (i < 2)
            text.remove_prefix(colon + 1);
    }
    return (part[0] * 60 + part[1]) * 60 + part[2];
}

std::string ZtGetStrTimeStamp(TimeStamp seconds, int flags)
{
    const int s = seconds % 60, m = seconds / 60 % 60, h = seconds / 3600 % 24, days = seconds / 86400;
    flags &= 3;
    if (flags == 3)
        return Format("%02d:%02d:%02d", h, m, s);
    if (flags == 1)
        return Format("%d:%d:%d", h, m, s);
    if (flags == 2 || days != 0)
        return Format("%d/%02d:%02d:%02d", days, h, m, s);
    if (h != 0)
        return Format("%d:%02d:%02d", h, m, s);
    return m != 0 ? Format("%d:%02d", m, s) : Format("%d", s);
}

std::uint32_t ZtTimeStampToBCD(TimeStamp t)
{
    return ((t / 86400 * 100 + t / 3600 % 24) * 100 + t / 60 % 60) * 100 + t % 60;
}

TimeStamp ZtBCDToTimeStamp(std::uint32_t value)
{
    return value / 1000000 * 86400 + value / 10000 % 100 * 3600 + value / 100 % 100 * 60 + value % 100;
}
