#include "decoders/sections/Crc16Decoder.h"

#include "platform/core/Clock.h"
#include "proto/LinkState.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"

namespace
{
std::string Two(int a, int b)
{
    return std::to_string(a) + '.' + std::to_string(b);
}
} // namespace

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

bool Crc16Unit::DecodeCommonSummary(FrameBytes b)
{
    mode = b.bits(2, 0, 2);
    number = b.bits(2, 2, 3);
    const bool second = b.bit(2, 5);
    for (int n = 0; n < 2; ++n) {
        inverterTarget[n] = b[3 + 2 * n];
        inverterTrace[n] = b[4 + 2 * n];
        if (!second)
            drives.inverter[n].version = b.bits(16, 4 * n, 4) + 10;
    }
    highTarget = Code8(b, 10);
    lowTarget = Code8(b, 11);
    if (second)
        version.extension = b[12];
    for (int i = 0; i < 3; ++i)
        (second ? version.eeprom : version.main)[i] = b[13 + i];
    return !second;
}

void Crc16Unit::DecodeCommonState(FrameBytes b)
{
    accumulator = !b.bit(2, 3);
    for (int n = 0; n < 2; ++n) {
        preheat[n] = b.bit(2, 1 + n);
        oilLevel[n] = b.bit(4, n);
        drives.inverter[n].dcLink = b[15 + n];
    }
    error = b[5];
    superheatTarget = b[6];
    subcoolTarget = b[7];
    subcoolEev = b[10] * 8;
}

Crc16Decoder::Crc16Decoder(int modelType, bool heatRecovery, Crc16Habits habits) : m_type(modelType), m_habits(habits)
{
    m_cSensor.BuildGen5();
    if (heatRecovery) {
        m_hru.emplace(5);
        m_noise.emplace(NoiseBands::kUnknown);
    }
}

// ---- Pages

bool Crc16Decoder::IsStarting(int subModel)
{
    constexpr int kLongest = 300'000; // ms; the plain model may tell 0 for good
    if (subModel != 0) {
        m_untold.reset();
        return false;
    }
    if (!m_untold || m_untold->gap != GapNumber()) // it may have started anew
        m_untold = {GapNumber(), NowMs()};
    return NowMs() - m_untold->since <= kLongest;
}

void Crc16Decoder::AskAgain()
{
    constexpr int kEvery = 8; // it may tell 0 for good
    if (m_untold && ++m_untold->rounds % kEvery == 0)
        g_IdentifyCount = std::min(g_IdentifyCount, 1);
}

void Crc16Decoder::DecodeCommandPage(FrameBytes frame, int code, int index)
{
    switch (code) {
    case kSubModel:
        ++g_IdentifyCount; // the data go on
        DecodeModelPage(frame);
        break;
    case kVersions:
        for (int n = 0; n < kMostOdu; ++n)
            Unit(n).version.Decode(frame, n, m_habits.shortVersions && OduVersion::IsShortPage(frame));
        break;
    case kMainPage:
        if (index >= 0 && index < kMostOdu)
            DecodeMainDataPage(frame, index);
        break;
    case kDrives:
        if (index >= 0 && index < 4 * kMostOdu)
            Unit(index / 4).drives.Decode(frame, index % 4);
        break;
    case kEndOfCycle:
        m_control.DecodeStepControlPage(frame);
        break;
    case kEmergency:
        m_control.DecodeEmergencyPage(frame);
        break;
    case kHru:
        if (m_hru)
            m_hru->DecodeCommandPage(frame);
        break;
    default:
        CommandCodeDecoder::DecodeCommandPage(frame, code, index);
    }
}

void Crc16Decoder::DecodePage(FrameBytes frame, int page)
{
    if (m_hru && page > kHruPage && page < kHruPageEnd)
        m_hru->DecodeLineFrame(frame);
    else
        CommandCodeDecoder::DecodePage(frame, page);
}

// ---- Items

void Crc16Decoder::PostLinePage(int page)
{
    if (page == kAll) {
        SetTargetSection();
        for (int n = 0; n < OduCount(); ++n) {
            SetUnitSections(n);
            SetLimitSection(n);
        }
        CommandCodeDecoder::PostLinePage(page);
        SetModelSection();
        if (m_hru)
            m_hru->SetHruSections();
    } else if (page >= 0 && page < kOduPageEnd) {
        const int unit = page / 4;
        if (!HasOdu(unit))
            return;
        SetTargetSection();
        SetUnitSections(unit);
        if (unit == 0)
            SetModelSection();
        else
            SetErrorLine();
        SetLimitSection(unit);
    } else if (page >= kOduPageEnd && page < kModelPageEnd) {
        SetModelSection();
    } else if (m_hru && page > kHruPage && page < kHruPageEnd) {
        m_hru->SetHruSection(page - kHruPage);
    } else {
        CommandCodeDecoder::PostLinePage(page);
    }
}

void Crc16Decoder::PostCommandPage(FrameBytes frame, int code, int index)
{
    switch (code) {
    case kVersions:
        SetModelSection();
        break;
    case kMainPage:
        if (index < 0 || index >= kMostOdu)
            break;
        SetTargetSection();
        SetUnitSections(index);
        SetModelSection();
        break;
    case kDrives:
        if (const int unit = index / 4; index >= 0 && HasOdu(unit)) {
            SetSensorSection(unit);
            SetLimitSection(unit);
        }
        break;
    case kEndOfCycle:
    case kEmergency:
        if (HasOdu(0))
            SetEmergencySection(0);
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
        }
        SetModelSection();
        CommandCodeDecoder::PostCommandPage(frame, code, index);
        if (m_hru)
            m_hru->SetHruSections();
        break;
    default:
        CommandCodeDecoder::PostCommandPage(frame, code, index);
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
    status.fOutdoorAir = At(m_cSensor.m_aAir, o.air);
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

void Crc16Decoder::SetModelSection()
{
    if (!HasOdu(0))
        return;
    auto postAll = [&](ModelLine line, auto textOf) { PostVersionLine(line, [&](int n) { return textOf(Unit(n)); }); };

    g_OduStatus[0].nMode = Unit(0).mode;
    PostModelLine(kModeLine, D(Unit(0).mode));
    SetErrorLine();
    PostModelLine(kNameLine, {GetModelType(CurrentType()).model});
    postAll(kMainVersionLine, [this](const Crc16Unit& o) { return o.version.Main(m_habits.hexParts); });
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

void Crc16Decoder::PostEmergencyRows(int unit, const Crc16Unit& o, Reported<int> confirmed, EmergencyRows rows) const
{
    auto superheat = [&](int n) {
        return Derive([&] { return m_cSensor.m_aDischarge[o.discharge[n]] - m_cMatch.m_aHighSatTemp[o.high]; });
    };
    PostEmergencyUnit(unit, {o.drives, {superheat(0), superheat(1)}, confirmed}, rows);
}
