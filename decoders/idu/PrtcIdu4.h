#pragma once

#include "decoders/idu/IduDecoder.h"

// Indoor units of the 14-byte families.
class PrtcIdu4 : public IduDecoder
{
public:
    PrtcIdu4();

    // Page 106 of the outdoor-unit link, or the unit's own frame on the indoor-unit line.
    void DecodeIduRow(FrameBytes frame);
    void DecodeIduDetail(FrameBytes frame);
    void DecodeIduCommList(FrameBytes frame); // page 105
    void SetIduAttributeData(const CVFrameParser& packet);
};
