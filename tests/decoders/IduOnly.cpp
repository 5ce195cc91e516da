#include "tests/decoders/IduOnly.h"

#include "decoders/idu/PrtcIdu2.h"
#include "decoders/idu/PrtcIdu3.h"
#include "decoders/idu/PrtcIdu4.h"
#include "decoders/idu/PrtcIdu5.h"
#include "decoders/sections/HeatRecovery.h"
#include "proto/LinkState.h"
#include "proto/ModelTable.h"
#include "proto/VFrame.h"

namespace
{
// Idu4 and Idu5, which differ in their page numbers and in the place of the address.
template <class Idu, int kUnitPage, int kCountPage, int kAddress>
class ByAddress : public Decoder
{
public:
    void DecodeCommandPage(FrameBytes b, int code, int) override { Decode(b, code == kUnitPage, code == kCountPage); }
    void DecodeOduPage(FrameBytes b, int page) override { Decode(b, page == kUnitPage, page == kCountPage); }
    void DecodePage(FrameBytes b, int page) override { Decode(b, page > 15, false); }
    void SetIduAttributeData(const CVFrameParser& packet) override
    {
        const FrameBytes address = packet.Address2();
        m_idu.SetIduAttributeData(packet);
        if (const int last = address[address.size() - 1]; last > 100)
            m_idu.SetIduSection(last - 100);
    }
    void SetParser(FrameBytes b, int code, int) override
    {
        if (code == kAll)
            m_idu.SetIduSections();
        else if (g_Setup.bIduLink)
            m_idu.SetIduSection(code - 120);
        else if (code == kUnitPage)
            m_idu.SetIduSection(b[kAddress]);
    }
    const CRefrigTable& Refrigerant() const override { return m_none; }

private:
    void Decode(FrameBytes b, bool unit, bool counts)
    {
        if (unit) {
            m_idu.DecodeIduRow(b);
            m_idu.DecodeIduDetail(b);
        } else if (counts) {
            m_idu.DecodeIduCommList(b);
        }
    }

    Idu m_idu;
    CRefrigTable m_none;
};

// Some of the 14-byte families have heat-recovery units, on two pages of their own.
class Page14Units final : public ByAddress<PrtcIdu4, 106, 105, 3>
{
public:
    Page14Units() { m_hru.SetHRUMultiLang(); }
    void DecodeOduPage(FrameBytes b, int page) override
    {
        if (page == 110)
            m_hru.DecodePage110(b);
        else if (page == 111)
            m_hru.DecodePage111(b);
        else
            ByAddress::DecodeOduPage(b, page);
    }
    void SetParser(FrameBytes b, int code, int index) override
    {
        ByAddress::SetParser(b, code, index);
        if (code == kAll)
            m_hru.SetHruSections();
        else if (code == 110 || code == 111)
            m_hru.SetHruSection(b[3] - 64);
    }

private:
    HeatRecovery m_hru{4};
};

class ByPage : public Decoder
{
public:
    explicit ByPage(int modelType) : m_firstPage(modelType == 16 || modelType == 17 ? 120 : 115) {}
    void DecodePage(FrameBytes b, int page) override
    {
        const int n = page - m_firstPage, counts = m_firstPage == 120 ? 16 : 12;
        if (page >= counts && page < counts + 4 && !g_Setup.bIduLink) {
            m_idu2.DecodeIduCommPage(b, 15 * (page - counts) + 1);
            m_idu3.DecodeIduCommPage(b, 15 * (page - counts) + 1);
        } else if (g_bOneIduPerPage) {
            m_idu3.DecodeIduRow(b, n);
            m_idu3.DecodeIduDetail(b, n);
        } else {
            m_idu2.DecodeIduRow(b, n);
            m_idu2.DecodeIduDetail(b, n);
        }
    }
    void SetParser(FrameBytes, int page, int) override
    {
        const int n = page - m_firstPage;
        if (page == kAll && g_bOneIduPerPage)
            m_idu3.SetIduSections();
        else if (page == kAll)
            m_idu2.SetIduSections();
        else if (g_bOneIduPerPage)
            m_idu3.SetIduSection(n);
        else
            for (int unit = n; unit <= 2 * n; ++unit)
                m_idu2.SetIduSection(unit);
    }
    const CRefrigTable& Refrigerant() const override { return m_none; }

private:
    int m_firstPage;
    PrtcIdu2 m_idu2;
    PrtcIdu3 m_idu3;
    CRefrigTable m_none;
};
} // namespace

std::unique_ptr<Decoder> MakeIduOnlyDecoder(int modelType)
{
    switch (GetModelType(modelType).protocol.framing) {
    case Framing::Crc16:
    case Framing::Crc16Low:
        return std::make_unique<ByAddress<PrtcIdu5, 41, 43, 4>>();
    case Framing::Page14:
        return std::make_unique<Page14Units>();
    case Framing::Page13:
        return std::make_unique<ByPage>(modelType);
    default:
        return nullptr;
    }
}
