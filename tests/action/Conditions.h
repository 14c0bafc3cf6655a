#pragma once

#include "action/Commands.h"
#include "data/ObjectActionLinkData.h"

#include <string>

// Short forms for conditions of links in tests. By default a condition is joined to the next one by AND.

inline std::string condition(int type, const std::string& member = "", const std::string& fields = "",
                             const std::string& others = "") {
    const std::string own = member.empty() ? "" : ", '" + member + "': {" + fields + "}";
    return with(others, "'condAnd': true, 'type': " + std::to_string(type) + own);
}

inline norv::data::ObjectActionLinkData* linkOf(std::initializer_list<std::string> conditions,
                                                const std::string& members = "") {
    return norv::data::ObjectActionLinkData::create(
        Parsed("{" + with(members, actionLink(1, 1, "'linkConditionList': " + listed(conditions))) + "}"));
}

// Returns 1 for true, 0 for false, -1 without any active condition.
inline int ask(const norv::Object* object, std::initializer_list<std::string> conditions) {
    return object->getCurrentObjectAction()->checkLinkCondition(linkOf(conditions));
}
inline bool holds(const norv::Object* object, const std::string& condition) { return ask(object, {condition}) == 1; }
