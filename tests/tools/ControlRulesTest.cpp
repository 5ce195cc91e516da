// What the forms let the engineer do, by model type: which boxes open, which values pass, what is shown at first.

#include "platform/core/Text.h"
#include "proto/SystemState.h"
#include "tests/tools/ControlForms.h"
#include "tools/odu/TemperatureControl.h"

#include <gtest/gtest.h>

#include <set>

namespace
{
using namespace Type;
using ControlRules = WindowTest;

// Checks all that opens, one thing after the other.
FormState AllOpened(int type)
{
    FormState state(FormOfType(type));
    for (int n = 0; n < int(state.Controls().size()); ++n) {
        if (state.Enabled(n) && state.Controls()[n].role <= FormControl::kGroup)
            state.SetCheck(n, true);
    }
    return state;
}

std::set<std::string> Names(std::string_view list)
{
    const std::vector<std::string_view> names = Split(list, '|');
    return list.empty() ? std::set<std::string>() : std::set<std::string>(names.begin(), names.end());
}
} // namespace

TEST_F(ControlRules, EachModelOpensItsOwnGroups)
{
    ResetState();
    struct Case {
        std::vector<int> types;
        std::string groups; // that open
        std::string rows;   // that stay closed for the master although their group is checked
    };
    const std::string gen5 =
        "SC EEV|EEV|VI EEV|TVI (L/B) EEV|FAN|INV|0.1Hz|4way|Oil BA H/Gas|Heater|Suction VI|Accum Oil|Receiver In/Out";
    const std::string qtc = "INV 1|FAN 1|VI EEV 1|EEV 1|SC EEV 1|4way A|Heater A|Hot Gas A|Rcv In A|Rcv Out A";
    const std::string relays =
        "|4way|Hex H/L valve|Heater|suction V/V (VI)|Accum. Oil V/V|receiver in/out|HEX V/V (active path)";
    const std::string water = "SCEEV|EEV|VI|INV|4way|Cooling Fan|Heater|Hot Gas", single = "INV|EEV|FAN|Sub EEV|VI EEV";
    // clang-format off
    const Case cases[] = {
        {{Aeris5, Aeris5_H, SystemBoiler, Aeris5_UXC}, gen5 + "|Active Path|HEX|Base Heater/ Active Oil"},
        {{Aeris5_HR},                                  gen5 + "|Active Path|HEX|HRU LiquidV/V", "Liq V/V"},
        {{Aeris5_A},                                   gen5},
        {{Kesto5, Kesto5_HR},                          gen5 + "|Active Path|HEX|Base Heater/ Active Oil|HRU LiquidV/V", "Act2|Liq V/V"},
        {{PackageII, PackageII_B},                     "EEV|FAN|INV|4way|Base Heater/ Active Oil", "INV2|4way2|Act2"},
        {{Davedu, Vizudi},                             "EEV|FAN|INV|4way|Heater|Accum H/Gas", "INV2|4way2"},
        {{VantaJorin},                                 "SC EEV|SC Bypass|Intercooler/ Hotgas EEV|EQ / Liquid EEV|FAN|INV|Heater|Stage Ctrl|Accum Oil"},
        {{VantaJorin_R},                               "SC EEV|Intercooler/ Hotgas EEV|EQ / Liquid EEV|FAN|INV|Hori. EEV|Heater|Accum Oil", "Hotgas EEV"},
        {{NeritIV_A},                                  "SC EEV|EEV|VI EEV|INV|4way|Sol. V/V DDC|Hot Gas|Accum Oil|Suction VI|Heater|Cooling Fan|Oil BA"},
        {{QTCShellII, QTCVantaII},                     qtc + "|INV 2|FAN 2|VI EEV 2|EEV 2|SC EEV 2|4way B|Heater B|Hot Gas B|Rcv In B|Rcv Out B|Cooling Fan A|Cooling Fan B|IGBT Fan A|IGBT Fan B"},
        {{QTCPixo},                                    qtc + "|Main EEV2|Main EEV3|Active Path|Accum Oil"},
        {{AerisIV_Plus},                               "SCEEV|EEV|Oil|VI|FAN|TVI|INV" + relays, "FAN2"},
        {{AerisIV},                                    "SCEEV|EEV|Oil|VI|FAN|INV" + relays, "FAN2"},
        {{AerisIV_HR},                                 "SCEEV|EEV|Oil|VI|FAN|INV|HRU Liquid Bypass Valve" + relays, "FAN2"},
        {{QTCVanta, QTCShell},                         "SCEEV|EEV|Oil|VI|FAN|INV|4way|HotGas|Heater|suction V/V (VI)|Accum. Oil V/V", "FAN2"},
        {{AerisS, AerisS_HS, AerisM},                  "SCEEV|EEV|Oil|VI|FAN|INV|4way|Heater|suction V/V (VI)|HotGas", "INV2"},
        {{AerisS_HR},                                  "SCEEV|EEV|FAN|INV|4way|Heater|HRU Liquid Bypass Valve", "INV2"},
        {{SlimJorin, VantaCDU},                        "SCEEV|EEV|FAN|INV|4way|suction V/V (VI)|HotGas", "INV2"},
        {{NeritIV},                                    water + "|Sol. V/V 220V|Sol V/V DDC", "INV2|EEV2|4Way2"},
        {{NeritIV_HR},                                 water + "|Sol. V/V 220V|Sol V/V DDC|Sol V/V CHK", "INV2|EEV2|4Way2"},
        {{QTCWater},                                   water, "INV2|EEV2|4Way2|Cooling Fan2|Heater2"},
        {{Residence},                                  single + "|STEP|SC EEV"},
        {{Monobloc},                                   single + "|PUMP", "EEV11|EEV12"},
        {{CondensingUnit, CDU2, CDU_R, SinglePressure, SingleTemp, PackageS},
         single + "|STEP"},
        {{AerisIII, AerisIII_HR, HighTemp, Pixo, NeritS, NeritII, NeritII_HR, Package, QTC, Jorin, Orbel},
         "INV|Const|FAN|EEV|EEV2|SC EEV|Hotgas|VI valve"},
        {{GHP_II},                                     "Engine|Fan|EEV1|SCEEV|HW 3way|PHX 3way|ENG 3way|COP|Oil Return|Sol Valve|Pump Heater|Engine Start"},
        {{GHP_III, GHP_III_Beta, GHP_III_HW},          "Engine|Fan|EEV1|SC EEV|PHX EEV|PHX2 EEV|PHX 3way|ENG 3way|Clutch2|Clutch|ECU Key|Gas2V/V|GasV/V|HotGas V/V|HotWater Pump|Starter Power|Comp2 Capa|Comp Capa|Comp2 Heater|Comp Heater|OS Heater|4Way|Coolant Pump|Oil2 Return|Oil Return|Eng.Oil Pump|Drain Heater|Reciver Out|Reciver In|Accum. Oil"},
        {{kHruOf52},                                   "pipe1 ctrl|pipe2 ctrl|pipe3 ctrl|pipe4 ctrl|SC EEV|liquid V/V"},
    };
    // clang-format on
    for (const int type : AllControlledTypes())
        if (const Case* const c =
                CaseOf(type, cases, "Add to tests/tools/ControlRulesTest.cpp what opens in its form.")) {
            const FormState state = AllOpened(type);
            std::set<std::string> groups, rows;
            for (int n = 0; n < int(state.Controls().size()); ++n) {
                const FormControl& control = state.Controls()[n];
                if (control.role == FormControl::kGroup && state.Enabled(n))
                    groups.insert(control.caption);
                if (control.row && control.unit <= 0 && state.Checked(control.gate) && !state.Enabled(n))
                    rows.insert(control.caption);
            }
            EXPECT_EQ(groups, Names(c->groups)) << type;
            EXPECT_EQ(rows, Names(c->rows)) << type;
        }
}

