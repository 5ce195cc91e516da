#include "decoders/odu/PrtcNerit4.h"

#include "decoders/sections/UnitInfo.h"
#include "proto/FrameCodes.h"
#include "proto/IduOrders.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"

// Page of an outdoor unit. Most of its bytes: OneInverterUnit in Page14Decoder.h. The water-source unit's own:
//   17      0 hot gas, 4 check solenoid (with heat recovery)
//   18      4 cooling fan, 5 flow switch; solenoids: 6 DDC, 7 220 V
//   19      0 oil level
//   22      subcooling valve, 8 pulses
//   33      source water out, at the place of the heat exchanger
//   37-39   subcooling pipe out, liquid pipe, pipes of the indoor units
//
// On the indoor-unit line the second page has bytes 17 to 19 in 2 to 4, and in bits 0-4 of byte 17 the number of
// heat-recovery units.
//
// Miscellaneous page: the rows of kMisc. Operating times from byte 3 on (an indoor unit: its address, and from byte 5
// on) and serial number: UnitInfo.h. Heat-recovery units: HeatRecovery.cpp.

using namespace page14;

namespace
{
enum : unsigned { kRecovery = PrtcNerit4::kPrtcNerit4Kadri, kBoth = kRecovery | PrtcNerit4::kPrtcNerit4 };

using View = UnitView<Nerit4Unit>;

// clang-format off
// Recordings know a row by its number: a new one goes behind the last.
constexpr Row<View> kOnOffRows[] = {
    {kBoth,     "TXT_4WAY",             kLamp,         [](const View& v) { return D(v.o.fourWay); }},
    {kBoth,     "TXT_HOTGAS",           kLamp,         [](const View& v) { return D(v.o.hotGas); }},
    {kBoth,     "TXT_INV1_HEATER",      Shaded(kLamp), [](const View& v) { return D(v.o.heater); }},
    {kBoth,     "TXT_FAN_RADIATE_HEAT", kLamp,         [](const View& v) { return D(v.o.coolingFan); }},
    {kBoth,     "TXT_SIDU_FLOW_SW",     kLamp,         [](const View& v) { return D(v.o.flowSwitch); }},
    {kBoth,     "TXT_SOL_DDC",          kLamp,         [](const View& v) { return D(v.o.solenoidDdc); }},
    {kBoth,     "TXT_SOL_220",          kLamp,         [](const View& v) { return D(v.o.solenoid220); }},
    {kRecovery, "TXT_SOL_CHK",          kLamp,         [](const View& v) { return D(v.o.solenoidCheck); }},
    {kBoth,     "TXT_COMP1_OIL_LEVEL",  kLamp,         [](const View& v) { return D(v.o.oilLevel); }},
};

constexpr Row<View> kActuators[] = {
    {kBoth, "TXT_INV1_TARGETTING", Shaded(kHertz), [](const View& v) { return v.o.Inverter(v.o.inverterTarget); }},
    {kBoth, "TXT_INV1_TRACE",      Shaded(kHertz), [](const View& v) { return v.o.Inverter(v.o.inverterTrace); }},
    {kBoth, "TXT_MAIN_EEV",        kPulses,        [](const View& v) { return D(v.o.mainEev); }},
    {kBoth, "TXT_SC_EEV",          kPulses,        [](const View& v) { return D(v.o.subcoolEev); }},
};

constexpr Row<View> kSensors[] = {
    {kBoth, "TXT_AIR_TEMP",                 kCelsius,         [](const View& v) { return v.Air(v.o.air); }},
    {kBoth, "TXT_SUCTION_TEMP",             kCelsius,         [](const View& v) { return v.Suction(); }},
    {kBoth, "TXT_CONDENSING_TEMP",          Shaded(kCelsius), [](const View& v) { return v.Condensing(); }},
    {kBoth, "TXT_EVAPORATING_TEMP",         Shaded(kCelsius), [](const View& v) { return v.Evaporating(); }},
    {kBoth, "TXT_INV1_DISCHARGE_TEMP",      kCelsius,         [](const View& v) { return v.Discharge(v.o.discharge); }},
    {kBoth, "TXT_SC_PIPE_LIQUID_PIPE_TEMP", Shaded(kCelsius), [](const View& v) { return v.Pipe(v.o.liquidPipe); }},
    {kBoth, "TXT_SC_PIPE_OUT_TEMP",         kCelsius,         [](const View& v) { return v.Pipe(v.o.subcoolOut); }},
    {kBoth, "TXT_HEAT_RESOURCE_TEMP_OUT",   kCelsius,         [](const View& v) { return v.Pipe(v.o.exchanger); }},
    {kBoth, "TXT_INV1_IPM_TEMP",            kCelsius,         [](const View& v) { return D(v.o.ipm); }},
};

constexpr Row<View> kElectric[] = {
    {kBoth, "TXT_INV1_INPUT_Current",           kAmperes,         [](const View& v) { return F1(v.o.inputCurrent / 5.0); }},
    {kBoth, "TXT_INV1_INPUT_VOLTAGE",           Shaded(kVolts),   [](const View& v) { return D(v.o.inputVoltage); }},
    {kBoth, "TXT_INV1_FREQUENCY_INPUT_VOLTAGE", kHertz,           [](const View& v) { return D(v.o.inputFrequency); }},
    {kBoth, "TXT_INV1_UP_CURRENT",              Shaded(kAmperes), [](const View& v) { return F1(v.o.upCurrent / 5.0); }},
    {kBoth, "TXT_INV1_DC_LINK_VOLTAGE",         kVolts,           [](const View& v) { return D(v.o.dcLink); }},
};

constexpr Row<View> kEmergency[] = {
    {kBoth, "TXT_INV1_DSH_TRACE",               kKelvin, [](const View& v) { return v.DischargeSuperheat(v.o.discharge, Measure::kNoFlag); }},
    {kBoth, "TXT_EMERGENCY_POWER_RELAY1",       kLamp,   [](const View& v) { return D(v.o.powerRelay); }},
    {kBoth, "TXT_EMERGENCY_PFC1_CONTROL",       kLamp,   [](const View& v) { return D(v.o.pfc); }},
    {kBoth, "TXT_EMERGENCY_COMP1_OVER_LIMITED", kFault,  [](const View& v) { return D(v.o.limits.overload); }},
    {kBoth, "TXT_EMERGENCY_IPM_LIMITED1",       kFault,  [](const View& v) { return D(v.o.limits.temperature); }},
    {kBoth, "TXT_EMERGENCY_INPUT_CURRENT1",     kFault,  [](const View& v) { return D(v.o.limits.current); }},
    {kBoth, "TXT_EMERGENCY_INPUT_VOLTAGE1",     kFault,  [](const View& v) { return D(v.o.limits.voltage); }},
};

constexpr Row<FrameBytes> kMisc[] = {
    {1, "TXT_EMERGENCY_STEP_COMP_CONTROL",       kWhole,   MiscByte<3>},
    {1, "TXT_EMERGENCY_STEP_EEV_CONTROL",        kWhole,   MiscByte<5>},
    {1, "TXT_EMERGENCY_STEP_SCEEV_CONTROL",      kWhole,   MiscByte<6>},
    {1, "TXT_EMERGENCY_CHANGE_4WAY",             kLamp,    MiscBit<7, 3>},
    {1, "TXT_OIL_RETURN",                        kLamp,    MiscBit<7, 0>},
    {1, "TXT_EMERGENCY_TEMP_DISCHARGE_COMP_TGT", kCelsius, MiscByte<8>},
    {1, "TXT_EMERGENCY_STEP_ODU_CONTROL",        kWhole,   MiscByte<10>},
    {1, "TXT_EMERGENCY_STEP_IDU_CONTROL",        kWhole,   MiscByte<9>},
    {1, "TXT_EMERGENCY_COMP1_STOP_COND",         kWhole,   MiscByte<11>},
    {1, "TXT_EMERGENCY_COMP2_STOP_COND",         kWhole,   MiscByte<12>},
    {1, "TXT_PC_CONTROL",                        kLamp,    MiscBit<7, 7>},
};

constexpr PlacedRows<View> kTables[] = {
    {{Section::OnOff}, kOnOffRows}, {{Section::Actuators}, kActuators}, {{Section::Sensors}, kSensors},
    {{Section::Sensors, 2}, kElectric}, {{Group::Emergency}, kEmergency},
};
// clang-format on
} // namespace

