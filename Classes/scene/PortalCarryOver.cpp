#include "scene/PortalCarryOver.h"

#include "data/ObjectData.h"
#include "data/ObjectSettings.h"
#include "data/PlayObjectData.h"
#include "Lib/display/GuiManager.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/ObjectRecord.h"
#include "Lib/scene/Absentees.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Portal.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/values/Ticks.h"
#include "Lib/walls/NearWalls.h"
#include "manager/GameManager.h"
#include "scene/GameScene.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {

std::vector<PortalTouchedData*> getTravellers() {
    std::vector<PortalTouchedData*> travellers;
    const __Array* list = GameManager::getInstance()->getPortalTouchedPlayerList();
    for (PortalTouchedData* player : walk<PortalTouchedData>(list)) travellers.push_back(player);
    return travellers;
}

bool isConnected(const Object* object) {
    return object->isConnectObject() && static_cast<const ConnectObject*>(object)->getIsConnecting();
}

// A connected object that trails behind its owner doesn't hang on it, but walks like any companion.
bool hangsOnOwner(const Object* object) {
    return isConnected(object) && object->getObjectData()->getFollowType() < data::ObjectData::FollowByTime;
}

// Lists the object and all objects that go where it goes. Within a scene a child that follows no other object stays
// behind, as a bomb does. Into another scene all children come along.
void addFamily(Object* object, bool toNewScene, std::vector<Object*>& family) {
    if (std::find(family.begin(), family.end(), object) != family.end()) return;
    family.push_back(object);
    for (Object* connected : walk<Object>(object->getConnectObjectList())) addFamily(connected, toNewScene, family);
    for (Object* child : walk<Object>(object->getChildrenObjectList())) {
        const bool follows = child->getObjectData()->getFollowType() != data::ObjectData::FollowNone;
        if (!child->isBullet() && (toNewScene || follows)) addFamily(child, toNewScene, family);
    }
}

std::vector<Object*> getFamily(Object* object, bool toNewScene) {
    std::vector<Object*> family;
    addFamily(object, toNewScene, family);
    return family;
}

// Shows or hides what belongs to the object but need not hang on it: windows and particles.
void setVisibleElsewhere(const Object* object, bool visible) {
    GuiManager::getInstance()->setVisibleGui(visible, object);
    for (const auto& particles : ParticleManager::getInstance()->getParticleGroupList()) {
        if (particles->getFollowed() == object) particles->setVisible(visible);
    }
}

void hide(Object* object) {
    object->setForceVisibleState(0);
    setVisibleElsewhere(object, false);
}

// Whether the object has come out where it can go on: inside the scene, and not in a wall that stops it.
bool hasRoom(Object* object) {
    NearWalls walls;
    std::vector<Box> areas;
    object->getWallBoxes(areas);
    const Vec2 size = object->getScene()->getSceneSize();
    return std::all_of(areas.begin(), areas.end(), [&](const Box& area) {
        walls.find(object, area, {});
        return !walls.tileGroups || (Box{0, 0, size.x, size.y}.contains(area.center()) && !walls.isBuried(area));
    });
}

// An object that is larger than the door stands in it with its feet, too. Below the door, its next step up would lead
// back, or it would fall through the floor. Only under a ceiling it stays there, as its head needs the room.
void placeAtExit(Object* object, const PortalTouchedData* player) {
    const Vec2 place = player->getAppearPosition();
    const Rect& exit = player->getExit();
    object->placeAnew(
        {std::clamp(place.x, exit.getMinX(), exit.getMaxX()), std::clamp(place.y, exit.getMinY(), exit.getMaxY())});
    if (!hasRoom(object)) object->placeAnew(place);
}

SceneLayer* getLayer(const Scene* scene, const PortalTouchedData* player) {
    SceneLayer* layer = scene->getSceneLayer(player->getsceneLayerId());
    return layer ? layer : scene->getSceneLayerFront();
}

} // namespace

// Makes the objects anew that leave for another scene. Their records are taken while the old scene is still there, as
// all effects and particles end with it.
class PortalCarryOver::Resettlement {
public:
    Resettlement() {
        for (const PortalTouchedData* player : getTravellers()) {
            mTravellers.push_back(player->getObject());
            for (Object* member : getFamily(player->getObject(), true)) {
                if (findResident(member)) continue;
                mResidents.push_back({member, takeRecord(member, Renewal::door)});
                GameManager::getInstance()->getAbsentees().suppress(member);
            }
        }
    }

    bool settle(const Scene* scene, PortalTouchedData* player) {
        const ObjectRecord& record = findResident(player->getObject())->record;
        Object* object = getLayer(scene, player)->addOtherSceneObject(record, player->getAppearPosition());
        if (!object) return false;
        settleOthers(player->getObject(), object);
        player->setObject(object);
        return true;
    }

