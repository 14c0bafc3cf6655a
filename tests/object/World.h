#pragma once

#include "animation/Animations.h"
#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "data/ScenePartData.h"
#include "Lib/object/Object.h"
#include "Lib/scene/SceneLayer.h"
#include "scene/World.h"

#include <string>

// Short forms for objects and scenes in tests. By default an object belongs to the player's group, stands still and has
// one action. Its picture of 32 × 48 is one wall area and one hit area; its position is the middle of the lower edge.

inline std::string action(const std::string& members = "") {
    return with(members, "'animMotionId': 1, 'animDirectionId': -1, 'moveSpeed': 100, 'upDownMoveSpeed': 100,"
                         "'turnSpeed': 100, 'jumpSpeed': 100");
}

// A link from one action to another. By default it has no condition and leads on at once.
inline std::string actionLink(int from, int to, const std::string& members = "") {
    return with(members, "'typeIdPair': [[0, " + std::to_string(from) + "], [0, " + std::to_string(to) +
                             "]], 'changeConditionType': 3");
}

inline std::string object(const std::string& members = "") {
    return with(members,
                "'animationId': 1, 'initialActionId': 1, 'pushedbackByObject': true, 'gravity': 100, 'maxHp': 100,"
                "'hp': 100, 'appearCondition': 1, 'actionList': " +
                    listed({action()}));
}

// A picture for all eight directions with one wall, one hit and no attack area.
inline std::string boxDirection(const std::string& members = "") {
    return direction(with(members, "'directionBit': 990, 'frameList': " + listed({frame(300)}) +
                                       ", 'timelineInfoList': " +
                                       listed({area(0, key(0, "0, 0, 32, 48")), area(1, key(0, "0, 0, 32, 48"))})));
}
inline std::string boxMotion(const std::string& members = "") {
    return with(members, "'infiniteLoop': true, 'directionList': " + listed({boxDirection()}));
}
inline std::string boxAnimation(const std::string& members = "") {
    return with(members, "'originType': 2, 'motionList': " + listed({boxMotion()}));
}

// A placed object. Its number in the scene's list is its id and its instance id.
inline std::string placed(int objectId, int x, int y, const std::string& members = "") {
    return with(members, "'partType': 0, 'layerIndex': 0, 'visible': true, 'scalingX': 100, 'scalingY': 100,"
                         "'initialActionId': -1, 'courseScenePartId': -1, 'courseStartPointId': -1, 'objectId': " +
                             std::to_string(objectId) + ", 'x': " + std::to_string(x) + ", 'y': " + std::to_string(y));
}

// A scene with placed objects, one screen of 640 × 480 in size, without gravity. Its edges hold no object.
inline std::string sceneWith(std::initializer_list<std::string> placements, const std::string& members = "") {
    return with(members, "'horzScreenCount': 1, 'vertScreenCount': 1, 'disableLimitArea': true,"
                         "'layer1': {'name': 'Front'}, 'layer2': {'name': 'Back'}, 'scenePartList': " +
                             listed(placements));
}

inline std::string gameWith(std::initializer_list<std::string> objects, std::initializer_list<std::string> scenes,
                            const std::string& members = "") {
    return with(members, "'objectGroup': ['player', 'enemy', 'item'], 'animationList': " + listed({boxAnimation()}) +
                             ", 'objectList': " + listed(objects) + ", 'sceneList': " + listed(scenes));
}

// A game that runs in its only scene.
class ObjectWorld : public World {
public:
    ObjectWorld(std::initializer_list<std::string> objects, std::initializer_list<std::string> placements = {},
                const std::string& sceneMembers = "", const std::string& projectMembers = "")
        : World(gameWith(objects, {sceneWith(placements, sceneMembers)}, projectMembers)) {
        enter(1);
    }

    norv::SceneLayer* layer(int id = 1) const { return scene->getSceneLayer(id); }
    norv::Object* at(int placeId) const { return scene->getObjectInstance(-1, placeId, norv::Scene::allLayers); }

    // Makes an object as commands do.
    norv::Object* create(int objectId, cocos2d::Vec2 position, int layerId = 1) const {
        norv::Object* object = norv::Object::createAt(layer(layerId), objectId, position);
        if (object) layer(layerId)->addNewObject(object);
        return object;
    }

    static double variable(const norv::Object* object, int id) {
        return object->getPlayObjectData()->getVariableData(id)->getValue();
    }
};
