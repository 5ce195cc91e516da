#pragma once

#include "proto/Decoder.h"

#include <memory>

// The decoder of a model type; null for a type that has none.
std::unique_ptr<Decoder> MakeDecoder(int modelType);
