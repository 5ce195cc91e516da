#pragma once

#include "decoders/idu/IduDecoder.h"

// Indoor units of the 13-byte families that come one on a page (g_bOneIduPerPage).
class PrtcIdu3 : public IduDecoder
{
public:
    PrtcIdu3();

    // On the outdoor-unit link the page does not say whose it is: the caller does.
    void DecodeIduRow(FrameBytes frame, int number);
    void DecodeIduDetail(FrameBytes frame, int number);
    void DecodeIduCommPage(FrameBytes frame, int first); // counts of 15 units from `first` on
};
