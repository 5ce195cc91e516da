#pragma once

#include <span>
#include <string_view>

// The names that may stand in a template with named fields, and the ids of their items in a DataList.
namespace report_names
{
struct Name {
    std::string_view name;
    int id;
};

// clang-format off
inline constexpr Name kOnce[] = {
    {"TEXT_LANG_TYPE",             1010},
    {"TEXT_UNIT_TEMP",             1000},
    {"TEXT_UNIT_PRESSURE",         1001},
    {"TEXT_UNIT_CALORY",           1011},
    {"TEXT_MODEL_NAME",            2001},
    {"TEXT_WRITE_DATE",            2002},
    {"TEXT_SITE_NAME",             1008},
    {"TEXT_USER_MODEL_NAME",       2004},
    {"TEXT_INSTALLER_NAME",        1002},
    {"TEXT_DISTRIBUTOR_NAME",      2005},
    {"TEXT_ITR_ODU_CAPA",          2006},
    {"TEXT_ITR_IDU_NUMBER",        2007},
    {"TEXT_VARO_VERSION",          2016},
    {"TEXT_ITR_MAIN_SW_VERSION",   2009},
    {"TEXT_ITR_MAIN_SW_REVISION",  2008},
    {"TEXT_ITR_EEPROM_SW_VERSION", 2010},
    {"TEXT_ITR_IDU_TEMP",          2011},
    {"TEXT_ITR_ODU_TEMP",          2012},
    {"TEXT_ITR_ODU_BEFORE_TEMP",   2003},
    {"TEXT_ITR_ODU_RUN_MODE",      2013},
    {"ID_ITR_RESULT_TEST_RUN",     2014},
    {"ID_ITR_TEST_RUN_ODU_ERROR",  2015},
    {"ID_ITR_REFRIGERANT_CHECK",   2022},
    {"ID_ITR_ODU_EEV_CHECK",       2017},
    {"ID_ITR_IDU_EEV_CHECK",       2018},
    {"ID_FDD_IDU1_ERROR",          3001},
    {"ID_FDD_IDU2_ERROR",          3002},
    {"ID_FDD_IDU3_ERROR",          3003},
    {"ID_FDD_IDU4_ERROR",          3004},
    {"ID_FDD_IDU5_ERROR",          3005},
    {"ID_FDD_IDU6_ERROR",          3006},
    {"ID_FDD_IDU7_ERROR",          3007},
    {"ID_FDD_IDU8_ERROR",          3008},
    {"ID_FDD_IDU9_ERROR",          3009},
    {"ID_FDD_IDU10_ERROR",         30010},
    {"ID_ITR_IS_OLD_ITR",          2019},
    {"TEXT_SERIAL_NUM",            2020},
    {"TEXT_PRODUCT_NUM",           2021},
    {"ID_IDU_CAPACITY_TYPE",       122400},
};

// With _01 to _64 behind them; the id grows by that number.
constexpr int kIdus = 64;
inline constexpr Name kOfEachIdu[] = {
    {"TEXT_ITR_IDU_CAPA",     120600},
    {"ID_ITR_IDU_MODEL_NAME", 121000},
    {"ID_ITR_IDU_SERIAL_NUM", 120910},
};

// With _01 to _17. The last record is the main one.
constexpr int kRecords = 17;
inline constexpr Name kOfEachRecord[] = {
    {"ID_BB_INV1_TARGET",           100100},
    {"ID_BB_INV1_CURRENT",          100200},
    {"ID_BB_FAN1_TARGET",           100300},
    {"ID_BB_FAN1_CURRENT",          100400},
    {"ID_BB_FAN2_TARGET",           100500},
    {"ID_BB_FAN2_CURRENT",          100600},
    {"ID_BB_MAIN_EEV1",             100700},
    {"ID_BB_SC_EEV",                100800},
    {"ID_BB_HIGH_PRESSURE",         100900},
    {"ID_BB_LOW_PRESSURE",          101000},
    {"ID_BB_DISCHARGE_INV1",        101100},
    {"ID_BB_SUNCTION_TEMP",         101200},
    {"ID_BB_AIR_TEMP",              101300},
    {"ID_BB_LIQ_TEMP",              101400},
    {"ID_BB_SC_OUT_TEMP",           101500},
    {"ID_BB_HEX_TEMP",              101600},
    {"ID_BB_I_INV1",                101700},
    {"ID_BB_V_INV1",                101800},
    {"ID_BB_I_PHASE_INV1",          101900},
    {"ID_BB_V_INV1_DC_LINK",        102000},
    {"ID_BB_COMP_IPM_TEMP",         102100},
    {"ID_BB_TOTAL_IDU_NUM",         102200},
    {"ID_BB_ON_IDU_NUM",            102300},
    {"ID_BB_COOL_IDU_NUM",          102400},
    {"ID_BB_HEAT_IDU_NUM",          102500},
    {"ID_BB_IDU_CONBINATION_RATIO", 120500},
    {"ID_BB_ERROR_NUM",             102600},
    {"ID_BB_4WAY",                  102700},
    {"ID_BB_COMP_PRE_HEAT",         102800},
    {"ID_BB_HOT_GAS",               102900},
    {"ID_BB_BASE_HEATER",           103000},
    {"ID_BB_FAN_OVERLOAD",          103100},
    {"ID_BB_INV1_IPM_LIMIT",        103200},
    {"ID_BB_INV1_OVERLOAD",         103300},
    {"ID_BB_IN_VOLT_LIMIT",         103400},
    {"ID_BB_IN_I_LIMIT",            103500},
    {"ID_BB_OPER_MODE",             103600},
    {"ID_BB_OIL_RETURN",            103700},
    {"ID_BB_ALL_DEFROST",           103800},
    {"ID_BB_INV1_ERROR",            103900},
    {"ID_BB_FAN2_ERROR",            104000},
    {"ID_BB_FAN1_ERROR",            104100},
    {"ID_BB_HUMIDITY",              104200},
};
inline constexpr Name kCondensing[] = {{"ID_FDD_COND_HIPRESS_TRC", 122100}};

// A record holds ten indoor units too: ID_FDD_IDU1_PIPE_IN_01 to ID_FDD_IDU10_BEFORE_AIR_TEMP_17.
constexpr int kIdusOfRecord = 10;
enum IduValue { kPipeIn, kPipeOut, kEev, kAir, kAirBefore };
inline constexpr const char* kIduValues[] = {"PIPE_IN", "PIPE_OUT", "EEV", "AIR_TEMP", "BEFORE_AIR_TEMP"};

// ---- Single packages alone

inline constexpr Name kOfPackage[] = {
    {"TEXT_SERIAL_NUM",                     2020},
    {"ID_ITR_CONNECTED_IDU_NUM",            120700},
    {"ID_ITR_CONNECTED_IDU_NUM",            120701},
    {"ID_ITR_IDU_TEMP_AVG",                 120702},
    {"ID_ITR_ODU_TEMP",                     120703},
    {"ID_ITR_ODU_HIGH_PRESS",               120704},
    {"ID_ITR_ODU_LOW_PRESS",                120705},
    {"ID_ITR_ODU_INV_HZ",                   120706},
    {"ID_ITR_ODU_FAN1_RPM",                 120707},
    {"ID_ITR_ODU_FAN2_RPM",                 120708},
    {"ID_ITR_ODU_AIR_TEMP_AD",              120709},
    {"ID_ITR_ODU_INV_DISCHARGE_TEMP_AD",    120710},
    {"ID_ITR_ODU_INV_SUCTION_PIPE_TEMP_AD", 120711},
    {"ID_ITR_ODU_HEATSINK_TEMP_AD",         120712},
    {"ID_ITR_ODU_MIDPIPE_TEMP_AD",          120713},
    {"ID_ITR_ODU_OUTPIPE_TEMP_AD",          120714},
    {"ID_ITR_ODU_INPUT_CURRENT",            120715},
    {"ID_ITR_ODU_INPUT_VOLTAGE",            120716},
    {"ID_ITR_ODU_DCLINK_VOLTAGE",           120717},
    {"ID_ITR_ODU_COMP_UPCURRENT",           120718},
    {"ID_ITR_ODU_HOTGAS",                   120719},
    {"ID_ITR_ODU_ERROR_STR",                120901},
    {"ID_ITR_IDU_ERROR_STR",                120902},
    {"ID_ITR_TEST_RESULT",                  120903},
};

// The first of twelve each. The others end in _2 to _9, _010, _011 and _012.
constexpr int kIdusOfPackage = 12;
inline constexpr Name kOfPackageIdu[] = {
    {"ID_ITR_IDU_CAPA_1",       120720},
    {"ID_ITR_IDU_PIPE_IN_1",    120732},
    {"ID_ITR_IDU_PIPE_OUT_1",   120744},
    {"ID_ITR_IDU_TEMP_1",       120756},
    {"ID_ITR_IDU_EEV_1",        120768},
    {"ID_ITR_IDU_SERIAL_NUM_1", 120780},
    {"ID_ITR_IDU_MODEL_NAME_1", 122001},
};

// With _01 to _10.
constexpr int kErrors = 10;
inline constexpr Name kOfEachError[] = {
    {"ID_ITR_PRODUCT_ERROR_TYPE", 120850},
    {"ID_ITR_PRODUCT_ERROR_NUM",  120800},
    {"ID_ITR_PRODUCT_ERROR_CODE", 120880},
};
// clang-format on

// Without the number of the record.
constexpr int IduValueId(int idu, IduValue value)
{
    if (value == kAirBefore)
        return 122180 + 20 * idu;
    return idu == 3 && value == kPipeIn ? 112500 : 110100 + 1000 * idu + 100 * value;
}

// The first id of a name of the tables above. Any other name does not compile.
struct DataId {
    int id = 0;

    consteval DataId(const char* name)
    {
        const std::span<const Name> tables[] = {kOnce,      kOfEachIdu,    kOfEachRecord, kCondensing,
                                                kOfPackage, kOfPackageIdu, kOfEachError};
        for (const auto& table : tables)
            for (const Name& row : table)
                if (!id && row.name == name)
                    id = row.id;
        if (!id)
            throw "no such name";
    }
    constexpr operator int() const { return id; }
};

constexpr int IduErrorId(int idu)
{
    return idu == kIdusOfRecord ? DataId("ID_FDD_IDU10_ERROR") : DataId("ID_FDD_IDU1_ERROR") + idu - 1;
}
} // namespace report_names
