// A frame: 02, its length with the check, the command, 0x64 + unit, and what the table places.

#include "res/Ids.h"
#include "tools/odu/FormState.h"
#include "tools/odu/Forms.h"

namespace
{
using enum OduReading;
using enum FormUse;
using namespace Type;
using Marks = ODU_FORCE_MARKS;

constexpr std::uint8_t kOduCommand = 0x70, kFineOduCommand = 0x71, kHruCommand = 0x8E;
constexpr int kCheckBytes = 2;
constexpr const char* kSpare = "-"; // no page has a line for this output
constexpr SpinRange kHzSpin{150, 1}, kFanSpin{2500, 10}, kEevSpin{2500, 8};

template <int length, std::uint8_t command>
std::vector<ControlFrame> BuildControlFrames(const FormState& state)
{
    std::vector<ControlFrame> frames;
    if (!state.AnyMaster())
        return frames;
    for (const int unit : state.ChosenUnits()) {
        ControlFrame frame = {0x02, length, command, std::uint8_t(0x64 + unit)};
        frame.resize(length - kCheckBytes);
        for (int panel = 0; panel < int(state.Form().panels.size()); ++panel)
            state.Pack(frame, panel, unit);
        frames.push_back(std::move(frame));
    }
    return frames;
}

// With "0.1Hz" three more bytes stand between those of the table: the tenths of both compressors, and a zero each
// behind the fans and behind the openings.
std::vector<ControlFrame> BuildVanta5Frames(const FormState& state)
{
    std::vector<ControlFrame> frames = BuildControlFrames<27, kOduCommand>(state);
    if (!state.Checked("0.1Hz"))
        return frames;
    for (ControlFrame& frame : frames) {
        const std::string& unit = kFourUnits[frame[3] - 0x64];
        const int tenths = 16 * state.Tenths("INV/INV2 " + unit) + state.Tenths("INV/INV1 " + unit);
        frame[1] = 30;
        frame[2] = kFineOduCommand;
        frame.insert(frame.begin() + 21, 0);
        frame.insert(frame.begin() + 9, 0);
        frame.insert(frame.begin() + 7, std::uint8_t(tenths));
    }
    return frames;
}
} // namespace

// clang-format off

