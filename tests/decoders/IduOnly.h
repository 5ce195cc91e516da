#pragma once

#include "proto/Decoder.h"

#include <memory>

// Stands in for the decoder of a model type that MakeDecoder does not have yet: only its indoor units, and the
// heat-recovery units between them.
std::unique_ptr<Decoder> MakeIduOnlyDecoder(int modelType);
