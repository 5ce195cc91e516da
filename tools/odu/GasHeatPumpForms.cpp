#include "res/Ids.h"
#include "tools/odu/FormState.h"
#include "tools/odu/Forms.h"
#include "tools/odu/Page14Frame.h"

namespace
{
using enum OduReading;
using enum FormUse;

constexpr SpinRange kFanSpin{2500, 10}, kEevSpin{2500, 8};

AutoStep EngineRamp(std::string caption, std::string cell, std::string maxCaption, int max)
{
    return {std::move(caption), {std::move(cell)}, 10, std::move(maxCaption), max, 15, AutoStep::kFixedPeriod};
}

// 02, the length 40, 70, 0x64 + unit, and what the table places.
std::vector<ControlFrame> BuildGhp3Frames(const FormState& state)
{
    constexpr int kOilReturn = 0x30, kReceiverOut = 1 << 6;
    std::vector<ControlFrame> frames;
    if (!state.AnyMaster())
        return frames;
    for (const int unit : state.ChosenUnits()) {
        ControlFrame frame = {0x02, 40, 0x70, std::uint8_t(0x64 + unit)};
        frame.resize(38);
        for (int panel = 0; panel < int(state.Form().panels.size()); ++panel)
            state.Pack(frame, panel, unit);
        frame[4] = state.Checked("oil return") ? kOilReturn : 0;
        frame[18] ^= kReceiverOut; // the unit takes this state inverted
        frames.push_back(std::move(frame));
    }
    return frames;
}

// The actuators of all chosen units, then their relays.
std::vector<ControlFrame> BuildGhp2Frames(const FormState& state)
{
    std::vector<ControlFrame> frames;
    const auto add = [&](int panel, int firstPage) {
        for (const int unit : state.ChosenUnits())
            state.Pack(frames.emplace_back(Page14Frame(firstPage + unit)), panel, unit);
    };
    if (state.Checked("PC"))
        add(kActuatorPanel, kUnitPage);
    if (state.Checked("Relay/PC"))
        add(kRelayPanel, kRelayPage);
    return frames;
}
} // namespace

// clang-format off

ControlForm ODUControlGHP3(int type)
{
    constexpr ValueCoding kValve{"pulses", 1, ValueCoding::kLowFirst}, kEngine{"rpm", 1, ValueCoding::kLowFirst};
    // The state of an output stands four bytes behind the bit that takes it over.
    const auto output = [](const char* caption, int byte, int bit, const char* lamp = "") {
        return FormGroup{caption, {byte, bit}, Open, {OnOffRow("On", {byte + 4, bit}, lamp)}};
    };
    return {
        .type = type,
        .family = "GHP",
        .corner = {388, 20},
        .help = IDB_HELP_ODU_VANTA4,
        .units = kThreeUnits,
        .columns = kThreeUnits,
        .panels = {
            {"Actuator", "PC", {8, 7}, {
                {"Engine",   {9, 0}, Open, {ValueRow("ENGINE",   35, kEngine,   2600, {2400, 10})}},
                {"Fan",      {9, 1}, Open, {ValueRow("FAN",      37, kFanSpeed, 2500, kFanSpin)}},
                {"EEV1",     {8, 0}, Open, {ValueRow("EEV1",     29, kValve,    2500, kEevSpin)}},
                {"SC EEV",   {8, 4}, Open, {ValueRow("SC EEV",   23, kValve,    2500, kEevSpin)}},
                {"PHX EEV",  {8, 5}, Open, {ValueRow("PHX EEV",  19, kValve,    2500, kEevSpin)}},
                {"PHX2 EEV", {8, 6}, Open, {ValueRow("PHX2 EEV", 21, kValve,    2500, kEevSpin)}},
                {"PHX 3way", {8, 2}, Open, {ValueRow("PHX 3way", 25, kValve,    1950, kEevSpin)}},
                {"ENG 3way", {8, 3}, Open, {ValueRow("ENG 3way", 27, kValve,    1950, kEevSpin)}},
            }},
            {"Forced", "oil return"},
            {"Valve", "PC", {10, 7}, {
                output("Clutch2",       11, 6, "TXT_CLUTCH2"),
                output("Clutch",        11, 5, "TXT_CLUTCH"),
                output("ECU Key",       11, 4, "TXT_ENGINE_DRIVEN_KEY"),
                output("Gas2V/V",       11, 2, "TXT_FUEL_GAS2"),
                output("GasV/V",        11, 1, "TXT_FUEL_GAS"),
                output("HotGas V/V",    12, 6, "TXT_HOTGAS"),
                output("HotWater Pump", 12, 5, "TXT_GHP_PUMP"),
                output("Starter Power", 12, 4, "TXT_ENGINE_STARTER"),
                output("Comp2 Capa",    12, 3, "TXT_CAPA_COMP2"),
                output("Comp Capa",     12, 2, "TXT_CAPA_COMP1"),
                output("Comp2 Heater",  12, 1),
                output("Comp Heater",   12, 0),
                output("OS Heater",     13, 6),
                output("4Way",          13, 5, "TXT_4WAY"),
                output("Coolant Pump",  13, 4, "TXT_PUMP_COOLINGWATER"),
                output("Oil2 Return",   13, 3, "TXT_COMP2_OIL"),
                output("Oil Return",    13, 2, "TXT_COMP1_OIL"),
                output("Eng.Oil Pump",  13, 1, "TXT_PUMP_ENGINE"),
                output("Drain Heater",  13, 0),
                output("Reciver Out",   14, 6, "TXT_RECEIVER_OUT"),
                output("Reciver In",    14, 5, "TXT_RECEIVER_IN"),
                output("Accum. Oil",    14, 2, "TXT_ACCUM"),
            }, true},
        },
        .steps = {EngineRamp("(15s) Increment", "Engine/ENGINE M", "Engine Max RPM:", 2400)},
        .build = BuildGhp3Frames,
        .groupsByUnit = true,
    };
}