ControlForm ODUControlVanta5(int type)
{
    const auto is = [type](std::initializer_list<int> types) { return IsOneOf(type, types); };
    const bool viz = GetModelType(type).protocol.kind == ProtocolKind::VIZ2;
    const bool hotGas = is({Davedu, Vizudi}), kesto = is({Kesto5, Kesto5_HR}), boiler = type == SystemBoiler;
    const bool oil = is({Aeris5, Aeris5_UXC});
    const char* const pan = oil ? "TXT_ACTIVE_OIL1" : kesto ? "TXT_BASE_PAN_HEATER" : boiler ? "TXT_BASE_HEATER" : "";
    const auto mark = [viz](auto marks) { return ForceMark{viz ? nullptr : marks}; };
    return {
        .type = type,
        .family = "RX5 / RX5 A / RX5 H / RX5 HR / RX KESTO / VIZ2 / SYSTEM BOILER",
        .corner = {358, 30},
        .units = kFourUnits,
        .columns = kFourUnits,
        .panels = {
            {"Control Group", "PC", {4, 7}, {
                {"INV",           {4, 5}, Open,         {ValueRow("INV1",     5, kFrequency, 170, kHzSpin, Inv1),
                                                         ValueRow("INV2",     6, kFrequency, 170, kHzSpin, Inv2).If(!viz)}, mark(&Marks::aInverter)},
                {.caption = "0.1Hz", .use = OpenIf(!viz), .note = "Precise Control"},
                {"FAN",           {4, 4}, Open,         {ValueRow("FAN1",     7, kFanSpeed, 1500, kFanSpin, Fan1),
                                                         ValueRow("FAN2",     8, kFanSpeed, 1500, kFanSpin, Fan2)}, mark(&Marks::aFan)},
                {"EEV",           {4, 1}, Open,         {ValueRow("EEV1",     9, kOpening, 2500, kEevSpin, MainEev),
                                                         ValueRow("EEV2",    11, kOpening, 2500, kEevSpin, hotGas ? None : SubEev)}, mark(&Marks::aEev)},
                {"SC EEV",        {4, 0}, OpenIf(!viz), {ValueRow("SC EEV",  13, kOpening, 700, kEevSpin, SubcoolEev)}, mark(&Marks::aScEev)},
                {"TVI (L/B) EEV", {4, 3}, OpenIf(!viz), {ValueRow("TVI EEV", 15, kOpening, type == Aeris5_H ? 1950 : 700, kEevSpin, FourthEev)}, mark(&Marks::aTviEev)},
                {"VI EEV",        {4, 2}, OpenIf(!viz), {ValueRow("VI EEV",  17, kOpening, 2500, kEevSpin, ViEev1),
                                                         ValueRow("VI EEV2", 19, kOpening, 2500, kEevSpin, ViEev2)}, mark(&Marks::aViEev)},
            }},
            {"Valve Control Group", "PC", {21, 7}, {
                {"4way",                    {21, 0}, Open,                                          {OnOffRow("4way",       {23, 0}, "TXT_4WAY"), OnOffRow("4way2",   {23, 1}, "TXT_4WAY2").If(!viz)}},
                {"Active Path",             {22, 1}, OpenIf(!viz && type != Aeris5_A),              {OnOffRow("Path1",      {23, 2}, "TXT_ACT_HEX_VAPOER_VALVE"), OnOffRow("Path2",   {23, 3}, kSpare)}},
                {"Receiver In/Out",         {22, 6}, OpenIf(!viz),                                  {OnOffRow("In",         {23, 4}, "TXT_RECEIVER_IN"), OnOffRow("Out",     {23, 5})}},
                {"HEX",                     {22, 2}, OpenIf(!viz && type != Aeris5_A),              {OnOffRow("Upper",      {23, 6}, "TXT_HEX_HIGH"), OnOffRow("Lower",   {23, 7}, "TXT_HEX_LOW")}},
                {"Suction VI",              {22, 4}, OpenIf(!viz),                                  {OnOffRow("Suction VI", {24, 0}, "TXT_VAPOR_INJECTION")}},
                {hotGas ? "Accum H/Gas" : "Accum Oil",
                                            {22, 5}, OpenIf(!is({PackageII, PackageII_B})),         {OnOffRow(hotGas ? "Acc, H/Gas" : "Acc", {24, 1})}},
                {"Heater",                  {22, 3}, OpenIf(!is({PackageII, PackageII_B})),         {OnOffRow("Heater1",    {24, 2}, boiler ? "TXT_BOILER_SUMP_HEATER" : "TXT_INV_PREHEAT"), OnOffRow("Heater2", {24, 3}, "TXT_INV2_PREHEAT")}},
                {"Base Heater/ Active Oil", {22, 7}, OpenIf(!hotGas && !is({Aeris5_HR, Aeris5_A})), {OnOffRow("Pan / Act1", {24, 4}, pan), OnOffRow("Act2",    {24, 5}, oil ? "TXT_ACTIVE_OIL2" : "").If(!viz && !kesto)}},
                {hotGas ? "Oil BA" : "Oil BA H/Gas",
                                            {22, 0}, OpenIf(!viz),                                  {OnOffRow(hotGas ? "Oil BA" : "Oil BA H/Gas V/V", {24, 6})}},
                {"HRU LiquidV/V",           {21, 1}, OpenIf(kesto || type == Aeris5_HR),            {OnOffRow("Liq V/V",    {}).Single()}},
            }, true},
        },
        .steps = {CompressorRamp({"INV/INV1 M", hotGas ? "INV/INV1 S1" : "INV/INV2 M"}, 170),
                  FanRamp({"FAN/FAN1 M", "FAN/FAN2 M"}, 1500)},
        .build = BuildVanta5Frames,
        .defrost = OpenIf(kesto),
    };
}

