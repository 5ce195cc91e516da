#include "tests/peer/Peer.h"

#include "platform/core/Text.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace
{
constexpr int kBeforeAnswer = 20; // ms
constexpr int kBitsOfByte = 10;   // on the line
constexpr int kPollWait = 400;    // the outdoor unit waits so long for an answer on the indoor-unit line
constexpr std::size_t kPollLength = 20;

// From -1 to 1 and back, once a minute.
double Wave(std::int64_t time)
{
    constexpr int kPeriod = 60'000;
    return std::sin(2 * std::numbers::pi * double(time % kPeriod) / kPeriod);
}
} // namespace

bool PeerFault::Read(std::string_view text, PeerFault& fault)
{
    constexpr const char* kNames[] = {"lose", "spoil", "cut", "delay", "noise", "other", "silence", "rubbish"};
    const std::string_view name = text.substr(0, text.find(' '));
    const auto* kind = std::ranges::find(kNames, name, [](const char* n) { return std::string_view(n); });
    if (kind == std::end(kNames))
        return false;
    fault = {.kind = Kind(kind - kNames)};
    text.remove_prefix(name.size());
    const std::pair<std::string_view, int*> numbers[] = {
        {"good=", &fault.good}, {"times=", &fault.times}, {"ms=", &fault.ms}};
    for (bool found = true; found;) {
        found = false;
        text = Trim(text);
        for (const auto& [key, number] : numbers)
            if (text.starts_with(key)) {
                *number = ParseInt(text.substr(key.size()));
                text.remove_prefix(std::min(text.find(' '), text.size()));
                found = true;
            }
    }
    return ReadPeerBytes(text, fault.head);
}

Peer::Peer(PeerSystem system) : m_system(std::move(system)), m_framing(FindPeerFraming(m_system.framing)) {}

void Peer::Log(char side, std::int64_t now, Bytes bytes, const std::string& remark) const
{
    if (m_log)
        m_log(Format("%10.3f %c ", double(now) / 1000, side) + HexText(bytes) + " " + remark);
}

void Peer::Complain(const std::string& what, Bytes bytes, std::int64_t now)
{
    m_complaints.push_back(what + ": " + HexText(bytes));
    Log('<', now, bytes, "<- " + what);
}

// ---- What the program sends

void Peer::Take(Bytes bytes, std::int64_t now)
{
    constexpr int kTogether = 200; // ms
    if (!m_waiting.empty() && now - m_received > kTogether) {
        Complain("the rest never came", m_waiting, now);
        m_waiting.clear();
    }
    m_received = now;
    if (m_echoes)
        Echo(bytes, now);
    m_waiting.insert(m_waiting.end(), bytes.begin(), bytes.end());
    while (!m_waiting.empty()) {
        const int length = m_framing->length(m_waiting);
        if (length == 0 || length > int(m_waiting.size()))
            return;
        if (length < 0) {
            if (!OtherSpeed())
                Complain("no request", m_waiting, now);
            m_waiting.clear();
            return;
        }
        const std::vector<std::uint8_t> request(m_waiting.begin(), m_waiting.begin() + length);
        m_waiting.erase(m_waiting.begin(), m_waiting.begin() + length);
        if (request[0] == kAdapterCommand && length == kAdapterLength) {
            m_adapterCommands.push_back({now, request});
            if (CheckCrc16BE(request))
                Log('<', now, request, "(adapter)");
            else
                Complain("bad check", request, now);
        } else if (OtherSpeed()) {
            Log('<', now, request, "(at another speed)");
        } else {
            Answer(request, now);
        }
    }
}

// While the bytes pass on the line, amid whatever else is there.
void Peer::Echo(Bytes bytes, std::int64_t now)
{
    const int baud = m_baud ? m_baud : m_framing->baud;
    const auto add = [this](Bytes echo, std::int64_t time) {
        const auto place = std::ranges::upper_bound(m_pieces, time, {}, &Piece::time);
        m_pieces.insert(place, {time, {echo.begin(), echo.end()}, time, true});
    };
    const std::int64_t begin = std::max(now, m_echoEnd);
    for (std::size_t n = 1; n <= bytes.size(); ++n) {
        m_echoEnd = begin + std::int64_t(n) * kBitsOfByte * 1000 / baud;
        if (m_blockBytes > 0)
            add(bytes.subspan(n - 1, 1), m_echoEnd);
    }
    if (m_blockBytes == 0)
        add(bytes, m_echoEnd);
}

