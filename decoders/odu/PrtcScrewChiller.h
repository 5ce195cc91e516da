#pragma once

#include "decoders/sections/ModbusDecoder.h"

// The screw chillers: cooled by air or by water.
class PrtcScrewChiller final : public ModbusDecoder
{
public:
    PrtcScrewChiller();

private:
    static const Class kClass;

    unsigned Variant() const override;
    void OnReply(int function, int block) override;
    void SetModelSection() override;
};
