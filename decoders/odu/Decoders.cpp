#include "decoders/odu/Decoders.h"

#include "decoders/odu/PrtcGen5.h"
#include "decoders/odu/PrtcVantaJorin.h"

std::unique_ptr<Decoder> MakeDecoder(int modelType)
{
    switch (modelType) {
    case 52:
        return std::make_unique<PrtcKadri5>();
    case 53:
    case 54:
    case 56:
    case 71:
        return std::make_unique<PrtcVanta5>();
    case 57:
        return std::make_unique<PrtcVanta5AR>();
    case 58:
        return std::make_unique<PrtcKadri5AR>();
    case 59:
    case 60:
        return std::make_unique<PrtcVantaJorin>();
    default:
        return nullptr;
    }
}
