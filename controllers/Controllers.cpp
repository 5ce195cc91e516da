#include "controllers/Controllers.h"

#include "controllers/blackbox/BlackBoxes.h"
#include "controllers/families/CommandFrames.h"
#include "controllers/families/CtrlSingle.h"
#include "controllers/families/Ghp3Controller.h"
#include "controllers/families/ModbusController.h"
#include "controllers/families/Page13Controller.h"
#include "controllers/families/Page13Frames.h"
#include "controllers/families/Page14Controller.h"
#include "controllers/families/Page14Frames.h"
#include "controllers/families/Pixo4Controller.h"
#include "controllers/report/Reports.h"
#include "proto/ModelTable.h"

// One record a class, under the name of the class.

// clang-format off
namespace crc16
{
namespace
{
constexpr CommandRules Commands(bool hruPages, bool defrost)
{
    return {.iduUnits = GroupOfEight, .iduFrame = BuildIduCommandFrame, .iduModes = kNewerIduModes,
            .valveFrame = BuildValveFrame, .valveKinds = {true, true, true, true, true},
            .hruSystemPage = hruPages ? BuildHruSystemFrame : nullptr,
            .hruUnitPage = hruPages ? BuildHruUnitFrame : nullptr,
            .hruControl = BuildControlFrame, .oduControl = BuildControlFrame,
            .defrost = defrost ? BuildDefrostFrame : nullptr};
}
constexpr bool kHruUnits = true, kDefrost = true;

constexpr CodeSet kGen5Pages = {{kSubModel, kLastOduPage}, kNoise, kFaultDetection, kIduCounts};
constexpr CodeSet kPlainPages = {{kSubModel, kLastOduPage}, kNoise, kIduCounts};
constexpr LineRules kLine = {.pack = PackIDUCommand};
constexpr LineRules kTellingLine = {.pack = PackIDUCommand, .tellsRubbish = true};
constexpr LineRules kHruLine = {.pack = PackIDUCommand, .firstData = 15, .targetFirst = true, .tellsRubbish = true};

constexpr Crc16Class kCtrlVanta5 = {
    .subModel = AsksSubModel::BeforeData, .readsInfo = true,
    .fromFirstIndex = kGen5Pages, .asTheyCome = {kOperatingTimes, kProductInfo, kInitialMass, kIdu, kHru},
    .commands = Commands(!kHruUnits, !kDefrost), .line = kTellingLine,
    .files = {&kBlackBoxVanta5, &kReportFull}};

constexpr Crc16Class kCtrlVanta5AR = {
    .readsInfo = true,
    .fromFirstIndex = kGen5Pages, .asTheyCome = {kOperatingTimes, kProductInfo, kIdu, kHru},
    .commands = Commands(!kHruUnits, kDefrost), .line = kTellingLine,
    .files = {&kBlackBoxVanta5AR, &kReportFullAR}};

constexpr Crc16Class kCtrlKadri5 = {
    .readsInfo = true,
    .fromFirstIndex = kGen5Pages, .asTheyCome = {kOperatingTimes, kProductInfo, kInitialMass, kIdu, kHru},
    .commands = Commands(kHruUnits, !kDefrost), .line = kHruLine,
    .files = {&kBlackBoxKadri5, &kReportFull}};

constexpr Crc16Class kCtrlKadri5AR = {
    .readsInfo = true,
    .fromFirstIndex = kGen5Pages, .asTheyCome = {kOperatingTimes, kProductInfo, kIdu, kHru},
    .commands = Commands(kHruUnits, kDefrost), .line = kHruLine,
    .files = {&kBlackBoxKadri5AR, &kReportFullAR}};

constexpr Crc16Class kCtrlVantaJorin = {
    .versionReplies = 10, .subModel = AsksSubModel::BetweenCycles,
    .fromFirstIndex = kPlainPages, .asTheyCome = {kIdu, kHru}, .pages = {.faultDetection = false},
    .commands = Commands(!kHruUnits, !kDefrost), .line = kLine,
    .files = {&kBlackBoxVantaJorin, &kReportCompact}};

// These take no valve command in single pulses.
constexpr CommandRules kFewerCommands = {
    .iduUnits = GroupOfEight, .iduFrame = BuildIduCommandFrame, .iduModes = kNewerIduModes,
    .valveFrame = BuildValveFrame, .valveKinds = {true, false, true, true, true}, .oduControl = BuildControlFrame};

constexpr Crc16Class kCtrlNerit4A = {
    .subModel = AsksSubModel::BeforeData,
    .fromFirstIndex = kPlainPages, .asTheyCome = {kIdu, kHru}, .pages = {.faultDetection = false},
    .commands = kFewerCommands, .line = kLine,
    .files = {&kBlackBoxNerit4A, &kReportCompact}};

constexpr Crc16Class kCtrlQTCPixo = {
    .firstData = 10,
    .fromFirstIndex = kPlainPages, .asTheyCome = {kIdu, kHru},
    .pages = {.drivesOfUnit = 8, .drives = {0, 2, 6}, .faultDetection = false},
    .commands = kFewerCommands, .line = kLine,
    .files = {&kBlackBoxQTCPixo, &kReportCompact}, .recordParts = Crc16Record::EachUnit};

constexpr Crc16Class kCtrlQTCShell2 = {
    .firstData = 10,
    .fromFirstIndex = kPlainPages, .asTheyCome = {kIdu, kHru},
    .pages = {.drivesOfUnit = 8, .drives = {0, 2, 4, 6}, .faultDetection = false},
    .commands = kFewerCommands, .line = kLine,
    .files = {&kBlackBoxQTCShell2, &kReportCompact}, .recordParts = Crc16Record::EachUnit};

constexpr Crc16Class kCtrlSystemBoiler = {
    .subModel = AsksSubModel::BeforeData,
    .fromFirstIndex = kGen5Pages, .asTheyCome = {kIdu, kHru},
    .pages = {.drives = {0, 2}, .faultDetection = false},
    .commands = Commands(!kHruUnits, !kDefrost), .line = kTellingLine,
    .files = {&kBlackBoxSystemBoiler}};

constexpr Crc16Class kCtrlVIZ2 = {
    .subModel = AsksSubModel::BetweenCycles,
    .fromFirstIndex = kPlainPages, .asTheyCome = {kIdu, kHru},
    .pages = {.drives = {}, .emergency = false, .faultDetection = false},
    .commands = kFewerCommands, .line = kLine,
    .files = {&kBlackBoxVIZ2, &kReportCompact}};

constexpr Crc16Class kCtrlGHP3 = {
    .order = CheckOrder::LowFirst, .mostWaiting = 500,
    .fromFirstIndex = {{kSubModel, kLastOduPage}, kNoise, kFaultDetection, kInitialMass, kIduCounts,
                       {kEngineInfo, kLastEnginePage}},
    .asTheyCome = {kIdu, kHru}, .pages = {.drivesOfUnit = 1, .emergency = false},
    .commands = {.iduUnits = GroupOfEight, .iduFrame = BuildGhpIduCommandFrame, .iduModes = kGhpIduModes,
                 .valveFrame = BuildGhpValveFrame, .valveKinds = kFewerCommands.valveKinds,
                 .oduControl = BuildControlFrame},
    .line = {.pack = PackGhpIDUCommand, .pagesOfUnit = 6},
    .files = {&kBlackBoxGHP3, &kReportGHP3}, .recordParts = Crc16Record::HalvesOfMaster};
} // namespace
} // namespace crc16

