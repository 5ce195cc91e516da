#pragma once

#include "decoders/idu/Page13Idus.h"
#include "decoders/idu/Page14Idus.h"
#include "decoders/sections/Page14Decoder.h"

// The decoders of the earlier series. Where their outdoor units put their values is not known, so those rows have
// labels and stay empty. Indoor units are shown, and what reads, black box and reports wait for is taken.
class PrtcEarlier final : public Decoder
{
public:
    enum Pages {
        kNoPages,
        kThreePages, // 13-byte link, three pages an outdoor unit
        kFourPages,
        kPages14,  // 14-byte link
        kCommands, // CRC-16 link
        kPackage,  // single packages: indoor units on their line, showcases on the pages 105 to 110
    };
    struct Class {
        const char* name;
        Pages pages;
        Page13Idus::Kind idus = Page13Idus::kOneOrTwoAPage;
        bool versions = false;     // the system page is that of the water-source units
        bool hruLabels = false;    // a recording may hold heat-recovery units
        bool serviceReads = false; // operating times and serial numbers are read, and go into the report
    };
    // Null for the protocols that have a decoder of their own.
    static const Class* ClassOf(int modelType);

    PrtcEarlier(const Class& of, int modelType);

    void DecodeCommandPage(FrameBytes frame, int code, int index) override;
    void DecodeOduPage(FrameBytes frame, int page) override;
    void DecodePage(FrameBytes frame, int page) override;
    void SetParser(FrameBytes frame, int code, int index = 0) override;
    void SetIduAttributeData(const CVFrameParser& packet) override;
    const CRefrigTable& Refrigerant() const override { return m_cMatch; }

private:
    void DecodeServicePage(FrameBytes frame, int page);
    bool IsShowcasePage(int page) const;
    void PostAll();
    void PostVersions() const;
    void PostIndoorFan() const;

    const Class& m_class;
    CRefrigTable m_cMatch;
    std::optional<Page13Idus> m_idus13;
    std::optional<Page14Idus> m_idus14;
    std::optional<PrtcIdu5> m_idu5;
    std::array<Page14Version, kMostOdu> m_version;
    bool m_hasIndoorFan = false;
    std::optional<int> m_indoorFan;
};
