#include "proto/MachineWatch.h"

#include "proto/Checks.h"

#include <algorithm>
#include <utility>

namespace
{
// 0 is what a unit tells that does not know yet what it is.
bool IsNamed(int product)
{
    return product > 0 && product % 256 != 0;
}
} // namespace

IdentitySearch FindIdentity(std::span<const std::uint8_t> bytes)
{
    constexpr int kShortest = 8, kLongest = 255;
    const int count = int(bytes.size());
    int behind = 0; // the last good frame
    for (int at = 0; at + kShortest <= count; ++at) {
        const int length = bytes[at + 1];
        if (bytes[at] != 2 || length < kShortest || at + length > count)
            continue;
        // A spoilt frame could name another model, and then every value would be wrong. Some units of the CRC-16 link
        // answer with page 100 too.
        const std::span frame = bytes.subspan(std::size_t(at), std::size_t(length));
        constexpr int kFirstPage14 = 100;
        if (!CheckCrc16BE(frame) && (frame[2] < kFirstPage14 || !CheckCrc8(frame)))
            continue;
        if (ReadProduct(frame) >= 0)
            return {{frame.begin(), frame.end()}, at};
        behind = at + length;
        at = behind - 1;
    }
    return {{}, std::max(behind, count - kLongest), behind > 0};
}

MachineWatch::Word MachineWatch::Hear(std::span<const std::uint8_t> frame, const std::optional<UnitIdentity>& choice)
{
    if (frame.empty())
        return choice ? Word::Agrees : Word::LeavesOpen;
    m_product = ReadProduct(frame);
    const bool canBeChoice = choice && CanBeType(frame, choice->type);
    const auto identity = ReadIdentityFrame(frame);
    if (!identity)
        return choice && !canBeChoice && IsNamed(m_product) ? Word::Unknown : Word::Unclear;
    m_model = *identity;
    return canBeChoice && identity->counts == choice->counts ? Word::Agrees : Word::LeavesOpen;
}

void MachineWatch::Confirm(const UnitIdentity& model)
{
    if (m_model.type < 0)
        m_model = model;
}

void MachineWatch::Doubt()
{
    m_doubts = DoubtsSinceGap{};
}

MachineWatch::Verdict MachineWatch::Judge(std::span<const std::uint8_t> frame, std::int64_t now, bool recording)
{
    constexpr int kStartUp = 15'000; // ms
    const int product = ReadProduct(frame);
    m_doubts->sendsUntold = false;
    if (!IsOther(frame)) {
        if (!IsNamed(m_product)) { // when the model was confirmed it did not tell
            m_product = product;
            if (const auto identity = ReadIdentityFrame(frame))
                m_model.type = identity->type;
        }
        return Verdict::Same;
    }
    const bool named = IsNamed(product);
    if (!named && recording)
        return Verdict::Starting;
    if (std::exchange(m_doubts->other, product) != product) {
        m_doubts->since = now;
        return named ? Verdict::AskAgain : Verdict::Starting;
    }
    return named || now - m_doubts->since > kStartUp ? Verdict::Another : Verdict::Starting;
}

bool MachineWatch::IsOther(std::span<const std::uint8_t> frame) const
{
    const int product = ReadProduct(frame);
    if (product == m_product)
        return false;
    if (!IsNamed(m_product))
        return !CanBeType(frame, m_model.type);
    if (const auto identity = ReadIdentityFrame(frame))
        return identity->type != m_model.type;
    return product / 256 == m_product / 256; // a unit of one link may tell on both pages
}

bool MachineWatch::HearData()
{
    return !std::exchange(m_doubts->sendsUntold, true);
}

bool MachineWatch::AsksForData()
{
    return ++m_doubts->questions % 4 == 0;
}

bool MachineWatch::AreNews(const UnitCounts& told, const UnitCounts& entered)
{
    return m_model.type >= 0 && told != m_model.counts && told != entered && std::exchange(m_noted, told) != told;
}
