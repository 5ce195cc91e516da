#include "decoders/odu/Decoders.h"

std::unique_ptr<Decoder> MakeDecoder(int modelType)
{
    switch (modelType) {
    default:
        return nullptr;
    }
}
