#include "script/ScriptCollection.h"

#include <map>

namespace norv {

namespace {

// Rooted one by one, because the end of the script engine only empties these, not rooted lists.
std::map<std::pair<const void*, int>, JS::PersistentRootedObject> patterns;

} // namespace

JSObject* RecordPatterns::copy(JSContext* context, const void* collection, int id) {
    const auto found = patterns.find({collection, id});
    return found != patterns.end() && found->second ? copyObject(context, found->second) : nullptr;
}

void RecordPatterns::add(JSContext* context, const void* collection, int id, JS::HandleObject pattern) {
    patterns[{collection, id}].init(context, pattern);
}

void RecordPatterns::clear() { patterns.clear(); }

} // namespace norv
