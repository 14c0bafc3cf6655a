#pragma once

#include "data/PlayVariableData.h"

#include <span>

// The switches and variables that every project has, in the order in which they join the lists.
namespace norv::data {

struct SystemSwitch {
    int id;
    const char* name;
    bool initialValue;
    bool toBeSaved;
    bool readOnly;
    const char* memo;
};

struct SystemVariable {
    int id;
    const char* name;
    double initialValue; // for many object variables the object's definition replaces it
    bool toBeSaved;
    PlayVariableData::EnumType type;
    bool readOnly;
    const char* memo;
};

std::span<const SystemSwitch> objectSystemSwitches();
std::span<const SystemVariable> objectSystemVariables();
std::span<const SystemSwitch> projectSystemSwitches();
std::span<const SystemVariable> projectSystemVariables();

} // namespace norv::data
