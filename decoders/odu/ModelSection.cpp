#include "decoders/odu/ModelSection.h"

#include "platform/core/Text.h"
#include "proto/State.h"

// Command code 11: 12 bytes a unit from byte 5 on; in a frame of 53 bytes 11 a unit, without the third main number.
//    0      not shown
//    1-3    main software
//    4-6    EEPROM
//    7-10   not shown
//   11      extension

namespace
{
std::string MainText(const int (&part)[3])
{
    std::string text;
    for (int number : part) {
        if (!text.empty())
            text += '.';
        text += Format(number < 100 ? "%d" : "%x", unsigned(number));
    }
    return text;
}

std::string Two(int a, int b)
{
    return std::to_string(a) + '.' + std::to_string(b);
}
} // namespace

void OduVersion::Decode(FrameBytes frame, int unit)
{
    const bool shorter = frame[1] == 53;
    const FrameBytes b = frame.From(5 + unit * (shorter ? 11 : 12));
    int at = 1;
    for (int i = 0; i < (shorter ? 2 : 3); ++i)
        main[i] = b[at++];
    for (int& part : eeprom)
        part = b[at++];
    extension = b[at + 4];
}

std::string OduVersion::Eeprom() const
{
    return Two(eeprom[0], eeprom[1]) + '.' + std::to_string(eeprom[2]);
}

void PostModelSection(int unit, std::span<const OduIdentity> all, const char* model)
{
    const int count = std::min(OduCount(), int(all.size()));
    if (unit < 0 || unit >= count)
        return;
    constexpr Table kModel{1, 6};
    auto post = [&](int line, std::string text, int colour = kNormal) {
        PostCell(kModel, line, 1, {std::move(text), colour});
    };
    auto postAll = [&](int line, auto textOf) {
        post(line, JoinUnits(count, [&](int n) { return textOf(all[std::size_t(n)]); }));
    };

    const OduIdentity& own = all[std::size_t(unit)];
    post(1, std::to_string(own.mode));
    g_OduStatus[std::size_t(unit)].nMode = own.mode;
    if (own.error)
        post(3, Format("%d-%d", own.error, own.number), kAlert);
    else
        post(3, "");
    post(4, model);
    postAll(5, [](const OduIdentity& o) { return MainText(o.version->main); });
    postAll(6, [](const OduIdentity& o) { return std::to_string(o.version->extension); });
    postAll(7, [](const OduIdentity& o) { return o.version->Eeprom(); });
    postAll(8, [](const OduIdentity& o) { return Two(o.drives->inverter[0].version, o.drives->inverter[1].version); });
    postAll(9, [](const OduIdentity& o) { return Two(o.drives->fan[0].version, o.drives->fan[1].version); });
}
