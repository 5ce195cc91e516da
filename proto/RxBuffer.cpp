#include "proto/RxBuffer.h"

#include "proto/Checks.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

#include <algorithm>
#include <utility>

bool CRxBuffer::Append(std::span<const std::uint8_t> batch)
{
    std::lock_guard lock(m_lock);
    if (batch.size() >= std::size_t(kSize - Stored())) {
        m_write = m_read = m_held = 0;
        for (Written& written : m_written)
            written.come = 0;
        return false;
    }
    for (const std::uint8_t byte : batch) {
        m_data[m_write] = byte;
        m_write = (m_write + 1) % kSize;
        TakeOutEcho();
    }
    m_held = std::min(BeginningOfEcho(), Stored());
    return true;
}

// ---- Echoes

void CRxBuffer::ExpectEcho(std::span<const std::uint8_t> frame, bool answeredAlike)
{
    constexpr std::size_t kMost = 3; // written one right after the other
    std::lock_guard lock(m_lock);
    m_holds = true;
    if (answeredAlike && m_echoes == 0)
        return;
    if (m_written.size() == kMost) {
        const Written& oldest = m_written.front();
        if (m_echoes > 0 && !oldest.answeredAlike && oldest.come >= int(oldest.bytes.size()))
            --m_echoes; // something else has come
        m_written.erase(m_written.begin());
    }
    m_written.push_back({{frame.begin(), frame.end()}, answeredAlike});
}

bool CRxBuffer::ShowHeld()
{
    std::lock_guard lock(m_lock);
    m_holds = false;
    return std::exchange(m_held, 0) > 0;
}

void CRxBuffer::ForgetEchoes()
{
    std::lock_guard lock(m_lock);
    m_written.clear();
    m_held = m_echoes = 0;
}

// Also where the reader has already taken the first of these bytes.
bool CRxBuffer::EndsWith(std::span<const std::uint8_t> bytes) const
{
    for (int n = int(bytes.size()); n > 0; --n)
        if (m_data[(m_write - n + kSize) % kSize] != bytes[bytes.size() - std::size_t(n)])
            return false;
    return true;
}

// After every byte.
void CRxBuffer::TakeOutEcho()
{
    constexpr int kTrust = 3; // frames without an echo, which noise may have spoilt
    for (Written& written : m_written)
        written.come = std::min(written.come + 1, kSize); // on a line that is only listened to they never end
    const auto echoed = std::ranges::find_if(m_written, [this](const Written& written) {
        const int length = int(written.bytes.size());
        // The echo comes before the answer, even if noise has spoilt it.
        const bool answer = written.answeredAlike && written.come >= 2 * length;
        return written.come >= length && !answer && EndsWith(written.bytes);
    });
    if (echoed == m_written.end())
        return;
    m_write = (m_write - std::min(int(echoed->bytes.size()), Stored()) + kSize) % kSize;
    if (!echoed->answeredAlike)
        m_echoes = kTrust;
    m_written.erase(m_written.begin(), echoed + 1);
    for (Written& written : m_written)
        written.come = 0;
}

// Its length so far. Of an adapter that has not echoed yet, only the very first bytes are held: a reply soon differs.
int CRxBuffer::BeginningOfEcho() const
{
    int longest = 0;
    for (const Written& written : m_written)
        for (int n = std::min(written.come, int(written.bytes.size()) - 1); m_holds && n > longest; --n)
            if ((m_echoes > 0 || n == written.come) && EndsWith(std::span(written.bytes).first(std::size_t(n))))
                longest = n;
    return longest;
}

// ---- Reading

void CRxBuffer::Skip(int count)
{
    std::lock_guard lock(m_lock);
    SkipLocked(count);
}

void CRxBuffer::SkipLocked(int count)
{
    count = std::clamp(count, 0, Count());
    for (int n = 0; n < count && int(m_skipped.size()) < kSize; ++n)
        m_skipped.push_back(std::uint8_t(At(n)));
    m_read = (m_read + count) % kSize;
}

