#include "decoders/sections/GhpEmergency.h"

#include "decoders/sections/OduCommon.h"

// Command code 14, steps and limits of the controls. The indoor-unit line does not carry them.
//    4      0-3 operation, 4-7 state
//    5      step of the oil return
//    6-7    speed target of the system, low byte first
//    8      0 change of the 4-way valve, 1-3 oil limit of the three units
//    9-11   compressor: step, limit, limit of the stage
//   12-16   steps: hot gas, receiver, indoor units 1 to 3
//   18-38   7 bytes a unit:
//             0, 1  fan: step, limit
//             2-6   valves: main, plate heat exchanger, subcooling, 3-way of that exchanger, 3-way of the engine;
//                   0-3 step, 4-5 at its lower limit, 6-7 at its upper limit

namespace
{
struct View {
    const GhpEmergency& system;
    const GhpEmergency::Unit& o;
    const GhpEmergency::FromMain& main;
};

enum Valve { kEev, kPlateEev, kSubcoolEev, kPlate3Way, kEngine3Way };

template <Valve V>
Cell Step(const View& v)
{
    return OduLinkOnly(D(v.o.valve[V] & 0x0F));
}

template <Valve V>
Cell Lower(const View& v)
{
    return OduLinkOnly(D(v.o.valve[V] >> 4 & 3));
}

template <Valve V>
Cell Upper(const View& v)
{
    return OduLinkOnly(D(v.o.valve[V] >> 6));
}

Cell Told(int value)
{
    return OduLinkOnly(D(value));
}

constexpr Table kTable{Group::Emergency};
constexpr int kSystem = 2; // the column

// clang-format off
constexpr Row<View> kRows[] = {
    {1, "TXT_PC_CONTROL",                       kText,   [](const View&) { return Cell{ControlText({})}; }, kSystem}, // it confirms nothing
    {1, "TXT_INV1_DSH_TRACE",                   kKelvin, [](const View& v) { return F1(v.main.dischargeSuperheat[0]); }},
    {1, "TXT_INV2_DSH_TRACE",                   kKelvin, [](const View& v) { return F1(v.main.dischargeSuperheat[1]); }},
    {1, "TXT_EMERGENCY_RUNNNING_STATE",         kWhole,  [](const View& v) { return Told(v.system.state); },           kSystem},
    {1, "TXT_EMERGENCY_RUNNNING_OPER",          kWhole,  [](const View& v) { return Told(v.system.operation); },       kSystem},
    {1, "TXT_EMERGENCY_STEP_OIL_RETURN",        kWhole,  [](const View& v) { return Told(v.system.oilReturnStep); },   kSystem},
    {1, "TXT_EMERGENCY_SYSTEM_RPM_TGT",         kRpm,    [](const View& v) { return Told(v.system.speedTarget); },     kSystem},
    {1, "TXT_EMERGENCY_STEP_CONTROL_COMP",      kWhole,  [](const View& v) { return Told(v.system.compressorStep); },  kSystem},
    {1, "TXT_EMERGENCY_LIMITED_MINMAX_COMP",    kWhole,  [](const View& v) { return Told(v.system.compressorLimit); }, kSystem},
    {1, "TXT_EMERGENCY_LIMITED_STAGE_COMP",     kWhole,  [](const View& v) { return Told(v.system.stageLimit); },      kSystem},
    {1, "TXT_EMERGENCY_STEP_CONTROL_HOTGAS",    kWhole,  [](const View& v) { return Told(v.system.hotGasStep); },      kSystem},
    {1, "TXT_EMERGENCY_STEP_CONTROL_REC",       kWhole,  [](const View& v) { return Told(v.system.receiverStep); },    kSystem},
    {1, "TXT_EMERGENCY_STEP_CONTROL_IDU",       kWhole,  [](const View& v) { return Told(v.system.iduStep[0]); },      kSystem},
    {1, "TXT_EMERGENCY_STEP_CONTROL_IDU2",      kWhole,  [](const View& v) { return Told(v.system.iduStep[1]); },      kSystem},
    {1, "TXT_EMERGENCY_STEP_CONTROL_IDU3",      kWhole,  [](const View& v) { return Told(v.system.iduStep[2]); },      kSystem},
    {1, "TXT_EMERGENCY_CHANGE_4WAY",            kLamp,   [](const View& v) { return Told(v.system.change4Way); },      kSystem},
    {1, "TXT_EMERGENCY_LIMITED_OIL",            kLamp,   [](const View& v) { return Told(v.o.oilLimit); }},
    {1, "TXT_EMERGENCY_STEP_CONTROL_FAN",       kWhole,  [](const View& v) { return Told(v.o.fanStep); }},
    {1, "TXT_EMERGENCY_LIMITED_MINMAX_FAN",     kWhole,  [](const View& v) { return Told(v.o.fanLimit); }},
    {1, "TXT_EMERGENCY_STEP_CONTROL_EEV",       kPulses, Step<kEev>},
    {1, "TXT_EMERGENCY_LIMITED_MIN_EEV",        kPulses, Lower<kEev>},
    {1, "TXT_EMERGENCY_LIMITED_MAX_EEV",        kPulses, Upper<kEev>},
    {1, "TXT_EMERGENCY_STEP_CONTROL_PHEX",      kPulses, Step<kPlateEev>},
    {1, "TXT_EMERGENCY_LIMITED_MIN_PHEX",       kPulses, Lower<kPlateEev>},
    {1, "TXT_EMERGENCY_LIMITED_MAX_PHEX",       kPulses, Upper<kPlateEev>},
    {1, "TXT_EMERGENCY_STEP_CONTROL_SC_EEV",    kPulses, Step<kSubcoolEev>},
    {1, "TXT_EMERGENCY_LIMITED_MIN_SC_EEV",     kPulses, Lower<kSubcoolEev>},
    {1, "TXT_EMERGENCY_LIMITED_MAX_SC_EEV",     kPulses, Upper<kSubcoolEev>},
    {1, "TXT_EMERGENCY_STEP_CONTROL_PHEX_3WAY", kPulses, Step<kPlate3Way>},
    {1, "TXT_EMERGENCY_LIMITED_MIN_PHEX_3WAY",  kPulses, Lower<kPlate3Way>},
    {1, "TXT_EMERGENCY_LIMITED_MAX_PHEX_3WAY",  kPulses, Upper<kPlate3Way>},
    {1, "TXT_EMERGENCY_STEP_CONTROL_ENG_3WAY",  kPulses, Step<kEngine3Way>},
    {1, "TXT_EMERGENCY_LIMITED_MIN_ENG_3WAY",   kPulses, Lower<kEngine3Way>},
    {1, "TXT_EMERGENCY_LIMITED_MAX_ENG_3WAY",   kPulses, Upper<kEngine3Way>},
    {1, "TXT_EMERGENCY_PHEX_SH_TARGETTING",     Unflagged(kKelvin), [](const View& v) { return Tenths(v.main.plateSuperheatTarget); }},
    {1, "TXT_COMP_STAGE_TGT",                   kStage,  [](const View& v) { return D(v.main.stageTarget); }},
};
// clang-format on
} // namespace

void GhpEmergency::Decode(FrameBytes b)
{
    operation = b.bits(4, 0, 4);
    state = b.bits(4, 4, 4);
    oilReturnStep = b[5];
    speedTarget = b.u16(6);
    change4Way = b.bit(8, 0);
    compressorStep = b[9];
    compressorLimit = b[10];
    stageLimit = b[11];
    hotGasStep = b[12];
    receiverStep = b[13];
    for (int i = 0; i < 3; ++i)
        iduStep[i] = b[14 + i];
    for (int n = 0; n < kUnits; ++n) {
        const FrameBytes u = b.From(18 + 7 * n);
        units[n] = {b.bit(8, 1 + n) != 0, u[0], u[1], {u[2], u[3], u[4], u[5], u[6]}};
    }
}

void GhpEmergency::PostLabels()
{
    ::PostLabels(kTable, kRows, 1);
}

void GhpEmergency::Post(int unit, const FromMain& main) const
{
    if (unit < kUnits)
        PostValues(kTable, kRows, 1, 2 + unit, View{*this, units[unit], main});
}
