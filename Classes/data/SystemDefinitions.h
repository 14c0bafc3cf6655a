#pragma once

#include "data/PlaySwitchData.h"
#include "data/PlayVariableData.h"

#include <string_view>

// The definitions from which the play state makes its live switches and variables: built-in ones together with the
// project's own.
namespace norv::data {

class ObjectData;

// SwitchData and VariableData by id. The project's own come first, and replace built-in ones with the same id. Where
// the object's settings give the initial value of a variable, as for HP, that value wins. For switches the settings
// only start the built-in ones.
cocos2d::__Dictionary* createObjectSwitchDefinitions(const ObjectData* object);
cocos2d::__Dictionary* createObjectVariableDefinitions(const ObjectData* object);

bool isReadOnlyObjectSwitch(int id);
bool isReadOnlyObjectVariable(int id);
PlayVariableData::EnumType typeOfObjectVariable(int id);

// PlaySwitchData and PlayVariableData by id, the built-in ones only.
cocos2d::__Dictionary* createProjectSystemSwitches();
cocos2d::__Dictionary* createProjectSystemVariables();

// Definitions are shared, so a change of one record's initial value needs a copy.
SwitchData* withInitialValue(SwitchData* definition, bool value);
VariableData* withInitialValue(VariableData* definition, double value);

// The first live record whose definition has exactly that name; null when there is none.
template<class Record, class Definition>
Record* findByDefinitionName(const cocos2d::__Dictionary* list, Definition* (Record::*getDefinition)() const,
                             std::string_view name) {
    for (Record* record : walk<Record>(list)) {
        Definition* definition = (record->*getDefinition)();
        if (definition && definition->getName() == name) return record;
    }
    return nullptr;
}

} // namespace norv::data
