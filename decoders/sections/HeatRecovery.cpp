#include "decoders/sections/HeatRecovery.h"

#include "common/Names.h"
#include "common/SensorTable.h"
#include "common/TextTable.h"
#include "decoders/sections/OduCommon.h"
#include "proto/CommandState.h"
#include "proto/SystemState.h"
#include "proto/VFrame.h"

#include <algorithm>

// The address of a heat-recovery unit is 64 + its number, 65 to 80. "Search" is a byte with: 7 enabled, 6 main unit,
// 5 running, 4 ended. "States" and "valves" hold four pipes, 2 bits each, the first pipe in bits 6-7. Temperatures:
// liquid pipe, pipe in, pipe out.
//
// Outdoor-unit link, command code 42
//    3      100
//    4      address
//    5      4-7 kind
//  Gen II and IV
//    6      search; 0-3 indoor units set
//    7      Gen II: indoor units found. Gen IV: 0-5 these, 6-7 pipe of the list
//    8      subcooling valve, 8 pulses
//    9      states of pipes 1-4
//   10-12   temperatures
//   13-20   Gen IV: indoor units on that pipe
//  Gen V
//    6      search; 0-3 indoor units set
//    9      0-6 indoor units found
//   12-14   temperatures
//   15, 16  valves of pipes 1-4, 5-8
//   18, 20  states of pipes 1-4, 5-8
//   22-23   subcooling valve, pulses, low byte first
//   24      0-3 pipe, 25-32 its indoor units
//   33      0-3 pipe, 34-41 its indoor units
//
// Page 110 of the 14-byte link is the Gen IV frame two bytes earlier, with the address in byte 3. Page 111 is the Gen V
// frame with the address in byte 3.
//
// A page of the 13-byte link holds one or two blocks of 8 bytes: the address, then bytes 6 to 12 of the Gen II frame.
// Those outdoor units know no Gen V.
//
// Indoor-unit line; addresses of indoor units in lists are the low 7 bits
//    0      address
//    1      7 Gen V, else 6 Gen IV, else Gen II
//  Gen II
//    3-5    temperatures
//   11      search; 0-3 indoor units found
//   12-15   pipes 1-4: 6-7 state, 0-5 indoor unit
//   16      0-4 indoor units set
//  Gen IV
//    1      0-1 pipe of the list
//    2-7    its first six indoor units; 16, 17: the other two
//    8      states of pipes 1-4
//    9-11   temperatures
//   12      search
//   13      0-4 indoor units found, 5-7 set
//   14      subcooling valve, 8 pulses
//  Gen V
//    1      0-6 indoor units found
//    2, 3   states of pipes 1-4, 5-8
//    6      7 which of the two follows
//     0:  7, 8  valves of pipes 1-4, 5-8
//         9-11  temperatures
//        12     subcooling valve, 8 pulses
//        13     0-3 indoor units set
//     1:  7     search; 0-1 its step
//         8-12, 13-17  two lists: 5-7 pipe, 4 second half, 0-3 indoor units on the pipe; then four of them
//
// Packets of the indoor-unit line: the last byte of address 2 is the number - 1. Tags:
//  600      kind: below 4 Gen II, 4 Gen IV, 5 Gen V
//  601      pipe of the lists that follow, from 0
//  603-605  temperatures
//  606      3 search enabled, 2 main unit, 1 running, 0 ended; 4-5 step
//  608, 609 indoor units set, found
//  610-617  indoor units on the pipe
//  618      subcooling valve, pulses
//  619      valves: high byte pipes 5-8, low byte pipes 1-4
//  620, 621 states: 2-3 and 0-1 are pipes 1 and 2, 3 and 4
//  622      states of pipes 5-8

