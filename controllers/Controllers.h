#pragma once

#include "proto/Controller.h"

#include <memory>

// The controller that speaks the protocol of a model type. Null: there is none yet, or no such type.
std::unique_ptr<Controller> MakeController(int modelType);
