// The control frames, written down a second time and the other way round: byte by byte, as a unit reads them.
//
//   "1B"            this byte; "64+": the number of the unit is added
//   "[a,b,...,h]"   bits 7 to 0 by the names of their boxes. "-": 0, "!a": inverted, "a&b": both
//   "name:8"        a value divided by 8; ":hi" and ":lo" its two bytes, "box?name:1" only while the box is checked
//   "a~b"           the tenths of a in the high half, those of b in the low half
//
// "#" stands for the column of the frame's unit.

#include "platform/core/Text.h"
#include "proto/SystemState.h"
#include "tests/tools/ControlForms.h"

#include <gtest/gtest.h>

#include <random>

namespace
{
using namespace Type;

using Layout = std::vector<std::string>;
struct Sent {
    Layout bytes;
    int unit = 0;
};

Layout operator+(Layout a, const Layout& b)
{
    a.insert(a.end(), b.begin(), b.end());
    return a;
}
Layout Zeros(int count)
{
    return Layout(count, "00");
}
Layout Openings(std::initializer_list<std::string> names, bool lowFirst = false)
{
    Layout bytes;
    for (const std::string& name : names)
        bytes = bytes + (lowFirst ? Layout{name + ":lo", name + ":hi"} : Layout{name + ":hi", name + ":lo"});
    return bytes;
}
// Four bits, the highest first.
std::string S3ToM(const std::string& row)
{
    return row + " S3," + row + " S2," + row + " S1," + row + " M";
}
std::string MToS3(const std::string& row)
{
    return row + " M," + row + " S1," + row + " S2," + row + " S3";
}
std::string Both(const std::string& high, const std::string& low)
{
    return "[" + high + "," + low + "]";
}

// clang-format off

Layout Vanta5(int type, bool fine)
{
    const bool hotGas = type == Davedu || type == Vizudi;
    const std::string accum = hotGas ? "Accum H/Gas" : "Accum Oil", oil = hotGas ? "Oil BA" : "Oil BA H/Gas";
    return Layout{"02", fine ? "1E" : "1B", fine ? "71" : "70", "64+", "[PC,-,INV,FAN,TVI (L/B) EEV,VI EEV,EEV,SC EEV]", "INV/INV1 #:1", "INV/INV2 #:1"}
        + (fine ? Layout{"INV/INV2 #~INV/INV1 #"} : Layout{}) + Layout{"FAN/FAN1 #:10", "FAN/FAN2 #:10"} + Zeros(fine)
        + Openings({"EEV/EEV1 #", "EEV/EEV2 #", "SC EEV/SC EEV #", "TVI (L/B) EEV/TVI EEV #", "VI EEV/VI EEV #", "VI EEV/VI EEV2 #"}) + Zeros(fine)
        + Layout{"[Valve Control Group/PC,-,-,-,-,-,HRU LiquidV/V,4way]",
                 "[Base Heater/ Active Oil,Receiver In/Out," + accum + ",Suction VI,Heater,HEX,Active Path," + oil + "]",
                 "[HEX/Lower #,HEX/Upper #,Receiver In/Out/Out #,Receiver In/Out/In #,Active Path/Path2 #,Active Path/Path1 #,4way/4way2 #,4way/4way #]",
                 "[-," + oil + (hotGas ? "/Oil BA #" : "/Oil BA H/Gas V/V #") + ",Base Heater/ Active Oil/Act2 #,Base Heater/ Active Oil/Pan / Act1 #,"
                     "Heater/Heater2 #,Heater/Heater1 #," + accum + (hotGas ? "/Acc, H/Gas #" : "/Acc #") + ",Suction VI/Suction VI #]"};
}

Layout Jorin()
{
    return Layout{"02", "1B", "70", "64+", "[PC,-,INV,FAN,EQ / Liquid EEV,Intercooler/ Hotgas EEV,SC Bypass,SC EEV]",
                  "INV/INV1 #:1", "INV/INV2 #:1", "FAN/FAN1 #:10", "FAN/FAN2 #:10"}
        + Openings({"SC Bypass/SC Bypass #", "SC Bypass/SC Bypass2 #", "SC EEV/SC EEV #", "EQ / Liquid EEV/EQ / Liquid EEV #",
                    "Intercooler/ Hotgas EEV/Intercooler EEV #", "Intercooler/ Hotgas EEV/Hotgas EEV #"})
        + Layout{"[Valve Control Group/PC,-,-,-,-,-,-,-]", "[-,-,Accum Oil,Stage Ctrl,Heater,-,Hori. EEV,-]", "[-,-,-,-,-,Hori. EEV/Bypass #,-,-]",
                 "[-,-,-,-,Heater/Heater2 #,Heater/Heater1 #,Accum Oil/Acc #,Stage Ctrl/2nd Stage #]"};
}

Layout Nerit5()
{
    return Layout{"02", "1B", "70", "64+", "[PC,-,INV,-,-,VI EEV,EEV,SC EEV]", "INV/INV1 #:1", "INV/INV2 #:1", "FAN/FAN1 #:10", "FAN/FAN2 #:10"}
        + Openings({"EEV/EEV1 #", "EEV/EEV2 #", "SC EEV/SC EEV #", "TVI EEV/TVI EEV #", "VI EEV/VI EEV #", "VI EEV/VI EEV2 #"})
        + Layout{"[Valve Control Group/PC,-,-,-,-,-,Sol. V/V DDC,4way]", "[-,Hot Gas,Accum Oil,Suction VI,Heater,Cooling Fan,-,Oil BA]",
                 "[-,Cooling Fan/Radiate #,-,Hot Gas/Hot Gas #,-,-,4way/4way2 #,4way/4way #]",
                 "[-,Oil BA/Oil BA #,Sol. V/V DDC/DDC #,-,Heater/Heater2 #,Heater/Heater1 #,Accum Oil/Acc #,Suction VI/Suction VI #]"};
}

Layout Qtc()
{
    return Layout{"02", "1C", "70", "64+", "[PC,-,-,INV 1,FAN 1,VI EEV 1,EEV 1,SC EEV 1]", "[-,-,-,INV 2,FAN 2,VI EEV 2,EEV 2,SC EEV 2]", "INV 1/INV1 #:1", "FAN 1/FAN1 #:10"}
        + Openings({"EEV 1/EEV1 #", "SC EEV 1/SC EEV #", "VI EEV 1/VI EEV #"}) + Layout{"INV 2/INV2 #:1", "FAN 2/FAN2 #:10"}
        + Openings({"EEV 2/EEV2 #", "SC EEV 2/SC EEV2 #", "VI EEV 2/VI EEV2 #"})
        + Layout{"[Valve Control Group/PC,Rcv Out A,Rcv In A,IGBT Fan A,Cooling Fan A,Hot Gas A,Heater A,4way A]",
                 "[-,Rcv Out B,Rcv In B,IGBT Fan B,Cooling Fan B,Hot Gas B,Heater B,4way B]",
                 "[-,Rcv Out A/Receiver Out #,Rcv In A/Receiver In #,IGBT Fan A/IGBT Fan #,Cooling Fan A/Cooling Fan #,Hot Gas A/Hot Gas #,Heater A/Heater #,4way A/4way #]",
                 "[-,Rcv Out B/Receiver Out #,Rcv In B/Receiver In #,IGBT Fan B/IGBT Fan #,Cooling Fan B/Cooling Fan #,Hot Gas B/Hot Gas #,Heater B/Heater #,4way B/4way #]"};
}

Layout Qtc70()
{
    return Layout{"02", "1C", "70", "64+", "[PC,-,-,INV 1,FAN 1,VI EEV 1,EEV 1,SC EEV 1]", "[-,-,-,-,-,Main EEV3,Main EEV2,-]", "INV 1/INV1:1", "FAN 1/FAN1:10"}
        + Openings({"EEV 1/EEV1", "SC EEV 1/SC EEV", "VI EEV 1/VI EEV"}) + Layout{"INV 2/INV2:1", "FAN 2/FAN2:10"}
        + Openings({"Main EEV2/EEV2", "SC EEV 2/SC EEV2", "Main EEV3/PHEX EEV"})
        + Layout{"[Valve Control Group/PC,Rcv Out A,Rcv In A,-,-,Hot Gas A,Heater A,4way A]", "[-,-,Accum Oil,-,Active Path,-,-,-]",
                 "[-,Rcv Out A/Receiver Out,Rcv In A/Receiver In,-,-,Hot Gas A/Hot Gas,Heater A/Heater,4way A/4way]",
                 "[-,-,Accum Oil/Accum Oil,-,Active Path/Active Path,-,-,-]"};
}

Layout Hru()
{
    const auto pipe = [](const std::string& p) { return p + " ctrl," + p + " ctrl/high," + p + " ctrl/low," + p + " ctrl/hori."; };
    return Layout{"02", "19", "8E", "64+", "[pc,-,-,-,-,-,-,-]", "[-,-,-,-,-,-,SC EEV,liquid V/V]", Both(pipe("pipe1"), pipe("pipe2")), Both(pipe("pipe3"), pipe("pipe4")),
                  "00", "00", "pipe1 ctrl/EEV:2", "pipe2 ctrl/EEV:2", "pipe3 ctrl/EEV:2", "pipe4 ctrl/EEV:2"} + Zeros(4)
        + Layout{"[liquid V/V/Liquid V/V,-,-,-,-,-,-,-]", "SC EEV/EEV:2"} + Zeros(3);
}

Layout Vanta4Unit(int type)
{
    const bool large = type == AerisIV || type == AerisIV_HR || type == AerisIV_Plus, chiller = type == QTCVanta || type == QTCShell;
    const std::string by = chiller ? ":16" : ":8";
    return {"02", "0E", "A0+", "[PC,INV,TVI,FAN,VI,Oil,EEV,SCEEV]", large ? "INV/INV2 #~INV/INV1 #" : "00", "INV/INV1 #:1", "INV/INV2 #:1", "FAN/FAN #:10",
            "EEV/EEV1 #" + by, "EEV/EEV2 #" + by, "SCEEV/SC EEV #:8", large ? "TVI/TVI EEV #:2" : chiller ? "00" : "FAN/FAN2 #:10",
            "[-,-,-,-,-,Oil/Oil EEV On/Off,VI/VI2 EEV On/Off,VI/VI1 EEV On/Off]"};
}

Layout Vanta4Relays(int type)
{
    return {"02", "0E", "A4", "[Relay/PC,HEX V/V (active path),receiver in/out,Accum. Oil V/V,suction V/V (VI),Heater,Hex H/L valve,4way]",
            "[-,-,-,-,-,HRU Liquid Bypass Valve,-,HotGas]",
            Both(S3ToM("HEX V/V (active path)/HEX V/V (Active Path)"), S3ToM("4way/4way")),
            Both(S3ToM("receiver in/out/receiver out (REC)"), S3ToM("receiver in/out/receiver in (REC)")),
            Both(S3ToM("Hex H/L valve/hex_low"), S3ToM("Hex H/L valve/hex_hi")),
            Both(S3ToM("Accum. Oil V/V/Accum Oil. (ACC)"), S3ToM("suction V/V (VI)/Suction V/V (VI)")),
            Both(S3ToM("Heater/heater2"), S3ToM("Heater/heater1")),
            type == AerisIV_HR ? "00" : Both("-,-,-,-", S3ToM("HotGas/Hot Gas")),
            type == AerisIV_HR || type == AerisS_HR ? "[-,-,-,-,-,-,-,HRU Liquid Bypass Valve/Liq V/V]" : "00", "00"};
}

const Layout kNerit4Unit = {"02", "0E", "A0+", "[PC,INV,-,-,VI,-,EEV,SCEEV]", "00", "INV/INV1 #:1", "INV/INV2 #:1", "FAN/FAN #:10",
                            "EEV/EEV1 #:8", "EEV/EEV2 #:8", "SCEEV/SC EEV #:8", "00", "[-,-,-,-,-,-,VI/VI2 EEV On/Off,VI/VI1 EEV On/Off]"};
const Layout kNerit4Relays = {"02", "0E", "A4", "[Relay/PC,Sol V/V CHK,Hot Gas,Sol V/V DDC,Sol. V/V 220V,Heater,Cooling Fan,4way]", "00",
                              Both(MToS3("Sol V/V CHK/Sol Valve CHK"), MToS3("4way/4way1")),
                              Both("-,-,-,-", MToS3("Hot Gas/Hot Gas")),
                              Both(MToS3("Cooling Fan/Cooling Fan2"), MToS3("Cooling Fan/Cooling Fan1")),
                              Both(MToS3("Sol V/V DDC/Sol. Valve DDC"), MToS3("Sol. V/V 220V/Sol. Valve 220V")),
                              Both(MToS3("Heater/Heater2"), MToS3("Heater/Heater1")), "00", "00", "00"};

Layout Ghp3()
{
    const Layout selection = {"[-,Clutch2 #,Clutch #,ECU Key #,-,Gas2V/V #,GasV/V #,-]",
                              "[-,HotGas V/V #,HotWater Pump #,Starter Power #,Comp2 Capa #,Comp Capa #,Comp2 Heater #,Comp Heater #]",
                              "[-,OS Heater #,4Way #,Coolant Pump #,Oil2 Return #,Oil Return #,Eng.Oil Pump #,Drain Heater #]",
                              "[-,Reciver Out #,Reciver In #,-,-,Accum. Oil #,-,-]"};
    Layout states = selection;
    for (std::string& byte : states) {
        ReplaceAll(byte, " #", "/On #");
        ReplaceAll(byte, "Reciver Out", "!Reciver Out");
    }
    return Layout{"02", "28", "70", "64+", "[-,-,oil return,oil return,-,-,-,-]", "00", "00", "00",
                  "[PC,PHX2 EEV #,PHX EEV #,SC EEV #,ENG 3way #,PHX 3way #,-,EEV1 #]", "[-,-,-,-,-,-,Fan #,Engine #]", "[Valve/PC,-,-,-,-,-,-,-]"} + selection + states
        + Openings({"PHX EEV/PHX EEV #", "PHX2 EEV/PHX2 EEV #", "SC EEV/SC EEV #", "PHX 3way/PHX 3way #", "ENG 3way/ENG 3way #", "EEV1/EEV1 #"}, true)
        + Zeros(4) + Openings({"Engine/ENGINE #"}, true) + Layout{"Fan/FAN #:10"};
}

const Layout kGhp2Unit = {"02", "0E", "A0+", "[PC,-,HW 3way,SCEEV,ENG 3way,PHX 3way,-,EEV1]", "[-,COP,Oil Return,-,-,-,Fan,Engine]",
                          "ENG 3way/ENG 3way #:8", "PHX 3way/PHX 3way #:8", "EEV1/EEV1 #:8", "HW 3way/HW 3way #:8", "SCEEV/SC EEV #:8", "Fan/FAN #:10",
                          "Engine/ENGINE #:hi", "Engine/ENGINE #:lo"};
const Layout kGhp2Relays = Layout{"02", "0E", "A4+", "[Relay/PC,Engine Start,-,-,-,Pump Heater,Sol Valve,Relay/Engine]", "00",
    "[Engine/Clutch2 #,Engine/Clutch #,Engine/Capa. Valve2 #,Engine/Capa. Valve #,Engine/Gas Valve2 #,Engine/Gas Valve #,Engine/Starter #,Engine/Engine Key #]",
    "[Engine Start/Engine Start #,-,Sol Valve/LP Bypass #,Sol Valve/HotGas #,Sol Valve/Accum #,Sol Valve/Oil Valve2 #,Sol Valve/Oil Valve1 #,Sol Valve/4Way #]",
    "[-,Pump Heater/O/S Heater #,Pump Heater/Drain Filter Heater #,Pump Heater/Comp2 Heater #,Pump Heater/Comp1 Heater #,Pump Heater/HW Pump #,"
        "Pump Heater/Cooling Water Pump #,Pump Heater/Engine Oil Pump #]"} + Zeros(5);

Layout Vanta3(int kind)
{
    const std::string row = Layout{"FAN/FAN", "EEV/Main EEV", "EEV2/Sub EEV", "SC EEV/SC EEV"}[kind], by = kind ? ":8" : ":10";
    const auto constant = [](const std::string& unit) { return "Const&Const/COMP_STD2 " + unit + ",Const&Const/COMP_STD1 " + unit; };
    return {"00", "AA", kind == 2 ? "[PC,INV,Const,FAN,-,Hotgas,EEV2,SC EEV]" : "[PC,INV,Const,FAN,-,Hotgas,EEV,SC EEV]", "06",
            kind ? row + " M:8" : "00", "FAN/FAN M:10", "INV?INV/manual comp hz:1",
            Both(constant("S3") + "," + constant("S2"), constant("S1") + "," + constant("M")),
            Both(Layout{"-,-,-,-", "-,-,-,!-", "-,-,!-,-", "-,-,!-,!-"}[kind], S3ToM("Hotgas&Hotgas/Hot Gas")),
            row + " S1" + by, row + " S2" + by, row + " S3" + by};
}
const Layout kVanta3Relays = Layout{"00", "AB", "[Relay/PC,-,-,-,-,-,-,VI valve]"} + Zeros(5) + Layout{
    Both(S3ToM("VI valve&VI valve/VI Inv"), S3ToM("VI valve&VI valve/VI suction")),
    Both(S3ToM("VI valve&VI valve/VI STD2"), S3ToM("VI valve&VI valve/VI STD1")), "00", "00"};

std::vector<Sent> Single(int type)
{
    std::vector<Sent> frames = {{{"00", "3A", "INV/INV HZ:1", type == Monobloc ? "[SC EEV,PUMP,FAN,EEV,INV,-,VI EEV,Sub EEV]" : "[SC EEV,STEP,FAN,EEV,INV,-,VI EEV,Sub EEV]",
                                  "EEV1:2", "EEV2:2", "EEV3:2", "EEV4:2", "EEV5:2", "EEV6:2", "EEV7:2", "EEV8:2"}}};
    if (g_SingleUnitCode == 161)
        frames.push_back({Layout{"00", "3A", "INV/INV HZ:1", "[-,-,Sol Valve,-,-,-,-,-]"} + Zeros(7) +
                          Layout{"[Sol Valve,Sol Valve,Sol Valve,Sol Valve,Sol Valve,Sol Valve,Sol Valve,Sol Valve]"}});
    frames.push_back({{"06", "3A", "EEV9:2", "EEV10:2", type == Monobloc ? "PUMP/Pump:hi" : "EEV11:2", type == Monobloc ? "PUMP/Pump:lo" : "EEV12:2",
                       "FAN/FAN1 RPM:10", "FAN/FAN2 RPM:10", "EEV/Main EEV:2", type == Residence ? "SC EEV/SC EEV/ FAN Step:2" : "SC EEV/SC EEV/ FAN Step:1",
                       IsOneOf(type, {CDU2, CDU_R}) ? "Sub EEV/Hotgas EEV:2" : "Sub EEV/Sub EEV:2", "VI EEV/VI EEV:2"}});
    return frames;
}

// clang-format on

// Which frames go out, and in which order.
std::vector<Sent> FramesOf(int type, const FormState& s)
{
    std::vector<Sent> frames;
    const auto forUnits = [&](bool wanted, const Layout& layout) {
        for (int unit = 0; wanted && unit < int(s.Form().units.size()); ++unit) {
            if (s.Checked(s.Form().units[unit]))
                frames.push_back({layout, unit});
        }
    };
    const auto once = [&](bool wanted, const Layout& layout) {
        if (wanted)
            frames.push_back({layout});
    };
    const auto anyPc = [&] { return s.Checked("PC") || s.Checked("Valve Control Group/PC"); };
    if (type == kHruOf52) {
        forUnits(s.Checked("pc"), Hru());
    } else if (IsOneOf(type, {PackageII, PackageII_B, Aeris5_HR, Aeris5, Aeris5_A, Aeris5_H, Kesto5, Kesto5_HR,
                              SystemBoiler, Davedu, Vizudi, Aeris5_UXC})) {
        forUnits(anyPc(), Vanta5(type, s.Checked("0.1Hz")));
    } else if (IsOneOf(type, {NeritIV_A, QTCShellII, VantaJorin, VantaJorin_R, QTCVantaII, QTCPixo})) {
        forUnits(anyPc(), type == NeritIV_A                          ? Nerit5()
                          : type == QTCPixo                          ? Qtc70()
                          : type == QTCShellII || type == QTCVantaII ? Qtc()
                                                                     : Jorin());
    } else if (IsOneOf(type, {GHP_III, GHP_III_Beta, GHP_III_HW})) {
        forUnits(s.Checked("PC") || s.Checked("Valve/PC") || s.Checked("oil return"), Ghp3());
    } else if (type == GHP_II) {
        forUnits(s.Checked("PC"), kGhp2Unit);
        forUnits(s.Checked("Relay/PC"), kGhp2Relays);
    } else if (IsOneOf(type, {AerisIV, NeritIV, AerisIV_HR, QTCWater, QTCVanta, QTCShell, AerisIV_Plus, AerisS,
                              AerisS_HS, AerisM, AerisS_HR, NeritIV_HR, SlimJorin, VantaCDU})) {
        const bool water = IsOneOf(type, {NeritIV, QTCWater, NeritIV_HR});
        forUnits(s.Checked("PC"), water ? kNerit4Unit : Vanta4Unit(type));
        once(s.Checked("Relay/PC"), water ? kNerit4Relays : Vanta4Relays(type));
    } else if (IsOneOf(type,
                       {Monobloc, CondensingUnit, SinglePressure, SingleTemp, PackageS, Residence, CDU2, CDU_R})) {
        return s.Checked("PC") ? Single(type) : frames;
    } else if (IsOneOf(type, {AerisIII, AerisIII_HR, HighTemp, Pixo, NeritS, NeritII, NeritII_HR, Package, QTC,
                              Type::Jorin, Orbel})) {
        for (int kind = 0; const char* group : {"FAN", "EEV", "EEV2", "SC EEV"})
            once(s.Checked("PC") && s.Checked(group), Vanta3(kind++));
        once(s.Checked("PC") && frames.empty(), Vanta3(0));
        once(s.Checked("Relay/PC"), kVanta3Relays);
    } else {
        ADD_FAILURE() << "No frames are expected of type " << type << ": say in FramesOf which it takes.";
    }
    return frames;
}

int ByteOf(std::string text, int unit, const FormState& s)
{
    ReplaceAll(text, "#", unit < 4 ? kFourUnits[unit] : "");
    const auto real = [&](std::string_view name) { return ParseReal(s.Text(s.Find(name))); };
    if (text.front() == '[') {
        ReplaceAll(text, ", ", "\t"); // a comma inside a name
        int byte = 0, bits = 0;
        for (std::string_view part : Split(std::string_view(text).substr(1, text.size() - 2), ',')) {
            const bool inverted = part.starts_with('!');
            bool set = true;
            for (const std::string_view box : Split(part.substr(inverted), '&')) {
                std::string name(box);
                ReplaceAll(name, "\t", ", ");
                set = set && name != "-" && s.Checked(name);
            }
            byte = 2 * byte + (set != inverted);
            ++bits;
        }
        EXPECT_EQ(bits, 8) << text;
        return byte;
    }
    if (const auto pair = Split(text, '~'); pair.size() == 2)
        return 16 * (int(10 * real(pair[0]) + 0.5) % 10) + int(10 * real(pair[1]) + 0.5) % 10;
    if (const auto pair = Split(text, '?'); pair.size() == 2)
        return s.Checked(pair[0]) ? ByteOf(std::string(pair[1]), unit, s) : 0;
    if (const auto pair = Split(text, ':'); pair.size() == 2) {
        const int value = int(real(pair[0]));
        return pair[1] == "hi" ? value / 256 : pair[1] == "lo" ? value % 256 : value / ParseInt(pair[1]);
    }
    return ParseHex(text) + (text.back() == '+' ? unit : 0);
}

using Frames = std::vector<std::vector<int>>; // not cut to bytes: a value that does not fit shows
Frames Expected(int type, const FormState& state)
{
    Frames frames;
    for (const Sent& frame : FramesOf(type, state)) {
        frames.emplace_back();
        for (const std::string& byte : frame.bytes)
            frames.back().push_back(ByteOf(byte, frame.unit, state));
    }
    return frames;
}

Frames Built(const FormState& state)
{
    Frames frames;
    for (const ControlFrame& frame : state.Form().build(state))
        frames.emplace_back(frame.begin(), frame.end());
    return frames;
}

class ControlFrames : public WindowTest, public testing::WithParamInterface<int>
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        ResetState();
        g_SingleUnitCode = GetParam() % 2 ? 0 : 161;
    }
    static bool IsInput(const FormControl& c) { return c.step == FormControl::kNone && c.role != FormControl::kWish; }
};
} // namespace

