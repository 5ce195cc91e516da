#include "res/Ids.h"
#include "tools/odu/FormState.h"
#include "tools/odu/Forms.h"
#include "tools/odu/Page14Frame.h"

namespace
{
using enum OduReading;
using enum FormUse;
using namespace Type;

constexpr SpinRange kFanSpin{2500, 10}, kEevSpin{2500, 8};

// These take tenths of a hertz in byte 4 and the TVI valve in byte 11.
bool IsLargeAirSource(int type)
{
    return IsOneOf(type, {AerisIV, AerisIV_HR, AerisIV_Plus});
}

ControlFrame BuildUnitFrame(const FormState& state, int unit)
{
    ControlFrame frame = Page14Frame(kUnitPage + unit);
    state.Pack(frame, kActuatorPanel, unit);
    if (IsLargeAirSource(state.Form().type)) {
        const std::string& column = kFourUnits[unit];
        frame[4] = std::uint8_t(16 * state.Tenths("INV/INV2 " + column) + state.Tenths("INV/INV1 " + column));
    }
    return frame;
}

ControlFrame BuildRelayFrame(const FormState& state)
{
    ControlFrame frame = Page14Frame(kRelayPage);
    for (int unit = 0; unit < int(kFourUnits.size()); ++unit)
        state.Pack(frame, kRelayPanel, unit);
    return frame;
}

std::vector<ControlFrame> BuildFrames(const FormState& state)
{
    std::vector<ControlFrame> frames;
    if (state.Checked("PC")) {
        for (const int unit : state.ChosenUnits())
            frames.push_back(BuildUnitFrame(state, unit));
    }
    if (state.Checked("Relay/PC"))
        frames.push_back(BuildRelayFrame(state));
    return frames;
}
} // namespace

// clang-format off

ControlForm ODUControlVanta4(int type)
{
    const auto is = [type](std::initializer_list<int> types) { return IsOneOf(type, types); };
    const bool large = IsLargeAirSource(type), chiller = is({QTCVanta, QTCShell}), compact = !large && !chiller;
    const bool injection = !is({AerisS_HR, SlimJorin, VantaCDU});
    const ValueCoding eev = OpeningBy(chiller ? 16 : 8);
    constexpr SpinRange kHzSpin{160, 1};
    std::vector<std::string> fans = {"FAN/FAN M"};
    if (compact)
        fans.push_back("FAN/FAN2 M");
    return {
        .type = type,
        .corner = {283, 130},
        .help = IDB_HELP_ODU_VANTA4,
        .units = kFourUnits,
        .columns = kFourUnits,
        .panels = {
            {"Control Group", "PC", {3, 7}, {
                {"INV",   {3, 6}, Open,                         {ValueRow("INV1",    5, kFrequency, 165, kHzSpin, Inv1),
                                                                 ValueRow("INV2",    6, kFrequency, 165, kHzSpin, Inv2).MasterIf(!compact)}},
                {"FAN",   {3, 4}, Open,                         {ValueRow("FAN",     7, kFanSpeed, 2500, kFanSpin, Fan1),
                                                                 ValueRow("FAN2",    compact ? 11 : kNoByte, kFanSpeed, 2500, kFanSpin, Fan2)}},
                {"EEV",   {3, 1}, Open,                         {ValueRow("EEV1",    8, eev, 2500, kEevSpin, MainEev),
                                                                 ValueRow("EEV2",    9, eev, 2500, kEevSpin, SubEev)}},
                {"SCEEV", {3, 0}, Open,                         {ValueRow("SC EEV", 10, OpeningBy(8), 2500, kEevSpin, SubcoolEev)}},
                {"TVI",   {3, 5}, OpenIf(type == AerisIV_Plus), {ValueRow("TVI EEV", large ? 11 : kNoByte, OpeningBy(2), 2500, kEevSpin, FourthEev)}},
                {"VI",    {3, 3}, OpenIf(injection),            {OnOffRow("VI1 EEV On/Off", {12, 0}).Single(),
                                                                 OnOffRow("VI2 EEV On/Off", {12, 1}).Single()}},
                {"Oil",   {3, 2}, OpenIf(injection),            {OnOffRow("Oil EEV On/Off", {12, 2}).Single()}},
            }},
            {"Relay", "PC", {3, 7}, {
                {"4way",                    {3, 0}, Open,                                {OnOffRow("4way",                  {5, 0, 1}, "TXT_4WAY")}},
                {"HEX V/V (active path)",   {3, 6}, OpenIf(large),                       {OnOffRow("HEX V/V (Active Path)", {5, 4, 1})}},
                {"receiver in/out",         {3, 5}, OpenIf(large),                       {OnOffRow("receiver in (REC)",     {6, 0, 1}), OnOffRow("receiver out (REC)", {6, 4, 1})}},
                {"Hex H/L valve",           {3, 1}, OpenIf(large),                       {OnOffRow("hex_hi",                {7, 0, 1}), OnOffRow("hex_low", {7, 4, 1})}},
                {"suction V/V (VI)",        {3, 3}, OpenIf(type != AerisS_HR),           {OnOffRow("Suction V/V (VI)",      {8, 0, 1})}},
                {"Accum. Oil V/V",          {3, 4}, OpenIf(!compact),                    {OnOffRow("Accum Oil. (ACC)",      {8, 4, 1})}},
                {"Heater",                  {3, 2}, OpenIf(!is({SlimJorin, VantaCDU})),  {OnOffRow("heater1",               {9, 0, 1}, "TXT_INV1_HEATER"), OnOffRow("heater2", {9, 4, 1}, "TXT_INV2_HEATER")}},
                {"HotGas",                  {4, 0}, OpenIf(!large && type != AerisS_HR), {OnOffRow("Hot Gas",               {10, 0, 1}, "TXT_HOTGAS")}},
                {"STD",                     {4, 1}, Locked,                              {OnOffRow("STD",                   {10, 4, 1})}},
                {"HRU Liquid Bypass Valve", {4, 2}, OpenIf(is({AerisIV_HR, AerisS_HR})), {OnOffRow("Liq V/V",               {11, 0}).Single("All")}},
            }, true, true},
        },
        .steps = {CompressorRamp({"INV/INV1 M", "INV/INV2 M"}, 160, type == AerisM ? 10 : 15), FanRamp(fans, 2000)},
        .build = BuildFrames,
    };
}