namespace page14
{
namespace
{
// In the order of EevKind.
constexpr std::array<bool, kEevKinds> kAllValves = {true, true, true, true, true};
constexpr std::array<bool, kEevKinds> kNoSinglePulses = {true, false, true, true, true};
constexpr std::array<bool, kEevKinds> kValvesAndTargets = {true, false, true, false, false};

constexpr CommandRules Commands(std::array<bool, kEevKinds> valves, bool hruPages = false)
{
    return {.iduUnits = GroupOfTen, .iduFrame = page14::BuildIduCommandFrame,
            .iduModes = kOlderIduModes, .marksIdus = false,
            .valveFrame = page14::BuildValveFrame, .valveKinds = valves,
            .hruSystemPage = hruPages ? BuildHruSystemFrame : nullptr,
            .hruUnitPage = hruPages ? BuildHruUnitFrame : nullptr,
            .oduControl = page14::BuildControlFrame};
}
constexpr bool kHruUnits = true;

constexpr CodeSet::Range kData = {kSystem, kEndOfCycle};
constexpr LineRules kLine = {.pack = PackIDUCommandB};
constexpr LineRules kChillerLine = {.pack = PackChillerCommand, .idle = IdleAnswer::EveryPoll,
                                    .firstGroup = 1, .decodes = false};

constexpr Page14Class kCtrlVanta4 = {.commands = Commands(kAllValves), .line = kLine};
constexpr Page14Class kCtrlKadri4 = kCtrlVanta4;

constexpr Page14Class kCtrlSKadri = {
    .pages = {kData, kHruGen4, kHruGen5}, .parts = RecordParts::OnePerUnit, .checksReport = true,
    .commands = Commands(kNoSinglePulses, kHruUnits), .line = kLine,
    .files = {&kBlackBoxSKadri, &kReportSKadri}};

constexpr Page14Class kCtrlPixo4 = {
    .pages = {kData, kFaultDetection, {kOduTimes, kIduSerial}}, .reads = UnitReads::InfoAndIdus,
    .mostWaiting = 500, .longest = 150,
    .commands = Commands(kAllValves), .line = kLine,
    .files = {&kBlackBoxPixo4}};

constexpr Page14Class kCtrlNerit4 = {
    .pages = {kData, {kOduTimes, kOduSerial}}, .reads = UnitReads::Info,
    .commands = Commands(kNoSinglePulses), .line = kLine};

constexpr Page14Class kCtrlNerit4Kadri = {
    .pages = {kData, kHruGen4, kHruGen5, {kOduTimes, kOduSerial}}, .reads = UnitReads::Info,
    .parts = RecordParts::Four,
    .commands = Commands(kNoSinglePulses), .line = kLine,
    .files = {&kBlackBoxNerit4Kadri}};

constexpr Page14Class kCtrlJorin2 = {
    .parts = RecordParts::AsTheFrameSays, .rewindsBlackBox = true,
    .commands = Commands(kNoSinglePulses),
    .line = {.pack = PackIDUCommandB, .idle = IdleAnswer::FirstPoll, .sortsHeads = true},
    .files = {&kBlackBoxJorin2}};

constexpr Page14Class kCtrlGHP2 = {
    .parts = RecordParts::Four, .controlSlots = 6,
    .commands = Commands(kValvesAndTargets), .line = {.pack = PackIDUCommandB, .pagesOfUnit = 5},
    .files = {&kBlackBoxGHP2, &kReportPage14}};

constexpr Page14Class kCtrlMchillerVanta = {
    .mostWaiting = 300, .rewindsBlackBox = true,
    .commands = Commands(kValvesAndTargets), .line = kChillerLine,
    .files = {&kBlackBoxMchillerVanta, &kReportPage14}};

constexpr Page14Class kCtrlMchillerWater = {
    .mindsRubbish = false, .parts = RecordParts::Four,
    .commands = Commands(kValvesAndTargets), .line = kChillerLine,
    .files = {&kBlackBoxMchillerWater, &kReportPage14}};
} // namespace
} // namespace page14

