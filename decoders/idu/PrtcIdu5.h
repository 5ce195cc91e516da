#pragma once

#include "decoders/idu/IduDecoder.h"

// Indoor units of the CRC-16 families.
class PrtcIdu5 : public IduDecoder
{
public:
    PrtcIdu5();

    // Command code 41 of the outdoor-unit link, or the unit's own frame on the indoor-unit line.
    void DecodeIduRow(FrameBytes frame);
    void DecodeIduDetail(FrameBytes frame);
    void DecodeIduCommList(FrameBytes frame); // command code 43
    void SetIduAttributeData(const CVFrameParser& packet);
    // Condensing units with showcases, pages 105 to 110: index 1 to 6.
    void DecodeShowcasePage(FrameBytes page, int index);
};
