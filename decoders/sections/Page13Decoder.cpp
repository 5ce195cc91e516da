#include "decoders/sections/Page13Decoder.h"

#include "platform/core/Text.h"
#include "proto/SystemState.h"

Page13Decoder::Page13Decoder(const Class& of) : m_class(of), m_idus(of.unitPages, of.idus)
{
    (m_cSensor.*of.sensors)();
    ChooseRefrigerant(m_cMatch, of.name);
}

void Page13Decoder::DecodePage(FrameBytes frame, int page)
{
    if (page >= 0 && page < m_idus.FirstSummary())
        DecodeUnitPage(frame.From(g_Setup.bIduLink ? 1 : 0), page / m_class.unitPages, page % m_class.unitPages);
    else
        m_idus.DecodePage(frame, page);
}

void Page13Decoder::SetParser(FrameBytes, int page, int)
{
    if (page == kAll) {
        SetTargetSection();
        for (int n = 0; n < OduCount(); ++n)
            PostUnit(n);
        m_idus.PostAll();
        SetModelSection();
    } else if (page >= 0 && page < m_idus.FirstSummary()) {
        const int unit = page / m_class.unitPages;
        if (!HasOdu(unit))
            return;
        SetTargetSection();
        PostUnit(unit);
        if (unit == 0)
            SetModelSection();
        else
            SetErrorLine();
    } else if (m_idus.IsSummary(page)) {
        SetModelSection();
    } else {
        m_idus.PostPage(page);
    }
}

void Page13Decoder::PostUnit(int unit)
{
    SetStatusPressures(unit, m_cMatch, Unit(unit).high, Unit(unit).low);
    SetUnitSections(unit);
}

void Page13Decoder::SetModelSection()
{
    if (!HasOdu(0))
        return;
    g_OduStatus[0].nMode = Unit(0).mode;
    PostModelLine(kModeLine, D(Unit(0).mode));
    SetErrorLine();
    PostModelLine(kNameLine, {ModelText()});
    PostVersionLine(kMainVersionLine, [this](int n) { return Unit(n).version; });
    PostModelLine(kEepromLine, {JoinUnits(OduCount(), [this](int n) { return IfKnown(Unit(n).option).text; })});
    PostUnknownVersions({kExtensionLine, kInverterVersionLine, kFanVersionLine});
}

void Page13Decoder::SetErrorLine()
{
    PostErrors([this](int n) -> Page13Unit& { return Unit(n); }, m_class.remembersTwoErrors, m_class.errorColour);
}

void FourPageUnit::DecodeCommonData(FrameBytes b, int kind)
{
    auto versionAt = [&](int place) { return b.bits(place, 0, 7) % 100; };
    switch (kind) {
    case 0:
        mode = b.bits(1, 0, 2);
        number = b.bits(1, 2, 3);
        compressorLimited = b.bit(1, 5);
        pfcLimited = b.bit(1, 6);
        fanLimited = b.bit(1, 7);
        inverterTarget = b[2];
        inverterTrace = b[3];
        for (int n = 0; n < 2; ++n) {
            fanTarget[n] = b[4 + 2 * n];
            fanTrace[n] = b[5 + 2 * n];
        }
        highTarget = b[8];
        lowTarget = b[9];
        error = b[10];
        superheatTarget = b[11];
        subcoolTarget = b[12];
        option = b[13];
        versionPart[1] = versionAt(14);
        versionPart[0] = versionAt(15);
        break;
    case 1:
        for (int n = 0; n < 2; ++n) {
            constantSpeed[n] = b.bit(1, 1 - n);
            heater[n] = b.bit(1, 3 + n);
            constantDischarge[n] = b[11 + n];
        }
        inverterHeater = b.bit(1, 2);
        accumulator = !b.bit(1, 5);
        hotGas = b.bit(1, 6);
        fourWay = b.bit(1, 7);
        mainEev = b[2];
        subcoolEev = b[3] * 8;
        subEev = b[4];
        air = b[5];
        high = b[6];
        low = b[7];
        suction = b[9];
        discharge = b[10];
        exchanger = b[13];
        break;
    case 2:
        liquidPipe = b[1];
        ipm = b[2];
        powerRelay = b.bits(3, 0, 2) == 3;
        pfc = b.bits(3, 2, 2) == 3;
        inputCurrent = b[4];
        inputVoltage = b[5];
        inputFrequency = b[6];
        upCurrent = b[10];
        for (int n = 0; n < 2; ++n) {
            fanAlarm[n] = b.bit(3, 4 + n);
            constantCurrent[n] = b[7 + n];
            fanCurrent[n] = b[11 + n];
        }
        dcLink = b[15] * 5;
        break;
    default:
        heatSink = b[9];
        versionPart[2] = versionAt(14);
    }
    version = Format("%d.%d.%d", versionPart[0], versionPart[1], versionPart[2]);
}

Cell FourPageUnit::Inverter() const
{
    return {Format("%d/%d", int(inverterTarget), int(inverterTrace))};
}