namespace page13
{
namespace
{
constexpr CommandRules kCommands = {
    .iduUnits = GroupOfTen, .iduFrame = EncodeIDUCommandFrame,
    .iduModes = kOlderIduModes, .marksIdus = false,
    .valveFrame = page13::BuildValveFrame, .valveKinds = page14::kValvesAndTargets,
    .oduControl = page13::BuildControlFrame};

constexpr LineRules Line(Page13Pages pages, PackCommand pack = PackIDUCommandB)
{
    return {.pack = pack, .firstData = 3, .iduPage = LastSummary(pages.ofUnit),
            .pagesOfUnit = pages.ofUnit, .idle = IdleAnswer::None};
}
constexpr Page13Pages kThree = {.ofUnit = 3}, kFour = {.ofUnit = 4};

constexpr Page13Class kCtrlVanta2 = {
    .pages = {.ofUnit = 3, .allSummariesWhenFew = true}, .commands = kCommands, .line = Line(kThree),
    .files = {&kBlackBoxPage13, &kReportVanta2}};

constexpr Page13Class kCtrlNerit2 = {
    .pages = kThree, .commands = kCommands, .line = Line(kThree), .files = {&kBlackBoxPage13, &kReportVanta2}};
constexpr Page13Class kCtrlNeritPixo = kCtrlNerit2;

constexpr Page13Class kCtrlNerit2Kadri = {
    .pages = {.ofUnit = 3, .hru = true}, .pollKey = 0x07, .commands = kCommands, .line = Line(kThree),
    .files = {&kBlackBoxPage13, &kReportVanta2}};

constexpr Page13Class kCtrlPixo = {
    .pages = kThree, .commands = kCommands, .line = Line(kThree), .files = {&kBlackBoxPage13, &kReportPixo}};

constexpr Page13Class kCtrlOrbel3 = {.pages = kThree, .commands = kCommands, .line = Line(kThree)};

constexpr Page13Class kCtrlOrbel4 = {
    .pages = kFour, .idus = IdusAPage::PairsDropped, .numbersRecords = true,
    .commands = kCommands, .line = Line(kFour), .files = {&kBlackBoxOrbel4, &kReportOrbel4}};

constexpr Page13Class kCtrlVanta3 = {.pages = kFour, .commands = kCommands, .line = Line(kFour)};
constexpr Page13Class kCtrlKadri3 = kCtrlVanta3; // the pages of its heat-recovery units are not known

constexpr Page13Class kCtrlJorin = {
    .pages = kFour, .idus = IdusAPage::AlwaysOne, .commands = kCommands, .line = Line(kFour)};
constexpr Page13Class kCtrlUnitary = kCtrlJorin;

constexpr Page13Class kCtrlMchiller = {
    .pages = kFour, .idus = IdusAPage::AlwaysOne, .commands = kCommands, .line = Line(kFour, PackChillerCommand)};

// Of the single packages only the Residence has an indoor-unit line. The pages of its outdoor unit are not known.
constexpr LineRules kCtrlSingle = {
    .pack = PackIDUCommandB, .firstData = 3, .pagesOfUnit = 0, .idle = IdleAnswer::None};
} // namespace
} // namespace page13

