#include "proto/Model.h"

#include "platform/core/Text.h"
#include "proto/SystemState.h"

int SetModelType(int type)
{
    g_Proto.nModelType = type;
    return CurrentModel().Exists();
}

int SetModelByName(std::string_view family, std::string_view model)
{
    g_Setup.Model1 = Trim(family);
    g_Setup.Model2 = Trim(model);
    return SetModelType(FindModelType(family, model));
}

int SetModelByName()
{
    return SetModelByName(std::string(g_Setup.Model1), std::string(g_Setup.Model2));
}
