#include "proto/MachineWatch.h"

#include "proto/Checks.h"

#include <algorithm>
#include <utility>

namespace
{
// 0 is what a unit tells that does not know yet what it is.
bool IsName(int product)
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

MachineWatch::Word MachineWatch::Hear(std::span<const std::uint8_t> frame, const std::optional<UnitIdentity>& choice,
                                      const UnitCounts& reporting)
{
    if (frame.empty())
        return choice ? Word::Agrees : Word::LeavesOpen;
    m_product = ReadProduct(frame);
    const bool canBeChoice = choice && CanBeType(frame, choice->type);
    const auto identity = ReadIdentityFrame(frame, reporting);
    if (!identity)
        return choice && !canBeChoice && IsName(m_product) ? Word::Contradicts : Word::Unclear;
    m_model = *identity;
    return canBeChoice && identity->counts.Or(choice->counts) == choice->counts ? Word::Agrees : Word::LeavesOpen;
}

void MachineWatch::Confirm(const UnitIdentity& model)
{
    if (!IsNamed())
        m_product = -1;
    if (m_model.type < 0)
        m_model = model;
}

void MachineWatch::Doubt()
{
    m_doubts = DoubtsSinceGap{};
    m_other = -1;
    m_countsAnew = true;
    m_noted = false;
}

bool MachineWatch::IsNamed() const
{
    return IsName(m_product);
}

MachineWatch::Verdict MachineWatch::Judge(std::span<const std::uint8_t> frame, std::int64_t now, bool recording)
{
    const int product = ReadProduct(frame);
    const std::int64_t silence = m_doubts ? now - std::exchange(m_doubts->heard, now) : 0;
    if (m_doubts)
        m_doubts->sendsUntold = false;
    if (IsOther(frame)) {
        if (IsName(product))
            return std::exchange(m_other, product) == product ? Verdict::Another : Verdict::AskAgain;
        if (IsStarting(silence, now, recording))
            return Verdict::Starting;
        if (IsNamed())
            return Verdict::Another;
    }
    m_other = -1;
    if (!IsNamed()) { // when the model was confirmed it did not tell
        m_product = product;
        if (const auto identity = ReadIdentityFrame(frame))
            m_model.type = identity->type;
    }
    return Verdict::Same;
}

bool MachineWatch::IsOther(std::span<const std::uint8_t> frame) const
{
    const int product = ReadProduct(frame);
    if (product == m_product)
        return false;
    if (!IsName(product))
        return Doubts();
    if (!IsNamed())
        return !CanBeType(frame, m_model.type);
    if (const auto identity = ReadIdentityFrame(frame))
        return identity->type != m_model.type;
    return product / 256 == m_product / 256; // a unit of one link may tell on both pages
}

bool MachineWatch::IsStarting(std::int64_t silence, std::int64_t now, bool recording)
{
    constexpr int kLongest = 15'000, kPowerCut = 5000; // ms
    const bool anew = std::exchange(m_other, 0) != 0 || silence > kPowerCut || (recording && IsNamed());
    if (anew)
        m_doubts->nameless = now;
    return now - m_doubts->nameless <= kLongest;
}

bool MachineWatch::HearData(std::int64_t now)
{
    m_doubts->heard = now;
    return !std::exchange(m_doubts->sendsUntold, true);
}

bool MachineWatch::AsksForData()
{
    return ++m_doubts->questions % 4 == 0;
}

bool MachineWatch::AreNews(const UnitCounts& told, const UnitCounts& shown, std::int64_t now)
{
    constexpr int kWhile = 40'000; // ms
    if (std::exchange(m_counts, told) != told)
        m_countedSince = now;
    if (now - m_countedSince < kWhile)
        return false;
    UnitCounts& known = m_model.counts;
    const bool first = std::exchange(m_countsAnew, false);
    const bool more = told.Exceeds(known) && told.Exceeds(shown);
    const bool fewer = known.Exceeds(told.Or(known)) && told.Or(shown) != shown;
    if (m_noted || !(more || (first && fewer)))
        return false;
    known = told.Or(known);
    m_noted = told.Exceeds(shown); // who was only told of fewer does not know of those that come later
    return true;
}