void Nerit4Unit::DecodeSwitches(FrameBytes b)
{
    hotGas = b.bit(0, 0);
    solenoidCheck = b.bit(0, 4);
    coolingFan = b.bit(1, 4);
    flowSwitch = b.bit(1, 5);
    solenoidDdc = b.bit(1, 6);
    solenoid220 = b.bit(1, 7);
    oilLevel = b.bit(2, 0);
}

PrtcNerit4::PrtcNerit4(Model model)
    : Page14Decoder({model == kPrtcNerit4 ? "PrtcNerit4" : "PrtcNerit4Kadri", &CSensorTable::BuildGen4}), m_model(model)
{
    PostTargetLabels();
    if (model == kPrtcNerit4Kadri)
        m_hru.emplace(4).SetHRUMultiLang();
    PostLabels(kTables, model);
    PostLimitLabels();
    SetMiscRows(std::size(kEmergency) + 1, kMisc);
    PostGraphPresets({"11010401, 11020405, 41020209", "11010401, 11020405, 41020202",
                      "11030401, 41030207, 51050202, 51020204", "11040407, 11030605, 41040204, 31020208", kIduGraph});
}

// ---- Pages

void PrtcNerit4::DecodeOduPage(FrameBytes frame, int page)
{
    Page14Decoder::DecodeOduPage(frame, page);
    if (page == DecoderPage(kSystem))
        g_IduOpTimeCount = LastIdu(frame[kIduCountPlace]);
    else if (page == DecoderPage(kOduTimes))
        SetODUOpTimeData(frame.From(3));
    else if (page == DecoderPage(kIduTimes))
        SetIDUOpTimeData(frame[3], frame.From(5));
    else if (page == DecoderPage(kOduSerial))
        SetODUSerialNumberData(0, frame, 1);
    else if (m_hru && page == DecoderPage(kHruGen4))
        m_hru->DecodePage110(frame);
    else if (m_hru && page == DecoderPage(kHruGen5))
        m_hru->DecodePage111(frame);
}

