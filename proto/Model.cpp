#include "proto/Model.h"

#include "platform/core/Text.h"

int SetModelType(int type)
{
    const ModelType& model = GetModelType(type);
    g_Proto.nModelType = type;
    g_nMaxOdu = model.most.odu;
    g_nMaxIdu = model.most.idu;
    g_nMaxHru = model.most.hru;
    g_bIduControlMenus = model.Has(Feature::ValveControl);
    g_bBaud9600Family = model.Baud() == 9600;
    g_bBaud19200Family = model.Baud() == 19200;
    return model.Exists();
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
