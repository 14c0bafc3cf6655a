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

    // Of objects without a certain one: the speed that all of them were given.
    float getTimeScale(Type kind, const Object* object = nullptr) const;

    // Percent and 1/300 s, -1 without end. Of several changes that cover an object the newest counts; when it is over,
    // the one before counts again. For effects, tiles and menus a change replaces the last one.
    void set(Type kind, double percent, int duration300);
    // Of the chosen objects. Those that appear later take part when the command names their whole group or definition.
    void set(double percent, int duration300, const data::ObjectCommandTargetData* targets,
             const cocos2d::__Array* chosen);
    void update(float dt);
    void removeObject(const Object* object);
    void passOn(const Object* object, Object* next); // which takes its place

private:
    enum Coverage { chosenOnly, ofGroup, ofDefinition, everyObject };
    struct Change {
        Type kind;
        float scale;
        double ticksLeft; // negative: without end
        Coverage coverage;
        int coveredId; // of the group or definition
        ObjectList chosen;
    };
    static bool covers(const Change& change, const Object* object);
    void dropHiddenBy(const Change& newer);

    std::vector<Change> mChanges; // oldest first
};

} // namespace norv