namespace
{
constexpr int kGen4 = 1, kGen5 = 2;
constexpr int kFirstAddress = 64;
constexpr Table kHru{Group::HeatRecovery};
// A unit that never answered has an empty column.
constexpr int kShortColumn = 32, kLongColumn = 64;

// In step 2 of a search the lists that come are not taken.
bool ListsAreFrozen(const HRU_INFO& h)
{
    return h.searchEnable && !h.searchEnd && h.searchStep == 2;
}

void SetSearch(HRU_INFO& h, int flags)
{
    h.searchEnable = flags >> 7 & 1;
    h.main = flags >> 6 & 1;
    h.searching = flags >> 5 & 1;
    h.searchEnd = flags >> 4 & 1;
}

void SetTemperatures(HRU_INFO& h, FrameBytes b, int place)
{
    h.liquidPipe = b[place];
    h.pipeIn = b[place + 1];
    h.pipeOut = b[place + 2];
}

template <class T>
void SetFour(std::array<T, 8>& pipes, std::size_t first, int byte)
{
    for (std::size_t i = 0; i < 4; ++i)
        pipes[first + i] = byte >> (6 - 2 * i) & 3;
}

void SetList(HRU_INFO& h, int pipe, FrameBytes b, int place, int mask = 0xFF)
{
    if (pipe < 0 || pipe >= int(h.idu.size()))
        return;
    for (int i = 0; i < 8; ++i)
        h.idu[pipe][i] = b[place + i] & mask;
    g_HRUTable[std::size_t(h.address - 1)].reported[pipe] = h.idu[pipe];
}

// Flags of the search in b[0].
void SetOlder(HRU_INFO& h, FrameBytes b)
{
    SetSearch(h, b[0]);
    h.setIdu = b.bits(0, 0, 4);
    h.searchedIdu = h.kind == kGen4 ? b.bits(1, 0, 6) : b[1];
    h.subcoolEev = b[2] * 8;
    SetFour(h.pipeState, 0, b[3]);
    SetTemperatures(h, b, 4);
}

void SetNewest(HRU_INFO& h, FrameBytes b)
{
    SetSearch(h, b[6]);
    h.setIdu = b.bits(6, 0, 4);
    h.searchedIdu = b.bits(9, 0, 7);
    SetTemperatures(h, b, 12);
    SetFour(h.middleEev, 0, b[15]);
    SetFour(h.middleEev, 4, b[16]);
    SetFour(h.pipeState, 0, b[18]);
    SetFour(h.pipeState, 4, b[20]);
    h.subcoolEev = b.u16(22);
    SetList(h, b.bits(24, 0, 4), b, 25);
    SetList(h, b.bits(33, 0, 4), b, 34);
}

// A list block of the newest kind: what is on the pipe beyond `count` is empty.
void SetHalfList(HRU_INFO& h, FrameBytes b)
{
    std::array<int, 8>& list = h.idu[b.bits(0, 5, 3)];
    const int first = b.bit(0, 4) * 4, count = b.bits(0, 0, 4);
    if (count == 0 || (first == 0 && count <= 4))
        list.fill(0);
    for (int i = 0; i < 4 && count; ++i)
        list[first + i] = count > first + i ? b.bits(1 + i, 0, 7) : 0;
}

// What the table shows of a unit.
struct Column {
    const HRU_INFO& h;
    int number;
};

enum : unsigned { kShort4 = 1, kShort5 = 2, kLong4 = 4, kLong5 = 8, kLong = kLong4 | kLong5, kNot4 = kShort5 | kLong };
constexpr unsigned kEvery = kShort4 | kNot4;

// A unit that has just started tells its state before it has measured anything.
template <Reported<int> HRU_INFO::*Code>
Cell Temperature(const Column& c)
{
    return c.h.liquidPipe || c.h.pipeIn || c.h.pipeOut ? F2(g_IduPipeSensorTable[c.h.*Code]) : Literal("-");
}

template <int Pipe>
Cell State(const Column& c)
{
    if (Pipe >= 4 && c.h.kind != kGen5)
        return Literal("-");
    return Literal(GetModeName(c.h.pipeState[Pipe]));
}

Cell SubcoolEev(const Column& c)
{
    return D(c.h.subcoolEev);
}

template <int Pipe>
Cell MiddleEev(const Column& c)
{
    return Literal(c.h.kind == kGen5 ? GetFanStepText(c.h.middleEev[Pipe]) : "-");
}

template <int Pipe, int First>
Cell List(const Column& c)
{
    if (Pipe >= 4 && c.h.kind != kGen5)
        return Literal("");
    const std::array<int, 8>& list = c.h.idu[Pipe];
    std::string text = std::to_string(list[First]);
    for (std::size_t i = First + 1; i < First + 4; ++i)
        text.append(1, '.').append(std::to_string(list[i]));
    return {std::move(text)};
}

Cell Name(const Column& c)
{
    return {GetText("TXT_HRU_NUMBER") + std::to_string(c.number)};
}

Cell Kind(const Column& c)
{
    constexpr const char* kNames[] = {"Gen II", "Gen IV", "Gen V"};
    return {c.h.kind >= 0 && c.h.kind < 3 ? kNames[c.h.kind] : "Unknown"};
}

Cell Search(const Column& c)
{
    return {c.h.searchEnd ? "END" : c.h.searching ? "ING" : ""};
}

Cell MainOrSub(const Column& c)
{
    return {!c.h.searchEnable ? "" : c.h.main ? "MAIN" : "SUB"};
}

Cell Dash(const Column&)
{
    return {"-"};
}

Cell Nothing(const Column&)
{
    return {""};
}

// clang-format off
// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<Column> kRows[] = {
    {kEvery,  nullptr,                                   kText,              Name},
    {kNot4,   "TXT_HRU_TYPE",                            kText,              Kind},
    {kNot4,   "TXT_HRU_VERSION",                         kText,              Dash},
    {kEvery,  "TXT_HRU_PIPE1_STATE",                     kText,              State<0>},
    {kEvery,  "TXT_HRU_PIPE2_STATE",                     kText,              State<1>},
    {kEvery,  "TXT_HRU_PIPE3_STATE",                     kText,              State<2>},
    {kEvery,  "TXT_HRU_PIPE4_STATE",                     kText,              State<3>},
    {kLong,   "TXT_HRU_PIPE5_STATE",                     kText,              State<4>},
    {kLong,   "TXT_HRU_PIPE6_STATE",                     kText,              State<5>},
    {kLong,   "TXT_HRU_PIPE7_STATE",                     kText,              State<6>},
    {kLong,   "TXT_HRU_PIPE8_STATE",                     kText,              State<7>},
    {kNot4,   "TXT_MASTER_TYPE",                         kText,              Dash},
    {kShort4, "TXT_HRU_EEV",                             kPulses,            SubcoolEev},
    {kNot4,   "TXT_HRU_SCEEV1",                          kPulses,            SubcoolEev},
    {kNot4,   "TXT_HRU_MID_EEV1",                        kPulses.As(kText),  MiddleEev<0>},
    {kNot4,   "TXT_HRU_MID_EEV2",                        kPulses.As(kText),  MiddleEev<1>},
    {kNot4,   "TXT_HRU_MID_EEV3",                        kPulses.As(kText),  MiddleEev<2>},
    {kNot4,   "TXT_HRU_MID_EEV4",                        kPulses.As(kText),  MiddleEev<3>},
    {kLong,   "TXT_HRU_MID_EEV5",                        kPulses.As(kText),  MiddleEev<4>},
    {kLong,   "TXT_HRU_MID_EEV6",                        kPulses.As(kText),  MiddleEev<5>},
    {kLong,   "TXT_HRU_MID_EEV7",                        kPulses.As(kText),  MiddleEev<6>},
    {kLong,   "TXT_HRU_MID_EEV8",                        kPulses.As(kText),  MiddleEev<7>},
    {kEvery,  "TXT_HRU_LIQUID_PIPE_TEMP",                kCelsius,           Temperature<&HRU_INFO::liquidPipe>},
    {kEvery,  "TXT_HRU_PIPE_IN_TEMP",                    kCelsius,           Temperature<&HRU_INFO::pipeIn>},
    {kEvery,  "TXT_HRU_PIPE_OUT_TEMP",                   kCelsius,           Temperature<&HRU_INFO::pipeOut>},
    {kShort5 | kLong5, "TXT_IDU_ADDITIONAL_INFORMATION", kText,              Nothing},
    {kShort4 | kLong4, "TXT_IDU_ADDITIONAL_INFORMATION", kWording.As(kText), Nothing},
    {kEvery,  "TXT_HRU_SEARCHED_IDU",                    kWhole,             [](const Column& c) { return D(c.h.searchedIdu); }},
    {kEvery,  "TXT_HRU_SET_IDU",                         kWhole,             [](const Column& c) { return D(c.h.setIdu); }},
    {kEvery,  "TXT_HRU_PIPE_CONNECT_IDU1",               kWhole,             List<0, 0>},
    {kEvery,  "TXT_HRU_PIPE_CONNECT_IDU1",               kWhole,             List<0, 4>},
    {kEvery,  "TXT_HRU_PIPE_CONNECT_IDU2",               kWhole,             List<1, 0>},
    {kEvery,  "TXT_HRU_PIPE_CONNECT_IDU2",               kWhole,             List<1, 4>},
    {kEvery,  "TXT_HRU_PIPE_CONNECT_IDU3",               kWhole,             List<2, 0>},
    {kEvery,  "TXT_HRU_PIPE_CONNECT_IDU3",               kWhole,             List<2, 4>},
    {kEvery,  "TXT_HRU_PIPE_CONNECT_IDU4",               kWhole,             List<3, 0>},
    {kEvery,  "TXT_HRU_PIPE_CONNECT_IDU4",               kWhole,             List<3, 4>},
    {kLong,   "TXT_HRU_PIPE_CONNECT_IDU5",               kWhole,             List<4, 0>},
    {kLong,   "TXT_HRU_PIPE_CONNECT_IDU5",               kWhole,             List<4, 4>},
    {kLong,   "TXT_HRU_PIPE_CONNECT_IDU6",               kWhole,             List<5, 0>},
    {kLong,   "TXT_HRU_PIPE_CONNECT_IDU6",               kWhole,             List<5, 4>},
    {kLong,   "TXT_HRU_PIPE_CONNECT_IDU7",               kWhole,             List<6, 0>},
    {kLong,   "TXT_HRU_PIPE_CONNECT_IDU7",               kWhole,             List<6, 4>},
    {kLong,   "TXT_HRU_PIPE_CONNECT_IDU8",               kWhole,             List<7, 0>},
    {kLong,   "TXT_HRU_PIPE_CONNECT_IDU8",               kWhole,             List<7, 4>},
    {kEvery,  "TXT_HRU_PIPE_SEARCH_END",                 kText.As(kDecimal), Search},
    {kEvery,  "TXT_HRU_PIPE_SEARCH_ENABLE",              kText.As(kDecimal), MainOrSub},
};

