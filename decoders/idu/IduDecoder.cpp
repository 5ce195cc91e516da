#include "decoders/idu/IduDecoder.h"

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "proto/VFrame.h"

#include <algorithm>

// The unit's own frame on the indoor-unit line, 20 bytes. The same for all families.
//
//   byte    main frame                                        auxiliary frame (WHU, CASCADE, AWHP)
//   0       0-6 address                                       the same
//   1       0 cooling, 1 heating, 2 conditions now, 3 runs,   the same
//           4-5 fan, 6-7 kind (low bits)
//   2       capacity code                                     valve
//   3       air                                               heat sink
//   4       pipe inlet                                        high pressure
//   5       pipe outlet                                       low pressure
//   6       4-7 error; 3 error 16 and more (WHU, CASCADE);    water inlet
//           2 hot gas, 1 fan of the heat sink, 0 sump heater
//   7       valve, low byte                                   water outlet
//   8       0-3 valve, high bits; 4-5 type of the frame       2 fan coil, 1 heater, 0 heats water; 4-5 not 0;
//           (0: main frame); 6-7 kind (high bits)             6-7 the same
//   9       address of the central control
//   10      7 lock, 3 ventilation (DXC)                       heater outlet (WHU), own error (CASCADE)
//   11                                                        hot water
//   12                                                        7 pump, 6 flow switch, 5 relay 1, 4 relay 2,
//                                                             3 three-way, 2 two-way, 0 four-way valve
//   13      7 temperature choice, 0-6 air outlet target       suction
//   14      7 hot water active, 0-6 its target                discharge
//   15      0-5 gap target (14-byte families)                 input current
//   16      outdoor air (DXC), suction (FAU), target of       current of the compressor
//           the compressor
//   17      return air (DXC), speed of the compressor         its voltage

namespace
{
const CSensorTable& IduSensors()
{
    static const CSensorTable table = [] {
        CSensorTable t;
        t.BuildIdu();
        return t;
    }();
    return table;
}

int UnitCount()
{
    return std::clamp(g_System.UnitOfIDU, 0, 64);
}

constexpr Table kLines = {1, 2, 1};

constexpr struct {
    const char* key;
    int unit, flag;
} kColumns[] = {
    {"TXT_IDU_CAPACITY", 87, 0},
    {"TXT_IDU_MODE", 97, 0},
    {"TXT_IDU_WIND", 98, 0},
    {"TXT_IDU_EEV", 90, 0},
    {"TXT_IDU_AIR_TEMP", 83, 0},
    {"TXT_IDU_PIPE_IN_TEMP", 83, 0},
    {"TXT_IDU_PIPE_OUT_TEMP", 83, 0},
    {"TXT_IDU_SCSH", 84, 1},
    {"TXT_IDU_ADDITIONAL_INFORMATION", 99, 0},
    {"TXT_IDU_COMMUNICATION", 0, 0},
    {"TXT_IDU_CENTRAL_CONTROL_ADDRESS", 0, 0},
    {"TXT_IDU_ERROR_NUMBER", 81, 0},
};

// By kind, from 1 on.
constexpr struct {
    const char *name, *abbreviation;
} kKinds[] = {
    {"", ""},
    {"TXT_HEADER_AWHP", "TXT_HEADER_AWHP_ABB"},
    {"TXT_HEADER_DXC", "TXT_HEADER_DXC_ABB"},
    {"TXT_HEADER_FAU", "TXT_HEADER_FAU_ABB"},
    {"TXT_HEADER_GHU", "TXT_HEADER_GHU_ABB"},
    {"TXT_HEADER_WHU", "TXT_HEADER_WHU_ABB"},
    {"TXT_HEADER_CASCADE", "TXT_HEADER_CASCADE_ABB"},
    {"TXT_HEADER_SHOWCASE", "TXT_HEADER_SHOWCASE_ABB"},
};

bool IsSpecial(int kind)
{
    return kind >= kAWHP && kind <= kSHOWCASE;
}
} // namespace

bool IsModelType(std::initializer_list<int> types)
{
    return std::ranges::find(types, g_Proto.nModelType) != types.end();
}

