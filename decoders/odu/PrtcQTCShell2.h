#pragma once

#include "decoders/sections/QtcDecoder.h"

// Shell-and-tube chillers: one or two modules of two circuits each.
class PrtcQTCShell2 final : public QtcDecoder
{
public:
    PrtcQTCShell2();

private:
    void DecodeModelPage() override;
    void DecodeMainPage(FrameBytes frame, int module) override;

    void SetMultiLang() const;
    static void SetGraphPreset();
    void SetOnOffSection(int module) const override;
    void SetActuatorSection(int module) const override;
    void SetSensorSection(int module) const override;
    void SetErrorLine() override;
};
