#include "decoders/idu/PrtcIdu2.h"

#include "platform/core/Text.h"
#include "proto/SystemState.h"

// The page of two units on the outdoor-unit link: bytes 0 to 7 for the one, 8 to 15 for the other. The frame of a unit
// on the indoor-unit line: IduDecoder.cpp.
//
//   byte
//   0      0-5 address (unit 64 says 0), 6-7 error (high bits)
//   1      0 cooling, 1 heating, 2 conditions now, 3 runs, 4-5 fan, 6-7 error (low bits)
//   2      capacity code
//   3      valve, low byte
//   4      0-3 valve, high bits; 4-5 type (0: main); 6-7 kind
//   5-7    air, pipe inlet, pipe outlet
//
// When the second unit is a special one, its fields stand at the front of the page:
//   2      outdoor air (DXC), suction (FAU)
//   3      return air (DXC)
//   4      0 ventilation (DXC)

namespace
{
constexpr int kSecondHalf = 8;

// Address 0 is unit 64 only behind unit 63; elsewhere that half is empty.
int AddressOf(FrameBytes page, int half)
{
    const int address = page.bits(half, 0, 6);
    return address == 0 && page.bits(0, 0, 6) == 63 ? 64 : address;
}
} // namespace

PrtcIdu2::PrtcIdu2() : IduDecoder("PrtcIdu2")
{
    SetIDUMultiLang();
}

void PrtcIdu2::DecodeIduRow(FrameBytes b, int page)
{
    if (g_Setup.bIduLink) {
        if (const int n = DecodeLineRow(b)) {
            // No water heaters in these systems, and only four bits of error.
            m_Row[n].run = b.bit(1, 3);
            m_Row[n].error = b.bits(6, 4, 4);
        }
        return;
    }
    if (!IsUnit(page))
        return;
    for (const int place : {0, kSecondHalf}) {
        const FrameBytes half = b.From(place);
        const int n = AddressOf(b, place);
        if (!IsUnit(n) || half.bits(4, 4, 2) != 0)
            continue;
        IDU_ROW& row = Reports(n, m_Row[n].kind, half.Any(1, 7));
        row.mode = half.bits(1, 0, 3);
        row.run = half.bit(1, 3);
        row.fan = half.bits(1, 4, 2);
        row.capacity = half[2];
        row.eev = half[3] | half.bits(4, 0, 4) << 8;
        row.air = half[5];
        row.pipeIn = half[6];
        row.pipeOut = half[7];
        row.error = half.bits(1, 6, 2) | half.bits(0, 6, 2) << 2;
    }
}

void PrtcIdu2::DecodeIduDetail(FrameBytes b, int page)
{
    if (g_Setup.bIduLink) {
        const int n = DecodeLineDetail(b);
        if (n && m_Row[n].kind == kFAU)
            m_Detail[n].suction = b[17];
        return;
    }
    const int n = AddressOf(b, kSecondHalf);
    if (!IsUnit(page) || !IsUnit(n))
        return;
    IDU_DETAIL& d = m_Detail[n];
    const int kind = b.bits(12, 6, 2);
    if (kind == kDXC) {
        d.vent = b.bit(4, 0);
        d.outdoorAir = b[2];
        d.returnAir = b[3];
    } else if (kind == kFAU) {
        d.suction = b[2];
    }
}

void PrtcIdu2::DecodeIduCommPage(FrameBytes b, int first)
{
    CopyCounts(b, 1, first, first + 14);
}

void PrtcIdu2::PostLine(int n)
{
    const IDU_ROW& row = m_Row[n];
    PostName(n, kNormal);
    PostColumn(n, kCapacityColumn, kCapacity, D(row.capacity));
    PostOlderMode(n, false);
    PostColumn(n, kValveColumn, 10, IfKnown(row.eev));
    PostTemperatures(n);
    PostKindAndCount(n);
    // The outdoor unit does not pass the address of the central control on.
    PostColumn(n, kCentralColumn, kNumber, {Format("%02x", unsigned(row.central))});
    PostColumn(n, kErrorColumn, kNumber, D(row.error));
    BlankSilentLine(n, kNumber);
}
