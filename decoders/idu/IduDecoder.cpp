#include "decoders/idu/IduDecoder.h"

#include "common/TextTable.h"
#include "proto/IduOrders.h"
#include "proto/Model.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"
#include "proto/VFrame.h"

#include <algorithm>
#include <cmath>
#include <utility>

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
//
// WHU and CASCADE units on the outdoor-unit link, counted from the first byte of their part: byte 15 of the page in the
// 14-byte families, 20 in the CRC-16 families.
//
//   byte
//   0      7 pump, 6 flow switch, 5 relay 1, 4 relay 2, 3 three-way, 2 two-way, 0 four-way valve
//   1      7 heater of the storage tank (14-byte families), 6 fan coil, 5 heater, 4 heats water, 2 hot gas,
//          1 fan of the heat sink, 0 sump heater
//   2      7 temperature choice, 0-6 air outlet target
//   3      7 hot water active, 0-6 its target
//   4-6    water inlet, outlet, hot water
//   7      own error (CASCADE); heater outlet (WHU of the CRC-16 families)
//   8      high pressure (CASCADE); heater outlet (WHU of the 14-byte families)
//   9-11   low pressure, suction, discharge
//   12-14  input current, current and voltage of the compressor
//   15, 16 target and speed of the compressor
//   17, 18 valve, heat sink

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

constexpr Table kLines{Section::IndoorUnits};

constexpr struct {
    IduColumn column;
    const char* key;
    Measure measure;
} kColumns[] = {
    {kCapacityColumn, "TXT_IDU_CAPACITY", kUnitSize},
    {kModeColumn, "TXT_IDU_MODE", kModeIcon},
    {kFanColumn, "TXT_IDU_WIND", kFanIcon},
    {kValveColumn, "TXT_IDU_EEV", kPulses},
    {kAirColumn, "TXT_IDU_AIR_TEMP", kCelsius},
    {kPipeInColumn, "TXT_IDU_PIPE_IN_TEMP", kCelsius},
    {kPipeOutColumn, "TXT_IDU_PIPE_OUT_TEMP", kCelsius},
    {kGapColumn, "TXT_IDU_SCSH", kKelvin},
    {kKindColumn, "TXT_IDU_ADDITIONAL_INFORMATION", kWording},
    {kCountColumn, "TXT_IDU_COMMUNICATION", kBare},
    {kCentralColumn, "TXT_IDU_CENTRAL_CONTROL_ADDRESS", kBare},
    {kErrorColumn, "TXT_IDU_ERROR_NUMBER", kWhole},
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

// The byte of a water unit that is the same on all links.
void DecodeRelays(IDU_DETAIL& d, FrameBytes b)
{
    d.waterPump = b.bit(0, 7);
    d.flowSwitch = b.bit(0, 6);
    d.relay1 = b.bit(0, 5);
    d.relay2 = b.bit(0, 4);
    d.threeWay = b.bit(0, 3);
    d.twoWay = b.bit(0, 2);
}

// The indoor units of these systems cool and heat at the same time, so each has a mode of its own.
bool UnitsHaveModes()
{
    return CurrentModel().most.hru > 0 || CurrentModel().protocol.kind == ProtocolKind::Jorin;
}
} // namespace

bool IsModelType(std::initializer_list<int> types)
{
    return std::ranges::find(types, g_Proto.nModelType) != types.end();
}

IduDecoder::IduDecoder(const char* name) : m_cSensor(IduSensors())
{
    ChooseRefrigerant(m_cMatch, name);
    ForgetIdus();
}

// ---- Frames

IDU_ROW& IduDecoder::Reports(int n, int kind, bool told)
{
    IDU_ROW& row = m_Row[n];
    if (told && std::exchange(row.kind, kind) != kind && row.address)
        m_Detail[n] = {}; // another unit has taken its place
    if (!IsCurrent(IduId(n)))
        m_Detail[n].auxiliary = false; // what it told is from before
    if (told)
        row.address = n;
    row.fresh = told;
    told ? NoteReport(IduId(n)) : NoteAbsent(IduId(n));
    return row;
}

