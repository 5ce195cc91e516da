#pragma once

#include "proto/ModelTable.h"
#include "proto/SystemState.h"

#include <string_view>

// The choice of the model: by the settings, the model dialog, an identity frame or a decoder that knows better.

// 0: there is no such type.
int SetModelType(int type);
// Takes the names into the settings.
int SetModelByName(std::string_view family, std::string_view model);
// By the names that stand in the settings.
int SetModelByName();

inline const ModelType& CurrentModel()
{
    return GetModelType(g_Proto.nModelType);
}

// The speed at which the link begins. The indoor-unit line may turn out to be faster.
inline int BaudOfLink()
{
    return g_Setup.bIduLink ? 1200 : CurrentModel().Baud();
}
