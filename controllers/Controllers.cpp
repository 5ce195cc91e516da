#include "controllers/Controllers.h"

#include "controllers/Crc16Controller.h"
#include "proto/ModelTable.h"

namespace
{
constexpr LineRules kLine = {};
constexpr LineRules kHruLine = {.firstData = 15, .targetFirst = true};
constexpr LineRules kStrictLine = {.emptiesRing = true};

// clang-format off
constexpr Crc16Class kVanta5 = {.waitsForIdentity = true, .asksIdentityAfterAll = true, .readsInfo = true,
                                .code38 = true, .codes36 = true, .code32 = true, .line = kLine};
constexpr Crc16Class kVanta5AR = {.readsInfo = true, .defrost = true, .codes36 = true, .code32 = true,
                                  .line = kLine};
constexpr Crc16Class kKadri5 = {.readsInfo = true, .hruUnits = true, .code38 = true, .codes36 = true,
                                .code32 = true, .line = kHruLine};
constexpr Crc16Class kKadri5AR = {.readsInfo = true, .hruUnits = true, .defrost = true, .codes36 = true,
                                  .code32 = true, .line = kHruLine};
constexpr Crc16Class kVantaJorin = {.versionReplies = 10, .asksIdentityAfterAll = true,
                                    .line = kStrictLine};
// clang-format on
} // namespace

std::unique_ptr<Controller> MakeController(int modelType)
{
    using enum ProtocolKind;
    switch (GetModelType(modelType).protocol.kind) {
    case Vanta5:
        return std::make_unique<Crc16Controller>(kVanta5);
    case Vanta5AR:
        return std::make_unique<Crc16Controller>(kVanta5AR);
    case Kadri5:
        return std::make_unique<Crc16Controller>(kKadri5);
    case Kadri5AR:
        return std::make_unique<Crc16Controller>(kKadri5AR);
    case VantaJorin:
        return std::make_unique<Crc16Controller>(kVantaJorin);
    default:
        return nullptr;
    }
}