void Peer::Answer(Bytes request, std::int64_t now)
{
    m_requests.push_back({now, {request.begin(), request.end()}});
    if (const std::string fault = m_framing->fault(request); !fault.empty()) {
        Complain(fault, request, now);
        return;
    }
    // Two requests at once are both answered, and what has reached the adapter still comes.
    const auto goesOut = [now](const Piece& piece) { return !piece.echo && piece.begin <= now && piece.time > now; };
    if (m_deafInBursts && !m_framing->talks && std::ranges::any_of(m_pieces, goesOut)) {
        Log('<', now, request, "(not heard)");
        return;
    }
    Log('<', now, request);
    const bool command = m_framing->isCommand(request);
    if (command) {
        m_commands.push_back(m_requests.back());
        m_indoorUnits.Obey(request, now);
    }
    if (m_framing->talks) {
        if (request[0] == 'X' && now - m_polled > kPollWait)
            Complain("an answer without a poll", request, now);
        return;
    }
    if (!m_finishesBursts && std::erase_if(m_pieces, goesOut) > 0)
        MoveUp(now);
    if (now < m_silentUntil)
        return;
    std::vector<std::uint8_t> asked(request.begin(), request.end());
    if (m_framing->asks)
        asked = m_framing->asks(request);
    else if (command && m_answersCommands)
        asked = m_framing->dataRequest;
    if (m_framing->asks && asked.empty())
        return;
    PeerSystem::Answer* answer = FindAnswer(asked);
    if (!answer)
        answer = AnswerOfRegisters(request, now);
    const bool sends = std::ranges::any_of(m_pieces, [now](const Piece& p) { return !p.echo && p.time > now; });
    if (answer)
        Send(*answer, request, std::max(sends ? m_end : now, m_echoEnd) + kBeforeAnswer);
    else if (!command)
        Complain("no answer to this", request, now);
}

// One answer was broken off, and those that wait behind it begin at once.
void Peer::MoveUp(std::int64_t now)
{
    const auto waits = [now](const Piece& piece) { return !piece.echo && piece.begin > now; };
    const auto next = std::ranges::find_if(m_pieces, waits);
    if (next == m_pieces.end())
        return;
    const std::int64_t earlier = next->begin - std::max(now, m_echoEnd) - kBeforeAnswer;
    for (Piece& piece : m_pieces)
        if (waits(piece)) {
            piece.begin -= earlier;
            piece.time -= earlier;
        }
    m_end -= earlier;
}

// The longest head that fits.
PeerSystem::Answer* Peer::FindAnswer(Bytes request)
{
    PeerSystem::Answer* best = nullptr;
    for (PeerSystem::Answer& answer : m_system.answers)
        if (Begins(request, answer.head) && (!best || answer.head.size() > best->head.size()))
            best = &answer;
    return best;
}

PeerSystem::Answer* Peer::AnswerOfRegisters(Bytes request, std::int64_t now)
{
    if (Registers().values.empty())
        return nullptr;
    PeerBytes reply;
    for (const std::uint8_t byte : Registers().Reply(request, Wave(now)))
        reply.push_back({byte});
    m_ofRegisters.turns.assign(1, {reply});
    return &m_ofRegisters;
}

// ---- What the unit sends

std::vector<std::uint8_t> Peer::Build(const PeerBytes& bytes, Bytes request, std::int64_t time) const
{
    const double wave = Wave(time);
    std::vector<std::uint8_t> frame;
    for (const PeerByte& byte : bytes) {
        if (byte.repeats >= 0)
            frame.push_back(byte.repeats < int(request.size()) ? request[std::size_t(byte.repeats)] : 0);
        else
            frame.push_back(std::uint8_t(byte.value + int(std::lround(byte.swing * wave))));
    }
    return frame;
}

bool Peer::ApplyFaults(std::vector<std::uint8_t>& frame, std::int64_t& time)
{
    const std::vector<std::uint8_t> open = frame;
    m_framing->close(frame);
    bool sent = !m_loses || !m_loses(frame);
    for (PeerFault& fault : m_faults) {
        if (fault.times <= 0 || !Begins(frame, fault.head) || fault.good-- > 0)
            continue;
        --fault.times;
        switch (fault.kind) {
        case PeerFault::kLose:
            sent = false;
            break;
        case PeerFault::kSpoil:
            frame[frame.size() / 2] ^= 0x10;
            break;
        case PeerFault::kCut:
            frame.resize(frame.size() * 2 / 3);
            break;
        case PeerFault::kDelay:
            time += fault.ms;
            break;
        case PeerFault::kNoise: {
            std::vector<std::uint8_t> noise(1 + m_random() % 12);
            std::ranges::generate(noise, [&] { return std::uint8_t(m_random() | 0x80); });
            frame.insert(frame.begin(), noise.begin(), noise.end());
            break;
        }
        case PeerFault::kOtherPage:
            frame = open;
            frame.resize(std::max(frame.size(), m_framing->pagePlace + 1));
            ++frame[m_framing->pagePlace];
            m_framing->close(frame);
            break;
        case PeerFault::kRubbish:
            QueueRubbish(time, time + fault.ms);
            [[fallthrough]];
        case PeerFault::kSilence:
            m_silentUntil = time + fault.ms;
            return false;
        }
    }
    return sent;
}

