#include "decoders/sections/QtcDecoder.h"

#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

#include <cmath>

// The codes that are not told here: FrameCodes.h.
//
// Command code 11. A frame of 53 bytes: OduVersion.cpp. Any other has 10 bytes a module from byte 6 on:
//    0-2    main software
//    3-5    EEPROM
//    9      extension
//
// Command code 13: byte 3 holds 100 + 4 x circuit + sub-page. As in Drives.cpp, and
//    7      trace: of the compressor in Hz, of the fan in steps of 10 a minute

namespace
{
struct QtcTargets : OduTargets {
    Reported<float> subcoolIn;
};

constexpr Table kTargetTable{Section::Targets};
constexpr unsigned kSharedTargets =
    kHighCell | kLowCell | kRatioCell | kSuperheatTargetCell | kSuperheatCell | kSubcoolingCell;
constexpr int kLoadGapLabel = 105, kLoadGapValue = 106;

// clang-format off
constexpr Pair<QtcTargets> kTargets[] = {
    {1, 1, 1, "TXT_HIGH_PRESSURE_TARGETTING", kKilopascal, Of::Each, [](const QtcTargets& t) { return D(t.highTarget); }},
    {1, 2, 1, "TXT_LOW_PRESSURE_TARGETTING",  kKilopascal, Of::Each, [](const QtcTargets& t) { return D(t.lowTarget); }},
    {1, 4, 1, "TXT_SCSH_TARGETTING",          kKelvin,     Of::Each, [](const QtcTargets& t) { return F1(t.subcoolTarget); }},
    {1, 4, 2, "TXT_SCSH_TRACE",               kKelvin,     Of::Each, [](const QtcTargets& t) { return F1(t.subcoolOut - t.subcoolIn); }},
};
// clang-format on
} // namespace

// ---- Records

void QtcCircuit::DecodeTargets(FrameBytes b)
{
    inverterTarget = b[5];
    fanTarget = b[6];
    highTarget = b.u10(7);
    lowTarget = b.u10(9);
    superheatTarget = b[11];
    subcoolTarget = b[12];
    error = b[13];
}

void QtcCircuit::DecodeStates(FrameBytes b, bool receiver)
{
    hotGas = b.bit(23, 0);
    heater = b.bit(23, 1);
    fourWay = b.bit(23, 2);
    receiverIn = receiver && b.bit(23, 5);
    receiverOut = receiver && !b.bit(23, 6);
}

void QtcCircuit::DecodeReadings(FrameBytes b)
{
    shellEev = b.u16(26);
    subcoolEev = b.u16(28);
    injectionEev = b.u16(30);
    high = b.u10(32);
    low = b.u10(34);
    suction = b.u10(36);
    discharge = b.u10(38);
    exchanger = b.u10(40);
    waterIn = b.u10(42);
    waterOut = b.u10(44);
    subcoolIn = b.u10(46);
    subcoolOut = b.u10(48);
    air = b.u10(50);
    liquidPipe = b.u10(52);
}

void QtcCircuit::DecodeDrivePage(FrameBytes b, int subPage)
{
    drives.Decode(b, subPage);
    (subPage < 2 ? m_inverter : m_fan) = subPage % 2;
    (subPage < 2 ? inverterTrace : fanTrace) = b[7];
}

void QtcModule::DecodeCommonData(FrameBytes b)
{
    number = b.bits(4, 0, 4);
    mode = b.bits(4, 4, 4);
    loadIn = b.u10(70);
    loadOut = b.u10(72);
    mostDrive = b[83];
}

Cell QtcInverter(const QtcCircuit& c, int circuit)
{
    return TargetAndTrace(c.inverterTarget, c.inverterTrace,
                          ActuatorColour(c.Inverter().alarm, g_OduForceMarks.aInverter[circuit]));
}

Cell QtcFanTrace(const QtcCircuit& c, int circuit)
{
    return D(c.fanTrace * 10, ActuatorColour(c.Fan().alarm, g_OduForceMarks.aFan[circuit]));
}

