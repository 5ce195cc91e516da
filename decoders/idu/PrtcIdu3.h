#pragma once

#include "decoders/idu/IduDecoder.h"

// Indoor units of the 13-byte families that come one on a page (g_bOneIduPerPage).
class PrtcIdu3 final : public IduDecoder
{
public:
    PrtcIdu3();
    void SetIDUMultiLang() const { PostColumnLabels(); } // the constructor posts these labels too

    // The page of the outdoor-unit link does not say whose it is; the unit's own frame on the indoor-unit line does,
    // and the number means nothing there.
    void DecodeIduRow(FrameBytes b, int number);
    void DecodeIduDetail(FrameBytes b, int number);
    void DecodeIduCommPage(FrameBytes b, int first); // counts of 15 units

private:
    void PostLine(int n) override;
    SpecialVariant Variant() const override { return kIdu3; }
};
