#pragma once

#include "decoders/idu/IduDecoder.h"

// Indoor units of the 14-byte families.
class PrtcIdu4 final : public IduDecoder
{
public:
    PrtcIdu4();
    void SetIDUMultiLang() const; // the constructor posts these labels too

    // Page 106 of the outdoor-unit link, or the unit's own frame on the indoor-unit line.
    void DecodeIduRow(FrameBytes b);
    void DecodeIduDetail(FrameBytes b);
    void DecodeIduCommList(FrameBytes b); // page 105
    // A packet of the indoor-unit line: unit n has 100 + n at the end of address 2.
    void SetIduAttributeData(const CVFrameParser& packet) { SetAttributes(packet); }

private:
    void PostLine(int n) override;
    SpecialVariant Variant() const override;
};
