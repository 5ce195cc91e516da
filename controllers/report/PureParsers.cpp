#include "controllers/report/PureParsers.h"

#include "common/SensorTable.h"
#include "controllers/Reading.h"
#include "controllers/report/ReportNames.h"
#include "platform/core/Text.h"
#include "proto/ModelTable.h"
#include "proto/SystemState.h"

using namespace report_names;

namespace
{
constexpr int kLongestPage = 1024;

// ---- How bytes become an item

struct Source {
    int id;
    FrameBytes bytes; // from the place of the value on
    const CRefrigTable* refrigerant = nullptr;
};

struct Field {
    DataId id;
    int place;
    DataItem (*item)(const Source&);
};

// A value whose byte has not come is "-".
DataItem ItemAt(FrameBytes bytes, int place, int id, DataItem (*item)(const Source&),
                const CRefrigTable* refrigerant = nullptr)
{
    return place < bytes.size() ? item({id, bytes.From(place), refrigerant}) : DataItem(id, "-");
}

// `offset`: the number of the record or unit, which is part of the id.
void AddFields(DataList& list, std::span<const Field> fields, FrameBytes bytes, int offset = 0,
               const CRefrigTable* refrigerant = nullptr)
{
    for (const Field& field : fields)
        list.AddItem(ItemAt(bytes, field.place, field.id + offset, field.item, refrigerant));
}

template <int Factor, int Plus = 0>
DataItem Times(const Source& s)
{
    return {s.id, float(s.bytes[0] * Factor + Plus)};
}

constexpr auto Number = Times<1>;

DataItem Signed(const Source& s)
{
    return {s.id, float(s.bytes.s8(0))};
}

DataItem Fifths(const Source& s)
{
    return {s.id, float(s.bytes[0]) / 5};
}

DataItem WordBE(const Source& s)
{
    return {s.id, float(s.bytes.u16be(0))};
}

template <int High, int Low = High>
DataItem Bits(const Source& s)
{
    return {s.id, float(s.bytes.bits(0, Low, High - Low + 1))};
}

// Code 0 is a sensor that is not there.
template <const Curve<int, 256>& Sensor, int PerDegree>
DataItem Degrees(const Source& s)
{
    return s.bytes[0] ? DataItem(s.id, float(Sensor[s.bytes[0]]) / PerDegree) : DataItem(s.id, "-");
}

constexpr auto Air = Degrees<g_AirSensorTable, 10>, Pipe = Degrees<g_PipeSensorTable, 10>;
constexpr auto Suction = Degrees<g_SuctionSensorTable, 10>;
constexpr auto Discharge = Degrees<g_DischargeSensorTable, 1>, HeatSink = Degrees<g_HighRangeSensorTable2, 1>;

template <auto At>
DataItem Refrigerant(const Source& s)
{
    return s.bytes[0] ? DataItem(s.id, float((s.refrigerant->*At)(s.bytes[0]))) : DataItem(s.id, "-");
}

// It ends before the first byte that is neither letter nor digit.
template <int Length>
DataItem Text(const Source& s)
{
    const auto counts = [](int c) {
        return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
    };
    std::string text;
    for (int i = 0; i < Length && counts(s.bytes[i]); ++i)
        text += char(s.bytes[i]);
    return {s.id, text};
}

// ---- Single packages

DataItem MainVersion(const Source& s)
{
    return {s.id, Format("%02d%02d%02d%02d", s.bytes[0], s.bytes[1], s.bytes[2], s.bytes[3])};
}

DataItem Revision(const Source& s)
{
    return {s.id, std::to_string(s.bytes[0])};
}

DataItem EepromVersion(const Source& s)
{
    return {s.id, Format("%04X", unsigned(s.bytes.u16be(0)))};
}

// The Aeris M has another sensor there, as its black box says too.
DataItem SuctionOfCompact(const Source& s)
{
    return g_Proto.nModelType == Type::AerisM ? Pipe(s) : Suction(s);
}

// For the name that has two ids.
DataItem SecondNumber(const Source& s)
{
    return Number({s.id + 1, s.bytes});
}

// clang-format off
constexpr Field kPackage[] = {
    {"TEXT_ITR_MAIN_SW_VERSION",            35, MainVersion},
    {"TEXT_ITR_MAIN_SW_REVISION",           39, Revision},
    {"TEXT_ITR_EEPROM_SW_VERSION",          59, EepromVersion},
    {"TEXT_SERIAL_NUM",                     21, Text<12>},
    {"TEXT_PRODUCT_NUM",                     4, Text<15>},
    {"TEXT_ITR_ODU_CAPA",                   63, Number},
    {"ID_ITR_CONNECTED_IDU_NUM",            64, Number},
    {"ID_ITR_CONNECTED_IDU_NUM",            65, SecondNumber},
    {"ID_ITR_IDU_TEMP_AVG",                 68, Air},
    {"ID_ITR_ODU_TEMP",                     69, Air},
    {"TEXT_ITR_ODU_RUN_MODE",               70, Number},
    {"ID_ITR_TEST_RESULT",                  73, Number},
    {"ID_ITR_TEST_RUN_ODU_ERROR",           72, Number},
    {"ID_ITR_ODU_HIGH_PRESS",               75, WordBE},
    {"ID_ITR_ODU_LOW_PRESS",                77, WordBE},
    {"ID_ITR_ODU_INV_HZ",                   79, Number},
    {"ID_ITR_ODU_FAN1_RPM",                 80, Times<10>},
    {"ID_ITR_ODU_FAN2_RPM",                 81, Times<10>},
    {"ID_ITR_ODU_AIR_TEMP_AD",              82, Air},
    {"ID_ITR_ODU_INV_DISCHARGE_TEMP_AD",    83, Discharge},
    {"ID_ITR_ODU_INV_SUCTION_PIPE_TEMP_AD", 84, Pipe},
    {"ID_ITR_ODU_HEATSINK_TEMP_AD",         85, HeatSink},
    {"ID_ITR_ODU_MIDPIPE_TEMP_AD",          86, Pipe},
    {"ID_ITR_ODU_OUTPIPE_TEMP_AD",          87, Pipe},
    {"ID_ITR_ODU_INPUT_CURRENT",            89, Fifths},
    {"ID_ITR_ODU_INPUT_VOLTAGE",            88, Times<1, 140>},
    {"ID_ITR_ODU_DCLINK_VOLTAGE",           90, Times<5>},
    {"ID_ITR_ODU_COMP_UPCURRENT",           91, Times<5>},
    {"ID_ITR_ODU_HOTGAS",                   92, Number},
};

constexpr int kFirstError = 101, kErrorBytes = 2;
constexpr Field kPackageError[] = {
    {"ID_ITR_PRODUCT_ERROR_TYPE", 0, Bits<7>},
    {"ID_ITR_PRODUCT_ERROR_NUM",  0, Bits<6, 0>},
    {"ID_ITR_PRODUCT_ERROR_CODE", 1, Number},
};

constexpr int kFirstIdu = 4, kPackageIduBytes = 36, kPackageIdusAPage = 4;
constexpr Field kPackageIdu[] = {
    {"ID_ITR_IDU_CAPA_1",        0, Number},
    {"ID_ITR_IDU_TEMP_1",        1, Air},
    {"ID_ITR_IDU_PIPE_IN_1",     2, Pipe},
    {"ID_ITR_IDU_PIPE_OUT_1",    3, Pipe},
    {"ID_ITR_IDU_EEV_1",         4, WordBE},
    {"ID_ITR_IDU_MODEL_NAME_1",  7, Text<15>},
    {"ID_ITR_IDU_SERIAL_NUM_1", 22, Text<12>},
};

// ---- CtrlPixo4

constexpr Field kMainRecord[] = {
    {"TEXT_ITR_ODU_TEMP",         18, Air},
    {"TEXT_ITR_ODU_BEFORE_TEMP",  24, Air},
    {"TEXT_ITR_ODU_RUN_MODE",     41, Bits<7, 6>},
    {"ID_ITR_RESULT_TEST_RUN",    11, Number},
    {"ID_ITR_TEST_RUN_ODU_ERROR", 36, Number},
    {"TEXT_ITR_IDU_NUMBER",       32, Number},
};

constexpr Field kRecord[] = {
    {"ID_BB_INV1_TARGET",            4, Number},
    {"ID_BB_INV1_CURRENT",           5, Number},
    {"ID_BB_FAN1_TARGET",            6, Times<10>},
    {"ID_BB_FAN1_CURRENT",           7, Times<10>},
    {"ID_BB_FAN2_TARGET",            8, Times<10>},
    {"ID_BB_FAN2_CURRENT",           9, Times<10>},
    {"ID_BB_MAIN_EEV1",             10, Times<8>},
    {"ID_BB_SC_EEV",                12, Times<8>},
    {"ID_BB_HIGH_PRESSURE",         14, Refrigerant<&CRefrigTable::HighPressure8>},
    {"ID_BB_LOW_PRESSURE",          15, Refrigerant<&CRefrigTable::LowPressure8>},
    {"ID_FDD_COND_HIPRESS_TRC",     14, Refrigerant<&CRefrigTable::HighSatTemp8>},
    {"ID_BB_DISCHARGE_INV1",        16, Discharge},
    {"ID_BB_SUNCTION_TEMP",         17, SuctionOfCompact},
    {"ID_BB_AIR_TEMP",              18, Air},
    {"ID_BB_LIQ_TEMP",              19, Pipe},
    {"ID_BB_SC_OUT_TEMP",           20, Pipe},
    {"ID_BB_HEX_TEMP",              22, Pipe},
    {"ID_BB_I_INV1",                25, Fifths},
    {"ID_BB_V_INV1",                26, Times<5>},
    {"ID_BB_I_PHASE_INV1",          27, Fifths},
    {"ID_BB_V_INV1_DC_LINK",        28, Times<5>},
    {"ID_BB_COMP_IPM_TEMP",         29, Signed},
    {"ID_BB_IDU_CONBINATION_RATIO", 31, Number},
    {"ID_BB_ERROR_NUM",             36, Number},
    {"ID_BB_4WAY",                  37, Bits<7>},
    {"ID_BB_COMP_PRE_HEAT",         37, Bits<2>},
    {"ID_BB_HOT_GAS",               38, Bits<7>},
    {"ID_BB_OPER_MODE",             41, Bits<7, 6>},
};

constexpr int kIduBytes = 7, kIdusAPage = 5, kIduError = 5;
constexpr struct {
    IduValue value;
    int place;
    DataItem (*item)(const Source&);
} kIduOfRecord[] = {
    {kPipeIn,    1, Pipe},
    {kPipeOut,   2, Pipe},
    {kEev,       4, Times<10>},
    {kAir,       0, Air},
    {kAirBefore, 6, Air},
};
// clang-format on
} // namespace