void IduDecoder::NoteCapacityCodes(int n, bool newer)
{
    if (m_Row[n].fresh) // else it has told zeros
        g_IduStatus[n].newCapacityCodes = newer;
    g_bAltCapacityTable = std::ranges::any_of(g_IduStatus, &IDU_STATUS::newCapacityCodes);
}

int IduDecoder::DecodeLineRow(FrameBytes b)
{
    const int n = b.bits(0, 0, 7);
    if (!IsUnit(n) || b.bits(8, 4, 2) != 0)
        return 0;
    IDU_ROW& row = Reports(n, b.bits(1, 6, 2) | b.bits(8, 6, 2) << 2, b.Any(1, 7));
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
        d.auxiliary = true;
        DecodeRelays(d, b.From(12));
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

void IduDecoder::DecodeWaterSwitches(IDU_DETAIL& d, FrameBytes b, int kind)
{
    DecodeRelays(d, b);
    d.fcu = b.bit(1, 6);
    d.heater = b.bit(1, 5);
    d.heaterWaterMode = b.bit(1, 4);
    if (kind == kWHU)
        return;
    d.fourWay = b.bit(0, 0);
    d.hotGas = b.bit(1, 2);
    d.fanHeatSink = b.bit(1, 1);
    d.sumpHeater = b.bit(1, 0);
}

void IduDecoder::DecodeWaterUnit(IDU_DETAIL& d, FrameBytes b, int kind)
{
    DecodeWaterSwitches(d, b, kind);
    d.tankHeater = b.bit(1, 7);
    d.tempChoice = b.bit(2, 7);
    d.airOutTarget = b.bits(2, 0, 7);
    d.heatWaterActive = b.bit(3, 7);
    d.heatWaterTarget = b.bits(3, 0, 7);
    d.waterIn = b[4];
    d.waterOut = b[5];
    d.heatWater = b[6];
    if (kind == kWHU)
        return;
    d.cascadeError = b[7];
    d.highPressure = b[8];
    d.lowPressure = b[9];
    d.suction = b[10];
    d.discharge = b[11];
    d.inputCurrent = b[12];
    d.compCurrent = b[13];
    d.compVoltage = b[14];
    d.compTarget = b[15];
    d.compTrace = b[16];
    d.eev = b[17];
    d.heatSink = b[18];
}

void IduDecoder::SetAttributes(const CVFrameParser& packet)
{
    const FrameBytes address = packet.Address2();
    const int n = address[address.size() - 1] - 100;
    if (!IsUnit(n))
        return;
    IDU_ROW& row = m_Row[n];
    int kind = row.kind;
    m_Comm[n] = (m_Comm[n].value_or(0) + 1) & 0xFF;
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
            kind = kOrdinary;
            break;
        case 705:
            row.central = value & 0xFF;
            break;
        default:
            break;
        }
    }
    // A packet may tell only what has changed.
    Reports(n, kind, row.capacity || row.air || row.pipeIn || row.pipeOut);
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
    for (const auto& c : kColumns)
        PostLabel(kLines, c.column, c.measure, c.key);
}

void IduDecoder::PostColumn(int n, int column, int kind, Cell cell, int flag) const
{
    cell.flag = flag;
    PostCell(kLines, n * 100 + column, kind, cell);
}

void IduDecoder::PostName(int n, int colour) const
{
    PostColumn(n, kNameColumn, kLiteral, {GetText("TXT_HEADER_IDU") + std::to_string(n), colour});
}

void IduDecoder::PostMode(int n, int mode, int fan) const
{
    PostColumn(n, kModeColumn, kIduMode, D(mode));
    PostColumn(n, kFanColumn, kIduFan, D(fan));
}

// A line that is only posted again may be from before a pause, or of another system.
void IduDecoder::NoteRunMode(int n, IduMode mode)
{
    if (std::exchange(m_Row[n].fresh, false))
        NoteIduReport(n, mode);
}

void IduDecoder::NoteOlderMode(int n, bool heatsBoth)
{
    const IDU_ROW& row = m_Row[n];
    g_IduStatus[n].nFan = row.run ? row.fan : 0;
    NoteRunMode(n, heatsBoth ? IduMode::Heat : row.run ? IduMode(row.mode & 3) : IduMode::Stop);
}

