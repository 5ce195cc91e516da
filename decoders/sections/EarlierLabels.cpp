#include "decoders/sections/EarlierLabels.h"

#include "decoders/sections/OduCommon.h"
#include "proto/ModelTable.h"

#include <bitset>

namespace
{
using namespace Type;

class TypeSet
{
public:
    TypeSet(int type) { m_types.set(std::size_t(type)); }
    TypeSet(std::initializer_list<TypeSet> sets)
    {
        for (const TypeSet& set : sets)
            m_types |= set.m_types;
    }
    bool Has(int type) const { return type >= 0 && type < int(m_types.size()) && m_types[std::size_t(type)]; }

private:
    std::bitset<kModelTypes> m_types;
};

struct Label {
    Table place; // its first row is the label's
    const char* key;
    Measure measure;
    TypeSet types;
};

// clang-format off
// They have much in common.
const TypeSet kCompact = {HighTemp, Pixo, AerisS, AerisS_HS, AerisM, AerisS_HR, Residence};
const TypeSet kPackagesII = {PackageII, PackageII_B, Davedu, Vizudi};
const TypeSet kAerisIV = {AerisIV, AerisIV_HR, AerisIV_Plus};
const TypeSet kAerisIII = {AerisIII, AerisIII_HR};
const TypeSet kOrbelIII = {OrbelIII, OrbelIII_3P};
const TypeSet kCdus = {CDU2, CDU_R};
const TypeSet kSingles = {SinglePressure, SingleTemp};

const TypeSet kWithoutPressures = {AerisII_MM, AerisII_MS, SingleTemp};
const TypeSet kLowPressureOnly = {CondensingUnit, PackageS, Residence, kCdus};

const Label kLabels[] = {
    {{Section::OnOff,       1,  1}, "TXT_ACCUM",                      kLamp,              {kAerisIV, kAerisIII}},
    {{Section::OnOff,       1,  1}, "TXT_HOTGAS",                     kLamp,              {Package}},
    {{Section::OnOff,       1,  2}, "TXT_COMP1_STD",                  kLamp,              {Package}},
    {{Section::OnOff,       1,  2}, "TXT_HOTGAS",                     kLamp,              {HighTemp, Pixo, Orbel, AerisS, AerisS_HS, kOrbelIII}},
    {{Section::OnOff,       1,  2}, "TXT_THERMO_MODE",                kLamp,              {Residence}},
    {{Section::OnOff,       1,  3}, "TXT_4WAY",                       kLamp,              {kSingles}},
    {{Section::OnOff,       1,  3}, "TXT_HEX_HIGH",                   kLamp,              {kAerisIV}},
    {{Section::OnOff,       1,  3}, "TXT_HOTGAS",                     kLamp,              {CondensingUnit, AerisIII, kCdus}},
    {{Section::OnOff,       1,  4}, "TXT_COMP1_OIL_LEVEL",            kLamp,              {Davedu, Vizudi}},
    {{Section::OnOff,       1,  4}, "TXT_HEX_LOW",                    kLamp,              {kAerisIV}},
    {{Section::OnOff,       1,  4}, "TXT_HOTGAS",                     kLamp,              {AerisIII_HR}},
    {{Section::OnOff,       1,  5}, "TXT_RECEIVER_IN",                kLamp,              {kAerisIV}},
    {{Section::OnOff,       1,  6}, "TXT_RECEIVER_OUT",               kLamp,              {kAerisIV}},
    {{Section::OnOff,       1,  7}, "TXT_COMP1_STD",                  kLamp,              {AerisIII}},
    {{Section::OnOff,       1,  7}, "TXT_VAPOR_INJECTION",            kLamp,              {kAerisIV}},
    {{Section::OnOff,       1,  8}, "TXT_COMP1_STD",                  kLamp,              {AerisIII_HR}},
    {{Section::OnOff,       1,  8}, "TXT_COMP2_STD",                  kLamp,              {AerisIII}},
    {{Section::OnOff,       1,  9}, "TXT_COMP2_STD",                  kLamp,              {AerisIII_HR}},
    {{Section::OnOff,       2,  1}, "TXT_ACT_HEX_VAPOER_VALVE",       kLamp,              {kAerisIV}},
    {{Section::OnOff,       2,  4}, "TXT_COMP1_OIL_LEVEL",            kLamp,              {Vizudi}},
    {{Section::OnOff,       2,  4}, "TXT_EQ_VALVE",                   kLamp,              {AerisIV_Plus}},
    {{Section::OnOff,       2,  5}, "TXT_HEX_HIGH",                   kLamp,              {kAerisIII}},
    {{Section::OnOff,       2,  6}, "TXT_HEX_LOW",                    kLamp,              {kAerisIII}},
    {{Section::Actuators,   1,  1}, "TXT_INV1_TARGETTING_N_TRACE",    kHertz,             {Package, kPackagesII, kAerisIV, kAerisIII}},
    {{Section::Actuators,   1,  2}, "TXT_INV1_TRACE",                 kHertz,             {Monobloc, CondensingUnit, PackageS, Orbel, kCompact, kOrbelIII, kSingles}},
    {{Section::Actuators,   1,  2}, "TXT_INV2_TARGETTING_N_TRACE",    kHertz,             {kAerisIV}},
    {{Section::Actuators,   1,  3}, "TXT_FAN1_TRACE",                 kRpm,               {Package, kPackagesII, kAerisIII}},
    {{Section::Actuators,   1,  4}, "TXT_FAN1_TRACE",                 kRpm,               {Monobloc, CondensingUnit, PackageS, Orbel, kCompact, kAerisIV, kOrbelIII, kCdus, kSingles}},
    {{Section::Actuators,   1,  5}, "TXT_COMP_TIME",                  kWhole,             {kCdus}},
    {{Section::Actuators,   1,  5}, "TXT_FAN2_TRACE",                 kRpm,               {Package, kPackagesII, kAerisIV, kAerisIII}},
    {{Section::Actuators,   1,  5}, "TXT_MAIN_EEV",                   kPulses,            {Orbel}},
    {{Section::Actuators,   1,  6}, "TXT_FAN2_TRACE",                 kRpm,               {Monobloc, kCompact, kSingles}},
    {{Section::Actuators,   1,  6}, "TXT_MAIN_EEV",                   kPulses,            {Package, kPackagesII, kAerisIV, kAerisIII}},
    {{Section::Actuators,   1,  6}, "TXT_SC_EEV",                     kPulses,            {Orbel, kOrbelIII}},
    {{Section::Actuators,   1,  7}, "TXT_IDU_FAN_TGT",                kRpm,               {Davedu, Vizudi}},
    {{Section::Actuators,   1,  7}, "TXT_MAIN_EEV",                   kPulses,            {PackageS, kCompact, kSingles}},
    {{Section::Actuators,   1,  7}, "TXT_SUB_EEV",                    kPulses,            {Package, PackageII, PackageII_B, kAerisIV, kAerisIII}},
    {{Section::Actuators,   2,  1}, "TXT_INV1_TARGETTING_N_TRACE",    kHertz,             {PackageII_B, Vizudi}},
    {{Section::Actuators,   2,  1}, "TXT_SC_EEV",                     kPulses,            {kCompact, kAerisIV, kAerisIII}},
    {{Section::Actuators,   2,  2}, "TXT_DVI_EEV",                    kPulses,            {AerisIV_Plus}},
    {{Section::Actuators,   2,  2}, "TXT_OIl_EQ_EEV",                 kPulses,            {AerisIV, AerisIV_HR}},
    {{Section::Actuators,   2,  2}, "TXT_SUB_EEV",                    kPulses,            {Monobloc}},
    {{Section::Actuators,   2,  3}, "TXT_FAN1_TRACE",                 kRpm,               {PackageII_B, Vizudi}},
    {{Section::Actuators,   2,  3}, "TXT_VI_EEV1",                    kPulses,            {Monobloc, kAerisIV}},
    {{Section::Actuators,   2,  4}, "TXT_VI_EEV2",                    kPulses,            {kAerisIV}},
    {{Section::Actuators,   2,  5}, "TXT_FAN2_TRACE",                 kRpm,               {PackageII_B, Vizudi}},
    {{Section::Actuators,   2,  6}, "TXT_MAIN_EEV",                   kPulses,            {PackageII_B, Vizudi}},
    {{Section::Actuators,   2,  7}, "TXT_IDU_FAN_CUR",                kRpm,               {Davedu, Vizudi}},
    {{Section::Actuators,   2,  7}, "TXT_SUB_EEV",                    kPulses,            {PackageII_B}},
    {{Section::Sensors,     1,  1}, "TXT_AIR_TEMP",                   kCelsius,           {CondensingUnit, Package, PackageS, AerisS_HR, Residence, kPackagesII, kAerisIV, kAerisIII, kOrbelIII, kCdus, kSingles}},
    {{Section::Sensors,     1,  2}, "TXT_SUCTION_TEMP",               kCelsius,           {HighTemp, Pixo, Monobloc, Package, Orbel, AerisS, AerisS_HS, AerisS_HR, Residence, kPackagesII, kAerisIV, kAerisIII, kOrbelIII, kCdus, kSingles}},
    {{Section::Sensors,     1,  2}, "TXT_SUCTION_TEMP_HEX",           kCelsius,           {AerisM}},
    {{Section::Sensors,     1,  3}, "TXT_INV1_DISCHARGE_TEMP",        kCelsius,           {SingleTemp}},
    {{Section::Sensors,     1,  4}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {SingleTemp}},
    {{Section::Sensors,     1,  4}, "TXT_INV1_DISCHARGE_TEMP",        kCelsius,           {PackageS}},
    {{Section::Sensors,     1,  5}, "TXT_HEAT_EXCHANGER_OUT_TEMP",    kCelsius,           {SingleTemp}},
    {{Section::Sensors,     1,  5}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {PackageS}},
    {{Section::Sensors,     1,  5}, "TXT_INV1_DISCHARGE_TEMP",        kCelsius,           {Monobloc, CondensingUnit, SinglePressure, Package, Orbel, kCompact, kPackagesII, kAerisIV, kAerisIII, kOrbelIII, kCdus}},
    {{Section::Sensors,     1,  6}, "TXT_COMP_HEATSINK_TEMP",         kCelsius,           {PackageS}},
    {{Section::Sensors,     1,  6}, "TXT_EVAPORATOR_IN_TEMP",         kCelsius,           {PackageII, PackageII_B}},
    {{Section::Sensors,     1,  6}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {Monobloc, CondensingUnit, SinglePressure, Orbel, Davedu, Vizudi, kCompact, kCdus}},
    {{Section::Sensors,     1,  6}, "TXT_INV2_DISCHARGE_TEMP",        kCelsius,           {kAerisIV}},
    {{Section::Sensors,     1,  6}, "TXT_SC_PIPE_OUT_TEMP",           kCelsius,           {kOrbelIII}},
    {{Section::Sensors,     1,  6}, "TXT_STD_COMP1_DISCHARGE_TEMP",   kCelsius,           {Package, kAerisIII}},
    {{Section::Sensors,     1,  7}, "TXT_EVAPORATOR_OUT_TEMP",        kCelsius,           {PackageII, PackageII_B}},
    {{Section::Sensors,     1,  7}, "TXT_HEAT_EXCHANGER_OUT_TEMP",    kCelsius,           {SinglePressure}},
    {{Section::Sensors,     1,  7}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {kAerisIV}},
    {{Section::Sensors,     1,  7}, "TXT_IDU_HEX_IN",                 kCelsius,           {Davedu, Vizudi}},
    {{Section::Sensors,     1,  7}, "TXT_INV1_DSH_TRACE",             Unflagged(kKelvin), {PackageS}},
    {{Section::Sensors,     1,  7}, "TXT_SC_PIPE_IN_TEMP",            kCelsius,           {AerisS_HS}},
    {{Section::Sensors,     1,  7}, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",   kCelsius,           {kOrbelIII}},
    {{Section::Sensors,     1,  7}, "TXT_SC_PIPE_OUT_TEMP",           kCelsius,           {HighTemp, Package, Orbel, AerisM, AerisS_HR}},
    {{Section::Sensors,     1,  7}, "TXT_STD_COMP2_DISCHARGE_TEMP",   kCelsius,           {kAerisIII}},
    {{Section::Sensors,     1,  7}, "TXT_VI_IN_TEMP",                 kCelsius,           {kCdus}},
    {{Section::Sensors,     1,  8}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {kAerisIII}},
    {{Section::Sensors,     1,  8}, "TXT_HEAT_EXCHANGER_UP_TEMP",     kCelsius,           {kAerisIV}},
    {{Section::Sensors,     1,  8}, "TXT_IDU_HEX_OUT",                kCelsius,           {Davedu, Vizudi}},
    {{Section::Sensors,     1,  8}, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",   kCelsius,           {HighTemp, Pixo, Package, Orbel, AerisM, AerisS_HR}},
    {{Section::Sensors,     1,  8}, "TXT_SC_PIPE_OUT_TEMP",           kCelsius,           {AerisS, AerisS_HS, Residence}},
    {{Section::Sensors,     1,  8}, "TXT_VI_OUT_TEMP",                kCelsius,           {kCdus}},
    {{Section::Sensors,     1,  9}, "TXT_COMP_HEATSINK_TEMP",         kCelsius,           {Pixo}},
    {{Section::Sensors,     1,  9}, "TXT_HEAT_EXCHANGER_DOWN_TEMP",   kCelsius,           {kAerisIV}},
    {{Section::Sensors,     1,  9}, "TXT_HEAT_EXCHANGER_UP_TEMP",     kCelsius,           {kAerisIII}},
    {{Section::Sensors,     1,  9}, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",   kCelsius,           {AerisS, Residence}},
    {{Section::Sensors,     1, 10}, "TXT_HEAT_EXCHANGER_DOWN_TEMP",   kCelsius,           {kAerisIII}},
    {{Section::Sensors,     1, 10}, "TXT_INNER_HEAT_EXCHANGER_IN_TEMP", kCelsius,           {Monobloc}},
    {{Section::Sensors,     1, 10}, "TXT_SC_PIPE_IN_TEMP",            kCelsius,           {AerisIV_Plus}},
    {{Section::Sensors,     1, 11}, "TXT_INNER_HEAT_EXCHANGER_OUT_TEMP", kCelsius,           {Monobloc}},
    {{Section::Sensors,     1, 11}, "TXT_OUT_RELATIVE_HUMIDITY",      kWhole,             {AerisS_HR}},
    {{Section::Sensors,     1, 11}, "TXT_SC_PIPE_OUT_TEMP",           kCelsius,           {kAerisIV}},
    {{Section::Sensors,     1, 11}, "TXT_SUCTION_TEMP_ACCUM",         kCelsius,           {AerisM}},
    {{Section::Sensors,     1, 12}, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",   kCelsius,           {kAerisIV}},
    {{Section::Sensors,     1, 12}, "TXT_SC_PIPE_OUT_TEMP",           kCelsius,           {kAerisIII}},
    {{Section::Sensors,     1, 13}, "TXT_DVI_IN_TEMP",                kCelsius,           {AerisIV_Plus}},
    {{Section::Sensors,     1, 13}, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",   kCelsius,           {kAerisIII}},
    {{Section::Sensors,     1, 14}, "TXT_DVI_OUT_TEMP",               kCelsius,           {AerisIV_Plus}},
    {{Section::Sensors,     1, 20}, "TXT_OUT_HUMIDITY",               kWhole,             {Davedu, Vizudi}},
    {{Section::Sensors,     2,  1}, "TXT_AIR_TEMP",                   kCelsius,           {PackageII_B, Vizudi}},
    {{Section::Sensors,     2,  2}, "TXT_SUCTION_TEMP",               kCelsius,           {PackageII_B, Vizudi}},
    {{Section::Sensors,     2,  5}, "TXT_INV1_DISCHARGE_TEMP",        kCelsius,           {PackageII_B, Vizudi}},
    {{Section::Sensors,     2,  6}, "TXT_EVAPORATOR_IN_TEMP",         kCelsius,           {PackageII_B}},
    {{Section::Sensors,     2,  6}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {Vizudi}},
    {{Section::Sensors,     2,  7}, "TXT_EVAPORATOR_OUT_TEMP",        kCelsius,           {PackageII_B}},
    {{Section::Sensors,     2,  7}, "TXT_IDU_HEX_IN",                 kCelsius,           {Vizudi}},
    {{Section::Sensors,     2,  8}, "TXT_IDU_HEX_OUT",                kCelsius,           {Vizudi}},
};
// clang-format on
} // namespace

void PostEarlierLabels(int modelType)
{
    if (!kWithoutPressures.Has(modelType))
        PostTargetLabels(kLowPressureOnly.Has(modelType) ? kLowCell : kLowCell | kHighCell);
    for (const Label& label : kLabels)
        if (label.types.Has(modelType))
            PostLabel(label.place, label.place.first * 100 + 1, label.measure, label.key);
}