enum : unsigned { kOwnLink = 1, kOnLine = 2, kEither = 3 };

// A Gen II frame tells of all pipes, a Gen IV frame of one.
template <int Pipe, int First>
Cell LastList(const Column& c)
{
    return c.h.kind != kGen4 || c.h.listPipe == Pipe ? List<Pipe, First>(c) : None();
}

// Behind an outdoor unit of generation 2.
constexpr Row<Column> kOldestRows[] = {
    {kEither,  nullptr,                          kText,              Name},
    {kEither,  "TXT_HRU_PIPE1_STATE",            kText,              State<0>},
    {kEither,  "TXT_HRU_PIPE2_STATE",            kText,              State<1>},
    {kEither,  "TXT_HRU_PIPE3_STATE",            kText,              State<2>},
    {kEither,  "TXT_HRU_PIPE4_STATE",            kText.As(kDecimal), [](const Column& c) { return Cell{GetModeName(c.h.pipeState[3])}; }},
    {kEither,  "TXT_HRU_EEV",                    kPulses,            SubcoolEev},
    {kEither,  "TXT_HRU_LIQUID_PIPE_TEMP",       kCelsius,           Temperature<&HRU_INFO::liquidPipe>},
    {kEither,  "TXT_HRU_PIPE_IN_TEMP",           kCelsius,           Temperature<&HRU_INFO::pipeIn>},
    {kEither,  "TXT_HRU_PIPE_OUT_TEMP",          kCelsius,           Temperature<&HRU_INFO::pipeOut>},
    {kEither,  "TXT_IDU_ADDITIONAL_INFORMATION", kWhole,             nullptr},
    {kEither,  "TXT_HRU_SEARCHED_IDU",           kWhole,             [](const Column& c) { return D(c.h.searchedIdu); }},
    {kEither,  "TXT_HRU_SET_IDU",                kWhole,             [](const Column& c) { return D(c.h.setIdu); }},
    {kOnLine,  "TXT_HRU_PIPE_CONNECT_IDU1",      kWhole,             LastList<0, 0>},
    {kOnLine,  "TXT_HRU_PIPE_CONNECT_IDU1",      kWhole,             LastList<0, 4>},
    {kOnLine,  "TXT_HRU_PIPE_CONNECT_IDU2",      kWhole,             LastList<1, 0>},
    {kOnLine,  "TXT_HRU_PIPE_CONNECT_IDU2",      kWhole,             LastList<1, 4>},
    {kOnLine,  "TXT_HRU_PIPE_CONNECT_IDU3",      kWhole,             LastList<2, 0>},
    {kOnLine,  "TXT_HRU_PIPE_CONNECT_IDU3",      kWhole,             LastList<2, 4>},
    {kOnLine,  "TXT_HRU_PIPE_CONNECT_IDU4",      kWhole,             LastList<3, 0>},
    {kOnLine,  "TXT_HRU_PIPE_CONNECT_IDU4",      kWhole,             LastList<3, 4>},
    {kEither,  "TXT_HRU_PIPE_SEARCH_END",        kText.As(kDecimal), Search},
    {kEither,  "TXT_HRU_PIPE_SEARCH_ENABLE",     kText.As(kDecimal), MainOrSub},
};
// clang-format on

