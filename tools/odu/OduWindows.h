#pragma once

#include "ztlib/ZtDialog.h"

#include <memory>

// The window that forces the outdoor units of the current model. Null: there is none.
std::unique_ptr<CZtDialog> MakeOduControl();
// The same for its heat-recovery units.
std::unique_ptr<CZtDialog> MakeHruControl();