ControlForm ODUControlJorin(int type)
{
    const bool twoStage = type == VantaJorin;
    constexpr SpinRange kFan{900, 10}, kEev{2000, 8};
    return {
        .type = type,
        .family = "Vanta Jorin (Freezer, Refrigerator)",
        .corner = {358, 30},
        .units = kFourUnits,
        .columns = kFourUnits,
        .panels = {
            {"Control Group", "PC", {4, 7}, {
                {"INV",                     {4, 5}, Open,             {ValueRow("INV1",             5, kFrequency, 150, kHzSpin, Inv1),
                                                                       ValueRow("INV2",             6, kFrequency, 150, kHzSpin, Inv2)}, {&Marks::aInverter}},
                {.caption = "0.1Hz", .use = Locked, .note = "Precise Control"},
                {"FAN",                     {4, 4}, Open,             {ValueRow("FAN1",             7, kFanSpeed, 900, kFan, Fan1),
                                                                       ValueRow("FAN2",             8, kFanSpeed, 900, kFan, Fan2)}, {&Marks::aFan}},
                {"SC Bypass",               {4, 1}, OpenIf(twoStage), {ValueRow("SC Bypass",        9, kOpening,  500, kEev, MainEev),
                                                                       ValueRow("SC Bypass2",      11, kOpening, 2000, kEev, SubEev)}, {&Marks::aEev}},
                {"SC EEV",                  {4, 0}, Open,             {ValueRow("SC EEV",          13, kOpening,  500, kEev, SubcoolEev)}, {&Marks::aScEev}},
                {"EQ / Liquid EEV",         {4, 3}, Open,             {ValueRow("EQ / Liquid EEV", 15, kOpening, 2000, kEev, FourthEev)}, {&Marks::aTviEev}},
                {"Intercooler/ Hotgas EEV", {4, 2}, Open,             {ValueRow("Intercooler EEV", 17, kOpening, 2000, kEev, ViEev1),
                                                                       ValueRow("Hotgas EEV",      19, kOpening, 2000, kEev, ViEev2).If(twoStage)}, {&Marks::aViEev}},
            }},
            {"Valve Control Group", "PC", {21, 7}, {
                {"Buzzer",     {21, 0}, Locked,            {OnOffRow("Buzzer",    {23, 0})}},
                {"Hori. EEV",  {22, 1}, OpenIf(!twoStage), {OnOffRow("Bypass",    {23, 2}, "TXT_MID_VALVE")}},
                {"Stage Ctrl", {22, 4}, OpenIf(twoStage),  {OnOffRow("2nd Stage", {24, 0}, "TXT_CHECK_2STAGE")}},
                {"Accum Oil",  {22, 5}, Open,              {OnOffRow("Acc",       {24, 1})}},
                {"Heater",     {22, 3}, Open,              {OnOffRow("Heater1",   {24, 2}, "TXT_INV_PREHEAT"), OnOffRow("Heater2", {24, 3}, "TXT_INV2_PREHEAT")}},
            }, true},
        },
        .steps = {CompressorRamp({"INV/INV1 M", "INV/INV2 M"}, 150), FanRamp({"FAN/FAN1 M", "FAN/FAN2 M"}, 900)},
        .build = BuildControlFrames<27, kOduCommand>,
    };
}

ControlForm ODUControlNerit5(int type)
{
    return {
        .type = type,
        .family = "Nerit4 A",
        .corner = {358, 30},
        .units = kFourUnits,
        .columns = kFourUnits,
        .panels = {
            {"Control Group", "PC", {4, 7}, {
                {"INV",     {4, 5}, Open,   {ValueRow("INV1",     5, kFrequency, 170, kHzSpin, Inv1),
                                             ValueRow("INV2",     6, kFrequency, 170, kHzSpin, Inv2)}, {&Marks::aInverter}},
                {.caption = "0.1HZ", .use = Locked, .note = "Precise Control"},
                {"FAN",     {4, 4}, Hidden, {ValueRow("FAN1",     7, kFanSpeed, 1500, {}, Fan1),
                                             ValueRow("FAN2",     8, kFanSpeed, 1500, {}, Fan2)}},
                {"EEV",     {4, 1}, Open,   {ValueRow("EEV1",     9, kOpening, 2500, kEevSpin, MainEev),
                                             ValueRow("EEV2",    11, kOpening, 2500, kEevSpin, SubEev)}, {&Marks::aEev}},
                {"SC EEV",  {4, 0}, Open,   {ValueRow("SC EEV",  13, kOpening,  700, kEevSpin, SubcoolEev)}},
                {"TVI EEV", {4, 3}, Hidden, {ValueRow("TVI EEV", 15, kOpening, 1950, {}, FourthEev)}},
                {"VI EEV",  {4, 2}, Open,   {ValueRow("VI EEV",  17, kOpening, 2500, kEevSpin, ViEev1),
                                             ValueRow("VI EEV2", 19, kOpening, 2500, kEevSpin, ViEev2)}},
            }},
            {"Valve Control Group", "PC", {21, 7}, {
                {"4way",          {21, 0}, Open,   {OnOffRow("4way",       {23, 0}, "TXT_4WAY"), OnOffRow("4way2", {23, 1}, "TXT_4WAY2")}},
                {"Hot Gas",       {22, 6}, Open,   {OnOffRow("Hot Gas",    {23, 4}, "TXT_HOTGAS")}},
                {"Cooling Fan",   {22, 2}, Open,   {OnOffRow("Radiate",    {23, 6}, "TXT_FAN_RADIATE_HEAT")}},
                {"Suction VI",    {22, 4}, Open,   {OnOffRow("Suction VI", {24, 0}, "TXT_VAPOR_INJECTION")}},
                {"Accum Oil",     {22, 5}, Open,   {OnOffRow("Acc",        {24, 1})}},
                {"Heater",        {22, 3}, Open,   {OnOffRow("Heater1",    {24, 2}, "TXT_INV1_HEATER"), OnOffRow("Heater2", {24, 3}, "TXT_INV2_HEATER")}},
                {"Sol. V/V 220V", {22, 7}, Locked, {OnOffRow("220V",       {24, 4})}},
                {"Sol. V/V DDC",  {21, 1}, Open,   {OnOffRow("DDC",        {24, 5}, "TXT_SOL_DDC")}},
                {"Oil BA",        {22, 0}, Open,   {OnOffRow("Oil BA",     {24, 6})}},
            }, true},
        },
        .steps = {CompressorRamp({"INV/INV1 M", "INV/INV2 M"}, 170)},
        .build = BuildControlFrames<27, kOduCommand>,
    };
}