IduDecoder::IduDecoder(const char* name) : m_cSensor(IduSensors())
{
    if (!m_cMatch.Build(g_Setup.Ref, g_Proto.nModelType))
        MessageBoxF("%s : m_cMatch Set Fail", name);
}

// ---- Frames

int IduDecoder::DecodeLineRow(FrameBytes b)
{
    const int n = b.bits(0, 0, 7);
    if (!IsUnit(n) || b.bits(8, 4, 2) != 0)
        return 0;
    IDU_ROW& row = m_Row[n];
    row.address = n;
    row.kind = b.bits(1, 6, 2) | b.bits(8, 6, 2) << 2;
    row.mode = b.bits(1, 0, 3);
    row.run = b.bit(1, 3) || m_Detail[n].heatWaterActive;
    row.fan = b.bits(1, 4, 2);
    row.capacity = b[2];
    row.air = b[3];
    row.pipeIn = b[4];
    row.pipeOut = b[5];
    row.error = b.bits(6, 4, 4);
    if (row.kind == kWHU || row.kind == kCASCADE)
        row.error += b.bit(6, 3) * 16;
    row.eev = b[7] | b.bits(8, 0, 4) << 8;
    row.central = b[9];
    return n;
}

int IduDecoder::DecodeLineDetail(FrameBytes b)
{
    const int n = b.bits(0, 0, 7);
    if (!IsUnit(n))
        return 0;
    IDU_DETAIL& d = m_Detail[n];
    const int kind = b.bits(1, 6, 2) | b.bits(8, 6, 2) << 2;
    g_SpecialIduKind[n] = kind;
    const bool main = b.bits(8, 4, 2) == 0;
    if (main)
        d.error = b.bits(6, 4, 4);

    switch (kind) {
    case kDXC:
        d.aircon = b.bit(1, 3);
        d.vent = b.bit(10, 3);
        d.outdoorAir = b[16];
        d.returnAir = b[17];
        break;
    case kFAU:
        d.suction = b[16];
        break;
    case kAWHP:
        // Of the other families these units report no more than an ordinary one.
        if (Variant() != kIdu3)
            break;
        [[fallthrough]];
    case kWHU:
    case kCASCADE:
        if (main) {
            d.tempChoice = b.bit(13, 7);
            d.airOutTarget = b.bits(13, 0, 7);
            d.heatWaterActive = b.bit(14, 7);
            d.heatWaterTarget = b.bits(14, 0, 7);
            if (kind != kWHU) {
                d.hotGas = b.bit(6, 2);
                d.fanHeatSink = b.bit(6, 1);
                d.sumpHeater = b.bit(6, 0);
                d.compTarget = b[16];
                d.compTrace = b[17];
            }
            break;
        }
        d.waterPump = b.bit(12, 7);
        d.flowSwitch = b.bit(12, 6);
        d.relay1 = b.bit(12, 5);
        d.relay2 = b.bit(12, 4);
        d.threeWay = b.bit(12, 3);
        d.twoWay = b.bit(12, 2);
        d.fcu = b.bit(8, 2);
        d.heater = b.bit(8, 1);
        d.heaterWaterMode = b.bit(8, 0);
        d.waterIn = b[6];
        d.waterOut = b[7];
        d.heatWater = b[11];
        if (kind == kWHU) {
            d.heaterOut = b[10];
            break;
        }
        d.fourWay = b.bit(12, 0);
        d.cascadeError = b[10];
        d.eev = b[2];
        d.heatSink = b[3];
        d.highPressure = b[4];
        d.lowPressure = b[5];
        d.suction = b[13];
        d.discharge = b[14];
        d.inputCurrent = b[15];
        d.compCurrent = b[16];
        d.compVoltage = b[17];
        break;
    default:
        break;
    }
    return n;
}

