#pragma once

#include "collision/AreaGrid.h"
#include "Lib/object/ObjectRef.h"

#include <vector>

namespace norv {

class Object;
class ObjectWalk;

// Finds out for a whole layer which attack areas touch which hit areas. Each object is asked for its areas once; the
// rest runs over these lists.
class HitSearch {
public:
    void start(cocos2d::Size layer, int groupCount);
    void add(Object* object); // with its areas as they stand now

    // Tells each attacker which objects it touches. Attackers that may hurt an object get a list of these objects and
    // join the others in the walk: only their attacks need the exact areas. No object may leave the layer between
    // start() and this call.
    void findTouches(ObjectWalk& attackers);

private:
    struct Attack {
        Box reach; // all that the attack covers on its way in this frame
        Box here;
        unsigned int targets; // a set of groups
        bool isRect;          // the attack has nothing but its box
        bool hasTouches;      // a list of touches is left from the frame before
        Object* object;
        const Object* spared; // the object that the attack never hits
    };
    // Holds a copy of all that is asked of a touched object. In a big crowd, waiting for the memory of the objects
    // themselves would take most of the time.
    struct Target {
        Object* object;
        ObjectRef reference;
        bool isOnlyTouched; // the object can't be hurt, and has nothing but its box
    };
    static bool surelyTouches(const Attack& attack, const AreaGrid<Target>::Entry& target);
    static void addTarget(Object* attacker, Object* target, ObjectWalk& attackers);

    unsigned int mGroups = 0; // the groups that exist
    std::vector<Attack> mAttacks;
    AreaGrid<Target> mHitAreas;
};

} // namespace norv