void PrtcNerit4::DecodePage(FrameBytes frame, int page)
{
    if (m_hru && HeatRecovery::NumberAt(page))
        m_hru->DecodeLineFrame(frame);
    else
        Page14Decoder::DecodePage(frame, page);
}

void PrtcNerit4::DecodeUnitPage(FrameBytes b, int unit)
{
    Nerit4Unit& o = m_unit[unit];
    o.DecodeCommonData(b);
    o.DecodeSwitches(b.From(17));
    o.subcoolEev = b[22] * 8;
    o.exchanger = b[33];
    o.subcoolOut = b[37];
    o.liquidPipe = b[38];
    o.iduPipes = b[39];
}

void PrtcNerit4::DecodeLinePage(FrameBytes b, int unit, int kind)
{
    m_unit[unit].DecodeCommonLineData(b, kind);
    if (kind != 1)
        return;
    m_unit[unit].DecodeSwitches(b.From(2));
    if (m_hru)
        g_System.UnitOfHRU = std::min(b.bits(17, 0, 5), HeatRecovery::kUnits);
}

// ---- Items

void PrtcNerit4::SetParser(FrameBytes frame, int page, int)
{
    Page14Decoder::SetParser(frame, page);
    if (!m_hru)
        return;
    if (page == kAll)
        m_hru->SetHruSections();
    else if (g_Setup.bIduLink)
        m_hru->SetHruSection(HeatRecovery::NumberAt(page));
    else if (page == DecoderPage(kHruGen4) || page == DecoderPage(kHruGen5))
        m_hru->SetHruSection(HeatRecovery::NumberAt(frame[3]));
}

void PrtcNerit4::SetTargetSection() const
{
    PostTargets(TargetsFromCodes(m_unit, m_cMatch, m_cSensor), OduCount());
}

void PrtcNerit4::SetUnitSections(int unit) const
{
    const Nerit4Unit& o = m_unit[unit];
    PostValues(kTables, m_model, 2 + unit, View{o, m_cMatch, m_cSensor});
    PostLimits(unit, o.limits);

    ODU_STATUS& status = g_OduStatus[unit];
    status.nInverter[0] = o.inverterTrace;
    status.nMainEev = o.mainEev;
    status.nSubcoolEev = o.subcoolEev;
}
