#include "decoders/sections/OduVersion.h"

#include "platform/core/Text.h"

// Command code 11, software versions: 12 bytes a unit from byte 5 on; in a frame of 53 bytes 11 a unit, without the
// third main number
//    0      not shown
//    1-3    main software
//    4-6    EEPROM
//    7-10   not shown
//   11      extension

void OduVersion::Decode(FrameBytes frame, int unit, bool shortPage)
{
    const FrameBytes b = frame.From(5 + unit * (shortPage ? 11 : 12));
    int at = 1;
    for (int i = 0; i < (shortPage ? 2 : 3); ++i)
        main[i] = b[at++];
    for (int& part : eeprom)
        part = b[at++];
    extension = b[at + 4];
}

std::string OduVersion::Main(int hexParts) const
{
    std::string text;
    for (int i = 0; i < 3; ++i) {
        if (i)
            text += '.';
        text += Format(i < hexParts && main[i] >= 100 ? "%x" : "%u", unsigned(main[i]));
    }
    return text;
}

std::string OduVersion::Eeprom() const
{
    return Format("%d.%d.%d", eeprom[0], eeprom[1], eeprom[2]);
}