bool IPureParser::setData(FrameBytes page)
{
    if (!check(page))
        return false;
    m_page.assign(page.Bytes().begin(), page.Bytes().end());
    return true;
}

bool IPureParser::setCount(int idus)
{
    if (idus >= 1)
        m_idus = idus;
    return idus >= 1;
}

void IPureParser::parsingToDataList(DataList& list) const
{
    if (!m_page.empty())
        Parse(FrameBytes(m_page), m_idus, list);
}

bool ParserForSingle::check(FrameBytes page) const
{
    return page.size() <= kLongestPage && page[0] == 0x11 && page[2] <= page.size() && page[3] >= 1 && page[3] <= 4;
}

void ParserForSingle::Parse(FrameBytes page, int, DataList& list) const
{
    if (page[3] == 1) {
        AddFields(list, kPackage, page);
        for (int n = 0; n < kErrors; ++n)
            AddFields(list, kPackageError, page.From(kFirstError + kErrorBytes * n), n + 1);
        return;
    }
    for (int n = 0; n < kPackageIdusAPage; ++n)
        AddFields(list, kPackageIdu, page.From(kFirstIdu + kPackageIduBytes * n),
                  kPackageIdusAPage * (page[3] - 2) + n);
}

bool VexilParserForPixo4::check(FrameBytes page) const
{
    return page.size() <= kLongestPage && page[0] == 0x02 && page[1] <= page.size() && page[2] >= 'x' && page[2] <= 'z';
}