ControlForm ODUControlGHP2(int type)
{
    constexpr ValueCoding kValve = OpeningBy(8), kEngine{"rpm", 1, ValueCoding::kHighFirst};
    return {
        .type = type,
        .corner = {283, 95},
        .help = IDB_HELP_ODU_VANTA4,
        .units = kThreeUnits,
        .columns = kThreeUnits,
        .panels = {
            {"Control Group", "PC", {3, 7}, {
                {"Engine",     {4, 0}, Open, {ValueRow("ENGINE",   11, kEngine,   2400, {2000, 10}, Inv1)}},
                {"Fan",        {4, 1}, Open, {ValueRow("FAN",      10, kFanSpeed, 2500, kFanSpin, Fan1)}},
                {"EEV1",       {3, 0}, Open, {ValueRow("EEV1",      7, kValve,    2500, kEevSpin, MainEev)}},
                {"SCEEV",      {3, 4}, Open, {ValueRow("SC EEV",    9, kValve,    2500, kEevSpin, SubcoolEev)}},
                {"HW 3way",    {3, 5}, Open, {ValueRow("HW 3way",   8, kValve,    2500, kEevSpin, SubEev)}},
                {"PHX 3way",   {3, 2}, Open, {ValueRow("PHX 3way",  6, kValve,    1950, kEevSpin, ViEev2)}},
                {"ENG 3way",   {3, 3}, Open, {ValueRow("ENG 3way",  5, kValve,    1950, kEevSpin, ViEev1)}},
                {"COP",        {4, 6}},
                {"Oil Return", {4, 5}},
            }},
            {"Relay", "PC", {3, 7}, {
                {"Engine",       {3, 0}, Open, {OnOffRow("Engine Key",          {5, 0}, "TXT_ENGINE_DRIVEN_KEY"), OnOffRow("Starter",            {5, 1}, "TXT_ENGINE_STARTER"),
                                                OnOffRow("Gas Valve",           {5, 2}, "TXT_FUEL_GAS"), OnOffRow("Gas Valve2",         {5, 3}, "TXT_FUEL_GAS2"),
                                                OnOffRow("Capa. Valve",         {5, 4}, "TXT_CAPA_COMP1"), OnOffRow("Capa. Valve2",       {5, 5}, "TXT_CAPA_COMP2"),
                                                OnOffRow("Clutch",              {5, 6}, "TXT_CLUTCH"), OnOffRow("Clutch2",            {5, 7}, "TXT_CLUTCH2")}},
                {"Sol Valve",    {3, 1}, Open, {OnOffRow("4Way",                {6, 0}, "TXT_4WAY"), OnOffRow("Oil Valve1",         {6, 1}, "TXT_COMP1_OIL"),
                                                OnOffRow("Oil Valve2",          {6, 2}, "TXT_COMP2_OIL"), OnOffRow("Accum",              {6, 3}),
                                                OnOffRow("HotGas",              {6, 4}, "TXT_HOTGAS"), OnOffRow("LP Bypass",          {6, 5}, "TXT_LP_BYPASS")}},
                {"Pump Heater",  {3, 2}, Open, {OnOffRow("Engine Oil Pump",     {7, 0}, "TXT_PUMP_ENGINE"), OnOffRow("Cooling Water Pump", {7, 1}, "TXT_PUMP_COOLINGWATER"),
                                                OnOffRow("HW Pump",             {7, 2}), OnOffRow("Comp1 Heater",       {7, 3}),
                                                OnOffRow("Comp2 Heater",        {7, 4}), OnOffRow("Drain Filter Heater", {7, 5}),
                                                OnOffRow("O/S Heater",          {7, 6})}},
                {"Engine Start", {3, 6}, Open, {OnOffRow("Engine Start",        {6, 7})}},
            }, true},
        },
        .steps = {EngineRamp("Engine Timer (15s)Increment", "Engine/ENGINE M", "Max RPM:", 2000)},
        .build = BuildGhp2Frames,
    };
}

// clang-format on