// Two of every actuator. The compact chiller has one set of them, other valves in the places of the second, and one
// column of values for both units.
ControlForm ODUControlQTC(int type)
{
    const bool twin = type != QTCPixo;
    const FormUse second = OpenIf(twin);
    const auto reading = [twin](OduReading ofTwin) { return twin ? ofTwin : None; };
    const std::string master = twin ? " M" : "";
    return {
        .type = type,
        .family = "QTC Vanta2",
        .corner = {363, 45},
        .units = {"M", "S1"},
        .columns = twin ? std::vector<std::string>{"M", "S1"} : std::vector<std::string>{},
        .panels = {
            {"Control Group", "PC", {4, 7}, {
                {"INV 1",    {4, 4}, Open,   {ValueRow("INV1",     6, kFrequency, 170, kHzSpin, Inv1)},       {&Marks::aInverter}},
                {"INV 2",    {5, 4}, second, {ValueRow("INV2",    14, kFrequency, 170, kHzSpin, reading(Inv2)).OfSecondCircuit()}, {&Marks::aInverter, 1}},
                {.caption = "0.1HZ", .use = Locked, .note = "Precise Control"},
                {"FAN 1",    {4, 3}, Open,   {ValueRow("FAN1",     7, kFanSpeed, 1500, kFanSpin, Fan1)},      {&Marks::aFan}},
                {"FAN 2",    {5, 3}, second, {ValueRow("FAN2",    15, kFanSpeed, 1500, kFanSpin, reading(Fan2)).OfSecondCircuit()}, {&Marks::aFan, 1}},
                {"EEV 1",    {4, 1}, Open,   {ValueRow("EEV1",     8, kOpening, 2500, kEevSpin, MainEev)},    {&Marks::aEev}},
                {twin ? "EEV 2" : "Main EEV2",
                             {5, 1}, Open,   {ValueRow("EEV2",    16, kOpening, 2500, kEevSpin, SubEev).OfSecondCircuit()}, {&Marks::aEev, 1}},
                {"SC EEV 1", {4, 0}, Open,   {ValueRow("SC EEV",  10, kOpening,  700, kEevSpin, SubcoolEev)}, {&Marks::aScEev}},
                {"SC EEV 2", {5, 0}, second, {ValueRow("SC EEV2", 18, kOpening,  700, kEevSpin, reading(SubcoolEev)).OfSecondCircuit()}, {&Marks::aScEev, 1}},
                {"VI EEV 1", {4, 2}, Open,   {ValueRow("VI EEV",  12, kOpening, 2500, kEevSpin, ViEev1)},     {&Marks::aViEev}},
                {twin ? "VI EEV 2" : "Main EEV3",
                             {5, 2}, Open,   {ValueRow(twin ? "VI EEV2" : "PHEX EEV", 20, kOpening, 2500, kEevSpin, ViEev2).OfSecondCircuit()},
                                             {twin ? &Marks::aViEev : &Marks::aScEev, 1}},
            }},
            {"Valve Control Group", "PC", {22, 7}, {
                {"4way A",        {22, 0}, Open,   {OnOffRow("4way",         {24, 0}, "TXT_4WAY")}},
                {"4way B",        {23, 0}, second, {OnOffRow("4way",         {25, 0}, "TXT_4WAY2")}},
                {"Heater A",      {22, 1}, Open,   {OnOffRow("Heater",       {24, 1}, "TXT_INV1_HEATER")}},
                {"Heater B",      {23, 1}, second, {OnOffRow("Heater",       {25, 1}, "TXT_INV2_HEATER")}},
                {"Hot Gas A",     {22, 2}, Open,   {OnOffRow("Hot Gas",      {24, 2}, "TXT_HOTGAS")}},
                {"Hot Gas B",     {23, 2}, second, {OnOffRow("Hot Gas",      {25, 2}, "TXT_HOTGAS2")}},
                {"Cooling Fan A", {22, 3}, second, {OnOffRow("Cooling Fan",  {24, 3})}},
                {twin ? "Cooling Fan B" : "Active Path",
                                  {23, 3}, Open,   {OnOffRow(twin ? "Cooling Fan" : "Active Path", {25, 3}, twin ? "" : "TXT_ACT_HEX_VAPOER_VALVE")}},
                {"IGBT Fan A",    {22, 4}, second, {OnOffRow("IGBT Fan",     {24, 4}, "TXT_COOLING_FAN_IGBT")}},
                {"IGBT Fan B",    {23, 4}, second, {OnOffRow("IGBT Fan",     {25, 4}, "TXT_COOLING_FAN2_IGBT")}},
                {"Rcv In A",      {22, 5}, Open,   {OnOffRow("Receiver In",  {24, 5}, "TXT_RECEIVER_IN")}},
                {twin ? "Rcv In B" : "Accum Oil",
                                  {23, 5}, Open,   {OnOffRow(twin ? "Receiver In" : "Accum Oil", {25, 5}, twin ? "TXT_RECEIVER_IN2" : "")}},
                {"Rcv Out A",     {22, 6}, Open,   {OnOffRow("Receiver Out", {24, 6})}},
                {"Rcv Out B",     {23, 6}, second, {OnOffRow("Receiver Out", {25, 6})}},
            }, true},
        },
        .steps = {CompressorRamp({"INV 1/INV1" + master, "INV 2/INV2" + master}, 170),
                  FanRamp({"FAN 1/FAN1" + master, "FAN 2/FAN2" + master}, 1500)},
        .build = BuildControlFrames<28, kOduCommand>,
        .circuits = 2,
        .digitsOnly = true,
    };
}