void VexilParserForPixo4::Parse(FrameBytes page, int idus, DataList& list) const
{
    const int record = page.bits(3, 3, 5) + 1;
    const bool isMain = record == kRecords;
    if (page[2] == 'x') {
        const FrameBytes values = reading::Measured(page, 4, 41);
        if (isMain) {
            AddFields(list, kMainRecord, values);
            list.AddItem({DataId("ID_ITR_IS_OLD_ITR"), 0.0f}); // it is not known where a unit says so
            list.AddItem({DataId("ID_IDU_CAPACITY_TYPE"), float(g_bAltCapacityTable)});
        }
        AddFields(list, kRecord, values, record, &m_refrigerant);
        return;
    }
    const int first = page[2] == 'y' ? 1 : 1 + kIdusAPage;
    for (int idu = first; idu < first + kIdusAPage && idu <= idus; ++idu) {
        const FrameBytes b = reading::Measured(page.From(kFirstIdu + kIduBytes * (idu - first)), 0, kIduBytes - 1);
        for (const auto& row : kIduOfRecord)
            list.AddItem(ItemAt(b, row.place, IduValueId(idu, row.value) + record, row.item));
        if (isMain && (b[kIduError] || !b.size()))
            list.AddItem(ItemAt(b, kIduError, IduErrorId(idu), Number));
    }
}