void IduDecoder::SetAttributes(const CVFrameParser& packet)
{
    const FrameBytes address = packet.Address2();
    const int n = address[address.size() - 1] - 100;
    if (!IsUnit(n))
        return;
    IDU_ROW& row = m_Row[n];
    row.address = n;
    m_Comm[n] = (m_Comm[n] + 1) & 0xFF;
    for (const CVItem& item : packet.Items()) {
        const int value = item.nValue;
        switch (item.nTag) {
        case 386:
            row.fan = value & 3;
            break;
        case 387:
            row.run = value & 1;
            break;
        case 388:
            row.error = value & 0xFF;
            break;
        case 389:
            row.capacity = value;
            break;
        case 390:
            row.air = value & 0xFF;
            break;
        case 391:
            row.pipeIn = value & 0xFF;
            break;
        case 392:
            row.pipeOut = value & 0xFF;
            break;
        case 393:
            row.mode = (row.mode & 3) | (value & 1) << 2;
            break;
        case 394:
            row.mode = (row.mode & 4) | (value & 3);
            break;
        case 395:
            row.eev = value & 0xFFFF;
            break;
        case 396:
            row.kind = kOrdinary;
            break;
        case 705:
            row.central = value & 0xFF;
            break;
        default:
            break;
        }
    }
}

void IduDecoder::CopyCounts(FrameBytes b, int place, int first, int last)
{
    for (int n = first; n <= std::min(last, kUnits); ++n, ++place)
        if (IsUnit(n))
            m_Comm[n] = b[place];
}

// ---- The line of a unit

void IduDecoder::PostColumnLabels() const
{
    int column = 2;
    for (const auto& c : kColumns)
        PostLabel(kLines, column++, c.unit, c.flag, c.key);
}

void IduDecoder::PostColumn(int n, int column, int kind, Cell cell, int flag) const
{
    cell.flag = flag;
    PostCell(kLines, n * 100 + column, kind, cell);
}

void IduDecoder::PostName(int n, int colour) const
{
    PostColumn(n, 1, kLiteral, {GetText("TXT_HEADER_IDU") + std::to_string(n), colour});
}

void IduDecoder::PostMode(int n, int mode, int fan) const
{
    PostColumn(n, 3, kIduMode, D(mode));
    PostColumn(n, 4, kIduFan, D(fan));
}

void IduDecoder::PostTemperatures(int n, bool sideBySide) const
{
    const IDU_ROW& row = m_Row[n];
    const float air = m_cSensor.m_aIduAir[row.air];
    PostTemperatures(n, F2(air), air, m_cSensor.m_aIduPipe[row.pipeIn], m_cSensor.m_aIduPipe[row.pipeOut], sideBySide);
}

void IduDecoder::PostTemperatures(int n, const Cell& airCell, float air, float in, float out, bool sideBySide) const
{
    g_IduStatus[n].fAir = air;
    PostColumn(n, 6, kTemperature, airCell);
    PostColumn(n, 7, kTemperature, F2(in));
    PostColumn(n, 8, kTemperature, F2(out));
    // Superheat of a cooling unit, subcooling of a heating one.
    const int mode = sideBySide ? m_Row[n].mode & 3 : g_OduStatus[0].nMode;
    PostColumn(n, 9, kDifference, mode == 1 ? F2(out - in) : mode == 2 ? F2(g_OduStatus[0].fCondensing - in) : D(0), 1);
}

void IduDecoder::PostKindAndCount(int n) const
{
    if (IsSpecial(m_Row[n].kind))
        PostColumn(n, 10, kTextKey, Key(kKinds[m_Row[n].kind].abbreviation));
    PostColumn(n, 11, kNumber, D(m_Comm[n]));
}

void IduDecoder::BlankSilentLine(int n, int textKind) const
{
    if (g_bPlayback || m_Row[n].address != 0)
        return;
    for (int column = 1; column <= 18; ++column)
        if (column == 3 || column == 4)
            PostColumn(n, column, column == 3 ? kIduMode : kIduFan, D(-1));
        else
            PostColumn(n, column, column < 3 ? textKind : kNumber, {});
}

