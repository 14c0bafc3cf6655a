#pragma once

#include "collision/AreaGrid.h"

#include <vector>

namespace norv {

class Object;

// Finds objects by place, for conditions in which many ask about many. All are filed when the first one asks in a
// frame, with some room to move; who leaves that room tells (Player::watch) and is filed again.
//
// A place holds the object, its centre as it is seen, and its hit and attack areas.
class ObjectPlaces {
public:
    void setOutdated() { mIsOutdated = true; } // objects have come or gone, or a frame begins
    void update(const std::vector<Object*>& everybody, cocos2d::Size scene);

    // As of the last update. Calls the test for all of a group (-1: of any) who may be in the box, until it holds for
    // one.
    template<class Test>
    bool any(int group, const Box& box, Test test) const {
        bool holds = false;
        mGrid.find(box, group == -1 ? ~0u : 1u << (group & 31),
                   [&](const auto& entry) { holds = holds || test(entry.item); });
        return holds;
    }
    const Box& getBounds(int group) const { return mBounds[group & 31]; } // round its places; -1: round all

    static cocos2d::Vec2 getSeenCenter(const Object* object); // engine coordinates, past the layer's scroll

private:
    struct Entry {
        Object* object;
        Box room;
    };
    Box giveRoom(const Object* object, const Box& place);
    void fileAll(const std::vector<Object*>& everybody, cocos2d::Size scene);

    bool mIsOutdated = true;
    std::vector<Entry> mEntries;
    AreaGrid<Object*> mGrid;
    Box mBounds[32];
};

} // namespace norv
