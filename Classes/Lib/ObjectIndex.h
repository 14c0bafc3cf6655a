#pragma once

#include <unordered_map>
#include <utility>
#include <vector>

namespace norv {

class Object;
class ObjectWalk;

// The live objects of a scene by definition and by instance id, each in the order of the layers. Conditions and
// commands look up others all the time, so the index is only built anew after the layers' lists have changed.
class ObjectIndex {
public:
    void invalidate() { mInstancesValid = mIdsValid = false; }
    bool isValid() const { return mInstancesValid; }
    void rebuild(const ObjectWalk& objects);

    // Both as of the last rebuild; valid until the next one.
    const std::vector<Object*>& getInstances(int objectId) const;
    struct Entry {
        int instanceId;
        int place; // in the order of the layers
        Object* object;
    };
    std::pair<const Entry*, const Entry*> getByInstanceId(int instanceId);

private:
    bool mInstancesValid = false;
    bool mIdsValid = false;
    std::unordered_map<int, std::vector<Object*>> mInstances; // emptied lists keep their room
    std::vector<Entry> mIds;                                  // sorted once somebody asks
};

} // namespace norv
