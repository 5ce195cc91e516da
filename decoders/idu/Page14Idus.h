#pragma once

#include "decoders/idu/PrtcIdu4.h"
#include "decoders/idu/PrtcIdu5.h"

#include <optional>

// The pages of the 14-byte link, by their code less 100.
enum Page14 : int {
    kSystemPage = 0,
    kFirstUnitPage = 1, // one for each of four outdoor units
    kIduCountsPage = 5,
    kIduPage = 6,
    kMiscPage = 7,
    kHruPage4 = 10,
    kHruPage5 = 11,
    kOduTimesPage = 30,
    kIduTimesPage = 31,
    kOduSerialPage = 40,
    kIduSerialPage = 41,
};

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