    // Called when all objects are there.
    void giveRecords() {
        for (const Resident& resident : mResidents) {
            if (resident.object) mRenewal.add(resident.object, resident.record);
        }
        mRenewal.give();
        for (const Resident& resident : mResidents) {
            if (resident.object) forgetOthers(resident.object);
        }
    }

private:
    struct Resident {
        RefPtr<Object> old;
        ObjectRecord record;
        Object* object = nullptr;
    };

    Resident* findResident(const Object* old) {
        const auto found = std::find_if(mResidents.begin(), mResidents.end(),
                                        [old](const Resident& resident) { return resident.old == old; });
        return found == mResidents.end() ? nullptr : &*found;
    }

    // Takes along what belongs to the object. A connected object hangs on the new one, a child stands as far from it as
    // before.
    void settleOthers(Object* old, Object* object) {
        findResident(old)->object = object;
        const auto getPlace = [&](const Object* other) {
            return object->getPosition() + other->getPosition() - old->getPosition();
        };
        for (ConnectObject* connected : walk<ConnectObject>(old->getConnectObjectList())) {
            const ObjectRecord& record = findResident(connected)->record;
            ConnectObject* settled =
                ConnectObject::createBySetting(object, connected->getObjectConnectSettingData(), getPlace(connected),
                                               record.scale, record.actionId, record.directionNo);
            if (!settled) continue;
            object->getConnectObjectList()->addObject(settled);
            settleOthers(connected, settled);
        }
        for (Object* child : walk<Object>(old->getChildrenObjectList())) {
            const bool travels = std::find(mTravellers.begin(), mTravellers.end(), child) != mTravellers.end();
            if (travels || child->isBullet() || isConnected(child)) continue;
            const ObjectRecord& record = findResident(child)->record;
            Object* settled = object->getSceneLayer()->addOtherSceneObject(record, getPlace(child));
            if (settled) settleOthers(child, settled);
        }
    }

    // An object knows its parent, and the objects that have locked it, by ids of the old scene. The id of an object
    // that has stayed behind belongs to another one here.
    void forgetOthers(Object* object) const {
        data::PlayObjectData* play = object->getPlayObjectData();
        if (!object->getOwnParentObject()) play->setParentObjectInstanceId(-1);
        play->renameLockers([this](int id) {
            const Object* locker = mRenewal.find(id);
            return locker ? locker->getInstanceId() : -1;
        });
    }

    std::vector<const Object*> mTravellers; // objects of the old scene
    std::vector<Resident> mResidents;
    ObjectRenewal mRenewal{Renewal::door};
};

PortalCarryOver::PortalCarryOver(GameScene* canvas) : mCanvas(canvas), mFlight(canvas) {}
PortalCarryOver::~PortalCarryOver() = default;

// --- leaving ---

bool PortalCarryOver::begin() {
    const GameManager* game = GameManager::getInstance();
    for (PortalTouchedData* player : getTravellers()) { // an object may have gone since it touched the portal
        if (!player->getObject()->getParent()) game->getPortalTouchedPlayerList()->removeObject(player);
    }
    const std::vector<PortalTouchedData*> travellers = getTravellers();
    if (travellers.empty()) return false;

    const bool toNewScene = game->getNeedSceneChange();
    std::erase_if(mArrivals, [&](const Arrival& arrival) { // an object that was still to show up travels on
        return toNewScene || std::any_of(travellers.begin(), travellers.end(), [&](const PortalTouchedData* player) {
                   return arrival.objects.front() == player->getObject();
               });
    });
    return true;
}

void PortalCarryOver::takeOff() {
    const bool toNewScene = GameManager::getInstance()->getNeedSceneChange();
    const std::vector<PortalTouchedData*> travellers = getTravellers();
    const Object* first = travellers.front()->getObject();
    mFirstPlace = first->toEngine(first->getPosition());
    for (PortalTouchedData* player : travellers) {
        if (player->getNeedObjectMoveEffect()) mFlight.add(player, getFamily(player->getObject(), toNewScene));
    }
    mFlight.update(0); // the copies stay there until the next scene is ready
    for (const PortalTouchedData* player : travellers) {
        for (Object* object : getFamily(player->getObject(), toNewScene)) hide(object);
    }
}

int PortalCarryOver::getLayerId(bool leaving) {
    return leaving ? getTravellers().front()->getObject()->getLayerId()
                   : GameManager::getInstance()->getMoveToLayerId();
}

