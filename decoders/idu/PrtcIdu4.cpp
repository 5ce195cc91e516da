#include "decoders/idu/PrtcIdu4.h"

#include "platform/core/Text.h"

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
//   15, 16 gap target (bit 7: sign), humidity (type 32)
//
//          DXC, FAU                      WHU, CASCADE
//   15     air conditioning, suction     7 pump, 6 flow switch, 5 relay 1, 4 relay 2, 3 three-way, 2 two-way,
//                                        0 four-way valve
//   16     outdoor air                   7 heater of the storage tank, 6 fan coil, 5 heater, 4 heats water, 2 hot gas,
//                                        1 fan of the heat sink, 0 sump heater
//   17     return air                    7 temperature choice, 0-6 air outlet target
//   18                                   7 hot water active, 0-6 its target
//   19-21                                water inlet, outlet, hot water
//   22                                   own error (CASCADE)
//   23                                   heater outlet (WHU), high pressure (CASCADE)
//   24-26                                low pressure, suction, discharge
//   27-29                                input current, current and voltage of the compressor
//   30, 31                               target and speed of the compressor
//   32, 33                               valve, heat sink

PrtcIdu4::PrtcIdu4() : IduDecoder("PrtcIdu4")
{
    SetIDUMultiLang();
}

namespace
{
// Only these units report it, and only through the outdoor unit.
bool ShowsHumidity()
{
    return IsModelType({32}) && !g_Setup.bIduLink;
}

bool ShowsGapTarget()
{
    return g_bLabMenu && IsModelType({34});
}
} // namespace

void PrtcIdu4::SetIDUMultiLang() const
{
    PostColumnLabels();
    if (ShowsHumidity())
        PostLabel({1, 2, 1}, 14, 81, 0, "TXT_OUT_HUMIDITY");
    if (ShowsGapTarget())
        PostLabel({1, 2, 1}, 15, 84, 0, "TXT_IDU_SCSH_TGT");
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
    if (b.bit(4, 4))
        g_bAltCapacityTable = 1;
    IDU_ROW& row = m_Row[n];
    row.marker = b[1];
    row.address = n;
    row.kind = b.bits(4, 0, 4);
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
    g_SpecialIduKind[n] = kind;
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
        d.waterPump = b.bit(15, 7);
        d.flowSwitch = b.bit(15, 6);
        d.relay1 = b.bit(15, 5);
        d.relay2 = b.bit(15, 4);
        d.threeWay = b.bit(15, 3);
        d.twoWay = b.bit(15, 2);
        d.tankHeater = b.bit(16, 7);
        d.fcu = b.bit(16, 6);
        d.heater = b.bit(16, 5);
        d.heaterWaterMode = b.bit(16, 4);
        d.tempChoice = b.bit(17, 7);
        d.airOutTarget = b.bits(17, 0, 7);
        d.heatWaterActive = b.bit(18, 7);
        d.heatWaterTarget = b.bits(18, 0, 7);
        d.waterIn = b[19];
        d.waterOut = b[20];
        d.heatWater = b[21];
        if (kind == kWHU) {
            d.heaterOut = b[23];
            break;
        }
        d.fourWay = b.bit(15, 0);
        d.hotGas = b.bit(16, 2);
        d.fanHeatSink = b.bit(16, 1);
        d.sumpHeater = b.bit(16, 0);
        d.cascadeError = b[22];
        d.highPressure = b[23];
        d.lowPressure = b[24];
        d.suction = b[25];
        d.discharge = b[26];
        d.inputCurrent = b[27];
        d.compCurrent = b[28];
        d.compVoltage = b[29];
        d.compTarget = b[30];
        d.compTrace = b[31];
        d.eev = b[32];
        d.heatSink = b[33];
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
    return IsModelType({33}) ? kIdu4Tank : kIdu4;
}

void PrtcIdu4::PostLine(int n)
{
    const IDU_ROW& row = m_Row[n];
    // A unit that heats water and a room at once.
    const bool both =
        row.run && (row.mode & 3) == 3 && (row.kind == kWHU || row.kind == kCASCADE) && IsModelType({32, 33, 35, 37});
    PostName(n, row.error ? kAlert : kNormal);
    PostColumn(n, 2, kCapacity, D(row.capacity));
    PostMode(n, both ? 2 : row.run ? row.mode : 0, row.run ? row.fan : 0);
    SetOlderStatus(n, both);
    PostColumn(n, 5, 10, D(row.eev));
    PostTemperatures(n, IsModelType({7, 21, 25, 35, 36}));
    PostKindAndCount(n);

    g_IduStatus[n].nCentral = row.central;
    if (g_Setup.bIduLink)
        PostColumn(n, 12, kNumber, {Format("%x%x", row.central >> 4, row.central & 15)});
    else
        PostColumn(n, 12, kNumber, {Format("%x", row.central)});
    PostColumn(n, 13, kNumber, D(row.error));
    if (ShowsHumidity())
        PostColumn(n, 14, 1, row.marker == 0x12 && row.kind == kOrdinary ? D(row.humidity) : Cell{"-"}, 1);
    if (ShowsGapTarget())
        PostColumn(n, 15, kDifference, D(row.gapTarget));
    BlankSilentLine(n, kLiteral);
    TellErrors(n, true);
}