// In the relay frame the master has the highest bit of each four.
ControlForm ODUControlNerit4(int type)
{
    const bool chiller = type == QTCWater;
    constexpr SpinRange kHzSpin{150, 1};
    return {
        .type = type,
        .corner = {283, 145},
        .help = IDB_HELP_ODU_VANTA4,
        .units = kFourUnits,
        .columns = kFourUnits,
        .panels = {
            {"Control Group", "PC", {3, 7}, {
                {"INV",   {3, 6}, Open,   {ValueRow("INV1",    5, kFrequency, 150, kHzSpin, Inv1),
                                           ValueRow("INV2",    6, kFrequency, 150, kHzSpin, Inv2).If(false)}},
                {"FAN",   {},     Hidden, {ValueRow("FAN",     7, kFanSpeed, 2500, {}, Fan1)}},
                {"EEV",   {3, 1}, Open,   {ValueRow("EEV1",    8, OpeningBy(8), 2500, kEevSpin, MainEev),
                                           ValueRow("EEV2",    9, OpeningBy(8), 2500, kEevSpin, SubEev).If(false)}},
                {"SCEEV", {3, 0}, Open,   {ValueRow("SC EEV", 10, OpeningBy(8), 2500, kEevSpin, SubcoolEev)}},
                {"VI",    {3, 3}, Open,   {OnOffRow("VI1 EEV On/Off", {12, 0}).Single(),
                                           OnOffRow("VI2 EEV On/Off", {12, 1}).Single()}},
            }},
            {"Relay", "PC", {3, 7}, {
                {"4way",          {3, 0}, Open,                       {OnOffRow("4way1",           {5, 3, -1}, "TXT_4WAY"), OnOffRow("4Way2", {6, 7, -1}).If(false)}},
                {"Hot Gas",       {3, 5}, Open,                       {OnOffRow("Hot Gas",         {6, 3, -1}, "TXT_HOTGAS")}},
                {"Cooling Fan",   {3, 1}, Open,                       {OnOffRow("Cooling Fan1",    {7, 3, -1}, "TXT_FAN_RADIATE_HEAT"), OnOffRow("Cooling Fan2", {7, 7, -1}).If(!chiller)}},
                {"Sol. V/V 220V", {3, 3}, OpenIf(!chiller),           {OnOffRow("Sol. Valve 220V", {8, 3, -1}, "TXT_SOL_220")}},
                {"Sol V/V DDC",   {3, 4}, OpenIf(!chiller),           {OnOffRow("Sol. Valve DDC",  {8, 7, -1}, "TXT_SOL_DDC")}},
                {"Heater",        {3, 2}, Open,                       {OnOffRow("Heater1",         {9, 3, -1}, "TXT_INV1_HEATER"), OnOffRow("Heater2", {9, 7, -1}, "TXT_INV2_HEATER").If(!chiller)}},
                {"Sol V/V CHK",   {3, 6}, OpenIf(type == NeritIV_HR), {OnOffRow("Sol Valve CHK",   {5, 7, -1}, "TXT_SOL_CHK")}},
                {"Suction V/V",   {},     Locked,                     {OnOffRow("Suction V/V", {})}},
                {"Accum",         {},     Locked,                     {OnOffRow("Accum", {})}},
            }, true, true},
        },
        .steps = {CompressorRamp({"INV/INV1 M", "INV/INV2 M"}, 120)},
        .build = BuildFrames,
    };
}

// clang-format on
