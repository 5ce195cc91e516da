#pragma once

#include "proto/ModelTable.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <vector>

// Tests go over the model table, so that a new type takes part in them and is missed where nothing is expected of it.

inline bool AnyModel(const ModelType&)
{
    return true;
}

template <class Holds>
std::vector<int> TypesThat(Holds holds)
{
    std::vector<int> types;
    for (int type = 0; type < kModelTypes; ++type)
        if (const ModelType& model = GetModelType(type); model.Exists() && holds(model))
            types.push_back(type);
    return types;
}

// The case that has this type among its `types`. Without one the test fails, and tells what is to do.
template <class Cases>
auto CaseOf(int type, const Cases& cases, const char* todo) -> decltype(&*std::begin(cases))
{
    for (const auto& c : cases)
        if (std::ranges::count(c.types, type))
            return &c;
    const ModelType& model = GetModelType(type);
    ADD_FAILURE() << "Nothing is expected of type " << type << ", " << model.family << "/" << model.model << ". "
                  << todo;
    return nullptr;
}