TEST_F(ControlRules, OneBoxOpensTheNext)
{
    FormState state(FormOfType(Aeris5));
    const auto enabled = [&](const char* name) { return state.Enabled(state.Find(name)); };
    const auto set = [&](const char* name, bool checked) { state.SetCheck(state.Find(name), checked); };
    EXPECT_FALSE(enabled("PC"));
    set("S1", true);
    EXPECT_TRUE(enabled("PC") && enabled("Valve Control Group/PC") && !enabled("INV"));
    set("PC", true);
    set("INV", true);
    EXPECT_TRUE(enabled("INV/INV1 S1") && !enabled("INV/INV1 M") && !enabled("INV Auto Set") && !enabled("4way"));
    set("M", true);
    EXPECT_TRUE(enabled("INV/INV1 M") && enabled("INV Auto Set") && !enabled("FAN Auto Set"));

    // A pipe of a heat-recovery unit is never open to both pressures.
    state = FormState(FormOfType(kHruOf52));
    for (const char* box : {"HRU16", "pc", "pipe3 ctrl", "pipe3 ctrl/high"}) {
        EXPECT_TRUE(enabled(box)) << box;
        set(box, true);
    }
    EXPECT_FALSE(enabled("pipe3 ctrl/low") || enabled("pipe3 ctrl/EEV"));
    set("pipe3 ctrl/high", false);
    set("pipe3 ctrl/low", true);
    set("pipe3 ctrl/hori.", true);
    EXPECT_TRUE(!enabled("pipe3 ctrl/high") && enabled("pipe3 ctrl/EEV"));
}

