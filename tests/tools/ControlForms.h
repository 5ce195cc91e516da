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
    {"Vanta5", ODUControlVanta5, {53, 49, 50, 52, 54, 56, 57, 58, 62, 68, 69, 71}},
    {"Jorin", ODUControlJorin, {59, 60}},
    {"Nerit5", ODUControlNerit5, {51}},
    {"QTC", ODUControlQTC, {55, 61, 70}},
    {"Vanta4", ODUControlVanta4, {30, 23, 25, 28, 29, 32, 33, 34, 35, 48, 65}},
    {"Nerit4", ODUControlNerit4, {36, 24, 27}},
    {"GHP3", ODUControlGHP3, {31, 63, 64}},
    {"GHP2", ODUControlGHP2, {26}},
    {"Vanta3", ODUControlVanta3, {22, 3, 4, 5, 6, 7, 14, 16, 17, 18, 21}},
    {"SingleP", ODUControlSingleP, {10, 11, 12, 13, 15, 37, 66, 67}},
};

constexpr int kHruOf52 = 152; // stands for the heat-recovery dialog of type 52

inline ControlForm FormOfType(int type)
{
    for (const DialogOfTypes& dialog : kControlDialogs) {
        if (std::ranges::count(dialog.types, type))
            return dialog.form(type);
    }
    return HRUControlKadri5(52);
}

inline std::vector<int> AllControlledTypes()
{
    std::vector<int> types = {kHruOf52};
    for (const DialogOfTypes& dialog : kControlDialogs)
        types.insert(types.end(), dialog.types.begin(), dialog.types.end());
    return types;
}