// All chosen heat-recovery units get the same settings.
ControlForm HRUControlKadri5(int type)
{
    // A pipe has four bits from `low` on. It must never be open to high and low pressure at once.
    const auto pipe = [](int number, int byte, int low, int openingByte) {
        const std::string name = "pipe" + std::to_string(number) + " ctrl";
        return FormGroup{name, {byte, low + 3}, Open, {
            OnOffRow("high",  {byte, low + 2}).Unless(name + "/low"),
            OnOffRow("low",   {byte, low + 1}).Unless(name + "/high"),
            OnOffRow("hori.", {byte, low}),
            ValueRow("EEV", openingByte, OpeningBy(2), 500, {}).Under(name + "/hori.")}};
    };
    ControlForm form = {
        .type = type,
        .family = "HRU",
        .corner = {428, 165},
        .help = IDB_HELP_HRU,
        .panels = {
            {"Control Group", "pc", {4, 7}, {
                pipe(1, 6, 4, 10),
                pipe(2, 6, 0, 11),
                {"SC EEV",     {5, 1}, Open, {ValueRow("EEV", 19, OpeningBy(2), 500, {})}},
            }},
            {"", "", {}, {
                pipe(3, 7, 4, 12),
                pipe(4, 7, 0, 13),
                {"liquid V/V", {5, 0}, Open, {OnOffRow("Liquid V/V", {18, 7})}},
            }, true},
        },
        .build = type == Aeris5_HR ? BuildControlFrames<25, kHruCommand> : nullptr,
        .digitsOnly = true,
        .heatRecovery = true,
    };
    for (int unit = 1; unit <= 16; ++unit)
        form.units.push_back("HRU" + std::to_string(unit));
    return form;
}

// clang-format on