std::vector<std::uint8_t> CRxBuffer::TakeSkipped()
{
    std::lock_guard lock(m_lock);
    return std::exchange(m_skipped, {});
}

int CRxBuffer::GetCount() const
{
    std::lock_guard lock(m_lock);
    return Count();
}

int CRxBuffer::Take(std::uint8_t* into, int count)
{
    std::lock_guard lock(m_lock);
    count = std::clamp(count, 0, Count());
    for (int n = 0; n < count; ++n)
        into[n] = std::uint8_t(At(n));
    m_read = (m_read + count) % kSize;
    return count;
}

int CRxBuffer::Copy(std::uint8_t* into, int count) const
{
    std::lock_guard lock(m_lock);
    count = std::clamp(count, 0, Count());
    for (int n = 0; n < count; ++n)
        into[n] = std::uint8_t(At(n));
    return count;
}

void CRxBuffer::Drop(int count)
{
    std::lock_guard lock(m_lock);
    m_read = (m_read + std::clamp(count, 0, Count())) % kSize;
}

int CRxBuffer::Peek(int offset) const
{
    std::lock_guard lock(m_lock);
    return offset < 0 ? 0 : At(offset);
}

bool CRxBuffer::IsSum17Valid() const
{
    std::lock_guard lock(m_lock);
    if (Count() < 17)
        return false;
    std::array<std::uint8_t, 17> page;
    for (int n = 0; n < 17; ++n)
        page[n] = std::uint8_t(At(n));
    return CheckSumXor55(page);
}

bool CRxBuffer::IsPageFrameHead() const
{
    const int page = Peek(2);
    return Peek(0) == 0x02 &&
           ((page >= 100 && page <= 107) || page == 110 || page == 111 || page == 123 || page == 130 || page == 131 ||
            page == 140 || page == 141 || (page == 41 && g_Proto.nModelType == Type::VantaCDU));
}

bool CRxBuffer::IsCmdFrameHead() const
{
    const int code = Peek(2);
    auto in = [code](int low, int high) { return code >= low && code <= high; };
    return Peek(0) == 0x02 && (in(10, 17) || in(31, 34) || in(36, 38) || in(41, 43) || in(61, 70) || in(80, 87));
}

bool CRxBuffer::IsHead2C6C() const
{
    return Peek(0) == 0x02 && Peek(1) == 0x2C && Peek(2) == 0x6C;
}

bool CRxBuffer::IsPage61Head() const
{
    if (Peek(0) != 0x02 || Peek(2) != 0x3D)
        return false;
    const int length = Peek(1);
    switch (CurrentModel().protocol.kind) {
    case ProtocolKind::VIZ2:
        return length == 0x40;
    case ProtocolKind::QTCShell2:
    case ProtocolKind::QTCPixo:
        return length == 0x3F;
    case ProtocolKind::GHP3:
        return length == 0x48 || length == 0x18;
    default:
        return length == 0xBB;
    }
}

bool CRxBuffer::IsHead1F() const
{
    return Peek(0) == 0x02 && Peek(1) == 0x1F && Peek(3) != 0;
}

bool CRxBuffer::IsHead203F() const
{
    return Peek(0) == 0x02 && Peek(1) == 0x20 && Peek(2) == 0x3F;
}

int CRxBuffer::FindVFrame()
{
    constexpr int kShortest = 20, kLongest = 2048;
    std::lock_guard lock(m_lock);
    const int count = Count();
    if (count < kShortest)
        return 0;
    std::vector<std::uint8_t> waiting(static_cast<std::size_t>(count));
    for (int n = 0; n < count; ++n)
        waiting[n] = std::uint8_t(At(n));

    for (int at = 0; at < count; ++at) {
        if (waiting[at] != 0x56)
            continue;
        m_parser.Parse(std::span(waiting).subspan(std::size_t(at), std::size_t(std::min(count - at, kLongest))));
        if (!m_parser.Complete())
            return 0;
        if (m_parser.OuterGood()) {
            SkipLocked(at);
            return m_parser.Length();
        }
    }
    SkipLocked(count);
    return -1;
}
