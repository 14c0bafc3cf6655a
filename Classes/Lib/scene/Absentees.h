#pragma once

#include "base/Containers.h"
#include "Lib/values/Property.h"

#include <set>
#include <unordered_set>
#include <utility>
#include <vector>

namespace norv {

class Object;
class Scene;
class SceneLayer;

namespace data {
class ObjectReappearData;
}

// Vanished objects, and when and where they come back.
//
// Of an object that vanishes stays the record of how it was made. The definition tells when a placed object comes back:
// - when its place comes into view, after it has been out of view,
// - at once,
// - with the next visit of the scene,
// - or never.
// It comes back to the place and the layer where the author put it, wherever it has gone since. Objects that were made
// in the course of the game never come back by themselves, or a spent bullet would. A command brings back all vanished
// objects of the running scene but bullets. Connected objects are made with their owner.
//
// An object that turns into another one vanishes, too. It doesn't come back by itself while its next form lives, and
// the last form comes back as the first one.
class Absentees {
public:
    using Record = data::ObjectReappearData;

    Absentees();
    ~Absentees();
    void clear();

    void note(Object* object); // that vanishes

    // --- coming back ---
    void bringBackDue(SceneLayer* layer);                     // in every frame
    void bringBackByCommand(SceneLayer* layer, int objectId); // all of that definition
    static bool isPlayerDue(const Scene* scene);              // whether a player is back in the next frame

    // --- placements ---
    std::unordered_set<unsigned int> getKeptAway(int sceneId) const; // parts that aren't placed
    // These two functions hear which objects have been placed, so that none comes a second time. A layer's objects are
    // there, or wait until they appear.
    void layerPlaced(const SceneLayer* layer);
    void partPlaced(int sceneId, unsigned int partId);
    void letComeBack(int sceneId, unsigned int partId); // with the next visit: the object lives on in another form
    // A companion that comes through a door to the scene of its placement isn't placed there a second time.
    void suppress(const Object* traveller);
    void endSuppression() { mSuppressed.clear(); }
    void forgetMadeObjects(); // the scene in which they were made is left

    // --- objects that have turned into others ---
    std::vector<const Record*> getFormerForms(const Object* object) const;
    Object* findNextForm(const Scene* scene, int objectId) const; // that lives, of an object of that definition
    void renameNextForm(const Scene* scene, int idBefore, int id);

    // --- saves ---
    struct Saved {
        std::vector<cocos2d::RefPtr<Record>> waiting, goneForGood, byCommand;
    };
    Saved save(const Scene* scene) const;
    void restore(const Scene* scene, const Saved& saved);

    // Lists of records. Those of placed objects that come back while the scene runs wait in their layer's
    // DeleteObjectList.
    NORV_RETAINED(cocos2d::__Array, NextVisit) // for plug-ins: a scene places all objects that aren't gone for good
    NORV_RETAINED(cocos2d::__Array, GoneForGood)
    NORV_RETAINED(cocos2d::__Array, ByCommand) // all that a command can bring back

private:
    void keepNewest(int objectId);
    static bool isDue(const SceneLayer* layer, Record* record);
    void create(SceneLayer* layer, Record* record);

    std::set<std::pair<int, unsigned int>> mSuppressed; // scene and part
};

} // namespace norv
