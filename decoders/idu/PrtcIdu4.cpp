#include "decoders/idu/PrtcIdu4.h"

#include "platform/core/Text.h"
#include "proto/SystemState.h"

// The page of one unit, page 106 of the outdoor-unit link. Its frame on the indoor-unit line: IduDecoder.cpp.
//
//   byte
//   1      kind of the page
//   3      address
//   4      0-3 kind, 4 newer capacity codes
//   5      0 cooling, 1 heating, 2 conditions now, 3 runs, 4-5 fan
//   6      capacity code
//   7, 8   valve, low byte first
//   9-11   air, pipe inlet, pipe outlet
//   12     error
//   13     gap target (WHU)
//   14     address of the central control
//   15, 16 gap target (bit 7: sign), humidity (Aeris S)
//
//          DXC, FAU
//   15     air conditioning, suction
//   16     outdoor air
//   17     return air
//
//          WHU, CASCADE: from byte 15 on as in IduDecoder.cpp

PrtcIdu4::PrtcIdu4() : IduDecoder("PrtcIdu4")
{
    SetIDUMultiLang();
}

namespace
{
// Only these units report it, and only through the outdoor unit.
bool ShowsHumidity()
{
    return IsModelType({Type::AerisS}) && !g_Setup.bIduLink;
}

bool ShowsGapTarget()
{
    return g_bLabMenu && IsModelType({Type::AerisM});
}
} // namespace

void PrtcIdu4::SetIDUMultiLang() const
{
    PostColumnLabels();
    if (ShowsHumidity())
        PostLabel({Section::IndoorUnits}, kHumidityColumn, kWhole, "TXT_OUT_HUMIDITY");
    if (ShowsGapTarget())
        PostLabel({Section::IndoorUnits}, kGapTargetColumn, Unflagged(kKelvin), "TXT_IDU_SCSH_TGT");
}

void PrtcIdu4::DecodeIduRow(FrameBytes b)
{
    if (g_Setup.bIduLink) {
        if (const int n = DecodeLineRow(b)) {
            m_Row[n].gapTarget = b.bits(15, 0, 6);
            g_IduStatus[n].nCapacity = m_Row[n].capacity;
        }
        return;
    }
    const int n = b[3];
    if (!IsUnit(n))
        return;
    IDU_ROW& row = Reports(n, b.bits(4, 0, 4), b.Any(5, 7));
    NoteCapacityCodes(n, b.bit(4, 4));
    row.marker = b[1];
    row.mode = b.bits(5, 0, 3);
    row.run = b.bit(5, 3);
    row.fan = b.bits(5, 4, 2);
    row.capacity = g_IduStatus[n].nCapacity = b[6];
    row.eev = b.u16(7);
    row.air = b[9];
    row.pipeIn = b[10];
    row.pipeOut = b[11];
    row.error = b[12];
    row.central = b[14];
    row.gapTarget = SignAndMagnitude(b[15]);
    row.humidity = b[16];
}

void PrtcIdu4::DecodeIduDetail(FrameBytes b)
{
    if (g_Setup.bIduLink) {
        if (const int n = DecodeLineDetail(b))
            m_Detail[n].gapTarget = b.bits(15, 0, 6);
        return;
    }
    const int n = b[3];
    if (!IsUnit(n))
        return;
    IDU_DETAIL& d = m_Detail[n];
    const int kind = b.bits(4, 0, 4);
    d.gapTarget = b[13];

    switch (kind) {
    case kDXC:
        d.aircon = b[15];
        d.outdoorAir = b[16];
        d.returnAir = b[17];
        break;
    case kFAU:
        d.suction = b[15];
        break;
    case kWHU:
    case kCASCADE:
        DecodeWaterUnit(d, b.From(15), kind);
        if (kind == kWHU)
            d.heaterOut = b[23];
        break;
    default:
        break;
    }
}

void PrtcIdu4::DecodeIduCommList(FrameBytes b)
{
    CopyCounts(b, 3, 1, g_System.UnitOfIDU);
}

SpecialVariant PrtcIdu4::Variant() const
{
    return IsModelType({Type::AerisS_HS}) ? kIdu4Tank : kIdu4;
}

void PrtcIdu4::PostLine(int n)
{
    const IDU_ROW& row = m_Row[n];
    PostName(n, row.error ? kAlert : kNormal);
    PostColumn(n, kCapacityColumn, kCapacity, D(row.capacity));
    PostOlderMode(n, HeatsBoth(row));
    PostColumn(n, kValveColumn, 10, IfKnown(row.eev));
    PostTemperatures(n);
    PostKindAndCount(n);

    g_IduStatus[n].nCentral = row.central;
    PostColumn(n, kCentralColumn, kNumber, {Format(g_Setup.bIduLink ? "%02x" : "%x", unsigned(row.central))});
    PostColumn(n, kErrorColumn, kNumber, D(row.error));
    if (ShowsHumidity())
        PostColumn(n, kHumidityColumn, 1, row.marker == 0x12 && row.kind == kOrdinary ? D(row.humidity) : Cell{"-"}, 1);
    if (ShowsGapTarget())
        PostColumn(n, kGapTargetColumn, kDifference, D(row.gapTarget));
    BlankSilentLine(n, kLiteral);
    TellErrors(n, true);
}