namespace modbus
{
namespace
{
constexpr ModbusClass kCtrlTurboChiller = {
    .blocks = {{{kReadInputs, 1, 50}, {kReadInputs, 60, 64}, {kReadDiscrete, 0, 127},
                {kReadHolding, 1, 100}, {kReadHolding, 71, 70}}},
    .longestReply = 220};

constexpr ModbusClass kCtrlABSChiller = {
    .blocks = {{{kReadInputs, 1, 51}, {kReadInputs, 91, 26}, {kReadDiscrete, 0, 95},
                {kReadHolding, 1, 48}, {kReadHolding, 71, 24}}},
    .controlCoil = true, .timeToReport = 20'000};

constexpr ModbusClass kCtrlScrewChiller = {
    .blocks = {{{kReadInputs, 1, 78}, {kReadInputs, 40, 104}, {kReadDiscrete, 0, 150},
                {kReadHolding, 1, 62}, {kReadHolding, 39, 106}}},
    .longestReply = 300};
} // namespace
} // namespace modbus

namespace
{
template <class Core, const auto& record>
std::unique_ptr<Controller> Make()
{
    return std::make_unique<Core>(record);
}

constexpr struct {
    ProtocolKind kind;
    std::unique_ptr<Controller> (*make)();
} kClasses[] = {
    // CRC-16 link
    {ProtocolKind::Vanta5,     Make<Crc16Controller, crc16::kCtrlVanta5>},
    {ProtocolKind::Vanta5AR,   Make<Crc16Controller, crc16::kCtrlVanta5AR>},
    {ProtocolKind::Kadri5,     Make<Crc16Controller, crc16::kCtrlKadri5>},
    {ProtocolKind::Kadri5AR,   Make<Crc16Controller, crc16::kCtrlKadri5AR>},
    {ProtocolKind::VantaJorin, Make<Crc16Controller, crc16::kCtrlVantaJorin>},
    {ProtocolKind::Nerit4A,    Make<Crc16Controller, crc16::kCtrlNerit4A>},
    {ProtocolKind::QTCPixo,    Make<Crc16Controller, crc16::kCtrlQTCPixo>},
    {ProtocolKind::QTCShell2,  Make<Crc16Controller, crc16::kCtrlQTCShell2>},
    {ProtocolKind::SystemBoiler, Make<Crc16Controller, crc16::kCtrlSystemBoiler>},
    {ProtocolKind::VIZ2,       Make<Crc16Controller, crc16::kCtrlVIZ2>},
    {ProtocolKind::GHP3,       Make<Ghp3Controller, crc16::kCtrlGHP3>},

    // 14-byte link
    {ProtocolKind::Vanta4,        Make<Page14Controller, page14::kCtrlVanta4>},
    {ProtocolKind::Kadri4,        Make<Page14Controller, page14::kCtrlKadri4>},
    {ProtocolKind::SKadri,        Make<Page14Controller, page14::kCtrlSKadri>},
    {ProtocolKind::Pixo4,         Make<Pixo4Controller, page14::kCtrlPixo4>},
    {ProtocolKind::Nerit4,        Make<Page14Controller, page14::kCtrlNerit4>},
    {ProtocolKind::Nerit4Kadri,   Make<Page14Controller, page14::kCtrlNerit4Kadri>},
    {ProtocolKind::Jorin2,        Make<Page14Controller, page14::kCtrlJorin2>},
    {ProtocolKind::GHP2,          Make<Page14Controller, page14::kCtrlGHP2>},
    {ProtocolKind::MchillerVanta, Make<Page14Controller, page14::kCtrlMchillerVanta>},
    {ProtocolKind::MchillerWater, Make<Page14Controller, page14::kCtrlMchillerWater>},

    // 13-byte link
    {ProtocolKind::Vanta2,      Make<Page13Controller, page13::kCtrlVanta2>},
    {ProtocolKind::Nerit2,      Make<Page13Controller, page13::kCtrlNerit2>},
    {ProtocolKind::NeritPixo,   Make<Page13Controller, page13::kCtrlNeritPixo>},
    {ProtocolKind::Nerit2Kadri, Make<Page13Controller, page13::kCtrlNerit2Kadri>},
    {ProtocolKind::Pixo,        Make<Page13Controller, page13::kCtrlPixo>},
    {ProtocolKind::Orbel3,      Make<Page13Controller, page13::kCtrlOrbel3>},
    {ProtocolKind::Orbel4,      Make<Page13Controller, page13::kCtrlOrbel4>},
    {ProtocolKind::Vanta3,      Make<Page13Controller, page13::kCtrlVanta3>},
    {ProtocolKind::Kadri3,      Make<Page13Controller, page13::kCtrlKadri3>},
    {ProtocolKind::Jorin,       Make<Page13Controller, page13::kCtrlJorin>},
    {ProtocolKind::Unitary,     Make<Page13Controller, page13::kCtrlUnitary>},
    {ProtocolKind::Mchiller,    Make<Page13Controller, page13::kCtrlMchiller>},
    {ProtocolKind::SingleP,     Make<CtrlSingle, page13::kCtrlSingle>},
    {ProtocolKind::SingleT,     Make<CtrlSingle, page13::kCtrlSingle>},

    // Modbus
    {ProtocolKind::TurboChiller, Make<ModbusController, modbus::kCtrlTurboChiller>},
    {ProtocolKind::ABSChiller,   Make<ModbusController, modbus::kCtrlABSChiller>},
    {ProtocolKind::ScrewChiller, Make<ModbusController, modbus::kCtrlScrewChiller>},
};

// The other framings, and a program that knows no model yet, ask as the 14-byte link does.
constexpr struct {
    Framing framing;
    Frame (*build)();
} kIdentifyRequests[] = {
    {Framing::Crc16,    [] { return crc16::BuildIdentifyRequest(crc16::CheckOrder::HighFirst); }},
    {Framing::Crc16Low, [] { return crc16::BuildIdentifyRequest(crc16::CheckOrder::LowFirst); }},
    {Framing::Modbus,   modbus::BuildIdentifyRequest},
};
} // namespace
// clang-format on

std::unique_ptr<Controller> MakeController(int modelType)
{
    for (const auto& row : kClasses)
        if (row.kind == GetModelType(modelType).protocol.kind)
            return row.make();
    return nullptr;
}

Frame IdentifyRequest(int modelType)
{
    for (const auto& row : kIdentifyRequests)
        if (row.framing == GetModelType(modelType).protocol.framing)
            return row.build();
    return g_Setup.bIduLink ? Frame() : page14::BuildRequest(page14::kIdentity);
}
