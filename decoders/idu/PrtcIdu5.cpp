#include "decoders/idu/PrtcIdu5.h"

#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

#include <cmath>

// The frame of one unit, command code 41 of the outdoor-unit link. Its frame on the indoor-unit line: IduDecoder.cpp.
//
//   byte
//   4      address
//   5      0 newer capacity codes, 5 air conditioning (DXC), 7 lock
//   6      kind
//   7      0 cooling, 1 heating, 2 conditions now, 3 runs (DXC: ventilation), 4-5 fan
//   8, 9   capacity: factor of the single packages with an indoor fan, code
//   10, 11 valve, low byte first
//   12-14  air, pipe inlet, pipe outlet
//   15, 16 humidity, error
//   18, 19 address of the central control, gap target (bit 7: sign)
//
//          DXC, FAU                  SHOWCASE
//   20     outdoor air, suction
//   21     return air                0 runs, 1 refrigerates, 2 defrosts
//   22                               0, 2, 3, 4 errors, 1 trouble defrosting
//   23                               type of the controller
//   24-35                            air, pipe inlet, pipe outlet, target, thermo difference, defrost: high byte first,
//                                    0.1 degrees C
//
//          WHU, CASCADE: from byte 20 on as in IduDecoder.cpp

PrtcIdu5::PrtcIdu5() : IduDecoder("PrtcIdu5")
{
    SetIDUMultiLang();
}

void PrtcIdu5::SetIDUMultiLang() const
{
    PostColumnLabels();
    PostLabel({Section::IndoorUnits}, kHumidityColumn, kWhole, "TXT_OUT_HUMIDITY");
    PostLabel({Section::IndoorUnits}, kLockColumn, kWhole, "TXT_IDU_LOCK");
}

void PrtcIdu5::DecodeIduRow(FrameBytes b)
{
    if (g_Setup.bIduLink) {
        if (const int n = DecodeLineRow(b))
            m_Row[n].lock = b.bit(10, 7);
        return;
    }
    const int n = b[4];
    if (!IsUnit(n))
        return;
    IDU_ROW& row = Reports(n, b[6], b.Any(6, 9));
    NoteCapacityCodes(n, b.bit(5, 0));
    row.lock = b.bit(5, 7);
    row.mode = b.bits(7, 0, 3);
    row.run = b.bit(7, 3);
    row.fan = b.bits(7, 4, 2);
    row.factor = b[8];
    row.capacity = b[9];
    row.eev = b.u16(10);
    row.air = b[12];
    row.pipeIn = b[13];
    row.pipeOut = b[14];
    row.humidity = b[15];
    row.error = b[16];
    row.central = b[18];
}

void PrtcIdu5::DecodeIduDetail(FrameBytes b)
{
    if (g_Setup.bIduLink) {
        DecodeLineDetail(b);
        return;
    }
    const int n = b[4];
    if (!IsUnit(n))
        return;
    IDU_DETAIL& d = m_Detail[n];
    const int kind = b.bits(6, 0, 4);
    d.error = b[16];
    d.gapTarget = SignAndMagnitude(b[19]);

    switch (kind) {
    case kDXC:
        m_Row[n].run = d.aircon = b.bit(5, 5);
        d.vent = b.bit(7, 3);
        d.outdoorAir = b[20];
        d.returnAir = b[21];
        break;
    case kFAU:
        d.suction = b[20];
        break;
    case kWHU:
    case kCASCADE:
        DecodeWaterUnit(d, b.From(20), kind);
        if (kind == kWHU)
            d.heaterOut = b[27];
        break;
    case kSHOWCASE:
        DecodeShowcase(b, n);
        break;
    default:
        break;
    }
}

void PrtcIdu5::DecodeShowcase(FrameBytes b, int n)
{
    IDU_ROW& row = m_Row[n];
    IDU_DETAIL& d = m_Detail[n];
    d.operation = b.bit(21, 0);
    d.refrigeration = b.bit(21, 1);
    d.defrost = b.bit(21, 2);
    d.troubleDefrosting = b.bit(22, 1);
    d.controller = b[23];
    d.airTemp = b.s16be(24);
    d.pipeInTemp = b.s16be(26);
    d.pipeOutTemp = b.s16be(28);
    d.targetTemp = b.s16be(30);
    d.thermoGap = b.s16be(32);
    d.defrostTemp = b.s16be(34);
    // The line of the unit shows its temperatures as all others do.
    row.air = FindSensorCode(d.airTemp / 10.0, g_IduAirSensorTable, d.controller);
    row.pipeIn = FindSensorCode(d.pipeInTemp / 10.0, g_IduPipeSensorTable, d.controller);
    row.pipeOut = FindSensorCode(d.pipeOutTemp / 10.0, g_IduPipeSensorTable, d.controller);
    if (b.bit(22, 4))
        d.error = 5;
    else if (b.bit(22, 0))
        d.error = 1;
    else if (b.bit(22, 2))
        d.error = 2;
    else if (b.bit(22, 3))
        d.error = 6;
}

