#pragma once

#include "collision/AreaGrid.h"

#include <vector>

namespace norv {

class Object;

// Finds objects by place, for conditions in which many objects ask about many others. The first request of a frame
// files all objects, with some room to move. An object that leaves its room reports it (Player::watch) and is filed
// again.
//
// A place holds the object, its centre as it is seen, and its hit and attack areas.
class ObjectPlaces {
public:
    void setOutdated() { mIsOutdated = true; } // objects have come or gone, or a frame begins
    void update(const std::vector<Object*>& allObjects, cocos2d::Size scene);

    // Calls the test for all objects of a group (-1: of any) that may be in the box, until the test holds for one.
    // Places are as of the last update.
    template<class Test>
    bool any(int group, const Box& box, Test test) const {
        bool holds = false;
        mGrid.find(box, group == -1 ? ~0u : 1u << (group & 31), [&](const auto& entry) {
            const auto& [object, room] = mEntries[entry.item];
            const bool isLatest = room == entry.area; // an object that has moved far stands in the grid several times
            holds = holds || (isLatest && test(object));
        });
        return holds;
    }
    const Box& getBounds(int group) const { return mBounds[group & 31]; } // the group's places; -1: all

    static cocos2d::Vec2 getSeenCenter(const Object* object); // engine coordinates, with the layer's scroll

private:
    struct Entry {
        Object* object;
        Box room;
    };
    Box giveRoom(const Object* object, const Box& place);
    void fileAll(const std::vector<Object*>& allObjects, cocos2d::Size scene);

    bool mIsOutdated = true;
    std::vector<Entry> mEntries;
    AreaGrid<size_t> mGrid; // holds places in mEntries
    Box mBounds[32];
};

} // namespace norv
