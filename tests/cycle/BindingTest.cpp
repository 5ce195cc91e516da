// Every number and lamp of a diagram against the label of the row that it reads.

#include "common/TextTable.h"
#include "cycle/Diagrams.h"
#include "platform/core/Text.h"
#include "proto/ItemCollector.h"
#include "proto/ModelTable.h"
#include "tests/support/SampleSystem.h"
#include "tests/support/WindowTest.h"

#include <map>

namespace Cycle
{
namespace
{
// The rows that may stand under a caption, by their keys less "TXT_CY_" and "TXT_".
using Rows = std::map<std::string, std::vector<std::string>>;

// clang-format off
const Rows kRows = {
    {"HIGH_PRESSURE",            {"HIGH_PRESSURE_TRACE", "CHILLER_HIGH_PRESSURE_TRACE"}},
    {"MID_PRESSURE",             {"MID_PRESSURE_TRACE"}},
    {"LOW_PRESSURE",             {"LOW_PRESSURE_TRACE", "CHILLER_LOW_PRESSURE_TRACE"}},

    {"INVERTER1",                {"INV1_TRACE", "INV1_TARGETTING_N_TRACE"}},
    {"INVERTER2",                {"INV2_TARGETTING_N_TRACE"}},
    {"INVERTER_TARGET",          {"INV1_TARGETTING_N_TRACE"}},
    {"RUN_TIME",                 {"COMP_TIME"}},
    {"FIXED1",                   {"COMP1_STD"}},
    {"FIXED2",                   {"COMP2_STD"}},
    {"DISCHARGE1",               {"INV1_DISCHARGE_TEMP", "GHP1_DISCHARGE_TEMP"}},
    {"DISCHARGE2",               {"INV2_DISCHARGE_TEMP", "GHP2_DISCHARGE_TEMP"}},
    {"FIXED_DISCHARGE1",         {"STD_COMP1_DISCHARGE_TEMP"}},
    {"FIXED_DISCHARGE2",         {"STD_COMP2_DISCHARGE_TEMP"}},
    {"DISCHARGE_SUPERHEAT",      {"INV1_DSH_TRACE"}},
    {"SUCTION",                  {"SUCTION_TEMP"}},
    {"COIL_SUCTION",             {"SUCTION_TEMP_HEX"}},
    {"ACCUMULATOR_SUCTION",      {"SUCTION_TEMP_ACCUM"}},
    {"INJECTION_EEV1",           {"VI_EEV1"}},
    {"INJECTION_EEV2",           {"VI_EEV2"}},
    {"OIL_EEV",                  {"OIl_EQ_EEV"}},
    {"HOT_GAS_EEV",              {"HOTGAS_EEV"}},
    {"LOWER_BYPASS_EEV",         {"LOWER_LIQUID_BYPASS_EEV"}},
    {"UPPER_BYPASS_EEV",         {"UPPER_LIQUID_BYPASS_EEV"}},
    {"LIQUID_INJECTION",         {"UPPER_LIQUID_INJECTION_EEV"}},

    {"FAN1",                     {"FAN1_TRACE"}},
    {"FAN2",                     {"FAN2_TRACE"}},
    {"AIR",                      {"AIR_TEMP", "MCHILLER_AIR_TEMP"}},
    {"HUMIDITY",                 {"OUT_HUMIDITY", "OUT_RELATIVE_HUMIDITY"}},
    {"COIL",                     {"HEAT_EXCHANGER_TEMP"}},
    {"COIL_OUT",                 {"HEAT_EXCHANGER_OUT_TEMP"}},
    {"COIL_UPPER",               {"HEAT_EXCHANGER_UP_TEMP"}},
    {"COIL_LOWER",               {"HEAT_EXCHANGER_DOWN_TEMP"}},
    {"COIL_LEFT",                {"HEAT_EXCHANGER_L_TEMP"}},
    {"COIL_RIGHT",               {"HEAT_EXCHANGER_R_TEMP"}},
    {"COIL2",                    {"HEAT_EXCHANGER_TEMP2", "HEAT_EXCHANGER2_TEMP"}},
    {"COIL2_UPPER",              {"HEAT_EXCHANGER_UP_TEMP2"}},
    {"COIL2_LOWER",              {"HEAT_EXCHANGER_DOWN_TEMP2"}},
    {"SOURCE_IN",                {"HEAT_RESOURCE_TEMP_IN"}},
    {"SOURCE_OUT",               {"HEAT_RESOURCE_TEMP_OUT"}},
    {"MAIN_EEV",                 {"MAIN_EEV"}},
    {"SUB_EEV",                  {"SUB_EEV"}},
    {"SHELL_EEV1",               {"SHELL_EEV"}},
    {"SHELL_EEV2",               {"SHELL_EEV2"}},
    {"PLATE_EEV",                {"PHEX_EEV"}},

    {"SUBCOOLER_EEV",            {"SC_EEV"}},
    {"SUBCOOLER_IN",             {"SC_PIPE_IN_TEMP"}},
    {"SUBCOOLER_OUT",            {"SC_PIPE_OUT_TEMP"}},
    {"INJECTION_IN",             {"VI_IN_TEMP"}},
    {"INJECTION_OUT",            {"VI_OUT_TEMP"}},
    {"INNER_IN",                 {"INNER_HEAT_EXCHANGER_IN_TEMP"}},
    {"INNER_OUT",                {"INNER_HEAT_EXCHANGER_OUT_TEMP"}},
    {"ECONOMISER_EEV",           {"DVI_EEV"}},
    {"ECONOMISER_IN",            {"DVI_IN_TEMP"}},
    {"ECONOMISER_OUT",           {"DVI_OUT_TEMP"}},
    {"DVI_BYPASS_EEV",           {"DVI_LB_EEV"}},
    {"BYPASS_EEV",               {"LB_EEV"}},
    {"BYPASS_OUT",               {"LB_OUT_TEMP"}},
    {"INTERCOOLER_EEV",          {"INTERCOOLER_EEV"}},
    {"INTERCOOLER_IN",           {"INTERCOOLER_TEMP_IN"}},
    {"INTERCOOLER_OUT",          {"INTERCOOLER_TEMP_OUT"}},
    {"LIQUID_PIPE",              {"SC_PIPE_LIQUID_PIPE_TEMP"}},

    {"LOAD_EEV2",                {"SUB_EEV"}},
    {"LOAD_INLET",               {"EVAPORATOR_IN_TEMP"}},
    {"LOAD_OUTLET",              {"EVAPORATOR_OUT_TEMP"}},
    {"WATER_IN",                 {"LOAD_IN_TEMP", "COMMON_TEMP_IN", "INDIVIDUAL_TEMP_IN", "CHILLER_COOLINGWATER_TEMP_IN",
                                  "CHILLER_COOLING_HEATINGWATER_TEMP_IN"}},
    {"WATER_OUT",                {"LOAD_OUT_TEMP", "INDIVIDUAL_TEMP_OUT", "CHILLER_COOLINGWATER_TEMP_OUT",
                                  "CHILLER_COOLING_HEATINGWATER_TEMP_OUT"}},
    {"IDU_EEV",                  {"IDU_EEV"}},
    {"IDU_PIPE_IN",              {"IDU_PIPE_IN_TEMP", "IDU_HEX_IN"}},
    {"IDU_PIPE_OUT",             {"IDU_PIPE_OUT_TEMP", "IDU_HEX_OUT"}},

    {"HEAT_SINK",                {"COMP_HEATSINK_TEMP"}},
    {"FAN_HEAT_SINK",            {"FAN2_HEATSINK_TEMP"}},
    {"CONTROL_BOX",              {"AIR_TEMP_CBOX"}},
    {"NOISE",                    {"NOISE_LEVEL"}},

    {"HOT_GAS_VALVE",            {"HOTGAS", "HOTGAS_VALVE"}},
    {"OIL_RETURN_VALVE",         {"ACCUM"}},
    {"EQUALISER_VALVE",          {"EQ_VALVE"}},
    {"RECEIVER_IN_VALVE",        {"RECEIVER_IN"}},
    {"RECEIVER_OUT_VALVE",       {"RECEIVER_OUT"}},
    {"INJECTION_VALVE",          {"VAPOR_INJECTION"}},
    {"MID_VALVE",                {"MID_VALVE"}},
    {"INVERTER_INJECTION_VALVE", {"INV_INJECTION"}},
    {"FIXED_INJECTION_VALVE",    {"C1_INJECTION"}},
    {"COIL_UPPER_VALVE",         {"HEX_HIGH"}},
    {"COIL_LOWER_VALVE",         {"HEX_LOW"}},
    {"COIL_GAS_VALVE",           {"ACT_HEX_VAPOER_VALVE"}},
    {"CHECK_VALVE",              {"SOL_CHK"}},
    {"STAGE_VALVE",              {"CHECK_2STAGE"}},
    {"FOUR_WAY_VALVE",           {"4WAY"}},
    {"WATER_PUMP",               {"PUMP_MCHILLER"}},
    {"OIL_LEVEL",                {"COMP1_OIL_LEVEL"}},
    {"OIL_STATE",                {"CHILLER_STATE_OIL_TRC"}},
    {"HEAT_SINK_FAN",            {"FAN_RADIATE_HEAT"}},
    {"THERMO",                   {"THERMO_MODE"}},

    {"ENGINE_SPEED",             {"GHP_TRACE"}},
    {"ENGINE_ROOM",              {"GHP_ENGINE_ROOM_TEMP"}},
    {"EXHAUST",                  {"GHP_EXHAUST_GAS_TEMP", "CHILLER_EXHAUST_OUT"}},
    {"THROTTLE",                 {"ECU_ETC_ANGLE"}},
    {"COOLANT",                  {"GHP_COOLINGWATER_TEMP"}},
    {"COOLANT_IN",               {"GHP_CALVIX_COOLINGWATER_IN"}},
    {"COND_WATER_IN",            {"CHILLER_COOLANT_TEMP_IN"}},
    {"COOLANT_OUT",              {"GHP_CALVIX_COOLINGWATER_OUT"}},
    {"COND_WATER_OUT",           {"CHILLER_COOLANT_TEMP_OUT"}},
    {"ENGINE_THREE_WAY",         {"ENG_3WAY"}},
    {"PLATE_THREE_WAY",          {"PHX_3WAY"}},
    {"PLATE_EEV1",               {"PHX_EEV"}},
    {"PLATE_EEV2",               {"PHX_EEV2"}},
    {"PLATE_OUT",                {"GHP_PHX_TEMP_OUT"}},
    {"GAS_OUT",                  {"GHP_GAS_TEMP_OUT"}},
    {"SEPARATOR_OIL",            {"OS_OIL_TEMP"}},
    {"COMPRESSOR_OIL1",          {"COMP1_OIL_TEMP"}},
    {"COMPRESSOR_OIL2",          {"COMP2_OIL_TEMP"}},
    {"KIT_IN",                   {"GHP_CALVIX_IN"}},
    {"KIT_OUT",                  {"GHP_CALVIX_OUT"}},
    {"OIL_VALVE1",               {"COMP1_OIL"}},
    {"OIL_VALVE2",               {"COMP2_OIL"}},
    {"CAPACITY_VALVE1",          {"CAPA_COMP1"}},
    {"CAPACITY_VALVE2",          {"CAPA_COMP2"}},
    {"CLUTCH1",                  {"CLUTCH"}},
    {"CLUTCH2",                  {"CLUTCH2"}},
    {"FUEL_VALVE1",              {"FUEL_GAS"}},
    {"FUEL_VALVE2",              {"FUEL_GAS2"}},
    {"BYPASS_VALVE",             {"LP_BYPASS"}},
    {"COOLANT_LEVEL",            {"OIL_FLOTER_COOLINGWATER"}},
    {"ENGINE_PUMP",              {"PUMP_ENGINE"}},

    {"INDOOR_FAN",               {"IDU_FAN_CUR"}},

    {"GUIDE_VANE",               {"CHILLER_VALVE_GUIDE_VAIN"}},
    {"DIFFUSER_VANE",            {"CHILLER_VALVE_DEFUSER_VAIN"}},
    {"HOT_GAS_OPENING",          {"HOTGAS"}},
    {"OIL_TANK_PRESSURE",        {"CHILLER_OILTANK_PRESSURE_TRACE"}},
    {"OIL_PUMP_PRESSURE",        {"CHILLER_OILPUMP_PRESSURE_TRACE"}},
    {"BEARING",                  {"CHILLER_BEARING_TEMP"}},
    {"WINDING_R",                {"CHILLER_MOTOR_R"}},
    {"WINDING_S",                {"CHILLER_MOTOR_S"}},
    {"WINDING_T",                {"CHILLER_MOTOR_T"}},

    {"CONDENSING",               {"CONDENSING_TEMP"}},
    {"EVAPORATING",              {"EVAPORATING_TEMP"}},
    {"ABSORBER",                 {"CHILLER_ABSORBER_DILUENT_TEMP"}},
    {"HIGH_GENERATOR",           {"CHILLER_HIGH_REGENERATOR_TEMP"}},
    {"LOW_GENERATOR",            {"CHILLER_LOW_REGENERATOR_TEMP"}},
    {"GENERATOR",                {"CHILLER_REGENERATOR_TEMP"}},
    {"SOLUTION_PUMP",            {"CHILLER_INV1_ABS_PUMP"}},
    {"CONTROL_VALVE",            {"CHILLER_VALVE_CONTROL"}},
    {"STEAM_DRAIN",              {"CHILLER_STEAM_DRAIN"}},
    {"HOT_WATER_IN",             {"CHILLER_HEATINGWATER_TEMP_IN"}},
    {"HOT_WATER_OUT",            {"CHILLER_HEATINGWATER_TEMP_OUT"}},
};

// Of two circuits side by side the right one has rows of its own under the same captions.
const Rows kRightRows = {
    {"SUCTION",                  {"SUCTION2_TEMP"}},
    {"SUBCOOLER_EEV",            {"SC_EEV2"}},
    {"SUBCOOLER_IN",             {"SC_PIPE2_IN_TEMP"}},
    {"SUBCOOLER_OUT",            {"SC_PIPE2_OUT_TEMP"}},
    {"LIQUID_PIPE",              {"SC_PIPE_LIQUID_PIPE2_TEMP"}},
    {"HOT_GAS_VALVE",            {"HOTGAS2"}},
    {"RECEIVER_IN_VALVE",        {"RECEIVER_IN2"}},
    {"RECEIVER_OUT_VALVE",       {"RECEIVER_OUT2"}},
};
// clang-format on

class Bindings : public WindowTest
{
protected:
    static void PostLabels(int type)
    {
        ResetState();
        g_ItemQueue.RemoveAll();
        g_ItemStore.ClearAll();
        const SampleSystem system(type, 1, 1);
        for (ITEM_MSG item; g_ItemQueue.Pop(item);)
            g_ItemStore.Store(item);
    }

