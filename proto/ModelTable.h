#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

// What the program knows by model type, a number from 0. There are no types 2, 8 and 9; -1 means no model. Settings,
// recordings and page files hold the numbers, the code the names.

constexpr int kModelTypes = 72; // the highest and one
constexpr int MTYPE_NONE = -1;

namespace Type
{
enum : int {
    AerisII_MM = 0,
    AerisII_MS = 1,
    HighTemp = 3,
    Pixo = 4,
    NeritS = 5,
    NeritII = 6,
    NeritII_HR = 7,
    Monobloc = 10,
    CondensingUnit = 11,
    SinglePressure = 12,
    SingleTemp = 13,
    Package = 14,
    PackageS = 15,
    QTC = 16,
    Jorin = 17,
    Orbel = 18,
    OrbelIII = 19,
    OrbelIII_3P = 20,
    AerisIII_HR = 21,
    AerisIII = 22,
    AerisIV = 23,
    NeritIV = 24,
    AerisIV_HR = 25,
    GHP_II = 26,
    QTCWater = 27,
    QTCVanta = 28,
    QTCShell = 29,
    AerisIV_Plus = 30,
    GHP_III = 31,
    AerisS = 32,
    AerisS_HS = 33,
    AerisM = 34,
    AerisS_HR = 35,
    NeritIV_HR = 36,
    Residence = 37,
    Turbo2C = 38,
    Turbo1C = 39,
    AbsorptionS1 = 40,
    AbsorptionS2 = 41,
    Absorption2Steam = 42,
    AbsorptionM = 43,
    Absorption1Steam = 44,
    AbsorptionHP = 45,
    ScrewAir = 46,
    Screw = 47,
    SlimJorin = 48,
    PackageII = 49,
    PackageII_B = 50,
    NeritIV_A = 51,
    Aeris5_HR = 52,
    Aeris5 = 53,
    Aeris5_A = 54,
    QTCShellII = 55,
    Aeris5_H = 56,
    Kesto5 = 57,
    Kesto5_HR = 58,
    VantaJorin = 59,
    VantaJorin_R = 60,
    QTCVantaII = 61,
    SystemBoiler = 62,
    GHP_III_Beta = 63,
    GHP_III_HW = 64,
    VantaCDU = 65,
    CDU2 = 66,
    CDU_R = 67,
    Davedu = 68,
    Vizudi = 69,
    QTCPixo = 70,
    Aeris5_UXC = 71,
};
} // namespace Type

// How requests and replies are framed on the outdoor-unit link.
enum class Framing {
    None,
    Page13,   // 13-byte requests with a byte sum, 2400 baud
    Page14,   // 14-byte requests with a CRC-8, 2400 baud
    Crc16,    // the current generation: 8-byte requests, CRC-16 high byte first, 9600 baud; 10-bit readings
    Crc16Low, // the same with the low byte first and 8-bit readings
    Modbus,   // 19200 baud
};

// What the controller takes from the indoor-unit line.
enum class IduLine {
    None,
    Frames,  // 20-byte frames, 1200 baud
    Packets, // these, or "V" packets at 9600 baud: the line has to be probed
    AsUnit,  // what it takes from the outdoor-unit link
};

// What the hub asks for as soon as the controller exists. When the port has been reopened, the types with a first
// request are identified anew, on the links that the request goes to.
enum class FirstRequest {
    None, // the controller asks by a timer of its own
    Page100,
    Page100OduLink, // only on the outdoor-unit link
    Page11,
    Registers, // Modbus: function 1, 127 registers from 0
};

// clang-format off

// How the units of a model speak. controllers/Controllers.cpp has the controller of each, kCtrlVanta2 and so on, and
// decoders/odu/Decoders.cpp the decoder.
enum class ProtocolKind {
    None,
    Vanta2, Vanta3, Vanta4, Vanta5, Vanta5AR, VantaJorin,
    Kadri3, Kadri4, Kadri5, Kadri5AR, SKadri,
    Nerit2, Nerit2Kadri, NeritPixo, Nerit4, Nerit4A, Nerit4Kadri,
    Pixo, Pixo4, Orbel3, Orbel4, Jorin, Jorin2, GHP2, GHP3,
    Mchiller, MchillerWater, MchillerVanta, QTCShell2, QTCPixo, TurboChiller, ABSChiller, ScrewChiller,
    SingleP, SingleT, Unitary, VIZ2, SystemBoiler,
};

