#include "Lib/scene/ObjectPlaces.h"

#include "data/ObjectData.h"
#include "data/TimelineInfoData.h"
#include "Lib/animation/Player.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"

#include <algorithm>
#include <iterator>
#include <limits>

using namespace cocos2d;

namespace norv {

namespace {

constexpr float everywhere = 1e9f; // for objects without player: their movements aren't watched

unsigned int groupsOf(const Object* object) { return 1u << (object->getObjectData()->getGroup() & 31); }

Box getPlace(Object* object) {
    Player* player = object->getPlayer();
    if (!player) return {-everywhere, -everywhere, everywhere, everywhere};
    const Vec2 center = ObjectPlaces::getSeenCenter(object);
    Box place(Scene::getRectCocos2dFromScene(object->getRect(), object->getScene()));
    place = place.merged({center.x, center.y, center.x, center.y});
    Rect areas;
    for (const int type : {data::TimelineInfoData::Hit, data::TimelineInfoData::Attack}) {
        if (player->getAreaRect(type, &areas)) place = place.merged(Box(areas));
    }
    return place;
}

} // namespace

Vec2 ObjectPlaces::getSeenCenter(const Object* object) {
    return object->toEngine(object->getCenterPosition()) + object->getSceneLayer()->getPosition();
}

void ObjectPlaces::update(const std::vector<Object*>& allObjects, Size scene) {
    if (mIsOutdated) return fileAll(allObjects, scene);
    for (const size_t number : Player::changed) {
        if (number >= mEntries.size()) continue; // a player that has left with an earlier list
        auto& [object, room] = mEntries[number];
        const Box place = getPlace(object);
        if (room.merged(place) != room) {
            room = giveRoom(object, place);
            mGrid.addLate(room, groupsOf(object), number);
        }
        if (Player* player = object->getPlayer()) player->watch(number);
    }
    Player::changed.clear();
}

void ObjectPlaces::fileAll(const std::vector<Object*>& allObjects, Size scene) {
    constexpr float infinity = std::numeric_limits<float>::infinity();
    mIsOutdated = false;
    Player::changed.clear();
    mEntries.clear();
    mGrid.clear(scene);
    std::fill(std::begin(mBounds), std::end(mBounds), Box(infinity, infinity, -infinity, -infinity));
    for (Object* object : allObjects) {
        const Box room = giveRoom(object, getPlace(object));
        if (Player* player = object->getPlayer()) player->watch(mEntries.size());
        mGrid.add(room, groupsOf(object), mEntries.size());
        mEntries.push_back({object, room});
    }
    mGrid.sort();
}

Box ObjectPlaces::giveRoom(const Object* object, const Box& place) {
    constexpr float wayOfAFrame = 32;
    const Box room = place.grown(wayOfAFrame, wayOfAFrame);
    for (const int group : {static_cast<int>(object->getObjectData()->getGroup()), -1}) {
        Box& bounds = mBounds[group & 31];
        bounds = bounds.merged(room);
    }
    return room;
}

} // namespace norv
