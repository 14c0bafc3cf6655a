#pragma once

#include "data/PlayValueData.h"
#include "data/SavedMembers.h"

#include <optional>

// What a save slot holds of switches and variables.
namespace norv::data {

template<class Members, class T>
void listMembers(Members& members, SavedValue<T>& saved) {
    members("id", saved.id);
    members("value", saved.value);
    members.unless(0, "type", saved.type);
    members.unless(false, "readOnly", saved.readOnly);
}

struct SavedObjectValues {
    unsigned int id = 0; // of the definition
    std::vector<SavedValue<bool>> switches;
    std::vector<SavedValue<double>> variables;
    std::optional<int> hitObjectGroupBit; // without it, the definition's
    // Saved only where there is something to tell.
    int hitTileGroupBit = 0;
    std::vector<int> lockedBy; // instance ids
};
template<class Members>
void listMembers(Members& members, SavedObjectValues& saved) {
    members("id", saved.id);
    members("switchList", saved.switches);
    members("variableList", saved.variables);
    members("hitObjectGroupBit", saved.hitObjectGroupBit);
    members.unless(0, "hitTileGroupBit", saved.hitTileGroupBit);
    members.unlessEmpty("lockingObjectIdList", saved.lockedBy);
}

struct SavedPlay {
    std::vector<SavedValue<bool>> switches;
    std::vector<SavedValue<double>> variables;
    std::vector<SavedObjectValues> objects;
};
template<class Members>
void listMembers(Members& members, SavedPlay& saved) {
    members("switchList", saved.switches);
    members("variableList", saved.variables);
    members("objectList", saved.objects);
}

// Converts such records to and from a document.
template<class Saved>
json::Value write(Saved saved, json::Allocator& allocator) {
    return SaveWriter::toJson(saved, allocator);
}
template<class Saved>
Saved read(const json::Value& json) {
    Saved saved;
    SaveReader::read(json, saved);
    return saved;
}

} // namespace norv::data
