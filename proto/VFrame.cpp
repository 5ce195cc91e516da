#include "proto/VFrame.h"

#include "proto/Checks.h"
#include "proto/State.h"

#include <algorithm>

namespace
{
const ResetWith kReset([] { g_VCounter1 = g_VCounter2 = 0; });

std::vector<std::uint8_t> BuildRequest(std::uint8_t kind)
{
    CVFrame frame;
    frame.address1 = {0x44, 0x55, 0x00, 0x00};
    frame.address2 = {0x44, 0x55, 0x80, 0xFF};
    frame.type = {0x02, kind};
    return frame.Build();
}
} // namespace

CVItem CVItem::Decode(FrameBytes b)
{
    CVItem item{b[0] << 2 | b[1] >> 6, b.bits(1, 4, 2), 0};
    if (item.nWidth == 0)
        item.nValue = b.bits(1, 0, 4);
    for (int n = 0; n < item.nWidth; ++n)
        item.nValue = item.nValue << 8 | b[2 + n];
    return item;
}

void CVItem::Encode(std::vector<std::uint8_t>& to) const
{
    if (nTag == 0 && nWidth == 0 && nValue == 0)
        return;
    to.push_back(std::uint8_t(nTag >> 2));
    to.push_back(std::uint8_t(nTag << 6 | nWidth << 4 | (nWidth == 0 ? nValue & 0x0F : 0)));
    for (int n = nWidth - 1; n >= 0; --n)
        to.push_back(std::uint8_t(nValue >> 8 * n));
}

std::vector<std::uint8_t> CVFrame::Build() const
{
    std::vector<std::uint8_t> frame = {0x56, 0};
    for (const auto& address : {address1, address2}) {
        frame.push_back(std::uint8_t(address.size()));
        frame.insert(frame.end(), address.begin(), address.end());
    }
    const std::size_t inner = frame.size();
    frame.insert(frame.end(), {type[0], type[1], g_VCounter1++, 0});
    for (const CVItem& item : items)
        item.Encode(frame);
    frame.insert(frame.end(), tail.begin(), tail.end());
    frame[inner + 3] = std::uint8_t(frame.size() - inner - 4 + 2);

    const int crc = Crc16Xmodem(Bytes(frame).subspan(inner));
    frame.insert(frame.end(), {std::uint8_t(crc >> 8), std::uint8_t(crc), g_VCounter2++});
    frame[1] = std::uint8_t(frame.size() + 2);
    AddCrc16BE(frame);
    return frame;
}

FrameBytes CVFrameParser::Part(int from, int count) const
{
    from = std::clamp(from, 0, m_frame.size());
    count = std::clamp(count, 0, m_frame.size() - from);
    return FrameBytes(m_frame.Bytes().subspan(std::size_t(from), std::size_t(count)));
}

void CVFrameParser::Parse(std::span<const std::uint8_t> bytes)
{
    m_items.clear();
    m_outerGood = m_innerGood = false;
    m_frame = {};
    m_type = m_end = 0;
    m_complete = bytes.size() >= 10 && bytes.size() >= bytes[1];
    if (!m_complete)
        return;

    m_copy.assign(bytes.begin(), bytes.begin() + bytes[1]);
    m_frame = FrameBytes(m_copy);
    m_type = 4 + m_frame[2] + m_frame[3 + m_frame[2]];
    m_end = m_type + 2 + m_frame[m_type + 3];
    m_outerGood = CheckCrc16BE(m_copy);
    m_innerGood =
        m_end > m_type && m_end + 2 <= m_frame.size() && CheckCrc16BE(Part(m_type, m_end + 2 - m_type).Bytes());
    if (!m_outerGood || !m_innerGood)
        return;
    for (int at = m_type + 4; at + 1 < m_end;) {
        m_items.push_back(CVItem::Decode(Part(at, m_end - at)));
        at += m_items.back().Length();
    }
}

std::vector<std::uint8_t> BuildVRequestA()
{
    return BuildRequest(0x13);
}

std::vector<std::uint8_t> BuildVRequestB()
{
    return BuildRequest(0x11);
}