// ---- Pages

QtcDecoder::QtcDecoder(int mostModules, int circuits) : m_mostModules(mostModules), m_circuits(circuits)
{
    m_cSensor.BuildGen5();
}

void QtcDecoder::DecodeVersionPage(FrameBytes frame)
{
    for (int m = 0; m < kMostModules; ++m) {
        OduVersion& version = m_module[m].version;
        if (OduVersion::IsShortPage(frame)) {
            version.Decode(frame, m, true);
            continue;
        }
        const FrameBytes b = frame.From(6 + 10 * m);
        version = {{b[0], b[1], b[2]}, {b[3], b[4], b[5]}, b[9]};
    }
}

void QtcDecoder::DecodeCommandPage(FrameBytes frame, int code, int index)
{
    switch (code) {
    case kSubModel:
        ++g_IdentifyCount;
        DecodeModelPage();
        break;
    case kVersions:
        DecodeVersionPage(frame);
        break;
    case kMainPage:
        DecodeMainPage(frame, index);
        break;
    case kDrives:
        if (index >= 0 && index < 4 * int(m_circuit.size()))
            m_circuit[index / 4].DecodeDrivePage(frame, index % 4);
        break;
    case kEndOfCycle:
        m_control.DecodeStepControlPage(frame);
        break;
    case kEmergency:
        m_control.DecodeEmergencyPage(frame);
        break;
    default:
        CommandCodeDecoder::DecodeCommandPage(frame, code, index);
    }
}

// ---- Items

void QtcDecoder::PostFirstLabels() const
{
    PostTargetLabels(kSharedTargets);
    PostPairLabels(kTargetTable, kTargets, 1);
    PostLabel(kTargetTable, kLoadGapLabel, kKelvin, "TXT_LOAD_TEMP_GAP");
    m_idu.SetIDUMultiLang();
}

void QtcDecoder::PostLastLabels()
{
    PostLimitLabels();
    PostEmergencyUnitLabels(kChillerRows);
    if (!g_Setup.bIduLink)
        PostEmergencySystemLabels(kChillerRows);
}

void QtcDecoder::PostCommandPage(FrameBytes frame, int code, int index)
{
    switch (code) {
    case kVersions:
        SetModelSection();
        break;
    case kMainPage:
        if (index < 0 || index >= kMostModules)
            break;
        SetTargetSection();
        if (HasModule(index))
            SetModuleSections(index);
        SetModelSection();
        break;
    case kDrives:
        if (const int module = index / 8; index >= 0 && HasModule(module)) {
            SetSensorSection(module);
            SetLimitSection(module);
        }
        break;
    case kEndOfCycle:
    case kEmergency:
        if (HasModule(0))
            SetEmergencySection(0);
        break;
    case kAll:
        g_IdentifyCount = 0;
        PostEverything();
        break;
    default:
        break;
    }
    CommandCodeDecoder::PostCommandPage(frame, code, index);
}

// The chiller's own pages carry no readings on this line, and empty records are not shown as such.
void QtcDecoder::PostLinePage(int page)
{
    if (page == kAll)
        PostEverything();
    else if (page >= 0 && page < kModelPageEnd)
        PostModelLine(kNameLine, {CurrentModel().model});
    CommandCodeDecoder::PostLinePage(page);
}

void QtcDecoder::PostEverything()
{
    SetTargetSection();
    for (int m = 0; m < Modules(); ++m) {
        SetModuleSections(m);
        SetLimitSection(m);
    }
    SetModelSection();
}

