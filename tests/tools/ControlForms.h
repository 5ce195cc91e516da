#pragma once

#include "tools/odu/FormState.h"
#include "tools/odu/Forms.h"

// Every control dialog with the model types that it serves.
struct DialogOfTypes {
    const char* name;
    ControlForm (*form)(int type);
    std::vector<int> types;
};
inline const DialogOfTypes kControlDialogs[] = {
    {"Vanta5",
     ODUControlVanta5,
     {Type::Aeris5, Type::PackageII, Type::PackageII_B, Type::Aeris5_HR, Type::Aeris5_A, Type::Aeris5_H, Type::Kesto5,
      Type::Kesto5_HR, Type::SystemBoiler, Type::Davedu, Type::Vizudi, Type::Aeris5_UXC}},
    {"Jorin", ODUControlJorin, {Type::VantaJorin, Type::VantaJorin_R}},
    {"Nerit5", ODUControlNerit5, {Type::NeritIV_A}},
    {"QTC", ODUControlQTC, {Type::QTCShellII, Type::QTCVantaII, Type::QTCPixo}},
    {"Vanta4",
     ODUControlVanta4,
     {Type::AerisIV_Plus, Type::AerisIV, Type::AerisIV_HR, Type::QTCVanta, Type::QTCShell, Type::AerisS,
      Type::AerisS_HS, Type::AerisM, Type::AerisS_HR, Type::SlimJorin, Type::VantaCDU}},
    {"Nerit4", ODUControlNerit4, {Type::NeritIV_HR, Type::NeritIV, Type::QTCWater}},
    {"GHP3", ODUControlGHP3, {Type::GHP_III, Type::GHP_III_Beta, Type::GHP_III_HW}},
    {"GHP2", ODUControlGHP2, {Type::GHP_II}},
    {"Vanta3",
     ODUControlVanta3,
     {Type::AerisIII, Type::HighTemp, Type::Pixo, Type::NeritS, Type::NeritII, Type::NeritII_HR, Type::Package,
      Type::QTC, Type::Jorin, Type::Orbel, Type::AerisIII_HR}},
    {"SingleP",
     ODUControlSingleP,
     {Type::Monobloc, Type::CondensingUnit, Type::SinglePressure, Type::SingleTemp, Type::PackageS, Type::Residence,
      Type::CDU2, Type::CDU_R}},
};

constexpr int kHruOf52 = 152; // stands for the heat-recovery dialog of the Aeris 5 HR

inline ControlForm FormOfType(int type)
{
    for (const DialogOfTypes& dialog : kControlDialogs) {
        if (std::ranges::count(dialog.types, type))
            return dialog.form(type);
    }
    return HRUControlKadri5(Type::Aeris5_HR);
}

inline std::vector<int> AllControlledTypes()
{
    std::vector<int> types = {kHruOf52};
    for (const DialogOfTypes& dialog : kControlDialogs)
        types.insert(types.end(), dialog.types.begin(), dialog.types.end());
    return types;
}
