#include "decoders/sections/Crc16Decoder.h"

#include "decoders/sections/EmergencyTable.h"
#include "platform/core/Text.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

// Outdoor-unit link: byte 1 length, 2 command code, 3 index, data from byte 4 on. The header lists the codes and where
// the layout of each page stands.
//
// 11, software versions: 12 bytes a unit from byte 5 on; in a frame of 53 bytes 11 a unit, without the third main
// number
//    0      not shown
//    1-3    main software
//    4-6    EEPROM
//    7-10   not shown
//   11      extension

namespace
{
std::string MainText(const int (&part)[3])
{
    std::string text;
    for (int number : part) {
        if (!text.empty())
            text += '.';
        text += Format(number < 100 ? "%d" : "%x", unsigned(number));
    }
    return text;
}

std::string Two(int a, int b)
{
    return std::to_string(a) + '.' + std::to_string(b);
}
} // namespace

void OduVersion::Decode(FrameBytes frame, int unit)
{
    const bool shorter = frame[1] == 53;
    const FrameBytes b = frame.From(5 + unit * (shorter ? 11 : 12));
    int at = 1;
    for (int i = 0; i < (shorter ? 2 : 3); ++i)
        main[i] = b[at++];
    for (int& part : eeprom)
        part = b[at++];
    extension = b[at + 4];
}

std::string OduVersion::Eeprom() const
{
    return Two(eeprom[0], eeprom[1]) + '.' + std::to_string(eeprom[2]);
}

void Crc16Unit::DecodeCommonData(FrameBytes b)
{
    mode = b.bits(4, 0, 2);
    number = b.bits(4, 2, 3);
    for (int n = 0; n < 2; ++n) {
        inverterTarget[n] = b[5 + 2 * n];
        inverterTrace[n] = b[6 + 2 * n];
        fanTarget[n] = b[9 + 2 * n];
        fanTrace[n] = b[10 + 2 * n];
        preheat[n] = b.bit(17, 1 + n);
        oilLevel[n] = b.bit(19, n);
    }
    error = b[13];
    superheatTarget = b[14];
    subcoolTarget = b[15];
    accumulator = !b.bit(17, 3);
    subcoolEev = b.u16(24);
    highTarget = b.u10(32);
    high = b.u10(34);
    lowTarget = b.u10(36);
    low = b.u10(38);
}

Crc16Decoder::Crc16Decoder(int modelType, bool heatRecovery)
    : m_type(modelType), m_noise(heatRecovery ? NoiseBands::kUnknown : 0)
{
    m_cSensor.BuildGen5();
    if (heatRecovery)
        m_hru.emplace(5);
}

// ---- Pages

void Crc16Decoder::DecodeCommandPage(FrameBytes frame, int code, int index)
{
    switch (code) {
    case kVersions:
        for (int n = 0; n < kMostOdu; ++n)
            Unit(n).version.Decode(frame, n);
        break;
    case kDrives:
        if (index >= 0 && index < 4 * kMostOdu)
            Unit(index / 4).drives.Decode(frame, index % 4);
        break;
    case kNoise:
        m_noise.Decode(frame);
        break;
    case kIdu:
        m_idu.DecodeIduRow(frame);
        m_idu.DecodeIduDetail(frame);
        break;
    case kHru:
        if (m_hru)
            m_hru->DecodeCommandPage(frame);
        break;
    case kIduCounts:
        m_idu.DecodeIduCommList(frame);
        break;
    default:
        break;
    }
}

void Crc16Decoder::DecodePage(FrameBytes frame, int page)
{
    if (page < kOduPageEnd || page >= kPageEnd)
        return;
    if (m_hru && page > kHruPage && page < kHruPageEnd) {
        m_hru->DecodeLineFrame(frame);
    } else {
        m_idu.DecodeIduRow(frame);
        m_idu.DecodeIduDetail(frame);
    }
}

// ---- Items

void Crc16Decoder::SetParser(FrameBytes frame, int code, int index)
{
    if (g_Setup.bIduLink)
        PostLinePage(code);
    else
        PostCommandPage(frame, code, index);
}

void Crc16Decoder::PostLinePage(int page)
{
    if (page == kAll) {
        SetTargetSection();
        for (int n = 0; n < OduCount(); ++n) {
            SetUnitSections(n);
            SetLimitSection(n);
        }
        m_idu.SetIduSections();
        SetModelSection(0);
        if (m_hru)
            m_hru->SetHruSections();
    } else if (page >= 0 && page < kOduPageEnd) {
        const int unit = page / 4;
        if (!HasOdu(unit))
            return;
        SetTargetSection();
        SetUnitSections(unit);
        if (unit == 0)
            SetModelSection(0);
        else
            SetErrorLine();
        SetLimitSection(unit);
    } else if (page >= kOduPageEnd && page < kModelPageEnd) {
        SetModelSection(0);
    } else if (m_hru && page > kHruPage && page < kHruPageEnd) {
        m_hru->SetHruSection(page - kHruPage);
    } else {
        m_idu.SetIduSection(page - kIduPage);
    }
}

