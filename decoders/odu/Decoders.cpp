#include "decoders/odu/Decoders.h"

#include "decoders/odu/PrtcABSChiller.h"
#include "decoders/odu/PrtcEarlier.h"
#include "decoders/odu/PrtcGHP2.h"
#include "decoders/odu/PrtcGHP3.h"
#include "decoders/odu/PrtcGen5.h"
#include "decoders/odu/PrtcJorin.h"
#include "decoders/odu/PrtcJorin2.h"
#include "decoders/odu/PrtcMchiller.h"
#include "decoders/odu/PrtcMchillerVanta.h"
#include "decoders/odu/PrtcMchillerWater.h"
#include "decoders/odu/PrtcNerit2.h"
#include "decoders/odu/PrtcNerit4.h"
#include "decoders/odu/PrtcNerit4A.h"
#include "decoders/odu/PrtcQTCPixo.h"
#include "decoders/odu/PrtcQTCShell2.h"
#include "decoders/odu/PrtcScrewChiller.h"
#include "decoders/odu/PrtcSystemBoiler.h"
#include "decoders/odu/PrtcTurboChiller.h"
#include "decoders/odu/PrtcVantaJorin.h"
#include "proto/ModelTable.h"

namespace
{
constexpr PrtcGen5::Class kVanta5{"PrtcVanta5", 0, false, true, 302};
constexpr PrtcGen5::Class kVanta5AR{"PrtcVanta5AR", Type::Kesto5, false, false};
constexpr PrtcGen5::Class kKadri5{"PrtcKadri5", Type::Aeris5_HR, true, true};
constexpr PrtcGen5::Class kKadri5AR{"PrtcKadri5AR", Type::Kesto5_HR, true, false};
} // namespace

std::unique_ptr<Decoder> MakeDecoder(int modelType)
{
    using enum ProtocolKind;
    switch (GetModelType(modelType).protocol.kind) {
    case Vanta5:
        return std::make_unique<PrtcGen5>(kVanta5);
    case Vanta5AR:
        return std::make_unique<PrtcGen5>(kVanta5AR);
    case Kadri5:
        return std::make_unique<PrtcGen5>(kKadri5);
    case Kadri5AR:
        return std::make_unique<PrtcGen5>(kKadri5AR);
    case VantaJorin:
        return std::make_unique<PrtcVantaJorin>();
    case Nerit4A:
        return std::make_unique<PrtcNerit4A>();
    case QTCShell2:
        return std::make_unique<PrtcQTCShell2>();
    case QTCPixo:
        return std::make_unique<PrtcQTCPixo>();
    case SystemBoiler:
        return std::make_unique<PrtcSystemBoiler>();
    case GHP3:
        return std::make_unique<PrtcGHP3>();
    case Nerit2:
        return std::make_unique<PrtcNerit2>(PrtcNerit2::kPrtcNerit2);
    case NeritPixo:
        return std::make_unique<PrtcNerit2>(PrtcNerit2::kPrtcNeritPixo);
    case Nerit2Kadri:
        return std::make_unique<PrtcNerit2>(PrtcNerit2::kPrtcNerit2Kadri);
    case Mchiller:
        return std::make_unique<PrtcMchiller>();
    case Jorin:
        return std::make_unique<PrtcJorin>();
    case Nerit4:
        return std::make_unique<PrtcNerit4>(PrtcNerit4::kPrtcNerit4);
    case Nerit4Kadri:
        return std::make_unique<PrtcNerit4>(PrtcNerit4::kPrtcNerit4Kadri);
    case GHP2:
        return std::make_unique<PrtcGHP2>();
    case MchillerVanta:
        return std::make_unique<PrtcMchillerVanta>(modelType);
    case MchillerWater:
        return std::make_unique<PrtcMchillerWater>();
    case Jorin2:
        return std::make_unique<PrtcJorin2>(modelType);
    case TurboChiller:
        return std::make_unique<PrtcTurboChiller>();
    case ScrewChiller:
        return std::make_unique<PrtcScrewChiller>();
    case ABSChiller:
        return std::make_unique<PrtcABSChiller>();
    default:
        const PrtcEarlier::Class* earlier = PrtcEarlier::ClassOf(modelType);
        return earlier ? std::make_unique<PrtcEarlier>(*earlier, modelType) : nullptr;
    }
}