void IduDecoder::NoteUnlisted(int n)
{
    if (IsUnit(n) && n > UnitCount())
        NoteOlderMode(n, HeatsBoth(m_Row[n]));
}

void IduDecoder::PostOlderMode(int n, bool heatsBoth)
{
    const IDU_ROW& row = m_Row[n];
    PostMode(n, heatsBoth ? 2 : row.run ? row.mode : 0, row.run ? row.fan : 0);

    NoteOlderMode(n, heatsBoth);
    IDU_STATUS& status = g_IduStatus[n];
    if (!row.run || heatsBoth || !(row.mode & 4))
        status.nMode = 0;
    else if (row.mode & 3)
        status.nMode = (row.mode & 3) == 1 ? 2 : (row.mode & 3) == 2 ? 3 : 1;
}

void IduDecoder::PostTemperatures(int n) const
{
    const IDU_ROW& row = m_Row[n];
    if (!row.HasMeasured())
        PostTemperatures(n, {}, {}, {});
    else
        PostTemperatures(n, At(m_cSensor.m_aIduAir, row.air), At(m_cSensor.m_aIduPipe, row.pipeIn),
                         At(m_cSensor.m_aIduPipe, row.pipeOut));
}

void IduDecoder::PostTemperatures(int n, Reported<float> air, Reported<float> in, Reported<float> out,
                                  Cell (*showAir)(double, int, int)) const
{
    constexpr float kNoValue = 300;
    g_IduStatus[n].fAir = air.Or(kNoValue);
    PostColumn(n, kAirColumn, kTemperature, CellOf([&] { return showAir(air, kNormal, 0); }));
    PostColumn(n, kPipeInColumn, kTemperature, CellOf([&] { return F2(in); }));
    PostColumn(n, kPipeOutColumn, kTemperature, CellOf([&] { return F2(out); }));
    const int mode = UnitsHaveModes() ? m_Row[n].mode & 3 : g_OduStatus[0].nMode;
    // Current, or both are from before the gap, and so from the same time.
    const bool sameTime = IsCurrent(OduId(0)) || (!IsSilent(OduId(0)) && !IsCurrent(IduId(n)));
    const float condensing = g_OduStatus[0].fCondensing;
    const bool masterKnown = CurrentModel().ShowsOutdoorValues() && sameTime && !(mode == 2 && std::isnan(condensing));
    if (!masterKnown && !(UnitsHaveModes() && mode == 1)) {
        PostColumn(n, kGapColumn, kNumber, {}); // it would need the mode or the pressure of the outdoor unit
        return;
    }
    const float bubble = condensing - g_OduStatus[0].fHighGlide;
    const Cell gap = CellOf([&] { return mode == 1 ? F2(out - in) : mode == 2 ? F2(bubble - in) : D(0); });
    PostColumn(n, kGapColumn, kDifference, gap, kKelvin.flag);
}

void IduDecoder::PostKindAndCount(int n) const
{
    const int kind = m_Row[n].kind; // an ordinary unit may have got the address of a special one
    PostColumn(n, kKindColumn, kLiteral, IsSpecial(kind) ? Key(kKinds[kind].abbreviation) : Cell{});
    PostColumn(n, kCountColumn, kNumber, IfKnown(m_Comm[n]));
}

void IduDecoder::BlankSilentLine(int n, int textKind) const
{
    if (g_bPlayback || m_Row[n].address != 0)
        return;
    PostMode(n, -1, -1);
    for (int column = kNameColumn; column <= kLastColumn; ++column)
        if (column != kModeColumn && column != kFanColumn)
            PostColumn(n, column, column < kModeColumn ? textKind : kNumber, {});
}

bool IduDecoder::HeatsBoth(const IDU_ROW& row)
{
    return row.run && (row.mode & 3) == 3 && (row.kind == kWHU || row.kind == kCASCADE) &&
           CurrentModel().Has(Feature::WaterAndRoom);
}