TEST_F(ControlRules, LargestValuesAndReadings)
{
    ResetState();
    g_System.UnitOfODU = 2;
    for (int unit = 0; unit < 4; ++unit) { // the ten values of the first record are 1 to 10, the next 21 to 30
        const int n = 20 * unit;
        g_OduStatus[unit] = {.nInverter = {n + 1, n + 2},
                             .nFan = {n + 3, n + 4},
                             .nMainEev = n + 5,
                             .nSubEev = n + 6,
                             .nSubcoolEev = n + 7,
                             .nFourthEev = n + 8,
                             .nInjectionEev = {n + 9, n + 10}};
    }
    // Rows from the top: the largest value that passes (0: nobody can change it), and the reading shown (0: none).
    // Where the unit reports none the field begins empty.
    struct Case {
        int type;
        std::vector<int> largest, readings = {};
        int records = 1; // of a unit
    };
    const std::vector<int> ten = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
    // clang-format off
    const Case cases[] = {
        {Aeris5, {170, 170, 1500, 1500, 2500, 2500, 700, 700, 2500, 2500}, ten},
        {Aeris5_H, {170, 170, 1500, 1500, 2500, 2500, 700, 1950, 2500, 2500}, ten},
        {Davedu, {170, 0, 1500, 1500, 2500, 2500, 0, 0, 0, 0}},
        {VantaJorin, {150, 150, 900, 900, 500, 2000, 500, 2000, 2000, 2000}, ten},
        {NeritIV_A, {170, 170, 0, 0, 2500, 2500, 700, 0, 2500, 2500}, ten},
        {QTCShellII, {170, 170, 1500, 1500, 2500, 2500, 700, 700, 2500, 2500}, {1, 22, 3, 24, 5, 26, 7, 27, 9, 30}, 2},
        {AerisIV_Plus, {165, 165, 2500, 0, 2047, 2047, 2047, 511}},
        {QTCVanta, {165, 165, 2500, 0, 2500, 2500, 2047, 0}, {1, 2, 3, 4, 5, 6, 7, 8}},
        {NeritIV, {150, 0, 0, 2047, 0, 2047}, {1, 2, 3, 5, 6, 7}},
        {GHP_III, {2600, 2500, 2500, 2500, 2500, 2500, 1950, 1950}},
        {GHP_II, {2400, 2500, 2047, 2047, 2047, 1950, 1950}, {1, 3, 5, 7, 6, 10, 9}},
        {AerisIII, {150, 2500, 2047, 2047, 2047}},
        {Monobloc, {150, 2500, 2500, 255, 511, 511, 511, 3500, 0, 0, 511, 511, 511, 511, 511, 511, 511, 511, 511, 511, 0, 0}},
        {Residence, {150, 2500, 2500, 511, 511, 511, 511, 0, 0, 0, 511, 511, 511, 511, 511, 511, 511, 511, 511, 511, 511, 511}},
        {kHruOf52, {500, 500, 500, 500, 500}},
    };
    // clang-format on
    for (const Case& c : cases) {
        FormState shown(FormOfType(c.type));
        shown.ShowReadings();
        int row = -1;
        for (int n = 0; n < int(shown.Controls().size()); ++n) {
            const FormControl& cell = shown.Controls()[n];
            if (!cell.row || cell.row->kind != FormRow::kValue)
                continue;
            SCOPED_TRACE(Format("%d %s", c.type, cell.name.c_str()));
            row += cell.unit <= 0;
            const int reading = row < int(c.readings.size()) && cell.unit < 2 ? c.readings[row] : 0;
            EXPECT_EQ(shown.Text(n),
                      reading ? std::to_string(reading + 20 * c.records * std::max(cell.unit, 0)) : std::string());
            FormState state = shown;
            const int largest = c.largest.at(row);
            state.SetText(n, "99999");
            EXPECT_TRUE(state.WrongValues().empty()) << "it is not taken over";
            if (!state.Form().units.empty())
                state.SetCheck(std::max(cell.unit, 0), true);
            for (int box = cell.gate; box != FormControl::kNone; box = state.Controls()[box].gate)
                state.SetCheck(box, true);
            for (const FormControl& other : state.Controls()) {
                const int m = int(&other - state.Controls().data());
                if (m != n && other.row && other.IsEdit())
                    state.SetText(m, "0");
            }
            state.SetText(n, std::to_string(largest ? largest : 9999));
            EXPECT_TRUE(state.WrongValues().empty());
            state.SetText(n, std::to_string(largest + 1));
            EXPECT_EQ(state.WrongValues(), std::vector(largest != 0, n));
        }
        EXPECT_EQ(row + 1, int(c.largest.size())) << c.type;
    }
}