    // `right`: it stands in the right one of two circuits. `second`: in the second circuit, whichever way it is shown.
    static void Check(const Binding& what, bool right, bool second)
    {
        const std::string caption = std::string(what.Caption()).substr(std::size("TXT_CY_") - 1);
        // These have no row, or their caption claims none.
        if (what.owner == Owner::IduPage || caption.starts_with("IDU_COLUMN"))
            return;
        const CV_ITEM_KEY key = what.key;
        if (g_Proto.nModelType == Type::SingleTemp && key.section == 2) // none of its pages is known
            return;
        const std::string& label = g_ItemStore.GetText(1, key.section, key.subSection, key.Row(), key.Column());
        SCOPED_TRACE(caption + " shows \"" + label + "\"");
        const Rows& rows = right && kRightRows.contains(caption) ? kRightRows : kRows;
        ASSERT_TRUE(rows.contains(caption));
        EXPECT_NE(label, "");
        EXPECT_TRUE(std::ranges::any_of(rows.at(caption), [&](const std::string& row) {
            std::string wording = GetText("TXT_" + row);
            std::erase(wording, '\n'); // as the store does
            return wording == label;
        }));

        // A cell of the summary has a number for each circuit; that of a drive the target, then what it does.
        const bool actual = label.find('/') != label.npos && caption != "INVERTER_TARGET";
        EXPECT_EQ(key.valueIndex, int(key.section == 1 ? second : actual));
    }
};

TEST_F(Bindings, EverySpotShowsTheRowThatItsCaptionNames)
{
    setenv("VARO_HOME", SOURCE_DIR "/res", 1);
    ASSERT_TRUE(LoadTextTable("Lang.ini"));
    for (const DiagramModel& model : AllDiagrams())
        for (const int type : model.types) {
            if (type <= Type::AerisII_MS) // they have no labels, and borrow the circuit of the Aeris III
                continue;
            SCOPED_TRACE(Format("type %d", type));
            PostLabels(type);
            for (const auto describe : {model.circuit, model.second}) {
                if (!describe)
                    continue;
                const Circuit circuit = describe();
                const bool pair = std::ranges::count(circuit.parts, Kind::FourWay, &Part::kind) == 2;
                const bool secondPage = describe == model.second && (type == Type::PackageII_B || type == Type::Vizudi);
                const auto check = [&](const Binding& what, Point at) {
                    const bool right = pair && at.x > kSheet.width / 2;
                    Check(what, right, right || secondPage);
                };
                for (const Reading& reading : circuit.readings)
                    check(reading.what, CentreOf(reading.card));
                for (const Lamp& lamp : circuit.lamps)
                    check(lamp.what, lamp.centre);
            }
        }
}
} // namespace
} // namespace Cycle
