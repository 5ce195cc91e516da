#include "controllers/Controllers.h"

#include "controllers/blackbox/BlackBoxes.h"
#include "controllers/families/CommandFrames.h"
#include "controllers/families/Crc16Controller.h"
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
    return {.iduGroups = g_IDUCommandGroups8, .iduFrame = BuildIduCommandFrame,
            .valveFrame = BuildValveFrame, .valveKinds = {true, true, true, true, true},
            .hruSystemPage = hruPages ? BuildHruSystemFrame : nullptr,
            .hruUnitPage = hruPages ? BuildHruUnitFrame : nullptr,
            .hruControl = BuildControlFrame, .oduControl = BuildControlFrame,
            .defrost = defrost ? BuildDefrostFrame : nullptr};
}
constexpr bool kHruUnits = true, kDefrost = true;

constexpr CodeSet kGen5Pages = {{kIdentity, kLastOduPage}, kNoise, kFaultDetection, kIduCounts};
constexpr LineRules kHruLine = {.pack = PackIDUCommand, .firstData = 15, .targetFirst = true};

constexpr Crc16Class kCtrlVanta5 = {
    .identity = AsksIdentity::BeforeData, .readsInfo = true,
    .fromFirstIndex = kGen5Pages, .asTheyCome = {kUnitInfo, kProductInfo, kInitialMass, kIdu, kHru},
    .commands = Commands(!kHruUnits, !kDefrost), .line = {.pack = PackIDUCommand},
    .files = {&kBlackBoxVanta5, &kReportFull}};

constexpr Crc16Class kCtrlVanta5AR = {
    .readsInfo = true,
    .fromFirstIndex = kGen5Pages, .asTheyCome = {kUnitInfo, kProductInfo, kIdu, kHru},
    .commands = Commands(!kHruUnits, kDefrost), .line = {.pack = PackIDUCommand},
    .files = {&kBlackBoxVanta5AR, &kReportFullAR}};

constexpr Crc16Class kCtrlKadri5 = {
    .readsInfo = true,
    .fromFirstIndex = kGen5Pages, .asTheyCome = {kUnitInfo, kProductInfo, kInitialMass, kIdu, kHru},
    .commands = Commands(kHruUnits, !kDefrost), .line = kHruLine,
    .files = {&kBlackBoxKadri5, &kReportFull}};

constexpr Crc16Class kCtrlKadri5AR = {
    .readsInfo = true,
    .fromFirstIndex = kGen5Pages, .asTheyCome = {kUnitInfo, kProductInfo, kIdu, kHru},
    .commands = Commands(kHruUnits, kDefrost), .line = kHruLine,
    .files = {&kBlackBoxKadri5AR, &kReportFullAR}};

constexpr Crc16Class kCtrlVantaJorin = {
    .versionReplies = 10, .identity = AsksIdentity::BetweenCycles,
    .fromFirstIndex = {{kIdentity, kLastOduPage}, kNoise, kIduCounts}, .asTheyCome = {kIdu, kHru},
    .commands = Commands(!kHruUnits, !kDefrost), .line = {.pack = PackIDUCommand, .emptiesRing = true},
    .files = {&kBlackBoxVantaJorin, &kReportCompact}};
} // namespace
} // namespace crc16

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