void Crc16Decoder::PostCommandPage(FrameBytes frame, int code, int index)
{
    switch (code) {
    case kVersions:
        SetModelSection(0);
        break;
    case kMain:
        SetTargetSection();
        SetUnitSections(index);
        SetModelSection(0);
        break;
    case kDrives:
        if (index >= 0 && HasOdu(index / 4)) {
            SetSensorSection(index / 4);
            SetLimitSection(index / 4);
        }
        break;
    case kStepControl:
    case kEmergency:
        if (HasOdu(0))
            SetEmergencySection(0);
        break;
    case kNoise:
        if (HasOdu(index))
            m_noise.Post();
        break;
    case kIdu:
        m_idu.SetIduSection(frame[4]);
        break;
    case kHru:
        if (m_hru && frame[3] == 100) // the first of two parts
            m_hru->SetHruSection(index);
        break;
    case kAll:
        if (!m_hru)
            g_IdentifyCount = 0;
        SetTargetSection();
        for (int n = 0; n < OduCount(); ++n) {
            SetUnitSections(n);
            SetLimitSection(n);
            SetModelSection(n);
        }
        if (HasOdu(0))
            m_noise.Post();
        m_idu.SetIduSections();
        if (m_hru)
            m_hru->SetHruSections();
        break;
    default:
        break;
    }
}

void Crc16Decoder::SetUnitSections(int unit)
{
    if (!HasOdu(unit))
        return;
    const Crc16Unit& o = Unit(unit);
    ODU_STATUS& status = g_OduStatus[unit];
    for (int n = 0; n < 2; ++n) {
        status.nInverter[n] = o.inverterTrace[n];
        status.nFan[n] = o.fanTrace[n] * 10;
    }
    status.nSubcoolEev = o.subcoolEev;
    status.fOutdoorAir = m_cSensor.m_aAir[o.air];
    SetStatusPressures(unit, m_cMatch, o.high, o.low);

    SetOnOffSection(unit);
    SetActuatorSection(unit);
    SetSensorSection(unit);
    SetEmergencySection(unit);
}

void Crc16Decoder::SetLimitSection(int unit)
{
    PostLimits(unit, Unit(unit).drives.AnyLimit());
}

void Crc16Decoder::SetModelSection(int unit)
{
    if (!HasOdu(unit))
        return;
    auto postAll = [&](ModelLine line, auto textOf) {
        PostModelLine(line, {JoinUnits(OduCount(), [&](int n) { return textOf(Unit(n)); })});
    };

    g_OduStatus[unit].nMode = Unit(unit).mode;
    PostModelLine(kModeLine, D(Unit(unit).mode));
    SetErrorLine();
    PostModelLine(kNameLine, {GetModelType(Type()).model});
    postAll(kMainVersionLine, [](const Crc16Unit& o) { return MainText(o.version.main); });
    postAll(kExtensionLine, [](const Crc16Unit& o) { return std::to_string(o.version.extension); });
    postAll(kEepromLine, [](const Crc16Unit& o) { return o.version.Eeprom(); });
    postAll(kInverterVersionLine,
            [](const Crc16Unit& o) { return Two(o.drives.inverter[0].version, o.drives.inverter[1].version); });
    postAll(kFanVersionLine, [](const Crc16Unit& o) { return Two(o.drives.fan[0].version, o.drives.fan[1].version); });
}

void Crc16Decoder::SetErrorLine()
{
    PostErrors([this](int n) -> Crc16Unit& { return Unit(n); }, !m_hru);
}

OduTargets Crc16Decoder::TargetsOf(const Crc16Unit& o) const
{
    OduTargets t;
    t.highTarget = m_cMatch.m_aHighPressure[o.highTarget];
    t.lowTarget = m_cMatch.m_aLowPressure[o.lowTarget];
    t.superheatTarget = float(o.superheatTarget) / 10;
    t.subcoolTarget = float(o.subcoolTarget) / 10;
    t.SetPressures(m_cMatch, o.high, o.low);
    t.suction = m_cSensor.m_aSuction[o.suction];
    t.subcoolOut = m_cSensor.m_aPipe[o.subcoolOut];
    return t;
}

void Crc16Decoder::PostEmergencyRows(int unit, const Crc16Unit& o, int confirmed) const
{
    const float condensing = m_cMatch.m_aHighSatTemp[o.high];
    PostEmergencyUnit(unit, {o.drives,
                             {m_cSensor.m_aDischarge[o.discharge[0]] - condensing,
                              m_cSensor.m_aDischarge[o.discharge[1]] - condensing},
                             confirmed});
}
