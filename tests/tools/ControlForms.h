#pragma once

#include "proto/SystemState.h"
#include "tests/support/ModelTypes.h"
#include "tests/support/WindowTest.h"
#include "tools/odu/ODUControl.h"
#include "tools/odu/OduWindows.h"

constexpr int kHruOf52 = 152; // stands for the heat-recovery dialog of the Aeris 5 HR

// As the program chooses it, from a window: so the tests of the forms are window tests.
inline ControlForm FormOfType(int type)
{
    const int before = std::exchange(g_Proto.nModelType, type == kHruOf52 ? Type::Aeris5_HR : type);
    const auto window = type == kHruOf52 ? MakeHruControl() : MakeOduControl();
    g_Proto.nModelType = before;
    if (!window) {
        ADD_FAILURE() << "tools/odu/OduWindows.cpp has no window for type " << type;
        return {};
    }
    return dynamic_cast<CODUControl&>(*window).State().Form();
}

inline bool HasControlForm(const ModelType& model)
{
    using enum OduWindow;
    const OduWindow window = model.protocol.oduWindow;
    return window != None && window != TurboChiller && window != ABSChiller;
}

inline std::vector<int> AllControlledTypes()
{
    // How these are forced is not known.
    constexpr int kNotForced[] = {Type::AerisII_MM, Type::AerisII_MS, Type::OrbelIII, Type::OrbelIII_3P};
    std::vector<int> types = TypesThat(HasControlForm);
    std::erase_if(types, [&](int type) { return std::ranges::count(kNotForced, type) > 0; });
    types.push_back(kHruOf52);
    return types;
}