void QtcDecoder::SetTargetSection() const
{
    const auto& pipe = m_cSensor.m_aPipe;
    std::array<OduTargets, 2 * kMostModules> shared;
    std::array<QtcTargets, 2 * kMostModules> own;
    const int count = Modules() * m_circuits;
    for (int n = 0; n < count; ++n) {
        const QtcCircuit& c = m_circuit[n];
        OduTargets& t = shared[n] = TargetsOf(c, m_cMatch, m_cSensor);
        t.liquidPipe = At(pipe, c.liquidPipe);
        own[n] = {t, At(pipe, c.subcoolIn)};
    }
    PostTargets(shared, count, kSharedTargets);
    PostPairs(kTargetTable, kTargets, 1, std::span<const QtcTargets>(own), count);

    auto gap = [&](int m) {
        return CellOf([&] { return F2(std::abs(pipe[m_module[m].loadOut] - pipe[m_module[m].loadIn])); }).text;
    };
    if (HasModule(0))
        PostCell(kTargetTable, kLoadGapValue, kKelvin.kind, {JoinUnits(Modules(), gap)});
}

void QtcDecoder::SetModuleSections(int module) const
{
    SetOnOffSection(module);
    SetActuatorSection(module);
    SetSensorSection(module);
    SetEmergencySection(module);
}

void QtcDecoder::SetStatusActuators(int circuit, const QtcCircuit& first, const QtcCircuit& second)
{
    ODU_STATUS &a = g_OduStatus[circuit], &b = g_OduStatus[circuit + 1];
    a.nInverter[0] = first.inverterTrace.Or(-1);
    a.nFan[0] = Times(first.fanTrace, 10).Or(-1);
    a.nMainEev = first.shellEev;
    a.nSubcoolEev = first.subcoolEev;
    a.nInjectionEev[0] = first.injectionEev;
    b.nInverter[1] = second.inverterTrace.Or(-1);
    b.nFan[1] = Times(second.fanTrace, 10).Or(-1);
    b.nSubEev = second.shellEev;
    b.nSubcoolEev = second.subcoolEev;
    b.nInjectionEev[1] = second.injectionEev;
}

void QtcDecoder::SetLimitSection(int module) const
{
    Limits limits = m_circuit[2 * module].drives.AnyLimit();
    limits |= m_circuit[2 * module + 1].drives.AnyLimit();
    PostLimits(module, limits);
}

void QtcDecoder::SetEmergencySection(int module) const
{
    const QtcCircuit& c = m_circuit[2 * module];
    const auto superheat =
        Derive([&] { return m_cSensor.m_aDischarge[c.discharge] - m_cMatch.m_aHighSatTemp[c.high]; });
    Drives drives = c.drives;
    if (m_circuits == 2) // as in the other tables, inverter 2 is that of the second circuit
        drives.inverter[1] = m_circuit[2 * module + 1].Inverter();
    PostEmergencyUnit(module, {drives, {superheat}, m_control.confirmed}, kChillerRows);
    if (!g_Setup.bIduLink)
        PostEmergencySystem(module, m_control, drives, 2, kChillerRows);
}

void QtcDecoder::SetModelSection()
{
    if (!HasModule(0))
        return;
    auto postAll = [&](ModelLine line, auto textOf) {
        PostVersionLine(
            line, [&](int m) { return textOf(m_module[m].version); }, Modules());
    };
    auto postDrives = [&](ModelLine line, auto of) {
        const auto& c = m_circuit;
        auto both = [&](int m) { return Format(Modules() == 1 ? "%d/%d" : "%d.%d", of(c[2 * m]), of(c[2 * m + 1])); };
        PostVersionLine(line, both, Modules());
    };

    g_OduStatus[0].nMode = m_module[0].mode;
    PostModelLine(kModeLine, D(m_module[0].mode));
    SetErrorLine();
    PostModelLine(kNameLine, {CurrentModel().model});
    postAll(kMainVersionLine, [](const OduVersion& v) { return v.Main(1); });
    postAll(kExtensionLine, [](const OduVersion& v) { return std::to_string(v.extension); });
    postAll(kEepromLine, [](const OduVersion& v) { return v.Eeprom(); });
    postDrives(kInverterVersionLine, [](const QtcCircuit& c) -> int { return c.Inverter().version; });
    postDrives(kFanVersionLine, [](const QtcCircuit& c) -> int { return c.Fan().version; });
}
