#include "decoders/idu/Page14Idus.h"

#include "proto/FrameCodes.h"
#include "proto/VFrame.h"

using namespace page14;

namespace
{
constexpr int kLinePage = 120, kLastLinePage = 200;
}

Page14Idus::Page14Idus(bool newer)
{
    if (newer)
        m_idu5.emplace();
    else
        m_idu4.emplace();
}

IduDecoder& Page14Idus::Units()
{
    return m_idu5 ? static_cast<IduDecoder&>(*m_idu5) : *m_idu4;
}

void Page14Idus::Decode(FrameBytes frame)
{
    if (m_idu5) {
        m_idu5->DecodeIduRow(frame);
        m_idu5->DecodeIduDetail(frame);
    } else {
        m_idu4->DecodeIduRow(frame);
        m_idu4->DecodeIduDetail(frame);
    }
}

void Page14Idus::DecodeOduPage(FrameBytes frame, int page)
{
    if (page == DecoderPage(kIdu))
        Decode(frame);
    else if (page == DecoderPage(kIduCounts) && m_idu4)
        m_idu4->DecodeIduCommList(frame);
}

void Page14Idus::PostOduPage(FrameBytes frame, int page)
{
    if (page == DecoderPage(kIdu))
        Units().SetIduSection(frame[m_idu5 ? 4 : 3]);
}

void Page14Idus::DecodeLinePage(FrameBytes frame, int page)
{
    if (page > kLinePage && page <= kLastLinePage)
        Decode(frame);
}

void Page14Idus::PostLinePage(int page)
{
    Units().SetIduSection(page - kLinePage);
}

void Page14Idus::TakeAttributes(const CVFrameParser& packet)
{
    constexpr int kIduAddress = 100;
    const FrameBytes address = packet.Address2();
    const int n = address[address.size() - 1] - kIduAddress;
    if (!m_idu4 || n < 1)
        return;
    m_idu4->SetIduAttributeData(packet);
    m_idu4->SetIduSection(n);
}