void IduDecoder::TellErrors(int n, bool older)
{
    IDU_ROW& row = m_Row[n];
    IDU_DETAIL& d = m_Detail[n];
    if (!older || row.error != 12 || d.cascadeError == 12)
        row.told.Tell("IDU", n, row.error);
    // The two numbers may come in different frames, in any order.
    d.told.Tell("IDU", n, row.error == 12 && d.cascadeError != 12 ? d.cascadeError : 0, false, "bc");
}

void IduDecoder::SetIduSection(int n)
{
    if (n >= 1 && n <= UnitCount())
        PostLine(n);
    NoteUnlisted(n);
    if (IsUnit(n))
        FindKind(n);
    const std::array<int, 8> before = m_nKindCount;
    CountKinds();
    if (m_nKindCount != before)
        PostBlocks();
    else if (IsUnit(n))
        PostBlock(g_SpecialIduKind[n]);
}

void IduDecoder::SetIduSections()
{
    for (int n = 1; n <= UnitCount(); ++n) {
        PostLine(n);
        FindKind(n);
    }
    CountKinds();
    PostBlocks();
}

// ---- Special units

// While a recording is played back, it says which units are special.
void IduDecoder::FindKind(int n) const
{
    if (!g_bPlayback) {
        if (m_Row[n].address != 0) // else as it was heard last: it keeps its place among the others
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
        FindKind(n);
        const int kind = g_SpecialIduKind[n];
        if (!SpecialBlock(kind, Variant()).empty())
            g_SpecialIduList[kind][++m_nKindCount[kind]] = n;
    }
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind)
        g_System.SpecialIduCount[kind] = std::max(g_System.SpecialIduCount[kind], m_nKindCount[kind]);
}

// These units tell half of their values in the auxiliary frame. Before that has come they are zeros, and a zero is 300
// degrees.
bool IduDecoder::HasDetail(int n) const
{
    const int kind = m_Row[n].kind;
    const bool line = g_Setup.bIduLink, idu3 = Variant() == kIdu3;
    const bool inTwoFrames = (kind == kWHU && line) || (kind == kCASCADE && (line || idu3)) || (kind == kAWHP && idu3);
    return m_Row[n].address && (!inTwoFrames || m_Detail[n].auxiliary);
}

void IduDecoder::PostBlocks() const
{
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind)
        PostBlock(kind, true);
}

// All units of a kind. anew: a longer block may have stood here, which another kind has moved to the right.
void IduDecoder::PostBlock(int kind, bool anew) const
{
    const auto& counts = g_System.SpecialIduCount;
    if (!IsSpecial(kind) || counts[kind] == 0)
        return;
    const auto rows = SpecialBlock(kind, Variant());
    if (rows.empty())
        return;
    int column = 1; // behind the blocks of the lower kinds
    for (int lower = kAWHP; lower < kind; ++lower)
        column += counts[lower] ? counts[lower] + 1 : 0;
    constexpr int kBlockColumns = 71, kBlockRows = 51;
    if (column + counts[kind] > kBlockColumns)
        return;

    constexpr Table kBlocks{Group::SpecialIdu, 1, 2};
    PostLabel(kBlocks, 100 + column, Shaded(kText), kKinds[kind].name);
    PostLabels(kBlocks, rows, Variant(), column);
    for (int i = 1; i <= counts[kind]; ++i) {
        const int n = i <= m_nKindCount[kind] ? g_SpecialIduList[kind][i] : 0;
        PostLabel(kBlocks, 100 + column + i, Shaded(kText), kKinds[kind].name);
        if (n && (HasDetail(n) || g_bPlayback))
            PostValues(kBlocks, rows, Variant(), column + i,
                       SpecialUnit{n, m_Row[n], m_Detail[n], m_cSensor, m_cMatch});
        else // not heard of yet, not whole, or it has become a unit of another kind
            for (int row = kBlocks.first; row < kBlocks.first + CountRows(rows, Variant()); ++row)
                PostCell(kBlocks, row * 100 + column + i, kLiteral, {});
    }
    for (int row = kBlocks.first + CountRows(rows, Variant()); anew && row <= kBlockRows; ++row) {
        PostLabel(kBlocks, row * 100 + column, Light(kText), "");
        for (int i = 1; i <= counts[kind]; ++i)
            PostCell(kBlocks, row * 100 + column + i, kLiteral, {});
    }
}
