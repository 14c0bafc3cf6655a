#pragma once

#include "base/Containers.h"
#include "Lib/object/ObjectRef.h"

#include <vector>

namespace norv {

namespace data {
class ObjectReappearData;
}

class Scene;
class SceneLayer;
struct SavedGame;
struct SavedObject;

// Makes the objects of the running scene those of a save: objects that were placed stay and take over the saved state,
// those that the save doesn't know go, and the missing ones are created. Their relations follow when all are there.
class ObjectRestoration {
public:
    ObjectRestoration(Scene* scene, const SavedGame& save, int loadBits);
    void restore();

private:
    struct Entry {
        const SavedObject* saved;
        ObjectRef object;           // empty until it is restored
        bool isConnected;           // to another one, which makes it
        bool staysInAction = false; // of the running scene, and goes on there
    };

    void listEntries();
    bool isPlayer(const SavedObject& saved) const;
    bool isReplaced(const Object* object) const;
    void keepPlaced();
    void removeOthers();
    void create(Entry& entry);
    bool createConnected(Entry& entry);
    SceneLayer* getLayer(const SavedObject& saved) const;
    void takeOffWaitingLists(SceneLayer* layer, const SavedObject& saved) const;
    void setState(Object* object, Entry& entry) const;
    void restoreOrder() const;
    void restoreTimers() const;
    void restoreVanished() const;
    using Records = std::vector<cocos2d::RefPtr<data::ObjectReappearData>>;
    void restoreRelations(Object* object, const Entry& entry) const;
    void restoreWindows(Object* object, const Entry& entry) const;
    void restoreCounts() const;
    Object* find(int instanceId) const; // a restored one

    Scene* const mScene;
    const SavedGame& mSave;
    const bool mWithObjects, mWithPlayers, mWithVariables;
    std::vector<Entry> mEntries; // in the order in which the objects were created
};

} // namespace norv