std::span<const Row<Column>> RowsOf(int generation)
{
    if (generation == 2)
        return kOldestRows;
    return kRows;
}
} // namespace

HeatRecovery::HeatRecovery(int generation) : m_generation(generation)
{
    m_shownKind.fill(-1);
}

int HeatRecovery::NumberAt(int address)
{
    return address > kFirstAddress && address <= kFirstAddress + kUnits ? address - kFirstAddress : 0;
}

HRU_INFO* HeatRecovery::Reports(int number, bool told)
{
    if (number < 1 || number > kUnits)
        return nullptr;
    if (!told) {
        NoteAbsent(HruId(number));
        return nullptr;
    }
    HRU_INFO& h = m_unit[number];
    h.address = number;
    NoteReport(HruId(number));
    return &h;
}

void HeatRecovery::DecodeCommandPage(FrameBytes b)
{
    HRU_INFO* h = b[3] == 100 ? Reports(b[4] - kFirstAddress, b.Any(5, 10)) : nullptr;
    if (!h)
        return;
    h->kind = b.bits(5, 4, 4);
    if (h->kind <= kGen4)
        SetOlder(*h, b.From(6));
    if (h->kind == kGen4)
        SetList(*h, b.bits(7, 6, 2), b, 13);
    if (h->kind == kGen5)
        SetNewest(*h, b);
}