void Peer::Queue(std::vector<std::uint8_t> frame, std::int64_t time)
{
    if (m_blockBytes == 0) {
        m_pieces.push_back({time, std::move(frame), m_begin});
        return;
    }
    for (std::size_t n = 0; n < frame.size(); ++n)
        m_pieces.push_back({time + std::int64_t(n + 1) * kBitsOfByte * 1000 / m_framing->baud, {frame[n]}, m_begin});
}

// It belongs to no answer, so no request ends it.
void Peer::QueueRubbish(std::int64_t from, std::int64_t until)
{
    constexpr int kTogether = 24; // bytes
    const int step = kTogether * kBitsOfByte * 1000 / m_framing->baud;
    const std::int64_t begin = std::exchange(m_begin, until);
    for (std::int64_t time = from; time + step <= until; time += step) {
        std::vector<std::uint8_t> bytes(kTogether);
        std::ranges::generate(bytes, [&] { return std::uint8_t(m_random()); });
        Queue(std::move(bytes), time);
    }
    m_begin = begin;
}

void Peer::Send(PeerSystem::Answer& answer, Bytes request, std::int64_t begin)
{
    std::size_t& turn = m_turn[&answer];
    const auto& frames = answer.turns[std::min(turn++, answer.turns.size() - 1)];
    std::int64_t time = m_begin = begin;
    for (const PeerBytes& bytes : frames) {
        std::vector<std::uint8_t> frame = Build(bytes, request, time);
        m_indoorUnits.Report(frame, time);
        const bool poll = m_framing->talks && frame[0] == 'X';
        const bool sent = ApplyFaults(frame, time) && (m_lostPercent == 0 || m_random() % 100 >= m_lostPercent);
        const std::int64_t length = std::int64_t(frame.size()) * kBitsOfByte * 1000 / m_framing->baud;
        if (sent) {
            if (m_blockBytes > 0)
                Log('>', time, frame);
            Queue(std::move(frame), time);
        } else if (time < m_silentUntil) {
            break;
        }
        m_end = m_pieces.empty() ? time : std::max(time, m_pieces.back().time);
        if (m_framing->talks)
            time = m_end + m_framing->pause + (poll ? kPollWait : 0) + length;
        else
            time = m_end + (m_blockBytes > 0 ? 0 : m_framing->pause);
    }
    m_end = std::max(m_end, time);
}

Peer::Block Peer::NextBlock() const
{
    const std::size_t full = std::size_t(std::max(m_blockBytes, 1));
    const std::int64_t latest = m_pieces.front().time + m_blockWait;
    std::size_t count = 1;
    while (count < full && count < m_pieces.size() && m_pieces[count].time <= latest)
        ++count;
    return {count, count == full ? m_pieces[count - 1].time : latest};
}

std::int64_t Peer::NextTime(std::int64_t now)
{
    if (m_pieces.empty() && m_framing->talks)
        if (PeerSystem::Answer* own = FindAnswer({}))
            Send(*own, {}, std::max({m_end, m_silentUntil, now}) + kBeforeAnswer);
    if (m_pieces.empty())
        return m_framing->talks ? m_silentUntil : -1;
    return NextBlock().time;
}

std::vector<std::uint8_t> Peer::Give(std::int64_t now)
{
    if (m_pieces.empty() || NextBlock().time > now)
        return {};
    std::vector<std::uint8_t> bytes;
    for (std::size_t left = NextBlock().pieces; left > 0; --left) {
        const Piece& piece = m_pieces.front();
        const std::size_t noise = piece.bytes.size() - std::min(piece.bytes.size(), kPollLength);
        if (m_framing->talks && piece.bytes[noise] == 'X' && !piece.echo)
            m_polled = now;
        for (const std::uint8_t byte : piece.bytes)
            bytes.push_back(OtherSpeed() && !piece.echo ? std::uint8_t(byte * 37 | 0x81) : byte);
        m_pieces.pop_front();
    }
    if (m_blockBytes == 0)
        Log('>', now, bytes);
    return bytes;
}
