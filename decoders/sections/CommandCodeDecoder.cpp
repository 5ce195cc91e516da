#include "decoders/sections/CommandCodeDecoder.h"

#include "decoders/sections/OduCommon.h"

void CommandCodeDecoder::DecodeCommandPage(FrameBytes frame, int code, int)
{
    switch (code) {
    case kNoise:
        if (m_noise)
            m_noise->Decode(frame);
        break;
    case kIdu:
        m_idu.DecodeIduRow(frame);
        m_idu.DecodeIduDetail(frame);
        break;
    case kIduCounts:
        m_idu.DecodeIduCommList(frame);
        break;
    default:
        break;
    }
}

void CommandCodeDecoder::DecodePage(FrameBytes frame, int page)
{
    if (page < kOduPageEnd || page >= kPageEnd)
        return;
    m_idu.DecodeIduRow(frame);
    m_idu.DecodeIduDetail(frame);
}

void CommandCodeDecoder::SetParser(FrameBytes frame, int code, int index)
{
    if (g_Setup.bIduLink)
        PostLinePage(code);
    else
        PostCommandPage(frame, code, index);
}

void CommandCodeDecoder::PostCommandPage(FrameBytes frame, int code, int index)
{
    if (m_noise && ((code == kNoise && HasOdu(index)) || (code == kAll && HasOdu(0))))
        m_noise->Post();
    if (code == kIdu)
        m_idu.SetIduSection(frame[4]);
    else if (code == kAll)
        m_idu.SetIduSections();
}

void CommandCodeDecoder::PostLinePage(int page)
{
    if (page == kAll)
        m_idu.SetIduSections();
    else
        m_idu.SetIduSection(page - kIduPage);
}
