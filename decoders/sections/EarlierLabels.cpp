#include "decoders/sections/EarlierLabels.h"

#include "decoders/sections/OduCommon.h"
#include "proto/ModelTable.h"

#include <bitset>

namespace
{
class TypeSet
{
public:
    TypeSet(std::initializer_list<int> types)
    {
        for (int type : types)
            m_types.set(std::size_t(type));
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
const TypeSet kWithoutPressures = {0, 1, 13};
const TypeSet kLowPressureOnly = {11, 15, 37, 66, 67};

const Label kLabels[] = {
    {{Section::OnOff,       1,  1}, "TXT_ACCUM",                      kLamp,              {21, 22, 23, 25, 30}},
    {{Section::OnOff,       1,  1}, "TXT_HOTGAS",                     kLamp,              {14}},
    {{Section::OnOff,       1,  2}, "TXT_COMP1_STD",                  kLamp,              {14}},
    {{Section::OnOff,       1,  2}, "TXT_HOTGAS",                     kLamp,              {3, 4, 18, 19, 20, 32, 33}},
    {{Section::OnOff,       1,  2}, "TXT_THERMO_MODE",                kLamp,              {37}},
    {{Section::OnOff,       1,  3}, "TXT_4WAY",                       kLamp,              {12, 13}},
    {{Section::OnOff,       1,  3}, "TXT_HEX_HIGH",                   kLamp,              {23, 25, 30}},
    {{Section::OnOff,       1,  3}, "TXT_HOTGAS",                     kLamp,              {11, 22, 66, 67}},
    {{Section::OnOff,       1,  4}, "TXT_COMP1_OIL_LEVEL",            kLamp,              {68, 69}},
    {{Section::OnOff,       1,  4}, "TXT_HEX_LOW",                    kLamp,              {23, 25, 30}},
    {{Section::OnOff,       1,  4}, "TXT_HOTGAS",                     kLamp,              {21}},
    {{Section::OnOff,       1,  5}, "TXT_RECEIVER_IN",                kLamp,              {23, 25, 30}},
    {{Section::OnOff,       1,  6}, "TXT_RECEIVER_OUT",               kLamp,              {23, 25, 30}},
    {{Section::OnOff,       1,  7}, "TXT_COMP1_STD",                  kLamp,              {22}},
    {{Section::OnOff,       1,  7}, "TXT_VAPOR_INJECTION",            kLamp,              {23, 25, 30}},
    {{Section::OnOff,       1,  8}, "TXT_COMP1_STD",                  kLamp,              {21}},
    {{Section::OnOff,       1,  8}, "TXT_COMP2_STD",                  kLamp,              {22}},
    {{Section::OnOff,       1,  9}, "TXT_COMP2_STD",                  kLamp,              {21}},
    {{Section::OnOff,       2,  1}, "TXT_ACT_HEX_VAPOER_VALVE",       kLamp,              {23, 25, 30}},
    {{Section::OnOff,       2,  4}, "TXT_COMP1_OIL_LEVEL",            kLamp,              {69}},
    {{Section::OnOff,       2,  4}, "TXT_EQ_VALVE",                   kLamp,              {30}},
    {{Section::OnOff,       2,  5}, "TXT_HEX_HIGH",                   kLamp,              {21, 22}},
    {{Section::OnOff,       2,  6}, "TXT_HEX_LOW",                    kLamp,              {21, 22}},
    {{Section::Actuators,   1,  1}, "TXT_INV1_TARGETTING_N_TRACE",    kHertz,             {14, 21, 22, 23, 25, 30, 49, 50, 68, 69}},
    {{Section::Actuators,   1,  2}, "TXT_INV1_TRACE",                 kHertz,             {3, 4, 10, 11, 12, 13, 15, 18, 19, 20, 32, 33, 34, 35, 37}},
    {{Section::Actuators,   1,  2}, "TXT_INV2_TARGETTING_N_TRACE",    kHertz,             {23, 25, 30}},
    {{Section::Actuators,   1,  3}, "TXT_FAN1_TRACE",                 kRpm,               {14, 21, 22, 49, 50, 68, 69}},
    {{Section::Actuators,   1,  4}, "TXT_FAN1_TRACE",                 kRpm,               {3, 4, 10, 11, 12, 13, 15, 18, 19, 20, 23, 25, 30, 32, 33, 34, 35, 37, 66, 67}},
    {{Section::Actuators,   1,  5}, "TXT_COMP_TIME",                  kWhole,             {66, 67}},
    {{Section::Actuators,   1,  5}, "TXT_FAN2_TRACE",                 kRpm,               {14, 21, 22, 23, 25, 30, 49, 50, 68, 69}},
    {{Section::Actuators,   1,  5}, "TXT_MAIN_EEV",                   kPulses,            {18}},
    {{Section::Actuators,   1,  6}, "TXT_FAN2_TRACE",                 kRpm,               {3, 4, 10, 12, 13, 32, 33, 34, 35, 37}},
    {{Section::Actuators,   1,  6}, "TXT_MAIN_EEV",                   kPulses,            {14, 21, 22, 23, 25, 30, 49, 50, 68, 69}},
    {{Section::Actuators,   1,  6}, "TXT_SC_EEV",                     kPulses,            {18, 19, 20}},
    {{Section::Actuators,   1,  7}, "TXT_IDU_FAN_TGT",                kRpm,               {68, 69}},
    {{Section::Actuators,   1,  7}, "TXT_MAIN_EEV",                   kPulses,            {3, 4, 12, 13, 15, 32, 33, 34, 35, 37}},
    {{Section::Actuators,   1,  7}, "TXT_SUB_EEV",                    kPulses,            {14, 21, 22, 23, 25, 30, 49, 50}},
    {{Section::Actuators,   2,  1}, "TXT_INV1_TARGETTING_N_TRACE",    kHertz,             {50, 69}},
    {{Section::Actuators,   2,  1}, "TXT_SC_EEV",                     kPulses,            {3, 4, 21, 22, 23, 25, 30, 32, 33, 34, 35, 37}},
    {{Section::Actuators,   2,  2}, "TXT_DVI_EEV",                    kPulses,            {30}},
    {{Section::Actuators,   2,  2}, "TXT_OIl_EQ_EEV",                 kPulses,            {23, 25}},
    {{Section::Actuators,   2,  2}, "TXT_SUB_EEV",                    kPulses,            {10}},
    {{Section::Actuators,   2,  3}, "TXT_FAN1_TRACE",                 kRpm,               {50, 69}},
    {{Section::Actuators,   2,  3}, "TXT_VI_EEV1",                    kPulses,            {10, 23, 25, 30}},
    {{Section::Actuators,   2,  4}, "TXT_VI_EEV2",                    kPulses,            {23, 25, 30}},
    {{Section::Actuators,   2,  5}, "TXT_FAN2_TRACE",                 kRpm,               {50, 69}},
    {{Section::Actuators,   2,  6}, "TXT_MAIN_EEV",                   kPulses,            {50, 69}},
    {{Section::Actuators,   2,  7}, "TXT_IDU_FAN_CUR",                kRpm,               {68, 69}},
    {{Section::Actuators,   2,  7}, "TXT_SUB_EEV",                    kPulses,            {50}},
    {{Section::Sensors,     1,  1}, "TXT_AIR_TEMP",                   kCelsius,           {11, 12, 13, 14, 15, 19, 20, 21, 22, 23, 25, 30, 35, 37, 49, 50, 66, 67, 68, 69}},
    {{Section::Sensors,     1,  2}, "TXT_SUCTION_TEMP",               kCelsius,           {3, 4, 10, 12, 13, 14, 18, 19, 20, 21, 22, 23, 25, 30, 32, 33, 35, 37, 49, 50, 66, 67, 68, 69}},
    {{Section::Sensors,     1,  2}, "TXT_SUCTION_TEMP_HEX",           kCelsius,           {34}},
    {{Section::Sensors,     1,  3}, "TXT_INV1_DISCHARGE_TEMP",        kCelsius,           {13}},
    {{Section::Sensors,     1,  4}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {13}},
    {{Section::Sensors,     1,  4}, "TXT_INV1_DISCHARGE_TEMP",        kCelsius,           {15}},
    {{Section::Sensors,     1,  5}, "TXT_HEAT_EXCHANGER_OUT_TEMP",    kCelsius,           {13}},
    {{Section::Sensors,     1,  5}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {15}},
    {{Section::Sensors,     1,  5}, "TXT_INV1_DISCHARGE_TEMP",        kCelsius,           {3, 4, 10, 11, 12, 14, 18, 19, 20, 21, 22, 23, 25, 30, 32, 33, 34, 35, 37, 49, 50, 66, 67, 68, 69}},
    {{Section::Sensors,     1,  6}, "TXT_COMP_HEATSINK_TEMP",         kCelsius,           {15}},
    {{Section::Sensors,     1,  6}, "TXT_EVAPORATOR_IN_TEMP",         kCelsius,           {49, 50}},
    {{Section::Sensors,     1,  6}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {3, 4, 10, 11, 12, 18, 32, 33, 34, 35, 37, 66, 67, 68, 69}},
    {{Section::Sensors,     1,  6}, "TXT_INV2_DISCHARGE_TEMP",        kCelsius,           {23, 25, 30}},
    {{Section::Sensors,     1,  6}, "TXT_SC_PIPE_OUT_TEMP",           kCelsius,           {19, 20}},
    {{Section::Sensors,     1,  6}, "TXT_STD_COMP1_DISCHARGE_TEMP",   kCelsius,           {14, 21, 22}},
    {{Section::Sensors,     1,  7}, "TXT_EVAPORATOR_OUT_TEMP",        kCelsius,           {49, 50}},
    {{Section::Sensors,     1,  7}, "TXT_HEAT_EXCHANGER_OUT_TEMP",    kCelsius,           {12}},
    {{Section::Sensors,     1,  7}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {23, 25, 30}},
    {{Section::Sensors,     1,  7}, "TXT_IDU_HEX_IN",                 kCelsius,           {68, 69}},
    {{Section::Sensors,     1,  7}, "TXT_INV1_DSH_TRACE",             Unflagged(kKelvin), {15}},
    {{Section::Sensors,     1,  7}, "TXT_SC_PIPE_IN_TEMP",            kCelsius,           {33}},
    {{Section::Sensors,     1,  7}, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",   kCelsius,           {19, 20}},
    {{Section::Sensors,     1,  7}, "TXT_SC_PIPE_OUT_TEMP",           kCelsius,           {3, 14, 18, 34, 35}},
    {{Section::Sensors,     1,  7}, "TXT_STD_COMP2_DISCHARGE_TEMP",   kCelsius,           {21, 22}},
    {{Section::Sensors,     1,  7}, "TXT_VI_IN_TEMP",                 kCelsius,           {66, 67}},
    {{Section::Sensors,     1,  8}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {21, 22}},
    {{Section::Sensors,     1,  8}, "TXT_HEAT_EXCHANGER_UP_TEMP",     kCelsius,           {23, 25, 30}},
    {{Section::Sensors,     1,  8}, "TXT_IDU_HEX_OUT",                kCelsius,           {68, 69}},
    {{Section::Sensors,     1,  8}, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",   kCelsius,           {3, 4, 14, 18, 34, 35}},
    {{Section::Sensors,     1,  8}, "TXT_SC_PIPE_OUT_TEMP",           kCelsius,           {32, 33, 37}},
    {{Section::Sensors,     1,  8}, "TXT_VI_OUT_TEMP",                kCelsius,           {66, 67}},
    {{Section::Sensors,     1,  9}, "TXT_COMP_HEATSINK_TEMP",         kCelsius,           {4}},
    {{Section::Sensors,     1,  9}, "TXT_HEAT_EXCHANGER_DOWN_TEMP",   kCelsius,           {23, 25, 30}},
    {{Section::Sensors,     1,  9}, "TXT_HEAT_EXCHANGER_UP_TEMP",     kCelsius,           {21, 22}},
    {{Section::Sensors,     1,  9}, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",   kCelsius,           {32, 37}},
    {{Section::Sensors,     1, 10}, "TXT_HEAT_EXCHANGER_DOWN_TEMP",   kCelsius,           {21, 22}},
    {{Section::Sensors,     1, 10}, "TXT_INNER_HEAT_EXCHANGER_IN_TEMP", kCelsius,           {10}},
    {{Section::Sensors,     1, 10}, "TXT_SC_PIPE_IN_TEMP",            kCelsius,           {30}},
    {{Section::Sensors,     1, 11}, "TXT_INNER_HEAT_EXCHANGER_OUT_TEMP", kCelsius,           {10}},
    {{Section::Sensors,     1, 11}, "TXT_OUT_RELATIVE_HUMIDITY",      kWhole,             {35}},
    {{Section::Sensors,     1, 11}, "TXT_SC_PIPE_OUT_TEMP",           kCelsius,           {23, 25, 30}},
    {{Section::Sensors,     1, 11}, "TXT_SUCTION_TEMP_ACCUM",         kCelsius,           {34}},
    {{Section::Sensors,     1, 12}, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",   kCelsius,           {23, 25, 30}},
    {{Section::Sensors,     1, 12}, "TXT_SC_PIPE_OUT_TEMP",           kCelsius,           {21, 22}},
    {{Section::Sensors,     1, 13}, "TXT_DVI_IN_TEMP",                kCelsius,           {30}},
    {{Section::Sensors,     1, 13}, "TXT_SC_PIPE_LIQUID_PIPE_TEMP",   kCelsius,           {21, 22}},
    {{Section::Sensors,     1, 14}, "TXT_DVI_OUT_TEMP",               kCelsius,           {30}},
    {{Section::Sensors,     1, 20}, "TXT_OUT_HUMIDITY",               kWhole,             {68, 69}},
    {{Section::Sensors,     2,  1}, "TXT_AIR_TEMP",                   kCelsius,           {50, 69}},
    {{Section::Sensors,     2,  2}, "TXT_SUCTION_TEMP",               kCelsius,           {50, 69}},
    {{Section::Sensors,     2,  5}, "TXT_INV1_DISCHARGE_TEMP",        kCelsius,           {50, 69}},
    {{Section::Sensors,     2,  6}, "TXT_EVAPORATOR_IN_TEMP",         kCelsius,           {50}},
    {{Section::Sensors,     2,  6}, "TXT_HEAT_EXCHANGER_TEMP",        kCelsius,           {69}},
    {{Section::Sensors,     2,  7}, "TXT_EVAPORATOR_OUT_TEMP",        kCelsius,           {50}},
    {{Section::Sensors,     2,  7}, "TXT_IDU_HEX_IN",                 kCelsius,           {69}},
    {{Section::Sensors,     2,  8}, "TXT_IDU_HEX_OUT",                kCelsius,           {69}},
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
