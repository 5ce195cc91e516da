#include "decoders/sections/Page14Decoder.h"

#include "platform/core/Text.h"
#include "proto/FrameCodes.h"
#include "proto/SystemState.h"

using namespace page14;

// ---- Records

void Page14Version::Decode(FrameBytes page, int unit)
{
    const FrameBytes b = page.From(4 + 6 * unit);
    main[0] = b[1];
    main[1] = b[2];
    main[2] = page[22 + unit];
    for (int i = 0; i < 3; ++i)
        eeprom[i] = b[3 + i];
}

std::string Page14Version::TwoNumbers() const
{
    return Format("%d.%d", main[0], main[1]);
}

std::string Page14Version::ThreeNumbers() const
{
    return Format(main[0] < 100 ? "%u.%d.%d" : "%x.%d.%d", unsigned(main[0]), main[1], main[2]);
}

std::string Page14Version::Eeprom() const
{
    return Format("%d.%d.%d", eeprom[0], eeprom[1], eeprom[2]);
}

void Page14Unit::DecodeMode(int byte)
{
    mode = byte & 3;
    number = byte >> 2 & 7;
}

void OneInverterUnit::DecodeSensors(FrameBytes b)
{
    air = b[0];
    high = b[1];
    low = b[2];
    suction = b[3];
    discharge = b[4];
}

void OneInverterUnit::DecodeDrive(FrameBytes b)
{
    powerRelay = b.bit(0, 0);
    pfc = b.bit(0, 2);
    inverterAlarm = b.bit(0, 6);
    limits.overload = b.bit(1, 0);
    limits.temperature = b.bit(1, 2);
    inputCurrent = b[2];
    inputVoltage = b[3] * 5;
    inputFrequency = b[6];
}

void OneInverterUnit::DecodeCommonData(FrameBytes b)
{
    DecodeMode(b[3]);
    inverterTarget = b[4];
    inverterTrace = b[5];
    highTarget = b[11];
    lowTarget = b[12];
    error = b[13];
    superheatTarget = b[14];
    subcoolTarget = b[15];
    heater = b.bit(17, 2);
    fourWay = b.bit(17, 7);
    mainEev = b[20] * 8;
    DecodeSensors(b.From(26));
    DecodeDrive(b.From(41));
    upCurrent = b[51];
    dcLink = b[59] * 5;
    ipm = b.s8(61);
    limits.current = b.bit(64, 0);
    limits.voltage = b.bit(64, 2);
}

void OneInverterUnit::DecodeCommonLineData(FrameBytes b, int kind)
{
    switch (kind) {
    case 0:
        DecodeMode(b[2]);
        inverterTarget = b[3];
        inverterTrace = b[4];
        highTarget = b[10];
        lowTarget = b[11];
        for (int i = 0; i < 3; ++i)
            version.main[i] = b[13 + i];
        break;
    case 1:
        heater = b.bit(2, 2);
        fourWay = b.bit(2, 7);
        error = b[5];
        superheatTarget = b[6];
        subcoolTarget = b[7];
        mainEev = b[8] * 8;
        subcoolEev = b[10] * 8;
        dcLink = b[15] * 5;
        break;
    case 2:
        DecodeSensors(b.From(2));
        exchanger = b[9];
        subcoolOut = b[13];
        liquidPipe = b[14];
        iduPipes = b[17];
        break;
    default:
        DecodeDrive(b.From(2));
        upCurrent = b[10];
        ipm = b.s8(14);
        limits.current = b.bit(17, 0);
        limits.voltage = b.bit(17, 2);
    }
}

// ---- Pages

Page14Decoder::Page14Decoder(const Class& of) : m_class(of), m_idus(of.newerIdus)
{
    (m_cSensor.*of.sensors)();
    ChooseRefrigerant(m_cMatch, of.name);
}

void Page14Decoder::DecodeOduPage(FrameBytes frame, int page)
{
    if (page == DecoderPage(kSystem)) {
        for (int n = 0; n < kMostOdu; ++n)
            Unit(n).version.Decode(frame, n);
    } else if (const int unit = page - DecoderPage(kFirstUnit); unit >= 0 && unit < kMostOdu) {
        DecodeUnitPage(frame, unit);
    } else if (page == DecoderPage(kEndOfCycle)) {
        m_misc.emplace();
        for (std::size_t i = 0; i < m_misc->size(); ++i)
            (*m_misc)[i] = std::uint8_t(frame[int(i)]);
    } else {
        m_idus.DecodeOduPage(frame, page);
    }
}