TEST_P(ControlFrames, EveryBoxAndRowChangesItsOwnBits)
{
    FormState all(FormOfType(GetParam()));
    for (int n = 0; n < int(all.Controls().size()); ++n) {
        const FormControl::Role role = all.Controls()[n].role;
        all.SetCheck(n, role == FormControl::kUnit || role == FormControl::kMaster);
    }
    for (int n = 0; n < int(all.Controls().size()); ++n) {
        const FormControl& control = all.Controls()[n];
        if (!IsInput(control) || control.use != FormUse::Open)
            continue;
        SCOPED_TRACE(control.name);
        FormState before = all;
        if (control.row)
            before.SetCheck(control.gate, true);
        FormState state = before;
        if (control.IsEdit())
            state.SetText(n, std::to_string(control.row->Limit()));
        else
            state.SetCheck(n, !state.Checked(n));
        ASSERT_EQ(Built(state), Expected(GetParam(), state));
        // What the window shows as forced is what reaches the unit.
        if (control.group && control.name != "0.1Hz")
            EXPECT_EQ(state.Forces(n), Built(state) != Built(before));
    }
}

TEST_P(ControlFrames, AnyMixOfThem)
{
    std::mt19937 random(GetParam());
    FormState state(FormOfType(GetParam()));
    for (int round = 0; round < 12; ++round) {
        for (int n = 0; n < int(state.Controls().size()); ++n) {
            const FormControl& control = state.Controls()[n];
            if (!IsInput(control))
                continue;
            if (!control.IsEdit())
                state.SetCheck(n, control.use == FormUse::Open && random() % 3);
            else if (const int limit = control.row->Limit())
                state.SetText(n, std::to_string(random() % limit) +
                                     (control.row->coding.tenths ? Format(".%d", int(random() % 10)) : ""));
        }
        ASSERT_TRUE(state.WrongValues().empty());
        ASSERT_EQ(Built(state), Expected(GetParam(), state));
    }
}

INSTANTIATE_TEST_SUITE_P(Type, ControlFrames, testing::ValuesIn(AllControlledTypes()),
                         testing::PrintToStringParamName());
