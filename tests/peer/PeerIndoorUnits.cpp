#include "tests/peer/PeerIndoorUnits.h"

#include "proto/FrameBytes.h"
#include "proto/VFrame.h"

#include <algorithm>

namespace
{
using Frame = std::vector<std::uint8_t>;
using Unit = PeerIndoorUnits::Unit;
using Units = PeerIndoorUnits::Units;

constexpr int kFanMode = 3, kUsualValve = 160;

bool IsUnit(int n)
{
    return n >= 1 && n <= 64;
}

void Command(Units& units, int n, int mode, int fan)
{
    if (IsUnit(n))
        units[n] = {true, mode, fan, units[n].forcedValve};
}

// The indoor-unit line and the gas heat pumps count 0 cooling, 2 fan, 4 heating.
int ModeOfLine(int code)
{
    return code == 0 ? 1 : code == 4 ? 2 : kFanMode;
}

bool Conditions(const Unit& unit)
{
    return unit.mode != 0 && unit.mode != kFanMode;
}

// Bits 0-1 mode, 2 conditions now, 3 runs, 4-5 fan. A fan speed of 0 leaves the one before.
int StateByte(const Unit& unit, int before)
{
    if (!unit.commanded)
        return before;
    const int fan = unit.fan ? unit.fan << 4 : before & 0x30;
    return (before & 0xC0) | (unit.mode ? unit.mode | Conditions(unit) << 2 | 0x08 | fan : 0);
}

int Valve(const Unit& unit, int before)
{
    return unit.forcedValve.value_or(!unit.commanded ? before : !Conditions(unit) ? 0 : before ? before : kUsualValve);
}

// ---- 13-byte link: ten units a command, all of them addressed; eight valves; one or two units a page

void ObeyPage13(Units& units, FrameBytes b)
{
    constexpr int kMarks[] = {0xBB, 0xCC, 0xDD, 0xEE, 0xFF, 0x99, 0x88}, kValveInTens = 0xF0;
    constexpr int kModes[] = {0, kFanMode, 1, 2};
    if (b.bit(0, 7)) {
        const int group = int(std::ranges::find(kMarks, b[1]) - kMarks);
        for (int k = 0; k < 10; ++k)
            Command(units, 10 * group + k, kModes[b.bits(2 + k, 6, 2)], b.bits(2 + k, 4, 2));
    } else if ((b[1] & 0xF8) == kValveInTens) {
        for (int k = 0; k < 8; ++k)
            units[8 * (b[1] & 7) + k + 1].forcedValve = b.bit(3, k) ? std::optional(b[4 + k] * 10) : std::nullopt;
    }
}

// Two units are told by the next address in byte 8, where a single one has its address of the central control.
void ReportPage13(const Units& units, Frame& page)
{
    if (page[0] >= 64)
        return;
    page.resize(16);
    const int first = page[0] ? page[0] : 64, count = first % 2 && page[8] == first + 1 ? 2 : 1;
    for (int k = 0; k < count; ++k) {
        std::uint8_t* const half = &page[8 * k];
        const int valve = Valve(units[first + k], half[3] | (half[4] & 0x0F) << 8);
        half[1] = std::uint8_t(StateByte(units[first + k], half[1]));
        half[3] = std::uint8_t(valve);
        half[4] = std::uint8_t((half[4] & 0xF0) | valve >> 8);
    }
}

// ---- CRC-16 link: eight units a command, one a page

void ObeyCrc16(Units& units, FrameBytes b, bool gas)
{
    constexpr int kRun = 100, kValveInTens = 110, kValveInPulses = 140; // + group
    if (b[2] != 0x8D)
        return;
    const int kind = b[3] / 10 * 10, first = b[3] % 10 * 8 + 1;
    for (int k = 0; k < 8 && IsUnit(first + k); ++k) {
        if (const int at = 4 + 2 * k; kind == kRun && b.bit(at, 7)) {
            const int mode = gas ? ModeOfLine(b.bits(at, 3, 3)) : b.bits(at, 3, 2);
            Command(units, first + k, b.bit(at, gas ? 6 : 5) ? mode : 0, b.bits(at, 0, 2));
        } else if (kind == kValveInTens || kind == kValveInPulses) {
            const int pulses = gas ? b.u16(6 + 2 * k) : b.u16be(6 + 2 * k) * (kind == kValveInTens ? 10 : 1);
            units[first + k].forcedValve = b.bit(5, k) ? std::optional(pulses) : std::nullopt;
        }
    }
}

void ReportCrc16(const Units& units, Frame& page)
{
    if (page.size() < 12 || page[2] != 0x29 || !IsUnit(page[4]))
        return;
    const int valve = Valve(units[page[4]], page[10] | page[11] << 8);
    page[7] = std::uint8_t(StateByte(units[page[4]], page[7]));
    page[10] = std::uint8_t(valve);
    page[11] = std::uint8_t(valve >> 8);
}

// ---- 14-byte link: ten units a command, all of them addressed; eight valves

void ObeyPage14(Units& units, FrameBytes b)
{
    constexpr int kRun = 0xB0, kValveInTens = 0xF0, kValveInPulses = 0xF8; // + group
    constexpr int kModes[] = {0, kFanMode, 1, 2};
    const int kind = b[2] & 0xF8, group = b[2] & 7;
    if (kind == kRun)
        for (int k = 0; k < 10; ++k)
            Command(units, 10 * group + k, kModes[b.bits(3 + k, 6, 2)], b.bits(3 + k, 4, 2));
    if (kind == kValveInTens || kind == kValveInPulses)
        for (int k = 0; k < 8; ++k) {
            const int pulses = kind == kValveInTens ? b[5 + k] * 10 : b.u16be(5 + 2 * k);
            units[8 * group + k + 1].forcedValve = b.bit(4, k) ? std::optional(pulses) : std::nullopt;
        }
}

void ReportPage14(const Units& units, Frame& page)
{
    ReportCrc16(units, page); // showcases come in its frames
    if (page.size() < 9 || page[2] != 0x6A || !IsUnit(page[3]))
        return;
    const int valve = Valve(units[page[3]], page[7] | page[8] << 8);
    page[5] = std::uint8_t(StateByte(units[page[3]], page[5]));
    page[7] = std::uint8_t(valve);
    page[8] = std::uint8_t(valve >> 8);
}

// ---- Indoor-unit line: three bytes a unit, in both of its forms

void ObeyEntry(Units& units, int n, int first, int second)
{
    constexpr int kOrdinary = 0x2A, kWaterHeats = 0x80;
    if ((first & 0xFE) == kOrdinary)
        Command(units, n, first & 1 ? ModeOfLine(second & 7) : 0, second >> 4 & 3);
    else
        Command(units, n, !(first & 1) ? 0 : first & kWaterHeats ? 2 : 1, 0);
}

void ObeyLine(Units& units, FrameBytes answer)
{
    for (int at = 2; at < 18; at += 4)
        ObeyEntry(units, answer[at], answer[at + 1], answer[at + 2]);
}

void ReportLine(const Units& units, Frame& frame)
{
    if (frame.empty() || !IsUnit(frame[0]))
        return;
    frame.resize(18); // page files may leave out the zeros at the end
    const Unit& unit = units[frame[0]];
    frame[1] = std::uint8_t(StateByte(unit, frame[1]));
    if (frame[8] & 0x30) // further frames of a water unit have no valve
        return;
    const int valve = Valve(unit, frame[7] | (frame[8] & 0x0F) << 8);
    frame[7] = std::uint8_t(valve);
    frame[8] = std::uint8_t((frame[8] & 0xF0) | valve >> 8);
}

void ObeyPacket(Units& units, FrameBytes bytes)
{
    CVFrameParser packet;
    packet.Parse(bytes.Bytes());
    if (packet.Items().size() != 5)
        return;
    const bool ownFirst = packet.Address1()[2] == 0x80;
    const int target = (ownFirst ? packet.Address2() : packet.Address1())[3];
    for (int n = 1; IsUnit(n); ++n)
        if (target == 0xFF || target == 100 + n) // the packet has only the low half of the first byte
            ObeyEntry(units, n, 0x20 | packet.Items()[2].nValue, packet.Items()[3].nValue);
}

void ReportPacket(const Units& units, Frame& frame)
{
    enum Tag { kFan = 386, kRuns = 387, kConditions = 393, kMode = 394, kValve = 395 };
    constexpr std::size_t kAddress = 11, kType = 13, kItems = 16;
    if (frame.size() < kItems || frame[kType] != 0x04 || !IsUnit(frame[kAddress] - 100))
        return;
    const Unit& unit = units[frame[kAddress] - 100];
    if (!unit.commanded)
        return;
    Frame changed(frame.begin(), frame.begin() + kItems);
    while (changed.size() < frame.size()) {
        CVItem item = CVItem::Decode(FrameBytes(Bytes(frame).subspan(changed.size())));
        if (item.nTag == 0)
            return;
        int& value = item.nValue;
        value = item.nTag == kFan          ? StateByte(unit, value << 4) >> 4
                : item.nTag == kRuns       ? unit.mode != 0
                : item.nTag == kConditions ? Conditions(unit)
                : item.nTag == kMode       ? unit.mode
                : item.nTag == kValve      ? Valve(unit, value)
                                           : value;
        item.Encode(changed);
    }
    frame = changed;
}
} // namespace

