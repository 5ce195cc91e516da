#pragma once

#include "decoders/sections/ModbusDecoder.h"

// The turbo chillers: with two compressors or with one.
class PrtcTurboChiller final : public ModbusDecoder
{
public:
    PrtcTurboChiller();

private:
    static const Class kClass;

    unsigned Variant() const override;
    void OnReply(int function, int block) override;
    void SetGraphPreset() const;
    void SetModelSection() override;
    void SetStatus() const override;
};