void PortalCarryOver::leaveScene() {
    mCanvas->getScene()->finishDying(); // what came along would die once more behind the portal
    mResettlement = std::make_unique<Resettlement>();
    __Array* ignored = GameManager::getInstance()->getIgnoreCreatePlayerList();
    ignored->removeAllObjects();
    for (const PortalTouchedData* player : getTravellers()) {
        const Object* object = player->getObject();
        if (object->getPlayerId() <= 0) continue;
        ignored->addObject(GameManager::IgnoreCreateObjectData::create(
            object->getPlayerId(), static_cast<int>(object->getObjectData()->getId())));
    }
}

// --- arriving ---

void PortalCarryOver::placePlayers(float secondsAfterChange) {
    const std::unique_ptr<Resettlement> resettlement = std::move(mResettlement);
    const bool inNewScene = resettlement != nullptr;
    const Scene* scene = mCanvas->getScene();
    GameManager* game = GameManager::getInstance();
    game->getIgnoreCreatePlayerList()->removeAllObjects(); // held for the placing of this scene alone
    game->getAbsentees().endSuppression();
    if (!scene) return;
    std::vector<PortalTouchedData*> travellers = getTravellers();
    if (inNewScene) {
        for (PortalTouchedData* player : travellers) {
            if (resettlement->settle(scene, player)) continue;
            game->getPortalTouchedPlayerList()->removeObject(player);
            mFlight.remove(player);
        }
        travellers = getTravellers();
        resettlement->giveRecords();
    } else {
        for (const PortalTouchedData* player : travellers) moveWithin(player);
    }

    int order = 0;
    for (const PortalTouchedData* player : travellers) {
        ++order;
        Object* object = player->getObject();
        placeAtExit(object, player);
        const Vec2 shift = object->getPosition() - player->getAppearPosition();
        object->setIsPortalWarped(true);
        object->setWarpedTransitionPortalId(player->getPortalId());
        const float delay = toSeconds(player->getVisibleDelay300() * order) + secondsAfterChange;
        Arrival arrival{{}, delay, inNewScene};
        for (Object* member : getFamily(object, inNewScene)) {
            // The variables of a companion that sleeps learn its new place only here.
            if (member != object) member->placeAnew(member->getPosition() + shift);
            // Doors are at the edges of rooms, and a companion that trails behind would come out beyond the edge.
            if (!hangsOnOwner(member) && !hasRoom(member)) member->placeAnew(object->getPosition());
            hide(member);
            member->setWaitDuration300(-1);
            arrival.objects.emplace_back(member);
        }
        mArrivals.push_back(std::move(arrival));
    }
}

void PortalCarryOver::moveWithin(const PortalTouchedData* player) const {
    Object* object = player->getObject();
    SceneLayer* layer = getLayer(mCanvas->getScene(), player);
    const Vec2 way = player->getAppearPosition() - object->getPosition();
    const std::vector<Object*> followers = getFamily(object, false);
    // Family members that don't follow the object change the layer with it, too, but stay where they are.
    for (Object* member : getFamily(object, object->getSceneLayer() != layer)) {
        if (member->getSceneLayer() != layer) layer->takeObjectOver(member);
    }
    for (Object* member : followers) {
        if (member != object) member->placeAnew(member->getPosition() + way);
    }
}

// Aligned like this, the first player leaves one screen and enters the next at the same height, or in the same column.
// The view keeps within its limits, as it would show nothing beyond them.
void PortalCarryOver::alignCamera(bool scrollsSideways) const {
    const std::vector<PortalTouchedData*> travellers = getTravellers();
    if (travellers.empty()) return;
    const Object* first = travellers.front()->getObject();
    Camera* camera = mCanvas->getScene()->getCamera();
    const Vec2 fromCenter = mFirstPlace - mCanvas->getPreSceneCameraPos();
    const Vec2 aligned = first->toEngine(first->getPosition()) - fromCenter, center = camera->getCameraCenterPos();
    camera->setPosition(scrollsSideways ? Vec2(center.x, aligned.y) : Vec2(aligned.x, center.y), 0);
    camera->updateAtOnce(0);
}

// --- the end ---

void PortalCarryOver::end() {
    mFlight.end();
    showLate(0);
}

void PortalCarryOver::showLate(float dt) {
    std::erase_if(mArrivals, [this, dt](Arrival& arrival) {
        arrival.delay -= dt;
        if (arrival.delay > 0) return false;
        show(arrival);
        return true;
    });
}

void PortalCarryOver::show(const Arrival& arrival) {
    for (const ObjectRef& member : arrival.objects) {
        Object* object = member.get();
        if (!object) continue;
        object->setWaitDuration300All(0);
        object->setForceVisibleStateAll(-1);
        setVisibleElsewhere(object, true);
        if (!arrival.inNewScene) continue;
        object->getSceneLayer()->createPhysicsObjectWithObject(object);
        object->setScenePartsId(0); // the object is no placed part here
    }
}

} // namespace norv