void IduDecoder::SetOlderStatus(int n, bool bothModes) const
{
    const IDU_ROW& row = m_Row[n];
    IDU_STATUS& status = g_IduStatus[n];
    status.nFan = row.run ? row.fan : 0;
    if (!row.run || bothModes || !(row.mode & 4))
        status.nMode = 0;
    else if (row.mode & 3)
        status.nMode = (row.mode & 3) == 1 ? 2 : (row.mode & 3) == 2 ? 3 : 1;
}

void IduDecoder::TellErrors(int n, bool older)
{
    if (!g_bAlarmPopup)
        return;
    IDU_ROW& row = m_Row[n];
    IDU_DETAIL& d = m_Detail[n];
    const auto tell = [n](const char* code, int error) {
        const DateTime t = NowLocal();
        MessageBoxF("IDU%d %s%d Err\n(%dh-%dm-%ds)", n, code, error, t.hour, t.minute, t.second);
    };
    if (row.error && row.error != row.lastError && row.error != row.errorBefore &&
        (!older || row.error != 12 || d.cascadeError == 12)) {
        row.errorBefore = row.lastError;
        row.lastError = row.error;
        tell("CH", row.error);
    }
    if (d.cascadeError && d.cascadeError != d.lastCascadeError) {
        d.lastCascadeError = d.cascadeError;
        if (row.error == 12 && d.cascadeError != 12)
            tell("bc", d.cascadeError);
    }
}

void IduDecoder::SetIduSection(int n)
{
    if (n >= 1 && n <= UnitCount())
        PostLine(n);
    if (IsUnit(n))
        FindKind(n);
    CountKinds();
    if (IsUnit(n))
        PostBlock(g_SpecialIduKind[n]);
}

void IduDecoder::SetIduSections()
{
    for (int n = 1; n <= UnitCount(); ++n) {
        PostLine(n);
        FindKind(n);
    }
    CountKinds();
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind)
        PostBlock(kind);
}

// ---- Special units

// While a recording is played back, it says which units are special.
void IduDecoder::FindKind(int n) const
{
    if (!g_bPlayback) {
        g_SpecialIduKind[n] = m_Row[n].kind;
        return;
    }
    for (int i = 0; i < UnitCount(); ++i)
        for (int kind = kAWHP; kind <= kSHOWCASE; ++kind)
            if (g_SpecialIduPlayList[kind][i] == n) {
                g_SpecialIduKind[n] = kind;
                return;
            }
}

void IduDecoder::CountKinds()
{
    m_nKindCount = {};
    for (int n = 1; n <= UnitCount(); ++n) {
        if (!g_bPlayback)
            g_SpecialIduKind[n] = m_Row[n].kind;
        const int kind = g_SpecialIduKind[n];
        if (!SpecialBlock(kind, Variant()).empty())
            g_SpecialIduList[kind][++m_nKindCount[kind]] = n;
    }
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind)
        g_System.SpecialIduCount[kind] = std::max(g_System.SpecialIduCount[kind], m_nKindCount[kind]);
}

// All units of a kind. Nothing while fewer answer than were ever seen.
void IduDecoder::PostBlock(int kind) const
{
    const auto& counts = g_System.SpecialIduCount;
    if (!IsSpecial(kind) || m_nKindCount[kind] == 0 || m_nKindCount[kind] != counts[kind])
        return;
    int column = 1; // behind the blocks of the lower kinds
    for (int lower = kAWHP; lower < kind; ++lower)
        column += counts[lower] ? counts[lower] + 1 : 0;
    constexpr int kLastColumn = 71;
    if (column + counts[kind] > kLastColumn)
        return;

    constexpr Table kBlocks = {5, 1, 1, 2};
    const auto rows = SpecialBlock(kind, Variant());
    PostLabel(kBlocks, 100 + column, 100, 7, kKinds[kind].name);
    PostLabels(kBlocks, rows, Variant(), column);
    for (int i = 1; i <= counts[kind]; ++i) {
        const int n = g_SpecialIduList[kind][i];
        PostLabel(kBlocks, 100 + column + i, 100, 7, kKinds[kind].name);
        PostValues(kBlocks, rows, Variant(), column + i, SpecialUnit{n, m_Row[n], m_Detail[n], m_cSensor, m_cMatch});
    }
}
