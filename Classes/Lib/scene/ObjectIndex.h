#pragma once

#include <unordered_map>
#include <utility>
#include <vector>

namespace norv {

class Object;
class ObjectWalk;

// The live objects of a scene by definition, group and instance id, each in the order of the layers. Conditions and
// commands look up objects all the time, so the index is only built anew after the layers' lists have changed.
class ObjectIndex {
public:
    void invalidate() { mInstancesValid = mIdsValid = false; }
    bool isValid() const { return mInstancesValid; }
    void rebuild(const ObjectWalk& objects);
    void add(Object* object, const Object* nextTo); // behind nextTo; null: as the last object of its layer
    void remove(const Object* object);

    // These lists are as of the last rebuild, and valid until the next one.
    const std::vector<Object*>& getInstances(int objectId) const { return find(mInstances, objectId); }
    static constexpr int anyGroup = -1;
    static constexpr int connectingGroup = -2; // objects whose definitions connect others to them
    const std::vector<Object*>& getGroup(int group) const { return find(mGroups, group); }
    const std::vector<Object*>& getLocked(); // locked by any object
    struct Entry {
        int instanceId;
        Object* object;
    };
    const std::vector<Entry>& getIds(); // all by instance id; objects with the same id in the order above
    std::pair<const Entry*, const Entry*> getByInstanceId(int instanceId);

private:
    using Lists = std::unordered_map<int, std::vector<Object*>>; // emptied lists keep their room
    template<class Function>
    void forEachList(const Object* object, Function function); // calls it for each list that holds the object
    static const std::vector<Object*>& find(const Lists& lists, int key);

    bool mInstancesValid = false;
    bool mIdsValid = false;
    Lists mInstances;
    Lists mGroups;
    std::vector<Object*> mLocked; // as of mLockChanges
    unsigned int mLockChanges = 0;
    void addLast(Object* object);
    bool addBehind(Object* object, const Object* nextTo);
    void addId(Object* object, const Object* nextTo);
    void removeId(const Object* object);
    std::vector<Entry> mIds; // filled and sorted on the first request
};

} // namespace norv
