#include "tests/peer/PeerFraming.h"

#include "proto/FrameBytes.h"
#include "proto/FrameCodes.h"
#include "proto/VFrame.h"

#include <algorithm>

namespace
{
using Frame = std::vector<std::uint8_t>;

int Length(Bytes waiting)
{
    switch (waiting[0]) {
    case kAdapterCommand:
        return kAdapterLength;
    case 'X':
        return 20;
    case 0x02:
    case 'V':
        return waiting.size() < 2 ? 0 : waiting[1] < 8 ? -1 : waiting[1];
    default:
        return -1;
    }
}

// ---- CRC-16 link: requests of 8 bytes, and commands with their own lengths

constexpr struct {
    int code;
    std::initializer_list<int> lengths;
} kCommands[] = {
    {0x42, {24}},            // set point
    {0x70, {27, 28, 40, 8}}, // outdoor unit; defrost and oil return
    {0x71, {30}},            // outdoor unit in steps of 0.1 Hz
    {0x8D, {22, 24, 16}},    // indoor units and their valves
    {0x8E, {25}},            // heat-recovery units
    {0x8F, {41}},            // pipes of a heat-recovery unit
    {0x90, {26}},            // pipe search
};

bool IsCrc16Command(Bytes request)
{
    return std::ranges::any_of(kCommands, [&](const auto& c) { return c.code == request[2]; });
}

// keys: gas heat pumps take A in byte 4, B to F in byte 5.
std::string Crc16Fault(Bytes request, bool good, bool keys = false)
{
    if (request[0] != 0x02)
        return "no request of this link";
    if (!good)
        return "bad check";
    for (const auto& command : kCommands)
        if (command.code == request[2])
            return std::ranges::find(command.lengths, int(request.size())) != command.lengths.end() ? ""
                                                                                                    : "wrong length";
    if (request.size() != 8)
        return "wrong length";
    const bool part = request[2] == 0x3D && (request[4] <= 2 || request[4] == 0x10) && request[5] == 0;
    const bool key =
        (request[4] == 'A' && request[5] == 0) || (request[4] == 0 && request[5] >= 'B' && request[5] <= 'F');
    if (part || (keys && key))
        return "";
    return (request[4] == 0 || request[4] == 0x55 || request[4] == 0x40) && request[5] == 0 ? "" : "wrong form";
}

void CloseCrc16(Frame& frame, void (*addCheck)(Frame&))
{
    frame.resize(std::max(frame.size(), std::size_t(4)));
    frame[1] = std::uint8_t(frame.size() + 2);
    addCheck(frame);
}

// ---- 14-byte link

bool IsPage14Command(Bytes request)
{
    return request[2] >= 0x8F;
}

std::string Page14Fault(Bytes request)
{
    constexpr struct {
        int first, last;
        std::size_t length = 14;
        bool (*check)(Bytes) = CheckCrc8;
    } kKnown[] = {
        {0x01, 0x06},                   // pages, black box, report
        {0x10, 0x11},                   // operating times
        {0x20, 0x21},                   // serial numbers
        {0x8F, 0x8F, 41, CheckCrc16BE}, // pipes of a heat-recovery unit
        {0x90, 0x90, 26, CheckCrc16BE}, // pipe search
        {0xA0, 0xA6},                   // outdoor units and their relays
        {0xB0, 0xB6},                   // indoor units
        {0xD0, 0xD7},                   // their fans
        {0xE0, 0xE7},                   // their targets
        {0xF0, 0xF7},                   // their valves
        {0xF8, 0xFF, 22},               // these in single pulses
    };
    for (const auto& known : kKnown) {
        if (request[0] != 0x02 || request[2] < known.first || request[2] > known.last)
            continue;
        if (request.size() != known.length)
            return "wrong length";
        if (!known.check(request))
            return "bad check";
        return IsPage14Command(request) || std::ranges::count(request.subspan(4, 9), 0) == 9 ? "" : "wrong form";
    }
    return "no request of this link";
}

void ClosePage14(Frame& frame)
{
    constexpr int kShortCheck[] = {100, 105, 106, 107, 109, 110};
    if (std::ranges::count(kShortCheck, FrameBytes(frame)[2]) == 0) {
        CloseCrc16(frame, AddCrc16BE);
        return;
    }
    frame[1] = std::uint8_t(frame.size() + 1);
    AddCrc8(frame);
}

// ---- 13-byte link: byte 0 says what is asked for, whatever command the other bytes carry

// Before a model is chosen the program asks as on the 14-byte link.
bool IsPage14Identity(Bytes request)
{
    return request[0] == 0x02 && request[1] == 0x0E;
}

int Page13Length(Bytes waiting)
{
    if (waiting.size() < 2)
        return 0;
    return waiting[0] == kAdapterCommand && waiting[1] == 1 ? kAdapterLength : IsPage14Identity(waiting) ? 14 : 13;
}

bool AsksPage13Service(Bytes request)
{
    return request[0] == 'X' || (request[0] >= 0x73 && request[0] <= 0x7F);
}

bool ZerosFrom(Bytes request, std::size_t place)
{
    return std::all_of(request.begin() + place, request.end() - 1, [](int byte) { return byte == 0; });
}

bool IsPage13Command(Bytes request)
{
    const bool poll = request[0] < 0x80 && request[1] == 0xAA && request[2] == 0 && ZerosFrom(request, 4);
    return !poll && !AsksPage13Service(request) && !IsPage14Identity(request);
}

std::string Page13Fault(Bytes request)
{
    constexpr int kIduGroups[] = {0xBB, 0xCC, 0xDD, 0xEE, 0xFF, 0x99, 0x88};
    if (IsPage14Identity(request))
        return Page14Fault(request);
    if (!CheckSumXor55(request))
        return "bad check";
    const int kind = request[1];
    const bool good = AsksPage13Service(request) ? ZerosFrom(request, request[0] == 'X' ? 3 : 1)
                      : request[0] >= 0x80       ? std::ranges::count(kIduGroups, kind) == 1
                      : kind == 0xAA             ? request[3] == 6 || request[3] == 7
                                                 : kind == 0xAB || ((kind & 0xE8) == 0xE0 && request[2] == 8);
    return good ? "" : "wrong form";
}

Frame Page13Asks(Bytes request)
{
    if (IsPage14Identity(request))
        return {};
    Frame asked(request.begin(), request.end());
    asked[0] &= 0x7F;
    return asked;
}

// Single packages: 13 pages in a ring, and the automatic check.
std::string SingleFault(Bytes request)
{
    if (IsPage14Identity(request))
        return Page14Fault(request);
    const bool known =
        request[0] == 0xFE ? request[1] == 3 : request[0] < 13 && (request[1] == 0 || request[1] == 0x3A);
    return !CheckSumXor55(request) ? "bad check" : known ? "" : "wrong form";
}

bool IsSingleCommand(Bytes request)
{
    return !IsPage14Identity(request) && !ZerosFrom(request, 1);
}

void ClosePage13(Frame& frame)
{
    frame.resize(17);
    frame.back() = std::uint8_t(SumXor55(frame));
}

// ---- Modbus: requests of 8 bytes for slave 1

int ModbusLength(Bytes waiting)
{
    return waiting[0] == 1 ? 8 : Length(waiting);
}

std::string ModbusFault(Bytes request)
{
    if (request[0] != 1)
        return "no request of this link";
    if (!CheckCrc16Modbus(request))
        return "bad check";
    const int function = request[1], count = request[4] << 8 | request[5];
    if (function == modbus::kWriteCoil)
        return count == 0 || count == 0xFF00 ? "" : "wrong form";
    return function >= 2 && function <= 4 && count >= 1 && count <= (function == 2 ? 2000 : 125) ? "" : "wrong form";
}

// ---- Indoor-unit line

// The program asks what unit it is before it knows on which link it listens.
bool IsIdentityRequest(Bytes request)
{
    return request[0] == 0x02 && request.size() == 8 && (request[2] <= 0x0C || request[2] == 100) &&
           (CheckCrc16BE(request) || CheckCrc16LE(request));
}

std::string AnswerFault(Bytes answer)
{
    if (IsIdentityRequest(answer))
        return "";
    if (answer[0] != 'X' || answer.size() != 20)
        return "no answer of this line";
    if (!CheckPacket20Sums(answer))
        return "bad check";
    const int group = answer[1] - 0x80;
    int entries = 0;
    for (int n = 0; n < 4; ++n) {
        const Bytes entry = answer.subspan(std::size_t(2 + 4 * n), 4);
        if (std::ranges::count(entry, 0) == 4)
            continue;
        ++entries;
        if (entry[0] != 4 * group + n + 1)
            return "a command in the place of another unit";
    }
    return entries ? "" : answer[1] == 0 ? "" : "a group without a command";
}

void CloseLine(Frame& frame)
{
    frame.resize(20);
    SetPacket20Sums(std::span(frame).first<20>());
}

std::string PacketFault(Bytes packet)
{
    if (IsIdentityRequest(packet))
        return "";
    CVFrameParser parser;
    parser.Parse(packet);
    if (packet[0] != 'V' || !parser.Complete())
        return "no packet";
    if (!parser.OuterGood() || !parser.InnerGood())
        return "bad check";
    const int type = parser.Type();
    return type == 0x0201 || type == 0x0211 || type == 0x0213 ? "" : "wrong form";
}

bool IsPacketCommand(Bytes packet)
{
    CVFrameParser parser;
    parser.Parse(packet);
    return packet[0] == 'V' && parser.Type() == 0x0201;
}

// The frame comes with empty places for its length, its counter and the length of its data.
void ClosePacket(Frame& frame)
{
    static std::uint8_t counter = 0;
    const FrameBytes b(frame);
    const int type = 4 + b[2] + b[3 + b[2]];
    frame.resize(std::max(frame.size(), std::size_t(type + 4)));
    frame[type + 2] = ++counter;
    frame[type + 3] = std::uint8_t(int(frame.size()) - type - 2);
    Frame inner(frame.begin() + type, frame.end());
    AddCrc16BE(inner);
    frame.insert(frame.end(), inner.end() - 2, inner.end());
    frame.push_back(counter);
    frame[1] = std::uint8_t(frame.size() + 2);
    AddCrc16BE(frame);
}

const Frame kCrc16Data = {0x02, 0x08, 0x0C, 0x00, 0x55, 0x00};

const PeerFraming kFramings[] = {
    {"crc16", kRoomCrc16, 9600, false, 15, Length, [](Bytes r) { return Crc16Fault(r, CheckCrc16BE(r)); },
     IsCrc16Command, [](Frame& f) { CloseCrc16(f, AddCrc16BE); }, 3, kCrc16Data},
    {"crc16-low", kRoomCrc16, 9600, false, 15, Length, [](Bytes r) { return Crc16Fault(r, CheckCrc16LE(r), true); },
     IsCrc16Command, [](Frame& f) { CloseCrc16(f, AddCrc16LE); }, 3, kCrc16Data},
    {"page14", kRoomCrc16, 2400, false, 15, Length, Page14Fault, IsPage14Command, ClosePage14, 3, {0x02, 0x0E, 0x02}},
    {"page13", kRoom13, 2400, false, 15, Page13Length, Page13Fault, IsPage13Command, ClosePage13, 0, {}, Page13Asks},
    {"single", kRoom13, 2400, false, 15, Page13Length, SingleFault, IsSingleCommand, ClosePage13, 0, {}, Page13Asks},
    {"modbus", kRoomModbus, 19200, false, 15, ModbusLength, ModbusFault,
     [](Bytes r) { return r[1] == modbus::kWriteCoil; }, AddCrc16Modbus, 1},
    {"line", kRoomLine, 1200, true, 20, Length, AnswerFault,
     [](Bytes answer) { return answer[0] == 'X' && answer[1] != 0; }, CloseLine, 1},
    {"packets", kRoomPacket, 9600, true, 60, Length, PacketFault, IsPacketCommand, ClosePacket},
};
} // namespace

const PeerFraming* FindPeerFraming(std::string_view name)
{
    const auto* found =
        std::ranges::find(kFramings, name, [](const PeerFraming& f) { return std::string_view(f.name); });
    return found == std::end(kFramings) ? nullptr : found;
}