void HeatRecovery::DecodePage110(FrameBytes b)
{
    if (HRU_INFO* h = Reports(b[3] - kFirstAddress, b.Any(4, 8))) {
        h->kind = kGen4;
        SetOlder(*h, b.From(4));
        SetList(*h, b.bits(5, 6, 2), b, 11, 0x7F);
    }
}

void HeatRecovery::DecodePage111(FrameBytes b)
{
    if (HRU_INFO* h = Reports(b[3] - kFirstAddress, b.Any(6, 9))) {
        h->kind = kGen5;
        SetNewest(*h, b);
    }
}

void HeatRecovery::DecodeBlock(FrameBytes b)
{
    if (HRU_INFO* h = Reports(b[0] - kFirstAddress, b.Any(1, 7)))
        SetOlder(*h, b.From(1));
}

void HeatRecovery::DecodeLineFrame(FrameBytes b)
{
    HRU_INFO* found = Reports(b[0] - kFirstAddress, b.Any(1, 17));
    if (!found)
        return;
    HRU_INFO& h = *found;
    const bool oldest = m_generation == 2;
    h.kind = b.bit(1, 7) && !oldest ? kGen5 : b.bit(1, 6) ? kGen4 : 0;
    if (h.kind == 0) {
        SetTemperatures(h, b, 3);
        SetSearch(h, b[11]);
        h.searchedIdu = b.bits(11, 0, 4);
        for (int pipe = 0; pipe < 4; ++pipe) {
            h.pipeState[pipe] = b.bits(12 + pipe, 6, 2);
            h.idu[pipe][0] = b.bits(12 + pipe, 0, 6);
        }
        h.setIdu = b.bits(16, 0, 5);
    } else if (h.kind == kGen4) {
        h.listPipe = b.bits(1, 0, 2);
        std::array<int, 8>& list = h.idu[h.listPipe];
        for (int i = 0; i < 8; ++i)
            list[i] = b.bits(i < 6 ? 2 + i : 10 + i, 0, 7);
        SetFour(h.pipeState, 0, b[8]);
        SetTemperatures(h, b, 9);
        SetSearch(h, b[12]);
        h.searchedIdu = b.bits(13, 0, 5);
        h.setIdu = b.bits(13, 5, 3);
        h.subcoolEev = b[14] * 8;
    } else {
        h.searchedIdu = b.bits(1, 0, 7);
        SetFour(h.pipeState, 0, b[2]);
        SetFour(h.pipeState, 4, b[3]);
        if (!b.bit(6, 7)) {
            SetFour(h.middleEev, 0, b[7]);
            SetFour(h.middleEev, 4, b[8]);
            SetTemperatures(h, b, 9);
            h.subcoolEev = b[12] * 8;
            h.setIdu = b.bits(13, 0, 4);
        } else {
            SetSearch(h, b[7]);
            h.searchStep = b.bits(7, 0, 2);
            if (!ListsAreFrozen(h)) {
                SetHalfList(h, b.From(8));
                SetHalfList(h, b.From(13));
            }
        }
    }
}

