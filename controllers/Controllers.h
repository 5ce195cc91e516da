#pragma once

#include "proto/Controller.h"

#include <cstdint>
#include <memory>
#include <vector>

// The controller that speaks the protocol of a model type. Null: there is none yet, or no such type.
std::unique_ptr<Controller> MakeController(int modelType);

// What makes a unit on the link of this type tell what it is, before there is a controller. Empty: nothing is asked.
std::vector<std::uint8_t> IdentifyRequest(int modelType);