struct PeerIndoorUnits::Dialect {
    std::string_view framing;
    void (*obey)(Units& units, FrameBytes command);
    void (*report)(const Units& units, Frame& frame);
};

PeerIndoorUnits::PeerIndoorUnits(std::string_view framing)
{
    static constexpr Dialect kDialects[] = {
        {"page13", ObeyPage13, ReportPage13},
        {"crc16", [](Units& units, FrameBytes b) { ObeyCrc16(units, b, false); }, ReportCrc16},
        {"crc16-low", [](Units& units, FrameBytes b) { ObeyCrc16(units, b, true); }, ReportCrc16},
        {"page14", ObeyPage14, ReportPage14},
        {"line", ObeyLine, ReportLine},
        {"packets", ObeyPacket, ReportPacket},
    };
    for (const Dialect& dialect : kDialects)
        if (dialect.framing == framing)
            m_dialect = &dialect;
}

void PeerIndoorUnits::Set(int n, int mode, int fan)
{
    for (State& state : m_states)
        Command(state.units, n, mode, fan);
}

void PeerIndoorUnits::Obey(Bytes command, std::int64_t now)
{
    if (!m_dialect)
        return;
    m_states.push_back({now, Now()});
    m_dialect->obey(m_states.back().units, FrameBytes(command));
    while (m_states.size() > 1 && m_states[1].since <= now - m_late)
        m_states.pop_front();
    if (m_onObeyed)
        m_onObeyed();
}

void PeerIndoorUnits::Report(Frame& frame, std::int64_t now) const
{
    std::size_t told = m_states.size() - 1;
    while (told > 0 && m_states[told].since > now - m_late)
        --told;
    if (m_dialect)
        m_dialect->report(m_states[told].units, frame);
}