void HeatRecovery::SetHruAttributeData(const CVFrameParser& packet)
{
    const FrameBytes address = packet.Address2();
    HRU_INFO* found = address.size() ? Reports(address[address.size() - 1] + 1) : nullptr;
    if (!found)
        return;
    HRU_INFO& h = *found;
    int pipe = 0;
    for (const CVItem& item : packet.Items()) {
        const int value = item.nValue;
        switch (item.nTag) {
        case 600:
            if (value <= 5)
                h.kind = value < 4 ? 0 : value == 4 ? kGen4 : kGen5;
            break;
        case 601:
            pipe = value;
            break;
        case 603:
            h.liquidPipe = value;
            break;
        case 604:
            h.pipeIn = value;
            break;
        case 605:
            h.pipeOut = value;
            break;
        case 606:
            SetSearch(h, value << 4);
            h.searchStep = value >> 4 & 3;
            break;
        case 608:
            h.setIdu = value & 0xFF;
            break;
        case 609:
            h.searchedIdu = value & 0xFF;
            break;
        case 618:
            h.subcoolEev = value;
            break;
        case 619:
            SetFour(h.middleEev, 4, value >> 8);
            SetFour(h.middleEev, 0, value);
            break;
        case 620:
        case 621: {
            const std::size_t first = item.nTag == 620 ? 0 : 2;
            h.pipeState[first] = value >> 2 & 3;
            h.pipeState[first + 1] = value & 3;
            break;
        }
        case 622:
            SetFour(h.pipeState, 4, value);
            break;
        default:
            if (item.nTag >= 610 && item.nTag <= 617 && pipe >= 0 && pipe < int(h.idu.size()) &&
                !(h.kind == kGen5 && ListsAreFrozen(h)))
                h.idu[pipe][item.nTag - 610] = value & 0xFF;
        }
    }
}

unsigned HeatRecovery::Layout() const
{
    if (m_generation == 2)
        return g_Setup.bIduLink ? kOnLine : kOwnLink;
    if (m_generation == 4)
        return bExistNEWHRU ? kLong4 : kShort4;
    return bExistNEWHRU ? kLong5 : kShort5;
}

void HeatRecovery::SetHRUMultiLang() const
{
    PostLabels(kHru, RowsOf(m_generation), Layout());
}

void HeatRecovery::PostColumn(int n) const
{
    const HRU_INFO& h = m_unit[n];
    if (h.address || g_bPlayback) {
        PostValues(kHru, RowsOf(m_generation), Layout(), n + 1, Column{h, g_bPlayback ? n : h.address});
        return;
    }
    for (int row = 1; row <= (bExistNEWHRU ? kLongColumn : kShortColumn); ++row)
        PostCell(kHru, row * 100 + n + 1, kNumber, {""});
}

void HeatRecovery::SetHruSection(int n)
{
    const int count = std::min(g_System.UnitOfHRU, kUnits);
    if (n < 1 || n > count)
        return;
    m_shownKind[n] = m_unit[n].kind;
    // A unit that has not reported tells no kind: after a refresh the table stays as long as it was.
    if (m_unit[n].address && !g_bRecordingLoaded && m_generation != 2) {
        // As long as a unit has not been shown, nobody knows whether it is of the newest kind.
        const auto first = m_shownKind.begin() + 1, last = first + count;
        const int newest = std::find(first, last, -1) == last && std::find(first, last, kGen5) != last;
        if (newest != bExistNEWHRU) {
            bExistNEWHRU = newest;
            SetHRUMultiLang();
            // The lines of all columns have moved.
            if (!newest)
                PostBlankRows(kHru, CountRows(kRows, Layout()) + 1, CountRows(kRows, kLong), count);
            for (int unit = 1; unit <= count; ++unit)
                PostColumn(unit);
            return;
        }
    }
    PostColumn(n);
}

void HeatRecovery::SetHruSections()
{
    for (int n = 1; n <= std::min(g_System.UnitOfHRU, kUnits); ++n)
        SetHruSection(n);
}
