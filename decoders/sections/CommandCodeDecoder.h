#pragma once

#include "common/RefrigTable.h"
#include "common/SensorTable.h"
#include "decoders/idu/PrtcIdu5.h"
#include "decoders/sections/NoiseBands.h"
#include "proto/Decoder.h"
#include "proto/FrameCodes.h"

#include <optional>

// What all decoders of the CRC-16 link have: the curves, the indoor units and the noise. A family takes its own pages
// and hands every page on to this class.
class CommandCodeDecoder : public Decoder
{
public:
    void DecodeCommandPage(FrameBytes frame, int code, int index) override;
    void DecodePage(FrameBytes frame, int page) override; // indoor-unit line
    void SetParser(FrameBytes frame, int code, int index = 0) final;
    const CRefrigTable& Refrigerant() const final { return m_cMatch; }

protected:
    using enum crc16::Code;
    // Pages of the indoor-unit line: four for each outdoor unit, then 64 + n for heat-recovery unit n and 120 + n for
    // indoor unit n.
    static constexpr int kOduPageEnd = 16, kModelPageEnd = 21, kHruPage = 64, kHruPageEnd = 81, kIduPage = 120,
                         kPageEnd = 201;

    // SetParser on the outdoor-unit link and on the indoor-unit line. The rows of the indoor units read g_OduStatus, so
    // a family posts its own sections first.
    virtual void PostCommandPage(FrameBytes frame, int code, int index);
    virtual void PostLinePage(int page);

    PrtcIdu5 m_idu;
    std::optional<NoiseBands> m_noise{std::in_place}; // none: the family does not measure it
    CRefrigTable m_cMatch;
    CSensorTable m_cSensor;
};
