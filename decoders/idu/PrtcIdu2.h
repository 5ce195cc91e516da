#pragma once

#include "decoders/idu/IduDecoder.h"

// Indoor units of the 13-byte families that come two on a page. Always beside a PrtcIdu3.
class PrtcIdu2 final : public IduDecoder
{
public:
    PrtcIdu2();
    void SetIDUMultiLang() const { PostColumnLabels(); } // the constructor posts these labels too

    // `page`: number of the page among those of the indoor units, 1 to 64. The addresses stand in the page itself.
    void DecodeIduRow(FrameBytes b, int page);
    void DecodeIduDetail(FrameBytes b, int page);
    void DecodeIduCommPage(FrameBytes b, int first); // counts of 15 units

private:
    void PostLine(int n) override;
    SpecialVariant Variant() const override { return kIdu2; }
};
