#pragma once

#include "decoders/idu/PrtcIdu4.h"
#include "decoders/idu/PrtcIdu5.h"

#include <optional>

// The indoor units of the 14-byte families.
class Page14Idus
{
public:
    // newer: the units come in the frames of the CRC-16 link, without their communication counts.
    explicit Page14Idus(bool newer = false);

    void DecodeOduPage(FrameBytes frame, int page);
    void PostOduPage(FrameBytes frame, int page);

    // Indoor-unit line: unit n has page 120 + n.
    void DecodeLinePage(FrameBytes frame, int page);
    void PostLinePage(int page);
    void TakeAttributes(const CVFrameParser& packet); // decodes and posts

    void PostAll() { Units().SetIduSections(); }

private:
    IduDecoder& Units();
    void Decode(FrameBytes frame);

    std::optional<PrtcIdu4> m_idu4;
    std::optional<PrtcIdu5> m_idu5;
};
