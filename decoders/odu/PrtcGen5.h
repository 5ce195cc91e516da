#pragma once

#include "decoders/idu/PrtcIdu5.h"
#include "decoders/odu/Gen5Odu.h"
#include "decoders/odu/HeatRecovery.h"
#include "proto/Decoder.h"

#include <optional>

// The outdoor units of generation 5: four classes that show the same records in tables a little different. The layouts
// of the outdoor unit's own pages stand in Gen5Odu.cpp, those of the other pages with their parts.
class PrtcGen5 : public Decoder
{
public:
    // What sets the classes apart.
    struct Class {
        const char* name;
        int type;              // 0: the unit tells its model, 53, 54, 56 or 71
        bool heatRecovery;     // has heat-recovery units
        bool initialMass;      // reports the mass of refrigerant that was there at first
        int testRunCode = 101; // where the automatic test run shows the mass
    };

    void DecodeCommandPage(FrameBytes frame, int code, int index) override;
    void DecodePage(FrameBytes frame, int page) override; // indoor-unit line
    void SetParser(FrameBytes frame, int code, int index = 0) override;
    void SetIduAttributeData(const CVFrameParser& packet) override;
    const CRefrigTable& Refrigerant() const override { return m_cMatch; }

protected:
    explicit PrtcGen5(const Class& model);

private:
    int Type() const { return m_class.type ? m_class.type : g_Proto.nModelType; }
    void DecodeModelPage(FrameBytes frame);
    void DecodeMainDataPage(FrameBytes frame, int unit);
    void SetMultiLang() const;
    void SetModelSection(int unit);
    void SetFddSections() const;
    void SetUnitSections(int unit);
    void PostLinePage(int page);
    void PostCommandPage(FrameBytes frame, int code, int index);

    const Class& m_class;
    PrtcIdu5 m_idu;
    CRefrigTable m_cMatch;
    Gen5Odu m_odu;
    NoiseBands m_noise;
    FaultDetection m_fdd;
    std::optional<HeatRecovery> m_hru;
};

class PrtcVanta5 final : public PrtcGen5 // types 53, 54, 56, 71
{
public:
    PrtcVanta5();
};

class PrtcVanta5AR final : public PrtcGen5 // 57
{
public:
    PrtcVanta5AR();
};

class PrtcKadri5 final : public PrtcGen5 // 52
{
public:
    PrtcKadri5();
};

class PrtcKadri5AR final : public PrtcGen5 // 58
{
public:
    PrtcKadri5AR();
};