// The window that forces the actuators of the outdoor units: tools/odu/OduWindows.cpp.
enum class OduWindow {
    None, Vanta3, Vanta4, Vanta5, Nerit4, Nerit5, GHP2, GHP3, Jorin, QTC, SingleP, TurboChiller, ABSChiller,
};

// clang-format on

// The window that commands the indoor units.
enum class IduWindow {
    None,       // nothing opens
    Refused,    // the engineer is told that the model has none
    IfReported, // CIDUControl when the unit reports that it takes commands, else refused
    Older,      // CIDUControl
    Newer,      // CNewIDUControl
    Ghp3,       // CNewGHPIDUControl
};

// What some models have and others lack.
enum class Feature : std::uint32_t {
    // Items of the menus
    IduControl = 1u << 0,      // control of the indoor units
    ValveControl = 1u << 1,    // laboratory: their expansion valves
    Engine = 1u << 2,          // error guide of the engine's control unit, miscellaneous list, additional information
    FddInfo = 1u << 3,         // fault-detection information
    OduInfo = 1u << 4,         // information about the outdoor units
    IduInfo = 1u << 5,         // information about the indoor units; unit information and operating times can be read
    HruControl = 1u << 6,      // setting and pipe search of the heat-recovery units, and the pages that carry them
    ReportItem = 1u << 7,      // test-run report
    BlackBoxItem = 1u << 8,    // black box
    AmountEntry = 1u << 9,     // entry of the refrigerant amount; the unit takes it as a set point
    FaultDiagnosis = 1u << 10, // fault diagnosis, once the decoder reports that the unit has it
    ModelList = 1u << 11,      // list of models and serial numbers
    AnyAeris5 = 1u << 12,      // Kesto too. Laboratory: noise list; the decoder switches the report item on and off
    AutoCheck = 1u << 13,      // laboratory: automatic control
    CheckPoints = 1u << 14,    // check points, by the check in the header

    // Transfers. An item of the menu may be there without them: then say that the model has none.
    BlackBox = 1u << 15,
    Report = 1u << 16,
    ProductInfo = 1u << 17,
    InfoBeforeReport = 1u << 18, // the product information is read first, and the report follows

    // Requests
    TakesCommands = 1u << 19, // what the control windows ask the hub to send reaches the controller
    AsksData = 1u << 20,      // 14-byte link: after a silence data and identification are asked for in one piece

    // Display
    TwoUnitHeaders = 1u << 21,       // tables of several outdoor units name the first two only
    CircuitHeaders = 1u << 22,       // a single outdoor unit has two circuits, A and B
    CompactTrends = 1u << 23,        // the smaller axis ranges in the trend graphs
    CompactAxes = 1u << 24,          // and in the detail graphs
    TwoCircuits = 1u << 25,          // one unit, whatever it reports; its second circuit has the second tables
    SingleActuatorValues = 1u << 26, // a "/" in a label means two values in the first actuator table only
    SingleCapacity = 1u << 27,       // capacity codes of single and condensing units
    ShowcaseCapacity = 1u << 28,     // capacity codes of the showcases beside those of the indoor units
    WaterAndRoom = 1u << 31,         // units that heat water may heat the room at the same time

    // Test-run guide of their own
    GuideGhp3 = 1u << 29,
    GuideS = 1u << 30, // in Korean only
};

constexpr Feature operator|(Feature a, Feature b)
{
    return Feature(std::uint32_t(a) | std::uint32_t(b));
}

struct UnitCounts {
    int odu = 0;
    int idu = 0;
    int hru = 0; // heat-recovery units

    bool operator==(const UnitCounts&) const = default;
    constexpr bool Exceeds(UnitCounts other) const { return odu > other.odu || idu > other.idu || hru > other.hru; }
    constexpr UnitCounts AtLeast(UnitCounts other) const
    {
        return {std::max(odu, other.odu), std::max(idu, other.idu), std::max(hru, other.hru)};
    }
    // In place of each 0.
    constexpr UnitCounts Or(UnitCounts other) const
    {
        return {odu ? odu : other.odu, idu ? idu : other.idu, hru ? hru : other.hru};
    }
};