// Two pages a showcase.
//
//   byte   odd index                                          even index
//   0      address                                            address
//   1      type of the controller                             1, 2 pipe inlet (high byte first, 0.1 degrees C)
//   2      address of the central control
//   3      3 runs, 1 refrigerates, 2 defrosts, 0 trouble      3, 4 pipe outlet
//   4      gap target (bit 7: sign)
//   5, 6   air                                                valve, high byte first
//   7      7, 8 defrost                                       error
//   8                                                         8, 9 target
//   9      fan                                                10, 11 thermo difference
void PrtcIdu5::DecodeShowcasePage(FrameBytes b, int index)
{
    const int n = b[0];
    if (!IsUnit(n))
        return;
    IDU_ROW& row = m_Row[n];
    IDU_DETAIL& d = m_Detail[n];
    if (index % 2 != 0) {
        Reports(n, kSHOWCASE, b.Any(1, 9));
        d.controller = b[1];
        row.central = b[2];
        d.operation = b.bit(3, 3);
        d.refrigeration = b.bit(3, 1);
        d.defrost = b.bit(3, 2);
        d.troubleDefrosting = b.bit(3, 0);
        d.gapTarget = SignAndMagnitude(b[4]);
        d.airTemp = b.s16be(5);
        d.defrostTemp = b.s16be(7);
        row.fan = b[9];
    } else {
        d.pipeInTemp = b.s16be(1);
        d.pipeOutTemp = b.s16be(3);
        row.eev = b.u16be(5);
        row.error = d.error = b[7];
        d.targetTemp = b.s16be(8);
        d.thermoGap = b.s16be(10);
    }
}

int FindSensorCode(double temperature, const Curve<double, 256>& table, int controller)
{
    // Nothing is connected.
    if (temperature == 0 && (controller == 0 || (controller == 11 && &table == &g_IduPipeSensorTable)))
        return 0;
    // Every sixteenth code, then the next one; near the temperature a sweep goes on with the neighbour of a code.
    // Where two codes are as near, the order of the search decides.
    double best = 300;
    int result = 0;
    for (int low = 0; low < 16; ++low) {
        const bool up = low % 2 == 0;
        for (int step = 0; step < 16; ++step) {
            const int high = up ? step : 15 - step;
            for (int code; (code = 16 * high + low) <= 255;) {
                const double distance = std::fabs(table[code] - temperature);
                if (distance > best)
                    break;
                best = distance;
                result = code;
                if (distance > 3)
                    break;
                ++low;
            }
        }
        if (best <= 0.05)
            break;
    }
    return result;
}

void PrtcIdu5::DecodeIduCommList(FrameBytes b)
{
    CopyCounts(b, 4, 1, g_System.UnitOfIDU);
}

SpecialVariant PrtcIdu5::Variant() const
{
    if (!IsModelType({Type::SystemBoiler}))
        return kIdu5;
    return EqualNoCase(g_Setup.Ref, "R134A") ? kBoilerR134A : kBoiler;
}

void PrtcIdu5::PostLine(int n)
{
    IDU_ROW& row = m_Row[n];
    const IDU_DETAIL& d = m_Detail[n];
    IDU_STATUS& status = g_IduStatus[n];
    int& whileStopped = g_IDUCommand[n - 1].nCurMode;
    const bool gasHeatPump = CurrentModel().Has(Feature::Engine);
    const bool showcases = IsModelType({Type::CDU2, Type::CDU_R});

    PostName(n, row.error ? kAlert : kNormal);
    PostColumn(n, kCapacityColumn, kCapacity,
               D(IsModelType({Type::Davedu, Type::Vizudi}) ? row.capacity * row.factor : row.capacity));

    if (showcases || IsModelType({Type::VantaCDU})) {
        row.mode = !d.operation ? 0 : d.defrost ? 7 : 1 | d.refrigeration << 2;
        status.nMode = row.mode & 4 ? row.mode & 3 : 0;
        status.nFan = row.fan;
        whileStopped = row.mode & 3;
        NoteRunMode(n, d.operation ? IduMode::Cool : IduMode::Stop);
        PostMode(n, row.mode, !showcases ? row.fan : row.fan == 1 ? 3 : 0);
    } else if (!row.run) {
        status.nMode = status.nFan = 0;
        whileStopped = gasHeatPump ? 5 : 0;
        NoteRunMode(n, IduMode::Stop);
        PostMode(n, 0, 0);
    } else {
        const bool both = HeatsBoth(row);
        constexpr int kGasHeatPumpMode[] = {5, 0, 4, 2};
        status.nMode = row.mode & 4 && !both ? row.mode & 3 : 0;
        status.nFan = row.fan;
        whileStopped = gasHeatPump ? kGasHeatPumpMode[row.mode & 3] : row.mode & 3;
        NoteRunMode(n, both ? IduMode::Heat : IduMode(row.mode & 3));
        PostMode(n, both ? 2 : row.mode, row.fan);
    }

    PostColumn(n, kValveColumn, 10, IfKnown(row.eev));
    if (showcases) {
        const auto degrees = [](Reported<int> tenths) { return Derive([&] { return tenths / 10.0f; }); };
        PostTemperatures(n, degrees(d.airTemp), degrees(d.pipeInTemp), degrees(d.pipeOutTemp));
    } else {
        PostTemperatures(n);
    }
    PostKindAndCount(n);

    status.nCentral = row.central;
    const bool decimal = CurrentModel().protocol.kind == ProtocolKind::VantaJorin;
    PostColumn(n, kCentralColumn, kNumber,
               {Format(g_Setup.bIduLink ? "%02x"
                       : decimal        ? "%u"
                                        : "%x",
                       unsigned(row.central))});
    PostColumn(n, kErrorColumn, kNumber, D(row.error));
    PostColumn(n, kHumidityColumn, 1, IfKnown(row.humidity), 1);
    PostColumn(n, kLockColumn, 1, IfKnown(row.lock));
    BlankSilentLine(n, kLiteral);
    TellErrors(n, false);
}