TEST_F(ControlRules, TemperatureControl)
{
    struct Case {
        int hertz;
        double target, measured;
        bool heating;
        int next;
    };
    // clang-format off
    const Case cases[] = {
        {30, 25, 20, true, 25},  {20, 25, 20, true, 0},    {17, 25, 20, true, 15},    {15, 25, 20, true, 15},
        {0, 25, 20, false, 15},  {10, 25, 20, false, 15},  {15, 25, 20, false, 20},   {128, 25, 20, false, 130},
        {30, 20, 25, true, 35},  {30, 20, 25, false, 25},  {20, 20, 25, false, 0},
        // Within a degree.
        {60, 22, 22.5, true, 60}, {60, 22, 22.5, false, 15}, {15, 22, 21.5, false, 0},
        {60, 22.1, 21.1f, false, 60}, {15, 22.1, 23.1f, false, 0},
    };
    // clang-format on
    for (const Case& c : cases)
        EXPECT_EQ(NextFrequency(c.hertz, 5, c.target, c.measured, c.heating), c.next) << &c - cases;
    EXPECT_NEAR(SnapTarget(22), 22, 0.3);
    EXPECT_EQ(SnapTarget(60), SnapTarget(54));
    EXPECT_NEAR(SnapTarget(-40), -25, 1);
}
