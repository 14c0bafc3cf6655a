#pragma once

#include "collision/AreaGrid.h"
#include "Lib/object/ObjectRef.h"

#include <vector>

namespace norv {

class Object;
class ObjectWalk;

// Finds out for a whole layer whose attack areas touch whose hit areas. Everybody is asked for his areas once; all the
// rest runs over these lists.
class HitSearch {
public:
    void start(cocos2d::Size layer, int groupCount);
    void add(Object* object); // where it stands now

    // Tells each attacker whom it touches. Those that may hurt somebody get a list of these and join the others in the
    // walk: only their attacks need the exact areas. Nobody may leave the layer since start().
    void findTouches(ObjectWalk& attackers);

private:
    struct Attack {
        Box reach; // on its whole way in this frame
        Box here;
        unsigned int targets; // a set of groups
        bool isRect;          // there is nothing but its box
        bool hasTouches;      // kept from the frame before
        Object* object;
        const Object* spared; // whom it doesn't attack
    };
    // With all that is asked of the touched: most of a big crowd's time would go by in waiting for their memory.
    struct Target {
        Object* object;
        ObjectRef reference;
        bool isOnlyTouched; // it can't be hurt, and there is nothing but its box
    };
    static bool surelyTouches(const Attack& attack, const AreaGrid<Target>::Entry& target);
    static void addTarget(Object* attacker, Object* target, ObjectWalk& attackers);

    unsigned int mGroups = 0; // those that exist
    std::vector<Attack> mAttacks;
    AreaGrid<Target> mHitAreas;
};

} // namespace norv