void Page14Decoder::DecodePage(FrameBytes frame, int page)
{
    if (page >= 0 && page < LinePageEnd())
        DecodeLinePage(frame, page / m_class.linePages, page % m_class.linePages);
    else if (m_class.linePages)
        m_idus.DecodeLinePage(frame, page);
}

// ---- Items

void Page14Decoder::SetParser(FrameBytes frame, int page, int)
{
    constexpr int kFirstModelPage = 16, kLastModelPage = 20; // of the indoor-unit line
    if (g_Setup.bIduLink && !m_class.linePages)
        return;
    if (page == kAll) {
        SetTargetSection();
        for (int n = 0; n < OduCount(); ++n)
            PostUnit(n);
        SetMiscSection();
        m_idus.PostAll();
        SetModelSection();
    } else if (g_Setup.bIduLink) {
        if (page >= 0 && page < LinePageEnd())
            PostUnitPage(page / m_class.linePages);
        else if (page >= kFirstModelPage && page <= kLastModelPage)
            SetModelSection();
        else
            m_idus.PostLinePage(page);
    } else if (page == DecoderPage(kSystem)) {
        SetModelSection();
    } else if (const int unit = page - DecoderPage(kFirstUnit); unit >= 0 && unit < kMostOdu) {
        PostUnitPage(unit);
    } else if (page == DecoderPage(kEndOfCycle)) {
        SetMiscSection();
    } else {
        m_idus.PostOduPage(frame, page);
    }
}

void Page14Decoder::PostUnitPage(int unit)
{
    if (!HasOdu(unit))
        return;
    SetTargetSection();
    PostUnit(unit);
    if (unit == 0)
        SetModelSection();
    else
        SetErrorLine();
}

void Page14Decoder::PostUnit(int unit)
{
    SetStatusPressures(unit, m_cMatch, Unit(unit).high, Unit(unit).low);
    SetUnitSections(unit);
}

void Page14Decoder::SetMiscRows(int firstRow, std::span<const Row<FrameBytes>> rows)
{
    if (g_Setup.bIduLink)
        return;
    m_miscTable.first = firstRow;
    m_miscRows = rows;
    PostLabels(m_miscTable, rows, 1);
}

void Page14Decoder::SetMiscSection() const
{
    int row = m_miscTable.first;
    for (const Row<FrameBytes>& r : m_miscRows)
        PostCell(m_miscTable, row++ * 100 + 2, r.measure.kind, m_misc ? r.value(FrameBytes(*m_misc)) : Literal("-"));
}

void Page14Decoder::SetModelSection()
{
    if (!HasOdu(0))
        return;
    g_OduStatus[0].nMode = Unit(0).mode;
    PostModelLine(kModeLine, D(Unit(0).mode));
    SetErrorLine();
    PostModelLine(kNameLine, ModelText());
    PostVersionLine(kMainVersionLine, [this](int n) { return MainVersion(n); });
    PostVersionLine(kEepromLine, [this](int n) { return OduLinkOnly({EepromVersion(n)}).text; });
    PostUnknownVersions({kExtensionLine, kInverterVersionLine, kFanVersionLine});
}

void Page14Decoder::SetErrorLine()
{
    PostErrors([this](int n) -> Page14Unit& { return Unit(n); });
}

void PostEachTarget(std::span<const OduTargets> units, unsigned cells)
{
    // clang-format off
    constexpr static Pair<OduTargets> kEach[] = {
        {kHighTargetCell,    1, 1, nullptr, kKilopascal, Of::Each, [](const OduTargets& t) { return D(t.highTarget); }},
        {kLowTargetCell,     2, 1, nullptr, kKilopascal, Of::Each, [](const OduTargets& t) { return D(t.lowTarget); }},
        {kSubcoolTargetCell, 4, 1, nullptr, kKelvin,     Of::Each, [](const OduTargets& t) { return F1(t.subcoolTarget); }},
    };
    // clang-format on
    PostPairs({Section::Targets}, kEach, cells, units, std::size_t(OduCount()));
}
