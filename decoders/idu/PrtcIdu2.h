#pragma once

#include "decoders/idu/IduDecoder.h"

// Indoor units of the 13-byte families that come two on a page.
class PrtcIdu2 : public IduDecoder
{
public:
    PrtcIdu2();

    // `page`: number of the page among the indoor-unit pages, 1 to 64. The addresses stand in the page itself.
    void DecodeIduRow(FrameBytes frame, int page);
    void DecodeIduDetail(FrameBytes frame, int page);
    void DecodeIduCommPage(FrameBytes frame, int first); // counts of 15 units from `first` on
};