// What the models of one protocol share.
struct ModelProtocol {
    ProtocolKind kind = ProtocolKind::None;
    Framing framing = Framing::None;
    IduLine iduLine = IduLine::None;
    FirstRequest firstRequest = FirstRequest::None;
    OduWindow oduWindow = OduWindow::None;
    IduWindow iduWindow = IduWindow::None;
    Feature features = {};
};

struct ModelType {
    int type = MTYPE_NONE;
    const char* family = "";
    const char* model = "";
    UnitCounts most; // limits of the unit counts
    ModelProtocol protocol;
    Feature features = {};
    const char* manual = nullptr; // folder of the manual, where it is not the model's name

    constexpr bool Exists() const { return protocol.kind != ProtocolKind::None; }
    // One of the features given is there.
    constexpr bool Has(Feature any) const
    {
        return (std::uint32_t(features | protocol.features) & std::uint32_t(any)) != 0;
    }
    // Of the earlier series it is not known where the outdoor unit puts its values: they stay empty.
    bool ShowsOutdoorValues() const;
    // Readings of pressures and temperatures; else they have 8 bits.
    constexpr bool HasTenBitReadings() const { return protocol.framing == Framing::Crc16; }
    // Speed of the outdoor-unit link.
    constexpr int Baud() const
    {
        return protocol.framing == Framing::Modbus                                           ? 19200
               : protocol.framing == Framing::Crc16 || protocol.framing == Framing::Crc16Low ? 9600
                                                                                             : 2400;
    }
    // At least one outdoor and one indoor unit, and never more than the model can have.
    constexpr UnitCounts Limit(UnitCounts counts) const
    {
        return {std::min(std::max(counts.odu, 1), most.odu), std::min(std::max(counts.idu, 1), most.idu),
                std::min(std::max(counts.hru, 0), most.hru)};
    }
    constexpr const char* ManualFolder() const { return manual ? manual : model; }
    // Their serial numbers are read with that of the outdoor unit.
    constexpr bool ListsIdus() const { return protocol.kind == ProtocolKind::Pixo4; }

    // How long the progress windows wait, in ticks of 50 ms.
    constexpr int BlackBoxTicks() const
    {
        return protocol.framing == Framing::Page14 || protocol.framing == Framing::Crc16Low ? 1500
               : protocol.framing == Framing::Crc16                                         ? 1600
                                                                                            : 2000;
    }
    constexpr int ReportTicks() const // where the data come in bursts it may have to wait for the end of one
    {
        return protocol.kind == ProtocolKind::Pixo4 ? 2000 : protocol.framing == Framing::Page13 ? 150 : 300;
    }
};

// A number without a model gives a row without names, units, link and features.
const ModelType& GetModelType(int type);

// Blanks around the names and the case of letters do not matter; older names of a model are known too. MTYPE_NONE for
// a pair that is not known.
int FindModelType(std::string_view family, std::string_view model);

// What the model dialog offers, in the order of its lists. The current model is always there: mark the entry that
// FindModelType leads to its type.
std::vector<std::string_view> OfferedFamilies(bool korean, int currentType);
std::vector<std::string_view> OfferedModels(std::string_view family, bool korean, int currentType);
// Models of the other families are connected at the outdoor unit only.
bool OffersIduLine(std::string_view family);

struct UnitIdentity {
    int type = MTYPE_NONE;
    UnitCounts counts; // within the limits of the type; told by a unit: 0 is what it has not counted yet
};

// The bytes that an identity frame needs, by its page code (byte 2); 0 for any other page.
constexpr int IdentityFrameLength(int page)
{
    return page == 100 ? 31 : page == 11 ? 57 : 0;
}

// Nothing for another page, a frame that is too short and a product that is not known. `reporting`: the highest numbers
// that report. Only indoor and heat-recovery units with power are counted, and one without may stand in front of them.
std::optional<UnitIdentity> ReadIdentityFrame(std::span<const std::uint8_t> bytes, const UnitCounts& reporting = {});
// The product as the unit names it, also one that is not known here: page * 256 + code. -1: no identity frame.
int ReadProduct(std::span<const std::uint8_t> bytes);
// Whether a unit that sends this identity frame can be of this type.
bool CanBeType(std::span<const std::uint8_t> identityFrame, int type);
