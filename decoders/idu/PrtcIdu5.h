#pragma once

#include "decoders/idu/IduDecoder.h"

// Indoor units of the CRC-16 families.
class PrtcIdu5 final : public IduDecoder
{
public:
    PrtcIdu5();
    void SetIDUMultiLang() const; // the constructor posts these labels too

    // Command code 41 of the outdoor-unit link, or the unit's own frame on the indoor-unit line.
    void DecodeIduRow(FrameBytes b);
    void DecodeIduDetail(FrameBytes b);
    void DecodeIduCommList(FrameBytes b); // command code 43
    // A packet of the indoor-unit line: unit n has 100 + n at the end of address 2.
    void SetIduAttributeData(const CVFrameParser& packet) { SetAttributes(packet); }
    // Condensing units with showcases: pages 105 to 110 have the index 1 to 6.
    void DecodeShowcasePage(FrameBytes b, int index);

private:
    void DecodeShowcase(FrameBytes b, int n);
    void PostLine(int n) override;
    SpecialVariant Variant() const override;
};

// The code of the temperature in one of the two curves of the indoor units, for the type of a showcase's controller.
int FindSensorCode(double temperature, const Curve<double, 256>& table, int controller);
