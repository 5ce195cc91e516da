#pragma once

#include "decoders/sections/ModbusDecoder.h"

// The absorption chillers.
class PrtcABSChiller final : public ModbusDecoder
{
public:
    PrtcABSChiller();

private:
    static const Class kClass;

    unsigned Variant() const override;
    void OnReply(int function, int block) override;
    void SetModelSection() override;
    void SetStatus() const override;
};
