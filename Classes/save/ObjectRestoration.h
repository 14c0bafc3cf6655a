#pragma once

#include "base/Containers.h"
#include "Lib/object/ObjectRecord.h"
#include "Lib/object/ObjectRef.h"

#include <vector>

namespace norv {

class Scene;
class SceneLayer;
struct SavedGame;

// Makes the objects of the running scene those of a save. Placed objects stay and take over the saved state. Objects
// that the save doesn't know go, and missing ones are created. Their relations follow when all objects are there.
class ObjectRestoration {
public:
    ObjectRestoration(Scene* scene, const SavedGame& save, int loadBits);
    void restore();

private:
    struct Entry {
        const ObjectRecord* saved;
        ObjectRef object; // empty until the object is restored
        bool isConnected; // connected to another object, which makes it
    };

    void listEntries();
    bool isPlayer(const ObjectRecord& saved) const;
    bool isReplaced(const Object* object) const;
    void keepPlaced();
    void removeOthers();
    void create(Entry& entry);
    bool createConnected(Entry& entry);
    SceneLayer* getLayer(const ObjectRecord& saved) const;
    void takeOffWaitingLists(SceneLayer* layer, const ObjectRecord& saved) const;
    void keepFromSavingAgain() const;
    void restoreOrder() const;
    void restoreTimers() const;
    void restoreVanished() const;
    void restoreCounts() const;

    Scene* const mScene;
    const SavedGame& mSave;
    const bool mWithObjects, mWithPlayers, mWithVariables;
    ObjectRenewal mRenewal{Renewal::load};
    std::vector<Entry> mEntries; // in the order in which the objects were created
};

} // namespace norv
