#pragma once

#include "base/Containers.h"
#include "Lib/object/ObjectList.h"

#include <vector>

namespace norv {

class Object;

namespace data {
class ObjectCommandTargetData;
}

// How fast effects, tiles, menus and objects run: 1 is normal.
class SceneGameSpeed : public cocos2d::Ref {
public:
    enum Type { effects = 0, tiles = 1, menus = 2, objects = 3, menuObjects = 4 /* the same as menus */ };

    static SceneGameSpeed* create() { return cocos2d::autoreleaseIf(true, new SceneGameSpeed); }

    // The kind `objects` without an object gives the speed that all objects were given.
    float getTimeScale(Type kind, const Object* object = nullptr) const;

    // Percent and 1/300 s, -1 without end. Of several changes that cover an object the newest counts. When it is over,
    // the change before it counts again. For effects, tiles and menus a change replaces the last one.
    void set(Type kind, double percent, int duration300);
    // Sets the speed of the chosen objects. Objects that appear later take part when the command names their whole
    // group or definition, or all objects but its owner.
    void set(double percent, int duration300, const data::ObjectCommandTargetData* targets,
             const cocos2d::__Array* chosen, Object* owner);
    void update(float dt);
    void removeObject(const Object* object);
    void passOn(const Object* object, Object* next); // `next` takes the object's place

private:
    enum Coverage { chosenOnly, ofGroup, ofDefinition, allOthers, everyObject };
    struct Change {
        Type kind;
        float scale;
        double ticksLeft; // negative: without end
        Coverage coverage;
        int coveredId;     // the id of the group or definition; for allOthers, the owner's definition
        ObjectList chosen; // for allOthers, the owner
    };
    static bool covers(const Change& change, const Object* object);
    void dropHiddenBy(const Change& newer);

    std::vector<Change> mChanges; // oldest first
};

} // namespace norv
