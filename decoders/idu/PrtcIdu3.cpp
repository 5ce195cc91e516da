#include "decoders/idu/PrtcIdu3.h"

#include "platform/core/Text.h"
#include "proto/SystemState.h"

// The page of one unit on the outdoor-unit link. Its frame on the indoor-unit line: IduDecoder.cpp.
//
//   byte   main page                                              auxiliary page (AWHP, CASCADE)
//   0      6-7 error (middle bits)
//   1      0 cooling, 1 heating, 2 conditions now, 3 runs,
//          4-5 fan, 6-7 error (low bits)
//   2      capacity code
//   3      valve, low byte                                        own valve
//   4      0-3 valve, high bits; 4-5 type of the page (0: main);  the same
//          6-7 kind (low bits)
//   5      air, low byte                                          high pressure
//   6, 7   pipe inlet, pipe outlet                                low pressure; target of the compressor
//   8      address of the central control                         speed of the compressor
//   9      5-6 kind (high bits), 7 error (high bit)               the same
//   10     7 pump, 6 flow switch, 5 relay 1, 4 relay 2,
//          3 three-way, 2 two-way, 0 four-way valve
//   11     6 fan coil, 5 heater, 4 heats water, 2 hot gas,        own error
//          1 fan of the heat sink, 0 sump heater
//   12     hot water                                              current of the compressor
//   13     water inlet                                            its voltage
//   14     water outlet; outdoor air (DXC);
//          0-3 air, high bits (SHOWCASE)
//   15     heat sink; return air (DXC); suction (FAU)             discharge

namespace
{
int KindOf(FrameBytes b)
{
    return b.bits(4, 6, 2) | b.bits(9, 5, 2) << 2;
}

bool IsMainPage(FrameBytes b)
{
    return b.bits(4, 4, 2) == 0;
}
} // namespace

PrtcIdu3::PrtcIdu3() : IduDecoder("PrtcIdu3")
{
    SetIDUMultiLang();
}

void PrtcIdu3::DecodeIduRow(FrameBytes b, int number)
{
    if (g_Setup.bIduLink) {
        // The line carries the upper 8 of the 12 bits that a showcase measures.
        if (const int n = DecodeLineRow(b); n && m_Row[n].kind == kSHOWCASE)
            m_Row[n].air = Times(m_Row[n].air, 16);
        return;
    }
    if (!IsUnit(number) || !IsMainPage(b))
        return;
    IDU_ROW& row = Reports(number, KindOf(b), b.Any(1, 7));
    row.mode = b.bits(1, 0, 3);
    row.run = b.bit(1, 3);
    row.fan = b.bits(1, 4, 2);
    row.capacity = b[2];
    row.eev = b[3] | b.bits(4, 0, 4) << 8;
    row.air = b[5] | (row.kind == kSHOWCASE ? b.bits(14, 0, 4) << 8 : 0);
    row.pipeIn = b[6];
    row.pipeOut = b[7];
    row.error = b.bits(1, 6, 2) | b.bits(0, 6, 2) << 2 | b.bit(9, 7) << 4;
    row.central = b[8];
}

void PrtcIdu3::DecodeIduDetail(FrameBytes b, int number)
{
    if (g_Setup.bIduLink) {
        // Only the outdoor unit reports these two.
        if (const int n = DecodeLineDetail(b))
            m_Detail[n].fanHeatSink = m_Detail[n].sumpHeater = 0;
        return;
    }
    if (!IsUnit(number))
        return;
    IDU_DETAIL& d = m_Detail[number];
    const int kind = KindOf(b);

    switch (kind) {
    case kDXC:
        d.outdoorAir = b[14];
        d.returnAir = b[15];
        break;
    case kFAU:
        d.suction = b[15];
        break;
    case kWHU:
    case kCASCADE:
    case kAWHP:
        if (IsMainPage(b) || kind == kWHU) {
            DecodeWaterSwitches(d, b.From(10), kind);
            d.heatWater = b[12];
            d.waterIn = b[13];
            d.waterOut = b[14];
            if (kind != kWHU)
                d.heatSink = b[15];
        } else {
            d.auxiliary = true;
            d.eev = b[3];
            d.highPressure = b[5];
            d.lowPressure = b[6];
            d.compTarget = b[7];
            d.compTrace = b[8];
            d.cascadeError = b[11];
            d.compCurrent = b[12];
            d.compVoltage = b[13];
            d.discharge = b[15];
        }
        break;
    default:
        break;
    }
}

void PrtcIdu3::DecodeIduCommPage(FrameBytes b, int first)
{
    CopyCounts(b, 1, first, first + 14);
}

void PrtcIdu3::PostLine(int n)
{
    const IDU_ROW& row = m_Row[n];
    const bool showcase = row.kind == kSHOWCASE;
    PostName(n, row.error ? kAlert : kNormal);
    // The 1 asks for the ratings of the showcases.
    PostColumn(n, kCapacityColumn, kCapacity, D(row.capacity, showcase ? 1 : 0));
    PostOlderMode(n, g_Setup.bIduLink && HeatsBoth(row)); // seen on the indoor-unit line alone
    PostColumn(n, kValveColumn, 10, IfKnown(row.eev));
    if (showcase && row.HasMeasured()) {
        const auto air = Derive([&] {
            const bool inRange = row.air >= kShowcaseAirFirst && row.air <= kShowcaseAirLast;
            return inRange ? g_ShowcaseAirSensorTable[row.air] / 10.0f : m_cSensor.m_aIduAux[row.air / 16];
        });
        PostTemperatures(n, air, At(m_cSensor.m_aIduPipe, row.pipeIn), At(m_cSensor.m_aIduPipe, row.pipeOut), F1);
    } else {
        PostTemperatures(n);
    }
    PostKindAndCount(n);
    PostColumn(n, kCentralColumn, kNumber, {Format("%02x", unsigned(row.central))});
    PostColumn(n, kErrorColumn, kNumber, D(row.error));
    BlankSilentLine(n, kNumber);
    TellErrors(n, true);
}
